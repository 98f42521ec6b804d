// Lives in the menu by touches alone, as somebody sensible does between two runs. It goes where a badge or a lit button
// leads, page by page, takes what can be taken, raises what can be paid, and comes home by the crosses. It knows no
// window: what a button is good for it learns by pressing it.
//
//   MenuPlayer player(play, memory, 7);
//   player.onRun = [&] { return hero.PlayOn(tell); };    a button has begun one
//   player.LookAround();                                 until nothing is left to do
//   player.Play();                                       PLAY, and Go among the heroes
//
// It is astonished by whatever a player would be: buttons that do nothing, badges that lead to nothing, money that goes
// for nothing, windows that cannot be left.
#pragma once

#include <functional>
#include <map>
#include <random>
#include <set>
#include <string>

#include "player/eyes.h"
#include "save/equips.h"

class Driver;

class MenuPlayer {
 public:
  // What it knows of the game; stays when the app is closed.
  struct Memory {
    struct Known {
      int day = -1;         // when it was last pressed
      bool pays = false;    // something came of it then
      bool paid = false;    // or ever before
      bool begins = false;  // a run
    };
    std::map<std::string, Known> buttons;
    int day = 0;
  };
  // What it owns. Things are counted by a sum that changes with every one of them.
  struct Purse {
    int64_t gold = 0, diamonds = 0, keys = 0;
    uint64_t things = 0;
    static Purse Now();
  };

  MenuPlayer(Driver& play, Memory& memory, unsigned seed) : play_(play), memory_(memory), chance_(seed) {}

  std::function<bool()> onRun;                                             // false: it got no further
  std::function<void(std::string what, const engine::Object* where)> odd;  // each time
  std::function<bool()> stop;                                              // the phone is wanted for something else
  std::function<void(const Eyes::Button& button)> onPress;

  int runs = 0;      // that it still wants to play today
  int bought = 0;    // times that something was paid for
  int64_t paid = 0;  // gold

  // From wherever it is, through all that waits, back to the quiet menu. False when it could not get there.
  bool LookAround();
  // To the quiet menu, without a look to the side.
  bool GoHome();
  // Begins a run and plays it.
  bool Play();

 private:
  using Button = Eyes::Button;
  int Chance(int below) { return int(chance_() % unsigned(below)); }
  bool Stops() const { return stop && stop(); }
  void Odd(std::string what, const engine::Object* where = nullptr) const {
    if (odd) odd(std::move(what), where);
  }
  static bool IsHome(const Button& one);  // on the page that runs begin on, or in the bar below
  static bool AtHome();
  int Wish(const Button& one);  // 0: none
  bool Step(bool homewards);    // false when there is nothing left to do
  void Press(const Button& one);
  bool Scroll();
  void Settle();
  bool SeeFilm();  // false when there is none
  void CheckBadges();
  bool CheckRun();

  Driver& play_;
  Memory& memory_;
  std::minstd_rand chance_;
  std::map<std::string, int> tried_;                  // in this look around
  std::set<std::string> lost_;                        // presses that never reached their button
  std::map<std::pair<std::string, int>, int> asked_;  // badges at home that it has followed
  std::set<std::string> gone_;                        // buttons that had no badge when it last saw them
  std::pair<std::string, int> badge_;                 // that it follows
  int curious_ = 0, scrolled_ = 0, quiet_ = 0;
  LocalSave::EquipRef looked_;  // the piece that it has pressed last
  std::string place_;           // that it looks at
  bool onMain_ = false;         // the page that runs begin on
};
