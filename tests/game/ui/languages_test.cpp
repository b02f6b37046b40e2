// Every page in every language: what fits in English fits in all of them.
#include "engine/files/files.h"
#include "engine/ui/text.h"
#include "game/boot/gui_initializer.h"
#include "game/foundation/language.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

constexpr float kSmallestReadable = 20; // units: 13 pixels on the smallest phones

// Lines may break within it.
bool IsEastAsian(std::string_view word)
{
    return std::ranges::any_of(word, [](unsigned char byte) { return byte >= 0xe3; });
}

// None if all of the text shows, in letters that can be read.
std::string FaultOf(const Text& text)
{
    if (text.text.empty()) return "";
    Vector2 room = text.GetRect().Size();
    TextFormat format{.size = text.size, .bold = text.bold, .lineSpacing = text.lineSpacing};
    if (text.wrap) format.wrapWidth = room.x;
    if (text.smallestSize > 0) format.size = Font::SizeThatFits(text.text, format, room, text.smallestSize);
    Vector2 needed = Font::Measure(text.text, format);
    format.wrapWidth = 0;
    for (auto word : Split(text.text, " "))
        if (text.wrap && !IsEastAsian(word) && Font::Measure(word, format).x > room.x * 1.01f) return "breaks a word";
    if (needed.x > room.x * 1.01f && !text.fitWidth) return "is too wide";
    if (text.smallestSize > 0 && needed.y > room.y + Font::LineHeight(format) / 4) return "is too high";
    return format.size < std::min(text.size, kSmallestReadable) ? "is too small" : "";
}

using Spoken = std::set<Localisation::QXLanguageState::Language>;

// "page: path" and what is wrong there.
std::map<std::string, std::string> FaultsIn(const std::string& language, const std::string& region, Spoken& spoken)
{
    GameStart game({}, [&](EngineOptions& options) {
        options.device.language = language;
        options.device.region = region;
        options.settings["edition"] = "store";
    });
    game.UntilMenu("landing");
    EXPECT_TRUE(spoken.insert(QXLanguage::State()->CurrentLanguage()).second)
        << "language_state.cpp doesn't lead from " << language << "_" << region << " to a language of its own";
    std::map<std::string, std::string> faults;
    auto look = [&](std::string_view page) {
        if (page == "None" || page.starts_with("debug")) return;
        GuiInitializer::OpenPage(std::string(page));
        game.loop.Frames(40);
        for (auto& text : Objects::FindAll<Text>())
            if (auto fault = FaultOf(*text); !fault.empty())
                faults.try_emplace(std::string(page) + ": " + text->Owner().Path(), "\"" + text->text + "\" " + fault);
        while (DialogSystem::Instance().IsOpen()) {
            DialogSystem::Instance().CloseCurrentPage();
            game.loop.Frames(20);
        }
    };
    for (auto& page : EnumOf<MenuPageIdentifier>().Members()) look(page.name);
    for (auto& page : EnumOf<DialogPageIdentifier>().Members()) look(page.name);
    for (auto& page : EnumOf<OverlayPageIdentifier>().Members()) {
        look(page.name);
        OverlaySystem::Instance().HidePage(OverlayPageIdentifier(page.value));
    }
    return faults;
}

TEST(LanguagesTest, TextsFitWhereverEnglishDoes)
{
    Spoken spoken;
    auto english = FaultsIn("en", "GB", spoken);
    for (auto& file : std::filesystem::directory_iterator("content/texts")) {
        auto name = file.path().stem().string(); // "de", "pt_BR"
        if (name == "en") continue;
        auto codes = Split(name, "_");
        for (auto& [place, fault] : FaultsIn(std::string(codes.front()), ToUpper(codes.back()), spoken))
            if (!english.contains(place)) ADD_FAILURE() << name << ", " << place << ": " << fault;
    }
}

// The run begins after three seconds; people read some sixteen letters in one, or six of East Asia.
TEST(LanguagesTest, TipsBelowGetReadyAreShortEnoughToBeRead)
{
    auto scene = Files::ReadText("content/scenes/s_overlay_game_swipe.json").value();
    int tips = 0;
    for (auto& file : std::filesystem::directory_iterator("content/texts")) {
        auto texts = Files::ReadText(file.path()).value();
        for (auto line : Split(texts, "\n")) {
            auto name = line.substr(0, line.find(" = "));
            if (!line.starts_with("LABEL_") || scene.find("\"" + std::string(name) + "\"") == scene.npos) continue;
            double letters = 0;
            for (unsigned char byte : line.substr(name.size() + 3))
                letters += byte >= 0xe3 ? 2.5 : (byte & 0xc0) != 0x80;
            EXPECT_LE(letters, 48) << file.path().stem() << ": " << line;
            ++tips;
        }
    }
    EXPECT_GE(tips, 70);
}

} // namespace
} // namespace Krell
