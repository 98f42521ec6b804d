/*
 * Shows the player's level with its progress, and lets found gold float upwards. For a gain of
 * experience, AddExpAnimation builds a sequence of fills, one for each level passed and one for
 * the rest, and hangs it into the caller's, which stands still while a level-up window is open.
 * SetGold keeps its sequence so that another call can stop it and start afresh.
 */
#include "screens/main/level_bar.h"

#include "core/text.h"
#include "engine/numbers.h"
#include "engine/ui/rect_transform.h"
#include "save/user_info.h"
#include "screens/main/level_up_window.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "ui/window_ui.h"

using namespace engine;
using Vyx::Util::Utils::FormatString;

namespace {

const TableTool::Character_LevelModel& Levels() { return Tables().Character_Level(); }

}  // namespace

void MainUIBattleLevelCtrl::UpdateLevel() { Show(LocalSave::GetLevel(), LocalSave::GetExp()); }
void MainUIBattleLevelCtrl::Show(int level, int64_t exp) {
  SetLevel(level);
  SetExp(exp, Levels().GetExp(level));
}
void MainUIBattleLevelCtrl::SetLevel(int level) { Text_Level->SetText(ToText(level)); }
void MainUIBattleLevelCtrl::SetExp(int64_t current, int64_t max) { mProgress->SetValue(float(current) / float(max)); }

float MainUIBattleLevelCtrl::AddExpAnimation(const LocalSave::Got& got, Sequence& parent) {
  constexpr float kShort = 0.03f;
  const int highest = Levels().GetMaxLevel();
  // Nothing is appended to `parent` in this case.
  if (got.addedExp <= 0) return 0;
  Sequence& bar = Sequence::Make(this).Unscaled();
  int level = std::max(got.level, 1);
  int64_t exp = got.exp, add = got.addedExp;
  float total = 0;
  // Fills from the present share to `to`, at a time that fits the distance: from 0.25 to 1 takes
  // 0.75 seconds with progresstime at 1. It reads `exp` and `level` by reference, so they must
  // move on after the call and not before.
  auto fill = [&](float to) {
    float seconds = std::max(to - float(exp) / float(Levels().GetExp(level)), 0.f) * progresstime;
    total += seconds;
    bar.Append(mProgress->PlayPercent(to, seconds).Ease(Ease::Linear));
  };
  for (const LocalSave::NewLevel& reached : got.levels) {
    fill(1);
    bar.Call([reached, parent = Ref<Sequence>(&parent)] {
      parent->Pause();
      auto goOn = [parent] {
        if (parent) parent->Resume();
      };
      // If the window does not come up, nobody would call goOn later and `parent` would stay
      // paused.
      if (!WindowUI::Show<LevelUpProxy>(WindowID_LevelUp, {reached, goOn})) goOn();
    });
    // With 30 of 100 and 120 added, 70 fill this level and 50 are left for the next; if that one
    // needs 200, the last fill stops at 0.25.
    add -= Levels().GetExp(level) - exp;
    exp = 0;
    level = reached.level;
    // `level` is captured by value, because the loop changes it long before this runs. The short
    // waits are not part of the returned time.
    bar.Wait(kShort).Call([this, level] { SetLevel(level), mProgress->SetValue(0); }).Wait(kShort);
  }
  // The highest level has nothing to count towards, so its bar fills up.
  fill(level < highest ? float(exp + add) / float(Levels().GetExp(level)) : 1);
  parent.Append(bar);
  return total;
}

// --- found gold ---

void MainUIGoldAddCtrl::SetGold(int64_t gold) {
  // Must come before the resets below, or a running sequence would go on moving and fading the
  // text.
  KillSequence();
  child->SetLocalPosition({});
  mCanvasGroup->alpha = 1;
  text->SetText(FormatString("+{0}", gold));
  RectTransform &icon = *imageRect->GetObject().GetRect(), &amount = *text->GetObject().GetRect();
  // Centres icon and amount as a pair: with widths of 40 and 60 the icon goes to -50 and the
  // amount to -10.
  float left = -(icon.Size().x + text->PreferredWidth()) / 2;
  icon.SetAnchoredPosition({left, icon.AnchoredPosition().y});
  amount.SetAnchoredPosition({left + icon.Size().x, amount.AnchoredPosition().y});
  // Rises for one second and fades in its second half.
  seq_ = &Sequence::Make(this)
              .Append(LocalMoveTo(*child, Axis::Y, 100, 1))
              .Insert(0.5f, AlphaTo(*mCanvasGroup, 0, 0.5f))
              .Call([this] { OnFinish ? OnFinish(*this) : Destroy(&GetObject()); });
}
void MainUIGoldAddCtrl::KillSequence() {
  if (seq_) seq_->Kill();
}
