// zrAssert: conditions that must hold, for the pools and whoever works on them. A failed one is logged; nothing stops.
#pragma once
#include "engine/app/session.h"
#include "game/core/output.h"
#include <functional>

namespace Krell {

class zrAssert {
public:
    // Hears of each failure first; false keeps it out of the log.
    using ConditionalDelegate = std::function<bool(std::string_view message, const Object* owner)>;
    static void SetConditionalDelegate(ConditionalDelegate conditionalDelegate)
    {
        s_onConditionFailed = std::move(conditionalDelegate);
    }

    static void True(bool, std::string_view) {} // without an owner nobody is told
    static void True(bool conditionalTest, std::string_view failureMessage, const Object* owner)
    {
        if (conditionalTest || (*s_onConditionFailed && !(*s_onConditionFailed)(failureMessage, owner))) return;
        QXOutput::LogError(failureMessage, owner);
    }

private:
    static inline Session<ConditionalDelegate> s_onConditionFailed;
};

} // namespace Krell
