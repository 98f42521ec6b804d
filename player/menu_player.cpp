#include "player/menu_player.h"

#include <algorithm>

#include "app/driver.h"
#include "core/game_node.h"
#include "engine/screen.h"
#include "engine/ui/event_system.h"
#include "engine/ui/graphic.h"
#include "engine/ui/scroll_rect.h"
#include "engine/ui/text.h"
#include "player/spender.h"
#include "save/local_save.h"
#include "screens/equip/equip_cell.h"
#include "screens/guide/guide_manager.h"
#include "screens/main/main_window.h"
#include "ui/tabs.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

constexpr int kAsks = 4;        // times that it follows one badge
constexpr int kLeaves = 5;      // the wish to see another page, when this one has nothing left
constexpr int kPatience = 120;  // frames until a button must have done something

bool Open(WindowID id) { return WindowUI::IsWindowOpened(id); }

// A run that was cut off shows its end, too.
bool InRun() { return Open(WindowID_BattleLoad) || (Open(WindowID_Battle) && !Open(WindowID_GameOver)); }

// Of the menu; none while there is no menu.
int Page() {
  static Ref<MainModuleCtrl> menu;
  if (!menu) menu = GameNode::m_UIMain ? GameNode::m_UIMain->GetBelow<MainModuleCtrl>() : nullptr;
  return menu ? menu->CurrentPage() : -1;
}

uint64_t Sum(uint64_t sum, std::string_view text) {
  for (char c : text) sum = (sum ^ uint8_t(c)) * 1099511628211u;
  return sum;
}

// Everything that is shown, but for where it stands and for clocks.
uint64_t Screenful() {
  uint64_t sum = 14695981039346656037u;
  auto add = [&](float place) { sum = (sum ^ uint64_t(1000 * (place + 1000))) * 1099511628211u; };
  Object& root = *GameNode::m_Root;
  for (const ScrollRect* one : root.GetAllBelow<ScrollRect>(Object::Which::OnlyActive)) {
    if (one->content) add(one->NormalizedPosition().x), add(one->NormalizedPosition().y);
  }
  for (Graphic* one : root.GetAllBelow<Graphic>(Object::Which::OnlyActive)) {
    if (!one->Enabled()) continue;
    sum = (sum ^ one->GetObject().Id()) * 1099511628211u;
    const Text* text = Cast<Text>(one);
    const Image* image = Cast<Image>(one);
    if (text && text->GetText().find(':') == std::string::npos) sum = Sum(sum, text->GetText());
    if (image && image->GetSprite()) sum = Sum(sum, image->GetSprite()->name);
  }
  return sum;
}
uint64_t Tips() {
  uint64_t sum = 0;
  const Object* tips = GameNode::m_TipsUI;
  if (!tips) return 0;
  for (Graphic* one : tips->GetAllBelow<Graphic>(Object::Which::OnlyActive)) sum += one->GetObject().Id();
  return sum;
}

// The page or the tab that it leads to is shown already.
bool IsOn(const Eyes::Button& one) {
  if (one.name.find("/Form/Change") != std::string::npos) return true;  // who of the two is looked at
  if (one.name.starts_with("LanguageUIPanel")) return true;
  // Pictures, for whoever tries.
  if (one.name.ends_with("/Body") || one.name.ends_with("Button_Boss")) return true;
  if (one.name.find("mWearCtrl") != std::string::npos) return true;  // it waits for its place
  const auto* tab = dynamic_cast<TabCtrl*>(one.button);
  if (tab && tab->Image_Tab && tab->Image_Tab->GetSprite() == tab->Sprite_On) return true;
  return one.name.find("Down/Button_" + std::to_string(Page())) != std::string::npos;
}

// The piece or card that a cell shows, or none.
LocalSave::EquipRef PieceOf(const Eyes::Button& one) {
  for (Object* above = &one.button->GetObject(); above && above != one.place; above = above->Parent()) {
    if (auto* cell = above->Get<EquipOneCtrl>()) return cell->equipdata;
  }
  return nullptr;
}

// In a list all rows are of one kind. One button may do another thing when it says so.
std::string Kind(const Eyes::Button& one) {
  std::string kind;
  std::ranges::copy_if(one.name + " " + one.text, std::back_inserter(kind), [](char c) { return c < '0' || c > '9'; });
  return kind;
}

// What it has made up its mind about, whatever it has learned.
constexpr struct {
  const char* name;
  int wish, times;  // in one look around
} kHabits[] = {
    {"EquipCombineUIPanel:Bar/Button_Combine", 95, 9},
    {"EquipCombineUIPanel:Bar/Button_AdComine", 90, 3},
    {"EquipCombineUIPanel:Sheet/Button_QuickCombine", 60, 4},
    {"EquipCombineUIPanel:", 0, 0},
    {"4:Panel/mExitCtrl/Button_Exit", 0, 0},
};

// Whether it would rather wear this one than what it wears there.
bool WouldWear(const LocalSave::EquipRef& one) {
  if (one->IsWear()) return false;
  const auto& worn = LocalSave::Player::Get().equips;
  if (one->PropType() == TableTool::EquipType::eEquip) {
    for (size_t slot = 0; slot < worn.wears.size(); ++slot) {
      if (one->Position() != LocalSave::EquipPositions[slot]) continue;
      const auto there = LocalSave::GetEquipByUniqueID(worn.wears[slot]);
      if (!there || (LocalSave::Equip_GetCanWear(*one, int(slot)) && Spender::Better(one, there))) return true;
    }
    return false;
  }
  const auto slot = LocalSave::Fiche_GetCanWearIndex(*one);
  return slot && Spender::Better(one, LocalSave::GetEquipByUniqueID(worn.fichewears[size_t(*slot)]));
}

}  // namespace

MenuPlayer::Purse MenuPlayer::Purse::Now() {
  Purse now{LocalSave::GetGold(), LocalSave::GetDiamond(), LocalSave::GetKey()};
  auto add = [&](auto... values) { ((now.things = now.things * 1'000'003 + uint64_t(values)), ...); };
  for (auto& one : LocalSave::Player::Get().equips.list) add(one->EquipID, one->Level, one->Count);
  for (auto& [id, card] : LocalSave::GetCards()) add(card.level);
  for (auto& [id, hero] : LocalSave::mHeroData().mList) add(hero.unlock, hero.currentLevel);
  for (auto& [id, skill] : LocalSave::Data().mSuperSkillData.mList) add(skill.unlock);
  const auto& user = LocalSave::GetUserInfo();
  add(user.DiamondNormalExtraCount, user.DiamondLargeExtraCount, user.FicheNormalExtraCount, user.FicheLargeExtraCount,
      user.reborncount);
  return now;
}

bool MenuPlayer::IsHome(const Button& one) {
  return one.name.starts_with("MainUIPanel:") || one.name.starts_with("2Battle:");
}
bool MenuPlayer::AtHome() {
  return Open(WindowID_Main) && Page() == MainDownCtrl::kBattle && !Open(WindowID_BattleLoad) &&
         Eyes::Windows().empty();
}

// What it would like to press, and how much.
int MenuPlayer::Wish(const Button& one) {
  static constexpr const char* kNever[] = {"CurrencyUIPanel", "CurrencyEquipUIPanel", "SettingDebug", "ChangeAccount"};
  for (const char* name : kNever) {
    if (one.name.starts_with(name)) return 0;
  }
  if (!one.lit || one.closes || IsOn(one)) return 0;
  const auto found = memory_.buttons.find(Kind(one));
  const bool known = found != memory_.buttons.end();
  const Memory::Known memory = known ? found->second : Memory::Known();
  int& tried = tried_[one.name + one.text];
  if (one.badge && gone_.erase(one.name)) tried = 0;
  if (memory.begins && runs <= 0) return 0;
  if (IsHome(one)) {
    const bool leaves = !onMain_ && one.name.starts_with("MainUIPanel:");  // what this page has comes first
    if (one.badge && asked_[{one.name, one.badge}] < kAsks) return leaves ? kLeaves : 100 + one.badge;
    const bool page = one.name.starts_with("MainUIPanel:Down/");  // each is looked at once a day
    if (page && memory.day != memory_.day) return leaves ? kLeaves : 20;
    return !known && curious_ > 0 && !leaves ? 10 : 0;
  }
  if (one.currency == Button::Gold && one.price > LocalSave::GetGold()) return 0;
  if (one.currency == Button::Diamonds && (one.price > LocalSave::GetDiamond() || Chance(4) > 0)) return 0;
  if (one.currency == Button::Keys && one.price > LocalSave::GetKey()) return 0;
  for (const auto& habit : kHabits) {
    if (one.name.starts_with(habit.name)) return tried < habit.times ? habit.wish : 0;
  }
  // It looks at what it wears, and at what it would rather wear.
  const bool wears = looked_ && looked_->IsWear();
  if (looked_ && one.name.starts_with("EquipInfo")) {
    if (one.name.ends_with("Button_Wear")) return !wears && WouldWear(looked_) ? 80 : 0;
    if (one.name.ends_with("Button_Upgrade")) return wears && tried < 12 ? 70 : 0;
  }
  if (tried > (memory.pays ? 12 : one.badge ? 2 : 0)) return 0;
  const auto piece = PieceOf(one);
  if (piece && (one.name.starts_with("1Char") || one.name.starts_with("Fiche"))) {
    return piece->IsWear() ? 75 : WouldWear(piece) ? 85 : one.badge ? 20 : 0;
  }
  if (one.badge) return 90 + one.badge;
  if (one.price > 0) return 60;
  // A letter may have come just when it pressed last: who follows a red badge tries once more what has paid before.
  const bool led = memory.paid && badge_.second == 2 && tried == 0;
  const bool again = led || memory.pays || memory.begins ||
                     (memory.day != memory_.day && Sum(uint64_t(memory_.day), one.name) % 3 == 0);
  return !known ? 50 : again ? 30 : 0;
}

void MenuPlayer::Settle() {
  for (int frames = 0; frames < 600 && (Open(WindowID_Mask) || EventSystem::Get().Resting()); ++frames) play_.Frames(1);
}

bool MenuPlayer::SeeFilm() {
  constexpr int kRests = 200;  // nobody shows two within three seconds
  if (!Eyes::EndFilm(true)) return false;
  play_.Frames(kRests);  // what it was seen for comes, too
  return Settle(), true;
}

bool MenuPlayer::CheckRun() {
  if (!InRun()) return false;
  // Behind a curtain the menu may be made anew.
  if (!play_.Until(600, [] { return Open(WindowID_Battle) || !Open(WindowID_BattleLoad); }) || !InRun()) return false;
  --runs;
  if (!onRun || !onRun()) Odd("a run that goes no further");
  Settle();
  tried_.clear(), asked_.clear();  // there is something new everywhere
  return true;
}

void MenuPlayer::Press(const Button& one) {
  if (onPress) onPress(one);
  const std::string name = one.name, text = one.text;
  const bool home = IsHome(one);
  const Purse before = Purse::Now();
  const uint64_t screen = Screenful(), tips = Tips();
  Ref<Object> where = &one.button->GetObject();
  if (home && !one.badge && !memory_.buttons.contains(Kind(one))) --curious_;
  if (home) ++asked_[badge_ = {name, one.badge}];
  const std::string kind = Kind(one);
  const bool knew = memory_.buttons.contains(kind);
  Memory::Known& known = memory_.buttons[kind];
  struct Ear : Live {
    bool heard = false;
  };
  const Own<Ear> ear = MakeOwn<Ear>();
  const bool listens = !one.button->onClick.Empty();
  if (listens) one.button->onClick.Add({ear.get(), [heard = &ear->heard] { *heard = true; }});
  if (auto piece = PieceOf(one)) looked_ = piece;
  known.day = memory_.day;
  ++tried_[name + text];
  if (!play_.Tap(one.button->GetObject())) return;  // something has come over it
  const Vec2 at = one.button->GetObject().GetRect()->WorldRect().Centre();
  bool answered = false;
  for (int frame = 0; frame < kPatience && !answered; frame += 4) {
    play_.Frames(4);
    const bool moved = where && (where->GetRect()->WorldRect().Centre() - at).Length() > 30;
    answered = moved || Screenful() != screen || Tips() != tips || Open(WindowID_Mask);
  }
  if (!answered) Odd("does nothing: " + name + " \"" + text + "\"", where.get());
  play_.Frames(70);  // nobody is faster, and a chest may still be about to burst
  Settle();
  SeeFilm();
  if (CheckRun()) {
    known.begins = true;
    return;
  }
  // Something has opened in that very moment, and the press was lost: it tells nothing about the button.
  if (listens && !ear->heard && lost_.insert(name + text).second) {
    --tried_[name + text];
    if (!knew) memory_.buttons.erase(kind);
    return;
  }
  const Purse now = Purse::Now();
  known.pays = now.things != before.things || now.gold > before.gold || now.diamonds > before.diamonds;
  known.paid = known.paid || known.pays;
  const bool gained = known.pays || now.keys > before.keys;
  if (gained) asked_[badge_] = 0;  // it was worth the way
  if (now.gold < before.gold) paid += before.gold - now.gold;
  if (now.gold < before.gold || now.diamonds < before.diamonds) {
    gained ? void(++bought) : Odd("money for nothing: " + name + " \"" + text + "\"", where.get());
  }
}

// The list that lies in front, as far as a thumb goes. Half of it may be covered.
bool MenuPlayer::Scroll() {
  constexpr int kMost = 30;
  if (scrolled_ >= kMost) return false;
  for (ScrollRect* found : GameNode::m_Root->GetAllBelow<ScrollRect>(Object::Which::OnlyActive)) {
    Ref<ScrollRect> one = found;
    if (!one->Active() || !one->vertical || !one->content || one->VerticalPosition() < 0.02f) continue;
    const Rect rect = one->GetObject().GetRect()->WorldRect();
    const float before = one->VerticalPosition();
    for (float part : {0.5f, 0.7f, 0.85f, 0.3f, 0.2f}) {
      const Vec2 from{rect.Centre().x, rect.y + part * rect.height};
      Graphic* top = EventSystem::Get().Topmost(from / Screen::Get().UnitsPerPixel());
      if (from.x < 0 || from.x > float(Screen::Get().Width()) * Screen::Get().UnitsPerPixel() || !top ||
          (&top->GetObject() != &one->GetObject() && !top->GetObject().IsBelow(one->GetObject())))
        continue;
      play_.Slide(from, from + Vec2{0, 0.45f * rect.height}, 10);
      play_.Frames(40);
      ++scrolled_;
      if (one && std::fabs(one->VerticalPosition() - before) > 0.001f) return true;
      break;
    }
  }
  return false;
}

bool MenuPlayer::Step(bool homewards) {
  Settle();
  if (SeeFilm()) return true;
  if (CheckRun()) return true;
  if (GuideManager::Get().Guides() && GuideManager::Get().PointsAt()) {
    play_.FollowHand();
    if (GuideManager::Get().Guides() && GuideManager::Get().PointsAt())
      Odd("a hand that never goes", GuideManager::Get().PointsAt());
    return true;
  }
  std::vector<Button> all = Eyes::Look();
  if (all.empty()) {
    constexpr int kBored = 600;
    play_.Frames(10);
    if ((quiet_ += 10) % kBored == 0) Odd("nothing can be pressed:" + Eyes::Windows());
    return quiet_ < 5 * kBored;
  }
  quiet_ = 0;
  const std::string place = Eyes::Windows() + "/" + std::to_string(Page());
  if (std::exchange(place_, place) != place) scrolled_ = 0;
  std::ranges::shuffle(all, chance_);
  for (const Button& one : all) {  // a badge that comes back is a new one: the wheel turns for nothing again and again
    if (!one.badge && gone_.insert(one.name).second)
      std::erase_if(asked_, [&](auto& it) { return it.first.first == one.name; });
  }
  onMain_ = AtHome();
  const Button* best = nullptr;
  int wish = 0;
  for (const Button& one : all) {
    if (int much = homewards ? 0 : Wish(one); much > wish) best = &one, wish = much;
  }
  if (best && wish > kLeaves) return Press(*best), true;
  if (onMain_) return false;
  if (!homewards && Scroll()) return true;
  if (best) return Press(*best), true;
  if (Eyes::Windows().empty()) return play_.Tap("Button_2/child/child/Button"), play_.Frames(60), true;
  // Out of it: by its cross, else by whatever is there.
  for (bool any : {false, true}) {
    for (const Button& one : all) {
      if (IsHome(one) || one.name.starts_with("Currency") || (!any && !one.closes)) continue;
      if (play_.Tap(one.button->GetObject())) return play_.Frames(30), true;
    }
  }
  return play_.Frames(10), true;
}

bool MenuPlayer::GoHome() {
  constexpr int kMost = 80;
  for (int steps = 0; steps < kMost; ++steps) {
    if (AtHome()) return true;
    if (Stops()) return true;
    Step(true);
  }
  Odd("no way home from" + Eyes::Windows());
  return false;
}

bool MenuPlayer::LookAround() {
  constexpr int kMost = 1000;
  tried_.clear(), asked_.clear(), lost_.clear(), gone_.clear();
  curious_ = 3;
  int steps = 0;
  while (steps < kMost && !Stops() && Step(false)) ++steps;
  if (Stops()) return true;
  if (steps == kMost) Odd("never comes to an end, now at" + Eyes::Windows());
  if (!GoHome()) return false;
  play_.Frames(240);  // what flies has landed
  if (AtHome()) CheckBadges();
  return true;
}

// Where a badge has led it twice, and is still there: it follows it as far as it goes.
void MenuPlayer::CheckBadges() {
  constexpr int kDeep = 4;
  auto red = [](const std::vector<Button>& all, auto&& fits) {
    return std::ranges::find_if(all, [&](const Button& one) { return one.badge == 2 && one.lit && fits(one); });
  };
  std::vector<std::string> names;
  for (const Button& one : Eyes::Look()) {
    if (IsHome(one) && one.badge == 2 && asked_[{one.name, one.badge}] >= kAsks) names.push_back(one.name);
  }
  for (const std::string& name : names) {
    std::string way;
    std::vector<Button> all = Eyes::Look();
    auto next = red(all, [&](const Button& one) { return one.name == name; });
    for (int deep = 0; deep < kDeep && next != all.end(); ++deep) {
      way = next->name + " \"" + next->text + "\"";
      const Object* place = next->place;
      if (!play_.Tap(next->button->GetObject())) break;
      play_.Frames(60);
      Settle();
      if (SeeFilm() || InRun()) break;
      all = Eyes::Look();
      next = red(all, [&](const Button& one) { return !IsHome(one) && one.place != place; });
    }
    // Three equal pieces wait there until their fusion can be paid.
    if (!way.starts_with("EquipCombineUIPanel")) Odd("a badge that stays: " + name + ", in the end " + way);
    GoHome();
  }
}

// The furthest chapter that is open, whichever it has looked at.
bool MenuPlayer::Play() {
  constexpr int kChapters = 6;
  auto grey = [] {
    const auto all = Eyes::Look();
    return std::ranges::any_of(all, [](auto& one) { return one.name.ends_with("/Play") && !one.lit; });
  };
  if (!GoHome() || Stops()) return false;
  for (int turn = 0; turn < kChapters && !grey(); ++turn) play_.Tap("ButtonCtrl_Right"), play_.Frames(20);
  for (int turn = 0; turn < kChapters && grey(); ++turn) play_.Tap("ButtonCtrl_Left"), play_.Frames(20);
  for (int tries = 0, left = runs; tries < 3; ++tries) {  // a letter may come just then
    if (play_.BeginRun()) return CheckRun();
    if (!GoHome() || runs < left) return runs < left;  // it had begun all the same
  }
  return Odd("no way to play:" + Eyes::Windows()), false;
}
