/*
 * Makes, empties and removes the layers that hold the values. A layer is changed first, then
 * DataUpdated runs for the numbers it held, marking the cached result stale and firing the signal.
 */
#include "game/core/stackable_data.h"

namespace Ostrel {

// CreateOverride inserts into m_layers, so that member must stay declared before the handle.
StackableData::StackableData() : m_baseStackableDataHandle(CreateOverride()) {}

StackableDataHandle StackableData::CreateOverride()
{
    static uint64_t s_last = 0; // of all stores: a handle never fits another one
    StackableDataHandle handle;
    handle.m_number = ++s_last;
    m_layers[handle];
    return handle;
}

void StackableData::ClearOverrides(StackableDataHandle handle)
{
    auto layer = m_layers.find(handle);
    if (layer == m_layers.end()) {
        QXOutput::LogError("Attempting to clear StackableDataContainer that has not been created yet");
        return;
    }
    // Emptied before the loop, so a listener that reads or writes during DataUpdated meets the new
    // state and can't upset the iteration.
    auto entries = std::exchange(layer->second, {});
    for (auto& [id, entry] : entries) DataUpdated(id);
}

void StackableData::RemoveOverrides(StackableDataHandle handle)
{
    auto layer = m_layers.extract(handle);
    if (!layer) return;
    for (auto& [id, entry] : layer.mapped()) DataUpdated(id);
}

bool StackableData::HasData(int32_t id) const
{
    return std::ranges::any_of(m_layers, [id](auto& layer) { return layer.second.contains(id); });
}

void StackableData::DataUpdated(int32_t id)
{
    auto cached = m_stackableCache.find(id);
    if (cached != m_stackableCache.end()) cached->second->isDirty = true;
    OnDataUpdated.Fire(id);
}

} // namespace Ostrel
