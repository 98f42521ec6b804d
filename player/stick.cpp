// Where the test player's thumb pulls the stick.
#include "actors/entity_hero.h"
#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/game_node.h"
#include "engine/input.h"
#include "engine/scene.h"
#include "engine/screen.h"
#include "modes/release_mode_manager.h"
#include "player/player.h"
#include "weapons/bullets/area_bullets.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"
#include "weapons/red_lines.h"

// Counted from this start of the game on, so that a test goes the same way whatever has run before it.
int TestPlayer::Chance(const BulletBase& bullet) {
  // A number from 0 to 99 that stays with the bullet, so one that is overlooked stays overlooked.
  // The first four bullets get 0, 37, 74 and 11; a hundred in a row get a hundred different ones.
  return int(bullets_.try_emplace(bullet.GetObject().Id(), bullets_.size()).first->second * 37 % 100);
}
bool TestPlayer::IsBomb(const BulletBase& bullet) { return bullet.BulletID >= kLaidBomb && bullet.BulletID <= kFire; }

void TestPlayer::Touch(Vec3 way) {  // on the ground; none: the thumb is lifted
  engine::Input& input = engine::Input::Get();
  const engine::Vec2 rest{360, 300};
  // Positions here are in units of the layout, the input wants pixels.
  float scale = 1 / engine::Screen::Get().UnitsPerPixel();
  // Shorter than 0.1 counts as no way at all, which also keeps the division by the pull's length
  // below from meeting zero.
  if (way.SquareLength() < 0.01f) {
    if (down_) input.TouchUp(0, rest * scale);
    down_ = false;
    return;
  }
  // A stick that was hidden for a moment has its middle where it then finds the thumb: it is set down anew at times.
  if (down_ && ++held_ > 20) input.TouchUp(0, rest * scale), down_ = false;
  // Also follows the lifting just above, so the thumb is down again within the same call.
  if (!down_) input.TouchDown(0, rest * scale), held_ = 0;
  down_ = true;
  // The room is seen at a slant: depth on the ground is turned into height on the screen.
  engine::Vec2 pull{way.x, way.z / RoomMap::kDepth};
  float trembles = 98 + float(chance_() % 5);  // no thumb is ever still
  // The pull is brought to a length of 98 to 102 whatever the way's length was, so the way gives a
  // direction and no speed.
  input.TouchMove(0, (rest + pull * (trembles / pull.Length())) * scale);
}

bool TestPlayer::Blocked(Vec3 at, int outside) {
  const RoomMap& map = GameLogic::Map();
  // A place off the grid gets the value passed as outside, so the caller decides whether it is
  // blocked. Without a map nothing is.
  return map.Width() > 0 && map.GetFindPathRect().At(map.GetRoomXY(at), outside) != 0;
}

bool TestPlayer::OnTrap(Vec3 at) {
  const RoomMap& map = GameLogic::Map();
  int good = map.Width() > 0 ? map.GetGoodID(map.GetRoomXY(at)) : 0;
  return good >= 1002 && good <= 1005;  // embers, vents, spikes, blades
}

bool TestPlayer::Free(Vec3 from, Vec3 to) {
  // Two lines are tested, 0.35 to either side of the middle, because a body is wider than a point.
  Vec3 way = Vec3{to.x - from.x, 0, to.z - from.z}.Normalized(), side{way.z * 0.35f, 0, -way.x * 0.35f};
  // Begins one step ahead and ends before the goal, so neither the starting point nor the goal is
  // itself tested.
  for (float gone = 0.3f; gone < Flat(from, to); gone += 0.3f) {
    if (Blocked(from + way * gone + side, 0) || Blocked(from + way * gone - side, 0)) return false;
  }
  return true;
}

TestPlayer::Vec3 TestPlayer::Towards(Vec3 from, Vec3 to) {
  RoomMap& map = GameLogic::Map();
  Vec3 next = to;
  if (map.Width() > 0 && !Free(from, to)) {
    // Used when something is in the way. Of the first eight cells, the farthest that can be
    // reached in a straight line becomes the next goal, which cuts the corners of the path.
    // Without a path it heads straight for the goal.
    auto way = map.FindingPath(from, to);
    size_t last = std::min<size_t>(way.size(), 8);
    while (last > 2 && !Free(from, map.GetWorldPosition(way[last - 1]))) --last;
    // Too far from the middle of the first cell: that one first, or the body would catch on a
    // corner.
    if (last == 2 && Flat(from, map.GetWorldPosition(way[0])) > 0.5f) last = 1;
    if (last > 0) next = map.GetWorldPosition(way[last - 1]);
  }
  return Vec3{next.x - from.x, 0, next.z - from.z}.Normalized();
}

TestPlayer::Vec3 TestPlayer::OpenPlace(Vec3 it, Vec3 me) {
  Vec3 best = it;
  float least = 1e9f;
  for (int i = 0; i < 16; ++i) {
    // Sixteen directions around the place, each with a reach of 3 to 5 drawn by chance.
    float turn = float(i) * 3.14159265f / 8, reach = 3 + float(chance_() % 3);
    Vec3 way{std::sin(turn), 0, std::cos(turn)};
    float free = 0.8f;  // whoever stands in a stone's place is hit there too
    while (free < reach && !Blocked(it + way * free)) free += 0.3f;
    Vec3 place = it + way * free;
    // The nearest wins, but 10 more for a place that has no clear line to the middle, and 20 more
    // for one that is nearly where the player stands, as going there would change nothing.
    float costs = Flat(place, me) + (Free(it + way, place) ? 0.f : 10.f) + (Flat(place, me) < 1.5f ? 20.f : 0.f);
    // Counts if the way out was open to its full reach and the place is off the walls. If none is,
    // the result is the place that was asked about.
    if (free >= reach && Edge(place) > 0.6f && costs < least) least = costs, best = place;
  }
  return best;
}

void TestPlayer::Decide() {
  const EntityHero& hero = *Hero();
  const Vec3 me = hero.position();
  const EntityManager::List monsters = GameLogic::Release()->Entity().GetEntities();
  // The order matters: ChooseStand sets seeks_, which decides on shooting, and FindLanes fills
  // what BestWay weighs at the end.
  const Foes foes = Look(hero, monsters);
  ChooseStand(foes, me);
  const bool leaves = Rooms()->IsDoorOpen(), attacks = BattleModuleData::Get().Rules().AttackEnable;
  bool shoots = foes.inReach && !seeks_;
  // Danger reads this: traps count for someone who means to stand still.
  stays_ = shoots && !leaves;
  Vec3 goal{};
  if (!leaves && (!attacks || Bombs())) {
    goal = FindSafety(me);
    // FindSafety's goal has length 1, or 4 if the hero's own cell burns. Squared that is 1 or 16,
    // so he goes on shooting in the first case and just runs in the second.
    shoots = shoots && attacks && goal.SquareLength() < 2;  // out of the fire first
  } else if (leaves || !foes.near) {
    goal = ToDoor(me, leaves);
  } else if (!shoots) {
    goal = Towards(me, seeks_ ? stand_ : foes.near->position());
  }
  // Now and then the goal is forgotten: with a blind of 30, in 10 of 100 calls. Dangers are still
  // avoided then.
  if (chance_() % 100 < unsigned(hand_.blind) / 3) goal = {};
  // FindLanes drops a place when it sees its boss again, which does not happen once the list is
  // empty.
  if (!foes.near) falls_.clear();
  FindLanes(hero, monsters);
  Touch(BestWay(hero, monsters, goal, shoots && !leaves));
}

TestPlayer::Foes TestPlayer::Look(const EntityHero& hero, const EntityManager::List& monsters) {
  Foes foes;
  for (auto& one : monsters) {
    if (!one || one->GetIsDead()) continue;
    foes.health += one->m_EntityData->CurrentHP;
    if (!foes.near || Flat(one->position(), hero.position()) < Flat(foes.near->position(), hero.position())) {
      foes.near = one.get();
    }
    // One monster in reach is enough, while the loop goes on for the health and the nearest.
    foes.inReach =
        foes.inReach || (one->GetIsInCamera() && one->GetColliderEnable() && GameLogic::GetCanHit(hero, one.get()));
  }
  return foes;
}

void TestPlayer::ChooseStand(const Foes& foes, Vec3 me) {
  room_.foes = std::max(room_.foes, foes.health);
  // Compares with the last look and stores the new health in one step. gained_ is thus the last
  // frame in which the foes lost some.
  if (foes.health < std::exchange(last_, foes.health)) gained_ = frame_;
  // A thin line may pass a stone where a shot does not, and those far off are hit only by chance: whoever achieves
  // next to nothing in four seconds goes where nothing stands between them, and tries again from there.
  if (foes.near && frame_ > judged_ + 240) {
    // Compared with the health at the last judgement: from 1000 to 990 is 10, less than a fiftieth
    // of 990, so he seeks another place. Health that grew counts as nothing achieved, too.
    seeks_ = left_ - foes.health < foes.health / 50;
    judged_ = frame_, left_ = foes.health, cornered_ = false;
    if (seeks_) stand_ = OpenPlace(foes.near->position(), me);
  }
  // In a corner nobody gets away: past them, at any price.
  if (foes.near && !cornered_ && Flat(foes.near->position(), me) < 2.2f && Edge(me) < 1) {
    seeks_ = cornered_ = true;
    // The middle of the room, or an open place around it if something stands there.
    stand_ = Blocked({}) ? OpenPlace({}, me) : Vec3{};
  }
  // Close enough is there: the search ends, and with it, below, the daring of the corner.
  seeks_ = seeks_ && Flat(stand_, me) > 0.4f;
  cornered_ = cornered_ && seeks_;
}

// Where nobody is, somebody may wait for the hero to come.
TestPlayer::Vec3 TestPlayer::ToDoor(Vec3 me, bool open) const {
  const RunRoom* room = Rooms()->GetRoom(Rooms()->GetCurrentRoomID());
  // The door is taken to be on the far side of the middle, as deep as the room's own value says;
  // without a room it is the middle.
  float door = room ? -room->playery() : 0;
  // Who has run past somebody before that one was ready to talk comes back.
  if (!open && room_.total > 20 && frame_ / 300 % 2) door = 0;
  // In the doorway it goes straight on, since the way out is not a place that a path could lead
  // to.
  return open && me.z > door - 0.7f && std::abs(me.x) < 0.6f ? Vec3{0, 0, 1} : Towards(me, {0, 0, door});
}

void TestPlayer::FindLanes(const EntityHero& hero, const EntityManager::List& monsters) {
  // Lanes are gathered anew at each call; falls_ is kept between calls, as it must remember the
  // takeoff.
  lanes_.clear();
  for (auto& one : monsters) {
    if (!one) continue;
    // A boss in the air comes down where the hero stood as it took off: the floor shows it.
    if (!one->GetIsDead() && one->Type() == EntityType::Boss && one->position().y > 0.3f) {
      // Keeps the first place while the boss stays in the air, however far the hero has gone
      // since.
      falls_.try_emplace(one->GetObject().Id(), hero.position());
    } else {
      falls_.erase(one->GetObject().Id());
    }
    if (one->GetIsDead() || !Charges(*one)) continue;
    // As wide as the monster and a bit more, and 10 long, whatever stands in between.
    lanes_.push_back({one->position(), one->eulerAngles.y, 1 + one->mHitCtrl->GetCollidersSize(), 10});
  }
  for (auto& root : engine::Scene::Get().Roots()) {
    if (root.get() == GameNode::m_Root || !root->Active() || Bombs()) continue;  // what those will burn is known
    for (auto* line : root->GetAllBelow<BulletRedLineCtrl>(engine::Object::Which::OnlyActive)) {
      AddLane(line->GetObject().Position(), line->GetObject().Euler().y);
    }
  }
  for (auto& bullet : GameLogic::Release()->Bullet().All()) {
    // Beams alone become lanes; other bullets are followed step by step in Danger. An empty
    // pointer fails the cast and is skipped as well.
    if (!dynamic_cast<BulletBeamBase*>(bullet.get()) || bullet->Ended() || IsBomb(*bullet)) continue;
    // Overlooks the same bullets that Danger overlooks, by the same number.
    if (Chance(*bullet) < hand_.blind || bullet->IsFriendOf(&hero)) continue;
    AddLane(bullet->GetObject().Position(), bullet->bulletAngle);
  }
}

// One of sixteen, or none: to stand is best for who shoots.
TestPlayer::Vec3 TestPlayer::BestWay(const EntityHero& hero, const EntityManager::List& monsters, Vec3 goal,
                                     bool shoots) {
  // How much the goal weighs against danger. While seeking it starts at 5 and gains 1 for every
  // 120 frames without a hit, so after 240 frames it is 7.
  const float dares = cornered_ ? 40 : seeks_ ? 5 + float(frame_ - gained_) / 120 : 2;  // more and more
  Vec3 best{};
  float least = 1e9f;
  // Standing still, -1, is tried first and wins a tie, as only a lower cost replaces it.
  for (int i = -1; i < 16; ++i) {
    float turn = float(i) * 3.14159265f / 8;
    Vec3 way = i < 0 ? Vec3{} : Vec3{std::sin(turn), 0, std::cos(turn)};
    // A way along the goal lowers the cost and one away from it raises it. Without a goal the
    // danger alone decides.
    float cost = Danger(hero, way, monsters) - dares * (way.x * goal.x + way.z * goal.z);
    if (i >= 0 && shoots) cost += 0.8f;
    if (cost < least) least = cost, best = way;
  }
  return best;
}

bool TestPlayer::Bombs() {
  auto& all = GameLogic::Release()->Bullet().All();
  return std::any_of(all.begin(), all.end(), [](auto& one) { return one && !one->Ended() && IsBomb(*one); });
}

TestPlayer::Vec3 TestPlayer::FindSafety(Vec3 me) {
  RoomMap& map = GameLogic::Map();
  const CellGrid<int>& room = map.GetRects();
  // A copy of the room, so blocked cells are ruled out as shelter just like those marked below.
  burns_ = room;
  for (auto& bullet : GameLogic::Release()->Bullet().All()) {
    if (!bullet || !IsBomb(*bullet) || bullet->Ended()) continue;
    // Bombs are overlooked more rarely than shots: with a blind of 40, 4 in 100 instead of 40.
    if (Chance(*bullet) < hand_.blind * hand_.blind / 400) continue;  // the floor shows it
    bool lies = bullet->BulletID == kLaidBomb, burns = bullet->BulletID == kFire;
    Cell bomb = map.GetRoomXY(bullet->GetObject().Position());
    for (Cell way : {Cell{-1, 0}, Cell{1, 0}, Cell{0, -1}, Cell{0, 1}}) {
      float turn = bullet->bulletAngle * 3.14159265f / 180;
      // Fire already under way burns in its own direction alone. The rows of the grid run against
      // z, hence the minus.
      if (burns && std::sin(turn) * float(way.x) - std::cos(turn) * float(way.y) < 0.5f) continue;
      // A laid bomb reaches its own cell and five more each way, past whatever stands there. The
      // others go on until something stops them.
      int left = lies ? 6 : 99;
      for (Cell at = bomb; left-- > 0 && room.Has(at) && (lies || room[at] <= 1); at = at + way) {
        burns_[at] = 1;
        for (Cell beside : {Cell{at.x - 1, at.y}, Cell{at.x + 1, at.y}}) {  // its fire is wider than a column
          if (lies && way.x == 0 && room.Has(beside)) burns_[beside] = 1;
        }
      }
    }
  }
  Vec3 best = me;
  float least = 1e9f;
  burns_.ForEach([&](Cell cell) {
    Vec3 place = map.GetWorldPosition(cell);
    // The nearest free cell, with a slight pull to the middle of the room so that he does not end
    // up at the walls.
    float costs = Flat(place, me) + 0.2f * Flat(place, {});
    if (burns_[cell] == 0 && costs < least) least = costs, best = place;
  });
  // Already there: no goal, so he may stand.
  if (Flat(best, me) < 0.25f) return {};
  // The frame in which he should be there: 3 away at a speed of 6 is 30 frames, and a little more
  // by chance. The reaction has to be at least 4, or there would be nothing to divide by.
  arrives_ = frame_ + int(Flat(best, me) / Hero()->m_EntityData->GetSpeed() * 60) +
             int(chance_() % unsigned(hand_.reaction / 4));
  // Four times as strong when he stands in the fire himself; Decide also reads this length to stop
  // the shooting.
  return Towards(me, best) * (Burns(me) ? 4.f : 1.f);
}

bool TestPlayer::Burns(Vec3 me) const {
  Cell cell = GameLogic::Map().GetRoomXY(me);
  // Reads the grid as FindSafety last left it, so that has to run first. Off the grid nothing
  // burns.
  return burns_.Has(cell) && burns_[cell] == 1;
}

float TestPlayer::Edge(Vec3 me) {
  float deep = (GameLogic::Map().GetWorldPosition({0, 0}).z - me.z) / RoomMap::kDepth;
  // The distance to the nearest wall: the sides lie at 5.5 from the middle, so x = 5 leaves 0.5 at
  // most. Past a wall it is negative.
  return std::min({5.5f - std::abs(me.x), deep + 0.5f, float(GameLogic::Map().Height()) - 0.5f - deep});
}

bool TestPlayer::Charges(const EntityBase& one) {
  const engine::Object* body = one.m_Body ? one.m_Body->AnimatorBodyObj.get() : nullptr;
  const engine::Object* lane = body ? body->Find("Might/Lane") : nullptr;
  // The lane is shown while the monster gets ready. If the body or the lane is not there, it does
  // not charge.
  return lane && lane->Active();
}

void TestPlayer::AddLane(Vec3 from, float heading) {
  // Ends where the cast meets something, so whoever stands behind a stone is not in it.
  lanes_.push_back({from, heading, 0.9f, RayCastManager::CastMinDistance(from, heading, 0.5f, false)});
}

float TestPlayer::Danger(const EntityHero& hero, Vec3 way, const EntityManager::List& monsters) {
  float cost = 0, speed = hero.m_EntityData->GetSpeed();
  Vec3 me = hero.position();
  // Walks the way in steps of a tenth of a second and adds up what he meets. A step into something
  // blocked costs 0.5 and leaves him where he is.
  for (float time = 0.1f; time <= hand_.sight; time += 0.1f) {
    Vec3 next = me + way * (speed * 0.1f);
    if (way.SquareLength() > 0 && !Rooms()->IsDoorOpen() && Blocked(next))
      cost += 0.5f;
    else
      me = next;
    // What comes soon counts more: 1.1 after the first step, 0.2 after a second. The sight has to
    // stay below 1.2, or a danger would count as a gain.
    float weight = 1.2f - time;
    if (stays_ && OnTrap(me)) cost += 2 * weight;  // one may run across, but not stand there
    for (auto& bullet : GameLogic::Release()->Bullet().All()) {
      if (!bullet || bullet->Ended() || bullet->IsFriendOf(&hero)) continue;
      if (Chance(*bullet) < hand_.blind || IsBomb(*bullet)) continue;
      Vec3 at = bullet->GetObject().Position();
      float heading = bullet->bulletAngle * 3.14159265f / 180;
      if (at.y > 1.5f)
        at = bullet->TargetPosition;  // it falls there
      else
        at += Vec3{std::sin(heading), 0, std::cos(heading)} * (bullet->Speed * time);
      float distance = Flat(at, me);
      // Grows as it gets closer: at 0.5 it is 8 * 0.8 = 6.4 times the weight.
      if (distance < 1.1f) cost += 8 * weight * (1.3f - distance);
    }
    for (auto& [who, place] : falls_) {
      constexpr float kWave = 2.6f;
      if (float distance = Flat(place, me); distance < kWave) cost += 4 * weight * (kWave + 0.2f - distance);
    }
    for (const Lane& lane : lanes_) {
      float turn = lane.heading * 3.14159265f / 180;
      Vec3 to = me - lane.from;
      // Turns the place into the lane's own directions. With a heading of 0 the lane runs along z,
      // so along is the distance in z and beside the one in x.
      float along = to.x * std::sin(turn) + to.z * std::cos(turn);
      float beside = std::fabs(to.x * std::cos(turn) - to.z * std::sin(turn));
      if (along > 0 && along < lane.far && beside < lane.wide) cost += 6 * weight * (lane.wide + 0.2f - beside);
    }
    for (auto& one : monsters) {
      if (!one || one->GetIsDead()) continue;
      float distance = Flat(one->position(), me);
      float apart = 1.8f + (one->mHitCtrl ? one->mHitCtrl->GetCollidersSize() : 0.4f);
      // Touching hurts as well, so he keeps 1.8 and the monster's own size away.
      if (distance < apart) cost += 2 * weight * (apart + 0.2f - distance);
    }
  }
  // In a corner nobody gets away.
  float edge = Edge(me);
  bool hunted = std::any_of(monsters.begin(), monsters.end(), [&](auto& one) {
    return one && !one->GetIsDead() && Flat(one->position(), hero.position()) < 4;
  });
  // Ending 0.5 from a wall costs 0.6 * 2 = 1.2, and from 2.5 on nothing.
  if (hunted && edge < 2.5f) cost += 0.6f * (2.5f - edge);
  return cost;
}
