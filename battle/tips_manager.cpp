/*
 * Shows banners one after the other. Show counts each tip and either puts it on the screen or
 * caches it; the banner's own TipsCtrl measures its time and calls CanShowNext, which lowers the
 * count and brings up the oldest tip waiting. Count and cache are kept in a Queue component on the
 * m_Tips node.
 */
#include "battle/tips_manager.h"

#include <deque>

#include "battle/game_logic.h"
#include "core/game_node.h"
#include "core/game_tools.h"
#include "core/updater.h"
#include "media/language_manager.h"
#include "media/sound_manager.h"

namespace {

struct TipsData {
  std::string value1, value2;
};
// What waits hangs at the place where the banners are seen, and ends with it.
struct Queue : engine::Component {
  int tipsCount = 0;
  std::deque<TipsData> mCacheList;
  void Fields(engine::Fields&) {}
};
Queue& Waiting() {
  engine::Object& place = *GameNode::m_Tips;
  Queue* queue = place.Get<Queue>();
  return queue ? *queue : place.Add<Queue>();
}

void ShowMust(const TipsData& tip) {
  engine::Object* banner = GameLogic::EffectGet("Game/UI/TipsOne");
  if (!banner) return;
  GameTools::SetParentNormal(*banner, *GameNode::m_Tips);
  banner->Get<TipsCtrl>()->Init(tip.value1, tip.value2);
}
void CanShowNext() {
  Queue& queue = Waiting();
  // The count must not fall below 0: at -1 the next two calls of Show would both put up a banner
  // at once.
  if (queue.tipsCount < 1) return;
  --queue.tipsCount;
  if (queue.mCacheList.empty()) return;
  TipsData next = std::move(queue.mCacheList.front());
  queue.mCacheList.pop_front();
  ShowMust(next);
}

}  // namespace

void TipsManager::Show(std::string_view value1, std::string_view value2) {
  if (!GameNode::m_Tips) return;
  Queue& queue = Waiting();
  TipsData tip{std::string(value1), std::string(value2)};
  // The test sees the count before it is raised: the first tip finds 0 and is shown, a second
  // finds 1 and waits.
  if (queue.tipsCount++ > 0) return queue.mCacheList.push_back(std::move(tip));
  ShowMust(tip);
}
void TipsManager::ShowSkill(int skillId) {
  auto& texts = LanguageManager::Get();
  Show(texts.GetSkillName(skillId), texts.GetSkillContent(skillId));
}
int TipsManager::TipsCount() { return GameNode::m_Tips ? Waiting().tipsCount : 0; }
void TipsManager::Clear() {
  if (!GameNode::m_Tips.Existing()) return;
  engine::DestroyChildren(*GameNode::m_Tips);
  // The queue is a component of the node itself and not one of its children, so it outlasts the
  // line above and has to be emptied by hand.
  Queue& queue = Waiting();
  queue.tipsCount = 0;
  queue.mCacheList.clear();
}

void TipsCtrl::Init(std::string_view value1, std::string_view value2) {
  constexpr int kSound = 1000007;
  constexpr float kOverOther = 25;
  text1->SetText(value1);
  text2->SetText(value2);
  text1->GetObject().GetRect()->SetAnchoredPosition({0, value2.empty() ? 0.f : kOverOther});
  // Banners come from the effects' pool and go back to it, so the time and both flags may still
  // hold values of an earlier showing.
  time_ = 0;
  bPlayMiss_ = bCanShowNext_ = false;
  ani->Play("TipsOne");
  SoundManager::Get().PlayUI(kSound);
}

void TipsCtrl::FrameStep() {
  constexpr float kFades = 3, kNext = 3.2f, kGone = 3.5f;
  time_ += Vyx::Util::Updater::delta();
  // The time stays past each mark, so the exchanged flags let a step run just once. The next
  // banner is called at 3.2 seconds, 0.3 before this one goes back to the pool, while it fades.
  if (time_ >= kFades && !std::exchange(bPlayMiss_, true)) ani->Play("TipsOne_Miss");
  if (time_ >= kNext && !std::exchange(bCanShowNext_, true)) CanShowNext();
  if (time_ >= kGone) GameLogic::EffectCache(&GetObject());
}
