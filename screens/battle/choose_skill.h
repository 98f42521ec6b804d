// Three reels stop on three skills, and the hero learns one: at a level-up, at the beginning of a run, or from somebody
// it meets. The run stands still meanwhile.
//
//   ChooseSkillProxy::Open(ChooseSkillProxy::eLevel);
#pragma once

#include "ui/button_ctrl.h"
#include "ui/mediator_ctrl_base.h"

struct ChooseSkillProxy {
  static constexpr const char* NAME = "ChooseSkillProxy";
  enum ChooseSkillType {
    eLevel,    // one skill; others are offered for a video
    eFirst,    // one skill, and both others for a video each
    eReborn,   // nobody asks for it
    eOneMore,  // one skill, as a gift
  };
  struct Transfer {
    ChooseSkillType type = eLevel;
    int level = 0;  // that it is for; none: the hero's
  };
  static void Open(ChooseSkillType type, int level = 0);
};

// A card: a reel of three skills, and what it has stopped on. All of it is a button.
class ChooseSkillColumnCtrl : public engine::Component {
 public:
  engine::Ref<engine::Image> Icon0, Icon1, Icon2;  // from above
  engine::Ref<engine::Image> Image_Hem;
  engine::Ref<engine::Text> Text_Name, Text_Content;
  engine::Ref<engine::Object> Ad;  // it costs a video
  engine::Callback<void()> OnStop;

  void Start(std::span<const int> skills, int steps);  // three; the last step leaves one in the middle
  void Stop();
  void OnLanguageChange();

  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(Icon0, Icon1, Icon2, Image_Hem, Text_Name, Text_Content, Ad)); }

 private:
  void Roll(float way);
  void Stopped();
  void ShowSkill(int skill);
  int skill_ = 0, passed_ = 0;
  engine::Ref<engine::Sequence> rolling_;
};

class ChooseSkillUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Object> cantclickObj;  // catches all touches while the reels turn
  engine::Ref<engine::Text> Text_Level, Text_Content, Text_CloseButton;
  engine::Ref<ChooseSkillColumnCtrl> Column0, Column1, Column2;
  engine::Ref<ButtonCtrl> closeButton, changeSkillsButton;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void OnHandleNotification(const Notification& notification) override;
  void OnClose() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(cantclickObj, Text_Level, Text_Content, Text_CloseButton, Column0, Column1,
                                          Column2, closeButton, changeSkillsButton));
  }

 private:
  static constexpr int kColumns = 3;
  ChooseSkillColumnCtrl& Column(int index) { return *(index == 0 ? Column0 : index == 1 ? Column1 : Column2); }
  std::vector<int> Draw();
  void InitUI();
  void Pick(int column);
  void Take(int column, int skill);
  void Chosen(int skill);
  void CountDown();

  ChooseSkillProxy::ChooseSkillType type_ = ChooseSkillProxy::eLevel;
  int level_ = 0;
  bool met_ = false;          // somebody who teaches: a skill costs a video, and may be refused
  int offer_[kColumns] = {};  // 0: nothing is left for that column
  int offers_ = 0;            // made so far: a video that ends late must not be for another one
};
