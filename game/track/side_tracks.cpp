// TracksManager's side tracks: rails high above the main track, and the grapple beam. Each exists for a stretch, opened
// by a spring or a power-up on the main track. The two never cover the same stretch.
#include "game/track/object_kinds.h"
#include "game/track/tracks_manager.h"

namespace Velox::Track {

static constexpr float kFall = 1; // seconds, from a side track to the ground

// --- opening ---------------------------------------------------------------------------------------------------------

bool TracksManager::CanOpen(const SideTrack& wanted, const SideTrack& other) const
{
    if (m_hasSpawnedSpringOrGrapnelThisSegment || wanted.IsOpen()) return false;
    auto last = Main()->GetLastSegment();
    return !other.IsOpen() || (last && other.aproxEnd < last->SegmentNumber + 1);
}

// Looks at the newest segment before the next one is built.
void TracksManager::OpenSideTracks()
{
    auto last = Main()->GetLastSegment();
    if (!last) return;
    int number = last->SegmentNumber;
    bool openedRails = m_rails.start == number + 1; // by this segment, when it has been looked at before
    auto spring = last->FindEntranceTo(TrackType::Rails);
    if (spring && !openedRails) {
        openedRails = !m_rails.IsOpen() && m_grapnel.aproxEnd < number;
        if (openedRails)
            SpawnRailTrack(*spring, number);
        else
            spring->Owner().SetActive(false);
    }
    auto powerUp = last->FindEntranceTo(TrackType::Grapnel);
    if (!powerUp || m_grapnel.start == number + 1) return;
    if (openedRails || m_grapnel.IsOpen() || m_rails.aproxEnd >= number)
        powerUp->Owner().SetActive(false);
    else
        SpawnGrapnelTrack(*powerUp, number);
}

// Level, however steep the way there is.
static Quaternion WithoutPitch(const Quaternion& rotation)
{
    Vector3 angles = rotation.EulerAngles();
    return Quaternion::Euler(0, angles.y, angles.z);
}

void TracksManager::SpawnRailTrack(TrackObject& spring, int segmentNumber)
{
    auto* entrance = dynamic_cast<SideTrackEntrance*>(spring.KindComponent().Get());
    auto track = GetTrack(TrackType::Rails);
    auto generator = GetTrackGenerator(TrackType::Rails);
    track->Clear();
    m_rails.start = segmentNumber + 1;
    m_rails.toSpawn = entrance->NumSegmentsToSpawn();
    m_rails.aproxEnd = m_rails.start + m_rails.toSpawn;
    m_rails.completed = false;
    if (auto section = entrance->SectionToSpawn())
        generator->SetGenerationToSpecific(section, 1, true, true, true);
    else
        generator->StartNextSection();
    auto end = entrance->GetEndOfSpringBounce();
    track->Owner().SetPositionAndRotation(end.m_location, WithoutPitch(end.m_orientation));
}

void TracksManager::SpawnGrapnelTrack(TrackObject& powerUp, int segmentNumber)
{
    auto runner = RunnerView::Current();
    auto track = GetTrack(TrackType::Grapnel);
    auto generator = GetTrackGenerator(TrackType::Grapnel);
    track->Clear();
    m_grapnel.start = segmentNumber + 1;
    m_grapnel.toSpawn = runner ? runner->CalcGrapnelTrackLength() : RunnerView::s_beamDefaults->length();
    m_grapnel.completed = false;
    // Where he will be when the pull ends.
    float time = runner ? runner->GrapnelPullTime() : RunnerView::s_beamDefaults->pullTime;
    float speed = runner ? runner->CurrentBaseSpeed() : 0;
    if (speed <= 0)
        speed = TrackResourcesManager::Instance()->GetSpeedDescriptor()->GetSpeed(); // he hasn't started yet
    Vector3 ahead = GetTrackRotation(TrackType::Main) * Vector3(0, 0, time * speed);
    Vector3 place = powerUp.Owner().Position() + Vector3(0, m_grapnelHeightAboveGround, 0) + ahead;
    track->Owner().SetPositionAndRotation(place, WithoutPitch(powerUp.Owner().Rotation()));
    auto last = Main()->GetLastSegment(); // has the power-up
    float length = std::max(Distance(last->Owner().Position(), last->EndPoint(Lane::Middle).m_location), 1.f);
    m_grapnel.aproxEnd = m_grapnel.start + m_grapnel.toSpawn + int((time + kFall) * speed / length);
    if (m_grapnelCount++ == 0)
        generator->Reset(m_areTracksOrdered[size_t(TrackType::Grapnel)]);
    else
        generator->StartNextSection();
}

// --- growing, and the way back to the main track ---------------------------------------------------------------------

bool TracksManager::MayGrow(const SideTrack& side) const
{
    auto track = GetTrack(side.type);
    return side.IsOpen() && int(track->m_segments.size()) < GetNumSegmentsVisibleForTrack(side.type) &&
           track->m_trackLength < side.toSpawn;
}

Routine TracksManager::ExtendSideTrack(TrackType type)
{
    SideTrack& side = type == TrackType::Rails ? m_rails : m_grapnel;
    if (!MayGrow(side)) co_return;
    co_await CreateNextSegment(type, Lane::Middle, false);
    if (!side.IsOpen()) GetTrack(type)->Clear(); // left behind meanwhile, and nobody would take this one away
}

bool TracksManager::IsLandingZone(const SideTrack& side) const
{
    auto runner = RunnerView::Current();
    if (!runner || !side.IsOpen() || std::abs(Main()->m_trackLength - side.aproxEnd) > 1) return false;
    auto track = runner->CurrentTrack();
    auto segment = runner->CurrentSegment();
    if (track && track->m_trackType == side.type) return true;
    if (side.type == TrackType::Grapnel ? runner->IsJumpingToGrapnel() : !segment) return true;
    return segment && side.start >= segment->SegmentNumber;
}

void TracksManager::CompleteSideTrack(SideTrack& side, float safeBefore, float safeAfter)
{
    auto track = GetTrack(side.type);
    if (side.IsOpen() && track->m_trackLength == side.toSpawn) side.completed = true;
    auto runner = RunnerView::Current();
    auto last = track->GetLastSegment();
    if (!side.completed || !last || !runner || runner->CurrentTrack() != track) return;
    constexpr float kLook = 0.9f; // seconds that he needs on the ground
    safeAfter = std::max(safeAfter, (kFall + kLook) * runner->CurrentBaseSpeed());
    Vector3 landing(0, 0, last->EndPoint(Lane::Middle).m_location.z);
    for (auto& segment : Main()->m_segments) { // the main track has been built far beyond by now
        Main()->BanishPlaceablesAround(segment, landing, safeAfter, true, false);
        Main()->BanishPlaceablesAround(segment, landing, safeBefore, false, true);
    }
}

void TracksManager::ClearLandings()
{
    CompleteSideTrack(m_rails, m_railsSafeLandingBefore, m_railsSafeLandingAfter);
    CompleteSideTrack(m_grapnel, m_grapnelSafeLandingBefore, m_grapnelSafeLandingAfter);
}

// Side tracks whose entrance has gone with the segments behind that number.
void TracksManager::CloseSideTracksBehind(int segmentNumber)
{
    auto runner = RunnerView::Current();
    if (runner && (runner->IsSpringJumping() || runner->IsJumpingToGrapnel())) return; // he is on his way there
    for (auto* side : {&m_rails, &m_grapnel}) {
        if (!side->IsOpen() || side->start <= segmentNumber) continue;
        GetTrack(side->type)->Clear();
        side->Close();
    }
}

void TracksManager::DespawnSideTrack(SideTrack& side, const RunnerView& runner)
{
    auto track = GetTrack(side.type);
    bool isBeside = runner.CurrentTrack() == Main() && side.IsOpen() && side.start < m_currentSegment->SegmentNumber;
    if (m_currentTrack != track && !isBeside) return;
    if (isBeside && side.type == TrackType::Grapnel) { // nobody took it
        side.toSpawn = std::min(side.toSpawn, track->m_trackLength);
        side.completed = false;
    }
    if (track->GetFirstSegment())
        GetTrackGenerator(side.type)->DespawnFirstSegment();
    else
        side.Close();
}

void TracksManager::RemovePlaceablesNearEndOfGrapnel()
{
    auto last = GetTrack(TrackType::Grapnel)->GetLastSegment();
    if (!m_grapnel.IsOpen() || !m_grapnel.completed || !last) return;
    float end = last->EndPoint(Lane::Middle).m_location.z;
    for (auto& segment : Main()->m_segments)
        segment->RemovePlaceables(end + m_grapnelSafeLandingBefore, end + m_grapnelSafeLandingAfter);
}

Routine TracksManager::DeactivatePlaceablesOnMainTrack()
{
    co_await Seconds(2);
    size_t count = size_t(std::max(m_grapnel.toSpawn + 2, 0));
    for (size_t i = 0; i < std::min(count, Main()->m_segments.size()); ++i)
        Main()->m_segments[i]->DeactivatePlaceables();
    if (m_rails.IsOpen() && m_rails.start < m_grapnel.start + m_grapnel.toSpawn) {
        GetTrack(TrackType::Rails)->Clear();
        m_rails.start = NoSegment;
    }
}

} // namespace Velox::Track
