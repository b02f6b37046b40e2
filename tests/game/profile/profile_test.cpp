// The player's profile from its first start through a long life: what was earned must be there the next time.
#include "engine/audio/mixer.h"
#include "engine/files/files.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/property_store.h"
#include "game/profile/characters/character_unlocks.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/state/player_state_manager.h"
#include "game/run/global_settings.h"
#include "tests/engine/game_loop.h"
#include <random>

namespace Krell {
namespace {

using Stat = PlayerStats::Stat;
using GenericStat = PlayerStats::GenericStat;

// One start of the game, as far as the profile is concerned, on a folder that outlives it.
struct Start {
    explicit Start(const TemporaryFolder& folder, const char* edition = "kids") : loop(Options(folder, edition))
    {
        auto& object = SceneObject::Create("managers");
        for (auto* type :
             {"PlayerStateManager", "PlayerStats", "GlobalSettings", "FTUEManager", "Scoring", "CharacterUnLocks",
              "TicketManager", "DailyLoginBonusManager", "SpriteInventory", "SpriteDropManager", "MissionManager",
              "NotificationManager", "SpriteSlots", "QXCrashReport", "QXPluginController"})
            object.Add(type);
        loop.Frames(1);
        loop.ExpectError("No crash report app keys exist.");
        QXPropertyStore::SetKey("three-lanes-7");
    }
    static EngineOptions Options(const TemporaryFolder& folder, const char* edition)
    {
        EngineOptions options;
        options.persistent = folder.Path();
        options.settings = {{"edition", edition},
                            {"savePlaceholderPassphrase", "not-yet-the-passphrase"},
                            {"saveVector", "0123456789abcdef"}};
        return options;
    }
    Start& Loaded()
    {
        QXPropertyStore::Load();
        return *this;
    }
    PlayerStateManager& Manager() { return *PlayerStateManager::Instance(); }
    const ProfileValues& Profile() { return PlayerState::Instance()->Values(); }
    void BeginRun()
    {
        QXEventDispatch::GenerateEvent("StartRunning");
        loop.ExpectError("no scene for the overlay"); // there are no screens here
    }
    void Quit() { loop.engine.reset(); }
    GameLoop loop;
};

void Change(const std::function<void(EditablePlayerState&)>& change)
{
    WithPlayerStateWriter("test", [&](PlayerStateWriter& writer) { change(writer.PlayerState()); });
}

class UnlocksMore : public Component {
    TYPE(UnlocksMore)
public:
    void Event_OnUnlockCharacter(PlayerStateWriter*)
    {
        QXEventDispatch::UnregisterAllInterests(this);
        if (!std::exchange(m_done, true))
            CharacterUnLocks::Instance()->UnLock(CharacterDefines::Type::Lira, AnalyticsReason::Debug, nullptr);
    }

private:
    bool m_done = false;
};
DESCRIBE(UnlocksMore, Component) { MEMBERS(Event_OnUnlockCharacter) }

struct ProfileTest : testing::Test {
    TemporaryFolder folder;
};

TEST_F(ProfileTest, AFirstStartMakesAWholeProfileInOneTransaction)
{
    Start start(folder);
    start.Loaded();
    auto pending = start.Manager().PlayerStateDataTransactions();
    ASSERT_EQ(pending.size(), 1u);
    EXPECT_EQ(pending[0].TransactionName, "StateCreationTransactionName");
    EXPECT_FALSE(start.Manager().HasTransactionsPending());
    std::map<std::string, std::string> pairs;
    for (auto& pair : *pending[0].Additions->PlayerStateData) pairs[*pair.K] = *pair.V;
    std::pair<const char*, const char*> expected[] = {{"ProfileAPIVersion", "8"},
                                                      {"ProfileDevelopmentVersion", "1"},
                                                      {"CharacterUnlocks", "1"},
                                                      {"CharacterSlots[0]", "0"},
                                                      {"CharacterSlots[1]", "1"},
                                                      {"SpriteSlots[0]", "-1"},
                                                      {"SpriteSlots[2]", "-1"},
                                                      {"Tickets", "1"},
                                                      {"GarnetRingsFree", "5"},
                                                      {"CompletedFTUEPhases", "768"},
                                                      {"PlayersAge", "-1"},
                                                      {"NumUnlockedSpriteInventorySlots", "8"},
                                                      {"GlobalMultiplier", "1"},
                                                      {"MusicVolume", "1"},
                                                      {"LastClaimDate.IsTrustedTime", "True"}};
    for (auto& [key, value] : expected) EXPECT_EQ(pairs[key], value) << key;
    for (auto* key : {"GarnetRings", "GetXPLevel", "FTUEState", "AppRatedVersion"})
        EXPECT_FALSE(pairs.count(key)) << key;
}

TEST_F(ProfileTest, ALaterStartFindsWhatTheLastWriterLeft)
{
    {
        Start start(folder);
        start.Loaded();
        Change([](auto& profile) {
            profile.AddRings(1000);
            profile.SetCharacterState(CharacterDefines::Type::Korvo, {7});
            profile.AddToInbox({.DescriptionString = "a\nb", .RewardInteger = 3});
            profile.AddToInventory("PrizeBox", 2);
            profile.SetDialogManagerProperty("seen", std::nullopt);
        });
        PlayerStats::Instance()->IncreaseStatBy(GenericStat::NumberOfRuns, 7);
        start.Quit();
    }
    for (int again = 0; again < 2; ++again) {
        Start start(folder);
        start.Loaded();
        EXPECT_EQ(start.Profile().Rings, 1000);
        EXPECT_EQ(PlayerState::Instance()->GetCharacterState(CharacterDefines::Type::Korvo).UpgradableLevel, 7);
        EXPECT_EQ(start.Profile().LocalInboxItems.at(0).DescriptionString, "a\nb");
        EXPECT_EQ(PlayerState::Instance()->GetInventoryCount("PrizeBox"), 2);
        EXPECT_EQ(start.Profile().DialogManager.at("seen"), "");
        EXPECT_EQ(PlayerStats::Instance()->GetStat(Stat::NumberOfRuns_TotalProfile), 7 + again);
        start.BeginRun();
        start.Quit();
    }
}

// Writers that close between the building of the profile and the end of its load events used to store zeros.
TEST_F(ProfileTest, TotalsSurviveAWriterInsideTheLoad)
{
    {
        Start start(folder);
        start.Loaded();
        PlayerStats::Instance()->IncreaseStatBy(GenericStat::NumberOfRuns, 7);
        Change([](auto& profile) {
            profile.SetPlayersAge(12);
            profile.SetPlayersAgeRange(-1, -1);
        });
    }
    Start start(folder);
    start.Loaded();
    EXPECT_EQ(start.Profile().PlayersAgeRangeMax, 12);
    EXPECT_EQ(start.Profile().Stats.at("NumberOfRuns_TotalProfile"), 7);
    EXPECT_EQ(PlayerStats::Instance()->GetStat(Stat::NumberOfRuns_TotalProfile), 7);
}

TEST_F(ProfileTest, CurrencyPoolsAndQuietChanges)
{
    Start start(folder);
    start.Loaded();
    Change([](auto& profile) {
        profile.SpendGarnetRings(3);
        profile.AddPurchasedGarnetRings(5);
    });
    Change([](auto& profile) { profile.SpendGarnetRings(3); });
    auto last = start.Manager().PlayerStateDataTransactions().back();
    EXPECT_EQ(last.GarnetRingsFreeDelta, -2);
    EXPECT_EQ(last.GarnetRingsPurchasedDelta, -1);
    EXPECT_EQ(last.GoldRingsDelta, 0);

    size_t count = start.Manager().PlayerStateDataTransactions().size();
    GlobalSettings::Instance()->ChangeMusicVolume(0.5f);
    EXPECT_EQ(start.Manager().PlayerStateDataTransactions().size(), count);
    Change([](auto& profile) { profile.AddRings(10); });
    last = start.Manager().PlayerStateDataTransactions().back();
    EXPECT_EQ(last.GoldRingsDelta, 10);
    std::string changed;
    for (auto& pair : *last.Updates->PlayerStateData) changed += *pair.K + " ";
    EXPECT_NE(changed.find("MusicVolume Rings"), std::string::npos) << changed;
}

TEST_F(ProfileTest, VolumesLiveInTheProfileAndDriveTheMixer)
{
    Start start(folder);
    start.Loaded();
    auto settings = GlobalSettings::Instance();
    settings->ChangeMusicVolume(0.5f);
    settings->ChangeSfxVolume(1.7f);
    EXPECT_EQ(Mixer::Get("musicVolume"), -40);
    EXPECT_EQ(Mixer::Get("sfxVolume"), 0);
    EXPECT_EQ(start.Profile().MusicVolume, 0.5f);
    settings->TemporarilyMuteAudio();
    EXPECT_EQ(Mixer::Get("musicVolume"), -80);
    EXPECT_EQ(settings->MusicVolume(), 0.5f);
    settings->RestoreMutedAudio();
    start.loop.Frames(30);
    EXPECT_NEAR(Mixer::Get("musicVolume"), -60, 1) << "half-way back";
    start.loop.Frames(40);
    EXPECT_EQ(Mixer::Get("musicVolume"), -40);
}

TEST_F(ProfileTest, AFailureInsideAWriterRecordsWhatWasChangedAndGoesOn)
{
    Start start(folder);
    start.Loaded();
    EXPECT_THROW(WithPlayerStateWriter("broken",
                                       [](PlayerStateWriter& writer) {
                                           writer.PlayerState().AddRings(5);
                                           throw std::runtime_error("half-way");
                                       }),
                 std::runtime_error);
    EXPECT_FALSE(PlayerStateWriter::TransationActive());
    EXPECT_EQ(start.Manager().PlayerStateDataTransactions().back().TransactionName, "broken");
}

// A run hands one writer to everybody who has something to book.
TEST_F(ProfileTest, AWholeRunIsOneTransaction)
{
    Start start(folder);
    start.Loaded();
    start.BeginRun(); // has one of its own, for the companions that it takes along
    size_t before = start.Manager().PlayerStateDataTransactions().size();
    for (int frame = 0; frame < 30; ++frame) {
        PlayerStats::Instance()->IncreaseStatBy(GenericStat::DistanceRun, 10);
        start.loop.Frames(1);
    }
    WithPlayerStateWriter("Run", [](PlayerStateWriter& writer) {
        QXEventDispatch::GenerateEvent("EndRunning", &writer, std::string("Died"));
        writer.PlayerState().AddRings(25);
        writer.AttachHiScoreData({500, VJVazTypes::PlayerSnapshot{1, 2}});
    });
    auto pending = start.Manager().PlayerStateDataTransactions();
    ASSERT_EQ(pending.size(), before + 1);
    EXPECT_EQ(pending.back().GoldRingsDelta, 25);
    EXPECT_EQ(pending.back().HiScore->Score, 500);
    EXPECT_EQ(start.Profile().Stats.at("DistanceRun_TotalProfile"), 300);
}

TEST_F(ProfileTest, APurchaseWithAnIncompleteRecordIsNotLost)
{
    {
        Start start(folder);
        start.Loaded();
        WithPlayerStateWriter("purchase", [](PlayerStateWriter& writer) {
            writer.PlayerState().AddPurchasedGarnetRings(50);
            writer.AttachIAPData({.ProductId = "garnets"});
        });
        start.loop.ExpectError("\"purchase\" is incomplete");
    }
    Start start(folder);
    EXPECT_THROW(PlayerStateWriter("too early"), std::logic_error);
    start.Loaded();
    EXPECT_EQ(start.Profile().GarnetRingsPurchased, 50);
}

// Without a server nothing takes the transactions away. A year of play must neither grow the file nor change the
// result.
TEST_F(ProfileTest, ALongLifeStaysSmallAndKeepsItsSum)
{
    Start start(folder);
    start.Loaded();
    uintmax_t early = 0;
    const VJVazTypes::IAPTransactionInfo payment{"", "", "", "", 0, "", "T1", "garnets", "", "", "", "", "", ""};
    for (int run = 0; run < 300; ++run) {
        start.loop.Frames(1);
        WithPlayerStateWriter("run", [&](PlayerStateWriter& writer) {
            writer.PlayerState().AddRings(1);
            writer.PlayerState().AddPurchasedGarnetRings(2);
            writer.AttachHiScoreData({run == 100 ? 5000 : run, VJVazTypes::PlayerSnapshot{1, -1}}); // as every run does
            if (run == 200) writer.AttachMessageClaim({7});
            if (run == 210) writer.AttachIAPData(payment);
            if (run == 220) writer.AttachEventScoreData({3, 40, VJVazTypes::PlayerSnapshot{1, -1}});
        });
        if (run == 50) early = std::filesystem::file_size(folder.Path() / "save");
    }
    EXPECT_LT(std::filesystem::file_size(folder.Path() / "save"), 2 * early);
    auto pending = start.Manager().PlayerStateDataTransactions();
    EXPECT_EQ(pending[0].TransactionName, "StateCreationTransactionName");
    EXPECT_LE(pending.size(), 40u);
    int gold = 0, bought = 0, claims = 0, payments = 0, eventScores = 0;
    int64_t best = 0;
    PlayerStateDictionary rebuilt;
    for (auto& transaction : pending) {
        gold += transaction.GoldRingsDelta;
        bought += transaction.GarnetRingsPurchasedDelta;
        claims += transaction.MessageClaim.has_value();
        payments += transaction.IapInfo.has_value();
        eventScores += transaction.EventScore.has_value();
        if (transaction.HiScore) best = std::max(best, transaction.HiScore->Score);
        rebuilt.ApplyTransaction(transaction);
    }
    EXPECT_EQ(gold, 300);
    EXPECT_EQ(bought, 600);
    EXPECT_EQ(claims, 1);
    EXPECT_EQ(payments, 1);
    EXPECT_EQ(eventScores, 1);
    EXPECT_EQ(best, 5000);
    EXPECT_EQ(rebuilt.getDictionary(), start.Manager().CurrentDictionary().getDictionary());
}

TEST_F(ProfileTest, HostileAndDamagedPairsAreLeftOut)
{
    Start start(folder);
    start.Loaded();
    PlayerStateDictionary flat = start.Manager().CurrentDictionary();
    auto& pairs = flat.Edit();
    pairs["CharacterSlots[4]"] = "2";
    pairs["CharacterStates.Item[Korvo].UpgradableLevel"] = "3";
    pairs["NotificationsEnabled.Item[PlayReminder]"] = "True";
    pairs["ProfileAPIVersion"] = "eight";
    pairs["LastClaimDate.Zone"] = pairs["Mood"] = "of a later version";
    pairs["GlobalMultiplier"] = "NaN";
    for (auto* bad : {"EnteredEvents.Item[-1]", "LocalInboxItems.Item[9999].NewRank", "EnteredEvents.Item[2000000000]",
                      "CharacterSlots[99999999999]", "XP[3].x.y", "SpriteInventoryState.Item[", "Rings."})
        pairs[bad] = "1";
    start.Manager().OnDownloadedNewState(flat, 3);
    start.loop.ExpectError("values that don't fit");
    EXPECT_EQ(start.Profile().CharacterSlots.size(), 5u);
    EXPECT_EQ(start.Profile().CharacterSlots[4], 2);
    EXPECT_EQ(start.Profile().CharacterStates.at("Korvo").UpgradableLevel, 3);
    EXPECT_TRUE(start.Profile().NotificationsEnabled.at("PlayReminder")) << "retired, but still read";
    EXPECT_EQ(start.Profile().ProfileAPIVersion, 8) << "one bad number must not wipe the player";
    EXPECT_TRUE(start.Profile().EnteredEvents.empty());
    EXPECT_TRUE(start.Profile().LocalInboxItems.empty()) << "no list is longer than what was written of it";
    EXPECT_EQ(start.Profile().GlobalMultiplier, ProfileValues().GlobalMultiplier);

    // What a later version knows is kept, unless it is more than any version could.
    Change([](auto& profile) { profile.AddRings(1); });
    EXPECT_EQ(start.Manager().CurrentDictionary().ExtractData("Mood"), "of a later version");
    auto broken = flat;
    for (int i = 0; i < 10'000; ++i) broken.Edit()["Mood" + ToText(i)] = "1";
    start.Manager().OnDownloadedNewState(broken, 4);
    start.loop.ExpectError("values that don't fit");
    Change([](auto& profile) { profile.AddRings(1); });
    EXPECT_LT(start.Manager().CurrentDictionary().getDictionary().size(), 1000u);

    // A later version may know more characters than this one.
    for (auto* stranger : {"99", "-300", "2147483647"}) {
        pairs["CharacterSlots[1]"] = stranger;
        start.Manager().OnDownloadedNewState(flat, 4);
        start.loop.ExpectError("values that don't fit");
        EXPECT_EQ(PlayerState::Instance()->GetCharacterSlot(1), CharacterDefines::Type::None);
        EXPECT_TRUE(PlayerStatTable::Of(GenericStat::Stages, CharacterDefines::Type(std::stoi(stranger))).empty());
    }
}

// Damage is thrown at the file of a player who has something to lose, beside a good backup.
TEST_F(ProfileTest, NoDamageShowsLessThanTheBackupHolds)
{
    constexpr int kStarts = 100;
    {
        Start start(folder);
        start.Loaded();
        for (int run = 0; run < 40; ++run)
            Change([&](auto& profile) {
                profile.AddRings(25);
                profile.AddToInventory("Item" + ToText(run), 1);
            });
        Change([](auto& profile) { profile.SetCharacterState(CharacterDefines::Type::Korvo, {7}); });
    }
    auto good = *Files::ReadBytes(folder.Path() / "save");
    auto old = good;
    old.resize(old.size() - 39); // as written before there was a digest
    std::minstd_rand random(11);
    for (int i = 0; i < kStarts; ++i) {
        auto file = i % 2 ? good : old;
        size_t at = random() % file.size(), length = std::min<size_t>(file.size() - at, 1 + random() % 512);
        auto part = file.begin() + ptrdiff_t(at);
        int kind = i / 2 % 6;
        if (kind < 2) file[at] ^= uint8_t(1 << random() % 8);
        if (kind == 2) std::fill_n(part, length, 0);
        if (kind == 3) std::generate_n(part, length, [&] { return uint8_t(random()); });
        if (kind == 4) file.resize(at);
        if (kind == 5) file.erase(part, part + ptrdiff_t(length));
        ASSERT_TRUE(Files::WriteAtomic(folder.Path() / "save", file));
        ASSERT_TRUE(Files::WriteAtomic(folder.Path() / "save-backup", i % 4 < 2 ? good : old));
        Start start(folder);
        start.Loaded();
        std::erase_if(start.loop.errors, [](auto& error) { return error.find("is not usable") != error.npos; });
        auto profile = PlayerState::Instance();
        ASSERT_EQ(start.Profile().Rings, 1000) << i;
        ASSERT_EQ(profile->GetInventoryCount("Item39"), 1) << i;
        ASSERT_EQ(profile->GetCharacterState(CharacterDefines::Type::Korvo).UpgradableLevel, 7) << i;
    }
}

TEST_F(ProfileTest, AMissingVersionCostsNothing)
{
    for (auto* key : {"ProfileAPIVersion", "ProfileDevelopmentVersion"}) {
        {
            Start start(folder);
            start.Loaded();
            PlayerStateDictionary flat = start.Manager().CurrentDictionary();
            flat.Edit()["Rings"] = "70";
            flat.Edit().erase(key);
            start.Manager().OnDownloadedNewState(flat, 3);
            start.Quit();
        }
        Start next(folder);
        next.Loaded();
        next.loop.Frames(3);
        EXPECT_EQ(next.Profile().Rings, 70) << key;
        EXPECT_EQ(next.Profile().ProfileAPIVersion, 8);
        EXPECT_EQ(next.Profile().ProfileDevelopmentVersion, 1);
    }
}

// The phone may end a game that is in the background without another word.
TEST_F(ProfileTest, APauseSavesWhatNoWriterHasRecorded)
{
    {
        Start start(folder);
        start.Loaded();
        GlobalSettings::Instance()->ChangeMusicVolume(0);
        start.loop.engine->Post({HostEvent::Pause});
        start.loop.Frames(1);
        std::filesystem::copy_file(folder.Path() / "save", folder.Path() / "then");
    }
    std::filesystem::rename(folder.Path() / "then", folder.Path() / "save");
    Start start(folder);
    start.Loaded();
    EXPECT_EQ(start.Profile().MusicVolume, 0);
}

TEST_F(ProfileTest, AnUnlockInsideAnUnlockIsKept)
{
    Start start(folder);
    start.Loaded();
    auto& listener = SceneObject::Create("listener").Add<UnlocksMore>();
    QXEventDispatch::RegisterInterest("OnUnlockCharacter", &listener);
    CharacterUnLocks::Instance()->UnLock(CharacterDefines::Type::Korvo, AnalyticsReason::Debug, nullptr);
    EXPECT_TRUE(CharacterUnLocks::Instance()->GetIsUnlocked(CharacterDefines::Type::Korvo));
    EXPECT_TRUE(CharacterUnLocks::Instance()->GetIsUnlocked(CharacterDefines::Type::Lira));
}

TEST_F(ProfileTest, AWriterClosesWithItsScope)
{
    Start start(folder);
    start.Loaded();
    {
        PlayerStateWriter writer("in a scope");
        writer.PlayerState().AddRings(5);
    }
    EXPECT_FALSE(PlayerStateWriter::TransationActive());
    EXPECT_EQ(start.Manager().PlayerStateDataTransactions().back().TransactionName, "in a scope");
}

TEST_F(ProfileTest, ABrokenFirstChangeStartsACleanProfile)
{
    {
        Start start(folder);
        start.Loaded();
        Change([](auto& profile) {
            profile.AddRings(50);
            profile.AddToInventory("PrizeBox", 1);
        });
    }
    Start start(folder);
    QXPropertyList list;
    ASSERT_TRUE(QXPropertyStore::FromFile(*Files::ReadBytes(folder.Path() / "save"), list));
    list.AddProperty("PSM_TransactionCount_0", "{ broken");
    auto broken = QXPropertyStore::ToFile(list);
    ASSERT_TRUE(Files::WriteAtomic(folder.Path() / "save", broken));
    start.Loaded();
    start.loop.ExpectError("change 0 of the profile can't be read");
    EXPECT_EQ(start.Profile().Rings, 50) << "the backup has it";

    ASSERT_TRUE(Files::WriteAtomic(folder.Path() / "save", broken));
    ASSERT_TRUE(Files::WriteAtomic(folder.Path() / "save-backup", broken));
    start.Loaded();
    for (int file = 0; file < 2; ++file) start.loop.ExpectError("change 0 of the profile can't be read");
    start.loop.ExpectError("Change 0 of the saved profile can't be read");
    EXPECT_EQ(start.Profile().Rings, 0);
    EXPECT_EQ(start.Profile().ProfileAPIVersion, 8);
    EXPECT_EQ(start.Profile().CharacterUnlocks, 1) << "a whole new profile, not one over the remains";
}

TEST_F(ProfileTest, OldProfilesMigrateStepByStep)
{
    Start start(folder, "store");
    start.Loaded();
    PlayerStateDictionary old = start.Manager().CurrentDictionary();
    old.Edit()["ProfileAPIVersion"] = "5";
    old.Edit()["GarnetRingsFree"] = "3";
    old.Edit()["GarnetRingsPurchased"] = "2";
    start.Manager().OnDownloadedNewState(old, 9);
    auto pending = start.Manager().PlayerStateDataTransactions();
    EXPECT_EQ(pending.size(), 3u);
    EXPECT_EQ(start.Profile().GarnetRingsFree, 18);
    EXPECT_EQ(start.Profile().GarnetRingsPurchased, 16);
    EXPECT_TRUE(start.Profile().ShowStorePricesMigrationDialog);
}

// Their switches were once a flag each, then a list by name.
TEST_F(ProfileTest, RemindersOfOldProfilesStayAsThePlayerSetThem)
{
    using enum NotificationType;
    const struct {
        const char* version;
        std::map<std::string, std::string> values;
        std::set<NotificationType> wanted;
        bool isAnswered;
    } cases[] = {
        {"1",
         {{"SeenTicketsOverPopup", "True"},
          {"TicketNotificationEnabled", "True"},
          {"EventOverNotificationEnabled", "True"}}, // never explained to him
         {PlayReminder, TicketsRefilled, PushNotifications, GarnetRingReminder},
         false},
        {"6",
         {{"NotificationsEnabled.Item[PlayReminder]", "False"}, {"NotificationsEnabled.Item[CollectPrize]", "True"}},
         {CollectPrize},
         true},
        {"6", {}, {PlayReminder, GarnetRingReminder}, false},
        {"7", {{"NotificationsEnabled.Item[CollectPrize]", "True"}}, {}, false}};
    Start start(folder, "store");
    start.Loaded();
    auto present = start.Manager().CurrentDictionary();
    for (int64_t serverVersion = 9; auto& [version, values, wanted, isAnswered] : cases) {
        SCOPED_TRACE(version + ToText(values.size()));
        auto old = present;
        old.Edit()["ProfileAPIVersion"] = version;
        old.Edit()["NotificationsEnabledFlags"] = "0";
        for (auto& [key, value] : values) old.Edit()[key] = value;
        start.Manager().OnDownloadedNewState(old, int(++serverVersion));
        for (auto& kind : EnumOf<NotificationType>().Members())
            EXPECT_EQ(PlayerState::Instance()->IsNotificationEnabled(NotificationType(kind.value)),
                      wanted.contains(NotificationType(kind.value)))
                << kind.name;
        EXPECT_EQ(start.Profile().InGameNotificationPromptShown, isAnswered);
    }
}

TEST_F(ProfileTest, KeepingTheDevicesCopyInAConflict)
{
    Start start(folder, "store");
    start.Loaded();
    auto server = start.Manager().CurrentDictionary();
    server.Edit()["Rings"] = "100";
    start.Manager().OnDownloadedNewState(server, 4);
    Change([](auto& profile) { profile.AddXP(5); });
    auto device = start.Manager().CurrentDictionary();
    server.Edit()["Rings"] = "250";
    start.Manager().OnConflict(server, 6);
    start.Manager().ResolveConflictAcceptLocalVersion();
    auto pending = start.Manager().PlayerStateDataTransactions();
    EXPECT_EQ(pending[0].TransactionName, "conflict: reverting from version 4 to 6");
    EXPECT_EQ(pending[0].GoldRingsDelta, -150);
    EXPECT_EQ(pending[0].ConflictLocalBaseVersion, 4);
    for (auto& transaction : pending) server.ApplyTransaction(transaction);
    EXPECT_EQ(server.getDictionary(), device.getDictionary()) << "posting them makes the server's copy equal";
}

TEST_F(ProfileTest, CountsFanOutByKindPeriodAndRunner)
{
    Start start(folder);
    start.Loaded();
    auto& stats = *PlayerStats::Instance();
    PlayerStats::SetRunningCharacter([] { return CharacterDefines::Type::Korvo; });
    stats.IncreaseStatBy(GenericStat::DistanceRun, 12);
    EXPECT_EQ(stats.GetStat(Stat::DistanceRun_Stage), 12);
    EXPECT_EQ(stats.GetStatForCharacter(Stat::DistanceRun_TotalDevice, CharacterDefines::Type::Korvo), 12);
    EXPECT_EQ(stats.GetStatForCharacter(Stat::DistanceRun_Run, CharacterDefines::Type::Lira), 0);
    EXPECT_THROW(stats.GetStatForCharacter(Stat::UsedRoll_Run, CharacterDefines::Type::Lira), std::out_of_range);
    start.BeginRun();
    EXPECT_EQ(stats.GetStat(Stat::DistanceRun_Run), 0);
    EXPECT_EQ(stats.GetStat(Stat::Stages_Run), 1);
    EXPECT_EQ(stats.GetStat(Stat::Korvo_Stages_Run), 1);
    stats.IncreaseStatBy(GenericStat::GRNCollected, 4);
    stats.OnUsedRevive();
    EXPECT_EQ(stats.GetStat(Stat::GRNCollected_BetweenRevives), 0);
    EXPECT_EQ(stats.GetStat(Stat::GRNCollected_Run), 4);
    PlayerStats::SetRunningCharacter(nullptr);
}

} // namespace
} // namespace Krell
