// The sequence of the rooms of a run: which map comes next, when a door opens, what waits behind the last one.
//
// One exists in a run; the mode chooses its class. It chooses each map one room ahead, has the room built, puts the
// hero at its near end, and opens the door once nobody is left. What a mode does otherwise it says in the virtual
// functions.
#pragma once

#include <any>
#include <functional>
#include <map>
#include <set>

#include "core/sequence_pool.h"
#include "engine/object.h"
#include "modes/map_creator.h"

class EntityBase;
class XRandom;
namespace LocalSave {
struct RoomFigure;
}

class RoomGenerateBase : public engine::Live {
 public:
  using Room = RunRoom;
  struct EventCloseTransfer {
    int windowid = 0;  // WindowID of an event's window,
    int data = 0;      // and what came out: of a turntable its TurnTableType
  };

  void Init();
  void StartGame();  // builds the first room
  void SetGuideEndAction(std::function<void()> action) { mGuidEndAction_ = std::move(action); }

  // --- the door ---
  void CheckOpenDoor();                        // the last monster may be gone
  bool IsCleared() const { return cleared_; }  // it was, and nobody else is to come
  bool IsDoorOpen() const { return roomCtrl_ && roomCtrl_->IsDoorOpen(); }
  bool IsBattleLoad();  // the hero touches it: another room follows; if none does, the run has just ended
  void EnterDoor();     // builds that room

  // --- what happens ---
  void MonsterDead(EntityBase& entity) { OnMonsterDead(entity); }
  void PlayerHitted(int64_t change);
  void PlayerMove();
  void PlayerDead();                                // it may rise yet
  void EventClose(const EventCloseTransfer& data);  // an event's window has closed
  void SendEvent(std::string_view name, const std::any& data = {}) { OnReceiveEvent(name, data); }

  // --- the rooms ---
  int GetCurrentRoomID() const;
  float GetCurrentRoomTime() const { return mCurrentRoomTime_; }  // when the hero came in
  const Room* GetRoom(int id) const;                              // or none
  int GetMaxRoomID() const { return maxRoomID_; }                 // the last one
  // What has changed is in the run's record, too: gold that was picked up, a choice that was made. Not in a fight,
  // which would be over when the run is taken up.
  void KeepRun();
  void PutAway();  // the phone, perhaps for good: what flies to the hero is the hero's already
  RoomControlBase* GetRoomCtrl() const { return roomCtrl_.get(); }
  void AddGuildToMap(engine::Object& object);  // of the tutorial

 protected:
  // --- what a mode does in its own way ---
  virtual const char* Name() const = 0;
  virtual void OnStartGame() {}
  virtual std::string OnGetFirstRoomTMX() { return "firstroom"; }
  virtual void OnStartGameEnd() {}
  virtual std::string OnGetTmxID(int roomid) = 0;
  virtual bool gotonextdoor_canopen();  // as soon as the room is built
  virtual bool CanOpenDoor();           // after a monster's death
  virtual void OnEnterDoorAfter() {}
  virtual void OnOpenDoor() {}
  virtual bool IsLastRoom() { return true; }  // no event follows its boss
  virtual void OnMonsterDead(EntityBase&) {}
  virtual void OnPlayerHitted(int64_t) {}
  virtual void OnEventClose(const EventCloseTransfer&) {}
  virtual void OnReceiveEvent(std::string_view name, const std::any& data);  // throws: none is expected
  virtual void OnEnd();

  static bool NobodyLeft();
  // One of these maps that has not been played in this run.
  std::string RandomTmx(const std::vector<std::string>& tmxids, XRandom* random = nullptr);
  static Room MakeRoom(int id, const std::string& tmxid);
  void ShowDoor(bool open);  // silently, and without counting as its opening
  bool HasOpened() const { return opendoorIndex_ == GetCurrentRoomID(); }
  // Adds another map to the room that is played: its monsters come a little later.
  void CreateWave(const std::string& tmxid, RoomType type = RoomType::eInvalid);

  int maxRoomID_ = 0;
  int maxRoomIDtest_ = 0;  // the same in a run from the wanted board
  std::function<void()> mGuidEndAction_;

 private:
  void SetCurrentRoomID(int id);
  int LastRoom() const;
  void RandomNextRoom();
  void GotoNextDoor();
  void CreateMapObject(const Room& room);
  void ParkMap();
  void PlaceHero(const Room& room);
  void Absorb(bool on);
  void OpenDoorDelay(float seconds);
  void OpenDoorDelayCallBack();
  bool EventFollows();  // on the boss of this room
  void ShowBossDeadEvent();
  std::vector<LocalSave::RoomFigure> Figures();
  void Ended() override;

  std::set<std::string, std::less<>> mUsedMaps_;
  std::map<std::string, engine::Ref<engine::Object>, std::less<>> mapList_;  // room objects, by template
  std::map<int, Room> roomList_;
  int opendoorIndex_ = -1;    // the room whose door has begun to open
  bool openedEmpty_ = false;  // at once: nobody was in it
  bool cleared_ = false;
  engine::Ref<engine::Object> currentMap_;
  engine::Ref<RoomControlBase> roomCtrl_;
  float mCurrentRoomTime_ = 0;
  bool absorbs_ = true;  // what lies about comes to the hero
  Vyx::Util::SequencePool mSequencePool_;
  int mDemonRatio_ = 100;  // percent; each hit in a boss room lowers it
};
