/*
 * Keeps the counters and flags that other features share in the save's mExtra, which SaveExtra
 * hands out. The setters change their field and then call Refresh. The visited layers belong to
 * one chapter at a time, and InitData sees to that before they are read or marked.
 */
#include "save/extra.h"

#include "save/local_save.h"
#include "save/purse.h"
#include "tables/config.h"

namespace LocalSave {

LocalSaveExtra& SaveExtra() { return Data().mExtra; }

bool KnowsHowToPlay() {
  constexpr int kTutorialRooms = 10;
  // Strictly more than the tutorial's rooms: at level 1, a MaxLevel of 10 is not enough, 11 is.
  return GetLevel() >= 2 || Data().mStage.MaxLevel > kTutorialRooms;
}

void LocalSaveExtra::Init() {
  if (KnowsHowToPlay()) SetGuideBattleProcess(2);
}

bool LocalSaveExtra::Get_Equip_Drop() const {
  return Card_GetLevel() >= GameConfig::GetEquipUnlockTalentLevel() || GetHaveEquips(true).size() > 1 ||
         Stage_GetStage() > 1 || guideequipalllayer >= GameConfig::GetEquipGuide_alllayer();
}

bool LocalSaveExtra::Get_EquipExp_Drop() const {
  return Get_Equip_Drop() && Card_GetLevel() >= GameConfig::GetEquipExpUnlockTalentLevel();
}

void LocalSaveExtra::InitData(int chapter, int layer) {
  // Another chapter drops the old list, even when GetLayerCount merely asks.
  if (chapter != stage) {
    list.clear();
    stage = chapter;
  }
  list.try_emplace(layer, 0);
}

int LocalSaveExtra::GetLayerCount(int chapter, int layer) {
  InitData(chapter, layer);
  return list[layer];
}

void LocalSaveExtra::AddLayerCount(int chapter, int layer) {
  InitData(chapter, layer);
  // Refresh runs just on the step from 0 to 1, not on later visits.
  if (std::exchange(list[layer], 1) == 0) Refresh();
}

void LocalSaveExtra::AddEquipAllLayer() {
  ++guideequipalllayer;
  Refresh();
}

void LocalSaveExtra::SetGuideBattleProcess(int value) {
  guidebattleProcess = value;
  Refresh();
}

void LocalSaveExtra::InitTransID(uint32_t id) {
  // The number moves upward only, so none is given out again: at 50, an id of 40 changes nothing,
  // while 60 makes the next one 61.
  if (id <= mTransID) return;
  mTransID = id;
  Refresh();
}

uint32_t LocalSaveExtra::GetTransID() {
  ++mTransID;
  Refresh();
  return mTransID;
}

void LocalSaveExtra::SetEquipDropRate(int64_t rate) {
  EquipDropRate = rate;
  Refresh();
}

}  // namespace LocalSave
