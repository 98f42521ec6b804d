// Numbers of the game by id, in memory only, for the first publisher's services. Whoever listens hears of each change.
#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "core/singletons.h"
#include "engine/random.h"
#include "sdk/event_dispatcher.h"

// Its numbers are not found in memory by looking for them: they stand there with another one added.
class GameDataItem {
 public:
  explicit GameDataItem(int flag) : FLAG(flag), iVal_(flag), fVal_(flag) {}

  int iVal() const { return int(iVal_ - FLAG); }
  float fVal() const { return float(fVal_ - FLAG); }
  void Set(int value) { iVal_ = int64_t(value) + FLAG; }
  void Set(float value) { fVal_ = double(value) + FLAG; }
  void Add(int value) { Set(int(uint32_t(iVal()) + uint32_t(value))); }
  void Add(float value) { fVal_ += value; }
  void Reset();

  std::string sVal;
  std::vector<GameDataItem> list;

 private:
  int FLAG;
  int64_t iVal_;
  double fVal_;
};

template <class T>
concept GameNumber = std::is_same_v<T, int> || std::is_same_v<T, float>;

class QGameDataManager : public CInstance<QGameDataManager> {
 public:
  static constexpr int FLAG_NOT_CLEAR_GAMEING = 1000;  // what has a smaller id lasts for one run

  void OnStartGame() { Items_Gaming_.clear(); }

  GameDataItem* GetData(int dataId, bool autoAdd);
  // 0 and "" for what was never set.
  int getVali(int key);
  float getValf(int key);
  std::string getValstr(int key);

  template <GameNumber T>
  void setVal(int key, T value) {
    Item(key).Set(value), Changed(key);
  }
  void setVal(int key, std::string_view value) { Item(key).sVal = value, Changed(key); }
  template <GameNumber T>
  void addVal(int key, T value) {
    Item(key).Add(value), Changed(key);
  }
  // One of several numbers under an id.
  template <GameNumber T>
  void setVal(int type, size_t index, T value) {
    Child(type, index).Set(value), Changed(type);
  }
  void setVal(int type, size_t index, std::string_view value) { Child(type, index).sVal = value, Changed(type); }
  template <GameNumber T>
  void addVal(int type, size_t index, T value) {
    Child(type, index).Add(value), Changed(type);
  }

  // Hears a QGameDataChanedEvent of this id, and of all others that anybody listens to.
  void addListener(int dataId, OnEvent listener);
  void removeListener(int dataId, const OnEvent& listener);
  void PrintMsgWhenDataChanged(int dataId) { printWhenChanged_.insert(dataId); }

 private:
  GameDataItem New() { return GameDataItem(random_.Int(124, 879)); }
  GameDataItem& Item(int key) { return *GetData(key, true); }
  GameDataItem& Child(int type, size_t index);
  void Changed(int key) const;

  std::map<int, GameDataItem> Items_Gaming_, Items_Full_;
  std::set<int> listenerDataChanged_, printWhenChanged_;
  engine::Generator random_ = engine::Generator::FromClock();
};
