#pragma once
#include "engine/audio/voice_mixer.h"

namespace engine {
VoiceMixer* SoundOutput(); // what the device plays; none when there is nobody to hear it
}
