// The test player. It plays with the stick and buttons that a thumb has: stands to shoot, steps out of the way of
// shots, goes to the door, picks skills, and gives up when it has died.
//
//   TestPlayer player(play, TestPlayer::Good);
//   for (const TestPlayer::Room& room : player.PlayRun()) …
#pragma once

#include <map>

#include "app/driver.h"
#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/heading.h"
#include "engine/scene.h"
#include "maps/room_map.h"
#include "modes/release_mode_manager.h"
#include "ui/button_ctrl.h"
#include "ui/window_ui.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"

// Plays a whole run through the Driver's touches alone and returns a record of each room. PlayRun
// starts it and repeats Step, which first answers a waiting window, then lets Look open the room's
// record, and then picks one thing to do: walk on when the room is empty, finish a dodge, start
// one that Danger asks for, go nearer, or stand still. Movement goes through Go and Pull, which
// hold one finger down until LetGo. Damage comes in by the hero's event, not by Step.
class TestPlayer : public engine::Live {
 public:
  enum Hand { Clumsy, Good };  // one sees shots late and picks any skill
  struct Room {
    int room = 0;
    float seconds = 0;  // until nobody was left
    int hits = 0, level = 1;
    // Sums of health lost, as positive numbers.
    std::map<int, int64_t> hurtBy;  // by character; 0: whatever has none
    // Overwritten in each step while the hero lives, so these are the last values seen in that
    // room; death does not set health to 0 here.
    int64_t health = 0, most = 0;
  };

  TestPlayer(Driver& play, Hand hand) : play_(play), hand_(hand) {}

  // From the menu until the result has closed. A room that takes five minutes ends it.
  std::vector<Room> PlayRun() {
    rooms_.clear();
    won = stuck = false;
    if (!play_.Tap("Play")) return rooms_;
    play_.Until(600, [] { return GameLogic::Self() != nullptr; });
    while (GameLogic::InGame() && !stuck) Step();
    LetGo();
    // The result is answered inside the condition, so windows are dealt with until the main one is
    // open or the limit is reached.
    play_.Until(1200, [this] { return Answer(), WindowUI::IsWindowOpened(WindowID_Main); });
    return rooms_;
  }
  bool won = false, stuck = false;

 private:
  static constexpr engine::Vec2 kStick{360, 300};
  static constexpr int kLongest = 60 * 300;  // frames

  void Step() {
    EntityBase* hero = GameLogic::Self();
    // Counts up to 18000 steps; Look sets it back in each new room.
    if (++frames_ > kLongest) stuck = true;
    bool runs = GameLogic::Release()->Game().roomState == RoomState::Runing && !GameLogic::Paused();
    // The thumb must leave the stick before a frame passes here, or the hero would go on walking
    // by the last pull.
    if (Answer() || !runs || !hero || hero->GetIsDead()) return LetGo(), play_.Frames(1);
    Look(*hero);
    int enemies = GameLogic::Release()->Entity().GetActiveEntityCount();
    Room& now = rooms_.back();
    if (enemies > 0) {
      now.seconds += 1.f / 60;
      now.level = hero->m_EntityData->Level;
    }
    now.health = hero->m_EntityData->CurrentHP;
    now.most = hero->m_EntityData->MaxHP;
    if (enemies == 0) return Go(*hero, {0, 0, 40});
    if (dodge_ > 0) return --dodge_, Pull(aside_);
    if (engine::Vec3 way = Danger(*hero); way != engine::Vec3{}) {
      aside_ = way;
      // No frame is played on this path: the next Step begins to pull, and goes on for 14 or 24
      // steps without looking again.
      dodge_ = hand_ == Good ? 14 : 24;
      return;
    }
    // Nobody hit for a while: nearer.
    int64_t left = 0;
    for (auto& one : GameLogic::Release()->Entity().GetEntities()) {
      if (one && one->m_EntityData) left += one->m_EntityData->CurrentHP;
    }
    // Any change of the enemies' summed health, up or down, counts as action and starts the wait
    // anew.
    if (std::exchange(left_, left) != left) quiet_ = 0;
    EntityBase* enemy = GameLogic::Release()->Entity().GetNearTarget(*hero);
    if (++quiet_ > 120 && enemy) {
      // Without a hit it stands for 120 steps, walks for 46 (quiet_ from 121 to 166), then stands
      // again. Steps spent on dodging do not count.
      if (quiet_ > 165) quiet_ = 0;
      return Go(*hero, enemy->position());
    }
    LetGo();
    play_.Frames(1);
  }

  // A window that waits for an answer gets one.
  bool Answer() {
    if (WindowUI::IsWindowOpened(WindowID_ChooseSkill)) {
      LetGo();
      play_.Frames(20);
      // picks_ is raised first, so the cards go 1, 2, 0, 1. If the card cannot be tapped the close
      // button is tried; the answer is true in either case.
      const char* cards[] = {"Column0", "Column1", "Column2"};
      return play_.Tap(cards[++picks_ % 3]) || play_.Tap("closeButton"), true;
    }
    if (WindowUI::IsWindowOpened(WindowID_GameOver)) won |= BattleModuleData::Get().Win();
    bool waits = GameLogic::Paused() || !GameLogic::InGame() || WindowUI::IsWindowOpened(WindowID_GameOver);
    if (!waits || WindowUI::IsWindowOpened(WindowID_BattleLoad)) return false;
    LetGo();
    play_.Frames(20);
    // Whatever offers something: one button after the other, until it has gone.
    std::vector<engine::Ref<engine::Object>> buttons;
    engine::Scene::Get().ForEachActive([&](engine::Component& component) {
      if (dynamic_cast<ButtonCtrl*>(&component)) buttons.push_back(&component.GetObject());
    });
    ++presses_;
    // Each call starts one button further, so one that changes nothing cannot hold up the run. Of
    // three buttons, presses_ = 1 tries 1, 2, 0 and stops at the first tap that succeeds.
    for (size_t i = 0; i < buttons.size(); ++i) {
      auto& button = buttons[(i + size_t(presses_)) % buttons.size()];
      // A button that has gone since the list was made passes for "Play" and is skipped, so the
      // empty reference is not followed.
      std::string name = button ? button->name : "Play";
      bool leaves =
          name == "Button_Home" || name == "Button_Pause" || name.starts_with("Play") || name.ends_with("BuffAd");
      if (!leaves && play_.Tap(*button)) break;
    }
    return true;
  }

  void Look(EntityBase& hero) {
    int room = BattleModuleData::Get().GetCurrentRoomID();
    if (rooms_.empty() || rooms_.back().room != room) {
      rooms_.push_back(Room{room, 0, 0, 1, {}, 0, 0});
      frames_ = quiet_ = 0;
    }
    // One subscription for each hero: a second would count its hits twice.
    if (watched_ == &hero) return;
    watched_ = &hero;
    hero.OnHitted.Add({this, &TestPlayer::Hurt});
  }
  // Only losses count: a change of -30 adds one hit and 30 to the attacker's sum. Look adds a room
  // before it subscribes this, since rooms_.back() needs one.
  void Hurt(EntityBase* by, int64_t change) {
    if (change >= 0) return;
    ++rooms_.back().hits;
    rooms_.back().hurtBy[by ? by->ClassID : 0] -= change;
  }

  // Which way to step out of what comes, or nowhere.
  engine::Vec3 Danger(EntityBase& hero) const {
    float see = hand_ == Good ? 0.7f : 0.25f, wide = hand_ == Good ? 0.9f : 0.6f;
    engine::Vec3 at = hero.position();
    for (auto& bullet : GameLogic::Release()->Bullet().All()) {
      if (!bullet || !bullet->GetInit() || GameLogic::IsSameTeam(bullet->GetEntity(), &hero)) continue;
      engine::Vec3 to = at - bullet->GetObject().Position();
      to.y = 0;
      engine::Vec3 way = Vyx::Util::Utils::GetDirection(bullet->bulletAngle);
      float along = Dot(to, way), beside = (to - way * along).Length();
      // A bullet with speed 10 flies along z from 0, the hero stands at x 0.5, z 4: along is 4,
      // beside 0.5. Good looks 7 ahead and steps aside; Clumsy looks only 2.5 ahead and does not
      // see it yet. A negative along means that it has passed.
      if (along < 0 || along > std::max(bullet->Speed, 3.f) * see || beside > wide) continue;
      engine::Vec3 side{way.z, 0, -way.x};
      // To the side where the hero already is, which is the shorter way out.
      return Dot(to, side) >= 0 ? side : side * -1;
    }
    for (auto& one : GameLogic::Release()->Entity().GetEntities()) {
      // An empty entry is put 9 away, beyond the 1.8 that matter.
      engine::Vec3 away = one ? at - one->position() : engine::Vec3{9, 0, 0};
      away.y = 0;
      if (hand_ == Good && away.Length() < 1.8f && away.Length() > 0.01f) return away.Normalized();
    }
    return {};
  }

  // --- the thumb ---
  void Go(EntityBase& hero, engine::Vec3 place) {
    auto cells = GameLogic::Map().FindingPath(hero.position(), place);
    // Whenever next is used it is 1, the cell after the first. For an empty path the subtraction
    // wraps round, but then the way leads straight to the place.
    size_t next = cells.size() > 2 ? 1 : cells.size() - 1;
    Pull((cells.size() > 1 ? GameLogic::Map().GetWorldPosition(cells[next]) : place) - hero.position());
  }
  void Pull(engine::Vec3 way) {
    way = way.Normalized();
    // The finger goes down once, in the middle of the stick, and stays down between calls. The
    // floor's z becomes the screen's y: a way of {0, 0, 1} drags to 360, 380.
    if (!std::exchange(down_, true)) play_.Slide(kStick, kStick, 1, false);
    play_.Drag(kStick + engine::Vec2{way.x, way.z} * 80);
  }
  void LetGo() {
    if (std::exchange(down_, false)) play_.LetGo();
  }

  Driver& play_;
  Hand hand_;
  std::vector<Room> rooms_;
  engine::Ref<EntityBase> watched_;
  engine::Vec3 aside_;
  int frames_ = 0, quiet_ = 0, dodge_ = 0, picks_ = 0, presses_ = 0;
  int64_t left_ = 0;
  bool down_ = false;
};
