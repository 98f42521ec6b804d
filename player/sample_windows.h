// Opens any window with something to show, for pictures and figures.
#pragma once

#include <cstdlib>

#include "app/driver.h"
#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/game_time.h"
#include "engine/settings.h"
#include "media/language_manager.h"
#include "modes/activity_rooms.h"
#include "modes/release_mode_manager.h"
#include "save/achieve.h"
#include "save/activity.h"
#include "save/add_log.h"
#include "save/battle_in.h"
#include "save/cards.h"
#include "save/challenges.h"
#include "save/daily_tasks.h"
#include "save/equips.h"
#include "save/guide.h"
#include "save/heroes.h"
#include "save/mail.h"
#include "save/purse.h"
#include "save/stage.h"
#include "save/super_skills.h"
#include "save/timed_boxes.h"
#include "save/user_info.h"
#include "save/wanted.h"
#include "screens/boxes/box_opening.h"
#include "screens/boxes/chest_list.h"
#include "screens/cards/card_level_up.h"
#include "screens/equip/equip_row.h"
#include "screens/equip/fusion_result.h"
#include "screens/events/equip_buy_info.h"
#include "screens/hero/book.h"
#include "screens/hero/hero_manager.h"
#include "screens/mail/letter.h"
#include "screens/main/level_up_window.h"
#include "screens/main/main_window.h"
#include "screens/main/purse.h"
#include "screens/main/stage_windows.h"
#include "screens/settings/store_page.h"
#include "screens/shop/gold_packs.h"
#include "screens/tasks/box_window.h"
#include "screens/wanted/wheel_window.h"
#include "tables/registry.h"
#include "ui/ui_resource_creator.h"
#include "ui/window_ui.h"

// A window of a run lies over one, with a hero that has learned something.
inline void BeginSampleRun(Driver& play) {
  // Opens the game windows and starts the mode before it waits, since the wait ends when the
  // room's state turns to Runing. The skills come after that, as they go to the hero that
  // GameLogic::Self() then gives.
  WindowUI::GameBegin();
  GameLogic::Release()->Mode().Init();
  play.Until(300, [] { return GameLogic::Release()->Game().roomState == RoomState::Runing; });
  // Both ends are included, so twelve skills are added.
  for (int skill = 1000001; skill <= 1000012; ++skill) GameLogic::Self()->AddSkill(skill);
  play.Frames(60);
}

// One task handed in, one finished, one under way.
inline void BeginSampleDay() {
  using LocalSave::DailyTasks;
  // A reference into the save: what is set here is what the windows of the day read next.
  auto& day = LocalSave::mDailyTasks();
  day.tasks = {{{1, DailyTasks::Claimed, 15}, {2, DailyTasks::Finished, 3}, {3, DailyTasks::Open, 5240}}};
  // Box 0 is the one that OpenSample hands to the DailyBox window, so it is the one that has to be
  // Reached.
  day.boxes = {DailyTasks::Reached};
  // Counts the task that was handed in. The finished one is not in it until it is claimed.
  day.completeTaskCount = 1;
}

// With gifts, with news, taken, and many that were read.
inline void FillMailBox() {
  using Mail = GameProtocol::CMailInfo;
  // Taken once for the whole box, so that the ages of the letters differ by their ids alone.
  const auto now = uint64_t(Vyx::Util::Utils::GetTimeStamp());
  auto& box = LocalSave::Mail();
  for (uint32_t id = 1; id <= 14; ++id) {
    Mail mail;
    mail.m_nMailID = id;
    // Letters 1 and 2 are new, 3 to 14 are read, and of those 3 has had its gift taken.
    mail.IsReaded = id > 2, mail.IsGot = id == 3;
    mail.m_nMailType = id == 2 ? Mail::ENormalMailType : Mail::EReimburseMailType;
    // Letter 1 holds 1000 coins and 40 diamonds, letter 3 the same coins without diamonds; the
    // others hold nothing.
    mail.m_nCoins = id == 1 || id == 3 ? 1000 : 0, mail.m_nDiamond = id == 1 ? 40 : 0;
    // The age in seconds grows with the cube of the id, which spreads few letters over a long
    // time: letter 1 is 20 minutes old, letter 2 is 2 hours 40 minutes, letter 14 about 38 days.
    mail.m_i64PubTime = now - 1200 * id * id * id;
    mail.m_strTitle = id == 1 ? "Sorry about the gate" : id == 2 ? "A new chapter opens" : "Bats have learned to dive";
    mail.m_strContent =
        id == 1 ? "It was shut for an hour last night. Something large had fallen asleep in it. We did not want "
                  "to wake it.\n\nThis is for the wait."
                : "The lords of the ice do not care for guests.";
    box.AddMail(mail);
  }
}

// Those that are nothing without what they are opened with.
inline void OpenSample(WindowID id) {
  // Looks texts up in the language that is set, so that the samples follow it. Its id is a text's
  // key and hides the window's id.
  auto text = [](const char* id) { return LanguageManager::Get().GetLanguageByTID(id); };
  // From here on, a branch that returns has opened its window itself, because that one needs
  // arguments. A branch that does not return has merely prepared the save, and the ShowWindow at
  // the very end opens the window.
  if (id == WindowID_PopWindow) {
    return WindowUI::ShowPopWindowUI(text("popwindow_returnhome_title"), text("popwindow_returnhome_content"), {});
  }
  if (id == WindowID_PopWindowOne) {
    return WindowUI::ShowPopWindowOneUI(text("notkept_title"), text("notkept_full"), text("继续游戏"), true, {});
  }
  if (id == WindowID_ServerAssert) return WindowUI::ShowServerAssert(0);
  if (id == WindowID_NetDoing) return WindowUI::ShowNetDoing(true);
  if (id == WindowID_AdInside) return WindowUI::ShowAdInsideUI(AdInsideProxy::EnterSource::eKey, {});
  if (id == WindowID_BattleLoad) return WindowUI::ShowLoading([] {}, {}, {}, BattleLoadProxy::LoadingType::eMiss);
  if (id == WindowID_ChangeAccount) LocalSave::SetUserTemp("2", "Marigold");
  if (id == WindowID_Challenge) {  // three are won
    while (LocalSave::Challenge_GetPassCount() < 3) LocalSave::ChallengeSucceed();
    // Comes after the wins and falls through to the end. The loop above counts what is there
    // already, so a second call wins nothing more.
    LocalSave::Challenge_SetFirstIn();
  }
  if (id == WindowID_UnlockStage) {
    WindowUI::Show<UnlockStageProxy>(id, {2});
    return;
  }
  if (id == WindowID_CheckBattleIn) {
    // The stored run has to be begun, ended and checked before the window opens, and it is dropped
    // right after. This branch therefore cannot leave the opening to the last line.
    LocalSave::BattleIn_Begin();
    LocalSave::BattleIn_UpdateEnd(13, 0);
    LocalSave::BattleIn_CheckInit();
    WindowUI::ShowWindow(id);
    return LocalSave::BattleIn_DeInit();  // the next window has none
  }
  if (id == WindowID_StageList || id == WindowID_LayerBox) {
    // Set outright and not added to, so that both windows look the same whatever the save held
    // before.
    LocalSave::mStage().CurrentStage = 2;
    LocalSave::mStage().MaxLevel = 8;
  }
  if (id == WindowID_LevelUp) {
    // The save gets the same level that the proxy is told, so that the window and what lies behind
    // it agree.
    LocalSave::SetLevel(3);
    WindowUI::Show<LevelUpProxy>(id, {{3, {LocalSave::Diamonds(10), LocalSave::Coins(3800), LocalSave::Keys(1)}}, {}});
    return;
  }
  if (id == WindowID_Card || id == WindowID_CardLevelUp) {  // some drawn, one at its highest, some still shut
    LocalSave::SetLevel(14);
    LocalSave::UserInfo_SetGold(112300);
    // Carried from card to card by the loop: from 0 it goes 9, 7, 5, 3, 1, 10, 8, 6, 4, 2, 0. Card
    // 110 and those above 111 are set to 0 and leave it as it was.
    int level = 0;
    for (auto& [card, one] : LocalSave::GetCards())
      one.level = card == 110 || card > 111 ? 0 : level = (level + 9) % 11;
    // After the loop, which would otherwise write over it.
    LocalSave::GetCardByID(102)->level = 20;
  }
  if (id == WindowID_CardLevelUp) {
    // The block above runs for this window too, so card 105 has its level by now.
    WindowUI::Show<CardLevelUpProxy>(id, {*LocalSave::GetCardByID(105)});
    return;
  }
  if (id == WindowID_SuperSkill) {
    LocalSave::UserInfo_SetDiamond(410);
    LocalSave::mSuperSkillData().UnlockuperSkillOne(1001);
    LocalSave::mSuperSkillData().SetSelectSuperSkill(1004);
  }
  // The level is not set here but taken from the save; up to level 20 the window opens with the
  // type that was there.
  if (id == WindowID_RedBag && LocalSave::GetLevel() > 20) {
    AddLog::Instance()->redBagType = AddLog::RedBagType::Rare;
  }
  if (id == WindowID_Achieve ||
      id == WindowID_BattleAchieve) {  // one waits, two are under way, one is taken; one waits elsewhere
    LocalSave::mStage().CurrentStage = 3;
    BattleModuleData::Get().SetLevel_CurrentStage(2);
    // One entry has to be written as std::pair: the bare braces after it take their type from
    // there.
    for (auto [achieve, count] : {std::pair(4002, 1), {4042, 3}, {4052, 130}, {4022, 1}, {4001, 1}}) {
      LocalSave::Achieve_Get(achieve).currentcount = count;
    }
    // Its count is set by the loop; this marks the prize as taken on top of that.
    LocalSave::Achieve_Get(4022).isgot = true;
  }
  // The window gets no argument. The hero to show is left in the shared AddLog, and so must be
  // there before it opens.
  if (id == WindowID_NewHero) AddLog::Instance()->currentShowHeroId = 1002;
  if (id == WindowID_Hero || id == WindowID_HeroIntensify) {
    LocalSave::Give({LocalSave::Thing(30105, 14)});
    auto& heroes = LocalSave::mHeroData();
    // GetHero gives pointers into the save, so these levels stay after the window is closed.
    heroes.GetHero(1001)->currentLevel = 12, heroes.GetHero(1002)->currentLevel = 7;
    // Unlocked first, then selected below.
    heroes.GetHero(1002)->unlock = true;
    heroes.SetSelectHero(1002);
    // HeroIntensify belongs over the hero window, which is why that one opens here and the other
    // at the end.
    WindowUI::ShowWindow(WindowID_Hero);
  }
  // Passed through the shared manager, as the window takes no argument.
  if (id == WindowID_SKillUnlock) HeroIntensifyManger::Instance()->CurrentUnlockSikill = 1000006;
  if (id == WindowID_GoldBuy) {
    LocalSave::UserInfo_SetGold(12600);
    LocalSave::UserInfo_SetDiamond(1035);
    return WindowUI::ShowGoldBuy(7400, {});
  }
  // Shop does not return here: it also runs through the second Shop block further down, and the
  // last line opens it. What both blocks set has to agree, like the 1035 diamonds.
  if (id == WindowID_Shop) {  // a chest is free, a card box has tickets, the others come later
    LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1020101, 1));
    LocalSave::UserInfo_SetDiamond(1035);
    LocalSave::mGuideData().check_diamondbox_first_open();
    LocalSave::UsserInfo_SetTimeBoxCount(LocalSave::BoxChoose_DiamondNormal, 1);
    LocalSave::Modify_FicheExtraCount(LocalSave::BoxChoose_FicheLarge, 2);
    AddLog::Instance()->Adcointime = 252, AddLog::Instance()->CoinAdBtnColled = false;
    LocalSave::GetCardByID(108)->level = 2;
    MainModuleCtrl::GotoMainPage(0);  // the same, behind it
  }
  if (id == WindowID_ShopGold || id == WindowID_BuyGoldSure) {
    // One purse for both gold windows; the two lines after this block then open them in different
    // ways.
    LocalSave::UserInfo_SetGold(12600);
    LocalSave::UserInfo_SetDiamond(135);
  }
  if (id == WindowID_ShopGold) return WindowUI::ShowShopSingle(ShopSingleProxy::SingleType::eGold, {});
  if (id == WindowID_BuyGoldSure) {
    // The pack's number stands twice, once for what the window shows and once for what its
    // callback buys, and the two have to match. If nothing was bought, BuyGoldPack gives an empty
    // result and no reward is shown.
    WindowUI::Show<BuyGoldSureProxy>(id, {1, [] {
                                            if (auto got = LocalSave::BuyGoldPack(1)) ShowGot(*got);
                                          }});
    return;
  }
  if (id == WindowID_KeyBuy) {
    // Three keys against a price of five: Afford is asked for more than there is.
    LocalSave::UserInfo_SetKey(3);
    LocalSave::UserInfo_SetDiamond(135);
    return Afford({LocalSave::Keys(5)}, {});
  }
  // Filled for both windows, because MailInfo takes the first letter of the list and needs one to
  // be there.
  if (id == WindowID_Mail || id == WindowID_MailInfo) FillMailBox();
  if (id == WindowID_MailInfo) {
    WindowUI::Show<MailInfoProxy>(id, {LocalSave::Mail().list[0]});
    return;
  }
  // Prepared for both as well: the DailyBox window is given box 0, which this sets to Reached.
  if (id == WindowID_DailyTask || id == WindowID_DailyBox) BeginSampleDay();
  if (id == WindowID_DailyBox) {
    WindowUI::Show<DailyBoxProxy>(id, {0});
    return;
  }
  using TableTool::PropType;
  // Shared by the two reward windows below. An entry is a type, an id and a count, so the first is
  // 12000 gold and the last two of equip 30102.
  const WindowUI::Drops rewards{{PropType::eCurrency, TableTool::Gold, 12000},
                                {PropType::eCurrency, TableTool::Key, 5},
                                {PropType::eEquip, 1010101, 1},
                                {PropType::eEquip, 30101, 4},
                                {PropType::eEquip, 30102, 2}};
  if (id == WindowID_Rate) engine::Settings::Get().SetText(RateUrlManager::kAddress, "https://store.example/tolvane");
  if (id == WindowID_AdHarvest) {  // two hours, and some scrolls
    auto& harvest = LocalSave::mHarvest();
    // Added when it is missing, so that opening the window again does not add another.
    if (!LocalSave::Card_GetHarvestAvailable()) LocalSave::AddCard(LocalSave::Card_GetHarvestID(), 1);
    // Both times are the same moment, 7574 seconds ago, which is 2 hours, 6 minutes and 14
    // seconds.
    harvest.beforeexcutetime = harvest.startservertime = Vyx::Util::Utils::GetTimeStamp() - 7574;
    // The count comes from the id: 30101 gets 2 and 30104 gets 5.
    for (int scroll : {30101, 30104}) harvest.mItems[scroll] = LocalSave::Thing(scroll, scroll - 30099);
  }
  if (id == WindowID_BoxChoose) {  // one is free, one is not yet
    const int64_t now = Vyx::Util::Utils::GetTimeStamp();
    // Both boxes get the same time, 100'000 seconds or nearly 28 hours ago.
    LocalSave::SetTimeBoxTime(LocalSave::BoxChoose_DiamondNormal, now - 100'000);
    LocalSave::SetTimeBoxTime(LocalSave::BoxChoose_DiamondLarge, now - 100'000);
  }
  if (id == WindowID_BoxOpen) {
    LocalSave::UserInfo_SetDiamond(1035);
    const WindowUI::Drops chest{LocalSave::Thing(1020304, 1), LocalSave::Coins(3800), LocalSave::Thing(30102, 7),
                                LocalSave::Thing(1060103, 1), LocalSave::Diamonds(20)};
    WindowUI::Show<BoxOpenProxy>(id, {EquipSource::EMain_battle, chest, {300, 500}, 1, [] {}});
    return;
  }
  if (id == WindowID_BoxOpenOne) return WindowUI::ShowRewardUI({LocalSave::Thing(1020304, 7)});  // opens it
  if (id == WindowID_RewardSimple) return WindowUI::ShowRewardSimple(rewards);
  if (id == WindowID_RewardShow) return WindowUI::ShowRewardUI(rewards);
  if (id == WindowID_Wanted) {  // four are beaten, the last one's prize waits
    auto& board = LocalSave::mWanted();
    // One bit for a boss, from the lowest on: 0xf is bosses 0 to 3 beaten, 0x7 is the prizes of 0
    // to 2 taken. What is left is boss 3, and the board is turned to it.
    board.Boss_Killed = 0xf, board.Boss_getAward = 0x7, board.currentBossID = 3;
    board.ChallengesMake.left = 2;
  }
  if (id == WindowID_Treasure || id == WindowID_TreasureReward) {
    LocalSave::UserInfo_SetDiamond(1035);
    LocalSave::mTreasure().LuckyValue = 64;
    // The reward has its own way to open. Treasure itself goes on to the last line with the same
    // purse and luck.
    if (id == WindowID_TreasureReward) return TreasureRewardUICtrl::Show({{3, 1, 7, 6, 3}, {}});
  }
  if (id == WindowID_GameOver) {
    auto& run = BattleModuleData::Get();
    LocalSave::SetLevel(12);
    // Layer, gold and pieces go into the data of the run, not into the save, and have to be there
    // before the window opens at the end.
    run.SetLayer(14), run.AddGold(1'276'216);
    for (int item : {30101, 30102, 1010101, 30103, 30104, 1060101, 1050101})
      run.AddEquip(LocalSave::GetNewEquipByID(item, 3));
  }
  if (id == WindowID_EquipBuyInfo) {
    // The window is told of its goods through a shop cell, so one is made and filled with the
    // first entry of the MysticShop table.
    auto* cell = UIResourceCreator::Get<BlackItemOnectrl>(UIResourceCreator::kBlackShopOne);
    cell->Init(0, Tables().Shop_MysticShop().GetAllBeans()[0]);
    // The cell is there to carry the goods and would otherwise stand in the picture.
    cell->GetObject().SetActive(false);
    WindowUI::Show<EquipBuyInfoProxy>(id, {cell, {}});
    return;
  }
  if (id == WindowID_EquipInfo) {  // an armour, not worn, with all that it takes
    // Gives the thing if there is none, and then looks it up again, since what it returns must be
    // the piece in the save and not a copy. A thing that is there already keeps its count.
    auto owned = [](int equip, int count) {
      if (!LocalSave::GetPropByID(equip)) LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(equip, count));
      return LocalSave::GetPropByID(equip);
    };
    owned(30102, 14);
    if (!LocalSave::GetGold()) LocalSave::Modify_Gold(48'210);
    auto piece = owned(1020304, 1);
    // Written to the owned piece itself, so it keeps level 12 afterwards.
    piece->Level = 12;
    WindowUI::Show<EquipInfoModuleProxy>(id, {piece});
    return;
  }
  if (id == WindowID_EquipBookInfo) {
    // Made for the window alone and not put into the save, unlike the piece of EquipInfo, though
    // both use the same proxy.
    auto piece = std::make_shared<LocalSave::EquipOne>(LocalSave::GetNewEquipByID(1020303, 1));
    WindowUI::Show<EquipInfoModuleProxy>(id, {piece});
    return;
  }
  if (id == WindowID_AwardsShow) {
    WindowUI::Show<GiftRewardProxy>(id, {{LocalSave::GetNewEquipByID(20000, 1)}});
    return;
  }
  if (id == WindowID_GiftReward) {
    std::vector<LocalSave::EquipOne> list;
    for (auto [thing, count] : {std::pair(1010204, 1), {30101, 3}, {10000, 50}}) {
      list.push_back(LocalSave::GetNewEquipByID(thing, count));
    }
    // The purse gets as many diamonds as the last entry of the list has pieces, 50.
    LocalSave::Give({LocalSave::Diamonds(50)});
    WindowUI::Show<GiftRewardProxy>(id, {std::move(list)});
    return;
  }
  if (id == WindowID_EquipCombine || id == WindowID_EquipCombineUp) {  // some that fuse, and many that do not
    std::vector<std::string> row;
    for (int equip :
         {1010104, 1020202, 1020202, 1020202, 1020102, 1020102, 1050103, 1050302, 1060202, 1010301, 1050401}) {
      LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(equip, 1));
      // Takes the piece that was just added, which rests on the list having it at its end.
      auto& piece = *LocalSave::GetHaveEquips(true).back();
      // Spreads the levels by id and by how many of the fusing kind came before: the three 1020202
      // leave 1 when divided by 7 and get levels 2, 3 and 4, while 1020102 leaves 6 and gets 1 + 6
      // * 4 = 25.
      piece.Level = 1 + equip % 7 * int(row.size() + 1);
      // Collects the ids of the three pieces that are fused below. It comes after the level, so
      // the first of them still counts a row of none.
      if (equip == 1020202) row.push_back(piece.UniqueID);
    }
    LocalSave::Modify_Gold(30000);
    if (id == WindowID_EquipCombineUp) {
      // The result is used at once, so the row has to be a set that Fuse accepts. EquipCombine
      // skips this and opens with the three still apart.
      WindowUI::Show<EquipCombineUpProxy>(id, {*LocalSave::Fuse(row, false)});
      return;
    }
  }
  if (id == WindowID_Book || id == WindowID_BookHeroDetail) {
    // 1007 is also the hero whose details are chosen below, so that page shows one who is
    // unlocked.
    for (int hero : {1002, 1007}) LocalSave::mHeroData().mList[hero].unlock = true;
    for (int piece : {1010102, 1010103, 1010203, 1010404, 1020105}) {
      LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(piece, 1));
    }
    // Without a manager no hero is chosen, and the window opens all the same.
    if (auto* shared = BookManager::Instance()) shared->detailID = 1007;
  }
  if (id == WindowID_Shop) {  // one is free, one has tickets, the others have their price
    LocalSave::mGuideData().system_open(LocalSave::GAME_SYSTEM_DIAMONDBOX);
    LocalSave::UsserInfo_SetTimeBoxCount(LocalSave::BoxChoose_DiamondNormal, 1);
    LocalSave::Give({LocalSave::Currency(TableTool::FicheBoxLarge, 2)});
    LocalSave::UserInfo_SetDiamond(1035);
  }
  // Counts on the order of the ids: the two for boxes, then the two for cards, with nothing
  // foreign between them.
  if (id >= WindowID_BoxOpenSingle && id <= WindowID_FicheOpenMore) {
    const bool cards = id >= WindowID_FicheOpenSingle,
               many = id == WindowID_BoxOpenMore || id == WindowID_FicheOpenMore;
    // Holds a pointer to the kind, not a copy, and is filled completely before the window gets it.
    auto opening = std::make_shared<BoxOpening>(BoxOpening{&BoxKind::Of(cards ? 0 : 1023), many});
    LocalSave::UserInfo_SetDiamond(20'000);
    const std::vector<int> things =
        cards ? std::vector{2010104, 2020102, 2030103, 2040102, 2050102, 2060103, 2070102, 2010102, 2030105}
              : std::vector{1020103, 1020202, 1050302, 1060103, 1010203, 1050102, 1060402, 1020402, 1010304, 1060202};
    for (int thing : things) {
      // A single opening takes the first thing and skips the rest; the larger ones take the whole
      // list, nine cards or ten pieces.
      if (many || opening->data.empty()) opening->data.push_back(LocalSave::Thing(thing, 1));
    }
    WindowUI::Show<BoxResultProxy>(id, opening);
    return;
  }
  if (id == WindowID_ActivePanel || id == WindowID_ActiveMain || id == WindowID_Explore) {  // half of all is taken
    auto& kept = LocalSave::mActivity();
    LocalSave::SetLevel(12);
    LocalSave::mStage().MaxLevel = 34;
    kept.loginCount = 4, kept.power = 12;
    kept.chapters["1"] = ",10,20";
    LocalSave::Give({LocalSave::Coins(48'210), LocalSave::Diamonds(1035), LocalSave::Thing(30101, 14)});
    // Lets whoever starts the program choose the campaign by its number. Unset, the type stays as
    // it is; text that is no number counts as 0.
    if (const char* type = std::getenv("CAMPAIGN")) kept.type = ActivityType(std::atoi(type));
  }
  if (id == WindowID_ActivityDrawItem) {
    // Given to the purse here, as many as the window then shows.
    LocalSave::Give({LocalSave::Diamonds(40)});
    WindowUI::Show<GiftRewardProxy>(id, {{LocalSave::GetNewEquipByID(10000, 40)}});
    return;
  }
  // This window is opened without arguments, so its proxy has to be registered beforehand.
  if (id == WindowID_EventChect1) Facade::Instance().RegisterProxy<EventChest1Proxy>({"1601", "1611"});
  WindowUI::ShowWindow(id);
}
