// PrizeManager: grants prizes, and remembers what the last claim brought so that screens can show it.
//
// So far a companion comes without its pop-up, and no product has a picture or name.
#pragma once
#include "engine/render/picture.h"
#include "game/core/scene_singleton.h"
#include "game/foundation/language_string_identifier.h"
#include "game/profile/state/player_state_writer.h"
#include "game/store/vendor_context.h"

namespace Krell {

class PrizeManager : public SceneSingleton<PrizeManager> {
    TYPE(PrizeManager)
public:
    struct PrizeLogItem {
        std::string ProductId;
        int Quantity = 0;
        std::shared_ptr<RewardContext> Context; // its Metadata: the character or companion that came
    };

    // An unknown product is reported, and nothing is granted.
    void AwardPrizeType(const std::string& productId, int prizeValue, AnalyticsReason reason, PlayerStateWriter& writer,
                        bool showPopup);
    const std::vector<PrizeLogItem>& PrizeLog() const { return m_prizeLog; }
    void ResetPrizeLog() { m_prizeLog.clear(); } // before each claim

    static Asset<Picture> ProductIdToPrizeImage(std::string_view) { return nullptr; }
    static std::string ProductIdToPrizeText(std::string_view) { return {}; }
    static Localisation::LanguageStringIdentifier ProductIdToPrizeTextIdentifier(std::string_view) { return {}; }

private:
    std::vector<PrizeLogItem> m_prizeLog;
};

} // namespace Krell
