#include "engine/app/guid.h"
#include "engine/device/actions.h"
#include "engine/device/device.h"
#include "engine/device/facts_by_name.h"
#include "tests/engine/game_loop.h"

namespace engine {
namespace {

TEST(DeviceTest, TheIdentifierSurvivesARestartAndIsAnInstallationsOwn)
{
    TemporaryFolder folder;
    auto start = [](const std::filesystem::path& persistent, uint64_t seed) {
        EngineOptions options;
        options.persistent = persistent;
        options.seed = seed;
        GameLoop loop(std::move(options));
        auto identifier = DeviceIdentifier();
        loop.Frames(1);
        return identifier;
    };
    auto first = start(folder.Path(), 1);
    EXPECT_EQ(start(folder.Path(), 2), first);
    EXPECT_NE(start({}, 3), first);
    auto guid = Guid::Parse(first);
    ASSERT_TRUE(guid);
    EXPECT_EQ(guid->ToText(), first);
    for (auto wrong : {"", "0123", "01234567-89ab-cdef-0123-456789abcdeg", "0123456789ab-cdef-0123-456789abcdef-"})
        EXPECT_FALSE(Guid::Parse(wrong)) << wrong;
}

TEST(DeviceTest, OpensOnlyLinksThatAreMeantForPeople)
{
    GameLoop loop;
    std::vector<std::string> opened;
    SetDeviceActions(
        {.openLink = [&](auto& address) { return opened.push_back(address), true; }, .writeClipboard = {}});
    EXPECT_TRUE(OpenLink("https://example.com/a b"));
    EXPECT_TRUE(OpenLink("mailto:help@example.com?subject=Hello"));
    for (auto address : {"file:///etc/passwd", "javascript:alert(1)", "-rf", "/bin/sh", "", "ftp://example.com"})
        EXPECT_FALSE(OpenLink(address)) << address;
    EXPECT_EQ(opened, (std::vector<std::string>{"https://example.com/a%20b", "mailto:help@example.com?subject=Hello"}));
}

TEST(DeviceTest, FactsCanBeGivenByName)
{
    DeviceFacts facts;
    SetFact(facts, "version", "1.5");
    SetFact(facts, "memoryMegabytes", "2048");
    SetFact(facts, "dpi", "0");
    EXPECT_EQ(facts.version, "1.5");
    EXPECT_EQ(facts.memoryMegabytes, 2048);
    EXPECT_THROW(SetFact(facts, "memoryMegabytes", "much"), std::invalid_argument);
    EXPECT_THROW(SetFact(facts, "colour", "red"), std::invalid_argument);

    EngineOptions options;
    options.device = facts;
    GameLoop loop(std::move(options));
    EXPECT_EQ(Device().version, "1.5");
    EXPECT_EQ(Device().dpi, 100) << "0 would make a drag of every click";
}

} // namespace
} // namespace engine
