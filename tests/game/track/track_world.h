// A small world for tests of the track: one zone with a look for every piece and obstacle, the three tracks, and
// whatever sections a test writes. Lanes are 30 units long. Nobody fills the tracks by itself.
#pragma once
#include "engine/content/resources.h"
#include "engine/json/json.h"
#include "game/track/runner_view.h"
#include "game/track/track_generator.h"
#include "game/track/track_resources_manager.h"
#include "game/track/track_section.h"
#include "tests/engine/game_loop.h"
#include <set>

namespace Krell {

// Somebody on the track who does as he is told.
class DummyRunner : public Component, public RunnerView {
    TYPE(DummyRunner)
public:
    Vector3 CurrentPosition() const override { return Owner().Position(); }
    Ref<Track> CurrentTrack() const override { return m_track; }
    Ref<TrackSegment> CurrentSegment() const override { return m_segment; }
    Ref<TrackPiece> CurrentPiece() const override { return m_segment ? m_segment->GetPiece(m_lane) : nullptr; }
    std::optional<TrackPiece::Lane> CurrentLane() const override { return m_lane; }
    float CurrentSegmentProgression() const override { return m_progression; }
    float CurrentBaseSpeed() const override { return m_speed; }
    float JumpTimeLength() const override { return 0.8f; }
    float VariableGapProportionOfTotalJumpDistance() const override { return 0.5f; }
    float GrapnelMaxAngle() const override { return 30; }

    Ref<Track> m_track;
    Ref<TrackSegment> m_segment;
    TrackPiece::Lane m_lane = TrackPiece::Lane::Middle;
    float m_progression = 0;
    float m_speed = 20;
};

class TrackWorld {
public:
    using Fields = Json; // of a component: {{"m_type", "Gap"}}

    GameLoop loop;

    // --- content, to be written before Start
    static Json Component(std::string type, Fields fields = Json::object())
    {
        fields["type"] = type;
        return fields;
    }
    // A child of a template segment; on lane 0, 1 or 2.
    static Json Part(std::string name, int lane, float z, std::vector<Json> components)
    {
        return {{"name", name}, {"position", {1.6f * float(lane - 1), 0, z}}, {"components", components}};
    }
    // `lanes`: the types of the three pieces, empty ones are left out. `rails`: 'r' in a lane's place makes a rail.
    struct Plan {
        std::array<std::string, 3> lanes{"Straight", "Straight", "Straight"};
        std::string rails = "---";
        std::array<int, 3> levels{};
        std::vector<Json> obstacles, objects; // Parts
        Fields fields = Json::object();       // of the TemplateSegment
    };
    Json Section(const std::string& name, Fields fields, const std::vector<Plan>& plans)
    {
        Json segments = Json::array(), names = Json::array();
        for (auto& plan : plans) {
            std::string segmentName = "Segment" + std::to_string(segments.size()) + "-x";
            Json children = Json::array(), own = plan.fields;
            own["m_pieces"] = own["m_obstacles"] = own["m_objects"] = Json::array();
            for (size_t lane = 0; lane < 3; ++lane) {
                if (plan.lanes[lane].empty()) {
                    own["m_pieces"].push_back(nullptr);
                    continue;
                }
                std::string piece = "Lane" + std::to_string(lane);
                own["m_pieces"].push_back(piece);
                Fields wanted{{"m_type", plan.lanes[lane]}, {"m_isRail", plan.rails[lane] == 'r'}};
                wanted["m_level"] = plan.levels[lane];
                children.push_back(Part(piece, int(lane), 0, {Component("TrackPiece", wanted)}));
            }
            for (auto& part : plan.obstacles) own["m_obstacles"].push_back(part["name"]);
            for (auto& part : plan.objects) own["m_objects"].push_back(part["name"]);
            for (auto* parts : {&plan.obstacles, &plan.objects})
                for (auto& part : *parts) children.push_back(part);
            names.push_back(segmentName);
            segments.push_back(
                {{"name", segmentName}, {"components", {Component("TemplateSegment", own)}}, {"children", children}});
        }
        fields["m_templateSegments"] = names;
        Json root{{"name", name}, {"components", {Component("TemplateSection", fields)}}, {"children", segments}};
        Write("Track/Sections/" + name + ".template", {{"objects", {root}}});
        return "Track/Sections/" + name;
    }
    // Groups without a list of their own get one with a plain section.
    void List(const std::string& group, const std::vector<Json>& sections)
    {
        m_lists.insert(group);
        Write("Track/" + group + ".asset", {{"type", "TemplateSectionList"}, {"m_templates", sections}});
    }
    Json Template(const std::string& name, std::vector<Json> components)
    {
        Write("Parts/" + name + ".template", {{"objects", {{{"name", name}, {"components", components}}}}});
        return "Parts/" + name;
    }
    Json Piece(const std::string& name, Fields fields, Vector3 end = {0, 0, 30})
    {
        Json knots = Json::array(
            {{{"m_controlPointNext", {0, 0, 10}}},
             {{"m_localtransform", {{"position", {end.x, end.y, end.z}}}}, {"m_controlPointPrev", {0, 0, -10}}}});
        return Template(name, {Component("TrackPiece", fields), Component("LightWeightSpline", {{"m_knots", knots}})});
    }
    // In all variants, whatever device the test runs on.
    void Zone(const std::string& name, const std::vector<Json>& pieces, const std::vector<Json>& obstacles)
    {
        for (std::string variant : {"", "_low", "_ultralow"}) {
            Write("zones/" + name + "_data" + variant + ".asset",
                  {{"type", "TrackResourcesZoneData"}, {"m_zoneObstacles", obstacles}});
            Write("zones/" + name + "_tracks_data" + variant + ".asset",
                  {{"type", "TrackResourcesTrackData"}, {"m_zonePieces", pieces}});
        }
    }
    void Write(const std::string& resource, const Json& json)
    {
        loop.content.Write("resources/" + resource + ".json", json.dump());
    }

    // A piece and an obstacle of each type, named like it, for all lanes; the common ones in the common set.
    void StandardZone(const std::string& name = "Zone1")
    {
        std::vector<Json> pieces, common, obstacles;
        for (auto& member : EnumOf<TrackPiece::Type>().Members()) {
            std::string type(member.name);
            float height = 2 * float(TrackPiece::LevelChange(TrackPiece::Type(member.value)));
            auto& set = type == "Tunnel" || type == "Empty" ? common : pieces;
            set.push_back(Piece(type, {{"m_type", type}}, {0, height, 30}));
        }
        common.push_back(Piece("Rail", {{"m_isRail", true}}));
        for (auto& member : EnumOf<TrackObstacle::Type>().Members()) {
            Fields fields{{"m_type", member.name}};
            obstacles.push_back(Template(
                "Obstacle" + std::string(member.name),
                {Component("TrackObstacle", fields), Component("TrackMovable"), Component("SpeedDescriptor")}));
        }
        Zone("Common", common, {});
        Zone(name, pieces, obstacles);
    }

    // --- the scene
    Fields managerFields = Json::object(); // of the TracksManager, besides its tracks
    // Object pools: each of that name with an object that has a TrackObject and these components.
    void ObjectPool(const std::string& name, std::vector<Json> components)
    {
        components.insert(components.begin(),
                          {Component("TrackObject"), Component("TrackMovable"), Component("SpeedDescriptor")});
        m_objectPools.push_back(PoolOf(name, Template("Object" + name, components)));
    }
    void Start()
    {
        Json segment = Template("PooledSegment", {Component("TrackSegment")});
        Json section = Template("PooledSection", {Component("TrackSection")});
        Json trackPools = Json::array({PoolOf("PooledSegment", segment), PoolOf("PooledSection", section)});
        Fields level{{"m_minSpeed", 20}, {"m_MaxSpeed", 20}, {"m_Duration", 60}};
        Json resources = Component("TrackResourcesManager", {{"m_trackPools", "TrackPools"},
                                                             {"m_objectPools", "ObjectPools"},
                                                             {"m_speedDescriptor", ":SpeedDescriptor"}});
        Json pools =
            Json::array({Object("TrackPools", {Component("zrTemplatePool", {{"m_poolProperties", trackPools}})}),
                         Object("ObjectPools", {Component("zrTemplatePool", {{"m_poolProperties", m_objectPools}})})});
        Json objects =
            Json::array({Object("Resources", {resources, Component("SpeedDescriptor", {{"m_speeds", {level}}})}),
                         Object("Runner", {Component("DummyRunner")})});
        objects[0]["children"] = pools;
        managerFields["m_tracks"] = managerFields["m_trackGenerators"] = Json::array();
        for (std::string name : {"Main", "Rails", "Grapnel"}) {
            objects.push_back(Object(name, {Component("Track", {{"m_trackType", name}}), Component("TrackGenerator"),
                                            Component("TrackGeneratorTemplates", {{"m_group", name}})}));
            managerFields["m_tracks"].push_back("/" + name);
            managerFields["m_trackGenerators"].push_back("/" + name);
        }
        objects.push_back(Object("Manager", {Component("TracksManager", managerFields)}));
        for (auto& group : {"Main", "Rails", "Grapnel", "Junctions"})
            if (!m_lists.contains(group)) List(group, {Section("Plain", Json::object(), {{}})});
        loop.content.Write("scenes/s_tracks.json", Json{{"objects", objects}}.dump());
        Scenes::Load("s_tracks");
        for (int i = 0; i < 20 && !TrackResourcesManager::IsLoaded(); ++i) loop.Frames(1);
        ASSERT_TRUE(TrackResourcesManager::IsLoaded());
        runner = Objects::FindFirst<DummyRunner>();
        mainTrack = Objects::FindObject("Main")->Get<Track>();
        generator = Objects::FindObject("Main")->Get<TrackGenerator>();
    }

    // --- building on the main track
    // Builds at once, or step by step, and gives the new segment.
    Ref<TrackSegment> Build(TrackPiece::Lane lane = TrackPiece::Lane::Middle, bool restrictGaps = false)
    {
        generator->StartRoutine(generator->GenerateNextSegment(lane, restrictGaps, true));
        return mainTrack->GetLastSegment();
    }
    RoutineHandle BeginToBuild()
    {
        return generator->StartRoutine(generator->GenerateNextSegment(TrackPiece::Lane::Middle, false, false));
    }

    Ref<DummyRunner> runner;
    Ref<Track> mainTrack;
    Ref<TrackGenerator> generator;

private:
    static Json Object(const std::string& name, std::vector<Json> components)
    {
        return {{"name", name}, {"components", components}};
    }
    static Json PoolOf(const std::string& name, const Json& source)
    {
        return {{"m_poolName", name}, {"m_template", source}, {"m_initialSize", 2}, {"m_behaviour", "ExpandIfFull"}};
    }
    Json m_objectPools = Json::array();
    std::set<std::string> m_lists;
};

} // namespace Krell
