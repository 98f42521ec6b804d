/*
 * Fills the windows that announce an unlocked skill and a new hero. Each reads its id from a
 * shared object as it opens, so the id has to be set before; without that object it is 0.
 */
#include "screens/hero/hero_popups.h"

#include "core/text.h"
#include "media/sprite_manager.h"
#include "save/add_log.h"
#include "screens/hero/hero_manager.h"

using namespace engine;
using Vyx::Util::Utils::FormatString;

void SkillUnlockUICtrl::OnOpen() {
  auto* shared = HeroIntensifyManger::Instance();
  int skill = shared ? shared->CurrentUnlockSikill : 0;
  SkillIcon->SetSprite(SpriteManager::GetHeroSkillIcon(skill));
  Text_SkillName->Set(FormatString("技能名称{0}", skill));
  Text_SkillInfo->Set(FormatString("技能描述{0}", skill));
}

void NewHeroUICtrl::OnInit() {
  Button_Close->onClick = Bound(this, [this] {
    if (Text_Continue->Active()) CloseWindow();
  });
}
void NewHeroUICtrl::OnOpen() {
  constexpr float kUntilSeen = 0.9f, kUntilContinue = 1.6f;
  AddLog* shared = AddLog::Instance();
  int hero = shared ? shared->currentShowHeroId : 0;
  Text_HeroName->Set(FormatString("HeroName_{0}", hero));
  Text_HeroInfo->Set(FormatString("HeroStory_{0}", hero));
  NewHero->InitWeapon(hero);
  Text_Continue->SetActive(false);
  // The second wait is only the rest, 1.6 - 0.9 = 0.7 seconds, so both constants count from the
  // opening. Until then Button_Close does nothing.
  Timeline()
      .Wait(kUntilSeen)
      .Call({this, [this] { NewHero->Cheer(); }})
      .Wait(kUntilContinue - kUntilSeen)
      .Call({this, [this] { Text_Continue->SetActive(true); }});
}
