#include "screens/battle/battle_talk.h"

#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/heading.h"
#include "core/layout_size.h"
#include "core/updater.h"
#include "engine/numbers.h"
#include "engine/ui/rect_transform.h"
#include "media/sound_manager.h"
#include "media/sprite_manager.h"
#include "save/add_log.h"
#include "screens/guide/guide_manager.h"
#include "skills/change_energy_manager.h"
#include "tables/registry.h"
#include "ui/window_ui.h"

using Music = SoundManager::BackgroundMusicType;

namespace {

constexpr int kLastTalk = 11, kBossLine = 1;  // the one over the last boss, and the line before its fight

void PlayMusic(Music music) { SoundManager::Get().PlayBackgroundMusic(music); }
bool NobodyLeft() { return GameLogic::Release() && GameLogic::Release()->Entity().GetActiveEntityCount() == 0; }

}  // namespace

void talk::Init(int id, const std::string& icon, const std::string& name, const std::string& /*content*/) {
  Image_Icon->SetSprite(SpriteManager::GetHeroIcon(icon));
  Text_Name->Set(name);
  Text_Content->Set("Talk_" + engine::ToText(id));
}

void BattleTalkCtrl::Created() {
  talkGameobject->SetActive(false);
  ButtonCtrl_TalkNext->onClick = {this, &BattleTalkCtrl::Next};
  Clear();
}

// The tutorial talks to the display that is seen.
void BattleTalkCtrl::Activated() {
  if (AddLog* log = AddLog::Instance()) log->talkAction = {this, &BattleTalkCtrl::UpdateTalk};
}

void BattleTalkCtrl::Clear() {
  guideTalk_ = nullptr;
  talkId_ = currenttalkIndex_ = 0;
  hurt_ = PopEndGuide_ = knows_ = false;
  time_.reset();
  StartTalkPanel->SetActive(false);
}

bool BattleTalkCtrl::CalledOut() const {
  return currenttalkIndex_ >= kBeforeTheFight && !NobodyLeft() && Line() != kChangeLine && Line() != kSkillLine;
}

// When a fight begins, the camera is still on its way to the boss.
bool BattleTalkCtrl::CoversFace() const {
  constexpr float kForEach = 23;  // on the screen, for each 1 of where the bar stands
  if (!GameLogic::Release()) return false;
  const engine::Rect box = currentShowtalk_->GetRect()->WorldRect();
  const auto& enemies = GameLogic::Release()->Entity().GetEntities();
  return std::any_of(enemies.begin(), enemies.end(), [&](auto& one) {
    if (!one || one->GetIsDead() || !one->m_Body || !one->m_Body->HPMask) return false;
    engine::Vec3 feet = Vyx::Util::Utils::World2Screen(one->position());
    float head = feet.y + one->m_Body->HPMask->LocalPosition().y * kForEach * GameLogic::OverheadScale();
    return feet.x > box.x && feet.x < box.x + box.width && head > box.y && feet.y < box.y + box.height;
  });
}

// --- lines ---

void BattleTalkCtrl::UpdateTalk(int id) {
  talkId_ = id;
  const auto& guide = GuideManager::Get();
  if (guide.NeedShowBossInfo() || !guide.GetNeedGuide()) return;
  auto* row = Tables().Guide_Talk().GetBeanById(id);
  if (!row || row->Content.empty()) return;
  guideTalk_ = row;
  currenttalkIndex_ = 0;
  fallen_ = 0;
  hurt_ = PopEndGuide_ = false;
  PlayMusic(Music::ePlot);
  Show();
}

void BattleTalkCtrl::Show() {
  engine::Destroy(std::exchange(currentShowtalk_, nullptr).get());
  currentShowtalk_ = &engine::Clone(*talkGameobject, talkGameobject->Parent());
  currentShowtalk_->SetActive(true);
  auto* row = Tables().Talk_Content().GetBeanById(guideTalk_->Content[size_t(currenttalkIndex_)]);
  if (row) currentShowtalk_->Get<talk>()->Init(row->ID, row->Icon, row->Name, row->Content);
  if (TeachesChange()) ChangeEnergyManager::Get().AddEnergy(battle::Transformation::FULL);
  knows_ |= TeachesChange();
  if (CalledOut()) {
    time_.reset();
    PlayMusic(Music::eBattle);
  }
  read_ = waits_ = 0;
  StartTalkPanel->SetActive(true);
  Point();
}

void BattleTalkCtrl::Next() {
  if (!guideTalk_) return;
  bool fights = talkId_ == kLastTalk && currenttalkIndex_ == kBossLine && !PopEndGuide_;
  if (!fights && ++currenttalkIndex_ < int(guideTalk_->Content.size())) return Show();
  if (!fights) guideTalk_ = nullptr;
  Act();
  PlayMusic(Music::eBattle);
}

// It is time for the other form, whatever was still to be said before.
void BattleTalkCtrl::Teach() {
  const auto& lines = guideTalk_->Content;
  currenttalkIndex_ = int(std::find(lines.begin(), lines.end(), kChangeLine) - lines.begin()) - 1;
  Next();
}

void BattleTalkCtrl::Act() {
  if (!StartTalkPanel->ActiveSelf()) return;
  StartTalkPanel->SetActive(false);
  time_.reset();
}

// --- while it lasts ---

void BattleTalkCtrl::FrameStep() {
  if (!guideTalk_) return;
  // A level-up that was earned in the room before is chosen first.
  constexpr float kLongest = 1;
  bool waits = currentShowtalk_ && CalledOut() && waits_ < kLongest && CoversFace();
  waits_ = waits ? waits_ + Vyx::Util::Updater::delta() : kLongest;
  if (currentShowtalk_) currentShowtalk_->SetActive(!waits && !WindowUI::IsWindowOpened(WindowID_ChooseSkill));
  HoldFight();
  if (!guideTalk_ || !GameLogic::Release()) return;
  EntityBase* hero = GameLogic::Self();
  const auto& enemies = GameLogic::Release()->Entity().GetEntities();
  if (talkId_ == kTeaches && hero) {
    constexpr float kLow = 0.3f, kMost = 0.7f, kHalf = 0.5f;
    bool hurt = !hurt_ && hero->m_EntityData->GetHPPercent() <= kLow;
    float left = enemies.empty() || !enemies.front() ? 0 : enemies.front()->m_EntityData->GetHPPercent();
    if (currenttalkIndex_ >= kBeforeTheFight && !knows_ && (hurt || left <= kMost)) return Teach();
    hurt_ |= hurt;
    if (left > 0 && (hurt || (TeachesChange() && left <= kHalf))) return Next();
  }
  bool last = talkId_ == kLastTalk && currenttalkIndex_ == kBossLine;
  if ((!last && Line() != kSkillLine) || !NobodyLeft()) return;
  constexpr float kFalls = 1.2f;  // nobody talks while a boss falls
  if (GameLogic::Paused() || (fallen_ += Vyx::Util::Updater::delta()) < kFalls) return;
  PopEndGuide_ |= last;
  PlayMusic(Music::ePlot);
  time_ = GameLogic::HoldTime();
  Next();
}

// The fight stands still a moment after the words have come, once the hero has its feet on the floor.
void BattleTalkCtrl::HoldFight() {
  constexpr float kMoment = 0.2f, kHeard = 3.3f;  // whether it waited for a face, too: screens differ in that
  if (!StartTalkPanel->ActiveSelf()) return;
  Point();
  if (!GameLogic::Release() || GameLogic::Release()->Game().roomState != RoomState::Runing || GameLogic::Paused())
    return;
  read_ += Vyx::Util::Updater::delta();
  if (CalledOut()) return read_ < kHeard ? void() : Next();
  if (read_ < kMoment) return;
  read_ = 0;
  time_ = GameLogic::HoldTime();
}

// A touch anywhere goes on, unless a button is to be tried. While that cannot be used, a touch goes on all the same.
void BattleTalkCtrl::Point() {
  auto& energy = ChangeEnergyManager::Get();
  bool form = TeachesChange() && energy.CanChange();
  bool skill = Line() == kSkillLine && energy.IsChangeState() && energy.CanUseSuperSkill(), called = CalledOut();
  if (currentShowtalk_) {  // out of their way, and out of that of the thumb
    constexpr float kBelow = 290, kAbove = 700, kFromTop = 222, kSmall = 0.7f;
    constexpr engine::Vec2 kCard{660, 210}, kCalled{600, 150};
    const float over = GetObject().GetRect()->Height() - kFromTop;
    currentShowtalk_->GetRect()->SetAnchoredPosition({0, called ? over : form || skill ? kAbove : kBelow});
    currentShowtalk_->GetRect()->SetSize(called ? kCalled : kCard);  // its letters stay as large as all others
    currentShowtalk_->Get<talk>()->Image_Icon->GetObject().SetLocalScale(engine::Vec3{1, 1, 1} * (called ? kSmall : 1));
  }
  changeGuide->SetActive(form);
  changeGuide1->SetActive(skill);
  continuePlotText->SetActive(!form && !skill && !called);
  auto* shade = ButtonCtrl_TalkNext->Get<engine::Graphic>();
  shade->touches = !form && !skill && !called;
  shade->SetAlpha(called ? 0 : shade->touches ? 0.4f : 0.15f);
}
