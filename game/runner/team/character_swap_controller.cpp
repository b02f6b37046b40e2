#include "game/runner/team/character_swap_controller.h"
#include "game/foundation/event_dispatch.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/runner/team/team.h"

namespace Velox::Player::Components {

DESCRIBE(CharacterSwapController, Component)
{
    MEMBERS(Deactivate)
    READONLY(state, CurrentState)
    PRIVATE_MEMBERS(Enter_Prepare, Enter_Running, Enter_Arriving, Enter_Following, Enter_Leaving, Enter_OffScreen,
                    Enter_SmoothIntoInactive, Update_Arriving, Update_Following, Update_Leaving,
                    Update_SmoothIntoInactive, Event_StartRunning)
}

void CharacterSwapController::OnCreate()
{
    m_character = Get<Character>();
    m_parameters = ParametersOf<CharacterSwapControllerParameters>(Owner());
    m_leavingPattern = CurveRunner(m_parameters->m_leavingCurve);
    m_arrivingPattern = CurveRunner(m_parameters->m_arrivingCurve);
    m_stateMachine = std::make_unique<StateMachine<State>>(*this);
    QXEventDispatch::RegisterInterest("StartRunning", this);
}

void CharacterSwapController::OnStep()
{
    if (!m_character || m_character->Hibernate) return;
    m_stateMachine->UpdateStateChanges(false);
    m_stateMachine->Update();
}

static bool IsCurrent(const Ref<Character>& character) { return Team::Instance()->CurrentCharacter() == character; }

bool CharacterSwapController::hasFinishedSwapping() const
{
    return CurrentState() == (IsCurrent(m_character) ? State::Running : State::Following);
}

// --- places ----------------------------------------------------------------------------------------------------------

bool CharacterSwapController::FindPlace(Place& place) const
{
    auto team = Team::Instance();
    auto current = team->CurrentCharacter();
    auto* runner = current ? current->TrackRunner() : nullptr;
    if (!runner) return false;
    auto lane = runner->getLaneTransform(TrackPiece::Lane::Middle);
    Vector3 offset = m_parameters->m_swapOffsetFromCenterLane;
    if (team->getStartLane(m_character->m_characterDefineType) == int(TrackPiece::Lane::Left)) offset.x = -offset.x;
    place = {lane.m_location, lane.m_location + current->Owner().DirectionToWorld(offset), lane.m_orientation,
             current->Owner().Rotation(), current->CurrentActualSpeed()};
    return true;
}

void CharacterSwapController::PutAt(Vector3 position, Quaternion rotation)
{
    if (auto body = m_character->m_rigidBody) {
        body->Move(position);
        body->Turn(rotation);
    } else
        Owner().SetPositionAndRotation(position, rotation);
}

void CharacterSwapController::SwitchOwnMachinesOff()
{
    m_character->m_MainTrackMovementController->Enabled = false;
    m_character->m_animationController.Enabled = false;
}

// --- states ----------------------------------------------------------------------------------------------------------

void CharacterSwapController::Enter_Prepare()
{
    auto* runner = m_character->TrackRunner();
    if (runner) runner->IncreaseSpeed = false;
    if (!IsCurrent(m_character)) return StartArriving();
    if (runner) runner->ForceMoveToLane(TrackPiece::Lane::Middle);
    Activate();
}

void CharacterSwapController::Enter_Running()
{
    if (auto* runner = m_character->TrackRunner()) runner->IncreaseSpeed = true;
}

void CharacterSwapController::Enter_Arriving()
{
    SwitchOwnMachinesOff();
    m_arrivingPattern.Reset();
    Place place; // at once, or he would be seen where he went to sleep
    if (FindPlace(place))
        Owner().SetPositionAndRotation(place.follow - place.lane * Vector3(0, 0, m_parameters->m_fallBackDistance),
                                       place.runner);
}

void CharacterSwapController::Update_Arriving()
{
    Place place;
    if (!FindPlace(place)) return;
    m_arrivingPattern.Update();
    float share = std::clamp(m_arrivingPattern.Evaluate(), 0.f, 1.f);
    Vector3 start = place.follow - place.lane * Vector3(0, 0, m_parameters->m_fallBackDistance);
    PutAt(Lerp(start, place.follow, share), place.runner);
    m_character->m_animationController.SetSpeedProgress(place.speed);
    if (m_arrivingPattern.Finished()) Request(State::Following);
}

void CharacterSwapController::Enter_Following()
{
    SwitchOwnMachinesOff();
    auto slot = Team::Instance()->getStartLane(m_character->m_characterDefineType);
    if (slot == int(TrackPiece::Lane::Middle)) m_character->m_MainTrackMovementController->Enabled = true;
}

void CharacterSwapController::Update_Following()
{
    Place place;
    if (!FindPlace(place)) return;
    PutAt(place.follow, place.lane);
    m_character->m_animationController.SetSpeedProgress(place.speed);
}

void CharacterSwapController::Enter_Leaving() { m_leavingPattern.Reset(); }

void CharacterSwapController::Update_Leaving()
{
    Place place;
    if (!FindPlace(place)) return;
    m_leavingPattern.Update();
    float share = std::clamp(m_leavingPattern.Evaluate(), 0.f, 1.f);
    Vector3 end = place.follow - place.lane * Vector3(0, 0, m_parameters->m_fallBackDistance);
    Owner().SetPosition(Lerp(place.follow, end, share));
    if (m_leavingPattern.Finished()) Request(State::OffScreen);
}

void CharacterSwapController::Enter_OffScreen() { m_character->Hibernate = true; }

void CharacterSwapController::Update_SmoothIntoInactive()
{
    Place place;
    if (!FindPlace(place)) return;
    m_timer += Time::Delta();
    float share = std::clamp(m_timer / m_parameters->m_characterSwapTime, 0.f, 1.f);
    PutAt(Lerp(place.middle, place.follow, share), place.runner);
    if (share == 1) Request(State::Following);
}

} // namespace Velox::Player::Components
