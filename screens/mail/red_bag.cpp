/*
 * Runs the packet from its arrival to the flight of its prize. OnOpen draws the amount and the
 * sender, Open offers the video, Opened takes over what was paid, Burst shows it counting up, and
 * Take closes the window and sends the prize to the bar. open_ says that the prize is paid but
 * still held back from the bar, taken_ that the packet is already leaving. Both are reset in
 * OnOpen.
 */
#include "screens/mail/red_bag.h"

#include "core/chance.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "engine/sequence.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "media/sprite_manager.h"
#include "save/add_log.h"
#include "screens/main/currency_fly.h"
#include "screens/shop/video_offer.h"
#include "sdk/pay_and_ad_utils.h"
#include "ui/window_ui.h"

using namespace engine;
using Vyx::Util::Utils::FormatString;

namespace {

// All that differs between the two kinds of packet. paper is a suffix for picture names: "closed"
// stays "closed" for the common one and becomes "closed_rare" for the rare one.
struct RedBag {
  int video;
  TableTool::CurrencyType currency;
  int thing, least, most;  // what stands for it in the equipment table; how many
  const char *about, *shown, *opened;
  const char *paper, *tile, *piece;
  uint32_t light;
};
constexpr RedBag kCommon{-25,
                         TableTool::Gold,
                         10001,
                         1000,
                         9999,
                         "RedBag_Common",
                         "playerTriggerRedpack_ad_open",
                         "playerTriggerRedpack_ad_open",
                         "",
                         "tile_orange",
                         "coin",
                         0xffc35c};
constexpr RedBag kRare{-26,
                       TableTool::Diamond,
                       10000,
                       30,
                       128,
                       "RedBag_Rare",
                       "playerTriggerRedpack_Diamond",
                       "playerTriggerRedpack_Diamond_open",
                       "_rare",
                       "tile_violet",
                       "diamond",
                       0xff9ad8};

// Asked anew at each step, so redBagType has to stay the same while the window is open; otherwise
// pictures and prize would come from different packets. Without an AddLog the packet is a common
// one.
const RedBag& Shown() {
  const AddLog* shared = AddLog::Instance();
  return !shared || shared->redBagType == AddLog::RedBagType::Common ? kCommon : kRare;
}

std::shared_ptr<Sprite> Paper(const char* part) {
  return ResourceManager::GetSprite("redpacket", FormatString("{0}{1}", part, Shown().paper));
}

constexpr int kLands = 1000009, kOpens = 1000012, kTick = 1000005, kAll = 1000011;

}  // namespace

void RedBagUICtrl::OnInit() {
  ButtonCtrl_Open->onClick = {this, &RedBagUICtrl::Open};
  // Both buttons lead to Take, which tells by open_ whether there is a prize to send or just a
  // window to close.
  ButtonCtrl_Close->onClick = ButtonCtrl_Take->onClick = {this, &RedBagUICtrl::Take};
}

void RedBagUICtrl::OnOpen() {
  const RedBag& bag = Shown();
  open_ = taken_ = false;
  // The upper bound of Random is exclusive, as its use for an index below shows, hence the + 1: a
  // common packet holds 1000 to 9999.
  prize_ = LocalSave::Currency(bag.currency, GameLogic::Random(bag.least, bag.most + 1));
  SDKTool::CountPage(SDKTool::kOutsideRun, bag.shown);
  WindowUI::ShowCurrency(WindowID_Currency, mWindowID);  // the prize flies there

  const auto& face = ZorvikList[size_t(GameLogic::Random(0, int(ZorvikList.size())))];
  // The text id is what follows the last slash: "heads/12" would give "12". Without a slash rfind
  // returns npos, npos + 1 is 0, and the whole path is taken.
  sender_ = face->path.substr(face->path.rfind('/') + 1);
  Image_Icon->SetSprite(face);
  Image_OpenIcon->SetSprite(face);
  Image_Bag->SetSprite(Paper("closed"));
  Image_Back->SetSprite(Paper("back"));
  Image_Flap->SetSprite(Paper("flap"));
  Image_Front->SetSprite(Paper("front"));
  Image_Halo->SetColour(Colour::Hex(bag.light));
  for (Object* coins : {Lost.get(), Coins.get()}) {
    for (Image* one : coins->GetAllBelow<Image>()) one->SetSprite(ResourceManager::GetSprite("ui", bag.piece));
  }

  // Burst leaves the opened packet showing, so the closed one is put back for the next time.
  Image_Flash->SetActive(false);
  RedBag_Bg_Open->SetActive(false);
  RedBag_Bg->SetActive(true);
  RedBag_Bg->Get<StateMachine>()->Play("Comes");
  Timeline().Wait(0.42f).Call([] { SoundManager::Get().PlayUI(kLands); });
}

void RedBagUICtrl::OnLanguageChange() {
  const std::string name = LanguageManager::Get().GetLanguageByTID(sender_);
  Text_NotOpenName->SetText(name);
  Text_OpenName->Set("来自", FormatString("<color=#FFD35C>{0}</color>", name));
  Text_RedBagDes->Set(Shown().about);
}

void RedBagUICtrl::OnClose() {
  // Gives back to the shown amount what Opened took off it, also when the window closes before the
  // prize has flown. Clearing open_ keeps a second close from adding it again.
  if (open_) LocalSave::Modify_Show(TableTool::CurrencyType(prize_.id), prize_.count);
  open_ = false;
  WindowUI::CloseCurrency();
}

void RedBagUICtrl::Open() {
  if (open_) return;
  const RedBag& bag = Shown();
  // Who has seen the video is paid, whatever has become of the window.
  const VideoOffer offer{bag.video, bag.opened, {prize_}};
  // The video may end after the window has closed, so both answers check for that. What is skipped
  // then is only the show, not the payment.
  auto me = Self<RedBagUICtrl>();
  offer.Watch(
      [me](const LocalSave::Got& got) {
        if (me && me->IsOpen()) me->Opened(got);
      },
      [me] {
        if (me && me->IsOpen()) me->RedBag_Bg->Get<StateMachine>()->Play("No");
      });
}

// It is the player's. The bar above tells it when it flies there.
void RedBagUICtrl::Opened(const LocalSave::Got& got) {
  open_ = true;
  // From here on the prize is what was really paid, not what was drawn. The offer holds one item,
  // so the first entry is the one.
  prize_ = got.list[0];
  // With 500 shown and a prize of 1200, the payment makes it 1700 and this brings it back to 500
  // until the window closes.
  LocalSave::Modify_Show(TableTool::CurrencyType(prize_.id), -prize_.count);
  RedBag_Bg->Get<StateMachine>()->Play("Breath");
  Timeline().Wait(0.25f).Call({this, &RedBagUICtrl::Burst});
}

void RedBagUICtrl::Burst() {
  constexpr float kFlash = 2 / 60.f, kJumps = 0.5f, kCounts = 0.6f;
  constexpr int kTicks = 6;
  const RedBag& bag = Shown();
  SoundManager::Get().PlayUI(kOpens);
  RedBag_Bg->SetActive(false);
  RedBag_Bg_Open->SetActive(true);
  RedBag_Bg_Open->Get<StateMachine>()->Play("Out");
  auto one = LocalSave::GetNewEquipByID(bag.thing, prize_.count);
  copyitems->MakerEquipOnes({std::make_shared<LocalSave::EquipOne>(one)});
  // The cell exists only after MakerEquipOnes, and its pictures are replaced afterwards so that it
  // shows a currency and not a piece of equipment.
  EquipOneCtrl& cell = *copyitems->Cells()[0];
  cell.Image_BG->SetSprite(ResourceManager::GetSprite("ui", bag.tile));
  cell.Image_Icon->SetSprite(SpriteManager::GetUICommonCurrency(bag.currency));  // one, and large
  cell.ShowLevel(false);
  auto tell = [this](float count) { Text_Count->SetText(ToText(int64_t(count))); };
  // Sets the number at once; the counting begins only half a second later.
  tell(0);
  Image_Flash->SetActive(true);
  Sequence& show = Timeline();
  show.Wait(kFlash).Call([this] { Image_Flash->SetActive(false); });
  show.Insert(kJumps, ValueTo(0, float(prize_.count), kCounts, tell));
  // The ticks fall every 0.1 s from 0.5 to 1.0, and the closing sound at 1.1, when the number is
  // complete.
  for (int i = 0; i < kTicks; ++i) {
    show.Insert(kJumps + kCounts * float(i) / kTicks, Callback<void()>([] { SoundManager::Get().PlayUI(kTick); }));
  }
  show.Insert(kJumps + kCounts, Callback<void()>([] { SoundManager::Get().PlayUI(kAll); }));
}

// The packet drops out of the picture; what was in it flies from where it lay.
void RedBagUICtrl::Take() {
  constexpr float kDrops = 0.24f;
  if (!open_) return CloseWindow();
  // A second press during the 0.24 s of the fall would otherwise close the window and send the
  // prize twice.
  if (std::exchange(taken_, true)) return;
  RedBag_Bg_Open->Get<StateMachine>()->Play("Leaves");
  auto fly = [this] {
    // The place is read while the window is still open. prize_ is used after CloseWindow, so
    // OnClose must leave it untouched.
    const Vec3 from = copyitems->GetObject().Position();
    CloseWindow();
    CurrencyFlyCtrl::PlayGet(TableTool::CurrencyType(prize_.id), prize_.count, from);
  };
  Timeline().Wait(kDrops).Call({this, fly});
}
