#include "game/run/objects/power_up.h"
#include "engine/app/time.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/power_up_manager.h"
#include "game/track/tracks_manager.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(PowerUp, Component)
{
    MEMBERS(m_powerUpType, m_randomIncludesGrapnel, m_randomIncludesMagnet, m_randomIncludesShield,
            m_randomIncludesScoreDoubler, m_alwaysSpawnSuringFTUEIfNotRandom, m_magnetModel, m_smashModeModel,
            m_shieldModel, m_ringsSmallModel, m_ringsLargeModel, m_grnModel, m_grapnelModel, m_orbMagnetModel,
            m_scoreDoublerModel)
}

static bool IsGrapnel(const PowerUp& powerUp) { return powerUp.m_powerUpType == PowerUp::Type::Grapnel; }
static const ObjectKindOf<PowerUp>
    s_powerUpKind({.spawn = &PowerUp::Spawn, .despawn = &PowerUp::Despawn, .isHiddenWhileLunging = &IsGrapnel});

std::optional<Track::Type> PowerUp::LeadsTo() const
{
    return IsGrapnel(*this) ? std::optional(Track::Type::Grapnel) : std::nullopt;
}

std::optional<PowerUp::Type> PowerUp::ChooseType(bool isMainTrack) const
{
    auto manager = PowerUpManager::Instance();
    bool isCertain = m_alwaysSpawnSuringFTUEIfNotRandom && TutorialView::Current().IsFTUEActive();
    if (!manager || (isCertain && m_powerUpType != Type::RandomPowerUp)) return m_powerUpType;
    if (m_powerUpType == Type::RandomPowerUp) return manager->PickRandomPowerUp(isMainTrack, *this);
    if (m_powerUpType == Type::RandomGRNorRingBundles) return manager->PickGRNOrBundles();
    bool showsUp = manager->CanSpawnNoRandomPowerUp(m_powerUpType, isMainTrack, *this);
    return showsUp ? std::optional(m_powerUpType) : std::nullopt;
}

Ref<PowerUp> PowerUp::Spawn(PowerUp& source, const ObjectPlacement& placement)
{
    auto type = source.ChooseType(placement.isMainTrack);
    if (!type) return nullptr;
    auto tracks = TracksManager::Instance();
    if (type == Type::Grapnel && tracks && !tracks->CanSpawnGrapnel()) return nullptr;
    auto powerUp = placement.Spawn<PowerUp>("PowerUp");
    if (!powerUp) return nullptr;
    powerUp->m_powerUpType = *type;
    auto manager = PowerUpManager::Instance();
    if (type == Type::GarnetRing && manager) manager->GRNSpawned();
    powerUp->ShowModel();
    powerUp->ShowCompanionEffect(true);
    return powerUp;
}

void PowerUp::Despawn(PowerUp& powerUp)
{
    powerUp.ShowCompanionEffect(false);
    if (powerUp.m_powerUpType != Type::GarnetRing) return;
    if (auto manager = PowerUpManager::Instance()) manager->GRNDespawned();
    auto stats = PlayerStats::Instance();
    if (stats && powerUp.Owner().IsActive()) stats->IncreaseStatBy(GenericPlayerStat::GRNMissedAprox, 1);
}

template<class T> static void ShowEffectOf(bool active)
{
    Ref<SpriteInstance> companion;
    if (SpriteInventory::GetEquippedBehaviour<T>(companion)) companion->SetEffectActive(active);
}
void PowerUp::ShowCompanionEffect(bool active) const
{
    if (m_powerUpType == Type::Grapnel) ShowEffectOf<GrapnelChanceBehaviour>(active);
    if (m_powerUpType == Type::Magnet) ShowEffectOf<RingMagnetChanceBehaviour>(active);
    if (m_powerUpType == Type::Shield) ShowEffectOf<ShieldChanceBehaviour>(active);
    if (m_powerUpType == Type::ScoreDoubler) ShowEffectOf<TwoTimesMultiplierChanceBehaviour>(active);
}

void PowerUp::ShowModel()
{
    const std::pair<Type, Ref<SceneObject>> models[] = {{Type::Magnet, m_magnetModel},
                                                        {Type::SmashMode, m_smashModeModel},
                                                        {Type::Shield, m_shieldModel},
                                                        {Type::RingsSmall, m_ringsSmallModel},
                                                        {Type::RingsLarge, m_ringsLargeModel},
                                                        {Type::GarnetRing, m_grnModel},
                                                        {Type::Grapnel, m_grapnelModel},
                                                        {Type::OrbMagnet, m_orbMagnetModel},
                                                        {Type::ScoreDoubler, m_scoreDoublerModel}};
    m_shownModel = nullptr;
    for (auto& [type, model] : models) {
        if (!model) continue;
        model->SetActive(type == m_powerUpType);
        if (type == m_powerUpType) m_shownModel = model;
    }
}

// It hovers and sways, never so far that its sign can't be read.
void PowerUp::OnFrame()
{
    constexpr double kPace = 3.5;
    if (!m_shownModel) return;
    auto swing = float(std::sin(Time::Elapsed() * kPace)), hover = float(std::sin(Time::Elapsed() * kPace * 0.7));
    m_shownModel->SetLocalPosition({0, 0.1f * hover, 0});
    m_shownModel->SetLocalRotation(Quaternion::Euler(0, 28 * swing, 0));
}

} // namespace Krell
