// What is told through the facade: "gold has changed", "the hero has died". Which windows hear of it is said in
// window_table.cpp; every window hears the first four. Behind each name stands its body.
#pragma once

namespace NotifyConst {

constexpr const char* PUB_LANGUAGE_UPDATE = "PUB_LANGUAGE_UPDATE";        // OnLanguageChange comes first
constexpr const char* PUB_UI_UPDATE_CURRENCY = "PUB_UI_UPDATE_CURRENCY";  // gold, diamonds or keys, owned or shown
constexpr const char* PUB_NETCONNECT_UPDATE = "PUB_NETCONNECT_UPDATE";
constexpr const char* PUB_UI_UPDATE_PING = "PUB_UI_UPDATE_PING";
constexpr const char* PUB_NOTIFICATION = "PUB_NOTIFICATION";

constexpr const char* BATTLE_GAMEOVER = "BATTLE_GAMEOVER";
constexpr const char* BATTLE_LEVEL_UP = "BATTLE_LEVEL_UP";
constexpr const char* BATTLE_EXP_UP = "BATTLE_EXP_UP";        // const ProgressAniManager*
constexpr const char* BATTLE_ROOM_TYPE = "BATTLE_ROOM_TYPE";  // the room's type
constexpr const char* BATTLE_CHOOSESKILL_TO_BATTLE_CLOSE = "BATTLE_CHOOSESKILL_TO_BATTLE_CLOSE";
constexpr const char* BATTLE_CHOOSESKILL_ACTION_END = "BATTLE_CHOOSESKILL_ACTION_END";
constexpr const char* BATTLE_CHOOSESKILL_SKILL_CHOOSE = "BATTLE_CHOOSESKILL_SKILL_CHOOSE";  // int skill
constexpr const char* BATTLE_GET_GOLD = "BATTLE_GET_GOLD";                                  // float, what was added
constexpr const char* BATTLE_UI_BOSSHP_UPDATE = "BATTLE_UI_BOSSHP_UPDATE";                  // float, 0 to 1
constexpr const char* BoxDropUI_BoxOpenClose = "BoxDropUI_BoxOpenClose";

namespace BattleUI {
constexpr const char* level_wave_update = "BattleUI_level_wave_update";  // the room's wave record
}
namespace Guide {
constexpr const char* MainPage_CardGuide = "MainPage_CardGuide";
}
namespace MailUI {
constexpr const char* MailUpdate = "MailUI_MailUpdate";
}
namespace MainUI {
constexpr const char* UpdatePage = "MainUI_UpdatePage";  // the main window stands alone again
constexpr const char* UpdateExp = "MainUI_UpdateExp";
constexpr const char* GetGold = "MainUI_GetGold";    // int, what was won
constexpr const char* GotoShop = "MainUI_GotoShop";  // std::string, the shop's page
constexpr const char* MailUpdate = "MainUI_MailUpdate";
constexpr const char* LayerUpdate = "MainUI_LayerUpdate";
constexpr const char* TimeBoxUpdate = "MainUI_TimeBoxUpdate";
constexpr const char* ShopRedCountUpdate = "MainUI_ShopRedCountUpdate";
constexpr const char* EquipRedCountUpdate = "MainUI_EquipRedCountUpdate";
constexpr const char* CardRedCountUpdate = "MainUI_CardRedCountUpdate";
constexpr const char* HarvestUpdate = "MainUI_HarvestUpdate";
}  // namespace MainUI
namespace ShopUI {
constexpr const char* UpdateUI = "ShopUI_Update";
}
namespace UI_Currency {
constexpr const char* UseCurrency = "UseCurrency";
constexpr const char* UseCurrencyKey = "UseCurrencyKey";
constexpr const char* CurrencyKeyRotate = "CurrencyKeyRotate";
constexpr const char* GetCurrency = "GetCurrency";
// Questions: the place of an icon of the currency bar, a Vec3 of the interface's world.
constexpr const char* GetEvent_GetGoldPosition = "GetEvent_GetGoldPosition";
constexpr const char* GetEvent_GetDiamondPosition = "GetEvent_GetDiamondPosition";
constexpr const char* GetEvent_GetKeyPosition = "GetEvent_GetKeyPosition";
}  // namespace UI_Currency

namespace Mode_Level {
constexpr const char* Currency_BattleKey = "Currency_BattleKey";  // bool, whether its bar is shown
}
namespace Mode_Greedy {
constexpr const char* CurrentWaveOver = "Mode_Greedy_CurrentWaveOver";
constexpr const char* UpdateCurrentWave = "Mode_Greedy_UpdateCurrentWave";
}  // namespace Mode_Greedy
namespace Mode_DefenceOne {
constexpr const char* CurrentWaveOver = "CurrentWaveOver";
constexpr const char* UpdateCurrentWave = "UpdateCurrentWave";
}  // namespace Mode_DefenceOne
namespace Mode_DodgeBullets {
constexpr const char* UpdateWave = "UpdateWave";  // Callback<void(int wave)>
}
namespace Mode_Adventure {
constexpr const char* CurrentWaveOver = "Mode_Adventure_CurrentWaveOver";
constexpr const char* UpdateCurrentWave = "Mode_Adventure_UpdateCurrentWave";
constexpr const char* CreateNextWave = "Mode_Adventure_CreateNextWave";
}  // namespace Mode_Adventure
// Beside the first, these travel in the match's own channel.
namespace MatchDefenceTime {
constexpr const char* me_dead = "MatchDefenceTime_me_dead";
constexpr const char* get_random_roomid_row = "MatchDefenceTime_get_random_roomid_row";
constexpr const char* set_random_seed = "MatchDefenceTime_set_random_seed";
constexpr const char* get_random_int = "MatchDefenceTime_get_random_int";
constexpr const char* get_xrandom = "MatchDefenceTime_get_xrandom";
constexpr const char* me_updatescore = "MatchDefenceTime_me_updatescore";
constexpr const char* me_updatename = "MatchDefenceTime_me_updatename";
constexpr const char* other_updatescore = "MatchDefenceTime_other_updatescore";
constexpr const char* other_updatename = "MatchDefenceTime_other_updatename";
constexpr const char* other_dead = "MatchDefenceTime_other_dead";
constexpr const char* other_reborn = "MatchDefenceTime_other_reborn";
constexpr const char* other_learn_skill = "MatchDefenceTime_other_learn_skill";
}  // namespace MatchDefenceTime

}  // namespace NotifyConst
