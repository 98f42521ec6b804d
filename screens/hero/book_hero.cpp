/*
 * Fills the hero's detail window from the id that the book left in BookManager. OnOpen finds the
 * row and sets what needs no translation, along with the ratings; OnLanguageChange follows the
 * row's ids into the other tables and writes the texts. It depends on row_, so it does nothing
 * until OnOpen has found one. The tabs merely show one of four pages that are already filled.
 */
#include "screens/hero/book_hero.h"

#include "core/debugger.h"
#include "core/report.h"
#include "engine/numbers.h"
#include "media/language_manager.h"
#include "media/sprite_manager.h"
#include "screens/equip/ways.h"
#include "screens/hero/book.h"
#include "tables/registry.h"
#include "ui/rows.h"

using namespace engine;

namespace {
std::string Words(const std::string& id) { return id.empty() ? "" : LanguageManager::Get().GetLanguageByTID(id); }
}  // namespace

void BookUIAttr::Init(const char* attr, int abilityTotal, int ability) {
  Text_Attr->Set(attr);
  // Divided as floats, since whole numbers would drop the part: 15 of 20 fills 0.75.
  Marks->SetFillAmount(float(ability) / float(abilityTotal));
}

void BookAbilityIntro::Init(int skill, int level) {
  const LanguageManager& words = LanguageManager::Get();
  Icon->SetSprite(SpriteManager::GetSkillIconByID(skill));
  Text_Name->SetText(words.GetSkillName(skill));
  Text_Info->SetText(words.GetSkillContent(skill));
  Text_Unlock->Set("技能解锁条件", level);
}

void BookHeroDetailUICtrl::OnOpen() {
  const auto* shared = BookManager::Instance();
  // Without a manager the id is 0, and the lookup below decides whether there is such a row.
  int id = shared ? shared->detailID : 0;
  row_ = Tables().Hero_detail().GetBeanById(id);
  // row_ is null from here on, which also keeps OnLanguageChange from reading it.
  if (!row_) return (void)core::Reported("BookHeroDetail", "there is no detail {0}", id);
  Icon->SetSprite(SpriteManager::GetBookUI("unlock_" + row_->Icon));
  Hero->InitWeapon(row_->ID);
  const std::pair<const char*, int> ratings[] = {
      {"Dps", row_->Dps}, {"Def", row_->Def}, {"Cot", row_->Cot}, {"Dex", row_->Dex}, {"Sup", row_->Sup}};
  constexpr int kMost = 20;
  FillRows<BookUIAttr>(*copyattr, std::size(ratings),
                       [&](size_t i, BookUIAttr& line) { line.Init(ratings[i].first, kMost, ratings[i].second); });
  mTabs->Choose(0);
}

void BookHeroDetailUICtrl::OnLanguageChange() {
  if (!row_) return;
  if (const auto* intro = Tables().Hero_BaseIntro().GetBeanById(row_->BaseIntroID)) {
    Text_Name->SetText(Words(intro->Name));
    // The first of a pair is the key of the line's wording, the second the value put into it.
    // Numbers go through ToText, as they have no text id.
    const std::pair<const char*, std::string> lines[] = {
        {"Text_heroRole", Words(intro->Role)},      {"Text_heroIdentity", Words(intro->Identity)},
        {"Text_heroNative", Words(intro->Native)},  {"Text_heroKelvorn", Words(intro->Kelvorn)},
        {"Text_heroWeapon", Words(intro->Weapon)},  {"Text_heroHeight", ToText(intro->Height)},
        {"Text_heroWeight", ToText(intro->Weight)}, {"Text_heroSpeed", ToText(intro->Speed)}};
    FillRows<Label>(*copyline, std::size(lines),
                    [&](size_t i, Label& line) { line.Set(lines[i].first, lines[i].second); });
  }
  if (const auto* skills = Tables().Hero_AbilityIntro().GetBeanById(row_->AbilityIntroID)) {
    // Skills and levels are paired by index, so the shorter list sets the count: five skills with
    // four levels give four rows.
    size_t count = std::min(skills->Skills.size(), skills->UnlockLevel.size());
    FillRows<BookAbilityIntro>(*copyability, count, [&](size_t i, BookAbilityIntro& skill) {
      skill.Init(skills->Skills[i], skills->UnlockLevel[i]);
    });
  }
  const auto* story = Tables().Hero_BackgroundIntro().GetBeanById(row_->BackgroundID);
  // A hero without a story gets an empty text, so that the story of the one before does not stay.
  Text_BackGroundIntro->SetText(story ? Words(story->IntroId) : "");
  if (const auto* ways = Tables().Hero_AcquireIntro().GetBeanById(row_->AcquireID)) {
    size_t count = std::min(ways->Type.size(), ways->Way.size());
    FillRows<BookAcquireButton>(*copyway, count, [&](size_t i, BookAcquireButton& way) {
      way.Init(i, Words(ways->Way[i]), HeroWay(ways->Type[i]));
    });
  }
}

void BookHeroDetailUICtrl::UpdateBookButtons(int tab) {
  constexpr const char* kTraces[] = {"初始化 基本详情", "初始化  能力详情", "初始化   传闻详情", "初始化   来源详情"};
  Debugger::LogError(kTraces[tab]);
  // The order is that of the tabs, and tab must be 0 to 3. Lists are switched by the parent of
  // their template, which takes the rows along.
  Object* pages[] = {copyline->Parent(), copyability->Parent(), &Text_BackGroundIntro->GetObject(), copyway->Parent()};
  for (int i = 0; i < int(std::size(pages)); ++i) pages[i]->SetActive(i == tab);
}
