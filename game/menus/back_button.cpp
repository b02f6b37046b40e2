#include "game/menus/back_button.h"
#include "engine/app/app.h"
#include "engine/base/text.h"
#include "engine/input/input.h"
#include "engine/ui/widget.h"
#include "game/foundation/language_string_identifier.h"
#include "game/run/pause_system.h"
#include "game/track/runner_view.h"
#include "game/track/track_segment.h"
#include "game/ui/general_information_helper.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/views/flow_view.h"

namespace Krell {

DESCRIBE(AndroidBackButtonTrigger, Component) {}
DESCRIBE(AndroidBackButtonManager, SingletonComponent) {}

// --- the key ---------------------------------------------------------------------------------------------------------

static Session<std::vector<Ref<AndroidBackButtonTrigger>>> s_triggers; // in order of registration

void AndroidBackButtonManager::Register(AndroidBackButtonTrigger& trigger) { s_triggers->push_back(&trigger); }
void AndroidBackButtonManager::Unregister(AndroidBackButtonTrigger& trigger)
{
    std::erase_if(*s_triggers, [&](auto& entry) { return !entry || entry == &trigger; });
}

void AndroidBackButtonManager::OnFrame()
{
    if (!Input::WentDown(Key::Escape)) return;
    if (OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::purchase_blocker)) return; // the app store has the word
    auto triggers = *s_triggers;
    for (auto& trigger : triggers)
        if (trigger && trigger->IsActiveAndEnabled() && trigger->Process()) return;
}

void AndroidBackButtonTrigger::OnCreate() { AndroidBackButtonManager::Register(*this); }
void AndroidBackButtonTrigger::OnDestroy() { AndroidBackButtonManager::Unregister(*this); }

// --- answers ---------------------------------------------------------------------------------------------------------

bool AndroidBackButtonTrigger::TryToClose(SceneObject& object)
{
    Ref<Button> negative, okay;
    for (auto& button : object.GetAllBelow<Button>()) {
        if (!button->IsInteractable()) continue;
        std::string name = ToLower(button->Owner().Name());
        if (Contains(name, "close") || Contains(name, "cancel")) {
            button->Press();
            return true;
        }
        if (Contains(name, "negative")) negative = button;
        if (Contains(name, "okay")) okay = button;
    }
    auto last = negative ? negative : okay;
    if (last) last->Press();
    return bool(last);
}

bool AndroidBackButtonTrigger::Process()
{
    auto group = Get<CanvasGroup>();
    if (group && !group->interactable) return false;
    auto overlay = Get<OverlayPage>();
    if ((overlay && overlay->Target() == OverlayPage::OverlayTarget::Background) || Owner().Name() == "Debug Display")
        return false;
    if (!DialogSystem::Instance().Empty()) {
        if (!Get<DialogPage>()) return false;
        TryToClose(Owner());
        return true;
    }

    auto& menus = MenuSystem::Instance();
    auto current = menus.CurrentPage();
    auto pause = PauseSystem::Instance();
    if (current && current->Identifier() == "pause" && pause && pause->IsPaused()) {
        pause->RequestUnpause();
        return true;
    }
    if (current && menus.CanMoveBack() && menus.CanLeaveCurrentPage()) {
        if (TryToClose(current->Owner())) return false;
        menus.MoveToPreviousPage();
        return true;
    }
    if (overlay) {
        auto back = Owner().GetBelow<OpenPreviousMenuPage>();
        bool leads = back && (menus.CanMoveBack() || back->GetDefaultPage() != MenuPageIdentifier::None);
        if (leads && !TryToClose(Owner())) {
            back->OpenPage();
            return true;
        }
    } else if (current && TryToClose(current->Owner()))
        return true;

    if (current && current->Identifier() == "splash") {
        AskToLeave();
        return true;
    }
    if (pause && FlowView::Current().IsRunInProgress() && !pause->IsPaused()) {
        auto runner = RunnerView::Current();
        auto segment = runner ? runner->CurrentSegment() : nullptr;
        bool isInTunnel = segment && segment->m_type == TrackSegment::Type::Tunnel;
        pause->RequestPause(!isInTunnel); // no way out in a tunnel: the team is being swapped
        return true;
    }
    return false;
}

void AndroidBackButtonTrigger::AskToLeave()
{
    using Text = LanguageStringIdentifier;
    GeneralInformationProperties properties;
    properties.m_titleID = Text::LEAVE_APPLICATION_TITLE;
    properties.m_informationLabelID = Text::LEAVE_APPLICATION_CONFIRMATION;
    properties.m_positiveButtonLabelID = Text::LEAVE_APPLICATION_ACCEPT;
    properties.m_negativeButtonLabelID = Text::LEAVE_APPLICATION_REFUSE;
    properties.m_confirmationCallback = [] { App::Quit(); };
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(properties, false);
}

} // namespace Krell
