// Logging, the listeners of crash reports, the device's services.
#include "engine/bridge/stand_in.h"
#include "engine/content/resources.h"
#include "engine/device/device.h"
#include "engine/log/guard.h"
#include "engine/log/unhandled.h"
#include "game/core/debug.h"
#include "game/core/qx_core.h"
#include "tests/engine/game_loop.h"
#include <thread>

namespace Ostrel {
namespace {

// Writes down all it is told, as one line for each call. Take empties the story, so every check
// sees only what came since the last one.
class Reporter : public Object {
    TYPE(Reporter)
public:
    void OnError(const std::string& text, int code) { story.push_back("error " + text + " " + std::to_string(code)); }
    void OnException(const std::string& text, const std::string&, int code)
    {
        story.push_back("exception " + text + " " + std::to_string(code));
    }
    void OnBreadcrumb(const std::string& text) { story.push_back("crumb " + text); }
    void OnKey(const std::string& key, int value) { story.push_back(key + "=" + std::to_string(value)); }
    void OnStatus(int status) { story.push_back("status " + std::to_string(status)); }
    std::vector<std::string> Take() { return std::exchange(story, {}); }
    std::vector<std::string> story;
};
DESCRIBE(Reporter) {}
using Story = std::vector<std::string>;

// The core is not made by the fixture itself, so that a test can first try what happens without
// one.
struct CoreServicesTest : testing::Test {
    void AddCore()
    {
        core = &SceneObject::Create("QXCore").Add<QXCore>();
        core->AddLogErrorHandler({&reporter, &Reporter::OnError});
        core->AddLogExceptionHandler({&reporter, &Reporter::OnException});
        core->AddBreadcrumbHandler({&reporter, &Reporter::OnBreadcrumb});
        // Both kinds of breadcrumbs go to one method and look alike in the story.
        core->AddDevBreadcrumbHandler({&reporter, &Reporter::OnBreadcrumb});
        core->AddCustomKeyIntHandler({&reporter, &Reporter::OnKey});
        core->AddTrackingAuthorisationHandler({&reporter, &Reporter::OnStatus});
    }
    GameLoop loop;
    Reporter reporter;
    Ref<QXCore> core;
};

TEST_F(CoreServicesTest, ErrorsAndBreadcrumbsReachTheListenersOnceTheCoreIsThere)
{
    // Written to the log but kept for nobody: the story taken further down begins with the jammed
    // door.
    QXOutput::LogError("too early");
    QXOutput::Breadcrumb("too early");
    loop.ExpectError("too early");
    AddCore();
    QXOutput::LogError(false, "not logged");
    // The object's name is added in the log only; the listeners get the bare text, with 0 for the
    // code.
    QXOutput::LogError("door jammed", &core->Owner());
    loop.ExpectError("door jammed (QXCore)");
    QXOutput::Breadcrumb("opened page");
    EXPECT_EQ(reporter.Take(), (Story{"error door jammed 0", "crumb opened page"}));

    // Without an argument a toggle turns the present state round, here to off for both kinds of
    // breadcrumbs. The handlers of errors are not touched by it.
    core->ToggleBreadcrumbHandlers();
    core->ToggleCustomKeyHandler(false);
    QXOutput::Breadcrumb("unheard");
    QXOutput::DevBreadcrumb("unheard");
    core->CustomKeyInt("zone", 3);
    core->LogError("heard", 7);
    core->ToggleCustomKeyHandler();
    core->CustomKeyInt("zone", 4);
    EXPECT_EQ(reporter.Take(), (Story{"error heard 7", "zone=4"}));

    // As in a release: nothing is written, and still the error is reported.
    Log::SetEnabled(false);
    QXOutput::LogError("silent");
    Log::SetEnabled(true);
    // An error from another thread waits for the next frame of the loop. That is why the story
    // holds only the silent one at first.
    std::thread([] { QXOutput::LogError("from a worker"); }).join();
    EXPECT_EQ(reporter.Take(), (Story{"error silent 0"}));
    loop.Frames(1);
    loop.ExpectError("from a worker");
    EXPECT_EQ(reporter.Take(), (Story{"error from a worker 0"}));

    DestroyNow(core->Owner());
    QXOutput::LogError("too late");
    loop.ExpectError("too late");
    EXPECT_TRUE(reporter.Take().empty());
}

// The listener added here both logs and throws. Its own error is written but not handed to the
// listeners again, and what it throws is caught and reported as an exception.
TEST_F(CoreServicesTest, LoggingNeverFailsAndNeverGoesInCircles)
{
    AddCore();
    core->AddLogErrorHandler([](const std::string&, int) {
        QXOutput::LogError("no line to the office");
        throw std::runtime_error("line cut");
    });
    EXPECT_NO_THROW(QXOutput::LogError("door jammed"));
    for (auto* message : {"door jammed", "no line to the office", "line cut"}) loop.ExpectError(message);
    EXPECT_EQ(reporter.Take(), (Story{"error door jammed 0", "exception line cut In a listener of crash reports. 0"}));
}
// A const char* turns into a bool by itself, so two texts could be taken for a condition and its
// message. The assertion below keeps such a call from compiling.
template<class... A>
concept IsLogged = requires(A... arguments)
{
    QXOutput::LogError(arguments...);
};
static_assert(IsLogged<bool, const char*> && !IsLogged<const char*, const char*>, "a text is no condition");

TEST_F(CoreServicesTest, ExceptionsAndNativeMessagesComeByThemselves)
{
    AddCore();
    // If a second core made the log be listened to twice, each exception would stand twice in the
    // story below.
    DestroyNow(core->Owner());
    AddCore(); // the log is listened to once, for whoever is there
    Guard("a test", [] { throw std::runtime_error("lost wheel."); });
    loop.ExpectError("lost wheel");
    // No frame is run before the story is taken, unlike with a mere LogError from a worker. The
    // code that is reported is that of the system_error.
    std::thread([] { // its last words are heard at once
        TellUnhandledException(std::make_exception_ptr(std::system_error(ENOSPC, std::generic_category(), "disk")));
    }).join();
    // An int carries no text to report and leaves nothing in the story.
    TellUnhandledException(std::make_exception_ptr(42)); // no exception
    EXPECT_EQ(reporter.Take(), (Story{"exception lost wheel. In a test. 0",
                                      "exception disk: No space left on device " + std::to_string(ENOSPC)}));

    // Posted messages are delivered in the next frame. An empty text arrives as status 0.
    Bridge::Post("QXCore", "Native_TrackingAuthorisationStatus", "3");
    Bridge::Post("QXCore", "Native_TrackingAuthorisationStatus", "");
    loop.Frames(1);
    EXPECT_EQ(reporter.Take(), (Story{"status 3", "status 0"}));
}

TEST_F(CoreServicesTest, LowMemoryLeavesACrumbAtMostEveryFiveSeconds)
{
    AddCore();
    // Nobody holds this asset, so the low memory warning lets go of it.
    Resources::Put("Unused", Asset<TextAsset>::Make());
    TellLowMemory();
    EXPECT_TRUE(Resources::Loaded().empty());
    // After 2 seconds a warning leaves no crumb. With the 3 seconds further down 5 have passed,
    // and one is left again.
    loop.Frames(1, 2);
    TellLowMemory();
    EXPECT_EQ(reporter.Take(), (Story{"crumb Low Memory Warning"}));
    loop.Frames(1, 3);
    TellLowMemory();
    EXPECT_EQ(reporter.Take(), (Story{"crumb Low Memory Warning"}));
    DestroyNow(core->Owner());
    // Without a core the warning has nobody to tell and must still pass quietly.
    TellLowMemory();
}

TEST_F(CoreServicesTest, DeviceQuestionsHaveFallbacks)
{
    EXPECT_THROW(QXCore::GetDeviceLocale(), std::logic_error) << "before the first core";
    AddCore();
    EXPECT_EQ(QXCore::GetDeviceLocale(), "en_US");
    EXPECT_EQ(QXCore::GetPixelsFromNativeUnitDistance(50), 31) << "at 100 dots an inch";
    // From here each call to the device fails. Language and country both fall back to "en", and a
    // distance comes back as it was given, cut to a whole number: 50.9 gives 50.
    for (auto* method : {"Host_GetLanguageCode", "Host_GetISO2CountryCode", "Host_GetPixelsFromNativeUnitDistance"})
        Bridge::Script("ostrel.qxcore.QXCore", method, [](auto&) -> NativeValue { throw BridgeError("gone"); });
    EXPECT_EQ(QXCore::GetDeviceLocale(), "en_en");
    EXPECT_EQ(QXCore::GetPixelsFromNativeUnitDistance(50.9f), 50);
    loop.ExpectError("GetLanguageCode exception - ");
    loop.ExpectError("GetISO2CountryCode exception - ");
    loop.ExpectError("GetPixelsFromNativeUnitDistance exception - ");

    EXPECT_FALSE(QXCore::DoesThisDeviceHaveASafeArea());
    auto facts = Device();
    // Room at the bottom alone makes a safe area, but no notch at the top.
    facts.safeBottom = 40;
    SetDevice(facts);
    EXPECT_TRUE(QXCore::DoesThisDeviceHaveASafeArea());
    EXPECT_FALSE(QXCore::DoesThisDeviceHaveATopNotch());

    QXHealthMonitor::Start();
    using Health = QXHealthMonitor::HealthData;
    // A part that is no number counts as 0, while a text with too few parts gives empty data and
    // an error.
    for (auto& [text, data] :
         std::map<std::string, Health>{{"7,12,x", {7, 12, 0}}, {"1,2,3", {1, 2, 3}}, {"7,12", {}}}) {
        Bridge::Reply("ostrel.qxcore.QXHealthMonitor", "GetHealthData", text);
        EXPECT_EQ(QXHealthMonitor::GetHealthData(), data) << text;
    }
    loop.ExpectError("Invalid health data received (7,12)");
}

TEST_F(CoreServicesTest, MessagesInPiecesAreLoggedWhole)
{
    {
        // The text is logged as one message when the builder leaves the braces, so there is no
        // error inside them yet. Its length of 9 includes the line break: 3 + 1 + 5. The second
        // builder stays empty and logs nothing.
        auto builder = QXOutput::GetErrorScopedStringBuilder();
        builder.AppendLine("two");
        builder.Append("lines");
        EXPECT_EQ(builder.Length(), 9);
        auto unused = QXOutput::GetErrorScopedStringBuilder();
        EXPECT_TRUE(loop.errors.empty());
    }
    loop.ExpectError("two\nlines");
    // Made without a log behind it, a builder drops what it is given.
    ScopedStringBuilder inert;
    inert.Append("nothing");
    EXPECT_EQ(inert.Length(), 0);

    // A larger unit is used only above 1024 of the smaller one: 1024 bytes stay bytes, and 1025
    // become 1.00KB.
    for (auto& [size, text] : std::map<int64_t, const char*>{
             {1024, "1024B"}, {1025, "1.00KB"}, {1 << 20, "1024.00KB"}, {1 << 30, "1024.00MB"}, {3ll << 30, "3.00GB"}})
        EXPECT_EQ(QXDebug::FormatMemorySize(size), text);

    // A listed word may stand anywhere in the text, but its case has to fit: "Ping" does not
    // exclude "a ping came".
    ExclusionList list{"noise", {"Ping", "pong"}};
    EXPECT_TRUE(list.IsExcluded("a pong came"));
    EXPECT_FALSE(list.IsExcluded("a ping came"));
    list.SetEnabled(false);
    EXPECT_FALSE(list.IsExcluded("a pong came"));
}

} // namespace
} // namespace Ostrel
