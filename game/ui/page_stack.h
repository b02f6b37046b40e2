// PageStackSystem: a stack of pages of which only the top one is loaded and shown. Requests that come while a page
// opens or closes wait; the next page is shown when the one before is out of the way.
//
// A record below the top is no more than an identifier with its data: its page is loaded again when it returns.
#pragma once
#include "game/ui/gui_group.h"
#include <deque>

namespace Krell {

class PageStackSystem : public Object {
    TYPE(PageStackSystem)
public:
    enum class State { Empty, Open, OpeningPage, ClosingPage };
    using OnLoaded = std::function<void(GuiPage&)>;
    struct GuiPageRecord {
        int32_t m_identifier;
        Value m_data; // handed to the page's Show and "OnShow"
        OnLoaded m_onLoadedCallback;
        bool m_isOneMore = false;   // never taken for another one of the same page
        bool m_isForgotten = false; // leaves the stack when it closes, whatever follows
    };

    Signal<> OnSystemClosed, OnSystemOpened;

    Ref<GuiPage> CurrentPage() const { return m_currentPage; } // none while it loads
    const GuiPageRecord* CurrentPagePair() const { return m_pageQueue.empty() ? nullptr : &m_pageQueue.back(); }
    int32_t CurrentPageID() const { return m_pageQueue.empty() ? 0 : m_pageQueue.back().m_identifier; }
    int32_t NextPageID() const; // what will show after the current one; 0 for nothing
    bool CanMoveBack() const { return m_pageQueue.size() > 1; }
    int PageCount() const { return int(m_pageQueue.size()); }
    bool Empty() const { return m_pageQueue.empty(); }
    State CurrentState() const { return m_state; }
    bool IsOpen() const { return m_state == State::Open; }
    bool IsOpening() const { return m_state == State::OpeningPage; }
    bool IsTransitioning() const { return m_state == State::OpeningPage || m_state == State::ClosingPage; }
    bool IsPageInStack(int32_t identifier) const;
    bool CanLeaveCurrentPage() const { return !m_currentPage || m_currentPage->CanLeavePage(); }

    void AddPage(int32_t identifier, Value data, OnLoaded callback, bool replaceCurrent);
    void AddPageBeforeCurrent(int32_t identifier, Value data, OnLoaded callback); // shows when the current one closes
    void AddPageAtBase(int32_t identifier, Value data, OnLoaded callback);        // shows after all others
    // For pages that are nothing without their data, like messages. While another one is open or waits, this one
    // follows: after what is open now, or after those that are about to open.
    void AddOneMore(int32_t identifier, Value data);
    void MoveToPreviousPage();
    void CloseCurrent(bool removeFromStack);
    void CloseAllPages();
    void CloseAllPagesExcept(int32_t identifier);
    void SetCurrentData(Value data);     // what the current page is opened with when it returns
    void ForgetPage(int32_t identifier); // stays if it is shown now, but no way leads back to it

protected:
    virtual void OnPageOpening() {}
    virtual void OnPageOpened() {}
    virtual void OnPageClosing() {}
    virtual void OnPageClosed() {} // the page is still current
    virtual void OnNoLongerEmpty() {}
    virtual void OnEmpty() {}

private:
    void Add(GuiPageRecord record, bool replaceCurrent);
    void OpenNext();
    void PageAvailable(GuiPage& page);
    void PageMissing();
    void GoOn();
    void PageOpenedHandler();
    void PageClosedHandler(GuiPage& page);
    Routine GoOnWithout(Ref<GuiPage> page);
    void CutToTop();
    void UnloadOvertaken();

    State m_state = State::Empty;
    bool m_removeFromStack = false;
    std::deque<GuiPageRecord> m_pending; // oldest first
    Ref<GuiPage> m_currentPage;
    int32_t m_primed = 0;                  // loaded ahead of need while the current page closes
    std::deque<GuiPageRecord> m_pageQueue; // the last one is the top
    std::optional<bool> m_pendingClose;    // asked for while opening: whether it leaves the stack
    Connection m_closing;
};
ENUM(PageStackSystem::State, Empty, Open, OpeningPage, ClosingPage)

} // namespace Krell
