/*
 * Collects log messages by type and draws them as a window with pages, details and settings.
 * Receive counts ignored texts, queues important messages and passes those of the extracted types
 * to Hold. The lists per type are the store, and m_displayed is a merged view of them that has to
 * be rebuilt when they shrink or the filter changes. OnGui drives everything on screen: it lets
 * CheckImportantMessages open what is pending, then draws one panel. All of this relies on the
 * skin that OnCreate copies; without it the component stays disabled.
 */
#include "game/devtools/log_console.h"
#include "engine/app/session.h"
#include "engine/base/format.h"
#include "engine/base/text.h"
#include "engine/device/actions.h"
#include "game/devtools/tool_screen.h"

namespace Krell {

DESCRIBE(QXLogConsoleDataAsset, AssetObject)
{
    MEMBERS(m_consoleSkin, m_importantLogTypesToDisplay, m_showDetailedViewOnImportantLogType,
            m_defaultLogTypesToDisplay, m_maxPageToDisplay, m_alwaysOpenOnMostRecentPage,
            m_logPageElementCountDefaultLimit, m_logPageElementMinCount, m_logPageElementMaxCount, m_fontSizeMin,
            m_fontSizeMax)
    MEMBERS(m_errorTextColour, m_warningTextColour, m_infoTextColour, m_assertTextColour, m_exceptionTextColour)
    MEMBERS(m_logConsoleIcon, m_infoIcon, m_warningIcon, m_errorIcon, m_assertIcon, m_exceptionIcon, m_clearIcon,
            m_settingIcon, m_exportIcon, m_showConsoleIcon, m_hideConsoleIcon)
}
DESCRIBE(QXLogConsole, Component)
{
    MEMBERS(m_logConsoleAsset, Action_ConsoleShow, Action_ConsoleHide, Action_ConsoleToggle)
}

namespace {
// Gives the order of the toggles in the filter row and in the settings. It isn't the numeric order
// of LogType, so don't use a position in it as an index.
constexpr LogType kTypes[] = {LogType::Log, LogType::Warning, LogType::Error, LogType::Assert, LogType::Exception};
constexpr const char* kSampleText =
    "A message as it looks in the list: long enough to show where its line ends, whether "
    "it goes on in the next one, and how well letters of this size can be read.";

SupportedLogTypes With(SupportedLogTypes set, LogType type, bool on)
{
    // Sets or clears the bits of one type and leaves the others: with a mask of 4, a set of 5
    // becomes 1 when switched off, and 1 becomes 5 when switched on.
    return SupportedLogTypes(on ? int(set) | int(MaskOf(type)) : int(set) & ~int(MaskOf(type)));
}
std::string Shown(const std::string& text) // longer ones are too much for a label
{
    return std::string(Utf16Part(text, 0, QXLogConsole::MaxLabelTextLength));
}
// Counts up by one per call, so a larger stamp means a later message, whatever its type.
int64_t NextStamp()
{
    static Session<int64_t> last;
    return ++*last;
}
} // namespace

Colour QXLogConsoleDataAsset::TextColour(LogType type) const
{
    // Indexed by the number of the LogType, so the entries must follow that enumeration. A new
    // type needs its place here and in Icon, or the index runs past the end.
    const Colour* colours[] = {&m_errorTextColour, &m_assertTextColour, &m_warningTextColour, &m_infoTextColour,
                               &m_exceptionTextColour};
    return *colours[int(type)];
}
const Asset<Picture>& QXLogConsoleDataAsset::Icon(LogType type) const
{
    const Asset<Picture>* icons[] = {&m_errorIcon, &m_assertIcon, &m_warningIcon, &m_infoIcon, &m_exceptionIcon};
    return *icons[int(type)];
}

QXLogConsole::ConsoleLogMessage::ConsoleLogMessage(QXLogMessage message)
    : m_logMessage(std::move(message)), m_idStamp(NextStamp())
{}

// --- start and end ---------------------------------------------------------------------------------------------------

void QXLogConsole::OnCreate()
{
    m_logHolderComponent = Get<QXLogHandler>();
    // The rest of the class uses handler, asset and skin mostly unchecked, so without any of them
    // the console doesn't run at all.
    if (!m_logHolderComponent || !m_logConsoleAsset || !m_logConsoleAsset->ConsoleSkin()) return SetEnabled(false);
    // A copy, because the settings and OnGui write font sizes, wrapping and window sizes into the
    // skin; the asset keeps its own.
    m_skin = std::make_unique<GuiSkin>(*m_logConsoleAsset->ConsoleSkin());
    // Points into m_skin, so the skin must not be replaced while this is in use.
    m_detailPanelCurrentStyle = &m_skin->box;
    // Kept so that headers stay larger by the same amount when the font size changes: with 20 and
    // 14 the difference is 6, and a chosen size of 18 gives headers of 24.
    m_headerLabelFontSizeDifference = Style("headerlabel").fontSize - m_skin->label.fontSize;
    m_logPageElementCountLimit = m_logConsoleAsset->LogPageElementCountDefaultLimit();
    m_logTypeToDisplay = m_logConsoleAsset->DefaultLogTypesToDisplay();
    // Drops whoever has subscribed before this point; listeners have to come after OnCreate.
    OnConsoleOpen.RemoveAll();
    OnConsoleClose.RemoveAll();
    // The limit holds for each type by itself, so the merged list may grow to this number times
    // the number of types.
    m_mostMessages = size_t(m_logHolderComponent->GetEstimatedLogMessagesCount());
    for (auto& held : m_logMessagesPerType) held.reserve(m_mostMessages);
    m_displayed.reserve(m_mostMessages * m_logMessagesPerType.size());
}

void QXLogConsole::OnEnable()
{
    // No skin means that OnCreate gave up; enabling the component from outside is undone here.
    if (!m_skin) return SetEnabled(false);
    m_subscription = m_logHolderComponent->OnLogMessageReceived.Add([this](auto& message) { Receive(message); });
}

// Hands out the style itself, not a copy, so changes to it last. A skin that lacks one of the
// names used here fails with an exception when that part is drawn.
GuiStyle& QXLogConsole::Style(const char* name)
{
    if (auto* style = m_skin->FindStyle(name)) return *style;
    throw std::runtime_error("The skin of the log console has no style '" + std::string(name) + "'");
}

// --- messages --------------------------------------------------------------------------------------------------------

void QXLogConsole::Receive(const QXLogMessage& message)
{
    // Comes before everything else, so a repeated ignored text is neither stored nor able to open
    // the window; it only raises the count.
    if (auto* ignored = FindIgnored(message.Message)) {
        ++ignored->m_numberOfTimesLogged;
        return;
    }
    if (!HasType(AllLogTypes, message.Type)) return;
    auto entry = std::make_shared<ConsoleLogMessage>(message);
    // Looked at before the extraction filter below: an important message is reported even if its
    // type isn't being kept.
    if (HasType(m_logConsoleAsset->ImportantLogTypesToDisplay(), message.Type)) {
        if (!m_logConsoleAsset->ShowDetailedViewOnImportantLogType())
            m_hasReceivedImportantMessage = true;
        else if (m_importantMessageQueue.size() < m_mostMessages)
            m_importantMessageQueue.push_back(entry);
    }
    if (HasType(m_logTypeToExtractFromHandler, message.Type)) Hold(entry);
}

void QXLogConsole::Hold(const Message& message)
{
    auto type = message->m_logMessage.Type;
    auto& held = m_logMessagesPerType[size_t(type)];
    // Makes room before adding: a list of 1000 loses its oldest 1000 / 10 + 1 = 101 entries, one
    // of 5 loses a single one. The rebuild removes the same entries from m_displayed and has to
    // come before the new message is added, or that message would be shown twice.
    if (held.size() >= m_mostMessages) { // a tenth at once, since everything moves up
        held.erase(held.begin(), held.begin() + ptrdiff_t(held.size() / 10 + 1));
        RebuildDisplayedList();
    }
    held.push_back(message);
    // The newest stamp belongs at the end, so no sorting is needed here.
    if (HasType(m_logTypeToDisplay, type)) m_displayed.push_back(message);
}

void QXLogConsole::RebuildDisplayedList()
{
    // The selection is a position in the old list and would mark another message in the new one.
    m_lastSelectedMessageIndex = -1;
    m_displayed.clear();
    for (auto type : kTypes)
        if (HasType(m_logTypeToDisplay, type))
            std::ranges::copy(m_logMessagesPerType[size_t(type)], std::back_inserter(m_displayed));
    // Merges the types back into order of arrival: warnings stamped 2 and 5 and an error stamped 3
    // come out as 2, 3, 5.
    std::ranges::sort(m_displayed, {}, [](auto& message) { return message->m_idStamp; });
}

// Messages waiting in the important queue, and the one open in the details, are not touched.
void QXLogConsole::ClearLogTypes(SupportedLogTypes typesToClear)
{
    for (auto type : kTypes)
        if (HasType(typesToClear, type)) m_logMessagesPerType[size_t(type)].clear();
    RebuildDisplayedList();
}

void QXLogConsole::EnableExclusionList(std::string_view name, bool enabled)
{
    if (m_logHolderComponent) m_logHolderComponent->EnableExclusionList(name, enabled);
}

// One entry stays and counts what is equal to it, from now on also what still comes.
void QXLogConsole::Ignore(const Message& message)
{
    m_dynamicLogExclusionList.push_back(message);
    // The count starts with the entry itself, and each equal one that is erased adds 1: three
    // equal messages leave one with a count of 3. Anything above 0 also marks an entry as ignored
    // for DrawPage and DrawDetails. m_displayed still holds the erased ones, so the caller has to
    // rebuild it.
    message->m_numberOfTimesLogged = 1;
    std::erase_if(m_logMessagesPerType[size_t(message->m_logMessage.Type)], [&](auto& other) {
        bool equal = other != message && other->m_logMessage.Message == message->m_logMessage.Message;
        message->m_numberOfTimesLogged += equal;
        return equal;
    });
}

// Compares the whole text and not the type. The exclusion list shares ownership of its entries, so
// a text stays ignored after its type has been cleared.
QXLogConsole::ConsoleLogMessage* QXLogConsole::FindIgnored(const std::string& text) const
{
    for (auto& ignored : m_dynamicLogExclusionList)
        if (ignored->m_logMessage.Message == text) return ignored.get();
    return nullptr;
}

void QXLogConsole::CheckImportantMessages()
{
    bool detailed = m_logConsoleAsset->ShowDetailedViewOnImportantLogType();
    if (m_importantMessageQueue.empty() && (detailed || !m_hasReceivedImportantMessage)) {
        // Nothing is pending, so the details return to the plain look, unless an important message
        // is still open in them.
        if (!m_isDetailsPanelOpen || !m_isLastMessageIsImportant) m_detailPanelCurrentStyle = &m_skin->box;
        return;
    }
    // One message at a time: the others wait in the queue until CloseDetails has run.
    if (m_isDetailsPanelOpen) return;
    if (detailed) {
        while (!m_importantMessageQueue.empty() && !m_isDetailsPanelOpen) {
            auto message = std::move(m_importantMessageQueue.front());
            m_importantMessageQueue.pop_front();
            // The text may have been ignored after this message was queued.
            if (FindIgnored(message->m_logMessage.Message)) continue;
            OpenDetails(message);
            m_detailPanelCurrentStyle = &Style("importantmessagewindow");
            // Has to be set before Action_ConsoleShow below, which would otherwise close the
            // details just opened.
            m_isLastMessageIsImportant = true;
        }
    } else
        m_isLastMessageIsImportant = m_hasReceivedImportantMessage = false;
    Action_ConsoleShow();
}

// --- shown and hidden ------------------------------------------------------------------------------------------------

void QXLogConsole::Action_ConsoleShow()
{
    m_isConsoleVisible = true;
    m_isSettingPanelOpen = false;
    if (!m_isLastMessageIsImportant) m_isDetailsPanelOpen = false;
    if (m_logConsoleAsset && m_logConsoleAsset->AlwaysOpenOnMostRecentPage()) {
        // With 95 messages at 20 per page there are 5 pages, and the last has index 4. An empty
        // list has 0 pages, and the maximum keeps the index from becoming -1.
        m_currentLogPageIndex = std::max(0, TotalPages() - 1);
        m_currentPaginationIndex = m_currentLogPageIndex / m_logConsoleAsset->LogPaginationMaxCount();
    }
    OnConsoleOpen.Fire();
}

void QXLogConsole::Action_ConsoleHide()
{
    m_isConsoleVisible = m_isSettingPanelOpen = false;
    // An important message outlives the window: its details stay open and OnGui draws them alone,
    // as an overlay.
    if (!m_isLastMessageIsImportant) m_isDetailsPanelOpen = false;
    OnConsoleClose.Fire();
}

void QXLogConsole::Action_ConsoleToggle()
{
    if (m_isConsoleVisible)
        Action_ConsoleHide();
    else
        Action_ConsoleShow();
}

void QXLogConsole::OpenDetails(const Message& message)
{
    m_detailPanelCachedMessage = message;
    m_isDetailsPanelOpen = true;
    m_detailScroll = {};
}

void QXLogConsole::CloseDetails()
{
    // Clearing both flags lets CheckImportantMessages open the next queued message in the next
    // pass.
    m_isLastMessageIsImportant = m_isDetailsPanelOpen = false;
    m_detailPanelCachedMessage = nullptr;
}

// --- the window ------------------------------------------------------------------------------------------------------

void QXLogConsole::OnGui()
{
    // Must come before the test below, since it may be what makes the console visible.
    CheckImportantMessages();
    if (!m_isConsoleVisible && !m_isDetailsPanelOpen) return;
    float scale = ToolScale();
    Rect safe = SafeScreen();
    // Pushes the window in from the left and top edges to the safe area or the margin, whichever
    // lies further in.
    m_consolePositionX = std::max({m_consolePositionX, safe.x, float(WindowMargin)});
    m_consolePositionY = std::max({m_consolePositionY, safe.y, float(WindowMargin)});
    // The rectangle is in units before scaling, as SetScale enlarges it again: at a scale of 2, a
    // position of 40 pixels is stored as 20.
    m_consoleWindowRect = {m_consolePositionX / scale, m_consolePositionY / scale,
                           (safe.width - 2 * WindowMargin) / scale, (safe.height - 2 * WindowMargin) / scale};
    m_skin->window.fixedWidth = m_consoleWindowRect.width;
    m_skin->window.fixedHeight = m_consoleWindowRect.height;
    Gui::SetScale({scale, scale});
    Gui::SetSkin(*m_skin);

    if (m_isConsoleVisible) {
        Gui::BeginWindow(0, m_consoleWindowRect, {"QX Log Console", m_logConsoleAsset->LogConsoleIcon()});
        DrawHeader();
        // Settings go before details. Details that were open are still there once the settings are
        // closed.
        if (m_isSettingPanelOpen)
            DrawSettings();
        else if (m_isDetailsPanelOpen)
            DrawDetails(Frame::Window);
        else
            DrawLogPanel();
        Gui::EndWindow();
    } else {
        Gui::BeginArea(m_consoleWindowRect);
        DrawDetails(Frame::Overlay);
        Gui::EndArea();
    }
    Gui::SetEnabled(true);
}

void QXLogConsole::DrawHeader()
{
    Gui::BeginRow(&m_skin->box);
    m_isSettingPanelOpen =
        Gui::Toggle(m_isSettingPanelOpen, {"Settings", m_logConsoleAsset->SettingIcon()}, &m_skin->button);
    // The current pass goes on after this and draws a panel, so that the window begun in OnGui is
    // properly ended.
    if (Gui::Button({"Hide", m_logConsoleAsset->HideConsoleIcon()})) Action_ConsoleHide();
    Gui::EndRow();
}

void QXLogConsole::DrawLogPanel()
{
    Gui::BeginColumn(&m_skin->box);
    DrawTypeFilters();
    if (int(m_logTypeToDisplay)) {
        m_logScroll = Gui::BeginScroll(m_logScroll);
        DrawPage();
        Gui::EndScroll();
        DrawPagination();
    }
    Gui::EndColumn();
}

void QXLogConsole::DrawTypeFilters()
{
    // Built anew from the toggles. A type that isn't extracted has no toggle, so it drops out of
    // the filter at the next change.
    auto shown = SupportedLogTypes();
    Gui::BeginRow();
    for (auto type : kTypes) {
        if (!HasType(m_logTypeToExtractFromHandler, type)) continue;
        GuiContent content(ToText(m_logMessagesPerType[size_t(type)].size()), m_logConsoleAsset->Icon(type));
        bool on = Gui::Toggle(HasType(m_logTypeToDisplay, type), content, &Style("leftbutton"));
        shown = With(shown, type, on);
        if (Gui::Button({"", m_logConsoleAsset->ClearIcon()}, &Style("rightbutton"))) ClearLogTypes(MaskOf(type));
    }
    if (Gui::Button({"Clear", m_logConsoleAsset->ClearIcon()})) ClearAllLogTypes();
    Gui::EndRow();
    // Rebuilding copies and sorts all shown messages, so it is done only after a change and not in
    // every pass.
    if (Gui::HasChanged()) {
        m_logTypeToDisplay = shown;
        RebuildDisplayedList();
    }
}

int QXLogConsole::TotalPages() const
{
    // Rounds up: 41 messages at 20 per page give (41 + 19) / 20 = 3 pages, and none give 0. The
    // limit must be at least 1.
    return (int(m_displayed.size()) + m_logPageElementCountLimit - 1) / m_logPageElementCountLimit;
}

void QXLogConsole::DrawPage()
{
    int count = int(m_displayed.size()), limit = m_logPageElementCountLimit;
    // DrawPagination leaves the index alone when there is a single page, so it is put right here.
    if (limit >= count) m_currentLogPageIndex = 0;
    int first = m_currentLogPageIndex * limit;
    // If the list has shrunk and the page lies past its end, nothing is drawn in this pass;
    // DrawPagination then corrects the index.
    for (int i = first; i < std::min(first + limit, count); ++i) {
        auto message = m_displayed[size_t(i)];
        auto type = message->m_logMessage.Type;
        auto& style = Style(i == m_lastSelectedMessageIndex ? "logmessageselected"
                            : i % 2                         ? "logmessagedarker"
                                                            : "logmessage");
        // Three styles serve all rows, so the colour is set again before each button.
        style.textColour = m_logConsoleAsset->TextColour(type);
        Gui::BeginRow();
        if (Gui::Button({Shown(message->m_logMessage.Message), m_logConsoleAsset->Icon(type)}, &style)) {
            m_lastSelectedMessageIndex = i;
            OpenDetails(message);
        }
        if (message->m_numberOfTimesLogged > 0)
            Gui::Label(Format("Ignored\n{0}", message->m_numberOfTimesLogged), &Style("excludedloglabel"));
        Gui::EndRow();
    }
}

void QXLogConsole::DrawPagination()
{
    // Pages are shown in groups of this size: 23 pages in groups of 10 make (23 - 1) / 10 = 2 the
    // last group, counted from 0.
    int pages = TotalPages(), size = m_logConsoleAsset->LogPaginationMaxCount(), lastGroup = (pages - 1) / size;
    if (pages < 2) return;
    auto& group = m_currentPaginationIndex;
    auto& page = m_currentLogPageIndex;
    // The list may have become shorter since the last pass, so group and page are brought back
    // into range before they are used.
    if (group > lastGroup) {
        group = lastGroup;
        page = size * lastGroup;
    }
    page = std::clamp(page, 0, pages - 1);
    auto go = [&](int toGroup, int toPage) {
        group = toGroup;
        page = toPage;
        m_logScroll = {};
    };

    int shown = group; // the buttons of one pass belong to one group
    Gui::BeginRow(&m_skin->box);
    if (shown > 0) {
        if (Gui::Button("|<")) go(0, 0);
        // Goes to the last page of the group before: from group 2 with 10 pages each, 2 * 10 - 1 =
        // 19, which is labelled 20.
        if (Gui::Button("<")) go(shown - 1, shown * size - 1);
    }
    std::vector<std::string> texts;
    for (int i = shown * size; i < std::min(pages, (shown + 1) * size); ++i) texts.push_back(ToText(i + 1));
    int selected = page % size, chosen = Gui::Toolbar(selected, texts);
    // Only a real change of page may call go, as it also scrolls the list back to its top.
    if (chosen != selected) go(shown, shown * size + chosen);
    if (size * (shown + 1) < pages) {
        if (Gui::Button(">")) go(shown + 1, (shown + 1) * size);
        if (Gui::Button(">|")) go(lastGroup, pages - 1);
    }
    Gui::EndRow();
}

void QXLogConsole::DrawDetails(Frame frame)
{
    // This copy keeps the message alive: a button below may close the details and clear the cached
    // one while later lines still read it.
    auto message = m_detailPanelCachedMessage;
    if (!message) return CloseDetails();
    auto& log = message->m_logMessage;
    Gui::BeginColumn(m_detailPanelCurrentStyle);
    m_detailScroll = Gui::BeginScroll(m_detailScroll);
    Gui::BeginColumn(&m_skin->box);
    Gui::Label({std::string(NameOf(log.Type)), m_logConsoleAsset->Icon(log.Type)});
    Gui::Label(log.Message);
    if (log.HasStackTrace()) Gui::TextArea(Shown(log.StackTrace), &Style("stacktracetextarea"));
    Gui::EndColumn();
    Gui::EndScroll();

    Gui::BeginRow();
    if (Gui::Button({"Export log", m_logConsoleAsset->ExportIcon()})) m_logHolderComponent->LogExport();
    // The clipboard gets both texts in full, while the stack trace above is cut to the label's
    // length.
    if (Gui::Button("Copy to clipboard")) WriteClipboard(log.Message + "\n" + log.StackTrace);
    Gui::EndRow();
    std::string next = m_importantMessageQueue.empty()
                           ? frame == Frame::Overlay ? "Exit" : "Back"
                           : Format("<b>{0} ({1} important log remaining)</b>", "Next", m_importantMessageQueue.size());
    // "Next" needs no code of its own: closing is enough, as CheckImportantMessages opens the next
    // queued message.
    if (Gui::Button(next)) CloseDetails();
    if (frame == Frame::Overlay && Gui::Button({"Open in console", m_logConsoleAsset->ShowConsoleIcon()}))
        Action_ConsoleShow();
    if (message->m_numberOfTimesLogged == 0 && Gui::Button("Ignore All Logs Of This Type")) {
        // Ignore erases from the list of the type only, so the rebuild has to follow it. The list
        // may now be much shorter, hence the return to the first page.
        Ignore(message);
        CloseDetails();
        RebuildDisplayedList();
        m_currentLogPageIndex = m_currentPaginationIndex = 0;
    }
    Gui::EndColumn();
}

// --- settings --------------------------------------------------------------------------------------------------------

void QXLogConsole::DrawSettings()
{
    // Half the window less borders and scrollbar: a width of 820 and a scrollbar of 20 leave 410 -
    // 20 - 20 = 370 for the label column.
    float fieldWidth = m_consoleWindowRect.width / 2 - 20 - m_skin->verticalScrollbar.fixedWidth;
    Gui::BeginColumn(m_detailPanelCurrentStyle);
    m_settingScroll = Gui::BeginScroll(m_settingScroll);
    DrawGeneralSettings(fieldWidth);
    DrawLogPanelSettings(fieldWidth);
    Gui::EndScroll();
    Gui::EndColumn();
}

void QXLogConsole::DrawGeneralSettings(float fieldWidth)
{
    // Forgets changes made by controls drawn earlier, so that the test further down speaks for
    // this section alone.
    Gui::SetChanged(false);
    float rowWidth = m_consoleWindowRect.width - 40 - m_skin->verticalScrollbar.fixedWidth;
    auto& kept = m_logTypeToExtractFromHandler;
    // The toggles work on this second set. What the console really keeps changes only with "Apply
    // filter", because that also deletes messages.
    auto& edited = m_temporaryLogTypeToExtractFromHandler;
    Gui::Label("| General", &Style("headerlabel"));
    int fontSize = SliderRow("Font size:", m_skin->label.fontSize, m_logConsoleAsset->FontSizeMin(),
                             m_logConsoleAsset->FontSizeMax(), fieldWidth);
    Gui::Label("Log to extract from logHandler:");
    auto chosen = SupportedLogTypes();
    Gui::BeginRow(nullptr, rowWidth);
    for (auto type : kTypes) {
        GuiContent content(std::string(NameOf(type)), m_logConsoleAsset->Icon(type));
        chosen = With(chosen, type, Gui::Toggle(HasType(edited, type), content, &m_skin->button));
    }
    Gui::EndRow();
    if (edited != kept && Gui::Button({"Apply filter", m_logConsoleAsset->Icon(LogType::Warning),
                                       "Only active log types will be processed by the console. Apply will flush all "
                                       "logs for disabled types."})) {
        kept = edited;
        // Clears what is no longer kept. With all types kept there is nothing to delete.
        if (kept != AllLogTypes) ClearLogTypes(SupportedLogTypes(int(AllLogTypes) & ~int(kept)));
    }
    if (Gui::Button({"Export log", m_logConsoleAsset->ExportIcon()}, nullptr, rowWidth))
        m_logHolderComponent->LogExport();
    if (!Gui::HasChanged()) return;
    edited = chosen;
    for (auto& style : m_skin->customStyles)
        if (!style.name.starts_with("logmessage")) style.fontSize = fontSize;
    m_skin->label.fontSize = m_skin->button.fontSize = fontSize;
    // Comes after the loop, which has given this style the plain size along with the others.
    Style("headerlabel").fontSize = fontSize + m_headerLabelFontSizeDifference;
}

void QXLogConsole::DrawLogPanelSettings(float fieldWidth)
{
    Gui::SetChanged(false);
    auto& entry = Style("logmessage");
    Gui::Label("| Log panel", &Style("headerlabel"));
    int elements =
        SliderRow("Elements per page:", m_logPageElementCountLimit, m_logConsoleAsset->LogPageElementMinCount(),
                  m_logConsoleAsset->LogPageElementMaxCount(), fieldWidth);
    int fontSize = SliderRow("Font size:", entry.fontSize, m_logConsoleAsset->FontSizeMin(),
                             m_logConsoleAsset->FontSizeMax(), fieldWidth);
    Gui::BeginRow();
    Gui::Label("Word wrapping:", nullptr, fieldWidth);
    bool wraps = Gui::Toggle(entry.wordWrap, "");
    Gui::EndRow();
    Gui::BeginColumn(&m_skin->box);
    Gui::Label("Preview");
    Gui::Label({kSampleText, m_logConsoleAsset->Icon(LogType::Log)}, &entry);
    Gui::EndColumn();
    if (!Gui::HasChanged()) return;
    // All three kinds of row get the same values, so a row keeps its height when it is selected.
    for (auto* name : {"logmessage", "logmessageselected", "logmessagedarker"}) {
        Style(name).fontSize = fontSize;
        Style(name).wordWrap = wraps;
    }
    // TotalPages divides by this limit, so it must not become 0, whatever minimum the asset gives.
    m_logPageElementCountLimit = std::max(1, elements);
}

int QXLogConsole::SliderRow(const char* label, int value, int minimum, int maximum, float fieldWidth)
{
    Gui::BeginRow();
    Gui::Label(label, nullptr, fieldWidth);
    Gui::Label(ToText(value), &Style("sliderlabel"));
    // The slider works with fractions and the cast cuts them off: 13.9 becomes 13.
    int chosen = int(Gui::Slider(float(value), float(minimum), float(maximum)));
    Gui::EndRow();
    return chosen;
}

} // namespace Krell
