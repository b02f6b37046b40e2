// What the platform's game services have in common: leaderboards, the local player and saved games.
//
// A service asks its native side, which answers through a listener. Each answer carries the number of the request, so
// that many can be under way at once. A request is a routine: start it where its result is needed. It waits for as long
// as the native side takes, and whoever stops it hears nothing more.
//
//     service->StartRoutine(service->LoadLeaderboards({"weekly"}, list, [](bool success) { ... }));
//
// Values cross the border as texts of fields with "|" between them.
#pragma once
#include "engine/base/format.h"
#include "engine/base/signal.h"
#include "engine/render/picture.h"
#include "game/core/process_manager.h"
#include "game/gameservices/namespace.h"

namespace Ostrel::GameServices {

inline constexpr std::string_view Separator = "|";
inline constexpr std::string_view DateFormatString = "o";

// None when there are more or fewer fields.
std::optional<std::vector<std::string>> SplitFields(std::string_view text, size_t count);
void LogUnsupported(std::string_view format); // {0} is the name of the platform

// Both sides of a service. Without them every request fails at once.
template<class N, class L> class IReferencesHolder {
public:
    using NativeSide = N;
    using Listener = L;
    virtual ~IReferencesHolder() = default;
    virtual N* GetNative() const = 0;
    virtual L* GetListener() const = 0;
    bool AreReferencesValid() const { return GetNative() && GetListener(); }
};

// Where the answers of a native side arrive: an event for each kind.
class IGameServiceListener {
public:
    virtual ~IGameServiceListener() = default;
    virtual std::string Name() const { return {}; } // of the object to which native messages go
    virtual void Clear() {}                         // forgets whom it asks about what it reads
};

template<class Holder> class GameService : public Object, public ISystem, public Holder {
public:
    using NativeSide = typename Holder::NativeSide;
    using Listener = typename Holder::Listener;

    GameService()
    {
        Ref<ISystem> self(this);
        ProcessManager::SubscribeToAction(self, SystemAction::AppInitialise, [this](Object*) { OnAppInitialise(); });
        ProcessManager::SubscribeToAction(self, SystemAction::AppShutdown, [this](Object*) { OnAppShutdown(); });
    }
    NativeSide* GetNative() const override { return m_native.get(); }
    Listener* GetListener() const override { return m_listener.get(); }

    // By the owner: before the first request, and when he is done.
    void Initialise()
    {
        if (this->AreReferencesValid()) m_native->Initialise(m_listener->Name(), Separator);
    }
    void Deinitialise()
    {
        if (this->AreReferencesValid()) m_native->Deinitialise();
    }

protected:
    virtual void ListenTo(Listener&) {} // to what comes without a request; adds to m_handlers

    std::shared_ptr<Listener> m_listener;
    std::shared_ptr<NativeSide> m_native;
    std::vector<Connection> m_handlers; // from AppInitialise to AppShutdown

private:
    void OnAppInitialise()
    {
        m_handlers.clear();
        if (this->AreReferencesValid()) ListenTo(*m_listener);
    }
    void OnAppShutdown()
    {
        m_handlers.clear();
        if (!this->AreReferencesValid()) return;
        m_listener->Clear();
        if (dynamic_cast<Component*>(m_listener.get())) m_listener.reset(); // it leaves the scene
    }
};

// --- requests --------------------------------------------------------------------------------------------------------

// One question to a native side. It ends with the routine that holds it, and its handlers with it.
class Request {
public:
    Request();
    int32_t HashCode() const { return m_hashCode; }

    // Answers to other requests pass by.
    template<class... A, class F> void On(Signal<int32_t, A...>& event, F handler)
    {
        m_handlers.push_back(event.Add([own = m_hashCode, handler](int32_t hashCode, A... values) {
            if (hashCode == own) handler(values...);
        }));
    }
    void CompletedBy(Signal<int32_t, bool>& event)
    {
        On(event, [this](bool success) {
            m_success = success;
            m_completed = true;
        });
    }

private:
    friend Routine Ask(std::function<bool(Request&)> begin, std::function<void(bool)> end);
    std::vector<Connection> m_handlers;
    int32_t m_hashCode;
    bool m_success = false, m_completed = false;
};

// `begin` listens and asks; it answers false when there is nobody to ask. `end` hears whether all went well.
Routine Ask(std::function<bool(Request&)> begin, std::function<void(bool)> end);

template<class N, class L>
Routine Ask(Ref<IReferencesHolder<N, L>> holder, std::function<void(Request&, N& native, L& listener)> begin,
            std::function<void(bool)> end)
{
    return Ask(
        [holder, begin](Request& request) {
            if (!holder || !holder->AreReferencesValid()) return false;
            begin(request, *holder->GetNative(), *holder->GetListener());
            return true;
        },
        std::move(end));
}

// The caller's list, which the request shares with him, or one for nobody.
template<class T> std::shared_ptr<T> ListOrOwn(std::shared_ptr<T> list) { return list ? list : std::make_shared<T>(); }

template<class F, class... A> void CallBack(const F& callback, const A&... results)
{
    if (callback) callback(results...);
}

// --- listeners -------------------------------------------------------------------------------------------------------

// Each listener has one table of its events, a line `E(name, what it carries ...)` for each. These make of it the
// events themselves, the operations that raise them, and the native messages of the same names.
#define PICK_TYPES_(_0, _1, _2, chosen, ...) chosen
#define BY_COUNT_(name, ...) PICK_TYPES_(_ __VA_OPT__(, ) __VA_ARGS__, name##2, name##1, name##0, _)
#define TYPED_0()
#define TYPED_1(A) A a
#define TYPED_2(A, B) A a, B b
#define NAMED_0()
#define NAMED_1(A) a
#define NAMED_2(A, B) a, b
#define TYPED_(...) BY_COUNT_(TYPED_, __VA_ARGS__)(__VA_ARGS__)
#define NAMED_(...) BY_COUNT_(NAMED_, __VA_ARGS__)(__VA_ARGS__)

#define LISTENER_EVENT(name, ...) Signal<__VA_ARGS__> On##name;
#define LISTENER_TRIGGER(name, ...) virtual void Trigger##name##Event(TYPED_(__VA_ARGS__)) = 0;
#define LISTENER_FIRE(name, ...)                                                                                       \
    void Trigger##name##Event(TYPED_(__VA_ARGS__)) override { this->On##name.Fire(NAMED_(__VA_ARGS__)); }
#define LISTENER_HANDLER(name, ...)                                                                                    \
    void name(std::string text) { this->Raise(this->On##name, text); }
#define LISTENER_MEMBER(name, ...) MEMBER_(name)

// Turns native messages into events. What can't be read raises nothing. `Base` is the listener's interface; the class
// that derives from this one reads the values that only it knows.
template<class Base, class Reader> class MessageListener : public Base {
public:
    void SetHashCode(std::string text) { m_hashCode = Parse<int32_t>(text).value_or(0); }

protected:
    void Raise(Signal<>& event, const std::string&) { event.Fire(); }
    void Raise(Signal<int32_t>& event, const std::string&) { event.Fire(m_hashCode); }
    template<class T> void Raise(Signal<T>& event, const std::string& text)
    {
        T value{};
        if (Read(text, value)) event.Fire(value);
    }
    template<class T> void Raise(Signal<int32_t, T>& event, const std::string& text)
    {
        T value{};
        if (Read(text, value)) event.Fire(m_hashCode, value);
    }

private:
    template<class T> bool Read(const std::string& text, T& value)
    {
        if constexpr (std::is_same_v<T, bool>) {
            auto read = Parse<bool>(text);
            value = read.value_or(false);
            return read.has_value();
        } else if constexpr (std::is_same_v<T, std::string>) {
            value = text;
            return true;
        } else
            return static_cast<Reader*>(this)->ReadValue(text, value);
    }
    int32_t m_hashCode = 0;
};

// Of the texts in which native sides send pictures: compressed as ASTC with blocks of 12 x 12 pixels.
bool TryGetImageTexture(const std::string& imageDataString, int height, int width, Asset<Picture>& texture);

// A listener that stands in the scene, where native messages find it by the name of its object. It goes with the last
// holder.
template<class T> std::shared_ptr<T> MakeSceneListener(std::string name)
{
    auto& object = SceneObject::Create(std::move(name));
    Scenes::KeepAcrossLoads(object);
    return std::shared_ptr<T>(&object.Add<T>(), [held = Ref<SceneObject>(&object)](T*) { Destroy(held); });
}

// A listener that macOS calls by a function, from a thread of its own. All that listens lives on the main thread.
void OnMainThread(std::function<void()> call);
template<class Messages> class MacOSListener : public Messages {
public:
    MacOSListener() { s_latest = this; }
    ~MacOSListener() override
    {
        if (s_latest == this) s_latest = nullptr;
    }
    static void Callback(const char* methodNamePtr, const char* methodParamPtr) // the one made last gets it
    {
        OnMainThread([method = std::string(methodNamePtr ? methodNamePtr : ""),
                      text = std::string(methodParamPtr ? methodParamPtr : "")] {
            if (s_latest) s_latest->Receive(method, text);
        });
    }

private:
    virtual void Receive(const std::string& method, const std::string& text) = 0;
    static inline MacOSListener* s_latest = nullptr;
};

} // namespace Ostrel::GameServices
