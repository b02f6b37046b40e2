#include "game/profile/inventory/prize_box_manager.h"
#include "engine/base/text.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/profile/progression/feature_unlock_manager.h"
#include "game/store/vendor.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"

namespace Krell {

DESCRIBE(PrizeBoxManager, SingletonComponent) {}
DESCRIBE(PrizeBoxManagerLoader, SingletonComponent) {}

// --- the boxes

void PrizeBoxManager::SetupPrizeBoxes()
{
    for (auto& box : Owner().GetAllBelow<PrizeBox>()) {
        if (!m_PrizeBoxes.emplace(ToLower(box->ProductId()), box).second)
            throw std::logic_error("two prize boxes for the product \"" + box->ProductId() + "\"");
        box->SetupBox();
    }
}

Ref<PrizeBox> PrizeBoxManager::GetPrizeBoxByName(std::string_view productId) const
{
    auto found = m_PrizeBoxes.find(ToLower(productId));
    if (found == m_PrizeBoxes.end()) return nullptr;
    return found->second->IsRewardable() ? found->second : found->second->BackupBox();
}

PrizeBoxManager::TextId PrizeBoxManager::GetPrizeBoxNameIdentifier(std::string_view productId) const
{
    auto box = GetPrizeBoxByName(productId);
    return box ? box->StringID() : TextId();
}
std::string PrizeBoxManager::GetPrizeBoxName(std::string_view productId) const
{
    auto strings = QXLanguage::Strings();
    return strings ? strings->GetString(GetPrizeBoxNameIdentifier(productId)).value_or("") : "";
}
Asset<Picture> PrizeBoxManager::GetPrizeBoxSprite(std::string_view productId) const
{
    auto box = GetPrizeBoxByName(productId);
    return box ? box->BoxSprite() : nullptr;
}

// --- opening

static bool HasCompanions()
{
    auto profile = PlayerState::Instance();
    auto features = FeatureUnlockManager::Instance();
    return profile && features &&
           features->CheckFeatureUnlockStatus(profile->GetXPLevel(), PrizeBoxManager::TextId::FEATURE_UNLOCK_SPRITES);
}

void PrizeBoxManager::AwardPrizeBox(std::string_view name, AnalyticsReason reason, PlayerStateWriter& writer,
                                    int quantity, bool showPopup)
{
    auto box = GetPrizeBoxByName(name);
    if (!box) return;
    if (showPopup) m_prizeStack.clear();
    for (int i = 0; i < std::min(quantity, MostAtOnce); ++i) {
        for (auto& reward : box->GetRandomPrizeSet(HasCompanions()))
            if (showPopup)
                m_prizeStack.push_back(reward);
            else
                reward->Award(false, writer, reason);
        box = GetPrizeBoxByName(name); // its backup, once its runner has come
    }
    if (showPopup) AwardNextPrizeInBox(writer, true, reason);
}

// Only a companion opens a dialog whose end asks for the next prize: whatever else lies on the stack is granted at
// once.
void PrizeBoxManager::AwardNextPrizeInBox(PlayerStateWriter& writer, bool showPopup, AnalyticsReason reason)
{
    m_showPopup = showPopup;
    for (bool shown = false; !shown && !m_prizeStack.empty();) {
        auto reward = m_prizeStack.back();
        m_prizeStack.pop_back();
        if (!reward) continue;
        reward->Award(showPopup, writer, reason);
        auto product = Vendor::NotNull() ? Vendor::Instance()->GetProduct(reward->ProductID()) : nullptr;
        shown = showPopup && product && product->Category() == VendorProduct::ProductCategory::Sprite;
    }
}

void PrizeBoxManager::AwardNextPrizeInBox(AnalyticsReason reason) { StartRoutine(AwardNextPrizeLater(reason)); }
Routine PrizeBoxManager::AwardNextPrizeLater(AnalyticsReason reason)
{
    if (DialogSystem::Instance().IsPageOpen(DialogPageIdentifier::sprite_drop_dialog)) co_await NextFrame();
    if (m_prizeStack.empty()) co_return;
    WithPlayerStateWriter("Redeeming next prize in box",
                          [&](PlayerStateWriter& writer) { AwardNextPrizeInBox(writer, m_showPopup, reason); });
}

// --- loading

void PrizeBoxManagerLoader::OnCreate()
{
    SceneSingleton::OnCreate();
    StartRoutine(SetupWhenThere());
}
Routine PrizeBoxManagerLoader::SetupWhenThere()
{
    co_await PrizeBoxManager::WaitOnInstance();
    PrizeBoxManager::Instance()->SetupPrizeBoxes();
}

} // namespace Krell
