#include "engine/render/render_settings.h"
#include "engine/app/session.h"

namespace engine {

void RenderSettings::SetVector(std::string_view name, Vector4 value)
{
    auto known = m_values.find(name);
    if (known != m_values.end())
        known->second = value;
    else
        m_values.emplace(name, value);
}
Vector4 RenderSettings::GetVector(std::string_view name) const
{
    auto known = m_values.find(name);
    return known != m_values.end() ? known->second : Vector4();
}

RenderSettings& Rendering()
{
    static Session<RenderSettings> settings;
    return *settings;
}

} // namespace engine
