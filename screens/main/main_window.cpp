/*
 * Runs the menu: it builds pages on demand, moves between them, recolours and shifts the
 * landscape, and keeps the badges of the bar. OnInit wires the bar, the pages and the scroll view
 * together, and OnOpen then enters the middle page. A press on another button, a finished drag and
 * GotoMainPage lead to TouchPage, which closes the old page, opens the new one and plays the
 * button clips. A change that touches a badge only sets a bit in staleBadges_, and FrameStep
 * recounts what is marked. Notifications, language changes and queries go on to the pages, where
 * those without a controller ignore them.
 */
#include "screens/main/main_window.h"

#include "battle/game_logic.h"
#include "battle/resolution.h"
#include "core/game_tools.h"
#include "core/layout_size.h"
#include "core/notify_const.h"
#include "engine/numbers.h"
#include "engine/template.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "save/add_log.h"
#include "save/cards.h"
#include "save/doors.h"
#include "save/equips.h"
#include "save/growth.h"
#include "save/guide.h"
#include "save/purse.h"
#include "save/shop_boxes.h"
#include "save/user_info.h"
#include "screens/activities/explore.h"
#include "screens/guide/guide_manager.h"
#include "screens/main/currency_fly.h"
#include "sdk/pay_and_ad_utils.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

constexpr MainUIPage::Row kPages[] = {
    {"0_shop", "UIPanel/MainUI/0Shop", "playShop_button"},
    {"1_char", "UIPanel/MainUI/1Char", nullptr},
    {"2_battle", "UIPanel/MainUI/2Battle", nullptr},
    {"3_card", "UIPanel/ExploreUIPanel", "playerGoHuodong_button"},
    {"4_setting", "UIPanel/FicheUIPanel", "playCard_button"},
};
struct Place {
  uint32_t sky, clouds, far, near;
};
constexpr Place kPlaces[] = {
    {0xffffff, 0xffffff, 0xa8d49a, 0x8cc084},  // meadow
    {0xd6f4ff, 0xffffff, 0xf0dcae, 0xe0c68c},  // sand
    {0xe88070, 0xb8949c, 0x7a5266, 0x5f4054},  // cave
    {0xf4fbff, 0xffffff, 0xe4f1f9, 0xc9dfee},  // snow
    {0xfff0fa, 0xfff3e6, 0xb7dc92, 0x93c070},  // gardens
    {0x6a64b0, 0x8a86c4, 0x57528a, 0x454074},  // night
};
constexpr float kButton = 120, kChosen = 2 * kButton;  // widths in the bar

}  // namespace

// --- a page ---

MainUIPage::MainUIPage(const Row& row, Object* parent, ScrollRectBase& pages)
    : UIBase(&Object::Make(row.holder, parent)), row_(row), pages_(&pages) {
  mParent->Add<RectTransform>();
  mParent->SetLayer(parent->Layer());
}

bool MainUIPage::Exists() const { return ResourceManager::Load<Template>(row_.panel) != nullptr; }

void MainUIPage::OnInit() {
  auto made = ResourceManager::Load<Template>(row_.panel);
  // Without a panel mCtrl stays null, which is why the handlers below test it before they pass
  // anything on.
  if (!made) return;
  mView = &made->Instantiate(mParent.get());
  mCtrl = mView->GetBelow<MediatorCtrlBase>();
  if (!mCtrl) return;
  mCtrl->SetArgs(pages_);  // a list in the page hands on what it does not scroll itself: list->outer
  mCtrl->Init(WindowID_Invaild);
}
void MainUIPage::OnOpen() {
  if (mCtrl) mCtrl->Open();
  if (row_.log) SDKTool::CountPage(SDKTool::kOutsideRun, row_.log);
}
void MainUIPage::OnClose() {
  if (mCtrl) mCtrl->Close();
}
void MainUIPage::OnHandleNotification(const Notification& notification) {
  if (mCtrl) mCtrl->OnHandleNotification(notification);
}
void MainUIPage::OnLanguageChange() {
  if (mCtrl) mCtrl->OnLanguageChange();
}
std::any MainUIPage::OnGetEvent(std::string_view name) { return mCtrl ? mCtrl->OnGetEvent(name) : std::any(); }

void MainModuleCtrl::PageData::In() {
  // The flag is set before the panel is made, so the panel is built on the first entry and kept
  // for later ones.
  if (!std::exchange(bInit, true)) PageCtrl->OnInit();
  buttonrect->SetSize({kChosen, buttonrect->Height()});
  open = true;
  PageCtrl->OnOpen();
  // A page that isn't built yet drops language changes, so each entry repeats the call once the
  // controller exists.
  PageCtrl->OnLanguageChange();
}
void MainModuleCtrl::PageData::Out() {
  buttonrect->SetSize({kButton, buttonrect->Height()});
  // Out is also called for pages that were passed over or were never entered. They only get the
  // narrow button back; OnClose goes just to a page that In has opened.
  if (std::exchange(open, false)) PageCtrl->OnClose();
}
// Buttons that are still on their way turn back from where they are.
void MainModuleCtrl::PageData::Play(const std::string& name) {
  if (animation) animation->CrossFade(name, 0.08f);
}

// --- the window ---

void MainModuleCtrl::OnInit() {
  FitPages();
  Screen::Get().onResize.Add({this, &MainModuleCtrl::FitPages});
  // The bar uses this view whenever it updates a lock, so it has to be set before the first
  // UpdateUI.
  mDownCtrl->mScrollRect = mScrollRect;
  for (size_t i = 0; i < mPageDatas.size(); ++i) {
    PageData& page = mPageDatas[i];
    page.PageCtrl = std::make_unique<MainUIPage>(kPages[i], &grid->GetObject(), *mScrollRect);
    mDownCtrl->built[i] = page.PageCtrl->Exists();
    ButtonCtrl& button = mDownCtrl->Button(int(i));
    page.animation = mDownCtrl->GetObject().Find("Button_" + ToText(int(i)) + "/child")->Get<ClipPlayer>();
    page.buttonrect = button.GetObject().GetRect();
    button.onClick = {this, [this, i] { PressPage(int(i)); }};
  }
  // The first page is built ahead of its first visit. Setting bInit keeps In from building it a
  // second time.
  if (mDownCtrl->built[0]) mPageDatas[0].PageCtrl->OnInit(), mPageDatas[0].bInit = true;
  mScrollRect->SetWhole(*grid, int(mPageDatas.size()));
  mScrollRect->ValueChanged = {this, &MainModuleCtrl::Scrolled};
  mScrollRect->EndDragItem = {this, &MainModuleCtrl::TouchPage};
  LocalSave::GoldUpdateEvent().Add({this, &MainModuleCtrl::GoldUpdate});
  LocalSave::CardUpdateEvent().Add({this, [this] { GoldUpdate(0, 0); }});
}

void MainModuleCtrl::FitPages() {
  grid->cellSize = {float(GameLogic::Width), float(GameLogic::Height())};
  grid->FieldsChanged();
}

void MainModuleCtrl::OnOpen() {
  GameLogic::ResetMaxResolution();
  Timeline().Wait(0.3f).Call([] { SoundManager::Get().PlayBackgroundMusic(SoundManager::BackgroundMusicType::eMain); });
  WindowUI::ShowCurrency(WindowID_Currency);
  // Nobody tells that a chest or a draw has become free meanwhile.
  Timeline()
      .Wait(1)
      .Call([this] {
        UpdateBadge(NotifyConst::MainUI::ShopRedCountUpdate);
        UpdateBadge(NotifyConst::MainUI::CardRedCountUpdate);
      })
      .Loop();
  GameLogic::SetInGame(false);
  // Set directly, not through TouchPage: that returns early if the page is already current, as
  // after a run begun from the middle page, and the page would then stay shut.
  currentPage = MainDownCtrl::kBattle;
  mPageDatas[MainDownCtrl::kBattle].In();
  mScrollRect->SetPage(currentPage, false);
  OfferTours();
  // With page 2 current, buttons 0 and 1 play InitLeft, 2 plays Init, and 3 and 4 play InitRight.
  for (int i = 0; i < MainDownCtrl::kPages; ++i) {
    mPageDatas[size_t(i)].Play(i < currentPage   ? "Button_InitLeft"
                               : i > currentPage ? "Button_InitRight"
                                                 : "Button_Init");
  }
  update_page();
}

bool MainModuleCtrl::CanGoto(int page) {
  MainModuleCtrl* menu = Instance();
  // Locks start out as true and are first worked out by update_page at the end of OnOpen, so until
  // then this answers no for every page.
  return menu && menu->IsOpen() && !menu->mDownCtrl->GetLock(page);
}
void MainModuleCtrl::GotoMainPage(int page) {
  if (CanGoto(page)) Instance()->TouchPage(page);
}

void MainModuleCtrl::ShowPlace(int chapter) {
  constexpr float kChanges = 0.4f;
  MainModuleCtrl* menu = Instance();
  // Chapters count from 1 and rows from 0. The table has six rows, so a chapter above 6 leaves the
  // landscape as it is.
  if (!menu || chapter < 1 || chapter > int(std::size(kPlaces))) return;
  const Place& place = kPlaces[chapter - 1];
  const std::pair<Object*, uint32_t> parts[] = {{menu->Sky.get(), place.sky},
                                                {menu->Clouds.get(), place.clouds},
                                                {menu->Far.get(), place.far},
                                                {menu->Near.get(), place.near}};
  for (auto& [part, colour] : parts) {
    for (Graphic* one : part->GetAllBelow<Graphic>()) {
      Sequence::Make(one).Append(ColourTo(*one, Colour::Hex(colour), kChanges));
    }
  }
}

void MainModuleCtrl::TouchPage(int nextpage) {
  // A drag may end on the page it began on; then old equals nextpage and nothing is closed, opened
  // or played.
  int old = std::exchange(currentPage, nextpage);
  if (old == nextpage) return;
  if (nextpage == 0) LocalSave::mGuideData().SetIndex(1);  // where the first hint leads
  mScrollRect->SetPage(nextpage, true);
  int step = nextpage < old ? -1 : 1;
  const std::string way = step < 0 ? "Left" : "Right";
  // Walks over every button between the two pages. From 0 to 3 the step is 1: button 0 plays
  // RightOut, 1 and 2 play RightOutMove, and 3 then plays RightIn. The loop stops before nextpage,
  // so only pages that are left behind get Out.
  for (int left = old; left != nextpage; left += step) {
    mPageDatas[size_t(left)].Out();
    mPageDatas[size_t(left)].Play("Button_" + way + (left == old ? "Out" : "OutMove"));
  }
  mPageDatas[size_t(nextpage)].In();
  mPageDatas[size_t(nextpage)].Play("Button_" + way + "In");
  OfferTours();
}

// Both begin with the hero page, for who is not there already.
void MainModuleCtrl::OfferTours() {
  for (GuideUIBase* tour : {&GuideManager::Get().mCard, &GuideManager::Get().mEquip}) {
    if (currentPage == MainDownCtrl::kEquip) {
      tour->Withdraw(0);
    } else {
      tour->GoNext(0, *mDownCtrl->Button(MainDownCtrl::kEquip).GetObject().GetRect());
    }
  }
}

void MainModuleCtrl::PressPage(int page) {
  // The tours' steps are ended before the page changes, because TouchPage goes on to OfferTours.
  // The comparison with currentPage comes last, so that a press on the page already shown ends a
  // step too.
  auto& guide = GuideManager::Get();
  if (page == MainDownCtrl::kEquip) guide.mCard.CurrentOver(0), guide.mEquip.CurrentOver(0);
  if (page == MainDownCtrl::kBattle) guide.mChallenge.CurrentOver(0);
  if (page != currentPage) TouchPage(page);
}

void MainModuleCtrl::Scrolled(Vec2 position) {
  auto to = [](Object& object, float x) {
    RectTransform& rect = *object.GetRect();
    rect.SetAnchoredPosition({x, rect.AnchoredPosition().y});
  };
  // Measured from the middle page. With five pages one page is 0.25 of the way, and 0.25 * 4 * 120
  // moves the front by one narrow button. On the last page, from is 0.5: the front stands at 240,
  // the clouds at -40 and the near hills at -160.
  float from = position.x - 0.5f;
  to(*mButtonFront, from * 4 * kButton);
  to(*Clouds, from * -80), to(*Far, from * -160), to(*Near, from * -320);
}

// --- badges ---

namespace {

struct Badge {
  RedNodeType type;
  int count;  // 0: none
};
// What takes a video is told of once a sitting; tickets are, until they are used.
Badge Shop() {
  using namespace LocalSave;
  const AddLog* shared = AddLog::Instance();
  const bool videos = shared && !shared->videosSeen;
  // While videos are still unseen, the free shop offers and free boxes count. Afterwards, or when
  // there is no AddLog, only the extra counts of the two diamond boxes are added up.
  int count = videos ? shared->FreeShopRed() : 0;
  for (auto box : {BoxChoose_DiamondNormal, BoxChoose_DiamondLarge}) {
    count += videos ? FreeBoxes(box) : GetDiamondExtraCount(box);
  }
  return {RedNodeType::eRedCount, count};
}
Badge Equip() {
  // The first state that applies wins and hides those after it: with 2 pieces to wear and 5 new
  // ones, the badge is eRedWear with 2. Heroes that are ready give a plain 1, however many they
  // are.
  if (int count = LocalSave::Equip_GetCanWearCount()) return {RedNodeType::eRedWear, count};
  if (int count = LocalSave::Equip_GetNewCount()) return {RedNodeType::eRedNew, count};
  if (LocalSave::HeroesReady() > 0) return {RedNodeType::eRedEmpty, 1};
  return {RedNodeType::eGreenCount, LocalSave::Equip_GetCanUpCount()};
}
Badge Explore() { return {RedNodeType::eRedCount, ExploreWaits()}; }
Badge Cards() { return {RedNodeType::eRedNew, LocalSave::Equip_GetNewCount(TableTool::eFiche)}; }

// A page that is locked shows none.
constexpr struct {
  int button;
  const char* changed;  // the notification that says so
  Badge (*now)();
} kBadges[] = {
    {0, NotifyConst::MainUI::ShopRedCountUpdate, Shop},
    {MainDownCtrl::kEquip, NotifyConst::MainUI::EquipRedCountUpdate, Equip},
    {MainDownCtrl::kExplore, NotifyConst::MainUI::CardRedCountUpdate, Explore},
    {MainDownCtrl::kCards, NotifyConst::MainUI::EquipRedCountUpdate, Cards},
};

}  // namespace

void MainModuleCtrl::update_page() {
  mDownCtrl->UpdateUI();
  for (auto& badge : kBadges) UpdateBadge(badge.changed);
  // Called here directly, so that the badges are right at once and not a frame later.
  FrameStep();
}

// Ten pieces of ten chests change it ten times: what there is is counted once, with the next frame.
void MainModuleCtrl::UpdateBadge(std::string_view changed) {
  for (size_t i = 0; i < std::size(kBadges); ++i) {
    // The loop goes on after a match, since two rows may share a notification: EquipRedCountUpdate
    // sets bits 1 and 3. A name that no row has sets nothing, so any notification may be passed
    // in.
    if (kBadges[i].changed == changed) staleBadges_ |= 1u << i;
  }
}
void MainModuleCtrl::FrameStep() {
  // The bits are taken and cleared before anything is counted. A badge that is marked again during
  // the count keeps its new bit for the next call.
  const uint32_t stale = std::exchange(staleBadges_, 0);
  // Ends after the highest bit that is set: for binary 1010, rows 1 and 3 are counted, and at i =
  // 4 the shift leaves 0.
  for (size_t i = 0; stale >> i; ++i) {
    if (!(stale >> i & 1)) continue;
    const auto& badge = kBadges[i];
    // The lock comes first, because SetRedCount turns the count into 0 on a locked button.
    mDownCtrl->UpdateLock(badge.button);
    auto [type, count] = badge.now();
    mDownCtrl->SetRedNodeType(badge.button, type);
    mDownCtrl->SetRedCount(badge.button, count);
    if (badge.button == 0) LocalSave::mGuideData().CheckDiamondBox(mDownCtrl->Button(0).GetObject(), 0);
  }
}

void MainModuleCtrl::GoldUpdate(int64_t, int64_t) {
  // A closed menu needs no mark, as OnOpen marks every badge through update_page.
  if (IsOpen()) UpdateBadge(NotifyConst::MainUI::CardRedCountUpdate);
}

// --- what it is told ---

void MainModuleCtrl::OnHandleNotification(const Notification& notification) {
  using namespace NotifyConst;
  if (notification == MainUI::UpdatePage) update_page();
  if (notification == MainUI::GotoShop) GotoMainPage(0);
  UpdateBadge(notification.Name);
  if (notification == MainUI::GetGold) {
    // A payload that holds no int gives null here, and then nothing flies.
    if (const int* won = notification.Get<int>()) CurrencyFlyCtrl::PlayGet(TableTool::Gold, *won);
  }
  for (PageData& page : mPageDatas) page.PageCtrl->OnHandleNotification(notification);
}

void MainModuleCtrl::OnLanguageChange() {
  for (PageData& page : mPageDatas) page.PageCtrl->OnLanguageChange();
  // The tips of disabled buttons are stored as finished text, so they have to be fetched again in
  // the new language.
  mDownCtrl->UpdateUI();
}

std::any MainModuleCtrl::OnGetEvent(std::string_view eventName) {
  for (PageData& page : mPageDatas) {
    // Pages are asked in the order of the bar, and the first answer that holds a value ends the
    // search.
    if (std::any answer = page.PageCtrl->OnGetEvent(eventName); answer.has_value()) return answer;
  }
  return {};
}

// The next run comes back to a menu whose pages are all shut.
void MainModuleCtrl::OnClose() {
  for (PageData& page : mPageDatas) page.Out();
  WindowUI::CloseCurrency();
}
