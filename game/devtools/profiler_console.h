// QXProfilerConsole lays the figures of the data manager beside it over the running game: a small window that can be
// moved, and a header to choose what it shows. It starts closed.
#pragma once
#include "engine/gui/gui.h"
#include "game/devtools/profiler_data.h"
#include <cfloat>
#include <set>

namespace Krell {

enum class GUIValueColor { Cyan, Blue, Green, Yellow, Orange, Red, Magenta, White, Grey, Black, Count };
ENUM(GUIValueColor, Cyan, Blue, Green, Yellow, Orange, Red, Magenta, White, Grey, Black, Count)

class QXProfilerConsole : public Component {
    TYPE(QXProfilerConsole)
public:
    void OpenProfiler();
    void CloseProfiler();
    void Action_ProfilerShow() { OpenProfiler(); }
    void Action_ProfilerHide() { CloseProfiler(); }
    Signal<bool> OnProfilerBlockInputRequestEvent; // whether fingers should reach nothing but the profiler

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnStep() override;
    void OnGui() override;

private:
    enum GUIStates { None, Window, Groups, Settings }; // the open tab
    enum GUIGeneralStats { CPUFramerate = 2, GPUFramerate = 4, AverageFPS = 8 };
    struct Preset { // fractions of the screen
        float width, height, x, y;
    };

    void BuildTexts();
    void TrackMachines();
    std::string Coloured(const std::string& text) const { return m_richTextValueColorString + text + "</color>"; }
    void UpdateScale();
    void RequestInputBlock(bool blocked);
    void DrawStatsWindow();
    void DrawHeader();
    void DrawWindowTab();
    void DrawPresets();
    void DrawGroupsTab();
    bool DrawGroupRow(QXProfilerGroup& group, bool isOpen); // whether its series are to be shown
    void DrawGroupSeries(QXProfilerGroup& group);
    void DrawSettingsTab();
    float SliderWithButtons(const char* label, float value, float minimum, float maximum, float step);
    void SelectColour(GUIValueColor colour);
    void SelectPreset(int index);

    Ref<QXProfilerDataManager> m_dataHandler;
    std::set<std::string> m_machines; // whose times are recorded
    Ref<SceneObject> m_raycastUIBlocker;
    Asset<GuiSkin> m_optionalGUISkin;
    Vector2 m_referenceResolution{480, 800}; // a screen on which everything has its own size
    int m_minFontSize = 12, m_maxFontSize = 30;
    bool m_useCustomPreset = false;
    Vector4 m_customPresetRect; // width, height, x, y

    // The first one is whatever the player has made of the window.
    std::vector<Preset> m_statsWindowScalePresets{{0, 0, 0, 0}, {0.5f, 0.3f, 1, 1}, {1, 0.3f, 1, 1}};
    int m_currentScalePresetIndex = 1;
    Vector2 m_windowScale;                                          // fractions of the screen
    float m_windowPositionX = FLT_MAX, m_windowPositionY = FLT_MAX; // units within the safe area
    float m_userScaleUI = 1, m_currentScaleUI = 1;
    Rect m_screen; // the safe area in units
    Vector2 m_textScrollPosition, m_headerScroll;

    std::weak_ptr<QXProfilerGroup> m_currentActiveProfilerGroup; // whose series are listed
    GUIValueColor m_valuesColor = GUIValueColor::Orange;
    std::string m_richTextValueColorString, m_generalStatsString, m_statsText[2];
    int m_generalStatsFlags = CPUFramerate | GPUFramerate | AverageFPS;
    GUIStates m_currentGUIState = None;
    uint64_t m_frameCount = 0;
    int m_currentLabelFontSize = 13;
    bool m_useTwoColumns = false, m_isPaused = false, m_forceBlockInput = false, m_switchTitleToStats = false;
    bool m_displayStatsWindow = true, m_displayHeader = true, m_profilingStarted = false;
};

} // namespace Krell
