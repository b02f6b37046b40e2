// Values as people read them, in traces and in answers of the driver: enumerations by name, handles by their place in
// the hierarchy. Not for files: see json.h.
#pragma once
#include "engine/json/json.h"

namespace engine {

Json Show(const ValueType& type, const void* value);
std::string Show(const Value& value);

} // namespace engine
