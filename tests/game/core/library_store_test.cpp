// The library's own store with its slots, and the cloud beside it.
#include "game/core/cloud.h"
#include "tests/engine/game_loop.h"

namespace Ostrel {
namespace {

using Store = QXPropertyStore;
using Story = std::vector<std::string>;

struct LibraryStoreTest : testing::Test {
    // Static because it is called to construct loop, before the fixture is complete.
    static EngineOptions Options()
    {
        EngineOptions options;
        options.settings = {{"saveVector", "0123456789abcdef"}};
        return options;
    }
    // Stands for a fresh start of the program: emplace destroys the previous store, and Load then
    // fills the new one from what was saved. Gives an empty text when rings is not there.
    std::string ValueAfterLoad(int32_t clientVersion = 1)
    {
        store.emplace("three-lanes-7", clientVersion, "state");
        Store::Load();
        return store->GetPropertyValue("rings");
    }
    GameLoop loop{Options()};
    std::optional<Store> store;
};

TEST_F(LibraryStoreTest, KeepsSlotsApartAndFallsBack)
{
    EXPECT_FALSE(Store::Save(true)) << "there is no store";
    // The handler refers to itself through once, which therefore has to live as long as the
    // handler is registered.
    Store::LoadHandler once = [&once](QXPropertyList&, bool) { Store::RemoveLoadHandler(once); };
    Store::AddLoadHandler(once, false); // leaves in its call: the next one is told all the same
    Story story;
    Store::AddLoadHandler(
        [&](QXPropertyList& list, bool isNew) {
            story.push_back((isNew ? "new " : "old ") + ToText(list.Properties.size()));
        },
        true);
    EXPECT_EQ(ValueAfterLoad(), "");
    // Saved as Rings and asked for as rings: names of properties ignore case.
    store->AddProperty("Rings", 7);
    store->AddProperty("note", "two\nlines");
    EXPECT_TRUE(Store::Save(true));
    // Switches the active slot: the next AddProperty and Save go to slot 2 and leave the first,
    // whose identifier is empty, as it was.
    store->LoadFromIdentifier("2");
    store->AddProperty("rings", 20);
    EXPECT_TRUE(Store::Save(true));
    EXPECT_EQ(story, (Story{"new 0", "new 0"}));

    EXPECT_EQ(ValueAfterLoad(2), "") << "another client version reads nothing";
    EXPECT_EQ(ValueAfterLoad(), "7");
    EXPECT_EQ(store->GetPropertyValue("note"), "two\nlines");
    store->LoadFromIdentifier("player.1");
    EXPECT_TRUE(Store::Save(true));
    EXPECT_EQ(store->GetAllSaveIdentifiers(), (Story{"", "2", "player.1"}));
    store->WipeSaveFile("player.1");
    store->LoadFromIdentifier("");
    EXPECT_EQ(store->GetPropertyValueFromSave("2", "rings"), "20");
    // A save's version is a property named like its identifier, so property 2 in save 2 is what
    // TryGetSaveVersion reads. The number needs more than 32 bits.
    EXPECT_TRUE(store->TrySetPropertyValueOnSave("2", "2", int64_t(3'000'000'000'000'000'000)));
    int64_t version = 0;
    EXPECT_TRUE(store->TryGetSaveVersion("2", version));
    EXPECT_EQ(version, 3'000'000'000'000'000'000);
    EXPECT_EQ(store->GetLastSaveIdentifier(), "2");

    loop.persistent.Write("state", "damaged");
    EXPECT_EQ(ValueAfterLoad(), "7") << "from the backup";
    // The name only ends like ours, and WipeAllSaveFiles has to leave it.
    loop.persistent.Write("other-state", "not ours");
    store->WipeAllSaveFiles();
    EXPECT_TRUE(Files::Exists(Files::Persistent() / "other-state"));
    EXPECT_EQ(ValueAfterLoad(), "");

    // The identifier becomes part of a file name, so one with path separators is refused.
    EXPECT_FALSE(store->TrySetPropertyValueOnSave("/../../escaped", "a", 1));
    for (int i = 0; i < 3; ++i) loop.ExpectError("can't be the name of a save file");
    loop.ExpectError("Unable to save QXPropertyStore data");
}

TEST_F(LibraryStoreTest, ListenersDecideWhetherASaveCounts)
{
    bool resolved = false;
    int successes = 0;
    Store::AddModifySaveHandler([&](QXPropertyList&, bool& conflictsResolved, bool& modified) {
        conflictsResolved = resolved;
        modified = true;
    });
    Store::AddSaveSuccessHandler([&](QXPropertyList&) { ++successes; });
    ValueAfterLoad();
    EXPECT_TRUE(Store::Save(true)) << "modified, and nobody to resolve it";
    // Its mere presence changes the outcome: it resolves nothing, and from now on Save(true) fails
    // while the conflict stands. Save(false) still succeeds.
    Store::AddResolveConflictHandler([](QXPropertyList&, bool, bool&) {});
    EXPECT_FALSE(Store::Save(true));
    EXPECT_TRUE(Store::Save(false));
    resolved = true;
    EXPECT_TRUE(Store::Save(true));
    // The first save, the one with false and the last; the refused one is not counted.
    EXPECT_EQ(successes, 3);

    store->ActiveProperties().AddProperty("decimal", "1,5");
    EXPECT_EQ(store->ActiveProperties().AsFloat("decimal"), 1.5f);
    loop.ExpectError("Property Name: decimal Value: 1,5 was not saved using the InvariantCulture");

    // A folder with something in it occupies the name of slot 3's file, state followed by 3, so
    // that writing there fails. The same error comes five times before the final one.
    std::filesystem::create_directories(loop.persistent.Path() / "state3" / "in the way");
    EXPECT_FALSE(store->TrySetPropertyValueOnSave("3", "a", 1));
    for (int i = 0; i < 5; ++i) loop.ExpectError("Exception occurred during saving");
    loop.ExpectError("Unable to save QXPropertyStore data of save identifier '3'.");
}

TEST_F(LibraryStoreTest, TheCloudBringsItsValuesIntoTheNextSave)
{
    auto& object = SceneObject::Create("cloud");
    auto& cloud = object.Add<QXCloud::Cloud>();
    ProcessManager::ProcessSystemAction(SystemAction::Initialise);
    store.emplace("three-lanes-7", 1, "state");
    ProcessManager::RegisterSystem(Ref<ISystem>(&*store));
    cloud.AddPropertyKeyToSync("rings");
    store->LoadFromIdentifier("2");
    store->AddProperty("rings", 5);
    cloud.MarkPropertyStoreToSynchronize(); // the cloud knows nothing: our value stays
    EXPECT_TRUE(Store::Save(true));
    EXPECT_FALSE(cloud.IsDirty());
    EXPECT_TRUE(Store::Save(true));

    // The cloud tells of a change: its value takes the place of ours.
    std::string key = "2" + ToText(Store::GetCRC("rings")), stamp = "2" + ToText(Store::GetCRC("2"));
    // The keys go into the array as they are, so callers add the quotation marks. A key is the
    // slot's identifier followed by the checksum of the property's name.
    auto message = [](const std::string& keys) {
        return R"({"NSUbiquitousKeyValueStoreChangedKeysKey":[)" + keys +
               R"(], "NSUbiquitousKeyValueStoreChangeReasonKey":0})";
    };
    cloud.Native_CloudDidChange(message('"' + key + '"'));
    EXPECT_TRUE(cloud.IsDirty());
    // The 5 went into the cloud with the saves above; the message makes the next save fetch it and
    // drop this 4.
    store->AddProperty("rings", 4);
    EXPECT_TRUE(Store::Save(true));
    EXPECT_EQ(store->GetPropertyValue("rings"), "5") << "what the cloud held";

    // Empties the cloud for slot 2, so the same message now has no value to bring.
    cloud.ResetData("2");
    cloud.Native_CloudDidChange(message('"' + key + '"'));
    store->AddProperty("rings", 3);
    EXPECT_TRUE(Store::Save(true));
    EXPECT_EQ(store->GetPropertyValue("rings"), "3") << "the cloud has nothing any more";
    cloud.Native_CloudDidChange("{");
    loop.ExpectError("A message of the cloud can't be read");
    object.StartRoutine(cloud.SyncAllSaveIdentifiers("rings"));
    EXPECT_EQ(store->GetSaveIdentifier(), "2");
    ProcessManager::ProcessSystemAction(SystemAction::Shutdown);
    EXPECT_FALSE(Store::IsThereAnySaveHandler() || Store::IsThereAnyLoadHandler());

    // Its scene is unloaded and loaded again.
    DestroyNow(object);
    // object and cloud are gone now, and only the successor may be used. The handlers went with
    // Shutdown, so Initialise has to run again.
    auto& successor = SceneObject::Create("cloud").Add<QXCloud::Cloud>();
    ProcessManager::ProcessSystemAction(SystemAction::Initialise);
    EXPECT_TRUE(Store::IsThereAnySaveHandler());
    successor.Native_CloudDidChange(message('"' + key + '"'));
    EXPECT_TRUE(successor.IsDirty());
}

} // namespace
} // namespace Ostrel
