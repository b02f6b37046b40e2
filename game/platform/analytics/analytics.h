// Analytics: the studio's library that tells its receiver what happens in a game. Events wait in memory until the
// player's consent lets them leave; those that can't be sent wait in files of the persistent folder.
//
// What there is to tell, to whom and when comes from the game: see IAnalyticsEvent and IAnalyticsSettings. Main thread
// only. Before Initialise and after Shutdown all operations do nothing.
#pragma once
#include "game/core/json_object.h"

namespace Ostrel::Analytics {

class IAnalyticsSettings {
public:
    virtual ~IAnalyticsSettings() = default;
    virtual std::string GameID() const = 0;
    virtual std::string Environment() const = 0;
    virtual std::string ServerBaseURL() const = 0; // empty: events go into "telemetry_events.log"
    virtual int MaxQueueLength() const = 0;        // so many events make an upload
    virtual int MaxSendAttempts() const = 0;       // failed uploads that an event survives
    virtual bool IsAnalyticsEventsSendingAllowed() const = 0;
    virtual bool IsAnalyticsEventsCollectionAllowed() const = 0; // once it is false, all that was collected is dropped
    virtual bool PersistentEventIndex() const = 0;               // whether numbers go on after a restart
};

// Comes from a pool and goes back to it with its AnalyticsEventPtr.
class IAnalyticsEvent {
public:
    virtual bool IsLateDataReady() const = 0; // what is known only later; the event waits for it
    virtual void SetLateData() = 0;
    virtual void ReleaseEvent() = 0; // for AnalyticsEventPtr alone
    virtual JsonPtr<JSONHashtable> CreateData() const = 0;

protected:
    ~IAnalyticsEvent() = default;
};
struct AnalyticsEventRelease {
    void operator()(IAnalyticsEvent* event) const { event->ReleaseEvent(); }
};
template<class T = IAnalyticsEvent> using AnalyticsEventPtr = std::unique_ptr<T, AnalyticsEventRelease>;

// What answers the functions below: AnalyticsSystem.
class IAnalytics {
public:
    virtual ~IAnalytics() = default;
    virtual bool IsSupported() const = 0; // where it isn't, all events of a class are one empty object
    virtual void Initialise(std::unique_ptr<IAnalyticsSettings> settings) = 0;
    virtual void ResetEventIndex() = 0;
    virtual void PushAnalyticsEventToAutomaticQueue(AnalyticsEventPtr<> event) = 0;
    virtual const IAnalyticsSettings* GetAnalyticsSettings() const = 0; // none while not initialised
    virtual int GetEventIndex() = 0;                // a new number with each call; -1 while not initialised
    virtual void ApplicationPause(bool paused) = 0; // what waits goes into files, and comes back
    virtual void Shutdown() = 0;
};
IAnalytics& System();

inline bool IsSupported() { return System().IsSupported(); }
inline void Initialise(std::unique_ptr<IAnalyticsSettings> settings) { System().Initialise(std::move(settings)); }
inline void ResetEventIndex() { System().ResetEventIndex(); }
inline void PushAnalyticsEventToAutomaticQueue(AnalyticsEventPtr<> event)
{
    System().PushAnalyticsEventToAutomaticQueue(std::move(event));
}
inline const IAnalyticsSettings* GetAnalyticsSettings() { return System().GetAnalyticsSettings(); }
inline int GetEventIndex() { return System().GetEventIndex(); }
inline void ApplicationPause(bool paused) { System().ApplicationPause(paused); }
inline void Shutdown() { System().Shutdown(); }

// The base of all events: `class Jumped : public AnalyticsEvent<Jumped>`.
template<class T> class AnalyticsEvent : public IAnalyticsEvent {
public:
    static constexpr int EventPoolSize = 5;
    using LateDataTest = std::function<bool()>;
    using LateDataSetter = std::function<void(T&)>;

    static AnalyticsEventPtr<T> Create(LateDataTest isLateDataReady = {}, LateDataSetter setLateData = {})
    {
        static const bool s_poolInitialised = (ObjectPool<T>::InitialisePool(EventPoolSize), true);
        (void)s_poolInitialised;
        static T s_instanceStub;
        AnalyticsEventPtr<T> event(IsSupported() ? ObjectPool<T>::Spawn() : &s_instanceStub);
        *event = T();
        event->Initialise();
        event->m_isLateDataReadyFunc = std::move(isLateDataReady);
        event->m_setLateDataAction = std::move(setLateData);
        return event;
    }

    virtual void Initialise() {}
    virtual void FillData(JSONHashtable& data) const = 0;
    bool IsLateDataReady() const override { return !m_isLateDataReadyFunc || m_isLateDataReadyFunc(); }
    void SetLateData() override
    {
        if (m_setLateDataAction) m_setLateDataAction(static_cast<T&>(*this));
    }
    void ReleaseEvent() override
    {
        m_isLateDataReadyFunc = {};
        m_setLateDataAction = {};
        ObjectPool<T>::Despawn(static_cast<T*>(this));
    }
    JsonPtr<JSONHashtable> CreateData() const override
    {
        if (!IsSupported()) return nullptr;
        auto data = JSONHashtable::Create();
        FillData(*data);
        return data;
    }

private:
    LateDataTest m_isLateDataReadyFunc;
    LateDataSetter m_setLateDataAction;
};

} // namespace Ostrel::Analytics
