// Payloads: received data handed out to the fields of an object, each taking what comes under its own key.
//
//     class Offer : public PayloadJSON {                 // DESCRIBE(Offer, PayloadJSON)
//         TYPE(Offer)
//         std::string GetIdentifier() const override { return "offer"; }
//         void UpdateData(const IJsonObject* data) override { ... }
//     };
//     class Shop : public PayloadPopulator {             // DESCRIBE(Shop, PayloadPopulator)
//         TYPE(Shop)                                     // { MEMBERS(m_offers, m_news) }
//         std::vector<Asset<Offer>> m_offers;            // one more for each "offer"
//         Asset<News> m_news;                            // the same one every time
//     };
//     shop.UpdateProperties(std::move(table), PayloadReaderJSON(), onCompleted, true);
//
// The update waits, frame by frame, until the object says that it is a good moment.
#pragma once
#include "game/core/json_object.h"
#include <map>

namespace Ostrel {

class IPayloadBase {
public:
    virtual ~IPayloadBase() = default;
    virtual std::string GetIdentifier() const = 0; // the key it answers to
};
template<class TValue> class IPayload : public IPayloadBase {
public:
    virtual void UpdateData(TValue newData) = 0;
};

// Takes one element of the received data apart; false when there is nothing in it for a payload.
template<class TInput, class TOutput> class IPayloadReader {
public:
    using Input = TInput;
    using Output = TOutput;
    virtual ~IPayloadReader() = default;
    virtual const TypeInfo& GetPayloadType() const = 0;
    virtual bool GetKeyValueFromData(const TInput& element, std::string& identifier, TOutput& value) const = 0;
};

class PayloadJSON : public AssetObject, public IPayload<const IJsonObject*> {
    TYPE(PayloadJSON)
protected:
    static bool TryGetBool(const JSONHashtable& table, std::string_view identifier, bool& result)
    {
        return table.TryGetBool(identifier, result);
    }
    static bool TryGetDouble(const JSONHashtable& table, std::string_view identifier, double& result)
    {
        return table.TryGetDouble(identifier, result);
    }
    static bool TryGetString(const JSONHashtable& table, std::string_view identifier, std::string& result)
    {
        return table.TryGetString(identifier, result);
    }
    // Items that are no texts are reported and left out.
    static bool TryGetStringArray(const JSONHashtable& table, std::string_view identifier,
                                  std::vector<std::string>& texts);
};

class PayloadReaderJSON : public IPayloadReader<JSONHashtable::Member, const IJsonObject*> {
public:
    const TypeInfo& GetPayloadType() const override { return TypeOf<PayloadJSON>(); }
    bool GetKeyValueFromData(const Input& member, std::string& identifier, Output& value) const override
    {
        identifier = member.key;
        value = member.value.get();
        return true;
    }
};

class PayloadPropertyBuilder {
public:
    using IsAllowedToUpdateDelegate = std::function<bool()>;
    PayloadPropertyBuilder(Object& parent, IsAllowedToUpdateDelegate isAllowed)
        : m_isAllowedToUpdateDelegate(std::move(isAllowed)), m_parent(parent)
    {}
    ~PayloadPropertyBuilder() { CleanupPendingUpdates(); }

    // All elements of the data set, which is handed over. Of each kind of payload one update waits at a time: a later
    // one takes the place of the earlier.
    template<class Data, class Reader>
    void UpdateProperties(Data dataSet, Reader reader, std::function<void()> onCompleted = {},
                          bool clearCollectionTypes = false)
    {
        std::shared_ptr data(std::move(dataSet));
        Start(reader.GetPayloadType(), std::move(onCompleted), [=, this] {
            if (clearCollectionTypes) ClearCollectionsOfType(reader.GetPayloadType());
            if (!data) return;
            for (auto& element : *data) Apply(element, reader, false);
        });
    }
    template<class Reader>
    void UpdateProperty(typename Reader::Input element, Reader reader, std::function<void()> onCompleted = {},
                        bool clearIfPropertyIsCollection = false)
    {
        auto data = std::make_shared<typename Reader::Input>(std::move(element));
        Start(reader.GetPayloadType(), std::move(onCompleted),
              [=, this] { Apply(*data, reader, clearIfPropertyIsCollection); });
    }
    // Now. A key that nobody answers to is ignored.
    template<class T> void UpdateProperty(const std::string& identifier, const T& value, bool clearCollection)
    {
        auto* payload = FindReceiver(identifier, clearCollection);
        if (!payload) return;
        auto* fitting = dynamic_cast<IPayload<T>*>(payload);
        if (!fitting) throw std::invalid_argument("The payload \"" + identifier + "\" takes another kind of data");
        fitting->UpdateData(value);
    }
    void ClearCollectionsOfType(const TypeInfo& payloadType); // and of types derived from it

    void CleanupPendingUpdate(const TypeInfo& payloadType);
    void CleanupPendingUpdates();

    static bool DoesTypeInheritFromIPayload(const TypeInfo& type) { return type.Is(TypeOf<IPayloadBase>()); }

private:
    struct PropertyData {
        const Field* property;
        bool IsCollectionType() const { return property->type->kind == Kind::List; }
    };

    template<class Element, class Reader> void Apply(const Element& element, const Reader& reader, bool clearCollection)
    {
        std::string identifier;
        typename Reader::Output value{};
        if (reader.GetKeyValueFromData(element, identifier, value)) UpdateProperty(identifier, value, clearCollection);
    }
    void Start(const TypeInfo& payloadType, std::function<void()> onCompleted, std::function<void()> update);
    IPayloadBase* FindReceiver(const std::string& identifier, bool clearCollection);
    void GeneratePropertyReferences();

    std::map<std::string, PropertyData> m_propertyReferences; // made on first use: only then is the owner complete
    std::map<const TypeInfo*, RoutineHandle> m_pendingUpdates;
    IsAllowedToUpdateDelegate m_isAllowedToUpdateDelegate;
    Object& m_parent;
};

class PayloadPopulator : public Object {
    TYPE(PayloadPopulator)
public:
    virtual bool IsSafePointToUpdateProperties() { return true; }

    template<class Data, class Reader>
    void UpdateProperties(Data dataSet, Reader reader, std::function<void()> onCompleted = {},
                          bool clearCollectionTypes = false)
    {
        m_payloadPropertyBuilder.UpdateProperties(std::move(dataSet), std::move(reader), std::move(onCompleted),
                                                  clearCollectionTypes);
    }
    template<class Reader>
    void UpdateProperty(typename Reader::Input element, Reader reader, std::function<void()> onCompleted = {},
                        bool clearIfPropertyIsCollection = false)
    {
        m_payloadPropertyBuilder.UpdateProperty(std::move(element), std::move(reader), std::move(onCompleted),
                                                clearIfPropertyIsCollection);
    }

private:
    PayloadPropertyBuilder m_payloadPropertyBuilder{*this, [this] { return IsSafePointToUpdateProperties(); }};
};

} // namespace Ostrel
