/*
 * Writes the log messages for the exchange templates of message_exchange.h, which call these
 * functions with texts and numbers they have already worked out.
 */
#include "game/core/message_exchange.h"
#include "engine/base/format.h"
#include "game/core/output.h"

namespace Ostrel::detail {

void ReportInvalidHandle(std::string_view subscriberType, const Object* target, uintptr_t code)
{
    std::string_view method = "?"; // only declared methods have a name
    // Climbs through the first base of each type only. It doesn't stop at a match, so the method
    // found last gives the name; without a target it stays "?".
    for (const TypeInfo* type = target ? &target->GetType() : nullptr; type;
         type = type->Bases().empty() ? nullptr : type->Bases()[0])
        for (auto& known : type->OwnMethods())
            if (known.pointer.word[0] == code) method = known.name;
    QXOutput::LogError(Format("Subscribing from an invalid exchange handle: {0} Method: {1} Target: {2}",
                              subscriberType, method, target ? target->GetType().FullName() : std::string()));
}

void ReportOtherArguments(std::string_view callbackType)
{
    Log::Warning(Format("A message was published for {0}, and all its subscribers take other types", callbackType));
}
void ReportUnfinished(int count, int timeoutMs)
{
    Log::Warning(Format("{0} subscribers had not finished after {1} ms", count, timeoutMs));
}

} // namespace Ostrel::detail
