// What `until` can wait for:
//     scene s_menu            the scene is alive
//     object Menu/Play        there is such an object, and it is active
//     trace TEXT              an entry of the trace holds the text, after the one that the last `until trace` found
//     quit                    the game has quit
//     MEMBER [OPERATOR VALUE] a member as for `read`; = != < > <= >=. Without an operator: true, not 0, not empty
// More kinds come from the files that know the canvas.
#pragma once
#include "engine/driver/driver.h"

namespace engine {

using Condition = std::function<bool()>;

struct ConditionKind {
    ConditionKind(std::string_view word, Condition (*make)(Driver&, std::string text));
    std::string_view word;
    Condition (*make)(Driver&, std::string text);
    const ConditionKind* next;
    static inline constinit const ConditionKind* first = nullptr;
};

// Takes the words up to `within`.
Condition ReadCondition(Driver& driver, Arguments& arguments);

} // namespace engine
