// Texts that tell how the game runs, for developers, and the roll of credits.
#pragma once
#include "engine/ui/text.h"
#include "game/ui/namespaces.h"

namespace Velox::UI {

// Frames a second, white when all is well.
class FPSText : public Component {
    TYPE(FPSText)
public:
    void OnStart() override;
    void OnFrame() override;

private:
    float updateInterval = 0.5f; // seconds
    float m_accum = 0, m_timeleft = 0;
    int m_frames = 0;
    Ref<Text> m_text;
};

// The game's clock: green while its time can be trusted.
class QXTimeText : public Component {
    TYPE(QXTimeText)
public:
    void OnStart() override;
    void OnFrame() override;

private:
    float updateInterval = 1;
    float m_timeleft = 0;
    Ref<Text> m_text;
};

// Moves up until the child "End" has passed, and begins again.
class CreditsScroller : public Component {
    TYPE(CreditsScroller)
public:
    void OnScreenActivated();
    void OnScreenDeactivated();
    void Reset();
    bool Activated() const { return m_bActivated; }
    void OnFrame() override;

private:
    bool m_bActivated = false;
    float m_scrollSpeed = 1; // units a second, in the world
    Vector3 m_originalPos;
    float m_originalEndY = 0, m_endY = 0;
};

} // namespace Velox::UI
