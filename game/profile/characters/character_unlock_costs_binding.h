// What a character's button shows as long as it can't be used. Read by data binding.
#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/foundation/character_defines.h"

namespace Krell {

class CharacterUnlockCostsBinding : public Component {
    TYPE(CharacterUnlockCostsBinding)
public:
    std::string PurchaseCost = "0", LevelUnlockedAt = "0";
    bool PurchaseGroupEnable = true;

    const std::string& GetPurchaseCostText() const { return PurchaseCost; }
    void SetPurchaseCostText(const std::string& text) { PurchaseCost = text; }
    const std::string& GetLevelUnlockedAtText() const { return LevelUnlockedAt; }
    void SetLevelUnlockedAtText(const std::string& text) { LevelUnlockedAt = text; }
    bool GetPurchaseGroupEnable() const { return PurchaseGroupEnable; }
    void SetPurchaseGroupEnable(bool enable) { PurchaseGroupEnable = enable; }
    bool GetIsLocked() const { return m_isLocked; }
    void SetIsLocked(bool locked); // a locked character is shown in grey
    void CharacterUnlockedAtLevel();

    void OnEnable() override { CharacterUnlockedAtLevel(); }

private:
    CharacterDefines::Type m_character{};
    Ref<Text> m_unlocksText; // "Reach level 7"
    Ref<Image> m_charImage;
    Asset<Material> m_defaultMaterial, m_greyscaleMaterial;
    bool m_isLocked = true;
};

} // namespace Krell
