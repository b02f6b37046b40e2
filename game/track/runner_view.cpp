#include "game/track/runner_view.h"
#include "game/track/track.h"

namespace Krell {

static Session<Ref<RunnerView>> s_current;
Ref<RunnerView> RunnerView::Current() { return *s_current; }
void RunnerView::SetCurrent(Ref<RunnerView> runner) { s_current = runner; }

static LaneMover::Maker s_maker = nullptr;
void LaneMover::SetMaker(Maker maker) { s_maker = maker; }
std::unique_ptr<LaneMover> LaneMover::Make(Track& track, TrackPiece::Lane lane, Vector3 position,
                                           Ref<Velox::Utils::SpeedDescriptor> speed)
{
    return s_maker ? s_maker(track, lane, position, speed) : nullptr;
}

} // namespace Krell
