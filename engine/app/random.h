// The one source of chance. Seeded at start: the same seed and input give the same run. Keys and tokens never come from
// here.
#pragma once
#include "engine/maths/random_generator.h"
#include <vector>

namespace engine::Random {

RandomGenerator& Source();

inline int Int(int min, int maxExcluded) { return Source().Int(min, maxExcluded); }
inline float Float(float min, float max) { return Source().Float(min, max); } // both ends can come

// A member of the list, none for an empty one.
template<class L> auto Pick(L& list) -> decltype(&list[0])
{
    return list.empty() ? nullptr : &list[Int(0, int(list.size()))];
}
template<class L> void Shuffle(L& list)
{
    for (int i = int(list.size()) - 1; i > 0; --i) std::swap(list[i], list[Int(0, i + 1)]);
}

} // namespace engine::Random
