/*
 * Draws up to three different tasks for the day, counts what the player does towards them and
 * hands out the boxes that claimed tasks open. A task goes from Open to Finished in
 * UpdateTaskProgress and to Claimed in Claim, which marks boxes as Reached. OpenBox then moves a
 * box on and gives its prizes. Init comes first, since it decides whether the stored tasks still
 * hold.
 */
#include "save/daily_tasks.h"

#include <algorithm>

#include "core/game_time.h"
#include "core/time_manager.h"
#include "engine/random.h"
#include "save/local_save.h"
#include "tables/registry.h"
#include "tables/tasks.h"

namespace LocalSave {
namespace {

auto& Rows() { return Tables().daily_Task(); }
// What nobody could do today is not asked for.
bool CanBeDone(int task) {
  auto& boxes = Tables().Box_ChapterBox();
  // With 20 boxes in the current list, a next id of 21 rules the task out.
  if (task == DailyTasks::LayerBoxes) return Stage_GetNextID() <= int(boxes.GetCurrentList().size());
  return task != DailyTasks::EquipFused || Equip_can_combine_count() > 0;
}

}  // namespace

DailyTasks& mDailyTasks() { return Data().mDailyTasks; }

void DailyTasks::Init() {
  // Id 0 is an empty place, not a lost row. One task missing from the table replaces all three,
  // even within the day.
  bool gone = std::any_of(tasks.begin(), tasks.end(), [](auto& one) { return one.id && !Rows().GetBeanById(one.id); });
  if (TimeManager::CheckIsNewDay(dailyTask) || gone) Draw();
}

// The last row is never drawn: nobody can rise above the highest level.
void DailyTasks::Draw() {
  std::vector<int> ids;
  for (auto& row : Rows().GetAllBeans()) ids.push_back(row.ID);
  if (!ids.empty()) ids.pop_back();
  std::erase_if(ids, [](int task) { return !CanBeDone(task); });
  tasks = {};
  boxes = {};
  completeTaskCount = 0;
  // A source of its own: runs are drawn alike on the first start of a day and on the others.
  engine::Generator chance{uint64_t(Vyx::Util::Utils::GetTimeStamp())};
  // Each drawn id leaves the list, so no task comes twice. When the list runs out, the remaining
  // places keep id 0.
  for (One& one : tasks) {
    if (ids.empty()) break;
    auto drawn = ids.begin() + chance.Int(0, int(ids.size()));
    one.id = *drawn;
    ids.erase(drawn);
  }
  Refresh();
}

const TableTool::DailyTask* DailyTasks::GetTask(size_t place) const { return Rows().GetBeanById(tasks.at(place).id); }

int DailyTasks::UpdateTaskProgress(int task, int64_t amount) {
  DailyTasks& today = mDailyTasks();
  auto* row = Rows().GetBeanById(task);
  auto one = std::ranges::find(today.tasks, task, &One::id);
  if (amount <= 0 || !row || one == today.tasks.end() || one->state != Open) return 0;
  const int before = std::max(one->progress, 0);
  int64_t progress = before;
  // Added in 64 bits and capped before it is narrowed to int. With 90 of 100 done, an amount of 25
  // gives 100 and the answer 10; that answer is what TakeProgressBack needs as counted.
  AddTo(progress, amount);
  one->progress = int(std::min<int64_t>(progress, row->Amount));
  if (one->progress == row->Amount) one->state = Finished;
  today.Refresh();
  return one->progress - before;
}

// A new day may have begun meanwhile: then there is nothing to take.
void DailyTasks::TakeProgressBack(int task, int counted) {
  DailyTasks& today = mDailyTasks();
  auto one = std::ranges::find(today.tasks, task, &One::id);
  // A claimed task keeps its progress, because its box has been opened already.
  if (counted <= 0 || one == today.tasks.end() || one->state == Claimed || one->progress < counted) return;
  one->progress -= counted;
  one->state = Open;
  today.Refresh();
}

bool DailyTasks::Claim(size_t place) {
  if (tasks.at(place).state != Finished) return false;
  tasks[place].state = Claimed;
  // Counted after the state is set, so it is at least 1 and the index below is valid. The second
  // claim reaches boxes[1]; the third reaches boxes[2] and also the last one, boxes[3].
  completeTaskCount = int(std::count_if(tasks.begin(), tasks.end(), [](auto& one) { return one.state == Claimed; }));
  boxes[size_t(completeTaskCount) - 1] = Reached;
  if (completeTaskCount == int(tasks.size())) boxes.back() = Reached;
  Refresh();
  return true;
}

int DailyTasks::JredCount() const {
  auto count = std::count_if(tasks.begin(), tasks.end(), [](auto& one) { return one.state == Finished; });
  for (size_t box = 0; box < boxes.size(); ++box) count += Waiting(box);
  return int(count);
}

// --- boxes ---

bool DailyTasks::CanOpen(size_t box, bool doubled) const {
  int state = boxes.at(box);
  return doubled ? state == OpenedOnce : state == Reached || state == DoubledFirst;
}

int DailyTasks::Waiting(size_t box) const {
  if (!CanOpen(box, false) && !CanOpen(box, true)) return 0;
  // A reached box other than the first still holds the plain and the doubled prize.
  return box > 0 && boxes[box] == Reached ? 2 : 1;
}

TableTool::Drops DailyTasks::GetDrops(size_t box, bool doubled) const {
  using namespace TableTool;
  auto* manager = DailyTaskManager::Instance();
  if (!manager || box >= manager->boxRewardsList.size()) return {};
  const auto& prize = manager->boxRewardsList[box];
  // Only gold grows: with a growth of 1.5, chapter 3 multiplies it by 2.25, and chapter 1 leaves
  // it as it is.
  const float grown = std::pow(manager->growth, float(Stage_GetStage() - 1));
  const int gold = engine::ToInt(double(prize.gold) * grown);
  Drops drops;
  for (auto [id, count] : {std::pair(Gold, gold), {Diamond, prize.daiom}, {DiamondBoxLarge, prize.boxkey}}) {
    if (count > 0) drops.emplace_back(PropType::eCurrency, id, doubled ? 2 * count : count);
  }
  return drops;
}

Got DailyTasks::OpenBox(size_t box, bool doubled) {
  TableTool::Drops drops = GetDrops(box, doubled);
  // A box without prizes keeps its state, so it is not used up for nothing.
  if (drops.empty() || !CanOpen(box, doubled)) return {};
  boxes[box] = box == 0 || boxes[box] != Reached ? Empty : OpenedOnce;
  Refresh();
  return Give(drops);
}

}  // namespace LocalSave
