// How far the player has got along the chapters.
//
// Rooms are counted over all chapters: with 20 rooms in the first one, 25 is the fifth room of the second.
#pragma once

#include <optional>

#include "save/purse.h"
#include "save/store.h"

namespace LocalSave {

struct Stage : LocalSaveBase {
  int CurrentStage = 0;  // the highest open chapter
  bool FirstIn = false;  // it has opened, and the main page has not shown it yet
  int MaxLevel = 0;      // the best room ever reached
  int BoxLayerID = 0;    // the last box along the road that was taken
  bool bRefresh = false;

  template <class C>
  void Columns(C& c) {
    c("CurrentStage", CurrentStage)("FirstIn", FirstIn)("MaxLevel", MaxLevel)("BoxLayerID", BoxLayerID);
    c("bRefresh", bRefresh);
  }

  bool bNewBestLevel = false;  // the last run went further than any before

  struct Place {
    int stage = 1, layer = 0;
  };
  static Place GetStageLayer(int currentlayer);          // rooms of a chapter begin with 0
  static Place GetLayerBoxStageLayer(int currentlayer);  // they begin with 1
  int GetCurrentMaxLevel() const { return GetStageLayer(MaxLevel).layer; }

  void InitMaxLevel(int max);    // as the game server has it
  void UpdateMaxLevel(int max);  // after a run; never closes a chapter
  std::string ToString() const;

  void Refresh();  // hides the base's: what shows the stage looks at bRefresh

 private:
  void SetMaxLevel(int max, int lowestStage);
};

Stage& mStage();

int Stage_GetStage();
bool Stage_GetFirstIn();
void Stage_SetFirstIn();  // it has been shown
void Stage_InitNextID(int id);
int Stage_GetNextID();                // the next box along the road
void Stage_GetNextEnd();              // it has been taken
bool Stage_LayerBoxReached(int box);  // the best run went so far
// Opens the next box, which is only that one, when it has been reached. A video doubles what it holds.
std::optional<Got> Stage_OpenLayerBox(int box, int times);
void Stage_CheckUnlockNext(int roomID);  // a run of the highest chapter has ended there

}  // namespace LocalSave
