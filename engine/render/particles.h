// ParticleSystem: sparks, smoke, dust. Small squares that face the camera, thrown out from the object's place.
//
// It runs without a window, too: whoever waits for the last particle waits as long as a player would watch it. Its
// chances are its own, so that an effect more or less changes nothing else in a run.
#pragma once
#include "engine/maths/random_generator.h"
#include "engine/render/mesh_renderer.h"

namespace engine {

struct Range { // any number between the two, drawn anew for each particle
    float min = 0, max = 0;
};
RECORD(Range, min, max)

class ParticleSystem final : public Renderer, public LiveMember<ParticleSystem> {
    TYPE(ParticleSystem)
public:
    // --- how many
    float duration = 1;  // seconds of throwing
    bool loop = false;   // then it begins again
    float rate = 10;     // particles a second
    int burst = 0;       // at once at the beginning, each time round
    int maxCount = 1000; // alive at one time
    bool playOnEnable = false;
    // --- how they begin
    Range lifetime{1, 1}; // seconds
    Range speed{1, 1};
    Range size{0.2f, 0.2f};
    Range angle;       // degrees
    float spread = 25; // degrees around the object's +z; 180 is everywhere
    Vector3 area;      // the box around the object in which they begin
    Colour startColour;
    // --- how they go on
    Colour endColour{1, 1, 1, 0}; // times the start colour, at the end of the life
    float endSize = 1;            // times the size, at the end of the life
    float spin = 0;               // degrees a second
    float drag = 0;               // share of the speed lost in a second
    Vector3 acceleration;         // in the world; gravity is (0, -9.8, 0)
    float stretch = 0;            // drawn out along the way by so many seconds of it
    bool inWorld = false;         // stay where they are when the object moves

    // Of this one and all below, unless told otherwise.
    void Play() { Play(true); }   // once more from the beginning; particles that are there live on
    void Stop() { Stop(true); }   // throws no more; those that are there live on
    void Clear() { Clear(true); } // takes them away
    void Play(bool withChildren);
    void Stop(bool withChildren);
    void Clear(bool withChildren);
    bool IsPlaying() const { return m_isPlaying; } // until it is stopped, or all of a single round have gone
    bool IsStopped() const { return !m_isPlaying; }
    bool IsAlive() const { return m_isPlaying || !m_particles.empty(); }
    int Count() const { return int(m_particles.size()); }

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void Advance(float seconds); // the animation phase
    void AddTo(FramePicture& frame) override;

private:
    struct Particle {
        Vector3 position, velocity; // below the object, or in the world
        float age = 0, lifetime = 1, size = 1, angle = 0;
        Colour colour;
    };
    template<class F> void ForChildren(F&& visit) const;
    float Pick(Range range) { return m_random.Float(range.min, range.max); }
    void Throw(float age);
    void ThrowDue(float seconds);

    std::vector<Particle> m_particles;
    bool m_isPlaying = false;
    float m_time = 0; // of this round
    float m_owed = 0; // parts of a particle
    RandomGenerator m_random;
};

} // namespace engine
