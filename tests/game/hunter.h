// What somebody does who wants to get a mission done: he goes for the things that it asks for.
#pragma once
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/progression/mission_manager.h"
#include "game/run/lungeing.h"
#include "game/run/objects/power_up.h"
#include "game/run/objects/spring.h"
#include "game/run/scoring.h"
#include "tests/game/runner/fair_player.h"
#include <set>

namespace Krell {

class Hunter {
public:
    using Criteria = MissionCriteria::CriteriaType;
    using Wish = FairPlayer::Wish;

    // Looks what is asked for now.
    Hunter()
    {
        for (bool chainA : {true, false})
            if (auto mission = MissionManager::Instance()->GetCurrentMission(chainA)) Read(*mission);
    }
    void Lead(FairPlayer& player) const // through a run; has to live as long
    {
        using enum Criteria;
        player.m_wishes = [this] { return Look(); };
        player.m_runsInto = [this](const Component& thing) { return IsWorthAHit(thing); };
        player.m_isDaring = Wants(CriteriaNearMiss);
        player.m_lovesJumps = Wants(CriteriaJump) ? 1.1f : 0;
        player.m_lovesRolls = Wants(CriteriaRoll) || Wants(CriteriaRollDistance) ? 1.1f : 0;
        player.m_lovesLanes = m_staysInLane ? -20.f : Wants(CriteriaChangeLanes) ? 1.1f : 0;
        if (m_leavesRings) player.m_greed = -1;
        if (Wants(CriteriaCollectRings) || Wants(CriteriaBankRings)) player.m_greed = 0.3f;
    }
    bool Wants(Criteria criteria) const { return m_wanted.contains(criteria); }
    bool Wants(const SpriteInstance& companion) const
    {
        using enum Criteria;
        if (companion.Type() == SpriteDefines::SpriteType::Consumable) return Wants(CriteriaUseConsumableSprite);
        bool hasEvolved = companion.GetAbstractLevel() >= DurableSprite::TeenLevelStart;
        return Wants(CriteriaUseDurableSprite) || (hasEvolved && Wants(CriteriaUseEvolvedSprite));
    }

private:
    void Read(const Mission& mission)
    {
        using enum Mission::SecondaryCriteriaFunction;
        m_wanted.insert(mission.PrimaryCriteria());
        if (mission.SecondaryFunction() == MustBeAtLeastSecondaryCriteria) m_wanted.insert(mission.SecondaryCriteria());
        if (mission.SecondaryFunction() != MustBeEqualToSecondaryCriteria) return;
        m_staysInLane |= mission.SecondaryCriteria() == Criteria::CriteriaChangeLanes;
        m_leavesRings |= mission.SecondaryCriteria() == Criteria::CriteriaCollectRings;
    }

    std::vector<Wish> Look() const
    {
        using enum Criteria;
        std::vector<Wish> wishes;
        auto wish = [&](const Component& thing, float running, float jumping, float rolling) {
            if (thing.Owner().IsActive()) wishes.push_back({thing.Owner().Position(), running, jumping, rolling});
        };
        for (auto& powerUp : Objects::FindAll<PowerUp>())
            if (IsWanted(powerUp->m_powerUpType)) wish(*powerUp, 2, 0, 2);
        for (auto& enemy : Objects::FindAll<Enemy>()) {
            bool isOver = Wants(CriteriaJumpEnemy);
            if (IsWorthAHit(*enemy))
                wish(*enemy, 2, 2, 2);
            else if (IsWanted(enemy->m_kind))
                wish(*enemy, 0, isOver ? 0 : 1.f, 2);
            if (isOver) wish(*enemy, 0, 2, 0);
        }
        if (Wants(CriteriaUsedSpring) || Wants(CriteriaRailDistance) || WantsCombo())
            for (auto& spring : Objects::FindAll<Spring>()) wish(*dynamic_cast<Component*>(spring.Get()), 2, 0, 2);
        if (Wants(CriteriaUsedLungepad) || WantsCombo())
            for (auto& pad : Objects::FindAll<Lungepad>()) wish(*pad, 2, 0, 2);
        if (Wants(CriteriaEnteredHoop) || WantsCombo())
            for (auto& hoop : Objects::FindAll<Hoop>()) wish(*hoop, 0, 2, 0);
        for (auto& obstacle : Objects::FindAll<TrackObstacle>()) {
            if (IsWorthAHit(*obstacle)) wish(*obstacle, 2, 0, 0);
            if (Wants(CriteriaJumpObstacle) && obstacle->m_type == TrackObstacle::Type::Low) wish(*obstacle, 0, 1, 0);
        }
        return wishes;
    }
    bool WantsCombo() const { return Wants(Criteria::CriteriaComboLength) || Wants(Criteria::CriteriaAccumulateCombo); }
    bool IsWanted(PowerUp::Type type) const
    {
        using enum Criteria;
        using enum PowerUp::Type;
        if (type != Magnet && type != Shield && type != ScoreDoubler && type != Grapnel) return false;
        if (Wants(CriteriaUsedPowerup)) return true;
        if (type == Magnet) return Wants(CriteriaUseMagnet) || Wants(CriteriaCollectRingsWithMagnet);
        if (type == Shield) return Wants(CriteriaUseShield) || Wants(CriteriaAvoidDamageDistance);
        if (type == ScoreDoubler) return Wants(CriteriaUseX2Multiplier) || Wants(CriteriaScore);
        return Wants(CriteriaUseGrapnel) || Wants(CriteriaGrapnelDistance);
    }
    bool IsWanted(Enemy::Kind kind) const
    {
        using enum Criteria;
        if (Wants(CriteriaDestroyEnemy) || WantsCombo()) return true;
        if (kind == Enemy::Kind::Crab) return Wants(CriteriaDestroyCrab);
        return Wants(kind == Enemy::Kind::Rollik ? CriteriaDestroyRollik : CriteriaDestroyBee);
    }
    // A mine costs rings, so he has to have some; in a lunge everything flies to pieces.
    bool IsWorthAHit(const Component& thing) const
    {
        using enum Criteria;
        if (Lungeing::IsUnderWay()) return WantsCombo() || Wants(CriteriaSmashObjectsDuringLunge);
        auto obstacle = dynamic_cast<const TrackObstacle*>(&thing);
        return obstacle && obstacle->m_type == TrackObstacle::Type::Mine &&
               (Wants(CriteriaDestroyMines) || Wants(CriteriaDropRings)) && Scoring::Instance()->CurrentHeldRings() > 0;
    }

    std::set<Criteria> m_wanted;
    bool m_staysInLane = false, m_leavesRings = false;
};

} // namespace Krell
