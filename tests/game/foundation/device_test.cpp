// What the game makes of the device it runs on, and of the device's clock.
#include "engine/base/number.h"
#include "engine/content/resources.h"
#include "game/foundation/device_classes.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/game_clock.h"
#include "game/foundation/time_scaler.h"
#include "tests/engine/game_loop.h"

namespace Krell {
namespace {

using Type = SupportedDevices::Type;
using Feature = SupportedFeatures::FeatureType;

DeviceFacts Facts(const char* model, int megabytes, int processors = 4, const char* graphics = "3.2",
                  int shaderLevel = 30)
{
    DeviceFacts facts;
    facts.model = model;
    facts.memoryMegabytes = megabytes;
    facts.processors = processors;
    facts.graphicsVersion = graphics;
    facts.shaderLevel = shaderLevel;
    return facts;
}

TEST(DeviceTest, FallsIntoAClassThatDecidesTheFrameRate)
{
    struct {
        DeviceFacts facts;
        Type type;
        int rate;
    } cases[] = {{Facts("", 299), Type::AndroidUltraLo, 30},
                 {Facts("", 300), Type::AndroidLo, 30},
                 {Facts("", 1536), Type::AndroidLo, 30},
                 {Facts("", 2048, 4, "3.2", 20), Type::AndroidLo, 30},
                 {Facts("", 2048, 4, "3.0"), Type::AndroidHi, 60},
                 {Facts("", 2048, 2, "OpenGL ES 3.1"), Type::AndroidHi, 60},
                 {Facts("", 2048, 2, "3.0"), Type::AndroidMid, 60},
                 {Facts("samsung SCH-I545", 299), Type::AndroidMid, 60},
                 {Facts("Nexus 7", 1536), Type::AndroidLo, 30},
                 {Facts("Nexus 7", 2048), Type::AndroidMid, 60}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.facts.model + " with " + ToText(c.facts.memoryMegabytes) + " MB, " + c.facts.graphicsVersion);
        EngineOptions options;
        options.content = std::filesystem::current_path() / "content";
        options.device = c.facts;
        GameLoop loop(std::move(options));
        Copy(Resources::Load<Template>("Device"));
        loop.Frames(1);
        EXPECT_EQ(SupportedDevices::getCurrentDeviceType(), c.type);
        EXPECT_EQ(SupportedFeatures::IsFeatureSupported(Feature::Target60FPS), c.rate == 60);
        EXPECT_FLOAT_EQ(Time::Step(), 1.f / float(c.rate));
        EXPECT_EQ(Time::TargetFrameRate(), c.rate);
        QXEventDispatch::GenerateEvent("MenuSystemOpened");
        EXPECT_EQ(Time::TargetFrameRate(), 60);
        QXEventDispatch::GenerateEvent("MenuSystemClosed");
        EXPECT_EQ(Time::TargetFrameRate(), c.rate);
    }
}

int64_t SecondsSince(DateTime start)
{
    return (QXTime::GetCurrentTime().CurrentTime - start).Ticks() / TimeSpan::kTicksPerSecond;
}

TEST(GameClockTest, StandsStillInTheBackgroundAndCountsItAfterwards)
{
    auto own = std::make_unique<SimulatedClock>(DateTime(2030, 1, 1));
    auto* clock = own.get();
    EngineOptions options;
    options.clock = std::move(own);
    GameLoop loop(std::move(options));
    SceneObject::Create("time").Add<QXTime>();
    loop.Frames(1, 1);
    auto start = QXTime::GetCurrentTime().CurrentTime;
    loop.Frames(2, 1);
    EXPECT_EQ(SecondsSince(start), 2);

    auto tell = [&](HostEvent::Kind kind) {
        loop.engine->Post({kind});
        loop.Frames(1, 0);
    };
    tell(HostEvent::Pause);
    clock->Advance(8 * 3600);
    EXPECT_EQ(SecondsSince(start), 2);
    tell(HostEvent::Resume);
    EXPECT_EQ(SecondsSince(start), 2 + 8 * 3600);
    tell(HostEvent::Unfocus);
    loop.Frames(1, 1);
    tell(HostEvent::Focus);
    EXPECT_EQ(SecondsSince(start), 3 + 8 * 3600) << "nothing is added without a pause";
    clock->Advance(8 * 3600); // the machine slept: no frame, and nobody told the window
    loop.Frames(1, 0);
    EXPECT_EQ(SecondsSince(start), 3 + 16 * 3600);

    QXTime::UpdateTimeFromTrustedSource(0, false);
    EXPECT_TRUE(QXTime::ServerContacted());
    EXPECT_EQ(SecondsSince(start), 3 + 16 * 3600);
    QXTime::UpdateTimeFromTrustedSource(1'700'000'000'000, true);
    EXPECT_EQ(QXTime::GetUnixTimestampMilliseconds(), 1'700'000'000'000);
    for (int64_t noDate : {INT64_MAX, 253'402'300'799'999, // no room for it, and none to go on from it
                           86'400'000L, 0L, -1L}) {        // nobody set it
        QXTime::UpdateTimeFromTrustedSource(noDate, true);
        loop.ExpectError("The server's time is no date");
    }
    EXPECT_EQ(QXTime::GetUnixTimestampMilliseconds(), 1'700'000'000'000);
}

TEST(TimeScalerTest, MultipliesItsFactors)
{
    GameLoop loop;
    auto& scaler = SceneObject::Create("time").Add<TimeScaler>();
    TimeScaler::SetGame(0.5f);
    TimeScaler::SetPause(0);
    EXPECT_EQ(Time::Scale(), 0);
    TimeScaler::SetPause(1);
    EXPECT_EQ(Time::Scale(), 0.5f);
    scaler.FreezeGame();
    EXPECT_EQ(Time::Scale(), 0.5f) << "counts from the end of the frame";
    loop.Frames(1);
    EXPECT_EQ(Time::Scale(), 0);
}

} // namespace
} // namespace Krell
