/*
 * Builds the deeds and steps that monster scripts are put together from; most functions here do
 * nothing at once but return a closure that acts when it is given an AIBase. Repeating sequences
 * are handed to ai.undo, while state that must outlast one call, such as a wave of summons or
 * running lightning, is kept in ai.Memory. Shots in a list go through ShootsAfter, which braces
 * the body shortly before they leave. LineVolley needs Warn before Fire, because Fire shoots along
 * the headings that Warn stored.
 */
#include "ai/scripts/deeds.h"

#include "ai/shots.h"
#include "battle/battle_resource_creator.h"
#include "battle/game_logic.h"
#include "battle/monster_parts.h"
#include "core/chance.h"
#include "core/game_tools.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "maps/room_map.h"
#include "media/sound_manager.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"

using engine::Object;
using engine::Sequence;
using engine::Vec3;

namespace ai {

Deed Limits(int id, int alive, int atOnce, int radiusmin, int radiusmax) {
  return [=](AIBase& ai) { ai.InitCallData(id, alive, AIBase::kNoLimit, atOnce, radiusmin, radiusmax); };
}
Deed Changes(const char* attribute, int64_t value) {
  return [=](AIBase& ai) { ai.m_Entity->m_EntityData->ExcuteAttributes(attribute, value); };
}
Deed Learns(int skill) {
  return [=](AIBase& ai) { ai.m_Entity->AddSkill(skill); };
}
// Whether it is an elite is asked when the deed runs, not when the script is put together.
Deed ForElite(Deed deed) {
  return [=](AIBase& ai) {
    if (ai.m_Entity->IsElite()) deed(ai);
  };
}
// The brace is inserted kBraces before the end of the wait, so seconds must not be less than
// kBraces. The first shots come after one full wait, not at the start.
Deed Every(float seconds, Deed shots) {
  return [=](AIBase& ai) {
    ai.undo.Kill(Sequence::Make(&ai)
                     .Wait(seconds)
                     .Call([&ai, shots] { shots(ai); })
                     .Insert(seconds - kBraces, engine::Callback<void()>([&ai] { Brace(*ai.m_Entity); }))
                     .Loop());
  };
}
void AtOnce(AIBase& ai) { ai.IsDelayTime = false; }

void Hole(AIBase& ai) {
  constexpr float kFits = 0.42f;  // a body of this size
  EntityBase& entity = *ai.m_Entity;
  Object* hole = engine::MakeFrom("Game/Models/3028_GroundBreak", &entity.GetObject());
  // The model is scaled in proportion to the body: a colliders' size of 0.84 gives a scale of 2.
  if (hole) hole->SetLocalScale(Vec3{1, 1, 1} * (entity.mHitCtrl->GetCollidersSize() / kFits));
}
void Buzz(AIBase& ai) {
  constexpr int kSound = 5100005;
  auto buzz = [&ai] { SoundManager::Get().PlayMonsterSkill(kSound, ai.m_Entity->position()); };
  ai.undo.Kill(Sequence::Make(&ai).Call(buzz).Wait(2.2f).Loop());
}

Deed Split(int id, int count) {
  return [=](AIBase& ai) { ai.Divide(id, count); };
}

// Both bullet and first are evaluated each time the deed runs, so a random first heading is drawn
// anew for each ring. From::Body uses Above with a height of 0.
Deed Shots(int count, Number bullet, From from, Number first) {
  return [=](AIBase& ai) {
    EntityBase& entity = *ai.m_Entity;
    Vec3 place = from == From::Muzzle ? Muzzle(entity) : Above(entity, from == From::Above ? 1 : 0);
    Ring(entity, count, bullet.Int(ai), place, first(ai));
  };
}

Step ShootsIn(int milliseconds, Deed shots) { return ShootsAfter(Wait(milliseconds), milliseconds, shots); }
// The brace runs on a sequence of its own, timed by milliseconds alone, while the shots wait until
// steps are over. If steps take longer or shorter than milliseconds, the brace no longer fits the
// shots.
Step ShootsAfter(Step steps, int milliseconds, Deed shots) {
  auto braces = [=](AIBase& ai) {
    auto brace = [&ai] { Brace(*ai.m_Entity); };
    ai.undo.Kill(Sequence::Make(&ai).Wait(float(milliseconds) / 1000 - kBraces).Call(brace));
  };
  return {Do(braces), steps, Do(shots)};
}

// --- summons all over the room ---

void SummonWave::Begin(AIBase& ai, const std::vector<int>& ids, int banner) {
  constexpr float kDelay = 0.25f, kComes = 1, kNear = 2;
  constexpr int kTries = 20;
  // The last wave must be stopped before the vectors are resized, since its callbacks index into
  // them.
  End();
  marks_.resize(ids.size());
  places_.resize(ids.size());
  for (size_t i = 0; i < ids.size(); ++i) {
    auto choose = [this, &ai, i, banner] {
      RoomMap& map = GameLogic::Map();
      EntityBase& entity = *ai.m_Entity;
      if (banner != 0) GameLogic::CreateSkillChanger(entity, banner);
      // The index goes round through 0 to 3, so a fifth summon draws with 0 again.
      auto draw = [&] { return map.RandomPosition(int(i) % 4); };
      Vec3 place = draw();
      // Draws again while the place is less than 2 from the summoner, at most 20 times; after that
      // the last draw is taken even if it is near.
      for (int tries = kTries; tries > 0 && (place - entity.position()).Length() < kNear; --tries) place = draw();
      places_[i] = place = AIBase::GetNearestEmpty(place);
      Object* mark = GameLogic::EffectGet("Game/PrevEffect/TowerPrev_3057");
      marks_[i] = mark;
      // The place is already stored, so the monster still comes when there is no mark to show.
      if (!mark) return;
      mark->SetPosition(entity.position());
      steps_.Add(engine::Play(engine::MoveTo(*mark, place, kDelay)));
    };
    auto come = [this, &ai, i, id = ids[i]] {
      // Emptying the slot first keeps End from giving the same mark back a second time.
      GameLogic::EffectCache(std::exchange(marks_[i], {}).get());
      ai.CallOneInternal(id, places_[i], true);
    };
    steps_.Get().Wait(kDelay * float(i)).Call(choose).Wait(kComes).Call(come);
  }
}
// The steps go first, so that no callback or movement still uses a mark that has been given back.
void SummonWave::End() {
  steps_.Clear();
  for (auto& mark : std::exchange(marks_, {})) GameLogic::EffectCache(mark.get());
}

// The rest of the length is waited out after the deed: with 6000 and a draw of 900 it acts at 900
// and then waits 5100. Keep max within length, or that rest turns negative.
Step Cycle(int length, int min, int max, Deed deed) {
  return [=](AIBase&) -> Step {
    int first = GameLogic::Random(min, max);
    return {ShootsIn(first, deed), Wait(length - first)};
  };
}
Step Tower(int id) {
  return Cycle(6000, 500, 1500, [=](AIBase& ai) { ai.Memory<SummonWave>().Begin(ai, {id}); });
}

// --- shots along lines ---

LineVolley::~LineVolley() {
  for (auto& line : lines_) engine::Destroy(line.get());
}
// The headings are stored before anything can return early, so Fire still shoots along them when
// no line could be shown. Lines are kept and used again by later warnings, attached to the object
// they were made for.
void LineVolley::Warn(AIBase& ai, std::vector<float> headings, Object* from) {
  headings_ = std::move(headings);
  BodyMask* body = ai.m_Entity->m_Body.get();
  auto line = engine::Resources::Get().Load<engine::Template>("Game/Bullet/Bullet1102_RedLine");
  if (!from && body) from = body->LeftBullet.get();
  if (!line || !from) return;
  while (lines_.size() < headings_.size()) {
    Object& made = line->Instantiate();
    GameTools::SetParentNormal(made, *from);
    lines_.push_back(&made);
  }
  for (size_t i = 0; i < lines_.size(); ++i) {
    if (!lines_[i]) continue;
    lines_[i]->SetActive(true);
    lines_[i]->SetEuler({0, headings_[i], 0});
    if (auto* control = lines_[i]->Get<BulletRedLineCtrl>()) {
      control->UpdateLine(false, 0.5f, reach);
      control->PlayLineWidth();
    }
  }
}
void LineVolley::Hide() {
  for (auto& line : lines_) {
    if (line) line->SetActive(false);
  }
}
void LineVolley::Fire(AIBase& ai, int bullet, float out) {
  Hide();
  for (float heading : headings_) {
    BulletBase* shot = GameLogic::CreateBullet(ai.m_Entity, bullet, Muzzle(*ai.m_Entity) + Away(heading, out), heading);
    // Shots that start further ahead fly less far, so they end where the line does: a reach of 10
    // and an out of 2 leave at most 8. A bullet with a shorter range keeps it.
    if (shot) shot->Distance = std::min(shot->Distance, reach - out);
  }
}

// --- colours ---

void Colours::Wear(AIBase& ai, const std::string& name) {
  BodyMask* body = ai.m_Entity->m_Body.get();
  if (!body) return;
  GameLogic::EffectCache(effect_.get());
  Object* effect = GameLogic::EffectGet("Effect/Monster/" + name);
  effect_ = effect;
  if (effect && body->Body) GameTools::SetParentNormal(*effect, *body->Body);
  // The base is made once and kept; later calls change its texture, whereas the effect is replaced
  // each time.
  if (!base_) base_ = BattleResourceCreator::Get3097Base(body->EffectMask ? body->EffectMask->Parent() : nullptr);
  if (auto* base = base_ ? base_->Get<Entity3097BaseCtrl>() : nullptr) base->SetTexture(name);
  body->SetTexture(name);
}
Colours::~Colours() { GameLogic::EffectCache(effect_.get()); }

Deed Thunders(int bullet, int count, float delay, float scale) {
  return [=](AIBase& ai) {
    auto& receive = ai.Memory<Thunder>().receive;
    // Lets go of the old lightning before the new one is made; a plain assignment would have both
    // alive for a moment.
    receive = nullptr;
    receive = ThunderContinueMgr::GetThunderContinue({ai.m_Entity, bullet, count, delay, scale});
  };
}

}  // namespace ai
