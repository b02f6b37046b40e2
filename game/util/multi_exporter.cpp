#include "game/util/multi_exporter.h"

namespace Krell {

DESCRIBE(MultiExporterMaterials, engine::Component) { MEMBERS(m_suffix, m_originalMaterials, m_replacementMaterials) }

DESCRIBE(MultiExporterObjects, engine::Component) { MEMBERS(m_suffix) }

} // namespace Krell
