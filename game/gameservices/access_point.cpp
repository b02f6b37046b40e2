/*
 * Supplies the plug-in that the static calls are passed to: here one that logs why it can't serve
 * them.
 */
#include "game/gameservices/access_point.h"
#include "engine/app/session.h"
#include "engine/device/device.h"
#include "game/core/output.h"

namespace Ostrel::GameServices {

GameCenterAccessPointPlugin& GameCenterAccessPoint::Plugin()
{
    static Session<std::unique_ptr<GameCenterAccessPointPlugin>> s_plugin(
        []() -> std::unique_ptr<GameCenterAccessPointPlugin> {
            // The false means an error, not a warning, so the reason is logged when this is made
            // and again at each call.
            return std::make_unique<GameCenterAccessPointPluginUnsupported>(
                Format("GameCenter access point is not supported in platform {0}.", Device().platform), false);
        });
    return **s_plugin;
}

GameCenterAccessPointPluginUnsupported::GameCenterAccessPointPluginUnsupported(std::string unsupportedReason,
                                                                               bool warning)
    : m_unsupportedReason(std::move(unsupportedReason)), m_warning(warning)
{
    Log();
}
// The first argument is the condition for logging: with m_warning set nothing is logged.
void GameCenterAccessPointPluginUnsupported::Log() const { QXOutput::LogError(!m_warning, m_unsupportedReason); }

} // namespace Ostrel::GameServices
