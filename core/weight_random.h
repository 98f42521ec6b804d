// Picks by weight. All of them draw from the rules' one source of chance, one number a pick.
//
//   WeightRandom       ids
//   WeightRandomOf     records that carry their weight
//   WeightRandomCount  ids, none of them too often in a row
#pragma once

#include <algorithm>
#include <string>
#include <typeinfo>
#include <vector>

#include "core/chance.h"
#include "engine/callback.h"

class EntityBase;

namespace Vyx::Util {

struct WeightRandomDataBase {
  int id = 0;
  int weight = 0;

  explicit WeightRandomDataBase(int id = 0, int weight = 0) : id(id), weight(weight) {}
};

// An extra attack: the bullet `id` with a share of the attack.
struct AttackCallData : WeightRandomDataBase {
  float hitratio;

  AttackCallData(int bulletid, float hitratio, int weight)
      : WeightRandomDataBase(bulletid, weight), hitratio(hitratio) {}
  std::string ToString() const;
};

// What happens when an entity has killed another.
struct DeadCallData : WeightRandomDataBase {
  engine::Callback<void(EntityBase*)> OnDead;

  DeadCallData(int id, engine::Callback<void(EntityBase*)> OnDead, int weight)
      : WeightRandomDataBase(id, weight), OnDead(std::move(OnDead)) {}
  std::string ToString() const;
};

[[noreturn]] void NothingToPick(const std::type_info* record);

// Entries without weight are never drawn. A pick with nothing to draw throws.
template <class T>
class WeightRandomOf {
 public:
  void Add(T record, int weight) {
    record.weight = std::max(weight, 0);
    allweight_ += record.weight;
    list_.push_back(std::move(record));
  }
  int64_t GetAllWeight() const { return allweight_; }
  const std::vector<T>& List() const { return list_; }
  const T& GetRandom() const { return list_[PickIndex(&typeid(T))]; }

 protected:
  size_t PickIndex(const std::type_info* record = nullptr) const {
    int64_t ran = GameLogic::Random(int64_t(0), allweight_);
    for (size_t i = 0; i < list_.size(); ++i) {
      if (ran < list_[i].weight) return i;
      ran -= list_[i].weight;
    }
    NothingToPick(record);
  }

 private:
  std::vector<T> list_;
  int64_t allweight_ = 0;
};

class WeightRandom : protected WeightRandomOf<WeightRandomDataBase> {
 public:
  using WeightRandomOf::GetAllWeight;
  void Add(int id, int weight) { WeightRandomOf::Add(WeightRandomDataBase(id), weight); }
  int GetRandom() const { return List()[PickIndex()].id; }
  std::string ToString() const;  // "7:1 8:3 "
};

class WeightRandomCount : WeightRandom {
 public:
  explicit WeightRandomCount(int maxcontinuecount) : maxcontinuecount_(maxcontinuecount) {}
  // With the ids from 0 to maxcount - 1, equally likely.
  WeightRandomCount(int maxcontinuecount, int maxcount);
  using WeightRandom::Add;
  int GetRandom();

 private:
  int maxcontinuecount_;
  size_t last_ = size_t(-1);  // the entry of the previous draw and how often it came up in a row
  int streak_ = 0;
};

}  // namespace Vyx::Util
