// The pages of the companions, from button to button.
#include "engine/ui/widget.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/menus/companions/sprite_dialogs.h"
#include "game/menus/companions/sprite_drop_screen.h"
#include "game/menus/companions/sprite_select_page.h"
#include "game/profile/companions/sprite_drop_manager.h"
#include "game/ui/page_identifiers.h"
#include "game/views/tutorial_view.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

SpriteInventory& Inventory() { return *SpriteInventory::Instance(); }
const ProfileValues& Profile() { return PlayerState::Instance()->Values(); }
SpriteDefinition Durable(const char* name)
{
    return SpriteDefinition::Create(SpriteDefines::SpriteType::Durable, name);
}

struct CompanionPagesTest : testing::Test {
    struct Start : GameStart {
        explicit Start(const TemporaryFolder& folder) : GameStart(folder.Path())
        {
            UntilMenu("landing");
            WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
                int open = int(TutorialView::Phase::FTUE_Sprite_Get_First_Drop);
                writer.PlayerState().SetCompletedFTUEPhases((*PlayerState::Instance())->CompletedFTUEPhases | open);
            });
        }
        void Open(MenuPageIdentifier page, const char* name)
        {
            MenuSystem::Instance().MoveToPage(page);
            UntilMenu(name);
            loop.Frames(2);
        }
    };
    static void Own(std::vector<PackedSpriteState> companions, std::array<int, 3> slots = {-1, -1, -1})
    {
        WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) {
            auto& inventory = Inventory();
            inventory.ClearInventory(writer);
            for (auto& [definition, level] : companions)
                inventory.Add(definition.Type == SpriteDefines::SpriteType::Durable
                                  ? inventory.CreateSpriteInstance(definition, {level})
                                  : inventory.CreateSpriteInstance(definition),
                              writer);
            inventory.SetSpriteSlots(slots, writer);
        });
    }
    static SpriteSelectPage& Page() { return *SpriteSelectPage::Instance(); }
    static std::vector<Ref<SpriteGridItem>> Cells()
    {
        return Page().Owner().FindBelow("Grid")->GetAllBelow<SpriteGridItem>(true);
    }
    // Where a companion stands in the grid.
    static int Cell(const SpriteDefinition& definition)
    {
        auto cells = Page().Owner().FindBelow("Grid")->GetAllBelow<SpriteImageSelector>(true);
        for (size_t i = 0; i < cells.size(); ++i)
            if (cells[i]->GetSprite() && cells[i]->GetSprite()->Definition() == definition) return int(i);
        return -1;
    }
    TemporaryFolder folder;
};

TEST_F(CompanionPagesTest, TheFreeOneComesWhenTheWaitIsOverAndIsShownAmongTheOthers)
{
    Start game(folder);
    game.Open(MenuPageIdentifier::sprite_select, "sprite_select");
    game.Open(MenuPageIdentifier::sprite_drop, "sprite_drop");
    auto page = MenuSystem::Instance().CurrentPage().As<SpriteDropScreenController>();
    auto& drops = *SpriteDropManager::Instance();
    int owned = Inventory().GetNumSprites();
    page->OnPressOpenButton();
    EXPECT_EQ(Inventory().GetNumSprites(), owned) << "the wait is not over";

    drops.DecreaseSpriteDropTime(TimeSpan::FromSeconds(500));
    page->OnPressOpenButton();
    page->OnPressOpenButton();
    EXPECT_EQ(Inventory().GetNumSprites(), owned + 1);
    EXPECT_FALSE(drops.IsSpriteDropReady());
    auto won = *SpriteDropDialog::SpriteWon;
    game.UntilDialog("sprite_drop_dialog");
    DialogSystem::Instance().CurrentPage().As<SpriteDropDialog>()->OnDoneButton();
    game.UntilMenu("sprite_select");
    game.loop.Frames(3);
    EXPECT_EQ(Page().CurrentSpriteSalePrice(), won->RingBreakdownValue());
    EXPECT_FALSE(Page().TimeToNextDrop().empty());
    EXPECT_TRUE(Page().Owner().FindBelow("Somebody")->IsActive());
}

TEST_F(CompanionPagesTest, TwoPressesAtOnceBuyOnce)
{
    Start game(folder);
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) { writer.PlayerState().AddFreeGarnetRings(100); });
    game.Open(MenuPageIdentifier::sprite_select, "sprite_select");
    int places = Inventory().NumUnlockedSlots(), owned = Inventory().GetNumSprites();
    Page().OnAddRowButton();
    game.UntilDialog("sprite_inventory_popups");
    auto dialog = DialogSystem::Instance().CurrentPage()->Owner().GetBelow<DialogSpriteInventory>();
    dialog->OnConfirmed();
    dialog->OnConfirmed();
    EXPECT_EQ(Inventory().NumUnlockedSlots(), places + 4);
    game.Until([] { return DialogSystem::Instance().Empty(); });

    game.Open(MenuPageIdentifier::sprite_drop, "sprite_drop");
    auto page = MenuSystem::Instance().CurrentPage().As<SpriteDropScreenController>();
    page->OnPressBuyButton();
    page->OnPressBuyButton();
    EXPECT_EQ(Inventory().GetNumSprites(), owned + 1);
}

TEST_F(CompanionPagesTest, NobodyIsSoldWhoFindsNoPlace)
{
    Start game(folder);
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) { writer.PlayerState().AddFreeGarnetRings(100); });
    Own(std::vector<PackedSpriteState>(size_t(Inventory().NumUnlockedSlots()) - 1, {Durable("MagnetDuration"), 0}));
    game.Open(MenuPageIdentifier::sprite_drop, "sprite_drop");
    auto page = MenuSystem::Instance().CurrentPage().As<SpriteDropScreenController>();
    auto waiting = page->Owner().FindChild("Content/Waiting");
    EXPECT_TRUE(waiting->FindChild("Buy")->IsActive() && !waiting->FindChild("Full")->IsActive());
    for (int i = 0; i < 2; ++i) {
        page->OnPressBuyButton();
        game.loop.Frames(5);
        while (!DialogSystem::Instance().Empty()) DialogSystem::Instance().CloseCurrentPage(), game.loop.Frames(30);
    }
    EXPECT_EQ(Inventory().GetNumSprites(), Inventory().NumUnlockedSlots());
    EXPECT_TRUE(!waiting->FindChild("Buy")->IsActive() && waiting->FindChild("Full")->IsActive());

    auto hint = waiting->FindChild("Full/Why")->Get<Text>();
    EXPECT_EQ(hint->text, TextOf(LanguageStringIdentifier::TEXT_NO_PLACE_FOR_COMPANION));
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) { Inventory().UnlockSlots(24, writer); });
    Own(std::vector<PackedSpriteState>(size_t(Inventory().NumUnlockedSlots()), {Durable("MagnetDuration"), 0}));
    game.loop.Frames(2);
    EXPECT_EQ(hint->text, TextOf(LanguageStringIdentifier::TEXT_NO_PLACE_NOR_ROW)) << "all rows are his";
}

TEST_F(CompanionPagesTest, CountdownsNameWhatIsLeft)
{
    Start game(folder);
    for (auto& [seconds, text] : {std::pair{3723, "1:02:03"}, {180, "03:00"}, {45, "45 s"}, {-9, "00 s"}})
        EXPECT_EQ(SpriteDropScreenController::Countdown(TimeSpan::FromSeconds(seconds)), text);
}

TEST_F(CompanionPagesTest, TheGridKeepsPlacesAbilitiesAndSalesApart)
{
    Start game(folder);
    Own({{Durable("MagnetDuration"), 3},
         {Durable("MagnetDuration"), 7},
         {Durable("ShieldDuration"), 2},
         {Durable("LungeFill"), 0},
         {Durable("LungeDuration"), 0},
         {Durable("GrapnelDuration"), 0},
         {Durable("ShieldFrequency"), 0},
         {Durable("MagnetFrequency"), 0},
         {Durable("MultiplierDuration"), 0},
         {Durable("GrapnelFrequency"), 0}});
    WithPlayerStateWriter("Test",
                          [](PlayerStateWriter& writer) { writer.PlayerState().SetSpriteSlotUnlocked(0, true); });
    game.Open(MenuPageIdentifier::sprite_select, "sprite_select");
    auto cells = Cells();
    ASSERT_EQ(cells.size(), 12u);
    EXPECT_FALSE(cells[7]->m_locked);
    EXPECT_TRUE(cells[8]->m_locked && cells[9]->m_locked);
    EXPECT_TRUE(cells[11]->m_addRowButtonChild);

    int shield = Cell(Durable("ShieldDuration")), magnet = Cell(Durable("MagnetDuration"));
    EXPECT_EQ(cells[size_t(magnet)]->ItemLevel(), 8) << "the grown one comes first";
    cells[size_t(magnet)]->OnEquip();
    EXPECT_FALSE(cells[size_t(magnet) + 1]->m_locked) << "he may replace his like";
    Page().SlotChanged(0);
    EXPECT_TRUE(cells[size_t(magnet) + 1]->m_locked);
    cells[size_t(shield)]->OnEquip();

    // Selling who stands before them leaves both where they are.
    Page().OnInteractionButton(0);
    int before = Inventory().GetNumSprites();
    int64_t rings = Profile().Rings;
    int price = Page().CurrentSpriteSalePrice();
    bool soldOneOfThem = shield == 0 || magnet == 0;
    Page().OnSellSpriteButton();
    game.UntilDialog("sprite_inventory_popups");
    DialogSystem::Instance().CurrentPage()->Get<DialogSpriteInventory>()->OnConfirmed();
    game.loop.Frames(60);
    EXPECT_EQ(Inventory().GetNumSprites(), before - 1);
    EXPECT_EQ(Profile().Rings, rings + price);
    int equipped = 0;
    for (int slot = 0; slot < 3; ++slot) equipped += bool(Inventory().GetSpriteInSlot(slot));
    EXPECT_EQ(equipped, soldOneOfThem ? 1 : 2);
    EXPECT_EQ(Cells().size(), 12u) << "the old cells are gone";
}

TEST_F(CompanionPagesTest, APlaceOnTheHomePageLeadsToItsOwnOrToItsPrice)
{
    Start game(folder);
    Own({{Durable("MagnetDuration"), 0}, {Durable("ShieldDuration"), 0}}, {0, -1, -1});
    WithPlayerStateWriter("Test",
                          [](PlayerStateWriter& writer) { writer.PlayerState().SetSpriteSlotUnlocked(0, true); });
    auto press = [&](const char* place) {
        auto places = MenuSystem::Instance().CurrentPage()->Owner().FindBelow("Places");
        places->FindBelow(place)->Get<Button>()->Press();
        game.UntilMenu("sprite_select");
    };
    press("Left");
    EXPECT_EQ(Page().SelectedSlot(), 0);
    Page().SlotChanged(2);
    EXPECT_EQ(Page().SelectedSlot(), 0) << "it is locked";
    Cells()[size_t(Cell(Durable("ShieldDuration")))]->OnEquip();
    Page().DialogGeneralInformationConfirm();
    game.UntilMenu("landing");
    EXPECT_EQ(Inventory().GetSpriteInSlot(0)->Definition(), Durable("MagnetDuration")) << "he wanted no change";
    press("Right");
    game.UntilDialog("sprite_slot");
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) { writer.PlayerState().AddFreeGarnetRings(100); });
    DialogSystem::Instance().CurrentPage().As<SpriteSlot>()->PurchaseButtonClicked();
    EXPECT_EQ(Page().SelectedSlot(), 2) << "what he chooses now comes there";
}

TEST_F(CompanionPagesTest, NothingIsSoldBeforeCompanionsAreOpen)
{
    GameStart game;
    game.UntilMenu("landing");
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::sprite_select);
    game.UntilMenu("sprite_select");
    game.loop.Frames(30);
    EXPECT_FALSE(Page().HasRowForSale());
    GameStart::PressInMenu("Buy");
    game.loop.Frames(30);
    EXPECT_TRUE(DialogSystem::Instance().Empty());
}

TEST_F(CompanionPagesTest, WhoIsEquippedStaysWhenTheGameEndsOnThePage)
{
    {
        Start game(folder);
        Own({{Durable("MagnetDuration"), 0}});
        game.Open(MenuPageIdentifier::sprite_select, "sprite_select");
        Cells()[0]->OnEquip();
    }
    Start game(folder);
    EXPECT_EQ(PlayerState::Instance()->GetSpriteInventoryIndexInSlot(1), 0);
}

TEST_F(CompanionPagesTest, WhoIsEquippedIsSeenAmongForty)
{
    Start game(folder);
    std::vector<PackedSpriteState> crowd(39, {Durable("MagnetDuration"), 5});
    crowd.push_back({Durable("ShieldDuration"), 0}); // the last of them
    WithPlayerStateWriter(
        "Test", [](PlayerStateWriter& writer) { writer.PlayerState().SetNumUnlockedSpriteInventorySlots(40); });
    Own(crowd, {0, 39, -1});
    auto isSeen = [](const SpriteDefinition& who) {
        auto cell = Cells()[size_t(Cell(who))]->Owner().GetRect()->WorldCorners();
        auto view = Page().Owner().FindBelow("View")->GetRect()->WorldCorners();
        return cell[0].y > view[0].y - 1 && cell[2].y < view[2].y + 1; // a pixel for rounding
    };
    game.Open(MenuPageIdentifier::sprite_select, "sprite_select");
    EXPECT_TRUE(isSeen(Durable("ShieldDuration")));
    Page().SlotChanged(0);
    game.loop.Frames(90);
    EXPECT_TRUE(isSeen(Durable("MagnetDuration")));
}

TEST_F(CompanionPagesTest, AnEvolutionForRingsTakesNobody)
{
    Start game(folder);
    Own({{Durable("ShieldDuration"), 4}, {Durable("MagnetDuration"), 7}, {Durable("LungeFill"), 7}}, {-1, 0, -1});
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) { writer.PlayerState().AddFreeGarnetRings(100); });
    game.Open(MenuPageIdentifier::sprite_select, "sprite_select");
    Page().OnEvolveClicked();
    Page().OnEvolveIngredientClicked(1);
    Page().OnInteractionButton(Cell(Durable("LungeFill")));
    ASSERT_TRUE(Page().GetEvolveIngredient(1));
    Page().OnConfirmPayForEvolveClicked();
    game.UntilDialog("sprite_evolve_results");
    EXPECT_EQ(Inventory().GetNumSprites(), 3);
}

TEST_F(CompanionPagesTest, AnEvolutionTakesWhomItAskedFor)
{
    {
        Start game(folder);
        auto consumable = SpriteDefinition::Create(SpriteDefines::SpriteType::Consumable, "DoubleRings");
        Own({{consumable, 0},
             {Durable("ShieldDuration"), 4},
             {Durable("MagnetDuration"), 6},
             {Durable("LungeFill"), 8}},
            {-1, 1, -1});
        game.Open(MenuPageIdentifier::sprite_select, "sprite_select");
        Page().OnUpgradeClicked();
        game.loop.Frames(10);
        Page().OnEvolveClicked();
        Page().OnConfirmEvolveClicked();
        EXPECT_EQ(Inventory().GetNumSprites(), 4) << "nobody was chosen yet";
        auto& recipe = *Inventory().GetSpriteAsDurable(1)->GetEvolveRecipe();
        std::vector<SpriteDefinition> offered{consumable, Durable("MagnetDuration"), Durable("LungeFill")};
        for (size_t i = 0; i < recipe.size(); ++i) {
            Page().OnEvolveIngredientClicked(int(i));
            for (auto& who : offered)
                if (!Page().GetEvolveIngredient(int(i))) Page().OnInteractionButton(Cell(who));
            ASSERT_TRUE(Page().GetEvolveIngredient(int(i)));
            EXPECT_EQ(Page().NextIngredient(), i + 1 < recipe.size() ? int(i) + 1 : -1);
        }
        size_t given = recipe.size();
        Page().OnConfirmEvolveClicked();
        EXPECT_EQ(Inventory().GetNumSprites(), 4 - int(given));
        game.UntilDialog("sprite_evolve_results");
        EXPECT_EQ(Page().CurrentSpriteLevel(), "6");
        game.loop.Frames(30);
    }
    Start again(folder);
    auto companion = Inventory().GetSpriteInSlot(1);
    ASSERT_TRUE(companion);
    EXPECT_EQ(companion->Definition(), Durable("ShieldDuration"));
    EXPECT_EQ(companion->GetAbstractLevel(), 5);
}

} // namespace
} // namespace Krell
