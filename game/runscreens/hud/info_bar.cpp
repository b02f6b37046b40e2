#include "game/runscreens/hud/info_bar.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/progression/mission.h"
#include "game/runscreens/hud/banner_clip.h"
#include "game/ui/gui_group.h"

namespace Krell {

DESCRIBE(InfoBar, SingletonComponent)
{
    MEMBERS(m_infoBarDisplayTime, m_missionNameText, m_animList, ShowAtStartOfRun)
    PRIVATE_MEMBERS(Event_StartRunning, Event_ShowMissionCompleted, Event_ShowEventCompleted)
}

void InfoBar::OnStart()
{
    for (auto* event : {"StartRunning", "ShowMissionCompleted", "ShowEventCompleted"})
        QXEventDispatch::RegisterInterest(event, this);
}

void InfoBar::ShowAtStartOfRun()
{
    for (auto& entry : m_animList)
        if (entry.m_object) entry.m_object->SetActive(entry.m_showAtStartOfRun);
    Hide();
}

void InfoBar::Event_ShowMissionCompleted(Mission* mission) { Show(mission ? mission->Description() : ""); }
void InfoBar::Event_ShowEventCompleted(const std::string&, const std::string& text) { Show(text); }

void InfoBar::Show(const std::string& text)
{
    m_timer = m_infoBarDisplayTime;
    for (auto& entry : m_animList) {
        if (!entry.m_object) continue;
        entry.m_object->SetActive(true);
        PlayBannerClip(*entry.m_object, entry.m_infoBarOnAnim);
    }
    if (m_missionNameText) m_missionNameText->text = text;
}

void InfoBar::Hide()
{
    m_timer = 0;
    for (auto& entry : m_animList)
        if (entry.m_object) PlayBannerClip(*entry.m_object, entry.m_infoBarOffAnim);
}

void InfoBar::OnFrame()
{
    if (auto page = Get<GuiPage>(); page && page->IsHidden()) return; // nobody has read it yet: a tunnel
    if (m_timer > 0 && (m_timer -= Time::Delta()) <= 0) Hide();
}

} // namespace Krell
