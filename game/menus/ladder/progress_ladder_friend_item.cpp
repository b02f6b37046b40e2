#include "game/menus/ladder/progress_ladder_friend_item.h"
#include "game/util/string_extensions.h"

namespace Krell {

DESCRIBE(ProgressLadderFriendItem, Component)
{
    MEMBERS(m_isPlayer, m_userImageObject, m_userImageFrame, m_userImageArrow, m_userNameText, m_offsetFromProgressBar)
    PROPERTY(XP, XP, SetXP)
}

static Ref<Image> ImageOf(const Ref<SceneObject>& object) { return object ? object->Get<Image>() : nullptr; }

void ProgressLadderFriendItem::SetUserLabel(const std::string& name)
{
    constexpr int kRoom = 8;
    if (m_userNameText) m_userNameText->text = StringExtensions::Shortened(name, kRoom);
}

void ProgressLadderFriendItem::SetUserImage(const Asset<Picture>& picture)
{
    auto image = ImageOf(m_userImageObject);
    if (!image || !picture) return;
    image->picture = picture;
    image->colour = Colour(); // the one that stood for him was a silhouette
}
Asset<Picture> ProgressLadderFriendItem::UserImage() const
{
    auto image = ImageOf(m_userImageObject);
    return image ? image->picture : nullptr;
}

void ProgressLadderFriendItem::SetUserImageFrameColor(Colour colour)
{
    auto frame = ImageOf(m_userImageFrame), arrow = ImageOf(m_userImageArrow);
    if (!frame || !arrow) return;
    frame->colour = arrow->colour = colour;
}

void ProgressLadderFriendItem::ChangeParent(SceneObject* parent)
{
    if (!parent) return;
    if (Owner().Parent() != parent) Owner().SetParent(parent, false);
    Owner().SetLocalScale({1, 1, 1});
}

void ProgressLadderFriendItem::SetPositionRelativeToParent(Vector3 position)
{
    Owner().SetLocalPosition(position + m_offsetFromProgressBar);
}

} // namespace Krell
