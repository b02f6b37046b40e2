// PrizeBoxManager: knows all prize boxes and opens them. They stand below its object.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/inventory/prize_box.h"

namespace Krell {

class PrizeBoxManager : public SceneSingleton<PrizeBoxManager> {
    TYPE(PrizeBoxManager)
public:
    using TextId = PrizeBox::TextId;

    static constexpr int MostAtOnce = 1000; // quantities come from outside, too

    void SetupPrizeBoxes();
    // In any letter case. None for an unknown one; the backup of one that can't be given any more.
    Ref<PrizeBox> GetPrizeBoxByName(std::string_view productId) const;
    std::string GetPrizeBoxName(std::string_view productId) const;
    TextId GetPrizeBoxNameIdentifier(std::string_view productId) const;
    Asset<Picture> GetPrizeBoxSprite(std::string_view productId) const;

    // Opens so many boxes into the writer, MostAtOnce of them. With pop-ups companions show themselves one after the other.
    void AwardPrizeBox(std::string_view name, AnalyticsReason reason, PlayerStateWriter& writer, int quantity,
                       bool showPopup);
    void AwardNextPrizeInBox(PlayerStateWriter& writer, bool showPopup, AnalyticsReason reason);
    void AwardNextPrizeInBox(AnalyticsReason reason); // once the companion's dialog has gone

private:
    Routine AwardNextPrizeLater(AnalyticsReason reason);
    std::map<std::string, Ref<PrizeBox>, std::less<>> m_PrizeBoxes; // by the product's name in lower case
    std::vector<Ref<Reward>> m_prizeStack;                          // the last one comes next
    bool m_showPopup = false;
};

// Registers the boxes as soon as there is a manager.
class PrizeBoxManagerLoader : public SceneSingleton<PrizeBoxManagerLoader> {
    TYPE(PrizeBoxManagerLoader)
public:
    void OnCreate() override;

private:
    Routine SetupWhenThere();
};

} // namespace Krell
