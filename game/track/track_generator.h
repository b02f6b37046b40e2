// TrackGenerator: decides which template segment a track builds next. It stands beside its Track.
//
// Normal mode draws sections that fit the difficulty, each at most once until all have been used. The other modes build
// a given list over and over, or one given section some times. A mode asked for begins with the next section, with
// forceNow at once.
#pragma once
#include "engine/app/session.h"
#include "game/track/template_section.h"

namespace Krell {

// The section list of the generator's own group, loaded when the component is created.
class TrackGeneratorTemplates : public Component {
    TYPE(TrackGeneratorTemplates)
public:
    void OnCreate() override;

    // The list of another group on top of the standard one, for bosses and events. False when there is no such list,
    // and for Main.
    static bool TryLoadTrackTemplatesIntoGenerator(TemplateGroups::Group group, class TrackGenerator& generator);
    static bool TryLoadTrackTemplatesIntoGenerator(std::string_view trackParamter, TrackGenerator& generator);

    bool IsLoaded = false;
    TemplateGroups::Group m_group = TemplateGroups::Group::Main;
    Asset<TemplateSectionList> m_list;
};

class TrackGenerator : public Component {
    TYPE(TrackGenerator)
public:
    enum class GenerationType { Normal, OrderedTrack, SpecificSection };

    // --- one segment
    // What it was made from is told by the two below. See TrackSegment::SetSegmentLike for the two flags.
    Routine GenerateNextSegment(TrackPiece::Lane lane, bool restrictGaps, bool blocking);
    Ref<TemplateSection> LastSection() const { return m_lastSection; }
    Ref<TemplateSegment> LastSegment() const { return m_lastSegment; }

    // --- modes
    void SetGenerationToNormal(bool forceNow);
    // An empty list keeps the one that is there.
    void SetGenerationToOrdered(std::vector<Ref<TemplateSection>> orderedTrack, bool forceNow, bool resetToBeginning);
    // Amount 0: until another mode is asked for. With resetSegmentIndex the section that was interrupted begins anew.
    void SetGenerationToSpecific(Ref<TemplateSection> specificSection, int amount, bool forceNow, bool resetToBeginning,
                                 bool resetSegmentIndexWhenReturningToNormal);
    void GenerateGroundRails(); // nothing when there are none for this difficulty
    // Takes any exit there is when none fits the difficulty; without any, the track goes on as normal.
    void GenerateTunnelExit();
    void StartNextSection();
    void Reset(bool isOrdered); // clears the track, too
    void DespawnFirstSegment();

    GenerationType CurrentGenerationType() const { return m_generationType; }
    GenerationType NextGenerationType() const { return m_nextGenerationType; }

    // --- difficulty: one for all generators. Each takes it up with its next section.
    static void ChangeDifficulty(float newDifficulty) { s_nextGenerationDifficulty = newDifficulty; }
    static float CurrentDifficulty() { return *s_currentGenerationDifficulty; }

    // --- templates. Without regenerating, the new ones count from the next section on.
    void OverrideTemplates(Asset<TemplateSectionList> templates, bool regenerateCurrentAvailableSections);
    void UseStandardTemplates(bool regenerateCurrentAvailableSections);

    void OnCreate() override;
    bool IsLoaded = false;

private:
    // Where a mode stands in its section. `restarts` tells a segment that took its time whether it still counts.
    struct Cursor {
        int segment = 0;
        uint32_t restarts = 0;
        void Restart()
        {
            segment = 0;
            ++restarts;
        }
    };
    Cursor& CursorOf(GenerationType type);
    Ref<TemplateSection> TakeSection(GenerationType type); // to go on with; its cursor is inside
    void FinishSection(GenerationType type, Ref<TemplateSection> section, bool counts);

    void TakeTemplates(Asset<TemplateSectionList> templates, bool regenerate);
    void UpdateForNewDifficulty(float newDifficulty, bool ignoredUsed);
    void GenerateCurrentSections(float difficultyLevel, bool changedDifficulty, bool ignoredUsed);
    bool SelectSections(float difficultyLevel, bool ignoredUsed);
    void QueueOneOf(const std::vector<Ref<TemplateSection>>& choice, bool resetSegmentIndex);

    Ref<Track> m_track;
    Asset<TemplateSectionList> m_templates;
    Asset<TemplateSectionList> m_oldTemplates; // whose sections are in use until the lists are made anew
    std::vector<Ref<TemplateSection>> m_allSections;
    GenerationType m_generationType = GenerationType::Normal, m_nextGenerationType = GenerationType::Normal;

    // Normal mode. All lists are for the current difficulty, and shuffled.
    std::vector<Ref<TemplateSection>> m_availableSections, m_usedSections, m_groundRailsSections, m_tunnelExitSections;
    std::vector<Ref<TemplateSection>> m_previousSections; // kept while new ones are looked for
    int m_sectionIndex = 0;
    Cursor m_normal;
    float m_availableSectionsDifficulty = 1;
    bool m_pendingForcedRegeneration = false;

    std::vector<Ref<TemplateSection>> m_orderedTrack;
    int m_orderedSectionIndex = 0;
    Cursor m_ordered;

    Ref<TemplateSection> m_specificSection;
    int m_remainingSpecificSections = 0;
    Cursor m_specific;
    bool m_resetSegmentIndexWhenReturningToNormal = false;

    Ref<TemplateSection> m_lastSection;
    Ref<TemplateSegment> m_lastSegment;
    bool m_hasToldOfNothing = false; // to build from: it will be asked again in the next step

    static inline Session<float> s_currentGenerationDifficulty{[] { return 1.f; }};
    static inline Session<float> s_nextGenerationDifficulty{[] { return 1.f; }};
};
ENUM(TrackGenerator::GenerationType, Normal, OrderedTrack, SpecificSection)

} // namespace Krell
