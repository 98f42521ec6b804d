/*
 * Fills and animates the window that shows one thing. Take keeps what was handed over at opening,
 * or hides the panel when there is none; the redraw then sets buttons and height before the
 * contents, and the first drawing drops the piece in. A level goes from the upgrade press through
 * Afford to Raise, which changes the save and runs the numbers up. The drawing methods read equip_
 * without testing it, so it must be set before they run.
 */
#include "screens/equip/item_window.h"

#include "core/layout_size.h"
#include "core/notify_const.h"
#include "core/report.h"
#include "engine/numbers.h"
#include "engine/ui/rect_transform.h"
#include "media/language_manager.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "media/sprite_manager.h"
#include "save/growth.h"
#include "screens/guide/guide_manager.h"
#include "screens/main/currency_fly.h"
#include "screens/main/purse.h"
#include "sdk/sdk_manager.h"
#include "ui/tips_ui_manager.h"
#include "ui/ui_resource_creator.h"

using namespace engine;
using InfoType = EquipInfoModuleProxy::InfoType;
using TableTool::EquipType;

namespace {

// The floor of the stage is a step darker.
constexpr Colour Darker(Colour colour) { return {colour.r * 0.78f, colour.g * 0.72f, colour.b * 0.9f, 1}; }

// What the panel holds below the lines.
constexpr float kFoot = 24, kMaterial = 114;
constexpr float kHead = 456;  // above them

}  // namespace

// Qualities out of range take the nearest end: -1 gives the first colour, and 9 is clamped to
// index 6, the last of seven.
Colour StageColour(int quality) {
  constexpr Colour kStages[] = {Colour::Hex(0xe2dde8), Colour::Hex(0xd5cede), Colour::Hex(0x7ed684),
                                Colour::Hex(0x7ab6f5), Colour::Hex(0xb794f6), Colour::Hex(0xffd35c),
                                Colour::Hex(0xff7d69)};
  return kStages[std::clamp(quality, 0, int(std::size(kStages)) - 1)];
}

// --- both ---

void ItemWindow::Take(LocalSave::EquipRef one) {
  comes_ = true;
  equip_ = one && one->data() ? std::move(one) : nullptr;
  bg->SetActive(bool(equip_));
  if (!equip_) core::Reported("EquipInfoUICtrl", "there is nothing to show");
}

bool ItemWindow::Levelled() const {
  return equip_->PropType() == EquipType::eEquip || equip_->PropType() == EquipType::eFiche;
}

// Counted things ignore the height asked for: with 150 below they get 480 + 150 - 24 = 606. The
// scale shrinks a panel too high for the stage and never enlarges one: 1010 on a stage of 1000
// gives 976 / 1028, about 0.95.
void ItemWindow::SetHeight(float height, float below) {
  constexpr float kMargin = 24, kValance = 18, kCounted = 480;
  if (!Levelled()) height = kCounted + below - kFoot;
  bg->GetRect()->SetSize({bg->GetRect()->Width(), height});
  float scale = std::min(1.f, (float(GameLogic::Height()) - kMargin) / (height + kValance));
  bg->SetLocalScale({scale, scale, 1});
  equipattparent->GetRect()->SetOffsets({equipattparent->GetRect()->OffsetMin().x, below},
                                        {equipattparent->GetRect()->OffsetMax().x, -kHead});
}

void ItemWindow::ComeIn() {
  constexpr float kDrop = 90, kAfter = 0.1f, kFalls = 0.16f;
  Object& piece = *equipparent;
  // Read once and kept: on a later opening the piece may still hang somewhere in its fall, and
  // reading again would move its resting place.
  if (!rest_) rest_ = piece.GetRect()->AnchoredPosition().y;
  piece.GetRect()->SetAnchoredPosition({0, *rest_ + kDrop});
  piece.SetLocalScale({0.9f, 1.1f, 1});
  // It lands after 0.26 s, is squashed for 0.06 s and has sprung back by 0.46 s.
  Sequence::Make(this)
      .Wait(kAfter)
      .Append(AnchoredMoveTo(piece, Axis::Y, *rest_, kFalls).Ease(Ease::InQuad))
      .Append(ScaleTo(piece, {1.15f, 0.85f, 1}, 0.06f))
      .Append(ScaleTo(piece, 1, 0.14f).Ease(Ease::OutBack))
      .Unscaled();
  lines->SlideIn();
}

void ItemWindow::ShowItem(ItemView view) {
  const LocalSave::EquipOne& one = *equip_;
  Colour stage = StageColour(one.Quality());
  Colour words = Lerp(stage, Colour::White(), 0.45f);  // read on the red of the valance, too
  Text_Title->SetText(one.NameOnlyString());
  Text_Title->SetColour(words);
  std::string quality = one.QualityString();
  Text_Quality->SetText(quality);
  Text_Quality->SetColour(words);
  Text_Quality->GetObject().Parent()->SetActive(!quality.empty() && !one.Overlying());
  Text_Info->SetText(one.InfoString());
  Image_Icon->SetSprite(SpriteManager::GetEquip(one.EquipIcon()));
  std::string type = one.PropType() == EquipType::eEquip ? one.TypeIcon() : "";
  Image_Type->SetEnabled(!type.empty());
  if (!type.empty()) Image_Type->SetSprite(SpriteManager::GetCharUI(type));
  Image_Stage->SetColour(stage);
  Image_Floor->SetColour(Darker(stage));
  equipattparent->SetActive(Levelled());
  switch (one.PropType()) {
    case EquipType::eEquip:
    case EquipType::eFiche:
    case EquipType::eMaterial:
    case EquipType::eConsumables:
      break;
    default:
      core::Reported("EquipInfoUICtrl", "UpdateUI. Equip:{0} PropType:{1} is not achieve!", one.EquipID,
                     int(one.PropType()));
  }
  ShowLevel();
  ItemSheet sheet(one, view);
  lines->Show(sheet.lines);
  ShowPower(sheet.power);
  // comes_ is used up here, so a redraw after a change of language doesn't drop the piece again.
  if (std::exchange(comes_, false)) ComeIn();
}

// What dodges or hits bosses harder has none.
void ItemWindow::ShowPower(int64_t power) {
  Text_Power->GetObject().SetActive(power > 0);
  Text_Power->Set("equip_power", power);
}

void ItemWindow::ShowLevel() {
  const LocalSave::EquipOne& one = *equip_;
  int most = std::max(one.CurrentMaxLevel(), 1);
  if (Levelled()) {
    Text_EquipInfo->Set("equip_level", one.Level, most);
  } else {
    Text_EquipInfo->SetText(LanguageManager::Get().Count() + ToText(one.Count));
  }
  constexpr float kLeast = 0.06f;  // a round end needs room
  // Level 3 of 60 would be 0.05 and is drawn as 0.06; counted things leave the bar empty. The
  // divisor is at least 1.
  level->SetValue(Levelled() ? std::max(kLeast, float(one.Level) / float(most)) : 0);
}

// --- the material ---

void EquipInfoNeedCtrl::Init(const LocalSave::EquipOne& one) {
  LocalSave::EquipRef material = LocalSave::GetPropShowByID(one.NeedMatID());
  // Made on the first call and filled anew on later ones, since UpdateButtons calls Init again and
  // again.
  if (!cell_) cell_ = UIResourceCreator::Get<EquipOneCtrl>(UIResourceCreator::kEquip, itemparent.get());
  cell_->Init(material);
  cell_->ShowLevel(false);
  cell_->SetButtonEnable(false);
  int need = one.NeedMatCount();
  bool enough = material->Count >= need;
  std::string owned = ToText(material->Count);
  Text_Info->Set("equip_need", material->NameOnlyString(), enough ? owned : "<color=#ff6b7d>" + owned + "</color>",
                 need);
  check->SetActive(enough);
}

void EquipInfoNeedCtrl::Refuse() {
  if (shakes_) shakes_->Complete();
  auto& shake = Sequence::Make(this).Append(ShakeTurn(GetObject(), 0.35f, 3)).Unscaled();
  shakes_ = &shake;
}

// --- what is owned or offered ---

void EquipInfoUICtrl::OnInit() {
  Button_Upgrade->onClick = {this, &EquipInfoUICtrl::OnClickUpgrade};
  Button_Wear->onClick = [this] {
    if (equip_ && !equip_->IsWear()) GuideManager::Get().mEquip.CurrentOver(2);
    CloseAnd(&Transfer::wearcallback);
  };
  Button_Buy->onClick = [this] { CloseAnd(&Transfer::buycallback); };
  Button_Open->onClick = [this] { CloseAnd(&Transfer::Opencallback); };
}

void EquipInfoUICtrl::CloseAnd(Callback<void()> Transfer::*call) {
  if (!IsOpen()) return;
  // Copied before the window closes: the callback may open this window again, and OnOpen would
  // then overwrite mTransfer_ while the callback still runs.
  auto then = mTransfer_.*call;
  CloseWindow();
  if (then) then();
}

void EquipInfoUICtrl::OnOpen() {
  const auto* given = Arguments<EquipInfoModuleProxy>();
  // Without arguments an empty Transfer replaces the last one, so no old callback or price stays
  // behind.
  mTransfer_ = given ? *given : Transfer();
  Take(mTransfer_.one);
  mAni->Play("Raise", 1);  // it may have closed in the middle
}

void EquipInfoUICtrl::OnLanguageChange() {
  if (!equip_) return;
  UpdateButtons();  // first: it says how much room there is for the lines
  ShowItem();
}

void EquipInfoUICtrl::OnHandleNotification(const Notification& note) {
  if (!equip_ || raises_) return;
  if (note == NotifyConst::PUB_UI_UPDATE_CURRENCY || note == NotifyConst::PUB_NETCONNECT_UPDATE) UpdateButtons();
}

// Wear and upgrade stand at -170 and 126 when both are shown, and at 0 when alone. A piece in slot
// 0 that can still grow shows upgrade alone; a card at its highest level shows wear alone, with
// the text for the maximum.
void EquipInfoUICtrl::UpdateButtons() {
  const LocalSave::EquipOne& one = *equip_;
  bool own = mTransfer_.type == InfoType::eNormal && Levelled(), highest = one.IsMax();
  bool card = one.PropType() == EquipType::eFiche;
  bool wears = own && (card || one.WearIndex != 0);  // nobody goes without a weapon
  bool raises = own && !highest;
  auto row = [](ButtonCtrl& button, bool shown, float x) {
    Object& object = button.GetObject();
    object.SetActive(shown);
    object.GetRect()->SetAnchoredPosition({x, object.GetRect()->AnchoredPosition().y});
  };
  constexpr float kWear = -170, kUpgrade = 126;
  row(*Button_Wear, wears, raises ? kWear : 0);
  row(*Button_Upgrade, raises, wears ? kUpgrade : 0);
  row(*Button_Buy, mTransfer_.type == InfoType::eBuy, 0);
  row(*Button_Open, mTransfer_.type == InfoType::eOpen, 0);
  Text_IsMax->SetActive(own && highest);
  bool needs = raises && one.NeedMatCount() > 0;
  mNeedCtrl->GetObject().SetActive(needs);

  if (wears) {
    Text_Wear->Set(one.IsWear() ? "EquipUI_ButtonUnwear" : "EquipUI_ButtonWear");
    Button_Wear->Get<Image>()->SetSprite(
        ResourceManager::GetSprite("ui", one.IsWear() ? "button_violet" : "button_green"));
    if (!one.IsWear()) GuideManager::Get().mEquip.GoNext(2, *Button_Wear->GetObject().GetRect());
  }
  if (raises) {
    bool enough = one.CountEnough();
    mGoldTextCtrl->SetValue(one.NeedGold());
    mGoldTextCtrl->SetTextRed(false);
    Button_Upgrade->SetGray(enough);  // gives every letter its colour
    // Red must follow SetGray, which recolours the letters. While the material is short, the price
    // isn't marked, even if gold is lacking too.
    if (enough && !one.GoldEnough()) mGoldTextCtrl->SetTextRed(true);
    mNeedCtrl->Init(one);
  }
  if (mTransfer_.type == InfoType::eBuy) {
    mBuyGold->SetCurrencyType(TableTool::CurrencyType(mTransfer_.price.id));
    mBuyGold->UseTextRed();
    mBuyGold->SetValue(int(mTransfer_.price.count));
  }

  // kBare comes to 1010 - 150 - 114 + 24 = 770. An owned piece with levels keeps the full height
  // and varies the part below its lines: 264 with material or at the highest level, otherwise 150.
  constexpr float kWhole = 1010, kBare = kWhole - kButtons - kMaterial + kFoot;
  bool sold = mTransfer_.type == InfoType::eBuy, opens = mTransfer_.type == InfoType::eOpen;
  if (own) {
    SetHeight(kWhole, kButtons + (needs || highest ? kMaterial : 0));
  } else {
    SetHeight(sold ? kSold : kBare, sold || opens ? kButtons : kFoot);
  }
}

// --- a level more ---

void EquipInfoUICtrl::OnClickUpgrade() {
  // Missing material shakes its row, but the price goes on to Afford either way. Raise may come
  // later, so it checks the window and equip_ again.
  if (!equip_->CountEnough()) mNeedCtrl->Refuse();
  Afford(LocalSave::EquipRaisePrice(*equip_), {this, &EquipInfoUICtrl::Raise});
}

void EquipInfoUICtrl::Raise() {
  if (!IsOpen() || !equip_) return;
  // Updates sent from within RaiseEquip are passed over while this is set; UpdateButtons below
  // makes up for them, also when the raise has failed.
  raises_ = true;
  // Read before the raise, since afterwards NeedGold would speak of the next level.
  int cost = equip_->NeedGold();
  bool raised = LocalSave::RaiseEquip(equip_->UniqueID);
  raises_ = false;
  if (raised) {
    SdkManager::send_event_equipment("UPGRADE", equip_->EquipID, 0, equip_->Level, EquipSource::EEquip_page, cost);
    if (mTransfer_.updatecallback) mTransfer_.updatecallback();
  }
  UpdateButtons();
  if (raised) PlayLevelUp();
}

// No press waits for any of it: the next one begins it anew.
void EquipInfoUICtrl::PlayLevelUp() {
  // Draws just what a level changes, instead of calling ShowItem, so that the numbers run up from
  // their old values.
  constexpr int kSound = 1000010, kCheers = 1000011, kEvery = 10, kHighest = 10;
  constexpr float kStep = 0.05f, kRest = 1;
  ShowLevel();
  ItemSheet sheet(*equip_);
  lines->RunTo(sheet.lines);
  ShowPower(sheet.power);
  bool cheers = equip_->Level % kEvery == 0;
  Burst->SetColour(StageColour(equip_->Quality()));
  mAni->Play(cheers ? "Cheer" : "Raise");
  PlayCoins();
  // row_ still stands if the last press was under a second ago, so it is read before Kill. The
  // first press passes 1 with the sound, the second 1.05, and from the eleventh on it stays at
  // 1.5.
  inRow_ = row_ ? std::min(inRow_ + 1, kHighest) : 0;
  if (row_) row_->Kill();
  auto& row = Sequence::Make(this).Wait(kRest).Unscaled();
  row_ = &row;
  SoundManager::Get().PlayUI(kSound, 1 + kStep * float(inRow_));
  if (cheers) SoundManager::Get().PlayUI(kCheers);
}

// Out of the bar behind the window into the piece, while that still jumps.
void EquipInfoUICtrl::PlayCoins() {
  constexpr int kCoins = 4;
  constexpr float kApart = 0.03f, kFlies = 0.2f, kWide = 14;
  auto bar = CurrencyFlyCtrl::PlaceOf(TableTool::Gold);
  // Coins start at -21, -7, 7 and 21 beside the bar's place, 0.03 s apart, so the last arrives
  // after 0.29 s. Without a place there are none.
  for (int i = 0; bar && i < kCoins; ++i) {
    Object& coin = UIResourceCreator::Get("UIPanel/CurrencyUI/CurrencyFly_Gold", &GetObject());
    coin.SetPosition(*bar + Vec3{kWide * (float(i) - 1.5f), 0, 0});
    Sequence::Make(this)
        .Wait(kApart * float(i))
        .Append(MoveTo(coin, Image_Icon->GetObject().Position(), kFlies).Ease(Ease::InQuad))
        .Call([&coin] { Destroy(&coin); })
        .Unscaled();
  }
}
