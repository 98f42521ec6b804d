/*
 * Writes a hero's attributes as text, one line for each name in AttributesList. OnInit clones the
 * lines once; OnOpen fills them anew from the hero whose id HeroIntensifyManger gives. Both go by
 * index, so the order of the list and that of the pool's children have to match. The table kShown
 * decides how a raw value is written.
 */
#include "screens/hero/hero_attributes.h"

#include <algorithm>
#include <cmath>

#include "battle/self_attribute_data.h"
#include "engine/numbers.h"
#include "screens/hero/hero_manager.h"
#include "ui/label.h"

using namespace engine;

namespace {

// Raw 250 becomes 250 as Whole, 2.5% as Percent and 3% as PercentUp. PercentOfAll adds the full
// 10000 first, so a bonus of 1500 reads 115%. Number divides by 10000.
enum class As { Whole, Percent, PercentUp, PercentOfAll, Number };
// The name is matched exactly against the entries of AttributesList; the attribute is what
// SelfAttributeData is asked for.
constexpr struct Shown {
  std::string_view name, attribute;
  As as;
} kShown[] = {
    {"生命值", "HPValue", As::Whole},
    {"攻击力", "AttackValue", As::Whole},
    {"移动速度", "MoveSpeed", As::Whole},
    {"击中吸血", "HitVampire", As::Whole},
    {"击杀吸血", "KillVampire", As::Whole},
    {"红心回复增加", "HPAdd", As::Whole},
    {"陷阱伤害减少", "TrapDefCount", As::Whole},
    {"碰撞伤害减少", "BodyHittedCount", As::Whole},
    {"对飞行伤害增加", "HitToFly", As::Whole},
    {"对地面伤害增加", "HitToGround", As::Whole},
    {"对近战伤害增加", "HitToNear", As::Whole},
    {"对远程伤害增加", "HitToFar", As::Whole},
    {"火属性伤害增加", "Att_Fire_Add", As::Whole},
    {"毒属性伤害增加", "Att_Poison_Add", As::Whole},
    {"陷阱伤害减免", "TrapDef", As::Percent},
    {"爆头率", "HeadShot", As::Percent},
    {"红心回复加成", "HPAddPercent", As::Percent},
    {"击杀吸血%", "KillVampirePercent", As::Percent},
    {"碰撞伤害减免", "BodyHitted", As::Percent},
    {"对地面伤害加成", "HitToGroundPercent", As::Percent},
    {"子弹伤害减免", "BulletDef", As::Percent},
    {"对远程伤害加成", "HitToFarPercent", As::Percent},
    {"火属性伤害加成", "Att_Fire_AddPercent", As::Percent},
    {"对近战伤害加成", "HitToNearPercent", As::Percent},
    {"毒属性伤害加成", "Att_Poison_AddPercent", As::Percent},
    {"暴击伤害", "CritValue", As::Percent},
    {"战斗金币加成", "Monster_GoldDrop", As::Percent},
    {"伤害减免", "Damage_Resistance", As::Percent},
    {"命中率", "HitRate", As::Percent},
    {"击中吸血%", "HitVampirePercent", As::Percent},
    {"击中吸血加成", "HitVampireAddPercent", As::Percent},
    {"对飞行伤害加成", "HitToFlyPercent", As::Percent},
    {"击杀吸血加成", "KillVampireAddPercent", As::Percent},
    {"伤害加成", "Attack_Value", As::Percent},
    {"暴击率", "CritRate", As::Percent},
    {"闪避率", "MissRate", As::PercentUp},
    {"攻击速度", "AttackSpeed", As::PercentOfAll},
    {"子弹伤害减少", "BulletDefCount", As::Number},
};

std::string Percent(double value) { return ToText(value) + "%"; }

std::string Write(int64_t value, As as) {
  constexpr double kOne = 10000;  // shares
  switch (as) {
    case As::Whole:
      return ToText(value);
    case As::Percent:
      return Percent(double(value) / 100);
    case As::PercentUp:
      return Percent(std::ceil(double(value) / 100));
    case As::PercentOfAll:
      return Percent((double(value) + kOne) / 100);
    case As::Number:
      break;
  }
  return ToText(double(value) / kOne);
}

std::string Info(const SelfAttributeData& hero, std::string_view name) {
  auto known = std::ranges::find(kShown, name, &Shown::name);
  return known == std::end(kShown) ? "" : Write(hero.Value(known->attribute), known->as);
}

// Built anew on each call. OnOpen therefore takes it once for all its lines.
SelfAttributeData Looked() {
  SelfAttributeData hero;
  auto* shared = HeroIntensifyManger::Instance();
  hero.InitShown(shared ? shared->currentIntensifyId() : 0);
  return hero;
}

}  // namespace

std::string HeroAttributeUICtrl::GetAttributeInfo(std::string_view name) { return Info(Looked(), name); }

// The clones must be the first children of the pool, as OnOpen finds line i with Child(i).
void HeroAttributeUICtrl::OnInit() {
  for (const std::string& name : AttributesList) {
    Object& line = Clone(*copyline, Transform_AttributesPool.get());
    line.Find("Name")->Get<Label>()->Set(name);
    line.SetActive(true);
  }
}

// What it has none of is paler. An amount and a share of the same name stand in one line.
void HeroAttributeUICtrl::OnOpen() {
  constexpr Colour kSome{1, 1, 1, 1}, kNone = Colour::Hex(0x8d7a96);
  const SelfAttributeData hero = Looked();
  std::string said, name;
  bool some = false;
  Text* value = nullptr;
  for (size_t i = 0; i < AttributesList.size(); ++i) {
    Object& line = *Transform_AttributesPool->Child(i);
    const std::string text = Info(hero, AttributesList[i]);
    // The labels' texts are compared, not the ids, and only with the line before: what belongs
    // together has to be neighbours in the list.
    const bool none = text == "0" || text == "0%", more = name == line.Find("Name")->Get<Label>()->GetText();
    line.SetActive(!more);
    if (more && none) continue;
    // 20 and then 5% give "20 +5%"; 0 and then 5% give just "5%", as the nothing before is
    // dropped.
    said = more && some ? said + " +" + text : text;
    some = !none;
    // A line that joins is hidden, so value stays on the line that began the name.
    if (!more) value = line.Find("Value")->Get<Text>(), name = line.Find("Name")->Get<Label>()->GetText();
    value->SetText(said);
    value->SetColour(none ? kNone : kSome);
  }
}
