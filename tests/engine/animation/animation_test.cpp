// Clips, animators and clip players from files, stepped by hand: what is called when, and which values are written.
#include "engine/animation/animator.h"
#include "engine/animation/clip_player.h"
#include "engine/content/resources.h"
#include "engine/maths/colour.h"
#include "tests/engine/allocation_count.h"
#include "tests/engine/game_loop.h"

namespace engine {
namespace {

std::string s_told;
void Tell(const std::string& what) { s_told += (s_told.empty() ? "" : " ") + what; }

class Puppet : public Component {
    TYPE(Puppet)
public:
    void Step() { Tell("step"); }
    void Say(const std::string& word) { Tell(word); }
    void Say() { Tell("nothing"); }
    void Count(int number) { Tell(std::to_string(number)); }
    void Off() { Owner().SetActive(false); }
    void OnAnimated() override { ++m_animated; }
    void SetHeight(float height) { m_height = height; }
    float GetHeight() const { return m_height; }
    int m_animated = 0;
    float m_power = 0, m_height = 0;
    int m_number = 0;
    bool m_isOpen = false;
    Colour m_colour;
};
DESCRIBE(Puppet, Component)
{
    MEMBERS(m_power, m_number, m_isOpen, m_colour, Step, Count, Off)
    OVERLOAD(Say, void())
    OVERLOAD(Say, void(const std::string&))
    PROPERTY(Height, GetHeight, SetHeight)
}

class SaysSo : public StateHook {
    TYPE(SaysSo)
public:
    void OnStateEnter(Animator&) override { Tell("+" + m_name); }
    void OnStateExit(Animator&) override { Tell("-" + m_name); }
    std::string m_name;
};
DESCRIBE(SaysSo, StateHook) { MEMBERS(m_name) }

class AnimationTest : public testing::Test {
protected:
    AnimationTest()
    {
        s_told.clear();
        Write("steps.clip", R"({ "length": 1, "events": [ { "time": 1, "call": "Say", "value": "end" },
            { "time": 0, "call": "Say", "value": "start" }, { "time": 0.5, "call": "Step" } ] })");
        Write("round.clip", R"({ "length": 1, "loop": true, "events": [ { "time": 1, "call": "Say", "value": "end" },
            { "time": 0, "call": "Say", "value": "start" }, { "time": 0.5, "call": "Step" } ] })");
    }
    void Write(const std::string& name, const std::string& text)
    {
        loop.content.Write("resources/" + name + ".json", text);
    }
    std::string Frame(double seconds)
    {
        loop.Frames(1, seconds);
        return std::exchange(s_told, {});
    }
    // An animator with one layer, given as JSON.
    Animator& Play(const std::string& parameters, const std::string& layer)
    {
        Write("test.animator", "{ \"parameters\": {" + parameters + "}, \"layers\": [ {" + layer + "} ] }");
        Animator& animator = object.Add<Animator>();
        animator.SetController(Resources::Load<AnimatorController>("test"));
        return animator;
    }

    GameLoop loop;
    SceneObject& object = SceneObject::Create("puppet");
    Puppet& puppet = object.Add<Puppet>();
};

TEST_F(AnimationTest, EveryEventPassedIsToldOnceAndInOrder)
{
    struct {
        const char* clip;
        std::vector<double> frames;
        std::vector<std::string> told;
    } cases[] = {
        {"steps", {0.25, 0.25, 0.5, 1}, {"start", "step", "end", ""}},
        {"steps", {0, 0.5, 7}, {"start", "step", "end"}},
        {"steps", {7, 7}, {"start step end", ""}},
        {"round", {0.5, 0.5, 0.25}, {"start step", "end start", ""}},
        {"round", {2.75}, {"start step end start step end start step"}},
        {"round", std::vector<double>(61, 1 / 60.), {}}, // told below
    };
    for (auto& c : cases) {
        auto& player = object.Add<ClipPlayer>();
        player.clip = Resources::Load<Clip>(c.clip);
        player.Play();
        std::string all;
        for (size_t i = 0; i < c.frames.size(); ++i) {
            std::string told = Frame(c.frames[i]);
            if (i < c.told.size()) {
                EXPECT_EQ(told, c.told[i]) << c.clip << ", frame " << i;
            }
            if (!told.empty()) all += told + " ";
        }
        if (c.told.empty()) {
            EXPECT_EQ(all, "start step end start ");
        }
        EXPECT_EQ(player.IsPlaying(), player.clip->loop);
        DestroyNow(player);
    }
}

TEST_F(AnimationTest, TracksWriteMembersAndObjects)
{
    auto& hand = SceneObject::Create("Hand", &SceneObject::Create("Arm", &object));
    Write("values.clip", R"({ "tracks": [
        { "target": ":Puppet", "member": "m_power", "keys": [[0, 10], [2, 20]] },
        { "target": ":Puppet", "member": "m_number", "curve": { "keys": [[0, 0], [2, 5]] } },
        { "target": ":Puppet", "member": "m_isOpen", "keys": [[0, false], [1.5, true]] },
        { "target": ":Puppet", "member": "Height", "keys": [[0, 1], [2, 3]] },
        { "target": ":Puppet", "member": "m_colour", "keys": [[0, "#000000"], [2, "#ffffff"]] },
        { "target": "Arm/Hand", "member": "position", "keys": [[0, [0, 0, 0]], [2, [0, 4, 0]]] },
        { "target": "Arm/Hand", "member": "active", "keys": [[0, true], [2, false]] },
        { "target": "Missing", "member": "position", "keys": [[0, [0, 0, 0]]] } ] })");
    auto& player = object.Add<ClipPlayer>();
    player.Add(Resources::Load<Clip>("values"));
    player.Play("values");
    Frame(1);
    EXPECT_EQ(puppet.m_power, 15);
    EXPECT_EQ(puppet.m_number, 3) << "2.5 goes away from 0";
    EXPECT_FALSE(puppet.m_isOpen);
    EXPECT_EQ(puppet.m_height, 2);
    EXPECT_EQ(puppet.m_colour, Colour(0.5f, 0.5f, 0.5f));
    EXPECT_EQ(hand.LocalPosition(), Vector3(0, 2, 0));
    EXPECT_EQ(puppet.m_animated, 1);
    Frame(0);
    EXPECT_EQ(puppet.m_animated, 1) << "nothing new was written";
    Frame(1);
    EXPECT_TRUE(puppet.m_isOpen);
    EXPECT_FALSE(hand.IsActiveSelf());
    EXPECT_FALSE(player.IsPlaying());
}

TEST_F(AnimationTest, CurvesFromFilesAreShared)
{
    Write("rise.curve", R"({ "keys": [[0, 1], [1, 3]], "after": "extend" })");
    Write("rise.clip", R"({ "length": 9, "tracks": [{ "target": ":Puppet", "member": "m_power", "curve": "rise" }] })");
    auto& player = object.Add<ClipPlayer>();
    player.clip = Resources::Load<Clip>("rise");
    player.Play();
    Frame(2);
    EXPECT_EQ(puppet.m_power, 5);
    Resources::Load<CurveAsset>("rise")->curve.SetValue(1, 2);
    Frame(1);
    EXPECT_EQ(puppet.m_power, 4);
}

TEST_F(AnimationTest, AnimatorGoesThroughItsStates)
{
    auto& animator = Play(R"("On_Jump": "trigger", "Speed": 0.0, "Ready": false)", R"(
        "states": [
          { "name": "Idle", "hooks": [{ "type": "SaysSo", "m_name": "idle" }],
            "transitions": [{ "to": "steps", "when": ["Speed > 2", "Ready"] }] },
          { "clip": "steps", "speed": 2, "hooks": [{ "type": "SaysSo", "m_name": "steps" }],
            "transitions": [{ "to": "Idle", "afterClip": true }] },
          { "name": "Jump", "clip": "round", "hooks": [{ "type": "SaysSo", "m_name": "jump" }] } ],
        "any": [{ "to": "Jump", "when": ["On_Jump"] }])");
    EXPECT_EQ(Frame(0.1), "+idle");
    animator.SetFloat("Speed", 3);
    EXPECT_EQ(Frame(0.1), "");
    animator.SetBool(Animator::Hash("Ready"), true);
    EXPECT_EQ(Frame(0.25), "-idle +steps start step");
    animator.SetBool("Ready", false);
    EXPECT_EQ(Frame(5), "end -steps +idle");
    animator.SetTrigger("On_Jump");
    EXPECT_EQ(Frame(0.1), "-idle +jump start");
    EXPECT_EQ(Frame(0.1), "") << "the trigger is used up";
    animator.Play("steps", -1, 0.5f);
    EXPECT_EQ(Frame(0), "-jump +steps step");
    EXPECT_EQ(animator.CurrentState(), "steps");
    EXPECT_EQ(animator.FindClip("round")->length, 1);

    object.SetActive(false);
    animator.SetTrigger("On_Jump");
    object.SetActive(true);
    EXPECT_EQ(Frame(0), "+idle -idle +jump start") << "from the start, with what was set meanwhile";
    animator.SetTrigger("Unknown");
    loop.ExpectError("unknown parameter");
    animator.warnings = false;
    animator.SetTrigger("Unknown");
}

TEST_F(AnimationTest, StatesBlend)
{
    Write("low.clip",
          R"({ "length": 9, "tracks": [{ "target": ":Puppet", "member": "m_power", "keys": [[0, 10]] }] })");
    Write("high.clip",
          R"({ "length": 9, "tracks": [{ "target": ":Puppet", "member": "m_power", "keys": [[0, 20]] }] })");
    auto& animator = Play(R"("Up": false)", R"("states": [
        { "clip": "low", "transitions": [{ "to": "high", "when": ["Up"], "blend": 1 }] }, { "clip": "high" }])");
    Frame(1);
    animator.SetBool("Up", true);
    for (float power : {12.5f, 15.f, 17.5f, 20.f, 20.f}) {
        Frame(0.25);
        EXPECT_EQ(puppet.m_power, power);
    }
}

// Runners change state several times a second: a blend may be cut short by the next one at any moment.
TEST_F(AnimationTest, NumbersLeadAClip)
{
    for (std::string name : {"walk", "trot"})
        Write(name + ".clip", R"({ "length": )" + std::string(name == "walk" ? "4" : "2") + R"(, "loop": true,
            "tracks": [{ "target": ":Puppet", "member": "m_power", "keys": [[0, 0], [4, 4]] }] })");
    auto& animator = Play(R"("Pace": 0.5, "Lean": 0.0, "Trots": false)", R"(
        "states": [
          { "clip": "walk", "speedBy": "Pace", "transitions": [{ "to": "trot", "when": ["Trots"], "inStep": true }] },
          { "clip": "trot", "placeBy": "Lean", "transitions": [{ "to": "walk", "when": ["!Trots"], "inStep": true }] }])");
    Frame(2);
    EXPECT_FLOAT_EQ(puppet.m_power, 1);
    animator.SetFloat("Pace", 2);
    Frame(0.5);
    EXPECT_FLOAT_EQ(puppet.m_power, 2);
    animator.SetBool("Trots", true);
    for (float lean : {-1.f, 0.5f, 0.f, 7.f}) {
        animator.SetFloat("Lean", lean);
        Frame(0.1);
        EXPECT_FLOAT_EQ(puppet.m_power, std::min(1 + lean, 2.f));
    }
    animator.SetFloat("Lean", -0.5f);
    Frame(0.1);
    animator.SetFloat("Pace", 0);
    animator.SetBool("Trots", false);
    Frame(0.1);
    EXPECT_FLOAT_EQ(puppet.m_power, 1) << "a quarter of the way, as before";
}

TEST_F(AnimationTest, AnInterruptedBlendGoesOnFromWhereItStands)
{
    for (auto [name, power] : {std::pair("two", 2), std::pair("ten", 10), std::pair("zero", 0)})
        Write(std::string(name) + ".clip", R"({ "length": 9, "tracks": [
            { "target": ":Puppet", "member": "m_power", "keys": [[0, )" +
                                               std::to_string(power) + "]] }] }");
    auto& animator = Play(R"("Up": "trigger", "Down": "trigger")", R"("states": [ { "clip": "two" }, { "clip": "ten" },
        { "clip": "zero" } ], "any": [ { "to": "ten", "when": ["Up"], "blend": 1 },
                                        { "to": "zero", "when": ["Down"], "blend": 1 } ])");
    Frame(0.1);
    animator.SetTrigger("Up");
    Frame(0.25);
    EXPECT_FLOAT_EQ(puppet.m_power, 4);
    animator.SetTrigger("Down");
    for (float power : {3.f, 2.f, 1.f, 0.f}) {
        Frame(0.25);
        EXPECT_FLOAT_EQ(puppet.m_power, power);
    }
}

TEST_F(AnimationTest, WhatOnlyTheOldStateMovedGoesBack)
{
    Write("lift.clip", R"({ "tracks": [
        { "target": ":Puppet", "member": "Height", "keys": [[0, 3], [1, 5]] },
        { "target": "Flag", "member": "active", "keys": [[0, true]] },
        { "target": "", "member": "rotation", "keys": [[0, [10, 170, 0]], [1, [20, 190, 0]]] },
        { "target": ":Puppet", "member": "m_power", "keys": [[0, 5]] } ] })");
    auto& flag = SceneObject::Create("Flag", &object);
    flag.SetActive(false);
    puppet.m_height = 1;
    auto& animator = Play(R"("Up": false)", R"("states": [
        { "name": "Stand", "transitions": [{ "to": "lift", "when": ["Up"] }] },
        { "clip": "lift", "transitions": [{ "to": "Stand", "when": ["!Up"], "blend": 1 }] }])");
    for (int round = 0; round < 2; ++round) {
        Frame(0.1);
        animator.SetBool("Up", true);
        Frame(2);
        EXPECT_EQ(puppet.m_height, 5);
        EXPECT_TRUE(flag.IsActiveSelf());
        puppet.m_power = 7; // the clip has ended: the game may set what it moved, and keeps that
        Frame(0.1);
        animator.SetBool("Up", false);
        Frame(0.5);
        EXPECT_FLOAT_EQ(puppet.m_height, 3) << "half-way back";
        Frame(0.6);
        EXPECT_EQ(puppet.m_height, 1);
        EXPECT_FALSE(flag.IsActiveSelf());
        EXPECT_LT(Angle(object.LocalRotation(), {}), 0.1f);
        EXPECT_EQ(puppet.m_power, 7);
        puppet.m_height = 9;
        Frame(0.1);
        EXPECT_EQ(puppet.m_height, 9) << "nobody moves it any more";
        puppet.m_height = 1;
    }
    // Switched off in the middle of a state, it begins anew with what was before.
    animator.SetBool("Up", true);
    Frame(2);
    object.SetActive(false);
    object.SetActive(true);
    Frame(0.1);
    EXPECT_EQ(puppet.m_height, 1);
}

TEST_F(AnimationTest, PartsMayComeLaterThanTheClipBegins)
{
    Write("wave.clip", R"({ "length": 9, "loop": true, "tracks": [
        { "target": "Arm", "member": "position", "keys": [[0, [0, 2, 0]]] }] })");
    auto& player = object.Add<ClipPlayer>();
    player.clip = Resources::Load<Clip>("wave");
    player.Play();
    auto& other = SceneObject::Create("other");
    other.Add<Animator>().SetController([&] {
        Write("wave.animator", R"({ "layers": [{ "states": [{ "clip": "wave" }] }] })");
        return Resources::Load<AnimatorController>("wave");
    }());
    Frame(0.1);
    for (int round = 0; round < 2; ++round) { // the second time in place of the first one
        auto &arm = SceneObject::Create("Arm", &object), &otherArm = SceneObject::Create("Arm", &other);
        Frame(0.1);
        EXPECT_EQ(arm.LocalPosition(), Vector3(0, 2, 0));
        EXPECT_EQ(otherArm.LocalPosition(), Vector3(0, 2, 0));
        DestroyNow(arm);
        DestroyNow(otherArm);
        Frame(0.1);
    }
}

TEST_F(AnimationTest, ClipPlayerFadesAndForgets)
{
    auto& player = object.Add<ClipPlayer>();
    player.Add(Resources::Load<Clip>("round"), "walk");
    player.Add(Resources::Load<Clip>("steps"), "jump");
    EXPECT_FALSE(player.Play("fly"));
    player.Play("walk");
    auto walk = player.Find("walk");
    walk->time = 0.4; // begins in its middle
    player.Blend("walk", 0, 0.5f);
    EXPECT_EQ(Frame(0.25), "step");
    EXPECT_EQ(walk->weight, 0.5f);
    Frame(0.25);
    EXPECT_EQ(walk->weight, 0);
    EXPECT_TRUE(player.IsPlaying("walk")) << "until it is stopped";
    player.Play("jump");
    EXPECT_FALSE(player.IsPlaying("walk"));
    player.Remove("walk");
    EXPECT_FALSE(walk);
    EXPECT_EQ(player.States().size(), 1u);
}

TEST_F(AnimationTest, SettledFramesAskForNoMemory)
{
    Write("swing.clip", R"({ "loop": true, "events": [{ "time": 0.2, "call": "Step" }], "tracks": [
        { "target": "", "member": "rotation", "keys": [[0, [0, 0, 0]], [0.5, [0, 90, 0]]] },
        { "target": ":Puppet", "member": "Height", "keys": [[0, 0], [0.5, 1]] } ] })");
    auto& animator = Play(R"("Go": "trigger")", R"("states": [
        { "name": "A", "clip": "swing", "transitions": [{ "to": "B", "when": ["Go"], "blend": 0.3 }] },
        { "name": "B", "clip": "swing", "transitions": [{ "to": "A", "afterClip": true }] }])");
    size_t before = 0;
    for (int i = 0; i < 300; ++i) {
        if (i == 150) before = AllocationCount();
        if (i % 50 == 0) animator.SetTrigger(Animator::Hash("Go"));
        s_told.clear();
        loop.Frames(1);
    }
    EXPECT_EQ(AllocationCount(), before);
}

TEST_F(AnimationTest, EventsEndWithTheObject)
{
    Write("off.clip", R"({ "events": [{ "time": 0, "call": "Off" }, { "time": 0, "call": "Step" }] })");
    auto& player = object.Add<ClipPlayer>();
    player.clip = Resources::Load<Clip>("off");
    player.Play();
    EXPECT_EQ(Frame(1), "");
}

TEST_F(AnimationTest, MistakesInFilesAreTold)
{
    Write("bad.clip", R"({ "tracks": [ { "member": "x", "keys": [[0, 1], [1, [1, 2]]] }, { "member": "x" } ],
        "events": [{ "time": 0, "cal": "Step" }] })");
    Write("short.clip", R"({ "length": 1e-7, "loop": true })");
    auto& player = object.Add<ClipPlayer>();
    player.clip = Resources::Load<Clip>("short");
    player.Play();
    Frame(1); // comes to an end
    Write("bad.animator", R"({ "parameters": { "Go": "often" }, "layers": [ { "states": [
        { "name": "A", "clip": "nowhere", "transitions": [ { "to": "B", "when": ["Stay"] }, { "to": "A" } ] } ] } ] })");
    Resources::Load<Clip>("bad");
    Resources::Load<AnimatorController>("bad");
    for (auto part : {"without length", "/tracks/0/keys/1", "/tracks/1", "\"cal\"", "/parameters/Go", "nowhere",
                      "no state \"B\"", "no parameter \"Stay\"", "taken at once"})
        loop.ExpectError(part);
}

} // namespace
} // namespace engine
