#include "game/ui/page_stack.h"
#include "engine/log/guard.h"
#include "game/core/output.h"
#include "game/ui/page_registry.h"

namespace Krell {

DESCRIBE(PageStackSystem) {}

int32_t PageStackSystem::NextPageID() const
{
    if (!m_pending.empty()) return m_pending.back().m_identifier;
    return CanMoveBack() ? m_pageQueue[m_pageQueue.size() - 2].m_identifier : 0;
}

bool PageStackSystem::IsPageInStack(int32_t identifier) const
{
    return std::any_of(m_pageQueue.begin(), m_pageQueue.end(), [&](auto& r) { return r.m_identifier == identifier; });
}

// A page or a listener that fails is an error in the log; the stack has to go on, or nothing would open any more.
template<class F> static void Tell(F&& call) { Guard("a page or what listens to it", call); }

// --- requests --------------------------------------------------------------------------------------------------------

// A page without a scene would never open, and the stack would wait for ever: it is not let in.
static bool CanOpen(int32_t identifier)
{
    if (GuiPageLoader::HasScene(identifier)) return true;
    QXOutput::LogError("There is no scene for the page " + ToText(identifier));
    return false;
}

void PageStackSystem::AddPage(int32_t identifier, Value data, OnLoaded callback, bool replaceCurrent)
{
    if (replaceCurrent && IsTransitioning() && !m_pending.empty()) return;
    if (identifier == CurrentPageID()) return;
    if (!CanOpen(identifier)) return;
    Add({identifier, std::move(data), std::move(callback)}, replaceCurrent);
}

void PageStackSystem::Add(GuiPageRecord record, bool replaceCurrent)
{
    if (m_pageQueue.empty()) {
        OnSystemOpened.FireForAll();
        Tell([this] { OnNoLongerEmpty(); });
        m_pageQueue.push_back(std::move(record));
        OpenNext();
        return;
    }
    m_pending.push_back(std::move(record));
    if (!IsTransitioning()) CloseCurrent(replaceCurrent);
}

void PageStackSystem::AddPageBeforeCurrent(int32_t identifier, Value data, OnLoaded callback)
{
    if (m_pageQueue.empty()) return AddPage(identifier, std::move(data), std::move(callback), false);
    if (CanOpen(identifier))
        m_pageQueue.insert(m_pageQueue.end() - 1, {identifier, std::move(data), std::move(callback)});
}
void PageStackSystem::AddPageAtBase(int32_t identifier, Value data, OnLoaded callback)
{
    if (m_pageQueue.empty()) return AddPage(identifier, std::move(data), std::move(callback), false);
    if (CanOpen(identifier)) m_pageQueue.push_front({identifier, std::move(data), std::move(callback)});
}

void PageStackSystem::AddOneMore(int32_t identifier, Value data)
{
    if (!CanOpen(identifier)) return;
    GuiPageRecord record{identifier, std::move(data), nullptr, true};
    auto waiting = std::ranges::find(m_pending, identifier, &GuiPageRecord::m_identifier);
    if (waiting != m_pending.end())
        m_pending.insert(waiting, std::move(record)); // the last of them will be on top
    else if (IsPageInStack(identifier))
        m_pageQueue.insert(m_pageQueue.end() - 1, std::move(record));
    else
        Add(std::move(record), false);
}

void PageStackSystem::MoveToPreviousPage()
{
    if (IsOpen()) CloseCurrent(true);
}

void PageStackSystem::CutToTop()
{
    while (m_pageQueue.size() > 1) m_pageQueue.pop_front();
}
void PageStackSystem::CloseAllPages()
{
    if (m_pageQueue.empty()) return;
    CutToTop();
    CloseCurrent(true);
}
void PageStackSystem::CloseAllPagesExcept(int32_t identifier)
{
    if (m_pageQueue.empty()) return;
    CutToTop();
    if (CurrentPageID() != identifier) CloseCurrent(true);
}

void PageStackSystem::SetCurrentData(Value data)
{
    if (!m_pageQueue.empty()) m_pageQueue.back().m_data = std::move(data);
}

void PageStackSystem::ForgetPage(int32_t identifier)
{
    if (m_pageQueue.empty()) return;
    if (CurrentPageID() == identifier) m_pageQueue.back().m_isForgotten = true;
    std::erase_if(m_pending, [=](auto& record) { return record.m_identifier == identifier; });
    m_pageQueue.erase(std::remove_if(m_pageQueue.begin(), m_pageQueue.end() - 1,
                                     [=](auto& record) { return record.m_identifier == identifier; }),
                      m_pageQueue.end() - 1);
}

// --- opening ---------------------------------------------------------------------------------------------------------

void PageStackSystem::OpenNext()
{
    m_state = State::OpeningPage;
    GuiPageRegistry::LoadGuiPage(
        CurrentPageID(), [this](GuiPage& page) { PageAvailable(page); }, [this] { PageMissing(); });
}

void PageStackSystem::PageMissing()
{
    m_pendingClose.reset();
    m_pageQueue.pop_back();
    GoOn();
}

void PageStackSystem::PageAvailable(GuiPage& page)
{
    auto record = m_pageQueue.back(); // the calls below may change the stack
    if (record.m_onLoadedCallback) Tell([&] { record.m_onLoadedCallback(page); });
    m_currentPage = &page;
    Routines::Start(*this, GoOnWithout(&page));
    page.m_onShowComplete.Add(*this, &PageStackSystem::PageOpenedHandler);
    Tell([&] { page.Show(record.m_data); });
    Tell([&] { Send(page.Owner(), "OnShow", {&record.m_data, 1}); });
    Tell([&] { Send(page.Owner(), "OnShow"); }); // to those who need no data
    Tell([this] { OnPageOpening(); });
}

void PageStackSystem::PageOpenedHandler()
{
    if (m_currentPage) m_currentPage->m_onShowComplete.Remove(*this, &PageStackSystem::PageOpenedHandler);
    m_state = State::Open;
    Tell([this] { OnPageOpened(); });
    if (auto remove = std::exchange(m_pendingClose, std::nullopt)) CloseCurrent(*remove);
}

// --- closing ---------------------------------------------------------------------------------------------------------

void PageStackSystem::CloseCurrent(bool removeFromStack)
{
    if (m_state == State::ClosingPage) return;
    if (m_state == State::OpeningPage) {
        m_pendingClose = removeFromStack;
        return;
    }
    if (!m_currentPage) return;
    m_removeFromStack = removeFromStack;
    m_state = State::ClosingPage;
    m_closing = m_currentPage->OnPageTransitionDelayElapsed.Add([this](GuiPage& page) { PageClosedHandler(page); });
    Tell([this] { m_currentPage->Hide(); });
    m_primed = NextPageID();
    GuiPageRegistry::PrimePage(m_primed);
    Tell([this] { OnPageClosing(); });
}

void PageStackSystem::PageClosedHandler(GuiPage& page)
{
    m_closing.Cut();
    Tell([this] { OnPageClosed(); });
    GuiPageRegistry::UnloadGuiPage(page.IdentifierValue());
    if (!m_pageQueue.empty() && (m_removeFromStack || m_pageQueue.back().m_isForgotten)) m_pageQueue.pop_back();
    m_currentPage = nullptr;
    GoOn();
}

// Somebody may destroy the page, or unload its scene: nothing would tell that it has closed.
Routine PageStackSystem::GoOnWithout(Ref<GuiPage> page)
{
    auto isCurrent = [&] { return m_currentPage.Id() == page.Id(); };
    auto hasGone = [&] { return !page || !isCurrent(); };
    co_await Until(hasGone);
    if (!isCurrent()) co_return; // closed in the ordinary way
    m_closing.Cut();
    m_pendingClose.reset();
    m_currentPage = nullptr;
    m_pageQueue.pop_back();
    GoOn();
}

// With what was asked for meanwhile, or else with the page below.
void PageStackSystem::GoOn()
{
    while (!m_pending.empty()) {
        auto record = std::move(m_pending.front());
        m_pending.pop_front();
        if (!record.m_isOneMore && IsPageInStack(record.m_identifier)) // back to it, as it was first opened
            while (CurrentPageID() != record.m_identifier) m_pageQueue.pop_back();
        else
            m_pageQueue.push_back(std::move(record));
    }
    UnloadOvertaken();
    if (!m_pageQueue.empty()) return OpenNext();
    m_state = State::Empty;
    Tell([this] { OnEmpty(); });
    OnSystemClosed.FireForAll();
}

// What was loaded ahead of need and isn't the next page after all.
void PageStackSystem::UnloadOvertaken()
{
    int32_t primed = std::exchange(m_primed, 0);
    if (primed == 0 || primed == CurrentPageID()) return;
    // A scene on its way in can't be turned back: it goes as soon as it has come, unless somebody wants it by then.
    GuiPageRegistry::LoadGuiPage(primed, [this, primed](GuiPage& page) {
        if (primed != CurrentPageID() && page.IsHidden()) GuiPageRegistry::UnloadGuiPage(primed);
    });
}

} // namespace Krell
