// Buttons that change the profile.
#include "engine/base/format.h"
#include "engine/base/text.h"
#include "game/devtools/debugmenu/debug_button.h"
#include "game/foundation/event_dispatch.h"
#include "game/menus/ladder/level_up_interstitial_dialog.h"
#include "game/profile/characters/character_unlocks.h"
#include "game/profile/companions/sprite_database.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/inventory/daily_login_bonus_manager.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/profile/state/player_state_manager.h"
#include "game/ui/page_identifiers.h"
#include "game/views/tutorial_view.h"

namespace Velox::DebugMenu {

using Type = CharacterDefines::Type;

DEBUG_BUTTON(DebugAddInboxRewards)
{
    // Does nothing while there is no inbox.
    if (auto inbox = InboxManager::Instance()) inbox->AddTestRewards();
}

// --- numbers ---------------------------------------------------------------------------------------------------------

class DebugModifyGM : public DebugButton {
    TYPE(DebugModifyGM)
public:
    float GetGlobalMultiplier() const
    {
        // Without a profile the multiplier reads as 0, so the label can still be written.
        auto profile = PlayerState::Instance();
        return profile ? (*profile)->GlobalMultiplier : 0;
    }

private:
    void Act() override
    {
        // The profile is checked before the writer is made, since the writer is there to change
        // it.
        if (!PlayerState::Instance()) return;
        NonCriticalPlayerStateWriter writer;
        writer.PlayerState().SetGlobalMultiplier(GetGlobalMultiplier() + float(m_modifyAmount));
    }
    std::string CurrentText() const override
    {
        // Shows the present value and what a press adds: at a multiplier of 3 and an amount of 1,
        // a press makes it 4 and the label is redone at once.
        return Format("Multiplier {0} +{1}", GetGlobalMultiplier(), m_modifyAmount);
    }
    int m_modifyAmount = 1;
};
DESCRIBE(DebugModifyGM, DebugButton)
{
    MEMBERS(m_modifyAmount)
    READONLY(GlobalMultiplier, GetGlobalMultiplier)
}

class DebugModifyXP : public DebugButton {
    TYPE(DebugModifyXP)
public:
    int GetXP() const
    {
        auto profile = PlayerState::Instance();
        return profile ? (*profile)->XP : 0;
    }

private:
    void Act() override
    {
        if (!PlayerState::Instance()) return;
        {
            // The inner block ends the writer's life before the event goes out, so listeners run
            // when this writer is already gone.
            NonCriticalPlayerStateWriter writer;
            auto& profile = writer.PlayerState();
            profile.AddXP(m_modifyAmount);
            auto& now = profile.Instance();
            // Keeps the animated amount from standing above the real one, which matters when the
            // amount to add is negative: with both at 500 and -200 added, XP becomes 300 and the
            // animated amount follows to 300. With 100 added, XP is 600 and the animated amount
            // stays at 500, leaving the ladder a stretch to animate.
            profile.SetProgressLadderAnimatedXPAmount(std::min(now->XP, now->ProgressLadderAnimatedXPAmount));
        }
        QXEventDispatch::GenerateEvent("DebugXPValueTweaked");
    }
    std::string CurrentText() const override { return Format("XP {0} +{1}", GetXP(), m_modifyAmount); }
    int m_modifyAmount = 100;
};
DESCRIBE(DebugModifyXP, DebugButton)
{
    MEMBERS(m_modifyAmount)
    READONLY(XP, GetXP)
}

DEBUG_BUTTON(DebugResetAllXP)
{
    // The ladder's two amounts go back to zero together with XP; left as they were, they would
    // stand above it.
    WithPlayerStateWriter("DebugResetAllXP", [](PlayerStateWriter& writer) {
        writer.PlayerState().SetXP(0);
        writer.PlayerState().SetProgressLadderFirstXPAmount(0);
        writer.PlayerState().SetProgressLadderAnimatedXPAmount(0);
    });
    QXEventDispatch::GenerateEvent("PlayerStateLoadComplete", PlayerState::Instance().get()); // all screens read anew
}

DEBUG_BUTTON(ResetSaveButtonHandler)
{
    // Clears the whole state through its manager, and does nothing when there is none.
    if (auto manager = PlayerStateManager::Instance()) manager->DebugClearEntirePlayerState();
}

// --- runners and companions ------------------------------------------------------------------------------------------

DEBUG_BUTTON(DebugResetToOneChar)
{
    // Leaves Jorrin alone in the middle slot and empties the two beside him. Only the slots change
    // here; which runners are unlocked is not touched.
    WithPlayerStateWriter("DebugResetToOneChar", [](PlayerStateWriter& writer) {
        writer.PlayerState().SetCharacterSlots(std::array{Type::None, Type::Jorrin, Type::None});
    });
}

DEBUG_BUTTON(DebugUnlockCharsHandler)
{
    // Goes through the enumeration itself, so a runner added there is unlocked here without a
    // change to this loop. None is left out because it stands for an empty choice.
    for (auto& member : EnumOf<Type>().Members())
        if (Type(member.value) != Type::None)
            CharacterUnLocks::UnLock(Type(member.value), AnalyticsReason::Debug, nullptr);
}

DEBUG_BUTTON(DebugUnlockSpritesHandler)
{
    auto catalogue = SpriteDatabase::Instance();
    auto inventory = SpriteInventory::Instance();
    // Both are needed for the first step, and the return also skips the second: without them the
    // slots are not unlocked either.
    if (!catalogue || !inventory) return;
    WithPlayerStateWriter("DebugUnlockSpritesHandler", [&](PlayerStateWriter& writer) {
        // A companion must be in the list of enabled ones and also pass the check for this game.
        // Each press creates a new instance for each that does.
        for (auto& companion : catalogue->GetAllEnabledSprites())
            if (catalogue->IsSpriteEnabledInGame(companion))
                inventory->Add(inventory->CreateSpriteInstance(companion), writer);
    });
    // The slots are a second write under its own description. They are numbered from 0 to
    // MaxLoadedSprites - 1.
    WithPlayerStateWriter("Debug Unlock Sprite Slots", [](PlayerStateWriter& writer) {
        for (int slot = 0; slot < SpriteDefines::MaxLoadedSprites; ++slot)
            writer.PlayerState().SetSpriteSlotUnlocked(slot, true);
    });
}

// Makes one toggle for a runner. The label names what a press will do, not how things stand: a
// locked Korvo reads UNLOCK KORVO - for FREE!!! and an unlocked one LOCK KORVO. The last argument
// must be a string literal, because it is joined to its neighbours when compiled. IsUnlocked may
// be defined below, since the macro's body is only compiled where it is used.
#define CHARACTER_LOCK(NAME, Who, price)                                                                               \
    DEBUG_TOGGLE(Toggle##NAME##LockButtonHandler, IsUnlocked(Type::Who) ? "LOCK " #NAME : "UNLOCK " #NAME price)       \
    {                                                                                                                  \
        if (IsUnlocked(Type::Who))                                                                                     \
            CharacterUnLocks::Lock(Type::Who);                                                                         \
        else if (CharacterUnLocks::Instance())                                                                         \
            CharacterUnLocks::UnLock(Type::Who, AnalyticsReason::Debug, nullptr);                                      \
    }
// False means either locked or that there are no unlocks to ask yet, so whoever wants to unlock
// must check for the instance separately.
static bool IsUnlocked(Type who) { return CharacterUnLocks::Instance() && CharacterUnLocks::GetIsUnlocked(who); }
CHARACTER_LOCK(JORRIN, Jorrin, "")
CHARACTER_LOCK(KORVO, Korvo, " - for FREE!!!")
CHARACTER_LOCK(BRUND, Brund, " - for FREE!!!")
CHARACTER_LOCK(LIRA, Lira, "")
CHARACTER_LOCK(WRENNA, Wrenna, "")

// Buys a runner, and gives the price back for him.
class CharacterPurchaseToggle : public DebugToggle {
    TYPE(CharacterPurchaseToggle)
public:
    // Has no default for runner or price; the classes derived from it supply both.
    CharacterPurchaseToggle(Type who, int price) : m_who(who), m_price(price) {}
    bool CanAffordPurchase() const
    {
        auto profile = PlayerState::Instance();
        // Having exactly the price is enough: 20 rings buy a runner at 20. Without a profile the
        // answer is no.
        return profile && profile->GetGarnetRings() >= m_price;
    }

private:
    void Act() override
    {
        std::string name(NameOf(m_who));
        // Lock and refund share one writer, as do unlock and payment below, so neither half is
        // written without the other being asked for. The price is checked again at the press
        // rather than taken from the label, which may be older than the last change of rings.
        // Someone with 25 rings who buys at 20 keeps 5; the refund is booked as free rings.
        if (IsUnlocked(m_who))
            WithPlayerStateWriter("Lock " + name, [&](PlayerStateWriter& writer) {
                CharacterUnLocks::Lock(m_who);
                writer.PlayerState().AddFreeGarnetRings(m_price);
            });
        else if (CharacterUnLocks::Instance() && CanAffordPurchase())
            WithPlayerStateWriter("Unlock " + name, [&](PlayerStateWriter& writer) {
                CharacterUnLocks::UnLock(m_who, AnalyticsReason::Debug, nullptr);
                writer.PlayerState().SpendGarnetRings(m_price);
            });
    }
    std::string CurrentText() const override
    {
        // Being unlocked is asked first, so a runner already there offers his return even when the
        // rings would not buy him again. For Korvo at 20, a player with 20 rings reads BUY KORVO
        // 20 GRN and one with 19 reads KORVO UNAFFORDABLE 20 GRN.
        auto form = IsUnlocked(m_who)     ? "RETURN {0} {1} GRN"
                    : CanAffordPurchase() ? "BUY {0} {1} GRN"
                                          : "{0} UNAFFORDABLE {1} GRN";
        return Format(form, ToUpper(NameOf(m_who)), m_price);
    }
    Type m_who;
    int m_price;
};
DESCRIBE(CharacterPurchaseToggle, DebugToggle) { MEMBERS(CanAffordPurchase) }

struct ToggleKORVOPurchaseButtonHandler : CharacterPurchaseToggle {
    TYPE(ToggleKORVOPurchaseButtonHandler)
public:
    // Fixes the runner and his price, so the component can be made without arguments.
    ToggleKORVOPurchaseButtonHandler() : CharacterPurchaseToggle(Type::Korvo, 20) {}
};
struct ToggleBRUNDPurchaseButtonHandler : CharacterPurchaseToggle {
    TYPE(ToggleBRUNDPurchaseButtonHandler)
public:
    ToggleBRUNDPurchaseButtonHandler() : CharacterPurchaseToggle(Type::Brund, 10) {}
};
DESCRIBE(ToggleKORVOPurchaseButtonHandler, CharacterPurchaseToggle) {}
DESCRIBE(ToggleBRUNDPurchaseButtonHandler, CharacterPurchaseToggle) {}

// --- progress --------------------------------------------------------------------------------------------------------

// Only tells: the tutorials themselves are begun anew on the settings page.
DEBUG_TOGGLE(ToggleTutorialButtonHandler,
             TutorialView::Current().GameplayTutorialInProgress() ? "Complete Tutorials" : "Reset Tutorials")
{}

DEBUG_TOGGLE(LaunchLevelUpRewardInterstitial, "Launch LevelUp Reward Interstitial")
{
    using enum InterstitialRewardType;
    auto ladder = ProgressLadderManager::Instance();
    if (!ladder) return;
    // Queues one sample for each of these kinds of reward. All carry the same texts about Korvo
    // whatever their kind; only the Feature sample gets a page to lead to.
    for (auto type : {Character, Feature, MultiplierUpgrade, PrizeBox, Combo}) {
        LevelUpInterstitialDialog::IntersititialRewardDisplayInfo info{
            .type = type,
            .multiplierText = "+25%",
            .prizeboxText = "silver Box",
            .characterName = "Korvo",
            .characterShortAbility = "Second Chance",
            .characterLongAbility = "One extra free revive per run",
            .characterType = Type::Korvo,
            .showMeTargetPage = type == Feature ? MenuPageIdentifier::landing : MenuPageIdentifier::None,
            .characterPrizeboxImage = {}};
        // The sample is made afresh in each round, so it can be moved into the list.
        ladder->AddInterstitialListDebug(std::move(info));
    }
    // Called once after the loop, when all samples are in the list.
    ladder->ShowRewardInterstitials();
}

} // namespace Velox::DebugMenu

namespace Krell {

// A plain component rather than a DebugButton: it sits on a panel and listens to a button it is
// given, which the scene may leave out. It therefore has no label to keep up to date.
class DebugDailyLoginHandler : public Component {
    TYPE(DebugDailyLoginHandler)
public:
    void OnFakeLoginYesterdayClicked()
    {
        // The manager does the work; without one the press has no effect.
        if (auto bonus = DailyLoginBonusManager::Instance()) bonus->Debug_FakeLoginYesterday();
    }
    void OnCreate() override
    {
        if (m_fakeLoginYesterday)
            m_fakeLoginYesterday->onClick.Add(*this, &DebugDailyLoginHandler::OnFakeLoginYesterdayClicked);
    }

private:
    Ref<Button> m_fakeLoginYesterday;
};
DESCRIBE(DebugDailyLoginHandler, Component) { MEMBERS(m_fakeLoginYesterday, OnFakeLoginYesterdayClicked) }

} // namespace Krell
