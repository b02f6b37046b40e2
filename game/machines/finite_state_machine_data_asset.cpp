/*
 * Shares one set of machines among all hosts of an asset. AcquireFSM counts a host and starts or
 * joins the build, whose result ProcessFSM stores; ReleaseFSM counts down, and at zero the
 * machines go back to the manager unless they are to stay loaded. The stored dictionary stands for
 * one use of each machine in the manager, so whatever replaces or empties it must release the old
 * contents.
 */
#include "game/machines/finite_state_machine_data_asset.h"
#include "engine/base/text.h"
#include "engine/files/files.h"
#include "game/core/output.h"
#include "game/core/qx_coroutine.h"

namespace Ostrel {

DESCRIBE(FiniteStateMachineDataAsset, AssetObject)
{
    MEMBERS(m_name, m_isOverwriteOk, m_reuseExisting, m_releaseOnTeardown, m_referencedDataAssets, m_relativePathToJSON,
            m_relativePathForAutoCapture, m_embeddedJSON)
}

Routine FiniteStateMachineDataAsset::AcquireFSM()
{
    const bool isFirst = ++m_refCount == 1;
    // A build under way is joined. Otherwise the first host starts one, and so does a later host
    // while there are no machines, for example after a build that failed.
    if (!m_build && (isFirst || m_fsmDictionary.empty())) {
        auto self = Asset<FiniteStateMachineDataAsset>::Share(this);
        m_build = QXCoroutine::Instance()->StartRoutine(Build(self));
    }
    co_await m_build;
}

Routine FiniteStateMachineDataAsset::Build(Asset<FiniteStateMachineDataAsset> asset)
{
    // The callback has a bare pointer; the routine's own parameter keeps the asset alive until the
    // build is over.
    FSMClassFactory::ResultCallback result = [asset = asset.Get()](auto& fsms, auto& errors) {
        asset->ProcessFSM(fsms, errors);
    };
    // Its own machines that stayed loaded don't stand in its way.
    const bool staysLoaded = !asset->m_fsmDictionary.empty() && !asset->m_isOverwriteOk;
    FSMClassFactory::Options options{asset->m_reuseExisting || staysLoaded, asset->m_isOverwriteOk};
    if (asset->m_embeddedJSON.empty())
        co_await FSMClassFactory::ConstructFSMsFromFile(std::nullopt, asset->m_relativePathToJSON, result, options);
    else
        co_await FSMClassFactory::ConstructFSMs(asset->m_embeddedJSON, result, std::nullopt, options);
    // If the last host left during the build, its ReleaseFSM came before these machines were
    // stored, so they are released here.
    if (asset->m_refCount == 0) asset->ReleaseMachines(); // nobody waited
    if (asset->OnInitialisationComplete) asset->OnInitialisationComplete(*asset);
}

void FiniteStateMachineDataAsset::ProcessFSM(const FSMClassFactory::FSMs& fsms, const FSMClassFactory::Errors& errors)
{
    auto& manager = FSMManager::GetManager();
    if (!errors.empty()) {
        manager.ReleaseFSMs(fsms); // or they would stand in the way of the mended ones, or of those they replaced
        return QXOutput::LogError("Errors occurred when creating FSM." + Place());
    }
    // The new uses were counted before the old are released. A machine that was reused goes from
    // one use to two and back to one, and never drops out of the manager in between. Storing comes
    // before the checks of m_name, so GetFSMByName can serve the machines even if that name is
    // empty or wrong.
    manager.ReleaseFSMs(std::exchange(m_fsmDictionary, fsms));
    if (fsms.empty()) QXOutput::LogError("Loaded FSM JSON contains no FSMs." + Place());
    if (m_name.empty()) return QXOutput::LogError("FSM name has not been specified." + Place());
    if (auto named = fsms.find(m_name); named != fsms.end())
        m_fsm = named->second;
    else
        QXOutput::LogError("Failed to find FSM with name '" + m_name + "'." + Place());
}
std::string FiniteStateMachineDataAsset::Place() const
{
    return " DataAsset: " + Name() + ", File: " + (m_embeddedJSON.empty() ? m_relativePathToJSON : "Embedded JSON");
}

void FiniteStateMachineDataAsset::ReleaseFSM()
{
    if (--m_refCount == 0) ReleaseMachines();
}
void FiniteStateMachineDataAsset::ReleaseMachines()
{
    // Machines that stay are kept in the dictionary, where the next Build finds them and reuses
    // them unless overwriting is allowed.
    if (!m_releaseOnTeardown) return;
    FSMManager::GetManager().ReleaseFSMs(std::exchange(m_fsmDictionary, {}));
    m_fsm = nullptr;
}

FSMRef FiniteStateMachineDataAsset::GetFSMByName(const std::string& name) const
{
    // Silent, as there is nothing to search before a build or after a release; only a wrong name
    // among loaded machines is logged.
    if (m_fsmDictionary.empty()) return nullptr;
    if (auto named = m_fsmDictionary.find(name); named != m_fsmDictionary.end()) return named->second;
    QXOutput::LogError("Failed to find FSM with name '" + name + "'. DataAsset: " + Name());
    return nullptr;
}
std::string FiniteStateMachineDataAsset::GetJSON() const
{
    if (!m_embeddedJSON.empty()) return m_embeddedJSON;
    return IsBlank(m_relativePathToJSON) ? "" : Files::ReadText(Files::Packaged() / m_relativePathToJSON).value_or("");
}

} // namespace Ostrel
