// The definition of state machines as content, shared by all who use them. Hosts take its machines with AcquireFSM and
// give them back; the last one releases them.
#pragma once
#include "engine/content/resources.h"
#include "game/machines/fsm_class_factory.h"

namespace Ostrel {

class FiniteStateMachineDataAsset : public AssetObject {
    TYPE(FiniteStateMachineDataAsset)
public:
    std::string m_name;                                     // of the machine to use: a definition may hold several
    bool m_isOverwriteOk = false;                           // a machine of the same name that is loaded gives way
    bool m_reuseExisting = false;                           // ... or is used in place of this one
    bool m_releaseOnTeardown = true;                        // else the machines stay loaded
    std::vector<Asset<AssetObject>> m_referencedDataAssets; // held so that states find them by name
    std::string m_relativePathToJSON;                       // below the packaged files
    std::string m_relativePathForAutoCapture;               // for the graph editor
    std::string m_embeddedJSON;                             // goes before the file

    std::function<void(FiniteStateMachineDataAsset&)> OnInitialisationComplete; // the machines were made, or failed

    // Ends when the machines are there, or can't be. Each call needs its ReleaseFSM: see FSMHold.
    Routine AcquireFSM();
    void ReleaseFSM();
    FSMRef FSM() const { return m_fsm; }
    FSMRef GetFSMByName(const std::string& name) const;
    std::string GetJSON() const; // empty when there is none

private:
    static Routine Build(Asset<FiniteStateMachineDataAsset> asset); // on nobody's object: all hosts wait for the one
    void ProcessFSM(const FSMClassFactory::FSMs& fsms, const FSMClassFactory::Errors& errors);
    void ReleaseMachines();
    std::string Place() const; // for messages

    FSMClassFactory::FSMs m_fsmDictionary;
    FSMRef m_fsm;
    RoutineHandle m_build;
    int m_refCount = 0;
};

// Gives an acquired asset back at its end, wherever that comes.
class FSMHold {
public:
    FSMHold() = default;
    explicit FSMHold(Asset<FiniteStateMachineDataAsset> acquired) : m_asset(std::move(acquired)) {}
    FSMHold(FSMHold&& other) noexcept : m_asset(std::exchange(other.m_asset, {})) {}
    FSMHold& operator=(FSMHold&& other) noexcept
    {
        std::swap(m_asset, other.m_asset);
        return *this;
    }
    ~FSMHold()
    {
        if (m_asset) m_asset->ReleaseFSM();
    }

private:
    Asset<FiniteStateMachineDataAsset> m_asset;
};

} // namespace Ostrel
