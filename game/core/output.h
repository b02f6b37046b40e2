// QXOutput: the one door for messages, errors and breadcrumbs.
#pragma once
#include "game/namespaces.h"

namespace Ostrel {

class QXOutput {
public:
    static void LogError(std::string_view message, const Object* context = nullptr);
    static void LogError(bool condition, std::string_view message, const Object* context = nullptr)
    {
        if (condition) LogError(message, context);
    }
};

} // namespace Ostrel
