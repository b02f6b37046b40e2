// The choice of language, and texts from the tables that ship with the game.
#include "engine/bridge/bridge.h"
#include "game/boot/boot_flow.h"
#include "game/core/crc32.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/localised_text.h"
#include "game/foundation/time_display.h"
#include "tests/engine/game_loop.h"

namespace Ostrel::Localisation {
namespace {

using Language = QXLanguageState::Language;

struct Speaking {
    Speaking(const char* language, const char* region, const char* supported)
        : loop([&] {
              EngineOptions options;
              options.content = std::filesystem::current_path() / "content";
              options.device.language = language;
              options.device.region = region;
              return options;
          }())
    {
        loop.content.Write("x", "");
        auto& object = SceneObject::Create("language");
        object.SetActive(false);
        auto& state = object.Add<QXLanguageState>();
        Set(state, "m_supportedLanguages", Language(*EnumOf<Language>().Parse(supported)));
        Set(object.Add<QXLanguageStrings>(), "m_stringFile", "Texts");
        auto& utilities = object.Add<QXLanguageUtilities>();
        Set(utilities, "m_separatorStringID", "NUMBER_SEPARATOR");
        Set(utilities, "m_decimalSeparatorStringID", "DECIMAL_SEPARATOR");
        object.SetActive(true);
        loop.Frames(1);
    }
    static void Set(Component& component, const char* field, const Value& value)
    {
        ASSERT_TRUE(component.GetType().FindField(field)->Set(component, value)) << field;
    }
    GameLoop loop;
};

TEST(LanguageTest, FollowsTheDeviceAsFarAsTheGameSpeaksIt)
{
    struct {
        const char *language, *region, *supported;
        Language expected;
    } cases[] = {{"en", "US", "English_UK, English_US", Language::English_US},
                 {"en", "US", "English_UK", Language::English_UK},
                 {"en", "GB", "English_UK, English_US", Language::English_UK},
                 {"xx", "NL", "English_UK, English_US", Language::English_UK},
                 {"pt", "BR", "Portuguese", Language::Portuguese},
                 {"pt", "BR", "Portuguese, Portuguese_Brazil", Language::Portuguese_Brazil},
                 {"pt-PT", "BR", "Portuguese, Portuguese_Brazil", Language::Portuguese},
                 {"pt_BR", "US", "Portuguese, Portuguese_Brazil", Language::Portuguese_Brazil},
                 {"en-GB", "GB", "English_UK, English_US", Language::English_UK},
                 {"zh", "CN", "Chinese_Simplified", Language::Chinese_Simplified},
                 {"zh-Hans-CN", "CN", "Chinese_Simplified", Language::Chinese_Simplified},
                 {"zh-Hant-HK", "HK", "Chinese_Simplified", Language::Chinese_Simplified},
                 {"fr", "FR", "English_UK", Language::English_US}};
    for (auto& c : cases) {
        SCOPED_TRACE(std::string(c.language) + "_" + c.region + " with " + c.supported);
        Speaking game(c.language, c.region, c.supported);
        EXPECT_EQ(QXLanguage::State()->CurrentLanguage(), c.expected);
    }
}

TEST(LanguageTest, TextsByIdentifierAndNameWithLiveOnesFirst)
{
    Speaking game("en", "US", "English_UK, English_US");
    ASSERT_TRUE(QXLanguageStrings::IsLoaded());
    auto strings = QXLanguage::Strings();
    std::string yes = strings->GetString(LanguageStringIdentifier::ACTION_YES).value();
    EXPECT_EQ(strings->GetString(" action_yes \r\n"), yes);
    EXPECT_EQ(strings->GetString(LanguageStringIdentifier::None), "");
    EXPECT_EQ(strings->GetString("NO_SUCH_TEXT"), "CRC: " + ToText(QXCRC32::Generate("NO_SUCH_TEXT")) + " NOT FOUND");
    EXPECT_EQ(QXLanguage::Utilities()->FormatNumber(int64_t(1234567890)), "1,234,567,890");
    EXPECT_EQ(QXLanguage::Utilities()->FormatNumber(1234.5, 2), "1,234.50");

    auto live = std::make_shared<QXLiveStrings>();
    ASSERT_TRUE(live->LoadFromSaveData(
        R"({"status":0,"hash":"h","entries":[{"k":"ACTION_YES","v":"Aye"},{"k":"NO_SUCH_TEXT","v":"new"}]})"));
    strings->SetLiveStrings(live);
    EXPECT_EQ(strings->GetString(LanguageStringIdentifier::ACTION_YES), "Aye");
    EXPECT_EQ(strings->GetString("NO_SUCH_TEXT"), "new") << "by name a live text needs none in the table";
    EXPECT_EQ(live->GetString("Action_Yes"), std::nullopt) << "another name of the same hash";
    QXLiveStrings again;
    EXPECT_TRUE(again.LoadFromSaveData(*live->SaveToSaveData()));
    EXPECT_EQ(again.Hash(), "h");
    EXPECT_FALSE(again.LoadFromSaveData("not json"));
    EXPECT_FALSE(again.IsValid());
    strings->SetLiveStrings(nullptr);

    Bridge::Script("krell.plugin.QXUtils", "GetCurrentLocale",
                   Bridge::Answer([](auto&) -> NativeValue { throw BridgeError("no such device"); }));
    EXPECT_EQ(QXLanguageState::CalculateLocale(), QXLanguageState::Locale::Other);
    game.loop.ExpectError("Unable to correctly determine locale");
}

TEST(LanguageTest, EnglishIsSpokenWhereATableIsMissing)
{
    Speaking game("en", "US", "English_US, Chinese_Traditional");
    QXLanguage::State()->ForceCurrentLanguage(Language::Chinese_Traditional);
    EXPECT_EQ(QXLanguage::State()->CurrentLanguage(), Language::Chinese_Traditional);
    EXPECT_EQ(QXLanguage::Strings()->GetString("ACTION_YES"), "Yes");
}

TEST(LanguageTest, TimesUntilSomethingStartsOrEnds)
{
    using namespace Krell::TimeDisplayUtility;
    Speaking game("en", "US", "English_UK, English_US");
    EXPECT_EQ(FormatTimeRemaining(TimeSpan(26, 3, 4)), "1 day and 2 h left");
    EXPECT_EQ(FormatTimeRemainingSimple(TimeSpan(72, 0, 0)), "3 days");
    EXPECT_EQ(FormatTimeStartsIn(TimeSpan(1, 2, 3)), "Starts in 01:02:03");
}

TEST(LanguageTest, LabelsShowTheirTextUntilItChanges)
{
    using enum LanguageStringIdentifier;
    Speaking game("en", "US", "English_US");
    auto text = [](LanguageStringIdentifier id) { return QXLanguage::Strings()->GetString(id).value(); };
    auto& object = SceneObject::Create("label");
    object.SetActive(false);
    auto& label = object.Add<engine::Text>();
    auto& localised = object.Add<QXLocalisedString>();
    localised.SetStringID(LABEL_DAYS_LEFT);
    localised.FormatString(1, 2, 3, 4); // too early
    object.SetActive(true);
    EXPECT_EQ(label.text, text(LABEL_DAYS_LEFT));
    localised.FormatString(5, 6, 7, 8);
    game.loop.Frames(2);
    EXPECT_EQ(label.text, Format(text(LABEL_DAYS_LEFT), 5, 6, 7, 8));

    localised.FormatStringOnFirstFrame(std::string("9"), 1, 2, 3);
    localised.SetStringID(LABEL_DAYS_START);
    game.loop.Frames(1);
    EXPECT_EQ(label.text, Format(text(LABEL_DAYS_START), "9", 1, 2, 3));
    localised.UpdateString();
    EXPECT_EQ(label.text, "");

    localised.SetStringID(LABEL_DAYS_LEFT);
    auto& copy = Copy(object, nullptr); // alive and shown before anybody can hand in what belongs into its text
    copy.Get<QXLocalisedString>()->FormatStringOnFirstFrame(1, 2, 3, 4);
    game.loop.Frames(2);
    EXPECT_EQ(copy.Get<engine::Text>()->text, Format(text(LABEL_DAYS_LEFT), 1, 2, 3, 4));
}

TEST(LanguageTest, TheWordForLoadingCountsItsDots)
{
    Speaking game("en", "US", "English_US");
    auto& object = SceneObject::Create("label");
    auto& label = object.Add<engine::Text>();
    object.Add<Krell::LoadingDots>();
    game.loop.Frames(1, 0);
    std::string dots, word = QXLanguage::Strings()->GetString(LanguageStringIdentifier::LOADING).value();
    for (int halfSecond = 0; halfSecond < 7; ++halfSecond) {
        dots += std::to_string(label.text.size() - word.size());
        game.loop.Frames(1, 0.51);
    }
    EXPECT_EQ(dots, "0123401");
}

TEST(LanguageTest, OneOfSeveralTextsThatTheEditionMayShow)
{
    using enum LanguageStringIdentifier;
    using Filter = QXLocalisedMultiString::PlatformStringFilter;
    using enum OstrelProject::Platform::PlatformFlag;
    Speaking game("en", "US", "English_US");
    auto& object = SceneObject::Create("tip");
    object.SetActive(false);
    auto& label = object.Add<engine::Text>();
    auto& tips = object.Add<QXLocalisedMultiString>();
    Speaking::Set(tips, "m_stringIDs", std::vector{ACTION_YES, ACTION_NO, ACTION_YES, LOADING});
    // Only the first filter for this edition counts.
    Speaking::Set(tips, "m_platformExcludes",
                  std::vector<Filter>{
                      {Android, {ACTION_NO}}, {VuzuzeVadirivi, {ACTION_YES, LOADING}}, {VuzuzeVadirivi, {ACTION_NO}}});
    object.SetActive(true);
    EXPECT_EQ(label.text, QXLanguage::Strings()->GetString(ACTION_NO));
}

} // namespace
} // namespace Ostrel::Localisation
