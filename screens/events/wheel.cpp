/*
 * Spins a disc of prizes, finds the slot nearest to the top and gives the hero what it holds.
 * InitGood() shuffles the prizes and lays them out, Init() starts a spin, and FrameStep() then
 * drives everything: it turns the disc until it is slow enough, lets CheckResult() pick and give
 * the prize, waits a moment, and either spins again or calls TurnEnd. The prize is thus given
 * before the owner hears of it. Slot i on the disc and entry i of the list belong together, so
 * neither may be reordered alone.
 */
#include "screens/events/wheel.h"

#include "actors/entity_hero.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "battle/tips_manager.h"
#include "core/chance.h"
#include "core/game_tools.h"
#include "core/layout_size.h"
#include "engine/clock.h"
#include "engine/numbers.h"
#include "engine/sequence.h"
#include "media/language_manager.h"
#include "media/sound_manager.h"
#include "media/sprite_manager.h"
#include "modes/release_mode_manager.h"
#include "save/add_log.h"
#include "save/battle_in.h"
#include "save/equips.h"
#include "save/purse.h"
#include "save/user_info.h"
#include "screens/events/event_window.h"
#include "screens/main/currency_fly.h"
#include "screens/main/purse.h"
#include "tables/registry.h"
#include "tables/rooms.h"
#include "ui/facade.h"
#include "ui/ui_resource_creator.h"
#include "ui/window_ui.h"

using namespace engine;
using enum TurnTableType;

namespace {

// Negative, so the z angle falls as the disc turns. At this speed a slot of 60 degrees passes
// every third frame.
constexpr float kSpeed = -20;  // degrees a frame

const char* PictureOf(TurnTableType type) {
  switch (type) {
    case ExpBig:
      return "GameTurn_ExpBig";
    case ExpSmall:
      return "GameTurn_ExpSmall";
    case Empty:
      return "GameTurn_Empty";
    case Boss:
      return "GameTurn_Monster";
    case Hitted:
      return "GameTurn_Hitted";
    case Reward_Gold2:
      return "Reward_Gold2";
    case Reward_Gold3:
      return "Reward_Gold3";
    case Reward_Item2:
      return "Reward_Item2";
    case Reward_Item3:
      return "Reward_Item3";
    case Reward_All2:
      return "Reward_All2";
    case Reward_All3:
      return "Reward_All3";
    default:
      return nullptr;
  }
}

// The skill that an entry stands for; 0 for none.
int SkillOf(const TurnTableData& data) {
  // Only an EventSkill holds a row id in its value; for PlayerSkill and HPAdd the value is the
  // skill itself.
  if (data.type != EventSkill) return int(data.value);
  auto* row = Tables().Room_eventgameturn().GetBeanById(int(data.value));
  return row ? row->GetID : 0;
}

// --- what is won ---

int64_t TakeTenfold(int64_t amount) {
  // The flag is cleared as it is read, so one video multiplies one prize: 40 becomes 400, and the
  // next 40 stays 40. Only the Gold and Diamond prizes call this, so the flag outlasts any other
  // prize.
  AddLog* log = AddLog::Instance();
  return log && std::exchange(log->tenAd, false) ? amount * 10 : amount;
}

// Takes the stem of two text keys: "GameTurn_Gold" becomes "GameTurn_GoldTitle" and
// "GameTurn_GoldContent", and the amount goes into the second.
void TellAmount(const char* what, int64_t amount) {
  auto& texts = LanguageManager::Get();
  TipsManager::Show(texts.GetLanguageByTID(std::string(what) + "Title"),
                    texts.GetLanguageByTID(std::string(what) + "Content", amount));
}

// At the run's end: what, and how many times as much.
void Multiply(TurnTableType reward) {
  // Counts on the six reward types following one another in the enum, as 2 and 3 of gold, items
  // and all. Reward_Item3 has index 3: 3 / 2 picks the items' title, and 2 + 3 % 2 shows "x3".
  // Nothing is handed out here; the type is only noted for later.
  constexpr const char* kWhat[] = {"GameTurn_GoldTitle", "GameTurn_ItemsTitle", "GameTurn_AllTitle"};
  int index = int(reward) - int(Reward_Gold2);
  BattleModuleData::Get().SetRewardType(reward);
  TipsManager::Show(LanguageManager::Get().GetLanguageByTID(kWhat[index / 2]), "x" + ToText(2 + index % 2));
}

// Only to be seen: it has been given already.
void FlyGold(int64_t amount) {
  // The place to fly to comes from the battle's mediator. Without one, or if the answer is not a
  // Vec3, the any_cast yields null and just the animation is left out.
  auto* battle = Facade::Instance().RetrieveMediator("BattleModuleMediator");
  std::any place = battle ? battle->GetEvent("Event_GetGoldPosition") : std::any();
  Vec2 screen{float(GameLogic::Width), float(GameLogic::Height())};
  if (auto* to = std::any_cast<Vec3>(&place)) {
    CurrencyFlyCtrl::PlayGet(TableTool::BattleGold, amount, {screen.x / 2, screen.y / 2, 0}, *to, {}, {}, false);
  }
}

// It belongs to the run, as whatever lies about in one.
void OpenChest(const TableTool::Drops& chest) {
  // Gold from a chest does not go through TakeTenfold(), so a tenfold that is waiting stays for a
  // later prize.
  for (const TableTool::DropData& one : chest) {
    if (one.type == TableTool::PropType::eEquip) {
      LocalSave::EquipOne found = LocalSave::GetNewEquipByID(one.id, one.count);
      BattleModuleData::Get().AddEquip(found);
      TipsManager::Show(found.NameOnlyString(), "+" + ToText(one.count));
    } else if (one.id == TableTool::Gold) {
      BattleModuleData::Get().AddGold(float(one.count));
      FlyGold(one.count);
      TellAmount("GameTurn_Gold", one.count);
    }
  }
}

void Give(EntityBase& hero, const TurnTableData& won) {
  auto* rooms = GameLogic::Release() ? GameLogic::Release()->Mode().RoomGenerate() : nullptr;
  switch (won.type) {
    case ExpBig:
    case ExpSmall:
      GameLogic::Release()->Mode().CreateGoods(hero.position(), GameLogic::GetExpList(int(won.value)), 2);
      return GameLogic::Release()->Mode().TakeDropped();  // it must not be lost with the game
    case PlayerSkill:
      if (auto* self = dynamic_cast<EntityHero*>(&hero)) self->LearnExtraSkill(int(won.value));
      return TipsManager::ShowSkill(int(won.value));
    case EventSkill:
      hero.AddSkill(SkillOf(won));
      return TipsManager::ShowSkill(SkillOf(won));
    case HPAdd:
      hero.AddSkillAttribute(int(won.value));
      return TipsManager::ShowSkill(int(won.value));
    case Empty:
      return TellAmount("GameTurn_Empty", 0);
    // Gold goes to the data of the run, whereas diamonds below go to the player's save.
    case Gold: {
      int64_t amount = TakeTenfold(won.value);
      BattleModuleData::Get().AddGold(float(amount));
      FlyGold(amount);
      return TellAmount("GameTurn_Gold", amount);
    }
    case Diamond: {
      int64_t amount = TakeTenfold(won.value);
      LocalSave::BattleIn_Take();  // on the disk with them
      ShowGot(LocalSave::Give({LocalSave::Diamonds(ToInt(double(amount)))}));
      return TellAmount("GameTurn_Diamond", amount);
    }
    case BigEquip:
    case SmallEquip:
      return OpenChest(won.chest);
    case Hitted:
      // Three tenths of the maximum, not of what is left: with a MaxHP of 500 the change is -150,
      // however low the health is by now.
      return hero.ChangeHP(nullptr, ToLong(-float(hero.m_EntityData->MaxHP) * 0.3f));
    case Boss:
      if (rooms) rooms->SendEvent("Event_TurnTable_Boss");
      return;
    default:
      if (won.type >= Reward_Gold2) Multiply(won.type);
  }
}

}  // namespace

std::vector<TurnTableData> parseTurnList(const std::vector<std::string>& entries, const std::array<int, 6>& qualities) {
  // There is one slot for each quality, whatever the number of entries, and each starts as Empty.
  // "1,200" becomes 200 gold and "2,30" becomes 30 diamonds; "1" or "1,0" has no amount above zero
  // and stays Empty, though it keeps its quality.
  std::vector<TurnTableData> list(qualities.size());
  for (size_t i = 0; i < list.size(); ++i) {
    list[i].quality = qualities[i];
    if (i >= entries.size()) continue;
    std::string_view entry = entries[i];
    size_t comma = entry.find(',');
    int64_t amount = comma == entry.npos ? 0 : ParseNumber<int64_t>(entry.substr(comma + 1), 0);
    if (amount <= 0) continue;
    list[i].type = ParseNumber<int>(entry.substr(0, comma), 0) == 1 ? Gold : Diamond;
    list[i].value = amount;
  }
  return list;
}

// --- a slot ---

void GameTurnTableOneCtrl::Init(const TurnTableData& data) {
  // A slot is filled anew for each offer, so scale, icon, text and equipment are reset first.
  // Otherwise the hidden icon of a chest, or its equipment, would still show in the next offer.
  child->SetLocalScale({1, 1, 1});
  Image_Icon->SetEnabled(true);
  Text_Value->SetText("");
  constexpr Colour ink = Colour::Hex(0x3a2b3f);  // on cream
  Text_Value->SetColour(data.quality > 1 ? Lerp(LocalSave::QualityColors(data.quality), ink, 0.5f) : ink);
  if (equipone_) equipone_->GetObject().SetActive(false);
  auto show = [this](std::shared_ptr<Sprite> picture) {
    if (picture) Image_Icon->SetSprite(std::move(picture));
  };
  // Only these four hold an amount in value. For a skill it is an id, which must not be shown as a
  // number.
  bool counts = data.type == ExpBig || data.type == ExpSmall || data.type == Gold || data.type == Diamond;
  if (counts) Text_Value->SetText("x" + ToText(data.value));
  switch (data.type) {
    case Gold:
      return show(SpriteManager::GetUICommon("Currency_Gold"));
    case Diamond:
      return show(SpriteManager::GetUICommon("Currency_Diamond"));
    case PlayerSkill:
    case EventSkill:
    case HPAdd:
      return show(SpriteManager::GetSkillIconByID(SkillOf(data)));
    case BigEquip:
    case SmallEquip:
      Image_Icon->SetEnabled(false);
      if (data.chest.empty()) return;
      // Made once, at the first chest, and afterwards only hidden and shown again.
      if (!equipone_) {
        equipone_ = UIResourceCreator::GetPropOneEquip(&Image_Icon->GetObject());
        equipone_->GetObject().SetLocalScale({0.6f, 0.6f, 1});  // clear of the next one
        equipone_->SetButtonEnable(false);
      }
      equipone_->GetObject().SetActive(true);
      return equipone_->InitEquip(data.chest[0].id, int(data.chest[0].count));
    default:
      if (const char* picture = PictureOf(data.type)) show(SpriteManager::GetBattle(picture));
  }
}

void GameTurnTableOneCtrl::SetGot() {
  constexpr float kBeat = 0.18f;
  Text_Value->SetText("");
  // The tick appears after two beats, 0.36 seconds, just before FrameStep() reports at 0.4.
  // Unscaled, because the run is paused meanwhile.
  Sequence::Make(this)
      .Append(ScaleTo(*child, 1.3f, kBeat))
      .Append(ScaleTo(*child, 1, kBeat))
      .Call([this] {
        if (equipone_) equipone_->GetObject().SetActive(false);
        Image_Icon->SetEnabled(true);
        Image_Icon->SetSprite(SpriteManager::GetBattle("GameTurn_Tick"));
      })
      .Unscaled();
}

// --- the wheel ---

void GameTurnTableCtrl::Created() {
  mList_ = child->GetAllBelow<GameTurnTableOneCtrl>();
  // Shake() places the arrow relative to this spot; starting from its current position, it would
  // wander off.
  arrowPlace_ = arrow->LocalPosition();
}

void GameTurnTableCtrl::InitGood(std::vector<TurnTableData> list) {
  if (!GameLogic::Self()) return;
  state_ = State::Rests;  // whatever an earlier window left turning
  playCount_ = 0;
  list_ = std::move(list);
  GameTools::RandomSort(list_);
  // After the shuffle, prize i lies in slot i. CheckResult() relies on that.
  for (size_t i = 0; i < list_.size() && i < mList_.size(); ++i) mList_[i]->Init(list_[i]);
  TurnTo(child->LocalEuler().z);
}

// What lies on the disc stays upright, so that it can be read wherever it stands.
void GameTurnTableCtrl::TurnTo(float degrees) {
  child->SetLocalEuler({0, 0, degrees});
  for (auto* one : mList_) one->child->SetEuler({});
}

void GameTurnTableCtrl::Init() {
  // Leaves playCount_ and list_ alone, so a further spin still counts the earlier ones and finds
  // their prizes taken.
  state_ = State::Turns;
  speed_ = kSpeed;
  speedtime_ = GameLogic::Random(fullmin, fullmax);
  since_ = rotateangle_ = 0;
  offset_ = 5;
  TurnTo(0);
}

void GameTurnTableCtrl::FrameStep() {
  constexpr float kReports = 0.4f;
  if (state_ == State::Rests) return;
  since_ += Clock::Get().UnscaledDelta();
  if (state_ == State::Turns) return Turn();
  if (since_ <= kReports) return;
  EntityBase* hero = GameLogic::Self();
  // With a TurnTableCount of 1, the first stop has playCount_ 1 and spins again; the second has 2
  // and ends. The owner hears only of the last prize, though each was given at its stop.
  if (hero && hero->m_EntityData->TurnTableCount >= playCount_) return Init();
  // Set before the call, so that Spinning() is already false for the owner's handler. The handler
  // gets a copy, which a new spin cannot change.
  state_ = State::Rests;
  TurnEnd(TurnTableData(resultData_));
}

void GameTurnTableCtrl::Turn() {
  constexpr int kTick = 1000005;
  constexpr float kSlot = 60;
  // Full speed until the random time is over, then a factor for each frame. With the default
  // values, 20 degrees fall below 10 after 37 slowed frames (20 * 0.981^37 is about 9.8), and the
  // wheel stands.
  if (since_ >= speedtime_) {
    float now = std::abs(speed_), factor = now >= 3 ? fast : now >= 0.5f ? slow : crawl;
    speed_ *= factor;
    offset_ *= factor;
  }
  TurnTo(child->LocalEuler().z + speed_);
  // Adds, since speed_ is negative. What exceeds 60 is carried over, so the ticks keep step with
  // the slots.
  rotateangle_ -= speed_;
  if (rotateangle_ >= kSlot) {
    rotateangle_ -= kSlot;
    SoundManager::Get().PlayUI(kTick);
  }
  if (std::abs(speed_) >= stop) return Shake();
  state_ = State::Stands;
  since_ = 0;
  CheckResult();
}

void GameTurnTableCtrl::Shake() {
  auto corner = [this] {
    // Two bits choose the corner: 1 is right and down, 2 is left and up. offset_ shrinks along
    // with the speed, so the shaking fades.
    int which = GameLogic::Random(0, 4);
    return Vec3{which & 1 ? offset_ : -offset_, which & 2 ? offset_ : -offset_, 0};
  };
  child->SetLocalPosition(corner());
  arrow->SetLocalPosition(arrowPlace_ + corner() * 0.5f);
}

void GameTurnTableCtrl::CheckResult() {
  size_t winner = 0;
  float nearest = 360;
  for (size_t i = 0; i < mList_.size(); ++i) {
    // Read from the slot itself, which turns with the disc; its child is kept upright by TurnTo()
    // and would always give zero. An angle of 350 counts as 10 away, through angle - 360.
    float angle = mList_[i]->GetObject().Euler().z;
    float away = std::min({std::abs(angle), std::abs(angle + 360), std::abs(angle - 360)});
    if (away < nearest) nearest = away, winner = i;
  }
  // Counted even when nothing can be won, or FrameStep() would start an empty wheel again and
  // again.
  ++playCount_;
  EntityBase* hero = GameLogic::Self();
  if (winner >= list_.size() || !hero) return;
  // Copied before the slot is marked as taken, because Give() and TurnEnd need the type it had.
  resultData_ = list_[winner];
  mList_[winner]->SetGot();
  list_[winner].type = TurnTableType::Get;  // it gives nothing a second time
  Give(*hero, resultData_);
  KeepGift();
}
