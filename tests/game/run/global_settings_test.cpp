#include "engine/audio/mixer.h"
#include "game/run/global_settings.h"
#include "tests/game/game_start.h"

namespace Krell {

TEST(GlobalSettingsTest, MutedAgainWhileTheMusicComesBackItStaysMuted)
{
    GameStart game;
    game.UntilMenu("landing");
    auto settings = GlobalSettings::Instance();
    settings->TemporarilyMuteAudio();
    settings->RestoreMutedAudio();
    game.loop.Frames(20);
    EXPECT_GT(Mixer::Get("musicVolume"), -80);
    settings->TemporarilyMuteAudio();
    game.loop.Frames(90);
    EXPECT_EQ(Mixer::Get("musicVolume"), -80);
}

} // namespace Krell
