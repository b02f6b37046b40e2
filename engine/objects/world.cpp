#include "engine/objects/world.h"
#include "engine/app/app.h"
#include "engine/app/frame.h"
#include "engine/app/time.h"
#include "engine/log/log.h"
#include "engine/log/trace.h"
#include "engine/objects/describe.h"
#include "engine/objects/hook_mask.h"
#include "engine/objects/objects.h"

namespace engine {

World& World::Get()
{
    static World world;
    return world;
}

// --- lists of the passes ---------------------------------------------------------------------------------------------

uint64_t World::KeyOf(const Component& component)
{
    return uint64_t(component.GetType().order + 0x8000) << 48 | component.m_number;
}

void World::PassList::Settle()
{
    if (hasLeavers) {
        std::erase_if(entries, [](auto& entry) { return !entry.component; });
        hasLeavers = false;
    }
    if (added.empty()) return;
    auto earlier = [](const Entry& a, const Entry& b) { return a.key < b.key; };
    std::sort(added.begin(), added.end(), earlier);
    // Merged from the back, without further memory: pooled objects come and go in every frame.
    size_t old = entries.size(), fresh = added.size(), to = old + fresh;
    entries.resize(to);
    while (fresh) entries[--to] = old && earlier(added[fresh - 1], entries[old - 1]) ? entries[--old] : added[--fresh];
    added.clear();
}

void World::EnterLists(Component& component)
{
    if (component.m_listed) return;
    component.m_listed = true;
    for (uint32_t hooks = component.m_hooks & ~HookStart; hooks; hooks &= hooks - 1)
        m_lists[__builtin_ctz(hooks)].added.push_back({KeyOf(component), &component});
}

void World::LeaveLists(Component& component)
{
    if (!component.m_listed) return;
    component.m_listed = false;
    uint64_t key = KeyOf(component);
    for (uint32_t hooks = component.m_hooks & ~HookStart; hooks; hooks &= hooks - 1) {
        PassList& list = m_lists[__builtin_ctz(hooks)];
        auto added =
            std::find_if(list.added.begin(), list.added.end(), [&](auto& e) { return e.component == &component; });
        if (added != list.added.end()) {
            list.added.erase(added);
            continue;
        }
        auto entry = std::lower_bound(list.entries.begin(), list.entries.end(), key,
                                      [](auto& e, uint64_t k) { return e.key < k; });
        for (; entry != list.entries.end() && entry->key == key; ++entry)
            if (entry->component == &component) {
                entry->component = nullptr;
                list.hasLeavers = true;
            }
    }
}

void World::RunHook(Hook hook, void (Component::*call)(), std::string_view name)
{
    ForEach(hook, name, [call](Component& component) { (component.*call)(); });
}

// --- coming alive ----------------------------------------------------------------------------------------------------

// Flags first, so that hooks see the whole tree as it will be.
void World::SetActiveFlags(SceneObject& object, bool active)
{
    active = active && object.m_activeSelf;
    if (object.m_active == active) return;
    object.m_active = active;
    if (object.m_rect) ++canvasVersion;
    for (auto& child : object.m_children) SetActiveFlags(*child, active);
}

void World::CollectComponents(SceneObject& object, bool activeOnly)
{
    if (activeOnly && !object.m_active) return;
    for (auto& component : object.m_components) m_scratch.push_back(component.get());
    for (auto& child : object.m_children) CollectComponents(*child, activeOnly);
}

void World::StopObjectRoutines(SceneObject& object)
{
    if (object.m_active) return; // switched on again by a hook
    object.StopRoutines();
    for (size_t i = 0; i < object.m_children.size(); ++i) StopObjectRoutines(*object.m_children[i]);
}

void World::Refresh(SceneObject& object)
{
    bool above = object.m_parent ? object.m_parent->m_active : object.m_scene && object.m_scene->m_alive;
    bool active = above && object.m_activeSelf;
    if (active == object.m_active) return;
    size_t first = m_scratch.size();
    if (active) {
        SetActiveFlags(object, true);
        CollectComponents(object, true);
        size_t last = m_scratch.size();
        // Each is asked anew whether it is still due: hooks may switch things off or create more.
        for (size_t i = first; i < last; ++i) Create(*m_scratch[i]);
        for (size_t i = first; i < last; ++i) GoLive(*m_scratch[i]);
    } else {
        CollectComponents(object, true);
        SetActiveFlags(object, false);
        size_t last = m_scratch.size();
        for (size_t i = first; i < last; ++i) GoDead(*m_scratch[i]);
        for (size_t i = first; i < last; ++i)
            if (!m_scratch[i]->m_owner->m_active) m_scratch[i]->StopRoutines();
        StopObjectRoutines(object);
    }
    m_scratch.resize(first);
}

void World::Refresh(Component& component)
{
    if (component.m_owner && component.m_owner->m_rect) ++canvasVersion;
    if (component.m_enabled)
        GoLive(component);
    else
        GoDead(component);
}

void World::Create(Component& component)
{
    // A number without m_created: its OnDestroy has run, and there is no second life.
    if (component.m_number || !component.m_owner->m_active || component.IsDestroyed()) return;
    auto& type = component.GetType();
    if (!type.hooks) type.hooks = FindOverriddenHooks(component);
    component.m_hooks = *type.hooks;
    component.m_number = ++m_number;
    component.m_created = true;
    bool fine = Guard(type.Name(), [&] { component.OnCreate(); });
    if (!fine) component.m_enabled = false;
}

void World::GoLive(Component& component)
{
    if (component.m_live || !component.m_created || !component.m_enabled || !component.m_owner->m_active ||
        component.IsDestroyed())
        return;
    component.m_live = true;
    Guard(component.GetType().Name(), [&] { component.OnEnable(); });
    if (!component.m_live) return;
    if (component.m_started)
        EnterLists(component);
    else
        m_toStart.push_back(&component);
}

void World::GoDead(Component& component)
{
    if (!component.m_live || (component.m_enabled && component.m_owner->m_active)) return;
    component.m_live = false;
    LeaveLists(component);
    Guard(component.GetType().Name(), [&] { component.OnDisable(); });
}

bool World::IsDoomed(const Component& component) const
{
    if (component.m_doomed) return true;
    for (auto* object = component.m_owner; object; object = object->m_parent)
        if (object->m_doomed) return true;
    return false;
}

void World::StartPass()
{
    for (int round = 0; !m_toStart.empty(); ++round) {
        if (round == 1000) {
            auto late = m_toStart.front();
            m_toStart.clear();
            Log::Error("The start pass found no end: each OnStart makes another component that is due. The last is " +
                       (late ? std::string(late->GetType().Name()) : "gone") + ".");
            return;
        }
        m_starting.swap(m_toStart);
        std::sort(m_starting.begin(), m_starting.end(), [](auto& a, auto& b) {
            auto *x = a.Get(), *y = b.Get();
            return x && y ? KeyOf(*x) < KeyOf(*y) : x && !y;
        });
        for (size_t i = 0; i < m_starting.size(); ++i) {
            Component* component = m_starting[i].Get();
            if (!component || !component->m_live || component->m_started || IsDoomed(*component)) continue;
            component->m_started = true;
            if (component->m_hooks & HookStart) Guard(component->GetType().Name(), [&] { component->OnStart(); });
            if (component->m_live) EnterLists(*component);
        }
        m_starting.clear();
    }
}

// --- hierarchy -------------------------------------------------------------------------------------------------------

void World::Attach(std::unique_ptr<SceneObject> object, SceneObject* parent, Scene* scene)
{
    SceneObject& added = *object;
    ++canvasVersion;
    added.m_parent = parent;
    added.Moved();
    if (parent) {
        added.m_scene = nullptr;
        parent->m_children.push_back(std::move(object));
    } else {
        if (!added.m_scene && scene && scene->m_alive && scene->m_state == Scene::State::Loaded) added.m_scene = scene;
        if (!added.m_scene) added.m_scene = &DefaultScene();
        added.m_scene->m_roots.push_back(std::move(object));
    }
    Refresh(added);
}

std::unique_ptr<SceneObject> World::Detach(SceneObject& object)
{
    ++canvasVersion;
    auto& siblings = object.Siblings();
    auto at = std::find_if(siblings.begin(), siblings.end(), [&](auto& s) { return s.get() == &object; });
    auto taken = std::move(*at);
    siblings.erase(at);
    return taken;
}

Component& World::AddComponent(SceneObject& object, const TypeInfo& type,
                               const std::function<void(Component&)>& prepare)
{
    if (!type.create || !type.Is(TypeOf<Component>()))
        throw std::logic_error(type.FullName() + " is no component that can be added");
    auto* component = static_cast<Component*>(type.create());
    component->m_owner = &object;
    object.m_components.emplace_back(component);
    if (prepare) prepare(*component);
    if (object.m_rect) ++canvasVersion;
    Create(*component);
    GoLive(*component);
    return *component;
}

// --- destruction -----------------------------------------------------------------------------------------------------

void World::MarkForDestruction(SceneObject& object)
{
    if (object.m_doomed || object.IsDestroyed()) return;
    object.m_doomed = true;
    m_doomedObjects.push_back(&object);
}
void World::MarkForDestruction(Component& component)
{
    if (component.m_doomed || component.IsDestroyed()) return;
    component.m_doomed = true;
    m_doomedComponents.push_back(&component);
}

namespace {
struct Farewell {
    std::vector<const Object*>& dying;
    Farewell(std::vector<const Object*>& dying, const Object& object) : dying(dying) { dying.push_back(&object); }
    ~Farewell() { dying.pop_back(); }
};
} // namespace

// OnDestroy for all below that hasn't had it. Hooks may bring in more: then it's true, and there is more to tell.
bool World::SayFarewell(SceneObject& object)
{
    bool told = false;
    size_t first = m_scratch.size();
    CollectComponents(object, false);
    for (size_t i = first, last = m_scratch.size(); i < last; ++i) {
        Component& component = *m_scratch[i];
        // A hook may take a child away from its dying parent: it lives on.
        auto isDue = [&] {
            return component.m_created && !component.IsDestroyed() && component.Owner().IsBelow(object);
        };
        if (!isDue()) continue;
        told = true;
        GoDead(component); // when this was called while the tree was being switched off
        if (!isDue()) continue;
        component.m_created = false;
        Guard(component.GetType().Name(), [&] { component.OnDestroy(); });
    }
    // What was taken away after its farewell has no life left: only its object goes on.
    for (size_t i = first; i < m_scratch.size(); ++i) {
        Component& component = *m_scratch[i];
        bool isOver = component.m_number && !component.m_created && !component.IsDestroyed();
        if (isOver && !component.Owner().IsBelow(object)) DestroyNow(component);
    }
    m_scratch.resize(first);
    return told;
}

void World::DestroyNow(SceneObject& object)
{
    if (object.IsDestroyed()) return;
    Farewell farewell(m_dying, object);
    object.m_activeSelf = false;
    Refresh(object);
    while (SayFarewell(object)) {
    }
    if (object.IsDestroyed()) return; // by a hook of its own
    auto mark = [](auto& self, SceneObject& dying) -> void {
        for (auto& component : dying.m_components) component->MarkDestroyed();
        for (auto& child : dying.m_children) self(self, *child);
        dying.MarkDestroyed();
    };
    mark(mark, object);
    m_graveyard.push_back(Detach(object));
}

void World::DestroyNow(Component& component)
{
    if (component.IsDestroyed()) return;
    Farewell farewell(m_dying, component);
    component.m_enabled = false;
    GoDead(component);
    component.StopRoutines();
    if (component.m_created) {
        component.m_created = false;
        Guard(component.GetType().Name(), [&] { component.OnDestroy(); });
    }
    if (component.IsDestroyed()) return;
    component.MarkDestroyed();
    if (component.m_owner->m_rect) ++canvasVersion;
    auto& siblings = component.m_owner->m_components;
    auto at = std::find_if(siblings.begin(), siblings.end(), [&](auto& s) { return s.get() == &component; });
    m_graveyard.push_back(std::move(*at));
    siblings.erase(at);
}

void World::DestroyMarked()
{
    for (;;) {
        if (!m_doomedComponents.empty()) {
            auto components = std::exchange(m_doomedComponents, {});
            for (auto& component : components)
                if (component) DestroyNow(*component);
        } else if (!m_doomedObjects.empty()) {
            auto objects = std::exchange(m_doomedObjects, {});
            for (auto& object : objects)
                if (object) DestroyNow(*object);
        } else if (auto going = std::ranges::find(m_scenes, Scene::State::Going, [](auto& s) { return s->m_state; });
                   going != m_scenes.end()) {
            Bury(**going);
        } else if (!m_graveyard.empty()) {
            std::exchange(m_graveyard, {}).clear(); // destructors may mark more
        } else
            return;
    }
}

// The list may grow meanwhile: hooks load scenes.
void World::Bury(Scene& scene, bool lastFirst)
{
    while (!scene.m_roots.empty()) DestroyNow(lastFirst ? *scene.m_roots.back() : *scene.m_roots.front());
    scene.MarkDestroyed();
    Trace::Add("scene", [&] { return "gone " + scene.m_name; });
    auto at = std::ranges::find(m_scenes, &scene, [](auto& s) { return s.get(); });
    m_graveyard.push_back(std::move(*at));
    m_scenes.erase(at);
}

void World::Clear()
{
    // Memory goes at the very end: what dies late may still look at what died early.
    while (!m_scenes.empty() || m_kept) { // the last hooks may still load scenes
        while (!m_scenes.empty()) Bury(*m_scenes.back(), true);
        if (!m_kept) break;
        while (!m_kept->m_roots.empty()) DestroyNow(*m_kept->m_roots.back());
        m_graveyard.push_back(std::move(m_kept));
    }
    m_doomedObjects.clear();
    m_doomedComponents.clear();
    m_graveyard.clear();
    m_toStart.clear();
    m_delayed.clear();
    for (auto& list : m_lists) list = {};
    m_number = 0;
}

// --- scenes ----------------------------------------------------------------------------------------------------------

Scene& World::KeptScene()
{
    if (!m_kept) {
        m_kept = std::make_unique<Scene>();
        m_kept->m_name = "kept";
        m_kept->m_state = Scene::State::Loaded;
        m_kept->m_alive = true;
    }
    return *m_kept;
}

Scene& World::DefaultScene()
{
    for (auto& scene : m_scenes)
        if (scene->m_alive && scene->m_state == Scene::State::Loaded) return *scene;
    return KeptScene();
}

static void FailWithout(std::string_view scene)
{
    App::Fail("The game can't go on: its scene \"" + std::string(scene) + "\" is missing or can't be read.");
}

Ref<Scene> World::LoadNeeded(std::string_view name)
{
    auto scene = Load(name);
    if (scene)
        scene->m_isNeeded = true;
    else
        FailWithout(name);
    return scene;
}

Ref<Scene> World::Load(std::string_view name)
{
    if (!source || !source->Has(name)) {
        Log::Error("There is no scene named \"" + std::string(name) + "\".");
        return nullptr;
    }
    auto& scene = m_scenes.emplace_back(std::make_unique<Scene>());
    scene->m_name = name;
    return scene.get();
}

void World::Unload(Scene& scene)
{
    if (&scene == m_kept.get()) return;
    scene.m_state = Scene::State::Going;
}

void World::Keep(SceneObject& root)
{
    if (!root.m_scene || root.m_scene == m_kept.get()) return;
    auto taken = Detach(root);
    root.m_scene = &KeptScene();
    root.m_scene->m_roots.push_back(std::move(taken));
}

std::vector<Ref<Scene>> World::LivingScenes() const
{
    std::vector<Ref<Scene>> living;
    for (auto& scene : m_scenes)
        if (scene->m_alive) living.push_back(scene.get());
    if (m_kept) living.push_back(m_kept.get());
    return living;
}

std::vector<Ref<Scene>> World::PendingScenes() const
{
    std::vector<Ref<Scene>> pending;
    for (auto& scene : m_scenes)
        if (scene->m_state == Scene::State::Pending) pending.push_back(scene.get());
    return pending;
}

void World::BringScenesAlive()
{
    std::vector<Scene*> pending;
    for (auto& scene : m_scenes)
        if (scene->m_state == Scene::State::Pending) pending.push_back(scene.get());
    for (Scene* scene : pending) {
        if (scene->m_state != Scene::State::Pending) continue; // unloaded by a hook of an earlier one
        bool isRead = Guard("the loading of scene " + scene->m_name, [&] {
            for (auto& root : source->Make(scene->m_name)) {
                root->m_scene = scene;
                scene->m_roots.push_back(std::move(root));
            }
        });
        if (scene->m_isNeeded && !isRead) FailWithout(scene->m_name);
        scene->m_state = Scene::State::Loaded;
        scene->m_alive = true;
        Trace::Add("scene", [&] { return "alive " + scene->m_name; });
        // The whole scene is one tree: every OnCreate before the first OnEnable.
        size_t first = m_scratch.size();
        for (auto& root : scene->m_roots) SetActiveFlags(*root, true);
        for (auto& root : scene->m_roots) CollectComponents(*root, true);
        size_t last = m_scratch.size();
        for (size_t i = first; i < last; ++i) Create(*m_scratch[i]);
        for (size_t i = first; i < last; ++i) GoLive(*m_scratch[i]);
        m_scratch.resize(first);
    }
}

// --- rectangles ------------------------------------------------------------------------------------------------------

void World::TellRectChanges()
{
    // What was told is noted after the pass: all components of one object hear of the same change.
    static std::vector<std::pair<Ref<SceneObject>, Rect>> told;
    told.clear();
    ForEach(HookRect, "OnRectChanged", [](Component& component) {
        auto* rect = component.m_owner->m_rect.get();
        if (!rect || rect->GetRect() == rect->m_told) return;
        told.emplace_back(component.m_owner, rect->GetRect());
        component.OnRectChanged();
    });
    for (auto& [object, rect] : told)
        if (object) object->m_rect->m_told = rect;
}

// --- messages of the host --------------------------------------------------------------------------------------------

void World::Tell(void (*call)(Component&))
{
    std::vector<Ref<Component>> all;
    for (auto& scene : LivingScenes())
        for (auto& root : scene->Roots()) {
            auto more = root->GetAllBelow<Component>();
            all.insert(all.end(), more.begin(), more.end());
        }
    for (auto& component : all)
        if (component && component->m_live) Guard(component->GetType().Name(), [&] { call(*component); });
}
void World::TellPause(bool paused)
{
    paused ? Tell([](Component& c) { c.OnPause(true); }) : Tell([](Component& c) { c.OnPause(false); });
}
void World::TellFocus(bool focused)
{
    focused ? Tell([](Component& c) { c.OnFocus(true); }) : Tell([](Component& c) { c.OnFocus(false); });
}
void World::TellQuit()
{
    Tell([](Component& c) { c.OnQuit(); });
}

// --- delayed calls ---------------------------------------------------------------------------------------------------

void World::CallLater(Component& component, const Method& method, double seconds)
{
    m_delayed.push_back({Time::Elapsed() + std::max(0.0, seconds), &component, &method});
}

void World::CancelLater(Component& component, std::string_view method)
{
    for (auto& call : m_delayed)
        if (call.component == &component && (method.empty() || call.method->name == method)) call.component = nullptr;
}

void World::RunDelayedCalls()
{
    if (m_delayed.empty()) return;
    double now = Time::Elapsed() + 1e-6;
    // In order of time, also when a long frame makes several due at once.
    auto earlier = [](auto& a, auto& b) { return a.due < b.due; };
    if (!std::is_sorted(m_delayed.begin(), m_delayed.end(), earlier))
        std::stable_sort(m_delayed.begin(), m_delayed.end(), earlier);
    for (size_t i = 0, count = m_delayed.size(); i < count; ++i) {
        auto call = m_delayed[i];
        if (call.due > now || !call.component) continue;
        m_delayed[i].component = nullptr;
        Guard(call.component->GetType().Name(), [&] { call.method->Call(*call.component, {}); });
    }
    std::erase_if(m_delayed, [](auto& call) { return !call.component; });
}

// --- the frame -------------------------------------------------------------------------------------------------------

namespace {
const FramePart s_parts[] = {
    {Phase::Scenes, "scenes", [] { World::Get().BringScenesAlive(); }},
    {Phase::Start, "start", [] { World::Get().StartPass(); }},
    {Phase::Pointer, "OnInput", [] { World::Get().RunHook(HookInput, &Component::OnInput, "OnInput"); }, 2},
    {Phase::Step, "OnStep", [] { World::Get().RunHook(HookStep, &Component::OnStep, "OnStep"); }},
    {Phase::Frame, "OnFrame", [] { World::Get().RunHook(HookFrame, &Component::OnFrame, "OnFrame"); }},
    {Phase::Delayed, "delayed calls", [] { World::Get().RunDelayedCalls(); }},
    {Phase::AfterFrame, "OnAfterFrame",
     [] { World::Get().RunHook(HookAfterFrame, &Component::OnAfterFrame, "OnAfterFrame"); }},
    {Phase::Destruction, "destruction", [] { World::Get().DestroyMarked(); }},
};
} // namespace

} // namespace engine
