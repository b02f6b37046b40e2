// ObstacleCollision: stands beside each collider of an obstacle and says what running into it means.
#pragma once
#include "game/namespaces.h"
#include "game/util/visitor.h"

namespace Krell {

class ObstacleCollision : public Component, public Visitable {
    TYPE(ObstacleCollision)
public:
    enum class Density { Soft, Hard }; // costs the rings; ends the run
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
    Density m_collisionType = Density::Soft;
};
ENUM(ObstacleCollision::Density, Soft, Hard)

} // namespace Krell
