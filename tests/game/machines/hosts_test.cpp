// Hosts that come, go and are switched off while their machine is loading; states that meddle with the users.
#include "game/core/qx_coroutine.h"
#include "game/machines/fsm_user_behaviour.h"
#include "tests/engine/game_loop.h"

namespace Ostrel {
namespace {

// Switches its user's object off.
class FSMStateVanish : public FSMState {
public:
    using FSMState::FSMState;

protected:
    // Counts before it switches off, so the update that ends the user is included. Updates without
    // time, which states that are merely passed through may get, are counted too but leave the
    // object on.
    void DoUpdate(IFSMUser& user, const FSMUpdateContext& context) override
    {
        ++s_updates;
        if (context.DeltaTime > 0) GetAs<FSMUserBehaviourSceneObject>(user).Owner().SetActive(false);
    }

public:
    // Shared by all users of the state and kept between tests, so a test sets it to 0 before it
    // counts.
    static inline int s_updates = 0;
};
// Makes the class known under the name that definitions give as "Class". Being at namespace scope,
// it is in place before the first test loads a machine.
const FSMClass<IFSMState> s_vanish("FSMStateVanish", std::type_identity<FSMStateVanish>());

// Notes how often and with how much time it is updated.
class FSMStateCount : public FSMState {
public:
    using FSMState::FSMState;
    // Reading a type that never came creates an entry of 0, so the test can compare both types
    // without asking first whether they are there.
    static inline std::map<FSMUpdateType, float> s_seconds;

protected:
    void DoUpdate(IFSMUser&, const FSMUpdateContext& context) override
    {
        s_seconds[context.UpdateType] += context.DeltaTime;
    }
};
const FSMClass<IFSMState> s_count("FSMStateCount", std::type_identity<FSMStateCount>());

// The constructor writes a chain of files: the scene's host names an asset, the asset names a
// definition, and the user names the host. A test may overwrite any of them, but has to do so
// before it loads the scene. Entered then reads from the user's storage how often the state S was
// entered, and IsLoaded asks whether the manager still has the machine.
struct HostsTest : testing::Test {
    HostsTest()
    {
        // Operation 1 adds, so "entered" grows by 1 with each entry and shows entries that are
        // missing or too many.
        loop.content.Write("packaged/m.json", R"({"FSMs":[{"Name":"M","DefaultState":"S","States":[
            {"Class":"FSMStateSetInt","Name":"S","CtorArgs":"{\"Name\":\"entered\",\"Value\":1,\"Operation\":1}"}]}]})");
        loop.content.Write("resources/m.asset.json",
                           R"({"type":"FiniteStateMachineDataAsset","m_name":"M","m_relativePathToJSON":"m.json"})");
        // A reference is the path of an object, a colon and the type of the component. Without a
        // path, as in ":FiniteStateMachineBehaviour", it means the same object.
        loop.content.Write("scenes/host.json", R"({"objects":[
            {"name":"Host","components":[{"type":"FiniteStateMachineBehaviour","m_fsmAsset":"m"}]},
            {"name":"User","components":[{"type":"FSMUserBehaviourSceneObject",
                                          "m_finiteStateMachine":"/Host:FiniteStateMachineBehaviour"}]}]})");
    }
    // A single frame is too short for the machine to load, and tests rely on that when they
    // interfere with the loading. With more frames here they would still pass but check nothing of
    // the kind.
    Ref<Scene> LoadHost()
    {
        auto scene = Scenes::Load("host");
        loop.Frames(1);
        return scene;
    }
    static int Entered(Ref<Scene> scene)
    {
        // Counts on the user being the second root of the scene. A value that was never set reads
        // as 0.
        return scene->Roots()[1]->Get<FSMUserBehaviourSceneObject>()->Storage().GetFSMValueOnly<int32_t>("entered");
    }
    static bool IsLoaded() { return FSMManager::GetManager().FSMExists("M"); }

    GameLoop loop;
};

TEST_F(HostsTest, HostsShareTheMachineOfTheirAsset)
{
    // Each scene brings its own user with his own storage, so both count 1 although they run in
    // the same machine.
    auto first = LoadHost(), second = LoadHost(); // the second comes while the first is loading
    loop.Frames(5);
    EXPECT_EQ(Entered(first), 1);
    EXPECT_EQ(Entered(second), 1);
    // The machine has to stay for the second host and go with the last one. Releasing takes effect
    // within the two frames that follow.
    Scenes::Unload(first);
    loop.Frames(2);
    EXPECT_TRUE(IsLoaded());
    Scenes::Unload(second);
    loop.Frames(2);
    EXPECT_FALSE(IsLoaded());
}

TEST_F(HostsTest, WhatHappensWhileTheMachineLoadsDoesNoHarm)
{
    auto scene = LoadHost();
    auto& host = *scene->Roots()[0];
    auto& user = *scene->Roots()[1];
    user.SetActive(false); // enters once in the end, not twice
    user.SetActive(true);
    // With its only host off, the machine that is still being loaded must not stay in the manager.
    // Switching the host on later starts the loading again.
    host.SetActive(false);
    loop.Frames(5);
    EXPECT_FALSE(IsLoaded()); // nobody waited for it
    host.SetActive(true);
    loop.Frames(5);
    EXPECT_EQ(Entered(scene), 1);

    // This host goes while it is still waiting. It may neither take away the hold of the first
    // one, checked by the first IsLoaded, nor leave one of its own behind, checked by the last.
    auto goes = LoadHost(); // gone before it got the machine that the first one uses
    Scenes::Unload(goes);
    loop.Frames(5);
    EXPECT_TRUE(IsLoaded());
    Scenes::Unload(scene);
    loop.Frames(2);
    EXPECT_FALSE(IsLoaded());
}

TEST_F(HostsTest, UsersAreUpdatedWhenTheHostSays)
{
    loop.content.Write("packaged/m.json", R"({"FSMs":[{"Name":"M","DefaultState":"S","States":[
        {"Class":"FSMStateCount","Name":"S"}]}]})");
    // Holds the update type and the seconds expected from frames and from physics steps. The first
    // entry spells out std::tuple so that the type can be deduced; the braces behind it follow.
    for (auto [type, frames, steps] :
         {std::tuple("Update", 0.5f, 0.f), {"PhysicsUpdate", 0.f, 0.5f}, {"All", 0.5f, 0.5f}}) {
        loop.content.Write("scenes/" + std::string(type) + ".json",
                           R"({"objects":[{"name":"Host","components":[
                               {"type":"FiniteStateMachineBehaviour","m_fsmAsset":"m","m_updateType":")" +
                               std::string(type) + R"("},
                               {"type":"FSMUserBehaviour","m_finiteStateMachine":":FiniteStateMachineBehaviour"}]}]})");
        auto scene = Scenes::Load(type);
        // The machine loads in these frames, and what they add up is thrown away before measuring.
        loop.Frames(2);
        FSMStateCount::s_seconds.clear();
        // Thirty frames make half a second, so one frame is about 0.017 and the tolerance of 0.02
        // forgives one frame or step more or less.
        loop.Frames(30);
        EXPECT_NEAR(FSMStateCount::s_seconds[FSMUpdateType::Update], frames, 0.02) << type;
        EXPECT_NEAR(FSMStateCount::s_seconds[FSMUpdateType::PhysicsUpdate], steps, 0.02) << type;
        Scenes::Unload(scene);
        loop.Frames(1);
    }
}

TEST_F(HostsTest, UsersBeginAndEndAsTheirFieldsSay)
{
    // In the third row he is entered at first because he has no state, loses it when switched off,
    // and so is entered again: 2. In the fourth he keeps his state, so there is no second entry.
    // In the last neither reason to enter is left, and the count stays 0.
    const std::pair<std::string, int> cases[] = {
        // what is set, and how often the state was entered once he was switched off and on again
        {"", 2},
        {R"("m_clearUserOnDeactivate":false,)", 2},
        {R"("m_initialiseUserOnActivation":false,)", 2}, // he has no state any more
        {R"("m_initialiseUserOnActivation":false,"m_clearUserOnDeactivate":false,)", 1},
        {R"("m_initialiseUserOnActivation":false,"m_initialiseUserOnActivationIfNoActiveState":false,)", 0},
    };
    std::string name = "user";
    for (auto& [fields, entered] : cases) {
        name += '+'; // a scene is read once
        // The fields stand before another member, so each row that has some ends with a comma and
        // the empty row fits as well.
        loop.content.Write("scenes/" + name + ".json",
                           R"({"objects":[
            {"name":"Host","components":[{"type":"FiniteStateMachineBehaviour","m_fsmAsset":"m"}]},
            {"name":"User","components":[{"type":"FSMUserBehaviourSceneObject",)" +
                               fields + R"("m_finiteStateMachine":"/Host:FiniteStateMachineBehaviour"}]}]})");
        auto scene = Scenes::Load(name);
        loop.Frames(3);
        // Off and on follow each other without a frame between them, and the count is read at
        // once: leaving and entering happen within SetActive.
        scene->Roots()[1]->SetActive(false);
        scene->Roots()[1]->SetActive(true);
        EXPECT_EQ(Entered(scene), entered) << fields;
        Scenes::Unload(scene);
        loop.Frames(1);
    }
}

TEST_F(HostsTest, AHostMayUseAnotherMachineOfItsAssetAndLeaveAllLoaded)
{
    // The asset names M, but the host asks for N from the same file. Only N has the state that
    // sets "entered", so the count proves which machine the user is in. Without an Operation the
    // value is set, not added.
    loop.content.Write("packaged/m.json", R"({"FSMs":[{"Name":"M"},{"Name":"N","DefaultState":"S","States":[
        {"Class":"FSMStateSetInt","Name":"S","CtorArgs":"{\"Name\":\"entered\",\"Value\":1}"}]}]})");
    loop.content.Write("resources/m.asset.json", R"({"type":"FiniteStateMachineDataAsset","m_name":"M",
        "m_relativePathToJSON":"m.json","m_releaseOnTeardown":false})");
    loop.content.Write("scenes/host.json", R"({"objects":[
        {"name":"Host","components":[{"type":"FiniteStateMachineBehaviour","m_fsmAsset":"m","m_overrideFSMName":"N"}]},
        {"name":"User","components":[{"type":"FSMUserBehaviourSceneObject",
                                      "m_finiteStateMachine":"/Host:FiniteStateMachineBehaviour"}]}]})");
    auto scene = LoadHost();
    loop.Frames(3);
    EXPECT_EQ(Entered(scene), 1);
    Scenes::Unload(scene);
    loop.Frames(2);
    // IsLoaded asks for M, which no user was in. It stays because the asset does not release on
    // teardown.
    EXPECT_TRUE(IsLoaded());

    // The definitions are not constructed a second time, which would be refused for names in use.
    // The new scene has a new user, so his value is 1 again.
    scene = LoadHost(); // takes those that are there
    loop.Frames(3);
    EXPECT_EQ(Entered(scene), 1);
}

TEST_F(HostsTest, ABrokenDefinitionTakesNoSoundMachinesPlace)
{
    // The scene stays loaded, so its host goes on holding the sound M while the broken one is
    // tried.
    LoadHost();
    loop.Frames(3);
    // Overwriting is allowed here, so nothing but the failed construction keeps the old machine in
    // its place. The default state T does not exist in it.
    loop.content.Write("resources/broken.asset.json", R"({"type":"FiniteStateMachineDataAsset","m_name":"M",
        "m_isOverwriteOk":true,"m_embeddedJSON":"{\"FSMs\":[{\"Name\":\"M\",\"DefaultState\":\"T\"}]}"})");
    auto broken = Resources::Load<FiniteStateMachineDataAsset>("broken");
    QXCoroutine::Instance()->StartRoutine(broken->AcquireFSM());
    loop.Frames(3);
    for (auto* error : {"Failed to find default state 'T'.", "Failed to construct FSM 'M'", "DataAsset: broken"})
        loop.ExpectError(error);
    FSMRef fsm;
    IFSMState* state;
    ASSERT_TRUE(FSMManager::GetManager().TryGetFSM("M", fsm));
    // S is found in the definition of the fixture and not in the broken one, so this is the old
    // machine.
    EXPECT_TRUE(fsm->StateExists("S", state));
}

TEST_F(HostsTest, AUserWhoFailsHoldsNobodyUp)
{
    // The state moves a scene object, which Ghost, a plain FSMUserBehaviour, does not have. Ghost
    // comes before User in the scene, and his failure must not keep User from being updated.
    loop.content.Write("packaged/m.json", R"({"FSMs":[{"Name":"M","DefaultState":"S","UpdateTransientStates":true,
        "States":[{"Class":"FSMStateMoveSceneObject","Name":"S","CtorArgs":"{\"Translation\":{\"x\":0,\"y\":0,\"z\":6}}"}]}]})");
    loop.content.Write("scenes/two.json", R"({"objects":[
        {"name":"Host","components":[{"type":"FiniteStateMachineBehaviour","m_fsmAsset":"m"}]},
        {"name":"Ghost","components":[{"type":"FSMUserBehaviour",
                                       "m_finiteStateMachine":"/Host:FiniteStateMachineBehaviour"}]},
        {"name":"User","components":[{"type":"FSMUserBehaviourSceneObject",
                                      "m_finiteStateMachine":"/Host:FiniteStateMachineBehaviour"}]}]})");
    auto scene = Scenes::Load("two");
    loop.Frames(3);
    auto& user = *scene->Roots()[2];
    float before = user.Position().z;
    loop.Frames(10);
    // Ten frames of a sixtieth of a second at a speed of 6 make 10 / 60 * 6 = 1.
    EXPECT_NEAR(user.Position().z - before, 1, 0.01);
    loop.ExpectError(
        "is no FSMUserBehaviourSceneObject In the state machine 'M' of Host:FiniteStateMachineBehaviour, for ");
    loop.errors.clear(); // the same in each frame
}

TEST_F(HostsTest, StatesFindTheAssetsThatTheDefinitionHolds)
{
    loop.content.Write("resources/sounds/bell.asset.json", R"({"type":"FiniteStateMachineDataAsset"})");
    loop.content.Write("resources/sounds/drum.txt", "boom"); // is no data
    // Now the name is known to the resources, but as a text and not as a data asset, and the asset
    // of the machine does not list it either.
    Resources::Load<TextAsset>("sounds/drum");
    loop.content.Write("packaged/m.json", R"({"FSMs":[{"Name":"M","States":[{"Class":"FSMStateUsesDataAsset","Name":"S",
        "CtorArgs":"{\"DataAssetNameA\":\"sounds/bell\",\"DataAssetNameB\":\"sounds/drum\"}"}]}]})");
    loop.content.Write("resources/m.asset.json", R"({"type":"FiniteStateMachineDataAsset","m_name":"M",
        "m_relativePathToJSON":"m.json","m_referencedDataAssets":["sounds/bell"]})");
    LoadHost();
    loop.Frames(3);
    loop.ExpectError("Referenced data asset 'sounds/drum' not found. Used by FSM state 'S'.");
    FSMRef fsm;
    ASSERT_TRUE(FSMManager::GetManager().TryGetFSM("M", fsm));
    IFSMState* state;
    ASSERT_TRUE(fsm->StateExists("S", state));
    // The asset that was found is written with its name and the other with an empty one. The state
    // itself was still built.
    EXPECT_EQ(state->SerialiseRuntimeToJSON(), R"({"DataAssetNameA":"sounds/bell","DataAssetNameB":""})");
}

TEST_F(HostsTest, AStateMayNotSwitchItsUserOffButNothingBreaks)
{
    loop.content.Write("packaged/m.json", R"({"FSMs":[{"Name":"M","DefaultState":"S","States":[
        {"Class":"FSMStateVanish","Name":"S"}]}]})");
    auto scene = LoadHost();
    auto& user = *scene->Roots()[1];
    // With the original there are four users of one host, which leave one after another while the
    // host is going through them.
    for (int i = 0; i < 3; ++i) Copy(user);
    FSMStateVanish::s_updates = 0;
    loop.Frames(5);
    EXPECT_EQ(FSMStateVanish::s_updates, 4); // each once: none left out, none after it was gone
    // ExpectError takes one line out of the log, so four users need four calls.
    for (int i = 0; i < 4; ++i) loop.ExpectError("was removed by one of its states or transitions");
}

} // namespace
} // namespace Ostrel
