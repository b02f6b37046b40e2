#include "game/menus/missions/mission_text.h"
#include "engine/base/format.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/profile/inventory/prize_manager.h"
#include "game/profile/progression/mission_manager.h"
#include "game/store/vendor.h"

namespace Velox::UI::Content {

using Category = VendorProduct::ProductCategory;
using Type = MissionText::MissionTextType;

DESCRIBE(MissionText, Component)
{
    MEMBERS(m_Type, m_IsChainA, m_Refresh, m_NextMission, m_reward, m_boxTag, Setup)
    PROPERTY(ChainA, ChainA, SetChainA)
}
DESCRIBE(SimpleMissionBox, Component)
{
    MEMBERS(m_progressBar, m_progressPercent, m_description, m_IsChainA, m_refreshInUpdate)
}

static Ref<Mission> FindMission(bool chainA, bool next)
{
    auto manager = MissionManager::Instance();
    if (!manager) return nullptr;
    return next ? manager->GetNextMission(chainA) : manager->GetCurrentMission(chainA);
}
static Ref<Reward> FindReward(const Ref<Mission>& mission, int index)
{
    auto rewards = mission ? mission->Owner().GetAll<Reward>() : std::vector<Ref<Reward>>();
    return size_t(index) < rewards.size() ? rewards[size_t(index)] : nullptr;
}
static Ref<VendorProduct> ProductOf(const Reward& reward)
{
    return Vendor::NotNull() ? Vendor::Instance()->GetProduct(reward.ProductID()) : nullptr;
}

static void ShowNumberOfBoxes(SceneObject& tag, int count)
{
    tag.SetActive(count > 1);
    auto text = tag.GetBelow<Text>(true);
    if (!text) return;
    auto strings = QXLanguage::Strings();
    auto format = strings ? strings->GetString(LanguageStringIdentifier::LABEL_PRIZE_MULTIPLIER) : std::nullopt;
    if (format)
        text->text = Format(*format, count);
    else
        Log::Error("LABEL_PRIZE_MULTIPLIER can't be formatted: there is no such text.");
}

// --- a part of the mission -------------------------------------------------------------------------------------------

void MissionText::OnCreate()
{
    m_text = Owner().Get<Text>();
    m_image = Owner().Get<Image>();
    m_str = Owner().Get<QXLocalisedString>();
}

void MissionText::SetVisibility(bool visible)
{
    if (m_text) m_text->SetEnabled(visible);
    if (m_image) m_image->SetEnabled(visible);
}

void MissionText::SetChainA(bool chainA)
{
    if (std::exchange(m_IsChainA, chainA) != chainA) Setup();
}

void MissionText::OnFrame()
{
    if (std::exchange(m_Refresh, false)) Setup();
}

void MissionText::Setup()
{
    auto mission = FindMission(m_IsChainA, m_NextMission);
    auto reward = FindReward(mission, m_reward);
    if (!reward) return;
    auto product = ProductOf(*reward);
    auto showsFor = [&](Category category) {
        if (m_image) m_image->SetEnabled(product && product->Category() == category);
    };
    auto write = [&](std::string text) {
        if (m_text) m_text->text = std::move(text);
    };
    auto show = [&](Asset<Picture> picture) {
        if (m_image) m_image->picture = std::move(picture);
    };
    bool isBox = product && product->Category() == Category::PrizeBox;
    switch (m_Type) {
    case Type::kPrizeValue: write(isBox && m_boxTag ? "" : NumberText(reward->RewardInteger())); break;
    case Type::kDescription: write(mission->Description()); break;
    case Type::kRingIcon: showsFor(Category::GoldRing); break;
    case Type::kGarnetRingIcon: showsFor(Category::GarnetRing); break;
    case Type::kSpriteIcon: showsFor(Category::Sprite); break;
    case Type::kXpValue: write(""); break;
    case Type::kImage: show(mission->Image()); break;
    case Type::kPrizeLabel:
        if (m_str) m_str->SetStringID(PrizeManager::ProductIdToPrizeTextIdentifier(reward->ProductID()));
        break;
    case Type::kPrizeImage: show(PrizeManager::ProductIdToPrizeImage(reward->ProductID())); break;
    }
    if (m_boxTag) ShowNumberOfBoxes(*m_boxTag, isBox ? reward->RewardInteger() : 0);
}

// --- its progress ----------------------------------------------------------------------------------------------------

void SimpleMissionBox::Refresh(bool fullRefresh)
{
    m_mission = FindMission(m_IsChainA, false);
    Owner().SetActive(bool(m_mission));
    if (!m_mission) return;
    if (fullRefresh && !m_mission->Owner().IsActive()) m_mission->GetProgressFromPlayerState();
    float factor = m_mission->CalculateProgressFactor();
    int percent = int(std::nearbyint(std::clamp(factor, 0.f, 1.f) * 100));
    if (fullRefresh || percent != m_progress) {
        m_progress = percent;
        if (m_progressBar) m_progressBar->fill = factor;
        if (m_progressPercent) m_progressPercent->text = PercentText(percent);
    }
    if (fullRefresh && m_description) m_description->text = m_mission->Description();
}
void SimpleMissionBox::OnFrame()
{
    if (m_refreshInUpdate) Refresh(false);
}

} // namespace Velox::UI::Content

namespace Krell {

DESCRIBE(MissionRewardIcon, Component)
{
    MEMBERS(m_IsChainA, m_NextMission, m_reward, m_defaultPrizeImage, m_boxTag, Setup)
    PROPERTY(ChainA, ChainA, SetChainA)
    READONLY(PrizeImage, PrizeImage)
}

void MissionRewardIcon::SetChainA(bool chainA)
{
    if (std::exchange(m_IsChainA, chainA) != chainA) Setup();
}

void MissionRewardIcon::Setup()
{
    using namespace Velox::UI::Content;
    auto reward = FindReward(FindMission(m_IsChainA, m_NextMission), m_reward);
    if (!reward) return;
    m_prizeImage = PrizeManager::ProductIdToPrizeImage(reward->ProductID());
    auto product = ProductOf(*reward);
    if (!product) return Log::Error("Missing VendorProduct for ID " + reward->ProductID());
    if (m_boxTag && product->Category() == Category::PrizeBox) ShowNumberOfBoxes(*m_boxTag, reward->RewardInteger());
}

} // namespace Krell
