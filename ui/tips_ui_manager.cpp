#include "ui/tips_ui_manager.h"

#include "core/game_node.h"
#include "engine/numbers.h"
#include "engine/template.h"
#include "media/language_manager.h"
#include "media/resource_manager.h"
#include "save/equip_one.h"

using namespace engine;

namespace {

constexpr float kTime = 1.5f;  // seconds
constexpr Vec3 endpos{0, 100, 0};

struct Tip {
  ETips type;
  const char* id;
};
constexpr Tip kTips[] = {
#define TIP(name) \
  { ETips::name, #name }
    TIP(Tips_ScoreNotEnough),
    TIP(Tips_EquipMaterialNotEnough),
    TIP(Tips_EnergyStoneNotEnough),
    TIP(Tips_LevelNotEnough),
    TIP(Tips_CDKNotSure),
    TIP(Tips_CDKErro),
    TIP(Tips_AdColl),
    TIP(Tips_AdIsPlay),
    TIP(Tips_AdLimit),
    TIP(Tips_HeroUnlockByLevel),
    TIP(Tips_HeroNotUnlock),
    TIP(Tips_HeroUnlockByActive),
    TIP(Tips_Text_PowerTitle),
    TIP(Tips_Hero_ReachMaxLevel),
    TIP(Tips_UnlockScucced),
    TIP(Tips_UseSucced),
    TIP(Tips_HeroUnlockScucced),
    TIP(Tips_EquipCombineNotEnough),
    TIP(Tips_StageUnlock),
    TIP(Tips_NotZorvikState),
    TIP(Tips_GoldNotEnough),
    TIP(Tips_DiamondNotEnough),
    TIP(Tips_KeyNotEnough),
    TIP(Tips_DiamondNotEnoughBuy),
    TIP(Tips_GameCenter_Login),
    TIP(Tips_ChallengesMake),
    TIP(Tips_MailAlreadyGot),
    TIP(Tips_BlackShopBuy),
    TIP(Tips_AlreadyBuy),
    TIP(Tips_NetError),
    TIP(Tips_NetReconnect),
    TIP(Tips_AdNotReady),
    TIP(Tips_SameEquipWeared),
    TIP(Tips_NeedNet),
    TIP(Tips_CombineError),
#undef TIP
};
const char* TextId(ETips type) {
  for (const Tip& tip : kTips) {
    if (tip.type == type) return tip.id;
  }
  return nullptr;
}

TipsUICtrl* Make() {
  Object* made = GameNode::m_TipsUI ? MakeFrom("Game/UI/TipsUIOne", GameNode::m_TipsUI) : nullptr;
  return made ? made->Get<TipsUICtrl>() : nullptr;
}

}  // namespace

void TipsUICtrl::Init() {
  Object& object = GetObject();
  if (seq_) seq_->Kill();
  object.SetLocalPosition({0, 0, 0});
  object.SetLocalScale({0.5f, 0.5f, 1});
  canvasgroup->alpha = 1;
  seq_ = &Sequence::Make(this)
              .Append(LocalMoveTo(object, endpos, kTime).Ease(Ease::OutQuint))
              .Insert(0, AlphaTo(*canvasgroup, 0.6f, kTime * 0.6f).Ease(Ease::InQuad))  // it is read first
              .Insert(kTime * 0.6f, AlphaTo(*canvasgroup, 0, kTime * 0.4f).Ease(Ease::InQuad))
              .Insert(0, ScaleTo(object, {1, 1, 1}, kTime * 0.3f))
              .OnDone({this, [this] { GetObject().SetActive(false); }})
              .Unscaled();
}

void TipsUIManager::Show(std::string_view text, Colour colour) {
  Ref<TipsUICtrl>& tip = mList_[std::string(text)];
  if (!tip) {
    tip = Make();
    if (!tip) return;
    tip->Text1->SetColour(colour);
    tip->Text1->SetText(text);
  }
  tip->GetObject().SetActive(true);
  tip->GetObject().SetLast();
  tip->Init();
}
void TipsUIManager::Show(ETips type, Colour colour, const Args& args) {
  if (const char* id = TextId(type)) Show(LanguageManager::Get().GetLanguageByTID(id, args), colour);
}

void TipsUIManager::Show(std::string_view text, float y) {
  TipsUICtrl* tip = Make();
  if (!tip) return;
  tip->Text1->SetText(text);
  tip->GetObject().GetRect()->SetAnchors({0.5f, 0}, {0.5f, 0});
  tip->GetObject().GetRect()->SetAnchoredPosition({0, y});
  Sequence::Make(tip).Wait(1).Call([object = &tip->GetObject()] { Destroy(object); }).Unscaled();
}

void TipsUIManager::ShowPotion(int id, int quality) {
  Show(LanguageManager::Get().GetLanguageByTID("药水效果描述" + ToText(id)), LocalSave::QualityColors(quality));
}

void TipsUIManager::ShowCode(uint16_t errorcode, int type) {
  auto tip = [&] {
    switch (errorcode) {
      case 1:
        return type == 1 ? ETips::Tips_MailAlreadyGot : ETips::Tips_NetError;
      case 8:
        return type == 1   ? ETips::Tips_GoldNotEnough
               : type == 2 ? ETips::Tips_DiamondNotEnough
               : type == 3 ? ETips::Tips_KeyNotEnough
                           : ETips();
      case 10:
        return ETips::Tips_EquipMaterialNotEnough;
      default:
        return TextId(ETips(errorcode)) ? ETips(errorcode) : ETips::Tips_NetError;
    }
  }();
  if (tip != ETips()) Show(tip);
}
