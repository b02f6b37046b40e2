// The front end as a player meets it: by what is seen and by taps.
#include "engine/driver/screen.h"
#include "engine/ui/event_system.h"
#include "engine/ui/text.h"
#include "game/foundation/language_string_identifier.h"
#include "game/newsletter/country_provider.h"
#include "game/newsletter/country_selection.h"
#include "game/profile/characters/character_unlocks.h"
#include "game/run/global_settings.h"
#include "game/ui/general_information_helper.h"
#include "game/ui/page_identifiers.h"
#include "game/util/enum_utilities.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

struct ScreensTest : testing::Test {
    ScreensTest()
        : driver([this] {
              auto options = GameOptions(std::filesystem::absolute("content"));
              options.persistent = folder.Path();
              options.seed = 1;
              return options;
          }())
    {
        Do("until text \"Play\" within 20");
        Settle();
    }
    ~ScreensTest() override { Do("errors none"); }

    void Do(const std::string& command)
    {
        auto answer = driver.Run(command);
        EXPECT_TRUE(answer["ok"].get<bool>()) << command << ": " << answer.dump(1);
    }
    bool IsRefused(const std::string& command) { return !driver.Run(command)["ok"].get<bool>(); }
    void Settle()
    {
        auto busy = [] {
            return MenuSystem::Instance().IsTransitioning() || DialogSystem::Instance().IsTransitioning();
        };
        for (int i = 0; i < 300 && (i < 5 || busy()); ++i) driver.Step();
        Do("seconds 0.4"); // overlays and entrances
    }
    void Press(const std::string& what)
    {
        Do("press \"" + what + "\"");
        Settle();
    }
    void Back()
    {
        Do("key Escape");
        Settle();
    }
    static bool Sees(std::string_view text)
    {
        auto texts = TextsOnScreen();
        return std::any_of(texts.begin(), texts.end(), [&](auto& seen) { return seen.text == text; });
    }
    TemporaryFolder folder;
    Driver driver;
};

TEST_F(ScreensTest, APlayerFindsTheWayAroundAndWhatWasChosenStays)
{
    Press("Settings");
    EXPECT_TRUE(Sees("Music") && Sees("Version 1.0.0"));
    Press("Music");
    EXPECT_EQ(GlobalSettings::Instance()->MusicVolume(), 0);
    Back();
    EXPECT_TRUE(Sees("Play"));
    Press("Settings");
    EXPECT_EQ(GlobalSettings::Instance()->MusicVolume(), 0) << "opening the page changed it";
    Back();

    Press("Landing/Content/Team/Left"); // an empty place
    EXPECT_TRUE(Sees("Manage Team"));
    Press("Team/Content/Carousel/Brund");
    EXPECT_TRUE(Sees("Runner Locked"));
    Back();
    CharacterUnLocks::UnLock(CharacterDefines::Type::Korvo, AnalyticsReason::AutoUnlocked, nullptr);
    Press("Team/Content/Carousel/Korvo");
    EXPECT_TRUE(Sees("Korvo"));
    Back();
    EXPECT_TRUE(Sees("Play") && Sees("Korvo") && Sees("Jorrin"));

    // A dialog keeps everything below it from being touched, and the back key closes it.
    DialogGeneralInformationHelper::DisplayOkDialog(LanguageStringIdentifier::UNAVAILABLE_TITLE,
                                                    LanguageStringIdentifier::UNAVAILABLE_TEXT, true);
    Settle();
    EXPECT_TRUE(Sees("OK"));
    EXPECT_TRUE(IsRefused("press Landing/Content/Play"));
    EXPECT_TRUE(IsRefused("press \"Top Bar/Content/Inbox\""));
    Back();
    EXPECT_FALSE(Sees("OK"));
    Press("Top Bar/Content/Inbox");
    EXPECT_TRUE(Sees("Inbox"));
    Back();
    Do("press Settings");
    Do("seconds 0.3");
    Do("press \"Top Bar/Content/Inbox\""); // too early: the settings are still opening
    Settle();
    EXPECT_TRUE(Sees("Music"));
    Back();
    EXPECT_TRUE(Sees("Play"));
}

TEST_F(ScreensTest, ACountryIsFoundFarDownTheList)
{
    using OstrelProject::CountrySelectionDialog;
    std::string chosen;
    CountrySelectionDialog::CountrySelectionDialogParameters parameters;
    parameters.CountryNames = OstrelProject::EmailRegistrationCountryProvider().GetCountryNames();
    parameters.OnCountrySelection = [&](const std::string& name) { chosen = name; };
    EXPECT_EQ(OstrelProject::GenerateLeftRightCountryList(parameters.CountryNames).size(), 130u);
    auto& names = parameters.CountryNames;
    EXPECT_EQ((std::vector(names.begin() + 5, names.begin() + 9)),
              (std::vector<std::string>{"Turkey", "United States", "Afghanistan", "Åland Islands"}));
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::country_selection, parameters);
    Settle();
    EXPECT_TRUE(Sees("United Kingdom"));
    int pulls = 0;
    for (; pulls < 40 && !Sees("Iceland"); ++pulls) Do("swipe 540 700 540 1300 0.2");
    EXPECT_GT(pulls, 2);
    Do("seconds 3"); // the list comes to rest
    for (; pulls < 80 && !Sees("Norway"); ++pulls) Do("swipe 540 800 540 1100 0.5");
    Do("seconds 3");
    Press("Norway");
    EXPECT_EQ(chosen, "Norway");
    EXPECT_TRUE(DialogSystem::Instance().Empty());
}

constexpr float kFinger = 105; // units: 6 mm on a phone of 5 inches

// What is wrong with the look of all that is on the screen now. Texts need some room to spare: English is short.
std::string Complaints()
{
    std::string list;
    for (auto& widget : WidgetsOnScreen()) {
        auto canvas = widget->GetAbove<Canvas>();
        auto corners = widget->Owner().GetRect()->WorldCorners();
        Vector2 size = canvas->ToPixels(corners[2]) - canvas->ToPixels(corners[0]);
        auto ground = widget->Get<Graphic>();
        if (std::min(size.x, size.y) + (ground ? 2 * ground->reach : 0) < kFinger)
            list += "\n" + widget->Owner().Path() + " is too small for a finger";
        // A neighbour may reach into the gap between them, not further.
        Vector2 middle = *Pointers::CentreOf(widget->Owner());
        if (Pointers::WidgetAt(middle) != widget) continue;
        for (Vector2 edge : {Vector2(size.x / 2 - 1, 0), Vector2(1 - size.x / 2, 0), Vector2(0, size.y / 2 - 1),
                             Vector2(0, 1 - size.y / 2)})
            if (auto other = Pointers::WidgetAt(middle + edge); other && other != widget)
                list += "\n" + other->Owner().Path() + " takes touches from " + widget->Owner().Path();
    }
    for (auto& [object, words] : TextsOnScreen()) {
        auto text = object->Get<engine::Text>();
        Rect room = text->GetRect();
        float shrinks = text->smallestSize > 0 ? text->smallestSize / text->size : 1;
        bool fits = text->wrap ? text->PreferredHeight(room.width / shrinks) * shrinks <= room.height + 1
                               : text->PreferredWidth() * shrinks * 1.3f <= room.width;
        if (!fits && !text->fitWidth) list += "\n" + object->Path() + ": there is no room for \"" + words + "\"";
    }
    return list;
}

TEST_F(ScreensTest, EveryPageCanBeReadAndLeft)
{
    auto& menus = MenuSystem::Instance();
    auto& dialogs = DialogSystem::Instance();
    auto leave = [&](const PageStackSystem& pages, std::string_view name) {
        Settle();
        EXPECT_EQ(Complaints(), "") << name;
        EXPECT_FALSE(TextsOnScreen().empty()) << name;
        ASSERT_TRUE(pages.CurrentPage() && pages.CurrentPage()->Identifier() == name) << name;
        Back();
    };
    for (auto page : EnumUtilities::GetValues<MenuPageIdentifier>()) {
        if (page == MenuPageIdentifier::None || page == MenuPageIdentifier::splash) continue;
        menus.MoveToPage(page);
        if (page == MenuPageIdentifier::landing) continue;
        leave(menus, OstrelEnumExtensions::GetString(page));
        ASSERT_EQ(menus.CurrentPageID(), int32_t(MenuPageIdentifier::landing));
    }
    for (auto page : EnumUtilities::GetValues<DialogPageIdentifier>()) {
        if (page == DialogPageIdentifier::None) continue;
        using enum DialogPageIdentifier;
        if (page == targetted_offer || page == bundle_upsell) continue; // they go at once while there is no offer
        dialogs.ShowPage(page);
        leave(dialogs, OstrelEnumExtensions::GetString(page));
        if (page == player_code || page == change_name) Back(); // the first one ended the typing
        bool wantsAnAnswer = page == age_gate || page == age_range_gate || page == player_consent ||
                             page == player_consent_optout || page == cloud_conflict || page == update_game ||
                             page == revive;
        ASSERT_EQ(dialogs.Empty(), !wantsAnAnswer) << OstrelEnumExtensions::GetString(page);
        dialogs.CloseAllPages();
        Settle();
    }
}

} // namespace
} // namespace Krell
