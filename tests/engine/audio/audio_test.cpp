// Sounds without a device: read from files, mixed on request, and over when the clock of the frames says so.
#include "engine/audio/audio_source.h"
#include "engine/audio/sound_device.h"
#include "engine/audio/sound_output.h"
#include "engine/content/resources.h"
#include "engine/files/files.h"
#include "tests/engine/game_loop.h"
#include <thread>

namespace engine {
namespace {

// Lowest byte first: Little(1000, 2) gives e8 03. The shift binds tighter than the mask, so each
// byte is moved down before it is cut out.
std::string Little(uint32_t number, int bytes)
{
    std::string text;
    for (int i = 0; i < bytes; ++i) text += char(number >> 8 * i & 0xff);
    return text;
}
// Builds a whole wave file in memory. The odd-sized LIST chunk with its padding byte stands before
// the data, so a reader has to skip unknown chunks and round their length up to even. For 16 bits
// and two channels a frame is 4 bytes, which at 8000 Hz makes 32000 bytes a second.
std::string Wave(int form, int bits, int channels, int rate, const std::string& data)
{
    int frame = channels * bits / 8;
    std::string head = Little(form, 2) + Little(channels, 2) + Little(rate, 4) + Little(rate * frame, 4) +
                       Little(frame, 2) + Little(bits, 2);
    std::string body = "WAVE" + ("fmt " + Little(16, 4)) + head + "LIST" + Little(3, 4) + "abc" + '\0' + "data" +
                       Little(uint32_t(data.size()), 4) + data;
    return "RIFF" + Little(uint32_t(body.size()), 4) + body;
}
Bytes ToBytes(const std::string& text) { return {text.begin(), text.end()}; }

TEST(AudioTest, ReadsWaves)
{
    // All forms end up as 16 bits. Eight-bit data is unsigned around 0x80, so 0xff becomes 127 *
    // 256 = 32512 and 0x01 becomes -32512; of 24 bits the upper 16 stay, so 0x123456 becomes
    // 0x1234.
    struct {
        int form, bits, channels;
        std::string data;
        std::vector<int16_t> values; // empty: refused
    } cases[] = {
        {1, 8, 1, "\x80\xff\x01", {0, 32512, -32512}},
        {1, 16, 2, Little(1000, 2) + Little(uint32_t(-1000), 2) + "x", {1000, -1000}}, // half a frame at the end
        {1, 24, 1, Little(0x123456, 3), {0x1234}},
        {3, 32, 1, Little(0xbf000000, 4), {-16384}}, // -0.5
        {2, 4, 1, "xxxx", {}},
        {1, 16, 6, "xxxxxxxxxxxx", {}},
    };
    for (auto& c : cases) {
        std::string reason;
        auto clip = AudioClip::Decode(ToBytes(Wave(c.form, c.bits, c.channels, 8000, c.data)), &reason);
        ASSERT_EQ(bool(clip), !c.values.empty()) << c.bits << " bits: " << reason;
        if (!clip) continue;
        EXPECT_EQ(clip->Samples()->values, c.values) << c.bits << " bits";
    }
    std::string whole = Wave(1, 16, 1, 8000, "xxxx");
    for (size_t length = 0; length < whole.size(); ++length) // cut off anywhere: never read beyond the end
        AudioClip::Decode(ToBytes(whole.substr(0, length)));
}

TEST(AudioTest, ReadsPackedSound)
{
    auto file = Files::ReadBytes("tests/engine/audio/tone.ogg"); // 400 Hz, a quarter of a second, 12000 high
    ASSERT_TRUE(file) << "run the tests in the repository's folder";
    auto clip = AudioClip::Decode(*file);
    ASSERT_TRUE(clip);
    EXPECT_FLOAT_EQ(clip->Length(), 0.25f);
    auto samples = clip->Samples();
    ASSERT_EQ(samples->values.size(), 2000u);
    // Counts changes of sign: 400 Hz for a quarter of a second is 100 waves with two changes each,
    // hence about 200. The 2000 values mean 8000 a second in one channel.
    int turns = 0;
    for (size_t i = 1; i < samples->values.size(); ++i)
        turns += (samples->values[i] > 0) != (samples->values[i - 1] > 0);
    EXPECT_NEAR(turns, 200, 4);
    EXPECT_NEAR(*std::ranges::max_element(samples->values), 12000, 1500);
    // Half a file may be refused or give a shorter sound, but not more than the whole held.
    file->resize(file->size() / 2);
    auto half = AudioClip::Decode(*file);
    EXPECT_TRUE(!half || half->Samples()->values.size() <= 2000);
    EXPECT_FALSE(AudioClip::Decode(ToBytes("OggS, or so it says")));
}

TEST(AudioTest, MixesWhatItIsGiven)
{
    // Four values of 16384, half of full scale, at 100 a second. At the mixer's 200 they last 8
    // frames, and the buffer holds 10 stereo frames.
    auto samples = std::make_shared<AudioSamples>(AudioSamples{100, 1, {16384, 16384, 16384, 16384}});
    VoiceMixer mixer(200); // every sample is heard twice
    auto once = std::make_shared<Voice>(), round = std::make_shared<Voice>();
    once->samples = round->samples = samples;
    round->loop = true;
    round->volume = 0.5f;
    mixer.Add(once);
    mixer.Add(round);
    std::vector<float> heard(2 * 10);
    mixer.Render(heard);
    // 0.5 from the first voice plus 0.5 * 0.5 from the second. Index 15 is the right side of frame
    // 7, the last with both; from index 16 the looping voice is alone.
    EXPECT_EQ(heard[0], 0.75f);
    EXPECT_EQ(heard[15], 0.75f);
    EXPECT_EQ(heard[16], 0.25f) << "the first voice has ended";
    EXPECT_EQ(mixer.Count(), 1u);
    // A stopped voice still starts the next piece at full level and fades within it. It has left
    // the mixer after the render that follows.
    round->stopped = true;
    mixer.Render(heard);
    EXPECT_EQ(heard[0], 0.25f);
    EXPECT_LT(heard[18], 0.05f) << "fades out";
    mixer.Render(heard);
    EXPECT_EQ(mixer.Count(), 0u);
}

TEST(AudioTest, AStreamSoundsLikeTheWholeUnpacked)
{
    auto file = Files::ReadBytes("tests/engine/audio/tone.ogg");
    ASSERT_TRUE(file);
    // Plays the same file through the same schedule, either streamed or unpacked, so the two
    // results have equal length and can be compared value by value.
    auto hear = [&](bool isStream, bool loops) {
        VoiceMixer mixer(48000);
        auto voice = std::make_shared<Voice>();
        if (isStream)
            voice->stream = std::make_unique<AudioStream>(std::make_shared<Bytes>(*file));
        else
            voice->samples = AudioClip::Decode(*file)->Samples();
        voice->loop = loops;
        mixer.Add(voice);
        std::vector<float> all, piece;
        for (int i = 0; i < 200; ++i) {
            // Pitch (0.7 to 2.7), pauses and piece lengths (200 to 348 frames) keep changing, so
            // the borders between pieces fall at different places in the sound. Together the
            // pieces last over a second, well past the end of the quarter-second clip.
            voice->pitch = 0.7f + float(i % 7) / 3;
            voice->paused = i % 50 > 45;
            piece.resize(2 * (200 + 37 * (i % 5)));
            mixer.Render(piece);
            all.insert(all.end(), piece.begin(), piece.end());
        }
        return all;
    };
    for (bool loops : {false, true}) {
        auto whole = hear(false, loops), stream = hear(true, loops);
        float most = 0;
        for (size_t i = 0; i < whole.size(); ++i) most = std::max(most, std::abs(whole[i] - stream[i]));
        // About three steps of a 16-bit value, so rounding may differ but a lost or repeated
        // stretch would show.
        EXPECT_LT(most, 1e-4) << (loops ? "round and round" : "once");
    }
}

TEST(AudioTest, ADamagedStreamEnds)
{
    auto whole = Files::ReadBytes("tests/engine/audio/tone.ogg");
    ASSERT_TRUE(whole);
    std::vector<float> heard(2 * 1024);
    for (size_t kept = 0; kept < whole->size(); kept += 97) {
        auto file = *whole;
        // The size stays the same and the rest becomes zeros, so the damage lies within the data
        // instead of at an early end of the file.
        std::fill(file.begin() + ptrdiff_t(kept), file.end(), 0);
        VoiceMixer mixer(48000);
        auto voice = std::make_shared<Voice>();
        voice->stream = std::make_unique<AudioStream>(std::make_shared<Bytes>(std::move(file)));
        // Looping is the hard case: a stream that yields nothing from its start must not be
        // restarted for ever within one Render.
        voice->loop = true;
        mixer.Add(voice);
        for (int i = 0; i < 20; ++i) mixer.Render(heard); // and doesn't hang
    }
}

TEST(AudioTest, MusicStepsBackForLoudSounds)
{
    VoiceMixer mixer(1000);
    // Clip and mixer both run at 1000 a second, so a value lasts one frame; 8192 is heard as 0.25.
    auto play = [&](int frames, bool stepsBack) {
        auto voice = std::make_shared<Voice>();
        voice->samples = std::make_shared<AudioSamples>(AudioSamples{1000, 1, std::vector<int16_t>(frames, 8192)});
        voice->stepsBack = stepsBack;
        mixer.Add(voice);
    };
    std::vector<float> heard(2 * 100);
    // Renders the next 100 frames, a tenth of a second, and returns the very last value. Each call
    // moves the sound on.
    auto last = [&] { return mixer.Render(heard), heard.back(); };
    play(5000, true);
    EXPECT_EQ(last(), 0.25f);
    play(200, false);
    // Without stepping back the two would add up to 0.5. The loud sound lasts two renders, so the
    // third has the music alone, still below its own 0.25; ten more bring it back in full.
    EXPECT_LT(last(), 0.42f);
    last();
    float after = last();
    EXPECT_LT(after, 0.2f) << "comes back slowly";
    for (int i = 0; i < 10; ++i) after = last();
    EXPECT_EQ(after, 0.25f);
}

class AudioSourceTest : public testing::Test {
protected:
    AudioSourceTest()
    {
        // 500 values at 1000 a second: half a second of silence, since 0x80 is the middle of eight
        // bits.
        loop.content.Write("resources/ping.wav", Wave(1, 8, 1, 1000, std::string(500, '\x80')));
        source.clip = Resources::Load<AudioClip>("ping");
    }
    // Steps the loop until the source falls silent and gives up after 600 frames, so a sound
    // without end counts as 10 seconds.
    double Lasts() // seconds until the source is silent
    {
        int frames = 0;
        for (; source.IsPlaying() && frames < 600; ++frames) loop.Frames(1);
        return frames / 60.;
    }
    // Must stay above source: members are made in the order they are declared, and the scene
    // object needs a running engine.
    GameLoop loop;
    AudioSource& source = SceneObject::Create("source").Add<AudioSource>();
};

TEST_F(AudioSourceTest, PlaysAsLongAsTheClipByTheClock)
{
    source.Play();
    EXPECT_DOUBLE_EQ(Lasts(), 0.5);
    source.pitch = 2;
    source.Play();
    EXPECT_DOUBLE_EQ(Lasts(), 0.25);
    source.pitch = 1;
    Time::SetScale(0); // a paused game goes on sounding
    source.PlayOneShot(source.clip);
    loop.Frames(15);
    // The second shot begins 15 frames into the first, so the source is busy for the full half
    // second from here, not just the quarter the first has left.
    source.PlayOneShot(source.clip);
    EXPECT_DOUBLE_EQ(Lasts(), 0.5);
    source.loop = true;
    source.Play();
    EXPECT_DOUBLE_EQ(Lasts(), 10);
}

TEST_F(AudioSourceTest, PausesAndStops)
{
    source.Play();
    loop.Frames(15);
    source.Pause();
    loop.Frames(100);
    EXPECT_FALSE(source.IsPlaying());
    // Goes on from where it was paused: 15 of 30 frames had been heard, and the 100 frames of
    // pause used up none of the rest.
    source.Play();
    EXPECT_DOUBLE_EQ(Lasts(), 0.25);
    source.Pause();
    source.Play();
    source.Pause();
    // 100 values at 100 a second last one second. The place kept by the pause belongs to the old
    // clip and must not carry over.
    source.clip = Asset<AudioClip>::Make(AudioSamples{100, 1, std::vector<int16_t>(100)});
    source.Play();
    EXPECT_DOUBLE_EQ(Lasts(), 1) << "another clip, from its start";
    source.Play();
    source.Owner().SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
    source.Play();
    EXPECT_FALSE(source.IsPlaying()) << "it is switched off";
}

TEST_F(AudioSourceTest, ADeviceIsClosedWithTheEngine)
{
    // SDL's dummy driver needs no sound hardware. It is chosen through the environment, so this
    // has to be set before the device opens.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(SoundDevice::Open());
    source.loop = true;
    source.Play();
    loop.Frames(3);
    EXPECT_EQ(SoundOutput()->Count(), 1u);
    loop.engine.reset(); // in the middle of the sound
    EXPECT_FALSE(SoundDevice::IsOpen());
    unsetenv("SDL_AUDIODRIVER");
}

TEST_F(AudioSourceTest, ADevicePausesAndGoesOnWithoutAClick)
{
    auto file = loop.content.Path() / "heard";
    // The disk driver writes what would be heard into a file, here with a delay of 1 ms between
    // pieces.
    std::map<std::string, std::string> driver = {
        {"SDL_AUDIODRIVER", "disk"}, {"SDL_DISKAUDIOFILE", file}, {"SDL_DISKAUDIODELAY", "1"}};
    for (auto& [name, value] : driver) setenv(name.c_str(), value.c_str(), 1);
    ASSERT_TRUE(SoundDevice::Open());
    // Waits until the file has grown by 50000 bytes, so each state of the device leaves a good
    // stretch of output behind.
    auto hear = [&] {
        constexpr size_t kEnough = 50000; // bytes: some pieces
        for (size_t end = std::filesystem::file_size(file) + kEnough; std::filesystem::file_size(file) < end;)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    };
    // A constant level in a loop has no jumps of its own, so any step in the output comes from
    // pausing or going on.
    source.clip = Asset<AudioClip>::Make(AudioSamples{100, 1, std::vector<int16_t>(100, 8192)});
    source.loop = true;
    source.Play();
    for (bool paused : {false, true, false}) {
        SoundDevice::Pause(paused);
        hear();
    }
    auto bytes = Files::ReadBytes(file);
    SoundDevice::Close(); // this may add a piece of silence
    for (auto& [name, value] : driver) unsetenv(name.c_str());

    std::vector<float> heard(bytes->size() / sizeof(float));
    std::memcpy(heard.data(), bytes->data(), heard.size() * sizeof(float));
    // Drops everything before the first value at full level, so the start of the sound isn't
    // measured.
    heard.erase(heard.begin(), std::ranges::find(heard, 0.25f));
    EXPECT_GT(std::ranges::count(heard, 0.f), 2000);
    EXPECT_EQ(heard.back(), 0.25f);
    float step = 0;
    // The largest jump between neighbouring values. Below 0.001, the way from 0.25 down to 0 takes
    // at least 250 values, so both pausing and going on must be gradual.
    for (size_t i = 1; i < heard.size(); ++i) step = std::max(step, std::abs(heard[i] - heard[i - 1]));
    EXPECT_LT(step, 0.001f);
}

TEST_F(AudioSourceTest, MusicStartsAndStopsWhileItIsHeard)
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(SoundDevice::Open());
    auto file = Files::ReadBytes("content/resources/music/junction.ogg");
    ASSERT_TRUE(file);
    std::vector<float> heard(2 * 1024);
    // Renders without a break on a thread of its own, with its own copy of the buffer, while the
    // test below changes the source.
    std::jthread card([piece = heard](std::stop_token end) mutable { // one in a hurry
        while (!end.stop_requested()) SoundOutput()->Render(piece);
    });
    source.loop = true;
    for (int i = 0; i < 600; ++i) {
        // A new clip every 12 frames, while a voice of the old one may still be fading; the voice
        // must keep alive what it reads. The cycles of 5 and 12 share no factor, so their
        // combinations repeat only after 60 frames.
        if (i % 12 == 0) source.clip = AudioClip::Decode(*file); // the last one is gone while it fades
        if (i % 5 == 0) source.Play();
        if (i % 5 == 3) source.Pause();
        if (i % 12 == 11) source.Stop();
        source.pitch = 1 + float(i % 4);
        loop.Frames(1);
        ASSERT_TRUE(source.clip->IsStreamed()) << "never unpacked as a whole";
    }
    // Assigning an empty jthread asks the old one to stop and joins it, so the thread is over
    // before the last renders. The loop's last round, 599, ended with Stop: one render fades the
    // voice, the next lets it go.
    card = {};
    for (int i = 0; i < 2; ++i) SoundOutput()->Render(heard); // fades out
    EXPECT_EQ(SoundOutput()->Count(), 0u);
    unsetenv("SDL_AUDIODRIVER");
}

} // namespace
} // namespace engine
