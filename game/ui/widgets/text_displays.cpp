/*
 * Shows the frame rate and the game's clock in text components and rolls the credits. The two
 * texts count an interval down in OnFrame and write only when it has run out, and they switch
 * themselves off if they find no Text. The credits move only between OnScreenActivated and
 * OnScreenDeactivated.
 */
#include "game/ui/widgets/text_displays.h"
#include "engine/base/format.h"
#include "game/foundation/game_clock.h"

namespace Velox::UI {

DESCRIBE(FPSText, Component) { MEMBERS(updateInterval) }
DESCRIBE(QXTimeText, Component) { MEMBERS(updateInterval) }
DESCRIBE(CreditsScroller, Component)
{
    MEMBERS(m_scrollSpeed, OnScreenActivated, OnScreenDeactivated, Reset)
    READONLY(Activated, Activated)
}

void FPSText::OnStart()
{
    m_text = Get<Text>();
    m_timeleft = updateInterval;
    if (!m_text) SetEnabled(false);
}

void FPSText::OnFrame()
{
    float seconds = Time::Delta();
    if (!(seconds > 0)) return; // time stands still
    m_timeleft -= seconds;
    // Dividing the time scale by the scaled frame time gives the real rate. The rates are then
    // averaged by frame: at scale 1, frames of 0.1 and 0.02 seconds give 10 and 50, shown as 30.
    m_accum += Time::Scale() / seconds;
    ++m_frames;
    if (m_timeleft > 0) return;
    float fps = m_accum / float(m_frames);
    m_text->text = Format("{0:F2} FPS", fps);
    m_text->colour = fps < 10 ? Colour(1, 0, 0) : fps < 30 ? Colour(1, 235 / 255.f, 4 / 255.f) : Colour(1, 1, 1);
    m_accum = 0;
    m_frames = 0;
    m_timeleft = updateInterval;
}

void QXTimeText::OnStart()
{
    m_text = Get<Text>();
    m_timeleft = updateInterval;
    if (!m_text) SetEnabled(false);
}

void QXTimeText::OnFrame()
{
    // Unscaled time keeps the clock going while the game is paused.
    if ((m_timeleft -= Time::UnscaledDelta()) > 0) return;
    auto now = QXTime::GetCurrentTime();
    m_text->text = Format("QXTime: {0:MM/dd/yy H:mm:ss}", now.CurrentTime);
    m_text->colour = now.IsTrustedTime ? Colour(0, 1, 0) : Colour(1, 0, 0);
    m_timeleft = updateInterval;
}

void CreditsScroller::OnScreenActivated()
{
    m_bActivated = true;
    m_originalPos = Owner().Position();
    auto end = Owner().FindChild("End");
    m_originalEndY = m_endY = end ? end->Position().y : m_originalPos.y;
}
void CreditsScroller::OnScreenDeactivated()
{
    // Without an activation no original position has been stored, and Reset would move the object
    // to a default one.
    if (std::exchange(m_bActivated, false)) Reset();
}
void CreditsScroller::Reset()
{
    Owner().SetPosition(m_originalPos);
    m_endY = m_originalEndY;
}
void CreditsScroller::OnFrame()
{
    constexpr float kTop = 8;
    if (!m_bActivated) return;
    float way = m_scrollSpeed * Time::Delta();
    Owner().SetPosition(Owner().Position() + Vector3(0, way, 0));
    m_endY += way;
    // m_bActivated stays set, so the roll starts over in the next frame.
    if (m_endY >= kTop) Reset();
}

} // namespace Velox::UI
