#include "game/profile/inventory/daily_login_bonus.h"
#include "engine/base/number.h"
#include "game/profile/inventory/daily_login_bonus_manager.h"

namespace Krell {

DESCRIBE(DailyLoginBonus, Component) {}

void DailyLoginBonus::OnStart()
{
    std::string_view name = Owner().Name();
    auto line = name.find('_');
    auto order = line == name.npos ? std::nullopt : Parse<int32_t>(name.substr(line + 1));
    m_rewards = Owner().GetAll<Reward>();
    auto calendar = DailyLoginBonusManager::Instance();
    if (!order || m_rewards.empty() || !calendar) return;
    m_order = *order;
    calendar->Add(*this);
}

} // namespace Krell
