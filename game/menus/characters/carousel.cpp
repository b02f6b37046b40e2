/*
 * Lays out a list of elements as an endless strip, moves it with the finger or on its own, and
 * picks out one of them. OnFrame drives it: it calls Layout when the canvas has a new width, then
 * moves the elements by m_DragVelocity, which either fades out or carries the chosen element to
 * the centre. The drag handlers and Centre set that velocity, and its sign also tells
 * MoveCarouselElements at which end elements wrap round. A change of the list has to be followed
 * by Rearrange, since m_currentlySelected is an index into it.
 */
#include "game/menus/characters/carousel.h"
#include "engine/animation/clip_player.h"
#include "engine/app/time.h"
#include "game/menus/characters/character_content.h"
#include "game/menus/characters/character_select_page.h"
#include "game/menus/characters/character_selected_info.h"
#include "game/profile/characters/character_information.h"
#include "game/profile/characters/character_unlock_costs_binding.h"
#include "game/profile/characters/character_unlocks.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"

namespace Velox::UI {

DESCRIBE(Carousel, Component)
{
    MEMBERS(CarouselElements, DecellerationRate, CenteringSpeed, ElementPadding, SelectionAnimation,
            DeSelectionAnimation, UseSelectionAnims, OnCharacterSlotChanged, CenterOnCharacter, UpdatePurchaseStatus,
            UpdateLockedStatus)
    READONLY(NumElements, NumElements)
}
DESCRIBE(CharacterSelectionButton, Component)
{
    MEMBERS(m_character, m_onTeamAdded, m_onTeamRemoved, OnClick, OnTeamAdded, OnTeamRemoved)
}
DESCRIBE(SpriteSelectionButton, Component) { MEMBERS(OnClick) }
DESCRIBE(SpriteCarousel, Carousel)
{
    MEMBERS(SpriteButtonTemplate, FillCarouselWithAllSprites, FillCarouselWithDurableSprites,
            FillCarouselWithConsumeableSprites, RefreshSpriteCarousel)
}

// --- the strip -------------------------------------------------------------------------------------------------------

Ref<Canvas> Carousel::RootCanvas() const
{
    Ref<Canvas> root;
    // The search starts again from the parent of each canvas found, so the last one kept is the
    // outermost. Without a canvas the result is null, and OnFrame and OnDrag then do nothing.
    for (auto canvas = GetAbove<Canvas>(); canvas;) {
        root = canvas;
        auto parent = canvas->Owner().Parent();
        canvas = parent ? parent->GetAbove<Canvas>() : nullptr;
    }
    return root;
}

static float WorldWidth(const SceneObject& object)
{
    if (!object.GetRect()) return 0;
    auto corners = object.GetRect()->WorldCorners();
    // The extremes of all four corners give a positive width for a turned or mirrored rectangle
    // too.
    auto [min, max] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    return max - min;
}

Ref<SceneObject> Carousel::GetElement(int index) const
{
    return index >= 0 && index < NumElements() ? CarouselElements[size_t(index)] : nullptr;
}

void Carousel::Rearrange()
{
    // Width 0 makes OnFrame call Layout once the canvas has a width, and makes Layout treat the
    // strip as new. The index goes because it pointed into the old list.
    m_viewWidth = 0;
    m_currentlySelected = -1;
    m_DragVelocity = 0;
    m_CenteringSelectedTile = false;
}

int Carousel::InTheMiddle() const
{
    // During a glide its target counts, though another element may be nearer. Otherwise, with the
    // strip's object at 0 and elements at -120, 40 and 200, the answer is 1; of two equally near
    // the first wins.
    if (m_CenteringSelectedTile) return m_currentlySelected;
    auto distance = [&](auto& element) { return std::abs(element->Position().x - Owner().Position().x); };
    return int(std::ranges::min_element(CarouselElements, {}, distance) - CarouselElements.begin());
}

// As wide as the view and one element more, so that elements come and go out of sight.
void Carousel::Layout(const Canvas& canvas)
{
    bool isNew = m_viewWidth <= 0;
    // Has to be asked before the loop below moves the elements.
    int middle = isNew ? m_currentlySelected : InTheMiddle();
    m_viewWidth = WorldWidth(canvas.Owner());
    m_elementsWidth = m_viewWidth;
    int count = NumElements();
    if (count == 0) return;
    // A view of 1000 with four elements gives a strip of 1250 and a step of 312.5. If the elements
    // are 300 wide with a padding of 20, they need 1280, which is more, so the step becomes 320
    // and nothing overlaps.
    m_elementsWidth += m_elementsWidth / float(count);
    Vector3 at = Owner().Position();
    float start = canvas.Owner().Position().x - m_viewWidth / 2;
    float needed = (WorldWidth(*CarouselElements[0]) + ElementPadding) * float(count);
    if (needed > m_elementsWidth) {
        m_elementsWidth = needed;
        start = at.x - m_elementsWidth / 2;
    }
    for (int i = 0; i < count; ++i) {
        auto& element = *CarouselElements[size_t(i)];
        element.SetPosition({start + float(i) * m_elementsWidth / float(count), at.y, at.z});
        // A later layout finds the player in place and adds no second one.
        if (!SelectionAnimation || !DeSelectionAnimation || element.Get<ClipPlayer>()) continue;
        auto& player = element.Add<ClipPlayer>();
        player.unscaled = true;
        player.Add(SelectionAnimation, std::string(selectAnimName));
        player.Add(DeSelectionAnimation, std::string(deselectAnimName));
    }
    // Negative only for a new strip in which nobody was chosen; it stays where the loop put it.
    if (middle < 0) return;
    if (isNew && UseSelectionAnims) Play(middle, selectAnimName); // chosen before there was a place for it
    // At once: nobody has seen it elsewhere, or the window has another size and who was looked at stays there.
    m_DragVelocity = at.x - CarouselElements[size_t(middle)]->Position().x;
    // The velocity is set just before because its sign decides at which end elements wrap, and
    // cleared just after so that the strip does not run on.
    MoveCarouselElements(m_DragVelocity);
    m_DragVelocity = 0;
    m_CenteringSelectedTile = false;
}

void Carousel::MoveCarouselElements(float distance)
{
    // An element that passes the end comes back one strip width away: with a width of 1250 around
    // 0, one at 620 moved by 10 passes 625 and lands at -620. The end is chosen by m_DragVelocity,
    // not by distance, so callers set the velocity first; at 0 nothing wraps. One width is taken
    // off at most, so distance has to stay below the strip's width.
    Vector3 centre = Owner().Position();
    for (auto& element : CarouselElements) {
        Vector3 at = element->Position();
        at.x += distance;
        if (m_DragVelocity > 0 && at.x >= centre.x + m_elementsWidth / 2) at.x -= m_elementsWidth;
        if (m_DragVelocity < 0 && at.x <= centre.x - m_elementsWidth / 2) at.x += m_elementsWidth;
        element->SetPosition(at);
    }
}

void Carousel::OnFrame()
{
    auto canvas = RootCanvas();
    if (!canvas || CarouselElements.empty()) return;
    // Layout stores the very width compared here, so it runs once for each new size. While the
    // canvas measures 0, a strip that was reset keeps waiting.
    if (m_viewWidth != WorldWidth(canvas->Owner())) Layout(*canvas);
    // OnDrag does the moving now; the velocity is kept for the release.
    if (IsDragging) return;
    if (m_DragVelocity != 0) MoveCarouselElements(m_DragVelocity);
    if (!m_CenteringSelectedTile) {
        // At a rate of 0.3 a velocity of 1 goes to 0.7, 0.4, 0.1 and then 0; the sign keeps the
        // direction.
        m_DragVelocity = std::copysign(std::max(0.f, std::abs(m_DragVelocity) - DecellerationRate), m_DragVelocity);
        return;
    }
    float left = Owner().Position().x - CarouselElements[size_t(m_currentlySelected)]->Position().x;
    // Arrived means at the centre or past it in the direction of travel. If rounding leaves an
    // element 0.1 short at a velocity of -20, the next frame takes it to -19.9; left is then 19.9,
    // and the last move puts it on the centre within the same frame.
    bool arrived = m_DragVelocity < 0 ? left >= 0 : left <= 0;
    if (m_DragVelocity != 0 && !arrived) return;
    m_CenteringSelectedTile = false;
    m_DragVelocity = 0;
    MoveCarouselElements(left);
}

// --- the finger ------------------------------------------------------------------------------------------------------

void Carousel::OnDragBegin(PointerEvent&)
{
    IsDragging = true;
    // No movement yet: the first one is not mistaken for a repeat from the last drag, and a
    // release without any counts as rest.
    m_prevDragFrame = 0;
}

void Carousel::OnDrag(PointerEvent& event)
{
    auto canvas = RootCanvas();
    if (!canvas) return;
    // Subtracting the converted origin removes the canvas's own offset and leaves a distance in
    // world units.
    float delta = canvas->ToWorld(event.delta).x - canvas->ToWorld({}).x;
    int64_t frame = int64_t(Time::Frame());
    if (delta == m_prevDelta && frame == m_prevDragFrame) return; // the same movement, told twice
    m_prevDelta = m_DragVelocity = delta;
    m_prevDragFrame = frame;
    MoveCarouselElements(delta);
}

void Carousel::OnDragEnd(PointerEvent&)
{
    IsDragging = false;
    // The drag has moved the target, so the glide is worked out anew from here. Without a glide, a
    // release three frames after the last movement still lets the strip run on; after four it
    // stops.
    if (m_CenteringSelectedTile)
        Centre(m_currentlySelected);
    else if (int64_t(Time::Frame()) - m_prevDragFrame > 3) // the finger had come to rest
        m_DragVelocity = 0;
}

// --- choosing --------------------------------------------------------------------------------------------------------

void Carousel::Centre(int element)
{
    m_currentlySelected = element;
    // An element 200 to the right gets a velocity of -20 when CenteringSpeed is 10. Values below 1
    // count as 1, which rules out a division by 0 and covers the way in one frame.
    m_DragVelocity =
        (Owner().Position().x - CarouselElements[size_t(element)]->Position().x) / std::max(1.f, CenteringSpeed);
    m_CenteringSelectedTile = m_DragVelocity != 0;
}

void Carousel::Play(int element, std::string_view clip)
{
    // An index of -1 or an element without a player is passed over, so callers need not check.
    auto object = GetElement(element);
    if (auto player = object ? object->Get<ClipPlayer>() : nullptr) player->Play(clip);
}

void Carousel::SetCarouselElementSelected(Ref<SceneObject> element)
{
    // Comes first, while m_currentlySelected still names the old element; Centre overwrites it
    // below.
    if (DeSelectionAnimation && UseSelectionAnims) Play(m_currentlySelected, deselectAnimName);
    if (!SelectionAnimation || !UseSelectionAnims || !element) return;
    for (int i = 0; i < NumElements(); ++i)
        if (element->IsBelow(*CarouselElements[size_t(i)])) {
            Play(i, selectAnimName);
            Centre(i);
        }
}

static Ref<CharacterSelectionButton> ButtonOf(const SceneObject& element)
{
    return element.GetBelow<CharacterSelectionButton>(true);
}

void Carousel::OnCharacterSlotChanged(CharacterDefines::Type character)
{
    for (auto& element : CarouselElements)
        if (auto button = ButtonOf(*element); button && button->GetCharacter() == character) {
            SetCarouselElementSelected(element);
            return;
        }
}

void Carousel::CenterOnCharacter(CharacterDefines::Type character)
{
    for (int i = 0; i < NumElements(); ++i)
        if (auto button = ButtonOf(*CarouselElements[size_t(i)]); button && button->GetCharacter() == character) {
            // Layout reads the index set here, so a strip that has no places yet opens with this
            // character in the middle.
            Centre(i);
            return;
        }
}

// --- who can be chosen -----------------------------------------------------------------------------------------------

static int UnlockLevel(CharacterDefines::Type character)
{
    auto record = CharacterDefines::GetCharacterInfo(character);
    return record ? record->m_unlocksAtLevel : 0;
}
static int PlayerLevel()
{
    auto profile = PlayerState::Instance();
    return profile ? profile->GetXPLevel() : 0;
}

void Carousel::UpdatePurchaseStatus()
{
    for (auto& element : CarouselElements) {
        auto button = ButtonOf(*element);
        if (!button) continue;
        auto character = button->GetCharacter();
        int unlockLevel = UnlockLevel(character), level = PlayerLevel(),
            cost = CharacterUnLocks::GetCharacterCost(character);
        bool unlocked = CharacterUnLocks::GetIsUnlocked(character);
        if (auto costs = element->GetBelow<CharacterUnlockCostsBinding>(true)) {
            costs->PurchaseCost = std::to_string(cost);
            costs->LevelUnlockedAt = std::to_string(unlockLevel);
            // With an unlock level of 5, a player at level 3 sees the lock; at level 5 it goes,
            // but the price stays until the character is unlocked.
            costs->SetIsLocked(!unlocked && level < unlockLevel);
            costs->PurchaseGroupEnable = !unlocked;
        }
    }
}

void Carousel::UpdateLockedStatus()
{
    for (auto& element : CarouselElements) {
        auto button = ButtonOf(*element);
        auto content = element->GetBelow<CharacterSpecificContent>(true);
        if (button && content) content->Lock(!CharacterUnLocks::GetIsUnlocked(button->GetCharacter()));
    }
}

void CharacterSelectionButton::OnClick()
{
    if (CharacterUnLocks::GetIsUnlocked(m_character)) {
        if (auto page = Content::CharacterSelectPage::Instance()) page->AddToCurrentSlot(m_character);
        // The button may lie deep inside an element; SetCarouselElementSelected looks for the
        // element above it.
        if (auto carousel = GetAbove<Carousel>()) carousel->SetCarouselElementSelected(&Owner());
        return;
    }
    // Told first, so that it already names this character when the dialog opens. A player exactly
    // at the unlock level gets the sale dialog, one level less the locked one.
    if (auto info = CharacterSelectedInfo::Instance()) info->SelectedCharacter(m_character);
    bool isForSale = PlayerLevel() >= UnlockLevel(m_character);
    DialogSystem::Instance().ShowPage(isForSale ? DialogPageIdentifier::character_select_info
                                                : DialogPageIdentifier::character_locked_info);
}

void CharacterSelectionButton::SetTeamState(TeamState state)
{
    // The page reports the state after each change of the team, and repeats must not fire the
    // calls again. The first report differs from Uninitialised and so gets through.
    if (m_teamState == state) return;
    m_teamState = state;
    (state == TeamState::InTeam ? m_onTeamAdded : m_onTeamRemoved).Fire();
}

// --- companions ------------------------------------------------------------------------------------------------------

void SpriteCarousel::Fill(SpriteCarouselFilter filter)
{
    m_currentFilter = filter;
    RefreshSpriteCarousel();
}

void SpriteCarousel::RefreshSpriteCarousel()
{
    if (!SpriteButtonTemplate) return;
    for (auto& element : CarouselElements) {
        if (element) element->SetActive(false);
        Destroy(element);
    }
    CarouselElements.clear();
    // Done before the profile is looked up, so that the strip is also reset when it stays empty.
    Rearrange();
    auto profile = PlayerState::Instance();
    if (!profile) return;
    std::vector<SpriteDefinition> shown; // each kind once, in the order in which the player got them
    for (auto& owned : (*profile)->SpriteInventoryState) {
        bool durable = owned.Sprite.Type == SpriteDefines::SpriteType::Durable;
        // For the consumeable filter the right side is false, so the sprites that are not durable
        // pass.
        bool wanted = m_currentFilter == SpriteCarouselFilter::AllSprites ||
                      durable == (m_currentFilter == SpriteCarouselFilter::DurableSprites);
        // An inventory of A, B, A gives two buttons, A and B.
        if (!wanted || std::ranges::find(shown, owned.Sprite) != shown.end()) continue;
        shown.push_back(owned.Sprite);
        auto& button = Copy(SpriteButtonTemplate, &Owner());
        if (auto selection = button.GetBelow<SpriteSelectionButton>(true)) selection->m_sprite = owned.Sprite;
        CarouselElements.push_back(&button);
    }
}

void SpriteCarousel::OnSpriteSlotChanged(const SpriteDefinition& sprite)
{
    for (auto& element : CarouselElements)
        if (auto button = element->GetBelow<SpriteSelectionButton>(true); button && button->m_sprite == sprite) {
            SetCarouselElementSelected(element);
            return;
        }
}

} // namespace Velox::UI
