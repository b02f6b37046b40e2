// Which hooks a component's class overrides, read from its table of virtual functions. Whatever the access of the
// override is, and with no list to keep beside the class. Relies on the object layout that g++ and clang share on Linux.
#include "engine/objects/hook_mask.h"
#include "engine/objects/component.h"

namespace engine {

namespace {
template<class F> void* Function(const Component& component, F Component::* hook)
{
    struct {
        uintptr_t offset; // in the table, plus one
        ptrdiff_t adjust;
    } pointer;
    static_assert(sizeof pointer == sizeof hook);
    std::memcpy(&pointer, &hook, sizeof pointer);
    const char* table;
    std::memcpy(&table, static_cast<const void*>(&component), sizeof table);
    void* function;
    std::memcpy(&function, table + pointer.offset - 1, sizeof function);
    return function;
}
} // namespace

uint32_t FindOverriddenHooks(const Component& component)
{
    static const Component& plain = *new Component; // never destroyed: others may ask at the very end
    uint32_t hooks = 0;
    auto look = [&](auto hook, Hook bit) {
        if (Function(component, hook) != Function(plain, hook)) hooks |= bit;
    };
    look(&Component::OnStart, HookStart);
    look(&Component::OnInput, HookInput);
    look(&Component::OnStep, HookStep);
    look(&Component::OnFrame, HookFrame);
    look(&Component::OnAfterFrame, HookAfterFrame);
    look(&Component::OnGui, HookGui);
    look(&Component::OnContactBegin, HookContact);
    look(&Component::OnContactEnd, HookContact);
    look(&Component::OnPointerDown, HookPointer);
    look(&Component::OnDragBegin, HookDrag);
    look(&Component::OnDrag, HookDrag);
    look(&Component::OnDragEnd, HookDrag);
    look(&Component::OnRectChanged, HookRect);
    look(&Component::OnAnimated, HookAnimated);
    return hooks;
}

} // namespace engine
