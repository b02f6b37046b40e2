// The whole game, headless, on the content that ships. Players run at once, without the lessons of the first run, and
// those of the store edition have told their age and agreed to everything. A test of these things says:
// options.settings.erase("lessons") or options.settings.erase("consented").
#pragma once
#include "engine/app/main_thread.h"
#include "engine/base/text.h"
#include "engine/device/device.h"
#include "engine/files/files.h"
#include "engine/json/json.h"
#include "engine/log/trace.h"
#include "engine/ui/widget.h"
#include "game/boot/setup.h"
#include "game/foundation/platform.h"
#include "game/foundation/waiting.h"
#include "game/platform/compliance/compliance_manager.h"
#include "game/profile/state/player_state_writer.h"
#include "game/settings.h"
#include "game/ui/page_systems.h"
#include "tests/engine/game_loop.h"
#include "tests/game/store/app_store_answers.h"

namespace Krell {

// An event of the game, since Trace::Start().
inline ptrdiff_t TimesRaised(std::string_view event)
{
    return std::ranges::count_if(Trace::Entries(), [&](auto& entry) {
        return entry.kind == "event" && entry.text.substr(0, entry.text.find_first_of(" (")) == event;
    });
}

struct GameStart {
    explicit GameStart(const std::filesystem::path& persistent = {},
                       std::function<void(EngineOptions&)> change = nullptr)
        : loop([&] {
              auto options = GameOptions(std::filesystem::current_path() / "content");
              options.persistent = persistent;
              options.settings["lessons"] = "off";
              options.settings["consented"] = "yes";
              if (change) change(options);
              return options;
          }())
    {
        Store::Open();
        if (!Platform::IsVuzuzeVadirivi() && !Settings::Text("consented").empty()) Agree();
    }
    // Steps until the condition holds; fails after so many seconds of game time.
    bool Until(const std::function<bool()>& condition, double seconds = 10)
    {
        for (double t = 0; t < seconds; t += 1 / 60.0) {
            if (condition()) return true;
            loop.Frames(1);
        }
        ADD_FAILURE() << "What was waited for never came. The game waits for:\n" << Join(Waiting::List(), "\n");
        return false;
    }
    bool UntilMenu(std::string_view page) { return UntilOpen<MenuSystem>(page); }
    bool UntilDialog(std::string_view page) { return UntilOpen<DialogSystem>(page); }
    // A button of the page in front that can be pressed.
    static void PressInMenu(std::string_view name) { Press(MenuSystem::Instance(), name); }
    static void PressInDialog(std::string_view name) { Press(DialogSystem::Instance(), name); }

    GameLoop loop;

private:
    static void Agree()
    {
        auto file = Files::Persistent() / "LegalPluginData.json";
        if (Files::Exists(file)) return;
        ComplianceManager::RequestAccessData record;
        record.m_playerAge = record.m_lastConsentedAge = record.m_lastConsentedAdAge = 30;
        record.m_lastConsentedLegalVersion = record.m_lastConsentedCountryVersion = 1;
        record.m_lastConsentedCountryCode = Device().region;
        record.m_lastConsentedAppVersion = Device().version;
        record.m_adType = ComplianceManager::AdType::Behavioural;
        ASSERT_TRUE(Files::WriteAtomic(file, ToJsonText(record)));
        MainThread::Post(&TellAge);
    }
    static void TellAge() // as soon as there is a profile
    {
        if (!PlayerState::Instance()) return MainThread::Post(&TellAge);
        WithPlayerStateWriter("Age", [](PlayerStateWriter& writer) { writer.PlayerState().SetPlayersAge(30); });
    }
    template<class Pages> bool UntilOpen(std::string_view page)
    {
        return Until([&] {
            auto current = Pages::Instance().CurrentPage();
            return Pages::Instance().IsOpen() && current && current->Identifier() == page;
        });
    }
    static void Press(const PageStackSystem& pages, std::string_view name)
    {
        for (auto& button : pages.CurrentPage()->Owner().GetAllBelow<Button>())
            if (button->Owner().Name() == name && button->IsInteractable()) return button->Press();
        ADD_FAILURE() << "There is no button " << name << " on " << pages.CurrentPage()->Identifier();
    }
};

} // namespace Krell
