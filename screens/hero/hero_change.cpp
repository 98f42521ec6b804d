/*
 * Runs the window in which a hero is picked, unlocked or sent into a run. InitHero is the hub: it
 * notes the id that is looked at, and the redraws after it read that hero through Hero(), so the
 * id has to be set first. A click on an icon leads there, and so do opening the window and a
 * successful unlock. An unlocked hero becomes the chosen one at once, a locked one is only looked
 * at. Go then either unlocks it or starts the run.
 */
#include "screens/hero/hero_change.h"

#include "battle/battle_hub.h"
#include "battle/play_battle.h"
#include "core/notify_const.h"
#include "core/run_doors.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "engine/resources.h"
#include "engine/state_machine.h"
#include "media/sprite_manager.h"
#include "save/growth.h"
#include "save/purse.h"
#include "save/stage.h"
#include "save/wanted.h"
#include "screens/guide/guide_manager.h"
#include "screens/hero/hero_manager.h"
#include "screens/main/purse.h"
#include "tables/heroes.h"
#include "tables/registry.h"
#include "ui/grid.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::HeroOne, LocalSave::Refusal;
using Vyx::Util::Utils::FormatString;

namespace {

constexpr float kUnknown = 0.84f;  // so dark is who has not come yet
constexpr float kIcon = 82;        // from one hero of the row to the next
constexpr Colour kLooked{1, 1, 1, 1}, kChosen = Colour::Hex(0xffd35c);

LocalSave::HeroData& Heroes() { return LocalSave::mHeroData(); }
std::string Say(std::string_view id) { return LanguageManager::Get().GetLanguageByTID(id); }

// The red number, its clearing and the payment all ask for this price, so they agree on what is
// enough.
LocalSave::Drops RunPrice() { return {LocalSave::Keys(GameLogic::KeysForRun())}; }

bool IsReady(const HeroOne& hero) { return LocalSave::CanUnlockHero(hero.heroID) == Refusal::None; }

// The id of the words that say how it comes.
std::string WayOf(const HeroOne& hero) {
  // Being ready wins over the way it comes. Heroes that come by chapters have an id each, such as
  // "3解锁条件" for hero 3; the others share one.
  if (IsReady(hero)) return "解锁";
  return hero.heroGetWay == HeroOne::kByChapters ? ToText(hero.heroID) + "解锁条件" : "活动产出";
}

// Each refusal but Event gets the tip about the level; None says nothing.
void Tell(Refusal why) {
  if (why == Refusal::Event)
    TipsUIManager::Get().Show(ETips::Tips_HeroUnlockByActive);
  else if (why != Refusal::None)
    TipsUIManager::Get().Show(ETips::Tips_HeroUnlockByLevel);
}

void Wear(ButtonCtrl& button, const char* sprite) {
  button.Get<Image>()->SetSprite(ResourceManager::GetSprite("ui", sprite));
}

}  // namespace

// --- its parts ---

void HeroStars::Show(int level) {
  // Of five stars, level 3 lights the first three. Level 6 fails the first test for each star, so
  // all go dark.
  if (level <= 0) return;
  auto& stars = GetObject().Children();
  for (size_t i = 0; i < stars.size(); ++i) stars[i]->SetActive(level <= int(stars.size()) && int(i) < level);
}

void heroIcon::Init(int hero) {
  heroid = hero;
  Image_HeroIcon->SetSprite(SpriteManager::GetHeroIcon(hero));
  Wear(*ButtonCtrl_Icon, hero % 2 ? "tile_orange" : "tile_red");
  ButtonCtrl_Icon->onClick = {this, [this] { onclikHeroIcon(heroid); }};
  HeroUnlock();
}
// Three looks: unlocked has its colours and its level, ready has colours but no level, and the
// rest, an unknown id too, is masked and grey.
void heroIcon::HeroUnlock() {
  const HeroOne* hero = Heroes().GetHero(heroid);
  bool unlock = hero && hero->unlock, ready = hero && IsReady(*hero);
  Transform_HeroIconMask->SetActive(!unlock && !ready);
  Text_Level->GetObject().SetActive(unlock);
  if (hero) Text_Level->Set("hero_level", hero->currentLevel);
  auto grey = unlock || ready ? nullptr : Resources::Get().Load<Material>("UIMaterial/GrayMaterial");
  for (Image* part : {ButtonCtrl_Icon->Get<Image>(), Image_HeroIcon.get()}) part->SetMaterial(grey);
}
// Looked at and chosen can be two different icons: a locked hero can be looked at while the chosen
// one keeps its mark.
void heroIcon::ShowHighIcon(int hero) {
  bool looked = hero == heroid, chosen = Heroes().currentHeroId == heroid;
  Image_Highligh->GetObject().SetActive(looked);
  Image_Highligh->SetColour(chosen ? kChosen : kLooked);
  Chosen->SetActive(chosen);
  const HeroOne* one = Heroes().GetHero(heroid);
  mRedNode->SetType(RedNodeType::eRedEmpty);
  mRedNode->SetValue(one && IsReady(*one) && !looked);  // then the button below has it
  if (looked) GetObject().SetLast();
  // UpdateIcons calls this for all icons each time, so only one whose state has changed springs.
  if (std::exchange(looked_, looked) != looked) Spring(0, GetObject().LocalScale().x);
}
// A spring that still runs is ended first, or two would set the scale at once.
void heroIcon::Spring(float after, float from) {
  if (springs_) springs_->Kill();
  if (after > 0) GetObject().SetActive(false);
  Tween grows = Pop(GetObject(), from, looked_ ? 1.1f : 1, 0.16f).Ease(Ease::OutBack);
  springs_ = &Sequence::Make(this).Unscaled().Wait(after).Append(std::move(grows));
}

// The words are fetched at the click, so this one handler serves whatever skill Init sets later.
// For a locked skill the level that brings it is put into the name.
void HeroSkillOne::Created() {
  ButtonCtrl_Click->onClick = {
      this, [this] {
        std::string name = Say(FormatString("技能名称{0}", skillID_));
        if (!unlock_) {
          name = LanguageManager::Get().GetLanguageByTID("hero_skill_at", {name, ToText(unlockLevel_)});
        }
        mInfoCtrl->Init(GetObject(), name, Say(FormatString("技能描述{0}", skillID_)));
      }};
}
void HeroSkillOne::Init(int skillid, bool isunlock, int unlockLevel) {
  skillID_ = skillid, unlock_ = isunlock, unlockLevel_ = unlockLevel;
  Image_SkillIcon->SetSprite(SpriteManager::GetHeroSkillIcon(skillid));
  maskLock->SetActive(!isunlock);
  Text_Level->Set("hero_level", unlockLevel);
}

// --- the window ---

const HeroOne& HeroChangeUICtrl::Hero() const {
  // An id without a hero, such as the 0 before the first InitHero, falls back to the current one,
  // so callers need no check.
  const HeroOne* hero = Heroes().GetHero(currentSelectid_);
  return hero ? *hero : Heroes().Current();
}

void HeroChangeUICtrl::OnInit() {
  if (auto* shared = HeroIntensifyManger::Instance()) {
    shared->updateHeroModelPos = {this, &HeroChangeUICtrl::UpdateHeroModelPos};
    shared->updateHeroAttr = {this, &HeroChangeUICtrl::Refresh};
  }
  // These three are only patterns to clone from; the clones are switched on one by one.
  copyicon->SetActive(false);
  copyway->SetActive(false);
  copyskill->SetActive(false);
  Button_Go->onClick = {this, &HeroChangeUICtrl::Go};
  Button_Intensify->onClick = {this, [] { WindowUI::ShowWindow(WindowID_HeroIntensify); }};
  mKeyCtrl->SetCurrencyType(TableTool::Key);
  InitHeroBag();
}

void HeroChangeUICtrl::OnOpen() {
  mInfoCtrl->Show(false);
  InitHero(Heroes().Current().heroID);
  // The icons are drawn again only if this call reports true.
  if (LocalSave::JoinHero()) UpdateIcons();
  UpdateHeroModelPos(true);
  // Comes last, as it replaces the springs that InitHero has started. The first icon waits 0.16 s,
  // the fifth 0.24 s.
  for (size_t i = 0; i < heroIconsList_.size(); ++i) heroIconsList_[i]->Spring(0.16f + 0.02f * float(i), 0.5f);
}

void HeroChangeUICtrl::OnClose() {
  if (auto* shared = HeroIntensifyManger::Instance()) shared->updateHeroModel();
}

// Keys can be had in front of it. Whoever pays for the run has enough until it begins.
void HeroChangeUICtrl::OnHandleNotification(const Notification& note) {
  if (note == NotifyConst::PUB_UI_UPDATE_CURRENCY && LocalSave::Missing(RunPrice()).empty())
    mKeyCtrl->SetTextRed(false);
}

// --- the row of heroes ---

void HeroChangeUICtrl::InitHeroBag() {
  // Centres the row: five heroes start at -164 and end at 164.
  float x = -kIcon * float(Heroes().Getcount() - 1) / 2;
  for (auto& [id, hero] : Heroes().mList) {
    Object& made = Clone(*copyicon, Icons.get());
    made.name = "Hero" + ToText(id);
    // Places this icon at x and moves x on for the next one.
    made.GetRect()->SetAnchoredPosition({std::exchange(x, x + kIcon), 0});
    made.SetActive(true);
    heroIcon& icon = *made.Get<heroIcon>();
    icon.onclikHeroIcon = {this, &HeroChangeUICtrl::InitHero};
    icon.Init(id);
    heroIconsList_.push_back(&icon);
  }
}

void HeroChangeUICtrl::UpdateIcons() {
  for (auto& icon : heroIconsList_) {
    icon->HeroUnlock();
    icon->ShowHighIcon(currentSelectid_);
  }
  // The brackets depend on who is unlocked, so they are made anew with the icons.
  InitWays();
}

// Neighbours that come the same way share a bracket; who comes alone says it on the stage.
void HeroChangeUICtrl::InitWays() {
  // The brackets of the last time go; copyway is spared because the new ones are cloned from it.
  for (auto& child : Ways->Children()) {
    if (child.get() != copyway.get()) Destroy(child.get());
  }
  // Empty for an unlocked hero and for an index past the end; such a run gets no bracket.
  auto way = [this](size_t i) {
    const HeroOne* hero = i < heroIconsList_.size() ? Heroes().GetHero(heroIconsList_[i]->heroid) : nullptr;
    return hero && !hero->unlock ? Say(WayOf(*hero)) : "";
  };
  auto place = [this](size_t i) { return (float(i) - float(heroIconsList_.size() - 1) / 2) * kIcon; };
  // Goes from run to run of equal words. If of four heroes only the second and third share theirs,
  // first is 1 and next is 3: the bracket stands at 0, midway between -41 and 41, and is 2 * 82 -
  // 14 = 150 wide. next is at least first + 1, so the loop ends.
  for (size_t first = 0, next; first < heroIconsList_.size(); first = next) {
    std::string words = way(first);
    for (next = first + 1; next < heroIconsList_.size() && way(next) == words;) ++next;
    if (words.empty() || next - first < 2) continue;
    Object& bracket = Clone(*copyway, Ways.get());
    bracket.GetRect()->SetAnchoredPosition({(place(first) + place(next - 1)) / 2, 0});
    bracket.GetRect()->SetSize({float(next - first) * kIcon - 14, bracket.GetRect()->Height()});
    bracket.FindDeep("Text")->Get<Label>()->Set(WayOf(*Heroes().GetHero(heroIconsList_[first]->heroid)));
    bracket.SetActive(true);
  }
}

// --- the hero that is looked at ---

// Who can go is chosen with it.
void HeroChangeUICtrl::InitHero(int heroid) {
  // An unknown id changes nothing.
  if (!Heroes().GetHero(heroid)) return;
  currentSelectid_ = heroid;
  const HeroOne& hero = Hero();
  // Has to come before UpdateIcons, which marks the chosen icon by currentHeroId.
  if (hero.unlock && Heroes().currentHeroId != heroid) Heroes().SetSelectHero(heroid);
  if (auto* shared = HeroIntensifyManger::Instance()) shared->SetCurrent(heroid);
  UpdateIcons();
  // Goes before SetInk: if another body has to come, SetInk then only notes the ink, and the
  // former body is not tinted on its way out.
  mHeroCtrl->InitWeapon(heroid);
  mHeroCtrl->SetInk(hero.unlock || IsReady(hero) ? 0 : kUnknown);
  Stars->Show(hero.heroStarLevel);
  InitHeroSkill();
  ShowNumbers();
  ShowButtons();
}

// For the same hero after a raise, so no body is asked for again.
void HeroChangeUICtrl::Refresh() {
  UpdateIcons();
  InitHeroSkill();
  ShowNumbers();
  ShowButtons();
  mHeroCtrl->Flash();
  mHeroCtrl->Cheer();
}

void HeroChangeUICtrl::InitHeroSkill() {
  const HeroOne& hero = Hero();
  auto* row = Tables().Hero_hero().GetBeanById(hero.heroID);
  // A skill needs both its id and its level, so the shorter list counts; without a row there are
  // none.
  size_t count = row ? std::min(row->Skills.size(), row->SkillsUnlock.size()) : 0;
  // Clones are kept and used again. A hero with fewer skills hides the rest, so the row only
  // grows.
  while (skills_.size() < count) {
    auto* made = Clone(*copyskill, Skills.get()).Get<HeroSkillOne>();
    made->GetObject().name = "Skill" + ToText(skills_.size());
    // Not among the skill's Fields, so it is handed over here; its click needs it.
    made->mInfoCtrl = mInfoCtrl;
    skills_.push_back(made);
  }
  // A hero that is ready already shows the skills of its level as open.
  const bool joins = hero.unlock || IsReady(hero);
  for (size_t i = 0; i < skills_.size(); ++i) {
    skills_[i]->GetObject().SetActive(i < count);
    if (i < count) {
      skills_[i]->Init(row->Skills[i], joins && row->SkillsUnlock[i] <= hero.currentLevel, row->SkillsUnlock[i]);
    }
  }
}

void HeroChangeUICtrl::ShowNumbers() {
  const HeroOne& hero = Hero();
  Text_HeroName->Set(FormatString("HeroName_{0}", hero.heroID));
  Text_HeroLevel->Set("hero_level", hero.currentLevel);
  Text_HeroProgressLevel->SetText(FormatString("{0}/{1}", hero.currentLevel, hero.maxLevel));
  // The lower bound keeps a bit of the bar visible: level 1 of 50 would be 0.02 and shows as 0.06.
  // A maximum of 0 counts as 1, so nothing is divided by zero.
  mProgress->SetValue(std::clamp(float(hero.currentLevel) / float(std::max(hero.maxLevel, 1)), 0.06f, 1.f));
  // It brings these to what is worn and learned.
  Text_HeroAttack->SetText(FormatString("+{0}", hero.GetHeroShowAttck()));
  Text_HeroHp->SetText(FormatString("+{0}", hero.GetHeroShowHp()));
  Text_Power->SetText(FormatString("+{0}", hero.GetHeroPower()));
}

// Unlocked, ready or locked decides the look of nearly all here, and Go acts on the same flag.
void HeroChangeUICtrl::ShowButtons() {
  const HeroOne& hero = Hero();
  const bool ready = IsReady(hero);
  Ribbon->SetSprite(ResourceManager::GetSprite("ui", hero.unlock || ready ? "ribbon" : "ribbon_grey"));
  Button_Intensify->GetObject().SetActive(hero.unlock);
  mRedNode->SetType(RedNodeType::eRedEmpty);
  mRedNode->SetValue(LocalSave::CanRaiseHero(hero.heroID) == Refusal::None);
  Locked->SetActive(!hero.unlock && !ready);
  if (!hero.unlock) Text_Price->Set(WayOf(hero));
  mJoins->SetType(RedNodeType::eRedEmpty);
  mJoins->SetValue(ready);
  Wear(*Button_Go, hero.unlock ? "button_orange" : ready ? "button_green" : "button_grey");
  Text_Go->Set(hero.unlock ? "Text_Go" : "解锁");
  // Who comes from the wanted board has tries, and needs no keys.
  const bool wanted = GameLogic::Challenge();
  Boss->SetActive(hero.unlock && wanted);
  if (wanted) {
    mBoss->Show(LocalSave::mWanted().Hunted());
    Text_Boss->Set(FormatString("BossName_{0}", LocalSave::mWanted().Hunted()));
  }
  const int keys = GameLogic::KeysForRun();
  // Keys are shown only for a hero that can go, on a run that is no challenge and has a price.
  const bool costs = hero.unlock && !wanted && keys > 0;
  mKeyCtrl->GetObject().SetActive(costs);
  mKeyCtrl->SetValue(keys);
  mKeyCtrl->SetTextRed(!LocalSave::Missing(RunPrice()).empty());
  // The words move up when the price or the boss is shown. Boss has to be switched before this
  // line reads it.
  Text_Go->GetRect().SetAnchoredPosition({0, costs || Boss->ActiveSelf() ? 26.f : 8.f});
}

// With false the stage moves aside, shrinks and hides the skills. HeroIntensifyManger can call it
// too, through the callback set in OnInit.
void HeroChangeUICtrl::UpdateHeroModelPos(bool middle) {
  Skills->SetActive(middle);
  constexpr float kAside = 0.8f;  // of its size, or its wings would leave the screen
  if (moving_) moving_->Kill();
  moving_ = &Sequence::Make(this).Unscaled();
  // Both tweens start at 0, so move and scale run together.
  moving_->Insert(0, LocalMoveTo(*heroModelPos, middle ? Vec3{} : Vec3{200, 8, 0}, 0.2f).Ease(Ease::OutBack));
  moving_->Insert(0, ScaleTo(*heroModelPos, middle ? 1 : kAside, 0.2f));
}

// --- what is pressed ---

void HeroChangeUICtrl::Go() { Hero().unlock ? OnClickPlay() : Unlock(); }

// Only asks and tells while the hero is refused; the save changes in UnlockHero, and if that fails
// the window stays as it was.
void HeroChangeUICtrl::Unlock() {
  int id = currentSelectid_;
  Refusal why = LocalSave::CanUnlockHero(id);
  if (why != Refusal::None) {
    Sequence::Make(this).Unscaled().Append(ShakeTurn(*Locked->Find("Lock"), 0.4f, 16));
    return Tell(why);
  }
  if (!LocalSave::UnlockHero(id)) return;
  TipsUIManager::Get().Show(ETips::Tips_HeroUnlockScucced);
  // The hero counts as unlocked by now, so this also makes it the chosen one.
  InitHero(id);
  for (auto& icon : heroIconsList_) {
    // It was looked at before as well, so ShowHighIcon saw no change and started no spring.
    if (icon->heroid == id) icon->Spring(0, 0.3f);
  }
  mHeroCtrl->Cheer();
  WindowUI::SendNotification(NotifyConst::MainUI::EquipRedCountUpdate);
}

void HeroChangeUICtrl::RunOff() { Get<StateMachine>()->Play("Go"); }

// The window stays until the curtain has closed in front of it. Who has too few keys finds the offer in its place.
void HeroChangeUICtrl::OnClickPlay() {
  if (!GameLogic::CanPlayBattle()) return;
  GuideManager::Get().mChallenge.CurrentOver(2);
  // A challenge is begun without keys, so it never reaches Afford.
  if (GameLogic::Challenge()) {
    if (GameLogic::PlayYarrik_Main()) RunOff();
    return;
  }
  // The payment may go through after this window has closed; then the run still begins, only
  // without RunOff.
  Ref<HeroChangeUICtrl> there = this;
  Afford(RunPrice(), [there] {
    if (there && there->IsOpen()) there->RunOff();
    if (GameLogic::KeysForRun() > 0) WindowUI::SendNotification(NotifyConst::UI_Currency::UseCurrencyKey);
    GameLogic::PlayBattle_Main();
  });
  // Afford has opened the offer of keys, so this window makes room for it.
  if (WindowUI::IsWindowOpened(WindowID_KeyBuy)) CloseWindow();
}
