// Notes for the export step that makes variants of objects. The game loads them and reads nothing from them.
#pragma once
#include "game/namespaces.h"

namespace Krell {

class MultiExporterMaterials : public Component {
    TYPE(MultiExporterMaterials)
public:
    std::string m_suffix;                                                        // behind the name of the variant
    std::vector<Asset<AssetObject>> m_originalMaterials, m_replacementMaterials; // by position
};

class MultiExporterObjects : public Component {
    TYPE(MultiExporterObjects)
public:
    std::string m_suffix;
};

} // namespace Krell
