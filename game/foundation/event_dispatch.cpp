/*
 * Keeps, for each event name, the objects that want to hear it, and calls their handlers in order
 * of priority. Registering and withdrawing leave the sorted list alone and work on pending ones;
 * Raise merges those in and then walks a copy, so a handler may register, withdraw or raise again.
 * The three public ways of raising share Raise and differ in how they wrap each call. All of it
 * lives in one Bus for the session.
 */
#include "game/foundation/event_dispatch.h"
#include "engine/app/session.h"
#include "engine/json/show.h"
#include "engine/log/guard.h"
#include "engine/log/trace.h"
#include <unordered_set>

namespace Krell::QXEventDispatch {

namespace {
struct Interest {
    Ref<Object> object;
    const Method* method; // none: the listener's type has no such handler
    Priority priority;
};

struct EventList {
    std::vector<Interest> interested; // sorted by priority, in order of registration within one
    std::vector<Interest> pendingInterested;
    std::vector<Ref<Object>> pendingUninterested;
    // Deliveries under way walk a copy, so that an event may be raised inside its own delivery.
    std::vector<std::unique_ptr<std::vector<Interest>>> deliveries;
    // Raises of this event under way, and so also the index of the copy that the next one takes.
    size_t depth = 0;

    void ProcessPending();
};

// Hashes a string_view as it is, so that finding an event by name needs no temporary std::string.
struct TextHash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

struct Bus {
    std::unordered_map<std::string, EventList, TextHash, std::equal_to<>> events;
    std::unordered_set<uint64_t> listeners; // that were ever registered and still live
    // Raises under way by their number of arguments, 1 to 3, over all events together.
    int depth[4] = {};
    bool followsDestruction = false;
};
Session<Bus> s_bus;

std::string Describe(std::string_view eventName, std::span<const Value> parameters)
{
    std::string text(eventName);
    for (auto& parameter : parameters) text += (&parameter == parameters.data() ? " " : ", ") + Show(parameter);
    return text;
}

// Pointers into an unordered_map survive insertions, so a raise can keep its list while handlers
// register for new events.
EventList* Find(std::string_view eventName)
{
    auto found = s_bus->events.find(eventName);
    return found == s_bus->events.end() ? nullptr : &found->second;
}

bool Has(const std::vector<Interest>& list, const Object* object)
{
    return std::any_of(list.begin(), list.end(), [&](auto& i) { return i.object == object; });
}

// Forgotten clean-up must not leak: whatever dies is dropped from every list. Deliveries under way see it as none.
void FollowDestruction()
{
    // The exchange returns the old flag, so the callback is added once for each Bus.
    if (std::exchange(s_bus->followsDestruction, true)) return;
    Objects::OnDestroyed([](uint64_t id) {
        // An object that never registered isn't among the listeners, and its end costs no walk
        // over the events.
        if (!s_bus.IsMade() || !s_bus->listeners.erase(id)) return;
        for (auto& [name, list] : s_bus->events) {
            auto dead = [id](auto& interest) { return interest.object.Id() == id; };
            std::erase_if(list.interested, dead);
            std::erase_if(list.pendingInterested, dead);
        }
    });
}

void EventList::ProcessPending()
{
    if (pendingInterested.empty() && pendingUninterested.empty()) return;
    interested.insert(interested.end(), pendingInterested.begin(), pendingInterested.end());
    pendingInterested.clear();
    for (auto& object : pendingUninterested)
        std::erase_if(interested, [&](auto& i) { return i.object.Id() == object.Id(); });
    pendingUninterested.clear();
    // New interests were appended behind the old ones, and a stable sort keeps them there within
    // one priority. Highest has the smallest value and so comes first.
    std::stable_sort(interested.begin(), interested.end(), [](auto& a, auto& b) { return a.priority < b.priority; });
}
} // namespace

void RegisterInterest(std::string_view eventName, Object* interested, Priority priority)
{
    if (!interested) throw std::invalid_argument("Nobody was registered for the event " + std::string(eventName));
    FollowDestruction();
    auto* list = Find(eventName);
    if (!list) list = &s_bus->events[std::string(eventName)];
    // Takes back a withdrawal that is still waiting. Such an object is still in the sorted list,
    // so the next check returns and it keeps its old place and priority.
    std::erase_if(list->pendingUninterested, [&](auto& object) { return object == interested; });
    if (Has(list->interested, interested) || Has(list->pendingInterested, interested)) return;
    s_bus->listeners.insert(interested->Id());
    // Looked up once, here: for StartRunning it is Event_StartRunning. Where there is none, Raise
    // turns to AnyEventListener.
    auto* method = interested->GetType().FindMethod("Event_" + std::string(eventName));
    list->pendingInterested.push_back({interested, method, priority});
}

// A pending interest goes at once, while one in the sorted list is only marked and goes with the
// next raise. Until then a delivery under way can still reach the object.
static void Withdraw(EventList& list, Object* object)
{
    std::erase_if(list.pendingInterested, [&](auto& i) { return i.object == object; });
    // Remembered even for an object that isn't registered, unless nothing could come of it.
    if (Has(list.interested, object)) list.pendingUninterested.push_back(object);
}

void UnregisterInterest(std::string_view eventName, Object* uninterested)
{
    if (auto* list = Find(eventName); list && uninterested) Withdraw(*list, uninterested);
}

void UnregisterAllInterests(Object* uninterested)
{
    if (!uninterested) return;
    for (auto& [name, list] : s_bus->events) Withdraw(list, uninterested);
}

template<class F> static void Raise(std::string_view eventName, std::span<const Value> parameters, F&& deliver)
{
    Trace::Add("event", [&] { return Describe(eventName, parameters); });
    auto* list = Find(eventName);
    if (!list) return;
    // Must come before the copy is made, or what was registered since the last raise would be left
    // out.
    list->ProcessPending();
    if (list->interested.empty()) return;

    // Each level of nesting has its own copy: the outer raise uses deliveries[0], one of the same
    // event from inside a handler deliveries[1]. The unique_ptr keeps the outer copy in place when
    // this vector grows. Copies stay for later raises.
    if (list->deliveries.size() == list->depth) list->deliveries.push_back(std::make_unique<std::vector<Interest>>());
    auto& delivery = *list->deliveries[list->depth];
    delivery = list->interested;
    // Lowers the depth even when a handler throws, so that the next raise starts from the right
    // copy.
    struct Depth {
        size_t& depth;
        explicit Depth(size_t& depth) : depth(depth) { ++depth; }
        ~Depth() { --depth; }
    } depth(list->depth);
    for (auto& interest : delivery) {
        // Asked for just before each call, since an earlier handler may have destroyed this
        // listener.
        Object* object = interest.object.Get();
        if (!object) continue;
        if (!interest.method) {
            if (auto* listener = dynamic_cast<AnyEventListener*>(object)) listener->OnEvent(eventName);
            continue;
        }
        deliver(*object, [&] {
            if (interest.method->Call(*object, parameters) == CallResult::WrongArgument)
                throw std::invalid_argument("The event " + std::string(eventName) + " carries an argument that " +
                                            object->GetType().FullName() + " does not take");
        });
    }
}

void GenerateEvent(std::string_view eventName, std::span<const Value> parameters)
{
    Raise(eventName, parameters, [](Object&, auto&& call) { call(); });
}
void GenerateEventOneByOne(std::string_view eventName, std::span<const Value> parameters, const Delivery& deliver)
{
    Raise(eventName, parameters, [&](Object& listener, auto&& call) { deliver(listener, call); });
}
void GenerateEventForAll(std::string_view eventName, std::span<const Value> parameters)
{
    Raise(eventName, parameters, [&](Object& listener, auto&& call) {
        try {
            call();
        } catch (...) { // only then its name is worth the memory
            PublishException(std::current_exception(), listener.GetType().FullName() + " at " + std::string(eventName));
        }
    });
}

detail::Depth::Depth(int count) : count(count)
{
    constexpr int kDeepest = 5;
    // With five under way the sixth throws before it is counted. The destructor doesn't run for an
    // object whose constructor threw, so the count stays right.
    if (s_bus->depth[count] == kDeepest)
        throw std::logic_error("More than five events with " + std::to_string(count) +
                               " arguments are raised inside one another: does a handler answer with its own event?");
    ++s_bus->depth[count];
}
detail::Depth::~Depth() { --s_bus->depth[count]; }

} // namespace Krell::QXEventDispatch
