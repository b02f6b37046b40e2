#include "game/runner/team/character_loader.h"
#include "engine/content/resources.h"
#include "game/profile/state/player_state_writer.h"
#include "game/profile/themes/theme_controller.h"
#include "game/runner/team/team.h"
#include "game/track/run_events.h"
#include "game/views/team_display.h"

namespace Velox::Player {

DESCRIBE(CharacterLoader, SingletonComponent) { MEMBERS(PerformCharacterLoading) }

// --- line-ups --------------------------------------------------------------------------------------------------------

// Nobody can stand in two lanes: the one in the middle runs, the left one comes next. True when somebody did.
static bool LeaveOutRepeated(CharacterLoader::LineUp& types)
{
    using enum CharacterDefines::Type;
    auto& [left, middle, right] = types;
    bool isLeftRepeated = left != None && left == middle;
    bool isRightRepeated = right != None && (right == middle || right == left);
    if (isLeftRepeated) left = None;
    if (isRightRepeated) right = None;
    return isLeftRepeated || isRightRepeated;
}

static CharacterLoader::LineUp SavedTeam()
{
    CharacterLoader::LineUp team{};
    if (auto profile = PlayerState::Instance())
        for (size_t slot = 0; slot < team.size(); ++slot) team[slot] = profile->GetCharacterSlot(int(slot));
    LeaveOutRepeated(team);
    return team;
}

int CharacterLoader::PendingTeamSize() const
{
    auto team = SavedTeam();
    return int(team.size() - size_t(std::ranges::count(team, Type::None)));
}
CharacterLoader::Type CharacterLoader::PendingRunner() const
{
    return (m_specialLineUp ? m_specialCharacterSlots : SavedTeam())[Team::CurrentSlot];
}
int CharacterLoader::LoadedTeamSize() const
{
    return int(std::ranges::count_if(m_currentCharacters, [](auto& data) { return data.m_character != Type::None; }));
}

void CharacterLoader::SetupDefault()
{
    if (PendingTeamSize() == 0) SetupFTUETeam();
    if (!m_specialLineUp) Team::Instance()->laneSelection = Team::CurrentSlot;
}

void CharacterLoader::SetupFTUETeam()
{
    WithPlayerStateWriter("Setting initial team roster", [](PlayerStateWriter& writer) {
        const Type team[] = {Type::None, Type::Jorrin, Type::None};
        writer.PlayerState().SetCharacterSlots(team);
    });
}

void CharacterLoader::SetSpecialCharacterLineUp(const LineUp& types)
{
    Team::Instance()->ResetCurrentCharacters();
    m_specialLineUp = true;
    m_specialCharacterSlots = types;
    if (LeaveOutRepeated(m_specialCharacterSlots)) Log::Error("A special line-up names somebody twice; he runs once");
    for (int slot = 0; slot < Team::NumSlots; ++slot) ShowInTeam(slot, m_specialCharacterSlots[size_t(slot)]);
}

void CharacterLoader::SetRegularCharacterLineUp()
{
    m_specialLineUp = false;
    Team::Instance()->ResetCurrentCharacters();
    for (auto& data : m_currentCharacters) data.m_character = Type::None;
    auto team = SavedTeam();
    for (int slot = 0; slot < Team::NumSlots; ++slot) ShowInTeam(slot, team[size_t(slot)]);
}

// --- loading ---------------------------------------------------------------------------------------------------------

void CharacterLoader::PerformCharacterLoading()
{
    auto team = Team::Instance();
    team->retrieveCameraDummy();
    LoadLineUp(m_specialLineUp ? m_specialCharacterSlots : SavedTeam());
    if (!HasRunner() && m_specialLineUp) {
        Log::Error("The special line-up has no runner that can be loaded; the player's own team runs");
        SetRegularCharacterLineUp();
        LoadLineUp(SavedTeam());
    }
    if (!HasRunner()) {
        Log::Error("The team has no runner that can be loaded; Jorrin runs alone");
        team->ResetCurrentCharacters();
        LoadLineUp({Type::None, Type::Jorrin, Type::None});
    }
    std::array<Ref<SceneObject>, 3> objects;
    LineUp types;
    for (size_t slot = 0; slot < types.size(); ++slot) {
        objects[slot] = m_currentCharacters[slot].m_sceneObject;
        types[slot] = m_currentCharacters[slot].m_character;
    }
    team->InitialiseCharacters(objects, types);
    TellRun("CharacterLoadingComplete");
}

// The team's order counts before that of the line-up: swaps change it.
void CharacterLoader::LoadLineUp(const LineUp& lineUp)
{
    auto team = Team::Instance();
    auto active = team->GetCharacterType(team->laneSelection);
    if (active == Type::None) active = lineUp[Team::CurrentSlot];

    auto old = std::exchange(m_currentCharacters, {});
    std::array<bool, 3> isKept{};
    for (size_t slot = 0; slot < old.size(); ++slot) {
        auto type = team->GetCharacterType(int(slot));
        if (type == Type::None) type = lineUp[slot];
        if (type == Type::None) continue;
        auto kind = type == active ? TemplateType::Full : TemplateType::SideRunner;
        auto same = std::ranges::find(old, type, &LoadedCharacterData::m_character);
        bool fits = same != old.end() && same->m_templateType == kind && same->m_sceneObject;
        if (fits) isKept[size_t(same - old.begin())] = true;
        // Who takes somebody's place stands where that one stood: the track moves back later and takes him along.
        auto place = same != old.end() && same->m_sceneObject ? same->m_sceneObject : CurrentPlace();
        m_currentCharacters[slot] = fits ? *same : LoadCharacter(type, kind, place);
    }
    for (size_t slot = 0; slot < old.size(); ++slot)
        if (!isKept[slot] && old[slot].m_sceneObject) DestroyNow(*old[slot].m_sceneObject);
}

Ref<SceneObject> CharacterLoader::CurrentPlace() const
{
    auto current = Team::Instance()->CurrentCharacter();
    return current ? &current->Owner() : nullptr;
}
bool CharacterLoader::HasRunner() const { return bool(m_currentCharacters[Team::CurrentSlot].m_sceneObject); }

CharacterLoader::LoadedCharacterData CharacterLoader::LoadCharacter(Type type, TemplateType templateType,
                                                                    Ref<SceneObject> place) const
{
    std::string folder = "Characters/" + CharacterDefines::GetProductName(type) + "/";
    std::string name = CharacterDefines::GetSceneName(type);
    if (templateType == TemplateType::SideRunner) name += "_SideRunner";
    Asset<Template> source;
    auto* theme = ThemeController::Instance().GetCurrentTheme(ThemeType::Character);
    if (theme && theme->m_identifier != ThemeTypeSettings::DefaultThemeId)
        source = Resources::Load<Template>(folder + theme->m_identifier + "/" + name);
    if (!source) source = Resources::Load<Template>(folder + name);
    if (!source) return {};
    auto& owner = Team::Instance()->Owner();
    auto& made = place ? Copy(source->Root(), place->Position(), place->Rotation(), &owner) : Copy(source, &owner);
    return {type, &made, templateType};
}

void CharacterLoader::DestroyCharacterInSlot(int slot)
{
    auto& data = m_currentCharacters[size_t(slot)];
    Destroy(data.m_sceneObject);
    data.m_sceneObject = nullptr;
    data.m_character = Type::None;
}

bool CharacterLoader::ContainsRepeatedCharacters(std::span<const LoadedCharacterData> records)
{
    for (size_t i = 0; i < records.size(); ++i)
        for (size_t k = i + 1; k < records.size(); ++k)
            if (records[i].m_character != Type::None && records[i].m_character == records[k].m_character) return true;
    return false;
}

} // namespace Velox::Player
