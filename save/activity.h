// The campaigns: a gift a day and more for spent keys, the gift of the download, a prize for rooms that were reached,
// and things for other things. What they hold is written in content/data/campaigns.xml.
//
//   if (auto got = mActivity().DrawLogin()) ...        the next gift is the player's, and marked as taken
//
// Each of them pays, gives and marks in one step, for the windows and the test player alike.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/fields.h"
#include "save/purse.h"

enum class ActivityType { Download, Login, Challenge, Exchange };
enum class ActivityItemType { Coin, Gem, Role, Key, Equip, EnergyStone };
constexpr const char* EnumNames(ActivityItemType) { return "Coin|Gem|Role|Key|Equip|EnergyStone"; }
enum class ActivityRewardDrawState { HasDraw, CanDraw, CanNotDraw };

// A prize, or what an exchange costs.
struct ActivityItemData {
  ActivityItemType Type = ActivityItemType::Coin;
  int Id = 0;        // of the hero or the thing; -1 gives nothing
  std::string Name;  // for the designer
  int Count = 1;
  std::string Image;   // "ui/coin": the picture Atlas/ui/coin
  std::string Params;  // prizes for rooms: "2,10" is the tenth room of the second chapter

  // Keys are keys as a cost, and openings of the large diamond box as a prize.
  TableTool::Drops Cost() const;
  TableTool::Drops Prize() const;
  struct Room {
    int chapter = 0, level = 0;
  };
  Room GetRoom() const;

  void Fields(engine::Fields& f) { f(FIELDS(Type, Id, Name, Count, Image, Params)); }
};

struct ActivityExchangeData {
  ActivityItemData item1, item2, item3;  // two costs and what they bring
  int ExchangeCount = 1;                 // so often
  void Fields(engine::Fields& f) { f(FIELDS(item1, item2, item3, ExchangeCount)); }
};

class ActivityRewardConfig : public engine::Asset {
 public:
  std::vector<ActivityItemData> LoginRewards, DownloadRewards, ChanllengeRewards;
  std::vector<ActivityExchangeData> ExchangeItems;
  void Fields(engine::Fields& f) { f(FIELDS(LoginRewards, DownloadRewards, ChanllengeRewards, ExchangeItems)); }
};

namespace LocalSave {

const ActivityRewardConfig& Campaigns();

struct ActivityData : LocalSaveBase {
  static constexpr int kPower = 20;  // spent keys that one more gift of the same day takes

  bool bInit = false;
  int power = 0;                                // keys spent since then
  int64_t lastDrawTime = 0;                     // of a gift of the day: 100 ns since the year 1, by the wall clock
  int loginCount = 0;                           // gifts taken, in their order
  int hasDrawDiamond = 0;                       // the second prize of the download was taken
  std::map<std::string, std::string> chapters;  // by chapter: ",10,20"
  std::vector<int> surplus;                     // exchanges left, in the order of the offers

  template <class C>
  void Columns(C& c) {
    c("bInit", bInit)("ActivityManager_LoginActivityPowerConsum", power)("ActiveLoginUICtrl_lastDrawTime",
                                                                         lastDrawTime);
    c("ActivityLoginModule_hasDrawCount", loginCount)("ActiveDownloadUICtrl_HasDrawDiamond", hasDrawDiamond);
    c("ActivityChapter_hasDrawCount", chapters)("ActivityExchangePanel_saveKey_surplus", surplus);
  }
  void Init();  // start-up

  ActivityType type = ActivityType::Download;  // that window 98 shows; not kept

  // --- a gift a day ---
  void LoginActivityPowerConsum(int64_t keys);  // so many were spent
  void PowerBack(int keys);                     // and came back
  bool IsBeforeDay();                           // none was taken today
  int CanGetAwardTime() const { return power / kPower; }
  bool CanDrawLogin();
  std::optional<Got> DrawLogin();

  // --- the download: its first prize counts as received ---
  bool CanDrawDownload() const;
  std::optional<Got> DrawDownload();

  // --- rooms, by their place in the list ---
  ActivityRewardDrawState ChapterCanDraw(int chapter, int level) const;
  std::optional<Got> DrawChapter(size_t index);

  // --- exchanges, by their place in the list ---
  int GetSurplus(size_t index) const;
  bool CanExchange(size_t index) const;
  std::optional<Got> Exchange(size_t index);

  bool IsOver(ActivityType type) const;  // all was taken
  int Waits(ActivityType type);          // prizes that can be taken now; of exchanges none: they cost something

 private:
  bool HasDrawChapterLv(int chapter, int level) const;
};

ActivityData& mActivity();

}  // namespace LocalSave
