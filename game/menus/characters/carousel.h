// Carousel: a strip of buttons without an end. It follows the finger, runs on when let go, and glides to the element
// that is chosen. Its object lies on a canvas; the elements stand below it and are placed side by side, in the world's
// units.
//
// Speeds are distances a frame: the strip moves with the frame rate.
#pragma once
#include "engine/animation/clip.h"
#include "engine/objects/callback_list.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer_event.h"
#include "game/foundation/character_defines.h"
#include "game/profile/companions/sprite_definition.h"
#include "game/ui/namespaces.h"

namespace Velox::UI {

class Carousel : public Component {
    TYPE(Carousel)
public:
    void OnCharacterSlotChanged(CharacterDefines::Type character); // selects it
    void CenterOnCharacter(CharacterDefines::Type character);      // without an animation
    // The element is given by itself or by anything below it. Does nothing without a selection clip.
    void SetCarouselElementSelected(Ref<SceneObject> element);
    // Prices and levels. Frees the characters that cost nothing once their level is reached.
    virtual void UpdatePurchaseStatus();
    virtual void UpdateLockedStatus();
    int NumElements() const { return int(CarouselElements.size()); }
    Ref<SceneObject> GetElement(int index) const; // none beyond the ends

    void OnFrame() override;
    void OnDragBegin(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent& event) override;
    void OnDisable() override { IsDragging = false; }

protected:
    void Rearrange(); // the elements are others now
    std::vector<Ref<SceneObject>> CarouselElements;

private:
    Ref<Canvas> RootCanvas() const;
    void Layout(const Canvas& canvas);
    int InTheMiddle() const;
    void MoveCarouselElements(float distance);
    void Centre(int element);
    void Play(int element, std::string_view clip);

    static constexpr std::string_view selectAnimName = "select", deselectAnimName = "deselect";

    float DecellerationRate = 0.3f; // speed lost in each frame
    float CenteringSpeed = 10;      // frames that it takes to glide to the centre
    float ElementPadding = 0;
    Asset<Clip> SelectionAnimation, DeSelectionAnimation;
    bool UseSelectionAnims = true;

    bool IsDragging = false, m_CenteringSelectedTile = false;
    float m_DragVelocity = 0, m_elementsWidth = 0;
    float m_viewWidth = 0; // that the elements were laid out for
    int m_currentlySelected = -1;
    float m_prevDelta = 0;
    int64_t m_prevDragFrame = 0;
};

// On a character's button: what a tap does.
class CharacterSelectionButton : public Component {
    TYPE(CharacterSelectionButton)
public:
    enum class TeamState { Uninitialised, InTeam, OutOfTeam };
    void OnClick(); // into the team, or to the dialog that tells what it takes
    CharacterDefines::Type GetCharacter() const { return m_character; }
    void OnTeamAdded() { SetTeamState(TeamState::InTeam); }
    void OnTeamRemoved() { SetTeamState(TeamState::OutOfTeam); }

private:
    void SetTeamState(TeamState state);
    CharacterDefines::Type m_character{};
    CallbackList m_onTeamAdded, m_onTeamRemoved;
    TeamState m_teamState = TeamState::Uninitialised;
};

class SpriteSelectionButton : public Component {
    TYPE(SpriteSelectionButton)
public:
    SpriteDefinition m_sprite;
    void OnClick() {}
};

// The same with the player's companions, a button for each that the filter lets through.
class SpriteCarousel : public Carousel {
    TYPE(SpriteCarousel)
public:
    enum class SpriteCarouselFilter { AllSprites, DurableSprites, ConsumeableSprites };
    void FillCarouselWithAllSprites() { Fill(SpriteCarouselFilter::AllSprites); }
    void FillCarouselWithDurableSprites() { Fill(SpriteCarouselFilter::DurableSprites); }
    void FillCarouselWithConsumeableSprites() { Fill(SpriteCarouselFilter::ConsumeableSprites); }
    void RefreshSpriteCarousel();
    void OnSpriteSlotChanged(const SpriteDefinition& sprite); // selects it

    void UpdatePurchaseStatus() override {}
    void OnEnable() override { RefreshSpriteCarousel(); }

private:
    void Fill(SpriteCarouselFilter filter);
    Asset<Template> SpriteButtonTemplate;
    SpriteCarouselFilter m_currentFilter = SpriteCarouselFilter::DurableSprites;
};
ENUM(SpriteCarousel::SpriteCarouselFilter, AllSprites, DurableSprites, ConsumeableSprites)

} // namespace Velox::UI
