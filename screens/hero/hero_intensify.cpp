/*
 * Fills the window in which one hero is raised, and carries out the raise. OnOpen takes the hero
 * from HeroIntensifyManger, and InitHeroInfo writes the window from the save. A press runs Raise,
 * which changes the save, calls InitHeroInfo again and then lets three numbers count up from their
 * old values. Through the manager's callbacks it tells listeners that the hero has changed and
 * whether its figure should make room for the next skill. counting_ holds the running count, so
 * that a redraw can stop it.
 */
#include "screens/hero/hero_intensify.h"

#include "core/text.h"
#include "engine/numbers.h"
#include "media/sprite_manager.h"
#include "save/growth.h"
#include "screens/hero/hero_manager.h"
#include "tables/heroes.h"
#include "tables/registry.h"
#include "ui/grid.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::HeroOne, LocalSave::Refusal;
using Vyx::Util::Utils::FormatString;

namespace {

constexpr Colour kEnough{1, 1, 1, 1}, kTooFew = Colour::Hex(0xff6b7d);

// To what is worn and learned.
std::string Adds(int number) { return FormatString("+{0}", number); }

}  // namespace

void HeroIntensifyUICtrl::OnInit() { Button_Intensify->onClick = {this, &HeroIntensifyUICtrl::Raise}; }

void HeroIntensifyUICtrl::OnOpen() {
  if (auto* shared = HeroIntensifyManger::Instance()) currentHeroId_ = shared->currentIntensifyId();
  InitHeroInfo();
}
void HeroIntensifyUICtrl::OnClose() {
  if (auto* shared = HeroIntensifyManger::Instance()) shared->updateHeroModelPos(true);
}

void HeroIntensifyUICtrl::InitHeroInfo() {
  const HeroOne* hero = LocalSave::mHeroData().GetHero(currentHeroId_);
  if (!hero) return;
  // A count that still runs would go on writing its own numbers over the texts that are set below.
  if (counting_) counting_->Kill();
  bool highest = hero->currentLevel >= hero->maxLevel;
  // A copy, raised by one level only to ask what it would show; the saved hero stays as it is. At
  // the highest level it equals the hero, and the differences are left empty.
  HeroOne next = *hero;
  if (!highest) ++next.currentLevel;
  Text_HeroName->Set(FormatString("HeroName_{0}", hero->heroID));
  Text_HeroLevel->Set("hero_level", hero->currentLevel);
  const struct {
    Text &text, &more;
    int now, then;
  } numbers[] = {{*Text_HeroAttack, *Text_MoreAttack, hero->GetHeroShowAttck(), next.GetHeroShowAttck()},
                 {*Text_HeroHp, *Text_MoreHp, hero->GetHeroShowHp(), next.GetHeroShowHp()},
                 {*Text_Power, *Text_MorePower, hero->GetHeroPower(), next.GetHeroPower()}};
  for (auto& one : numbers) {
    one.text.SetText(Adds(one.now));
    // A count killed halfway may have left the text enlarged by its Pop.
    one.text.GetObject().SetLocalScale({1, 1, 1});
    one.more.SetText(highest ? "" : FormatString("+{0}", one.then - one.now));
    one.text.GetRect().SetAnchoredPosition({highest ? 184.f : 90.f, 0});  // at the edge, when nothing follows
  }
  Price->SetActive(!highest);
  if (!highest) {
    const TableTool::DropData stones = LocalSave::HeroRaisePrice(hero->heroID).at(0);
    int64_t owned = LocalSave::Owned(stones);
    Image_EngryStone->SetSprite(SpriteManager::GetEquip(stones.id));
    Text_IntensifyMatiera->SetText(FormatString("{0}/{1}", owned, stones.count));
    Text_IntensifyMatiera->SetColour(owned < stones.count ? kTooFew : kEnough);
  }
  Text_Intensify->Set(highest ? "满级" : "强化");
  Button_Intensify->SetGray(LocalSave::CanRaiseHero(hero->heroID) == Refusal::None);
  ShowNextSkill(*hero);
}

void HeroIntensifyUICtrl::ShowNextSkill(const HeroOne& hero) {
  auto* row = Tables().Hero_hero().GetBeanById(hero.heroID);
  int skill = 0, level = 0;
  for (size_t i = 0; row && i < std::min(row->Skills.size(), row->SkillsUnlock.size()); ++i) {
    int at = row->SkillsUnlock[i];
    // Keeps the lowest unlock level above the hero's own, whatever the order in the table. At
    // level 7 with unlocks at 5, 20 and 10, it passes over 5, takes 20, then replaces it with 10.
    if (at > hero.currentLevel && (!skill || at < level)) skill = row->Skills[i], level = at;
  }
  Next->SetActive(skill);
  if (auto* shared = HeroIntensifyManger::Instance()) shared->updateHeroModelPos(!skill);  // makes room for it
  if (!skill) return;
  Image_Skill->SetSprite(SpriteManager::GetHeroSkillIcon(skill));
  Text_Skill->Set(FormatString("技能名称{0}", skill));
  Text_SkillInfo->Set(FormatString("技能描述{0}", skill));
  Text_SkillLevel->Set("hero_level", level);
}

// A further press does not wait until the numbers have run up.
void HeroIntensifyUICtrl::Raise() {
  Refusal why = LocalSave::CanRaiseHero(currentHeroId_);
  if (why == Refusal::Highest) return TipsUIManager::Get().Show(ETips::Tips_Hero_ReachMaxLevel);
  if (why != Refusal::None) return TipsUIManager::Get().Show(ETips::Tips_EquipMaterialNotEnough);
  // `hero` refers to the save and is read again after the raise; `before` is a copy that keeps the
  // old numbers for the counts.
  const HeroOne &hero = *LocalSave::mHeroData().GetHero(currentHeroId_), before = hero;
  if (!LocalSave::RaiseHero(currentHeroId_)) return;
  if (auto* shared = HeroIntensifyManger::Instance()) shared->updateHeroAttr();
  // Has to come before the new sequence is made, since it kills whatever counting_ holds.
  InitHeroInfo();
  counting_ = &Sequence::Make(this).Unscaled();
  Count(*Text_HeroAttack, before.GetHeroShowAttck(), hero.GetHeroShowAttck());
  Count(*Text_HeroHp, before.GetHeroShowHp(), hero.GetHeroShowHp());
  Count(*Text_Power, before.GetHeroPower(), hero.GetHeroPower());
  CheckUnlockSkill(hero);
}

void HeroIntensifyUICtrl::Count(Text& text, int from, int to) {
  constexpr float kCounts = 0.35f;
  text.SetText(Adds(from));
  // Both are inserted at 0, so the three numbers count and shrink back together.
  counting_->Insert(0, CountTo(from, to, kCounts, [&text](int now) { text.SetText(Adds(now)); }));
  counting_->Insert(0, Pop(text.GetObject(), 1.3f, 1, kCounts));
}

void HeroIntensifyUICtrl::CheckUnlockSkill(const HeroOne& hero) {
  auto* shared = HeroIntensifyManger::Instance();
  int skill = hero.GetCurrentUnLockSkill();
  if (!skill || !shared) return;
  // Set before the window is shown, because SkillUnlockUICtrl reads it as it opens.
  shared->CurrentUnlockSikill = skill;
  WindowUI::ShowWindow(WindowID_SKillUnlock);
}
