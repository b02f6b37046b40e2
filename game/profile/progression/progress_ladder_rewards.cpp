// ProgressLadderManager gives what a level brings, and queues the dialogs that tell of it.
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/platform/analytics/tracking_event.h"
#include "game/profile/characters/character_information.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"

namespace Krell {

using Info = IntersititialRewardDisplayInfo;
using Dialog = InterstitialRewardType;

void ProgressLadderManager::ProgressLevelAchieved(int xpShown, int, int newLevel)
{
    // Dialogs left from an earlier level are dropped, so the queue holds just this level's when
    // ShowRewardInterstitials opens a page for each of them.
    interstitialList.clear();
    GiveLevel(xpShown, newLevel);
    ShowRewardInterstitials();
}

void ProgressLadderManager::GiveReachedLevels()
{
    auto profile = PlayerState::Instance();
    if (!profile) return;
    // GiveLevel adds to the member queue. Putting the copy back afterwards discards what it added
    // and keeps what was waiting.
    auto dialogs = interstitialList; // of levels that were celebrated; these here come in silence
    // Read before the loop, because GiveLevel moves this mark.
    int seen = GetLevelForXp((*profile)->ProgressLadderAnimatedXPAmount);
    // Each level is given with the experience at which it begins. With thresholds 0, 100, 200, a
    // player at level 2 who has seen 50 gets level 1 with 100, then level 2 with 300.
    for (int level = seen + 1; level <= profile->GetXPLevel(); ++level) GiveLevel(GetXpForLevel(level - 1), level);
    interstitialList = std::move(dialogs);
    UpdateLastProgressSeen((*profile)->XP);
}

void ProgressLadderManager::GiveLevel(int xpShown, int newLevel)
{
    WithPlayerStateWriter("Progress Ladder Level Up", [&](PlayerStateWriter& writer) {
        auto& profile = writer.PlayerState();
        // Stored through the same writer as the rewards, so that GiveReachedLevels later starts
        // beyond this level and doesn't give it twice.
        profile.SetProgressLadderAnimatedXPAmount(xpShown);
        if (newLevel >= 0 && size_t(newLevel) < m_progressLadderItemList.size()) {
            for (auto& reward : m_progressLadderItemList[size_t(newLevel)].m_levelRewardList)
                if (!reward.m_disabledByMigration) Give(reward, newLevel, writer);
            // Levels count from 0 here but from 1 in the event: level 1 is sent as 2.
            TrackingEvent::Send("af_level_achieved",
                                {{"af_level", ToText(newLevel + 1)}, {"af_score", ToText(profile.Instance()->XP)}});
        }
        // This is where the multiplier takes effect; GiveMultiplier just queues its dialog. It
        // follows the player's actual level, not newLevel, and is only ever raised: with 1.5 in
        // the profile, a ladder value of 1.25 changes nothing.
        float multiplier = GetGlobalMultiplierForLevel(profile.Instance().GetXPLevel());
        if (profile.Instance()->GlobalMultiplier < multiplier) profile.SetGlobalMultiplier(multiplier);
        QXEventDispatch::GenerateEvent("OnIncreaseXPLevel");
    });
}

void ProgressLadderManager::UpdateLastProgressSeen(int xpShown)
{
    auto profile = PlayerState::Instance();
    if (!profile) return;
    int seen = (*profile)->ProgressLadderAnimatedXPAmount;
    // With an end at 300, a shown 350 is stored as 300, or stays at 320 if 320 was already seen.
    // Storing 350 would mark levels added later as seen, and their rewards would be skipped.
    if (xpShown > GetMaxXP()) xpShown = std::max(seen, GetMaxXP()); // a later version gives the levels beyond this end
    // Without a change no writer is opened.
    if (seen == xpShown) return;
    WithPlayerStateWriter("Progress Ladder Level Up", [=](PlayerStateWriter& writer) {
        writer.PlayerState().SetProgressLadderAnimatedXPAmount(xpShown);
    });
}

void ProgressLadderManager::Give(const ProgressLadderReward& reward, int level, PlayerStateWriter& writer)
{
    // Doesn't look at m_disabledByMigration; the caller has to leave such rewards out.
    switch (reward.m_rewardType) {
    case RewardType::None: break;
    case RewardType::MultiplierUpgrade: GiveMultiplier(reward, level); break;
    case RewardType::PrizeBox: GivePrizeBox(reward, level, writer); break;
    case RewardType::Feature: GiveFeature(reward, level, writer); break;
    case RewardType::CharacterAvailability: GiveCharacter(reward, level); break;
    }
}

// A box and a multiplier of one level are told in one dialog, whichever comes first.
std::optional<Info> ProgressLadderManager::TakeQueued(Dialog type, int level)
{
    // An entry of another level stays where it is. A match is taken out of the queue, so the
    // caller must queue a replacement or its dialog is lost.
    int index = interstitialList.IndexOf(type);
    if (index < 0 || interstitialList[size_t(index)].level != level) return std::nullopt;
    Info info = std::move(interstitialList[size_t(index)]);
    interstitialList.erase(interstitialList.begin() + index);
    return info;
}

void ProgressLadderManager::GiveMultiplier(const ProgressLadderReward& reward, int level)
{
    Info info{.type = Dialog::MultiplierUpgrade, .level = level, .multiplierText = reward.m_text};
    // If the level's box was queued first, its text and image move into this entry. Box then
    // multiplier thus leaves a single Combo, as does the reverse order in GivePrizeBox. A Combo is
    // not found by a search for either type, so a second box gets a dialog of its own.
    if (auto box = TakeQueued(Dialog::PrizeBox, level)) {
        info.type = Dialog::Combo;
        info.prizeboxText = box->prizeboxText;
        info.characterPrizeboxImage = box->characterPrizeboxImage;
    }
    interstitialList.push_back(std::move(info));
}

void ProgressLadderManager::GivePrizeBox(const ProgressLadderReward& reward, int level, PlayerStateWriter& writer)
{
    using enum LanguageStringIdentifier;
    // The box goes to the inbox through the writer of the level, together with the progress mark.
    // The quantity is a float and is cut to a whole number: 2.5 would give 2.
    if (auto inbox = InboxManager::Instance())
        inbox->AddItem(INBOX_PROGRESS_TITLE, INBOX_PROGRESS_PRIZE, reward.m_rewardIdentifier,
                       int(reward.m_rewardQuantity), writer, AnalyticsReason::ProgressPrizeBox);
    Info info{.type = Dialog::PrizeBox, .level = level, .prizeboxText = reward.m_text};
    // Copied now, so a later UpdatePrizeBoxImages doesn't reach a dialog that is already queued.
    info.characterPrizeboxImage = reward.m_rewardImage;
    if (auto multiplier = TakeQueued(Dialog::MultiplierUpgrade, level)) {
        info.type = Dialog::Combo;
        info.multiplierText = multiplier->multiplierText;
    }
    interstitialList.push_back(std::move(info));
}

void ProgressLadderManager::GiveFeature(const ProgressLadderReward& reward, int level, PlayerStateWriter& writer)
{
    auto features = FeatureUnlockManager::Instance();
    // The order matters: the unlock is triggered before the feature's data is tested, so missing
    // data costs the dialog but not the unlock.
    if (!features || !features->TriggerUnlockForLevel(writer, level) || !reward.m_featureInfo) return;
    // The field characterName carries the feature's name for this type of dialog.
    Info info{.type = Dialog::Feature, .level = level, .characterName = reward.m_featureInfo->m_name};
    info.showMeTargetPage = reward.m_featureInfo->m_showMeTargetPage;
    interstitialList.push_back(std::move(info));
}

void ProgressLadderManager::GiveCharacter(const ProgressLadderReward& reward, int level)
{
    // Without a language, or without the string, the text is empty and the dialog is still queued.
    auto text = [](LanguageStringIdentifier id) {
        auto strings = QXLanguage::Strings();
        return strings ? strings->GetString(id).value_or("") : "";
    };
    // Set by PrepareCharacters. A reward of this type that came with the ladder's data has no
    // record and is passed over. Nothing is written to the profile here: the character is
    // announced.
    if (!reward.m_characterInfo) return;
    auto type = reward.m_characterInfo->m_character;
    Info info{.type = Dialog::Character, .level = level, .characterName = text(reward.m_characterInfo->m_name)};
    info.characterShortAbility = text(reward.m_characterInfo->m_abilityDescription);
    info.characterLongAbility = text(reward.m_characterInfo->m_abilityShortDescription);
    info.characterType = type;
    info.characterPrizeboxImage = reward.m_characterInfo->m_themedCharacterImage;
    interstitialList.push_back(std::move(info));
}

// --- the dialogs -----------------------------------------------------------------------------------------------------

std::optional<Info> ProgressLadderManager::DeQueueInterstitialInfo()
{
    if (interstitialList.empty()) return std::nullopt;
    auto first = std::ranges::find_if(interstitialList, [](auto& info) {
        return info.type == Dialog::PrizeBox || info.type == Dialog::MultiplierUpgrade || info.type == Dialog::Combo;
    });
    // Without a box, multiplier or Combo the oldest entry goes first. A queue of Character,
    // Feature, Combo comes out as Combo, Character, Feature.
    if (first == interstitialList.end()) first = interstitialList.begin();
    // Moved out before the erase, which invalidates the iterator.
    Info info = std::move(*first);
    interstitialList.erase(first);
    return info;
}

void ProgressLadderManager::ShowRewardInterstitials()
{
    auto& dialogs = DialogSystem::Instance();
    // The queue is kept in this case, so HasInterstitialInfo still reports it and a later call can
    // open the pages.
    if (dialogs.IsTransitioning()) return;
    // The pages get no data: entries remain in the queue until DeQueueInterstitialInfo takes them,
    // so the number of pages has to match the number of entries.
    for (size_t i = 0; i < interstitialList.size(); ++i)
        dialogs.AddOneMore(int32_t(DialogPageIdentifier::level_up_interstitial), {});
}

} // namespace Krell
