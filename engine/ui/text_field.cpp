/*
 * Edits one line of text with the keyboard. s_edited names the one field that is being edited:
 * Activate() claims it, TakeInput() feeds it what was typed, End() gives it up. Changes go through
 * SetText(), which shows the text before it tells the listeners.
 */
#include "engine/ui/text_field.h"
#include "engine/app/session.h"
#include "engine/base/text.h"
#include "engine/input/input.h"
#include "engine/log/guard.h"

namespace engine {

DESCRIBE(TextField, Widget)
{
    MEMBER_AS(text, m_text)
    WRITTEN_BY(text, SetText)
    MEMBERS(label, placeholder, characterLimit, onChanged, onEndEdit, onEnter, Activate, Deactivate)
}

static Session<Ref<TextField>> s_edited;

bool TextField::IsEditing() const { return *s_edited == this; }

// validate and characterLimit hold for typed characters, not for a text set here.
void TextField::SetText(std::string text)
{
    if (text == m_text) return;
    m_text = std::move(text);
    Show();
    onChanged.Fire(m_text);
}

// The end of a long line is where the player types: its beginning gives way to it.
static void KeepEndInSight(Text& label)
{
    float shrunk = label.smallestSize > 0 ? label.smallestSize / label.size : 1;
    float room = label.GetRect().width;
    // A label without width is left alone. The caret at the end is a single byte and stays.
    while (room > 0 && label.text.size() > 1 && label.PreferredWidth() * shrunk > room) {
        size_t next = 1;
        while ((uint8_t(label.text[next]) & 0xC0) == 0x80) ++next; // a whole character
        label.text.erase(0, next);
    }
}

void TextField::Show()
{
    if (!label) label = GetBelow<Text>(true);
    if (label) label->text = IsEditing() ? m_text + "|" : m_text;
    if (label && IsEditing()) KeepEndInSight(*label);
    if (placeholder) placeholder->SetActive(m_text.empty() && !IsEditing());
}

void TextField::Activate()
{
    // A second call would overwrite m_before with what has been typed since.
    if (IsEditing() || !IsActiveAndEnabled()) return;
    if (*s_edited) (*s_edited)->End(false);
    *s_edited = this;
    Input::SetEditing(true);
    m_before = m_text;
    m_cancelled = false;
    Show();
}

void TextField::Deactivate()
{
    if (IsEditing()) End(false);
}

// s_edited is cleared first, so that what is shown below has no caret; m_cancelled is set before a
// listener can ask for it.
void TextField::End(bool cancelled)
{
    *s_edited = nullptr;
    Input::SetEditing(false);
    m_cancelled = cancelled;
    if (cancelled) SetText(m_before);
    // SetText() shows nothing when the text is the same, and the caret would stay.
    Show();
    onEndEdit.Fire(m_text);
}

void TextField::OnDisable()
{
    Widget::OnDisable();
    Deactivate();
}

void TextField::Type(std::string_view typed)
{
    // Whole characters, so that backspace and the limit don't count bytes. With a single SetText()
    // at the end, "ab" followed by a typed backspace and "c" gives "ac" and one onChanged.
    std::u32string text;
    for (char32_t c : Characters(m_text)) text += c;
    for (char32_t c : Characters(typed)) {
        if (c == '\b') {
            if (!text.empty()) text.pop_back();
            continue;
        }
        if (validate) c = validate(c);
        if (c && (characterLimit <= 0 || text.size() < size_t(characterLimit))) text += c;
    }
    std::string result;
    for (char32_t c : text) AppendCharacter(result, c);
    SetText(result);
}

void TextField::LeaveUnless(const Ref<Widget>& pressed)
{
    // A copy, since End() clears s_edited.
    auto edited = *s_edited;
    if (edited && pressed != edited) Guard("the end of editing", [&] { edited->End(false); });
}

void TextField::TakeInput()
{
    auto edited = *s_edited;
    if (!edited) return;
    if (!Input::Typed().empty()) edited->Type(Input::Typed());
    if (Input::WentDown(Key::Escape)) {
        Input::Consume(Key::Escape);
        edited->End(true);
    } else if (Input::WentDown(Key::Enter)) {
        Input::Consume(Key::Enter);
        edited->End(false);
        // Listeners of onEndEdit may have destroyed the field.
        if (edited) edited->onEnter.Fire();
    }
}

} // namespace engine
