#include "game/util/enum_text.h"
#include "engine/base/number.h"
#include <set>

namespace Ostrel {

std::string_view UnknownMember(uint32_t value, int digits)
{
    static std::set<std::string> texts;
    return *texts.insert("0x" + ToHex(value, digits)).first;
}

} // namespace Ostrel
