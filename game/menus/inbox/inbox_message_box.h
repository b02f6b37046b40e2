// InboxMessageBox: the dialog `inbox_message`, opened with an InboxMessage.
// InboxLevelUp: the texts of a letter about a new level. No letter of the game needs them so far.
#pragma once
#include "game/menus/inbox/prize_display.h"

namespace Velox::UI::Content {

struct InboxMessage {
    std::string MessageTitle, MessageBody;
};

class InboxMessageBox : public Component {
    TYPE(InboxMessageBox)
public:
    std::string MessageTitle, MessageBody; // for data binding
    void OnShow(const Value& data);
};

class InboxLevelUp : public Component {
    TYPE(InboxLevelUp)
public:
    std::string LevelString, GlobalMultiplierString; // for data binding
};

} // namespace Velox::UI::Content
