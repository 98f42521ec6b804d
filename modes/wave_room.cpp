/*
 * Runs a room's waves on top of MapCreator. Create resets everything and builds the base layer,
 * and HeroMoved starts the first wave. CreateNextWave draws one of the layers left, has its goods
 * made after a delay and sets a timer for the wave after it; Clear brings that one early. The door
 * depends on currentwave_ and createend_ together.
 */
#include "modes/wave_room.h"

#include <algorithm>
#include <climits>

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "core/chance.h"
#include "core/notify_const.h"
#include "modes/map_creator.h"
#include "save/battle_in.h"
#include "tables/chapters.h"
#include "tables/registry.h"
#include "ui/facade.h"
#include "ui/window_ui.h"

void WaveRoom::Create() {
  undo_.End();
  KillSeq();
  maxwave_ = time_ = currentwave_ = -1;
  createend_ = started_ = false;
  const auto& chapter = Tables().Stage_Level_stagechapter();
  RoomType kind = creator_.mRoomType_;
  if (kind == RoomType::eNormal) {
    // Waves count from 0, so three of them give 2. Other kinds of room keep -1 and are clear from
    // the start.
    maxwave_ = chapter.waveroom_get_monsterwave() - 1;
    time_ = chapter.waveroom_get_monsterwave_time();
  } else if (kind == RoomType::eBoss) {
    maxwave_ = chapter.waveroom_get_bosswave() - 1;
    time_ = chapter.waveroom_get_bosswave_time();
  }
  BattleCacheInit();
  if (EntityBase* hero = GameLogic::Self(); hero && maxwave_ >= 0) {
    undo_.Subscribe(*hero, hero->Event_PositionBy, {this, &WaveRoom::HeroMoved});
  }

  const MapText& map = creator_.ReadMap();
  nodelist_ = map.layers;
  auto base = std::find_if(nodelist_.begin(), nodelist_.end(), [](auto& layer) { return layer.name == "layer1"; });
  CellGrid<int> cells = (base == nodelist_.end() ? nodelist_.front() : *base).cells;
  if (base != nodelist_.end()) nodelist_.erase(base);
  creator_.ReadLayer(cells);
  creator_.CreateAllGoods();
}

void WaveRoom::BattleCacheInit() {
  if (!LocalSave::BattleIn_GetIn()) return;
  createend_ = true;
  // Higher than any maxwave_, so HeroMoved and Clear start nothing and IsClear is true.
  currentwave_ = INT_MAX;
}

void WaveRoom::HeroMoved(engine::Vec3) {
  EntityBase* hero = GameLogic::Self();
  if (started_ || !hero || hero->position().z < 0) return;
  started_ = true;
  if (currentwave_ < maxwave_) CreateNextWave();
}

void WaveRoom::CreateNextWave() {
  // The map has fewer layers than the chapter has waves: jumping to the last number lets IsClear
  // come true.
  if (nodelist_.empty()) {
    currentwave_ = maxwave_;
    return Created();
  }
  auto next = nodelist_.begin() + GameLogic::Random(0, int(nodelist_.size()));
  GameLogic::Map().ReadWave(next->cells);
  nodelist_.erase(next);
  ++currentwave_;
  SendUI(time_);
  // Until CreateGoods has run nobody is there yet, and Clear must not take that for a beaten wave.
  createend_ = false;
  creator_.PlayCreateEffects();
  waveroom_pool_.Get().Wait(MapCreator::kCreateDelay).Call({this, &WaveRoom::CreateGoods});
  if (currentwave_ < maxwave_) waveroom_pool_.Get().Wait(float(time_)).Call({this, &WaveRoom::CreateNextWave});
}

void WaveRoom::CreateGoods() {
  creator_.CreateAllGoods();
  Created();
}

// A wave without monsters, or none at all, leaves nobody whose death would open the door.
void WaveRoom::Created() {
  createend_ = true;
  if (creator_.now_.created) creator_.now_.created();
}

void WaveRoom::Clear() {
  if (currentwave_ >= maxwave_ || !createend_) return;
  // Drops the timer that still waits for the next wave, which would otherwise bring one more on
  // top of this.
  KillSeq();
  CreateNextWave();
}
bool WaveRoom::IsClear() const { return maxwave_ < 0 || (createend_ && currentwave_ >= maxwave_); }

void WaveRoom::SendUI(int time) {
  data_.maxwave = maxwave_ + 1;
  data_.currentwave = currentwave_ + 1;
  // Of three waves, the first two show the countdown; the last has nothing to wait for.
  data_.showui = data_.maxwave >= 2 && data_.currentwave < data_.maxwave;
  data_.lasttime = time;
  WindowUI::SendNotification(NotifyConst::BattleUI::level_wave_update, data_);
}
