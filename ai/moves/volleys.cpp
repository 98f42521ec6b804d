// Stands and shoots: longer performances than an attack of a weapon.
#include "ai/ai_move_base.h"
#include "ai/moves/moves.h"
#include "ai/shots.h"
#include "core/chance.h"
#include "core/game_tools.h"
#include "tables/characters.h"
#include "weapons/red_lines.h"

using GameLogic::Random;
using Vyx::Util::Utils::getAngle;

namespace {

// Does nothing, until somebody ends it.
class AIMove1020 : public AIMoveBase {
 public:
  AIMove1020(AIBase& ai, const MoveArgs&) : AIMoveBase(ai) {}

 protected:
  void OnInitBase() override {}
};

// A clip to call fire, and one as it falls on three places.
class AIMove1037 : public AIMoveBase {
 public:
  AIMove1037(AIBase& ai, const MoveArgs&) : AIMoveBase(ai) {}

 protected:
  void OnInitBase() override {
    // Reset because the same move can run again.
    falls = false;
    Plays("Skill", "FireAttackPrev1");
    Send("Skill");
    run.Subscribe(m_Entity, m_Entity.OnSkillActionEnd, {this, &AIMove1037::OnSkillEnd});
  }

 private:
  // Runs at the end of both clips. The first time falls is still false, so it starts the second
  // clip and the fires; the second time it ends the move.
  void OnSkillEnd() {
    constexpr int kFires = 3;
    if (std::exchange(falls, true)) return End();
    Plays("Skill", "FireAttackEnd1");
    Send("Skill");
    for (int i = 0; i < kFires; ++i) {
      Vec3 place = Map().RandomPosition();
      // The draw gives 0 or 1, so each fire lies either along one axis or across it.
      ai::Shoot(m_Entity, 5037, place, Random(0, 2) == 0 ? 0.f : 90.f);
    }
  }
  bool falls = false;
};

// Meteors all over the room.
class AIMove1038 : public AIMoveBase {
 public:
  AIMove1038(AIBase& ai, const MoveArgs&) : AIMoveBase(ai) {}

 protected:
  void OnInitBase() override {
    left = 8;
    Send("Skill");
  }
  void OnFrame() override {
    // One meteor in each beat, so eight take about 2.4 seconds.
    if (!Beat(0.3f)) return;
    ai::Shoot(m_Entity, 5039, Map().RandomPosition() + Vec3{0, 40, 0}, 0);
    if (--left == 0) End();
  }

 private:
  int left = 0;
};

// A hail of shots to where the target is, and beside it.
class AIMove1041 : public AIMoveBase {
 public:
  AIMove1041(AIBase& ai, const MoveArgs&) : AIMoveBase(ai) {}

 protected:
  void OnInitBase() override {
    left = 30;
    Plays("Continuous", "Recharging");
    Send("Continuous");
  }
  void OnFrame() override {
    EntityBase* target = m_Entity.GetHatredTarget();
    if (!target) return End();
    m_Entity.m_AttackCtrl->RotateHero(*target);
    // Due(0) lets the first shot go at once, and the beat brings the others: 30 shots in about 3
    // seconds.
    if (!Due(0) && !Beat(0.1f)) return;
    float to = getAngle(target->position() - At());
    // Half a circle around the target: at a heading of 30 the shots go anywhere from -60 to 120.
    ai::Shoot(m_Entity, 5046, ai::Above(m_Entity, 2), Random(to - 90, to + 90));
    if (--left == 0) End();
  }
  // Leaves the "Continuous" clip, however the move came to its end.
  void OnStop() override { Send("Idle", true); }

 private:
  int left = 0;
};

// Aims behind a red line, stands still for a moment, and shoots once.
class AIMove1051 : public AIMoveBase {
 public:
  AIMove1051(AIBase& ai, const MoveArgs& a) : AIMoveBase(ai), redshowtime(a[0]), delaytime(a[1]) {}

 protected:
  void OnInitBase() override {
    target = GameLogic::FindTarget(m_Entity);
    if (!target) return End();
    line = false;
    engine::Object* hand = m_Entity.m_Body ? m_Entity.m_Body->LeftWeapon.get() : nullptr;
    if (hand) {
      effect =
          GameLogic::EffectGet("Game/WeaponHand/WeaponHand" + std::to_string(m_Entity.m_Data->WeaponID) + "Effect");
      if (effect) GameTools::SetParentNormal(*effect, *hand);
    }
    // Registered with the run, so that line and effect also go when it is stopped before the shot.
    run.Add(m_Entity, [this] { PutAway(); });
  }
  void OnFrame() override {
    constexpr float kLine = 0.2f, kRests = 0.4f;
    // With 1 and 0.5 it turns after the target until 1, holds its aim until 1.5, shoots, and ends
    // after 1.9. The line shows from 0.2 on, so a redshowtime no longer than that shows none.
    float shoots = redshowtime + delaytime;
    if (Time() < redshowtime) {
      if (!target) return End();
      m_Entity.m_AttackCtrl->RotateHero(*target);
      if (Time() <= kLine) return;
      if (!std::exchange(line, true)) mLineCtrl.Init(m_Entity, true, 0, 0);
      return mLineCtrl.Update();
    }
    if (Due(shoots)) {
      PutAway();
      // Goes where it faces, not to where the target is by now; a target that moved during the
      // delay can be missed.
      ai::Shoot(m_Entity, 1074, ai::Muzzle(m_Entity), Facing());
    }
    if (Time() > shoots + kRests) End();
  }

 private:
  void PutAway() {
    // Emptied as it is handed back, so a second call, after the shot and again at the end, does
    // not return the same effect twice.
    GameLogic::EffectCache(std::exchange(effect, {}).get());
    mLineCtrl.DeInit();
  }
  float redshowtime, delaytime;
  engine::Ref<EntityBase> target;
  RedLineCtrl mLineCtrl;
  engine::Lease<engine::Object> effect;
  bool line = false;
};

}  // namespace

// As with the other families, a move gets its number only by its row here.
MoveRows Volleys() {
  return {{1020, NewMove<AIMove1020>},
          {1037, NewMove<AIMove1037>},
          {1038, NewMove<AIMove1038>},
          {1041, NewMove<AIMove1041>},
          {1051, NewMove<AIMove1051>}};
}
