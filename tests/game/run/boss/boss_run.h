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

    // The next mine that lies on the track and can be knocked back.
    Ref<BossInteractableMineController> NextTarget()
    {
        Ref<BossInteractableMineController> mine;
        Until(
            [&] {
                auto holder = BossLoader::Instance()->ProjectilesHolder();
                for (auto& each : holder->GetAllBelow<BossInteractableMineController>())
                    if (each->Get<Collider>()->IsEnabled()) mine = each;
                return bool(mine);
            },
            60);
        return mine;
    }
    void RollInto(BossMineController& mine)
    {
        Ref<SceneObject> object = &mine.Owner();
        Objects::FindFirst<Autopilot>()->SetEnabled(false);
        Until(
            [&] {
                Runner().TrackRunner()->SendToLane(mine.Lane);
                return object->Position().z - Runner().BodyPosition().z < 7;
            },
            10);
        Runner().m_MainTrackMovementController->ForceRoll();
    }
};

} // namespace Krell
