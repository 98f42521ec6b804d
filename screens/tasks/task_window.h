// The tasks of the day: a road with four boxes, and how far the day has come on it. The hero runs on with each task
// that is handed in.
#pragma once

#include <vector>

#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "save/daily_tasks.h"
#include "screens/hero/hero_figure.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/progress_ctrl.h"
#include "ui/red_node.h"

class TaskOne : public engine::Component {
 public:
  std::vector<std::shared_ptr<engine::Sprite>> tiles, icons;  // by what is to be done
  engine::Ref<engine::Object> Paper, finishedImage, Submit;
  engine::Ref<engine::Image> Image_Tile, Image_Icon;
  engine::Ref<Label> tasktargetContentText;
  engine::Ref<ProgressCtrl> mProgress;
  engine::Ref<engine::Image> scheduleImage;
  engine::Ref<engine::Text> scheduleText;
  engine::Ref<ButtonCtrl> Submit_button;
  engine::Ref<RedNodeCtrl> mRedCtrl;
  engine::Ref<engine::CanvasGroup> Words;
  std::shared_ptr<engine::Sprite> underWay, full;  // of the bar

  void Show(const LocalSave::DailyTasks::One& task, const TableTool::DailyTask& row);
  void Tick();  // it was handed in just now

  void Created() override;
  void Fields(engine::Fields& f) {
    f(FIELDS(tiles, icons, Paper, finishedImage, Submit, Image_Tile, Image_Icon, tasktargetContentText, mProgress,
             scheduleImage, scheduleText, Submit_button, mRedCtrl, Words, underWay, full));
  }

 private:
  int state_ = LocalSave::DailyTasks::Open;
};

// A box along the road.
class TaskBoxCtrl : public engine::Component {
 public:
  std::shared_ptr<engine::Sprite> shut, open;
  engine::Ref<engine::Object> Glow, boxCanGetImage;
  engine::Ref<engine::Image> Image_Box;
  engine::Ref<ButtonCtrl> Button_Box;
  engine::Ref<RedNodeCtrl> mRedCtrl;

  void Show(int state, int waits);  // `waits`: prizes that can be taken
  void Jump();

  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(shut, open, Glow, boxCanGetImage, Image_Box, Button_Box, mRedCtrl)); }

 private:
  bool waits_ = false;
};

class DailyTaskUICtr : public MediatorCtrlBase {
 public:
  std::vector<engine::Ref<TaskOne>> taskOnes;
  std::vector<engine::Ref<TaskBoxCtrl>> boxes;
  engine::Ref<engine::Image> boxProgressImage;
  engine::Ref<CharUIHeroCtrl> mHeroCtrl;
  engine::Ref<engine::ClipPlayer> Confetti;
  engine::Ref<ButtonCtrl> Button_Achieve;
  engine::Ref<RedNodeCtrl> mRedCtrl_Achieve;

  void OnInit() override;
  void OnOpen() override;
  void OnClose() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f(FIELDS(taskOnes, boxes, boxProgressImage, mHeroCtrl, Confetti, Button_Achieve, mRedCtrl_Achieve));
  }

 private:
  void ShowTasks();
  void ShowBoxes();
  void Submit(size_t place);
  void Walk(int from, int to, float seconds);
  void Arrive(int claims);
  void Stand(float claims);  // where the road has led to by so many

  LocalSave::DailyTasks shown_;  // what is on the screen
  bool walks_ = false;
};
