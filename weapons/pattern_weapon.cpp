/*
 * Carries out a shot pattern as a weapon. OnInstall sets up what lasts while the weapon is held
 * and registers its undoing in installed. OnAttack walks the step tree with Run, which does not
 * wait itself: it lays the steps out on a Track, where they happen at once, on the weapon's queue
 * or on a separate sequence. Shoot then works out number, place and angle of the bullets, and
 * Change gives each its extras. Queued steps refer into pattern_, so the pattern must stay
 * unchanged while they are pending.
 */
#include "weapons/pattern_weapon.h"

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "core/chance.h"
#include "core/game_tools.h"
#include "core/heading.h"
#include "core/report.h"
#include "core/text.h"
#include "engine/clip_player.h"
#include "maps/room_map.h"
#include "media/sound_manager.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"
#include "weapons/bullets/path_bullets.h"

using engine::Object;
using engine::Vec2;
using engine::Vec3;
using shot::Shots;
namespace MathVyx = Vyx::Util::MathVyx;
namespace Utils = Vyx::Util::Utils;

// --- steps ---

// Where they take place: at once, on the weapon's queue, or on a clock of their own.
class PatternWeapon::Track {
 public:
  // A clock in own takes precedence over the queue; with neither set, steps run inside the call to
  // Do.
  ActionBasic* queue = nullptr;
  engine::Sequence* own = nullptr;

  void Do(std::function<void()> call) {
    if (own) {
      own->Call(std::move(call));
    } else if (queue) {
      queue->AddActionDelegate(std::move(call));
    } else {
      call();
    }
  }
  // Needs own or queue to be set, so Run calls Later before each wait on a track that may still be
  // immediate.
  void Wait(float seconds) { own ? void(own->Wait(seconds)) : queue->AddActionWait(seconds); }
  // Moves the track from immediate to queued. It never goes back, so steps after the first wait
  // line up behind it instead of overtaking it. A track with its own clock stays there.
  void Later(ActionBasic& action) {
    if (!own) queue = &action;
  }
};

namespace {

// A range of zero to zero takes no random number at all, so a pattern without this spread leaves
// the sequence of draws untouched.
float Draw(Vec2 between) { return between == Vec2{} ? 0 : GameLogic::Random(between.x, between.y); }
float DrawMore(float more) { return more > 0 ? GameLogic::Random(0.f, more) : 0; }

template <class... Ts>
struct Overloaded : Ts... {
  using Ts::operator()...;
};
template <class... F>
Overloaded(F...) -> Overloaded<F...>;

}  // namespace

void PatternWeapon::OnAttack() {
  if (!m_Entity) return;
  lines_.Deinit();
  // Elites use their own steps if the pattern has some, otherwise the common ones. A pattern
  // without steps falls back to the base attack.
  const auto& steps = m_Entity->IsElite() && !pattern_->elite.empty() ? pattern_->elite : pattern_->steps;
  if (steps.empty()) return WeaponBase::OnAttack();
  Track track;
  Run(steps, track, {.heading = m_Entity->eulerAngles.y});
  // Placed after all steps on the same track, so turning to the target stops when the last of them
  // is done; if nothing waits, that is right away.
  if (pattern_->follow > 0) track.Do([this] { following_.End(); });
}

void PatternWeapon::Run(std::span<const shot::Step> steps, Track& track, Round round) {
  for (const shot::Step& step : steps) {
    // One function for each kind of step, picked by std::visit. What goes to track.Do may run
    // after this method has returned, so it copies round instead of referring to it.
    auto run = Overloaded{
        [&](const shot::Skills&) { track.Do([this] { WeaponBase::OnAttack(); }); },
        [&](const Shots& shots) { track.Do([this, &shots, round] { Shoot(shots, round); }); },
        [&](const shot::Summon&) { track.Do([this] { Summon(); }); },
        [&](const shot::Sound& sound) {
          track.Do([this, id = sound.id] {
            if (m_Entity) SoundManager::Get().PlayBulletCreate(id, m_Entity->position());
          });
        },
        [&](const shot::Wait& wait) {
          track.Later(action);
          // The random part is drawn while the steps are laid out, not when the wait begins.
          track.Wait(wait.time + DrawMore(wait.more));
        },
        [&](const shot::Repeat& repeat) {
          track.Later(action);
          for (int i = 0; i < repeat.times; ++i) {
            round.index = i;
            Run(step.steps, track, round);
            // A wait of 0 or more follows every round, the last one too, while between is left out
            // after the last. With times 3, no wait and between 0.2, the rounds come at 0, 0.2 and
            // 0.4 s.
            if (repeat.wait >= 0) track.Wait(repeat.wait + DrawMore(repeat.more));
            if (repeat.between >= 0 && i + 1 < repeat.times) track.Wait(repeat.between);
          }
        },
        [&](const shot::Beside& beside) {
          // These steps run on a sequence of their own, so the outer track goes on without waiting
          // for them. The sway is drawn once and shared by all shots within.
          Track own;
          own.own = &mSeqPool.Get();
          Round within = round;
          within.sway = Draw(beside.sway);
          Run(step.steps, own, within);
        },
        [&](const shot::Either&) {
          if (step.steps.empty()) return;
          // The upper bound is exclusive: three steps give 0, 1 or 2. Inside a repeat the choice
          // is made afresh for each round, because Run is called for each.
          size_t chosen = size_t(GameLogic::Random(0, int(step.steps.size())));
          Run({&step.steps[chosen], 1}, track, round);
        },
    };
    std::visit(run, step.what);
  }
}

// --- shots ---

// From its usual place. One draw a statement: their order is a rule.
static Vec3 OffsetOf(const Shots& shots, size_t index) {
  Vec3 offset;
  if (!shots.across.empty()) offset.x = shots.across[index % shots.across.size()];
  if (!shots.places.empty()) {
    Vec2 place = shots.places[index % shots.places.size()];
    offset = {place.x, 0, place.y};
  }
  if (shots.square > 0) {
    offset.x += GameLogic::Random(-shots.square, shots.square);
    offset.z += GameLogic::Random(-shots.square, shots.square);
  }
  return offset;
}

void PatternWeapon::Shoot(const Shots& shots, const Round& round) {
  // The shot may come from the queue long after the attack began, so owner and data are checked
  // again here.
  if (!m_Entity || !m_Data) return;
  EntityBase& owner = *m_Entity;
  EntityBase* target = Target.get();
  if (!target && (shots.at == Shots::Enemy || shots.axes == Shots::Target)) return;

  float looks = owner.eulerAngles.y, ahead = looks;  // where angle 0 leads
  if (shots.axes == Shots::Room) ahead = 0;
  if (shots.axes == Shots::Target) ahead = Utils::getAngle(target->position() - owner.position());
  if (shots.axes == Shots::Attack) ahead = round.heading;
  // Drawn once, so the whole volley swings together; random and aside below are drawn for each
  // bullet.
  float sway = round.sway + Draw(shots.sway);
  if (shots.together) sway += RandomAngle();
  // The upper bound is exclusive, hence the + 1: count 2 and most 4 give 2, 3 or 4 bullets.
  int count = shots.most > shots.count ? GameLogic::Random(shots.count, shots.most + 1) : int(shots.Count());
  std::vector<Vec3> border;
  if (shots.at == Shots::Border) {
    border = GameLogic::Map().RandomOutPositions();
    // Each bullet takes its own entry of border by index, so there can be no more bullets than
    // places.
    count = std::min(count, int(border.size()));
  }

  for (int i = 0; i < count; ++i) {
    size_t index = size_t(i);
    const Vec3 offset = OffsetOf(shots, index);
    // The turn grows with the rounds of a repeat: with turn 10, the third round has index 2 and is
    // turned by 20 degrees.
    float angle = shots.Angle(index) + shots.turn * float(round.index) + sway;
    angle += Draw(shots.random);
    // The draw sets how far, the coin which side: 20 to 40 means that much to either side and
    // never straight ahead.
    if (float aside = Draw(shots.aside); aside != 0) angle += MathVyx::RandomBool() ? aside : -aside;
    float out = shots.out + shots.further * float(round.index);

    BulletBase* bullet = nullptr;
    if (shots.at == Shots::Muzzle) {
      // From the muzzle the angle counts from where the owner looks, so that is taken off again.
      // With the room's axes, an owner looking to 90 and an angle of 30, the bullet gets -60,
      // which is 30 in the room.
      angle += ahead - looks;
      bullet = CreateBulletOverride(offset + Utils::GetDirection(angle) * out + Vec3{0, shots.up, 0}, angle);
    } else {
      Vec3 place = shots.at == Shots::Border  ? border[index]
                   : shots.at == Shots::Cell  ? GameLogic::Map().RandomPosition()
                   : shots.at == Shots::Enemy ? target->position()
                                              : owner.position();
      float heading = ahead + angle;
      // From the border the way leads to the owner, whatever angle was worked out above.
      if (shots.at == Shots::Border) heading = Utils::getAngle(owner.position() - place);
      place = place + offset + Utils::GetDirection(heading) * out + Vec3{0, shots.up, 0};
      // A place with a negative distance is skipped, so fewer bullets than count may appear. Its
      // random numbers have been drawn all the same.
      if (GameLogic::Map().ToOuterWall(place, {}) < 0) continue;
      bullet = shots.bare ? GameLogic::CreateBullet(&owner, shots.id != 0 ? shots.id : BulletID, place, heading)
                          : Strike(place);
    }
    if (bullet) Change(*bullet, shots, index);
  }
}

void PatternWeapon::Summon() {
  BulletBase* made = CreateBulletOverride();
  if (!made) return;
  auto* bullet = dynamic_cast<BulletCallBase*>(made);
  // Only a BulletCallBase can be told where to bring somebody. Another kind is reported and left
  // as it was made.
  if (!bullet) return void(core::Reported("PatternWeapon", "bullet {0} brings nobody", BulletID));
  bullet->SetTarget(nullptr);
  bullet->SetEndPos(m_Entity->CallEndPos);
}

// One that does not leave the muzzle.
BulletBase* PatternWeapon::Strike(Vec3 place) {
  BulletBase* bullet = CreateBullet({}, 0);
  if (!bullet) return nullptr;
  bullet->GetObject().SetPosition(place);
  // ParabolaSize is the pattern's scatter, set in OnInstall.
  Aim(*bullet, ParabolaSize);
  return bullet;
}

void PatternWeapon::Change(BulletBase& bullet, const Shots& shots, size_t index) {
  if (shots.bounces > 0) {
    bullet.mBulletTransmit.attribute.ReboundWall = {1, shots.bounces, shots.bounces};
    // The bullet already exists when its rebound values are changed, so it has to take them over
    // again.
    bullet.UpdateBulletAttribute();
  }
  if (shots.pierces) {
    bullet.mBulletTransmit.mThroughEnemy = 1;
    bullet.mBulletTransmit.mThroughRatio = 1;
  }
  if (!shots.curve.empty()) bullet.SetArgs({&shots.curve[index % shots.curve.size()], 1});
  // Set only for weapons whose bullet returns; this is how the bullet tells the weapon that it is
  // back.
  if (OnBulletCache) bullet.OnBulletCache = OnBulletCache;
}

// --- while it is held ---

// Ends with its uninstalling.
void PatternWeapon::On(engine::CallbackList<void()>& event, std::function<void()> call) {
  installed.Subscribe(*this, event, {this, std::move(call)});
}

void PatternWeapon::OnInstall() {
  const ShotPattern& pattern = *pattern_;
  ParabolaSize = pattern.scatter;
  ChangeOwner();
  HideWhatFlies();
  if (!pattern.clips.empty()) PlayClips(pattern.clips);
  if (!pattern.hand.empty() && !GameLogic::IsSameTeam(m_Entity.get(), GameLogic::Self())) HoldEffect();
  if (!pattern.lines.empty()) {
    lines_.Init(*m_Entity, pattern.lines);
    installed.Add(*this, [this] { lines_.Deinit(); });
  }
  if (pattern.follow > 0) BeginFollow();
  if (pattern.dash.distance > 0) {
    sprint_.Init(*m_Entity, pattern.dash);
    On(OnAttackStartStartAction, [this] { sprint_.Start(); });
    On(OnAttackStartEndAction, [this] { sprint_.Stop(); });
    // Taking the weapon away in the middle of a dash stops it too, as the end event may then not
    // come.
    installed.Add(*this, [this] { sprint_.Stop(); });
  }
}

// Each change is paired with its reverse, which runs when the weapon is uninstalled. The reverse
// outlives this method, so it copies the numbers it needs.
void PatternWeapon::ChangeOwner() {
  EntityBase& owner = *m_Entity;
  const ShotPattern& pattern = *pattern_;
  if (pattern.skill != 0) {
    installed.While(
        owner, [&] { owner.AddSkill(pattern.skill); }, [&owner, id = pattern.skill] { owner.RemoveSkill(id); });
  }
  if (pattern.aura != 0) {
    installed.While(
        owner, [&] { owner.AddSkillAttribute(pattern.aura, {.ratio = pattern.ratio, .pet = {}}); },
        [&owner, id = pattern.aura] { owner.RemoveSkillAttribute(id); });
  }
  if (pattern.attack != 0) {
    // The sign is written apart from the number: an attack of 20 applies "AttackModify% + 20" and
    // is undone by "AttackModify% - 20".
    auto change = [&owner](int percent) {
      owner.m_EntityData->ExcuteAttributes(
          Utils::FormatString("AttackModify% {0} {1}", percent < 0 ? "-" : "+", std::abs(percent)));
    };
    installed.While(
        owner, [&] { change(pattern.attack); }, [=, percent = -pattern.attack] { change(percent); });
  }
}

// While its hand is empty.
void PatternWeapon::HideWhatFlies() {
  const ShotPattern& pattern = *pattern_;
  auto show = [this](bool shown) {
    // show only builds the function; the second pair of brackets in show(false)() runs it at once.
    return [this, shown] {
      if (m_Entity) m_Entity->WeaponHandShow(shown);
    };
  };
  // Shows the hand again on uninstalling, so the owner is not left with a hidden one when the
  // weapon goes while its bullet is out.
  if (pattern.away > 0 || pattern.flies || pattern.returns) installed.Add(*m_Entity, show(true));
  if (pattern.away > 0) {
    On(OnAttackStartEndAction, [=, this] {
      show(false)();
      action.AddActionWaitDelegate(pattern_->away, show(true));
    });
  }
  if (pattern.flies) {
    On(OnAttackEndStartAction, show(false));
    On(OnAttackEndEndAction, show(true));
    On(OnAttackInterruptAction, show(true));
  }
  if (pattern.returns) {
    SetDizzyCantRemove();
    // The attack is held open until the bullet's callback below sets it to ended, which also
    // brings the hand back.
    SetAttackEnd(false);
    On(OnAttackStartEndAction, show(false));
    OnBulletCache = engine::Bound(this, [=, this] {
      show(true)();
      SetAttackEnd(true);
    });
    installed.Add(*this, [this] { OnBulletCache = nullptr; });
  }
}

// The string of a bow moves with the attack.
void PatternWeapon::PlayClips(const std::string& clips) {
  Object* model = m_Entity->WeaponHand();
  // The bow is looked for in the hand's model first, and only an owner without such a model is
  // searched itself.
  Object* bow = model ? model->Find("child/gong") : m_Entity->Child ? m_Entity->Child->FindDeep("gong") : nullptr;
  engine::Ref<engine::ClipPlayer> player = bow ? bow->Get<engine::ClipPlayer>() : nullptr;
  if (!player) return;
  installed.While(
      *player, [&] { player->SetEnabled(true); }, [player] { player->SetEnabled(false); });
  auto play = [player](std::string clip) {
    return [player, clip = std::move(clip)] {
      if (player) player->Play(clip);
    };
  };
  // Clip names are built from the pattern's word: "Bow" would play "Bow_prev", "Bow_end" and
  // "Bow_reset".
  On(OnAttackStartStartAction, play(clips + "_prev"));
  On(OnAttackEndStartAction, play(clips + "_end"));
  On(OnAttackInterruptAction, play(clips + "_reset"));
}

void PatternWeapon::HoldEffect() {
  BodyMask* body = m_Entity->m_Body.get();
  Object* where = !body ? nullptr : pattern_->muzzle ? m_Entity->GetBulletCreateNode(10) : body->LeftWeapon.get();
  Object* effect = where ? GameLogic::EffectGet("Game/WeaponHand/" + pattern_->hand) : nullptr;
  if (!effect) return;
  GameTools::SetParentNormal(*effect, *where);
  effect_ = effect;
  auto end = [this] {
    // Both the attack and the uninstalling call this. The exchange empties effect_ first, so the
    // effect goes back to the cache just once, whichever comes first.
    if (Object* held = std::exchange(effect_, nullptr).get()) GameLogic::EffectCache(held);
  };
  On(OnAttackStartEndAction, end);
  installed.Add(*this, end);
}

// --- its owner goes on turning to the target ---

void PatternWeapon::BeginFollow() {
  // The time counts from the installation. Turning stops when it has run out, when the attack's
  // steps are done or when the weapon is uninstalled.
  follows_ = pattern_->follow;
  following_.EachFrame({this, &PatternWeapon::Follow});
  installed.Add(*this, [this] { following_.End(); });
}
void PatternWeapon::Follow(float delta) {
  follows_ -= delta;
  if (follows_ < 0) return following_.End();
  EntityBase* target = m_Entity && !m_Entity->GetIsDead() ? m_Entity->GetHatredTarget() : nullptr;
  if (target && m_Entity->m_AttackCtrl) m_Entity->m_AttackCtrl->RotateHero(*target);
}
