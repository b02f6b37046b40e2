// DictionaryWithNew: a map whose reads make the missing entry.
#pragma once
#include <unordered_map>

namespace Krell {

template<class K, class V, class Hash = std::hash<K>, class Equal = std::equal_to<K>>
class DictionaryWithNew : public std::unordered_map<K, V, Hash, Equal> {
    using Base = std::unordered_map<K, V, Hash, Equal>;

public:
    using Base::Base;

    // Always succeeds; the pointer stays valid until the entry is removed.
    bool TryGetValue(const K& key, V*& value)
    {
        value = &(*this)[key];
        return true;
    }
    bool ContainsKey(const K& key) const { return this->contains(key); }
    // Throws std::invalid_argument when the key is taken.
    void Add(const K& key, V value)
    {
        if (!this->try_emplace(key, std::move(value)).second)
            throw std::invalid_argument("An entry with this key exists. Write through [] to replace it.");
    }
    bool Remove(const K& key) { return this->erase(key) > 0; }
};

} // namespace Krell
