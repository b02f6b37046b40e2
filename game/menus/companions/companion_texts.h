// What is written about a companion, in the player's language.
#pragma once
#include "game/foundation/text_of.h"
#include "game/profile/companions/sprite_instance.h"

namespace Krell::CompanionTexts {

std::string Name(const SpriteInstance& companion);
std::string Effect(const SpriteInstance& companion);     // "+20 %"
std::string NextEffect(const SpriteInstance& companion); // on its next level; empty for one that has none
std::string Ability(const SpriteInstance& companion, std::string_view effect);
std::string Level(const SpriteInstance& companion); // from "1"; empty for one that serves one run

} // namespace Krell::CompanionTexts
