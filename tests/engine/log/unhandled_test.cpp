#include "engine/log/unhandled.h"
#include <gtest/gtest.h>
#include <thread>

namespace engine {
namespace {

TEST(UnhandledExceptionTest, ListenersHearOfItBeforeTheProcessEnds)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    auto report = OnUnhandledException([](std::exception_ptr failure) {
        try {
            std::rethrow_exception(failure);
        } catch (const std::exception& e) {
            std::fprintf(stderr, "last words: %s\n", e.what());
        }
    });
    EXPECT_DEATH(std::thread([] { throw std::runtime_error("a worker fell"); }).join(), "last words: a worker fell");
}

} // namespace
} // namespace engine
