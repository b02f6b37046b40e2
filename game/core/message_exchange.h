// Message exchanges: publish and subscribe by message, where each message may be used with several lists of arguments.
//
//     MessageExchange<Noise> exchange;
//     exchange.SubscribeToMessage(Noise::Bang, Callback<int>(this, &Dog::OnBang));
//     exchange.PublishMessage(Noise::Bang, 3);                  // the type of 3 chooses the subscribers: Callback<int>
//     auto bang = exchange.GetExchangeHandle<int>(Noise::Bang); // keep it to spare the search
//
//     MessageExchange                   subscribers are called, nothing else
//     MessageExchangeWithCompletion     each subscriber tells when it has finished; the publisher hears when all have
//     MessageExchangeBoundCallbackArg   a subscriber may ask for one value of the argument only
//     MessageExchangeStruct             the type of the argument is the message
//
// The lifecycle action Shutdown drops all subscribers and makes handles kept elsewhere invalid; the exchange itself can
// be used on. A subscriber's exception ends the publication and reaches the publisher.
#pragma once
#include "engine/base/callback.h"
#include "game/core/process_manager.h"
#include <algorithm>
#include <typeindex>
#include <unordered_map>

namespace Ostrel {

template<class... A> using MessageCallback = Callback<A...>;
using MessageCompleted = std::function<void()>;
template<class... A> using MessageCallbackWithCompletion = Callback<A..., MessageCompleted>; // to be called at the end

// Lets an exchange keep handles for different argument lists in one map, and drop their
// subscribers or ask for their number of arguments without knowing the types.
class IExchangeHandle {
public:
    virtual ~IExchangeHandle() = default;
    virtual void Invalidate() = 0;
    virtual bool HasSubscribersFor(size_t argumentCount) const = 0;
};

namespace detail {
void ReportInvalidHandle(std::string_view subscriberType, const Object* target, uintptr_t method);
void ReportUnfinished(int count, int timeoutMs);
void ReportOtherArguments(std::string_view callbackType);

// A text in quotes travels as a std::string.
template<class A> using Carried = std::conditional_t<std::is_same_v<A, const char*>, std::string, A>;
// The number of arguments that a callback takes, the completion included: 0 for MessageCallback<>,
// 1 for Callback<int>, 2 for MessageCallbackWithCompletion<int>.
template<class T> inline constexpr size_t kArgumentCount = 0;
template<class... A> inline constexpr size_t kArgumentCount<Callback<A...>> = sizeof...(A);
} // namespace detail

// The subscribers of one message with one list of arguments.
template<class TCallback> class ExchangeHandleBase : public IExchangeHandle {
public:
    bool Valid() const { return m_valid; }
    // The live list, not a copy: subscribing may move its elements, so keep no iterator or element
    // across a call that changes it.
    const std::vector<TCallback>& Subscribers() const { return *m_subscribers; }

    void SubscribeToMessage(TCallback subscriber) { Add(*m_subscribers, std::move(subscriber)); }
    bool UnsubscribeFromMessage(const TCallback& subscriber) { return Remove(*m_subscribers, subscriber); }
    // Empties the list instead of replacing it, because a running publication holds the same list
    // and must find nobody left in it. Nothing sets m_valid back: whoever kept this handle has to
    // fetch a new one from the exchange.
    void Invalidate() override
    {
        m_subscribers->clear();
        m_valid = false;
    }
    bool HasSubscribersFor(size_t argumentCount) const override
    {
        return argumentCount == detail::kArgumentCount<TCallback> && !m_subscribers->empty();
    }

protected:
    using List = std::shared_ptr<std::vector<TCallback>>; // shared: a publication goes on when the handle is dropped

    // On an invalid handle the subscriber is dropped, and the log is the only sign of it; the
    // caller gets no result to check.
    void Add(std::vector<TCallback>& list, TCallback subscriber)
    {
        if (m_valid)
            list.push_back(std::move(subscriber));
        else
            detail::ReportInvalidHandle(engine::detail::CompilerName<TCallback>(), subscriber.Target().Get(),
                                        subscriber.Code());
    }
    static bool Remove(std::vector<TCallback>& list, const TCallback& subscriber) // the first that is equal
    {
        auto found = std::find(list.begin(), list.end(), subscriber);
        if (found == list.end()) return false;
        list.erase(found);
        return true;
    }
    // Subscribers that come meanwhile are called next time.
    template<class F> static void ForEach(List list, F call)
    {
        // The count is taken once: if the first of 3 subscribers adds a fourth, the loop still
        // ends after 3. The second test is needed because a call may also shorten the list, or
        // empty it through Invalidate.
        for (size_t i = 0, count = list->size(); i < count && i < list->size(); ++i) {
            // A copy, since the call may change the list and so move or destroy the element while
            // it is running.
            TCallback subscriber = (*list)[i];
            call(subscriber);
        }
    }

    List m_subscribers = std::make_shared<std::vector<TCallback>>();
    bool m_valid = true;
};

template<class... A> class ExchangeHandle : public ExchangeHandleBase<MessageCallback<A...>> {
public:
    void PublishMessage(A... arguments)
    {
        // The arguments are passed on as they are and not moved, or the second subscriber would
        // get what the first had left of them.
        this->ForEach(this->m_subscribers, [&](auto& subscriber) { subscriber(arguments...); });
    }
};

// --- subscribers for one value --------------------------------------------------------------------------------------

enum class MessageBroadcastType { Unbound = 1, Bound = 2, Both = 3 };

// Has one list for each bound value beside the inherited one for every value. T is the key of a
// map, so it needs == and std::hash even if nobody binds a value.
template<class T> class ExchangeHandleBoundCallbackArg : public ExchangeHandleBase<MessageCallback<T>> {
    using Base = ExchangeHandleBase<MessageCallback<T>>;

public:
    using Base::SubscribeToMessage;
    using Base::UnsubscribeFromMessage;

    // Validity is tested before BoundTo, which would otherwise enter a new list into a handle that
    // has been invalidated. The using declarations above keep the inherited overloads visible next
    // to this one.
    void SubscribeToMessage(const T& value, MessageCallback<T> subscriber)
    {
        if (this->m_valid)
            BoundTo(value)->push_back(std::move(subscriber));
        else
            this->Add(*this->m_subscribers, std::move(subscriber)); // reports it
    }
    bool UnsubscribeFromMessage(const T& value, const MessageCallback<T>& subscriber)
    {
        // Searches with find and not with BoundTo, so that asking for an unknown value returns
        // false without creating a list. A list that becomes empty stays in the map.
        auto bound = m_boundCallbackArgSubscribers.find(value);
        return bound != m_boundCallbackArgSubscribers.end() && this->Remove(*bound->second, subscriber);
    }
    // Not const, because a value that nobody has bound yet gets an empty list here.
    const std::vector<MessageCallback<T>>& SubscribersBoundCallbackArg(const T& value) { return *BoundTo(value); }

    // First those for every value, then those for this one; also whoever subscribes meanwhile.
    void PublishMessage(T value, MessageBroadcastType messageType = MessageBroadcastType::Both)
    {
        // The array shares ownership of both lists, so they outlive a handle that is dropped
        // during a call. The size is read again in each round, which is what lets newcomers be
        // called in this same publication.
        for (auto& list : GetSubscriberList(messageType, value))
            for (size_t i = 0; list && i < list->size(); ++i) {
                auto subscriber = (*list)[i];
                subscriber(value);
            }
    }
    // The types are bits: Both is 3, which is 1 | 2, and yields both lists. Bound is 2, so 2 & 1
    // is 0 and the first place holds nullptr, which the publishing loop skips.
    std::array<typename Base::List, 2> GetSubscriberList(MessageBroadcastType messageType, const T& value)
    {
        int bits = int(messageType);
        return {bits & int(MessageBroadcastType::Unbound) ? this->m_subscribers : nullptr,
                bits & int(MessageBroadcastType::Bound) ? BoundTo(value) : nullptr};
    }
    void Invalidate() override
    {
        Base::Invalidate();
        // Each list is emptied before the map lets go of it, since a publication under way may
        // still hold it and would go on calling its subscribers.
        for (auto& [value, list] : m_boundCallbackArgSubscribers) list->clear();
        m_boundCallbackArgSubscribers.clear();
    }

private:
    // Creates the list on first use and so never returns nullptr. A publication for a value
    // without subscribers therefore holds the very list to which a subscriber would be added
    // meanwhile.
    typename Base::List BoundTo(const T& value)
    {
        auto& list = m_boundCallbackArgSubscribers[value];
        if (!list) list = std::make_shared<std::vector<MessageCallback<T>>>();
        return list;
    }
    std::unordered_map<T, typename Base::List> m_boundCallbackArgSubscribers;
};

// --- publications that end ------------------------------------------------------------------------------------------

// An Object, so that a time-out that is still running ends with it.
template<class... A>
class ExchangeHandleWithCompletion : public ExchangeHandleBase<MessageCallbackWithCompletion<A...>>, public Object {
    using Base = ExchangeHandleBase<MessageCallbackWithCompletion<A...>>;

public:
    const TypeInfo& GetType() const override { return ObjectType(); }

    // `finishedCallback` runs once: when the subscribers have reported as often as there were subscribers, after so
    // many milliseconds of real time unless negative, or at once without subscribers. Never when the handle becomes
    // invalid.
    void PublishMessage(A... arguments, MessageCompleted finishedCallback, int timeoutMs = -1)
    {
        // An invalid handle ends here too, as its list is empty: the callback runs before the
        // method returns.
        if (this->m_subscribers->empty()) {
            finishedCallback();
            return;
        }
        // All fields are set before the first call, since a subscriber may report from within it.
        // With 2 subscribers the first report raises m_finishedCount to 1 and nothing follows; the
        // second makes it 2 and runs the callback, perhaps while this method is still in its loop.
        auto data = TakeData();
        int id = data->m_id = m_nextMessageID++;
        data->m_subscriberCount = int(this->m_subscribers->size());
        data->m_finishedCount = 0;
        data->m_complete = false;
        data->m_finishedCallback = std::move(finishedCallback);
        m_completionDataLookup[id] = data;

        Ref<ExchangeHandleWithCompletion> self = this;
        // A subscriber may keep this and call it much later. The capture keeps the data alive, but
        // not the handle, which is why self is tested first.
        MessageCompleted completed = [self, data, id] {
            if (self) self->SubscriberFinished(data, id);
        };
        // Those of this moment. Who has left or is gone before his turn has finished.
        auto current = this->m_subscribers;
        // Walks a copy, so that there are exactly m_subscriberCount rounds whatever the calls do
        // to the list. The loop uses local variables only and can go on when a call drops the
        // handle.
        for (auto& subscriber : std::vector(*current)) {
            // The Id is tested as well, so that a callback without any target isn't taken for one
            // whose target has been destroyed.
            bool isGone = subscriber.Target().Id() && !subscriber.Target();
            // The report is made in place of whoever isn't called. Without it the count would stay
            // short, and the callback would wait for the time-out or, with a negative one, for
            // ever.
            if (isGone || std::ranges::find(*current, subscriber) == current->end())
                completed();
            else
                subscriber(arguments..., completed);
        }
        // A call may have dropped the handle, and all may have reported by now; either way no
        // time-out is needed. With 0 ms it strikes before the method returns: if 2 of 3
        // subscribers reported during their calls, 1 counts as unfinished.
        if (!self || timeoutMs < 0 || !IsPending(*data, id)) return;
        if (timeoutMs == 0)
            TimedOut(data, id, timeoutMs);
        else
            StartRoutine(RunTimeout(data, id, timeoutMs));
    }
    // Tells in the log how many subscribers had not finished at a time-out.
    void EnableDebugInformation(bool enabled) { m_includeDebugInformation = enabled; }

    void Invalidate() override
    {
        Base::Invalidate();
        // Running time-outs and callbacks kept by subscribers still hold this data. Marked as
        // complete, it makes them do nothing, so finishedCallback isn't run either.
        for (auto& [id, data] : m_completionDataLookup) data->m_complete = true;
        m_completionDataLookup.clear();
        m_completionDataPool.clear();
    }

private:
    // One publication. Used again for later ones: a late report is recognised by its number.
    struct CompletionData {
        int m_id = 0, m_subscriberCount = 0, m_finishedCount = 0;
        MessageCompleted m_finishedCallback;
        bool m_complete = false;
    };
    using Data = std::shared_ptr<CompletionData>;

    // Both tests are needed. If publication 4 is over and its data now serves publication 5,
    // m_complete is false again, and only the comparison of 5 with 4 turns a late report away.
    static bool IsPending(const CompletionData& data, int id) { return !data.m_complete && data.m_id == id; }
    // Data from the pool still has the values of its last publication, so PublishMessage must set
    // every field, including any that is added later.
    Data TakeData()
    {
        if (m_completionDataPool.empty()) return std::make_shared<CompletionData>();
        Data data = std::move(m_completionDataPool.back());
        m_completionDataPool.pop_back();
        return data;
    }
    void SubscriberFinished(const Data& data, int id)
    {
        if (IsPending(*data, id) && ++data->m_finishedCount == data->m_subscriberCount) Complete(data);
    }
    // The data is taken by value, because the coroutine must own it while it waits. Dividing by
    // 1000.0 keeps fractions: 1500 ms are 1.5 seconds.
    Routine RunTimeout(Data data, int id, int timeoutMs)
    {
        co_await RealSeconds(timeoutMs / 1000.0);
        TimedOut(data, id, timeoutMs);
    }
    void TimedOut(const Data& data, int id, int timeoutMs)
    {
        // The time-out isn't cancelled when all have reported in time; it arrives here and finds
        // its publication over.
        if (!IsPending(*data, id)) return;
        if (m_includeDebugInformation)
            detail::ReportUnfinished(data->m_subscriberCount - data->m_finishedCount, timeoutMs);
        Complete(data);
    }
    // The callback comes last and from a local variable, because it may publish again and take
    // this same data from the pool, or drop the handle. Nothing after it touches a member. The
    // data is passed by value since it is moved into the pool here.
    void Complete(Data data)
    {
        data->m_complete = true;
        m_completionDataLookup.erase(data->m_id);
        auto finished = std::move(data->m_finishedCallback);
        m_completionDataPool.push_back(std::move(data));
        finished();
    }

    int m_nextMessageID = 0;
    std::vector<Data> m_completionDataPool;
    // The publications under way by number, kept so that Invalidate can reach them.
    std::unordered_map<int, Data> m_completionDataLookup;
    bool m_includeDebugInformation = false;
};

// --- the exchanges --------------------------------------------------------------------------------------------------

// Needs == and std::hash of the message.
template<class TMessage> class MessageExchangeBase : public Object, public ISystem {
public:
    const TypeInfo& GetType() const override { return ObjectType(); }

protected:
    MessageExchangeBase()
    {
        // The lambda calls the virtual OnShutdown, so a derived class can add to it by overriding;
        // it should then call this version as well, or the handles stay valid.
        ProcessManager::SubscribeToAction(Ref<ISystem>(this), SystemAction::Shutdown,
                                          [this](Object* context) { OnShutdown(context); });
    }
    virtual void OnShutdown(Object*)
    {
        // The map is emptied before the handles are invalidated. Whoever asks for a message
        // afterwards gets a new, valid handle and not one of the old ones.
        for (auto& [key, handle] : std::exchange(m_messageInfos, {})) handle->Invalidate();
    }
    // One handle for each message and callback type, made on first use.
    template<class TCallback, class THandle> std::shared_ptr<THandle> GetExchangeHandleInternal(const TMessage& message)
    {
        // The key holds the callback type but not the handle type. An exchange must therefore
        // always ask for the same THandle with a given TCallback, or the unchecked cast below
        // would yield a pointer to the wrong type.
        auto& handle = m_messageInfos[{message, typeid(TCallback)}];
        if (!handle) handle = std::make_shared<THandle>();
        return std::static_pointer_cast<THandle>(handle);
    }
    // An int reaches no subscriber that waits for an int64_t: in a development build the log tells.
    template<class TCallback> void CheckArguments([[maybe_unused]] const TMessage& message)
    {
#ifdef BUILD_DEVELOPMENT
        constexpr size_t count = detail::kArgumentCount<TCallback>;
        // The entry must exist, as at() throws otherwise: call this after GetExchangeHandle. The
        // search below looks only at handles with as many arguments, so one int published to
        // subscribers of one int64_t is reported, but not to subscribers of two ints.
        if (m_messageInfos.at({message, typeid(TCallback)})->HasSubscribersFor(count)) return;
        for (auto& [info, handle] : m_messageInfos)
            if (info.m_message == message && handle->HasSubscribersFor(count))
                return detail::ReportOtherArguments(engine::detail::CompilerName<TCallback>());
#endif
    }

private:
    // The same message with Callback<int> and with Callback<std::string> makes two keys, and so
    // two separate handles.
    struct MessageHashInfo {
        TMessage m_message;
        std::type_index m_callbackType;
        bool operator==(const MessageHashInfo&) const = default;
    };
    struct MessageHash {
        size_t operator()(const MessageHashInfo& info) const
        {
            // Different keys may get the same hash; the comparison of both fields then tells them
            // apart.
            return std::hash<TMessage>()(info.m_message) ^ info.m_callbackType.hash_code();
        }
    };
    std::unordered_map<MessageHashInfo, std::shared_ptr<IExchangeHandle>, MessageHash> m_messageInfos;
};

template<class TMessage> class MessageExchange : public MessageExchangeBase<TMessage> {
public:
    template<class... A> std::shared_ptr<ExchangeHandle<A...>> GetExchangeHandle(const TMessage& message)
    {
        return this->template GetExchangeHandleInternal<MessageCallback<A...>, ExchangeHandle<A...>>(message);
    }
    // Returns the callback to unsubscribe by.
    template<class... A>
    MessageCallback<A...> SubscribeToMessage(const TMessage& message, MessageCallback<A...> callback)
    {
        GetExchangeHandle<A...>(message)->SubscribeToMessage(callback);
        return callback;
    }
    template<class... A> bool UnsubscribeFromMessage(const TMessage& message, const MessageCallback<A...>& callback)
    {
        // Returns false when the callback isn't subscribed. For a message not used before, this
        // creates an empty handle.
        return GetExchangeHandle<A...>(message)->UnsubscribeFromMessage(callback);
    }
    template<class... A> void PublishMessage(const TMessage& message, A... arguments)
    {
        // The text "abc" arrives as const char* and is carried as std::string, so it reaches
        // Callback<std::string>. The local pointer keeps the handle alive if a subscriber brings
        // about the shutdown that empties the map.
        auto handle = GetExchangeHandle<detail::Carried<A>...>(message);
        this->template CheckArguments<MessageCallback<detail::Carried<A>...>>(message);
        handle->PublishMessage(std::move(arguments)...);
    }
};

// Name the argument types: exchange.SubscribeToMessage<int>(message, callback).
template<class TMessage> class MessageExchangeWithCompletion : public MessageExchangeBase<TMessage> {
public:
    explicit MessageExchangeWithCompletion(bool includeDebugInformation = false)
        : m_includeDebugInformation(includeDebugInformation)
    {}
    template<class... A> std::shared_ptr<ExchangeHandleWithCompletion<A...>> GetExchangeHandle(const TMessage& message)
    {
        using Handle = ExchangeHandleWithCompletion<A...>;
        auto handle = this->template GetExchangeHandleInternal<MessageCallbackWithCompletion<A...>, Handle>(message);
        // Set at each request, so that handles made anew after a shutdown get it too. It is never
        // switched off here, which leaves alone a handle on which the caller enabled it himself.
        if (m_includeDebugInformation) handle->EnableDebugInformation(true);
        return handle;
    }
    template<class... A>
    MessageCallbackWithCompletion<A...>
    SubscribeToMessage(const TMessage& message, MessageCallbackWithCompletion<std::type_identity_t<A>...> callback)
    {
        GetExchangeHandle<A...>(message)->SubscribeToMessage(callback);
        return callback;
    }
    template<class... A>
    bool UnsubscribeFromMessage(const TMessage& message,
                                const MessageCallbackWithCompletion<std::type_identity_t<A>...>& callback)
    {
        return GetExchangeHandle<A...>(message)->UnsubscribeFromMessage(callback);
    }
    // A can't be deduced, as parameters follow the pack. In PublishMessage<int>(message, 3, done,
    // 500) the named int takes the 3, and done and 500 go to the last two parameters.
    template<class... A>
    void PublishMessage(const TMessage& message, std::type_identity_t<A>... arguments,
                        MessageCompleted completionCallback, int timeoutMs = -1)
    {
        GetExchangeHandle<A...>(message)->PublishMessage(std::move(arguments)..., std::move(completionCallback),
                                                         timeoutMs);
    }

private:
    bool m_includeDebugInformation;
};

// What is needed to unsubscribe from one value: the value finds the list, the callback the entry
// in it.
template<class T> struct SubscribeHandleBoundCallbackArg {
    MessageCallback<T> m_callback;
    T m_object;
};

// Each message has one handle for subscribers without arguments and one for each argument type.
// Publishing a value calls only subscribers of its type, not those without arguments.
template<class TMessage> class MessageExchangeBoundCallbackArg : public MessageExchangeBase<TMessage> {
public:
    std::shared_ptr<ExchangeHandle<>> GetExchangeHandle(const TMessage& message)
    {
        return this->template GetExchangeHandleInternal<MessageCallback<>, ExchangeHandle<>>(message);
    }
    template<class T> std::shared_ptr<ExchangeHandleBoundCallbackArg<T>> GetExchangeHandle(const TMessage& message)
    {
        return this->template GetExchangeHandleInternal<MessageCallback<T>, ExchangeHandleBoundCallbackArg<T>>(message);
    }

    MessageCallback<> SubscribeToMessage(const TMessage& message, MessageCallback<> callback)
    {
        GetExchangeHandle(message)->SubscribeToMessage(callback);
        return callback;
    }
    template<class T> MessageCallback<T> SubscribeToMessage(const TMessage& message, MessageCallback<T> callback)
    {
        GetExchangeHandle<T>(message)->SubscribeToMessage(callback);
        return callback;
    }
    template<class T>
    SubscribeHandleBoundCallbackArg<T> SubscribeToMessage(const TMessage& message, std::type_identity_t<T> value,
                                                          MessageCallback<T> callback)
    {
        // The value is compared with == when something is published, so a subscriber bound to 3
        // hears of 3 and not of 4.
        GetExchangeHandle<T>(message)->SubscribeToMessage(value, callback);
        return {callback, value};
    }

    bool UnsubscribeFromMessage(const TMessage& message, const MessageCallback<>& callback)
    {
        return GetExchangeHandle(message)->UnsubscribeFromMessage(callback);
    }
    template<class T> bool UnsubscribeFromMessage(const TMessage& message, const MessageCallback<T>& callback)
    {
        return GetExchangeHandle<T>(message)->UnsubscribeFromMessage(callback);
    }
    template<class T>
    bool UnsubscribeFromMessage(const TMessage& message, const std::type_identity_t<T>& value,
                                const MessageCallback<T>& callback)
    {
        return GetExchangeHandle<T>(message)->UnsubscribeFromMessage(value, callback);
    }
    template<class T>
    bool UnsubscribeFromMessage(const TMessage& message, const SubscribeHandleBoundCallbackArg<T>& subscribeHandle)
    {
        return UnsubscribeFromMessage<T>(message, subscribeHandle.m_object, subscribeHandle.m_callback);
    }

    void PublishMessage(const TMessage& message) { GetExchangeHandle(message)->PublishMessage(); }
    template<class T>
    void PublishMessage(const TMessage& message, T value, MessageBroadcastType messageType = MessageBroadcastType::Both)
    {
        // A text in quotes becomes a std::string here as well, so bound texts are compared by
        // content and not by address.
        GetExchangeHandle<detail::Carried<T>>(message)->PublishMessage(std::move(value), messageType);
    }
};

// Message and callback type both follow from T, so there is one handle for each T. The type named
// or deduced at compile time counts: a derived struct published as itself doesn't reach the
// subscribers of its base.
class MessageExchangeStruct : public MessageExchangeBase<std::type_index> {
public:
    template<class T> std::shared_ptr<ExchangeHandle<T>> GetExchangeHandle()
    {
        return GetExchangeHandleInternal<MessageCallback<T>, ExchangeHandle<T>>(typeid(T));
    }
    template<class T> MessageCallback<T> SubscribeToMessage(MessageCallback<T> callback)
    {
        GetExchangeHandle<T>()->SubscribeToMessage(callback);
        return callback;
    }
    template<class T> bool UnsubscribeFromMessage(const MessageCallback<T>& callback)
    {
        return GetExchangeHandle<T>()->UnsubscribeFromMessage(callback);
    }
    // Without an argument, T has to be named and a value made from {} is published, which suits
    // messages that carry no data.
    template<class T> void PublishMessage(T data = {}) { GetExchangeHandle<T>()->PublishMessage(std::move(data)); }
};

} // namespace Ostrel
