// Everything the player owns and has reached.
//
// Each store has a header of its own with its record and its operations; code that uses one includes only that. Changes
// are made at once in memory, on the main thread, and reach the disk by themselves (save_thread.h).
#pragma once

#include "save/battle_in.h"
#include "save/equips.h"
#include "save/extra.h"
#include "save/file_utils.h"
#include "save/mail.h"
#include "save/save_thread.h"
#include "save/user_info.h"
#include "tables/doors.h"

namespace LocalSave {

// The main save file, "localsave.txt". One that lacks a store gets a new one.
struct SaveData {
  bool bInit = false;
  UserInfo userInfo;
  LocalSaveExtra mExtra;
  LocalMail mMail;

  template <class C>
  void Columns(C& c) {
    c("bInit", bInit)("userInfo", userInfo)("mExtra", mExtra)("mMail", mMail);
  }
};

// The player of this start: made after FileUtils, reads the save files. Ends with everything on disk.
class Player : public engine::Service<Player>, core::Answers<TableTool::Player> {
 public:
  Player();
  ~Player();

  // Once, when the tables are there: gives every store what a new player begins with, and starts what runs by itself.
  void InitData();

  SaveData data;
  EquipData equips;
  RunInProgress run;
  engine::CallbackList<void(int64_t gold, int64_t change)> goldUpdateEvent;
  SaveThread thread;

 private:
  int GetLevel() const override;
  int64_t GetExp() const override;
  int overopencount() const override;
};

SaveData& Data();  // of the player of this start

}  // namespace LocalSave
