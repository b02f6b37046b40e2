// InboxMessageBox: the dialog `inbox_message`, opened with an InboxMessage.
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

} // namespace Velox::UI::Content
