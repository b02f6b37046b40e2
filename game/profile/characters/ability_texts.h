// Texts of abilities: content names them by the identifiers' names.
#pragma once
#include "game/foundation/language.h"

namespace Krell {

// In the current language; empty for a name that is none.
std::string TextNamed(const std::string& nameOfText, const QXLanguageStrings& strings, bool tellUnknown);

} // namespace Krell
