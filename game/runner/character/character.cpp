// Where the runner is, who moves him and what the run's events do to him. What befalls him stands in
// character_fortunes.cpp.
#include "game/runner/character/character.h"
#include "game/foundation/device_classes.h"
#include "game/foundation/event_dispatch.h"
#include "game/run/bonus_revive_controller.h"
#include "game/run/input/simple_gesture_monitor.h"
#include "game/run/presentation/zone_lighting.h"
#include "game/run/scoring.h"
#include "game/runner/character/detectors.h"
#include "game/runner/character/grapnel_controller.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/runner/team/character_swap_controller.h"
#include "game/runner/team/team.h"
#include "game/track/reset_to_origin.h"
#include "game/track/tracks_manager.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/views/tutorial_view.h"

namespace Velox::Player {

DESCRIBE(Character, CharacterBase)
{
    MEMBERS(m_trackCollision, m_invincibility, m_renderableSceneObject, m_headBone, m_handBone, m_skeletonRoot,
            m_shadow, m_shieldObject, m_spriteTargetCenter, m_spriteTargetLeft, m_spriteTargetRight, m_nearMissDetector,
            m_jumpDetector, m_grapnelWhipColour)
    MEMBERS(SplinePoolTraversalFinished, DirectionalSpringTraversalFinished)
    READONLY(state, StateText)
    READONLY(steps, StepsText)
    STATES(IsAlive)
    PRIVATE_MEMBERS(Event_StartRunning, Event_EndRunning, Event_ResetRunning, Event_ResetToOrigin, Event_EnterTunnel,
                    Event_ExitTunnel, Event_CutsceneFinished, Event_TeamSwapCharacterSelected, Event_EndTeamSwap)
}

Character::Character() : m_beamController(std::make_unique<GrapnelController>()) {}
Character::~Character() = default;

static Ref<Utils::SpeedDescriptor> RunSpeed()
{
    auto resources = TrackResourcesManager::Instance();
    return resources ? resources->GetSpeedDescriptor() : nullptr;
}

void Character::OnCreate()
{
    m_parameters = ParametersOf<CharacterParameters>(Owner());
    m_rigidBody = Get<Body>();
    if (m_rigidBody) m_rigidBody->interpolation = m_parameters->m_rigidbodyInterpolation;
    m_characterSwapController = Get<CharacterSwapController>();
    m_MainTrackMovementController->Initialise(*this, RunSpeed());
    m_trackCollision.Initialise(*this);
    m_beamController->Initialise(*this, RunSpeed());
    m_animationController.Initialise(*this);
    m_invincibility.Initialise(Owner());

    using enum QXEventDispatch::Priority;
    QXEventDispatch::RegisterInterest("StartRunning", this, Highest);
    QXEventDispatch::RegisterInterest("EndRunning", this, Lowest);
    for (auto name : {"ResetRunning", "EnterTunnel", "ExitTunnel", "ResetToOrigin", "CutsceneFinished",
                      "TeamSwapCharacterSelected", "EndTeamSwap"})
        QXEventDispatch::RegisterInterest(name, this);
    if (!SupportedFeatures::IsFeatureSupported(SupportedFeatures::FeatureType::CharacterProjectorShadows)) {
        Destroy(m_shadow);
        m_shadow = nullptr;
    }
}

void Character::OnDestroy()
{
    EndModes();
    m_beamController->Shutdown();
    QXEventDispatch::UnregisterAllInterests(this);
}

// --- each frame and step ---------------------------------------------------------------------------------------------

// Before the steps of the frame, so that its picture shows already what was swiped.
void Character::OnInput()
{
    if (!Hibernate) m_MainTrackMovementController->UpdateInput(Time::Delta());
}

void Character::OnFrame()
{
    ShowOrHide();
    if (Hibernate) return;
    NotePosition();
    AdvanceModes(Time::Delta());
    m_invincibility.Update(Time::Delta());
    m_animationController.Update();
}

void Character::ShowOrHide()
{
    if (!m_renderableSceneObject || m_renderableSceneObject->IsActiveSelf() == !Hibernate) return;
    m_renderableSceneObject->SetActive(!Hibernate);
    if (m_shadow) m_shadow->SetActive(!Hibernate);
    if (Hibernate)
        m_trackCollision.DisableAllColliders();
    else
        m_trackCollision.EnableStandardCollider();
}

void Character::OnStep()
{
    if (Hibernate) return;
    m_MainTrackMovementController->Update(Time::Delta());
    m_beamController->Step(Time::Delta());
    if (m_stepsToSettle > 0) --m_stepsToSettle;
}

// Whoever looks at what he passed in a frame must not see the way over which he was merely put.
void Character::NotePosition()
{
    m_previousPosition = m_positionThisFrame;
    m_positionThisFrame = CurrentPosition();
    if (!m_hasSettled) m_previousPosition = m_positionThisFrame;
    m_hasSettled = m_stepsToSettle == 0;
}
void Character::SettleAnew()
{
    m_stepsToSettle = 3;
    m_hasSettled = false;
}

void Character::OnAfterFrame() { m_beamController->UpdateWhipModel(); }

void Character::OnContactBegin(Collider& other)
{
    if (CurrentTrack()) m_trackCollision.OnContactEnter(other);
}

// --- place -----------------------------------------------------------------------------------------------------------

// Where the last physics step left him; the object may show him between two steps.
Vector3 Character::BodyPosition() const { return m_rigidBody ? m_rigidBody->Position() : CurrentPosition(); }
Vector3 Character::LanePosition() const
{
    Vector3 way = TrackRunner()->Forward;
    return TrackRunner()->Position + way * Dot(CurrentPosition() - BodyPosition(), way);
}
Krell::TrackRunner* Character::TrackRunner() const { return m_MainTrackMovementController->TrackRunner(); }

// Who moves him: the track runner, the beam, or neither.
static const Krell::TrackRunner* RunnerOf(const Character& character)
{
    return character.m_MainTrackMovementController->Enabled ? character.TrackRunner() : nullptr;
}
static const GrapnelController* BeamOf(const Character& character)
{
    return !character.m_MainTrackMovementController->Enabled && character.isOnGrapnel()
               ? character.m_beamController.get()
               : nullptr;
}

Ref<Krell::Track> Character::CurrentTrack() const
{
    if (auto* runner = RunnerOf(*this)) return runner->GetCurrentTrack();
    if (auto* beam = BeamOf(*this)) return beam->GetCurrentTrack();
    return nullptr;
}
Ref<TrackSegment> Character::CurrentSegment() const
{
    if (auto* runner = RunnerOf(*this)) return runner->GetCurrentSegment();
    if (auto* beam = BeamOf(*this)) return beam->GetCurrentSegment();
    return nullptr;
}
Ref<TrackSegment> Character::LastKnownSegment() const
{
    if (auto segment = CurrentSegment()) return segment;
    return TrackRunner() ? TrackRunner()->GetCurrentSegment() : m_beamController->GetCurrentSegment();
}
Ref<TrackPiece> Character::CurrentPiece() const
{
    if (auto* runner = RunnerOf(*this)) return runner->GetCurrentPiece();
    if (auto* beam = BeamOf(*this)) return beam->GetCurrentPiece();
    return nullptr;
}
Ref<TrackPiece> Character::TargetPiece() const
{
    if (auto* runner = RunnerOf(*this)) return runner->GetTargetPiece();
    return CurrentPiece();
}
std::optional<TrackPiece::Lane> Character::CurrentLane() const
{
    if (auto* runner = RunnerOf(*this)) return runner->GetCurrentLane();
    if (auto* beam = BeamOf(*this)) return beam->GetCurrentLane();
    return std::nullopt;
}
float Character::CurrentSegmentProgression() const
{
    if (auto* runner = RunnerOf(*this)) return runner->SplineProgress();
    if (auto* beam = BeamOf(*this)) return beam->SplineProgress();
    return 0;
}
bool Character::GetGrapnelTransform(Vector3& position, Quaternion& rotation) const
{
    auto* point = m_beamController->Runner();
    if (!point) return false;
    position = m_beamController->PointAbove();
    rotation = point->m_orientation;
    return true;
}

// --- movement --------------------------------------------------------------------------------------------------------

float Character::CurrentBaseSpeed() const { return TrackRunner() ? TrackRunner()->CurrentSpeed : 0; }
float Character::CurrentActualSpeed() const { return CurrentBaseSpeed() * GetMovementSpeedMultiplier(); }
float Character::GetMovementSpeedMultiplier() const { return m_MainTrackMovementController->SpeedMultiplier; }
float Character::JumpTimeLength() const { return m_MainTrackMovementController->JumpTimeLength(); }
float Character::JumpHeight() const { return m_MainTrackMovementController->JumpHeight(); }
float Character::SpringJumpHeight() const { return m_MainTrackMovementController->SpringJumpHeight(); }
std::string Character::StateText() const { return m_MainTrackMovementController->StateName(); }
std::string Character::StepsText() const { return m_MainTrackMovementController->Steps().ToText(60); }
bool Character::isInAir() const
{
    return m_MainTrackMovementController->IsJumping() || m_MainTrackMovementController->IsFallingState();
}
bool Character::isOnRails() const
{
    auto piece = TrackRunner() ? TrackRunner()->GetCurrentPiece() : nullptr;
    return piece && piece->m_isRail;
}
bool Character::isOnHighRails() const { return isOnRails() && TrackRunner()->TrackType() == Krell::Track::Type::Rails; }
bool Character::isOnGrapnel() const { return m_beamController->Enabled(); }
bool Character::isOverGap() const
{
    auto* runner = TrackRunner();
    if (!runner || IsDebugInvincible() || !EnableInput()) return false;
    return runner->IsMostlyAcross() ? runner->TargetTracker().IsGap() : runner->IsGap();
}
bool Character::IsDead() const { return m_MainTrackMovementController->IsDeadState(); }
bool Character::IsFalling() const { return m_MainTrackMovementController->IsFallingState(); }
bool Character::IsSpringJumping() const { return m_MainTrackMovementController->IsSpringJumping(); }
bool Character::IsChangingLanes() const { return TrackRunner() && TrackRunner()->ChangingLanes(); }
bool Character::IsJumpingToGrapnel() const { return m_MainTrackMovementController->IsJumpingToGrapnel(); }
void Character::SetToMiddleLaneOnNextSegment()
{
    if (TrackRunner()) TrackRunner()->SetToMiddleLaneOnNextSegment = true;
}
void Character::FindNextSpline()
{
    if (auto track = CurrentTrack(); track && TrackRunner()) TrackRunner()->FindNextSpline(*track);
}

float Character::GrapnelHangingDistance() const { return m_beamController->Parameters().m_grapnelHangingDistance; }
float Character::GrapnelLaunchTime() const { return m_beamController->Parameters().m_grapnelLaunchTime; }
float Character::GrapnelInitialPullTime() const { return m_beamController->Parameters().m_grapnelLaunchPull; }
float Character::GrapnelMaxAngle() const { return m_beamController->Parameters().m_grapnelMaxAngle; }
int Character::CalcGrapnelTrackLength() const { return m_beamController->CalcGrapnelTrackLength(); }

// --- who moves him ---------------------------------------------------------------------------------------------------

void Character::SetActive(bool active)
{
    CharacterBase::SetActive(active);
    m_animationController.Enabled = active;
    m_MainTrackMovementController->Enabled = active;
    if (!active) return EndModes();
    auto current = Team::Instance()->CurrentCharacter();
    auto body = current ? current->m_rigidBody : m_rigidBody;
    m_MainTrackMovementController->RejoinTrack(body ? body->Position() : CurrentPosition(), Lane::Middle);
    SettleAnew();
    ShowAbilityLevel();
    if (m_characterSwapController) m_characterSwapController->Deactivate();
}

void Character::EnableBeamController()
{
    m_beamController->SetEnabled(true);
    SimpleGestureMonitor::Instance().RequestGyroEnabled();
}
void Character::DisableBeamController()
{
    m_beamController->SetEnabled(false);
    SimpleGestureMonitor::Instance().RequestGyroDisabled();
}

void Character::MoveToBeam()
{
    m_MainTrackMovementController->Enabled = false;
    EnableBeamController();
    auto tracks = TracksManager::Instance();
    if (!m_beamController->SetUpHanger(*tracks->GetTrack(Krell::Track::Type::Grapnel))) return GrapnelFinished();
    auto page = m_parameters->m_grapnelTutorialPage;
    if (page != OverlayPageIdentifier::None && TutorialView::Current().ShowGrapnelTutorial())
        OverlaySystem::Instance().ShowPage(page);
    tracks->RemovePlaceablesNearEndOfGrapnel();
}

void Character::GrapnelFinished()
{
    m_MainTrackMovementController->Enabled = true;
    DisableBeamController();
    m_MainTrackMovementController->TriggerFalling();
    m_MainTrackMovementController->RejoinTrack(BodyPosition(), Lane::Any);
    auto& tutorial = TutorialView::Current();
    if (tutorial.ShowGrapnelTutorial()) OverlaySystem::Instance().HidePage(m_parameters->m_grapnelTutorialPage);
    tutorial.CompleteGrapnelTutorial();
    WatchFor(WatchTouchdown());
}

void Character::EnterHighRails() { WatchFor(WatchHighRails()); }

void Character::WatchFor(Routine watch)
{
    Routines::Stop(m_touchdownWatch);
    m_touchdownWatch = StartRoutine(std::move(watch));
}

Routine Character::WatchHighRails()
{
    auto isOn = [this] { return isOnRails(); };
    co_await Until(isOn);
    auto isOff = [this] { return !isOnHighRails(); };
    co_await Until(isOff);
    co_await WatchTouchdown();
}

Routine Character::WatchTouchdown()
{
    co_await Seconds(0.1);
    auto isDown = [this] { return !isInAir(); };
    co_await Until(isDown);
    if (auto scoring = Scoring::Instance()) scoring->AddScore(ScoreCriteria::Touchdown, 1);
    LightingManager::SetCloudsActive(false);
}

void Character::SplinePoolTraversalFinished() { m_MainTrackMovementController->TriggerRailGrinding(); }
void Character::DirectionalSpringTraversalFinished()
{
    m_MainTrackMovementController->Enabled = true;
    DisableBeamController();
}
void Character::RemoveMainTrackMovementController(Krell::Track::Type)
{
    m_MainTrackMovementController->Enabled = false;
    DisableBeamController();
}

void Character::ClearPlaceables(float distance, Lane lane)
{
    auto track = CurrentTrack();
    if (!track) return;
    for (auto& segment : track->m_segments)
        track->BanishPlaceablesAround(segment, BodyPosition(), distance, true, true, lane);
}
void Character::ClearPlaceablesAfterLunge() { ClearPlaceables(m_parameters->m_lungeEndClearDistance); }
void Character::ClearPlaceablesBeforeBeam()
{
    constexpr float kMore = 1.5f; // some come to meet him
    // What stands beside his lane would vanish before everybody's eyes.
    auto lane = IsChangingLanes() ? Lane::Any : TrackRunner()->GetCurrentLane();
    ClearPlaceables(CurrentActualSpeed() * GrapnelLaunchTime() * kMore, lane);
}
void Character::ClearPlaceablesAfterRevive() { ClearPlaceables(m_parameters->m_afterReviveClearDistance); }

// --- the run ---------------------------------------------------------------------------------------------------------

void Character::Event_StartRunning()
{
    int lane = Team::Instance()->getStartLane(*this);
    Owner().SetPositionAndRotation({}, {});
    m_flags.Clear();
    m_MainTrackMovementController->Reset({}, Lane(lane), RunSpeed());
    m_trackCollision.Reset();
    m_beamController->Initialise(*this, RunSpeed());
    m_animationController.Reset();
    m_invincibility.Reset();
    if (m_characterSwapController) m_characterSwapController->Deactivate();
    SetEnableInput(true);
    IsAlive = true;
    Hibernate = lane != int(Lane::Middle);
    if (m_renderableSceneObject) m_renderableSceneObject->SetPosition({});
    SetShieldActive(false);
    if (auto revives = BonusReviveController::Instance()) revives->Reset(m_characterDefineType);
    ShowAbilityLevel();
    SettleAnew();
}

void Character::ShowAbilityLevel()
{
    auto profile = PlayerState::Instance();
    if (profile && m_characterDefineType != CharacterDefines::Type::None)
        m_animationController.UpgradableAbilityLevel(
            float(profile->GetCharacterState(m_characterDefineType).UpgradableLevel));
}

void Character::Event_EndRunning(const Value&, const Value&)
{
    m_MainTrackMovementController->Enabled = false;
    DisableBeamController();
    m_animationController.Reset();
    ExpireModes();
    Routines::Stop(m_touchdownWatch);                                        // the score is settled
    OverlaySystem::Instance().HidePage(m_parameters->m_grapnelTutorialPage); // he may have hung below the beam
}

void Character::Event_ResetRunning() { m_beamController->Reset(); }

void Character::Event_ResetToOrigin(Matrix4 reset)
{
    if (Hibernate) return; // he would drift away; whoever wakes him puts him in his place
    auto interpolation = m_rigidBody ? m_rigidBody->interpolation : Interpolation::None;
    if (m_rigidBody) m_rigidBody->interpolation = Interpolation::None;
    MoveBy(reset, Owner());
    m_previousPosition = reset.MultiplyPoint(m_previousPosition);
    m_positionThisFrame = reset.MultiplyPoint(m_positionThisFrame);
    m_MainTrackMovementController->ResetToOrigin(reset);
    if (auto* runner = TrackRunner()) runner->RecalculatePosition(BodyPosition());
    m_beamController->MoveBy(reset);
    if (m_rigidBody) m_rigidBody->interpolation = interpolation;
}

void Character::Event_CutsceneFinished() { m_MainTrackMovementController->TriggerLeaveIntro(); }
void Character::Event_TeamSwapCharacterSelected() { m_MainTrackMovementController->TriggerLeaveIntro(); }
void Character::Event_EndTeamSwap() { IsAlive = true; }

} // namespace Velox::Player
