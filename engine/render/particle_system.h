// ParticleSystem: many small sprites that live for a moment: dust, sparks, confetti. It is simulated in the animation phase,
// with and without a window, because the game waits for effects to end.
//
// A loop plays until it is stopped. Any other effect plays until its last particle has gone.
#pragma once
#include "engine/maths/random_generator.h"
#include "engine/render/mesh_renderer.h"

namespace engine {

// Drawn anew for each particle.
struct Between {
    float from = 1, to = 1;
};
RECORD(Between, from, to)

class ParticleSystem : public Renderer {
    TYPE(ParticleSystem)
public:
    // --- when
    bool playsAtOnce = true; // each time it is enabled
    bool loop = true;
    float duration = 1;      // seconds over which it gives off particles
    float delay = 0;
    float rate = 10;         // particles a second
    int burst = 0;           // at the beginning, and of each round of a loop
    int maximumCount = 200;
    bool unscaledTime = false;
    // --- where and how they set out
    Vector3 area;            // size of the box in which they appear
    float spread = 20;       // degrees off the object's +z; 180: to all sides
    Between speed{1, 2}, lifetime{1, 1}, size{0.2f, 0.2f}, angle{0, 0}; // angle in degrees
    Colour startColour;
    std::vector<Colour> palette; // not empty: each takes one of these, times the start colour
    // --- on their way
    bool follow = true;      // they move along with the object; else they stay in the world
    Vector3 force;           // acceleration, in the world
    float drag = 0;          // share of the speed lost in a second
    float endSize = 1;       // as a share of the size at the beginning
    std::optional<Colour> endColour; // the start colour, invisible, unless told
    float spin = 0;          // degrees a second, either way
    float stretch = 0;       // drawn out by that many seconds of their way

    void Play(); // these four concern the effects below, too
    void Stop(); // no new ones; those on their way go on
    void Clear();
    bool IsAlive() const; // playing, or any left
    bool IsPlaying() const { return m_playing; }
    bool IsStopped() const { return !m_playing; }
    int Count() const { return int(m_particles.size()); }
    void Advance(float seconds);

    void OnEnable() override;
    void OnDisable() override;
    void AddTo(FramePicture& frame) override;

private:
    struct Particle {
        Vector3 position, velocity;
        float age, life, size, angle, spin;
        Colour colour;
    };
    void Emit(int count);

    bool m_playing = false;
    float m_time = 0, m_due = 0; // m_due: particles that the rate owes
    std::vector<Particle> m_particles;
    RandomGenerator m_random; // its own: effects don't change what the game draws
};

} // namespace engine
