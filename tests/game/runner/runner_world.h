// A runner of the game on a track of the test's own: real tuning, colliders and obstacles, steered by swipes.
//
//     RunnerWorld world;
//     world.Lay({{.obstacles = {RunnerWorld::Obstacle("Low", 1, 15)}}, {}});
//     world.Run();
//     world.Swipe({0, 1});
#pragma once
#include "engine/input/input.h"
#include "game/foundation/event_dispatch.h"
#include "game/runner/character/character.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/runner/team/character_loader.h"
#include "game/runner/team/team.h"
#include "tests/game/track/track_world.h"

namespace Krell {

struct RunnerWorld : TrackWorld {
    using State = Velox::Player::MainTrackMovementController::State;

    RunnerWorld()
    {
        StandardZone();
        Borrow("Characters");
        Borrow("zones/Zone1");
        Borrow("run");
        auto knot = [](float z, const char* type = "Track") {
            return Json{{"m_localtransform", {{"position", {0, 0, z}}}},
                        {"m_type", type},
                        {"m_controlPointPrev", {0, 0, -2}},
                        {"m_controlPointNext", {0, 0, 2}}};
        };
        Json gap = Template(
            "Hole", {Component("TrackPiece", {{"m_type", "Gap"}}),
                     Component("LightWeightSpline", {{"m_knots", {knot(0), knot(10, "Gap"), knot(18), knot(30)}}})});
        std::vector<Json> obstacles;
        for (auto* kind : {"Block", "Low", "Medium", "High", "High Triple", "Trap", "Mine", "HeightGapBlocker"})
            obstacles.push_back("zones/Zone1/obstacles/Zone1 " + std::string(kind));
        Zone("Common", {gap, Piece("Rails", {{"m_isRail", true}})}, {});
        Zone("Zone1",
             {Piece("Flat", {{"m_type", "Straight"}}), Piece("Ramp", {{"m_type", "HalfUp"}}, {0, 2, 30}),
              Piece("Descent", {{"m_type", "HalfDown"}}, {0, -2, 30})},
             obstacles);
        loop.content.Write("scenes/s_runner.json", R"({"objects": [
            {"name": "Team", "template": "run/Team"},
            {"name": "Lunge", "components": [{"type": "Lungeing"}]},
            {"name": "Revives", "components": [{"type": "BonusReviveController", "m_characterSetups": [
                {"m_enabled": true, "m_character": "Jorrin", "m_bonusRevives": 1}]}]},
            {"name": "Input", "components": [{"type": "InputController"}]}]})");
    }
    static Json Obstacle(const std::string& kind, int lane, float z, const std::string& placement = "Single")
    {
        Json fields{{"m_type", kind},
                    {"m_lane", std::array{"Left", "Middle", "Right"}[lane]},
                    {"m_placement", placement}};
        return Part(kind + std::to_string(lane) + " " + std::to_string(int(z)), lane, z,
                    {Component("TrackObstacle", fields)});
    }
    // One segment of 30 units for each plan, built in their order.
    void Lay(const std::vector<Plan>& plans)
    {
        List("Main", {Section("Mixed", Json::object(), plans)});
        Start();
        for (size_t i = 0; i < plans.size(); ++i) Build();
        Scenes::Load("s_runner");
        loop.Frames(2);
        CharacterLoader::Instance()->PerformCharacterLoading();
        loop.errors.clear(); // this zone has no decorations, and nobody has chosen a team
        character = Team::Instance()->CurrentCharacter();
        ASSERT_TRUE(character);
    }
    void Run(float speed = 20)
    {
        auto& level = TrackResourcesManager::Instance()->GetSpeedDescriptor()->m_speeds.at(0);
        level.m_minSpeed = level.m_MaxSpeed = speed;
        QXEventDispatch::GenerateEvent("StartRunning");
        loop.Frames(1);
    }
    // One frame down, one across, one up. It counts in the second.
    void Swipe(Vector2 way)
    {
        Vector2 centre(500, 900);
        Input::Feed(TouchEvent{1, centre, TouchPhase::Began});
        loop.Frames(1);
        Input::Feed(TouchEvent{1, centre + way * 100, TouchPhase::Moved});
        loop.Frames(1);
        Input::Feed(TouchEvent{1, centre + way * 100, TouchPhase::Ended});
        loop.Frames(1);
    }
    bool Until(const std::function<bool()>& condition, float seconds = 5)
    {
        for (int i = 0; i < seconds * 60; ++i) {
            if (condition()) return true;
            loop.Frames(1);
        }
        return false;
    }
    bool UntilState(State state, float seconds = 5)
    {
        return Until([&] { return Movement().CurrentState() == state; }, seconds);
    }
    bool UntilPlace(float z)
    {
        return Until([&] { return character->BodyPosition().z >= z; }, 20);
    }
    Velox::Player::MainTrackMovementController& Movement() const { return *character->m_MainTrackMovementController; }
    // The states that he went through, in order.
    std::vector<std::string_view> States() const
    {
        std::vector<std::string_view> states;
        for (size_t back = Movement().Steps().Size(); back-- > 0;)
            if (auto& state = Movement().Steps().FromLast(back).state; states.empty() || states.back() != state)
                states.push_back(state);
        return states;
    }

    Ref<Character> character;

private:
    void Borrow(const std::string& folder) const // from the content that ships
    {
        auto link = loop.content.Path() / "resources" / folder;
        std::filesystem::create_directories(link.parent_path());
        std::filesystem::create_directory_symlink(std::filesystem::absolute("content/resources/" + folder), link);
    }
};

} // namespace Krell
