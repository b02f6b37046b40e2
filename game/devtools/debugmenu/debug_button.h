// The buttons of the developers' pages: each is one small component beside a Button and does one thing when pressed.
// A new one takes a few lines here in game/devtools/debugmenu, and a button in the page's scene:
//
//     DEBUG_BUTTON(DebugGiveTickets) { WithPlayerStateWriter("...", ...); }
//     DEBUG_TOGGLE(ToggleRain, s_rain ? "Rain: ON" : "Rain: OFF") { s_rain = !s_rain; }
#pragma once
#include "engine/ui/widget.h"
#include "game/devtools/debugmenu/namespace.h"
#include "game/ui/parts.h"

namespace Velox::DebugMenu {

// For panels with several buttons, of which a scene may leave out any.
template<class C> void HookButtons(C& panel, std::initializer_list<std::pair<Ref<Button>, void (C::*)()>> buttons)
{
    for (auto& [button, click] : buttons)
        if (button) button->onClick.Add(panel, click);
}

class DebugButton : public Component {
    TYPE(DebugButton)
public:
    void Click();
    void UpdateButtonText(); // all buttons of the page tell anew how things stand
    void RedoButtonText();   // this one alone
    void OnCreate() override;

    std::string ButtonText; // shown by the label; empty: the scene's own text stays

protected:
    virtual void Act() = 0;
    virtual std::string CurrentText() const { return {}; }
};

class DebugToggle : public DebugButton {
    TYPE(DebugToggle)
public:
    void Toggle() { Click(); }
};

} // namespace Velox::DebugMenu

#define DEBUG_BUTTON(Name)                                                                                             \
    class Name : public DebugButton {                                                                                  \
        TYPE(Name)                                                                                                     \
        void Act() override;                                                                                           \
    };                                                                                                                 \
    DESCRIBE(Name, DebugButton) {}                                                                                     \
    void Name::Act()

#define DEBUG_TOGGLE(Name, ...)                                                                                        \
    class Name : public DebugToggle {                                                                                  \
        TYPE(Name)                                                                                                     \
        void Act() override;                                                                                           \
        std::string CurrentText() const override { return __VA_ARGS__; }                                               \
    };                                                                                                                 \
    DESCRIBE(Name, DebugToggle) {}                                                                                     \
    void Name::Act()
