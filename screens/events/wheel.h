// A wheel of fortune with six slots. Who owns it says what they hold and hears what was won; the wheel itself gives it.
//
//   mTurnCtrl->TurnEnd = {this, &EventFirstGoldUICtrl::End};
//   mTurnCtrl->InitGood(parseTurnList(row->GoldTurn, qualities));
//   mTurnCtrl->Init();                                              it spins
//
// It turns by frames and in real time, for its window pauses the run. A hero with spins to spare spins again.
#pragma once

#include <array>

#include "battle/battle_module_data.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "tables/drops.h"
#include "ui/prop_one.h"

struct TurnTableData {
  TurnTableType type = TurnTableType::Empty;
  int quality = 1;           // colours its amount
  int64_t value = 0;         // an amount, a skill, or a row of the skills of turntables
  TableTool::Drops chest{};  // what lies in it; its first thing is shown
};

// The prizes of a chapter, "kind,amount": 1 is gold, all else diamonds. What is missing is empty.
std::vector<TurnTableData> parseTurnList(const std::vector<std::string>& entries, const std::array<int, 6>& qualities);

class GameTurnTableOneCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> child;  // what springs when it is won
  engine::Ref<engine::Image> Image_Icon;
  engine::Ref<engine::Text> Text_Value;

  void Init(const TurnTableData& data);
  void SetGot();  // its prize has been taken
  void Fields(engine::Fields& f) { f(FIELDS(child, Image_Icon, Text_Value)); }

 private:
  engine::Ref<PropOneEquip> equipone_;
};

class GameTurnTableCtrl : public engine::Component {
 public:
  static constexpr int TableCount = 6;
  engine::Callback<void(const TurnTableData&)> TurnEnd;
  engine::Ref<engine::Object> child, arrow;  // the disc, and what points at it

  // How it spins: full speed for so long, then slower each frame, until it stands still from one frame to the next.
  float fullmin = 0.6f, fullmax = 0.9f;                // seconds
  float fast = 0.981f, slow = 0.971f, crawl = 0.961f;  // times the speed: from 3 degrees a frame, from 0.5, below
  float stop = 10;                                     // degrees a frame

  void InitGood(std::vector<TurnTableData> list);  // at most six; they are shuffled
  void Init();                                     // spins
  bool Spinning() const { return state_ != State::Rests; }

  void Created() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(child, arrow, fullmin, fullmax, fast, slow, crawl, stop)); }

 private:
  enum class State { Rests, Turns, Stands };
  void Turn();
  void TurnTo(float degrees);
  void Shake();
  void CheckResult();

  std::vector<GameTurnTableOneCtrl*> mList_;
  std::vector<TurnTableData> list_;
  TurnTableData resultData_;
  engine::Vec3 arrowPlace_;
  State state_ = State::Rests;
  float speed_ = 0, speedtime_ = 0, since_ = 0, offset_ = 0, rotateangle_ = 0;
  int playCount_ = 0;
};
