#include "game/track/track_generator.h"
#include "engine/app/random.h"
#include "game/util/collections.h"
#include <bit>

namespace Krell {

DESCRIBE(TrackGeneratorTemplates, Component) { MEMBERS(m_group) }
DESCRIBE(TrackGenerator, Component) {}

// --- templates -------------------------------------------------------------------------------------------------------

void TrackGeneratorTemplates::OnCreate()
{
    if (IsLoaded) return;
    m_list = TemplateSectionList::Load(m_group);
    if (!m_list) Log::Error("There is no section list \"Track/" + TemplateGroups::GetNameForGroup(m_group) + "\"");
    IsLoaded = true;
}

bool TrackGeneratorTemplates::TryLoadTrackTemplatesIntoGenerator(TemplateGroups::Group group, TrackGenerator& generator)
{
    auto list = group == TemplateGroups::Group::Main ? nullptr : TemplateSectionList::Load(group);
    if (list) generator.OverrideTemplates(list, true);
    return bool(list);
}

bool TrackGeneratorTemplates::TryLoadTrackTemplatesIntoGenerator(std::string_view trackParamter,
                                                                 TrackGenerator& generator)
{
    TemplateGroups::Group group;
    bool isKnown = TemplateGroups::TryGetGroupForParameter(trackParamter, group);
    if (isKnown && TryLoadTrackTemplatesIntoGenerator(group, generator)) return true;
    bool isUsual = trackParamter.empty() || (isKnown && group == TemplateGroups::Group::Main);
    if (!isUsual)
        Log::Warning("There is no section list \"Track/" + std::string(trackParamter) + "\": the usual track is built");
    return false;
}

void TrackGenerator::OnCreate()
{
    m_track = Get<Track>();
    if (auto companion = Get<TrackGeneratorTemplates>()) {
        companion->OnCreate(); // it may stand behind this one
        if (companion->m_list) TakeTemplates(companion->m_list, false);
    }
    IsLoaded = true;
}

void TrackGenerator::TakeTemplates(Asset<TemplateSectionList> templates, bool regenerate)
{
    auto sections = templates ? templates->Sections() : std::vector<Ref<TemplateSection>>();
    if (sections.empty()) {
        Log::Error("The generator " + Owner().Name() + " keeps its sections: the list \"" +
                   (templates ? templates->Name() : "none") + "\" is empty");
        return;
    }
    if (!m_oldTemplates) m_oldTemplates = m_templates;
    m_templates = templates;
    m_allSections = std::move(sections);
    if (regenerate)
        UpdateForNewDifficulty(CurrentDifficulty(), true);
    else
        m_pendingForcedRegeneration = true;
}

void TrackGenerator::OverrideTemplates(Asset<TemplateSectionList> templates, bool regenerateCurrentAvailableSections)
{
    TakeTemplates(templates, regenerateCurrentAvailableSections);
}

void TrackGenerator::UseStandardTemplates(bool regenerateCurrentAvailableSections)
{
    if (auto companion = Get<TrackGeneratorTemplates>())
        TakeTemplates(companion->m_list, regenerateCurrentAvailableSections);
}

// --- one segment -----------------------------------------------------------------------------------------------------

TrackGenerator::Cursor& TrackGenerator::CursorOf(GenerationType type)
{
    return type == GenerationType::Normal ? m_normal : type == GenerationType::OrderedTrack ? m_ordered : m_specific;
}

Ref<TemplateSection> TrackGenerator::TakeSection(GenerationType type)
{
    Cursor& cursor = CursorOf(type);
    switch (type) {
    case GenerationType::Normal: {
        auto current = [this] {
            return size_t(m_sectionIndex) < m_availableSections.size() ? m_availableSections[size_t(m_sectionIndex)]
                                                                       : nullptr;
        };
        auto section = current();
        if (section && cursor.segment < section->SegmentCount()) return section;
        StartNextSection();
        return current();
    }
    case GenerationType::OrderedTrack:
        if (m_orderedTrack.empty()) return nullptr;
        if (cursor.segment >= m_orderedTrack[size_t(m_orderedSectionIndex)]->SegmentCount()) {
            m_orderedSectionIndex = (m_orderedSectionIndex + 1) % int(m_orderedTrack.size());
            cursor.Restart();
        }
        return m_orderedTrack[size_t(m_orderedSectionIndex)];
    case GenerationType::SpecificSection:
        if (m_specificSection && cursor.segment >= m_specificSection->SegmentCount()) cursor.Restart();
        return m_specificSection;
    }
    return nullptr;
}

Routine TrackGenerator::GenerateNextSegment(TrackPiece::Lane lane, bool restrictGaps, bool blocking)
{
    auto templates = m_templates, oldTemplates = m_oldTemplates; // held until the segment stands
    GenerationType type = m_generationType;
    auto section = TakeSection(type);
    if (!section) {
        if (!std::exchange(m_hasToldOfNothing, true))
            Log::Error("The generator " + Owner().Name() + " has no section to build from");
        m_generationType = m_nextGenerationType = GenerationType::Normal;
        m_lastSection = nullptr;
        m_lastSegment = nullptr;
        co_return;
    }
    Cursor& cursor = CursorOf(type);
    uint32_t restarts = cursor.restarts;
    auto segment = section->Segment(cursor.segment);
    if (cursor.segment == 0 || m_lastSection != section) m_track->StartSection(section->Owner().Name(), lane);
    m_lastSection = section;
    m_lastSegment = segment;
    co_await m_track->CreateNextSegmentLike(section, segment, lane, restrictGaps, blocking);

    if (type == GenerationType::SpecificSection && segment->IsFork()) m_pendingForcedRegeneration = true;
    // Somebody may have asked for another section while this segment was built. Then it closes the old one, and the new
    // one begins at its start.
    bool counts = cursor.restarts == restarts;
    if (counts && ++cursor.segment < section->SegmentCount()) co_return;
    FinishSection(type, section, counts);
}

void TrackGenerator::FinishSection(GenerationType type, Ref<TemplateSection> section, bool counts)
{
    if (type == GenerationType::Normal && counts) ListExtensions::AddUnique(m_usedSections, section);
    if (type == GenerationType::SpecificSection && counts && m_remainingSpecificSections-- == 1) {
        m_nextGenerationType = GenerationType::Normal;
        if (m_resetSegmentIndexWhenReturningToNormal) m_normal.Restart();
    }
    m_generationType = m_nextGenerationType;
    bool isOutdated = *s_nextGenerationDifficulty != CurrentDifficulty() || m_pendingForcedRegeneration;
    if (m_generationType == GenerationType::Normal && isOutdated)
        UpdateForNewDifficulty(*s_nextGenerationDifficulty, false);
}

// --- modes -----------------------------------------------------------------------------------------------------------

void TrackGenerator::SetGenerationToNormal(bool forceNow)
{
    m_nextGenerationType = GenerationType::Normal;
    if (m_resetSegmentIndexWhenReturningToNormal) m_normal.Restart();
    if (!forceNow) return;
    m_generationType = GenerationType::Normal;
    if (*s_nextGenerationDifficulty != CurrentDifficulty()) UpdateForNewDifficulty(*s_nextGenerationDifficulty, false);
}

void TrackGenerator::SetGenerationToOrdered(std::vector<Ref<TemplateSection>> orderedTrack, bool forceNow,
                                            bool resetToBeginning)
{
    std::erase_if(orderedTrack, [](auto& section) { return !section || !section->IsComplete(); });
    if (!orderedTrack.empty()) {
        m_orderedTrack = std::move(orderedTrack);
        resetToBeginning = resetToBeginning || size_t(m_orderedSectionIndex) >= m_orderedTrack.size();
    }
    m_nextGenerationType = GenerationType::OrderedTrack;
    if (forceNow) m_generationType = m_nextGenerationType;
    if (!resetToBeginning) return;
    m_orderedSectionIndex = 0;
    m_ordered.Restart();
}

void TrackGenerator::SetGenerationToSpecific(Ref<TemplateSection> specificSection, int amount, bool forceNow,
                                             bool resetToBeginning, bool resetSegmentIndexWhenReturningToNormal)
{
    if (!specificSection || !specificSection->IsComplete()) {
        Log::Error("The generator " + Owner().Name() + " goes on as it was: it was given a section without segments");
        return;
    }
    m_specificSection = specificSection;
    m_remainingSpecificSections = amount;
    m_resetSegmentIndexWhenReturningToNormal = resetSegmentIndexWhenReturningToNormal;
    m_nextGenerationType = GenerationType::SpecificSection;
    if (forceNow) m_generationType = m_nextGenerationType;
    if (resetToBeginning) m_specific.Restart();
}

void TrackGenerator::QueueOneOf(const std::vector<Ref<TemplateSection>>& choice, bool resetSegmentIndex)
{
    SetGenerationToSpecific(*Random::Pick(choice), 1, false, true, resetSegmentIndex);
}

void TrackGenerator::GenerateGroundRails()
{
    if (!m_groundRailsSections.empty()) QueueOneOf(m_groundRailsSections, false);
}

void TrackGenerator::GenerateTunnelExit()
{
    if (!m_tunnelExitSections.empty()) return QueueOneOf(m_tunnelExitSections, true);
    // Without an exit the runner would stay in the tunnel for good.
    Log::Error("The generator " + Owner().Name() + " has no tunnel exit at difficulty " +
               std::to_string(int(CurrentDifficulty())) + " and takes another way out");
    std::vector<Ref<TemplateSection>> exits;
    for (auto& section : m_allSections)
        if (section->m_isTunnelExit) exits.push_back(section);
    if (!exits.empty()) return QueueOneOf(exits, true);
    m_resetSegmentIndexWhenReturningToNormal = true;
    SetGenerationToNormal(false);
}

void TrackGenerator::StartNextSection()
{
    float wanted = *s_nextGenerationDifficulty;
    if (wanted != CurrentDifficulty() || wanted != m_availableSectionsDifficulty)
        UpdateForNewDifficulty(wanted, false);
    else if (++m_sectionIndex >= int(m_availableSections.size()))
        UpdateForNewDifficulty(wanted, true);
    m_normal.Restart();
}

void TrackGenerator::Reset(bool isOrdered)
{
    m_pendingForcedRegeneration = false;
    m_sectionIndex = m_orderedSectionIndex = 0;
    for (auto* cursor : {&m_normal, &m_ordered, &m_specific}) cursor->Restart();
    m_usedSections.clear();
    m_lastSection = nullptr;
    if (isOrdered)
        m_generationType = m_nextGenerationType = GenerationType::OrderedTrack;
    else
        UpdateForNewDifficulty(CurrentDifficulty(), false);
    m_track->Clear();
}

void TrackGenerator::DespawnFirstSegment()
{
    if (m_track->GetFirstSegment()) m_track->DespawnSegmentAtIndex(0);
}

// --- the sections of normal mode -------------------------------------------------------------------------------------

void TrackGenerator::UpdateForNewDifficulty(float newDifficulty, bool ignoredUsed)
{
    bool changed = newDifficulty != CurrentDifficulty();
    s_currentGenerationDifficulty = newDifficulty;
    m_pendingForcedRegeneration = false;
    if (ignoredUsed) m_usedSections.clear();
    GenerateCurrentSections(newDifficulty, changed, ignoredUsed);
    for (auto* sections : {&m_availableSections, &m_groundRailsSections, &m_tunnelExitSections})
        Random::Shuffle(*sections);
    m_sectionIndex = 0;
    m_normal.Restart();
}

void TrackGenerator::GenerateCurrentSections(float difficultyLevel, bool changedDifficulty, bool ignoredUsed)
{
    if (changedDifficulty)
        m_usedSections.clear();
    else
        std::erase_if(m_usedSections,
                      [&](auto& section) { return !section || section->m_difficultyMax < difficultyLevel; });
    m_previousSections.swap(m_availableSections);
    if (m_oldTemplates) m_previousSections.clear();
    m_oldTemplates = nullptr;
    m_availableSectionsDifficulty = difficultyLevel;
    if (SelectSections(difficultyLevel, ignoredUsed) || (!ignoredUsed && SelectSections(difficultyLevel, true))) return;

    Log::Error("The generator " + Owner().Name() + " cannot find any templates at difficulty " +
               ConvertValue<std::string>(difficultyLevel) + " even with IgnoredUsed.");
    m_availableSections.swap(m_previousSections);
    if (!m_availableSections.empty()) return;
    for (auto& section : m_allSections)
        if (!section->m_isGroundRails && !section->m_isTunnelExit) m_availableSections.push_back(section);
}

// False when there is none for normal mode.
bool TrackGenerator::SelectSections(float difficultyLevel, bool ignoredUsed)
{
    m_availableSections.clear();
    m_groundRailsSections.clear();
    m_tunnelExitSections.clear();
    uint32_t possibleThemes = 0;
    for (auto& section : m_allSections) {
        if (!section->IsForDifficulty(difficultyLevel)) continue;
        if (!ignoredUsed && ArrayExtensions::Contains(m_usedSections, section)) continue;
        auto& list = section->m_isGroundRails  ? m_groundRailsSections
                     : section->m_isTunnelExit ? m_tunnelExitSections
                                               : m_availableSections;
        list.push_back(section);
        possibleThemes |= uint32_t(section->m_themes);
    }
    if (m_availableSections.empty()) return false;

    // One of the themes or none, all with the same chance.
    int number = Random::Int(0, std::popcount(possibleThemes) + 1);
    if (number == 0) return true;
    for (; number > 1; --number) possibleThemes &= possibleThemes - 1;
    uint32_t theme = possibleThemes & -possibleThemes;
    auto lacks = [&](auto& section) { return !(uint32_t(section->m_themes) & theme); };
    // Only rails and exits may have it.
    if (!std::ranges::all_of(m_availableSections, lacks)) std::erase_if(m_availableSections, lacks);
    return true;
}

} // namespace Krell
