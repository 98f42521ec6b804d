// Out of sight and back at another place. While it is away, nobody can hit the entity.
#include "ai/ai_move_base.h"
#include "ai/moves/moves.h"
#include "ai/shots.h"
#include "engine/clip_player.h"

namespace {

constexpr int kSurfaceSound = 5100006, kVanishEffect = 3100018;

class Hiding : public AIMoveBase {
 protected:
  using AIMoveBase::AIMoveBase;
  // Until the scope ends, or the step does.
  void Hide(core::Undo& scope, void (EntityBase::*show)(bool)) {
    EntityBase* entity = &m_Entity;  // (m_Entity.*show)(…) is compiled wrongly for the sanitizers
    scope.While(
        *entity, [=] { (entity->*show)(false); }, [=] { (entity->*show)(true); });
    run.Add(m_Entity, [&scope] { scope.End(); });
  }

  // The ground trembles where it will come up.
  void Rumble(Vec3 place) {
    // An entity without a body gets no mark, since the size is taken from the body.
    engine::Object* mark = m_Entity.m_Body ? GameLogic::EffectGet("Effect/Rumble") : nullptr;
    if (!mark) return;
    mark->SetPosition(place);
    mark->SetLocalScale(Vec3{1, 1, 1} * m_Entity.m_Body->GetBodyScale());
  }
  // It opens while the entity goes down or comes up, and closes again.
  void Hole(Vec3 place) {
    engine::Object* hole = m_Entity.m_Body ? GameLogic::EffectGet("Effect/Hole") : nullptr;
    if (!hole) return;
    hole->SetPosition(place);
    hole->SetLocalScale(Vec3{1, 1, 1} * m_Entity.m_Body->GetBodyScale());
  }
  static constexpr float kRumbles = 0.5f;
  // Three of them, because bar, collider and mesh come back at different times.
  core::Undo bar, body, mesh;
};

// --- into the ground ---

class Burrow : public Hiding {
 protected:
  using Hiding::Hiding;
  virtual Vec3 Choose() const = 0;
  virtual void GoesDown() {}
  virtual void WillSurface() {}
  virtual void Surfaces() {}
  virtual void IsUp() {}

  // Plays the clip backwards to sink, and keeps the player of the ground clip, which may be null;
  // Break then does nothing.
  void Begin(engine::ClipPlayer* hole, float rests) {
    ground = hole;
    this->rests = rests;
    Plays("Skill", {});
    Backwards("Skill");
    Send("Skill");
    Hide(bar, &EntityBase::ShowHP);
    // It will be placed below the floor, so an end while it is down must put it back on the
    // ground.
    Flies();
    // Digs in a little before the clip is over: one of 1.2 seconds gives 1.
    under = m_Entity.m_AniCtrl->GetAnimationTime("Skill") - 0.2f;
  }
  // With `under` at 1 it breaks the ground at 1, is gone at 1.1, announces itself at 2.1, comes up
  // at 2.6, is up at 2.9 and ends after its rest.
  void OnFrame() override {
    constexpr float kCloses = 0.1f, kDigs = 1.5f, kRises = 0.3f, kDepth = -5, kOpens = 0.2f;
    const bool large = m_Entity.Type() == EntityType::Boss;  // others have a mound of their own, and fit into it
    if (large && Due(under - kOpens)) Hole(At());
    if (Due(under)) Break("3028_GroundBreak_Miss"), GoesDown();
    if (Due(under + kCloses))
      Hide(body, &EntityBase::SetCollider), Hide(mesh, &EntityBase::ShowMesh),
          Place(At(), kDepth);  // what is below the floor would be seen
    float up = under + kCloses + kDigs;
    if (Due(up - kRumbles)) WillSurface();
    if (Due(up)) {
      // Moved while the mesh is still hidden, so the jump from one place to the other is not seen.
      Place(Choose(), 0);
      if (large) Hole(At());
      Break("3028_GroundBreak_Show");
      Backwards("Skill", false);
      Send("Skill");
      // The collider is not given back here: it returns when a subclass ends `body`, or with the
      // end of the step.
      mesh.End();
      bar.End();
      Surfaces();
    }
    if (Due(up + kRises)) IsUp();
    if (Time() >= up + kRises + rests) End();
  }

 private:
  void Break(std::string_view clip) {
    if (ground) ground->Play(clip);
  }
  engine::Ref<engine::ClipPlayer> ground;
  float under = 0, rests = 0;
};

// Comes up so many cells away. Only one that has a hole in the ground of its own can do that.
class AIMove1026 : public Burrow {
 public:
  AIMove1026(AIBase& ai, const MoveArgs& a) : Burrow(ai), range(int(a[0])) {}

 protected:
  void OnInitBase() override {
    engine::Object* hole = m_Entity.GetObject().FindDeep("3028_GroundBreak");
    // Ends before Begin has changed anything.
    if (!hole) return End();
    // Settled before it digs, because Rumble has to show the place half a second before it comes
    // up.
    endpos = Map().RandomItemSide(At(), range);
    Begin(hole->GetBelow<engine::ClipPlayer>(), 0.3f);
  }
  Vec3 Choose() const override { return endpos; }
  // The behaviour's OnBurrow is thus called twice, on going down and on being up.
  void GoesDown() override { IsUp(); }
  void WillSurface() override { Rumble(endpos); }
  void Surfaces() override { Sound(kSurfaceSound); }
  void IsUp() override {
    if (ai.OnBurrow) ai.OnBurrow(ai);
  }

 private:
  int range;
  Vec3 endpos;
};

// Comes up beside the hero.
class AIMove1027 : public Burrow {
 public:
  // A range below 1 is raised to 1.
  AIMove1027(AIBase& ai, const MoveArgs& a) : Burrow(ai), range(std::max(int(a[0]), 1)) {}

 protected:
  void OnInitBase() override {
    // Unlike 1026 it digs without a hole of its own too; just the ground clip is left out.
    engine::Object* hole = m_Entity.m_Body ? m_Entity.m_Body->GetObject().FindDeep("GroundBreak") : nullptr;
    Begin(hole ? hole->GetBelow<engine::ClipPlayer>() : nullptr, 0.2f);
  }
  // Asked at the moment of surfacing, so it comes up near where the hero is then, not where he was
  // when it dug in. Without a hero it stays at its own place.
  Vec3 Choose() const override { return Hero() ? Map().RandomItem(Hero()->position(), range) : At(); }
  // It can be hit from here on, before its rest is over.
  void IsUp() override { body.End(); }

 private:
  int range;
};

// Sinks, rises anywhere in the room, and shoots in all directions.
class AIMove1050 : public Hiding {
 public:
  AIMove1050(AIBase& ai, const MoveArgs&) : Hiding(ai) {}

 protected:
  void OnInitBase() override {
    skillendcount = 0;
    endTime = 0;
    endpos = Map().RandomPosition();
    Flies();
    Plays("Skill", "Spawn");
    Faster("Skill", 1.5f);
    Backwards("Skill");
    Plays("SkillEnd", {});
    Send("Skill");
    Hide(bar, &EntityBase::ShowHP);
    Hide(body, &EntityBase::SetCollider);
    // The same clip runs twice, down and up, and OnSkillEnd tells the two ends apart by counting.
    run.Subscribe(m_Entity, m_Entity.OnSkillActionEnd, {this, &AIMove1050::OnSkillEnd});
    // Read after the clip and its speed are set; half a second under the ground is added.
    rises = m_Entity.m_AniCtrl->GetAnimationTime("Skill") + 0.5f;
  }
  void OnFrame() override {
    constexpr float kSinks = 0.45f;
    // With a clip of 1.5 seconds it rises at 2: the hole opens at 1.05, while it is still sinking,
    // and the rumble starts at 1.5.
    if (Due(rises - kRumbles - kSinks)) Hole(At());
    if (Due(rises - kRumbles)) Rumble(endpos);
    if (Due(rises)) {
      Place(endpos, 0);
      Hole(endpos);
      Backwards("Skill", false);
      Plays("SkillEnd", "SpinAttack");
      Send("Skill");
    }
    // For the first 0.2 seconds of rising it can still not be hit.
    if (Due(rises + 0.2f)) body.End(), bar.End();
    // Zero means that the shots have not been fired yet, so the step waits for the second clip
    // end.
    if (endTime > 0 && Time() >= endTime) End();
  }

 private:
  void OnSkillEnd() {
    constexpr float kDepth = -100;
    ++skillendcount;
    // The first end is that of sinking: far below the floor, it is out of sight without hiding the
    // mesh. The second is that of rising, and brings the ring of 16 shots and the end half a
    // second later.
    if (skillendcount == 1) Place(At(), kDepth);
    if (skillendcount != 2) return;
    ai::Ring(m_Entity, 16, 5071, ai::Above(m_Entity));
    endTime = Time() + 0.5f;
  }
  int skillendcount = 0;
  Vec3 endpos;
  float rises = 0, endTime = 0;
};

// --- into thin air ---

class AIMove1033 : public Hiding {
 public:
  AIMove1033(AIBase& ai, const MoveArgs& a) : Hiding(ai), maxdis(a[0]), range(int(a[1])), move2target(a[2] != 0) {}

 protected:
  void OnInitBase() override {
    // Meant for distance: with a hero nearer than maxdis, or none, it ends before anything is
    // played.
    if (!Hero() || Distance(Hero()->position()) < maxdis) return End();
    Plays("Skill", "MoveMiss");
    Send("Skill");
  }
  // It is hidden from 0.9 to 1.9 and picks its place at 1.5, so a hero who keeps walking has 0.4
  // seconds to get away from there.
  void OnFrame() override {
    if (Due(0.5f)) m_Entity.PlayEffect(kVanishEffect);
    if (Due(0.9f)) Hide(away, &EntityBase::ShowEntity);
    if (Due(1.5f))
      endpos = move2target && Hero() ? Map().RandomItemSide(Hero()->position(), range) : Map().RandomPosition();
    if (Due(1.9f)) {
      // Placed before it is shown, so it does not flash up at the old place.
      Place(endpos, 0);
      away.End();
      Plays("Skill", "MoveShow");
      Send("Skill");
      m_Entity.PlayEffect(kVanishEffect);
    }
    if (Time() >= 2.5f) End();
  }

 private:
  float maxdis;
  int range;
  bool move2target;
  Vec3 endpos;
  // Ended by hand at 1.9; Hide ties it to the run as well, so a step cut off earlier does not
  // leave the entity hidden.
  core::Undo away;
};

}  // namespace

MoveRows Hidings() {
  return {{1026, NewMove<AIMove1026>},
          {1027, NewMove<AIMove1027>},
          {1033, NewMove<AIMove1033>},
          {1050, NewMove<AIMove1050>}};
}
