#include "game/profile/inventory/prize_box.h"
#include "engine/app/random.h"
#include "game/store/vendor.h"

namespace Krell {

DESCRIBE(PrizeBoxContents, Component) { MEMBERS(m_Probability, m_excludePlatform, m_platformCondition) }
DESCRIBE(PrizeBox, Component) { MEMBERS(m_productId, m_stringID, m_BoxSprite, m_backupBox) }

bool PrizeBoxContents::MeetsCondition() const
{
    return m_platformCondition == Platform::PlatformFlag{} ||
           Platform::HasPlatformFlag(m_platformCondition) != m_excludePlatform;
}

std::vector<Ref<PrizeBoxContents>> PrizeBox::FilterBoxes(std::vector<Ref<PrizeBoxContents>> contents)
{
    std::erase_if(contents, [](auto& outcome) { return !outcome->MeetsCondition(); });
    return contents;
}

void PrizeBox::SetupBox()
{
    m_boxRewards = FilterBoxes(Owner().GetAllBelow<PrizeBoxContents>());
    m_WeightingTotal = 0;
    for (auto& outcome : m_boxRewards) m_WeightingTotal += outcome->Probability();
}

const PrizeBoxContents& PrizeBox::Draw() const
{
    float rest = Random::Float(0, m_WeightingTotal);
    for (auto& outcome : m_boxRewards) {
        rest -= outcome->Probability();
        if (rest < 0) return *outcome;
    }
    return *m_boxRewards.back(); // the draw was the total itself
}

static bool IsCompanion(const Reward& reward)
{
    auto product = Vendor::NotNull() ? Vendor::Instance()->GetProduct(reward.ProductID()) : nullptr;
    return product && product->Category() == VendorProduct::ProductCategory::Sprite;
}

std::vector<Ref<Reward>> PrizeBox::GetRandomPrizeSet(bool includeSprites) const
{
    constexpr int Attempts = 101;
    for (int i = 0; i < Attempts && !m_boxRewards.empty(); ++i) {
        auto set = Draw().PrizeSet();
        if (includeSprites || std::ranges::none_of(set, [](auto& reward) { return IsCompanion(*reward); })) return set;
    }
    if (!m_boxRewards.empty()) Log::Error("Could not find a valid product (maybe they all contained sprites?)");
    return {};
}

bool PrizeBox::IsRewardable() const
{
    if (!m_backupBox) return true;
    auto vendor = Vendor::Instance();
    for (auto& outcome : m_boxRewards)
        for (auto& reward : outcome->PrizeSet())
            if (!vendor || !vendor->AreAllItemsRewardable(reward->ProductID())) return false;
    return true;
}

Ref<Reward> PrizeBox::GetRewardByIndex(int index) const
{
    if (index < 0 || size_t(index) >= m_boxRewards.size()) return nullptr;
    return m_boxRewards[size_t(index)]->Owner().Get<Reward>();
}

} // namespace Krell
