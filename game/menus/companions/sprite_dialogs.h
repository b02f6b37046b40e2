// The dialogs about companions: who came, who evolved, another place beside the runner, and the questions before one is
// sold or more room is bought.
#pragma once
#include "game/profile/companions/sprite_instance.h"
#include "game/profile/companions/sprite_won.h"
#include "game/ui/gui_group.h"
#include "game/ui/property_reference.h"

namespace Velox::UI {
class ProductPriceHelper;
}

namespace Krell {

class SpriteDropDialog : public DialogPage, public SpriteWonInfo {
    TYPE(SpriteDropDialog)
public:
    void OnDoneButton(); // back to the companions, with the new one selected

    void Show(const Value& parameters = {}) override;
    void HideComplete() override;

private:
    CallbackList m_onConsumableAwarded, m_onDurableAwarded;
    PropertyReference m_title, m_level, m_ability, m_image;
};

class SpriteEvolveDialog : public Component {
    TYPE(SpriteEvolveDialog)
public:
    struct DialogProperties {
        int m_level = 0; // from 1
        std::string m_name, m_ability;
        int m_xpReward = 0;
        Asset<Picture> m_image;
    };
    void SetDialogProperties(const DialogProperties& properties);
    void OnShow(const Value& data); // from the page stack

private:
    PropertyReference m_title, m_ability, m_level, m_xpReward, m_image;
    Ref<SceneObject> m_experience; // seen when he brings some
};

// Sells the second and the third place.
class SpriteSlot : public DialogPage {
    TYPE(SpriteSlot)
public:
    void PrepareDialog(int slotNum, Ref<SceneObject> slotObj); // before it is shown
    void PurchaseButtonClicked();
    int CostIndex() const { return m_costIndex; }
    void SetCostIndex(int index) { m_costIndex = index; }
    const std::string& ProductID() const { return m_productID; }

    // In the writer of its payment.
    static void Unlock(int slot, Ref<SceneObject> slotObject, PlayerStateWriter& writer);
    static int NextCostIndex();

    void Show(const Value& parameters = {}) override;

private:
    std::string m_productID = "SpriteRosterSlot";
    int m_costIndex = 0, m_slot = -1;
    Ref<SceneObject> m_SlotObject, m_slot2Title, m_slot2Desc, m_slot3Title, m_slot3Desc;
    Ref<Velox::UI::ProductPriceHelper> m_priceHelper;
};

class DialogSpriteInventory : public Component {
    TYPE(DialogSpriteInventory)
public:
    enum class Mode { SlotConfirmation, RowConfirmation, SpriteConfirmation };
    struct DisplayProperties {
        std::function<void()> m_confirmationCallback;
        Mode m_displayMode{};
        int m_price = 0;
        Asset<Picture> m_image;
        int m_level = 0, m_row = 0;
        std::string m_name, m_ability;
        int m_salePrice = 0;
    };
    void OnShow(const Value& data); // from the page stack
    void OnConfirmed();             // whoever asked closes the dialog

    const std::string& Name() const { return m_properties.m_name; }
    const std::string& Ability() const { return m_properties.m_ability; }
    std::string Level() const { return m_properties.m_level > 0 ? std::to_string(m_properties.m_level) : ""; }
    bool HasLevel() const { return m_properties.m_level > 0; }
    int SalePrice() const { return m_properties.m_salePrice; }
    int Row() const { return m_properties.m_row; }
    Asset<Picture> Image() const { return m_properties.m_image; }

private:
    DisplayProperties m_properties;
    std::vector<Ref<SceneObject>> m_content; // by mode
};
ENUM(DialogSpriteInventory::Mode, SlotConfirmation, RowConfirmation, SpriteConfirmation)

struct DialogSpriteInventoryHelper {
    static void OpenDialogSpriteInventory(DialogSpriteInventory::DisplayProperties properties);
};

} // namespace Krell
