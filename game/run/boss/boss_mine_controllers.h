// The two kinds of mines that a boss throws: one that a rolling runner knocks back, and one that only hurts.
//
// So far only what the runner's collisions tell them.
#pragma once
#include "game/namespaces.h"
#include "game/util/visitor.h"

namespace Krell {

class BossMineController : public Component, public Visitable {
    TYPE(BossMineController)
public:
    void OnHitCharacter() { Owner().SetActive(false); }
    void Accept(Visitor&) override {}
};

class BossInteractableMineController : public BossMineController {
    TYPE(BossInteractableMineController)
public:
    void OnAttackedByCharacter() { Owner().SetActive(false); }
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

class BossPermanentMineController : public BossMineController {
    TYPE(BossPermanentMineController)
public:
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Krell
