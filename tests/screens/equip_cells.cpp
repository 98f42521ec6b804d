// The cells of what the player owns, alone and in a row.
#include "engine/scene.h"
#include "save/equips.h"
#include "screens/equip/equip_row.h"
#include "tests/harness/game.h"
#include "ui/ui_resource_creator.h"

using namespace engine;
using LocalSave::EquipRef;

namespace {

// The piece is made for the cell alone and is not added to the save. It is marked as seen, so that
// no badge comes from its being new.
EquipRef Thing(int id, int level = 1, int count = 1) {
  auto one = std::make_shared<LocalSave::EquipOne>(LocalSave::GetNewEquipByID(id, count));
  one->Level = level;
  one->bNew = false;
  return one;
}

struct EquipCells : GameTest {
  Object* panel = nullptr;
  EquipCells() {
    play.Frames(30);
    panel = &Object::Make("cells", Scene::Get().Find("Front3"));
    panel->Add<RectTransform>();
    // A new object does not stand on its parent's layer by itself, so the layer is copied before
    // cells are put below it.
    panel->SetLayer(panel->Parent()->Layer());
  }
  EquipOneCtrl& Cell(EquipRef one, float x = 0, float y = 0) {
    auto* cell = UIResourceCreator::Get<EquipOneCtrl>(UIResourceCreator::kEquip, panel);
    cell->GetObject().GetRect()->SetAnchoredPosition({x, y});
    cell->Init(std::move(one));
    return *cell;
  }
  // What the badge says; "*" for a picture, nothing while it hides.
  static std::string Badge(const EquipOneCtrl& cell) {
    // A hidden badge and one with a count of zero both read as nothing. When the text component is
    // switched off a picture stands in its place, and that reads as a star.
    if (!cell.mRedCtrl->child->Active() || !cell.mRedCtrl->Value()) return {};
    auto* words = cell.mRedCtrl->GetObject().FindDeep("text_count")->Get<Text>();
    return words->Enabled() ? words->GetText() : "*";
  }
};

TEST_F(EquipCells, SayWhatTheyHold) {
  // Equipment shows its level, and things that pile up show their count. NewInit, which shows a
  // piece as a prize, drops the level but keeps the count: Lv.12 becomes nothing and x7 stays x7.
  struct {
    int id, level, count;
    const char *shown, *asPrize;
  } const cases[] = {
      {1010103, 12, 1, "Lv.12", ""}, {30101, 1, 7, "x7", "x7"}, {10003, 1, 2, "x2", "x2"}, {2010102, 3, 1, "Lv.3", ""}};
  EquipOneCtrl& cell = Cell(Thing(1010201));
  auto shown = [&] { return cell.Text_Level->GetObject().Active() ? cell.Text_Level->GetText() : ""; };
  for (auto& one : cases) {
    cell.Init(Thing(one.id, one.level, one.count));
    EXPECT_EQ(shown(), one.shown) << one.id;
    cell.NewInit();
    EXPECT_EQ(shown(), one.asPrize) << one.id;
  }
}

TEST_F(EquipCells, MarkWhatWaits) {
  LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1020101, 1));
  // The reference is to the piece in the save, since wearing it and the empty slot are matters of
  // the save.
  EquipRef armour = LocalSave::GetPropByID(1020101);
  EquipOneCtrl& cell = Cell(armour);
  cell.UpdateRedShow();
  EXPECT_EQ(Badge(cell), "*") << "its slot is empty";
  // It is no longer new, so the star above can only mean the empty slot.
  EXPECT_FALSE(armour->bNew);
  cell.UpdateUpShow();
  EXPECT_TRUE(cell.upparent->Children().empty()) << "not worn";

  // The slot is filled before the second piece arrives, so that its badge speaks of being new.
  // Init alone shows no badge; the first update shows it and the second takes it away.
  LocalSave::EquipWear(*armour, 1);
  LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1020201, 1));
  cell.Init(LocalSave::GetPropByID(1020201));
  EXPECT_EQ(Badge(cell), "");
  cell.UpdateRedShow();
  EXPECT_EQ(Badge(cell), "New");
  cell.UpdateRedShow();
  EXPECT_EQ(Badge(cell), "") << "once";

  cell.Init(armour);
  // Worn, taken off and worn again: the mark is made once and then shown or hidden, so there is
  // one child throughout.
  for (bool worn : {true, false, true}) {
    if (!worn) LocalSave::EquipUnwear(armour->UniqueID);
    if (worn) LocalSave::EquipWear(*armour, 1);
    cell.UpdateWear();
    ASSERT_EQ(cell.wearparent->Children().size(), 1u);
    EXPECT_EQ(cell.wearparent->Children()[0]->Active(), worn);
  }
}

TEST_F(EquipCells, ARowShowsItsListAndTheNextTakesItsPlace) {
  auto& row = panel->Add<EquipMentManager>();
  panel->Add<GridLayout>();
  row.MakerEquipOnes({Thing(1010101), Thing(30101, 1, 3), Thing(1020101)});
  play.Frames(2);
  ASSERT_EQ(row.Cells().size(), 3u);
  EXPECT_EQ(row.Cells()[1]->Text_Level->GetText(), "x3");
  // The cell may be put away or used again by the next list, so it is held by a Ref and not by a
  // plain reference.
  Ref<EquipOneCtrl> third = row.Cells()[2];
  auto count = [] { return Scene::Get().FindComponents<EquipOneCtrl>().size(); };
  size_t made = count();
  Object& place = Object::Make("place", panel);
  place.SetPosition({100, 200, 0});
  // The second list is shorter and names a place for its piece. The cell must move there, no new
  // cell may be made, and the old third one must be hidden unless it is the very cell that was
  // used again.
  row.MakerEquipOnes({Thing(10000, 1, 50)}, {&place});
  EXPECT_EQ(row.Cells()[0]->GetObject().Position(), place.Position());
  EXPECT_FALSE(third->Active() && row.Cells()[0] != third);
  EXPECT_EQ(count(), made) << "used again";
  row.Cells()[0]->mButton->onClick();  // no window of a thing yet: nothing
  play.Frames(2);
}

}  // namespace
