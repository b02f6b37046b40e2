// Rays against colliders. They meet the shapes where the last physics step left them; a ray that begins inside a shape
// meets it at distance 0.
#pragma once
#include "engine/maths/ray.h"
#include "engine/physics/collider.h"
#include <limits>
#include <span>

namespace engine {

struct RayHit {
    Ref<Collider> collider;
    Vector3 point;
    float distance = 0;
};

namespace Physics {
inline constexpr float kEndless = std::numeric_limits<float>::infinity();
inline constexpr uint32_t kAllLayers = ~0u; // one bit a layer

std::optional<RayHit> CastRay(const Ray& ray, Collider& collider, float length = kEndless);
// Against everything that is switched on. Fills the list from the nearest on and returns how many there are; of more
// than it holds the nearest stay.
size_t CastRay(const Ray& ray, std::span<RayHit> hits, float length = kEndless, uint32_t layers = kAllLayers);
} // namespace Physics

} // namespace engine
