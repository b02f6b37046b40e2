#include "engine/render/particles.h"
#include "engine/app/frame.h"
#include "engine/app/session.h"
#include "engine/app/time.h"
#include "engine/maths/scalar.h"
#include "engine/objects/live_list.h"

namespace engine {

DESCRIBE(ParticleSystem, Renderer)
{
    MEMBERS(duration, loop, rate, burst, maxCount, playOnEnable, lifetime, speed, size, angle, spread, area,
            startColour)
    MEMBERS(endColour, endSize, spin, drag, acceleration, stretch, inWorld)
    OVERLOAD(Play, void())
    OVERLOAD(Stop, void())
    OVERLOAD(Clear, void())
    READONLY(isPlaying, IsPlaying)
    READONLY(isAlive, IsAlive)
    READONLY(count, Count)
}

static Session<LiveList<ParticleSystem>> s_systems;
static Session<uint64_t> s_seed; // by order of enabling

// What is pooled asks for its memory now, not when it is first seen.
void ParticleSystem::OnCreate()
{
    float bursts = std::ceil(lifetime.max / std::max(duration, 0.01f)) + 1; // round after round, or played again
    float most = float(burst) * bursts + rate * lifetime.max + 2;
    m_particles.reserve(size_t(std::clamp(most, 0.f, float(std::max(0, maxCount)))));
}
void ParticleSystem::OnEnable()
{
    Renderer::OnEnable();
    s_systems->Add(*this);
    m_random = RandomGenerator(++*s_seed);
    if (playOnEnable) Play(false);
}
void ParticleSystem::OnDisable()
{
    Renderer::OnDisable();
    s_systems->Remove(*this);
    m_isPlaying = false;
    m_particles.clear();
}

template<class F> void ParticleSystem::ForChildren(F&& visit) const
{
    for (auto& child : Owner().Children())
        child->VisitBelow<ParticleSystem>(false, [&](ParticleSystem& system) {
            visit(system);
            return true;
        });
}
void ParticleSystem::Play(bool withChildren)
{
    if (IsActiveAndEnabled()) {
        m_isPlaying = true;
        m_time = m_owed = 0;
    }
    if (withChildren) ForChildren([](ParticleSystem& system) { system.Play(false); });
}
void ParticleSystem::Stop(bool withChildren)
{
    m_isPlaying = false;
    if (withChildren) ForChildren([](ParticleSystem& system) { system.Stop(false); });
}
void ParticleSystem::Clear(bool withChildren)
{
    m_particles.clear();
    if (withChildren) ForChildren([](ParticleSystem& system) { system.Clear(false); });
}

// --- simulation ------------------------------------------------------------------------------------------------------

// One that was due `age` seconds ago and has come so far since.
void ParticleSystem::Throw(float age)
{
    if (int(m_particles.size()) >= maxCount) return;
    Particle particle;
    float turn = m_random.Float(0, 360) * kRadians, lean = m_random.Float(0, spread) * kRadians;
    Vector3 way(std::sin(lean) * std::cos(turn), std::sin(lean) * std::sin(turn), std::cos(lean));
    auto within = [this](float side) { return m_random.Float(-side / 2, side / 2); };
    particle.position = {within(area.x), within(area.y), within(area.z)};
    particle.velocity = way * Pick(speed);
    particle.lifetime = Pick(lifetime);
    particle.size = Pick(size);
    particle.angle = Pick(angle);
    particle.colour = startColour;
    particle.age = age;
    if (inWorld) {
        particle.position = Owner().PointToWorld(particle.position);
        particle.velocity = Owner().DirectionToWorld(particle.velocity);
    }
    particle.position += particle.velocity * age;
    if (age < particle.lifetime) m_particles.push_back(particle);
}

void ParticleSystem::Advance(float seconds)
{
    if (!m_isPlaying && m_particles.empty()) return;
    Vector3 pull = inWorld ? acceleration : Owner().DirectionToLocal(acceleration);
    float kept = std::max(0.f, 1 - drag * seconds);
    for (Particle& particle : m_particles) {
        particle.age += seconds;
        particle.velocity = (particle.velocity + pull * seconds) * kept;
        particle.position += particle.velocity * seconds;
        particle.angle += spin * seconds;
    }
    std::erase_if(m_particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
    if (m_isPlaying) ThrowDue(seconds);
}

void ParticleSystem::ThrowDue(float seconds)
{
    const float round = std::max(duration, 0.01f);
    while (seconds > 0 && (loop || m_time < round)) {
        if (m_time == 0)
            for (int i = 0; i < std::min(burst, maxCount); ++i) Throw(seconds);
        float part = std::min(seconds, round - m_time);
        m_owed += std::max(0.f, rate) * part;
        int due = int(std::min(m_owed, float(maxCount)));
        for (int i = 0; i < due; ++i) Throw(seconds - part * float(i) / float(due));
        m_owed -= std::floor(m_owed);
        seconds -= part;
        m_time += part;
        if (loop && m_time >= round) m_time = 0;
    }
    if (!loop && m_time >= round && m_particles.empty()) m_isPlaying = false;
}

// --- picture ---------------------------------------------------------------------------------------------------------

void ParticleSystem::AddTo(FramePicture& frame)
{
    if (m_particles.empty()) return;
    static Session<Asset<Material>> soft([] { return Material::Make("Spot", {}, Material::Blend::Transparent); });
    const Matrix4& place = Owner().LocalToWorld();
    uint32_t first = uint32_t(frame.sprites.size());
    for (const Particle& particle : m_particles) {
        float share = particle.age / particle.lifetime;
        Vector3 way = particle.velocity * stretch;
        frame.sprites.push_back({inWorld ? particle.position : place.MultiplyPoint(particle.position),
                                 particle.size * LerpUnclamped(1, endSize, share), particle.angle,
                                 particle.colour * Lerp(Colour(), endColour, share),
                                 inWorld ? way : place.MultiplyVector(way)});
    }
    frame.spriteDraws.push_back({(material ? material : *soft).Get(), first, uint32_t(frame.sprites.size()) - first,
                                 Owner().Position(), Owner().Layer(), order});
}

static const FramePart s_particlesPart(Phase::Animation, "particles", [] {
    s_systems->ForEach("particles", [](ParticleSystem& system) { system.Advance(Time::Delta()); });
});

} // namespace engine
