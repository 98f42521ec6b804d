// What a run for an achievement is measured by, while it lasts: green as long as it counts.
#pragma once

#include "tables/tasks.h"
#include "ui/label.h"

class BattleConditionUIBase : public engine::Component {
 public:
  engine::Ref<Label> Text_Content;
  void Init(const TableTool::Achieve_Achieve& row) { mData = &row; }
  virtual void OnRefresh() = 0;
  void Fields(engine::Fields& f) { f("Text_Content", Text_Content); }

 protected:
  int Limit(size_t argument) const;
  void Tell(const std::string& text, bool met);
  const TableTool::Achieve_Achieve* mData = nullptr;
};
class BattleConditionUI1001 : public BattleConditionUIBase {  // hits taken
 public:
  void OnRefresh() override;
};
class BattleConditionUI1002 : public BattleConditionUIBase {  // time
 public:
  void OnRefresh() override;
};

class BattleLevelAchieveCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> child;
  void Show(bool show);
  void FrameStep() override;
  void Fields(engine::Fields& f) { f("child", child); }

 private:
  engine::Ref<BattleConditionUIBase> mCondition_;
};
