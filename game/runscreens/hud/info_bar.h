// InfoBar: tells during a run what was just achieved: a mission, or a goal of the event. Slides in, and out after a
// while.
#pragma once
#include "engine/animation/clip.h"
#include "engine/ui/text.h"
#include "game/core/scene_singleton.h"

namespace Krell {

class Mission;

class InfoBar : public SceneSingleton<InfoBar> {
    TYPE(InfoBar)
public:
    struct TransitionAnimation {
        Ref<SceneObject> m_object;
        Asset<Clip> m_infoBarOnAnim, m_infoBarOffAnim;
        bool m_showAtStartOfRun = false;
    };

    void ShowAtStartOfRun();

    void OnStart() override;
    void OnFrame() override;

private:
    void Show(const std::string& text);
    void Hide();
    void Event_StartRunning() { ShowAtStartOfRun(); } // what the last run told is old
    void Event_ShowMissionCompleted(Mission* mission);
    void Event_ShowEventCompleted(const std::string& header, const std::string& text);

    float m_infoBarDisplayTime = 5; // seconds
    Ref<Text> m_missionNameText;
    std::vector<TransitionAnimation> m_animList;
    float m_timer = 0; // seconds left
};
RECORD(InfoBar::TransitionAnimation, m_object, m_infoBarOnAnim, m_infoBarOffAnim, m_showAtStartOfRun)

} // namespace Krell
