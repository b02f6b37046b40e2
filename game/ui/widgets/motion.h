// Small motions that make the front end feel alive. All run on real time: menus move while the game is paused.
#pragma once
#include "engine/objects/component.h"
#include "game/namespaces.h"

namespace Krell {

// Beside a widget: it gives way under the finger and springs back.
class PressMotion : public Component {
    TYPE(PressMotion)
public:
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override { Rest(); }

private:
    void Rest();
    float m_pressedScale = 0.94f;
    Vector3 m_scale;                // the object's own
    float m_share = 1, m_speed = 0; // of that scale
};

// Brings its object to its place each time it is switched on: a panel that slides in, a logo that pops up. Not for
// objects that a layout places.
class EntranceMotion : public Component {
    TYPE(EntranceMotion)
public:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override { Show(1); }

private:
    void Show(float share);
    Vector2 m_offset;      // where it comes from, in units from its place
    float m_fromScale = 1; // of its own scale
    float m_delay = 0, m_duration = 0.25f;
    Vector2 m_place;
    Vector3 m_scale;
    float m_time = 0;
};

// Never rests: light that turns behind a prize, a box that can hardly wait.
class IdleMotion : public Component {
    TYPE(IdleMotion)
public:
    void OnFrame() override;

private:
    float m_turn = 0;                     // degrees a second
    float m_sway = 0, m_swayPause = 1.6f; // degrees to either side, and the seconds between two bouts
    float m_time = 0;
};

// Somebody's portrait breathes: it grows a little from its pivot, which is best at its lower edge. Beside an
// EntranceMotion it stands first.
class BreathingMotion : public Component {
    TYPE(BreathingMotion)
public:
    void OnCreate() override { m_scale = Owner().LocalScale(); }
    void OnFrame() override;

private:
    float m_depth = 0.03f;  // of its height
    float m_seconds = 2.8f; // from breath to breath; give neighbours different ones
    Vector3 m_scale;
    float m_time = 0;
};

// Beside a text that is a number: it counts up from 0 each time it is switched on.
class CountUpMotion : public Component {
    TYPE(CountUpMotion)
public:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void Show(float share);
    float m_duration = 0.5f;
    float m_time = 0;
    int64_t m_number = 0; // 0: nothing to count
};

} // namespace Krell
