// Those that are no monsters: parts of bodies that fight beside their owner, traps, and pets.
#include "ai/moves/moves.h"
#include "ai/scripts/deeds.h"
#include "ai/scripts/scripts.h"
#include "ai/shots.h"
#include "battle/battle_module_data.h"
#include "battle/battle_resource_creator.h"
#include "battle/doors.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/ask.h"
#include "core/chance.h"
#include "tables/characters.h"

using GameLogic::Random;

namespace ai {
namespace {

// --- traps: three shots when the hero steps on a button of the floor ---

Script Trap(int id, float heading) {
  return {.id = id, .once = {[=](AIBase& ai) {
                      // The queue lives in ai.Memory because the callback holds a reference to it
                      // long after this deed has returned.
                      ActionBasic& queue = ai.Memory<ActionBasic>();
                      queue.Init();
                      auto shoot = [&ai, heading] { Shoot(*ai.m_Entity, 4003, Muzzle(*ai.m_Entity), heading); };
                      // The first shot leaves at once, and two more are queued with a wait of 0.2
                      // seconds each. The muzzle is looked up again for every shot.
                      auto pressed = [&queue, shoot] {
                        shoot();
                        for (int more = 0; more < 2; ++more) queue.AddActionWaitDelegate(0.2f, shoot);
                      };
                      ai.undo.Subscribe(ai, core::Ask<battle::Newcomers>().Event_Button1101, {&ai, pressed});
                    }}};
}

// --- a ring of shots each half second; how many, says the wave that the room is in ---

struct Wave {
  int id = 0;
};
// The count doubles with the wave: 2 << wave gives 4, 8 and 16 shots for waves 1, 2 and 3. Before
// the first wave, at 0, the step is empty and bReRandom stays untouched; numbers outside 1 to 3
// set it but shoot nothing.
Step WaveRing(AIBase& ai) {
  int wave = ai.Memory<Wave>().id;
  if (wave == 0) return {};
  ai.bReRandom = true;
  if (wave < 1 || wave > 3) return {};
  return Seq(Wait(500), Do(Shots(2 << wave, 1038, From::Muzzle, Any(0.f, 100.f))));
}
void HearsWaves(AIBase& ai) {
  auto changed = [&ai](int wave) {
    // Stored before ReRandomAI, so that WaveRing finds the new number when it is asked again.
    ai.Memory<Wave>().id = wave;
    ai.ReRandomAI();
  };
  ai.undo.Subscribe(ai, core::Ask<battle::Newcomers>().Event_Wave, {&ai, changed});
}

// --- pets ---

// The nearest enemy, however far away, is its target.
bool FindsTarget(AIBase& ai) {
  constexpr float kAnywhere = 2147483648.f;
  EntityBase* target = GameLogic::Release()->Entity().GetNearEntity(*ai.m_Entity, kAnywhere, false);
  ai.m_Entity->SetHatredTarget(target);
  return target;
}
// Has the same side effect as FindsTarget, so the target is renewed even where this is used just
// to decide on a wait.
bool FindsNone(AIBase& ai) { return !FindsTarget(ai); }
bool DoorIsOpen(AIBase&) { return core::Ask<battle::Room>().IsDoorOpen(); }
bool MayAttack(AIBase& ai) { return W.Int(ai) > 0 && BattleModuleData::Get().Rules().AttackEnable; }

// Stands first in the once list of each pet, so deeds listed after it find the weapon already
// changed.
void BeginsAsPet(AIBase& ai) {
  EntityBase& pet = *ai.m_Entity;
  BattleResourceCreator::GetFootCircle(&pet.GetObject());
  ai.IsDelayTime = false;
  pet.ChangeWeapon(pet.m_Data->WeaponID);
}

}  // namespace

std::vector<Script> HelperScripts() {
  // Carries its own search for a target, so an attack that is repeated can turn to another enemy
  // in between.
  const Step shoots = Attack(W).If(FindsTarget);
  // With an open door it moves by 1010 first. Then it attacks up to three times and moves on if it
  // may attack and has a target; otherwise it falls back on kBabyNormal.
  const Step pet =
      Seq(Move<1010>(5).If(DoorIsOpen),
          First({When(MayAttack, Seq(Times(3, shoots), Wait(100), Move<kBabyMoveParent>(4)).If(FindsTarget)),
                 Move<kBabyNormal>(1000, 2000, 5)}));
  // Without an enemy it waits 600 milliseconds in all before it may attack, with one just 100. The
  // lambda holds shoots by reference, so it must not be kept beyond this function.
  auto OnFoot = [&](int slot) {
    return Seq(Move<kBabyGround>(slot, 1.1f, 2), Wait(500).If(FindsNone), Wait(100), When(MayAttack, shoots));
  };
  // The pause stands outside the condition, so it also comes when there is no target; without it
  // the list would have nothing to wait for.
  const Step guards = {Seq(Attack(W)).If(GetHaveHatred), WaitR(400, 600)};

  return {
      {.id = 1801, .tree = Seq(AttackS(W).If(GetHaveHatred), WaitR(500, 500))},
      {.id = 1802, .tree = {Move<1003>(), Move<1005>()}},
      {.id = 1803,
       .tree = Anew({FirstTime({Wait(1000), Do([](AIBase& ai) { ai.m_Entity->SetCollider(true); })}),
                     Move<1017>(600, 1000), Move<1012>()})},
      {.id = 1804, .tree = Seq(Attack(W).If(GetHaveHatred), WaitR(500, 500))},
      {.id = 1805, .tree = guards},
      {.id = 1806, .tree = guards},
      {.id = 1807, .tree = guards},

      {.id = 2001, .tree = pet, .once = {BeginsAsPet}},
      {.id = 2002, .tree = pet, .once = {BeginsAsPet}},
      {.id = 2003, .tree = pet, .once = {BeginsAsPet}},
      {.id = 2004, .tree = OnFoot(0), .once = {BeginsAsPet}},
      {.id = 2005, .tree = pet, .once = {BeginsAsPet, Learns(1100012)}},
      {.id = 2006, .tree = pet, .once = {BeginsAsPet}},
      {.id = 2007, .tree = OnFoot(2), .once = {BeginsAsPet}},
      {.id = 2008,
       .tree = pet,
       .once = {BeginsAsPet,
                [](AIBase& ai) {
                  // Runs after BeginsAsPet, so the weapon is changed to the same id a second time,
                  // now with this modification already in the entity's data.
                  ai.m_Entity->m_EntityData->Modify_ThroughEnemy(1, 1);
                  ai.m_Entity->ChangeWeapon(ai.m_Entity->m_Data->WeaponID);
                }}},
      {.id = 2009, .tree = pet, .once = {BeginsAsPet}},
      {.id = 2010, .tree = pet, .once = {BeginsAsPet}},
      {.id = 2011, .tree = pet, .once = {BeginsAsPet}},
      {.id = 2012, .tree = pet, .once = {BeginsAsPet}},

      {.id = 8001, .tree = WaveRing, .once = {HearsWaves}},
      Trap(8002, 270),
      Trap(8003, 90),
      Trap(8004, 180),
      Trap(8005, 0),
  };
}

}  // namespace ai
