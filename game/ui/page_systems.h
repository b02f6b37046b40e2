// The stack of menu pages and the stack of dialogs, and small components by which authored buttons use them.
#pragma once
#include "game/ui/page_stack.h"

namespace Krell {

class MenuSystem final : public PageStackSystem {
    TYPE(MenuSystem)
public:
    static MenuSystem& Instance();

    void MoveToPage(MenuPageIdentifier page, OnLoaded callback = nullptr) { MoveToPage(page, false, std::move(callback)); }
    void MoveToPage(MenuPageIdentifier page, bool replaceCurrent, OnLoaded callback = nullptr)
    {
        AddPage(int32_t(page), {}, std::move(callback), replaceCurrent);
    }
    void MoveToPageWithData(MenuPageIdentifier page, bool replaceCurrent, Value data, OnLoaded callback = nullptr)
    {
        AddPage(int32_t(page), std::move(data), std::move(callback), replaceCurrent);
    }

protected: // each tells the event bus
    void OnPageOpening() override;
    void OnPageOpened() override;
    void OnPageClosing() override;
    void OnPageClosed() override;
    void OnNoLongerEmpty() override;
    void OnEmpty() override;
};

class DialogSystem final : public PageStackSystem {
    TYPE(DialogSystem)
public:
    static DialogSystem& Instance();

    // On top: the open dialog hides and comes back afterwards.
    void ShowPage(DialogPageIdentifier page, Value data = {}, OnLoaded callback = nullptr)
    {
        AddPage(int32_t(page), std::move(data), std::move(callback), false);
    }
    // After every dialog that is there now.
    void EnqueuePage(DialogPageIdentifier page, Value data = {}, OnLoaded callback = nullptr)
    {
        AddPageAtBase(int32_t(page), std::move(data), std::move(callback));
    }
    void EnqueuePageAfterCurrent(DialogPageIdentifier page, Value data = {}, OnLoaded callback = nullptr)
    {
        AddPageBeforeCurrent(int32_t(page), std::move(data), std::move(callback));
    }
    void CloseCurrentPage() { CloseCurrent(true); }
    bool IsPageOpen(DialogPageIdentifier page) const { return IsPageInStack(int32_t(page)); } // also below another
};

// --- listeners for authored callbacks ----------------------------------------------------------------------------------

class MenuSystemListener : public Component {
    TYPE(MenuSystemListener)
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    CallbackList m_onMenuSystemOpened, m_onMenuSystemClosed;
    Connection m_opened, m_closed;
};

class DialogSystemListener : public Component {
    TYPE(DialogSystemListener)
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    CallbackList m_onDialogSystemOpened, m_onDialogSystemClosed;
    Connection m_opened, m_closed;
};

// --- targets of authored buttons ---------------------------------------------------------------------------------------

class OpenMenuPage : public Component {
    TYPE(OpenMenuPage)
public:
    void OpenPage();
    MenuPageIdentifier GetOpeningPage() const { return m_pageToOpen; }

private:
    MenuPageIdentifier m_pageToOpen{};
    bool m_replaceCurrent = false;
};

class OpenDialogPage : public Component {
    TYPE(OpenDialogPage)
public:
    enum class OpeningBehaviour { Immediate, Enqueue, EnqueueAfterCurrent };
    void OpenPage();

private:
    DialogPageIdentifier m_pageToOpen{};
    OpeningBehaviour m_openingBehaviour{};
};
ENUM(OpenDialogPage::OpeningBehaviour, Immediate, Enqueue, EnqueueAfterCurrent)

class OpenOverlayPage : public Component {
    TYPE(OpenOverlayPage)
public:
    void OpenPage();

private:
    OverlayPageIdentifier m_pageToOpen{};
};

class CloseOverlayPage : public Component {
    TYPE(CloseOverlayPage)
public:
    void ClosePage();

private:
    OverlayPageIdentifier m_pageToClose{};
};

class CloseDialogPage : public Component {
    TYPE(CloseDialogPage)
public:
    void ClosePage();

private:
    bool m_closeAllDialogs = false;
};

class CloseAllMenuPages : public Component {
    TYPE(CloseAllMenuPages)
public:
    void CloseAllPages() { MenuSystem::Instance().CloseAllPages(); }
};

// Back one page; on the last one to a default page, or to the settings.
class OpenPreviousMenuPage : public Component {
    TYPE(OpenPreviousMenuPage)
public:
    void OpenPage();
    void PushDefaultPage(MenuPageIdentifier page); // one level
    void PopDefaultPage();
    MenuPageIdentifier GetDefaultPage() const { return m_defaultPage; }

private:
    MenuPageIdentifier m_defaultPage{}, m_prevDefaultPage{};
};

class ToggleMenuPage : public Component {
    TYPE(ToggleMenuPage)
public:
    void OpenPage();

private:
    MenuPageIdentifier m_pageToOpen{}, m_defaultPreviousPage{};
    bool m_replaceCurrent = false;
};

} // namespace Krell
