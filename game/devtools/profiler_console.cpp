/*
 * Shows the data manager's figures over the running game. OpenProfiler enables the component,
 * OnEnable then adds the console's own two markers and starts the groups, and OnDisable takes back
 * what was added. While open, OnStep turns the groups into strings and OnGui draws those strings.
 * The tabs change flags, presets and group visibility, and the next OnStep shows the result. Sizes
 * and positions are in units of the scaled screen, which UpdateScale works out before anything is
 * drawn.
 */
#include "game/devtools/profiler_console.h"
#include "engine/app/time.h"
#include "engine/base/format.h"
#include "game/devtools/tool_screen.h"
#include "game/machines/finite_state_machine.h"

namespace Krell {

DESCRIBE(QXProfilerConsole, Component)
{
    MEMBERS(m_raycastUIBlocker, m_optionalGUISkin, m_referenceResolution, m_minFontSize, m_maxFontSize,
            m_useCustomPreset, m_customPresetRect, OpenProfiler, CloseProfiler, Action_ProfilerShow,
            Action_ProfilerHide)
}

namespace {
// The console times its own work with these two markers, so that its cost is listed as a group
// among the others.
ProfilerMarker s_texts(ProfilerCategory::Scripts, "QXProfiler.StringsBuilding");
ProfilerMarker s_gui(ProfilerCategory::Scripts, "QXProfiler.UITime");
constexpr const char *kOverheadGroup = "QXProfiler Overhead", *kMachinesGroup = "State machines";
constexpr std::pair<ProfilerMarker&, const char*> kOverhead[] = {{s_texts, "Strings building"}, {s_gui, "UI time"}};

std::string Bold(const std::string& text) { return "<b>" + text + "</b>"; }
} // namespace

// --- open and closed -------------------------------------------------------------------------------------------------

void QXProfilerConsole::OnCreate()
{
    m_dataHandler = Get<QXProfilerDataManager>();
    SelectColour(m_valuesColor);
    if (m_useCustomPreset) {
        auto& r = m_customPresetRect;
        m_statsWindowScalePresets.push_back({r.x, r.y, r.z, r.w});
        m_currentScalePresetIndex = int(m_statsWindowScalePresets.size()) - 1;
    }
    auto& preset = m_statsWindowScalePresets[size_t(m_currentScalePresetIndex)];
    m_windowScale = {preset.width, preset.height};
    SetEnabled(false);
}

void QXProfilerConsole::OpenProfiler()
{
    SetEnabled(true);
    m_displayStatsWindow = true;
}
void QXProfilerConsole::CloseProfiler()
{
    // OnGui renews the request on each draw while enabled, so the block has to be lifted here;
    // once disabled, it returns before asking again.
    RequestInputBlock(false);
    SetEnabled(false);
}

void QXProfilerConsole::OnEnable()
{
    // Without a data manager the console closes itself again. m_profilingStarted stays false, so
    // OnDisable has nothing to undo.
    if (!m_dataHandler) return SetEnabled(false);
    // OnDisable removes the markers by the same group and name, so both loops must agree. 60 is
    // the number of samples asked for.
    for (auto& [marker, name] : kOverhead)
        m_dataHandler->StartTrackingProfilerMarker(marker, QXProfilerCategory::Scripts, kOverheadGroup, name, 60);
    m_dataHandler->StartGroupProfiling();
    m_profilingStarted = true;
}
void QXProfilerConsole::OnDisable()
{
    if (!std::exchange(m_profilingStarted, false) || !m_dataHandler) return;
    for (auto& [marker, name] : kOverhead)
        m_dataHandler->StopTrackingProfilerMarker(QXProfilerCategory::Scripts, kOverheadGroup, name);
    // Emptying the set matters as much as the removal: TrackMachines skips names it finds there,
    // so a leftover name would keep that machine untracked after the next opening.
    for (auto& name : std::exchange(m_machines, {}))
        m_dataHandler->StopTrackingProfilerMarker(QXProfilerCategory::Scripts, kMachinesGroup, name);
    m_dataHandler->StopGroupProfiling();
}

void QXProfilerConsole::RequestInputBlock(bool blocked)
{
    OnProfilerBlockInputRequestEvent.Fire(blocked);
    if (m_raycastUIBlocker) m_raycastUIBlocker->SetActive(blocked);
}

// --- texts -----------------------------------------------------------------------------------------------------------

void QXProfilerConsole::OnStep()
{
    // While paused the strings stay as last built. They have to, because stopping the groups
    // clears their samples and a rebuild would lose the figures.
    if (m_isPaused || !m_dataHandler) return;
    ProfilerScope time(s_texts);
    TrackMachines();
    BuildTexts();
}

// State machines come with their scenes, also while the profiler is open.
void QXProfilerConsole::TrackMachines()
{
    auto manager = ProcessManager::GetSystemSafe<FSMManager>();
    if (!manager) return;
    for (auto& fsm : manager->FSMs()) {
        auto& marker = fsm->Marker();
        // insert tells whether the name is new. Known names must be skipped, as
        // StartTrackingProfilerMarker throws on a name its group already has; of several machines
        // with one marker name only the first is tracked.
        if (!m_machines.insert(marker.name).second) continue;
        m_dataHandler->StartTrackingProfilerMarker(marker, QXProfilerCategory::Scripts, kMachinesGroup, marker.name,
                                                   60);
        m_dataHandler->StartGroupProfiling(); // the first one has made the group
    }
}

void QXProfilerConsole::BuildTexts()
{
    auto& data = *m_dataHandler;
    m_frameCount = Time::Frame();
    m_generalStatsString.clear();
    // Falls back on the average frame time when no CPU time is reported. The values count as
    // seconds: 0.0167 is printed as 16.7 ms.
    float cpu = data.CPUFrequency() > 0 ? data.CPUFrequency() : data.AverageFrameDeltaTime();
    if (m_generalStatsFlags & AverageFPS)
        m_generalStatsString +=
            Format("FPS:<b>{0}{1}</color></b> ", m_richTextValueColorString, int(data.AverageFPS()));
    if (m_generalStatsFlags & CPUFramerate)
        m_generalStatsString += Format("CPU:<b>{0}{1:F1}</color></b>ms ", m_richTextValueColorString, cpu * 1000);
    if (m_generalStatsFlags & GPUFramerate)
        m_generalStatsString += data.GPUFrequency() > 0 ? Format("GPU:<b>{0}{1:F1}</color></b>ms",
                                                                 m_richTextValueColorString, data.GPUFrequency() * 1000)
                                                        : "GPU:<b><color=red>NA</color></b>";

    // Visible groups go in turn to the left and right column, and hidden ones take no turn: with
    // A, a hidden B, C and D, the left gets A and D, the right C. In single-column mode column
    // stays 0 and everything goes into m_statsText[0].
    for (auto& column : m_statsText) column.clear();
    int column = 0;
    for (auto& group : data.GroupList()) {
        if (!group->IsVisible()) continue;
        auto& text = m_statsText[column];
        text += m_richTextValueColorString + "<b>" + group->Name + "</b></color>\n";
        group->AppendToString(text, true);
        text += "---\n\n";
        if (m_useTwoColumns) column = 1 - column;
    }
}

// --- drawing ---------------------------------------------------------------------------------------------------------

void QXProfilerConsole::UpdateScale()
{
    // Divides the safe area by the scale to get units: at a scale of 2.25 a width of 1080 becomes
    // 480. All layout is done in m_screen, so it must change together with the scale.
    m_currentScaleUI = m_userScaleUI * ToolScale(m_referenceResolution);
    Gui::SetScale({m_currentScaleUI, m_currentScaleUI});
    Rect safe = SafeScreen();
    m_screen = {safe.x / m_currentScaleUI, safe.y / m_currentScaleUI, safe.width / m_currentScaleUI,
                safe.height / m_currentScaleUI};
}

void QXProfilerConsole::OnGui()
{
    ProfilerScope time(s_gui);
    UpdateScale();
    if (m_optionalGUISkin) Gui::SetSkin(m_optionalGUISkin);
    auto& skin = Gui::Skin();
    for (auto* style : {&skin.label, &skin.button, &skin.toggle, &skin.window}) style->richText = true;
    skin.label.fontSize = m_currentLabelFontSize;
    if (m_displayHeader) DrawHeader();
    // Close in the header may just have disabled the console. Going on could repeat the block
    // request that CloseProfiler has lifted.
    if (!IsEnabled()) return;
    // An open tab or the forced setting blocks input; the small window alone does not. The event
    // fires on each draw, changed or not, so its listeners must cope with repeats.
    RequestInputBlock((m_displayHeader && m_currentGUIState != None) || m_forceBlockInput);
    if (m_displayStatsWindow && !m_currentActiveProfilerGroup.lock()) DrawStatsWindow();
}

void QXProfilerConsole::DrawStatsWindow()
{
    Vector2 size(m_screen.width * m_windowScale.x, m_screen.height * m_windowScale.y);
    // Holds the window on the screen. The max keeps the upper bound from falling below 0, which
    // std::clamp does not allow, when the window is larger than the screen. The starting position
    // FLT_MAX thus ends at the far corner: on 480 units with a width of 240, x becomes 240.
    auto keepInside = [&] {
        m_windowPositionX = std::clamp(m_windowPositionX, 0.f, std::max(0.f, m_screen.width - size.x));
        m_windowPositionY = std::clamp(m_windowPositionY, 0.f, std::max(0.f, m_screen.height - size.y));
    };
    keepInside();
    Gui::BeginWindow(0, {m_screen.x + m_windowPositionX, m_screen.y + m_windowPositionY, size.x, size.y},
                     m_generalStatsString);
    m_textScrollPosition = Gui::BeginScroll(m_textScrollPosition);
    if (!m_displayHeader && Gui::Button("Show header")) m_displayHeader = true;
    if (m_useTwoColumns) {
        Gui::BeginRow();
        auto top = Gui::Skin().label;
        top.alignment = Alignment::TopLeft;
        Gui::Label(m_statsText[0], &top, size.x * 0.45f);
        Gui::Label(m_statsText[1], &top);
        Gui::EndRow();
    } else
        Gui::Label(m_statsText[0]);
    Gui::EndScroll();
    Gui::DragWindow({0, 0, 10000, 20});
    Rect moved = Gui::EndWindow();
    m_windowPositionX = moved.x - m_screen.x;
    m_windowPositionY = moved.y - m_screen.y;
    keepInside();
}

void QXProfilerConsole::DrawHeader()
{
    Gui::BeginArea({m_screen.x, m_screen.y, m_screen.width, m_screen.height});
    Gui::BeginColumn(&Gui::Skin().textArea);
    Gui::BeginRow();
    Gui::Label(m_switchTitleToStats ? m_generalStatsString : "<b>QX Profiler</b>", nullptr, m_screen.width * 0.7f);
    // Only noted here and acted on at the end, so that the rows, columns and area are closed
    // first.
    bool close = Gui::Button("Close");
    Gui::EndRow();

    Gui::BeginRow();
    for (auto [state, caption] :
         {std::pair(Window, "Window"), std::pair(Groups, "Groups"), std::pair(Settings, "Settings")}) {
        // The toggles act as tabs: pressing another one replaces the state, pressing the open one
        // returns to None.
        bool wasOn = m_currentGUIState == state, on = Gui::Toggle(wasOn, caption, &Gui::Skin().button);
        if (on != wasOn) m_currentGUIState = on ? state : None;
    }
    Gui::EndRow();
    if (m_currentGUIState != Groups) m_currentActiveProfilerGroup.reset();
    if (m_currentGUIState != None) {
        auto line = Gui::Skin().horizontalSlider;
        line.fixedHeight = 2;
        line.background = {1, 1, 1, 0.4f};
        Gui::Box("", &line);
    }
    switch (m_currentGUIState) {
    case None: break;
    case Window: DrawWindowTab(); break;
    case Groups: DrawGroupsTab(); break;
    case Settings: DrawSettingsTab(); break;
    }
    Gui::EndColumn();
    Gui::EndArea();
    if (close) CloseProfiler();
}

// --- the tabs --------------------------------------------------------------------------------------------------------

void QXProfilerConsole::DrawWindowTab()
{
    auto* button = &Gui::Skin().button;
    float third = m_screen.width * 0.33f;
    Gui::BeginRow();
    m_displayStatsWindow = Gui::Toggle(m_displayStatsWindow, m_displayStatsWindow ? "Hide" : "Show", button, third);
    bool paused = Gui::Toggle(m_isPaused, m_isPaused ? "Resume" : "Pause", button, third);
    if (paused != m_isPaused) {
        m_isPaused = paused;
        // StopGroupProfiling leaves the visibility of the groups alone, so resuming starts the
        // same ones.
        paused ? m_dataHandler->StopGroupProfiling() : m_dataHandler->StartGroupProfiling();
    }
    m_useTwoColumns = Gui::Toggle(m_useTwoColumns, m_useTwoColumns ? "Mode: []" : "Mode: [][]", button);
    Gui::EndRow();
    if (Gui::Button("Log Snapshot")) {
        // The texts and m_frameCount come from the same BuildTexts, so the logged frame fits the
        // figures even while paused.
        std::string text =
            Format("QXProfiler snapshot - frame {0}\n", m_frameCount) + m_generalStatsString + "\n" + m_statsText[0];
        Log::Info(m_useTwoColumns ? text + "\n" + m_statsText[1] : text);
    }
    DrawPresets();
}

void QXProfilerConsole::DrawPresets()
{
    auto& presets = m_statsWindowScalePresets;
    int index = m_currentScalePresetIndex, before = index;
    auto& shown = presets[size_t(index)];
    // Formatted before the buttons, because adding or erasing a preset can invalidate shown.
    std::string values = Format("({0}, {1}, {2}, {3})", shown.width, shown.height, shown.x, shown.y);
    Gui::BeginRow();
    if (Gui::Button("Window size: " + Coloured(Format("[{0}]:{1}", index, values)), nullptr, m_screen.width * 0.5f))
        index = (index + 1) % int(presets.size());
    // Preset 0 cannot be removed, so the list does not run empty. Removing preset 2 selects 1.
    // Adding is offered only at 0 and stores the present window as fractions: x at 120 of 480
    // units becomes 0.25.
    if (before > 0) {
        if (Gui::Button("Remove preset")) {
            presets.erase(presets.begin() + before);
            index = before - 1;
        }
    } else if (Gui::Button("Add preset")) {
        presets.push_back({m_windowScale.x, m_windowScale.y, m_windowPositionX / m_screen.width,
                           m_windowPositionY / m_screen.height});
        index = int(presets.size()) - 1;
    }
    Gui::EndRow();
    if (index != before) SelectPreset(index);
    if (index > 0) return;
    m_windowScale.x = SliderWithButtons("Window Width", m_windowScale.x, 0.1f, 1, 0.1f);
    m_windowScale.y = SliderWithButtons("Window Height", m_windowScale.y, 0.1f, 1, 0.1f);
}

void QXProfilerConsole::SelectPreset(int index)
{
    m_currentScalePresetIndex = index;
    // Preset 0 keeps the size and position of the preset just left, as a start for the sliders.
    if (!index) return;
    auto& preset = m_statsWindowScalePresets[size_t(index)];
    m_windowScale = {preset.width, preset.height};
    // This may lie beyond the edge: 1 gives the full width, and keepInside draws the window back
    // until it touches the right side.
    m_windowPositionX = preset.x * m_screen.width;
    m_windowPositionY = preset.y * m_screen.height;
}

void QXProfilerConsole::DrawGroupsTab()
{
    // An open group replaces the whole list. Switching off its button or hiding the group leads
    // back to the list on the next draw.
    if (auto open = m_currentActiveProfilerGroup.lock()) {
        if (DrawGroupRow(*open, true))
            DrawGroupSeries(*open);
        else
            m_currentActiveProfilerGroup.reset();
        return;
    }
    Gui::BeginRow();
    for (auto [flag, caption] :
         {std::pair(AverageFPS, "FPS"), std::pair(CPUFramerate, "CPU"), std::pair(GPUFramerate, "GPU")}) {
        bool wasOn = m_generalStatsFlags & flag;
        if (Gui::Toggle(wasOn, caption) != wasOn) m_generalStatsFlags ^= flag;
    }
    Gui::EndRow();
    m_headerScroll = Gui::BeginScroll(m_headerScroll, m_screen.height * 0.4f);
    for (auto& group : m_dataHandler->GroupList())
        if (DrawGroupRow(*group, false)) m_currentActiveProfilerGroup = group;
    Gui::EndScroll();
}

bool QXProfilerConsole::DrawGroupRow(QXProfilerGroup& group, bool isOpen)
{
    Gui::BeginRow();
    group.ToggleVisible(Gui::Toggle(group.IsVisible(), Bold(group.Name), nullptr, m_screen.width * 0.5f));
    // The button is not drawn for a hidden group, which therefore also counts as closed.
    bool open = group.IsVisible() && Gui::Toggle(isOpen, "More...", &Gui::Skin().button);
    Gui::EndRow();
    return open;
}

void QXProfilerConsole::DrawGroupSeries(QXProfilerGroup& group)
{
    auto all = QXProfilerUtils::GetAllProfilerData(group);
    Gui::BeginColumn(&Gui::Skin().textArea);
    Gui::BeginRow();
    bool show = Gui::Button("Display All"), hide = Gui::Button("Hide All");
    Gui::EndRow();
    for (auto& reference : all) {
        bool visible = Gui::Toggle(reference->IsVisible(), reference->StatName());
        if (show || (hide && !show)) visible = show;
        // The test is needed: ToggleVisible starts a visible reference even if nothing changed,
        // which would wake the series on each draw while the profiler is paused.
        if (visible != reference->IsVisible()) reference->ToggleVisible(visible);
    }
    Gui::EndColumn();
}

void QXProfilerConsole::DrawSettingsTab()
{
    auto* button = &Gui::Skin().button;
    float half = m_screen.width * 0.45f;
    Gui::BeginRow();
    m_switchTitleToStats = Gui::Toggle(m_switchTitleToStats, "Switch title for stats", button, half);
    if (Gui::Button("Hide Header")) m_displayHeader = false;
    Gui::EndRow();
    Gui::BeginRow();
    if (Gui::Button("Values color: " + Coloured(std::string(NameOf(m_valuesColor))), nullptr, half))
        SelectColour(GUIValueColor((int(m_valuesColor) + 1) % int(GUIValueColor::Count)));
    m_forceBlockInput = Gui::Toggle(m_forceBlockInput, "Force block inputs: " + m_richTextValueColorString + "<b>" +
                                                           (m_forceBlockInput ? "On" : "Off") + "</b></color>");
    Gui::EndRow();
    m_userScaleUI = SliderWithButtons("Interface Scale", m_userScaleUI, 0.8f, 1.5f, 0.1f);
    m_currentLabelFontSize = int(
        SliderWithButtons("Font Size", float(m_currentLabelFontSize), float(m_minFontSize), float(m_maxFontSize), 1));
}

void QXProfilerConsole::SelectColour(GUIValueColor colour)
{
    m_valuesColor = colour;
    m_richTextValueColorString = "<color=" + std::string(NameOf(colour)) + ">";
}

float QXProfilerConsole::SliderWithButtons(const char* label, float value, float minimum, float maximum, float step)
{
    auto right = Gui::Skin().label;
    right.alignment = Alignment::TopRight;
    auto button = Gui::Skin().button, slider = Gui::Skin().horizontalSlider;
    button.fixedWidth = m_screen.width * 0.1f;
    button.fixedHeight = slider.fixedHeight = m_screen.height * 0.025f;
    // Gui::Slider is given no style, so the changed copy is put into the skin while drawing. The
    // second swap gives the original back; returning between the two would leave the skin's
    // sliders altered.
    std::swap(Gui::Skin().horizontalSlider, slider);
    Gui::BeginRow();
    Gui::Label(label);
    Gui::Label("[" + m_richTextValueColorString + *ToText(value, "0.#") + "</color>]", &right);
    Gui::EndRow();
    Gui::BeginRow();
    if (Gui::Button("-", &button)) value -= step;
    value = Gui::Slider(value, minimum, maximum);
    if (Gui::Button("+", &button)) value += step;
    Gui::EndRow();
    std::swap(Gui::Skin().horizontalSlider, slider);
    // The buttons can step past the limits: 1 plus a step of 0.1 with a maximum of 1 comes back as
    // 1.
    return std::clamp(value, minimum, maximum);
}

} // namespace Krell
