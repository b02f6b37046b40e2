#include "game/run/objects/track_furniture.h"
#include "engine/app/random.h"
#include "engine/physics/collider.h"

namespace Krell {

DESCRIBE(Lungepad, Component) {}
DESCRIBE(Hoop, Component) {}
DESCRIBE(Splitter, Component) { STATES(LaneToGo) }
DESCRIBE(Reference, Component) {}

static const ObjectKindOf<Lungepad> s_lungepad({.spawn = &Lungepad::Spawn,
                                                .isHiddenWhileLunging = [](const Lungepad&) { return true; },
                                                .liesOnSpline = true});
static const ObjectKindOf<Hoop> s_hoop({.spawn = &Hoop::Spawn});
static const ObjectKindOf<Splitter> s_splitter({.spawn = &Splitter::Spawn});
static const ObjectKindOf<Reference> s_reference({.spawn = &Reference::Spawn});

Ref<Lungepad> Lungepad::Spawn(Lungepad&, const ObjectPlacement& placement)
{
    auto pad = placement.Spawn<Lungepad>("Lungepad");
    if (pad) pad->SetCollider(true);
    return pad;
}
void Lungepad::SetCollider(bool on)
{
    if (auto collider = GetBelow<Collider>(true)) collider->SetEnabled(on);
}

Ref<Hoop> Hoop::Spawn(Hoop&, const ObjectPlacement& placement) { return placement.Spawn<Hoop>("ObjectHoop"); }

Ref<Splitter> Splitter::Spawn(Splitter&, const ObjectPlacement& placement)
{
    auto splitter = placement.Spawn<Splitter>("Splitter");
    if (splitter) splitter->LaneToGo = Random::Int(0, 2) ? TrackPiece::Lane::Right : TrackPiece::Lane::Left;
    return splitter;
}

Ref<Reference> Reference::Spawn(Reference& source, const ObjectPlacement& placement)
{
    auto reference = placement.Spawn<Reference>("Reference");
    auto object = reference ? reference->Get<TrackObject>() : nullptr;
    if (object) object->OnSpawned(source.Owner(), placement.section);
    return reference;
}

} // namespace Krell
