/*
 * Turns variable names into labels, releases unused resources after a physics step, and copies
 * objects field by field through their type descriptions. Both copies go through CopyField, which
 * insists on equal types.
 */
#include "game/foundation/utilities.h"
#include "engine/base/text.h"

namespace Krell::Utilities {

std::string FormatVariableName(std::string_view name)
{
    auto isSmall = [](char c) { return c >= 'a' && c <= 'z'; };
    std::string spaced;
    for (char c : name) {
        if (!spaced.empty() && isSmall(spaced.back()) && c >= 'A' && c <= 'Z') spaced += ' ';
        spaced += c;
    }
    size_t start = spaced.starts_with('c') || spaced.starts_with('m') || spaced.starts_with('s');
    // The prefix is an optional c, m or s and an underscore before a small letter: "m_maxSpeed" is
    // "m_max Speed" here and loses two characters. "maxSpeed" has no underscore there and stays
    // "max Speed".
    if (spaced.size() < start + 2 || spaced[start] != '_' || !isSmall(spaced[start + 1])) return spaced;
    return char(spaced[start + 1] - 'a' + 'A') + spaced.substr(start + 2);
}

Routine UnloadUnusedAssetsNextFrame()
{
    co_await PhysicsStep();
    Resources::ReleaseUnused();
}

static void CopyField(const Field& from, const Object& source, const Field& to, Object& destination)
{
    if (from.type != to.type)
        throw std::invalid_argument("The field " + std::string(from.name) + " of " + source.GetType().FullName() +
                                    " is of another type than that of " + destination.GetType().FullName() + ".");
    to.type->assign(to.At(&destination), from.At(&source));
}

void ShallowCopyFields(const Object& source, Object& destination, const TypeInfo& type)
{
    // Fields pair up by name; those that type lacks or doesn't store are skipped. A mismatch of
    // types throws, leaving earlier fields already copied.
    for (auto* field : source.GetType().Fields()) {
        auto* mine = field->IsStored() ? type.FindField(field->name) : nullptr;
        if (mine && mine->IsStored()) CopyField(*field, source, *mine, destination);
    }
}

void DeepCopy_Slow(const Object& source, Object& destination)
{
    auto& fields = source.GetType().OwnFields();
    for (auto& field : fields)
        if (!field.IsStored() && field.IsWritable()) {
            try {
                field.Set(destination, field.Get(const_cast<Object&>(source)));
            } catch (const std::exception&) { // one property that can't be read or written doesn't matter
            }
        }
    // Stored fields come last, so they overwrite whatever the property setters above changed in
    // them.
    for (auto& field : fields)
        if (field.IsStored()) CopyField(field, source, field, destination);
}

} // namespace Krell::Utilities
