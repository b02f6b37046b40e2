#include "game/core/app_rating.h"
#include "engine/app/session.h"
#include "engine/base/format.h"
#include "engine/device/device.h"
#include "game/core/output.h"

namespace Ostrel {

AppRatingPluginUnsupported::AppRatingPluginUnsupported(std::string unsupportedReason, bool warning)
    : m_unsupportedReason(std::move(unsupportedReason)), m_warning(warning)
{
    Log();
}
void AppRatingPluginUnsupported::Log() const
{
    if (!m_warning) QXOutput::LogError(m_unsupportedReason);
}

void AppRating::RequestReview()
{
    static Session<std::unique_ptr<AppRatingPlugin>> s_appRatingPlugin([]() -> std::unique_ptr<AppRatingPlugin> {
        auto reason = Format("App Rating is not supported in platform {0}.", Device().platform);
        return std::make_unique<AppRatingPluginUnsupported>(reason, true);
    });
    (*s_appRatingPlugin)->RequestReview();
}

} // namespace Ostrel
