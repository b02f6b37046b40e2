// What the store edition asks a player before it speaks to anybody, and what it remembers of his answers.
#include "engine/app/in_flight.h"
#include "engine/bridge/bridge.h"
#include "engine/device/actions.h"
#include "engine/driver/loopback_server.h"
#include "engine/files/files.h"
#include "engine/input/input.h"
#include "engine/ui/text.h"
#include "game/platform/compliance/age_limit_manager.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/platform/social/social_plugin.h"
#include "game/profile/state/player_state_manager.h"
#include "game/run/pause_system.h"
#include "game/store/ads/advertisement.h"
#include "game/ui/page_identifiers.h"
#include "game/views/flow_view.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

struct Player : GameStart {
    explicit Player(const std::filesystem::path& folder, const std::string& legalHost = "", const char* region = "GB")
        : GameStart(folder, [&](EngineOptions& options) {
              options.settings["edition"] = "store";
              options.settings["legalHost"] = legalHost;
              options.settings["consented"] = "no";
              options.device.region = region;
          })
    {
        Trace::Start();
        UntilMenu("landing");
    }
    void TellAge(std::string_view digits)
    {
        UntilDialog("age_gate");
        for (char digit : digits) PressInDialog(std::string(1, digit));
        loop.Frames(2);
        PressInDialog("Confirm");
    }
    void Answer(const char* button)
    {
        Until([&] { return Shows(button); });
        loop.Frames(30); // its page comes to rest
        PressInDialog(button);
    }
    bool Shows(std::string_view button) const
    {
        auto page = DialogSystem::Instance().CurrentPage();
        if (!page || !page->IsShowing()) return false;
        for (auto& one : page->Owner().GetAllBelow<Button>())
            if (one->Owner().Name() == button && one->Owner().IsActive()) return true;
        return false;
    }
    void AgreeToAll() // as a grown-up
    {
        TellAge("30");
        Answer("Agree");
        Answer("Yes");
        UntilGranted();
    }
    void UntilGranted()
    {
        Until([] { return LungeLegalPlugin::AccessGranted(); });
        loop.Frames(60);
        EXPECT_EQ(TimesRaised("LegalAccessGranted"), 1);
        EXPECT_TRUE(DialogSystem::Instance().Empty());
    }
    static void ProfileComes(std::optional<std::string> age) // another player's
    {
        auto& profiles = *PlayerStateManager::Instance();
        auto profile = profiles.CurrentDictionary();
        for (auto* key : {"PlayersAge", "PlayersAgeRangeMin", "PlayersAgeRangeMax"}) {
            profile.Edit().erase(key);
            if (age) profile.Edit()[key] = *age;
        }
        profiles.OnDownloadedNewState(profile, 1);
    }
};

std::string Record(const TemporaryFolder& folder)
{
    std::ifstream file(folder.Path() / "LegalPluginData.json", std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

std::string Served(const std::string& body)
{
    return "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}

TEST(ComplianceTest, AsksOnceAndAgainWhenTheDocumentsChange)
{
    TemporaryFolder folder;
    {
        Player player(folder.Path()); // the legal host can't be reached
        player.TellAge("30");
        EXPECT_FALSE(LungeLegalPlugin::AccessGranted());
        player.Answer("Agree");
        player.Answer("Yes");
        player.UntilGranted();
        EXPECT_TRUE(LungeLegalPlugin::ConsentedBehaviouralAds());
        EXPECT_FALSE(AgeLimitManager::IsFeatureBlocked(FeatureAgeRangeGated::Social));
    }
    EXPECT_EQ(Record(folder),
              "\xEF\xBB\xBF{\"m_playerAge\":30,\"m_lastConsentedAge\":30,\"m_lastConsentedTargetAge\":13,"
              "\"m_lastConsentedLegalVersion\":1,\"m_lastConsentedCountryVersion\":2,\"m_lastConsentedAdAge\":30,"
              "\"m_lastConsentedTargetAdAge\":13,\"m_lastConsentedCountryCode\":\"GB\","
              "\"m_lastConsentedAppVersion\":\"1.0.0\",\"m_adType\":2,\"m_initialBoot\":true}");
    Player(folder.Path()).UntilGranted();

    LoopbackServer server([](const std::string&) { return Served(R"({"L":2,"C":1})"); });
    Player player(folder.Path(), server.Address(""));
    player.Answer("Agree");
    player.Answer("No");
    player.Answer("Save");
    player.UntilGranted();
}

TEST(ComplianceTest, AChildIsntAskedForAdvertsAndGetsNoneThatKnowHim)
{
    TemporaryFolder folder;
    {
        Player player(folder.Path());
        player.TellAge("12");
        player.Answer("Agree");
        DialogSystem::Instance().ShowPage(DialogPageIdentifier::rate_us); // hides the question that he has answered
        player.UntilDialog("rate_us");
        DialogSystem::Instance().CloseCurrentPage();
        player.UntilGranted();
        EXPECT_TRUE(LungeLegalPlugin::RestrictedAgeMode() && LungeLegalPlugin::RestrictedAdsMode());
        EXPECT_TRUE(AgeLimitManager::IsFeatureBlocked(FeatureAgeRangeGated::Social));
        EXPECT_NE(Record(folder).find("\"m_adType\":1"), std::string::npos);
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::settings);
        player.UntilMenu("settings");
        EXPECT_FALSE(
            MenuSystem::Instance().CurrentPage()->Owner().FindChild("Content/Panel/View/List/Reminders")->IsActive());

        // In the settings he tells that he has grown up. It counts from the next start on.
        DialogSystem::Instance().ShowPage(DialogPageIdentifier::age_gate, true);
        player.TellAge("20");
        player.loop.Frames(60);
        EXPECT_TRUE(LungeLegalPlugin::AccessGranted() && LungeLegalPlugin::RestrictedAgeMode());
    }
    Player player(folder.Path());
    player.Answer("Agree");
    player.Answer("Yes");
    player.UntilGranted();
    EXPECT_FALSE(LungeLegalPlugin::RestrictedAgeMode());
}

TEST(ComplianceTest, WhoOptsOutOfAdvertsIsAskedAnew)
{
    TemporaryFolder folder;
    Player player(folder.Path());
    player.AgreeToAll();
    ASSERT_TRUE(LungeLegalPlugin::CanUserOptOutOfAds());
    LungeLegalPlugin::OptOutAds();
    EXPECT_FALSE(LungeLegalPlugin::AccessGranted());
    EXPECT_EQ(TimesRaised("LegalAccessRevoked"), 1);
    player.UntilDialog("player_consent_optout");
    player.Answer("No");
    player.Until([&] { return player.Shows("Save"); });
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::rate_us); // something else comes between
    player.UntilDialog("rate_us");
    DialogSystem::Instance().CloseCurrentPage();
    player.Until([&] { return player.Shows("Save"); });
    DialogSystem::Instance().CloseAllPages(); // as a run does that begins meanwhile
    player.loop.Frames(60);
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::settings);
    player.Answer("Save");
    player.Until([] { return LungeLegalPlugin::AccessGranted(); });
    player.UntilDialog("general_information"); // it counts from the next start on
}

TEST(ComplianceTest, WhoQuitsInsteadOfAnsweringHasAgreedToNothing)
{
    TemporaryFolder folder;
    {
        Player player(folder.Path());
        player.AgreeToAll();
        LungeLegalPlugin::OptOutAds();
        player.Until([&] { return player.Shows("No"); });
    }
    Player player(folder.Path());
    player.Until([&] { return player.Shows("No"); });
    EXPECT_FALSE(LungeLegalPlugin::AccessGranted());
}

TEST(ComplianceTest, TheSettingsOfferTheQuestionWhileItCanBeAsked)
{
    for (bool isTold : {true, false}) {
        TemporaryFolder folder;
        Player player(folder.Path());
        player.AgreeToAll();
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::settings);
        player.UntilMenu("settings");
        auto adverts = MenuSystem::Instance().CurrentPage()->Owner().FindChild("Content/Panel/View/List/Adverts");
        EXPECT_TRUE(adverts->IsActive());
        if (isTold) {
            DialogSystem::Instance().ShowPage(DialogPageIdentifier::age_gate, true);
            player.TellAge("20"); // which counts from the next start on
        } else
            Player::ProfileComes("20");
        EXPECT_FALSE(adverts->IsActive()) << "it would do nothing";
    }
}

TEST(ComplianceTest, WhoOnlyLooksAtTheQuestionKeepsHisAdverts)
{
    const struct {
        const char *region, *age;
        bool isPersonal;    // as he has chosen at the first start
        const char* tries;  // before he leaves
        bool goesBack;      // first; else he leaves in the same frame
        const char* newAge; // which he tells meanwhile
        bool staysPersonal;
    } players[] = {{"GB", "30", true, "No", true, nullptr, true},
                   {"GB", "30", true, "No", false, nullptr, false}, // he has said no
                   {"GB", "30", false, "No", true, nullptr, false},
                   {"GB", "30", true, "No", true, "20", false},
                   {"US", "14", false, "Yes", true, nullptr, false}}; // is asked whether he is sure
    for (auto& [region, age, isPersonal, tries, goesBack, newAge, staysPersonal] : players) {
        TemporaryFolder folder;
        {
            Player player(folder.Path(), "", region);
            player.TellAge(age);
            player.Answer("Agree");
            player.Until([&] { return player.Shows("No"); });
            EXPECT_FALSE(player.Shows("Button_close")) << "he has to answer once";
            player.Answer(isPersonal ? "Yes" : "No");
            if (!isPersonal) player.Answer("Save");
            player.UntilGranted();

            LungeLegalPlugin::OptOutAds();
            player.Answer(tries);
            if (goesBack) player.Answer("Back");
            if (newAge) {
                player.Until([&] { return player.Shows("Yes"); });
                DialogSystem::Instance().CloseAllPages();
                player.Until([] { return DialogSystem::Instance().Empty(); });
                DialogSystem::Instance().ShowPage(DialogPageIdentifier::age_gate, false);
                player.TellAge(newAge);
                player.Answer("Agree");
            }
            player.Until([&] { return player.Shows("Button_close"); });
            if (goesBack)
                Input::Feed(Key::Escape, true);
            else
                player.PressInDialog("Button_close");
            player.loop.Frames(60);
            EXPECT_TRUE(LungeLegalPlugin::AccessGranted());
            EXPECT_TRUE(DialogSystem::Instance().Empty()) << "he hears of a choice that he hasn't made";
            EXPECT_EQ(LungeLegalPlugin::ConsentedBehaviouralAds(), staysPersonal);
        }
        Player player(folder.Path(), "", region);
        player.UntilGranted();
        EXPECT_EQ(LungeLegalPlugin::ConsentedBehaviouralAds(), staysPersonal);
    }
}

TEST(ComplianceTest, AQuestionToAGrownUpIsForgottenWhenAChildPlays)
{
    for (bool isTold : {true, false}) {
        TemporaryFolder folder;
        Player player(folder.Path());
        player.AgreeToAll();
        Bridge::Post("WQPluginSocial", "OnLoginSuccess", "fb\nanna\nAnna");
        player.Until([] { return WQPluginSocial::IsSocialLoggedIn(); });
        LungeLegalPlugin::OptOutAds();
        player.Until([&] { return player.Shows("No"); });
        if (isTold) {
            DialogSystem::Instance().CloseAllPages();
            player.Until([] { return DialogSystem::Instance().Empty(); });
            DialogSystem::Instance().ShowPage(DialogPageIdentifier::age_gate, false);
            player.TellAge("9");
        } else
            Player::ProfileComes("9");
        player.Answer("Agree");
        player.Until([] { return LungeLegalPlugin::AccessGranted(); });
        EXPECT_EQ(LungeLegalPlugin::UserAge(), 9);
        EXPECT_FALSE(WQPluginSocial::IsSocialLoggedIn()) << "under a grown-up's name";
        EXPECT_TRUE(LungeLegalPlugin::RestrictedAdsMode());
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::settings);
        player.loop.Frames(120);
        EXPECT_TRUE(DialogSystem::Instance().Empty()) << "it is asked no more, and has chosen nothing";
    }
}

TEST(ComplianceTest, ADamagedRecordAgreesToNothing)
{
    const std::string record = R"({"m_playerAge":30,"m_lastConsentedAge":30,"m_lastConsentedLegalVersion":1,
        "m_lastConsentedAdAge":30,"m_lastConsentedCountryCode":"GB","m_lastConsentedAppVersion":"1.0.0","m_adType":7})";
    for (auto& [length, asked] : {std::pair(record.size(), "player_consent"), {record.size() / 2, "age_gate"}}) {
        TemporaryFolder folder;
        std::ofstream(folder.Path() / "LegalPluginData.json") << record.substr(0, length);
        Player player(folder.Path());
        player.UntilDialog(asked);
        EXPECT_FALSE(LungeLegalPlugin::AccessGranted());
        if (length < record.size()) player.loop.ExpectError("error loading cache");
    }
}

TEST(ComplianceTest, TheAgeCanBeTyped)
{
    Player player({});
    player.Until([&] { return player.Shows("Confirm"); });
    auto press = [&](Key key) {
        Input::Feed(key, true);
        Input::Feed(key, false);
        player.loop.Frames(2);
    };
    press(Key::Enter); // nothing is there yet
    Input::FeedText("0x39");
    press(Key::Backspace); // all in one slow frame
    Input::FeedText("41");
    press(Key::Enter);
    player.Answer("Agree");
    EXPECT_EQ((*PlayerState::Instance())->PlayersAge, 34);
}

// Nobody is sent to a document that doesn't exist, nor told that his connection is to blame.
TEST(ComplianceTest, OffersTheDocumentsOfTheLegalHost)
{
    std::string link;
    LoopbackServer server([&](const std::string& request) {
        return Served(request.starts_with("GET /documents.json ") ? R"({"PP":"https://krell.example/privacy"})" : "");
    });
    for (bool hasHost : {false, true}) {
        Player player({}, hasHost ? server.Address("") : "");
        SetDeviceActions(
            {.openLink = [&](const std::string& address) { return link = address, true; }, .writeClipboard = {}});
        player.TellAge("12");
        player.Until([&] { return player.Shows("Agree"); });
        auto panel = DialogSystem::Instance().CurrentPage()->Owner().FindChild("Content/Terms/Panel");
        EXPECT_EQ(player.Shows("Privacy"), hasHost);
        auto text = [&](const char* path) { return panel->FindChild(path)->Get<Text>()->text; };
        EXPECT_EQ(text("Body/Words").starts_with("Please read"), hasHost);
        EXPECT_EQ(text("Agree/Label"), hasHost ? "I Agree" : "OK") << "there may be nothing to agree to";
        if (hasHost) {
            player.PressInDialog("Privacy");
            player.Until([&] { return !link.empty(); });
            EXPECT_EQ(link, "https://krell.example/privacy");
        }
        player.Answer("Agree");
        player.UntilGranted();
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::settings);
        player.UntilMenu("settings");
        auto legal = MenuSystem::Instance().CurrentPage()->Owner().FindChild("Content/Panel/View/List/Legal");
        for (auto* row : {"Privacy", "Terms"}) EXPECT_EQ(legal->FindChild(row)->IsActive(), hasHost) << row;
    }
}

// Where nobody is asked he may refuse all the same, and for good.
TEST(ComplianceTest, AnOptOutCountsInEveryCountry)
{
    TemporaryFolder folder;
    std::ofstream(folder.Path() / "legalCache.json") << R"({"m_versionData":{"L":1,"C":9},
        "m_countryIndex":{"countries":[{"id":"BR","age":13,"type":"none","overAge":-1}]}})";
    {
        Player player(folder.Path(), "", "BR");
        player.UntilGranted();
        DialogSystem::Instance().ShowPage(DialogPageIdentifier::age_gate, true);
        player.TellAge("30");
    }
    {
        Player player(folder.Path(), "", "BR");
        player.UntilGranted();
        EXPECT_TRUE(LungeLegalPlugin::ConsentedBehaviouralAds());
        Player::ProfileComes("9");
        EXPECT_FALSE(LungeLegalPlugin::ConsentedBehaviouralAds()) << "a child gets none";
        Player::ProfileComes("30");
        LungeLegalPlugin::OptOutAds();
        player.Until([&] { return player.Shows("No"); }); // he quits without an answer
    }
    {
        Player player(folder.Path(), "", "BR");
        player.UntilGranted();
        EXPECT_TRUE(LungeLegalPlugin::RestrictedAdsMode());
        LungeLegalPlugin::OptOutAds();
        player.Answer("No");
        player.Answer("Save");
        player.Until([] { return LungeLegalPlugin::AccessGranted(); });
        EXPECT_TRUE(LungeLegalPlugin::RestrictedAdsMode());
    }
    LoopbackServer server([](const std::string&) { return Served(R"({"L":2,"C":1})"); });
    Player player(folder.Path(), server.Address(""), "BR");
    player.UntilGranted();
    EXPECT_TRUE(LungeLegalPlugin::RestrictedAdsMode());
}

// A family plays on one phone, on which a grown-up had agreed to personal adverts.
TEST(ComplianceTest, AnotherPlayersProfileBringsHisAge)
{
    TemporaryFolder folder;
    {
        Player player(folder.Path());
        player.AgreeToAll();
        Player::ProfileComes({});
        EXPECT_TRUE(AgeLimitManager::IsFeatureBlocked(FeatureAgeRangeGated::Social)) << "it may be a child";
        player.UntilDialog("age_gate"); // he quits without an answer
    }
    {
        Player player(folder.Path());
        player.UntilDialog("age_gate");
        player.Until(QXAdvertisement::IsRewardedVideoAvailable);
        Player::ProfileComes("8");
        EXPECT_FALSE(LungeLegalPlugin::ConsentedBehaviouralAds() || QXAdvertisement::IsRewardedVideoAvailable());
    }
    {
        Player player(folder.Path());
        player.Answer("Agree");
        player.UntilGranted();
        EXPECT_TRUE(LungeLegalPlugin::RestrictedAgeMode() && !LungeLegalPlugin::ConsentedBehaviouralAds());
        Player::ProfileComes("30");
        player.loop.Frames(60);
        EXPECT_TRUE(DialogSystem::Instance().Empty());
    }
    Player player(folder.Path());
    player.Answer("Agree");
    player.Answer("Yes");
    player.UntilGranted();
    EXPECT_FALSE(LungeLegalPlugin::RestrictedAgeMode());
}

// A slow service answers when the player has long begun to run.
TEST(ComplianceTest, NobodyIsAskedWhileHeRuns)
{
    std::atomic<bool> isSlow = true;
    LoopbackServer server([&](const std::string&) {
        while (isSlow) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return Served(R"({"L":1,"C":1})");
    });
    GameStart player({}, [&](EngineOptions& options) {
        options.settings["edition"] = "store";
        options.settings["consented"] = "no";
        options.settings["legalHost"] = server.Address("");
    });
    InFlight::LetTimeRun(true);
    player.UntilMenu("landing");
    player.PressInMenu("Play");
    player.Until([] { return FlowView::Current().IsRunInProgress(); });
    isSlow = false;
    InFlight::LetTimeRun(false);
    player.loop.Frames(300);
    PauseSystem::Instance()->RequestPause(true);
    player.UntilMenu("pause");
    EXPECT_TRUE(DialogSystem::Instance().Empty());
    player.PressInMenu("Quit");
    player.UntilDialog("age_gate");
}

// The service may be down, or have lost its mind: what is known stays in force.
TEST(ComplianceTest, ABrokenAnswerOfTheServiceChangesNothing)
{
    TemporaryFolder folder;
    {
        Player player(folder.Path());
        player.AgreeToAll();
    }
    auto known = Files::ReadText(folder.Path() / "legalCache.json");
    for (auto* answer :
         {"", "{}", "[]", "0", R"({"success":false})", R"({"L":2})", R"({"L":"x","C":1})", R"({"L":1,"C":3})"}) {
        SCOPED_TRACE(answer);
        LoopbackServer server([&](const std::string&) { return Served(answer); });
        Player(folder.Path(), server.Address("")).UntilGranted(); // without another question
        EXPECT_EQ(Files::ReadText(folder.Path() / "legalCache.json"), known);
    }
}

} // namespace
} // namespace Krell
