// What the abilities share that destroy enemies from afar.
#pragma once
#include "game/foundation/template_pool.h"
#include "game/run/objects/enemy.h"

namespace Krell {

// One kind of effect, from the zrTemplatePool beside an ability. An unknown pool shows nothing.
struct PooledEffect {
    Ref<zrTemplatePool> pools;
    zrTemplatePool::PoolIdentifier pool;

    static PooledEffect Of(const Component& ability, std::string_view pool);
    void Show(Vector3 place, SceneObject* carrier = nullptr) const; // for three seconds; moves along with the carrier
};

// Kills the enemy after so many seconds, unless it is gone by then, or its object has become another one.
Routine DelayedKill(Ref<Enemy> enemy, float delay, PooledEffect effect);

} // namespace Krell
