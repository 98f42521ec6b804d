// Figures that stand in windows: the bodies of the battle, alive, in front of what is flat.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/clip_player.h"
#include "engine/object.h"
#include "engine/sequence.h"

class BodyMask;
namespace engine {
class Template;
}

// A body under its holder, which says how large it is and which way it looks. `palette`: the colours of its clan.
engine::Object& MakeFigure(const engine::Template& body, engine::Object& holder, const std::string& palette = {});
// The same for one that a template has put there.
void SettleFigure(engine::Object& body, const std::string& palette = {});

// The hero with its two pets, as long as what it is told stays the same. Who shows one writes `use="Kit/HeroFigure"`:
//
//   mHeroCtrl->InitWeapon(LocalSave::Equip_GetWeapon());       as it begins a run
//   mHeroCtrl->InitWeapon(1002);                               as that hero, with the weapon that is worn
//   mHeroCtrl->InitPet(0, LocalSave::Equip_GetPet(0));
class CharUIHeroCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> child;  // all figures: shown and hidden together
  std::vector<engine::Ref<engine::Object>> petsparent;
  engine::Ref<engine::ClipPlayer> Sparks;
  bool walks = false;  // who is replaced hops off to the left, and the next one in from the right
  engine::Ref<BodyMask> m_Body;

  void InitWeapon(int charid);
  void InitPet(int index, int petid);          // the icon of its item; 0: none
  void InitCloth(int clothid);                 // a body by its own number; 0: none
  void Show(bool value);                       // a second after it is asked for
  void Cheer();                                // jumps, with its weapon up
  void Flash();                                // white for a moment: it has grown
  void SetInk(float part, float seconds = 0);  // so dark: who is not known yet
  void SetShadow(engine::Colour colour);       // in one colour; without alpha as it is
  static std::string GetBodyString(const std::string& id);

  void Activated() override;
  void Fields(engine::Fields& f) { f(FIELDS(child, petsparent, Sparks, walks)); }

 private:
  struct Pet {
    int id = -1;
    bool there = true;  // what was asked for has come
    engine::Ref<engine::Object> body;
  };
  void LoadBody();
  void TakeBody(std::shared_ptr<engine::Template> made);
  void DropBody();
  void LoadPet(int index);
  void TakePet(int index, std::shared_ptr<engine::Template> made);

  int charid_ = -1, weaponid_ = -1, clothid_ = -1;
  bool there_ = true;
  std::array<Pet, 2> pets_;
  bool bChildShow_ = false;
  float ink_ = 0;
  engine::Colour shadow_{0, 0, 0, 0};
  engine::Ref<engine::Sequence> showing_;
};
