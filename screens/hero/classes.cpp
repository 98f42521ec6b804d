/*
 * Makes the classes of the hero screens known to the engine's registry in one call, so this unit
 * includes the headers that declare them.
 */
#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/hero/book.h"
#include "screens/hero/book_hero.h"
#include "screens/hero/char_cards.h"
#include "screens/hero/char_page.h"
#include "screens/hero/hero_attributes.h"
#include "screens/hero/hero_change.h"
#include "screens/hero/hero_figure.h"
#include "screens/hero/hero_intensify.h"
#include "screens/hero/hero_manager.h"
#include "screens/hero/hero_popups.h"
#include "screens/hero/super_skill_window.h"

// A new class of these screens needs its own line here and the include of its header above. This
// call only registers types: it makes no objects, opens no window and reads no save data.
void AddHeroScreens(engine::Classes& classes) {
  classes.Add<BookAbilityIntro>();
  classes.Add<BookEquipCtrl>();
  classes.Add<BookFamilies>();
  classes.Add<BookFamily>();
  classes.Add<BookHero>();
  classes.Add<BookHeroCtrl>();
  classes.Add<BookHeroDetailUICtrl>();
  classes.Add<BookManager>();
  classes.Add<BookPiece>();
  classes.Add<BookUIAttr>();
  classes.Add<BookUICtrl>();
  classes.Add<CharUICtrl>();
  classes.Add<CharUIHeroCtrl>();
  classes.Add<FicheUICtrl>();
  classes.Add<HeroAttributeUICtrl>();
  classes.Add<HeroChangeUICtrl>();
  classes.Add<heroIcon>();
  classes.Add<HeroIntensifyManger>();
  classes.Add<HeroIntensifyUICtrl>();
  classes.Add<HeroSkillOne>();
  classes.Add<HeroStars>();
  classes.Add<NewHeroUICtrl>();
  classes.Add<SkillUnlockUICtrl>();
  classes.Add<SuperSkill>();
  classes.Add<SuperSkillUICtrl>();
}
