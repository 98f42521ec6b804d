// The challenges: a goal, a clock, and restrictions, all from the texts of an activity's row:
//
//   101:300 | 203      through all rooms within 300 seconds, without experience
//   102:90 | 206:0.5   alive for 90 seconds, and whoever stands still for half a second lays a bomb
#pragma once

#include "battle/challenge.h"
#include "battle/doors.h"
#include "core/ask.h"
#include "core/undo.h"
#include "engine/ui/text.h"
#include "modes/challenge/bomb_run.h"

class ChallengeModeBase : public battle::Challenge {
 public:
  void Init(const TableTool::Stage_Level_activity& row) override;
  void Start() override;
  void SetUIParent(engine::Object& parent) override { mParent_ = &parent; }
  std::vector<std::string> GetConditions() const override;

  void OnSuccess();  // the run is over, and won
  void OnFailure();

 protected:
  virtual void OnInit() {}
  virtual void OnStart() {}

  // --- a clock of whole seconds ---
  void StartClock(int seconds, bool alsoPaused = false);
  virtual void ShowTime() {}
  virtual void OnSecond() {}  // another one is over
  virtual void OnTimeUp() {}
  virtual bool ClockRests() const { return false; }

  virtual std::string GetRule() const;  // what else there is to know, in a line
  static std::string Say(const char* goal, const std::vector<int>& numbers = {});
  engine::Object* Parent() const { return mParent_.get(); }  // the display
  engine::Text* FindText(const char* path) const;            // of the display; none, and a report, without it
  int Number(size_t index) const;                            // of the goal's data
  std::string mData_;
  int alltime_ = 0, currenttime_ = 0;

 private:
  void Tick();

  std::vector<int> conditions_;
  bool failsAtHit_ = false, timeUp_ = false;
  engine::Ref<engine::Object> mParent_;
  engine::Own<BombRun> bombs_;
  core::Undo undo_;
};

// Makes them by their number.
class ChallengeModes : core::Answers<battle::Challenges> {
  engine::Own<battle::Challenge> Make(int mode) const override;
};
