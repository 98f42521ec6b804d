// The bodies of the hero. The eight weapons that it wears, 1010101 to 1010402 by kind and tier, come with one each; a
// changed hero has its own for each kind. Any other weapon has none: -1.
#pragma once

namespace battle {

inline int WeaponKind(int weapon) {
  int kind = weapon / 100 - 10100, tier = weapon % 100;
  return kind >= 1 && kind <= 4 && (tier == 1 || tier == 2) ? kind : 0;
}
inline int HumanBody(int weapon) {
  int kind = WeaponKind(weapon);
  return kind ? 2020000 + kind * 100 + weapon % 100 : -1;
}
inline int ChangedBody(int weapon, int hero) {
  constexpr int kBodies[] = {0, 1020400, 1020100, 1020300, 1020200};
  int kind = WeaponKind(weapon);
  return kind ? kBodies[kind] + hero % 100 : -1;
}

}  // namespace battle
