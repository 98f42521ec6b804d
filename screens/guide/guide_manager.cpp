/*
 * Guides a new player in two ways: hints on the floor during the first battle run, and menu tours,
 * which are forwarded to the parts in parts_. bBattleNeedGuide gates the hints; CheckFirstRun and
 * FirstRunLearned clear it, and Forget sets it back from leads. Which bosses were already
 * introduced is remembered apart from that, for one room at a time.
 */
#include "screens/guide/guide_manager.h"

#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/debugger.h"
#include "core/player_prefs.h"
#include "core/text.h"
#include "engine/graphics/scene_text.h"
#include "engine/template.h"
#include "media/language_manager.h"
#include "modes/release_mode_manager.h"
#include "save/add_log.h"
#include "save/extra.h"
#include "save/purse.h"
#include "ui/ui_resource_creator.h"

using Vyx::Util::Utils::FormatString;

void GuideManager::Init() {
  CheckFirstRun();
  for (GuideUIBase* part : parts_) part->Init();
  LocalSave::CheckCardGuide();
}

void GuideManager::Forget() {
  bBattleNeedGuide = leads;
  for (GuideUIBase* part : parts_) part->Forget();
}

void GuideManager::DeInit() {
  RemoveLastGuide();
  for (GuideUIBase* part : parts_) part->DeInit();
}

// --- the menu ---

void GuideManager::StartGuide(Tour tour) {
  parts_[tour]->StartGuide();
  if (tour == Equipment) LocalSave::CheckCardGuide();  // its gold may have come first
}

// Without leads the answer is false. While a tour is guiding, only that one is asked; otherwise
// the first that begins ends the chain, so one call cannot start two.
bool GuideManager::CheckGuide() {
  auto speaks = std::ranges::find_if(parts_, &GuideUIBase::IsGuiding);
  if (!leads || speaks != std::end(parts_)) return leads && (*speaks)->CheckGuide();
  return mEquip.CheckGuide() || mCard.CheckGuide() || mChallenge.CheckGuide() || mChangeZorvik.CheckGuide();
}

bool GuideManager::Guides() const { return std::ranges::any_of(parts_, &GuideUIBase::IsGuiding); }

engine::Object* GuideManager::PointsAt() const {
  for (GuideUIBase* part : parts_) {
    if (auto* target = part->PointsAt()) return &target->GetObject();
  }
  return nullptr;
}

// --- the first run ---

// What is owned says nothing: a first run that was lost brings gold and gear, too.
void GuideManager::CheckFirstRun() {
  // Returning here keeps the saved process from being written again. A player found to know the
  // game gets 2, while FirstRunLearned writes 1.
  if (!bBattleNeedGuide) return;
  if (!LocalSave::KnowsHowToPlay() && !PlayerPrefsEncrypt::GetBool("guide_battle", false)) return;
  bBattleNeedGuide = false;
  LocalSave::SaveExtra().SetGuideBattleProcess(2);
}

bool GuideManager::GetNeedGuide() const {
  return bBattleNeedGuide && !GameLogic::Challenge() && BattleModuleData::Get().GetMode() == GameMode::eLevel;
}

void GuideManager::FirstRunLearned() {
  bBattleNeedGuide = false;
  LocalSave::SaveExtra().SetGuideBattleProcess(1);
}

void GuideManager::ShowHint(engine::Object* on) {
  if (hint_ && hint_->Parent() == on) return;
  if (hint_) engine::Destroy(hint_.get());
  hint_ = on ? &UIResourceCreator::Get(UIResourceCreator::kGuideNoMask, on) : nullptr;
}

void GuideManager::GuideBattleNext() {
  constexpr int kHints = 3;
  if (!GetNeedGuide()) return;
  RemoveLastGuide();
  // Room 0 gives step 1, so rooms 0 to 2 load Guide1 to Guide3. In room 3 the step is 4: it is
  // still logged and the old hint removed, but nothing new is made.
  const int step = BattleModuleData::Get().GetCurrentRoomID() + 1;  // also when it begins anew
  Debugger::LogError(FormatString("guideStep+++{0}", step));
  if (AddLog* log = AddLog::Instance()) log->talkAction(step);
  RoomGenerateBase* rooms = GameLogic::Release() ? GameLogic::Release()->Mode().RoomGenerate() : nullptr;
  if (step > kHints || !rooms) return;
  currentobj_ = GetGuideObj(step);
  if (currentobj_) rooms->AddGuildToMap(*currentobj_);
}

void GuideManager::RemoveLastGuide() {
  if (currentobj_) engine::Destroy(currentobj_.get());
  currentobj_ = nullptr;
}

// Null when the template cannot be made. A missing text object is tolerated, and the hint is then
// returned without words set.
engine::Object* GuideManager::GetGuideObj(int index) const {
  engine::Object* made = engine::MakeFrom(FormatString("Game/Map/Guide/Guide{0}", index));
  engine::Object* text = made ? made->Find("text_content") : nullptr;
  auto* words = text ? text->Get<engine::SceneText>() : nullptr;
  if (words) words->SetText(LanguageManager::Get().GetLanguageByTID(FormatString("新手引导_{0}", index)));
  return made;
}

// --- bosses ---

// Without a display nobody could present it, and the fight would never begin.
void GuideManager::ShowBossInfo(int boss) {
  int room = BattleModuleData::Get().GetCurrentRoomID();
  // Another room than last time empties the set, so the same boss can be presented there again.
  if (std::exchange(room_, room) != room) introduced_.clear();
  AddLog* log = AddLog::Instance();
  // The insert stands last on purpose: a boss that nobody could present must not be marked as
  // introduced. A second call for the same boss in this room stops here.
  if (!log || !log->talkAction || !introduced_.insert(boss).second) return;
  bBattleShowBossInfo_ = true;
  showBossId = boss;
}
