// A device that notes what it is to show, in place of showing it.
#pragma once
#include "game/platform/notification_manager.h"

namespace Krell {

struct NotificationRecorder : QXNotificationsNativeBridge {
    struct Entry {
        std::string text, category;
        DateTime time; // UTC
        std::optional<std::string> id;
        NotificationActions actions;
    };
    std::vector<Entry> entries;
    int timesAsked = 0;
    std::optional<NotificationActions> received; // what the one says that the player opened the game with

    static std::shared_ptr<NotificationRecorder> Start() // while a game runs; before anything is planned
    {
        auto recorder = std::make_shared<NotificationRecorder>();
        QXNotifications::SetNativeBridge(recorder);
        return recorder;
    }
    void RegisterForNotifications() override { ++timesAsked; }
    std::optional<NotificationActions> GetReceivedNotificationData() override { return received; }
    void ClearAllReceived() override { received.reset(); }
    void ScheduleLocalNotification(const std::string& message, DateTime time, const std::optional<std::string>& id,
                                   const std::string& category, const NotificationActions& actions) override
    {
        if (id) CancelNotification(category, *id);
        entries.push_back({message, category, time, id, actions});
    }
    bool CancelAllNotifications() override { return entries.clear(), true; }
    bool CancelNotification(const std::string& category) override
    {
        return std::erase_if(entries, [&](auto& entry) { return entry.category == category; });
    }
    bool CancelNotification(const std::string& category, const std::string& id) override
    {
        return std::erase_if(entries, [&](auto& entry) { return entry.category == category && entry.id == id; });
    }
};

} // namespace Krell
