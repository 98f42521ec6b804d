// Watches a fight for attacks that nobody could have seen coming: how long before it hurt the hero each monster had
// taken a pose, left the ground, rushed on or had the shot in the air, and whether the shots that it sent off together
// left a place beside them that two heroes fit in and that could be reached. And for what else no player should meet:
// two hits at once, a body that holds the hero, somebody beside him when the room begins, a monster that runs on one
// spot or stands in another.
//
//   Fairness fair;
//   fair.Watch();                                // after each frame
//   for (auto& [id, row] : fair.rows) { … }      // by character
//   for (auto& [what, fault] : fair.faults) { … }
//   fair.NextRoom();                             // forgets them
#pragma once

#include <algorithm>
#include <cmath>
#include <map>
#include <string>
#include <vector>

#include "battle/body_mask.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "engine/scene.h"
#include "engine/state_machine.h"
#include "maps/room_map.h"
#include "tables/weapons.h"
#include "weapons/bullets/area_bullets.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"
#include "weapons/red_lines.h"

class Fairness {
 public:
  static constexpr float kNever = 9;
  struct Row {
    int shots = 0, hits = 0, touches = 0;
    float hit = kNever, touch = kNever;  // the least seconds in which one of them could be seen coming
    float late = -kNever;                // how much longer the way out of its shots took than they did
    float wound = kNever;                // the least seconds in which it wound up for a shot
    float six = kNever;                  // and that one of its shots takes for six cells, unless a line had shown it
    void Add(const Row& more) {
      shots += more.shots, hits += more.hits, touches += more.touches;
      hit = std::min(hit, more.hit), touch = std::min(touch, more.touch), late = std::max(late, more.late);
      wound = std::min(wound, more.wound), six = std::min(six, more.six);
    }
  };
  std::map<int, Row> rows;
  struct Fault {
    int count = 0;
    float worst = 0;
  };
  std::map<std::string, Fault> faults;

  void NextRoom() { rows.clear(), faults.clear(), entered_ = frame_; }
  void Watch() {
    EntityBase* hero = GameLogic::Self();
    if (!hero || !GameLogic::Release() || GameLogic::Paused()) return;
    if (std::exchange(hero_, hero) != hero) hero->OnHitted.Add({this, &Fairness::Hit});
    if (float before = std::exchange(hurtAt_, hero->HittedLastTime); before != hurtAt_) {
      float apart = hurtAt_ - before;
      if (apart < kApart) Blame("two hits, " + std::to_string(striker_ ? striker_->ClassID : 0), kApart - apart);
      if (striker_) Explain(*hero);
    }
    striker_ = nullptr;
    ++frame_;
    lines_.clear();
    for (auto* line : engine::Scene::Get().FindComponents<BulletRedLineCtrl>()) {
      if (line->GetObject().Active()) lines_.push_back(line->GetObject().Position());
    }
    std::map<const EntityBase*, Body> bodies;
    for (auto& one : GameLogic::Release()->Entity().GetEntities()) {
      if (one) bodies[one.get()] = WatchBody(*one, *hero);
    }
    bodies_ = std::move(bodies);
    WatchPairs();
    WatchShots(*hero);
  }

 private:
  using Vec3 = engine::Vec3;
  static constexpr float kFrame = 1 / 60.f, kHero = 0.32f, kNear = 3;
  static constexpr int kAttack = 2;
  static constexpr float kApart = 0.5f, kHeld = 1.2f, kStuck = 3, kBeside = 3, kLined = 0.8f;
  static constexpr int kThrown = 2;
  struct Body {
    int id = 0, state = 0;        // 1: some pose; 2: winds up
    int posed = -1, rushed = -1;  // frames in which that began
    int shot = -99, calm = -99;   // its last shot; when it last did any of this
    Vec3 at;
    float radius = 0;
    bool near = false;         // it was that already when it began to rush
    Vec3 left{};               // runs on from there, since this frame
    int alone = 0;             // when nobody last stood in its place
    int ran = 0, lined = -99;  // and when a line on the floor last began below it
  };
  struct Shot {
    const EntityBase* by;
    int begun;  // its announcement; -1: the hero came too near to see one
    float gone, radius, speed, range;
    Vec3 from, at, way;
    bool beam;
  };

  float Since(int frame) const { return float(frame_ - frame) * kFrame; }
  static float Flat(Vec3 way) { return std::hypot(way.x, way.z); }

  Body WatchBody(const EntityBase& one, const EntityBase& hero) {
    auto found = bodies_.find(&one);
    Body body = found == bodies_.end() ? Body{.id = one.ClassID, .at = one.position(), .alone = frame_} : found->second;
    const AnimatorBase& plays = *one.m_AniCtrl;
    bool poses = one.position().y > 0.2f || plays.GetString("Run") != "Run";  // in the air; backs off before it charges
    for (const char* state : {"Skill", "Call", "Continuous"}) poses = poses || plays.IsCurrentState(state);
    engine::Object* figure =
        one.m_Body ? one.m_Body->Body.get() : nullptr;  // crouches for what is no attack of its own
    auto* squash = figure ? figure->Get<engine::StateMachine>() : nullptr;
    poses = poses || (squash && squash->CurrentState(1) == "shoots_soon");
    for (const char* sign : {"Might/Gather", "Might/Lane"}) {  // who charges out of its run
      engine::Object* shown =
          one.m_Body && one.m_Body->AnimatorBodyObj ? one.m_Body->AnimatorBodyObj->Find(sign) : nullptr;
      poses = poses || (shown && shown->Active());
    }
    int state = plays.IsCurrentState("AttackPrev") ? kAttack : poses;
    bool rushes = Flat(one.position() - body.at) > 1.3f * hero.m_EntityData->GetSpeed() * kFrame;
    if (rushes && body.rushed < 0) body.near = Flat(one.position() - hero.position()) < kNear + body.radius;
    if (!rushes || body.rushed < 0) body.rushed = rushes ? frame_ : -1;
    bool begins = state == kAttack && state != body.state;  // a dash and a leap have a pose of their own after that
    if (begins || (state != 0 && body.posed < 0)) body.posed = frame_;
    if (state != 0 || rushes || plays.IsCurrentState("AttackEnd")) body.calm = frame_;
    if (frame_ - std::max(body.calm + 6, body.shot + 36) > 0) body.posed = -1;
    body.state = state;
    bool runs = one.m_MoveCtrl && one.m_MoveCtrl->GetMoving() && !rushes;
    if (!runs || Flat(one.position() - body.left) > 0.3f) body.left = one.position(), body.ran = frame_;
    if (Since(body.ran) > kStuck)
      Blame("stuck, " + std::to_string(one.ClassID), Since(std::exchange(body.ran, frame_)));
    for (Vec3 line : lines_) {
      if (Flat(line - one.position()) < 2) body.lined = frame_;
    }
    if (float apart = Flat(one.position() - hero.position()); apart < kBeside && Since(entered_) < 0.2f) {
      Blame("begins beside the hero, " + std::to_string(one.ClassID), kBeside - apart);
    }
    WatchWalls(std::to_string(one.ClassID), one.position(), 0.1f);
    body.at = one.position();
    body.radius = one.mHitCtrl ? one.mHitCtrl->GetCollidersSize() : 0.4f;
    return body;
  }

  void WatchPairs() {
    for (auto one = bodies_.begin(); one != bodies_.end(); ++one) {
      Body& body = one->second;
      bool alone = std::none_of(std::next(one), bodies_.end(),
                                [&](auto& other) { return Flat(other.second.at - body.at) < 0.1f; });
      if (alone) body.alone = frame_;
      if (Since(body.alone) <= kStuck) continue;
      Blame("stands in another, " + std::to_string(body.id), Since(std::exchange(body.alone, frame_)));
    }
  }

  void WatchShots(const EntityBase& hero) {
    std::map<const BulletBase*, Shot> flying;
    std::map<const EntityBase*, std::vector<Shot>> volleys;
    for (auto& shot : GameLogic::Release()->Bullet().All()) {
      EntityBase* by = shot && !shot->Ended() ? shot->GetEntity() : nullptr;
      if (!by || GameLogic::IsSameTeam(by, &hero)) continue;
      if (shot->Speed > 0 && shot->GetObject().Position().y < 3) {
        WatchWalls(std::to_string(by->ClassID) + " " + std::to_string(shot->BulletID), shot->GetObject().Position(),
                   0.4f);
      }
      auto before = flying_.find(shot.get());
      Shot& now = flying[shot.get()];
      if (before != flying_.end() && before->second.gone <= shot->CurrentDistance && before->second.by == by) {
        now = before->second;
        now.at = shot->GetObject().Position(), now.gone = shot->CurrentDistance;
        continue;
      }
      auto body = bodies_.find(by);
      int begun = body == bodies_.end() || body->second.posed < 0 ? frame_ : body->second.posed;
      // What springs from another shot has been in the air with that one.
      Vec3 place = shot->GetObject().Position();
      if (Flat(place - by->position()) > 1.5f) {
        for (auto& [other, flies] : flying_) {
          if (flies.by == by && Flat(flies.at - place) < 1) begun = std::min(begun, flies.begun);
        }
      }
      if (body != bodies_.end()) body->second.shot = frame_;
      float turn = shot->bulletAngle * 3.14159265f / 180;
      auto* ball = shot->GetObject().Get<engine::SphereCollider>();
      float radius = ball ? ball->Radius() * shot->GetObject().LocalScale().x : 0.2f;
      Vec3 at = shot->GetObject().Position();
      bool near = Flat(by->position() - hero.position()) < kNear;
      now = {by,
             near && begun == frame_ ? -1 : begun,
             shot->CurrentDistance,
             radius,
             shot->Speed,
             shot->Distance,
             at,
             at,
             {std::sin(turn), 0, std::cos(turn)},
             dynamic_cast<BulletBeamBase*>(shot.get()) != nullptr};
      Row& row = rows[by->ClassID];
      ++row.shots;
      if (now.beam && begun >= 0) row.wound = std::min(row.wound, Since(begun));
      if (begun >= 0 && shot->Speed > 0 && at.y < 1.5f && !by->GetIsDead()) {
        row.wound = std::min(row.wound, Since(begun));
        float six = (6 - radius - kHero) / shot->Speed;
        bool thrown = shot->m_Data->Ballistic == kThrown;  // marks show where that falls
        bool lined = body != bodies_.end() && Since(body->second.lined) < kLined;
        if (shot->Distance >= 6 && !thrown && !lined) row.six = std::min(row.six, six);
      }
      if (at.y < 1.5f && shot->Speed > 0) volleys[by].push_back(now);
    }
    flying_ = std::move(flying);
    for (auto& [by, shots] : volleys) FindWayOut(rows[by->ClassID], *by, shots, hero);
  }

  // What goes on outside of the room looks as if the wall were none.
  void WatchWalls(const std::string& what, Vec3 at, float allowed) {
    float beyond = -GameLogic::Map().ToOuterWall(at, {});
    if (beyond > allowed) Blame("beyond the wall, " + what, beyond);
  }

  void Blame(const std::string& what, float much) {
    Fault& fault = faults[what];
    ++fault.count, fault.worst = std::max(fault.worst, much);
  }
  void Hit(EntityBase* by, int64_t change) {
    if (change < 0) striker_ = by;
  }
  // A beam is everywhere along its way.
  static float Apart(const Shot& shot, Vec3 place) {
    Vec3 to = place - shot.at;
    if (!shot.beam || to.x * shot.way.x + to.z * shot.way.z < 0) return Flat(to);
    return std::fabs(to.x * shot.way.z - to.z * shot.way.x);
  }
  // By what was it struck in this frame?
  void Explain(const EntityBase& hero) {
    auto body = bodies_.find(striker_);
    if (body == bodies_.end()) return;
    Row& row = rows[body->second.id];
    const Shot* nearest = nullptr;
    float least = 1.5f;
    for (auto& [key, shot] : flying_) {
      float apart = shot.by == striker_ ? Apart(shot, hero.position()) - shot.radius - kHero : least;
      if (apart < least) least = apart, nearest = &shot;
    }
    const Body& by = body->second;
    if (!nearest || (Flat(by.at - hero.position()) < by.radius + kHero + 0.1f && least > 0.3f)) {
      ++row.touches;
      held_ = holder_ == striker_ && Since(touched_) < kHeld ? held_ + 1 : 1;
      holder_ = striker_, touched_ = frame_;
      if (held_ >= 3) Blame("holds the hero, " + std::to_string(by.id), float(held_));
      int begun = by.posed >= 0 ? by.posed : by.rushed;
      if (by.rushed >= 0 && !by.near) row.touch = std::min(row.touch, Since(begun));
    } else {
      ++row.hits;
      if (nearest->begun >= 0) row.hit = std::min(row.hit, Since(nearest->begun));
    }
  }

  // The nearest place that none of them reaches.
  static void FindWayOut(Row& row, const EntityBase& by, const std::vector<Shot>& shots, const EntityBase& hero) {
    Vec3 me = hero.position();
    if (Flat(me - by.position()) < kNear + 1) return;  // whoever goes there takes what comes
    float soonest = kNever;
    for (const Shot& shot : shots) {
      if (Misses(shot, me, kHero) < 0) {
        soonest = std::min(soonest, std::max(0.f, Flat(me - shot.from) - kHero - shot.radius) / shot.speed);
      }
    }
    if (soonest == kNever) return;
    float late = kNever;
    for (float step = 0; step < 6 && late == kNever; step += 0.1f) {
      for (int i = 0; i < 16; ++i) {
        float turn = float(i) * 3.14159265f / 8;
        Vec3 place = me + Vec3{std::sin(turn), 0, std::cos(turn)} * step;
        bool free = std::all_of(shots.begin(), shots.end(),
                                [&](const Shot& shot) { return Misses(shot, place, 2 * kHero) > 0; });
        if (free) late = std::max(0.f, step - kHero) / hero.m_EntityData->GetSpeed() - soonest;
      }
    }
    row.late = std::max(row.late, late);
  }
  // How far beside somebody so wide it goes.
  static float Misses(const Shot& shot, Vec3 place, float width) {
    Vec3 to = place - shot.from;
    float along = to.x * shot.way.x + to.z * shot.way.z;
    if (along > shot.range + width) return 1;
    float beside = along < 0 ? Flat(to) : std::fabs(to.x * shot.way.z - to.z * shot.way.x);
    return beside - width - shot.radius;
  }

  int frame_ = 0, entered_ = 0, touched_ = -99, held_ = 0;
  float hurtAt_ = 0;
  const EntityBase *hero_ = nullptr, *striker_ = nullptr, *holder_ = nullptr;
  std::map<const EntityBase*, Body> bodies_;
  std::vector<Vec3> lines_;
  std::map<const BulletBase*, Shot> flying_;
};
