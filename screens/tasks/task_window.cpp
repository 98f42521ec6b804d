/*
 * Draws the day's tasks and boxes and moves the hero along the road. The member shown_ holds a
 * copy of what was last drawn; FrameStep compares it with the shared DailyTasks and redraws what
 * differs. Submit claims a task, redraws the tasks and starts Walk, whose end calls Arrive, which
 * redraws the boxes and lets the newly unlocked ones jump. While walks_ is true FrameStep leaves
 * the boxes alone, so they do not change before the hero gets there.
 */
#include "screens/tasks/task_window.h"

#include <algorithm>

#include "battle/body_mask.h"
#include "media/sound_manager.h"
#include "save/achieve.h"
#include "save/equips.h"
#include "screens/tasks/box_window.h"
#include "tables/tasks.h"
#include "ui/grid.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::DailyTasks;

namespace {

constexpr int kHandedIn = 1000011, kReached = 1000009;
constexpr Colour kInk = Colour::Hex(0x3a2b3f), kWhite{1, 1, 1, 1};

// Where the hero stands on the road after so many tasks, from the middle of the picture. Between them the road bends.
constexpr Vec2 kRoad[] = {{-262, -134}, {-208, -116}, {-150, -104}, {-80, -106}, {-30, -132},
                          {20, -146},   {70, -140},   {110, -112},  {160, -96},  {224, -84}};
// A stop may lie between two points: 4.2 is a fifth of the way from the fifth to the sixth.
constexpr float kStops[] = {0, 1, 4.2f, 9};  // places in that list

// For 1.5 claims, stop is 1 and at is 2.6, halfway from 1 to 4.2; the result lies 0.6 of the way
// from the third point to the fourth, at about (-108, -105). Both indices are held one short of
// the end, so that the next entry exists, and 3 claims land on the last point.
Vec2 OnRoad(float claims) {
  const int most = int(std::size(kStops)) - 1;
  const int stop = std::clamp(int(claims), 0, most - 1);
  const float at = Lerp(kStops[stop], kStops[stop + 1], std::clamp(claims - float(stop), 0.f, 1.f));
  const size_t bend = std::min(size_t(at), std::size(kRoad) - 2);
  return Lerp(kRoad[bend], kRoad[bend + 1], at - float(bend));
}

}  // namespace

// --- a task ---

void TaskOne::Created() {
  mRedCtrl->SetType(RedNodeType::eRedCount);
  Submit_button->onDisable = {this, [this] { Play(ShakeTurn(mProgress->GetObject(), 0.3f, 3, 6, 0)).Unscaled(); }};
  Sequence::Make(this)
      .Wait(0.7f)
      .Call([this] {
        // The loop keeps turning whatever the state, so Show need not start or stop it when the
        // task changes.
        if (state_ != DailyTasks::Finished) return;
        Sequence::Make(this).Append(ScaleTo(*Submit, 1.05f, 0.15f)).Append(ScaleTo(*Submit, 1, 0.15f)).Unscaled();
      })
      .Wait(0.3f)
      .Loop()
      .Unscaled();
}

void TaskOne::Show(const DailyTasks::One& task, const TableTool::DailyTask& row) {
  state_ = task.state;
  const bool finished = state_ == DailyTasks::Finished, claimed = state_ == DailyTasks::Claimed;
  auto of = [&](auto& pictures) {
    // Type counts from 1, so 3 takes the third picture; a type out of range takes the nearest one,
    // and an empty list gives none.
    return pictures.empty() ? nullptr : pictures[size_t(std::clamp(row.Type, 1, int(pictures.size())) - 1)];
  };
  Image_Tile->SetSprite(of(tiles));
  Image_Icon->SetSprite(of(icons));
  // What is done once is asked for without a number.
  row.Amount > 1 ? tasktargetContentText->Set(row.Desp, row.Amount) : tasktargetContentText->Set(row.Desp);
  tasktargetContentText->SetColour(finished ? kInk : kWhite);
  // A finished or claimed task counts as full, whatever progress is stored.
  const int progress = claimed || finished ? row.Amount : std::clamp(task.progress, 0, row.Amount);
  mProgress->SetValue(row.Amount > 0 ? float(progress) / float(row.Amount) : 1);
  scheduleImage->SetSprite(finished || claimed ? full : underWay);
  scheduleText->SetText(Vyx::Util::Utils::FormatString("{0}/{1}", progress, row.Amount));
  Paper->SetActive(finished);
  finishedImage->SetActive(claimed);
  Submit->SetActive(!claimed);
  Submit_button->SetEnable(finished);
  mRedCtrl->SetValue(finished);
  Words->alpha = claimed ? 0.55f : 1;
}

void TaskOne::Tick() { Sequence::Make(this).Append(Pop(*finishedImage, 0, 1, 0.2f).Ease(Ease::OutBack)).Unscaled(); }

// --- a box ---

void TaskBoxCtrl::Created() {
  mRedCtrl->SetType(RedNodeType::eRedCount);
  Sequence::Make(this)
      .Wait(1.5f)
      .Call([this] {
        if (waits_) Play(ShakeTurn(Image_Box->GetObject(), 0.4f, 6, 4, 0)).Unscaled();
      })
      .Loop()
      .Unscaled();
}

void TaskBoxCtrl::Show(int state, int waits) {
  waits_ = waits > 0;
  Image_Box->SetSprite(state == DailyTasks::Empty ? open : shut);
  Glow->SetActive(waits_);
  boxCanGetImage->SetActive(waits_);
  mRedCtrl->SetValue(waits);
}

// Hop, landing, squash and recovery take 0.5 seconds, while boxCanGetImage pops in a sequence of
// its own. Show has to come first, as it makes that image active.
void TaskBoxCtrl::Jump() {
  Object& box = Image_Box->GetObject();
  Sequence::Make(this)
      .Append(AnchoredMoveTo(box, Axis::Y, 34, 0.14f))
      .Append(AnchoredMoveTo(box, Axis::Y, 0, 0.12f).Ease(Ease::InQuad))
      .Append(ScaleTo(box, {1.14f, 0.84f, 1}, 0.06f))
      .Append(ScaleTo(box, 1, 0.18f).Ease(Ease::OutBack))
      .Unscaled();
  Sequence::Make(this).Append(Pop(*boxCanGetImage, 0, 1, 0.3f).Ease(Ease::OutBack)).Unscaled();
}

// --- the window ---

void DailyTaskUICtr::OnInit() {
  for (size_t i = 0; i < taskOnes.size(); ++i) taskOnes[i]->Submit_button->onClick = {this, [this, i] { Submit(i); }};
  for (size_t i = 0; i < boxes.size(); ++i) {
    boxes[i]->Button_Box->onClick = [i] {
      const bool empty = LocalSave::mDailyTasks().boxes[i] == DailyTasks::Empty;
      // A locked box still opens its window, which shows the prize and Text_Wait.
      if (empty) return TipsUIManager::Get().Show(ETips::Tips_MailAlreadyGot);
      WindowUI::Show<DailyBoxProxy>(WindowID_DailyBox, {int(i)});
    };
  }
  Button_Achieve->onClick = [] { WindowUI::ShowWindow(WindowID_Achieve); };
  mRedCtrl_Achieve->SetType(RedNodeType::eRedCount);
}

void DailyTaskUICtr::OnOpen() {
  WindowUI::ShowCurrency(WindowID_Currency, mWindowID);
  mHeroCtrl->InitWeapon(LocalSave::Equip_GetWeapon());
  Button_Achieve->GetObject().SetActive(WindowUI::CanShow(WindowID_Achieve));
  ShowTasks();
  ShowBoxes();
  Walk(0, shown_.completeTaskCount, 0.4f);
}

void DailyTaskUICtr::OnClose() {
  // A walk cut off by closing must not count as running at the next opening, or Walk would not
  // start the Run clip again.
  walks_ = false;
  WindowUI::CloseCurrency();
}

// What a box brings may finish a task, and a new day begins at the start of the road.
void DailyTaskUICtr::FrameStep() {
  if (!IsOpen()) return;
  const DailyTasks& day = LocalSave::mDailyTasks();
  // Worked out before ShowTasks, which overwrites shown_.dailyTask.
  const bool anew = shown_.dailyTask != day.dailyTask;
  if (anew || shown_.tasks != day.tasks) ShowTasks();
  // This also clears walks_, so the boxes of the new day can be redrawn in the same frame.
  if (anew) Walk(0, 0, 0);
  if (!walks_ && shown_.boxes != day.boxes) ShowBoxes();
}

void DailyTaskUICtr::ShowTasks() {
  const DailyTasks& day = LocalSave::mDailyTasks();
  shown_.dailyTask = day.dailyTask;
  shown_.tasks = day.tasks;
  shown_.completeTaskCount = day.completeTaskCount;
  for (size_t i = 0; i < taskOnes.size(); ++i) {
    auto* row = i < day.tasks.size() ? day.GetTask(i) : nullptr;
    taskOnes[i]->GetObject().SetActive(row != nullptr);
    if (row) taskOnes[i]->Show(day.tasks[i], *row);
  }
  mRedCtrl_Achieve->SetValue(LocalSave::Achieve_get_finish_notgot_count());
}

void DailyTaskUICtr::ShowBoxes() {
  const DailyTasks& day = LocalSave::mDailyTasks();
  shown_.boxes = day.boxes;
  for (size_t i = 0; i < boxes.size(); ++i) boxes[i]->Show(day.boxes[i], day.Waiting(i));
}

void DailyTaskUICtr::Submit(size_t place) {
  // The old count is where the walk starts; ShowTasks then puts the new one, where it ends, into
  // shown_.
  const int before = LocalSave::mDailyTasks().completeTaskCount;
  if (!LocalSave::mDailyTasks().Claim(place)) return;
  SoundManager::Get().PlayUI(kHandedIn);
  ShowTasks();
  taskOnes[place]->Tick();
  Walk(before, shown_.completeTaskCount, 0.6f);
}

void DailyTaskUICtr::Stand(float claims) {
  boxProgressImage->SetFillAmount(claims * 0.3f);
  mHeroCtrl->GetObject().GetRect()->SetAnchoredPosition(OnRoad(claims));
}

void DailyTaskUICtr::Walk(int from, int to, float seconds) {
  auto move = [this](const char* clip) {
    Object* body = mHeroCtrl->m_Body ? mHeroCtrl->m_Body->AnimatorBodyObj.get() : nullptr;
    if (auto* clips = body ? body->Get<ClipPlayer>() : nullptr) clips->CrossFade(clip, 0.1f);
  };
  whileOpen.End();
  Stand(float(from));
  // The clip changes when running starts or stops, so a task handed in during a run does not
  // restart it. If from equals to, the hero is just put in his place and Arrive is not called.
  const bool ran = std::exchange(walks_, from != to);
  if (walks_ != ran) move(walks_ ? "Run" : "Idle");
  if (!walks_) return;
  Timeline()
      .Append(ValueTo(float(from), float(to), seconds, [this](float claims) { Stand(claims); }).Ease(Ease::Linear))
      .Call([this, move, to] {
        walks_ = false;
        move("Idle");
        Arrive(to);
      });
}

// The third task reaches two boxes, and the end of the road.
void DailyTaskUICtr::Arrive(int claims) {
  // ShowBoxes overwrites shown_.boxes, so the old states are copied first to find what was
  // unlocked.
  const std::array<int, 4> before = shown_.boxes;
  ShowBoxes();
  for (size_t i = 0; i < boxes.size(); ++i) {
    if (before[i] == DailyTasks::Locked && shown_.boxes[i] != DailyTasks::Locked) boxes[i]->Jump();
  }
  // OnOpen has already drawn the boxes, so the walk at opening ends here, without sound or cheer,
  // unless a box has changed since.
  if (before == shown_.boxes) return;
  SoundManager::Get().PlayUI(kReached);
  if (claims < int(taskOnes.size())) return;
  mHeroCtrl->Cheer();
  Confetti->Play("Falls");
}
