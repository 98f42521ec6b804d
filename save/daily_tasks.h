// The tasks of the day: three of the table's, drawn when the game starts, or comes back, on a new day. What the player
// does counts for them by itself; each one that is claimed opens a box on the way to the last, and the prizes lie in
// the boxes.
#pragma once

#include <array>
#include <vector>

#include "core/single.h"
#include "save/purse.h"

namespace TableTool {
struct DailyTask;
}

namespace LocalSave {

struct DailyTasks : LocalSaveBase {
  // What each task counts, by its id in their table.
  enum Task {
    KeysSpent = 1,
    BossesKilled,
    GoldGained,
    GoldSpent,
    EquipGained,
    ChestsOpened,
    EquipFused,
    EquipRaised,
    LayerBoxes,
    LevelUps
  };
  // Of a task of the day, if it is one; whoever does something that may count calls it. Answers how much did.
  static int UpdateTaskProgress(int task, int64_t amount);
  static void TakeProgressBack(int task, int counted);  // it has not been done after all

  enum TaskState { Open, Finished, Claimed };
  // All boxes but the first can be opened twice, the second time for a video: then they hold twice as much.
  enum BoxState { Locked, Reached, OpenedOnce, DoubledFirst, Empty };
  struct One {
    int id = 0, state = Open, progress = 0;
    bool operator==(const One&) const = default;
  };

  int dailyTask = 0;  // the day of the last draw
  std::array<One, 3> tasks;
  int completeTaskCount = 0;  // claimed today
  std::array<int, 4> boxes{};

  template <class C>
  void Columns(C& c) {
    c("dailyTask", dailyTask)("completeTaskCount", completeTaskCount);
    c("task1", tasks[0].id)("task1State", tasks[0].state)("task1Progress", tasks[0].progress);
    c("task2", tasks[1].id)("task2State", tasks[1].state)("task2Progress", tasks[1].progress);
    c("task3", tasks[2].id)("task3State", tasks[2].state)("task3Progress", tasks[2].progress);
    c("box1State", boxes[0])("box2State", boxes[1])("box3State", boxes[2])("box4State", boxes[3]);
  }

  void Init();  // start-up, and whenever the phone shows the game again: a new day brings new tasks

  // Places count from 0. A place is empty (none) when the table has too few tasks.
  const TableTool::DailyTask* GetTask(size_t place) const;
  int JredCount() const;     // tasks to hand in and prizes in boxes, for the badge
  bool Claim(size_t place);  // a finished task; opens the next box

  bool CanOpen(size_t box, bool doubled) const;
  int Waiting(size_t box) const;                              // prizes in it that can be taken
  TableTool::Drops GetDrops(size_t box, bool doubled) const;  // what is in it
  Got OpenBox(size_t box, bool doubled);                      // gives it; nothing when it cannot be opened

 private:
  void Draw();
};

DailyTasks& mDailyTasks();

}  // namespace LocalSave

// What the designers have put into the boxes. One component of the start scene.
class DailyTaskManager : public core::Single<DailyTaskManager> {
 public:
  struct BoxReward {
    int daiom = 0, boxkey = 0, gold = 0;  // diamonds, openings of the large diamond box, gold
    void Fields(engine::Fields& f) { f(FIELDS(daiom, boxkey, gold)); }
  };
  std::vector<BoxReward> boxRewardsList;
  float growth = 1;  // so many times as much gold in each chapter that the player has reached, as a run there brings

  void Fields(engine::Fields& f) { f(FIELDS(boxRewardsList, growth)); }
};
