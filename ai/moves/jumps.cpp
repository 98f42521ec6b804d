// Through the air to a place, over everything on the way.
#include "ai/ai_move_base.h"
#include "ai/moves/moves.h"
#include "ai/shots.h"
#include "battle/monster_parts.h"
#include "core/chance.h"
#include "core/report.h"
#include "tables/characters.h"
#include "tables/registry.h"

using GameLogic::Random;
using Vyx::Util::Utils::getAngle;

namespace {

constexpr int kJumpSound = 5100002, kHopSound = 5100007;
constexpr float kWave = 2.2f;  // how far the ground shakes where somebody lands

// A boss that comes down from above shows on the floor where, and how far it will hurt.
class Jump : public AIMoveBase {
 protected:
  using AIMoveBase::AIMoveBase;
  void ShowLanding(Vec3 place) {
    if (m_Entity.Type() != EntityType::Boss) return;
    engine::Object* mark = GameLogic::EffectGet("Game/PrevEffect/prev_landing");
    landing = mark;
    if (!mark) return;
    mark->SetPosition({place.x, 0, place.z});
    mark->SetLocalScale(Vec3{1, 1, 1} * reach);
    run.Add(m_Entity, [this] { HideLanding(); });
  }
  void HideLanding() {
    if (landing) GameLogic::EffectCache(landing.get());
    landing = nullptr;
  }
  // Hurts whoever stands there.
  engine::Object* Shock(const char* effect) {
    engine::Object* wave = GameLogic::EffectGet(effect);
    if (!wave) return nullptr;
    wave->SetPosition(At());
    if (auto* hits = wave->Get<BossJumpHit5005>()) hits->m_Entity = &m_Entity, hits->args = {1};
    return wave;
  }
  float reach = 1;

 private:
  engine::Lease<engine::Object> landing;
};

// --- in an arc ---

class Leap : public Jump {
 protected:
  struct Arc {
    float height, seconds, delay;  // before it takes off
  };
  Leap(AIBase& ai, Arc arc) : Jump(ai), arc(arc) {}

  // Onto the hero, when nothing else is said.
  void OnInitBase() override {
    if (!Hero()) return End();
    Begin(Hero()->position());
    Send("Skill");
  }
  void Begin(Vec3 to) {
    startpos = At();
    way = to - startpos;
    way.y = 0;
    if (arc.height > 0) Flies(), ShowLanding(to);
  }
  Vec3 Way() const { return way; }
  float Lands() const { return arc.delay + arc.seconds; }
  // Into the air, and along; false when it is over. It comes down where the last frame has left it.
  bool Fly() {
    if (Time() < arc.delay) return true;
    if (Time() >= Lands()) return HideLanding(), false;
    float t = (Time() - arc.delay) / arc.seconds, aside = t - 0.5f;
    m_Entity.SetPosition(startpos + way * t + Vec3{0, arc.height * (1 - 4 * aside * aside), 0});
    return true;
  }
  bool TakesOff() const { return Due(arc.delay); }
  void OnFrame() override {
    if (!Fly()) End();
  }

 private:
  Arc arc;
  Vec3 startpos, way;
};

// To a free cell nearby; shoots when it lands.
class AIMove1013 : public Leap {
 public:
  AIMove1013(AIBase& ai, const MoveArgs&) : Leap(ai, {6, 1, 0.3f}) {}

 protected:
  void OnInitBase() override {
    Begin(Map().RandomItem(At(), 2));
    TurnTo(180);
    Send("Skill");
  }
  void OnFrame() override {
    if (TakesOff()) Send("Call", true), Sound(kJumpSound);
    if (Fly()) return;
    Place(At(), 0);
    if (int weapon = m_Entity.m_Data->WeaponID) {
      ai::Use(m_Entity, weapon);
    } else {
      core::Reported("AIMove1013", "AIMove1013 {0} weapon is 0", m_Entity.m_Data->CharID);
      if (m_Entity.m_Weapon) m_Entity.m_Weapon->Attack();
    }
    End();
  }
};

// The first cell of the way to the hero, or any beside it.
class AIMove1015 : public Leap {
 public:
  AIMove1015(AIBase& ai, const MoveArgs&) : Leap(ai, {3, 0.6f, 0.15f}) {}

 protected:
  void OnInitBase() override {
    if (!Hero()) return End();
    auto path = Map().FindingPath(At(), Hero()->position());
    Begin(path.empty() ? Beside() : Map().GetWorldPosition(path.front()));
    if (Way() != Vec3{}) TurnTo(getAngle(Way()));
    Send("Skill");
  }

 private:
  Vec3 Beside() const {
    std::vector<Cell> free;
    Cell here = Map().GetRoomXY(At());
    for (Cell step : {Cell{-1, 0}, Cell{1, 0}, Cell{0, -1}, Cell{0, 1}}) {
      if (Map().GetFindPathRect().At(here + step, 1) == 0) free.push_back(here + step);
    }
    return free.empty() ? At() : Map().GetWorldPosition(free[size_t(Random(0, int(free.size())))]);
  }
};

// High up, and down on the hero. It slams also when it is stopped in the air.
class AIMove1019 : public Leap {
 public:
  AIMove1019(AIBase& ai, const MoveArgs& a)
      : Leap(ai, {20, kFlies, kFlies * 0.23f}), attackid(a[0] == 0 ? 5010 : int(a[0])) {
    reach = kWave;
  }

 protected:
  void OnFrame() override {
    if (TakesOff()) Send("Call", true);
    Leap::OnFrame();
  }
  void OnStop() override {
    ai::Use(m_Entity, attackid);
    Shock("Effect/Boss/BossJumpHit5005");
  }

 private:
  static constexpr float kFlies = 1.3f;
  int attackid;
};

// A hop over stones and water, and a rest.
class AIMove1024 : public Leap {
 public:
  AIMove1024(AIBase& ai, const MoveArgs& a) : Leap(ai, {0.5f, 0.35f, 0.15f}), range(int(a[0])) {}

 protected:
  void OnInitBase() override {
    if (!Hero()) return End();
    Begin(Map().RandomItemSide(At(), range));
    NoObstacles();
    Send("Skill");
    Steer(Way().Normalized());
  }
  void OnFrame() override {
    constexpr float kRests = 0.8f;
    if (Due(Lands())) Place(At(), 0);
    if (!Fly() && Time() > Lands() + kRests) End();
  }

 private:
  int range;
};

// Onto the hero when it is near, else to a free cell.
class AIMove1045 : public Leap {
 public:
  AIMove1045(AIBase& ai, const MoveArgs& a) : Leap(ai, {3, 0.6f, 0.15f}), findrange(a[0]) {}

 protected:
  void OnInitBase() override {
    if (!Hero()) return End();
    bool near = Distance(Hero()->position()) < findrange;
    Begin(near ? Hero()->position() : Map().RandomItem(At(), 3));
    if (Way() != Vec3{}) TurnTo(getAngle(Way()));
    Send("Skill");
  }

 private:
  float findrange;
};

// Onto the hero, with a shock wave, also when it is stopped.
class AIMove1055 : public Leap {
 public:
  AIMove1055(AIBase& ai, const MoveArgs&) : Leap(ai, {5, 0.4f, 0.2f}) { reach = 1.6f; }

 protected:
  void OnStop() override {
    engine::Object* feet = m_Entity.m_Body ? m_Entity.m_Body->FootMask.get() : nullptr;
    ai::Shoot(m_Entity, 5095, feet ? feet->Position() : At(), 0);
  }
};

// Close over the ground, with four shots at its end.
class Slide : public Leap {
 protected:
  Slide(AIBase& ai, Arc arc, float rests) : Leap(ai, arc), rests(rests) {}
  void Begin(Vec3 to) {
    Leap::Begin(to);
    bAttack = false;
    Send("Skill");
    NoObstacles();
    Steer(Way().Normalized());
  }
  void OnFrame() override {
    if (Fly() || Time() <= Lands()) return;
    if (!std::exchange(bAttack, true)) ai::Ring(m_Entity, 4, 5077, ai::Above(m_Entity), 45);
    if (Time() > Lands() + rests) End();
  }

 private:
  float rests;
  bool bAttack = false;
};
// Along its row or column.
class AIMove1053 : public Slide {
 public:
  AIMove1053(AIBase& ai, const MoveArgs& a)
      : Slide(ai, {0, 0.3f, 0.15f}, 0.7f), rangemin(int(a[0])), rangemax(int(a[1])) {}

 protected:
  void OnInitBase() override {
    bool row = Vyx::Util::MathVyx::RandomBool();
    Vec3 to;
    if (!Map().RandomItemLine(At(), row, rangemin, rangemax, to) &&
        !Map().RandomItemLine(At(), !row, rangemin, rangemax, to)) {
      return End();
    }
    Begin(to);
  }

 private:
  int rangemin, rangemax;
};
class AIMove1054 : public Slide {
 public:
  AIMove1054(AIBase& ai, const MoveArgs&) : Slide(ai, {0, 0.6f, 0.4f}, 1.1f) {}

 protected:
  void OnInitBase() override {
    EntityBase* target = m_Entity.GetHatredTarget();
    if (!target) return End();
    Faster("Skill", -0.5f);
    Begin(target->position());
  }
};

// --- along a curve of the tables ---

class CurveJump : public Jump {
 protected:
  CurveJump(AIBase& ai, int curve, float height)
      : Jump(ai), curve(Tables().Curve_curve().GetCurve(curve)), height(height) {}
  void Begin(Vec3 to) {
    startpos = At();
    endpos = to;
    Flies();
    ShowLanding(to);
  }
  Vec3 Way() const { return endpos - startpos; }
  void Show(float part) {
    m_Entity.SetPosition(startpos + Way() * part + Vec3{0, curve.At(part) * height, 0});
    if (part >= 1) HideLanding();
  }

 private:
  const engine::Curve& curve;
  float height;
  Vec3 startpos, endpos;
};

// Now and then onto a hero that is near, else to a free cell. An elite's lands with six shots.
class AIMove1035 : public CurveJump {
 public:
  AIMove1035(AIBase& ai, const MoveArgs& a)
      : CurveJump(ai, 100023, 5), range(int(a[0])), playerrange(a[1]), ratio(a[2]) {}

 protected:
  void OnInitBase() override {
    constexpr float kSpeed = 7;
    if (!Hero()) return End();
    bool onto = Distance(Hero()->position()) < playerrange && Random(0.f, 1.f) < ratio;
    Begin(onto ? Hero()->position() : Map().RandomItemSide(At(), range));
    alltime = Way().Length() / kSpeed;
    if (Way() != Vec3{}) TurnTo(getAngle(Way()));
    Sound(kHopSound);
  }
  void OnFrame() override {
    float part = alltime > 0 ? std::min((Time() + Delta()) / alltime, 1.f) : 1;
    Show(part);
    if (part < 1) return;
    if (m_Entity.IsElite()) ai::Ring(m_Entity, 6, 5061, ai::Above(m_Entity, 0.5f), float(Random(0, 360)));
    End();
  }
  void OnStop() override {
    AnimatorBase& body = *m_Entity.m_AniCtrl;
    std::string before = body.GetString("Skill");
    body.SetString("Skill", "Jump3011");
    Send("Skill");
    body.SetString("Skill", before);
  }

 private:
  int range;
  float playerrange, ratio, alltime = 0;
};

// Beside the hero, with a ring of shots; over when the clip is.
class AIMove1040 : public CurveJump {
 public:
  AIMove1040(AIBase& ai, const MoveArgs& a) : CurveJump(ai, 100010, 6), range(int(a[0])) {}

 protected:
  void OnInitBase() override {
    if (!Hero()) return End();
    bJumpEnd = false;
    Begin(Map().RandomItemSide(Hero()->position(), range));
    Send("Skill");
    if (Way() != Vec3{}) TurnTo(getAngle(Way()));
    run.Subscribe(m_Entity, m_Entity.OnSkillActionEnd, {this, &AIMove1040::End});
  }
  void OnFrame() override {
    constexpr float jumptime = 0.65f;
    if (bJumpEnd) return;
    float part = std::min(Time() / jumptime, 1.f);
    Show(part);
    if (part < 1) return;
    bJumpEnd = true;
    ai::Ring(m_Entity, 8, 5043, ai::Above(m_Entity));
  }

 private:
  int range;
  bool bJumpEnd = false;
};

// Onto the hero; whoever is below is hurt.
class AIMove1049 : public CurveJump {
 public:
  AIMove1049(AIBase& ai, const MoveArgs&) : CurveJump(ai, 100020, 5) { reach = kWave; }

 protected:
  void OnInitBase() override {
    if (!Hero()) return End();
    bjumpend = false;
    Begin(Hero()->position());
    if (Way() != Vec3{}) m_Entity.m_AttackCtrl->SetRotate(getAngle(Way()));
    Faster("Skill", -skillspeed);
    Send("Skill");
    run.While(
        m_Entity, [this] { m_Entity.mHitCtrl->SetTrigger(true); }, [this] { m_Entity.mHitCtrl->SetTrigger(false); });
  }
  void OnFrame() override {
    constexpr float s = 1 - skillspeed, delaytime = 0.1f / s, jumptime = 0.55f / s, endtime = 1.1f / s;
    if (bjumpend) {
      if (Time() > endtime) End();
      return;
    }
    if (Time() <= delaytime) return;
    float part = std::min((Time() - delaytime) / jumptime, 1.f);
    Show(part);
    if (part < 1) return;
    bjumpend = true;
    wave = Shock("Effect/Boss/BossJumpHit5028");
    if (wave) run.Add(m_Entity, [this] { GameLogic::EffectCache(wave.get()); });
  }

 private:
  static constexpr float skillspeed = 0.2f;
  bool bjumpend = false;
  engine::Lease<engine::Object> wave;
};

}  // namespace

MoveRows Jumps() {
  return {{1013, NewMove<AIMove1013>}, {1015, NewMove<AIMove1015>}, {1019, NewMove<AIMove1019>},
          {1024, NewMove<AIMove1024>}, {1035, NewMove<AIMove1035>}, {1040, NewMove<AIMove1040>},
          {1045, NewMove<AIMove1045>}, {1049, NewMove<AIMove1049>}, {1053, NewMove<AIMove1053>},
          {1054, NewMove<AIMove1054>}, {1055, NewMove<AIMove1055>}};
}
