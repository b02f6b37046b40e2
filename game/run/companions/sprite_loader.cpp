#include "game/run/companions/sprite_loader.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/companions/sprite_effects.h"
#include "game/run/companions/sprite_follow.h"
#include "game/run/lungeing.h"

namespace Krell {

DESCRIBE(SpriteLoader, SingletonComponent)
{
    PRIVATE_MEMBERS(Event_StartRunning, Event_CutsceneFinished, Event_OnLungeEnded, Event_OnRevive)
}

void SpriteLoader::OnStart()
{
    for (auto* event : {"StartRunning", "OnLungeEnded", "CutsceneFinished", "OnRevive"})
        QXEventDispatch::RegisterInterest(event, this);
}

// --- coming and going ------------------------------------------------------------------------------------------------

Routine SpriteLoader::PerformSpriteLoading()
{
    for (int slot = 0; slot < SpriteDefines::MaxLoadedSprites; ++slot) // of a run that came to no results
        if (m_currentSprites[size_t(slot)].m_sceneObject) co_await UnloadSprite(slot);
    auto inventory = SpriteInventory::Instance();
    for (int slot = 0; inventory && slot < SpriteDefines::MaxLoadedSprites; ++slot)
        if (auto companion = inventory->GetSpriteInSlot(slot)) co_await LoadSprite(slot, companion);
    for (auto& [companion, object] : m_currentSprites)
        if (companion && object)
            for (auto& part : object->GetAllBelow<SpriteColourModifier>(true))
                part->SetColours(companion->Parent()->PrimaryColour(), companion->Parent()->SecondaryColour());
}

Routine SpriteLoader::PerformSpriteUnloading()
{
    for (int slot = 0; slot < SpriteDefines::MaxLoadedSprites; ++slot) co_await UnloadSprite(slot);
}

static Ref<ParticleSystem> Show(SpriteEffects& effects, const SpriteInstance& companion)
{
    effects.DisableAllEffects();
    int level = companion.GetAbstractLevel();
    bool durable = companion.Type() == SpriteDefines::SpriteType::Durable;
    auto effect = durable ? effects.GetDurableEffect(level) : effects.GetConsumableEffect();
    if (effect) effect->Owner().SetActive(true);
    return durable ? effects.GetDurableActiveEffect(level) : effects.GetConsumableActiveEffect();
}

Routine SpriteLoader::LoadSprite(int slot, Ref<SpriteInstance> instance)
{
    if (!instance || !instance->Parent() || !instance->Parent()->EffectTemplate()) co_return;
    Ref<SceneObject> object = &Copy(instance->Parent()->EffectTemplate(), &Owner());
    co_await NextFrame();
    if (!instance) { // the profile was loaded anew meanwhile
        Destroy(object);
        co_return;
    }
    m_currentSprites[size_t(slot)] = {instance, object};
    Ref<ParticleSystem> active;
    if (auto effects = object->Get<SpriteEffects>()) active = Show(*effects, *instance);
    instance->OnSpriteInstanceLoad(object, active ? &active->Owner() : nullptr);
    constexpr SpriteFollow::Target places[] = {SpriteFollow::Target::Right, SpriteFollow::Target::Left,
                                               SpriteFollow::Target::Center};
    if (auto follow = object->Get<SpriteFollow>()) follow->SetTarget(places[slot]);
}

Routine SpriteLoader::UnloadSprite(int slot)
{
    auto& [companion, object] = m_currentSprites[size_t(slot)];
    if (companion) companion->OnSpriteInstanceUnload();
    Destroy(object);
    m_currentSprites[size_t(slot)] = {};
    co_await NextFrame();
}

// --- the run ---------------------------------------------------------------------------------------------------------

template<class T> void SpriteLoader::ShowFirstWith() const
{
    for (auto& sprite : m_currentSprites) {
        auto ability = sprite.m_spriteInstance ? sprite.m_spriteInstance->Behaviour() : nullptr;
        if (ability && &ability->GetType() == &TypeOf<T>()) return sprite.m_spriteInstance->SetEffectActive(true);
    }
}

static void CountUse(const SpriteInstance& companion)
{
    auto count = [](GenericPlayerStat stat) {
        if (auto stats = PlayerStats::Instance()) stats->IncreaseStatBy(stat, 1);
    };
    count(GenericPlayerStat::UsedSprite);
    if (companion.Type() == SpriteDefines::SpriteType::Consumable)
        return count(GenericPlayerStat::UsedConsumableSprite);
    count(GenericPlayerStat::UsedDurableSprite);
    if (companion.GetAbstractLevel() >= DurableSprite::TeenLevelStart) count(GenericPlayerStat::UsedEvolvedSprite);
}

void SpriteLoader::Event_StartRunning()
{
    ShowFirstWith<RingMultiplierBehaviour>();
    ShowFirstWith<FreeReviveBehaviour>();
    for (auto& sprite : m_currentSprites)
        if (sprite.m_spriteInstance) CountUse(*sprite.m_spriteInstance);
}

void SpriteLoader::Event_CutsceneFinished()
{
    Ref<SpriteInstance> companion;
    if (!SpriteInventory::GetEquippedBehaviour<HeadStartBehaviour>(companion)) return;
    companion->SetEffectActive(true);
    if (auto lunge = Lungeing::Instance()) lunge->RequestHeadStart();
}

void SpriteLoader::Event_OnLungeEnded()
{
    Ref<SpriteInstance> companion;
    if (SpriteInventory::GetEquippedBehaviour<HeadStartBehaviour>(companion)) companion->SetEffectActive(false);
}

void SpriteLoader::Event_OnRevive()
{
    Ref<SpriteInstance> companion;
    auto ability = SpriteInventory::GetEquippedBehaviour<FreeReviveBehaviour>(companion);
    if (ability && ability->RevivesRemaining() <= 0 && companion->Instance()) companion->Instance()->SetActive(false);
}

} // namespace Krell
