// Visitor: calls the handler that belongs to the exact class of what it visits. Collisions and spawning treat
// obstacles, enemies and rings apart with it.
//
//     class Ring : public Component, public Visitable {
//         void Accept(Visitor& visitor) override { visitor.Visit(*this); }     // each class its own
//     };
//     NearMissVisitor::NearMissVisitor() { AddVisitor<Ring>([this](Ring& ring, Visitor&) { ... }); }
#pragma once
#include <functional>
#include <stdexcept>
#include <typeindex>
#include <unordered_map>

namespace Krell {

class Visitor {
public:
    Visitor() = default;
    Visitor(const Visitor&) = delete; // the handlers belong to this one
    virtual ~Visitor() = default;

    // Throws std::invalid_argument when the class has a handler.
    template<class T> void AddVisitor(std::function<void(T&, Visitor&)> handler)
    {
        auto call = [handler = std::move(handler)](void* element, Visitor& visitor) {
            handler(*static_cast<T*>(element), visitor);
        };
        if (!m_functionLookup.emplace(typeid(T), std::move(call)).second)
            throw std::invalid_argument(std::string("The visitor has a handler for this class: ") + typeid(T).name());
    }
    // By the class that Accept names; a handler of a base class isn't asked. None is fine.
    template<class T> void Visit(T& element)
    {
        auto found = m_functionLookup.find(typeid(T));
        if (found != m_functionLookup.end()) found->second(&element, *this);
    }

private:
    std::unordered_map<std::type_index, std::function<void(void* element, Visitor&)>> m_functionLookup;
};

class Visitable {
public:
    virtual void Accept(Visitor& visitor) = 0;

protected:
    ~Visitable() = default;
};

} // namespace Krell
