#include "game/run/objects/power_up.h"
#include "engine/app/random.h"
#include "game/profile/progression/player_stats.h"
#include "game/track/tracks_manager.h"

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
    s_kind({.spawn = &PowerUp::Spawn, .despawn = &PowerUp::Despawn, .isHiddenWhileLunging = &IsGrapnel});

std::optional<Track::Type> PowerUp::LeadsTo() const
{
    return IsGrapnel(*this) ? std::optional(Track::Type::Grapnel) : std::nullopt;
}

PowerUp::Type PowerUp::ChooseType() const
{
    if (m_powerUpType == Type::RandomGRNorRingBundles) {
        constexpr Type bundles[] = {Type::GarnetRing, Type::RingsLarge, Type::RingsSmall};
        return bundles[Random::Int(0, 3)];
    }
    if (m_powerUpType != Type::RandomPowerUp) return m_powerUpType;
    const std::pair<Type, bool> kinds[] = {{Type::Grapnel, m_randomIncludesGrapnel},
                                           {Type::Magnet, m_randomIncludesMagnet},
                                           {Type::Shield, m_randomIncludesShield},
                                           {Type::ScoreDoubler, m_randomIncludesScoreDoubler}};
    int count = 0;
    for (auto& [type, included] : kinds) count += included;
    int number = count ? Random::Int(0, count) : 0;
    for (auto& [type, included] : kinds)
        if (included && number-- == 0) return type;
    return m_powerUpType;
}

Ref<PowerUp> PowerUp::Spawn(PowerUp& source, const ObjectPlacement& placement)
{
    Type type = source.ChooseType();
    auto manager = TracksManager::Instance();
    bool allowsGrapnel = placement.isMainTrack && (!manager || manager->CanSpawnGrapnel());
    if (type == Type::RandomPowerUp || (type == Type::Grapnel && !allowsGrapnel)) return nullptr;
    auto powerUp = placement.Spawn<PowerUp>("PowerUp");
    if (!powerUp) return nullptr;
    powerUp->m_powerUpType = type;
    powerUp->ShowModel();
    return powerUp;
}

void PowerUp::Despawn(PowerUp& powerUp)
{
    auto stats = PlayerStats::Instance();
    bool wasMissed = powerUp.m_powerUpType == Type::GarnetRing && powerUp.Owner().IsActive();
    if (stats && wasMissed) stats->IncreaseStatBy(GenericPlayerStat::GRNMissedAprox, 1);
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
    for (auto& [type, model] : models)
        if (model) model->SetActive(type == m_powerUpType);
}

} // namespace Krell
