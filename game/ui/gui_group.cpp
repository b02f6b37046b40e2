#include "game/ui/gui_group.h"
#include "engine/app/app.h"
#include "engine/app/session.h"
#include "engine/input/input.h"
#include "game/foundation/event_dispatch.h"
#include "game/ui/gui_list.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_registry.h"
#include "game/ui/page_systems.h"
#include "game/ui/transitions.h"
#include "game/util/names.h"

namespace Krell {

DESCRIBE(GuiGroup, Component)
{
    MEMBERS(m_onShow, m_onShowComplete, m_onHide, m_onHideComplete, m_objectsToActivate, m_showDuration, m_hideDuration,
            m_immediatelyInteractable, Show, Hide, Close, SetInteractable, SetObjectsActive)
    READONLY(IsShowing, IsShowing)
    READONLY(IsHidden, IsHidden)
    READONLY(IsClosing, IsClosing)
    READONLY(IsTranstioning, IsTranstioning)
}
DESCRIBE(GuiPage, GuiGroup)
{
    MEMBERS(m_enableDisableBaseCanvas, m_identifier, m_pageTransitionDelay, m_namedReferences, m_onEditorLoad,
            m_onEditorSave)
}
DESCRIBE(MenuPage, GuiPage) { MEMBERS(m_fadeTransition) }
DESCRIBE(DialogPage, GuiPage) { MEMBERS(OnBack) }
DESCRIBE(OverlayPage, GuiPage)
{
    MEMBERS(m_overlayTarget, m_useFadeTransition, DialogSystemOpenedHandler, DialogSystemClosedHandler)
}
DESCRIBE(GuiPageCamera, Component) {}

// --- groups ----------------------------------------------------------------------------------------------------------

void GuiGroup::OnCreate() { m_canvasGroup = Get<CanvasGroup>(); }

void GuiGroup::SetInteractable(bool interactable)
{
    if (m_canvasGroup) m_canvasGroup->interactable = interactable;
}
void GuiGroup::SetObjectsActive(bool active)
{
    for (auto& object : m_objectsToActivate)
        if (object) object->SetActive(active);
}

void GuiGroup::Show(const Value&)
{
    m_state = State::Opening;
    StopRoutines();
    if (m_immediatelyInteractable) SetInteractable(true);
    SetObjectsActive(true);
    m_onShow.Fire();
    if (auto bloom = MenuBloomTransition::Instance()) bloom->FinishTransition();
    if (auto transition = GetTransition())
        transition->StartTransitionIn(this);
    else
        StartRoutine(WaitAndComplete(m_showDuration, true));
}

void GuiGroup::Hide()
{
    m_state = State::Closing;
    StopRoutines();
    m_onHide.Fire();
    SetInteractable(false);
    if (auto transition = GetTransition())
        transition->StartTransitionOut(this);
    else
        StartRoutine(WaitAndComplete(m_hideDuration, false));
}

Routine GuiGroup::WaitAndComplete(float seconds, bool shown)
{
    if (seconds > 0)
        co_await RealSeconds(seconds);
    else
        co_await NextFrame();
    if (shown)
        ShowComplete();
    else
        HideComplete();
}

void GuiGroup::ShowComplete()
{
    m_state = State::Showing;
    if (!m_immediatelyInteractable) SetInteractable(true);
    m_onShowComplete.Fire();
}
void GuiGroup::HideComplete()
{
    SetObjectsActive(false);
    m_onHideComplete.Fire();
    m_state = State::Hidden;
}

// --- pages -----------------------------------------------------------------------------------------------------------

void GuiPage::OnCreate()
{
    GuiGroup::OnCreate();
    m_canvas = Get<Canvas>();
    m_raycasters = Owner().GetAllBelow<RayCaster>(true);
    EnableRayCasters(false);
    // It knows menus and runs, so it stands on a higher floor.
    auto isTrigger = [](auto& component) { return component->GetType().Name() == "AndroidBackButtonTrigger"; };
    if (std::ranges::none_of(Owner().Components(), isTrigger)) Owner().Add("AndroidBackButtonTrigger");
}

void GuiPage::OnStart()
{
    GuiPageRegistry::RegisterGuiPage(*this);
    FindCamera();
}
void GuiPage::OnDestroy()
{
    GuiPageRegistry::UnregisterGuiPage(*this);
    QXEventDispatch::UnregisterAllInterests(this);
}

int32_t GuiPage::IdentifierValue() const { return GuiList::IdentifierToCRC(m_identifier); }

void GuiPage::FindCamera()
{
    if (m_canvas && !m_canvas->camera) StartRoutine(SearchCamera());
}
Routine GuiPage::SearchCamera()
{
    auto found = [this] { return bool(GuiPageCamera::GetCameraFromTag(CameraTagForCanvas())); };
    co_await Until(found);
    if (m_canvas) m_canvas->camera = GuiPageCamera::GetCameraFromTag(CameraTagForCanvas());
}

void GuiPage::EnableRayCasters(bool enable)
{
    for (auto& rayCaster : m_raycasters)
        if (rayCaster) rayCaster->SetEnabled(enable);
}

void GuiPage::Show(const Value& parameters)
{
    GuiGroup::Show(parameters);
    if (m_enableDisableBaseCanvas && m_canvas) m_canvas->SetEnabled(true);
    FindCamera(); // showing has ended the search that was under way
}

void GuiPage::ShowComplete()
{
    GuiGroup::ShowComplete();
    // The page may have been closed by what it told: then it takes no input while it fades.
    if (IsShowing()) EnableRayCasters(true);
}

void GuiPage::Hide()
{
    GuiGroup::Hide();
    EnableRayCasters(false);
    if (m_enableDisableBaseCanvas && m_canvas) m_canvas->SetEnabled(false);
}

void GuiPage::HideComplete()
{
    GuiGroup::HideComplete();
    StartRoutine(WaitForTransitionDelay());
}
Routine GuiPage::WaitForTransitionDelay()
{
    if (m_pageTransitionDelay != 0) co_await RealSeconds(m_pageTransitionDelay);
    OnPageTransitionDelayElapsed.FireForAll(*this);
}

Ref<SceneObject> GuiPage::GetNamedReference(std::string_view name) const
{
    if (!name.empty())
        for (auto& reference : m_namedReferences)
            if (reference.m_referenceName == name) return reference.m_referenceValue;
    return nullptr;
}

// --- menu pages ------------------------------------------------------------------------------------------------------

void MenuPage::Show(const Value& parameters)
{
    GuiPage::Show(parameters);
    if (IsImmediatelyInteractable() && !DialogSystem::Instance().Empty()) SetInteractable(false);
}

void MenuPage::ShowComplete()
{
    auto& dialogs = DialogSystem::Instance();
    m_dialogsOpened = dialogs.OnSystemOpened.Add([this] { SetInteractable(false); });
    // Another listener may have opened the next dialog already.
    m_dialogsClosed = dialogs.OnSystemClosed.Add([this] { SetInteractable(DialogSystem::Instance().Empty()); });
    GuiPage::ShowComplete();
    if (IsShowing()) SetInteractable(dialogs.Empty()); // one may have opened while the page appeared
}

void MenuPage::Hide()
{
    GuiPage::Hide();
    m_dialogsOpened.Cut();
    m_dialogsClosed.Cut();
    if (auto bloom = MenuBloomTransition::Instance(); bloom && m_fadeTransition)
        bloom->StartTransition(PageTransitionDelay(), false);
}

void MenuPage::Close()
{
    auto& menus = MenuSystem::Instance();
    if (menus.CanMoveBack())
        menus.MoveToPreviousPage();
    else
        menus.CloseAllPages();
}

static Ref<GuiPageTransition> Fade() { return FadeTransition::Instance(); }
Ref<GuiPageTransition> MenuPage::GetTransition() { return Fade(); }

// --- dialogs ---------------------------------------------------------------------------------------------------------

void DialogPage::Close() { DialogSystem::Instance().CloseCurrentPage(); }
Ref<GuiPageTransition> DialogPage::GetTransition() { return Fade(); }
void DialogPage::CheckBackUpdate()
{
    if (IsShowing() && Input::WentDown(Key::Escape)) OnBack();
}

// --- overlays --------------------------------------------------------------------------------------------------------

void OverlayPage::SetTarget(OverlayTarget target)
{
    if (target == m_overlayTarget) return;
    m_overlayTarget = target;
    static constexpr std::string_view layers[] = {LayerNames::BackgroundUI, LayerNames::MenuUI, LayerNames::DialogUI};
    Owner().SetLayerBelow(std::max(0, App::LayerByName(layers[int(target)])));
    if (auto canvas = Get<Canvas>()) canvas->camera = nullptr;
    FindCamera();
}
std::string_view OverlayPage::CameraTagForCanvas() const
{
    static constexpr std::string_view tags[] = {"Background Camera", "Menu Camera", "Dialog Camera"};
    return tags[int(m_overlayTarget)];
}
void OverlayPage::Close() { OverlaySystem::Instance().HidePage(this); }
Ref<GuiPageTransition> OverlayPage::GetTransition() { return m_useFadeTransition ? Fade() : nullptr; }

// --- cameras ---------------------------------------------------------------------------------------------------------

static Session<std::map<std::string, Ref<Camera>, std::less<>>> s_cameras;

Ref<Camera> GuiPageCamera::GetCameraFromTag(std::string_view tag)
{
    auto camera = s_cameras->find(tag);
    return camera == s_cameras->end() ? Ref<Camera>() : camera->second;
}
void GuiPageCamera::OnCreate()
{
    auto camera = Get<Camera>();
    if (!camera) return;
    auto& registered = (*s_cameras)[Owner().Tag()];
    if (registered)
        Destroy(Owner());
    else
        registered = camera; // also in place of one that has been destroyed
}

} // namespace Krell
