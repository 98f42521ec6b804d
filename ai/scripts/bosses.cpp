// The bosses. Each pass of a list is one pattern, whose name floats over the boss as it begins. Before its fight a boss
// is introduced: until the player has seen that, it only stands there.
#include "ai/scripts/deeds.h"
#include "ai/scripts/scripts.h"
#include "ai/shots.h"
#include "battle/doors.h"
#include "battle/game_logic.h"
#include "core/ask.h"
#include "core/chance.h"
#include "core/game_tools.h"
#include "core/heading.h"
#include "core/math_vyx.h"
#include "maps/room_map.h"

using engine::Sequence;
using engine::Vec3;
using GameLogic::Random;
using Vyx::Util::MathVyx::RandomBool;

namespace ai {
namespace {

// Anew has to stand outside When. While the introduction is due the list is empty, and only a new
// list after that empty pass asks again. With Anew inside, the flag would not be set during the
// waiting. It also gives each pass a fresh Draw.
Step AfterIntroduction(Step steps) {
  return Anew(When([](AIBase&) { return !core::Ask<battle::Guide>().NeedShowBossInfo(); }, std::move(steps)));
}

// Random leaves out its upper end, so of the numbers 0 to 99 fifty say yes. A When asks as the
// list is made, a Choose as the step is reached.
bool Coin(AIBase&) { return Random(0, 100) < 50; }
Condition Chance(int percent) {
  return [=](AIBase&) { return Random(0, 100) < percent; };
}
// The share is a fraction of the full hit points, and meeting it exactly is enough: HasHP(0.4f)
// holds at 0.4.
Condition HasHP(float share) {
  return [=](AIBase& ai) { return ai.m_Entity->m_EntityData->GetHPPercent() >= share; };
}
// For texts that no Pattern can announce, such as those of a script without Draw, of a death, or
// of an attack that may yet be swapped for something else.
Deed Banner(int id) {
  return [=](AIBase& ai) { GameLogic::CreateSkillChanger(*ai.m_Entity, id); };
}
Deed Plays(const char* state, bool force = false) {
  return [=](AIBase& ai) { ai.m_Entity->m_AniCtrl->SendEvent(state, force); };
}
// Skips the turn to the target, so the attack begins in its first update, in whatever direction
// the boss has.
Step Shot(Number weapon) { return Attack(weapon, Fixed); }

// --- what single ones do in steps of their own ---

// 5016: fewer hit points than a half, and than a fifth, let it heal, once each.
struct Heals {
  // In the order of kShares: 0 is for the fifth, 1 for the half.
  bool used[2] = {};
};
// Asking uses the heal up, so it may be asked only where a yes leads to Heal. At 0.45 the first
// entry fails and the second is spent. A boss that falls from 0.6 to 0.1 in one pass gets the heal
// of the fifth first, and that of the half in the next pass if it is still at 0.5 or less.
bool IsHealDue(AIBase& ai) {
  constexpr float kShares[] = {0.2f, 0.5f};
  Heals& heals = ai.Memory<Heals>();
  for (int i = 0; i < 2; ++i) {
    if (!heals.used[i] && ai.m_Entity->m_EntityData->GetHPPercent() <= kShares[i]) return heals.used[i] = true;
  }
  return false;
}
// Plays one clip backwards, sends the buff after 850 ms, holds for two seconds and plays the clip
// forwards again. Two settings outlast the steps and must be undone: the reversal, which is
// switched off before the second play, and the added speed of 1, which is taken back at the very
// end.
Step Heal() {
  constexpr int kHeals = 1042;
  return {Do([](AIBase& ai) {
            AnimatorBase& body = *ai.m_Entity->m_AniCtrl;
            body.SetString("Continuous", "Begin");
            body.SetAnimationRevert("Continuous", true);
            body.SendEvent("Continuous");
            body.UpdateAnimationSpeed("Continuous", 1);
          }),
          Wait(850),
          Do([](AIBase& ai) { GameLogic::SendBuff(ai.m_Entity, ai.m_Entity, kHeals); }),
          Wait(2000),
          Do([](AIBase& ai) {
            AnimatorBase& body = *ai.m_Entity->m_AniCtrl;
            body.SetAnimationRevert("Continuous", false);
            // Idle is forced in between, so that Continuous is left before it is asked for a
            // second time.
            body.SendEvent("Idle", true);
            body.SendEvent("Continuous");
          }),
          Wait(850),
          Do([](AIBase& ai) {
            AnimatorBase& body = *ai.m_Entity->m_AniCtrl;
            body.UpdateAnimationSpeed("Continuous", -1);
            body.SendEvent("Idle", true);
          })};
}
// Runs once, before the first list. The pose is handed over as steps, since a deed itself cannot
// wait; the 1800 ms keep the first pattern from cutting into it.
void Appear(AIBase& ai) {
  ai.m_Entity->m_AniCtrl->SetDontPlayHittedAction();
  ai.AddSteps({Do([](AIBase& ai) {
                 ai.m_Entity->m_AniCtrl->SetString("Skill", "Begin");
                 ai.m_Entity->m_AniCtrl->SendEvent("Skill");
               }),
               Wait(1800)});
}
// Three shots in each quarter of the circle: too fast for anybody who has not seen their lines while it is in the air.
void JumpLines(AIBase& ai) {
  std::vector<float> headings;
  // The whole-number division i / 3 gives the quarter: i = 7 yields 2, so that heading lies
  // between 180 and 270.
  for (int i = 0; i < 12; ++i) headings.push_back(90 * float(i / 3) + Random(0.f, 90.f));
  // LineVolley keeps the headings, and JumpVolley reads them from there. Shots and lines therefore
  // agree without being passed from step to step.
  ai.Memory<LineVolley>().Warn(ai, headings, &ai.m_Entity->GetObject());
  // Also when a blow keeps it from shooting.
  ai.Memory<Vyx::Util::SequencePool>().Add(
      Sequence::Make(&ai).Wait(0.5f).Call([&ai] { ai.Memory<LineVolley>().Hide(); }));
}
// Needs JumpLines before it in the same jump. The lines go first, then each shot starts one cell
// out along its own heading.
void JumpVolley(AIBase& ai) {
  LineVolley& lines = ai.Memory<LineVolley>();
  lines.Hide();
  for (float heading : lines.Headings()) {
    Shoot(*ai.m_Entity, 5034, Above(*ai.m_Entity, 0.5f) + Away(heading, 1), heading);
  }
}
// The volley comes 400 ms after the lines, ahead of the half second after which they would vanish
// by themselves. The speed added for the jump is taken back in the last step, so three jumps in a
// row do not grow faster.
Step JumpShots() {
  return {Wait(200), Do([](AIBase& ai) {
            ai.m_Entity->m_AniCtrl->SetString("Skill", "Jump");
            ai.m_Entity->m_AniCtrl->UpdateAnimationSpeed("Skill", 1);
            ai.m_Entity->m_AniCtrl->SendEvent("Skill");
            JumpLines(ai);
          }),
          Wait(400), Do(JumpVolley), Do([](AIBase& ai) { ai.m_Entity->m_AniCtrl->UpdateAnimationSpeed("Skill", -1); })};
}

// One count per boss, raised as a list is made. In 5021 it is 0 and 1 for the first two passes, in
// which pattern 3 is drawn again. 5040 raises it before dividing, so passes 3, 6, 9 and so on
// bring attack 5111.
struct Passes {
  int count = 0;
};

// 5029
void GroundStrike(AIBase& ai) {
  for (Vec3 place : GameLogic::Map().GetRoundNotSame(ai.m_Entity->position(), 4, 2)) {
    Shoot(*ai.m_Entity, 5064, {place.x, -1, place.z}, 0);
  }
}

// 5033: fifty shots, roughly at the target.
void Barrage(AIBase& ai) {
  ai.m_Entity->m_AniCtrl->SendEvent("Continuous");
  auto shoot = [&ai] {
    // Looked up for each shot, so the aim follows a target that moves or changes. Without one the
    // heading starts from 0.
    EntityBase* target = ai.m_Entity->GetHatredTarget();
    float heading = target ? Vyx::Util::Utils::getAngle(target->position() - ai.m_Entity->position()) : 0;
    heading += float(Random(-180, 180));
    Shoot(*ai.m_Entity, 5086, ai.m_Entity->position() + Away(heading, 1.5f), heading);
  };
  // Fifty rounds of 0.06 seconds make three seconds. Idle has to be forced at the end, as the
  // state Continuous is what tells BetweenBarrages that a barrage is still going on.
  ai.Memory<Vyx::Util::SequencePool>().Add(Sequence::Make(&ai).Call(shoot).Wait(0.06f).Loop(50)).OnDone([&ai] {
    ai.m_Entity->m_AniCtrl->SendEvent("Idle", true);
  });
}
// The pose of a barrage lets no attack begin. One that was drawn all the same would only be announced.
Step BetweenBarrages(int banner, Step attack) {
  return When([](AIBase& ai) { return ai.m_Entity->m_AniCtrl->IsCurrentState("Continuous"); }, Move<1002>(500, 1000),
              {Beside(Banner(banner)), std::move(attack)});
}

// 5038: seven columns at once, cell by cell from the far edge on. A line on the floor of each comes before.
class ColumnLines {
 public:
  ~ColumnLines() { Hide(); }
  // Takes down earlier lines first, so that they never pile up. The seconds should cover the
  // warning and the whole strike, as the lines stay until then.
  void Show(AIBase& ai, const std::vector<int>& columns, float seconds) {
    constexpr float kCell = 1.23f;  // as deep as it is on the floor
    const RoomMap& map = GameLogic::Map();
    Hide();
    for (int x : columns) {
      // Row 0 is the far edge and the last row the near one; the strike runs in the same
      // direction.
      Vec3 far = map.GetWorldPosition(Cell{x, 0}), near = map.GetWorldPosition(Cell{x, map.Height() - 1});
      engine::Object* object = GameLogic::EffectGet("Effect/BlastLine");
      auto* line = object ? object->Get<BulletRedLineCtrl>() : nullptr;
      if (!line) continue;
      lines_.push_back(object);
      // Positions are centres of cells. The line starts half a cell beyond the first and is one
      // cell longer than the distance, so it covers both end cells wholly: ten rows span nine
      // steps, 11.07, and get 12.3.
      object->SetPosition(far + Vec3{0, 0.02f, kCell / 2});
      object->SetEuler({0, 180, 0});
      line->SetLine(true, (far - near).Length() + kCell);
      line->PlayLineWidth();
    }
    // Also when a blow keeps it from striking.
    ai.Memory<Vyx::Util::SequencePool>().Add(Sequence::Make(&ai).Wait(seconds).Call([this] { Hide(); }));
  }

 private:
  // Empties the vector before giving the effects back, so a second call finds nothing. The timer,
  // the next Show and the destructor can all come here in any order.
  void Hide() {
    for (auto& line : std::exchange(lines_, {})) GameLogic::EffectCache(line.get());
  }
  std::vector<engine::Lease<engine::Object>> lines_;
};
// Called as the list is made, so each pass has its own columns. Lines and shots are built from the
// same chosen columns, and the shots begin 700 ms after the lines.
Step Columns(AIBase&) {
  constexpr size_t kColumns = 7;
  constexpr int kWarned = 700, kNext = 80;
  const RoomMap& map = GameLogic::Map();
  std::vector<int> chosen(size_t(map.Width()));
  for (size_t x = 0; x < chosen.size(); ++x) chosen[x] = int(x);
  GameTools::RandomSort(chosen);
  // The first seven after shuffling are a random choice without repeats. A room with fewer columns
  // uses them all.
  chosen.resize(std::min(chosen.size(), kColumns));
  std::vector<Step> columns;
  for (int x : chosen) {
    std::vector<Step> cells;
    // One shot and a wait of 80 ms per cell make the strike travel. The Seq below keeps this order
    // within a column, while Par lets the columns run together; without the Seq all cells would be
    // hit at once.
    for (int y = 0; y < map.Height(); ++y) {
      Vec3 place = map.GetWorldPosition(Cell{x, y});
      cells.push_back({Do([=](AIBase& ai) { Shoot(*ai.m_Entity, 1083, place, 0); }), Wait(kNext)});
    }
    columns.push_back(Seq(Step(cells)));
  }
  // Warning plus travel, in seconds: ten rows give 700 + 800 = 1500 ms, so 1.5.
  float lasts = float(kWarned + kNext * map.Height()) / 1000;
  return {Do([=](AIBase& ai) { ai.Memory<ColumnLines>().Show(ai, chosen, lasts); }), Wait(kWarned), Par(Step(columns))};
}

// 5039: marks on the floor, and then something falls on each of them.
class Rain {
 public:
  ~Rain() { Clear(); }
  // Clears the marks of the pass before, then picks new places. It has to run before Fall, which
  // picks none itself.
  void Mark() {
    constexpr int kMarks = 30;
    Clear();
    for (int i = 0; i < kMarks; ++i) {
      engine::Object* mark = GameLogic::EffectGet("Game/PrevEffect/prev_circle");
      // Kept apart from the mark, so that something falls there even when no effect could be had.
      places_.push_back(GameLogic::Map().RandomPosition());
      marks_.push_back(mark);
      if (mark) mark->SetPosition(places_.back());
    }
  }
  // Uses the places as Mark left them, so what falls meets the marks however the target has moved
  // in between. They stay until the next Mark.
  void Fall(AIBase& ai) {
    for (Vec3 place : places_) Drop(*ai.m_Entity, 5109, place);
  }

 private:
  void Clear() {
    places_.clear();
    for (auto& mark : std::exchange(marks_, {})) GameLogic::EffectCache(mark.get());
  }
  std::vector<engine::Lease<engine::Object>> marks_;
  std::vector<Vec3> places_;
};

// 5041: blue shots in a spiral, red ones in a ring, and yellow thunder all the while.
void Spiral(AIBase& ai) {
  struct Shots {
    int count = 0;
  };
  ai.Memory<Colours>().Wear(ai, "3097_blue");
  auto shoot = [&ai, start = Random(0.f, 360.f)] {
    // Ten steps of 36 degrees close the circle. The count runs on from one Spiral to the next, and
    // 10 adds 360, the same heading as 0; the random start is what makes each spiral differ.
    float heading = start + 36 * float(ai.Memory<Shots>().count++);
    Shoot(*ai.m_Entity, 1079, Muzzle(*ai.m_Entity) + Away(heading, 0.5f), heading);
  };
  ai.Memory<Vyx::Util::SequencePool>().Add(Sequence::Make(&ai).Call(shoot).Wait(0.1f).Loop(10));
}
void RedRing(AIBase& ai) {
  ai.Memory<Colours>().Wear(ai, "3097_red");
  // The random heading shifts the gaps between the eleven shots from ring to ring, so one safe
  // spot does not serve for the next.
  Ring(*ai.m_Entity, 11, 1080, Muzzle(*ai.m_Entity), Random(0.f, 360.f));
}

// 5042: thirty-six lines, in four directions or in all of them. So close together they leave no gap: they end before
// the walls instead.
void LineShots(AIBase& ai) {
  // Set before the first Warn, as the lines and shots that follow are to be this short.
  ai.Memory<LineVolley>().reach = 5;
  auto warn = [&ai, first = true]() mutable {
    bool four = RandomBool();
    std::vector<float> headings;
    // With four directions nine lines share each: i = 5 gives 450, the same as 90. Otherwise they
    // run from 10 to 360 in steps of ten.
    for (int i = 0; i < 36; ++i) headings.push_back(four ? float(90 * i) : float(10 * (i + 1)));
    // The flag lives in the closure, which the loop calls again and again, so 50420 appears before
    // the first volley alone and 50422 before each one.
    if (std::exchange(first, false)) Banner(50420)(ai);
    Banner(50422)(ai);
    ai.Memory<LineVolley>().Warn(ai, headings);
    Brace(*ai.m_Entity);
  };
  // Endless: two seconds of rest, the lines, and the shots 0.6 seconds later. The script starts it
  // behind FirstTime, as each further start would add another loop beside this one. Handed to
  // undo, it ends with the boss.
  ai.undo.Kill(
      Sequence::Make(&ai).Wait(2).Call(warn).Wait(0.6f).Call([&ai] { ai.Memory<LineVolley>().Fire(ai, 1102); }).Loop());
}

// 5043: in the corners, until eight of them live.
void CornerSummon(AIBase& ai) {
  constexpr int kFly = 3033, kMost = 8;
  RoomMap& map = GameLogic::Map();
  int right = map.Width() - 1, near = map.Height() - 1;
  std::vector<Cell> corners{{0, 0}, {0, near}, {right, 0}, {right, near}};
  GameTools::RandomSort(corners);
  // Fills up to eight, but with one per corner at most: none alive gives 4, six alive give 2, and
  // nine alive give 0 instead of -1.
  int count = std::clamp(kMost - ai.GetAliveCount(kFly), 0, int(corners.size()));
  for (int i = 0; i < count; ++i) {
    ai.CallOneInternal(kFly, map.GetWorldPosition(corners[size_t(i)]), true);
    ai.AddCallCount(kFly);
  }
}
// Three steps and not one, so that the higher turning speed lasts through the attack. Both amounts
// must stay equal, or each use would leave the boss changed.
Step Spins(Step attack) {
  return {Do(Changes("RotateSpeed%", 90000)), std::move(attack), Do(Changes("RotateSpeed%", -90000))};
}

// The change spans both attacks of a pair, so the speed is raised once and not for each of them.
Step Hastes(Step attacks) { return Faster({{"AttackPrev", 0.3f}, {"AttackEnd", 0.3f}}, std::move(attacks)); }
// Equal weights, and none twice in a row. The condition belongs to the whole Seq, so without a
// target the wait and the move fall away together with the attack.
Step Strikes(std::array<int, 3> weapons) {
  auto strike = [](int weapon) {
    return Pattern{1, 0, Seq(Attack(weapon), Wait(2000), Move<1018>(1000, 1000)).If(GetHaveHatred)};
  };
  return Draw(1, {strike(weapons[0]), strike(weapons[1]), strike(weapons[2])});
}
// Its shots bounce.
void Bouncy(AIBase& ai) {
  for (const char* attribute : {"ReboundWall", "ReboundWallMin", "ReboundWallMax"}) Changes(attribute, 1)(ai);
}

}  // namespace

// Builds recipes, not actions: what Any, When and Draw decide is decided for each boss as it makes
// a list. Parts in braces become separate top-level actions, and an If on one of them does not
// reach its neighbours; an If on a Seq drops the whole group.
std::vector<Script> BossScripts() {
  // One ram, and in half the cases a second. The coin is tossed when the first is over, as Choose
  // asks on reaching the step; when it fails there is no other side, and the sequence goes on to
  // its end.
  auto Ram = [](Step ram) {
    Step again = Choose(Coin, Seq(ram, Wait(300)).If(GetIsAlive));
    return Seq(ram, Wait(300), again).If(GetIsAlive);
  };
  // Gives one entry for Rand. All four have weight 20 of 80, so each comes in a quarter of the
  // draws.
  auto Wait5001 = [](int weapon, int time) {
    return std::pair(20, Seq(Attack(weapon), Wait(time), Move<1018>(500, 0)));
  };
  // 5005 slams once while it has at least 0.4 of its hit points. Below that, Chance(34) gives
  // three slams in 34 of 100 cases, and Chance(50) splits the other 66 into 33 with four and 33
  // with five.
  auto Slams = [](int count) { return Seq(Times(count, Seq(Move<1019>(), WaitR(0, 1000)))); };
  // A Step can stand in several places, as 5007 does with this one; each place makes actions of
  // its own from it.
  const Step glides = Seq(Move<1025>(3), Wait(400));
  const Step strolls = Seq(Move<1002>(300, 600), Wait(200));
  // A Rand with a single entry always picks it. It carries the condition on the target, which the
  // short wait before it does not share.
  auto Circles = [](int weapon, int time, int banner) {
    Step circle = Seq(Attack(weapon), Wait(time), Move<1018>(500, 500));
    return Pattern{1, banner, {WaitR(100, 250), Rand({{20, circle}}).If(GetHaveHatred)}};
  };
  // Plain braces, so it is spliced into the pattern of 5046. That uses it once or twice, with half
  // a second between; which of the two is settled as the list is made.
  const Step slams = {Times(3, Seq(Move<1019>(5123), WaitR(200, 200))), Wait(1000)};

  std::vector<Script> scripts{
      {.id = 5001,
       .tree = {WaitR(200, 500),
                Rand({Wait5001(5001, 1000), Wait5001(5002, 1000), Wait5001(5003, 1500), Wait5001(5004, 1500)})
                    .If(GetHaveHatred)}},
      {.id = 5002,
       .tree = {WaitR(200, 500), Rand({{20, Seq(Attack(5005), Wait(1500))},
                                       {20, Seq(Attack(5006), Wait(1500))},
                                       {20, Seq(Attack(5007), Wait(1500))}})
                                     .If(GetHaveHatred)}},
      {.id = 5003,
       .tree = Draw(1, {{1, 50030, Rand({{7, Ram(Move<1008>(1, 1000))}}).If(GetIsAlive)},
                        {1, 50031, Rand({{10, Seq(Attack(5009), Wait(3000)).If(GetIsAlive)}}).If(GetIsAlive)},
                        {1, 50032, Rand({{10, Seq(Call(3021), Wait(4000)).If(GetCanCall(3021))}}).If(GetIsAlive)}}),
       .once = {Limits(3021, 2, 1, 2, 3)}},
      {.id = 5004, .tree = Move<1007>(), .dead = {Split(3008, 2)}},
      {.id = 5005,
       .tree = Draw(1, {{1, 50050, Rand({{5, Choose(HasHP(0.4f), Slams(1),
                                                     Choose(Chance(34), Slams(3), Choose(Chance(50), Slams(4), Slams(5))))}})
                                       .If(GetIsAlive)},
                        {1, 50051, Rand({{5, AttackWait(5011, 1000, 2000)}}).If(GetIsAlive)}})},
      {.id = 5006,
       .tree = Seq(Times(Any(1, 4), Seq(AttackS(Any(5012, 5015)), WaitR(100, 100))),
                   Rand({{10, Move<1023>(3)}, {10, Move<1024>(4)}}))},
      {.id = 5007,
       .tree = Rand({{10, glides}, {10, Seq(Times(5, AttackWait(5057, 500)), WaitR(800, 800), glides)}})
                   .If(GetIsAlive)},
      {.id = 5008, .tree = {Times(Any(3, 6), Move<1032>(1, 1000)), Times(Any(1, 4), Attack(Any(5016, 5018)))}},
      {.id = 5009,
       .tree = Draw(1, {{1, 50090,
                         {Faster({{"AttackPrev", -0.25f}, {"AttackEnd", 1}}, Attack(5070)),
                          Faster({{"AttackPrev", 1}, {"AttackEnd", 1}}, Attack(5071)), Wait(300)}},
                        {1, 50091, {Faster({{"AttackPrev", -0.3f}}, Attack(5072)), Wait(300)}},
                        {1, 50092, {Move<1050>(), Wait(300)}}})},
      {.id = 5010,
       .tree = Draw(1, {{10, 0, AttackWait(5018, 200)},
                        {10, 0, Seq(Call(3044), Wait(500)).If(GetCanCall(3044))},
                        {10, 0, {Move<1026>(4), Wait(100), AttackWait(5018, 200)}}}),
       .once = {Hole, Limits(3044, 3, 2, 2, 3)}},
      {.id = 5011},  // only stands there
      {.id = 5012,
       .tree = {WaitR(200, 500),
                Seq(Times(Any(2, 5), Seq(Attack(Any(5001, 5005)), Wait(2000), Move<1018>(1000, 0), Wait(500),
                                       Do([](AIBase& ai) { Brace(*ai.m_Entity); }), Wait(500))),
                    Move<1028>())}},
      {.id = 5013,
       .tree = {WaitR(100, 500),
                When([](AIBase& ai) {
                       // Half of the passes at most summon: the coin must fall right, the limit
                       // must allow it, and the room round the boss too. If one fails, the
                       // shooting side is taken with its own text, so nothing is announced in
                       // vain.
                       return Coin(ai) && ai.GetCanCall(3004) &&
                              GameLogic::Map().GetCanCall(ai.m_Entity->position(), 3, 4);
                     },
                     {Beside(Banner(50130)), Call(3004)},
                     {Beside(Banner(50131)), Seq(Times(Any(2, 4), Seq(Attack(Any(5025, 5028)), Wait(50))))})},
       .once = {Limits(3004, 2, 1, 3, 4)}},
      {.id = 5014, .tree = {Beside(Banner(50140)), Move<1007>()}, .dead = {Banner(50141), Split(3058, 2)}},
      {.id = 5015,
       .tree = Draw(1, {{1, 50150, Rand({{7, Ram(Move<1036>(1, 1000))}}).If(GetIsAlive)},
                        {1, 50151, Rand({{5, Seq(Attack(5028), Wait(1000)).If(GetIsAlive)}}).If(GetIsAlive)},
                        {1, 50151, Rand({{5, Seq(Attack(5029), Wait(1000)).If(GetIsAlive)}}).If(GetIsAlive)}})},

      {.id = 5016,
       .tree = {Draw(1, {{1, 0, [](AIBase& ai) {
                            // Random(0, 2) is 0 or 1, so both kinds are equally likely.
                            int id = Random(0, 2) == 0 ? 3025 : 3027;
                            // The other kind is not tried when this one may not come. The pattern
                            // is then empty, and the pass goes straight on to the question of
                            // healing.
                            return ai.GetCanCall(id) ? Call(id) : Step();
                          }},
                         {1, 0, {Move<1022>(15), AttackWait(5032, 200)}},
                         {1, 0, {Move<1022>(12), AttackWait(5033, 200)}},
                         {1, 0, {Times(3, JumpShots()), Wait(1000)}}}),
                When(IsHealDue, Heal())},
       .once = {AtOnce, Limits(3025, 1, 1, 2, 3), Limits(3027, 1, 1, 2, 3), Learns(1100013), Appear}},
      {.id = 5017, .tree = {Move<1029>(3), Attack(AnyOf({5035, 5125, 5126}))}},
      {.id = 5018,
       .tree = {Times(4, Move<1034>()), Draw(1, {{1, 50180, Wait(500)}, {1, 50181, AttackS(5038, Fixed)}})},
       .dead = {Banner(50182), Split(3061, 2)}},
      {.id = 5019, .tree = {Move<1039>(8), When(Coin, Move<1038>(), AttackWait(5040, 1000))}},
      {.id = 5020,
       .tree = Draw(2, {{1, 50200, Attack(5044)},
                        {1, 50201,
                         {Attack(5041), Do([](AIBase& ai) { ai.m_Entity->m_AttackCtrl->SetCanRotate(false); }),
                          Shot(5042), Shot(5041), Do([](AIBase& ai) { ai.m_Entity->m_AttackCtrl->SetCanRotate(true); }),
                          Wait(100)}},
                        {1, 50202, {Move<1040>(2), Wait(100)}},
                        {1, 50203, {Attack(5045), Wait(100)}}})},
      {.id = 5021,
       .tree = {FirstTime(Wait(500)),
                Draw(1,
                     {{1, 50210, Attack(5049)},
                      {1, 50211, Attack(5047)},
                      {1, 50212, Move<1041>()},
                      {1, 50213, Move<1042>(5)}},
                     [](AIBase& ai, int pattern) { return ai.Memory<Passes>().count++ < 2 && pattern == 3; }),
                Move<1043>(Any(500, 1000))}},
      {.id = 5022,
       .tree = {Times(Any(0, 3), Move<1002>(Any(500, 1000), -1)),
                When([](AIBase&) { return Random(0, 2) == 1; }, Faster({{"AttackEnd", -0.6f}}, Attack(5052)),
                     Attack(5050))}},
      {.id = 5023,
       .tree = {Draw(2, {{1, 50230, Faster({{"AttackEnd", -0.6f}}, Shot(5054))},
                         {1, 50231, Shot(5055)},
                         {1, 50232, Faster({{"AttackEnd", -0.4f}}, Shot(5056))}}),
                WaitR(1000, 2000)}},
      {.id = 5024,
       .tree = {WaitR(100, 500), When([](AIBase& ai) { return Coin(ai) && ai.GetCanCall(3003); },
                                      {Beside(Banner(50240)), AddCall(3003, 4501)},
                                      {Beside(Banner(50241)), Seq(Times(Any(2, 4), Seq(Attack(5058), Wait(50))))})},
       .once = {Limits(3003, 3, 1, 4, 10)}},
      {.id = 5025,
       .tree = {When([](AIBase& ai) { return Random(0, 100) < 40 && ai.GetCanCall(3005); },
                     {Beside(Banner(50251)), Wait(500), AddCall(3005, 4501)},
                     {Beside(Banner(50250)), Seq(Times(Any(3, 6), AttackWait(5060, 100)), WaitR(300, 500), strolls)}),
                strolls},
       .once = {Limits(3005, 2, 1, 2, 8)}},
      {.id = 5026,
       .tree = Seq(Choose(GetCanMoveToHatred, Seq(Move<1047>(), Move<1006>(1800, 2500)),
                          Seq(WaitR(300, 600), Move<1002>(800, 1000))))},
      {.id = 5027, .tree = Seq(WaitR(200, 400), Seq(Move<1004>()).If(GetIsAlive)), .dead = {Split(3073, 6)}},
      {.id = 5028,
       .tree = Draw(2, {{1, 50281,
                         [](AIBase& ai) {
                           // Found once per list, so all three rushes go for the same one. Each
                           // turn still reads its position anew as it begins. With no target the
                           // turns are left out, and the moves and waits remain.
                           EntityBase* target = GameLogic::FindTarget(*ai.m_Entity);
                           Step turn = RotateTo([=](AIBase&) { return target; });
                           return Seq(Move<1011>(600, 1000), turn, Move<1048>(600), Wait(500), turn, Move<1048>(600),
                                      Wait(500), turn, Move<1048>(600), Wait(1000));
                         }},
                        {1, 50280, Seq(Move<1049>(), Wait(1000))}})},
      {.id = 5029,
       .tree = Draw(1, {{10, 50291, {Attack(5062), WaitR(750, 1150)}},
                        {15, 50292, {Attack(5078), WaitR(750, 1150)}},
                        {10, 50290, {Do(Plays("Call")), Wait(750), Do(GroundStrike), Wait(1350)}}})},
      {.id = 5030, .tree = Draw(1, {Circles(5066, 1000, 50300), Circles(5067, 1000, 50301), Circles(5068, 1250, 50302),
                                    Circles(5069, 1250, 50300)})},

      {.id = 5031,
       .tree = Draw(1, {{1, 50312, Seq(When([](AIBase&) { return RandomBool(); }, Attack(5073), Attack(5074)),
                                       WaitR(500, 1000))},
                        {1, 50311,
                         Seq(Faster({{"AttackPrev", 2}, {"AttackEnd", 2}},
                                    [](AIBase&) {
                                      // Four to eight attacks, as the upper end is left out.
                                      std::vector<Step> attacks(size_t(Random(4, 9)));
                                      int turn = Random(0, 2);
                                      // Alternates between 5075 and 5076 from a random first one:
                                      // a turn of 1 gives 5076, 5075, 5076 and so on.
                                      for (Step& attack : attacks) attack = Attack(5075 + turn++ % 2);
                                      return Step(attacks);
                                    }),
                             WaitR(500, 1000))},
                        {1, 0, Seq(Move<1018>(500, 1500), WaitR(200, 400))},
                        {1, 50313, Times(2, {Move<1054>(), WaitR(500, 800)})}})},
      {.id = 5032,
       .tree = Draw(1, {{1, 50321, Seq(Attack(5079), WaitR(1000, 1500))},
                        {1, 50320, Seq(Hastes({Attack(5080), Attack(5081)}), WaitR(1000, 1500))},
                        {1, 50320, Seq(Hastes({Attack(5081), Attack(5080)}), WaitR(1000, 1500))},
                        {1, 50320, Move<1002>(500, 1000)}}),
       .once = {[](AIBase& ai) { Ring(*ai.m_Entity, 2, 5082, Above(*ai.m_Entity), RandomBool() ? 45.f : -45.f); }}},
      {.id = 5033,
       .tree = Draw(2, {{1, 0, BetweenBarrages(50330, Seq(Attack(5083), WaitR(0, 500)))},
                        {1, 0, BetweenBarrages(50331, Seq(Attack(5085), WaitR(100, 500)))},
                        {1, 50332, Seq(Do(Barrage), WaitR(500, 1000))},
                        {1, 0, Move<1002>(500, 1000)}})},
      {.id = 5034,
       .tree = Draw(2, {{1, 50340, Seq(Attack(5087), WaitR(500, 1000))},
                        {1, 50341, Seq(Attack(5088), WaitR(600, 1000))},
                        {1, 50342, {Times(2, Seq(Faster({{"AttackPrev", -0.3f}}, Attack(5090)))), WaitR(500, 1000)}},
                        {1, 50343, Move<1002>(700, 1400)}})},
      {.id = 5035, .tree = Strikes({5101, 5103, 5104}), .once = {Bouncy}},
      {.id = 5036,
       .tree = When([](AIBase& ai) {
                      // Asked as the list is made, so a hero who crosses the ten cells during a
                      // pass changes the next one. No hero counts as far away, and there RotateTo
                      // simply leaves out its turn.
                      EntityBase* hero = GameLogic::Self();
                      return hero && (hero->position() - ai.m_Entity->position()).Length() < 10;
                    },
                    Draw(1, {{1, 50360, {Faster({{"AttackPrev", -0.5f}, {"AttackEnd", -0.3f}}, Attack(5097)), WaitR(1000, 2000)}},
                             {1, 0, {Faster({{"AttackPrev", -0.3f}}, Attack(5098)), WaitR(1000, 2000)}},
                             {1, 50362, {Attack(5100), WaitR(1000, 2000)}}}),
                    Draw(1, {{1, 50363, {RotateTo([](AIBase&) { return GameLogic::Self(); }), Move<1055>(), WaitR(600, 800)}},
                             {1, 50364, {Attack(5096), WaitR(1000, 2000)}},
                             {1, 0, {Faster({{"AttackPrev", -0.2f}}, Attack(5099)), WaitR(1000, 2000)}}}))},
      {.id = 5037, .tree = Strikes({5091, 5093, 5094}), .once = {Bouncy}},
      {.id = 5038,
       .tree = {Draw(2, {{1, 0, {Do(Plays("Skill")), Wait(300), Columns}},
                         {1, 0, Shot(5105)},
                         {1, 0, {Do(Plays("Skill")), Wait(1000),
                                 Do(Thunders(5106, 4, 0.15f))}}}),
                WaitR(500, 1200)}},
      {.id = 5039,
       .tree = {Draw(2, {{1, 0, {Do([](AIBase& ai) { ai.Memory<Rain>().Mark(), Brace(*ai.m_Entity); }), Wait(500),
                                 Do([](AIBase& ai) { ai.Memory<Rain>().Fall(ai); })}},
                         {1, 0, Faster({{"AttackEnd", -0.6f}}, Shot(5108))},
                         {1, 0, Shot(5110)}}),
                WaitR(500, 1200)}},
      {.id = 5040,
       .tree = {When([](AIBase& ai) { return ++ai.Memory<Passes>().count % 3 == 0; }, Attack(5111),
                     Draw(2, {{1, 0, Attack(5112)}, {1, 0, Attack(5113)}})),
                WaitR(500, 1200)}},
      {.id = 5041,
       .tree = {Wait(100),
                Draw(1, {{1, 50410, {Do(Spiral), Times(2, ShootsIn(1000, Spiral))}},
                         {1, 50411, {Do(RedRing), Times(3, ShootsIn(600, RedRing))}}}),
                Wait(500)},
       .once = {[](AIBase& ai) { ai.Memory<Colours>().Wear(ai, "3097_blue"); },
                Every(3, Thunders(5114, 8, 0.1f))}},
      {.id = 5042,
       .tree = {FirstTime(Beside(LineShots)),
                Do([](AIBase& ai) { ai.Memory<SummonWave>().Begin(ai, {3107, 3109, 3111}, 50421); }), Wait(10000)}},
      {.id = 5043,
       .tree = {Draw(2, {{20, 0, Seq(Do(Plays("Call")), Wait(600), Do(CornerSummon), Wait(1200)).If(GetCanCall(3033))},
                         {10, 0, Spins(Attack(5115))},
                         {10, 0, Spins(Attack(5116))}}),
                Move<1031>(Any(1.f, 2.f), 0.3f)},
       .once = {Limits(3033, 8, 3, 1, 2)}},
      {.id = 5044,
       .tree = Draw(1, {{10, 0, Times(Any(2, 4), AttackWait(AnyOf({5117, 5118}), 100))},
                        {10, 0, Move<1026>(4)},
                        {10, 0, Times(2, AttackWait(5119, 100))},
                        {10, 0, AttackWait(5120, 100)}}),
       .once = {Hole}},
      {.id = 5045,
       .tree = Draw(1, {{10, 0, AttackWait(5121, 100)}, {10, 0, Move<1026>(4)}}),
       .once = {Hole, [](AIBase& ai) { ai.OnBurrow = Shots(6, 5122, From::Above, Any(0.f, 360.f)); }}},
      {.id = 5046,
       .tree = Draw(1, {{10, 50460, {Attack(5124), Wait(1000)}},
                        {10, 50461, {slams, When([](AIBase&) { return RandomBool(); }, {Wait(500), slams})}},
                        {10, 50462, {Times(3, AttackWait(5127, 100)), Wait(500)}}})},
  };
  // Put round each tree here, so a new row cannot miss it. The deeds in once and dead are not held
  // back by it.
  for (Script& script : scripts) script.tree = AfterIntroduction(script.tree);
  return scripts;
}

}  // namespace ai
