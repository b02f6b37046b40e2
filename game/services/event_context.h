// EventContext: an event of this game for analytics: its name, its detail, and the session and device that it happened
// in.
//
//     struct Jumped final : EventContext<Jumped> {
//         int Height = 0;
//         std::string_view EventName() const override { return "jumped"; }
//         void FillEventDetail(JSONHashtable& detail) const override { Fill(detail, "height", Height); }
//     };
//
// Session and device are those of the moment when it was created. It leaves once the server has told who the player is.
#pragma once
#include "game/platform/analytics/analytics.h"

namespace Krell {

struct IEventContext {
    std::optional<std::string> AccountID;
    std::string SessionID;
    int64_t EVTM = 0; // milliseconds since 1970, by the game's clock
    std::string ClientTime, GID, ClientVersion;
    int EventIDX = 0;
    std::string Environment, InstallDate;
    int PlayerLevel = 0; // from 1
    std::string Platform, Country, Language, DeviceType;
};

namespace EventContextDataProvider {
void SetEventContext(IEventContext& context);         // takes the event's number
bool IsEventContextLateDataReady();                   // the player has an account
void SetEventContextLateData(IEventContext& context); // and this is it
void FillSession(const IEventContext& context, JSONHashtable& session);
void FillDeviceInfo(const IEventContext& context, JSONHashtable& deviceInfo);
} // namespace EventContextDataProvider

template<class T> class EventContext : public Analytics::AnalyticsEvent<T>, public IEventContext {
    using Base = Analytics::AnalyticsEvent<T>;

public:
    virtual std::string_view EventName() const = 0;
    virtual void FillEventDetail(JSONHashtable&) const {}

    void Initialise() override { EventContextDataProvider::SetEventContext(*this); }
    bool IsLateDataReady() const override
    {
        return Base::IsLateDataReady() && EventContextDataProvider::IsEventContextLateDataReady();
    }
    void SetLateData() override
    {
        Base::SetLateData();
        EventContextDataProvider::SetEventContextLateData(*this);
    }
    void FillData(JSONHashtable& data) const override
    {
        auto detail = JSONHashtable::Create(), session = JSONHashtable::Create(), deviceInfo = JSONHashtable::Create();
        FillEventDetail(*detail);
        EventContextDataProvider::FillSession(*this, *session);
        EventContextDataProvider::FillDeviceInfo(*this, *deviceInfo);
        data.Add("eventName", EventName());
        data.Add("eventDetail", std::move(detail));
        data.Add("session", std::move(session));
        data.Add("deviceInfo", std::move(deviceInfo));
    }
};

// Key, value, key, value ...
inline void Fill(JSONHashtable&) {}
template<class V, class... Rest> void Fill(JSONHashtable& data, const char* key, const V& value, const Rest&... rest)
{
    data.Add(key, value);
    Fill(data, rest...);
}

} // namespace Krell
