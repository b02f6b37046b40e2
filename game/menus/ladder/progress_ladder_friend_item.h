// ProgressLadderFriendItem: the marker of a player beside the ladder's bar: his picture with a small arrow.
#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/namespaces.h"

namespace Krell {

class ProgressLadderFriendItem : public Component {
    TYPE(ProgressLadderFriendItem)
public:
    int XP() const { return m_XP; }
    void SetXP(int xp) { m_XP = xp; }
    bool IsPlayer() const { return m_isPlayer; }

    void SetUserLabel(const std::string& name);
    void SetUserImage(const Asset<Picture>& picture); // none: keeps what it shows
    Asset<Picture> UserImage() const;
    void SetUserImageFrameColor(Colour colour);
    void ChangeParent(SceneObject* parent);
    void SetPositionRelativeToParent(Vector3 position); // of the point on the bar

private:
    int m_XP = 0;
    bool m_isPlayer = false;
    Ref<SceneObject> m_userImageObject, m_userImageFrame, m_userImageArrow;
    Ref<Text> m_userNameText;
    Vector3 m_offsetFromProgressBar{-50, 0, 0};
};

} // namespace Krell
