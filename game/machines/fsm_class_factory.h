// Makes machines from their definitions (fsm_definitions.h) and writes them back. Nothing escapes: every problem is
// logged, and the list of them comes with the result.
//
// A class that definitions can name is entered beside it, in the source file:
//
//     static const FSMClass<IFSMState> s_bark("FSMStateBark", std::type_identity<FSMStateBark>());
//
// Its arguments, if it has any, are a record JSONCtorArgs that its constructor takes: see FSMWith.
#pragma once
#include "game/machines/finite_state_machine.h"
#include "game/machines/fsm_definitions.h"
#include <set>
#include <typeinfo>

namespace Ostrel {

// A state or transition that is made from a record of arguments, and writes itself back as such.
template<class Node, class Arguments> class FSMWith : public Node {
public:
    using JSONCtorArgs = Arguments;
    FSMWith(FiniteStateMachine& fsm, FSMIdentifier id, Arguments arguments)
        : Node(fsm, id), m_args(std::move(arguments))
    {}
    std::string SerialiseRuntimeToJSON() const override { return ToJsonText(m_args); }

protected:
    Arguments m_args;
};

template<class Node> struct FSMClass {
    template<class T>
    FSMClass(std::string_view name, std::type_identity<T>)
        : Name(name), ClassType(typeid(T)), ConstructInstanceMethod(&ConstructInstance<T>), next(first)
    {
        if constexpr (requires { typename T::JSONCtorArgs; }) JSONCtorArgsType = &TypeOf<typename T::JSONCtorArgs>;
        first = this;
    }
    // None when something that the arguments name doesn't exist yet.
    template<class T>
    static Node* ConstructInstance(FiniteStateMachine& fsm, FSMIdentifier id, const std::string& jsonCtorArgs)
    {
        if constexpr (requires { typename T::JSONCtorArgs; }) {
            typename T::JSONCtorArgs arguments;
            if (std::string reason; !FromJsonText(jsonCtorArgs, arguments, &reason)) throw std::runtime_error(reason);
            if constexpr (requires { T::CanConstruct(fsm, arguments); })
                if (!T::CanConstruct(fsm, arguments)) return nullptr;
            return &fsm.Add<T>(id, std::move(arguments));
        } else
            return &fsm.Add<T>(id);
    }
    static const FSMClass* Find(std::string_view name)
    {
        return FindIf([&](auto& known) { return known.Name == name; });
    }
    static const FSMClass* Of(const Node& node)
    {
        return FindIf([&](auto& known) { return known.ClassType == typeid(node); });
    }

    std::string_view Name;
    const std::type_info& ClassType;
    const TypeInfo& (*JSONCtorArgsType)() = nullptr;
    Node* (*ConstructInstanceMethod)(FiniteStateMachine& fsm, FSMIdentifier id, const std::string& jsonCtorArgs);

    const FSMClass* next;
    static inline constinit const FSMClass* first = nullptr;

private:
    template<class F> static const FSMClass* FindIf(F fits)
    {
        auto* known = first;
        while (known && !fits(*known)) known = known->next;
        return known;
    }
};

// clang-format off
#define FSM_CLASS(Class) {#Class, std::type_identity<Class>()} // in a list of them
// clang-format on

namespace FSMClassFactory {
using FSMs = std::map<std::string, FSMRef>;
using Errors = std::vector<std::string>;
// Machines that are broken stand among the others.
using ResultCallback = std::function<void(const FSMs& fsms, const Errors& errors)>;
struct Options {
    bool reuseExistingFSMs = false; // one that is loaded takes the place of the definition of its name
    bool isOverwriteOk = false;     // the definition takes the place of the one that is loaded
};

// --- making them; routines end when the result was called back
IFSMState* ConstructState(FiniteStateMachine& fsm, const std::string& className, FSMIdentifier id,
                          const std::string& jsonCtorArgs);
IFSMTransition* ConstructTransition(FiniteStateMachine& fsm, const std::string& className, FSMIdentifier id,
                                    const std::string& jsonCtorArgs);
// Fills the given machine, or a new one; none when anything was wrong.
FSMRef ConstructFSM(const JSONFiniteStateMachineClass& definition, Errors& errors, FSMRef fsm = nullptr,
                    bool isOverwriteOk = false);
FSMRef ConstructFSM(const std::string& definition, Errors& errors, FSMRef fsm = nullptr, bool isOverwriteOk = false);
// Includes are looked for in the folder; without one, among the packaged files.
Routine ConstructFSMs(std::string definitions, ResultCallback result, std::optional<std::string> folder,
                      Options options);
Routine ConstructFSMs(JSONMultipleFSMs definitions, ResultCallback result, std::optional<std::string> folder,
                      Options options);
Routine ConstructFSMsFromFile(std::optional<std::string> folder, std::string relativePath, ResultCallback result,
                              Options options);

// --- writing them
JSONFiniteStateMachineClass GenerateJSONFiniteStateMachineClass(const FiniteStateMachine& fsm);
// The machine and all that it depends on, or without one all that are loaded. They replace those of the given record.
JSONMultipleFSMs GenerateJSONMultipleFSMsClass(const FiniteStateMachine* fsm, JSONMultipleFSMs definitions = {});
void SerialiseFSMsToFile(const FiniteStateMachine* fsm, const std::string& path, bool replace,
                         const std::string& extension);
} // namespace FSMClassFactory

} // namespace Ostrel
