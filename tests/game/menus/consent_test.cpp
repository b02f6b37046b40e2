// What the player agrees to, what his age allows, and signing in.
#include "engine/bridge/bridge.h"
#include "engine/ui/widget.h"
#include "game/foundation/event_dispatch.h"
#include "game/menus/dialogs/facebook_reward.h"
#include "game/menus/dialogs/player_consent_dialog.h"
#include "game/menus/leaderboards/social_bar_controller.h"
#include "game/platform/compliance/age_limit_manager.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/profile/state/player_state_writer.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

void InStore(EngineOptions& options) { options.settings["edition"] = "store"; }

std::string OpenDialog()
{
    auto page = DialogSystem::Instance().CurrentPage();
    return page ? std::string(page->Identifier()) : "none";
}

struct Service : Component { // hears the answers, and moves on as a compliance service would
    TYPE(Service)
public:
    Ref<PlayerConsentDialog> dialog;
    int chosen = 0;

private:
    void Event_LegalConsentGiven() { dialog->SetState(PlayerConsentDialog::State::ImproveExperience); }
    void Event_LegalAdImprovementConsentRejected() { dialog->SetState(PlayerConsentDialog::State::AdStackSelection); }
    void Event_LegalAdTypeAccepted(ComplianceManager::AdType type) { chosen = int(type); }
};
DESCRIBE(Service, Component)
{
    PRIVATE_MEMBERS(Event_LegalConsentGiven, Event_LegalAdImprovementConsentRejected, Event_LegalAdTypeAccepted)
}

TEST(ConsentTest, SendsWhatItsSwitchesShow)
{
    GameStart start({}, InStore);
    start.UntilMenu("landing");
    auto& service = SceneObject::Create("service").Add<Service>();
    for (auto* event : {"LegalConsentGiven", "LegalAdImprovementConsentRejected", "LegalAdTypeAccepted"})
        QXEventDispatch::RegisterInterest(event, &service);
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::player_consent, PlayerConsentDialog::State::PrivacyTerms);
    start.loop.Frames(60);
    auto& page = DialogSystem::Instance().CurrentPage()->Owner();
    service.dialog = page.Get<PlayerConsentDialog>();
    auto press = [&](const char* path) { page.FindChild(std::string("Content/") + path)->Get<Widget>()->Press(); };

    press("Terms/Panel/Agree");
    press("Terms/Panel/Agree");
    start.loop.Frames(5);
    press("Experience/Panel/No"); // while its page is still coming in
    start.loop.Frames(5);
    EXPECT_FALSE(page.FindChild("Content/Terms")->IsActive()) << "a page that was left stands across the next ones";
    start.loop.Frames(60);
    EXPECT_FALSE(page.FindChild("Content/Experience")->IsActive());

    auto isOn = [&](const char* name) {
        return page.FindChild(std::string("Content/Adverts/Panel/Choice/") + name)->Get<Toggle>()->IsOn();
    };
    EXPECT_TRUE(isOn("Generic") && !isOn("Interest")) << "he has just refused the others";
    press("Adverts/Panel/Save");
    EXPECT_EQ(service.chosen, int(ComplianceManager::AdType::Generic));
    press("Adverts/Panel/Choice/Interest");
    EXPECT_TRUE(isOn("Interest") && !isOn("Generic"));
    press("Adverts/Panel/Save");
    EXPECT_EQ(service.chosen, int(ComplianceManager::AdType::Behavioural));
    service.dialog->SetState(PlayerConsentDialog::State::ImproveExperience);
    start.loop.Frames(60);
    press("Experience/Panel/No");
    start.loop.Frames(60);
    EXPECT_TRUE(isOn("Generic") && !isOn("Interest")) << "he has refused them again";
}

// A desktop knows no network. A phone's plug-in has one, and needn't know the question.
TEST(SignInTest, IsOfferedWhereSomebodyCan)
{
    for (bool isPhone : {false, true}) {
        GameStart start({}, InStore);
        if (isPhone)
            Bridge::Script("krell.plugin.QXSocialInterface", "CanSignIn",
                           [](auto&) -> NativeValue { throw BridgeError("There is no such method"); });
        start.UntilMenu("landing");
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::leaderboards);
        start.UntilMenu("leaderboards");
        auto bar = MenuSystem::Instance().CurrentPage()->Owner().GetBelow<SocialBarController>(true);
        std::set<std::string> panels;
        for (int second = 0; second < 40; ++second, start.loop.Frames(60))
            for (auto& panel : bar->Owner().Children())
                if (panel->IsActive()) panels.insert(panel->Name());
        EXPECT_EQ(panels, isPhone ? std::set<std::string>({"Code", "Facebook"}) : std::set<std::string>({"Code"}));
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::settings);
        start.UntilMenu("settings");
        auto list = MenuSystem::Instance().CurrentPage()->Owner().FindChild("Content/Panel/View/List");
        EXPECT_EQ(list->FindChild("Facebook")->IsActive(), isPhone);
    }
}

TEST(SignInTest, TellsWhenItFailsAndGivesThePrizeOnce)
{
    GameStart start({}, InStore);
    Bridge::Reply("krell.plugin.QXSocialInterface", "CanSignIn", true);
    start.UntilMenu("landing");
    Bridge::Post("WQPluginSocial", "OnLoginFail", "fb"); // nobody asked for it
    start.loop.Frames(60);
    EXPECT_EQ(OpenDialog(), "none");

    FacebookSignIn::Start();
    FacebookSignIn::Start();
    start.loop.Frames(60);
    EXPECT_EQ(OpenDialog(), "general_information");
    DialogSystem::Instance().CloseCurrentPage();
    start.loop.Frames(60);
    EXPECT_EQ(OpenDialog(), "none") << "one message is enough";

    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::settings);
    start.UntilMenu("settings");
    for (auto* expected : {"facebook_login_confirm", "none"}) {
        Bridge::Reply("krell.plugin.QXSocialInterface", "SocialAuthenticate", {});
        start.PressInMenu("Connect");
        Bridge::Post("WQPluginSocial", "OnLoginSuccess", "fb\n17\nAda");
        start.loop.Frames(120);
        EXPECT_EQ(WQPluginSocial::Me()->name, "Ada");
        EXPECT_EQ(OpenDialog(), expected);
        if (auto page = DialogSystem::Instance().CurrentPage())
            page->Owner().FindChild("Content/Panel/Title/Button_close")->Get<Button>()->Press();
        start.loop.Frames(60);
        start.PressInMenu("Connect"); // signs him out again
        EXPECT_FALSE(WQPluginSocial::IsSocialLoggedIn());
    }
}

} // namespace
} // namespace Krell
