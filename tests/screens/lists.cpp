// Lists and tabs of the kit, in a window as many will be: a bag with three pages.
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "tests/harness/game.h"
#include "ui/infinity_scroll_group.h"
#include "ui/prop_one.h"
#include "ui/tabs.h"
#include "ui/ui_resource_creator.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

// Builds a bag window from a template of its own and turns its pages by their tabs, then fills a
// plain grid. BagCtrl joins the parts: the chosen tab tells the list how many entries there are,
// and the list calls back to fill a cell for an entry. Classes and template are registered before
// the window opens, since it is made from them.
class BagInfinity : public Vyx::UI::InfinityBase<PropOneEquip> {};

class BagCtrl : public MediatorCtrlBase {
 public:
  Ref<TabsCtrl> mTabs;
  Ref<BagInfinity> mInfinity;
  // The callbacks are set here because OnOpen chooses a tab at once, and that choice already fills
  // the list.
  void OnInit() override {
    mInfinity->updatecallback = [](int entry, PropOneEquip& cell) { cell.InitCurrency(TableTool::Gold, entry); };
    // Tab 0 has 1,000 entries, tab 1 has 3 and tab 2 none, which stand for a list longer than its
    // view, a shorter one and an empty one.
    mTabs->onChoose = [this](int tab) { mInfinity->Show(tab == 0 ? 1000 : tab == 1 ? 3 : 0); };
    mTabs->Tab(1).mRedNode->SetType(RedNodeType::eRedCount);
    mTabs->Tab(1).mRedNode->SetValue(3);
  }
  void OnOpen() override { mTabs->Choose(0); }
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(mTabs, mInfinity)); }
};

// Objects named mTabs and mInfinity match the fields of BagCtrl. The list has five columns, and
// copyItem is the cell it is made of.
constexpr const char* kBag = R"(
  <object base="Kit/PopUp"><object name="offset"><BagCtrl/>
    <object name="Panel"><RectTransform size="640 760"/>
      <object name="mTabs" use="Kit/Tabs"><RectTransform position="0 -90"/>
        <object name="Gear" use="Kit/Tab"><object name="Text"><Label tid="Main_Equip"/></object></object>
        <object name="Scrolls" use="Kit/Tab"><object name="Text"><Label tid="Main_Battle"/></object></object>
        <object name="Chests" use="Kit/Tab"><object name="Text"><Label tid="Main_Shop"/></object></object>
      </object>
      <object name="mInfinity" use="Kit/List"><RectTransform position="0 -50" size="-40 -160"/><BagInfinity/>
        <object name="copyItem" use="UIPanel/CharUI/EquipPropOne"><RectTransform size="112 112"/></object>
        <object name="empty/Text"><Label tid="Main_CommingSoon"/></object>
      </object>
      <object name="mInfinity/Content/infinity"><InfinityScrollGroup constraintCount="5"/></object>
      <object name="Foot" use="Kit/Fade"><RectTransform position="0 28" size="-40 48"/></object>
    </object>
  </object></object>)";

struct BagTest : GameTest {
  BagTest() {
    Classes::Get().Add<BagInfinity>("BagInfinity");
    Classes::Get().Add<BagCtrl>("BagCtrl");
    // Stored under the name of the mail panel, so that opening WindowID_Mail brings up the bag.
    Resources::Get().AddFile({"UIPanel/MailUIPanel", "object", kBag, "test", 1});
    play.Frames(2);
    WindowUI::ShowWindow(WindowID_Mail);
    play.Frames(30);
    bag = Scene::Get().FindComponent<BagCtrl>();
    list = bag->mInfinity->infinity.get();
  }
  // Both belong to the open window and are only borrowed here.
  BagCtrl* bag;
  Vyx::UI::InfinityScrollGroup* list;
};

TEST_F(BagTest, PagesChangeByTheirTabs) {
  // Counts active children, because cells that a shorter page does not need may stay in the
  // content, switched off.
  auto seen = [&] {
    int count = 0;
    for (auto& cell : list->GetObject().Children()) count += cell->ActiveSelf();
    return count;
  };
  // Cells are made for the view and not for the entries.
  EXPECT_LE(list->displayItemCount(), 40) << "of 1,000 entries";
  play.Slide({360, 500}, {360, 760}, 8);
  play.Frames(30);
  EXPECT_GT(list->scrollRect->content->AnchoredPosition().y, 200);
  EXPECT_TRUE(play.Tap("Scrolls"));
  play.Frames(2);
  EXPECT_EQ(bag->mTabs->Chosen(), 1);
  EXPECT_EQ(seen(), 3);
  // The page before was scrolled by more than 200; had that stayed, the three cells would lie
  // outside the view.
  EXPECT_NEAR(list->scrollRect->content->AnchoredPosition().y, 0, 0.01) << "shorter than its view";
  EXPECT_FALSE(list->empty->Active());
  EXPECT_TRUE(play.Tap("Chests"));
  play.Frames(2);
  EXPECT_EQ(seen(), 0);
  EXPECT_TRUE(list->empty->Active()) << "it says so";
  EXPECT_TRUE(play.Tap("Gear"));
  EXPECT_EQ(seen(), list->displayItemCount());
}

// Cells that others make: the content is as high as they need.
TEST_F(BagTest, AGridTakesAnyCells) {
  auto& grid = *MakeFrom("Kit/Grid", Scene::Get().Find("Front3"))->Get<ScrollRect>();
  PropOneEquip* last = nullptr;
  for (int i = 0; i < 12; ++i) last = UIResourceCreator::GetPropOneEquip(&grid.content->GetObject());
  // Twelve cells at five a row make three rows. A row takes 128 with its gap of 8, and the last
  // gap is left out: 376.
  EXPECT_EQ(grid.content->Height(), 3 * 128 - 8) << "five in a row";
  // The last cell is in the third row, two rows of 128 down and half its height of 120 further:
  // -316.
  EXPECT_EQ(last->GetObject().GetRect()->AnchoredPosition().y, -2 * 128 - 60);
}

}  // namespace
