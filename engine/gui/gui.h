// Immediate-mode GUI for developer tools. Components draw by calling these functions in their OnGui, which runs once a
// frame; what a player did to a control is what the call returns.
//
//     void Tool::OnGui()
//     {
//         Gui::BeginArea({20, 20, 300, 200});
//         m_on = Gui::Toggle(m_on, "Show names");
//         if (Gui::Button("Close")) SetEnabled(false);
//         Gui::EndArea();
//     }
//
// Units are pixels divided by the scale; (0, 0) is the upper left corner and y runs downwards. Rows and columns nest;
// in a column everything is as wide as the column, in a row what has no width of its own shares the rest.
//
// The same calls fill a list that tests and the driver read and press by text, with and without a window.
#pragma once
#include "engine/gui/skin.h"
#include "engine/render/picture.h"

namespace engine {

class Component;

struct GuiContent {
    std::string text;
    Asset<Picture> picture;
    std::string tooltip;
    GuiContent() = default;
    GuiContent(const char* text) : text(text) {}
    GuiContent(std::string text, Asset<Picture> picture = nullptr, std::string tooltip = "")
        : text(std::move(text)), picture(std::move(picture)), tooltip(std::move(tooltip))
    {}
};

enum class GuiKind {
    Label,
    Box,
    Button,
    Toggle,
    Slider,
    TextArea,
    Space,
    Row,
    Column,
    Area,
    Scroll,
    Window,
    DragStrip
};
ENUM(GuiKind, Label, Box, Button, Toggle, Slider, TextArea, Space, Row, Column, Area, Scroll, Window, DragStrip)

struct GuiItem { // one control of the last frame
    GuiKind kind;
    std::string text;
    Rect rect; // pixels, y upwards, as touches are told
    std::string style;
    bool enabled, on;
    Ref<Component> component;
};

namespace Gui {
// --- state: fresh at the start of each component's pass
GuiSkin& Skin();                          // the default one, or a copy of what was set: change it as you like
void SetSkin(const Asset<GuiSkin>& skin); // none: the default one
void SetSkin(const GuiSkin& skin);
Vector2 Scale();
void SetScale(Vector2 scale);
bool IsEnabled(); // controls take no presses while it is false
void SetEnabled(bool enabled);
bool HasChanged(); // a control has returned something else than it was given
void SetChanged(bool changed);
struct Colours {
    Colour all, content, background; // multiplied into everything, into texts and pictures, into backgrounds
};
Colours& Colouring();

// --- controls; without a style the skin's, a width of 0 means the control's own
void Label(const GuiContent& content, const GuiStyle* style = nullptr, float width = 0);
void Box(const GuiContent& content, const GuiStyle* style = nullptr, float width = 0);
bool Button(const GuiContent& content, const GuiStyle* style = nullptr, float width = 0); // true when it was released
bool Toggle(bool on, const GuiContent& content, const GuiStyle* style = nullptr, float width = 0);
int Toolbar(int selected, const std::vector<std::string>& texts, const GuiStyle* style = nullptr);
float Slider(float value, float minimum, float maximum, float width = 0);
void TextArea(const std::string& text, const GuiStyle* style = nullptr, float width = 0); // to read

// --- layout
void BeginRow(const GuiStyle* style = nullptr, float width = 0);
void EndRow();
void BeginColumn(const GuiStyle* style = nullptr, float width = 0);
void EndColumn();
void BeginArea(Rect place, const GuiStyle* style = nullptr);
void EndArea();
[[nodiscard]] Vector2 BeginScroll(Vector2 position, float height = 0); // height 0: what is left
void EndScroll();
void FlexibleSpace();
void Space(float length);

// --- windows: returns where the player has moved it. The identifier is unique within the component.
void BeginWindow(int identifier, Rect place, const GuiContent& title, const GuiStyle* style = nullptr);
Rect EndWindow();
template<class F>
[[nodiscard]] Rect Window(int identifier, Rect place, F&& body, const GuiContent& title,
                          const GuiStyle* style = nullptr)
{
    BeginWindow(identifier, place, title, style);
    body();
    return EndWindow();
}
void DragWindow(Rect strip = {0, 0, 10000, 10000}); // within the window, the part by which it is dragged

// --- for tests and the driver
const std::vector<GuiItem>& Items();
bool Press(std::string_view text); // a button or toggle, in the next frame; false when there is none to press
} // namespace Gui

} // namespace engine
