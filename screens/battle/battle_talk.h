// What is said in the first run: lines, one at a time, over a fight that waits. It does not wait for more than two: the
// others are called out while it goes on. The fourth talk teaches the hero's other form and its strongest skill, with
// the lines that speak of them; the last one goes on when the boss has fallen.
#pragma once

#include "engine/ui/image.h"
#include "tables/general.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"

// One line and who says it.
class talk : public engine::Component {
 public:
  engine::Ref<engine::Image> Image_Icon;
  engine::Ref<Label> Text_Name, Text_Content;

  void Init(int id, const std::string& icon, const std::string& name, const std::string& content);
  void Fields(engine::Fields& f) { f(FIELDS(Image_Icon, Text_Name, Text_Content)); }
};

class BattleTalkCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> StartTalkPanel, continuePlotText, talkGameobject;
  engine::Ref<engine::Object> changeGuide, changeGuide1;  // point at the buttons of the form and of the skill
  engine::Ref<ButtonCtrl> ButtonCtrl_TalkNext;            // as large as the screen

  void UpdateTalk(int id);  // the tutorial's step; without words for it nothing is said
  void TalkAgain() { UpdateTalk(talkId_); }
  void Act();    // the player does what it was told: the fight goes on
  void Clear();  // the run is over

  bool TeachesChange() const { return Line() == kChangeLine; }
  bool KnowsChange() const { return talkId_ > kTeaches || knows_; }

  void Created() override;
  void Activated() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) {
    f(FIELDS(StartTalkPanel, continuePlotText, talkGameobject, changeGuide, changeGuide1, ButtonCtrl_TalkNext));
  }

 private:
  static constexpr int kTeaches = 4, kChangeLine = 408, kSkillLine = 409;  // a talk, and two of its lines
  static constexpr int kBeforeTheFight = 2;                                // lines
  int Line() const { return guideTalk_ ? guideTalk_->Content[size_t(currenttalkIndex_)] : 0; }
  bool CalledOut() const;  // the fight goes on behind this line
  bool CoversFace() const;
  void Next();
  void Teach();
  void Show();
  void HoldFight();
  void Point();

  const TableTool::GuideTalk* guideTalk_ = nullptr;  // none: nothing, or nothing more, to say
  int talkId_ = 0, currenttalkIndex_ = 0;
  engine::Ref<engine::Object> currentShowtalk_;
  std::shared_ptr<void> time_;               // held while somebody speaks
  float read_ = 0;                           // seconds that the fight has gone on behind the words
  float waits_ = 0;                          // that they have waited for who stands there
  float fallen_ = 0;                         // since nobody is left
  bool hurt_ = false, PopEndGuide_ = false;  // low health has gone on once; the last boss has fallen
  bool knows_ = false;                       // of its other form
};
