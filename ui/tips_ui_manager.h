// A short text that floats up over everything and is gone:
//
//   TipsUIManager::Get().Show(ETips::Tips_GoldNotEnough);
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object.h"
#include "engine/sequence.h"
#include "engine/service.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"

// Each has a text of the name.
enum class ETips {
  Tips_ScoreNotEnough = 9,
  Tips_EquipMaterialNotEnough = 10,
  Tips_EnergyStoneNotEnough = 11,
  Tips_LevelNotEnough = 12,
  Tips_CDKNotSure = 13,
  Tips_CDKErro = 14,
  Tips_AdColl = 15,
  Tips_AdIsPlay = 16,
  Tips_AdLimit = 17,
  Tips_HeroUnlockByLevel = 18,
  Tips_HeroNotUnlock = 19,
  Tips_HeroUnlockByActive = 20,
  Tips_Text_PowerTitle = 21,
  Tips_Hero_ReachMaxLevel = 22,
  Tips_UnlockScucced = 23,
  Tips_UseSucced = 24,
  Tips_HeroUnlockScucced = 25,
  Tips_EquipCombineNotEnough = 26,
  Tips_StageUnlock = 27,
  Tips_NotZorvikState = 28,
  Tips_GoldNotEnough = 1000,
  Tips_DiamondNotEnough = 1001,
  Tips_KeyNotEnough = 1002,
  Tips_DiamondNotEnoughBuy = 1005,
  Tips_GameCenter_Login = 1006,
  Tips_ChallengesMake = 1008,
  Tips_MailAlreadyGot = 1010,
  Tips_BlackShopBuy = 1020,
  Tips_AlreadyBuy = 2001,
  Tips_NetError = 3001,
  Tips_NetReconnect = 3002,
  Tips_AdNotReady = 3003,
  Tips_SameEquipWeared = 3004,
  Tips_NeedNet = 3005,
  Tips_CombineError = 3006,
};

// One toast. Each text has its own, which is used again: a second time it starts anew instead of piling up.
class TipsUICtrl : public engine::Component {
 public:
  engine::Ref<engine::Text> Text1;
  engine::Ref<engine::CanvasGroup> canvasgroup;

  void Init();  // floats up
  void Fields(engine::Fields& f) { f(FIELDS(Text1, canvasgroup)); }

 private:
  engine::Ref<engine::Sequence> seq_;
};

class TipsUIManager : public engine::Service<TipsUIManager> {
 public:
  static constexpr engine::Colour kWhite{1, 1, 1, 1}, kYellow{1, 0.92156863f, 0.015686275f, 1};

  using Args = std::vector<std::string>;
  void Show(ETips type, const Args& args = {}) { Show(type, kWhite, args); }
  void Show(ETips type, engine::Colour colour, const Args& args = {});
  void Show(std::string_view text, engine::Colour colour = kYellow);
  void Show(std::string_view text, float y);  // stands still for a second; y in units from the lower edge
  void ShowPotion(int id, int quality);
  void CdkShow(std::string_view text, engine::Colour colour = kWhite) { Show(text, colour); }
  void ShowCode(uint16_t errorcode, int type);  // what the game server has refused

 private:
  std::map<std::string, engine::Ref<TipsUICtrl>, std::less<>> mList_;
};
