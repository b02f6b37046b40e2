#include "game/core/authoring_types.h"

namespace Ostrel {

DESCRIBE(DataAssetWithGuid, AssetObject) { MEMBERS(m_guid) }

std::string InspectableType::GetAssemblyName(const TypeInfo* type) { return type ? type->FullName() + ", krell" : ""; }
const TypeInfo* InspectableType::Type() const
{
    return Types::Find(std::string_view(m_serializedType).substr(0, m_serializedType.find(',')));
}
std::string InspectableType::ToString() const
{
    auto* type = Type();
    return type ? type->FullName() : "(None)";
}

} // namespace Ostrel
