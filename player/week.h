// Somebody's life with the game, from the film on: several sittings a day with hours between them, in which the phone
// is put away at any moment, the game killed and started again, the language changed, and now and then somebody presses
// at random. It plays runs by the stick (player.h) and does all else by touches (menu_player.h).
//
//   Life life(content, folder, 7);
//   life.onOdd = [](const Life::Odd& odd) { … };
//   while (life.day < 7) std::printf("%s\n", life.LiveDay().c_str());
#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <random>
#include <set>
#include <string>

#include "core/error_reports.h"
#include "player/menu_player.h"
#include "player/phone.h"
#include "player/player.h"
#include "player/reader.h"

class Life {
 public:
  // What would astonish a player: one text for one cause, as far as words go.
  struct Odd {
    int day;
    std::string what;
    Driver& play;
    const engine::Object* where;  // or none
  };

  // At a game server that the settings in both of its folders name.
  struct Account {
    std::string user;                                   // none: it plays without one
    std::string otherPhone;                             // folder of the one that it uses for an hour, on day 3
    std::function<void(int64_t seconds)> time;          // since 1970: one clock for all
    std::function<void(int rooms, int level)> reached;  // what a server counts of all that it is told
  };

  Life(const std::string& content, const std::string& folder, unsigned seed, Account account = {});
  ~Life();

  std::function<void(const Odd&)> onOdd;
  std::function<void(const std::string& deed)> onDeed;  // for who looks for the reason
  std::function<void(Driver& play)> onFrame;            // for who looks on
  int day = 1;
  bool calm = false;  // nothing befalls its phone
  int sittings = 3;   // a day
  int runs = 4;       // at most in each, beside those that other buttons begin

  std::string LiveDay();  // how it went, as a line

 private:
  struct Day {
    int runs = 0, won = 0, bought = 0, monsters = 0, bosses = 0;
    int64_t earned = 0, spent = 0, diamondsEarned = 0, diamondsSpent = 0;
    std::string found;
  };
  int Chance(int below) { return int(chance_() % unsigned(below)); }
  void Tell(std::string what, const engine::Object* where = nullptr);
  void Did(const std::string& deed) const {
    if (onDeed) onDeed(deed);
  }
  void Started(Driver& play);
  void Frame();
  void TellTime();  // the server has the same clock
  void Count();
  void Watch();
  bool PlayRun();
  bool Arrive();  // in the menu, after a start
  void Sit();
  void Befall();
  void PutAway(int64_t seconds);
  void StartAnew(bool killed);
  void Close();
  void SignIn();
  void TellServer();  // all that it has not heard yet
  void UseOtherPhone();
  void ChangeLanguage();
  void PressAtRandom();

  const std::string folder_;
  const Account account_;
  std::minstd_rand chance_;
  int listener_ = 0;
  std::deque<std::string> said_;  // what the game has logged last
  int64_t now_ = 0, gone_ = 0;    // the clock, and what it is ahead of the driver's; in ticks
  int64_t gold_ = -1, diamonds_ = -1;
  int frame_ = 0, away_ = 0, kill_ = 0;  // when the phone is put away next, and when the game is killed; 0: not soon
  bool still_ = false;                   // nobody looks: something else has the phone
  std::set<int> met_;
  std::set<uint64_t> outside_;  // who has left a room, by their objects
  Day today_;
  MenuPlayer::Memory memory_;
  Reader reader_;
  std::optional<core::CaughtReports> reports_;
  std::unique_ptr<TestPlayer> hero_;
  std::unique_ptr<MenuPlayer> menu_;
  TestPhone phone_;  // the last one: its start needs the others
};
