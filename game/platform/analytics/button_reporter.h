// ButtonReporter: tells analytics that a button was pressed, under the name that content gives it.
#pragma once
#include "game/core/crc32.h"
#include "game/platform/advert_types.h"
#include "game/platform/analytics/analytics_reason.h"

namespace OstrelProject {
using Krell::AdBannerPlacement, Krell::AdFullscreenPlacement, Krell::AnalyticsReason, Ostrel::EnumToString;

// Each member's value is the hash of its name.
#define BUTTONS                                                                                                        \
    EmailRegistrationLandingMenu, OfferwallLandingMenu, OfferwallStoreBackoutDialog, OfferwallStoreMenu,               \
        StoreInfoOverlay, StoreLandingMenu
#define BUTTON_(name) name = Ostrel::QXCRC32::GenerateInt(#name),
enum class ButtonAnalyticsID : int32_t { None = 0, FOR_EACH(BUTTON_, BUTTONS) };
#undef BUTTON_
ENUM(ButtonAnalyticsID, None, BUTTONS)
#undef BUTTONS

struct OstrelEnumExtensions {
    // The member's name. A placement that is no member gives the empty text, another value "0x" and eight digits.
    static std::string_view GetString(AdBannerPlacement value) { return engine::NameOf(value); }
    static std::string_view GetString(AdFullscreenPlacement value) { return engine::NameOf(value); }
    static std::string_view GetString(AnalyticsReason value) { return EnumToString(value, 8); }
    static std::string_view GetString(ButtonAnalyticsID value) { return EnumToString(value, 8); }
};

class ButtonReporter : public engine::Component {
    TYPE(ButtonReporter)
public:
    void Action_ReportClick() { Report(); }
    void Report() const;

private:
    ButtonAnalyticsID m_buttonAnalyticsID{};
};

} // namespace OstrelProject
