// What the developers' log keeps and writes. Built for the thread sanitizer, too.
#include "engine/app/main_thread.h"
#include "engine/content/resources.h"
#include "engine/files/files.h"
#include "engine/json/json.h"
#include "game/devtools/log_handler.h"
#include "tests/engine/game_loop.h"
#include <map>
#include <thread>

namespace Krell {
namespace {

struct LogHandlerTest : testing::Test {
    std::unique_ptr<GameLoop> loop;
    QXLogHandler* handler = nullptr;

    void Start(const std::string& setting, DateTime utc = DateTime(2026, 12, 18, 15, 4, 2, DateTime::Kind::Utc))
    {
        EngineOptions options;
        auto clock = std::make_unique<SimulatedClock>(utc);
        this->clock = clock.get();
        options.clock = std::move(clock);
        loop = std::make_unique<GameLoop>(std::move(options));
        loop->content.Write("resources/Log.asset.json",
                            R"({ "type": "QXLogHandlerSettingDataAsset",
                                 "m_logExclusionList": [ { "Name": "net", "Exclusions": [ "[net]" ] } ],
                                 "m_platformSettings": [ { "m_platform": "ANDROID", )" +
                                setting + " } ] }");
        loop->content.Write("scenes/log.json", R"({ "objects": [ { "name": "Log", "components": [
                                 { "type": "QXLogHandler", "m_settingsAsset": "Log" } ] } ] })");
        Scenes::Load("log");
        loop->Frames(2);
        handler = Objects::FindFirst<QXLogHandler>().Get();
    }
    std::map<std::string, std::string> Exported() const
    {
        std::map<std::string, std::string> files;
        for (auto& path : Files::List(loop->persistent.Path() / "Logs"))
            files[path.filename()] = *Files::ReadText(path);
        return files;
    }
    SimulatedClock* clock = nullptr;
};

constexpr const char* kEverything = R"("m_logTypeSupported": "Log, Warning, Error, Assert, Exception")";

TEST_F(LogHandlerTest, WritesEachFormOfItsList)
{
    Start(std::string(kEverything) +
          R"(, "m_stackTraceExtractionPerLogType": "Error, Exception", "m_logExportFormat": "All")");
    handler->LogMessageReceiveThreaded("low", "x\ny\n", LogType::Warning);
    handler->LogMessageReceiveThreaded("lost", "a\nb\n", LogType::Error);
    loop->Frames(1);
    EXPECT_TRUE(handler->LogExport());
    auto files = Exported();
    ASSERT_EQ(files.size(), 3u);
    std::string name = "12-18-2026_3-04-02PM";
    EXPECT_EQ(files[name + ".txt"], "Warning: low\nError: lost\nStack trace:\na\nb\n\n");
    EXPECT_EQ(files[name + ".md"], "**Warning**: low\n*****\n"
                                   "**<span style=\"color:red; font-weight:bold\">Error</span>**: lost\n\n"
                                   "**Stack trace**:\n+ a\n+ b \n*****\n");
    auto json = files[name + ".json"];
    auto second = json.find("}\n{") + 2;
    EXPECT_EQ(Json::parse(json.substr(0, second)), Json({{"Type", 2}, {"Message", "low"}, {"StackTrace", ""}}));
    EXPECT_EQ(Json::parse(json.substr(second)), Json({{"Type", 0}, {"Message", "lost"}, {"StackTrace", "a\nb\n"}}));

    handler->LogFlush(); // traces without a line break at their end, or shorter than what is cut
    for (auto* trace : {"a", "ab\ncd"}) handler->LogMessageReceiveThreaded("e", trace, LogType::Error);
    loop->Frames(1);
    auto text = handler->LogGetInMarkdownFormat();
    EXPECT_NE(text.find("\n+ a\n*****"), text.npos);
    EXPECT_NE(text.find("\n+ ab\n+ cd\n*****"), text.npos);
}

TEST_F(LogHandlerTest, KeepsWhatItsSettingsAskFor)
{
    Start(R"("m_logTypeSupported": "Log, Error")");
    auto kept = [&](const std::string& text, LogType type) {
        size_t before = handler->LogMessages().size();
        handler->LogMessageReceiveThreaded(text, "trace\n", type);
        loop->Frames(1);
        return handler->LogMessages().size() > before;
    };
    EXPECT_TRUE(kept("a", LogType::Log));
    EXPECT_FALSE(handler->LogMessages().back().HasStackTrace());
    EXPECT_FALSE(kept("a", LogType::Warning));
    EXPECT_FALSE(kept("a", LogType(17)));
    EXPECT_FALSE(kept("lost [net]", LogType::Error));
    EXPECT_TRUE(kept("lost [NET]", LogType::Error));
    handler->EnableExclusionList("net", false);
    EXPECT_TRUE(kept("lost [net]", LogType::Error));
}

TEST_F(LogHandlerTest, WritesWhatGrewTooLargeAndWhatCameLast)
{
    Start(std::string(kEverything) + R"(, "m_maxLogSizeInMB": 1, "m_logExportStage": "OnAppQuit, OnAppPause")");
    for (int i = 0; i < 1000; ++i) Log::Info(std::string(1000, 'x'));
    loop->Frames(1);
    EXPECT_TRUE(handler->LogMessages().empty());
    ASSERT_EQ(Exported().size(), 1u);
    EXPECT_EQ(std::ranges::count(Exported().begin()->second, '\n'), 1000);

    // In the same second, and not drained yet: neither lost nor in the place of the first file.
    Log::Info("paused");
    loop->engine->Post({HostEvent::Pause});
    loop->Frames(1, 0);
    Log::Info("the reason");
    loop->engine->Post({HostEvent::Quit});
    loop->Frames(1, 0);
    std::string all;
    for (auto& [name, text] : Exported()) all += name + "\n" + (text.size() < 1000 ? text : "");
    EXPECT_NE(all.find("_2.txt\nLog: paused\n"), all.npos) << all;
    EXPECT_NE(all.find("Log: the reason\n"), all.npos) << all;
}

TEST_F(LogHandlerTest, AFullDiskCostsNeitherTheLogNorTheMemory)
{
    Start(std::string(kEverything) + R"(, "m_maxLogSizeInMB": 1)");
    loop->persistent.Write("Logs", "a file where the folder should be");
    for (int i = 0; i < 13; ++i) {
        Log::Info(std::string(1'000'000, char('a' + i)));
        loop->Frames(1);
    }
    loop->ExpectError("The log can't be written"); // once
    EXPECT_LE(handler->LogMessages().size(), 11u);
    EXPECT_EQ(handler->LogMessages().back().Message[0], 'm');
    std::filesystem::remove(loop->persistent.Path() / "Logs");
    Log::Info(std::string(1'000'000, 'z'));
    loop->Frames(1);
    EXPECT_TRUE(handler->LogMessages().empty());
    EXPECT_EQ(Exported().size(), 1u);
}

TEST_F(LogHandlerTest, AListenerThatFailsHoldsNothingUp)
{
    Start(kEverything);
    size_t before = handler->LogMessages().size();
    auto fails = handler->OnLogMessageReceived.Add([](auto&) { throw std::runtime_error("no"); });
    for (int i = 0; i < 10; ++i) Log::Info("message");
    loop->Frames(3);
    EXPECT_EQ(handler->LogMessages().size(), before + 12); // and what was told of the failure, once a frame
    for (int i = 0; i < 3; ++i) loop->ExpectError("no In a listener of the developers' log.");
}

TEST_F(LogHandlerTest, TakesMessagesOfManyThreadsInTheirOrder)
{
    constexpr int kThreads = 8, kMessages = 10'000;
    Start(kEverything);
    int received = 0;
    auto listener = handler->OnLogMessageReceived.Add([&](const QXLogMessage& message) {
        EXPECT_TRUE(MainThread::IsCurrent());
        if (message.Message == "echo") return;
        if (received++ == 0) Log::Info("echo"); // comes in the next frame
    });
    std::atomic<int> running = kThreads;
    std::vector<std::thread> threads;
    for (int t = 0; t < kThreads; ++t)
        threads.emplace_back([&, t] {
            for (int i = 0; i < kMessages; ++i) {
                Log::Info(std::to_string(t) + " " + std::to_string(i));
                if (i % 1000 == 0) Log::Info("[net] left out");
            }
            --running;
        });
    while (running) {
        loop->Frames(1);
        handler->EnableExclusionList("net", true); // while the others read it
    }
    for (auto& thread : threads) thread.join();
    loop->Frames(2);
    EXPECT_EQ(received, kThreads * kMessages);
    int next[kThreads] = {};
    for (auto& message : handler->LogMessages()) {
        if (message.Message == "echo") continue;
        int thread = message.Message[0] - '0';
        ASSERT_EQ(message.Message, std::to_string(thread) + " " + std::to_string(next[thread]++));
    }
}

} // namespace
} // namespace Krell
