#include "game/run/objects/ring_explosion.h"
#include "engine/app/random.h"
#include "engine/app/time.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/objects/ring_render.h"
#include "game/runner/team/current_runner.h"
#include "game/runner/team/team.h"
#include "game/runner/track_runner.h"

namespace Velox::Rings {

DESCRIBE(RingExplosion, SingletonComponent)
{
    PRIVATE_MEMBERS(m_explosionPoolCount, m_explosionRingCount, m_resetTimeOut, m_minimumEjectionImpulse,
                    m_maximumEjectionImpulse, m_forwardImpulseMultiplier, m_bounce, Event_ResetToOrigin)
    ORDER(20) // behind the runners
}

void RingExplosion::OnCreate()
{
    SceneSingleton::OnCreate();
    QXEventDispatch::RegisterInterest("ResetToOrigin", this);
}
void RingExplosion::OnStart()
{
    m_explosions.resize(size_t(m_explosionPoolCount));
    for (auto& explosion : m_explosions) explosion.rings.reserve(size_t(m_explosionRingCount));
}

void RingExplosion::TriggerRingLoss(int ringCount)
{
    auto self = Instance();
    if (self && !self->m_explosions.empty()) self->TriggerExplosion(self->FindFreeExplosion(), ringCount);
}

RingExplosion::Explosion& RingExplosion::FindFreeExplosion()
{
    auto free = std::ranges::find(m_explosions, false, &Explosion::active);
    return free != m_explosions.end() ? *free : *std::ranges::max_element(m_explosions, {}, &Explosion::lifeTime);
}

void RingExplosion::TriggerExplosion(Explosion& explosion, int ringCount)
{
    explosion.rings.clear();
    explosion.lifeTime = 0;
    explosion.active = true;
    auto runner = CurrentRunner();
    if (!runner) return;
    auto centre = runner->GetRingExplosionPosition();
    Ring ring;
    ring.m_position = centre ? centre->Position() : runner->CurrentPosition();
    Vector3 along;
    if (auto* way = runner->TrackRunner()) along = way->Forward * (way->CurrentSpeed * m_forwardImpulseMultiplier);
    auto& low = m_minimumEjectionImpulse;
    auto& high = m_maximumEjectionImpulse;
    auto eitherWay = [] { return Random::Float(0, 1) <= 0.5f ? -1.f : 1.f; };
    for (int i = 0; i < std::min(ringCount, m_explosionRingCount); ++i) {
        float x = Random::Float(low.x, high.x), y = Random::Float(low.y, high.y), z = Random::Float(low.z, high.z);
        x *= eitherWay();
        z *= eitherWay();
        explosion.rings.push_back({ring, Vector3(x, y, z) + along});
    }
    if (auto stats = PlayerStats::Instance()) stats->IncreaseStatBy(GenericPlayerStat::DroppedRings, 1);
}

void RingExplosion::Move(RingProxy& proxy, float ground) const
{
    constexpr float kGravity = 9.8f;
    proxy.velocity.y -= kGravity * Time::Delta();
    proxy.ring.m_position = proxy.ring.m_position + proxy.velocity * Time::Delta();
    if (proxy.ring.m_position.y >= ground || proxy.velocity.y >= 0) return;
    proxy.ring.m_position.y = ground;
    proxy.velocity.y *= -m_bounce;
}

void RingExplosion::OnFrame()
{
    auto runner = CurrentRunner();
    auto* way = runner ? runner->TrackRunner() : nullptr;
    float ground = way ? way->Position.y + Settings::Get().Offset() : -1e9f; // they fly along beside him
    for (auto& explosion : m_explosions) {
        if (!explosion.active) continue;
        explosion.lifeTime += Time::Delta();
        for (auto& proxy : explosion.rings) Move(proxy, ground);
        if (explosion.lifeTime > m_resetTimeOut) Shutdown(explosion);
        for (auto& proxy : explosion.rings) Render::AddRing(proxy.ring);
    }
}

void RingExplosion::Shutdown(Explosion& explosion)
{
    explosion.rings.clear();
    explosion.active = false;
    Ref<SpriteInstance> companion; // who saved some of them
    if (SpriteInventory::GetEquippedBehaviour<BankDroppedRingsBehaviour>(companion)) companion->SetEffectActive(false);
}

void RingExplosion::Event_ResetToOrigin(Matrix4 reset)
{
    for (auto& explosion : m_explosions)
        for (auto& [ring, velocity] : explosion.rings) {
            ring.m_position = reset.MultiplyPoint(ring.m_position);
            velocity = reset.MultiplyVector(velocity);
        }
}

} // namespace Velox::Rings
