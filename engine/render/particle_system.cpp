#include "engine/render/particle_system.h"
#include "engine/app/frame.h"
#include "engine/app/session.h"
#include "engine/app/time.h"
#include "engine/maths/scalar.h"

namespace engine {

DESCRIBE(ParticleSystem, Renderer)
{
    MEMBERS(playsAtOnce, loop, duration, delay, rate, burst, maximumCount, unscaledTime)
    MEMBERS(area, spread, speed, lifetime, size, angle, startColour, palette)
    MEMBERS(follow, force, drag, endSize, endColour, spin, stretch)
    MEMBERS(Play, Stop, Clear)
}

static Session<std::vector<Ref<ParticleSystem>>> s_systems;

void ParticleSystem::OnEnable()
{
    Renderer::OnEnable();
    if (s_systems->empty()) s_systems->reserve(64);
    m_random = RandomGenerator(s_systems->size() + 1);
    s_systems->push_back(this);
    if (playsAtOnce) Play();
}
void ParticleSystem::OnDisable()
{
    Renderer::OnDisable();
    std::erase_if(*s_systems, [this](auto& system) { return system.GetEvenIfDestroyed() == this; });
    m_playing = false;
    m_particles.clear();
}

// --- control -------------------------------------------------------------------------------------------------------------

void ParticleSystem::Play()
{
    Owner().VisitBelow<ParticleSystem>(false, [](ParticleSystem& system) {
        if (system.IsActiveAndEnabled() && !std::exchange(system.m_playing, true)) {
            system.m_time = -system.delay;
            system.m_due = 0;
            if (system.delay <= 0) system.Emit(system.burst);
        }
        return true;
    });
}
void ParticleSystem::Stop()
{
    Owner().VisitBelow<ParticleSystem>(true, [](ParticleSystem& system) {
        system.m_playing = false;
        return true;
    });
}
void ParticleSystem::Clear()
{
    Owner().VisitBelow<ParticleSystem>(true, [](ParticleSystem& system) {
        system.m_particles.clear();
        return true;
    });
}
bool ParticleSystem::IsAlive() const
{
    bool alive = false;
    Owner().VisitBelow<ParticleSystem>(true, [&](ParticleSystem& system) {
        alive = system.m_playing || !system.m_particles.empty();
        return !alive;
    });
    return alive;
}

// --- simulation ----------------------------------------------------------------------------------------------------------

void ParticleSystem::Emit(int count)
{
    auto draw = [&](Between range) { return Lerp(range.from, range.to, m_random.Float(0, 1)); };
    count = std::min(count, maximumCount - Count());
    Quaternion turn = follow ? Quaternion() : Owner().Rotation();
    for (int i = 0; i < count; ++i) {
        Particle p;
        Vector3 at = Scaled(area, {m_random.Float(-0.5f, 0.5f), m_random.Float(-0.5f, 0.5f), m_random.Float(-0.5f, 0.5f)});
        // Evenly over the cap of a sphere around +z.
        float ahead = Lerp(1, std::cos(spread * kRadians), m_random.Float(0, 1));
        float around = m_random.Float(0, 6.2831853f), aside = std::sqrt(std::max(0.f, 1 - ahead * ahead));
        Vector3 way(std::cos(around) * aside, std::sin(around) * aside, ahead);
        p.position = follow ? at : Owner().PointToWorld(at);
        p.velocity = turn * way * draw(speed);
        p.age = 0;
        p.life = std::max(0.01f, draw(lifetime));
        p.size = draw(size);
        p.angle = draw(angle);
        p.spin = spin * m_random.Float(-1, 1);
        p.colour = startColour;
        if (!palette.empty()) p.colour = p.colour * palette[size_t(m_random.Int(0, int(palette.size())))];
        m_particles.push_back(p);
    }
}

void ParticleSystem::Advance(float seconds)
{
    Vector3 push = follow ? Owner().DirectionToLocal(force) : force;
    float kept = std::max(0.f, 1 - drag * seconds);
    std::erase_if(m_particles, [&](Particle& p) {
        p.age += seconds;
        p.velocity = (p.velocity + push * seconds) * kept;
        p.position += p.velocity * seconds;
        p.angle += p.spin * seconds;
        return p.age >= p.life;
    });
    if (!m_playing) return;

    float before = m_time;
    m_time += seconds;
    if (before < 0 && m_time >= 0) Emit(burst);
    float active = std::clamp(m_time, 0.f, loop ? m_time : duration) - std::clamp(before, 0.f, loop ? before : duration);
    m_due += std::max(0.f, active) * rate;
    int count = int(m_due);
    m_due -= float(count);
    Emit(count);
    if (loop && duration > 0 && m_time >= duration) {
        m_time = std::fmod(m_time, duration);
        Emit(burst);
    }
    if (!loop && m_time >= duration && m_particles.empty()) m_playing = false;
}

static const FramePart s_part(Phase::Animation, "particles", [] {
    for (size_t i = 0; i < s_systems->size(); ++i) {
        auto& system = *(*s_systems)[i];
        system.Advance(system.unscaledTime ? Time::UnscaledDelta() : Time::Delta());
    }
});

// --- picture -------------------------------------------------------------------------------------------------------------

void ParticleSystem::AddTo(FramePicture& frame)
{
    static Session<Asset<Material>> spot([] { return Material::Make("Spot", {}, Material::Blend::Transparent); });
    if (m_particles.empty()) return;
    auto& object = Owner();
    float scale = follow ? object.WorldScale().x : 1;
    SpriteDraw draw{(material ? material : *spot).Get(), uint32_t(frame.sprites.size()), uint32_t(m_particles.size()),
                    object.Position(), object.Layer(), order};
    for (auto& p : m_particles) {
        float share = p.age / p.life;
        Colour end = endColour ? *endColour : Colour(p.colour.r, p.colour.g, p.colour.b, 0);
        Sprite sprite;
        sprite.position = follow ? object.PointToWorld(p.position) : p.position;
        sprite.size = p.size * Lerp(1, endSize, share) * scale;
        sprite.angle = p.angle;
        sprite.colour = Lerp(p.colour, end, share);
        if (stretch > 0) sprite.stretch = (follow ? object.DirectionToWorld(p.velocity) * scale : p.velocity) * stretch;
        frame.sprites.push_back(sprite);
    }
    frame.spriteDraws.push_back(draw);
}

} // namespace engine
