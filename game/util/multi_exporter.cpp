/*
 * Lists by name the fields that belong to each component's engine description.
 */
#include "game/util/multi_exporter.h"

namespace Krell {

DESCRIBE(MultiExporterMaterials, Component) { MEMBERS(m_suffix, m_originalMaterials, m_replacementMaterials) }

DESCRIBE(MultiExporterObjects, Component) { MEMBERS(m_suffix) }

} // namespace Krell
