#include "game/menus/inbox/inbox_prize_icon.h"
#include "game/foundation/event_dispatch.h"

namespace Velox::UI::Content {

DESCRIBE(InboxPrizeIcon, Component)
{
    MEMBERS(CustomSprite, PrizeType, PrizeText, m_goldRingIcon, m_garnetRingIcon, m_customIcon, m_customImage, m_xpIcon,
            m_vipIcon, m_prizeLabel, Refresh)
}

Ref<SceneObject> InboxPrizeIcon::IconOf(Category type)
{
    switch (type) {
    case Category::XP: return m_xpIcon;
    case Category::GoldRing: return m_goldRingIcon;
    case Category::GarnetRing: return m_garnetRingIcon;
    case Category::Sprite:
    case Category::Character: return m_customIcon;
    case Category::VIP: return m_vipIcon;
    default: return nullptr;
    }
}

void InboxPrizeIcon::Refresh()
{
    for (auto& icon : {m_goldRingIcon, m_garnetRingIcon, m_customIcon, m_xpIcon, m_vipIcon})
        if (icon) icon->SetActive(false);
    auto icon = IconOf(PrizeType);
    if (!icon) return;
    if (icon == m_customIcon && m_customImage) m_customImage->picture = CustomSprite;
    ActivateAndSetLabel(*icon, PrizeText);
}

void InboxPrizeIcon::ActivateAndSetLabel(SceneObject& icon, const std::string& text)
{
    icon.SetActive(true);
    if (m_prizeLabel) m_prizeLabel->text = text;
}

void InboxPrizeIcon::HoldXP()
{
    m_holdsXP = true;
    QXEventDispatch::GenerateEvent("OnPauseXP", true);
}
void InboxPrizeIcon::ReleaseXP()
{
    if (std::exchange(m_holdsXP, false)) QXEventDispatch::GenerateEvent("OnPauseXP", false);
}
void InboxPrizeIcon::OnEnable()
{
    if (PrizeType == Category::XP) ReleaseXP();
}

} // namespace Velox::UI::Content
