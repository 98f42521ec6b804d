/*
 * Lets the player choose a skill: three reels roll, each stops on one offer, and a tap teaches it
 * to the hero. InitUI draws the skills and starts the reels, and the last reel announces its stop,
 * which lifts the cover from the buttons. A tap goes through Pick, past a video where one is due,
 * to Take, which teaches the skill and sends a notification; Chosen answers that one and either
 * closes the window or leaves the other cards for videos. An offer that costs no video is saved
 * until something is chosen, so a run taken up again meets the same one.
 */
#include "screens/battle/choose_skill.h"

#include "actors/entity_hero.h"
#include "ads/play_ad.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "battle/tips_manager.h"
#include "core/game_node.h"
#include "core/heading.h"
#include "core/notify_const.h"
#include "engine/scene.h"
#include "media/language_manager.h"
#include "media/sound_manager.h"
#include "media/sprite_manager.h"
#include "modes/release_mode_manager.h"
#include "save/add_log.h"
#include "save/battle_in.h"
#include "ui/grid.h"
#include "ui/label.h"
#include "ui/ui_resource_creator.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

constexpr int kTick = 1000005, kStop = 1000006;  // sounds
constexpr int kPickForVideo = -21, kOthersForVideo = -22;
constexpr float kStep = 180, kStepTime = 0.1f;  // of a reel
constexpr float kPassing = 0.3f;                // how clear the words are that only roll by

using GameLogic::Hero;
// The hero and the saved run have to learn together, or the skill would be missing when the run is
// taken up again.
void Learn(EntityHero& hero, int skill) {
  hero.LearnSkill(skill);
  LocalSave::BattleIn_UpdateLearnSkill(skill);
}

// Its picture goes to the hero, who shines when it has come. The fight goes on meanwhile.
void FlyToHero(const Object& card, int skill) {
  constexpr float kRises = 0.1f, kFlies = 0.22f, kMiddle = 1;  // of the body, above its feet
  constexpr int kArrives = 1000008;
  Object& icon = UIResourceCreator::Get("UIPanel/BattleUI/SkillFly", GameNode::m_Front3);
  icon.Get<Image>()->SetSprite(SpriteManager::GetSkillIconByID(skill));
  Vec3 from = card.Position(), to = Vyx::Util::Utils::World2Screen(Hero()->position() + Vec3{0, kMiddle, 0});
  // Only the place on the screen counts; the depths of both points are dropped.
  from.z = to.z = 0;
  icon.SetPosition(from);
  Sequence::Make(&icon)
      .Unscaled()
      .Append(ScaleTo(icon, 1.25f, kRises).Ease(Ease::OutBack))
      .Append(MoveTo(icon, to, kFlies).Ease(Ease::InQuad))
      .Join(ScaleTo(icon, 0.4f, kFlies).Ease(Ease::InQuad))
      .Call([flown = Ref<Object>(&icon)] {
        // The icon goes in any case, but the hero may have died or gone during the flight, and
        // then nothing shines.
        Destroy(flown.get());
        if (!Hero() || Hero()->GetIsDead()) return;
        GameLogic::PlayEffect("Effect/Battle/Learns", Hero()->GetObject());
        SoundManager::Get().PlayUI(kArrives);
      });
}

}  // namespace

void ChooseSkillProxy::Open(ChooseSkillType type, int level) {
  WindowUI::Show<ChooseSkillProxy>(WindowID_ChooseSkill, {type, level});
}

// --- a reel ---

void ChooseSkillColumnCtrl::Created() { Ad->SetActive(false); }

void ChooseSkillColumnCtrl::Start(std::span<const int> skills, int steps) {
  // A reel may be started again with a new offer; two sequences would move the same icons.
  Stop();
  Image* icons[] = {Icon0.get(), Icon1.get(), Icon2.get()};
  for (size_t i = 0; i < 3; ++i) icons[i]->SetSprite(SpriteManager::GetSkillIconByID(skills[i]));
  // After n steps icon i stands (n + i) % 3 steps below the upper place, and the middle is one
  // step below it, so i is (2n + 1) % 3. Ten steps give 21 % 3 = 0, fifteen give 31 % 3 = 1 and
  // twenty give 41 % 3 = 2: column i stops on its own skill i, on which InitUI relies.
  skill_ = skills[size_t(2 * steps + 1) % 3];  // that stops in the middle
  passed_ = 0;
  Text_Name->SetText(""), Text_Content->SetText("");
  for (Text* words : {Text_Name.get(), Text_Content.get()}) words->SetAlpha(kPassing);
  constexpr float kOver = 0.3f * kStep;
  auto roll = [this](float way) { Roll(way); };
  // The reel swings 54 units too far in 0.03 seconds and comes back in 0.06. That is less than a
  // step, so Roll counts none beyond the last. Stopped is called before the swing, not after it.
  float end = kStep * float(steps), back = kStepTime * kOver / kStep;
  rolling_ = &Sequence::Make(this)
                  .Append(ValueTo(0, end, kStepTime * float(steps), roll).Ease(Ease::Linear))
                  .Call({this, &ChooseSkillColumnCtrl::Stopped})
                  .Append(ValueTo(end, end + kOver, back, roll).Ease(Ease::Linear))
                  .Append(ValueTo(end + kOver, end, 2 * back, roll).Ease(Ease::Linear))
                  .Unscaled();
}

void ChooseSkillColumnCtrl::Stop() {
  if (rolling_) rolling_->Kill();
}

void ChooseSkillColumnCtrl::Roll(float way) {
  Image* icons[] = {Icon0.get(), Icon1.get(), Icon2.get()};
  for (int i = 0; i < 3; ++i) {
    float y = std::fmod(way + kStep * float(i), 3 * kStep);  // below the upper place
    // Below 450 the places run down from 180 through 0, the middle. An icon beyond that enters
    // again from above: 500 becomes -40 and stands 220 over the middle.
    icons[i]->GetObject().GetRect()->SetAnchoredPosition({0, kStep - (y > 2.5f * kStep ? y - 3 * kStep : y)});
  }
  int passed = int(way / kStep);
  // A long frame may pass several steps at once; it ticks once for all of them.
  if (passed <= passed_) return;
  passed_ = passed;
  SoundManager::Get().PlayUI(kTick);
  // These words are drawn at random and do not belong to the icon that rolls by, so they tell
  // nothing about the result.
  if (EntityHero* hero = Hero()) ShowSkill(hero->GetRandomSkill());
}

void ChooseSkillColumnCtrl::Stopped() {
  ShowSkill(skill_);
  for (Text* words : {Text_Name.get(), Text_Content.get()}) words->SetAlpha(1);
  Sequence::Make(this).Append(Pop(*GetObject().Find("Reel"), 1.18f, 1, 0.22f).Ease(Ease::OutBack)).Unscaled();
  SoundManager::Get().PlayUI(kStop);
  OnStop();
}

void ChooseSkillColumnCtrl::OnLanguageChange() {
  // While it rolls, Stopped is still to come and will write the words in the new language.
  if (!rolling_) ShowSkill(skill_);
}

void ChooseSkillColumnCtrl::ShowSkill(int skill) {
  Image_Hem->SetSprite(SpriteManager::GetSkillIconByID(skill));
  Text_Name->SetText(LanguageManager::Get().GetSkillName(skill));
  Text_Content->SetText(LanguageManager::Get().GetSkillContent(skill));
}

// --- the window ---

void ChooseSkillUICtrl::OnInit() {
  for (int i = 0; i < kColumns; ++i) Column(i).Get<ButtonCtrl>()->onClick = [this, i] { Pick(i); };
  // The last one to stop.
  Column2->OnStop = [] { WindowUI::SendNotification(NotifyConst::BATTLE_CHOOSESKILL_ACTION_END); };
  closeButton->onClick = {this, &ChooseSkillUICtrl::CloseWindow};
  changeSkillsButton->onClick = [this] {
    playAd(kOthersForVideo, "playRandonSkill_Button", [this, me = Self<ChooseSkillUICtrl>(), offer = offers_] {
      // The video may end after the window has gone, has closed or has drawn again; then the
      // present offer stays as it is.
      if (!me || !IsOpen() || offer != offers_) return;
      // Draw prefers a kept offer to a new one, so the old one has to be forgotten first.
      LocalSave::BattleIn_ForgetOffer();
      InitUI();
    });
  };
}

void ChooseSkillUICtrl::OnOpen() {
  const auto* given = Arguments<ChooseSkillProxy>();
  type_ = given ? given->type : ChooseSkillProxy::eLevel;
  level_ = given ? given->level : 0;
  met_ = std::exchange(AddLog::Instance()->adGetSkillNpcID, 0) > 0;  // the next choice is free, however this one ends
  // Both holds, on the time and on the stick, last as long as the window is open.
  whileOpen.Keep(GameLogic::HoldTime());
  TipsManager::Clear();  // the last one would stand still over the title
  if (GameLogic::Self()) whileOpen.Keep(GameLogic::Release()->Game().HoldStick());
  Text_CloseButton->GetObject().SetActive(false);
  // Only a skill from somebody met can be refused at once. At the beginning of a run this button
  // appears after CountDown.
  closeButton->GetObject().SetActive(met_);
  changeSkillsButton->GetObject().SetActive(type_ == ChooseSkillProxy::eLevel);
  InitUI();
}

std::vector<int> ChooseSkillUICtrl::Draw() {
  std::vector<int> kept = LocalSave::BattleIn_GetLevelUpSkills();  // the run was left at this choice
  // A kept offer counts only for the type of choice it was drawn for.
  if (!met_ && !kept.empty() && LocalSave::BattleIn_GetLevelUpType() == type_) return kept;
  std::vector<int> skills = type_ == ChooseSkillProxy::eFirst ? Hero()->GetFirstSkill9() : Hero()->GetSkill9();
  // One that costs a video is not kept: it would be free when the run is taken up again.
  if (!met_) LocalSave::BattleIn_UpdateLevelUpSkills(type_, skills);
  return skills;
}

void ChooseSkillUICtrl::InitUI() {
  ++offers_;
  AddLog& shared = *AddLog::Instance();
  // This makes Take note which columns are gone, and Chosen keep the window open for the others.
  shared.isFirst = type_ == ChooseSkillProxy::eFirst && !met_;
  shared.GetFisetSkillIndex.clear();
  std::vector<int> skills = Hero() ? Draw() : std::vector<int>();
  if (skills.empty()) {  // nothing is left to learn
    if (!met_) LocalSave::BattleIn_UpdateLevelUpSkills(type_, std::nullopt);
    // InitUI may have been called from OnOpen, so the closing is left to the timeline.
    Timeline().Call([this] { CloseWindow(); });
    return;
  }
  // The first, the fifth and the ninth are offered. Fewer than nine: the first three are, the rest only rolls by.
  size_t count = skills.size();
  for (size_t i = 0; i < kColumns; ++i) {
    std::vector<int> reel(3);
    // With nine skills column 1 rolls 3, 4 and 5 and stops on its middle one, 4.
    for (size_t j = 0; j < 3; ++j) reel[j] = skills[(3 * i + j) % count];
    // With four skills column 1 would otherwise stop on 4 % 4 = 0, the skill that column 0 offers
    // already.
    if (count < 9) reel[i] = skills[i % count];
    // With two skills the third column gets 0 and is hidden below.
    offer_[i] = i < count ? reel[i] : 0;
    ChooseSkillColumnCtrl& column = Column(int(i));
    column.GetObject().SetActive(offer_[i] > 0);
    column.Ad->SetActive(met_);
    // Ten, fifteen and twenty steps take 1, 1.5 and 2 seconds, so the reels stop from left to
    // right.
    column.Start(reel, 10 + 5 * int(i));
  }
  cantclickObj->SetActive(true);
}

void ChooseSkillUICtrl::OnLanguageChange() {
  auto& texts = LanguageManager::Get();
  EntityHero* hero = Hero();
  bool first = type_ != ChooseSkillProxy::eLevel;
  int level = level_ > 0 ? level_ : hero ? hero->m_EntityData->Level : 1;
  bool highest = hero && level >= hero->m_EntityData->MaxLevel;
  // The level is named only at a level-up below the highest level that nobody met has brought.
  Text_Level->SetText(first || (met_ && !highest) ? texts.GetLanguageByTID("LevelUpSkill_初始")
                      : highest                   ? texts.GetLanguageByTID("LevelUpSkill_MaxLevel")
                                                  : texts.GetLanguageByTID("LevelUpSkill_升到了", level));
  Text_Content->SetText(first ? "" : texts.GetLanguageByTID("LevelUpSkill_选择"));
  for (int i = 0; i < kColumns; ++i) Column(i).OnLanguageChange();
}

void ChooseSkillUICtrl::Pick(int column) {
  AddLog& shared = *AddLog::Instance();
  if (!IsOpen() || !Column(column).Active()) return;
  int skill = offer_[column];
  // The list of taken columns is filled only at the beginning of a run, so a level-up is free
  // here, and so is the first pick of a run. The later picks go on to the video.
  if (!met_ && shared.GetFisetSkillIndex.empty()) return Take(column, skill);
  // Column and skill are remembered from the tap, because offer_ may hold another draw when the
  // video ends.
  playAd(kPickForVideo, "playADGetSkill9009_button",
         [this, me = Self<ChooseSkillUICtrl>(), column, skill, offer = offers_] {
           if (me && IsOpen() && offer == offers_) return Take(column, skill);
           if (!Hero()) return;
           Learn(*Hero(), skill);  // a window that was left meanwhile pays all the same
           TipsManager::ShowSkill(skill);
         });
}

void ChooseSkillUICtrl::Take(int column, int skill) {
  AddLog& shared = *AddLog::Instance();
  EntityHero* hero = Hero();
  if (!hero) return;
  Learn(*hero, skill);
  FlyToHero(Column(column).Icon1->GetObject(), skill);
  // This has to be noted before the notification goes out: Chosen counts the taken columns to see
  // what is left.
  if (shared.isFirst) shared.GetFisetSkillIndex.push_back(column);
  WindowUI::SendNotification(NotifyConst::BATTLE_CHOOSESKILL_SKILL_CHOOSE, skill);
}

void ChooseSkillUICtrl::OnHandleNotification(const Notification& notification) {
  if (notification == NotifyConst::BATTLE_CHOOSESKILL_ACTION_END) cantclickObj->SetActive(false);
  if (notification == NotifyConst::BATTLE_CHOOSESKILL_SKILL_CHOOSE) Chosen(*notification.Get<int>());
}

void ChooseSkillUICtrl::Chosen(int skill) {
  // The choice is made, so a run taken up again must not meet it once more.
  LocalSave::BattleIn_UpdateLevelUpSkills(0, std::nullopt);
  GameLogic::Self()->AddSkill(skill);
  TipsManager::ShowSkill(skill);
  const std::vector<int>& taken = AddLog::Instance()->GetFisetSkillIndex;
  // Three offers and one taken leave two, and the window stays. If only one skill could be
  // offered, none is left and it closes at once.
  auto left =
      std::count_if(offer_, offer_ + kColumns, [](int offer) { return offer > 0; }) - std::ptrdiff_t(taken.size());
  if (!AddLog::Instance()->isFirst || left <= 0) return CloseWindow();
  for (int i = 0; i < kColumns; ++i) Column(i).Ad->SetActive(true);
  for (int i : taken) Column(i).GetObject().SetActive(false);
  // The later picks are videos; they must not start the count again.
  if (taken.size() == 1) CountDown();
}

// The others cost a video each; who does not want them can go on soon.
void ChooseSkillUICtrl::CountDown() {
  constexpr int kSeconds = 3;
  Text_CloseButton->GetObject().SetActive(true);
  Sequence& sequence = Timeline();
  // The text shows 3, 2 and 1, a second each, and then makes room for the close button.
  for (int left = kSeconds; left > 0; --left) {
    sequence
        .Call([this, left] { Text_CloseButton->SetText(LanguageManager::Get().GetLanguageByTID("倒计时_s", left)); })
        .Wait(1);
  }
  sequence.Call([this] {
    Text_CloseButton->GetObject().SetActive(false);
    closeButton->GetObject().SetActive(true);
  });
}

void ChooseSkillUICtrl::OnClose() {
  // A reel that went on would still tick and announce its stop after the window has closed.
  for (int i = 0; i < kColumns; ++i) Column(i).Stop();
  WindowUI::SendNotification(NotifyConst::BATTLE_CHOOSESKILL_TO_BATTLE_CLOSE);
  // Only a level-up is reported to the rooms; the choices of the other types end without it.
  if (type_ != ChooseSkillProxy::eLevel || !GameLogic::Release()) return;
  if (auto* rooms = GameLogic::Release()->Mode().RoomGenerate()) rooms->EventClose({WindowID_ChooseSkill});
}
