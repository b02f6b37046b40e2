#include "game/run/cutscene.h"
#include "engine/app/random.h"
#include "engine/app/time.h"
#include "engine/log/log.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/waiting.h"
#include "game/run/boss/boss_loader.h"
#include "game/runner/cameras/camera_state_machine.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/runner/team/team.h"
#include "game/track/run_events.h"

namespace Krell {

DESCRIBE(CutsceneConfiguration, Component) { MEMBERS(m_cutscenePfxRoot, m_modelRoot) }
DESCRIBE(Cutscene, Component)
{
    MEMBERS(m_cameraProxies, m_cameraAnimators, m_vorbaldAnimator, m_duration, m_initialShotDuration,
            m_introParticleEffect)
    PRIVATE_MEMBERS(Event_EndRunning)
}
DESCRIBE(IntroCutscene, SingletonComponent)
{
    MEMBERS(m_cutsceneTemplate)
    PRIVATE_MEMBERS(Event_StartRunning)
}

// --- when it plays ---------------------------------------------------------------------------------------------------

void IntroCutscene::OnCreate()
{
    SceneSingleton::OnCreate();
    QXEventDispatch::RegisterInterest("StartRunning", this);
}

void IntroCutscene::Event_StartRunning()
{
    if (auto boss = BossLoader::Instance(); boss && boss->IsBossLoaded()) return;
    auto cutscene = m_cutsceneTemplate ? Copy(m_cutsceneTemplate).Get<Cutscene>() : nullptr;
    if (cutscene)
        cutscene->Play(std::exchange(m_shortVersion, true));
    else
        TellRun("CutsceneFinished");
}

// --- the scene -------------------------------------------------------------------------------------------------------

// What stands in the copy where `part` stands below `source`.
static Ref<SceneObject> SamePlace(const SceneObject& source, SceneObject& copy, const Ref<SceneObject>& part)
{
    if (part == &source) return &copy;
    for (int i = 0; i < source.ChildCount() && i < copy.ChildCount(); ++i)
        if (auto found = SamePlace(*source.Child(i), *copy.Child(i), part)) return found;
    return nullptr;
}

// None when the villain has nothing to show.
Ref<SceneObject> Cutscene::AddVillain()
{
    auto source = BossLoader::Load();
    auto configuration = source ? source->Root().GetBelow<CutsceneConfiguration>(true) : nullptr;
    if (!configuration) return nullptr;
    auto modelRoot = configuration->ModelRoot();
    if (!modelRoot) {
        Log::Error("Model root must be set.");
        return nullptr;
    }
    auto& model = Copy(*modelRoot, &Owner());
    auto effectRoot = SamePlace(*modelRoot, model, configuration->CutscenePfxRoot());
    if (m_introParticleEffect) Copy(m_introParticleEffect, effectRoot ? effectRoot.Get() : &model).SetActive(true);
    return &model;
}

void Cutscene::Play(bool shortVersion)
{
    auto runner = Team::Instance()->CurrentCharacter();
    auto villain = runner ? AddVillain() : nullptr;
    if (!villain) {
        KillCutscene();
        TellRun("CutsceneFinished");
        return;
    }
    float skipped = shortVersion ? m_initialShotDuration : 0;
    float share = m_duration > 0 ? skipped / m_duration : 0;
    for (auto& animator : m_cameraAnimators)
        if (animator) animator->Play("Take 001", -1, share);
    if (auto animator = villain->GetBelow<Animator>(true)) {
        animator->SetController(m_vorbaldAnimator);
        animator->Play("Vorbald_Intro", -1, share);
    }
    runner->m_MainTrackMovementController->TriggerIntro(shortVersion);
    StartRoutine(Playback(m_duration - skipped));
}

Routine Cutscene::Playback(float seconds)
{
    Waiting waiting("the scene at the start", Waiting::For::Player); // he may pause it
    QXEventDispatch::RegisterInterest("EndRunning", this);
    auto director = CameraStateMachine::Instance();
    if (!m_cameraProxies.empty() && director)
        director->SetIntroCutsceneState(m_cameraProxies[size_t(Random::Int(0, int(m_cameraProxies.size())))]);
    if (auto runner = Team::Instance()->CurrentCharacter()) {
        Owner().SetPosition({0, 0, runner->Owner().Position().z});
        Owner().SetParent(&runner->Owner(), true); // it travels with him
    }
    for (float elapsed = 0; elapsed < seconds; elapsed += Time::Delta()) co_await NextFrame();
    if (auto current = CameraStateMachine::Instance()) current->SetState(CameraStates::Following);
    KillCutscene();
    TellRun("CutsceneFinished");
}

void Cutscene::KillCutscene()
{
    QXEventDispatch::UnregisterAllInterests(this);
    Destroy(Owner());
}

} // namespace Krell
