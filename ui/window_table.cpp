/*
 * Holds one fixed table with a row for each window and answers questions about it. Find looks a
 * row up by number and relies on the rows standing in ascending order of id, so a new row belongs
 * at its number's place, not at the end. The lookups by class name go through FindClass, which
 * needs no order. GetLayer turns a row's layer into the scene node that the window is put in. The
 * table is filled when the program starts, so initialisers of globals in other files must not
 * count on it.
 */
#include "ui/window_table.h"

#include <algorithm>

#include "core/game_node.h"
#include "core/notify_const.h"

namespace UIResourceDefine {
namespace {

using namespace NotifyConst;

using Names = std::vector<std::string_view>;
// These lists hold what a window hears beyond the four names that
// WindowMediator::ListNotificationInterests gives to every window. The main window's thirteen are
// appended to those four as they stand, so it reports seventeen entries, with
// PUB_UI_UPDATE_CURRENCY among them twice. The lists must stay above windowClass, whose rows copy
// them while it is being built.
const Names kMain = {PUB_UI_UPDATE_CURRENCY,
                     MainUI::GetGold,
                     MainUI::UpdateExp,
                     MainUI::GotoShop,
                     MainUI::MailUpdate,
                     MainUI::LayerUpdate,
                     MainUI::TimeBoxUpdate,
                     MainUI::ShopRedCountUpdate,
                     MainUI::EquipRedCountUpdate,
                     MainUI::CardRedCountUpdate,
                     MainUI::UpdatePage,
                     MainUI::HarvestUpdate,
                     ShopUI::UpdateUI};
// The wave notices of all these modes are listed together, whichever mode is being played, because
// the row is fixed and does not know the mode. A notice that is neither here nor among the common
// four is not reported as an interest of the battle window, so a new mode needs its names added
// here as well as handled in the controller.
const Names kBattle = {BATTLE_GAMEOVER,
                       BATTLE_UI_BOSSHP_UPDATE,
                       BATTLE_LEVEL_UP,
                       BATTLE_EXP_UP,
                       BATTLE_CHOOSESKILL_TO_BATTLE_CLOSE,
                       BATTLE_ROOM_TYPE,
                       PUB_UI_UPDATE_CURRENCY,
                       Mode_Greedy::CurrentWaveOver,
                       Mode_Greedy::UpdateCurrentWave,
                       Mode_DefenceOne::CurrentWaveOver,
                       Mode_DefenceOne::UpdateCurrentWave,
                       Mode_Adventure::CurrentWaveOver,
                       Mode_Adventure::UpdateCurrentWave,
                       Mode_Level::Currency_BattleKey,
                       Mode_DodgeBullets::UpdateWave,
                       BATTLE_GET_GOLD,
                       MatchDefenceTime::me_dead,
                       BattleUI::level_wave_update};
// Used by the row of WindowID_ChooseSkill alone. The entries are views that own no characters, so
// the names behind them must last as long as the table does.
const Names kChooseSkill = {BATTLE_CHOOSESKILL_ACTION_END, BATTLE_CHOOSESKILL_SKILL_CHOOSE};
// Shared by the rows of WindowID_Currency, WindowID_CurrencyEquip and WindowID_CurrencyBattleKey,
// which also register under one mediator name. A notice added here therefore reaches whichever bar
// is shown; added to one row alone, it would be lost while another bar stands in its place.
const Names kCurrencyBar = {PUB_UI_UPDATE_CURRENCY, UI_Currency::UseCurrency, UI_Currency::UseCurrencyKey,
                            UI_Currency::CurrencyKeyRotate, UI_Currency::GetCurrency};

// clang-format off
const std::vector<WindowData> windowClass = {
  {WindowID_Main, "MainModuleMediator", "MainUIPanel", eRoot, kPlain, InMenu, kMain},
  {WindowID_GameOver, "GameOverModuleMediator", "GameOverUI", eInGame, kPlain, InBattle},
  {WindowID_Battle, "BattleModuleMediator", "BattleUI", eInGame, kPlain, InBattle, kBattle},
  {WindowID_BoxChoose, "BoxChooseMediator", "BoxChooseUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_Loading, "LoadingModuleMediator", "LoadingUIPanel", eFrontMask, kPlain, InMenu},
  {WindowID_Setting, "SettingMediator", "4", eFrontEvent, kPopUp, InMenu},
  {WindowID_ChangeAccount, "ChangeAccountMediator", "ChangeAccountUIPanel", eFrontMask, kPopUp, Anywhere},
  {WindowID_Char, "CharModuleMediator", "CharacterUIPanel2", eRoot, kPlain, InMenu},
  {WindowID_Mask, "MaskModuleMediator", "MaskUIPanel", eFrontMask, kPlain, Anywhere},
  {WindowID_Guide, "GuideModuleMediator", "GuideUIPanel", eFront2, kPlain, InMenu},
  {WindowID_ChooseSkill, "ChooseSkillModuleMediator", "ChooseSkillUIPanel", eInGame, kPlain, InBattle, kChooseSkill},
  {WindowID_GameTurnTable, "GameTurnTableMediator", "GameTurnTableUIPanel", eInGame, kPlain, InBattle},
  {WindowID_GameThree, "GameThreeMediator", "GameThreeUIPanel", eInGame, kPlain, InBattle},
  {WindowID_EventAngel, "EventAngelMediator", "EventAngelUIPanel", eInGame, kPlain, InBattle},
  {WindowID_EventBlackShop, "EventBlackShopMediator", "EventBlackShopUIPanel", eInGame, kPopUp, InBattle},
  {WindowID_EventFirstShop, "EventFirstShopMediator", "EventFirstShopUIPanel", eInGame, kPopUp, InBattle},
  {WindowID_EquipWear, "EquipWearModuleMediator", nullptr, eRoot, kPlain, InMenu},
  {WindowID_EventChect1, "EventChest1Mediator", "EventChest1UIPanel", eInGame, kPlain, InBattle},
  {WindowID_EventDemon, "EventDemonMediator", "EventDemonUIPanel", eInGame, kPlain, InBattle},
  {WindowID_BattleLoad, "BattleLoadMediator", "BattleLoadUIPanel", eFrontMask, kPlain, Anywhere},
  {WindowID_UnlockStage, "UnlockStageMediator", "UnlockStageUIPanel", eFront2, kPlain, InMenu},
  {WindowID_PopWindow, "PopWindowMediator", "PopWindowUIPanel", eFront2, kPopUp, Anywhere},
  {WindowID_Active, "ActiveMediator", "ActiveUIPanel", eRoot, kPlain, InMenu},
  {WindowID_Pause, "PauseModuleMediator", "PauseUIPanel", eFront2, kPopUp, InBattle},
  {WindowID_Rate, "RateModuleMediator", "RateUIPanel", eInGame, kPopUp, InBattle},
  {WindowID_Currency, "CurrencyModuleMediator", "CurrencyUIPanel", eFront2, kPlain, Untracked, kCurrencyBar},
  {WindowID_EquipInfo, "EquipInfoModuleMediator", "EquipInfoUIPanel", eFront3, kPopUp, Anywhere},
  {WindowID_EquipBookInfo, "EquipBookInfoModuleMediator", "EquipBookInfoUIPanel", eFrontEvent, kPopUp, Anywhere},
  {WindowID_SkillInfo, "SkillInfoModuleMediator", "SkillInfoUIPanel", eFrontEvent, kPopUp, Anywhere},
  {WindowID_CurrencyEquip, "CurrencyEquipMediator", "CurrencyEquipUIPanel", eFront, kPlain, Anywhere, kCurrencyBar},
  {WindowID_GoldBuy, "GoldBuyMediator", "GoldBuyUIPanel", eFront3, kPopUp, Anywhere},
  {WindowID_KeyBuy, "KeyBuyMediator", "KeyBuyUIPanel", eFront2, kPopUp, InMenu},
  {WindowID_EquipCombine, "EquipCombineMediator", "EquipCombineUIPanel", eFront, kPlain, InMenu},
  {WindowID_CurrencyBattleKey, "CurrencyBattleKeyMediator", "CurrencyBattleKeyUIPanel", eRoot, kPlain, Anywhere, kCurrencyBar},
  {WindowID_LevelUp, "LevelUpMediator", "LevelUpUIPanel", eFrontEvent, kPopUp, Anywhere},
  {WindowID_RewardShow, "RewardShowMediator", "RewardShowUIPanel", eFront2, kPlain, InMenu},
  {WindowID_EventRewardTurn, "EventRewardTurnMediator", "EventRewardTurnUIPanel", eInGame, kPopUp, InBattle},
  {WindowID_Login, "LoginMediator", "LoginUIPanel", eFrontNet, kPlain, InMenu},
  {WindowID_Card, "CardMediator", "3Card", eFrontEvent, kPopUp, InMenu},
  {WindowID_Explore, "ExploreMediator", "ExploreUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_EquipCombineUp, "EquipCombineUpMediator", "EquipCombineUpUIPanel", eFront2, kPlain, InMenu},
  {WindowID_AdHarvest, "AdHarvestMediator", "AdHarvestUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_BoxOpen, "BoxOpenModuleMediator", "BoxOpenUIPanel", eFront2, kPlain, InMenu},
  {WindowID_CardLevelUp, "CardLevelUpMediator", "CardLevelUpUIPanel", eFront2, kPlain, InMenu},
  {WindowID_Challenge, "ChallengeMediator", "ChallengeUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_BoxOpenOne, "BoxOpenOneMediator", "BoxOpenOneUIPanel", eFront3, kPlain, InMenu},
  {WindowID_Achieve, "AchieveMediator", "AchieveUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_Mail, "MailMediator", "MailUIPanel", eFrontEvent, kPopUp, InMenu, {MailUI::MailUpdate}},
  {WindowID_MailInfo, "MailInfoMediator", "MailInfoUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_Shop, "ShopMediator", "ShopUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_ShopGold, "ShopGoldMediator", "ShopGoldUIPanel", eFront3, kPopUp, Anywhere, {ShopUI::UpdateUI}},
  {WindowID_SettingDebug, "SettingDebugMediator", "SettingDebugUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_Language, "LanguageMediator", "LanguageUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_Producer, "ProducterMediator", "ProducterUIPanel", eFront2, kPopUp, InMenu},
  {WindowID_CheckBattleIn, "CheckBattleInMediator", "CheckBattleInUIPanel", eFront2, kPlain, InMenu},
  {WindowID_RewardSimple, "RewardSimpleMediator", "RewardSimpleUIPanel", eFront3, kPopUp, Anywhere},
  {WindowID_StageList, "StageListMediator", "StageListUIPanel", eFront2, kPopUp, InMenu},
  {WindowID_LevelBox, "LevelBoxMediator", nullptr, eFront2, kPlain, InMenu},
  {WindowID_StageBox, "StageBoxMediator", nullptr, eFront2, kPlain, InMenu},
  {WindowID_NetDoing, "NetDoingMediator", "NetDoingUIPanel", eFrontNet, kPlain, Anywhere},
  {WindowID_BattleReborn, "BattleRebornMediator", "BattleRebornUIPanel", eInGame, kPopUp, InBattle},
  {WindowID_GoldBuyActive, "GoldBuyActiveMediator", "GoldBuyActiveUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_EventFirstGold, "EventFirstGoldMediator", "EventFirstGoldUIPanel", eInGame, kPlain, InBattle},
  {WindowID_LayerBox, "LayerBoxMediator", "LayerBoxUIPanel", eFront, kPlain, InMenu},
  {WindowID_VideoPlay, "VideoMediator", "VideoUIPanel", eFrontMask, kPlain, InMenu},
  {WindowID_EquipBuyInfo, "EquipBuyInfoMediator", "EquipBuyInfoUIPanel", eInGame, kPopUp, InBattle},
  {WindowID_ForceUpdate, "ForceUpdateMediator", "ForceUpdateUIPanel", eFrontMask, kPopUp, Anywhere},
  {WindowID_PopWindowOne, "PopWindowOneMediator", "PopWindowOneUIPanel", eFront3, kPopUp, Anywhere},
  {WindowID_TestNotice, "TestNoticeMediator", "TestNoticeUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_BuyGoldSure, "BuyGoldSureMediator", "BuyGoldSureUIPanel", eFront3, kPopUp, InMenu},
  {WindowID_BattleAchieve, "BattleAchieveMediator", "BattleAchieveUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_EventAdTurnTable, "EventAdTurnTableMediator", "EventAdTurnTableUIPanel", eInGame, kPopUp, InBattle},
  {WindowID_BoxOpenSingle, "BoxOpenSingleMediator", "BoxOpenSingleUIPanel", eFront2, kPlain, InMenu},
  {WindowID_BoxOpenMore, "BoxOpenMoreMediator", "BoxOpenMoreUIPanel", eFront2, kPlain, InMenu},
  {WindowID_FicheOpenSingle, "FicheOpenSingleMediator", "FicheOpenSingleUIPanel", eFront2, kPlain, InMenu},
  {WindowID_FicheOpenMore, "FicheOpenMoreMediator", "FicheOpenMoreUIPanel", eFront2, kPlain, InMenu},
  {WindowID_ServerAssert, "ServerAssertMediator", "ServerAssertUIPanel", eFrontMask, kPopUp, Anywhere},
  {WindowID_AdInside, "AdInsideMediator", "AdInsideUIPanel", eFrontMask, kPlain, Untracked},
  {WindowID_Report, "ReportMediator", "ReportUIPanel", eFront3, kPlain, InMenu},
  {WindowID_EventInPurchasing, "EventInPurchasingMediator", "EventInPurchasingUIPanel", eInGame, kPlain, InBattle},
  {WindowID_EventAdGetSkill, "EventAdMediator", "EventAdUIPanel", eInGame, kPlain, InBattle},
  {WindowID_DailyTask, "DailyTaskMediator", "DailyTaskUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_DailyBox, "DailyBoxMediator", "DailyBoxUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_Treasure, "TreasureMediator", "TreasureUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_TreasureReward, "TreasureRewardMediator", "TreasureRewardUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_Wanted, "WantedMediator", "WantedUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_Store, "StoreMediator", "StoreUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_Gift, "GiftMediator", "GiftUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_GiftReward, "GiftRewardMediator", "GiftRewardUIPanel", eFront3, kPopUp, InMenu},
  {WindowID_AwardsShow, "AwardsShowMediator", "AwardsShowUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_Hero, "HeroChangeMediator", "HeroChangeUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_HeroIntensify, "HeroIntensifyMediator", "HeroIntensifyUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_HeroAttribute, "HeroAttributeMediator", "HeroAttributeUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_ActiveMain, "ActivityMainMediator", "activity/ActivityMainUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_ActivePanel, "ActivityUIMediator", "activity/ActivityUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_ActivityDrawItem, "ActivityDrawItemMediator", "activity/ActivityDrawItemUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_Book, "BookMediator", "BookUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_BookHeroDetail, "BookHeroDetailMediator", "BookHeroDetailUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_SKillUnlock, "SKillUnlockMediator", "SKillUnlockUIPanel", eFront3, kPopUp, InMenu},
  {WindowID_SuperSkill, "SuperSkillMediator", "SuperSkillUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_Strengthen, "StrengthenMediator", "StrengthenUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_Fiche, "FicheMediator", "FicheUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_RedBag, "RedBagMediator", "RedBagUIPanel", eFrontEvent, kPopUp, InMenu},
  {WindowID_NewHero, "GetNewHeroMediator", "NewHeroUIPanel", eFront2, kPopUp, InMenu},
};
// clang-format on

const WindowData* FindClass(std::string_view name) {
  // Goes through the rows one by one, since they are ordered by id and not by name. That costs
  // time in proportion to the table, so code that has the number should rather use Find.
  for (const WindowData& row : windowClass) {
    // One side is a string_view, so the text is compared and not the address; upper and lower case
    // count as different. The pointer stays good while the program runs, as the table is const and
    // its rows never move.
    if (row.ClassName == name) return &row;
  }
  return nullptr;
}

}  // namespace

// Hands out the table itself, not a copy. WindowMediator keeps a reference to its row, so a
// mediator must be made from a row of this table and not from a temporary copy.
const std::vector<WindowData>& All() { return windowClass; }
const WindowData* Find(WindowID id) {
  // A binary search for the first row whose id is not below the wanted one. With rows 3, 5 and 9,
  // a search for 5 stops at 5, one for 6 stops at 9, and one for 12 runs to the end. Rows out of
  // order would make it miss windows that are there.
  auto found = std::lower_bound(windowClass.begin(), windowClass.end(), id,
                                [](const WindowData& row, WindowID wanted) { return row.id < wanted; });
  // The search may stop at a neighbour, so the id is compared once more: in the example 6 stops at
  // 9 and gives null. The test against end() must come first, because there is no row there to
  // read. Should two rows have the same id, the first one is returned.
  return found != windowClass.end() && found->id == id ? &*found : nullptr;
}
LayerType GetWindowLayerType(std::string_view className) {
  // Only names from the table are known here. "CurrencyEquipMediator" leads to eFront, while
  // "CurrencyModuleMediator", under which that bar is registered, leads to the row of
  // WindowID_Currency and so to eFront2.
  const WindowData* row = FindClass(className);
  // An unknown name gives eRoot, the same answer as for "MainModuleMediator", so a caller cannot
  // tell a misspelt name from a window that really lies at the back.
  return row ? row->LayerType : eRoot;
}
bool GetWindowPop(std::string_view className) {
  const WindowData* row = FindClass(className);
  // An unknown name counts as a plain window. The row is tested first, since FindClass returns
  // null for such a name.
  return row && row->isPop == kPopUp;
}

SceneNode& GetLayer(LayerType layer) {
  // The order here must be that of LayerType, because the enumerator serves as the index: eRoot is
  // 0 and gives m_UIMain, eFront2 is 4 and gives m_Front2, eFrontNet is 7 and gives m_FrontNet. A
  // layer put in the middle of the enum needs its node at the same place here, or each later layer
  // would get its neighbour's node.
  SceneNode* nodes[] = {&GameNode::m_UIMain, &GameNode::m_InGame, &GameNode::m_Front,     &GameNode::m_FrontEvent,
                        &GameNode::m_Front2, &GameNode::m_Front3, &GameNode::m_FrontMask, &GameNode::m_FrontNet};
  // The index is not checked, so only the eight enumerators may come in. The array is gone after
  // the return, but it held just pointers; the reference is to the node in GameNode itself.
  return *nodes[layer];
}

}  // namespace UIResourceDefine
