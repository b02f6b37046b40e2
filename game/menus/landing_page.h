// LandingPage: the home page, with the team, its companions and the start of a run.
#pragma once
#include "engine/ui/widget.h"
#include "game/menus/characters/character_content.h"
#include "game/menus/companions/sprite_slot_widgets.h"
#include "game/ui/gui_group.h"
#include "game/views/flow_view.h"

namespace Velox::UI::Content {

class LandingPage : public MenuPage {
    TYPE(LandingPage)
public:
    void OnCreate() override;
    void Show(const Value& parameters = {}) override;
    void ShowComplete() override;
    void Hide() override;
    void OnPause(bool paused) override;

    void StartGame() { Start(RunType::FreeRun); }
    void StartMission() { Start(RunType::Mission); }
    void Action_TryShowOfferWallButton();
    void Action_OpenEmailRegistrationMenu();

private:
    Routine Speak();
    Routine GreetOnNewDay();
    void Event_PlayerStateLoadComplete(const Value&);
    void Start(RunType type);
    void RefreshCharacters();
    void SetupSpriteSlots();
    void RefreshMissions();
    bool TryShowEmailRegistrationReward() const;

    RoutineHandle m_speech;
    std::array<Ref<CharacterSlotSpecificContent>, 3> m_characterSlots;
    std::vector<Ref<SpriteSlotImageSelector>> m_spriteSlots; // without those that the tutorial shows
    Ref<Button> m_emailRegistrationButton, m_offerWallButton;
    bool m_useAlternateStartButtons = false;
    Ref<SceneObject> m_standardStartButtons, m_alternateStartButtons; // one of them is shown
};

} // namespace Velox::UI::Content
