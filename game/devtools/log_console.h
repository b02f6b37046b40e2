// QXLogConsole shows what the log handler beside it captures: filtered by type, in pages, each message with its trace.
// It opens by itself when a message of an important type arrives. How it looks stands in its asset.
#pragma once
#include "engine/gui/gui.h"
#include "engine/objects/callback_list.h"
#include "game/devtools/log_handler.h"
#include <array>
#include <deque>

namespace Krell {

// Holds settings that can be read but not changed through this class. The page counts are
// corrected as they are read, not as they are loaded, so code that needs valid numbers must go
// through the getters and not the fields.
class QXLogConsoleDataAsset : public AssetObject {
    TYPE(QXLogConsoleDataAsset)
public:
    const Asset<GuiSkin>& ConsoleSkin() const { return m_consoleSkin; }
    SupportedLogTypes ImportantLogTypesToDisplay() const { return m_importantLogTypesToDisplay; }
    bool ShowDetailedViewOnImportantLogType() const { return m_showDetailedViewOnImportantLogType; }
    SupportedLogTypes DefaultLogTypesToDisplay() const { return m_defaultLogTypesToDisplay; }
    // An entry of 0 or below still gives one page button.
    int LogPaginationMaxCount() const { return std::max(1, m_maxPageToDisplay); }
    bool AlwaysOpenOnMostRecentPage() const { return m_alwaysOpenOnMostRecentPage; }
    int LogPageElementCountDefaultLimit() const { return std::max(1, m_logPageElementCountDefaultLimit); }
    int LogPageElementMinCount() const { return std::max(1, m_logPageElementMinCount); }
    // Built on the corrected minimum, so the range can't turn round: a minimum of 50 with a
    // maximum of 20 gives 50 for both, and -5 with 0 gives 1 for both.
    int LogPageElementMaxCount() const { return std::max(LogPageElementMinCount(), m_logPageElementMaxCount); }
    int FontSizeMin() const { return m_fontSizeMin; }
    int FontSizeMax() const { return m_fontSizeMax; }
    Colour TextColour(LogType type) const;
    const Asset<Picture>& Icon(LogType type) const;
    const Asset<Picture>& LogConsoleIcon() const { return m_logConsoleIcon; }
    const Asset<Picture>& ClearIcon() const { return m_clearIcon; }
    const Asset<Picture>& SettingIcon() const { return m_settingIcon; }
    const Asset<Picture>& ExportIcon() const { return m_exportIcon; }
    const Asset<Picture>& ShowConsoleIcon() const { return m_showConsoleIcon; }
    const Asset<Picture>& HideConsoleIcon() const { return m_hideConsoleIcon; }

private:
    Asset<GuiSkin> m_consoleSkin;
    SupportedLogTypes m_importantLogTypesToDisplay{}, m_defaultLogTypesToDisplay{};
    bool m_showDetailedViewOnImportantLogType = false, m_alwaysOpenOnMostRecentPage = false;
    int m_maxPageToDisplay = 10; // page buttons side by side
    int m_logPageElementCountDefaultLimit = 100, m_logPageElementMinCount = 10, m_logPageElementMaxCount = 100;
    int m_fontSizeMin = 10, m_fontSizeMax = 30;
    Colour m_errorTextColour, m_warningTextColour, m_infoTextColour, m_assertTextColour, m_exceptionTextColour;
    Asset<Picture> m_logConsoleIcon, m_infoIcon, m_warningIcon, m_errorIcon, m_assertIcon, m_exceptionIcon, m_clearIcon,
        m_settingIcon, m_exportIcon, m_showConsoleIcon, m_hideConsoleIcon;
};

// Messages are held through shared pointers, so one message can stand in its type's list, the
// displayed list, the queue and the details panel at once without its text being copied. It lives
// until the last of them lets go.
class QXLogConsole : public Component {
    TYPE(QXLogConsole)
public:
    static constexpr SupportedLogTypes AllLogTypes = kAllLogTypes;
    static constexpr int WindowMargin = 20, MaxLabelTextLength = 16'382;

    // The const members rule out assignment, so the lists must move pointers to these and not the
    // objects themselves. Only the count can change after construction.
    struct ConsoleLogMessage {
        explicit ConsoleLogMessage(QXLogMessage message);
        const QXLogMessage m_logMessage;
        // Sorting by type loses the order between the lists; this number is what can restore it.
        const int64_t m_idStamp;       // grows with every message
        int m_numberOfTimesLogged = 0; // counted once the player ignores its text
    };

    CallbackList OnConsoleOpen, OnConsoleClose;
    void Action_ConsoleShow();
    void Action_ConsoleHide();
    void Action_ConsoleToggle();
    void ClearAllLogTypes() { ClearLogTypes(AllLogTypes); }
    void ClearLogTypes(SupportedLogTypes typesToClear);
    void EnableExclusionList(std::string_view name, bool enabled);

    void OnCreate() override;
    void OnEnable() override;
    // Cuts the subscription only. The messages already held, the filter and the open panels stay
    // as they are.
    void OnDisable() override { m_subscription.Cut(); }
    void OnGui() override;

private:
    using Message = std::shared_ptr<ConsoleLogMessage>;
    enum class Frame { Window, Overlay };

    // Fits the handler's signal, which fires on the main thread, so the lists here need no lock.
    // The reference holds for the length of the call only; what is to be kept must be copied.
    void Receive(const QXLogMessage& message);
    void Hold(const Message& message);
    void RebuildDisplayedList();
    void CheckImportantMessages();
    void Ignore(const Message& message);
    // Returns a plain pointer that owns nothing. Don't keep it: once the list lets go of the
    // entry, the message may be gone.
    ConsoleLogMessage* FindIgnored(const std::string& text) const;
    void OpenDetails(const Message& message);
    void CloseDetails();
    int TotalPages() const;

    void DrawHeader();
    void DrawLogPanel();
    void DrawTypeFilters();
    void DrawPage();
    void DrawPagination();
    void DrawDetails(Frame frame);
    void DrawSettings();
    void DrawGeneralSettings(float fieldWidth);
    void DrawLogPanelSettings(float fieldWidth);
    // The value goes in as a copy and the result comes back as the return value, so a caller that
    // doesn't store it loses the change.
    int SliderRow(const char* label, int value, int minimum, int maximum, float fieldWidth);
    GuiStyle& Style(const char* name);

    Asset<QXLogConsoleDataAsset> m_logConsoleAsset;
    Ref<QXLogHandler> m_logHolderComponent;
    Connection m_subscription;
    // Owned by the console alone and separate from the asset's skin, so the player's changes don't
    // reach the shared one.
    std::unique_ptr<GuiSkin> m_skin; // the asset's, as the player has set it

    // Counted for each list by itself: with 1000 here, the five lists together may hold 5000.
    size_t m_mostMessages = 0; // of each type; then the oldest ones go
    std::array<std::vector<Message>, 5> m_logMessagesPerType;
    // Derived from the lists above and the filter, so it has to follow when either of them
    // changes.
    std::vector<Message> m_displayed; // those of the types in the filter, in the order of their arrival
    std::deque<Message> m_importantMessageQueue;
    std::vector<Message> m_dynamicLogExclusionList; // whose texts are only counted
    // A shared pointer, so that the open details keep their message alive even when its list has
    // dropped it.
    Message m_detailPanelCachedMessage;
    // Borrowed, not owned. If it points into the skin, it must be set anew whenever that skin is
    // replaced.
    GuiStyle* m_detailPanelCurrentStyle = nullptr;

    // This filter only hides: a type switched off here is still held and can be shown again. The
    // next one decides what is held in the first place.
    SupportedLogTypes m_logTypeToDisplay = AllLogTypes;
    SupportedLogTypes m_logTypeToExtractFromHandler = AllLogTypes; // the others are not kept at all
    SupportedLogTypes m_temporaryLogTypeToExtractFromHandler = AllLogTypes;
    float m_consolePositionX = WindowMargin, m_consolePositionY = WindowMargin; // pixels
    Rect m_consoleWindowRect;
    Vector2 m_logScroll, m_settingScroll, m_detailScroll;
    // An index of -1 can't belong to a message, so it stands for no selection.
    int m_lastSelectedMessageIndex = -1, m_logPageElementCountLimit = 100;
    int m_currentPaginationIndex = 0, m_currentLogPageIndex = 0;
    int m_headerLabelFontSizeDifference = 0;
    bool m_isConsoleVisible = false, m_isSettingPanelOpen = false, m_isDetailsPanelOpen = false;
    bool m_isLastMessageIsImportant = false, m_hasReceivedImportantMessage = false;
};

} // namespace Krell
