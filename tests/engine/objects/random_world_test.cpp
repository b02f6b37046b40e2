// Hooks that do anything at any time: whatever they destroy, move, switch or load, each component's life stays whole.
#include "tests/engine/game_loop.h"
#include <random>

namespace engine {
namespace {

struct Life {
    int created = 0, enabled = 0, destroyed = 0;
};

class Unruly : public Component {
    TYPE(Unruly)
public:
    void OnCreate() override
    {
        m_life = s_lives.size();
        s_lives.push_back({1});
        Act();
    }
    void OnEnable() override { ++Mine().enabled, Act(); }
    void OnStart() override { Act(); }
    void OnFrame() override { Act(); }
    void OnDisable() override { --Mine().enabled, Act(); }
    void OnDestroy() override { ++Mine().destroyed, Act(); }

    static void Begin(int seed)
    {
        s_lives.clear();
        s_seed = seed;
        s_deeds = s_depth = 0;
    }
    static void Do(int deed);

    static inline std::vector<Life> s_lives;
    static inline int s_seed, s_deeds, s_depth;
    static constexpr int MostDeeds = 600;

private:
    Life& Mine() { return s_lives[m_life]; }
    void Act()
    {
        if (s_deeds >= MostDeeds || s_depth > 6) return;
        ++s_depth;
        Do(s_deeds++);
        --s_depth;
    }
    size_t m_life = 0;
};
DESCRIBE(Unruly, Component) {}

std::vector<Ref<SceneObject>> Everybody()
{
    std::vector<Ref<SceneObject>> all;
    auto add = [&](auto& self, SceneObject& object) -> void {
        all.push_back(&object);
        for (auto& child : object.Children()) self(self, *child);
    };
    for (auto& scene : Scenes::All())
        for (auto& root : scene->Roots()) add(add, *root);
    return all;
}

void Unruly::Do(int deed)
{
    std::mt19937 chance(s_seed * 1000 + deed);
    auto any = [&](size_t count) { return int(chance() % count); };
    auto all = Everybody();
    int what = any(12);
    if (all.empty()) what = 0;
    auto& object = all.empty() ? SceneObject::Create("first") : *all[any(all.size())];
    auto& other = all.empty() ? object : *all[any(all.size())];
    auto components = object.GetAll<Unruly>();
    Component* component = components.empty() ? nullptr : components[any(components.size())].Get();
    switch (what) {
    case 0: SceneObject::Create("o" + std::to_string(deed), any(3) ? &object : nullptr).Add<Unruly>(); break;
    case 1: object.Add<Unruly>(); break;
    case 2: Copy(object, any(2) ? &other : nullptr); break;
    case 3: Destroy(object); break;
    case 4: DestroyNow(object); break;
    case 5:
        if (component) any(2) ? Destroy(*component) : DestroyNow(*component);
        break;
    case 6:
        if (!other.IsBelow(object)) object.SetParent(&other);
        break;
    case 7: object.SetParent(nullptr); break;
    case 8: object.SetActive(!object.IsActiveSelf()); break;
    case 9:
        if (component) component->SetEnabled(!component->IsEnabled());
        break;
    case 10: Scenes::Load("unruly"); break;
    case 11:
        if (any(2))
            Scenes::Unload("unruly");
        else
            Scenes::KeepAcrossLoads(object);
        break;
    }
}

std::string LiveThrough(int seed)
{
    Unruly::Begin(seed);
    {
        GameLoop loop;
        loop.content.Write("scenes/unruly.json", R"({"objects": [
            {"name": "A", "components": [{"type": "Unruly"}], "children": [
                {"name": "B", "components": [{"type": "Unruly"}, {"type": "Unruly"}]},
                {"name": "C", "components": [{"type": "Unruly"}]}]},
            {"name": "D", "components": [{"type": "Unruly"}]}]})");
        for (int frame = 0; frame < 20; ++frame) {
            if (frame % 4 == 0) Scenes::Load("unruly");
            loop.Frames(1);
        }
    }
    std::string wrong;
    for (size_t i = 0; i < Unruly::s_lives.size(); ++i) {
        auto& life = Unruly::s_lives[i];
        if (life.destroyed != 1 || life.enabled != 0)
            wrong += " #" + std::to_string(i) + " destroyed " + std::to_string(life.destroyed) + " enabled " +
                     std::to_string(life.enabled);
    }
    return wrong;
}

TEST(RandomWorld, EachLifeIsWhole)
{
    int wild = 0;
    for (int seed = 0; seed < 60; ++seed) {
        EXPECT_EQ(LiveThrough(seed), "") << "seed " << seed;
        if (Unruly::s_deeds > 100) ++wild;
    }
    EXPECT_GT(wild, 30) << "most worlds should live long enough to prove something";
}

} // namespace
} // namespace engine
