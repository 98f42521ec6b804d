// Who the player is, before the very first run: a few lines of a story, then a figure and its team. Switched off in the
// panel; nothing but the save remembers the answer.
#pragma once

#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"

class FirstGameCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> FirstGamePanel, TalkPanel, SelectHumanPanel;
  std::vector<engine::Ref<engine::Object>> talkList;
  engine::Ref<engine::Toggle> Toggle0, Toggle1;
  engine::Ref<engine::Image> Image_Icon;
  engine::Ref<Label> Text_TeamName, Text_TeamDes;
  engine::Ref<ButtonCtrl> ButtonCtrl_StartNext, ButtonCtrl_TalkNext, ButtonCtrl_left, ButtonCtrl_right,
      ButtonCtrl_Close;
  int maxTeam = 4;
  engine::Callback<void()> onChosen;

  void Created() override;
  void Begin();
  void Fields(engine::Fields& f);

 private:
  void TalkNext();
  void Turn(int by);
  void ShowTeam();
  const char* Gender() const { return Toggle1->IsOn() ? "女" : "男"; }
  int talkIndex_ = 0, currentSelectTeamID_ = 0;
};
