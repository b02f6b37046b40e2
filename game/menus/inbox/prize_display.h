// How a granted prize looks and what dialog belongs to it: for the inbox and the missions' page.
#pragma once
#include "game/menus/inbox/inbox_prize_icon.h"
#include "game/profile/inventory/prize_manager.h"

namespace Velox::UI::Content {

struct PrizeDisplay {
    explicit PrizeDisplay(const PrizeManager::PrizeLogItem& prize);
    PrizeDisplay(InboxPrizeIcon::Category vip, int hours) : type(vip), vipHours(hours) {}
    void ShowOn(InboxPrizeIcon& icon) const;
    bool HasDialog() const { return companion || character != CharacterDefines::Type::None || vipHours > 0; }
    void OpenDialog(bool wasVip) const; // after those that are there

    InboxPrizeIcon::Category type{};
    std::string text;
    Asset<Picture> picture;
    std::shared_ptr<SpriteInstance> companion;
    CharacterDefines::Type character{};
    int vipHours = 0;
};

} // namespace Velox::UI::Content
