/*
 * Shows the paused run: the learned skills as a grid of icons, the way through the chapter, a
 * sound switch and a way to give up. Each opening places the buttons anew, and ShowSkills refills
 * the icons kept from earlier openings and has FitPanel size the list and its panel. The home
 * button only asks a question; GiveUp is handed to that popup and marks the run as lost before the
 * menu is loaded.
 */
#include "screens/battle/pause_window.h"

#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "core/report.h"
#include "media/language_manager.h"
#include "media/sound_manager.h"
#include "media/sprite_manager.h"
#include "modes/run_prize.h"
#include "save/battle_in.h"
#include "save/paid_run.h"
#include "screens/guide/guide_manager.h"
#include "sdk/pay_and_ad_utils.h"
#include "skills/change_energy_manager.h"
#include "ui/grid.h"
#include "ui/ui_resource_creator.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

void GiveUp() {
  BattleModuleData::Get().SetWin(false);
  LocalSave::BattleIn_DeInit();
  LocalSave::mPaidRun().Over();
  // Read now and copied into leave, which is handed to the loading and may run after this function
  // has returned.
  const bool achievement = BattleModuleData::Get().Challenge_ismainchallenge();
  auto leave = [achievement] {
    WindowUI::ShowWindow(WindowID_Main);
    if (achievement) WindowUI::ShowWindow(WindowID_Achieve);  // where it came from
  };
  WindowUI::ShowLoading(leave, {}, {}, BattleLoadProxy::LoadingType::eMiss);
}

}  // namespace

void PauseUICtrl::OnInit() {
  Button_Sound->onClick = [this] { Button_Sound->SetSwitch(SoundManager::Get().ChangeSound()); };
  Button_Home->onClick = [] {
    SDKTool::CountPage(SDKTool::kOutsideRun, "playerQuitBattle_Button");
    ChangeEnergyManager::Get().LeaveBattle();
    auto& texts = LanguageManager::Get();
    WindowUI::ShowPopWindowUI(texts.GetLanguageByTID("popwindow_returnhome_title"),
                              texts.GetLanguageByTID("popwindow_returnhome_content"), &GiveUp);
  };
}

void PauseUICtrl::OnOpen() {
  // Nobody leaves the tutorial: the menu has nothing yet for who has not learned to play.
  const bool leaves = !GuideManager::Get().GetNeedGuide();
  Button_Home->GetObject().SetActive(leaves);
  RectTransform& sound = *Button_Sound->GetObject().GetRect();
  // Mirrors Home: with Home at x 150, Sound goes to -150, and with Home hidden it goes to 0. The
  // place is taken from Home each time, so repeated openings do not shift it.
  sound.SetAnchoredPosition(
      {leaves ? -Button_Home->GetObject().GetRect()->AnchoredPosition().x : 0.f, sound.AnchoredPosition().y});
  ShowSkills();
  Road->Walk();
}

void PauseUICtrl::ShowSkills() {
  for (auto& icon : icons_) icon->GetObject().SetActive(false);
  std::vector<SpriteManager::Picture> skills;
  for (int id : GameLogic::Self() ? GameLogic::Self()->GetSkillList() : std::vector<int>()) {
    // A skill without a picture is reported and left out before the counting, so it leaves no hole
    // in the grid.
    if (auto picture = SpriteManager::GetSkillIconByID(id)) {
      skills.push_back(picture);
    } else {
      core::Reported("PauseUICtrl", "Player Skill Have a error SkillID:::{0}", id);
    }
  }
  Grid grid{5, {120, 120}, {-240, -65}};
  int count = int(skills.size());
  // Up to ten icons, two rows of five, stay put; from the eleventh on the list gives elastically.
  mScrollRect->movement = count < 11 ? ScrollRect::Movement::Clamped : ScrollRect::Movement::Elastic;
  mScrollRect->content->SetSize({600, 120 * float(grid.Rows(count)) + 10});
  constexpr float kMost = 3.4f;  // a fourth row peeps out
  // Without skills one row still stays open. Four rows need 490 of content but get a list of 120 *
  // 3.4 + 14 = 422, so there is something to scroll.
  FitPanel(std::clamp(float(grid.Rows(count)), 1.f, kMost));
  mScrollRect->SetVerticalPosition(1);
  Sequence& sequence = Timeline();
  for (int i = 0; i < count; ++i) {
    // i grows by one, so at most one icon is missing here, and it is kept for later openings.
    if (size_t(i) == icons_.size()) {
      icons_.push_back(
          UIResourceCreator::Get<Image>("UIPanel/PauseUI/SkillLearnOne", &mScrollRect->content->GetObject()));
      icons_.back()->GetObject().SetActive(false);
    }
    Image& icon = *icons_[size_t(i)];
    icon.SetSprite(skills[size_t(i)]);
    grid.Place(icon.GetObject(), i);
    sequence.Insert(0.1f * float(i), Pop(icon.GetObject(), 0.3f, 1, 0.15f).Ease(Ease::OutBack));
  }
}

// As high as what has been learned.
void PauseUICtrl::FitPanel(float rows) {
  constexpr float kRow = 120, kOthers = 646;
  RectTransform &list = *mScrollRect->GetObject().GetRect(), &panel = *mScrollRect->GetObject().Parent()->GetRect();
  list.SetSize({list.Width(), kRow * rows + 14});
  panel.SetSize({panel.Width(), kRow * rows + kOthers});
}

void PauseUICtrl::OnLanguageChange() {
  mLineCtrl->SetText(LanguageManager::Get().GetLanguageByTID("暂停_技能学习"));
  Button_Sound->SetSwitch(SoundManager::Get().GetSound());
}
