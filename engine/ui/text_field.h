// TextField: a line that the player types. A tap or Activate() begins, Enter or a tap elsewhere ends, Escape brings the
// old text back; that Escape reaches nobody else.
#pragma once
#include "engine/ui/text.h"
#include "engine/ui/widget.h"

namespace engine {

class TextField : public Widget {
    TYPE(TextField)
public:
    Ref<Text> label;                   // shows what is typed; the first text below when not set
    Ref<SceneObject> placeholder;      // shown while there is no text
    int characterLimit = 0;            // 0: none
    CallbackList onChanged, onEndEdit; // with the text
    CallbackList onEnter;              // after onEndEdit, when it was Enter that ended it
    // Asked for each typed character: what to take in its place, 0 for nothing.
    std::function<char32_t(char32_t)> validate;

    const std::string& GetText() const { return m_text; }
    void SetText(std::string text); // notifies when it changes
    void Activate();
    void Deactivate(); // ends the editing and keeps what was typed
    bool IsEditing() const;
    bool WasCancelled() const { return m_cancelled; } // the last editing

    void Press() override { Activate(); }
    void OnEnable() override { Show(); }
    void OnDisable() override;

    // For the event system.
    static void LeaveUnless(const Ref<Widget>& pressed);
    static void TakeInput();

private:
    void Type(std::string_view typed);
    void End(bool cancelled);
    void Show();
    std::string m_text, m_before;
    bool m_cancelled = false;
};

} // namespace engine
