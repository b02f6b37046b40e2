#include "game/core/output.h"

namespace Ostrel {

void QXOutput::LogError(std::string_view message, const Object* context) { Log::Write(LogType::Error, message, context); }

} // namespace Ostrel
