// Notes for the export step that makes variants of objects. The game loads them and reads nothing from them.
#pragma once
#include "engine/objects/component.h"

namespace Krell {

class MultiExporterMaterials : public engine::Component {
    TYPE(MultiExporterMaterials)
public:
    std::string m_suffix; // behind the name of the variant
    std::vector<engine::Asset<engine::AssetObject>> m_originalMaterials, m_replacementMaterials; // by position
};

class MultiExporterObjects : public engine::Component {
    TYPE(MultiExporterObjects)
public:
    std::string m_suffix;
};

} // namespace Krell
