/*
 * Adds the hero, the pets, the power and the ways to other windows to the shared wearing page. The
 * base is told by kGear what can be worn and how; it calls back through Updated and Worn. Updated
 * then brings tabs, red marks, hero and guide in line with the list that is shown. Events of the
 * account may arrive while the page is closed, so their handlers ask IsOpen first. FrameStep
 * watches the power banner and lets the ribbon give way to it.
 */
#include "screens/hero/char_page.h"

#include <algorithm>

#include "engine/numbers.h"
#include "engine/tween.h"
#include "save/cards.h"
#include "save/gifts.h"
#include "save/growth.h"
#include "save/heroes.h"
#include "save/local_save.h"
#include "save/purse.h"
#include "screens/guide/guide_manager.h"
#include "screens/hero/hero_manager.h"
#include "sdk/pay_and_ad_utils.h"
#include "ui/power_update.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

constexpr WearUICtrl::Kind kGear{
    TableTool::eEquip,    LocalSave::Equip_GetCanWearIndex, LocalSave::Equip_GetCanWears,
    LocalSave::EquipWear, LocalSave::EquipUnwear,           0,  // nobody fights with bare hands
    TableTool::eMaterial};
// Indexed by tab number, both when a tab is chosen and when Updated lights one; kChests must stay
// the index of the chests.
constexpr struct {
  TableTool::EquipType shows;
  const char* empty;  // says how to get some
} kTabs[] = {{TableTool::eEquip, "EquipUI_NoGear"},
             {TableTool::eMaterial, "EquipUI_NoScrolls"},
             {TableTool::eConsumables, "EquipUI_NoChests"}};
constexpr int kChests = 2;  // that tab counts what can be opened

constexpr struct Way {
  const char* button;
  WindowID to;
  const char* log;  // what analytics are told, or none
} kWays[] = {{"Button_ChangeHero", WindowID_Hero, nullptr},
             {"Button_LookHeroAttributes", WindowID_HeroAttribute, "playlookhero_button"},
             {"Button_SuperSkill", WindowID_SuperSkill, "playSuperSkill_button"},
             {"Button_Combine", WindowID_EquipCombine, "playmerger_button"},
             {"Button_Set", WindowID_Setting, nullptr},
             {"Button_Card", WindowID_Card, "playtianfu_button"},
             {"Button_Fiche", WindowID_Book, nullptr}};

void Take(const Way& way) {
  // A way with a null log opens its window without telling analytics.
  if (way.log) SDKTool::CountPage(SDKTool::kOutsideRun, way.log);
  if (way.to == WindowID_Card) GuideManager::Get().mCard.CurrentOver(1);
  WindowUI::ShowWindow(way.to);
}

}  // namespace

CharUICtrl::CharUICtrl() : WearUICtrl(kGear) {}

void CharUICtrl::OnInit() {
  WearUICtrl::OnInit();
  for (const Way& way : kWays) {
    Object& button = *GetObject().FindDeep(way.button);
    // Asked once, in OnInit; later openings of the page do not ask again.
    button.SetActive(WindowUI::CanShow(way.to));
    // Capturing way by reference works after the loop because kWays is static and the loop
    // variable refers to its elements.
    button.Get<ButtonCtrl>()->onClick = Bound(this, [this, &way] {
      // What comes out of it is seen in the bag.
      if (way.to == WindowID_EquipCombine && Shown() != TableTool::eEquip)
        UpdateEquipsList(TableTool::eEquip, Cells::Stay);
      Take(way);
    });
  }
  mTabs->onChoose = {this, [this](int tab) { UpdateEquipsList(kTabs[tab].shows, Cells::Spring); }};
  ChangeFormHuman->onClick = {this, [this] { ChangeForm(PlayerForm::eHuman); }};
  ChangeFormZorvik->onClick = {this, [this] { ChangeForm(PlayerForm::eZorvik); }};
  Button_Look->onClick = {this, [this] { mHeroCtrl->Cheer(); }};
  mTabs->Tab(kChests).mRedNode->SetType(RedNodeType::eRedCount);
  mCombineRedCtrl->SetType(RedNodeType::eWarning);
  cardUpNode->SetType(RedNodeType::eGreenUp);
  mHeroRedCtrl->SetType(RedNodeType::eRedEmpty);
  if (auto* shared = HeroIntensifyManger::Instance()) {
    // The manager is shared and may call while this page is closed. Nothing is lost by skipping
    // that call, since Updated sets the hero again.
    shared->updateHeroModel = Bound(this, [this] {
      if (IsOpen()) UpdateHero();
    });
  }
  // For good: the account and its lists may go before the page does.
  LocalSave::CardUpdateEvent().Add({this, &CharUICtrl::UpdateCardNode});
  LocalSave::GoldUpdateEvent().Add({this, [this](int64_t, int64_t) { UpdateCardNode(); }});
}

void CharUICtrl::OnOpen() {
  constexpr float kUntilGuide = 0.7f;
  SDKTool::CountPage(SDKTool::kOutsideRun, "playChar_button");
  WearUICtrl::OnOpen();
  Timeline().Wait(kUntilGuide).Call(Bound(this, [this] {
    GuideManager::Get().mCard.GoNext(1, *GetObject().FindDeep("Button_Card")->GetRect());
  }));
}

void CharUICtrl::OnLanguageChange() {
  WearUICtrl::OnLanguageChange();
  ShowPower();
}

void CharUICtrl::OnClose() {
  WearUICtrl::OnClose();
  mHeroCtrl->Show(false);
}

void CharUICtrl::Updated() {
  for (int i = 0; i < int(std::size(kTabs)); ++i) {
    // Shown() decides, not the last tab pressed, so the tabs are also right after the combine
    // button has changed the list.
    bool shown = kTabs[i].shows == Shown();
    mTabs->Tab(i).SetOn(shown);
    if (shown) Text_Empty->Set(kTabs[i].empty);
  }
  auto opens = [](const LocalSave::EquipRef& one) { return LocalSave::CanOpen(one->EquipID); };
  // Counts the entries that can be opened now, not the chests that are owned.
  mTabs->Tab(kChests).mRedNode->SetValue(int(std::ranges::count_if(LocalSave::GetHaveEquipsConsumables(), opens)));
  mCombineRedCtrl->SetValue(LocalSave::Equip_can_combine_count() > 0);
  UpdateCardNode();
  UpdateHero();
  PointAtFirst();
}

// The first piece is learned on, once it is in its place.
void CharUICtrl::PointAtFirst() {
  constexpr float kUntilGuide = 0.7f;
  // Updated can come again within the 0.7 seconds. The older wait is ended and the step withdrawn,
  // so the guide does not point at a cell from the list before.
  if (pointing_) pointing_->Kill();
  GuideManager::Get().mEquip.Withdraw(1);
  pointing_ = &Sequence::Make(this).Unscaled().Wait(kUntilGuide).Call(Bound(this, [this] {
    // Asked after the wait, as the page may have closed or the list emptied meanwhile; null then
    // means that nothing is pointed at.
    EquipOneCtrl* first = IsOpen() ? First() : nullptr;
    if (first && !first->equipdata->Overlying()) GuideManager::Get().mEquip.GoNext(1, *first->GetObject().GetRect());
  }));
}

void CharUICtrl::UpdateCardNode() {
  if (IsOpen()) cardUpNode->SetValue(LocalSave::CanDrawCard() == LocalSave::Refusal::None);
}

void CharUICtrl::Worn() { mHeroCtrl->Cheer(); }

// --- the hero ---

void CharUICtrl::ChangeForm(PlayerForm form) {
  // form_ takes the new value and yields the old one, so pressing the form already shown moves
  // nothing.
  if (std::exchange(form_, form) == form) return;
  const ButtonCtrl& chosen = form == PlayerForm::eHuman ? *ChangeFormHuman : *ChangeFormZorvik;
  Play(AnchoredMoveTo(*Knob, Axis::X, chosen.GetObject().GetRect()->AnchoredPosition().x, 0.15f)).Unscaled();
  UpdateHero();
}

void CharUICtrl::UpdateHero() {
  mHeroRedCtrl->SetValue(LocalSave::HeroesReady() > 0);
  // The human form is drawn from the worn weapon, the other from the current hero's id; InitWeapon
  // takes either.
  mHeroCtrl->InitWeapon(form_ == PlayerForm::eHuman ? LocalSave::Equip_GetWeapon()
                                                    : LocalSave::mHeroData().currentHeroId);
  for (int pet : {0, 1}) mHeroCtrl->InitPet(pet, LocalSave::Equip_GetPet(pet));
  mHeroCtrl->Show(true);
}

void CharUICtrl::ShowPower() {
  // Kept so that FrameStep can tell when the player's power has moved away from the number on the
  // ribbon.
  power_ = LocalSave::Player::Get().originalPower;
  Text_MyCollections->Set("equip_power", power_);
}

// A banner in the ribbon's place tells how much it has changed; then the ribbon springs up with the new number.
void CharUICtrl::FrameStep() {
  WearUICtrl::FrameStep();
  if (!IsOpen()) return;
  const PowerUpdateCtrl* last = PowerUpdateCtrl::Last();
  const bool banner = last && last->Comes();
  // With no banner about, a changed power is written at once; while there is one, the old number
  // stays.
  if (!last && power_ != LocalSave::Player::Get().originalPower) ShowPower();
  // Goes on only in the frame in which the banner comes or goes. Otherwise the ribbon would be set
  // back to nothing in every frame and never grow.
  if (std::exchange(banner_, banner) == banner) return;
  // An unfinished jump would go on scaling the ribbon that the next line hides.
  if (jumping_) jumping_->Kill();
  Ribbon->SetLocalScale({});
  if (banner) return;
  // Grows from nothing to 1.1 in 0.08 seconds and settles at 1 in another 0.16.
  jumping_ = &Sequence::Make(this).Unscaled();
  jumping_->Append(ScaleTo(*Ribbon, 1.1f, 0.08f)).Append(ScaleTo(*Ribbon, 1, 0.16f));
}
