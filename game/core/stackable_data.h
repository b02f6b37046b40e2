// StackableData: values by number in ordered layers. Reading a number looks through the layers that hold it: the newest
// wins, unless SetRetrievalOperation asks for another way.
//
//     StackableData settings;
//     settings.SetBaseValue(kSpeed, 2.0f);
//     auto event = settings.AddOverride(kSpeed, 3.0f);     // 3 now
//     settings.RemoveOverrides(event);                     // 2 again
//
// A read asks for exactly the type that was written: entries of other types don't exist for it. What was read is kept
// until something is changed under that number.
#pragma once
#include "engine/base/signal.h"
#include "game/core/output.h"
#include <map>
#include <stdexcept>

namespace Ostrel {

// Names one layer. Empty: none.
class StackableDataHandle {
public:
    auto operator<=>(const StackableDataHandle&) const = default;
    // CreateOverride counts from 1, so 0 is left for a handle that names no layer.
    explicit operator bool() const { return m_number != 0; }

private:
    friend class StackableData;
    uint64_t m_number = 0; // in order of creation
};

// One entry of a layer.
template<class... T> class StackableDataContainer;
// Common base without a value type, so that one layer can hold entries of different types. The
// type is recovered with dynamic_cast, which needs the virtual destructor, as does deletion
// through the map's base pointers.
template<> class StackableDataContainer<> {
public:
    using Layer = std::map<int32_t, std::unique_ptr<StackableDataContainer>>;
    virtual ~StackableDataContainer() = default;

    template<class T> static Layer ToDictionary(int32_t id, T value)
    {
        Layer layer;
        ToDictionary(id, std::move(value), layer, false);
        return layer;
    }
    template<class T> static Layer& ToDictionary(int32_t id, T value, Layer& layer, bool clearExisting);
    // Null means either that the number is missing or that its entry has another type; callers
    // treat both as absent.
    template<class T> static StackableDataContainer<T>* GetFromDictionary(int32_t id, const Layer& layer)
    {
        auto entry = layer.find(id);
        return entry == layer.end() ? nullptr : dynamic_cast<StackableDataContainer<T>*>(entry->second.get());
    }
};
template<class T> class StackableDataContainer<T> : public StackableDataContainer<> {
public:
    explicit StackableDataContainer(T value) : Value(std::move(value)) {}
    void Set(T value) { Value = std::move(value); }
    T Value;
};

template<class T>
StackableDataContainer<>::Layer& StackableDataContainer<>::ToDictionary(int32_t id, T value, Layer& layer,
                                                                        bool clearExisting)
{
    // Drops the entries of all numbers in the layer, not only the one under `id`.
    if (clearExisting) layer.clear();
    // An entry of the same type is overwritten in place. One of another type isn't found here, so
    // the assignment below destroys and replaces it: a layer holds one entry, of one type, for a
    // number.
    if (auto* entry = GetFromDictionary<T>(id, layer))
        entry->Set(std::move(value));
    else
        layer[id] = std::make_unique<StackableDataContainer<T>>(std::move(value));
    return layer;
}

// Writes go through AddOverride into a layer and end in DataUpdated, which marks the cached result
// dirty and fires OnDataUpdated. Nothing is computed then: the next TryGet finds the dirty entry,
// lets Resolve walk the layers and stores the outcome. Code that changes a layer must therefore
// call DataUpdated for each number touched, or reads keep returning the old result.
class StackableData {
public:
    // Base takes the oldest layer that holds the number, which is an override if the base layer
    // has no such value. Latest takes the newest. The other four join the values through the
    // functions in s_operations.
    enum class RetrievalOperation { Base, Latest, LogicalAnd, LogicalOr, Multiply, Addition };
    enum class OperationAction { Continue, EarlyExit };
    static constexpr RetrievalOperation DefaultRetrievalOperation = RetrievalOperation::Latest;

    // What the layers seen so far, the newest first, come to.
    template<class T> using ResultCarrier = std::optional<T>;
    // The carrier is empty at the first entry, so an operation has to fill it. If it is still
    // empty after the walk, the read counts as having found nothing.
    template<class T>
    using Operation = std::function<OperationAction(const StackableDataContainer<T>&, ResultCarrier<T>&)>;

    StackableData();

    template<class T> void SetBaseValue(int32_t id, T value)
    {
        AddOverride(m_baseStackableDataHandle, id, std::move(value));
    }
    // Listeners hear of the value first and, if the operation changes, a second time. A read made
    // during the first call still uses the old operation.
    template<class T> void SetBaseValue(int32_t id, T value, RetrievalOperation retrievalOperation)
    {
        SetBaseValue(id, std::move(value));
        SetRetrievalOperation<T>(id, retrievalOperation);
    }

    // A layer keeps its place in the order, whenever its values are written.
    StackableDataHandle CreateOverride();
    // Makes a new layer at each call, on top of the earlier ones. The returned handle is the only
    // way to change or remove it, so a caller that drops it leaves the value in place for good.
    template<class T> StackableDataHandle AddOverride(int32_t id, T value)
    {
        auto handle = CreateOverride();
        AddOverride(handle, id, std::move(value));
        return handle;
    }
    template<class T> void AddOverride(StackableDataHandle handle, int32_t id, T value)
    {
        // Looked up with find, because operator[] would bring a removed layer back to life under
        // its old handle.
        auto layer = m_layers.find(handle);
        if (layer == m_layers.end()) {
            QXOutput::LogError("Attempting to update StackableDataContainer that has not been created yet");
            return;
        }
        StackableDataContainer<>::ToDictionary(id, std::move(value), layer->second, false);
        DataUpdated(id);
    }
    void ClearOverrides(StackableDataHandle handle); // the layer stays and can be filled again
    void RemoveOverrides(StackableDataHandle handle);

    template<class T>
    void SetRetrievalOperation(int32_t id, RetrievalOperation retrievalOperation, T defaultValue = {});

    bool HasData(int32_t id) const; // of any type
    // Without `updateCacheIfDirty` the value of the last read, however old; false when there was none.
    template<class T> bool TryGet(int32_t id, T& data, bool updateCacheIfDirty = true, T defaultOutput = {});
    // Drops TryGet's answer, so a missing value can't be told from one equal to `defaultOutput`. T
    // needs a default constructor.
    template<class T> T Get(int32_t id, bool updateCacheIfDirty = true, T defaultOutput = {})
    {
        T data;
        TryGet(id, data, updateCacheIfDirty, std::move(defaultOutput));
        return data;
    }
    // Every layer's value, the oldest first.
    template<class T> std::vector<T> GetStack(int32_t id) const
    {
        std::vector<T> values;
        for (auto& [handle, layer] : m_layers)
            if (auto* entry = StackableDataContainer<>::GetFromDictionary<T>(id, layer)) values.push_back(entry->Value);
        return values;
    }
    // The vector is gone when this returns. Plain `auto` copies a result the callback returns by
    // reference, but pointers or views into the vector must not be kept.
    template<class T, class F> auto GetStack(int32_t id, F callback) const { return callback(GetStack<T>(id)); }

    // For types other than bool (and, or) and int, long, float, Vector3 (product, sum). Empty ones leave things as they
    // were.
    template<class T>
    static void RegisterTypeOperations(Operation<T> logicalAnd, Operation<T> logicalOr, Operation<T> multiply,
                                       Operation<T> addition)
    {
        // Shared by all StackableData objects. Results already cached are not marked dirty here,
        // so register before the numbers concerned are read.
        auto& own = s_operations<T>;
        if (logicalAnd) own.logicalAnd = std::move(logicalAnd);
        if (logicalOr) own.logicalOr = std::move(logicalOr);
        if (multiply) own.multiply = std::move(multiply);
        if (addition) own.addition = std::move(addition);
    }

    Signal<int32_t> OnDataUpdated; // the number under which something changed

private:
    template<class... T> struct StackableCachedData;
    template<class T> struct TypeOperations {
        // An empty function means that the type doesn't support the operation; OperationFor throws
        // when it is asked for.
        Operation<T> logicalAnd, logicalOr, multiply, addition;
        static TypeOperations Usual();
    };
    template<class T> static inline TypeOperations<T> s_operations = TypeOperations<T>::Usual();

    template<class T> static const Operation<T>& OperationFor(RetrievalOperation retrievalOperation);
    template<class T> ResultCarrier<T> Resolve(int32_t id, RetrievalOperation retrievalOperation) const;
    template<class T> StackableCachedData<T>* Cached(int32_t id) const;
    void DataUpdated(int32_t id);

    std::map<StackableDataHandle, StackableDataContainer<>::Layer> m_layers; // the oldest first: the base layer
    // One entry for a number, of the type last read. It also stores the number's retrieval
    // operation, so changes mark it dirty instead of erasing it: erasing would fall back to
    // DefaultRetrievalOperation.
    std::map<int32_t, std::unique_ptr<StackableCachedData<>>> m_stackableCache;
    StackableDataHandle m_baseStackableDataHandle;
};

// Keeps the operation and the dirty flag outside the typed part, so DataUpdated and
// SetRetrievalOperation can work without knowing the value's type.
template<> struct StackableData::StackableCachedData<> {
    explicit StackableCachedData(StackableData::RetrievalOperation operation) : retrievalOperation(operation) {}
    virtual ~StackableCachedData() = default;
    StackableData::RetrievalOperation retrievalOperation;
    bool isDirty = false;
};
template<class T> struct StackableData::StackableCachedData<T> : StackableCachedData<> {
    StackableCachedData(T value, RetrievalOperation operation)
        : StackableCachedData<>(operation), value(std::move(value))
    {}
    T value;
};

// --- the ways to join values ----------------------------------------------------------------------------------------

namespace detail {
// Whole numbers wrap around.
template<class T> T Product(T a, T b)
{
    if constexpr (std::is_integral_v<T>)
        return T(std::make_unsigned_t<T>(a) * std::make_unsigned_t<T>(b));
    else if constexpr (std::is_same_v<T, Vector3>)
        return {a.x * b.x, a.y * b.y, a.z * b.z};
    else
        return a * b;
}
template<class T> T Sum(T a, T b)
{
    if constexpr (std::is_integral_v<T>)
        return T(std::make_unsigned_t<T>(a) + std::make_unsigned_t<T>(b));
    else
        return a + b;
}
template<class T> bool IsZero(const T& value)
{
    // Vectors count as zero below a length of about 0.00001, other types only when equal to zero.
    // (0, 0.000005, 0) has a squared length of 2.5e-11 and passes; it ends a product but is kept
    // as it is, not set to zero.
    if constexpr (std::is_same_v<T, Vector3>)
        return value.SquaredLength() < 9.9999994e-11f;
    else
        return value == T();
}
} // namespace detail

template<class T> StackableData::TypeOperations<T> StackableData::TypeOperations<T>::Usual()
{
    using enum OperationAction;
    TypeOperations usual;
    if constexpr (std::is_same_v<T, bool>) {
        usual.logicalAnd = [](auto& entry, auto& carrier) {
            // True is the neutral start. The first false settles the result, so older layers
            // needn't be looked at.
            carrier = carrier.value_or(true) && entry.Value;
            return *carrier ? Continue : EarlyExit;
        };
        usual.logicalOr = [](auto& entry, auto& carrier) {
            carrier = carrier.value_or(false) || entry.Value;
            return Continue;
        };
    } else if constexpr (std::is_same_v<T, int32_t> || std::is_same_v<T, int64_t> || std::is_same_v<T, float> ||
                         std::is_same_v<T, Vector3>) {
        usual.multiply = [](auto& entry, auto& carrier) {
            // The newest entry seeds the carrier, so no neutral value is needed. With 2 in the
            // base layer and overrides 3 and then 0.5, the carrier goes 0.5, 1.5, 3. A zero
            // product ends the walk.
            carrier = carrier ? detail::Product(*carrier, entry.Value) : entry.Value;
            return detail::IsZero(*carrier) ? EarlyExit : Continue;
        };
        usual.addition = [](auto& entry, auto& carrier) {
            carrier = carrier ? detail::Sum(*carrier, entry.Value) : entry.Value;
            return Continue;
        };
    }
    return usual;
}

template<class T> const StackableData::Operation<T>& StackableData::OperationFor(RetrievalOperation retrievalOperation)
{
    // The return type is spelled out as a reference: without it the function would be copied and
    // OperationFor would return a reference to a dead temporary.
    auto require = [](const Operation<T>& operation, const char* kind) -> const Operation<T>& {
        if (!operation)
            throw std::logic_error("No " + std::string(kind) +
                                   " operation available for type: " + std::string(engine::detail::CompilerName<T>()));
        return operation;
    };
    auto& own = s_operations<T>;
    switch (retrievalOperation) {
    case RetrievalOperation::LogicalAnd: return require(own.logicalAnd, "LogicalAnd");
    case RetrievalOperation::LogicalOr: return require(own.logicalOr, "LogicalOr");
    case RetrievalOperation::Multiply: return require(own.multiply, "multiplication");
    case RetrievalOperation::Addition: return require(own.addition, "addition");
    // Base and Latest would end here too; Resolve deals with them before it calls this.
    default:
        throw std::out_of_range("retrievalOperation " + std::to_string(int(retrievalOperation)) +
                                ": Retrieval operation not supported");
    }
}

// --- reading --------------------------------------------------------------------------------------------------------

template<class T>
StackableData::ResultCarrier<T> StackableData::Resolve(int32_t id, RetrievalOperation retrievalOperation) const
{
    ResultCarrier<T> carrier;
    if (retrievalOperation == RetrievalOperation::Base) {
        for (auto& [handle, layer] : m_layers)
            if (auto* entry = StackableDataContainer<>::GetFromDictionary<T>(id, layer)) return entry->Value;
        return carrier;
    }
    for (auto layer = m_layers.rbegin(); layer != m_layers.rend(); ++layer) {
        auto* entry = StackableDataContainer<>::GetFromDictionary<T>(id, layer->second);
        if (!entry) continue;
        if (retrievalOperation == RetrievalOperation::Latest) return entry->Value;
        // Looked up only once an entry of type T has turned up. A number without one gives an
        // empty result, even if T lacks the operation.
        if (OperationFor<T>(retrievalOperation)(*entry, carrier) == OperationAction::EarlyExit) break;
    }
    return carrier;
}

template<class T> StackableData::StackableCachedData<T>* StackableData::Cached(int32_t id) const
{
    auto entry = m_stackableCache.find(id);
    return entry == m_stackableCache.end() ? nullptr : dynamic_cast<StackableCachedData<T>*>(entry->second.get());
}

template<class T> bool StackableData::TryGet(int32_t id, T& data, bool updateCacheIfDirty, T defaultOutput)
{
    auto* cached = Cached<T>(id);
    // A clean entry of type T answers at once. With `updateCacheIfDirty` off nothing is resolved
    // or stored, so repeating such a read never fills the cache.
    if (!updateCacheIfDirty || (cached && !cached->isDirty)) {
        data = cached ? cached->value : std::move(defaultOutput);
        return cached;
    }
    // Taken from the untyped entry, so a number set to Addition keeps adding when it is next read
    // as another type.
    auto entry = m_stackableCache.find(id); // of whatever type
    auto operation = entry != m_stackableCache.end() ? entry->second->retrievalOperation : DefaultRetrievalOperation;
    auto result = Resolve<T>(id, operation);
    // The old entry stays dirty and keeps its value: later reads resolve again, while one without
    // `updateCacheIfDirty` still gets the earlier value.
    if (!result) {
        data = std::move(defaultOutput);
        return false;
    }
    if (cached) {
        cached->value = *result;
        cached->isDirty = false;
    } else
        m_stackableCache[id] = std::make_unique<StackableCachedData<T>>(*result, operation);
    data = std::move(*result);
    return true;
}

template<class T>
void StackableData::SetRetrievalOperation(int32_t id, RetrievalOperation retrievalOperation, T defaultValue)
{
    // Inserts a null pointer when the number is new. It must be filled before DataUpdated, which
    // dereferences it.
    auto& entry = m_stackableCache[id];
    if (entry && entry->retrievalOperation == retrievalOperation) return;
    if (entry)
        entry->retrievalOperation = retrievalOperation;
    else
        entry = std::make_unique<StackableCachedData<T>>(std::move(defaultValue), retrievalOperation);
    DataUpdated(id);
}

} // namespace Ostrel
