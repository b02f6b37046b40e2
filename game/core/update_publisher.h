// UpdatePublisher: calls many objects at intervals of their own, from one call a frame.
//
//     UpdatePublisherDeltaTime publisher;
//     publisher.SubscribeToUpdate(0.5f, UpdatePublisherDeltaTime::UpdateType::DeltaTime, this);
//
// A subscriber is told its interval, not the time that passed; after a long frame it is called several times. Whoever
// fires SystemAction::Update drives it.
#pragma once
#include "engine/app/time.h"
#include "game/core/fiber.h"
#include "game/core/output.h"
#include "game/core/process_manager.h"
#include <algorithm>

namespace Ostrel {

class IUpdateSubscriber { // beside a class derived from Object
public:
    virtual void OnEachFrame(float delta) = 0;

protected:
    ~IUpdateSubscriber() = default;
};

template<class TUpdateType> class UpdatePublisher : public Object, public ISystem {
public:
    struct UpdateHandle {
        TUpdateType UpdateType{};
        Ref<IUpdateSubscriber> m_subscriber;
        bool operator==(const UpdateHandle& other) const { return m_subscriber.Id() == other.m_subscriber.Id(); }
    };
    struct UpdateInfo {
        float m_updateRate; // seconds between calls
        Ref<IUpdateSubscriber> m_subscriber;
        float m_updateTimer = 0;

        void OnEachFrame(float delta)
        {
            m_updateTimer += delta;
            while (m_subscriber && m_updateRate <= m_updateTimer) {
                m_updateTimer -= m_updateRate;
                m_subscriber->OnEachFrame(m_updateRate);
            }
        }
    };

    UpdatePublisher()
    {
        ProcessManager::SubscribeToAction(Ref<ISystem>(this), SystemAction::Update,
                                          [this](Object* context) { OnEachFrame(context); });
    }
    ~UpdatePublisher() override { ProcessManager::UnsubscribeFromAllActions(Ref<ISystem>(this)); }

    // Once for each subscriber, else std::invalid_argument. A rate of 0 or less is refused with a logged error.
    UpdateHandle SubscribeToUpdate(float updateRate, TUpdateType updateType, Ref<IUpdateSubscriber> subscriber,
                                   bool updateImmediately = false)
    {
        if (!(updateRate > 0)) {
            QXOutput::LogError("An update every " + ToText(updateRate) + " s was asked for: the rate must be above 0.");
            return {};
        }
        UpdateHandle handle{updateType, subscriber};
        if (Find(handle) != m_updateLookup.end())
            throw std::invalid_argument("The subscriber gets updates already: unsubscribe it first.");
        m_updateLookup.emplace_back(handle, UpdateInfo{updateRate, subscriber});
        if (updateImmediately) subscriber->OnEachFrame(0);
        return handle;
    }
    bool UnsubscribeFromUpdate(const UpdateHandle& handle)
    {
        auto found = Find(handle);
        if (found == m_updateLookup.end()) return false;
        m_updateLookup.erase(found);
        return true;
    }

    // Subscriptions don't change from inside a subscriber's call.
    virtual void OnEachFrame(Object*)
    {
        std::erase_if(m_updateLookup, [](auto& entry) { return !entry.second.m_subscriber; });
        for (auto& [handle, info] : m_updateLookup) AdvanceUpdateInfo(handle.UpdateType, info);
    }

protected:
    virtual void AdvanceUpdateInfo(TUpdateType updateType, UpdateInfo& info) = 0;

private:
    auto Find(const UpdateHandle& handle)
    {
        return std::ranges::find_if(m_updateLookup, [&](auto& entry) { return entry.first == handle; });
    }
    std::vector<std::pair<UpdateHandle, UpdateInfo>> m_updateLookup;
};

namespace detail {
enum class DeltaTimeUpdate { DeltaTime, SmoothDeltaTime, UnscaledDeltaTime };
}

// By the frame's length: scaled, smoothed or unscaled.
class UpdatePublisherDeltaTime : public UpdatePublisher<detail::DeltaTimeUpdate> {
    TYPE(UpdatePublisherDeltaTime)
public:
    using UpdateType = detail::DeltaTimeUpdate;

protected:
    void AdvanceUpdateInfo(UpdateType updateType, UpdateInfo& info) override;
};

// A routine that goes on while a condition holds, for so many seconds at most. Run it with StepEachFrame.
class CoroutineLoopWrapper : public IFiber {
public:
    enum class UpdateType { Delta, UnscaledDelta, FixedDelta, FixedUnscaledDelta };

    // `timeoutCallback` runs when the time is up, not when the condition ends it.
    CoroutineLoopWrapper(std::function<bool()> loopCondition, float timeoutSeconds, UpdateType updateType,
                         std::function<void()> timeoutCallback = {}, const std::function<void()>& startCallback = {});
    bool MoveNext() override;
    const Value& Current() const override { return m_nothing; }
    void Reset() override { m_timerSeconds = m_timeoutSeconds; }

private:
    float (*m_timeUpdate)();
    std::function<bool()> m_loopCondition;
    std::function<void()> m_timeoutCallback;
    float m_timeoutSeconds, m_timerSeconds;
    Value m_nothing;
};

} // namespace Ostrel
