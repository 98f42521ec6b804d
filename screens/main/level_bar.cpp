#include "screens/main/level_bar.h"

#include "core/text.h"
#include "engine/numbers.h"
#include "engine/ui/rect_transform.h"
#include "save/daily_tasks.h"
#include "save/user_info.h"
#include "screens/main/level_up_window.h"
#include "sdk/pay_and_ad_utils.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::DailyTasks;
using Vyx::Util::Utils::FormatString;

namespace {

const TableTool::Character_LevelModel& Levels() { return TableTool::LocalModelManager::Get().Character_Level(); }

}  // namespace

void MainUIBattleLevelCtrl::UpdateLevel() {
  SetLevel(LocalSave::GetLevel());
  SetExp(LocalSave::GetExp(), Levels().GetExp(LocalSave::GetLevel()));
}
void MainUIBattleLevelCtrl::SetLevel(int level) { Text_Level->SetText(ToText(level)); }
void MainUIBattleLevelCtrl::SetExp(int64_t current, int64_t max) { mProgress->SetValue(float(current) / float(max)); }

float MainUIBattleLevelCtrl::AddExpAnimation(int addexp, Sequence* parent) {
  constexpr float kShort = 0.03f;
  int level = std::max(LocalSave::GetLevel(), 1), highest = Levels().GetMaxLevel();
  if (level >= highest) return 0;
  Sequence* bar = parent ? &Sequence::Make(this).Unscaled() : nullptr;
  int64_t exp = LocalSave::GetExp(), need = Levels().GetExp(level), add = addexp;
  float total = 0;
  auto fill = [&](float to) {
    float seconds = (to - float(exp) / float(need)) * progresstime;
    total += seconds;
    if (bar) bar->Append(mProgress->PlayPercent(to, seconds).Ease(Ease::Linear));
  };
  while (level < highest && exp + add >= need) {
    fill(1);
    Gained(++level);
    if (bar) {
      bar->Call([this, level, parent = Ref<Sequence>(parent)] {
        parent->Pause();
        auto goOn = [parent] {
          if (parent) parent->Resume();
        };
        if (!WindowUI::Show<LevelUpProxy>(WindowID_LevelUp, {level, goOn})) goOn();
      });
      bar->Wait(kShort).Call([this, level] { SetLevel(level), mProgress->SetValue(0); }).Wait(kShort);
    }
    add -= need - exp;
    exp = 0;
    need = Levels().GetExp(level);
  }
  if (level < highest) {
    fill(float(exp + add) / float(need));
  } else if (bar) {
    bar->Call([this] { mProgress->SetValue(1); });
  } else {
    mProgress->SetValue(1);
  }
  if (bar) parent->Append(*bar);
  LocalSave::SetLevel(level);
  LocalSave::SetExp(exp + add);
  return total;
}

void MainUIBattleLevelCtrl::Gained(int level) {
  constexpr int kGoldLevel = 3, kGold = 200;
  bLevelUp = true;
  if (level == kGoldLevel) LocalSave::Modify_Gold(kGold, true);
  SDKTool::CountPage(SDKTool::kInRun, FormatString("player_level_{0}", level));
  DailyTasks::UpdateTaskProgress(DailyTasks::LevelUps, 1);
}

// --- found gold ---

void MainUIGoldAddCtrl::SetGold(int64_t gold) {
  KillSequence();
  child->SetLocalPosition({});
  mCanvasGroup->alpha = 1;
  text->SetText(FormatString("+{0}", gold));
  RectTransform &icon = *imageRect->GetObject().GetRect(), &amount = *text->GetObject().GetRect();
  float left = -(icon.Size().x + text->PreferredWidth()) / 2;
  icon.SetAnchoredPosition({left, icon.AnchoredPosition().y});
  amount.SetAnchoredPosition({left + icon.Size().x, amount.AnchoredPosition().y});
  seq_ = &Sequence::Make(this)
              .Append(LocalMoveTo(*child, Axis::Y, 100, 1))
              .Insert(0.5f, AlphaTo(*mCanvasGroup, 0, 0.5f))
              .Call([this] { OnFinish ? OnFinish(*this) : Destroy(&GetObject()); });
}
void MainUIGoldAddCtrl::KillSequence() {
  if (seq_) seq_->Kill();
}
