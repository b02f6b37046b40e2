// The example of docs/developer.md, from its definition to what the guard does.
#include "engine/files/files.h"
#include "game/machines/finite_state_machine_behaviour.h"
#include "game/machines/fsm_class_factory.h"
#include "game/machines/fsm_user_behaviour.h"
#include "tests/engine/game_loop.h"
#include <gmock/gmock.h>

namespace Ostrel {
namespace {

using testing::ElementsAre;

struct PatrolTest : testing::Test {
    PatrolTest()
    {
        std::filesystem::copy("docs/examples", loop.content.Path(), std::filesystem::copy_options::recursive);
        definition = *Files::ReadText(Files::Packaged() / "machines/life.json");
    }
    static Asset<FiniteStateMachineDataAsset> Life()
    {
        return Resources::Load<FiniteStateMachineDataAsset>("machines/life");
    }
    void Load(const std::string& embedded = {})
    {
        Life()->m_embeddedJSON = embedded;
        scene = Scenes::Load("patrol");
        loop.Frames(1, 0.25);
        guard = Objects::FindObject("/Life/Guard");
        user = guard->Get<FSMUserBehaviourSceneObject>();
    }
    void Unload()
    {
        Scenes::Unload(scene);
        loop.Frames(2);
    }
    int Laps() { return user->Storage().GetFSMValueOnly<int32_t>("laps"); }
    std::string StateIn(const std::string& fsm)
    {
        FSMRef machine;
        if (!FSMManager::GetManager().TryGetFSM(fsm, machine)) return "no machine";
        auto* state = machine->GetActiveState(*user);
        return state ? state->ToString() : "none";
    }
    size_t Changes(const std::string& fsm)
    {
        FSMRef machine;
        FSMManager::GetManager().TryGetFSM(fsm, machine);
        return user->Storage().GetStateHistory(*machine)->size();
    }
    // Eleven frames of a quarter of a second, the first being that in which the guard sets out.
    void ExpectPatrol()
    {
        for (int i = 0; i < 5 && guard->Position().z == 0; ++i) loop.Frames(1, 0.25);
        std::vector<float> places;
        std::vector<int> laps;
        for (int i = 0; i < 11; ++i) {
            if (i) loop.Frames(1, 0.25);
            places.push_back(guard->Position().z);
            laps.push_back(Laps());
        }
        EXPECT_THAT(places, ElementsAre(1, 2, 3, 3, 3, 3, 4, 5, 6, 6, 6));
        EXPECT_THAT(laps, ElementsAre(0, 0, 0, 0, 1, 1, 1, 1, 1, 1, 2));
        EXPECT_EQ(StateIn("Life"), "Rest");
        EXPECT_EQ(StateIn("Patrol"), "none");
        EXPECT_EQ(Changes("Life"), 4u);
        EXPECT_EQ(Changes("Patrol"), 5u);
    }

    GameLoop loop;
    std::string definition;
    Ref<Scene> scene;
    Ref<SceneObject> guard;
    Ref<FSMUserBehaviourSceneObject> user;
};

TEST_F(PatrolTest, TheGuardWalksAndRests)
{
    for (auto& text : {definition, std::string()}) { // in the asset itself, then in its file
        Load(text);
        ExpectPatrol();
        guard->SetActive(false);
        guard->SetActive(true);
        EXPECT_EQ(StateIn("Life") + "/" + StateIn("Patrol"), "Run/Walk");
        EXPECT_EQ(Laps(), 2);
        Unload();
        EXPECT_FALSE(FSMManager::GetManager().FSMExists("Life"));
    }
}

TEST_F(PatrolTest, ABrokenDefinitionIsToldByNameAndPlace)
{
    std::string broken = definition;
    broken.replace(broken.find("FSMStateSetInt"), 14, "FSMStateSetInteger");
    for (int load = 0; load < 2; ++load) { // each time with the same messages: nothing of the first stays registered
        Load(broken);
        loop.Frames(3, 0.25);
        EXPECT_THAT(loop.errors,
                    ElementsAre("Exception when creating state 'FSMStateSetInteger - Rest'. 'Failed to construct state "
                                "with class name 'FSMStateSetInteger' as no class with that name is registered in the "
                                "class-factory'.",
                                "Failed to construct FSM 'Life' from JSON. Check that sub FSM, states, and transitions "
                                "are constructed and named correctly.",
                                "Errors occurred when creating FSM. DataAsset: machines/life, File: Embedded JSON"));
        loop.errors.clear();
        EXPECT_EQ(guard->Position().z, 0);
        Unload();
    }
}

TEST_F(PatrolTest, AMachineWrittenToAFileIsTheSameWhenReadBack)
{
    Load(definition);
    auto file = (loop.persistent.Path() / "machines" / "life.json").string();
    FSMRef life;
    ASSERT_TRUE(FSMManager::GetManager().TryGetFSM("Life", life));
    FSMClassFactory::SerialiseFSMsToFile(life.get(), file, false, ".json");
    auto written = Files::ReadText(file);
    ASSERT_TRUE(written);

    FSMRef patrol;
    ASSERT_TRUE(FSMManager::GetManager().TryGetFSM("Patrol", patrol));
    FSMClassFactory::SerialiseFSMsToFile(patrol.get(), file, false, ".json");
    loop.ExpectError("Unable to serialise FSM, file exists at " + file);
    EXPECT_EQ(Files::ReadText(file), written);

    life = patrol = nullptr;
    Unload();
    Load(*written);
    ExpectPatrol();
}

} // namespace
} // namespace Ostrel
