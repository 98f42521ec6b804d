#include "screens/settings/store_page.h"

#include "battle/game_logic.h"
#include "engine/device.h"
#include "engine/sequence.h"
#include "engine/settings.h"
#include "ui/window_ui.h"

using namespace engine;

std::string RateUrlManager::getAppUrl() { return Settings::Get().GetText(kAddress); }
void RateUrlManager::OpenAppUrl() {
  if (HasApp()) Device::Get().OpenAddress(getAppUrl());
}

void RateModuleMediator::CloseRate() { WindowUI::CloseWindow(WindowID_Rate); }

void RateModuleMediator::OnRegisterOnce() {
  Object& middle = *MonoView()->Find("Middle");
  auto part = [&](const char* moves, const char* text, const char* tid) {
    return Part{middle.Find(moves)->Get<StateMachine>(), middle.Find(text)->Get<Label>(), tid};
  };
  title_ = part("Text_Title", "Text_Title", "点赞标题");
  ok_ = part("ok", "ok/Button_ok/fg/Text", "去点赞");
  refuse_ = part("cancel", "cancel/Button_Cancel/fg/Text", "点赞拒绝");
  middle.Find("ok/Button_ok")->Get<ButtonCtrl>()->onClick = [] {
    CloseRate();
    RateUrlManager::OpenAppUrl();
  };
  middle.Find("cancel/Button_Cancel")->Get<ButtonCtrl>()->onClick = [] { CloseRate(); };
}

void RateModuleMediator::OnRegisterEvery() {
  GameLogic::SetPause(true);
  // Without a page in the store there is nothing to ask for.
  MonoView()->SetActive(RateUrlManager::HasApp());
  if (!RateUrlManager::HasApp()) Sequence::Make().Call([] { CloseRate(); }).Unscaled();
  title_.moves->Play("RateUITitleShow");
  for (Part* button : {&ok_, &refuse_}) button->moves->Play("RateUIButtonShow");
}

void RateModuleMediator::OnLanguageChange() {
  for (Part* part : {&title_, &ok_, &refuse_}) part->text->Set(part->tid);
}

void RateModuleMediator::OnRemoveAfter() {
  GameLogic::SetPause(false);
  WindowUI::ShowWindow(WindowID_GameOver);
}
