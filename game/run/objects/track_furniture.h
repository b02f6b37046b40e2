// Small objects on the track that only say what they are: pads, hoops, splitters, references. What touching them does
// is the business of the runner's collisions.
#pragma once
#include "game/track/object_kinds.h"
#include "game/util/visitor.h"

namespace Krell {

// Gives the runner a burst of lunge movement, once.
class Lungepad : public Component, public Visitable {
    TYPE(Lungepad)
public:
    static Ref<Lungepad> Spawn(Lungepad& source, const ObjectPlacement& placement);
    void DeactivateCollider() { SetCollider(false); } // until it is spawned again
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

private:
    void SetCollider(bool on);
};

// Is run or flown through for score.
class Hoop : public Component, public Visitable {
    TYPE(Hoop)
public:
    static Ref<Hoop> Spawn(Hoop& source, const ObjectPlacement& placement);
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

// Sends a runner off the middle lane before a fork.
class Splitter : public Component, public Visitable {
    TYPE(Splitter)
public:
    static Ref<Splitter> Spawn(Splitter& source, const ObjectPlacement& placement);
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
    TrackPiece::Lane LaneToGo = TrackPiece::Lane::Left; // drawn with each spawn: left or right
};

// A place that other objects of its section refer to.
class Reference : public Component, public Visitable {
    TYPE(Reference)
public:
    static Ref<Reference> Spawn(Reference& source, const ObjectPlacement& placement);
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Krell
