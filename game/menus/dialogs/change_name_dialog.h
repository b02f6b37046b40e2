// ChangeNameDialog: the name that other players see.
#pragma once
#include "engine/ui/text_field.h"
#include "game/ui/gui_group.h"
#include "game/vaz/messages/friend_messages.h"

namespace Krell {

class ChangeNameDialog : public DialogPage {
    TYPE(ChangeNameDialog)
public:
    void EndEditing(const std::string& newName); // from the input field
    void SetName();                              // asks the server
    bool IsIdle() const { return !m_status; }    // no change is under way

    void Show(const Value& parameters = {}) override;
    void OnCreate() override;
    void OnFrame() override;

private:
    void TellOutcome(bool timedOut);
    void Event_ChangeNameResponse(const VJVazTypes::CheckNameResponse* response);

    std::string m_changeName;
    int m_status = 0, m_result = -1; // 1: a change is under way; its result, -1: none yet
    float m_waitingTime = 0;
    Ref<Text> m_userName;
    Ref<TextField> m_nameInput;
};

} // namespace Krell
