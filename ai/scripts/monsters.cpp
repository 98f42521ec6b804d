// The monsters of the rooms.
#include "ai/moves/moves.h"
#include "ai/scripts/deeds.h"
#include "ai/scripts/scripts.h"
#include "ai/shots.h"
#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/game_logic.h"
#include "core/chance.h"
#include "core/heading.h"

using GameLogic::Random;

namespace ai {
namespace {

constexpr int kFireSkill = 1100014;

// --- what they do in steps of their own ---

// Two shots at the nearest enemy, one past each side of it.
void AimedPair(AIBase& ai) {
  EntityBase& entity = *ai.m_Entity;
  EntityBase* target = GameLogic::FindTarget(entity);
  // With nobody to aim at, the round passes without a shot; 3063 runs this through Every(2, ...),
  // so a later round looks again.
  if (!target) return;
  float to = Vyx::Util::Utils::getAngle(target->position() - entity.position());
  // Random is called for each side, so both shots stray by themselves. With the target at 90 one
  // goes between 68 and 82 and the other between 98 and 112: at least 8 degrees stay free on
  // either side of the straight line.
  for (float side : {-15.f, 15.f}) Shoot(entity, W.Int(ai), Above(entity), to + Random(-7.f, 7.f) + side);
}
void Scattered(AIBase& ai) {
  // Each shot draws its own heading, so the fifteen may crowd on one side and leave gaps on
  // another.
  for (int i = 0; i < 15; ++i) Shoot(*ai.m_Entity, W.Int(ai), Above(*ai.m_Entity), Random(0.f, 360.f));
}

// Three fans of three, a little further round each time.
void WarnFans(AIBase& ai) {
  // A reference into the ai's memory, so what is added below is still there next time. Sweep asks
  // for the same Memory<float>, and no row uses both.
  float& start = ai.Memory<float>();
  std::vector<float> headings;
  for (float fan : {0.f, 120.f, 240.f}) {
    // From a start of 0 the lines lie at -30, 0, 30, 90, 120, 150, 210, 240 and 270, with 60
    // degrees free between the fans. From 30, the next start, lines at 60, 180 and 300 cut through
    // the middle of those gaps.
    for (float side : {-30.f, 0.f, 30.f}) headings.push_back(start + fan + side);
  }
  // AlongLines later takes the lines from the same LineVolley, so a row must warn before it fires.
  ai.Memory<LineVolley>().Warn(ai, std::move(headings));
  start += 30;
}

// Where its next shot goes: a little further round each time.
void Sweep(AIBase& ai) {
  float& angle = ai.Memory<float>();
  ai.m_Entity->m_AttackCtrl->RotateHero(angle);
  // fmod folds 360 back to 0, so twelve calls go once round: after 330 comes 0. The turn above
  // uses the angle from before this step.
  angle = std::fmod(angle + 30, 360.f);
}

void WarnFour(AIBase& ai) {
  using Headings = std::vector<float>;
  // Either an upright cross, or lines whose gaps are 100 and 80 degrees in turn. Both arms name
  // the type because a bare brace list cannot stand in a conditional expression.
  ai.Memory<LineVolley>().Warn(
      ai, Vyx::Util::MathVyx::RandomBool() ? Headings{0, 90, 180, 270} : Headings{40, 140, 220, 320});
}

void WarnRing(AIBase& ai) {
  // Round brackets make nine copies of one angle, drawn once; braces would make a list of two
  // numbers. The loop spreads them by 40 each: 10 becomes 10, 50, 90 and so on up to 330.
  std::vector<float> headings(9, Random(0.f, 360.f));
  for (size_t i = 0; i < headings.size(); ++i) headings[i] += 40 * float(i);
  ai.Memory<LineVolley>().Warn(ai, std::move(headings));
}

// Along the lines, beginning so far from the muzzle.
Deed AlongLines(float out, Number bullet = W) {
  // Captures by value, since the deed runs after this function has returned. The bullet is worked
  // out on firing, with the ai that fires, so one deed can serve several monsters.
  return [=](AIBase& ai) { ai.Memory<LineVolley>().Fire(ai, bullet.Int(ai), out); };
}

// One shot after the other, each an eighth of the circle further round.
void Turret(AIBase& ai) {
  struct Aim {
    // A type of its own keeps this count apart from other ints in the ai's memory; the initializer
    // draws the first direction.
    int eighth = Random(0, 8);
  };
  int& eighth = ai.Memory<Aim>().eighth;
  auto shoot = [&ai, &eighth] {
    // The count is not wrapped, as 8 gives 360 degrees, the same direction as 0.
    float heading = 45 * float(eighth++);
    Shoot(*ai.m_Entity, W.Int(ai), Muzzle(*ai.m_Entity) + Away(heading, 0.5f), heading);
  };
  // After a random wait, which lets turrets that appear together fall out of step, a second
  // sequence shoots at once and then every half second: 4 seconds for a full turn. That loop is
  // made only when the wait ends, so it is handed to ai.undo separately. It holds a copy of shoot,
  // since Turret has long returned by then.
  ai.undo.Kill(engine::Sequence::Make(&ai).Wait(Random(1.5f, 2.f)).Call([&ai, shoot] {
    ai.undo.Kill(engine::Sequence::Make(&ai).Call(shoot).Wait(0.5f).Loop());
  }));
}

// A last walk, at whose end it shoots all around.
Step WalksAndRings(AIBase&) {
  // Drawn once and used for both the walk and the delay of the shots: two draws would part the
  // shots from the walk's end.
  int lasts = Random(800, 1500);
  return ShootsAfter(Move<1002>(lasts, -1), lasts, [](AIBase& ai) { RingAround(*ai.m_Entity, 4, W.Int(ai)); });
}

Deed Wears(const char* colour) {
  // Only the pointer is captured, so the text must outlive the deed; the rows pass literals, which
  // last as long as the program.
  return [=](AIBase& ai) { ai.Memory<Colours>().Wear(ai, colour); };
}

// --- while the first battle is still being explained, some only stand there for as long as they live ---

bool NeedsNoGuide(AIBase&) { return !core::Ask<battle::Guide>().GetNeedGuide(); }
// With a guide still needed they hold back in rooms with ids up to 2 and shoot from 3 on.
bool GetFlowerAttack(AIBase& ai) { return NeedsNoGuide(ai) || BattleModuleData::Get().GetCurrentRoomID() > 2; }

// They live in the first chapter, and touch harder than anybody in later ones, who call them or fall apart into them.
void TouchesLikeItsHosts(AIBase& ai) {
  constexpr int64_t kHardest = 34;
  auto& touch = ai.m_Entity->m_EntityData->attribute.BodyHit;
  bool guest = (ai.m_Entity->bCall || ai.m_Entity->bDivide) && !GameLogic::Challenge();
  // Passes a difference of at most 0: a touch of 50 gives -16 and comes down to 34, one of 20
  // gives 0 and stays. So a guest's touch is lowered here but not raised.
  if (guest) touch.UpdateValueCount(std::min<int64_t>(0, kHardest - touch.ValueCount()));
}

// --- what whole families do ---

Step Hunts(Step charge, Step chase, Step rest, Step stroll) {
  return Seq(Choose(GetCanMoveToHatred, Seq(charge, chase), Seq(rest, stroll)));
}
// Life is asked for on the inner Seq, behind the wait, because it may die while waiting.
Step Dashes(int min, int max) { return Seq(WaitR(min, max), Seq(Move<1004>()).If(GetIsAlive)); }
Step Flits() { return Seq(Move<1052>(3), Wait(400)); }
Step Jumps(int min, int max, int weapon) {
  return Rand({{5, Seq(WaitR(500, 1000), Move<1013>(), WaitR(min, max))}, {5, Elite(AttackWait(weapon, 1000, 1500))}})
      .If(GetIsAlive);
}
Step Rushes(int longest, Step rush) {
  // The pause belongs to each rush, so the three of an elite are parted by 400 instead of running
  // together.
  Step once = {rush, Wait(400)};
  return Seq(Do(&AIBase::RemoveMove), Wait(1100), Move<1011>(600, longest), Elite(Times(3, once), once));
}
Step Leaps(Step rest, Step shootsAndRests, int pause) {
  // The entries of 15 and 20 hold the same shots, one for elites and one for the others, so each
  // kind gets its own weight; Elite takes the elite's step first.
  return Rand({{10, Seq(Move<1015>(), rest)},
               {15, Elite(shootsAndRests)},
               {5, Elite(Seq(Attack(5062), Wait(pause)))},
               {20, Elite({}, shootsAndRests)}})
      .If(GetIsAlive);
}
Step Snipes(int min, int max, Step move) {
  // With one entry there is nothing to draw, so the weight has no effect. The wait lies between
  // AttackS and RemoveAttack, so min and max say how long the attack is left in place: 1000 to
  // 1500 for 3017.
  return Rand({{10, Seq(AttackS(W), WaitR(min, max), Do(&AIBase::RemoveAttack), Seq(move, WaitR(200, 400)))}})
      .If(GetIsAlive);
}
Step ShootsAndWalks(Number weapon) {
  return Rand({{10, Seq(Attack(weapon), WaitR(1000, 1500), Seq(Move<1018>(500, 1500), WaitR(200, 400)))}})
      .If(GetIsAlive);
}

}  // namespace

std::vector<Script> MonsterScripts() {
  // A shared step reaches every monster whose tree holds it: a change to spins goes through wolf
  // and boar into 3001, 3018, 3079, 3107 and 3118.
  const Step spins = Rand({{10, Move<1009>()}, {10, Move<1057>()}});
  const Step wolf =
      Hunts(Elite(spins, {Attack(1066), Move<1009>()}), Move<1006>(1800, 2500), WaitR(300, 600), Move<1002>(800, 1000));
  const Step boar = Hunts(Elite(spins, Move<1009>()), Move<1006>(1000, 1600), WaitR(100, 300), Move<1002>(600, 800));
  // They differ only in the pause. 3019 and 3073 are oozes that split into two bats, so the pieces
  // wait longer before a dash than the whole did.
  const Step bat = Dashes(500, 800), ooze = Dashes(200, 400);
  // An elite attacks in every round, the others in about one of two, as their first entry only
  // moves and waits.
  const Step ghost =
      Elite({AttackWait(W, 1000), Move<1033>(0, 0, 0)},
            Rand({{10, Seq(Move<1052>(3), WaitR(600, 1400))}, {10, Seq(AttackWait(W, 1000), Move<1052>(3), Wait(400))}})
                .If(GetIsAlive));
  const Step dodges = Elite(Move<1008>(1, 400), Seq(Move<1002>(600, -1), Wait(400)));
  // Weights of 10 and 20 make about two shots to a dodge. GetHaveHatred stands on the shot alone,
  // so it can still dodge without a hatred, while GetFlowerAttack holds back both.
  const Step archer = When(
      GetFlowerAttack, Rand({{10, dodges}, {20, Seq(Attack(W), WaitR(400, 600)).If(GetHaveHatred)}}).If(GetIsAlive));
  const Step thrower = Rand({{10, dodges}, {20, Seq(Attack(W), WaitR(300, 500))}}).If(GetIsAlive);
  // The long pause stands outside Times, so it comes once after three attacks.
  const Step volley = {Times(3, AttackWait(W, 200)), WaitR(1000, 1400)};
  const Step hunter = Elite({Move<1022>(4.5f), AttackWait(W, 300)}, {Move<1022>(3.3f), AttackWait(W, 1000)});
  // All three rows with the hunter tree carry this, so their elites get a change of speed besides
  // the shorter pause of 300 instead of 1000 after a shot.
  const Deed hurries = ForElite(Changes("MoveSpeed%", 3500));
  const Step bird = {Move<1052>(3), Attack(W)};
  const Step spitter = {Move<1052>(4), Wait(100), Elite(Attack(1096), Attack(W)), Wait(400)};
  const Step wanderer = Times(4, Move<1034>());
  const Step hangs = Move<1001>();
  const Step swarm =
      Rand({{15, Seq(Move<1052>(3))}, {10, Seq(Elite(Attack(1093), Attack(W)), WaitR(400, 600))}}).If(GetIsAlive);
  const Step imp =
      Elite(Rand({{15, Seq(Move<1002>(600, -1), Wait(200))}, {15, Seq(Attack(1097), WaitR(400, 300))}}).If(GetIsAlive),
            Rand({{15, Seq(Move<1002>(600, -1), Wait(400))}, {15, Seq(Attack(W), WaitR(400, 600))}}).If(GetIsAlive));

  // Members left out of a row keep their defaults: 3016 has neither tree nor deeds, and 3098 lives
  // by its .once alone. Those named must stay in the order in which Script declares them. Splits
  // form chains: one 3008 leaves two of 3009, and each of these two of 3010, so seven bodies come
  // from one. Each id that is passed to Split, Divide, Tower or AddCall here has a row of its own,
  // which gives the newcomer its behaviour.
  return {
      {.id = 3001, .tree = wolf},
      {.id = 3002, .tree = bat, .once = {TouchesLikeItsHosts}},
      {.id = 3003,
       .tree = {WaitR(600, 1000), Elite({Attack(W), WaitR(200, 400)}, {WaitR(300, 700), Attack(W), WaitR(400, 600)})},
       .once = {TouchesLikeItsHosts}},
      {.id = 3004,
       .tree = When(GetFlowerAttack, Elite({WaitR(200, 400), Attack(W), WaitR(100, 300)},
                                           {WaitR(300, 600), WaitR(300, 600), Attack(W), WaitR(100, 500)}))},
      {.id = 3005, .tree = ghost, .once = {TouchesLikeItsHosts}},
      {.id = 3006, .tree = archer},
      {.id = 3007, .tree = thrower},
      {.id = 3008, .tree = Move<1007>(), .once = {TouchesLikeItsHosts}, .dead = {Split(3009, 2)}},
      {.id = 3009, .tree = Move<1007>(), .dead = {Split(3010, 2)}},
      {.id = 3010, .tree = Move<1007>()},
      {.id = 3011, .tree = Move<1011>(0, 0)},
      {.id = 3012,
       .tree = Elite(Seq(volley, Move<1033>(0, 0, 0)),
                     Rand({{10, Flits()}, {10, Seq(volley, Flits(), Flits())}}).If(GetIsAlive))},
      {.id = 3013, .tree = Jumps(300, 600, 1090)},
      {.id = 3014, .tree = Rushes(1500, Move<1014>(400))},
      {.id = 3015, .tree = Leaps(WaitR(300, 600), Seq(Attack(W), WaitR(600, 1000)), 1350)},
      {.id = 3016},  // only stands there
      {.id = 3017, .tree = Snipes(1000, 1500, Elite(Move<1024>(4), Move<1018>(500, 1500)))},
      {.id = 3018, .tree = boar},
      {.id = 3019, .tree = ooze, .dead = {Split(3002, 2)}},
      {.id = 3020, .tree = Move<1011>(0, 0), .dead = {Split(3011, 2)}},
      {.id = 3021, .tree = archer},
      {.id = 3022, .tree = Jumps(1500, 2000, 1089)},
      {.id = 3023, .tree = Rushes(1000, Move<1021>(600))},
      {.id = 3024, .tree = Leaps(WaitR(800, 1300), Seq(Attack(W), WaitR(450, 850)), 1000)},
      {.id = 3025, .tree = hunter, .once = {hurries}},
      {.id = 3026, .tree = Snipes(1700, 3300, Move<1018>(700, 1700))},
      {.id = 3027, .tree = hunter, .once = {hurries}},
      {.id = 3028, .tree = Anew({Seq(Attack(W), WaitR(400, 700)), Move<1026>(4)}), .once = {Hole}},
      {.id = 3029, .tree = {Move<1027>(2), Seq(Attack(W), WaitR(300, 600))}, .once = {Hole}},
      {.id = 3030, .tree = {Move<1022>(6), AttackWait(W, 1000)}},
      {.id = 3031,
       .tree = {Move<1052>(3),
                Elite(Rand({{10, AttackWait(W, 1000)}, {10, AttackWait(1100, 1000)}}), AttackWait(W, 1500))}},
      {.id = 3032, .tree = spitter},
      {.id = 3033, .tree = Move<1031>(-1), .once = {Buzz}, .dead = {ForElite(Shots(8, 3008, From::Above))}},
      {.id = 3034, .tree = bird},
      {.id = 3035, .tree = {Move<1018>(500, 1500), AttackWait(W, 500)}},
      {.id = 3036, .tree = bird},
      {.id = 3037,
       .tree = Rand({{30, Seq(Move<1002>(600, -1), Wait(400))}, {10, Seq(Attack(W), WaitR(400, 600))}}).If(GetIsAlive)},
      {.id = 3038, .tree = {Move<1033>(4, 1, 1), Wait(400), Attack(W), Wait(100)}},
      {.id = 3039, .tree = hunter, .once = {hurries}},
      {.id = 3040, .tree = bird},
      {.id = 3041, .tree = {Wait(2000), Do(WarnFour), ShootsIn(1000, AlongLines(0)), Wait(2000)}},
      {.id = 3042, .tree = bird},
      {.id = 3043, .tree = {wanderer, Wait(500), AttackS(W, Fixed)}, .once = {ForElite(Learns(kFireSkill))}},
      {.id = 3044,
       .tree = {Elite({AttackWait(W, 0), AttackWait(1098, 0)}, AttackWait(W, 1000)), Move<1026>(4)},
       .once = {Hole}},
      {.id = 3045, .tree = {Move<1027>(2), Seq(Attack(W), WaitR(500, 500))}, .once = {Hole}},
      {.id = 3046, .tree = {Move<1022>(6), AttackWait(W, 1000)}},
      {.id = 3047, .tree = {Move<1052>(3), AttackWait(W, 1500)}},
      {.id = 3048, .tree = bird},
      {.id = 3049, .tree = ShootsIn(3000, Shots(10, W, From::Muzzle))},
      {.id = 3050, .tree = {Move<1018>(500, 1500), AttackWait(W, 500)}},
      {.id = 3051, .tree = {wanderer, Wait(500), AttackS(W, Fixed)}, .once = {ForElite(Learns(kFireSkill))}},
      {.id = 3052, .tree = {Wait(1300), Do(WarnFans), ShootsIn(700, AlongLines(1)), Wait(2000)}},
      {.id = 3053, .tree = bird},
      {.id = 3054, .tree = {Move<1052>(4), Elite(Attack(1096), Attack(W))}},
      {.id = 3055, .tree = {Move<1022>(6), Times(3, AttackWait(W, 0))}},
      {.id = 3056, .tree = Move<1031>(-1), .once = {Buzz}, .dead = {Shots(4, W, From::Above, 45)}},
      {.id = 3057, .tree = Tower(3107)},
      {.id = 3058, .tree = Move<1007>(), .dead = {Split(3059, 2)}},
      {.id = 3059, .tree = Move<1007>(), .dead = {Split(3060, 2)}},
      {.id = 3060, .tree = Move<1007>()},
      {.id = 3061,
       .tree = Anew({FirstTime(Wait(1000)), wanderer, Wait(500), AttackS(5038, Fixed)}),
       .dead = {Split(3062, 3)}},
      {.id = 3062, .tree = Anew({FirstTime(Wait(1000)), wanderer, Wait(500), AttackS(1040, Fixed)})},
      {.id = 3063, .tree = When(GetFlowerAttack, {Beside(Every(2, AimedPair)), Move<1052>(3)})},
      {.id = 3064, .tree = Move<1002>(1000, 1000), .once = {Every(2, Scattered)}},
      {.id = 3065, .tree = {Move<1002>(1000, 1000), Elite(Rand({{10, Attack(W)}, {10, Attack(1101)}}), Attack(W))}},
      {.id = 3066,
       .tree = When(NeedsNoGuide,
                    Seq(WaitR(300, 600), Seq(WaitR(300, 600), Attack(1048), WaitR(100, 500)).If(GetAliveAndHatred)))},
      {.id = 3067, .tree = Move<1002>(Any(400, 800), -1), .once = {Every(2, Shots(4, W, From::Above, 45))}},
      {.id = 3068, .tree = Move<1007>(), .dead = {Shots(6, W, From::Above)}},
      {.id = 3069, .tree = {Move<1044>(), Attack(W)}},
      {.id = 3070, .tree = {Move<1044>(), Attack(W)}},
      {.id = 3071,
       .tree = Rand({{20, Seq(Move<1045>(8), WaitR(300, 600))}, {10, Seq(Attack(W), WaitR(300, 600))}}).If(GetIsAlive)},
      {.id = 3072,
       .tree = Elite(Seq(WaitR(200, 400), WaitR(100, 300), Do(Sweep), Attack(W, Fixed), WaitR(100, 200)),
                     Seq(WaitR(300, 600), WaitR(300, 600), Attack(W), WaitR(100, 500)))
                   .If(GetAliveAndHatred)},
      {.id = 3073, .tree = ooze, .dead = {Split(3074, 2)}},
      {.id = 3074, .tree = bat},
      {.id = 3075, .tree = Move<1006>(800, 1000)},
      {.id = 3076, .tree = {Move<1056>(1000, 0, 0.86f), Wait(800)}, .dead = {ForElite(Split(3006, 2))}},
      {.id = 3077, .tree = archer},
      {.id = 3078, .tree = archer},
      {.id = 3079, .tree = wolf, .once = {Learns(kFireSkill)}},
      {.id = 3080, .tree = bat},
      {.id = 3081, .tree = ShootsAndWalks(W)},
      {.id = 3082,
       .tree =
           Rand({{10, Seq(Move<1052>(3), WaitR(600, 1400))}, {10, Seq(AttackWait(W, 1000), Move<1052>(2), Wait(300))}})
               .If(GetIsAlive)},
      {.id = 3083, .tree = ShootsAndWalks(W)},
      {.id = 3084, .tree = {WaitR(800, 1600), Move<1035>(4, 7, 0.2f), WaitR(600, 1000)}},
      {.id = 3085,
       .tree =
           Elite(Rand({{10, Seq(Rand({{10, Seq(Faster({{"AttackPrev", -0.5f}, {"AttackEnd", -0.2f}}, Attack(1091)))},
                                      {10, Attack(W)}}),
                                WaitR(200, 400), Seq(Move<1018>(250, 750), WaitR(200, 400)))}})
                     .If(GetIsAlive),
                 ShootsAndWalks(W)),
       .once = {ForElite(Changes("MoveSpeed%", 10000)),
                ForElite([](AIBase& ai) { ai.m_Entity->m_AniCtrl->UpdateAnimationSpeed("Run", 0.5f); })}},
      {.id = 3086, .tree = Move<1006>(1800, 2500)},
      {.id = 3087, .tree = {Move<1006>(1800, 2500), Attack(W)}},
      {.id = 3088, .tree = Anew({Times(Any(1, 4), Move<1002>(800, 1500)), WalksAndRings})},
      {.id = 3089,
       .tree = Move<1007>(),
       .once = {ForElite(Changes("MoveSpeed%", 7000))},
       .dead = {[](AIBase& ai) { ai.Divide(3103, ai.m_Entity->IsElite() ? 3 : 2); }}},
      {.id = 3090,
       .tree = Rand({{10, Seq(Move<1002>(600, -1), Wait(400))},
                     {20, Elite(Seq(Attack(1092), WaitR(200, 400), Move<1002>(400, 800), Wait(200)),
                                Seq(Attack(W), WaitR(200, 600), Move<1002>(400, 800), Wait(400)))}})
                   .If(GetIsAlive)},
      {.id = 3091, .tree = imp},
      {.id = 3092,
       .tree = Rand({{10, Seq(Move<1052>(3), WaitR(600, 1200))},
                     {10, Seq(Elite(Times(2, AttackWait(W, 400)), AttackWait(W, 1000)), Move<1052>(2), Wait(400))}})
                   .If(GetIsAlive)},
      {.id = 3093,
       .tree = Seq(WaitR(200, 600), Move<1051>(1, 0.4f), Wait(100), Move<1052>(3), WaitR(300, 700)).If(GetHaveHatred)},
      {.id = 3094,
       .tree =
           Anew(Draw(2, {{15, 0, Seq(Move<1052>(3))}, {10, 0, Seq(Attack(W), WaitR(400, 600)).If(GetHaveHatred)}}))},
      {.id = 3095, .tree = swarm},
      {.id = 3096,
       .tree = Rand({{15, Seq(Move<1052>(3))},
                     {10, Seq(Attack(W), Attack(W, Fixed), WaitR(400, 600))},
                     {10, Elite(Seq(Attack(1099), Wait(900)))}})
                   .If(GetIsAlive)},
      {.id = 3097,
       .tree = Elite({WaitR(400, 800), AttackS(W), WaitR(200, 400), WaitR(300, 600)},
                     {WaitR(600, 1200), AttackS(W), WaitR(400, 800), WaitR(500, 1000)})},
      {.id = 3098, .once = {Wears("3097_blue"), Turret}},
      {.id = 3099,
       .tree = {Wait(1300), Do(WarnRing), Elite(ShootsIn(700, AlongLines(0, 1094)), ShootsIn(700, AlongLines(0))),
                Wait(1000)},
       .once = {Wears("3097_red")}},
      {.id = 3100,
       .tree = Anew({Times(Any(1, 3), Move<1002>(500, 1000)),
                     When([](AIBase& ai) { return Random(0, 100) < 50 && ai.GetCanCall(3074); }, AddCall(3074, 1081))}),
       .once = {Limits(3074, 3, 1, 1, 10)}},
      {.id = 3101,
       .tree = Elite({Move<1022>(4.2f), AttackWait(W, 400)}, {Move<1022>(3.3f), AttackWait(W, 1000)}),
       .once = {ForElite(Changes("MoveSpeed%", 7000))}},
      {.id = 3102,
       .tree = Cycle(4000, 500, 1500,
                     [](AIBase& ai) {
                       // Asked when the deed runs, since there is no entity yet while the table is
                       // built.
                       bool elite = ai.m_Entity->IsElite();
                       // Thunders only makes a deed; the last brackets run it at once with this
                       // ai. Elites take 1095 and a last argument of 1.5, the others their own W
                       // and 1.
                       Thunders(elite ? 1095 : W.Int(ai), 8, 0.15f, elite ? 1.5f : 1)(ai);
                     }),
       .once = {Wears("3097_yellow")}},
      {.id = 3103, .tree = Move<1007>()},
      {.id = 3104, .tree = {wanderer, Wait(1000)}, .once = {ForElite(Learns(kFireSkill))}},
      {.id = 3105, .tree = {Move<1002>(500, 1000), Attack(W), Move<1002>(500, 1000), WaitR(500, 1000)}},
      {.id = 3106, .tree = Seq(Move<kBombRun>(3), Wait(600))},
      {.id = 3107, .tree = wolf},
      {.id = 3108, .tree = Tower(3109)},
      {.id = 3109, .tree = ghost},
      {.id = 3110, .tree = Tower(3111)},
      {.id = 3111, .tree = swarm},
      {.id = 3112, .tree = thrower},
      {.id = 3113, .tree = spitter},
      {.id = 3114, .tree = imp},
      {.id = 3115, .tree = hangs, .once = {AtOnce}},
      {.id = 3116, .tree = hangs, .once = {AtOnce}},
      {.id = 3117, .tree = hangs, .once = {AtOnce}},
      {.id = 3118, .tree = boar},
      {.id = 3119, .tree = archer},
      {.id = 3120, .tree = thrower},
      {.id = 3121, .tree = Jumps(300, 600, 1090)},
      {.id = 3122, .tree = Jumps(1500, 2000, 1089)},
  };
}

}  // namespace ai
