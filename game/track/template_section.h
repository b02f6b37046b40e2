// TemplateSection: a run of template segments that is always built whole and in order.
//
// Lists of them are resources of their own, see TemplateGroups. A Ref to a section holds as long as its list.
#pragma once
#include "game/track/template_groups.h"
#include "game/track/template_segment.h"
#include <algorithm>

namespace Krell {

class TemplateSection : public Component {
    TYPE(TemplateSection)
public:
    enum class Themes { Rings = 1, Enemies = 2, Orbs = 4 }; // flags

    bool IsForDifficulty(float difficulty) const
    {
        return m_difficultyMin <= difficulty && difficulty <= m_difficultyMax;
    }
    bool IsInGroup(TemplateGroups::Group group) const { return m_groupMask >> int(group) & 1; }
    std::optional<TrackSegment::Type> ContainsJuntion() const; // the type of its first fork
    // Something can be built from it.
    bool IsComplete() const
    {
        return !m_templateSegments.empty() &&
               std::ranges::find(m_templateSegments, nullptr) == m_templateSegments.end();
    }
    int SegmentCount() const { return int(m_templateSegments.size()); }
    Ref<TemplateSegment> Segment(int index) const { return m_templateSegments.at(size_t(index)); }

    Track::Type m_type = Track::Type::Main;
    float m_difficultyMin = 1, m_difficultyMax = 1; // both included
    std::vector<Ref<TemplateSegment>> m_templateSegments;
    Themes m_themes = Themes(0); // none, one or several
    bool m_isTutorial = false, m_isGroundRails = false, m_isTunnelExit = false;
    int m_groupMask = 0; // a bit for each TemplateGroups::Group
};
ENUM(TemplateSection::Themes, Rings, Enemies, Orbs)

class TemplateSectionList : public AssetObject {
    TYPE(TemplateSectionList)
public:
    // "Track/" and the group's name. None when there is no such list.
    static Asset<TemplateSectionList> Load(TemplateGroups::Group group);
    std::vector<Ref<TemplateSection>> Sections() const; // logs what is no complete section, and leaves it out

    std::vector<Asset<Template>> m_templates; // a TemplateSection on each root
};

} // namespace Krell
