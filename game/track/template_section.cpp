#include "game/track/template_section.h"
#include "engine/content/resources.h"

namespace Krell {

DESCRIBE(TemplateSegment, Component)
{
    MEMBERS(m_type, m_suppressScoring, m_pieces, m_endPositions, m_endRotations, m_obstacles, m_objects,
            m_goingToTunnels)
}
DESCRIBE(TemplateSection, Component)
{
    MEMBERS(m_type, m_difficultyMin, m_difficultyMax, m_templateSegments, m_themes, m_isTutorial, m_isGroundRails,
            m_isTunnelExit, m_groupMask)
}
DESCRIBE(TemplateSectionList, AssetObject) { MEMBERS(m_templates) }

std::optional<TrackSegment::Type> TemplateSection::ContainsJuntion() const
{
    for (auto& segment : m_templateSegments)
        if (segment && segment->IsFork()) return segment->m_type;
    return std::nullopt;
}

Asset<TemplateSectionList> TemplateSectionList::Load(TemplateGroups::Group group)
{
    return Resources::Load<TemplateSectionList>("Track/" + TemplateGroups::GetNameForGroup(group));
}

std::vector<Ref<TemplateSection>> TemplateSectionList::Sections() const
{
    std::vector<Ref<TemplateSection>> sections;
    for (auto& source : m_templates) {
        auto section = source ? source->Get<TemplateSection>() : nullptr;
        if (section && section->IsComplete())
            sections.push_back(section);
        else
            Log::Error("The section list " + Name() + " leaves out \"" + (source ? source->Name() : "none") +
                       "\": it is no TemplateSection, or has no segments");
    }
    return sections;
}

} // namespace Krell
