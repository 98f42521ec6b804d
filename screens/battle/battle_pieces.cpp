/*
 * Draws the run's numbers and times what appears around a boss. Bars are fractions of the width
 * measured in Created, so that has to run before a value arrives. Experience comes through a
 * callback on the hero's exp_data, which Init sets and DeInit clears; boss health is handed to
 * UpdateBossHP, and FrameStep lets the strip behind it follow. The boss card holds game time from
 * its appearance until Hide, while its own sequence runs unscaled.
 */
#include "screens/battle/battle_pieces.h"

#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/game_node.h"
#include "core/notify_const.h"
#include "core/run_doors.h"
#include "core/updater.h"
#include "engine/clock.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/numbers.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "media/short_number.h"
#include "media/sound_manager.h"
#include "modes/release_mode_manager.h"
#include "save/add_log.h"
#include "screens/guide/guide_manager.h"
#include "screens/hero/hero_figure.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "ui/facade.h"
#include "ui/grid.h"
#include "ui/window_ui.h"

using engine::Sequence, engine::ToText;
using Vyx::Util::Updater;

namespace {

constexpr float kUntilBoss = 1;  // seconds from its coming to what is shown of it

// What has just been learned waits as the fight does.
void ShowTips(bool show) {
  if (GameNode::m_Tips) GameNode::m_Tips->SetActive(show);
}

// How much smaller a body has to be to stand in its picture; some are wide, or hold a long sword.
float FitsCard(engine::Object& figure, const engine::Object& body) {
  constexpr float kWide = 1.06f, kHigh = 1.72f;  // to each side and above its feet, with room to move
  // Starting from the limits keeps the result at 1 or below, so a small body is not enlarged. One
  // that reaches 2.12 to a side gives 1.06 / 2.12 = 0.5.
  engine::Vec3 most{kWide, kHigh, 0};
  const engine::Mat4 toFigure = figure.World().Inverse();
  for (const engine::MeshRenderer* part : body.GetAllBelow<engine::MeshRenderer>()) {
    // Climbs towards body and stops early at a switched-off object, so hidden parts do not shrink
    // the figure.
    const engine::Object* shown = &part->GetObject();
    while (shown != &body && shown->ActiveSelf()) shown = shown->Parent();
    if (!part->model || shown != &body) continue;
    const engine::Mat4 place = toFigure * part->GetObject().World();
    for (const auto& corner : part->model->corners) {
      engine::Vec3 at = place.Point(corner.position);
      most = {std::max(most.x, std::abs(at.x)), std::max(most.y, at.y), 0};
    }
  }
  return std::min(kWide / most.x, kHigh / most.y);
}

void SetWidth(engine::RectTransform& rect, float width) { rect.SetSize({width, rect.Size().y}); }

}  // namespace

// --- experience ---

void BattleExpCtrl::Init() {
  running_.End();
  // Neither FrameStep's -2 nor a room number from 0 up, so the next frame writes the room text
  // again.
  room_ = -1;
  level_ = 0;
  SetProgress(0);
  Text_Level->SetText("");
  running_.Kill(Sequence::Make(this).Wait(0.5f).Call([this] {
    if (EntityBase* hero = GameLogic::Self()) Draw(hero->m_EntityData->exp_data.Shown());  // a run may go on
  }));
  ExpUP();
}
void BattleExpCtrl::DeInit() {
  running_.End();
  if (EntityBase* hero = GameLogic::Self(); hero && hero->m_EntityData) hero->m_EntityData->exp_data.SetUpdate({});
}

void BattleExpCtrl::SetLevel(int level) {
  level_ = level;
  EntityBase* hero = GameLogic::Self();
  if (hero && hero->m_EntityData && level == hero->m_EntityData->MaxLevel) return Text_Level->Set("Max_Level");
  Text_Level->SetText(ToText(level));
}
void BattleExpCtrl::SetProgress(float part) { SetWidth(*Exp_FG, width_ * std::clamp(part, 0.f, 1.f)); }

void BattleExpCtrl::ExpUP() {
  EntityBase* hero = GameLogic::Self();
  if (hero && hero->m_EntityData) hero->m_EntityData->exp_data.SetUpdate({this, &BattleExpCtrl::Follow});
}
void BattleExpCtrl::Draw(const ProgressAniManager::ProgressTransfer& now) {
  SetLevel(now.currentlevel);
  const EntityBase* hero = GameLogic::Self();
  const bool highest = hero && hero->m_EntityData && now.currentlevel >= hero->m_EntityData->MaxLevel;
  SetProgress(highest ? 1 : now.percent());
}
void BattleExpCtrl::Follow(const ProgressAniManager::ProgressTransfer& now) {
  Draw(now);
  if (auto* rect = GetObject().GetRect()) {  // it trembles as it fills
    auto& chance = engine::Sequences::Get().random;
    auto side = [&] { return chance.Int(0, 2) ? 2.f : -2.f; };
    rect->SetAnchoredPosition(now.isend ? engine::Vec2{} : engine::Vec2{side(), side()});
  }
  // Comes after Draw, so a listener that asks Level() finds the new level.
  if (now.islevelup) WindowUI::SendNotification(NotifyConst::BATTLE_LEVEL_UP);
}

void BattleExpCtrl::FrameStep() {
  auto& run = BattleModuleData::Get();
  bool over = AddLog::Instance() && AddLog::Instance()->disper;  // the result tells it
  // With -2 no rooms are counted: the text goes blank and the door is hidden. Otherwise room 3 of
  // 10 reads "3 / 10".
  int room = GameLogic::Challenge() || over ? -2 : run.GetCurrentRoomID();
  if (std::exchange(room_, room) == room) return;
  auto* rooms = GameLogic::Release() ? GameLogic::Release()->Mode().RoomGenerate() : nullptr;
  int all = rooms ? rooms->GetMaxRoomID() : 0;
  const bool counted = room >= 0 && all > 0;
  Text_ReachLevel->SetText(counted ? ToText(room) + " / " + ToText(all) : " ");
  Door->SetActive(counted);
}

// --- bosses ---

void BattleBossHPCtrl::ShowBossWarning() {
  // A warning still under way would switch this one off too early. Counted from here, it appears
  // after 1 s and goes after 4.
  HideBossWarning();
  warning_ = &Sequence::Make(this)
                  .Unscaled()
                  .Wait(kUntilBoss)
                  .Call([this] {
                    SoundManager::Get().PlayBattleUI("BossWarning");
                    Ani_BossWarning->SetActive(true);
                  })
                  .Wait(3)
                  .Call([this] { Ani_BossWarning->SetActive(false); });
}
void BattleBossHPCtrl::HideBossWarning() {
  if (warning_) warning_->Kill();
  Ani_BossWarning->SetActive(false);
}

// What it does is said as the fight begins, and is out of the way when it gets hot.
void BattleBossHPCtrl::Show(bool show) {
  constexpr float kRead = 5, kFade = 0.5f;
  // A repeated Show(true) must not start the five seconds of reading again.
  if (IsShow() == show) return;
  child->SetActive(show);
  if (hint_) hint_->Kill();
  Hint->alpha = 1;
  if (show) hint_ = &Sequence::Make(this).Wait(kRead).Append(AlphaTo(*Hint, 0, kFade));
}

void BattleBossHPCtrl::SetAlpha(float alpha) {
  if (auto* group = child->Get<engine::CanvasGroup>()) group->alpha = alpha;
}

void BattleBossHPCtrl::UpdateBossHP(float fraction) {
  if (fraction <= 0) return Show(false);
  auto& run = BattleModuleData::Get();
  auto* row = Tables().Soldier_soldier().GetBeanById(run.BossID);
  if (row) Text_BossName->Set(row->Notes), Text_BossSkill->Set(row->SkillInfo);
  Hint->GetObject().SetActive(row && !row->SkillInfo.empty());
  bool tells = !GuideManager::Get().GetNeedGuide();
  constexpr float kUpper = 17;  // of two lines
  Text_BossName->GetObject().GetRect()->SetAnchoredPosition({0, tells ? kUpper : 0});
  Text_BossHp->SetText(tells ? ShortNumber(run.GetBossCurrentHP()) + "/" + ShortNumber(run.GetBossMaxHP()) : "");
  // Asked before the bar changes: a strip no longer than the bar has caught up, so a new wait
  // begins. While it still trails, further blows leave the wait alone, and a quick series is shown
  // as one loss.
  if (BossHP_FGReduce->Size().x <= BossHP_FG->Size().x) wait_ = 0.2f;  // the first of a series of blows
  SetWidth(*BossHP_FG, width_ * fraction);
  // Healing takes the strip along, so it does not end up shorter than the bar.
  if (BossHP_FGReduce->Size().x < width_ * fraction) SetWidth(*BossHP_FGReduce, width_ * fraction);
}

void BattleBossHPCtrl::FrameStep() {
  constexpr float kSpeed = 70;
  float wanted = BossHP_FG->Size().x, now = BossHP_FGReduce->Size().x;
  // The wait runs down only while the strip is longer. From 300 to a bar of 180 it stands for 0.2
  // s, then needs 120 / 70, about 1.7 s.
  if (now <= wanted || (wait_ -= Updater::delta()) > 0) return;
  SetWidth(*BossHP_FGReduce, std::max(wanted, now - kSpeed * Updater::delta()));
}

// --- the card ---

void BossInfo::Created() {
  BossInfoPanel->SetActive(false);
  // The start text serves as the sign of readiness: Show turns it off, and on again half a second
  // after the card appears, so an early press does nothing. Hide goes first, so onStart runs with
  // the card's hold on time released.
  StartChallengeBoss->onClick = [this] {
    if (tipStartText->ActiveSelf()) Hide(), onStart();
  };
}

// Its own body stands on the card, whatever it wears.
void BossInfo::Init(int bossid) {
  if (std::exchange(showBossId_, bossid) == bossid) return;
  engine::DestroyChildren(*figure);
  auto* row = Tables().Character_Char().GetBeanById(bossid);
  auto body = row ? engine::Resources::Get().Load<engine::Template>("Game/Models/" + row->ModelID) : nullptr;
  if (body) {
    engine::Object& made = MakeFigure(*body, *figure, row->TextureID);
    const float fits = FitsCard(*figure, made);
    // Multiplied, because the corners were measured with the scale the body already has: 2 with a
    // fit of 0.5 becomes 1.
    made.SetLocalScale(made.LocalScale() * fits);
  }
  auto* drops = Tables().Soldier_soldier().GetBeanById(bossid);
  Text_Name->Set(drops ? drops->Notes : "");
  Text_Des->Set(ToText(bossid) + "info");
}

// The card comes after 1 s and can be answered at 1.5 s. IsShow is true from this call on, as
// coming_ is set at once.
void BossInfo::Show(int bossid) {
  constexpr float kUntilReady = 0.5f;
  tipStartText->SetActive(false);
  auto& button = StartChallengeBoss->GetObject().GetOrAdd<engine::CanvasGroup>();
  button.alpha = 0;
  coming_ = &Sequence::Make(this)
                 .Unscaled()
                 .Wait(kUntilBoss)
                 .Call([this, bossid] {
                   Init(bossid);
                   BossInfoPanel->SetActive(true);
                   time_ = GameLogic::HoldTime();  // nobody fights, and nobody is hurt meanwhile
                   ShowTips(false);
                 })
                 .Wait(kUntilReady)
                 .Call([this, &button] { tipStartText->SetActive(true), button.alpha = 1; })
                 .Append(Pop(StartChallengeBoss->GetObject(), 0.5f, 1, 0.2f).Ease(engine::Ease::OutBack));
}
void BossInfo::Hide() {
  // Needed before the card is there, too: the pending step would otherwise open it and hold time
  // after all.
  if (coming_) coming_->Kill();
  ShowTips(true);
  BossInfoPanel->SetActive(false);
  time_.reset();
}

// --- waves ---

void BattleLevelWaveCtrl::SetInfo(const BattleLevelWaveData& data) {
  mData = data;
  starttime_ = Updater::AliveTime();
  shown_ = -1;
  child->SetActive(data.showui);
  FrameStep();
}

void BattleLevelWaveCtrl::FrameStep() {
  if (!mData.showui) return;
  // Rounded up, so 7.2 s left reads 8. Below 0 is reached a full second after the count shows 0:
  // with a lasttime of 8 the next wave comes at 9 s.
  int left = int(std::ceil(float(mData.lasttime) - (Updater::AliveTime() - starttime_)));
  if (left < 0) {
    ++mData.currentwave;
    // Of 3 waves, 1 becomes 2 and the count starts anew; 2 becomes 3, which is not below maxwave,
    // so the display hides as the last one begins.
    mData.showui = mData.currentwave < mData.maxwave;
    return SetInfo(BattleLevelWaveData(mData));
  }
  if (std::exchange(shown_, left) == left) return;
  auto& texts = LanguageManager::Get();
  Text_Wave->SetText(texts.GetLanguageByTID("battle_level_wave") + ":" + ToText(mData.currentwave) + "/" +
                     ToText(mData.maxwave) + "     " + texts.GetLanguageByTID("battle_level_nexttime") + ":" +
                     texts.GetSecond(left));
}
