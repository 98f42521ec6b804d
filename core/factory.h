// From a class name or an id to a new object: weapons, attacks, skill effects, buffs, behaviours, modes, conditions,
// windows. Each folder has one visible list, so that people who add classes never meet in one file:
//
//   const core::Factory<WeaponBase> kWeapons{{"Weapon1001", core::New<Weapon1001>}, …};
//   engine::Own<WeaponBase> weapon = kWeapons.Make("Weapon", 1001);   none when nobody is listed
//
// Lists of several folders join: kScripts.Join(kBossScripts).
#pragma once

#include <initializer_list>
#include <map>
#include <string>
#include <string_view>

#include "engine/live.h"

namespace core {

template <class Base, class... Args>
class Factory {
 public:
  using Maker = engine::Own<Base> (*)(Args...);
  struct Entry {
    std::string_view name;
    Maker make;
  };

  Factory() = default;
  Factory(std::initializer_list<Entry> entries) {
    for (const Entry& entry : entries) makers_.emplace(entry.name, entry.make);
  }
  Factory& Join(const Factory& other) { return makers_.insert(other.makers_.begin(), other.makers_.end()), *this; }

  bool Has(std::string_view name) const { return makers_.find(name) != makers_.end(); }
  engine::Own<Base> Make(std::string_view name, Args... args) const {
    auto found = makers_.find(name);
    return found == makers_.end() ? engine::Own<Base>() : found->second(args...);
  }
  engine::Own<Base> Make(std::string_view family, int id, Args... args) const {
    return Make(std::string(family) + std::to_string(id), args...);
  }
  template <class Visit>
  void ForEach(Visit&& visit) const {  // by name
    for (auto& [name, make] : makers_) visit(name);
  }

 private:
  std::map<std::string, Maker, std::less<>> makers_;
};

// How an entry names its class; base class and arguments follow from the list.
template <class T, class Base, class... Args>
engine::Own<Base> New(Args... args) {
  return engine::MakeOwn<T>(args...);
}

}  // namespace core
