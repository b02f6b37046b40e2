// PrizeManager: grants prizes, and remembers what the last claim brought so that screens can show it.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/companions/sprite_won.h"
#include "game/profile/inventory/prize_box.h"
#include "game/store/vendor_context.h"

namespace Krell {

class PrizeManager : public SceneSingleton<PrizeManager> {
    TYPE(PrizeManager)
public:
    struct PrizeLogItem {
        std::string ProductId;
        int Quantity = 0;                       // of VIP time, its hours
        std::shared_ptr<RewardContext> Context; // its Metadata: the character or companion that came
    };

    // An unknown product is reported, and nothing is granted.
    void AwardPrizeType(const std::string& productId, int prizeValue, AnalyticsReason reason, PlayerStateWriter& writer,
                        bool showPopup);
    void AwardPrize(const std::string& productId, int prizeValue, AnalyticsReason reason, bool showPopup,
                    PlayerStateWriter& writer)
    {
        AwardPrizeType(productId, prizeValue, reason, writer, showPopup);
    }
    const std::vector<PrizeLogItem>& PrizeLog() const { return m_prizeLog; }
    void ResetPrizeLog() { m_prizeLog.clear(); } // before each claim

    // Gold rings in place of experience for who has reached the last level, also when it was won before.
    static const std::string& WhatComes(const std::string& productId);

    // Of a box, and of other prizes that have an entry among the boxes; nothing for the rest.
    static Asset<Picture> ProductIdToPrizeImage(std::string_view productId);
    static std::string ProductIdToPrizeText(std::string_view productId);
    static Localisation::LanguageStringIdentifier ProductIdToPrizeTextIdentifier(std::string_view productId);

private:
    static bool AwardSpritePopup(bool success, PlayerStateWriter* writer, VendorContext& context);
    std::vector<PrizeLogItem> m_prizeLog;
};

} // namespace Krell
