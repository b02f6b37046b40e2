#include "game/run/presentation/render_quality.h"
#include "engine/render/render_settings.h"
#include "game/foundation/device_classes.h"

namespace Krell {

DESCRIBE(SupportedShaderLOD, Component) { PRIVATE_MEMBERS(m_shaderLods) }
DESCRIBE(HiResMaterialLoader, Component) {}
DESCRIBE(facecamera, Component) {}

Routine SupportedShaderLOD::Apply()
{
    co_await SupportedDevices::WaitOnInstance();
    auto device = size_t(SupportedDevices::getCurrentDeviceType());
    if (device < m_shaderLods.size()) Rendering().maximumShaderDetail = m_shaderLods[device];
}

} // namespace Krell
