// In every GameStart of the store edition a grown-up plays who has told his age and agreed to everything, and the app
// store is played by the test (app_store_answers.h). A test of consent itself says: options.settings["consented"] =
// "no"; somebody who wants no personal adverts: "no personal adverts".
#include "engine/app/app.h"
#include "engine/app/session.h"
#include "engine/device/device.h"
#include "engine/files/files.h"
#include "engine/json/json.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/platform.h"
#include "game/platform/compliance/compliance_manager.h"
#include "game/profile/state/player_state_writer.h"
#include "game/settings.h"
#include "tests/game/store/app_store_answers.h"
#include <gtest/gtest.h>

namespace Krell {
namespace {

class GrownUp : public Object { // tells his age as soon as there is a profile; those that come later are another's
    TYPE(GrownUp)
public:
    GrownUp()
    {
        for (auto* event : {"PlayerStateCreated", "InitialGameLoadComplete"})
            QXEventDispatch::RegisterInterest(event, this, QXEventDispatch::Priority::Lowest);
    }

private:
    void Event_PlayerStateCreated(PlayerStateWriter* writer) { writer->PlayerState().SetPlayersAge(30); }
    void Event_InitialGameLoadComplete() { QXEventDispatch::UnregisterAllInterests(this); }
};
DESCRIBE(GrownUp, Object) { PRIVATE_MEMBERS(Event_PlayerStateCreated, Event_InitialGameLoadComplete) }
Session<std::unique_ptr<GrownUp>> s_player;

void Agree()
{
    auto file = Files::Persistent() / "LegalPluginData.json";
    if (Files::Exists(file)) return;
    ComplianceManager::RequestAccessData record;
    record.m_playerAge = record.m_lastConsentedAge = record.m_lastConsentedAdAge = 30;
    record.m_lastConsentedLegalVersion = record.m_lastConsentedCountryVersion = 1;
    record.m_lastConsentedCountryCode = Device().region;
    record.m_lastConsentedAppVersion = Device().version;
    bool isPersonal = Settings::Text("consented") != "no personal adverts";
    record.m_adType = isPersonal ? ComplianceManager::AdType::Behavioural : ComplianceManager::AdType::Generic;
    ASSERT_TRUE(Files::WriteAtomic(file, ToJsonText(record)));
    *s_player = std::make_unique<GrownUp>();
}

const bool s_atStart = [] {
    App::OnStartup([] {
        bool isGameStart = Settings::Text("lessons") == "off"; // nobody else says so
        if (!isGameStart || Platform::IsVuzuzeVadirivi()) return;
        Store::Open();
        if (Settings::Text("consented") != "no") Agree();
    });
    return true;
}();

} // namespace
} // namespace Krell
