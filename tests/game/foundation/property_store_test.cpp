// The saved state: what a player owns must come back, whatever happened to the files.
#include "engine/files/files.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/property_store.h"
#include "tests/engine/game_loop.h"
#include <csignal>
#include <ctime>
#include <random>
#include <sys/wait.h>

namespace Krell {
namespace {

using namespace QXPropertyStore;

class Owner : public Component {
    TYPE(Owner)
public:
    void Event_OnPropertyStoreSave(QXPropertyList* list)
    {
        Save(); // dropped: one is under way
        for (auto& [name, value] : values) list->AddProperty(name, value);
        if (failsToSave) throw std::runtime_error("half-way through");
    }
    void Event_OnPropertyStoreLoad(QXPropertyList* list)
    {
        ++loads;
        if (failsToLoad) throw std::runtime_error("before it had its values");
        for (auto& [name, value] : values) value = list->AsString(name).value_or("missing");
    }
    void OnCreate() override
    {
        QXEventDispatch::RegisterInterest(PropertyStore_SaveEvent, this);
        QXEventDispatch::RegisterInterest(PropertyStore_LoadEvent, this);
    }
    std::vector<std::pair<std::string, std::string>> values;
    int loads = 0;
    bool failsToLoad = false, failsToSave = false;
};
DESCRIBE(Owner, Component) { MEMBERS(Event_OnPropertyStoreSave, Event_OnPropertyStoreLoad) }

// One start of the game on a folder that outlives it.
struct GameSession {
    explicit GameSession(const TemporaryFolder& folder,
                         std::vector<std::pair<std::string, std::string>> values = {{"rings", "0"}})
        : loop(Options(folder))
    {
        SetKey("three-lanes-7");
        owner = &SceneObject::Create("owner").Add<Owner>();
        owner->values = std::move(values);
    }
    static EngineOptions Options(const TemporaryFolder& folder)
    {
        EngineOptions options;
        options.persistent = folder.Path();
        options.settings = {{"savePlaceholderPassphrase", "not-yet-the-passphrase"},
                            {"saveVector", "0123456789abcdef"}};
        return options;
    }
    std::string Loaded()
    {
        Load();
        return owner->values[0].second;
    }
    GameLoop loop;
    Owner* owner;
};

struct StoreTest : testing::Test {
    void Play(const std::string& rings)
    {
        GameSession session(folder);
        Load();
        session.owner->values[0].second = rings;
        Save();
    }
    TemporaryFolder folder;
    std::string Primary() { return (folder.Path() / "save").string(); }
    void Damage(const std::string& file, const std::function<void(Bytes&)>& change)
    {
        auto bytes = *Files::ReadBytes(folder.Path() / file);
        change(bytes);
        folder.Write(file, std::string(AsText(bytes)));
    }
};

TEST_F(StoreTest, ComesBackAfterARestartWithTypesAndLineBreaks)
{
    std::string free = "a\nb\r\nc\\n";
    {
        GameSession session(folder, {{"Name", free},
                                     {"after", "\x01"
                                               "x"},
                                     {"empty", ""}});
        Load();
        session.owner->values = {{"Name", free},
                                 {"after", "\x01"
                                           "x"},
                                 {"empty", ""}};
        Save();
    }
    GameSession session(folder, {{"name", ""}, {"after", ""}, {"empty", "x"}});
    Load();
    EXPECT_EQ(session.owner->values[0].second, free);
    EXPECT_EQ(session.owner->values[1].second, "\x01"
                                               "x");
    EXPECT_EQ(session.owner->values[2].second, "");
    EXPECT_EQ(*Files::ReadBytes(folder.Path() / "save"), *Files::ReadBytes(folder.Path() / "save-backup"));
}

TEST_F(StoreTest, DamagedFilesFallBackAndNeverFail)
{
    struct Case {
        const char* name;
        std::function<void(Bytes&)> primary;
        bool backupToo;
        const char* rings;
        const char* reason; // none: usable
    } cases[] = {
        {"another version", [](Bytes& b) { b[0] = 4; }, false, "1000", "the version 4"},
        {"cut in half", [](Bytes& b) { b.resize(5 + 16); }, true, "missing", "damaged"},
        {"a length beyond the file", [](Bytes& b) { b[1] = b[2] = b[3] = 0xFF, b[4] = 0x7F; }, false, "1000",
         "damaged"},
        {"a negative length", [](Bytes& b) { b[4] = 0xFF; }, true, "missing", "cut off"},
        {"the tail of an older file", [](Bytes& b) { b.insert(b.end(), 48, 7); }, true, "1000", nullptr},
        {"a digit that became another", [](Bytes& b) { b[6] ^= 1; }, false, "1000", "damaged"},
        {"empty", [](Bytes& b) { b.clear(); }, true, "missing", "empty"},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.name);
        for (auto* file : {"save", "save-backup", "save-unreadable"}) std::filesystem::remove(folder.Path() / file);
        Play("1000");
        Damage("save", c.primary);
        if (c.backupToo) Damage("save-backup", c.primary);
        GameSession session(folder);
        EXPECT_EQ(session.Loaded(), c.rings);
        EXPECT_TRUE(CanSave());
        for (int file = 0; c.reason && file <= c.backupToo; ++file) session.loop.ExpectError(c.reason);
    }
}

TEST_F(StoreTest, WhatCannotBeReadIsKeptAndWhatCannotBeOpenedIsLeftAlone)
{
    Play("1000");
    Damage("save", [](Bytes& b) { b[0] = 9; });
    Damage("save-backup", [](Bytes& b) { b[20] ^= 1; });
    auto before = *Files::ReadBytes(Primary());
    for (auto rings : {"5", "6"}) {
        GameSession session(folder);
        Load();
        session.owner->values[0].second = rings;
        Save();
        session.loop.ExpectError("the version 9");
        if (rings[0] == '5') session.loop.ExpectError("save-backup is not usable: it is damaged");
        EXPECT_EQ(session.Loaded(), rings);
        EXPECT_EQ(*Files::ReadBytes(Primary() + "-unreadable"), before) << "the first one is kept";
        Damage("save", [](Bytes& b) { b[0] = 9; });
    }

    std::filesystem::remove(Primary());
    std::filesystem::create_symlink("save", Primary()); // leads nowhere: there is a file, and nobody can open it
    for (auto rings : {"7", "8"}) {
        GameSession session(folder);
        EXPECT_EQ(session.Loaded(), rings[0] == '7' ? "6" : "7");
        session.loop.ExpectError("Cannot read");
        session.owner->values[0].second = rings;
        Save();
    }
    EXPECT_TRUE(std::filesystem::is_symlink(Primary()));
}

TEST_F(StoreTest, AListenerThatFailsHarmsNobodyAndKeepsItsOldValues)
{
    auto start = [&](bool failsToLoad, bool failsToSave, const char* rings) {
        GameSession session(folder);
        auto& second = SceneObject::Create("second").Add<Owner>();
        second.values = {{"volume", "1"}};
        session.owner->failsToLoad = failsToLoad;
        session.owner->failsToSave = failsToSave;
        Load();
        std::string loaded = session.owner->values[0].second + " " + second.values[0].second;
        session.owner->values[0].second = rings;
        second.values[0].second = rings;
        Save();
        for (int failures = 0; failures < failsToLoad + (failsToSave && !failsToLoad); ++failures)
            session.loop.ExpectError("Owner");
        return loaded;
    };
    EXPECT_EQ(start(false, false, "10"), "missing missing");
    EXPECT_EQ(start(true, false, "20"), "0 10") << "the second one has its values";
    EXPECT_EQ(start(false, true, "30"), "10 20") << "what never was loaded isn't saved";
    EXPECT_EQ(start(false, false, "40"), "10 30") << "half a saving counts for nothing";
}

TEST_F(StoreTest, ASaveBeforeTheLoadCannotReplaceWhatThePlayerOwns)
{
    Play("1000");
    {
        GameSession session(folder);
        Save(); // the application was paused while the game was starting
        session.loop.ExpectError("before the saved state has been loaded");
    }
    GameSession session(folder);
    EXPECT_EQ(session.Loaded(), "1000");
}

TEST_F(StoreTest, AFailedWriteKeepsTheOldFilesAndTheGameGoesOn)
{
    Play("1000");
    GameSession session(folder);
    Load();
    std::filesystem::rename(folder.Path(), folder.Path().string() + "-away");
    std::ofstream(folder.Path()) << "no folder any more";
    Save();
    session.loop.ExpectError("Save failed, retrying");
    session.loop.ExpectError("Forced garbage collection");
    session.loop.ExpectError("could not be saved");
    EXPECT_TRUE(CanSave() && LastSaveFailed());

    auto comesBack = Log::Subscribe([&](const LogMessage& message) {
        if (message.text.find("Save failed, retrying") == std::string::npos) return;
        std::filesystem::remove(folder.Path());
        std::filesystem::rename(folder.Path().string() + "-away", folder.Path());
    });
    session.owner->values[0].second = "1001";
    Save();
    session.loop.ExpectError("Save failed, retrying");
    session.loop.ExpectError("Forced garbage collection");
    session.loop.ExpectError("Save succeeded on retry");
    EXPECT_FALSE(LastSaveFailed());
    comesBack.Cut();
    EXPECT_EQ(session.Loaded(), "1001");
}

// A process that saves without a pause is killed at any moment. What it had saved must be there, and whole.
TEST_F(StoreTest, AKilledProcessLosesNothingItHadSaved)
{
    std::minstd_rand random(7);
    long counter = 0;
    for (int run = 0; run < 60; ++run) {
        GameSession session(folder, {{"one", "0"}, {"two", "0"}});
        Load();
        auto& values = session.owner->values;
        ASSERT_EQ(values[0].second, values[1].second) << "half of one save and half of another";
        long loaded = run == 0 ? 0 : std::stol(values[0].second);
        ASSERT_GE(loaded, counter) << "an older state came back";

        int finished[2];
        ASSERT_EQ(pipe(finished), 0);
        pid_t child = fork();
        if (child == 0) {
            for (long next = loaded + 1;; ++next) {
                // Of other lengths each time, so that a half-written file would not fit.
                values[0].second = values[1].second = std::string(size_t(next % 40), '0') + std::to_string(next);
                Save();
                if (write(finished[1], &next, sizeof next) != sizeof next) _exit(1);
            }
        }
        close(finished[1]);
        ASSERT_EQ(read(finished[0], &counter, sizeof counter), ssize_t(sizeof counter));
        usleep(random() % 3000);
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        while (read(finished[0], &counter, sizeof counter) == sizeof counter) {
        }
        close(finished[0]);
    }
}

TEST(PropertyListTest, ManyPropertiesAreReadInNoTime)
{
    GameLoop loop(GameSession::Options(TemporaryFolder()));
    QXPropertyList list, read;
    for (uint32_t hash = 1; hash <= 200'000; ++hash) list.Properties.push_back({std::nullopt, hash, ""});
    auto file = ToFile(list);
    auto start = std::clock(); // the processor's time: the machine may be busy
    ASSERT_TRUE(FromFile(file, read));
    EXPECT_LT(std::clock() - start, 10 * CLOCKS_PER_SEC) << "17 s when each one looks through all before it";
    EXPECT_EQ(read.Properties.size(), list.Properties.size());
}

TEST(PropertyListTest, ValuesAsTextAndBack)
{
    GameLoop loop;
    QXPropertyList list;
    list.AddProperty("Save Property Int", 56);
    list.AddProperty("save property int", 57);
    list.AddProperty("long", int64_t(999999999999999999));
    list.AddProperty("small", 0.00001f);
    list.AddProperty("large", 10000000.f);
    list.AddProperty("double", 99.99);
    list.AddProperty("bool", true);
    list.AddProperty("state", State::Saving);
    ASSERT_EQ(list.Properties.size(), 7u);
    EXPECT_EQ(list.Properties[0].m_name, "Save Property Int") << "the first name stays";
    EXPECT_EQ(list.AsInt("SAVE PROPERTY INT"), 57);
    EXPECT_EQ(list.AsLong("long"), 999999999999999999);
    EXPECT_EQ(list.AsString("small"), "1E-05");
    EXPECT_EQ(list.AsString("large"), "1E+07");
    EXPECT_EQ(list.AsDouble("double"), 99.99);
    EXPECT_TRUE(list.AsBool("bool"));
    EXPECT_EQ(list.AsString("state"), "Saving");
    EXPECT_EQ(list.AsInt("state"), 0);
    loop.ExpectError("\"state\" can't be read");
    EXPECT_EQ(QXPropertyList::HashOf("StringWithVariableCase"), 1017057915u);
    EXPECT_FALSE(list.RemoveProperty("nothing"));
    EXPECT_TRUE(list.RemoveProperty("LONG"));
    EXPECT_FALSE(list.PropertyValid("long"));
}

} // namespace
} // namespace Krell
