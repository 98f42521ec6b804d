#include "modes/goods/event_goods.h"
#include "core/ask.h"

#include "battle/doors.h"
#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "core/updater.h"
#include "engine/physics.h"
#include "media/sprite_manager.h"
#include "save/add_log.h"
#include "ui/window_ui.h"

using engine::ClipPlayer;
using Vyx::Util::Updater;

namespace {

constexpr float kGreets = 0.3f;  // seconds until its window opens

bool IsHero(const engine::Contact& contact) {
  return GameLogic::Self() && &contact.object == &GameLogic::Self()->GetObject();
}

// From its beginning, or for a speed below 0 from its end.
void PlayFrom(ClipPlayer* player, std::string_view clip, float speed) {
  engine::ClipState* state = player ? player->GetState(clip) : nullptr;
  if (!state) return;
  state->speed = speed;
  player->Play(clip);
  state->time = speed < 0 ? state->Length() : 0;
}

const char* Calls(int id) {
  switch (id) {
    case 9001:
    case 9013:
      return "勇士!来试试\n您今天的运气";
    case 9003:
    case 9006:
      return "勇士!让我\n来治愈你吧！";
    case 9004:
      return "勇士!极品\n装备免费拿哦！";
    case 9008:
      return "勇士!渴望深\n渊的力量吗？";
    case 9009:
      return "勇士!需要\n学习技能吗？";
    default:
      return "";
  }
}

}  // namespace

// --- the bubble ---

void GoodsEventEmojiCtrl::Created() {
  Sprite_Title->sprite = SpriteManager::DynamicGetSprite(SpriteManager::SpriteType::MainUI, engine::ToText(id) + "npc");
}
void GoodsEventEmojiCtrl::Activated() {
  text->SetText(Calls(id));
  if (ani) ani->GetObject().SetActive(*Calls(id));  // some say nothing
}
void GoodsEventEmojiCtrl::SetNear(bool near) {
  text->SetText(near ? "欢迎光临！" : Calls(id));
  PlayFrom(ani.get(), "EventEmojiNear", near ? 1 : -1);
}

// --- once ---

void EventWindowCtrl::Created() {
  mSphere_ = GetObject().Get<engine::Collider>();
  starttime_ = Updater::AliveTime();
}

void EventWindowCtrl::Activated() {
  if (shadow) shadow->SetActive(true);
  PlayFrom(ani.get(), MissAction, windowID == WindowID_EventBlackShop ? -1.5f : -1);
}

void EventWindowCtrl::UpdateProcess() {
  constexpr float kArms = 1.5f, kGoes = 1;
  if (bEvent_) {
    if (Updater::AliveTime() - touchedtime_ > kGoes) Destroy(&GetObject());
  } else if (mSphere_ && !mSphere_->Enabled() && Updater::AliveTime() - starttime_ > kArms) {
    mSphere_->SetEnabled(true);
  }
}

void EventWindowCtrl::Touched(const engine::Contact& contact) {
  if (!IsHero(contact) || std::exchange(bEvent_, true)) return;
  touchedtime_ = Updater::AliveTime();
  if (eMojiCtrl) eMojiCtrl->SetNear(true);
  engine::Sequence::Make(this).Wait(kGreets).Call({this, &EventWindowCtrl::OpenUI});
}

void EventWindowCtrl::OpenUI() {
  if (AddLog* log = AddLog::Instance()) log->adGetSkillNpcID = NPCId;
  constexpr int kOneSkill = 0;
  if (windowID == WindowID_ChooseSkill) {
    core::Ask<battle::Stage>().ChooseSkill(kOneSkill);
  } else {
    WindowUI::ShowWindow(WindowID(windowID));
  }
  if (shadow) shadow->SetActive(false);
  PlayFrom(ani.get(), MissAction, windowID == WindowID_EventBlackShop ? 1.5f : 1);
}

// --- again and again ---

void EventNormalWindowCtrl::Created() { PlayFrom(ani.get(), MissAction, -1); }
void EventNormalWindowCtrl::TriggerBegin(const engine::Contact& contact) {
  if (!IsHero(contact)) return;
  if (eMojiCtrl) eMojiCtrl->SetNear(true);
  engine::Sequence::Make(this).Wait(kGreets).Call([id = WindowID(windowID)] { WindowUI::ShowWindow(id); });
}
void EventNormalWindowCtrl::TriggerEnd(const engine::Contact& contact) {
  if (IsHero(contact) && eMojiCtrl) eMojiCtrl->SetNear(false);
}
