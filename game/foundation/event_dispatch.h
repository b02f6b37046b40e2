// QXEventDispatch: the game's named events. Raising one calls "Event_" + name on every interested object, in order of
// priority.
//
//     QXEventDispatch::RegisterInterest("StartRunning", this, Priority::Highest);
//     QXEventDispatch::GenerateEvent("EndRunning", writer, std::string("Completed"));
//
// What is registered or withdrawn during a delivery counts from the event's next raise. A handler that takes another
// number of arguments is passed over; one whose arguments don't fit, or that throws, ends the raise, and the failure
// reaches the raiser. Interests of destroyed objects are dropped by themselves.
#pragma once
#include "game/namespaces.h"

namespace Krell::QXEventDispatch {

enum class Priority { Highest, High, Normal, Low, Lowest };
ENUM(Priority, Highest, High, Normal, Low, Lowest)

void RegisterInterest(std::string_view eventName, Object* interested, Priority priority = Priority::Normal);

// For those who are told by content which events to hear: called without the arguments where there is no handler.
class AnyEventListener {
public:
    virtual void OnEvent(std::string_view eventName) = 0;

protected:
    ~AnyEventListener() = default;
};
void UnregisterInterest(std::string_view eventName, Object* uninterested);
void UnregisterAllInterests(Object* uninterested);

// Any number of arguments; see Value for what fits what.
void GenerateEvent(std::string_view eventName, std::span<const Value> parameters);
inline void GenerateEvent(std::string_view eventName) { GenerateEvent(eventName, std::span<const Value>()); }

// For events whose listeners must not suffer from one another: `deliver` is handed each of them with its call, which
// throws what the listener throws.
using Delivery = std::function<void(Object& listener, const std::function<void()>& call)>;
void GenerateEventOneByOne(std::string_view eventName, std::span<const Value> parameters, const Delivery& deliver);
// A listener's failure is logged with its name, and the others go on.
void GenerateEventForAll(std::string_view eventName, std::span<const Value> parameters);

// One to three arguments. At most five raises of one such number can be under way inside one another; the sixth fails.
namespace detail {
struct Depth {
    explicit Depth(int count);
    ~Depth();
    int count;
};
} // namespace detail
template<class... A>
requires(sizeof...(A) >= 1 && sizeof...(A) <= 3 &&
         (!std::is_convertible_v<std::decay_t<A>, std::span<const Value>> &&
          ...)) void GenerateEvent(std::string_view eventName, const A&... parameters)
{
    detail::Depth depth(sizeof...(A));
    const Value values[] = {Value(parameters)...};
    GenerateEvent(eventName, std::span<const Value>(values));
}

} // namespace Krell::QXEventDispatch
