/*
 * Checks what performance profiles answer about scalable features, and how a change of the profile
 * in force reaches scene objects and engine settings. The fixture writes features and two profiles
 * as JSON assets, and most tests then load a scene whose components refer to them by path. A test
 * takes the performance system from the registry and switches profiles by name, while one shared
 * game loop drives the frames and checks the errors that are due. The last test builds a custom
 * profile and keeps it in a file.
 */
#include "engine/content/resources.h"
#include "engine/render/quality.h"
#include "engine/render/render_settings.h"
#include "game/core/visual_quality_manager.h"
#include "tests/engine/game_loop.h"

namespace Ostrel {
namespace {

using Level = PerformanceProfile::QualityLevel;

struct PerformanceTest : testing::Test {
    PerformanceTest()
    {
        for (std::string feature : {"Shadows", "Frames"})
            Write("Features/" + feature, R"({"type": "ScalableFeature", "ID": ")" + feature + "\"}");
        // Low leaves out Frames on purpose, so that the tests can see what a profile answers for a
        // feature it doesn't name.
        Write("Low",
              R"({"type": "PerformanceProfile", "m_attributes": [{"Feature": "Features/Shadows", "Level": "Low"}]})");
        Write("High", R"({"type": "PerformanceProfile", "m_attributes": [
            {"Feature": "Features/Shadows", "Level": "High"}, {"Feature": "Features/Frames", "Level": "VeryHigh"}]})");
    }
    void Write(const std::string& path, const std::string& json)
    {
        loop.content.Write("resources/" + path + ".asset.json", json);
    }
    // The scene is there only after a frame has run, so a caller may look for its objects right
    // after this returns.
    void Load(const std::string& objects)
    {
        loop.content.Write("scenes/test.json", R"({"objects": [)" + objects + "]}");
        Scenes::Load("test");
        loop.Frames(1);
    }
    // Lists the active root objects in scene order, each name followed by a space. A deactivated
    // object and a destroyed one are both missing from it, and only a later change of profile
    // tells them apart.
    static std::string Present()
    {
        std::string names;
        for (auto& object : Scenes::Find("test")->Roots())
            if (object->IsActive()) names += object->Name() + " ";
        return names;
    }
    static constexpr const char* kSystem = R"({"name": "system", "components": [{"type": "ScalablePerformance",
        "m_performanceProfiles": ["Low", "High"], "m_defaultSetting": "Low"}]})";
    GameLoop loop;
};

TEST_F(PerformanceTest, AProfileMeetsWhatItNamesAndMediumForTheRest)
{
    auto shadows = Resources::Load<ScalableFeature>("Features/Shadows"),
         frames = Resources::Load<ScalableFeature>("Features/Frames");
    auto low = Resources::Load<PerformanceProfile>("Low"), high = Resources::Load<PerformanceProfile>("High");
    // A named level is an upper bound: Shadows at High covers High but not VeryHigh.
    EXPECT_TRUE(high->IsSupported({shadows, Level::High}));
    EXPECT_FALSE(high->IsSupported({shadows, Level::VeryHigh}));
    EXPECT_FALSE(low->IsSupported({shadows, Level::Medium}));
    // Low doesn't name Frames, so Medium is its bound there: Low and Medium pass, High fails.
    EXPECT_TRUE(low->IsSupported({frames, Level::Low}));
    EXPECT_TRUE(low->IsSupported({frames, Level::Medium}));
    EXPECT_FALSE(low->IsSupported({frames, Level::High}));
}

TEST_F(PerformanceTest, ObjectsFollowTheProfileInForce)
{
    // The text in more is put right behind the attribute, so it has to begin with a comma or be
    // empty. The result ends with a comma, so another object must follow it in the list.
    auto dependency = [](std::string name, std::string more) {
        return R"({"name": ")" + name + R"(", "components": [{"type": "PerformanceDependency",
            "m_requiredPerformanceAttribute": {"Feature": "Features/Shadows", "Level": "High"})" +
               more + "}]}, ";
    };
    // The system comes last: they wait for it.
    Load(dependency("fine", "") + dependency("plain", R"(, "m_comparison": "LessThan")") +
         dependency("once", R"(, "m_onDependencyNotMet": "Destroy")") + kSystem);
    auto system = ProcessManager::GetSystem<ScalablePerformance>();
    // Low has Shadows at Low, which doesn't reach the required High. So "fine" is switched off,
    // "plain" is kept by its reversed comparison, and "once" is destroyed.
    EXPECT_EQ(Present(), "plain system ");
    system->SetPerformanceProfile("High");
    // "fine" comes back because it was only inactive, while "once" stays away for good.
    EXPECT_EQ(Present(), "fine system ");
    system->SetPerformanceProfile("Low");
    EXPECT_EQ(Present(), "plain system ");
    // An unknown name is reported and leaves the profile in force as it was.
    system->SetPerformanceProfile("Lower");
    loop.ExpectError("There is no performance profile \"Lower\"");
    EXPECT_EQ(system->ActiveProfile()->Name(), "Low");
}

TEST_F(PerformanceTest, ThePictureIsSetByTheProfileAndByEditsOfIt)
{
    Load(std::string(kSystem) + R"(, {"name": "quality", "components": [{"type": "VisualQualityManager",
        "m_engineQualityConfig": "Features/Shadows",
        "m_engineQualityConfigurations": [{"m_qualityLevel": "Low", "m_engineQualitySetting": "MobileLo"},
                                          {"m_qualityLevel": "High", "m_engineQualitySetting": "Gone"}],
        "m_framerateConfig": "Features/Frames",
        "m_framerateConfigurations": [{"m_qualityLevel": "Low", "m_targetFramerate": 30},
                                      {"m_qualityLevel": "Medium", "m_targetFramerate": 45}],
        "m_resolutionScaleConfig": "Features/Frames",
        "m_resolutionScaleConfigurations": [{"m_resolutionScale": 0.5}]}]})");
    EXPECT_EQ(Time::TargetFrameRate(), 60) << "not before the game is initialised";
    ProcessManager::ProcessSystemAction(SystemAction::Initialise);
    EXPECT_EQ(Quality::Current(), "MobileLo");
    // The profile in force is Low, which doesn't name Frames, so the entry for Medium counts and
    // gives 45.
    EXPECT_EQ(Time::TargetFrameRate(), 45);
    EXPECT_EQ(Rendering().scale, 0.5f);
    auto system = ProcessManager::GetSystem<ScalablePerformance>();
    system->SetPerformanceProfile("High");
    loop.ExpectError("\"Gone\" was not found");
    // High picks the entry with the setting "Gone", which the engine doesn't know, so the earlier
    // setting stays.
    EXPECT_EQ(Quality::Current(), "MobileLo");
    // High wants Frames at VeryHigh, for which there is no entry.
    EXPECT_EQ(Time::TargetFrameRate(), 30) << "without its level the first one";

    // A rate set by hand shows whether a validation applies the settings again: it stays 60 if not
    // and falls to 30 if so.
    Time::SetTargetFrameRate(60);
    Resources::Load<PerformanceProfile>("Low")->OnValidate(); // not in force any more
    EXPECT_EQ(Time::TargetFrameRate(), 60);
    Resources::Load<PerformanceProfile>("High")->OnValidate();
    loop.ExpectError("\"Gone\" was not found");
    EXPECT_EQ(Time::TargetFrameRate(), 30);
    // After the shutdown the manager no longer follows the profile, or Low would bring the rate to
    // 45 here.
    ProcessManager::ProcessSystemAction(SystemAction::Shutdown);
    system->SetPerformanceProfile("Low");
    EXPECT_EQ(Time::TargetFrameRate(), 30);
}

TEST_F(PerformanceTest, ToolsEditAndKeepAProfile)
{
    Load(kSystem);
    auto file = (loop.persistent.Path() / "profile.json").string();
    // There is no file yet, so this makes a new profile with the given name.
    auto profile = PerformanceProfileCustom::LoadOrCreate(file, "High");
    profile->SetAttributes({Resources::Load<ScalableFeature>("Features/Shadows")});
    std::string steps;
    // Six rounds over five levels show the step from VeryHigh round to VeryLow. The text is taken
    // before each update, so the sixth update leaves the attribute at High, which is what gets
    // saved.
    for (int i = 0; i < 6; ++i) {
        steps += PerformanceProfileCustom::GetAttributeSetting(profile->Attributes()[0]) + ", ";
        profile->UpdateAttribute(0);
    }
    EXPECT_EQ(
        steps,
        "Shadows (Medium), Shadows (High), Shadows (VeryHigh), Shadows (VeryLow), Shadows (Low), Shadows (Medium), ");
    // Saving also puts a profile in force: the scene began with Low, and the active name is High
    // afterwards.
    profile->UpdateAndSaveProfile(file);
    EXPECT_EQ(ProcessManager::GetSystem<ScalablePerformance>()->ActiveProfile()->Name(), "High");
    // The level High can only come from the file, since a fresh attribute starts at Medium.
    auto again = PerformanceProfileCustom::LoadOrCreate(file, "again");
    ASSERT_EQ(again->Attributes().size(), 1u);
    EXPECT_EQ(PerformanceProfileCustom::GetAttributeSetting(again->Attributes()[0]), "Shadows (High)");
    // The first call removes the file, the second finds none and reports it.
    PerformanceProfileCustom::DeleteFrom(file);
    PerformanceProfileCustom::DeleteFrom(file);
    loop.ExpectError("No saved profile found at " + file);
}

} // namespace
} // namespace Ostrel
