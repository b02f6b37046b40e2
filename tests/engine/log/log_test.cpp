#include "engine/log/guard.h"
#include "engine/log/log.h"
#include <gmock/gmock.h>

namespace engine {

struct LogTester {
    __attribute__((noinline)) void Complain(LogType type) const { Log::Write(type, "text"); }
    __attribute__((noinline)) void Call(LogType type) const
    {
        Complain(type);
        asm volatile(""); // no tail call: this function stays on the stack
    }
};

namespace {

TEST(LogTest, ErrorsTellWhoHadCalled)
{
    std::vector<std::string> traces;
    auto log = Log::Subscribe([&](const LogMessage& message) { traces.push_back(message.trace); });
    LogTester().Call(LogType::Log);
    LogTester().Call(LogType::Error);
    Guard("a door", [] { throw std::runtime_error("stuck"); });
    ASSERT_EQ(traces.size(), 3u);
    EXPECT_THAT(traces[0], testing::MatchesRegex("engine\\.LogTester:Complain\\(\\) \\(at log_test.cpp:[0-9]+\\)\n"));
    EXPECT_THAT(traces[1], testing::StartsWith(traces[0] + "engine.LogTester:Call()\n"));
    EXPECT_THAT(traces[2], testing::StartsWith("a door\n"));
    EXPECT_THAT(traces[2], testing::HasSubstr("ErrorsTellWhoHadCalled"));
}

} // namespace
} // namespace engine
