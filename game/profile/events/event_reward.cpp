#include "game/profile/events/event_reward.h"
#include "game/foundation/property_list.h"
#include "game/profile/events/event_limits.h"
#include "game/store/vendor.h"
#include "game/vaz/messages/event_messages.h"

namespace Krell {

std::string EventReward::GetReward(int index) const
{
    auto* prize = At(index);
    return prize ? prize->ProductId : Prize().ProductId;
}
int EventReward::GetRewardQuantity(int index) const
{
    auto* prize = At(index);
    return prize ? prize->Quantity : 0;
}

EventReward::Prize EventReward::GetTopPrize() const
{
    if (m_prizes.empty()) return {};
    auto* top = &m_prizes[0];
    int category = 0;
    auto vendor = Vendor::Instance();
    for (size_t i = 1; vendor && i < m_prizes.size(); ++i) {
        auto product = vendor->GetProduct(m_prizes[i].ProductId);
        if (!product || int(product->Category()) <= category) continue;
        category = int(product->Category());
        top = &m_prizes[i];
    }
    return *top;
}

EventReward EventReward::CreateFromServerData(const VJVazTypes::EventRewardDef& from)
{
    EventReward tier;
    tier.m_threshold = from.Threshold;
    for (auto& reward : EventLimits::First(from.RewardList, EventLimits::Prizes))
        tier.m_prizes.push_back({EventLimits::Short(reward.ProductId), reward.Quantity});
    return tier;
}

void EventReward::OnPropertyStoreSave(QXPropertyList& list, const std::string& prefix) const
{
    list.AddProperty(prefix + "Reward_Threshold", m_threshold);
    list.AddProperty(prefix + "Reward_NumRewards", NumRewards());
    for (int i = 0; i < NumRewards(); ++i) {
        list.AddProperty(prefix + "Reward_Type" + ToText(i), GetReward(i));
        list.AddProperty(prefix + "Reward_Quantity" + ToText(i), GetRewardQuantity(i));
    }
}

EventReward EventReward::OnPropertyStoreLoad(const QXPropertyList& list, const std::string& prefix)
{
    EventReward tier;
    tier.m_threshold = list.AsInt(prefix + "Reward_Threshold");
    int count = std::clamp(list.AsInt(prefix + "Reward_NumRewards"), 0, EventLimits::Prizes);
    for (int i = 0; i < count; ++i)
        tier.m_prizes.push_back({list.AsString(prefix + "Reward_Type" + ToText(i)).value_or(""),
                                 list.AsInt(prefix + "Reward_Quantity" + ToText(i))});
    return tier;
}

} // namespace Krell
