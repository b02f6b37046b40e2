// Colours and skins of the immediate-mode GUI for the length of a C++ scope, and an order for its contents.
#pragma once
#include "engine/base/text.h"
#include "engine/gui/gui.h"
#include "game/namespaces.h"

namespace Ostrel {

// What is not given stays. At its end all three colours are what they were at its start.
class GUIColourScope {
public:
    GUIColourScope(bool condition, std::optional<Colour> newColour, std::optional<Colour> newContentColour = {},
                   std::optional<Colour> newBackgroundColour = {})
        : m_original(Gui::Colouring())
    {
        if (!condition) return;
        Gui::Colouring() = {newColour.value_or(m_original.all), newContentColour.value_or(m_original.content),
                            newBackgroundColour.value_or(m_original.background)};
    }
    explicit GUIColourScope(std::optional<Colour> newColour, std::optional<Colour> newContentColour = {},
                            std::optional<Colour> newBackgroundColour = {})
        : GUIColourScope(true, newColour, newContentColour, newBackgroundColour)
    {}
    GUIColourScope(const GUIColourScope&) = delete;
    ~GUIColourScope() { Gui::Colouring() = m_original; }

private:
    Gui::Colours m_original;
};

class GUISkinScope {
public:
    explicit GUISkinScope(const GuiSkin& newSkin) : GUISkinScope(true, newSkin) {}
    GUISkinScope(bool condition, const GuiSkin& newSkin) : OriginalSkin(Gui::Skin())
    {
        if (condition) Gui::SetSkin(newSkin);
    }
    GUISkinScope(const GUISkinScope&) = delete;
    ~GUISkinScope() { Gui::SetSkin(OriginalSkin); }

    const GuiSkin OriginalSkin;
};

// Sorts contents by their texts; none comes first.
class GUIContentComparer {
public:
    using StringComparison = int (*)(std::string_view, std::string_view); // see engine/base/text.h
    explicit GUIContentComparer(StringComparison stringComparison) : m_stringComparison(stringComparison) {}
    static const GUIContentComparer Comparer; // ordinal

    int Compare(const GuiContent* content1, const GuiContent* content2) const
    {
        if (!content1 || !content2) return int(content1 != nullptr) - int(content2 != nullptr);
        return m_stringComparison(content1->text, content2->text);
    }
    bool operator()(const GuiContent& a, const GuiContent& b) const { return Compare(&a, &b) < 0; } // for std::sort

private:
    StringComparison m_stringComparison;
};
inline const GUIContentComparer GUIContentComparer::Comparer(&CompareOrdinal);

} // namespace Ostrel
