// What the windows are opened with that many rooms open; see facade.h. Those of a single room stand with their windows.
#pragma once

#include "engine/callback.h"
#include "save/equip_one.h"
#include "tables/reward.h"

enum class NetDoingType { netdoing_http = 1 };

struct RewardSimpleProxy {
  static constexpr const char* NAME = "RewardSimpleProxy";
  struct Transfer {
    std::vector<TableTool::DropData> list;
  };
};
struct RewardShowProxy {
  static constexpr const char* NAME = "RewardShowProxy";
  using Transfer = RewardSimpleProxy::Transfer;
};
struct GiftRewardProxy {
  static constexpr const char* NAME = "GiftRewardProxy";
  struct Transfer {
    std::vector<LocalSave::EquipOne> list;
  };
};
struct GoldBuyModuleProxy {
  static constexpr const char* NAME = "GoldBuy";
  struct Transfer {
    int64_t gold;  // that is needed
    engine::Callback<void(int)> callback;
  };
};
struct ShopSingleProxy {
  static constexpr const char* NAME = "ShopSingleProxy";
  enum class SingleType { eGold = 1 };
  struct Transfer {
    SingleType type;
  };
};
struct ServerAssertProxy {
  static constexpr const char* NAME = "ServerAssertProxy";
  struct Transfer {
    int64_t assertendtime;  // of the outage, in steps of 100 ns since the year 1
  };
};
struct NetDoingProxy {
  static constexpr const char* NAME = "NetDoingProxy";
  struct Transfer {
    NetDoingType type;
  };
};
struct BattleLoadProxy {
  static constexpr const char* NAME = "BattleLoadProxy";
  enum class LoadingType { eMiss, eFirstBattle };
  struct BattleLoadData {
    engine::Callback<void()> LoadingDo, LoadEnd1Do, LoadEnd2Do;  // covered; as the curtain lifts; when it is gone
    LoadingType loadingType = LoadingType::eMiss;
  };
  using Transfer = BattleLoadData;
};
struct PopWindowProxy {
  static constexpr const char* NAME = "PopWindowProxy";
  struct Transfer {
    std::string title, content;
    engine::Callback<void()> callback;
  };
};
struct PopWindowOneProxy {
  static constexpr const char* NAME = "PopWindowOneProxy";
  struct Transfer {
    std::string title, content, sure;
    bool showclosebutton = false;
    engine::Callback<void()> callback;
  };
};
struct AdInsideProxy {
  static constexpr const char* NAME = "AdInsideProxy";
  enum class EnterSource { eKey, eGameTurn };
  struct Transfer {
    EnterSource source;
    engine::Callback<void()> finish_callback;
  };
};
struct ChangeAccountProxy {
  static constexpr const char* NAME = "ChangeAccountProxy";
  struct Transfer {
    engine::Callback<void()> callback_sure, callback_confirm;  // the other account's game goes on, or this one's
  };
};
