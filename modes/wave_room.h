// Rooms that fill in waves: the first comes when the hero crosses the middle, the next ones after a time or when nobody
// is left of the one before. A map's layer "layer1" is the room; each other layer is a wave.
#pragma once

#include <vector>

#include "core/sequence_pool.h"
#include "core/undo.h"
#include "maps/map_text.h"

class MapCreator;

// What the screen shows of it.
struct BattleLevelWaveData {
  bool showui = false;
  int currentwave = 0, maxwave = 0, lasttime = 0;  // seconds to the next one
};

class WaveRoom {
 public:
  explicit WaveRoom(MapCreator& creator) : creator_(creator) {}

  void Create();           // the room that the creator is about
  void Clear();            // nobody is left
  bool IsClear() const;    // and the door may open
  void BattleCacheInit();  // a run that is taken up again: no waves
  void KillSeq() { waveroom_pool_.Clear(); }
  const BattleLevelWaveData& Data() const { return data_; }

 private:
  void HeroMoved(engine::Vec3);
  void CreateNextWave();
  void CreateGoods();
  void Created();
  void SendUI(int time);

  MapCreator& creator_;
  int maxwave_ = -1, time_ = -1;  // the last wave's number, and the seconds between two
  int currentwave_ = -1;
  bool createend_ = false;  // the monsters of the latest one are there
  bool started_ = false;
  BattleLevelWaveData data_;
  std::vector<MapText::Layer> nodelist_;  // waves to come
  Vyx::Util::SequencePool waveroom_pool_;
  core::Undo undo_;
};
