/*
 * Gives the event windows their common course: OnOpen holds the run's time, hides the tips and
 * lets the window fill itself in Offer; OnClose lets it tidy up in Left and then tells the run. In
 * between, a window may end through a video, a countdown or at once, by way of Film, CloseIn and
 * CloseSoon.
 */
#include "screens/events/event_window.h"

#include "ads/play_ad.h"
#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "battle/tips_manager.h"
#include "core/game_node.h"
#include "engine/sequence.h"
#include "engine/ui/rect_transform.h"
#include "media/language_manager.h"
#include "media/sound_manager.h"
#include "media/sprite_manager.h"
#include "modes/release_mode_manager.h"
#include "save/battle_in.h"
#include "ui/window_ui.h"

using namespace engine;

void KeepGift() {
  LocalSave::BattleIn_Take();
  if (GameLogic::Release()) GameLogic::Release()->Mode().KeepRun();
}

void EventWindow::OnOpen() {
  constexpr int kOpens = 1000004;
  // Numbers this opening, so that Film can tell it from a later one of the same window.
  ++opened_;
  result_ = 0;
  whileOpen.Keep(GameLogic::HoldTime());
  TipsManager::Clear();  // it would stand still over whoever offers something
  // What is learned here is told once the fight goes on.
  if (Object* tips = GameNode::m_Tips) {
    tips->SetActive(false);
    whileOpen.Add(*tips, [tips] { tips->SetActive(true); });
  }
  SoundManager::Get().PlayUI(kOpens);
  if (ways_.currency) WindowUI::ShowCurrency(WindowID_Currency);
  Offer();
}

void EventWindow::OnClose() {
  Left();
  if (ways_.currency) WindowUI::CloseCurrency();
  // Without a hero there is no run to tell, and Release() is not asked for its mode.
  auto* rooms = GameLogic::Self() ? GameLogic::Release()->Mode().RoomGenerate() : nullptr;
  if (ways_.reports && rooms) rooms->EventClose({mWindowID, result_});
  if (ways_.missAngel && GameLogic::Self()) GameLogic::Self()->OnMissAngel();
}

void EventWindow::Film(int placement, std::string_view page, std::function<void()> prize) {
  playAd(placement, page, [prize = std::move(prize), me = Self<EventWindow>(), opened = opened_] {
    if (GameLogic::Self()) prize();
    // A video begun in opening 1 must not close opening 2, which may already be showing another
    // offer.
    if (me && me->IsOpen() && me->opened_ == opened) me->CloseWindow();
  });
}

void EventWindow::OnLanguageChange() {
  for (EventSkillCard* card : GetObject().GetAllBelow<EventSkillCard>()) card->Show();
}

// Offer calls this from within OnOpen, so the closing goes through the timeline instead of
// happening in the middle of the opening.
void EventWindow::CloseSoon() { Timeline().Call({this, &EventWindow::CloseWindow}); }

void EventWindow::ShowLeft(Text& text) { text.SetText(LanguageManager::Get().GetSecond(second_)); }

void EventWindow::CloseIn(int seconds, Text& left, std::vector<Ref<ButtonCtrl>> buttons) {
  // With 3 seconds the text begins at 3 and loses one each round. The window stays open
  // afterwards: only the ways out appear, and the player chooses.
  second_ = seconds;
  ShowLeft(left);
  left.GetObject().SetActive(true);
  for (auto& button : buttons) button->GetObject().SetActive(false);
  Timeline()
      .Wait(1)
      .OnRound([this, text = &left] {
        --second_;
        ShowLeft(*text);
      })
      .Loop(seconds)
      .OnDone([text = &left, buttons = std::move(buttons)] {
        text->GetObject().SetActive(false);
        for (auto& button : buttons) button->GetObject().SetActive(true);
      });
}

void EventSkillCard::Show() {
  // A skill without an icon leaves the former picture standing.
  if (auto icon = SpriteManager::GetSkillIconByID(skill)) Image_Icon->SetSprite(icon);
  Text_Name->SetText(LanguageManager::Get().GetSkillName(skill));
  Text_Info->SetText(LanguageManager::Get().GetSkillContent(skill));
}

void EventSkillCard::SetAd(bool ad) {
  constexpr float kAside = 26;
  Ad->SetActive(ad);
  RectTransform* words = Button->GetObject().Find("Text")->GetRect();
  // The words make room for the sign; x is set outright, so repeated calls do not push them
  // further.
  words->SetAnchoredPosition({ad ? kAside : 0, words->AnchoredPosition().y});
}
