// What the dialogs after a new level tell, one entry each. ProgressLadderManager queues them, LevelUpInterstitialDialog
// takes them.
#pragma once
#include "engine/render/picture.h"
#include "game/foundation/character_defines.h"
#include "game/foundation/long_enumerations.h"
#include <algorithm>

namespace Krell {

enum class InterstitialRewardType { Feature, Character, PrizeBox, MultiplierUpgrade, Combo }; // Combo: box and multiplier

struct IntersititialRewardDisplayInfo {
    InterstitialRewardType type{};
    int level = 0; // from 0; shown plus 1
    std::string multiplierText, prizeboxText;
    std::string characterName; // or the feature's name
    std::string characterShortAbility, characterLongAbility;
    CharacterDefines::Type characterType{};
    MenuPageIdentifier showMeTargetPage{};
    Asset<Picture> characterPrizeboxImage;
};

struct InterstitialListInfo : std::vector<IntersititialRewardDisplayInfo> {
    int IndexOf(InterstitialRewardType type) const // -1: none of that kind
    {
        auto found = std::ranges::find(*this, type, &IntersititialRewardDisplayInfo::type);
        return found == end() ? -1 : int(found - begin());
    }
};

} // namespace Krell
