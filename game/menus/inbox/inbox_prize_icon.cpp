#include "game/menus/inbox/inbox_prize_icon.h"
#include "game/foundation/event_dispatch.h"

namespace Velox::UI::Content {

DESCRIBE(PrizeIconController, Component)
{
    MEMBERS(m_goldRingIcon, m_garnetRingIcon, m_xpIcon, m_vipIcon, RefreshImageWithType)
}
DESCRIBE(InboxPrizeIcon, PrizeIconController)
{
    MEMBERS(CustomSprite, PrizeType, PrizeText, m_customIcon, m_customImage, m_prizeLabel, Refresh)
}

void PrizeIconController::RefreshImageWithType(Category type)
{
    const std::pair<Category, Ref<SceneObject>> icons[] = {{Category::XP, m_xpIcon},
                                                           {Category::GoldRing, m_goldRingIcon},
                                                           {Category::GarnetRing, m_garnetRingIcon},
                                                           {Category::VIP, m_vipIcon}};
    if (!std::ranges::all_of(icons, [](auto& icon) { return bool(icon.second); })) return;
    for (auto& [category, icon] : icons) icon->SetActive(category == type);
}

void InboxPrizeIcon::Refresh()
{
    bool isCustom = PrizeType == Category::Sprite || PrizeType == Category::Character;
    RefreshImageWithType(PrizeType);
    if (m_customIcon) m_customIcon->SetActive(isCustom);
    if (m_customImage && isCustom) m_customImage->picture = CustomSprite;
    bool isShown = PrizeType != Category::PrizeBox && PrizeType != Category::InGameProduct; // the others have no icon
    if (m_prizeLabel) m_prizeLabel->text = isShown ? PrizeText : "";
}

void InboxPrizeIcon::HoldXP()
{
    if (!std::exchange(m_holdsXP, true)) QXEventDispatch::GenerateEvent("OnPauseXP", true);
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
