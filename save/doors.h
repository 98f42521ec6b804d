// What the stores ask of the features that are built on top of them. See core/ask.h for how asking works.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "tables/reward.h"

namespace engine {
class Object;
}
namespace GameProtocol {
struct CMailInfo;
struct CRespUserLoginPacket;
}  // namespace GameProtocol

namespace LocalSave {

struct AchieveDataOne;
struct EquipOne;

class AchieveConditions {
 public:
  // Measures the run that has ended and adds what it brought. False when there is no condition of that kind.
  virtual bool Excute(AchieveDataOne&) { return false; }
};

class Guides {
 public:
  virtual void Init() {}                            // the account has been read
  virtual void Forget() {}                          // it is another player's
  virtual void FirstRunLearned() {}                 // the player has reached the second level
  virtual void ShowHint(engine::Object* /*on*/) {}  // one at a time; none takes it away
};

// What leads a player through the menu for the first time.
class Tours {
 public:
  enum Tour { Card, Equipment, Challenge, SuperSkill, HeroChange };
  enum State { Idle, Due, Guiding, Over };  // what a tour leads to is locked until it is due
  virtual State Process(Tour) const { return Idle; }
  virtual void StartGuide(Tour) {}  // there is something to learn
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

class GameServer {
 public:
  enum class Mode { eUDP = 0, eCache = 1, eLoop = 3 };  // one try; kept until it can be sent; until there is an answer
  virtual bool IsSet() const { return false; }          // there is one to ask, reachable or not
  // `done` is called on the main thread, with none when there is no good answer: at once without a server.
  virtual void Login(Mode, std::function<void(const GameProtocol::CRespUserLoginPacket*)> done) { done(nullptr); }
  virtual void SendSystemOpen(int /*system*/) {}  // kept until it can be sent
};

// The publisher's accounts.
class SignIn {
 public:
  virtual void Login(std::function<void()> done) { done(); }  // may ask the player; signed in or not
  virtual void TryLogin(std::function<void(std::string_view id, std::string_view name)> /*done*/) {}  // never asks
};

class Analytics {
 public:
  virtual void doSendPageLog(int /*isPage*/, std::string_view /*from*/, std::string_view /*to*/,
                             std::string_view /*mark*/) {}
};

// The queue of what could not be sent yet.
class Requests {
 public:
  virtual bool IsEmpty() { return true; }  // may read the account's file first
};

class BoxOpen {
 public:
  virtual void Show(const std::vector<TableTool::DropData>&) {}  // opens the window of a chest that holds this
};

class NewHeroWindow {
 public:
  virtual void Open() {}  // for AddLog::currentShowHeroId
};

class MailWindow {
 public:
  virtual bool IsOpen() const { return false; }
  virtual void Open(const GameProtocol::CMailInfo&) {}
};

}  // namespace LocalSave
