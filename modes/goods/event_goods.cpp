#include "modes/goods/event_goods.h"

#include "battle/doors.h"
#include "battle/entity_base.h"
#include "core/ask.h"
#include "core/updater.h"
#include "engine/physics.h"
#include "media/language_manager.h"
#include "modes/in_fight.h"
#include "modes/release_mode_manager.h"
#include "save/add_log.h"
#include "save/local_save.h"
#include "ui/window_ui.h"

using engine::ClipPlayer;
using Vyx::Util::Updater;

namespace {

// It greets the hero, who stops for it: some stand so near the door that two steps would be too many.
void Greet(engine::Component& host, engine::Callback<void()> then) {
  constexpr float kSeconds = 0.3f;
  auto greeted = [then, stick = GameLogic::Release()->Game().HoldStick()]() mutable { stick.reset(), then(); };
  engine::Sequence::Make(&host).Wait(kSeconds).Call(std::move(greeted));
}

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

// What it calls from afar; some say nothing.
std::string Calls(int id) {
  constexpr std::pair<int, const char*> kCalls[] = {
      {9001, "EventCall_Luck"},  {9013, "EventCall_Luck"},  {9003, "EventCall_Heal"}, {9006, "EventCall_Heal"},
      {9004, "EventCall_Equip"}, {9008, "EventCall_Abyss"}, {9009, "EventCall_Learn"}};
  auto* call = std::ranges::find(kCalls, id, &std::pair<int, const char*>::first);
  return call == std::end(kCalls) ? "" : LanguageManager::Get().GetLanguageByTID(call->second);
}

}  // namespace

// --- the bubble ---

void GoodsEventEmojiCtrl::Activated() {
  Title->SetText(LanguageManager::Get().GetLanguageByTID("EventName_" + engine::ToText(id)));
  text->SetText(Calls(id));
  FrameStep();
}
void GoodsEventEmojiCtrl::FrameStep() {
  bool fight = InFight();
  Title->GetObject().SetActive(!fight);
  if (ani) ani->GetObject().SetActive(!fight && !text->GetText().empty());
}
void GoodsEventEmojiCtrl::SetNear(bool near) {
  text->SetText(near ? LanguageManager::Get().GetLanguageByTID("EventCall_Welcome") : Calls(id));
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
  if (!Waits() && !std::exchange(left_, true)) GameLogic::Release()->Mode().KeepRun();
  if (bEvent_) {
    if (Updater::AliveTime() - touchedtime_ > kGoes) Destroy(&GetObject());
  } else if (mSphere_ && !mSphere_->Enabled() && Updater::AliveTime() - starttime_ > kArms) {
    mSphere_->SetEnabled(true);
  }
}

// While it can still be refused: not once a wheel shows its result, or a run that is kept then would let it pay again.
bool EventWindowCtrl::Waits() const {
  return !opened_ || (WindowUI::IsWindowOpened(WindowID(windowID)) && LocalSave::Player::Get().run.met == place);
}

void EventWindowCtrl::Touched(const engine::Contact& contact) {
  if (!IsHero(contact) || std::exchange(bEvent_, true)) return;
  touchedtime_ = Updater::AliveTime();
  if (eMojiCtrl) eMojiCtrl->SetNear(true);
  Greet(*this, {this, &EventWindowCtrl::OpenUI});
}

void EventWindowCtrl::OpenUI() {
  // Who has just gained a level chooses first; who has died meanwhile has to rise.
  constexpr float kAgain = 0.1f;
  if (GameLogic::Paused() || core::Ask<battle::Stage>().ChoiceWaits() || !GameLogic::Self() ||
      GameLogic::Self()->GetIsDead()) {
    touchedtime_ = Updater::AliveTime();
    engine::Sequence::Make(this).Wait(kAgain).Call({this, &EventWindowCtrl::OpenUI});
    return;
  }
  GameLogic::Release()->Mode().KeepRun();  // whatever is more from now on comes from here
  opened_ = true;
  LocalSave::BattleIn_Meet(place);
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
  Greet(*this, [id = WindowID(windowID)] { WindowUI::ShowWindow(id); });
}
void EventNormalWindowCtrl::TriggerEnd(const engine::Contact& contact) {
  if (IsHero(contact) && eMojiCtrl) eMojiCtrl->SetNear(false);
}
