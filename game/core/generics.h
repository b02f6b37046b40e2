// Small generic types: a list with a read-only view, a shared pair, a counter of holders, a map with default values.
#pragma once
#include "game/core/ordered_map.h"
#include "game/namespaces.h"
#include "game/util/collections.h"
#include <stdexcept>

namespace Ostrel {

namespace Generics {

// The owner changes the list, others get ReadOnlyCollection() and see every change. Wrong indices are ignored.
template<class T> class ReadOnlyWrapper {
public:
    ReadOnlyWrapper() = default;
    explicit ReadOnlyWrapper(int capacity) { List.reserve(size_t(capacity)); }

    const std::vector<T>& ReadOnlyCollection() const { return List; }

    int Count() const { return int(List.size()); }
    int Capacity() const { return int(List.capacity()); }
    void SetCapacity(int capacity) { List.reserve(size_t(capacity)); }

    T Get(int index) const { return IsValid(index) ? List[size_t(index)] : T(); }
    void Set(int index, T element)
    {
        if (IsValid(index)) List[size_t(index)] = std::move(element);
    }

    void Clear() { List.clear(); }
    bool Contains(const T& element) const { return Krell::ArrayExtensions::Contains(List, element); }
    void Add(T element) { List.push_back(std::move(element)); }
    void AddUnique(const T& element) { Krell::ListExtensions::AddUnique(List, element); }
    template<class R> void AddRange(const R& range) { Krell::ArrayUtils::AddRange(List, range); }
    template<class F> void Sort(F isBefore) { std::sort(List.begin(), List.end(), isBefore); }
    bool Remove(const T& element) // the first that is equal; whether there was one
    {
        auto found = std::ranges::find(List, element);
        if (found == List.end()) return false;
        List.erase(found);
        return true;
    }
    void RemoveAt(int index)
    {
        if (IsValid(index)) List.erase(List.begin() + index);
    }

    std::vector<T> List;

private:
    bool IsValid(int index) const { return Krell::ArrayExtensions::IsIndexValid(List, index); }
};

template<class F, class S> class Pair {
public:
    Pair() = default;
    Pair(F first, S second) : First(std::move(first)), Second(std::move(second)) {}

    // The one shared pair of these types: read it before anything else asks for one.
    static Pair& Instance(F first, S second)
    {
        static Pair s_instance;
        s_instance.First = std::move(first);
        s_instance.Second = std::move(second);
        return s_instance;
    }

    F First{};
    S Second{};
};

} // namespace Generics

// Something that is held in memory while anybody uses it. Derive and load it into m_reference in OnFirstAcquire.
template<class T> class RefCounter {
public:
    virtual ~RefCounter() = default;

    int RefCount() const { return m_refCount; }
    const T& Acquire()
    {
        if (m_refCount == 0) OnFirstAcquire();
        ++m_refCount;
        return m_reference;
    }
    void Release() // one too many is ignored
    {
        if (m_refCount > 0 && --m_refCount == 0) OnLastRelease();
    }

protected:
    virtual void OnFirstAcquire() {}
    virtual void OnLastRelease() {}
    T m_reference{};

private:
    int m_refCount = 0;
};

// A map whose missing entries read as the default value, without being made. Walked in the order of insertion.
template<class K, class V> class DictionaryWithDefault {
public:
    const V& operator[](const K& key) const
    {
        static const V s_default{};
        auto* value = m_entries.Find(key);
        return value ? *value : s_default;
    }
    void Set(const K& key, V value)
    {
        if (auto* known = m_entries.Find(key))
            *known = std::move(value);
        else
            m_entries.Add(key, std::move(value));
    }
    bool TryGetValue(const K& key, V& value) const // always succeeds
    {
        value = (*this)[key];
        return true;
    }
    template<class F> V FindValue(F predicate) const // the first that satisfies it, or the default value
    {
        for (auto& [key, value] : m_entries)
            if (predicate(value)) return value;
        return V();
    }
    bool ContainsKey(const K& key) const { return m_entries.Find(key); }
    // Throws std::invalid_argument when the key is taken.
    void Add(const K& key, V value)
    {
        if (ContainsKey(key)) throw std::invalid_argument("An entry with this key exists. Use Set to replace it.");
        m_entries.Add(key, std::move(value));
    }
    bool Remove(const K& key) { return m_entries.Remove(key); }
    void Clear() { m_entries.Clear(); }
    int Count() const { return int(m_entries.Count()); }
    auto begin() const { return m_entries.begin(); } // for (auto& [key, value] : map)
    auto end() const { return m_entries.end(); }

private:
    OrderedMap<K, V> m_entries;
};

// An instance of a template pool with its place there.
template<class T> struct PooledTemplate {
    Ref<T> Instance; // none: the pool had none left
    int Index = 0;
};

} // namespace Ostrel
