// SpriteBehaviourOverlay: tells that a companion has just helped. Shown with a CompanionFeedback.
#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/ui/gui_group.h"

namespace Krell {

class SpriteBehaviourOverlay : public OverlayPage {
    TYPE(SpriteBehaviourOverlay)
public:
    // The two numbers go into the text in this order: revives used, then the number at the start.
    void SetUpFreeReviveOverlay(Asset<Picture> image, Colour backgroundColour, int revivesUsed, int initialNumRevives);
    void SetUpRingsBankedOverlay(Asset<Picture> image, Colour backgroundColour, int numRingsBanked);

    void Show(const Value& parameters = {}) override;
    void OnCreate() override;

private:
    // Where both public variants meet. Widgets that aren't set are skipped.
    void SetUp(Asset<Picture> image, Colour backgroundColour, std::string text);
    // As it was at OnCreate; each background colour is multiplied with it.
    Colour m_initialBackgroundColour;
    Ref<Text> m_behaviourText;
    Ref<Image> m_spriteImage, m_backgroundImage;
};

} // namespace Krell
