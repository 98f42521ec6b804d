// What the stores ask of the features that are built on top of them. See core/doors.h for how asking works.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "core/doors.h"

namespace GameProtocol {
struct CMailInfo;
}

namespace LocalSave {

struct EquipOne;

class DailyTasks {
 public:
  static constexpr int kGoldGained = 3, kGoldSpent = 4;
  virtual void UpdateTaskProgress(int /*task*/, int /*amount*/) {}
};

class Activities {
 public:
  virtual void LoginActivityPowerConsum(int64_t /*keys*/) {}  // so many keys were spent
};

class Guides {
 public:
  virtual bool HasCardGuide() const { return false; }
  virtual int EquipGuideProcess() const { return 0; }  // 0: not begun
  virtual void StartCardGuide() {}
  virtual void StartEquipGuide() {}
};

// The battle, when a kept run is taken up again.
class Battle {
 public:
  virtual void GoOn(int /*mode*/) {}  // opens the battle window for that run
  virtual void GetOnePotion(int /*shop item*/) {}
  virtual void BattleInInitSkill(int /*skill*/) {}
  virtual void LearnSkill(int /*skill*/) {}
  virtual void BattleInGetGoods(int /*good*/) {}
  virtual void AddEquipInternal(const EquipOne&) {}
  virtual void SetCurrentExpLevel(float /*exp*/, int /*level*/) {}
  virtual int64_t MaxHP() const { return 0; }
  virtual void ChangeHPMust(int64_t /*change*/) {}
  virtual void BattleAdUsed() {}  // counts a reward taken for an advertisement
};

class MailServer {
 public:
  struct Answer {
    std::optional<std::vector<GameProtocol::CMailInfo>> mailList;  // none: no answer, or one without a list
    int m_nStatusCode = 0;                                         // of an error
  };
  // Mails after the given one. `done` is called later, on the main thread, or never when there is no server.
  virtual void AskForMails(uint32_t /*m_nLastMailID*/, std::function<void(const Answer&)> /*done*/) {}
};

// The queue of what could not be sent yet.
class Requests {
 public:
  virtual bool IsEmpty() const { return true; }
};

class MailWindow {
 public:
  virtual bool IsOpen() const { return false; }
  virtual void Open(const GameProtocol::CMailInfo&) {}
};

}  // namespace LocalSave
