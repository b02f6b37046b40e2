// Team: the line-up of a run, one member a lane. The one in the middle slot runs, the others hibernate. In the tunnel
// behind a junction the player chooses who goes on; the chosen one changes places with the one in the middle.
//
// It also knows when a dead runner may come back, and at what price.
#pragma once
#include "engine/base/callback.h"
#include "game/core/scene_singleton.h"
#include "game/runner/character/character.h"
#include "game/runner/namespaces.h"
#include "game/store/vendor_product.h"
#include "game/views/run_view.h"

namespace Velox::Player {

class Team : public SceneSingleton<Team>, public RunView {
    TYPE(Team)
public:
    using Currency = VendorProduct::ProductCost::Type;
    enum class SwapState { None, Starting, Selecting, Ending };
    static constexpr int NumSlots = 3, CurrentSlot = 1, UnselectedIndex = -1;

    struct CharacterData {
        CharacterDefines::Type m_type = CharacterDefines::Type::None;
        Ref<Character> m_character;
    };

    // --- who is in it
    Ref<Character> CurrentCharacter() const { return m_characters[CurrentSlot].m_character; }
    CharacterDefines::Type CurrentCharacterType() const { return m_characters[CurrentSlot].m_type; }
    CharacterDefines::Type GetCharacterType(int lane) const { return m_characters[size_t(lane)].m_type; }
    Ref<Character> GetCharacter(int lane) const { return m_characters[size_t(lane)].m_character; }
    int getStartLane(const Character& character) const; // his slot; 3 when he has none
    int getStartLane(CharacterDefines::Type type) const;
    Ref<SceneObject> CameraDummy() const { return m_cameraDummy; } // always where the one in the middle is

    // --- for the loader
    int laneSelection = CurrentSlot; // whose character is loaded as a full runner
    void InitialiseCharacters(std::array<Ref<SceneObject>, 3> objects, std::array<CharacterDefines::Type, 3> types);
    void ResetCurrentCharacters(); // nobody is in it; the objects stay until the next loading
    void retrieveCameraDummy();    // before characters are destroyed
    void SwapCharacterSlots(int first, int second);

    // --- the swap
    void StartTeamSwap(); // what "StartTeamSwap" does; nothing while one is under way
    SwapState TeamSwapState() const { return m_swapState; }
    int SelectedSlot() const { return m_selectedIndex; } // UnselectedIndex before the choice
    static void SwitchCharacter(int lane);            // the player's choice; counts once, and for slots with somebody
    void FreezeGame() { m_waitingForFreeze = false; } // the animation of the choice has come so far
    void FinishedTransitionAnim() {}
    void AddTransitionListener(Callback<> listener); // once per swap, when the new runner is in place
    void RemoveTransitionListener(const Callback<>& listener);

    // --- revives
    bool CanRevive(bool advert) const;
    bool CanReviveWithRV() const; // by a rewarded video, as soon as there is one
    bool CanVipRevive() const;
    bool VideoReviveAlwaysAppears() const { return m_videoReviveAlwaysAppears; }
    void Revive(bool advert, std::optional<Currency> currency = {}, int cost = 0);
    void CompletePaidRevive(Currency currency, int cost); // paid for by the dialog
    void FreeRevive(std::string_view reason);

    int GetLoadedTeamSize() const override;
    CharacterDefines::Type GetPendingRunner() const override;
    CharacterDefines::Type GetCharacterInSlot(int slot) const override { return GetCharacterType(slot); }
    bool IsLungeing() const override;
    bool IsBossLoaded() const override;

    void OnCreate() override;

private:
    Routine SwapTeam();
    Routine LetOthersComeRunning();
    Routine LetPlayerChoose();
    void ChooseAtRandom();
    Routine LoadNextStage();
    Routine ActivateChosen();
    void HoldEverybody(bool hold);
    void ShowCurrentRunner() const;
    void BringBack(); // after the countdown of a pause
    CharacterDefines::Type TutorialCharacter() const;
    void Event_StartTeamSwap() { StartTeamSwap(); }
    void Event_EndRunning(const Value& writer, const Value& reason);

    std::vector<Callback<>> m_transitionOnAnimationFinished;
    SwapState m_swapState = SwapState::None;
    std::array<CharacterData, 3> m_characters;
    int m_selectedIndex = UnselectedIndex;
    CharacterDefines::Type m_tutorialCharacter = CharacterDefines::Type::None; // whose tutorial follows the swap
    bool m_waitingForFreeze = false, m_isFrozen = false;
    Ref<SceneObject> m_cameraDummy;
    float m_freezeFrameMinimumDuration = 1;  // real seconds
    float m_longestChoiceAnimation = 3;      // real seconds, after which the swap goes on without its word
    bool m_videoReviveAlwaysAppears = false; // also after a paid one
};
ENUM(Team::SwapState, None, Starting, Selecting, Ending)

} // namespace Velox::Player

namespace Krell {
using Velox::Player::Team;
}
