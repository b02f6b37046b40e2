// Looks of the immediate-mode GUI. A component that changes a style changes its own copy of the skin, never the asset.
#pragma once
#include "engine/maths/colour.h"
#include "engine/reflect/declare.h"
#include "engine/ui/layout.h"

namespace engine {

struct GuiStyle {
    std::string name;
    int fontSize = 14;
    bool wordWrap = false;
    bool richText = false; // <b>, and <color=name> with one of ten names
    Alignment alignment = Alignment::Left;
    float fixedWidth = 0, fixedHeight = 0; // 0: as large as what it holds
    Colour textColour;
    Colour background{0, 0, 0, 0};
    Padding padding{6, 6, 4, 4};
};
RECORD(GuiStyle, name, fontSize, wordWrap, richText, alignment, fixedWidth, fixedHeight, textColour, background,
       padding)

class GuiSkin final : public AssetObject {
    TYPE(GuiSkin)
public:
    GuiSkin();
    GuiSkin(const GuiSkin& other) : GuiSkin() { *this = other; }
    GuiSkin& operator=(const GuiSkin& other); // the styles

    GuiStyle box, label, button, toggle, textArea, window, horizontalSlider, horizontalSliderThumb, verticalScrollbar;
    std::vector<GuiStyle> customStyles;
    GuiStyle* FindStyle(std::string_view name); // of the custom ones; none when unknown
};

} // namespace engine
