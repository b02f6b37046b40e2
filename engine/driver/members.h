// Finds what a path of the driver names.
//
//     Menu/Play                    the object, by the names of itself and its parents; active ones first
//     Menu/Play:Button.label       a member of its component; "Button#2" is the second one
//     Vault.m_coins                of the first component of that class, wherever it is
//     Menu/Play.tag                of the object itself
//
// A member may be a field, a property or a method that takes nothing. It can go on: through handles, records, lists
// ("m_doors.2" from 0) and maps ("m_prices.apple").
#pragma once
#include "engine/driver/driver.h"
#include "engine/json/show.h"
#include "engine/objects/objects.h"

namespace engine {

Ref<SceneObject> FindObjectByPath(std::string_view path); // none when there is none
Json ReadMember(Driver& driver, std::string_view path);   // throws CommandError

} // namespace engine
