// What the dialogs need that the server's session opens: `update_game`, and `cloud_conflict` when the server holds
// another saved game than this device.
#pragma once
#include "engine/ui/text.h"
#include "game/namespaces.h"

namespace Krell {

class UpdateGameDialog : public Component {
    TYPE(UpdateGameDialog)
public:
    bool AllowPlayToContinue() const { return m_allowPlayToContinue; }
    void SetAllowPlayToContinue(bool allow) { m_allowPlayToContinue = allow; }
    void Setup(); // when the dialog is shown
    void OpenAppStore();

private:
    Ref<Text> m_idText;
    bool m_allowPlayToContinue = false;
};

// Both saved games at a glance; what isn't known reads as -1.
class PlayerStateUIQuery : public Component {
    TYPE(PlayerStateUIQuery)
public:
    int CloudGoldRings() const;
    int CloudGarnetRings() const; // bought and won
    int CloudXPLevel() const;     // from 1
    int DeviceGoldRings() const;
    int DeviceGarnetRings() const;
    int DeviceXPLevel() const;
};

// The answers.
class ServerConflictUIHelper : public Component {
    TYPE(ServerConflictUIHelper)
public:
    void SyncCloud();
    void SyncDevice();
    void AccountChanged() {}
};

} // namespace Krell
