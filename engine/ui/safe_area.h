// SafeArea: keeps its rectangle clear of notches and round corners. It has to lie directly below the root canvas. Where
// its anchors are apart the edges move inwards from where they were authored; where they are equal nothing happens.
#pragma once
#include "engine/objects/component.h"

namespace engine {

class SafeArea : public Component {
    TYPE(SafeArea)
public:
    void OnCreate() override;
    void OnEnable() override { Fit(); }
    void OnFrame() override { Fit(); } // the device may be turned

private:
    void Fit();
    Vector2 m_authoredMin, m_authoredMax;
};

} // namespace engine
