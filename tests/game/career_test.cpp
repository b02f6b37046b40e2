#include "tests/game/career.h"

namespace Krell {
namespace {

// The first evening, as a usual player has it.
TEST(CareerTest, TheFirstTenRunsBringSomethingNewAgainAndAgain)
{
    TemporaryFolder folder;
    Career career(UsualPlayer, folder.Path(), 2);
    size_t before = 0, companions = 0;
    int runsWithNews = 0;
    career.PlayDay(10, [&] {
        auto& profile = Career::Profile();
        companions = std::max(companions, profile->SpriteInventoryState.size()); // some go with the run that they help
        size_t all = size_t(profile.GetXPLevel()) + career.missions.size() + Career::Runners().size() + companions;
        runsWithNews += all > std::exchange(before, all);
        if (career.runs < 10) return;
        EXPECT_GE(profile.GetXPLevel(), 3);
        EXPECT_GE(career.missions.size(), 5u);
        EXPECT_GE(Career::Runners().size(), 2u);
        EXPECT_GE(companions, 1u);
    });
    EXPECT_GE(runsWithNews, 5) << "at least every other one"; // short runs bring nothing
}

} // namespace
} // namespace Krell
