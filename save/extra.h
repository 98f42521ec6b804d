// Counters that several features share.
#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>

#include "save/store.h"

namespace LocalSave {

struct LocalSaveExtra : LocalSaveBase {
  int stage = 1;            // the chapter that `list` belongs to
  std::map<int, int> list;  // by layer: 1 once it was visited
  int overopencount = 0;    // game-over windows shown
  int battleinmode = 1001;  // mode of the run in progress
  int guideequipalllayer = 0;
  int guidebattleProcess = 0;  // the first battle's tutorial: 0 not begun, 1 begun, 2 behind the player
  int64_t EquipDropRate = 0;
  uint32_t mTransID = 0;
  std::set<std::string> giftcodes;  // used up

  template <class C>
  void Columns(C& c) {
    c("stage", stage)("list", list)("overopencount", overopencount)("battleinmode", battleinmode);
    c("guideequipalllayer", guideequipalllayer)("guidebattleProcess", guidebattleProcess);
    c("EquipDropRate", EquipDropRate)("mTransID", mTransID);
    c("giftcodes", giftcodes);
  }

  void Init();  // at start-up: who knows how to play needs no first battle

  // Equipment and its materials drop only once the player has learned what comes before.
  bool Get_Equip_Drop() const;
  bool Get_EquipExp_Drop() const;

  int GetLayerCount(int chapter, int layer);  // 0 on the first visit
  void AddLayerCount(int chapter, int layer);
  void AddEquipAllLayer();
  void SetGuideBattleProcess(int value);
  void InitTransID(uint32_t id);  // ids of server packets go on from there
  uint32_t GetTransID();          // a new one each time
  void SetEquipDropRate(int64_t rate);

 private:
  void InitData(int chapter, int layer);
};

LocalSaveExtra& SaveExtra();
bool KnowsHowToPlay();  // has reached the second level, or more rooms than the tutorial has

}  // namespace LocalSave
