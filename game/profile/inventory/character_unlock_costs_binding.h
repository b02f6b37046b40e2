// What a character's button shows as long as it can't be used. Read by data binding.
//
// So far without the text that names the level.
#pragma once
#include "engine/ui/image.h"
#include "game/namespaces.h"

namespace Krell {

class CharacterUnlockCostsBinding : public Component {
    TYPE(CharacterUnlockCostsBinding)
public:
    std::string PurchaseCost = "0", LevelUnlockedAt = "0";
    bool PurchaseGroupEnable = true;

    bool GetIsLocked() const { return m_isLocked; }
    void SetIsLocked(bool locked); // a locked character is shown in grey

private:
    Ref<Image> m_charImage;
    Asset<Material> m_defaultMaterial, m_greyscaleMaterial;
    bool m_isLocked = true;
};

} // namespace Krell
