// BeamRunner: the point that travels along the grapple beam, whose track has a middle lane only. Who rides it moves it:
//
//     beam.FindNextSpline(track);
//     if (beam.Advance(speed)) beam.MoveOntoNextSegment(track); // not Valid any more: the ride is over
#pragma once
#include "game/runner/lane_tracker.h"

namespace Krell {

class BeamRunner : public LaneTracker {
public:
    BeamRunner(Vector3 position, Ref<TrackSegment> segment) : LaneTracker(position, Lane::Middle, segment) {}
};

} // namespace Krell
