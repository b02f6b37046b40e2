#include "engine/audio/sound_device.h"
#include "engine/app/frame.h"
#include "engine/audio/sound_output.h"
#include "engine/log/log.h"
#include <SDL.h>

namespace engine {

namespace {
constexpr int kRate = 48000, kPiece = 1024; // frames: a sound begins about 20 ms after it was asked for
SDL_AudioDeviceID s_device = 0;             // of the process: a second engine opens it anew
std::unique_ptr<VoiceMixer> s_mixer;

void Fill(void*, Uint8* bytes, int count)
{
    s_mixer->Render({reinterpret_cast<float*>(bytes), size_t(count) / sizeof(float)});
}
} // namespace

VoiceMixer* SoundOutput() { return s_mixer.get(); }

bool SoundDevice::Open()
{
    if (s_device) return true;
    std::string reason = "no sound system";
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        SDL_AudioSpec wanted{};
        wanted.freq = kRate;
        wanted.format = AUDIO_F32SYS;
        wanted.channels = 2;
        wanted.samples = kPiece;
        wanted.callback = &Fill;
        s_mixer = std::make_unique<VoiceMixer>(kRate);
        s_device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
        if (s_device) {
            SDL_PauseAudioDevice(s_device, 0);
            return true;
        }
        s_mixer.reset();
        reason = SDL_GetError();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    Log::Info("The game plays without sound: " + reason + ".");
    return false;
}

void SoundDevice::Close()
{
    if (!s_device) return;
    SDL_CloseAudioDevice(s_device); // waits for the piece under way
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    s_device = 0;
    s_mixer.reset();
}

bool SoundDevice::IsOpen() { return s_device != 0; }
// SDL would stop in mid-swing, which clicks.
void SoundDevice::Pause(bool paused)
{
    if (s_mixer) s_mixer->paused = paused;
}

static const EnginePart s_devicePart("sound", nullptr, &SoundDevice::Close);

} // namespace engine
