// PrizeBox: what one prize-box product may contain. Its outcomes (PrizeBoxContents) stand below it, each with a weight
// and all the Rewards on its object. A box without outcomes only lends its product a name and a picture.
//
// Made by tools/make_prizes.py.
#pragma once
#include "engine/render/picture.h"
#include "game/foundation/long_enumerations.h"
#include "game/foundation/platform.h"
#include "game/profile/inventory/reward.h"

namespace Krell {

class PrizeBoxContents : public Component {
    TYPE(PrizeBoxContents)
public:
    float Probability() const { return m_Probability; } // among the box's others
    bool MeetsCondition() const;                        // whether this edition has this outcome
    std::vector<Ref<Reward>> PrizeSet() const { return Owner().GetAll<Reward>(); }

private:
    float m_Probability = 1;
    bool m_excludePlatform = false;               // the condition is that the platform is another one
    Platform::PlatformFlag m_platformCondition{}; // 0: always
};

class PrizeBox : public Component {
    TYPE(PrizeBox)
public:
    using TextId = Localisation::LanguageStringIdentifier;

    const std::string& ProductId() const { return m_productId; }
    TextId StringID() const { return m_stringID; }
    Asset<Picture> BoxSprite() const { return m_BoxSprite; }
    Ref<PrizeBox> BackupBox() const { return m_backupBox; } // given once this one holds what can't be given any more

    void SetupBox();
    // None when the box is empty, or when only companions come although they mustn't.
    std::vector<Ref<Reward>> GetRandomPrizeSet(bool includeSprites) const;
    bool IsRewardable() const;                     // always true without a backup
    Ref<Reward> GetRewardByIndex(int index) const; // the first one of that outcome
    static std::vector<Ref<PrizeBoxContents>> FilterBoxes(std::vector<Ref<PrizeBoxContents>> contents);

private:
    const PrizeBoxContents& Draw() const;
    std::string m_productId;
    TextId m_stringID{};
    Asset<Picture> m_BoxSprite;
    Ref<PrizeBox> m_backupBox;
    std::vector<Ref<PrizeBoxContents>> m_boxRewards;
    float m_WeightingTotal = 0;
};

} // namespace Krell
