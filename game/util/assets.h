// Assets: settings of which there is one for each type, found by the type's name. The owner makes a default when none
// is authored.
#pragma once
#include "engine/content/resources.h"
#include "game/namespaces.h"

namespace Krell {

struct Assets {
    static constexpr std::string_view AssetResourcePath = "Assets";

    // "Assets/Velox.Rings.Settings"
    template<class T> static std::string GetResourcePath()
    {
        return std::string(AssetResourcePath) + "/" + FullNameOf<T>();
    }
    template<class T> static Asset<T> Load() { return Resources::Load<T>(GetResourcePath<T>()); }
};

} // namespace Krell
