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

    void FillSession(JSONHashtable& session) const;
    void FillDeviceInfo(JSONHashtable& deviceInfo) const;
};

// Where the fields above come from.
namespace EventContextDataProvider {
std::optional<std::string> AccountID(); // the first one that the server told; a change of account leaves it
std::string SessionID();
int64_t EVTM(); // 0 while nobody trusts the clock
std::string ClientTime();
std::string GID();
std::string ClientVersion();
int EventIDX(); // takes the next number
std::string Environment();
const std::string& InstallDate(); // empty for who played for the first time since the start
int PlayerLevel();
const std::string& Platform();
const std::string& Country();
const std::string& Language();
const std::string& DeviceType();

void SetEventContext(IEventContext& payload); // all of them
bool IsEventContextLateDataReady();           // the player has an account
void SetEventContextLateData(IEventContext& payload);
} // namespace EventContextDataProvider

template<class T> class EventContext : public Analytics::AnalyticsEvent<T>, public IEventContext {
    using Base = Analytics::AnalyticsEvent<T>;

public:
    virtual std::string_view EventName() const = 0;
    virtual void FillEventDetail(JSONHashtable&) const {}
    auto EventDetail() const { return Filled(&EventContext::FillEventDetail); }
    auto Session() const { return Filled(&EventContext::FillSession); }
    auto DeviceInfo() const { return Filled(&EventContext::FillDeviceInfo); }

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
        data.Add("eventName", EventName());
        data.Add("eventDetail", EventDetail());
        data.Add("session", Session());
        data.Add("deviceInfo", DeviceInfo());
    }

private:
    template<class Fill> JsonPtr<JSONHashtable> Filled(Fill fill) const
    {
        auto table = JSONHashtable::Create();
        (this->*fill)(*table);
        return table;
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
