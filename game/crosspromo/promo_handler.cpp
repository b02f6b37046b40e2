// KrellPromoHandler: what the promotions of other games ask of this one. The kids' edition has none; the others begin
// once the player has answered what may leave his device.
#include "engine/device/actions.h"
#include "game/crosspromo/promo.h"
#include "game/foundation/language.h"
#include "game/foundation/platform.h"
#include "game/foundation/time_display.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/views/tutorial_view.h"

namespace Krell {

// Answers the interface's two questions, whether the button and the view may appear, and writes
// the other events to the log. OpenStorePage is the one callback that also acts, by opening the
// link.
class KrellPromoHandler : public Component, public IKQXPromoHandler {
    TYPE(KrellPromoHandler)
public:
    bool CanShowLaunchButton() override
    {
        // The button has to wait until the player has finished the FTUE_Events phase of the
        // tutorial.
        return TutorialView::Current().IsPhaseComplete(TutorialView::Phase::FTUE_Events);
    }
    void OnShowLaunchButton(const KQXPromoAd& ad, int impressionNumber) override
    {
        Tell("OnShowLaunchButton: " + ad.Name + " (" + ToText(impressionNumber) + ")");
    }
    bool OnFullScreenViewRequestedFromLaunchButton(const KQXPromoAd&) override
    {
        Tell("OnFullScreenViewRequestedFromLaunchButton");
        return true;
    }
    void OnShowFullScreenView(const KQXPromoAd& ad) override { Tell("OnShowFullScreenView: " + ad.Name); }
    void OpenStorePage(const KQXPromoAd& ad) override
    {
        Tell("OpenStorePage: " + ad.Name);
        OpenLink(ad.StoreURL);
    }
    void OnCloseFullScreenView() override { Tell("OnCloseFullScreenView"); }

    void OnStart() override
    {
        // On this platform Begin isn't started, so Initialise isn't called from here.
        if (!Platform::IsVuzuzeVadirivi()) StartRoutine(Begin());
    }

private:
    static void Tell(const std::string& what) { Log::Write(LogType::Log, "LungePromoHandler: " + what); }
    Routine Begin();
};
DESCRIBE(KrellPromoHandler, Component) {}

// Looks once a frame whether access has been granted. Initialise stands behind the loop, so
// without consent it isn't reached, however long the game runs.
Routine KrellPromoHandler::Begin()
{
    while (!LungeLegalPlugin::AccessGranted()) co_await NextFrame();
    // DevelopmentMode and DebugOutput keep their default, false.
    KQXPromo::Configuration configuration;
    configuration.AppHandler = this;
    configuration.PersistentDataPath = Files::Persistent();
    // Without a language state LanguageId stays empty.
    if (auto language = QXLanguage::State()) configuration.LanguageId = language->GetExtension();
    configuration.AppVersion = VersionIdentifiers::Version();
    configuration.RouterPropertyName = "krell_router";
    KQXPromo::Initialise(std::move(configuration));
}

} // namespace Krell
