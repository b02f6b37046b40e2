// The mixer's exposed numbers, in decibels: "musicVolume", "sfxVolume". Sounds that name one are scaled by it.
#pragma once
#include <string_view>

namespace engine::Mixer {

void Set(std::string_view parameter, float decibels); // -80 is silence
float Get(std::string_view parameter);                // 0 unless set
inline constexpr float kSilence = -80;

} // namespace engine::Mixer
