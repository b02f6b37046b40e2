#include "game/run/abilities/delayed_kill.h"

namespace Krell {

PooledEffect PooledEffect::Of(const Component& ability, std::string_view pool)
{
    auto pools = ability.Get<zrTemplatePool>();
    auto found = pools ? pools->GetPool(pool) : std::nullopt;
    return found ? PooledEffect{pools, *found} : PooledEffect{};
}

void PooledEffect::Show(Vector3 place, SceneObject* carrier) const
{
    constexpr float kSeconds = 3;
    auto effect = pools ? pools->Spawn(pool) : nullptr;
    if (!effect) return;
    if (carrier) effect->SetParent(carrier, false);
    effect->SetPosition(place);
    pools->Despawn(pool, effect, kSeconds);
}

Routine DelayedKill(Ref<Enemy> enemy, float delay, PooledEffect effect)
{
    int life = enemy->SpawnCount();
    if (delay > 0) co_await Seconds(delay);
    if (!enemy || !enemy->IsActiveAndEnabled() || enemy->SpawnCount() != life) co_return;
    auto point = enemy->GetExplosionPoint();
    effect.Show(point ? point->Position() : enemy->Owner().Position());
    enemy->Kill();
}

} // namespace Krell
