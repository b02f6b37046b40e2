// What is heard and seen of a run: music that fades, and sounds and effects that follow their triggers.
#include "engine/content/resources.h"
#include "engine/render/particles.h"
#include "game/foundation/event_dispatch.h"
#include "game/run/combo.h"
#include "game/run/global_settings.h"
#include "game/run/pause_system.h"
#include "game/run/presentation/common_audio.h"
#include "game/run/presentation/music_manager.h"
#include "game/run/scoring.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

struct MusicTest : testing::Test {
    GameStart game;
    Ref<MusicManager> music;
    Ref<AudioSource> source;

    MusicTest()
    {
        game.UntilMenu("landing");
        music = MusicManager::Instance();
        source = music->Get<AudioSource>();
    }
    void Change(float target, float fade, float duration = 0, float fadeAfter = 0)
    {
        music->StartRoutine(music->ChangeVolumeOfCurrentMusic(target, fade, duration, fadeAfter));
    }
};

TEST_F(MusicTest, FadesByAUnitInTheTimeGiven)
{
    ASSERT_TRUE(source->IsPlaying() && source->loop && source->volume == 1);
    Change(0, 2);
    game.loop.Frames(60);
    EXPECT_NEAR(source->volume, 0.5, 0.03);
    game.loop.Frames(62);
    EXPECT_EQ(source->volume, 0);
    Change(0.5f, 2);
    game.loop.Frames(62);
    EXPECT_NEAR(source->volume, 0.5, 1e-4);
    Change(1, 0, 1, 1);
    game.loop.Frames(150);
    EXPECT_EQ(source->volume, 1) << "without a fade there is no way back";
}

TEST_F(MusicTest, FollowsThePlayersVolumeWhateverHappens)
{
    auto settings = GlobalSettings::Instance();
    settings->ChangeMusicVolume(0.5f);
    for (int i = 0; i < 3; ++i) {
        Change(0.2f, 0.2f, 0.2f, 0.2f);
        game.loop.Frames(12);
        EXPECT_NEAR(source->volume, 0.1, 1e-4);
        game.loop.Frames(50);
        EXPECT_NEAR(source->volume, 0.5, 1e-4) << "after " << i + 1;
    }
    settings->ChangeMusicVolume(0);
    music->TransitionCurrentMusicToJunctionMusic(0.8f, 0, 0);
    game.loop.Frames(2);
    EXPECT_EQ(source->volume, 0);
    settings->ChangeMusicVolume(1);
    game.loop.Frames(2);
    EXPECT_NEAR(source->volume, 0.8, 1e-4) << "switched on, it is heard at once";
}

TEST_F(MusicTest, TheLastTransitionDecides)
{
    auto menu = source->clip;
    music->TransitionCurrentMusicToJunctionMusic(1, 1, 1);
    game.loop.Frames(10);
    music->TransitionCurrentMusicToMenuMusic(1, 0.1f, 0.1f);
    game.loop.Frames(180);
    EXPECT_EQ(source->clip, menu);
    EXPECT_NEAR(source->volume, 1, 1e-4);
}

TEST_F(MusicTest, EverySoundHasItsClips)
{
    for (auto& type : EnumOf<CommonAudio::AudioType>().Members())
        if (type.value >= 0) {
            EXPECT_TRUE(CommonAudio::Instance()->GetClip(CommonAudio::AudioType(type.value))) << type.name;
        }
}

// --- triggers --------------------------------------------------------------------------------------------------------

std::string Silence(float seconds)
{
    uint32_t bytes = uint32_t(seconds * 8000) * 2;
    auto number = [](uint32_t value, int size) { return std::string(reinterpret_cast<char*>(&value), size); };
    return "RIFF" + number(36 + bytes, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) + number(8000, 4) +
           number(16000, 4) + number(2, 2) + number(16, 2) + "data" + number(bytes, 4) + std::string(bytes, '\0');
}

std::set<std::string> HeardWithin(RunStart& run, int frames)
{
    std::set<std::string> heard;
    for (int i = 0; i < frames; ++i) {
        run.loop.Frames(1);
        for (auto& source : Objects::FindAll<AudioSource>())
            if (source->IsPlaying() && source->clip)
                heard.insert(source->clip->Name().substr(0, source->clip->Name().rfind('_')));
    }
    return heard;
}

TEST_F(MusicTest, APressedButtonIsHeard)
{
    game.loop.Frames(120);
    auto sounding = [] {
        return std::ranges::count_if(CommonAudio::Instance()->Owner().GetAllBelow<AudioSource>(true),
                                     [](auto& sound) { return sound->IsPlaying(); });
    };
    ASSERT_EQ(sounding(), 0);
    game.PressInMenu("Settings");
    EXPECT_EQ(sounding(), 1);
}

TEST(RunSoundsTest, OneHitIsNoComboToLose)
{
    RunStart run;
    for (int hits = 1; hits <= 3; ++hits) {
        SCOPED_TRACE(hits);
        for (int i = 0; i < hits; ++i) Scoring::Instance()->AddScore(ScoreCriteria::EnemiesDestroyed, 1);
        Combo::Instance()->BreakCombo();
        auto heard = HeardWithin(run, 2);
        EXPECT_EQ(heard.contains("sounds/combo_up"), hits > 1);
        EXPECT_EQ(heard.contains("sounds/combo_lost"), hits > 2);
    }
}

TEST(RunSoundsTest, ARowOfRobotsBreaksWithOneBlow)
{
    RunStart run;
    for (int i = 0; i < 3; ++i) Scoring::Instance()->AddScore(ScoreCriteria::EnemiesDestroyed, 1);
    auto isBlow = [](auto& source) { return source->clip && source->clip->Name().starts_with("sounds/smash"); };
    EXPECT_EQ(std::ranges::count_if(Objects::FindAll<AudioSource>(), isBlow), 1);
}

TEST(RunSoundsTest, AShieldThatBreaksCostsNoRings)
{
    RunStart run;
    run.Runner().SetShieldMode(true);
    run.loop.Frames(2);
    run.Runner().TakeSoftHit(false);
    auto heard = HeardWithin(run, 20);
    EXPECT_TRUE(heard.contains("sounds/stumble") && heard.contains("sounds/shield_break"));
    EXPECT_FALSE(heard.contains("sounds/ring_loss"));
}

TEST(RunSoundsTest, NobodyWalksBehindTheMenus)
{
    RunStart run;
    run.SteerByItself();
    run.Runner().SetMagnetMode(true, {});
    run.Runner().SetShieldMode(true);
    auto heard = HeardWithin(run, 120);
    EXPECT_TRUE(heard.contains("sounds/step") && heard.contains("sounds/magnet"));
    PauseSystem::Instance()->RequestPause(true);
    run.loop.Frames(60);
    PauseSystem::Instance()->RequestQuit();
    heard = HeardWithin(run, 180);
    for (auto* sound : {"sounds/step", "sounds/magnet", "sounds/shield_break", "sounds/resume"})
        EXPECT_FALSE(heard.contains(sound)) << sound;
}

TEST(RunSoundsTest, TheMusicComesBackWithTheRunner)
{
    RunStart run({CharacterDefines::Type::None, CharacterDefines::Type::Korvo}); // who gets up by himself
    auto& music = *MusicManager::Instance()->Get<AudioSource>();
    MusicManager::Instance()->TransitionCurrentMusicToJunctionMusic(0.8f, 0, 0);
    run.Runner().SetMagnetMode(true, {});
    run.loop.Frames(60);
    run.Movement().ForceDeath();
    run.SteerByItself();
    ASSERT_TRUE(run.Until([&] { return music.volume < 0.5f; }));
    ASSERT_TRUE(run.Until([] { return RunStart::Movement().IsResurrecting(); }));
    EXPECT_FALSE(HeardWithin(run, 10).contains("sounds/magnet")) << "he still lies there";
    ASSERT_TRUE(run.Until([] { return !RunStart::Runner().IsDead() && !RunStart::Movement().IsResurrecting(); }));
    run.loop.Frames(120);
    EXPECT_FLOAT_EQ(music.volume, 0.8f);
}

TEST(RunSoundsTest, AfterAPauseTheMusicIsAsLoudAsBefore)
{
    RunStart run;
    run.SteerByItself();
    auto& music = *MusicManager::Instance()->Get<AudioSource>();
    auto& pause = *PauseSystem::Instance();
    for (int framesBefore : {5, 45, 90}) { // while the last piece fades out, while this one fades in, and later
        SCOPED_TRACE(framesBefore);
        MusicManager::Instance()->TransitionTo(Resources::Load<AudioClip>("music/boss"), 0.8f, 0.5f, 0.5f);
        run.loop.Frames(framesBefore);
        pause.RequestPause(true);
        run.UntilMenu("pause");
        EXPECT_FLOAT_EQ(music.volume, 0.4f);
        pause.RequestUnpause();
        run.Until([&] { return !pause.IsPaused(); });
        run.loop.Frames(150);
        EXPECT_FLOAT_EQ(music.volume, 0.8f);
    }
}

struct TriggerTest : testing::Test {
    GameLoop loop;
    Ref<SceneObject> trigger;

    void Load(const std::string& objects)
    {
        loop.content.Write("scenes/test.json",
                           R"({"objects": [{"name": "Trigger", "active": false}, )" + objects + "]}");
        Scenes::Load("test");
        loop.Frames(2);
        for (auto& root : Scenes::Find("test")->Roots())
            if (root->Name() == "Trigger") trigger = root.get();
    }
    void Switch(bool on, int frames = 2)
    {
        trigger->SetActive(on);
        loop.Frames(frames);
    }
};

TEST_F(TriggerTest, ASoundBeginsAnewWithEachActivation)
{
    for (auto* name : {"a", "b", "c"}) loop.content.Write(std::string("resources/") + name + ".wav", Silence(0.5f));
    Load(R"({"name": "Sound", "components": [{"type": "AudioSource", "clip": "a"}, {"type": "AudioActivation",
             "m_triggerObject": "/Trigger", "m_clipChoice": "Cycle", "m_clipsToChooseFrom": ["a", "b", "c"]}]})");
    auto source = Objects::FindFirst<AudioSource>();
    for (auto* expected : {"b", "c", "a", "b"}) {
        Switch(true);
        EXPECT_TRUE(source->IsPlaying());
        EXPECT_EQ(source->clip, Resources::Load<AudioClip>(expected));
        loop.Frames(40);
        EXPECT_FALSE(source->IsPlaying()) << "once for each activation";
        Switch(true);
        Switch(false);
    }
    source->loop = true;
    Switch(true, 60);
    EXPECT_TRUE(source->IsPlaying());
    Switch(false);
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(TriggerTest, AnEffectEndsAndComesAgain)
{
    Load(R"({"name": "Manager", "components": [{"type": "ParticleManager"}]},
            {"name": "Effect", "components": [
             {"type": "ParticleSystem", "burst": 5, "rate": 0, "duration": 0.1, "lifetime": {"min": 0.5, "max": 0.5}},
             {"type": "ParticleActivation", "m_triggerObject": "/Trigger", "m_playNonLoopedPFXToEnd": true}]})");
    auto particles = Objects::FindFirst<ParticleSystem>(true);
    for (int i = 0; i < 2; ++i) {
        Switch(true);
        EXPECT_EQ(particles->Count(), 5);
        Switch(false);
        EXPECT_EQ(particles->Count(), 5) << "plays to its end";
        loop.Frames(40);
        EXPECT_TRUE(particles->Owner().IsActive());
        loop.Frames(130);
        EXPECT_FALSE(particles->Owner().IsActive()) << "costs nothing any more";
    }
}

TEST_F(TriggerTest, AnEventOfAnyKindGivesItsCue)
{
    Load(R"({"name": "Effect", "components": [{"type": "ParticleSystem"}, {"type": "EventCues", "m_cues": [
        {"event": "EndRunning", "calls": [{"target": ":ParticleSystem", "call": "Play"}]},
        {"event": "ExitTunnel", "calls": [{"target": ":ParticleSystem", "call": "Stop"}]}]}]})");
    auto particles = Objects::FindFirst<ParticleSystem>();
    QXEventDispatch::GenerateEvent("EndRunning", 1, std::string("Cancelled"));
    EXPECT_TRUE(particles->IsPlaying());
    QXEventDispatch::GenerateEvent("ExitTunnel");
    EXPECT_TRUE(particles->IsStopped());
}

TEST_F(TriggerTest, AnEffectForOneMomentCleansUpAfterItself)
{
    loop.content.Write("resources/spark.template.json", R"({"objects": [{"name": "Spark", "components": [
        {"type": "ParticleSystem", "burst": 1, "rate": 0, "duration": 0.1, "lifetime": {"min": 0.2, "max": 0.2}}]}]})");
    Load(R"({"name": "Manager", "components": [{"type": "ParticleManager"}]},
            {"name": "Place", "position": [3, 0, 5], "components": [
             {"type": "ParticleOneShot", "m_particleSystemTemplate": "spark"}]})");
    auto particles = Objects::FindFirst<ParticleSystem>();
    ASSERT_TRUE(particles);
    EXPECT_EQ(particles->Owner().Position(), Vector3(3, 0, 5));
    loop.Frames(30);
    EXPECT_FALSE(Objects::FindFirst<ParticleSystem>(true));
}

} // namespace
} // namespace Krell
