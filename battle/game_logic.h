// The battle's hub: what every room of the run asks and does without knowing whom.
#pragma once

#include <span>
#include <string_view>

#include "battle/hits.h"
#include "core/run_doors.h"
#include "engine/curve.h"
#include "engine/object.h"

class ReleaseManager;
class RoomMap;
class SelfAttributeData;

namespace GameLogic {

enum class EGameState { Main, Gaming, Pause, Over };
inline constexpr float RoomScaleZ = 1.23f;  // how much deeper a room is than its plan

// --- the battle ---
EntityBase* Self();         // the hero, or none
ReleaseManager* Release();  // what the battle owns, or none
SelfAttributeData& SelfAttribute();
RoomMap& Map();  // free places and ways: maps/room_map.h
void SetGameState(EGameState state);
void SetInGame(bool gaming);

// --- friends and foes ---
int GetTeam(const EntityBase* entity);  // 1 the hero's, 2 all others, 0 none
bool IsSameTeam(const EntityBase* me, const EntityBase* other);
EntityBase* FindTarget(const EntityBase& me);                          // the nearest enemy, or none
bool GetCanHit(const EntityBase& me, EntityBase* other);               // no wall is in the way; marks the other one
bool FliesOver(const EntityBase& one, const engine::Collider& stone);  // what the stone stops reaches it there
bool CheckLine(const EntityBase& self, const EntityBase& other);       // stones or water lie between them
engine::Vec3 WorldToViewport(engine::Vec3 position);           // 0 to 1 from the lower left corner of the screen
engine::Vec3 RandomItem(const EntityBase& entity, int range);  // a free place near it, or its own

// --- effects and other objects that are used again; none outside a battle or without a template ---
engine::Object* EffectGet(std::string_view path);
void EffectCache(engine::Object* object);  // wherever it came from
engine::Object* EntityGet(std::string_view path);
void EntityCache(engine::Object* object, int maxcount);
engine::Object* PlayEffect(int fxId, engine::Vec3 position);
engine::Object* PlayEffect(std::string_view path, engine::Object& parent);
engine::Object* MapEffect(int fxId);  // by its row; a missing one is reported

// --- hits: nothing for a target that is gone. Damage is below 0. ---
inline constexpr int kTargetsSound = -1;
void SendHit_Bullet(EntityBase* target, EntityBase* source, int64_t hit, HitType type, const HitBulletStruct& bullet,
                    int soundid = kTargetsSound);
void SendHit_Trap(EntityBase* target, int64_t hit, int soundid = kTargetsSound);
void SendHit_Body(EntityBase* target, EntityBase* source, int64_t hit, int soundid = 4100001);  // never heals
void SendHit_Buff(EntityBase* target, EntityBase* source, int64_t hit, EElementType element, int buffid);
void SendHit_Skill(EntityBase* target, int64_t hit, int soundid = kTargetsSound);
void SendHit_Rebound(EntityBase* target, EntityBase* source, const HitStruct& answered);
void Send_Recover(EntityBase* target, int64_t value);
void SendBuff(EntityBase* target, EntityBase* source, int buffid, std::span<const float> args = {});

// --- texts over entities ---
void CreateHPChanger(const EntityBase* from, EntityBase& to, const HitStruct& hit);
void ShowHPMaxChange(int64_t change);
void CreateSkillChanger(EntityBase& entity, int skillid);
enum HPChangerCurve { kPosition, kScale, kAlpha };
const engine::Curve& GetHPChangerAnimation(HitType type, HPChangerCurve curve);

// Only while the room's fight runs.
enum class CameraShakeType { Crit, BridgeDown, FirstDrop, EquipDrop, Last };
void CameraShake(CameraShakeType type);

// --- small rules ---
EElementType GetElement(std::string_view attribute);  // "Att_Fire"
int64_t GetMaxHP(int entityid);                       // of such a monster in this run

}  // namespace GameLogic
