// The bar over a match: the clock, both players with their scores, and a rope that the better one pulls.
#pragma once

#include <any>

#include "core/undo.h"
#include "engine/sequence.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"

// As much of a name as is so wide in a text of this style, and "…" where something is missing.
std::string Shorten(std::string name, engine::TextStyle style, float width);
// On one line of that text.
void ShowName(engine::Text& text, const std::string& name);

// What the other one has just done.
class BattleMatchDefenceTime_InfoCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> child;
  engine::Ref<engine::Text> Text_Content;
  engine::Ref<engine::Image> Image_Icon;
  void ShowInfo(std::string_view eventname, const std::string& who, const std::any& body);
  void Fields(engine::Fields& f) { f(FIELDS(child, Text_Content, Image_Icon)); }

 private:
  void Show(bool show);
  core::Undo shown_;
};

class BattleMatchDefenceTime_ConditionCtrl : public engine::Component {
 public:
  engine::Ref<engine::Text> Text_Time, Text_Me_Name, Text_Me_Score, Text_Other_Name, Text_Other_Score;
  engine::Ref<engine::RectTransform> Progress_BG, Progress_Me, Progress_Other, Progress_Light;
  engine::Ref<BattleMatchDefenceTime_InfoCtrl> mInfoCtrl;

  void SetTime(int seconds);
  void SetMeName(const std::string& name) { ShowName(*Text_Me_Name, name); }
  void SetOtherName(const std::string& name) { ShowName(*Text_Other_Name, name); }
  void SetMeScore(int score);
  void SetOtherScore(int score);
  void ShowInfo(std::string_view eventname, const std::string& who, const std::any& body) {
    mInfoCtrl->ShowInfo(eventname, who, body);
  }
  void KillSeq() { pulse_.End(); }

  void Created() override { UpdateProgress(); }
  void Fields(engine::Fields& f) {
    f(FIELDS(Text_Time, Text_Me_Name, Text_Me_Score, Text_Other_Name, Text_Other_Score, Progress_BG, Progress_Me,
             Progress_Other, Progress_Light))("Info", mInfoCtrl);
  }

 private:
  void UpdateProgress();
  void Pulse(engine::Text* name);
  int score_me_ = 0, score_other_ = 0;
  engine::Ref<engine::Text> t_name_;  // who leads
  core::Undo pulse_;
};
