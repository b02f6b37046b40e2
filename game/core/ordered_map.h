// OrderedMap: entries found by key, walked in the order in which they were added. Emptied, it keeps memory for as many.
#pragma once
#include <bit>
#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

namespace Ostrel {

// Lookup is what a Key is searched by, a string_view for texts for example.
template<class Key, class T, class Lookup = Key> class OrderedMap {
public:
    struct Entry {
        Key key;
        T value;
    };

    explicit OrderedMap(size_t room = 0)
    {
        m_entries.reserve(room);
        Index(2 * room);
    }

    T* Find(const Lookup& key)
    {
        uint32_t number = m_slots.empty() ? 0 : m_slots[Slot(key)];
        return number ? &m_entries[number - 1].value : nullptr;
    }
    T* Find(const Key& key) requires(!std::is_same_v<Key, Lookup>) { return Find(LookupOf(key)); }
    const T* Find(const Lookup& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    void Add(Key key, T value) // a key that is not there yet
    {
        m_entries.push_back({std::move(key), std::move(value)});
        if (2 * m_entries.size() > m_slots.size())
            Index(4 * m_entries.size());
        else
            m_slots[Slot(LookupOf(m_entries.back().key))] = uint32_t(m_entries.size());
    }
    bool Remove(const Lookup& key) // takes as long as there are entries
    {
        T* value = Find(key);
        if (!value) return false;
        std::erase_if(m_entries, [value](auto& entry) { return &entry.value == value; });
        Index(m_slots.size());
        return true;
    }
    void Clear()
    {
        // An index far larger than what it held would be wiped each time for nothing.
        size_t size = std::min(m_slots.size(), std::max<size_t>(64, 16 * m_entries.size()));
        m_entries.clear();
        Index(size);
    }

    size_t Count() const { return m_entries.size(); }
    auto begin() const { return m_entries.begin(); }
    auto end() const { return m_entries.end(); }

private:
    static Lookup LookupOf(const Key& key)
    {
        if constexpr (requires { Lookup(key); })
            return Lookup(key);
        else
            return key.get();
    }
    // Where the entry's number stands, or the free slot where it belongs.
    size_t Slot(const Lookup& key) const
    {
        size_t mask = m_slots.size() - 1;
        size_t slot = (std::hash<Lookup>()(key) * 0x9E3779B97F4A7C15u >> 32) & mask;
        while (m_slots[slot] && LookupOf(m_entries[m_slots[slot] - 1].key) != key) slot = (slot + 1) & mask;
        return slot;
    }
    void Index(size_t size)
    {
        m_slots.assign(size ? std::bit_ceil(size) : 0, 0);
        for (uint32_t i = 0; i < m_entries.size(); ++i) m_slots[Slot(LookupOf(m_entries[i].key))] = i + 1;
    }

    std::vector<Entry> m_entries;
    std::vector<uint32_t> m_slots; // entry numbers from 1, 0 for free; at most half are taken
};

} // namespace Ostrel
