// Builds rooms: finds a map by its name, reads it into GameLogic::Map(), and puts into the room what it says.
//
//   MapCreator& creator = GameLogic::Release()->MapCreatorCtrl();
//   creator.CreateMap({.roomctrl = &room, .roomid = 3, .resourcesid = 1, .tmxid = "c1r03_1"});
//
// Free places and ways are asked of GameLogic::Map() (maps/room_map.h).
#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>

#include "battle/doors.h"
#include "core/ask.h"
#include "core/sequence_pool.h"
#include "engine/callback.h"
#include "maps/room_map.h"
#include "modes/room_control.h"
#include "modes/wave_room.h"

class EntityBase;

class MapCreator : public engine::Live, public core::Answers<battle::Newcomers> {
 public:
  using Vec3 = engine::Vec3;

  struct Transfer {
    engine::Ref<RoomControlBase> roomctrl{};
    int roomid = 0, resourcesid = 1;  // the room object's size, which is its Room_room row
    std::string tmxid{};
    bool delay = false;                      // goods and monsters come 0.9 s later, after an effect
    RoomType roomtype = RoomType::eInvalid;  // then the map's name says it
    engine::Callback<void()> created{};      // another wave has come, or there is none to wait for
  };

  struct CreateData {
    int entityid = 0;
    float x = 0, y = 0;  // in x and z
    bool m_bElite = false, bDivide = false, bCall = false;
  };

  // --- maps by name ---
  // None when there is none that can be played, which is reported once; `source` says who asked.
  const MapText* GetTmx(std::string_view tmxid, std::string_view source);
  bool HaveTmx(std::string_view tmxid) { return GetTmx(tmxid, "HaveTmx"); }
  int GetRoomHeight(std::string_view source, std::string_view tmxid);  // 11 without a map
  int GetRoomResourceID(std::string_view tmxid);                       // the room object that fits it

  // --- rooms ---
  void CreateMap(const Transfer& t);
  void CreateOneGoods(int GoodsID, int x, int y);              // whatever it is
  engine::Object* CreateGood(int GoodsID, int x, int y);       // none without a template
  engine::Object* CreateGoodExtra(int GoodsID, int x, int y);  // the same, but no water and no ends of traps

  // --- monsters; none when there is no template ---
  EntityBase* CreateEntity(const CreateData& data);
  EntityBase* CreateEntityOneWorld(const CreateData& data);
  EntityBase* CreateDivideEntity(int entityid, float x, float z) override;  // split off another one
  EntityBase* CreateEntityCall(int entityid, float x, float z) override;    // summoned

  // --- chapters whose rooms fill in waves ---
  void waveroom_currentwave_clear() { waves_.Clear(); }  // nobody is left: the next one may come
  bool waveroom_is_clear() const { return waves_.IsClear(); }
  void waveroom_battlecache_init() { waves_.BattleCacheInit(); }  // in a run that is taken up again there are none
  void waveroom_killseq() { waves_.KillSeq(); }

 private:
  friend class WaveRoom;
  static constexpr float kCreateDelay = 0.9f;  // from the effect to the monster

  std::optional<MapText> Accept(std::string_view text, std::string* error);
  void InitTiledMap2Goods();
  const MapText& ReadMap();
  void ReadLayer(const CellGrid<int>& cells);
  void PlayCreateEffects();
  bool StandsAlready(Cell at) const;
  void CreateAllGoods();
  engine::Object* Place(int GoodsID, Cell at);
  void DealTrap();
  void DealWater();
  void InitHeroMode();

  std::map<std::string, std::optional<MapText>, std::less<>> maps_;  // by path; each is read once
  Transfer now_;
  RoomType mRoomType_ = RoomType::eInvalid;
  std::vector<Cell> elites_;
  std::vector<Cell> taken_;  // places of the wave that comes, where one of its kind stands already
  std::set<int> missing_;    // goods without a template; each is reported once
  Vyx::Util::SequencePool mSequencePool_;
  WaveRoom waves_{*this};
};
