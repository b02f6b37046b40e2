#include "engine/gui/skin.h"

namespace engine {

DESCRIBE(GuiSkin, AssetObject)
{
    MEMBERS(box, label, button, toggle, textArea, window, horizontalSlider, horizontalSliderThumb, verticalScrollbar,
            customStyles)
}

GuiSkin::GuiSkin()
{
    box.name = "box";
    box.background = {0, 0, 0, 0.45f};
    label.name = "label";
    label.padding = {2, 2, 2, 2};
    button.name = "button";
    button.alignment = Alignment::Centre;
    button.background = {0.25f, 0.32f, 0.42f, 0.95f};
    toggle.name = "toggle";
    textArea.name = "textArea";
    textArea.background = {0.05f, 0.07f, 0.1f, 0.8f};
    window.name = "window";
    window.alignment = Alignment::Centre;
    window.background = {0.1f, 0.13f, 0.18f, 0.92f};
    horizontalSlider.name = "horizontalSlider";
    horizontalSlider.fixedHeight = 20;
    horizontalSlider.background = {0, 0, 0, 0.5f};
    horizontalSliderThumb.name = "horizontalSliderThumb";
    horizontalSliderThumb.fixedWidth = 16;
    horizontalSliderThumb.background = {0.7f, 0.8f, 0.95f, 1};
    verticalScrollbar.name = "verticalScrollbar";
    verticalScrollbar.fixedWidth = 6;
    verticalScrollbar.background = {1, 1, 1, 0.35f};
}

GuiSkin& GuiSkin::operator=(const GuiSkin& other)
{
    for (auto style :
         {&GuiSkin::box, &GuiSkin::label, &GuiSkin::button, &GuiSkin::toggle, &GuiSkin::textArea, &GuiSkin::window,
          &GuiSkin::horizontalSlider, &GuiSkin::horizontalSliderThumb, &GuiSkin::verticalScrollbar})
        this->*style = other.*style;
    customStyles = other.customStyles;
    return *this;
}

GuiStyle* GuiSkin::FindStyle(std::string_view name)
{
    for (auto& style : customStyles)
        if (style.name == name) return &style;
    return nullptr;
}

} // namespace engine
