// CharacterLoader: turns a line-up of three types into characters and hands them to the Team. The selected slot's is
// loaded as a full runner, the others as lighter side runners; what fits already stays.
//
// The line-up is the team that the player has saved, or one that an event imposes.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/foundation/character_defines.h"
#include "game/runner/namespaces.h"

namespace Velox::Player {

class CharacterLoader : public SceneSingleton<CharacterLoader> {
    TYPE(CharacterLoader)
public:
    using Type = CharacterDefines::Type;
    using LineUp = std::array<Type, 3>;
    enum class TemplateType { Full, SideRunner };
    struct LoadedCharacterData {
        Type m_character = Type::None;
        Ref<SceneObject> m_sceneObject;
        TemplateType m_templateType = TemplateType::Full;
    };

    void SetupDefault(); // before a run: nobody saved makes Jorrin run alone
    void SetupFTUETeam();
    int PendingTeamSize() const; // of the saved team
    int LoadedTeamSize() const;
    Type PendingRunner() const; // whom the next loading puts in front

    bool SpecialLineUp() const { return m_specialLineUp; }
    void SetSpecialCharacterLineUp(const LineUp& types);
    void SetRegularCharacterLineUp();
    const LineUp& GetSpecialSetupSlots() const { return m_specialCharacterSlots; }

    void PerformCharacterLoading(); // ends with "CharacterLoadingComplete"
    void UpdateCharacters() { PerformCharacterLoading(); }
    // An empty record when there is no such character. He stands where `place` does.
    LoadedCharacterData LoadCharacter(Type type, TemplateType templateType, Ref<SceneObject> place = nullptr) const;
    void DestroyCharacterInSlot(int slot);
    static bool ContainsRepeatedCharacters(std::span<const LoadedCharacterData> records);

private:
    void LoadLineUp(const LineUp& lineUp);
    Ref<SceneObject> CurrentPlace() const;
    bool HasRunner() const;

    std::array<LoadedCharacterData, 3> m_currentCharacters;
    LineUp m_specialCharacterSlots{};
    bool m_specialLineUp = false;
};

} // namespace Velox::Player

namespace Krell {
using Velox::Player::CharacterLoader;
}
