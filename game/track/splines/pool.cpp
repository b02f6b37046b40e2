/*
 * Runs all rides from the slots of one pool object, which is made on first use and kept across
 * scene loads. Add fills a free slot or appends one, and OnFrame advances the time and places the
 * object. A slot is freed when its time is up, its spline is gone or Remove is called.
 */
#include "game/track/splines/pool.h"
#include "engine/app/session.h"
#include "engine/app/time.h"

namespace Krell {

DESCRIBE(Pool, Component) {}

static Session<Ref<Pool>> s_poolObject;

Pool& Pool::InitialisePool()
{
    if (!*s_poolObject) {
        auto& object = SceneObject::Create("Spline Pool");
        Scenes::KeepAcrossLoads(object);
        s_poolObject = &object.Add<Pool>();
    }
    return **s_poolObject;
}

void Pool::Add(SceneObject& poolObject, Spline& spline, Curve curve)
{
    auto& slots = InitialisePool().m_splinePool;
    auto free = std::ranges::find_if(slots, [](const Pair& pair) { return !pair.m_object; });
    if (free == slots.end()) free = slots.emplace(slots.end());
    // Read before the curve is moved from: the braces below are evaluated left to right.
    float endTime = curve.EndTime();
    *free = {&poolObject, &spline, std::move(curve), 0, endTime};
}

void Pool::Remove(SceneObject& poolObject)
{
    for (Pair& pair : InitialisePool().m_splinePool)
        if (pair.m_object == &poolObject) {
            pair.m_object = nullptr;
            return;
        }
}

void Pool::OnFrame()
{
    // Whoever hears that a ride is over may start the next one: slots may be taken and added meanwhile.
    for (size_t i = 0; i < m_splinePool.size(); ++i) {
        Pair& pair = m_splinePool[i];
        if (!pair.m_object) continue;
        pair.m_time += Time::Delta();
        bool isOver = pair.m_time >= pair.m_endTime;
        if (pair.m_spline)
            pair.m_object->SetPosition(pair.m_spline->PointOnSpline(pair.m_curve.Evaluate(pair.m_time)));
        else
            isOver = true; // the spline went away below it
        if (!isOver) continue;
        // The slot is freed before the message, so that a receiver may reuse it at once. After
        // Send, pair must not be touched, since an added slot can move the whole vector.
        Ref<SceneObject> arrived = std::exchange(pair.m_object, nullptr);
        Send(*arrived, "SplinePoolTraversalFinished");
    }
}

} // namespace Krell
