/*
 * Fills the page with a picture, a text and a tinted background according to the deed it is shown
 * with, then lets the base page appear. Both kinds of help end in SetUp, which relies on the
 * background colour that OnCreate has kept.
 */
#include "game/runscreens/hud/sprite_behaviour_overlay.h"
#include "engine/base/format.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/views/companion_feedback.h"

namespace Krell {

DESCRIBE(SpriteBehaviourOverlay, OverlayPage) { MEMBERS(m_behaviourText, m_spriteImage, m_backgroundImage) }

void SpriteBehaviourOverlay::OnCreate()
{
    OverlayPage::OnCreate();
    // Kept once, before the first tint: SetUp overwrites the picture's own colour, so it can't be
    // read back from there later.
    if (m_backgroundImage) m_initialBackgroundColour = m_backgroundImage->colour;
}

void SpriteBehaviourOverlay::Show(const Value& parameters)
{
    // Without a CompanionFeedback the page still opens, with the contents it had before.
    if (auto* help = parameters.As<CompanionFeedback>()) {
        // Every deed other than Revived gets the text about banked rings.
        if (help->deed == CompanionFeedback::Deed::Revived)
            SetUpFreeReviveOverlay(help->image, help->background, help->count, help->of);
        else
            SetUpRingsBankedOverlay(help->image, help->background, help->count);
    }
    OverlayPage::Show(parameters);
}

void SpriteBehaviourOverlay::SetUpFreeReviveOverlay(Asset<Picture> image, Colour backgroundColour, int revivesUsed,
                                                    int initialNumRevives)
{
    SetUp(std::move(image), backgroundColour,
          TextOf(LanguageStringIdentifier::LABEL_SPRITE_REVIVE_FEEDBACK, revivesUsed, initialNumRevives));
}
void SpriteBehaviourOverlay::SetUpRingsBankedOverlay(Asset<Picture> image, Colour backgroundColour, int numRingsBanked)
{
    SetUp(std::move(image), backgroundColour,
          TextOf(LanguageStringIdentifier::LABEL_SPRITE_RINGS_BANKED_FEEDBACK, numRingsBanked));
}

void SpriteBehaviourOverlay::SetUp(Asset<Picture> image, Colour backgroundColour, std::string text)
{
    if (m_spriteImage) m_spriteImage->picture = std::move(image);
    if (m_behaviourText) m_behaviourText->text = std::move(text);
    // Multiplied with the kept colour and not the current one, or the tints of several showings
    // would pile up.
    if (m_backgroundImage) m_backgroundImage->colour = m_initialBackgroundColour * backgroundColour;
}

} // namespace Krell
