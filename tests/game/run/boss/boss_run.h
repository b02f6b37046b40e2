// A run of an event with a boss, the whole game through.
#pragma once
#include "game/run/boss/boss_loader.h"
#include "game/run/boss/boss_vorbald_behaviour.h"
#include "tests/game/runner/run_start.h"

namespace Krell {

struct BossRun : GameStart {
    explicit BossRun(CharacterDefines::Type runner = CharacterDefines::Type::Jorrin)
    {
        UntilMenu("landing");
        SaveTeam({CharacterDefines::Type::None, runner});
        EventDefinition definition;
        definition.m_eventId = 7;
        definition.m_parameters = {{"boss", "Vorbald"}};
        GameFlow::Instance()->GameStartSelected(RunType::Event, std::make_shared<Event>(definition));
        Until([] { return GameFlow::Instance()->RunInProgress(); }, 30);
        SceneObject::Create("Autopilot").Add<Autopilot>().m_isInvincible = true;
    }
    static BossController& Boss() { return *BossLoader::Instance()->CurrentBoss(); }
    static BossVorbaldWeaponController& Weapon() { return *Boss().VorbaldWeaponController(); }
    static Character& Runner() { return *Velox::Player::Team::Instance()->CurrentCharacter(); }

    static float Ahead(const Component& what) { return what.Owner().Position().z - Runner().CurrentPosition().z; }

    // The next mine of a kind that lies on the track; by default one that can be knocked back.
    template<class Mine = BossInteractableMineController> Ref<Mine> NextTarget()
    {
        Ref<Mine> mine;
        Until(
            [&] {
                auto holder = BossLoader::Instance()->ProjectilesHolder();
                for (auto& each : holder->GetAllBelow<Mine>())
                    if (each->template Get<Collider>()->IsEnabled() && Ahead(*each) > 10) mine = each;
                return bool(mine);
            },
            60);
        return mine;
    }
    void RollInto(BossMineController& mine)
    {
        RunTowards(mine, 7);
        Runner().m_MainTrackMovementController->ForceRoll();
    }
    // Until it lies so far ahead of him.
    void RunTowards(BossMineController& mine, float ahead)
    {
        Objects::FindFirst<Autopilot>()->SetEnabled(false);
        Until(
            [&] {
                Runner().TrackRunner()->SendToLane(mine.Lane);
                return Ahead(mine) < ahead;
            },
            10);
    }
};

} // namespace Krell
