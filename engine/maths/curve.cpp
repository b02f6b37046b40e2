/*
 * Evaluates cubic curves over sorted keys that copies of a Curve share. Evaluate first settles
 * times outside the keys by the End chosen for that side, then finds the two keys around the time
 * and blends between them. A slope that is not a number stands for the straight line between the
 * two keys, and is worked out on each use.
 */
#include "engine/maths/curve.h"
#include "engine/maths/scalar.h"
#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <string>

namespace engine {

using Key = Curve::Key;

// Two keys at one time have no slope; 0 avoids the division.
static float Chord(const Key& a, const Key& b) { return b.time > a.time ? (b.value - a.value) / (b.time - a.time) : 0; }
static float SlopeOut(const Key& a, const Key& b) { return std::isnan(a.outSlope) ? Chord(a, b) : a.outSlope; }
static float SlopeIn(const Key& a, const Key& b) { return std::isnan(b.inSlope) ? Chord(a, b) : b.inSlope; }

Curve::Curve(std::vector<Key> keys, End before, End after)
    : m_data(std::make_shared<Data>(Data{std::move(keys), before, after}))
{
    // Stable, so keys at the same time keep their order and make a step: at that very time the
    // later one counts.
    std::ranges::stable_sort(m_data->keys, {}, &Key::time);
}

float Curve::Evaluate(float time) const
{
    if (!*this) return 0;
    const std::vector<Key>& keys = m_data->keys;
    const Key &first = keys.front(), &last = keys.back();

    if (time < first.time || time > last.time) {
        bool isBefore = time < first.time;
        const Key& outermost = isBefore ? first : last;
        End end = isBefore ? m_data->before : m_data->after;
        if (end == End::Clamp || keys.size() == 1 || last.time == first.time) return outermost.value;
        if (end == End::Extend) {
            float slope = isBefore ? SlopeOut(first, keys[1]) : SlopeIn(keys[keys.size() - 2], last);
            return outermost.value + slope * (time - outermost.time);
        }
        // With keys from 1 to 3, time 6 becomes 1 + Repeat(5, 2) = 2.
        time = first.time + Repeat(time - first.time, last.time - first.time);
    }

    // The first key behind the time. The comparison is turned round so that a time that is not a number finds the end.
    auto next = std::ranges::partition_point(keys, [time](const Key& key) { return !(key.time > time); });
    if (next == keys.end()) return std::isnan(time) ? time : last.value;
    if (next == keys.begin()) return first.value;
    const Key &a = next[-1], &b = *next;
    float length = b.time - a.time, t = (time - a.time) / length;
    // Slopes are per unit of time; times the length they are per unit of t, which runs from 0 to
    // 1.
    float out = SlopeOut(a, b) * length, in = SlopeIn(a, b) * length, rise = b.value - a.value;
    // With values 0 and 10 and flat slopes, t = 0.25 gives 0.0625 * (30 - 5) = 1.5625.
    return a.value + t * (out + t * (3 * rise - 2 * out - in + t * (out + in - 2 * rise)));
}

void Curve::SetValue(size_t key, float value)
{
    if (key >= Keys().size())
        throw std::out_of_range(*this ? "The curve has no key " + std::to_string(key) : "The curve has no keys at all");
    m_data->keys[key].value = value;
}

bool operator==(const Curve& a, const Curve& b)
{
    // Straight slopes are not numbers and would otherwise differ from themselves.
    auto same = [](float x, float y) { return x == y || (std::isnan(x) && std::isnan(y)); };
    return a.m_data == b.m_data || (a.Before() == b.Before() && a.After() == b.After() &&
                                    std::ranges::equal(a.Keys(), b.Keys(), [&](const Key& x, const Key& y) {
                                        return x.time == y.time && x.value == y.value && same(x.inSlope, y.inSlope) &&
                                               same(x.outSlope, y.outSlope);
                                    }));
}

} // namespace engine
