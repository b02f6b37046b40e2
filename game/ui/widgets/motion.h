// Small motions that make the front end feel alive. Both run on real time: menus move while the game is paused.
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

} // namespace Krell
