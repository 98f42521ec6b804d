// Weapons and bullets: one row each.
#pragma once

#include "tables/record.h"

namespace TableTool {

// What a bullet collides with: everything, the outer walls only, no walls.
enum class BulletLayer { eAll, eOnlyOut, eNone };

struct Weapon_weapon : LocalBean {
  int WeaponID = 0;
  int SpecialAttribute = 0;  // the flags below: 1, 2, 4, 8, 16
  std::string ModelID;
  float ModelScale = 0;
  std::vector<std::string> Attributes;
  int DebuffID = 0;  // buff that a hit applies
  int LookCamera = 0;
  int Attack = 0;
  float Distance = 0, Speed = 0, AttackSpeed = 0, RandomAngle = 0;
  int WeaponNode = 0, CreateNode = 0;  // body nodes of the weapon and of its bullets
  float RotateSpeed = 0;
  std::string AttackPrevString, AttackEndString;  // animations
  int Ballistic = 0;
  float BackRatio = 0;  // knock-back of a hit
  std::string CreatePath;
  int CreateSoundID = 0, DeadSoundID = 0, HitWallSoundID = 0;
  int HittedEffectID = 0;
  int AliveTime = 0, DeadDelay = 0;  // milliseconds
  int DeadEffectID = 0, DeadNode = 0;
  std::vector<std::string> Args;

  bool bCache() const { return Special(1); }
  bool bThroughWall() const { return Special(2); }
  bool bThroughEntity() const { return Special(4) || Special(1); }
  bool bThroughInsideWall() const { return Special(8); }
  bool bMoreHit() const { return Special(16); }
  BulletLayer GetLayer() const {
    return bThroughWall() ? BulletLayer::eNone : bThroughInsideWall() ? BulletLayer::eOnlyOut : BulletLayer::eAll;
  }

  void Columns(ColumnList& c) {
    c("WeaponID", WeaponID)("SpecialAttribute", SpecialAttribute)("ModelID", ModelID)("ModelScale", ModelScale)(
        "Attributes", Attributes)("DebuffID", DebuffID)("LookCamera", LookCamera)("Attack", Attack)(
        "Distance", Distance)("Speed", Speed)("AttackSpeed", AttackSpeed)("RandomAngle", RandomAngle)(
        "WeaponNode", WeaponNode)("CreateNode", CreateNode)("RotateSpeed", RotateSpeed)(
        "AttackPrevString", AttackPrevString)("AttackEndString", AttackEndString)("Ballistic", Ballistic)(
        "BackRatio", BackRatio)("CreatePath", CreatePath)("CreateSoundID", CreateSoundID)("DeadSoundID", DeadSoundID)(
        "HitWallSoundID", HitWallSoundID)("HittedEffectID", HittedEffectID)("AliveTime", AliveTime)(
        "DeadDelay", DeadDelay)("DeadEffectID", DeadEffectID)("DeadNode", DeadNode)("Args", Args)
        .Unkept("bCache")
        .Unkept("bThroughWall")
        .Unkept("bThroughEntity")
        .Unkept("bThroughInsideWall")
        .Unkept("bMoreHit");
  }

 private:
  // More than all flags together means all of them.
  bool Special(int flag) const { return SpecialAttribute > 31 || (SpecialAttribute > 0 && SpecialAttribute & flag); }
};

}  // namespace TableTool
