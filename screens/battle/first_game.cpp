/*
 * Leads a new player through a short story to the choice of a figure and a team. Begin shows the
 * first line, the start button opens the talk, and TalkNext goes through the lines until the panel
 * for the choice takes over. The toggles and arrows change the selection, and ShowTeam draws it
 * anew each time. The close button saves the answer before it calls onChosen.
 */
#include "screens/battle/first_game.h"

#include "media/sound_manager.h"
#include "media/sprite_manager.h"
#include "save/heroes.h"

using Music = SoundManager::BackgroundMusicType;

namespace {

constexpr const char* kTeams[] = {"Arlon队", "Belwick队", "Quintar队", "Delmoor队", "Ebbric队"};
constexpr int kBoys = 2020101, kGirls = 2020201;  // bodies: the first team's, and on

}  // namespace

void FirstGameCtrl::Fields(engine::Fields& f) {
  f(FIELDS(FirstGamePanel, TalkPanel, SelectHumanPanel, talkList, Toggle0, Toggle1, Image_Icon, Text_TeamName,
           Text_TeamDes, ButtonCtrl_StartNext, ButtonCtrl_TalkNext, ButtonCtrl_left, ButtonCtrl_right, ButtonCtrl_Close,
           maxTeam));
}

void FirstGameCtrl::Created() {
  for (auto& panel : {FirstGamePanel, TalkPanel, SelectHumanPanel}) panel->SetActive(false);
  ButtonCtrl_StartNext->onClick = [this] {
    SoundManager::Get().PlayBackgroundMusic(Music::ePlot);
    TalkPanel->SetActive(true);
  };
  ButtonCtrl_TalkNext->onClick = {this, &FirstGameCtrl::TalkNext};
  ButtonCtrl_left->onClick = [this] { Turn(-1); };
  ButtonCtrl_right->onClick = [this] { Turn(1); };
  for (auto& toggle : {Toggle0, Toggle1}) {
    toggle->SetGroup(SelectHumanPanel->Get<engine::ToggleGroup>());
    toggle->onValueChanged.Add([this](bool) { ShowTeam(); });
  }
  ButtonCtrl_Close->onClick = [this] {
    // The bodies of a figure are numbered by team: the third team with Toggle1 on gives 2020201 +
    // 2 = 2020203.
    LocalSave::mHeroData().SetSelectHuman((Toggle1->IsOn() ? kGirls : kBoys) + currentSelectTeamID_);
    SelectHumanPanel->SetActive(false);
    onChosen();
  };
}

void FirstGameCtrl::Begin() {
  SoundManager::Get().PlayBackgroundMusic(Music::eMain);
  FirstGamePanel->SetActive(true);
  for (size_t i = 0; i < talkList.size(); ++i) talkList[i]->SetActive(i == 0);
}

// At most three lines are seen.
void FirstGameCtrl::TalkNext() {
  constexpr int kSeen = 3;
  if (++talkIndex_ < int(talkList.size())) {
    // When the fourth line comes, at index 3, the one at index 0 goes.
    if (talkIndex_ >= kSeen) talkList[size_t(talkIndex_ - kSeen)]->SetActive(false);
    return talkList[size_t(talkIndex_)]->SetActive(true);
  }
  FirstGamePanel->SetActive(false);
  SelectHumanPanel->SetActive(true);
  ShowTeam();
}

void FirstGameCtrl::Turn(int by) {
  // maxTeam is the last index, not a count, and cannot lead beyond the table. The arrows stop at
  // both ends and do not go round.
  currentSelectTeamID_ = std::clamp(currentSelectTeamID_ + by, 0, std::min(maxTeam, int(std::size(kTeams)) - 1));
  ShowTeam();
}
void FirstGameCtrl::ShowTeam() {
  std::string team = kTeams[currentSelectTeamID_];
  // Without an icon for this figure and team the former one stays.
  if (auto icon = SpriteManager::GetHeroIcon(Gender() + team)) Image_Icon->SetSprite(icon);
  Text_TeamName->Set(team);
  Text_TeamDes->Set(team + "描述");
}
