// Names that several rooms must spell alike.
#pragma once

#include <string_view>

namespace ConstString {

using Name = std::string_view;

// These views point at string literals, which live as long as the program, so a Name from here can
// be kept or copied without anyone owning its text.
inline constexpr Name MoveJoy = "MoveJoy";  // joysticks
inline constexpr Name AttackJoy = "AttackJoy";
// Factory::Make in core/factory.h joins such a family name to an id without a separator: "Weapon"
// and 1001 look up "Weapon1001". The text must therefore match the listed class names letter for
// letter.
inline constexpr Name WeaponClass = "Weapon";  // class names of what is made by id
inline constexpr Name BulletClass = "Bullet";
inline constexpr Name BossMoveClass = "EntityMove";
// The colon belongs to the mark: without it, "BabyArgs" and "BabyCountAttack%" would pass for pet
// modifiers. Test for it at the start of a modifier, not anywhere in it, because "EquipBaby:HPMax"
// contains "Baby:" too, from its sixth character on.
inline constexpr Name BabyAttribute = "Baby:";  // modifiers that go to pets, to pets through equipment, to level-ups
inline constexpr Name EquipBabyAttribute = "EquipBaby:";
inline constexpr Name LevelUpAttribute = "LevelUp:";

namespace Effect {
inline constexpr int CallID = 3100008, DivideID = 3100009, DefenceWave = 3100023;
}
namespace Tags {
inline constexpr Name Map_Door = "Map_Door";
}

// The attributes that modifiers and attribute sets name; "%" marks a percentage.
namespace GoodsType {
// The plain and the percent form are two separate keys: "HPMax" never equals "HPMax%". A new
// constant must also be entered in All at the end of this namespace; forgetting it still compiles,
// but code that walks All would miss the name.
inline constexpr Name HPMax = "HPMax";
inline constexpr Name HPMaxPercent = "HPMax%";
inline constexpr Name HPAdd = "HPAdd";
inline constexpr Name HPAddPercent = "HPAdd%";
// Names must be compared whole: "Attack" also begins "AttackSpeed%", "AttackParentAttack%" and
// "AttackModify%", so a prefix test would take those for it.
inline constexpr Name Attack = "Attack";
inline constexpr Name AttackPercent = "Attack%";
inline constexpr Name Defence = "Defence";
inline constexpr Name DefencePercent = "Defence%";
inline constexpr Name MoveSpeed = "MoveSpeed";
inline constexpr Name MoveSpeedPercent = "MoveSpeed%";
// Some attributes have a percent form alone. There is no plain "DamageResist", so cutting off the
// sign does not always give another name of this list.
inline constexpr Name DamageResistPercent = "DamageResist%";
inline constexpr Name AttackSpeedPercent = "AttackSpeed%";
inline constexpr Name HitVampire = "HitVampire";
inline constexpr Name HitVampirePercent = "HitVampire%";
// Not another spelling of the line above: "HitVampire%" and "HitVampireAdd%" are two keys, and the
// kill forms below repeat the same three.
inline constexpr Name HitVampireAddPercent = "HitVampireAdd%";
inline constexpr Name KillVampire = "KillVampire";
inline constexpr Name KillVampirePercent = "KillVampire%";
inline constexpr Name KillVampireAddPercent = "KillVampireAdd%";
// Its percent partner is TrapHittedPercent, further down. That identifier drops Reduce but the
// text keeps it: "TrapHittedReduce%". BodyHittedReduce and BodyHittedPercent are paired in the
// same way.
inline constexpr Name TrapHittedReduce = "TrapHittedReduce";
inline constexpr Name BulletReducePercent = "BulletReduce%";
inline constexpr Name HitToFlyPercent = "HitToFly%";
inline constexpr Name HitToFly = "HitToFly";
inline constexpr Name HitToGround = "HitToGround";
inline constexpr Name HitToGroundPercent = "HitToGround%";
inline constexpr Name HitToNear = "HitToNear";
inline constexpr Name HitToNearPercent = "HitToNear%";
inline constexpr Name HitToFar = "HitToFar";
inline constexpr Name HitToFarPercent = "HitToFar%";
inline constexpr Name HitToBossPercent = "HitToBoss%";
inline constexpr Name HitToBoss = "HitToBoss";
inline constexpr Name BodyHittedReduce = "BodyHittedReduce";
inline constexpr Name ReboundHit = "ReboundHit";
inline constexpr Name ReboundHitPercent = "ReboundHit%";
inline constexpr Name ReboundTargetPercent = "ReboundTarget%";
inline constexpr Name ExtraSkill = "ExtraSkill";
inline constexpr Name RebornCount = "RebornCount";
inline constexpr Name RebornHP = "RebornHP";
inline constexpr Name RebornHPPercent = "RebornHP%";
inline constexpr Name BodyHit = "BodyHit";
inline constexpr Name BodyHitPercent = "BodyHit%";
inline constexpr Name RotateSpeed = "RotateSpeed";
inline constexpr Name RotateSpeedPercent = "RotateSpeed%";
inline constexpr Name Invincible = "Invincible";
inline constexpr Name BabyArgs = "BabyArgs";
// The bounds are not the count's name with an ending: "ArrowEjectCount" goes with "ArrowEjectMin"
// and "ArrowEjectMax", whereas "ReboundWall" takes Min and Max directly.
inline constexpr Name ArrowEjectCount = "ArrowEjectCount";
inline constexpr Name ArrowEjectMin = "ArrowEjectMin";
inline constexpr Name ArrowEjectMax = "ArrowEjectMax";
inline constexpr Name ArrowTrack = "ArrowTrack";
inline constexpr Name ReboundWall = "ReboundWall";
inline constexpr Name ReboundWallMin = "ReboundWallMin";
inline constexpr Name ReboundWallMax = "ReboundWallMax";
inline constexpr Name CritAddHPPercent = "CritAddHP%";
inline constexpr Name HPRecoverFixed = "HPRecoverFixed";
inline constexpr Name HPRecoverFixedPercent = "HPRecoverFixed%";
inline constexpr Name AttackParentAttackPercent = "AttackParentAttack%";
inline constexpr Name BodyHitParentAttackPercent = "BodyHitParentAttack%";
inline constexpr Name HP2AttackSpeedPercent = "HP2AttackSpeed%";
inline constexpr Name HP2HPAddPercent = "HP2HPAdd%";
inline constexpr Name HP2MissPercent = "HP2Miss%";
inline constexpr Name BabyCountAttackPercent = "BabyCountAttack%";
inline constexpr Name BabyCountAttackSpeedPercent = "BabyCountAttackSpeed%";
inline constexpr Name StaticReducePercent = "StaticReduce%";
inline constexpr Name KillBossShield = "KillBossShield";
inline constexpr Name KillBossShieldPercent = "KillBossShield%";
inline constexpr Name KillMonsterLessHPPercent = "KillMonsterLessHP%";
inline constexpr Name KillMonsterLessHPRatioPercent = "KillMonsterLessHPRatio%";
// The plain partner of "DistanceAttackValue%" carries the ending Dis; a bare "DistanceAttackValue"
// is not in the list.
inline constexpr Name DistanceAttackValueDis = "DistanceAttackValueDis";
inline constexpr Name DistanceAttackValuePercent = "DistanceAttackValue%";
inline constexpr Name WeaponRoundBackAttackPercent = "WeaponRoundBackAttack%";
// Thunder and ice have just this bare name here. Fire and poison also have _Add and _Resist, each
// plain and in percent, so a name built from element and ending exists for two of the four.
inline constexpr Name Att_Thunder = "Att_Thunder";
inline constexpr Name Att_Fire = "Att_Fire";
inline constexpr Name Att_Ice = "Att_Ice";
inline constexpr Name Att_Poison = "Att_Poison";
inline constexpr Name Att_Fire_Add = "Att_Fire_Add";
inline constexpr Name Att_Fire_AddPercent = "Att_Fire_Add%";
inline constexpr Name Att_Fire_Resist = "Att_Fire_Resist";
inline constexpr Name Att_Fire_ResistPercent = "Att_Fire_Resist%";
inline constexpr Name Att_Poison_Add = "Att_Poison_Add";
inline constexpr Name Att_Poison_AddPercent = "Att_Poison_Add%";
inline constexpr Name Att_Poison_Resist = "Att_Poison_Resist";
inline constexpr Name Att_Poison_ResistPercent = "Att_Poison_Resist%";
inline constexpr Name Exp = "Exp";
inline constexpr Name Gold = "Gold";
inline constexpr Name HPRecover = "HPRecover";
inline constexpr Name HPRecoverPercent = "HPRecover%";
inline constexpr Name AllSpeedPercent = "AllSpeed%";
inline constexpr Name BulletSpeedPercent = "BulletSpeed%";
inline constexpr Name MaxLevel = "MaxLevel";
inline constexpr Name HPRecoverBasePercent = "HPRecoverBase%";
inline constexpr Name AddShieldValue = "AddShieldValue";
inline constexpr Name EquipDropPercent = "EquipDrop%";
inline constexpr Name Global_HarvestLevel = "Global_HarvestLevel";
// From here identifier and text part ways: the underscore of the Bullet_ names is not in the text,
// so "Bullet_Forward" written out by hand equals no name in All.
inline constexpr Name Bullet_Forward = "BulletForward";
inline constexpr Name Bullet_Backward = "BulletBackward";
inline constexpr Name Bullet_Side = "BulletSide";
inline constexpr Name Bullet_ForSide = "BulletForSide";
inline constexpr Name Bullet_Continue = "BulletContinue";
// This and the rates below are percentages although their identifiers do not say Percent; the text
// alone shows it. The attribute sets in core/doors.h go by "AttackValue" and "CritRate", without
// the sign.
inline constexpr Name Attack_Value = "AttackValue%";
inline constexpr Name HitRate = "HitRate%";
inline constexpr Name MissRate = "MissRate%";
inline constexpr Name CritRate = "CritRate%";
inline constexpr Name CritDefRate = "CritDefRate%";
inline constexpr Name BlockRate = "BlockRate%";
inline constexpr Name CritValue = "CritValue%";
inline constexpr Name TrapHittedPercent = "TrapHittedReduce%";
inline constexpr Name HitFromFly = "HitFromFly%";
inline constexpr Name HitFromBoss = "HitFromBoss%";
inline constexpr Name BodyHittedPercent = "BodyHittedReduce%";
inline constexpr Name HeadShot = "HeadShot%";
inline constexpr Name AttackModify = "AttackModify%";
inline constexpr Name ExpGet = "ExpGet%";
inline constexpr Name HitBack = "HitBack%";
inline constexpr Name BodyScale = "BodyScale%";
inline constexpr Name CritSuperRate = "CritSuperRate%";
inline constexpr Name CritSuperValue = "CritSuperValue%";
inline constexpr Name AngelRecover2Rate = "AngelRecover2Rate%";
// The prefixes Map_ and Monster_ stand in the identifier alone; the text begins after them. Mind
// "TrapHit%" against "TrapHittedReduce%", which is a different key.
inline constexpr Name Map_TrapHitPercent = "TrapHit%";
inline constexpr Name Monster_ExpPercent = "MonsterExp%";
// The one Monster_ name without a percent sign.
inline constexpr Name Monster_DizzyDelay = "DizzyDelay";
inline constexpr Name Monster_HPDrop = "HPDrop%";
inline constexpr Name Monster_GoldDrop = "GoldDrop%";
// The sign stands in the middle here. A test of the last character would take this for a plain
// value, and cutting the text at the sign would turn it into "AttackSpeed".
inline constexpr Name AttackSpeed_Buff = "AttackSpeed%_Buff";
// Unlike Map_ and Monster_, the prefix Global_ is part of the text, here as in
// Global_HarvestLevel.
inline constexpr Name Global_InGameGold = "Global_InGameGold%";
inline constexpr Name Global_InGameExp = "Global_InGameExp%";
// One name for each equipment position that core/doors.h numbers for GetUpPercent, and EquipAll
// besides. The order here is not that of the numbers: there the hero is 0, the weapon 1, armour 2,
// ornament 5 and pet 6, so a place in these lines is no position.
inline constexpr Name Global_UP_Weapon = "Global_UP_Weapon%";
inline constexpr Name Global_UP_Hero = "Global_UP_Hero%";
inline constexpr Name Global_UP_Armor = "Global_UP_Armor%";
inline constexpr Name Global_UP_Pet = "Global_UP_Pet%";
inline constexpr Name Global_UP_Ornament = "Global_UP_Ornament%";
inline constexpr Name Global_UP_EquipAll = "Global_UP_EquipAll%";

// clang-format off
inline constexpr Name All[] = {
    HPMax, HPMaxPercent, HPAdd, HPAddPercent, Attack, AttackPercent, Defence, DefencePercent, MoveSpeed,
    MoveSpeedPercent, DamageResistPercent, AttackSpeedPercent, HitVampire, HitVampirePercent, HitVampireAddPercent,
    KillVampire, KillVampirePercent, KillVampireAddPercent, TrapHittedReduce, BulletReducePercent, HitToFlyPercent,
    HitToFly, HitToGround, HitToGroundPercent, HitToNear, HitToNearPercent, HitToFar, HitToFarPercent,
    HitToBossPercent, HitToBoss, BodyHittedReduce, ReboundHit, ReboundHitPercent, ReboundTargetPercent, ExtraSkill,
    RebornCount, RebornHP, RebornHPPercent, BodyHit, BodyHitPercent, RotateSpeed, RotateSpeedPercent, Invincible,
    BabyArgs, ArrowEjectCount, ArrowEjectMin, ArrowEjectMax, ArrowTrack, ReboundWall, ReboundWallMin, ReboundWallMax,
    CritAddHPPercent, HPRecoverFixed, HPRecoverFixedPercent, AttackParentAttackPercent, BodyHitParentAttackPercent,
    HP2AttackSpeedPercent, HP2HPAddPercent, HP2MissPercent, BabyCountAttackPercent, BabyCountAttackSpeedPercent,
    StaticReducePercent, KillBossShield, KillBossShieldPercent, KillMonsterLessHPPercent,
    KillMonsterLessHPRatioPercent, DistanceAttackValueDis, DistanceAttackValuePercent, WeaponRoundBackAttackPercent,
    Att_Thunder, Att_Fire, Att_Ice, Att_Poison, Att_Fire_Add, Att_Fire_AddPercent, Att_Fire_Resist,
    Att_Fire_ResistPercent, Att_Poison_Add, Att_Poison_AddPercent, Att_Poison_Resist, Att_Poison_ResistPercent, Exp,
    Gold, HPRecover, HPRecoverPercent, AllSpeedPercent, BulletSpeedPercent, MaxLevel, HPRecoverBasePercent,
    AddShieldValue, EquipDropPercent, Global_HarvestLevel, Bullet_Forward, Bullet_Backward, Bullet_Side,
    Bullet_ForSide, Bullet_Continue, Attack_Value, HitRate, MissRate, CritRate, CritDefRate, BlockRate, CritValue,
    TrapHittedPercent, HitFromFly, HitFromBoss, BodyHittedPercent, HeadShot, AttackModify, ExpGet, HitBack, BodyScale,
    CritSuperRate, CritSuperValue, AngelRecover2Rate, Map_TrapHitPercent, Monster_ExpPercent, Monster_DizzyDelay,
    Monster_HPDrop, Monster_GoldDrop, AttackSpeed_Buff, Global_InGameGold, Global_InGameExp, Global_UP_Weapon,
    Global_UP_Hero, Global_UP_Armor, Global_UP_Pet, Global_UP_Ornament, Global_UP_EquipAll
};
// clang-format on
}  // namespace GoodsType

}  // namespace ConstString
