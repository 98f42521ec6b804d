/*
 * Dresses a room: its colliders, gate, clouds, signs and boss stage. Created looks up the parts by
 * name and has to run before Init, which works on what was found; a part that a room lacks is
 * skipped. RoomControlBase switches the colliders and keeps the clouds moving, then hands on
 * through OnInit and OnOpenDoor, where RoomControl adds what the player sees.
 */
#include "modes/room_control.h"

#include "battle/doors.h"
#include "battle/game_logic.h"
#include "core/ask.h"
#include "core/chance.h"
#include "core/game_tools.h"
#include "engine/graphics/scene_text.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/input.h"
#include "engine/numbers.h"
#include "engine/resources.h"
#include "engine/sequence.h"
#include "engine/template.h"
#include "maps/room_map.h"
#include "media/sprite_manager.h"
#include "modes/room_stage.h"
#include "tables/chapters.h"
#include "tables/registry.h"

using engine::Object;
using engine::Sequence;

namespace {

constexpr float kCloudMinDistance = 4, kSide = 15;  // between the two; where they come from and go to

void Show(const engine::Ref<Object>& object, bool value) {
  if (object) object->SetActive(value);
}

// In the first run and in activities bosses wait in rooms that are not named after them.
bool HasBoss(const RunRoom& room) {
  // Reads the map that is current now, so the room's own map has to be loaded before this is
  // asked.
  const RoomMap& map = GameLogic::Map();
  auto& cells = map.GetCreatePositionList();
  return room.IsBossRoom() ||
         std::ranges::any_of(cells, [&](Cell c) { return GetGoodType(map.GetGoodID(c)) == MapGoodType::Boss; });
}

int StyleID() { return Tables().Stage_Level_stagechapter().GetStyleID(); }

}  // namespace

void RoomControlBase::Created() {
  if (Object* walls = GetObject().Find("Collider")) {
    door_ = walls->Find("door");
    up_ = walls->Find("up");
    upSide_ = walls->Find("upside");
  }
  if (Object* clouds = GetObject().Find("Cloud")) {
    clouds_[0].object = clouds->Find("cloud01");
    clouds_[1].object = clouds->Find("cloud02");
  }
}

void RoomControlBase::Init(const Mode_LevelData& data) {
  InitCloud(data);
  OnInit(data);
}

// The colliders work against each other: open means door_ and upSide_ on and up_ off, closed the
// reverse.
void RoomControlBase::OpenDoor(bool value) {
  Show(door_, value);
  Show(up_, !value);
  Show(upSide_, value);
  OnOpenDoor(value);
}

Object& RoomControlBase::Parent(engine::Ref<Object>& parent, const char* name) {
  // A doomed parent still exists but is about to go, and would take along whatever is put under
  // it; so a new one is made.
  if (!parent || parent->Doomed()) parent = &Object::Make(name, &GetObject());
  return *parent;
}
void RoomControlBase::ClearGoods() { DestroyChildren(GoodsParent()); }
void RoomControlBase::ClearGoodsDrop() { DestroyChildren(GoodsDropParent()); }

// --- clouds: one is fast, one slow; they never share a height ---

void RoomControlBase::InitCloud(const Mode_LevelData& data) {
  // Clouds are set up once. A second Init would otherwise start another drift for each cloud
  // beside the running one.
  if (std::exchange(bCloudInit_, true)) return;
  // A RoomHeight of 22 gives 10, so clouds lie between -10 and 10.
  if (data.room) randomheight_ = float(data.room->RoomHeight) / 2.2f;
  // Placeholders far outside a usual room, so that the first cloud's height is not limited by the
  // second, which has none yet.
  clouds_[0].y = -100;
  clouds_[1].y = -200;
  int quick = GameLogic::Random(0, 100) < 50 ? 0 : 1;
  clouds_[quick].time = GameLogic::Random(70.f, 90.f);
  clouds_[1 - quick].time = GameLogic::Random(120.f, 140.f);
  // One cloud enters from the side while the other starts near the middle, so the sky is not empty
  // at first.
  Drift(0, kSide, true);
  Drift(1, GameLogic::Random(-5.f, 5.f), true);
}

void RoomControlBase::Drift(int index, float from, bool elsewhere) {
  Cloud& cloud = clouds_[index];
  if (!cloud.object) return;
  if (elsewhere) cloud.y = CloudDepth(index);
  cloud.object->SetLocalPosition({from, 0, cloud.y});
  // One that began within the room crosses it once more at the same height.
  bool first = from != kSide;
  // The time shrinks with the way, so the speed is the same from any start. With time 80, a start
  // at 15 takes 30 / 30 * 80 = 80 seconds, one at 0 takes 15 / 30 * 80 = 40. At the far side Drift
  // is called again from kSide, which keeps the cloud going.
  Sequence::Make(this)
      .Append(LocalMoveTo(*cloud.object, engine::Axis::X, -kSide, (from + kSide) / (2 * kSide) * cloud.time)
                  .Ease(engine::Ease::Linear))
      .Call({this, [this, index, first] { Drift(index, kSide, !first); }});
}

// Draws until the heights are at least 4 apart, but gives up after 200 tries, since a low room may
// have no such place. With randomheight_ 3 and the other cloud at 0.5 the greatest distance is
// 3.5, so the result is the far edge, -3.
float RoomControlBase::CloudDepth(int index) const {
  float other = clouds_[1 - index].y, depth = 0;
  for (int draws = 0; draws < 200; ++draws) {
    depth = GameLogic::Random(-randomheight_, randomheight_);
    if (std::abs(depth - other) >= kCloudMinDistance) return depth;
  }
  return other > 0 ? -randomheight_ : randomheight_;  // as far from it as a low room allows
}

// --- the gate ---

void RoomGateCtrl::Fields(engine::Fields& f) { f(FIELDS(gata1))("doorAnimator", doorAnimator, engine::Need::Optional); }

void RoomGateCtrl::OpenDoor(bool value) {
  // Made at the first call, even a closing one, and then only shown or hidden. OnInit closes the
  // door first, so the effect is there before the door opens.
  if (gata1 && !effect_) {
    std::string number = engine::ToText(StyleID());
    // The number is padded to two digits: style 3 loads dooreffect03, style 12 dooreffect12.
    std::string path = "Game/Map/DoorEffect/dooreffect" + std::string(number.size() < 2 ? 1 : 0, '0') + number;
    effect_ = engine::MakeFrom(path, &gata1->GetObject());
    if (effect_) effect_->SetLocalPosition({});
  }
  if (gata1) gata1->sprite = SpriteManager::GetMap(value ? "gateopen" : "gateclose");
  Show(effect_, value);
  if (doorAnimator) doorAnimator->SetBool("Open", value);
}

// --- the room ---

void RoomControl::Created() {
  RoomControlBase::Created();
  layerObj_ = GetObject().Find("WallUp/Layer/Map_LayerIcon");
  bossObj_ = GetObject().Find("WallUp/Layer/BossParent");
  if (Object* gate = GetObject().Find("WallUp/gate")) mGateCtrl_ = gate->Get<RoomGateCtrl>();
  if (Object* stage = GetObject().Find("Stage")) stage_ = stage->Get<RoomStage>();
  for (engine::SceneText* text : GetObject().GetAllBelow<engine::SceneText>()) {
    text->sorting = "Player";
    // Each text gets an order of its own, 990, 991 and so on, so no two of them tie within the
    // layer.
    text->order = 990 + int(texts_layer_.size());
    texts_layer_.push_back(text);
  }
}

void RoomControl::OnInit(const Mode_LevelData& data) {
  // Closes first, so the room starts shut whatever state the door was left in.
  OpenDoor(false);
  core::Ask<battle::Guide>().GuideBattleNext();
  const auto& [room, next] = data;
  if (room) SetText(engine::ToText(room->RoomID));
  // The sign announces the next room, while the stage below belongs to this one. Before a boss
  // room the number gives way to the boss sign; room 0 shows no number either.
  bool boss = next && next->IsBossRoom();
  LayerShow((!room || room->RoomID > 0) && !boss);
  // Has to follow LayerShow, because OnLayerShow switches bossObj_ off.
  Show(bossObj_, boss);
  if (stage_) {
    bool waits = room && HasBoss(*room);
    stage_->GetObject().SetActive(waits);
    if (waits) stage_->Begin();
  }
  Object* dry = GetObject().Find("WallUp/nowater");
  // Touched only for style 3; with other styles the object stays as the template has it.
  if (dry && room && StyleID() == 3) dry->SetActive(!GameLogic::Map().GetStage3MiddleWater());
}

void RoomControl::OnOpenDoor(bool show) {
  m_bOpenDoor_ = show;
  if (mGateCtrl_) mGateCtrl_->OpenDoor(show);
  if (auto* sign = layerObj_ ? layerObj_->Get<engine::StateMachine>() : nullptr) sign->SetBool("Open", show);
}
void RoomControl::OnLayerShow(bool value) {
  Show(layerObj_, value);
  Show(bossObj_, false);
}
void RoomControl::OnSetText(std::string_view value) {
  for (auto& text : texts_layer_) {
    if (text) text->SetText(value);
  }
}

// For trying out doors on a computer: only the eye is let through.
void RoomControl::FrameStep() {
  // Calls OnOpenDoor and not OpenDoor, so gate and sign change but the colliders stay as they are.
  if (engine::Input::Get().WentDown(engine::Key::G)) OnOpenDoor(true);
}
