/*
 * Plays the progress of a run as a hero running along a bar. Walk turns the layer into a share of
 * the chapter's rooms, resets the bar and starts a single animation; FieldsChanged keeps the
 * walker at the bar's end. A finished chapter swaps the guard for the prize.
 */
#include "screens/battle/run_road.h"

#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "core/text.h"
#include "engine/template.h"
#include "engine/ui/rect_transform.h"
#include "tables/chapters.h"
#include "tables/registry.h"
#include "ui/grid.h"

using namespace engine;

void RunRoad::Walk() {
  const BattleModuleData& run = BattleModuleData::Get();
  Walk(run.Level_CurrentStage(), run.GetLayer());
}

void RunRoad::Walk(int stage, int layer) {
  constexpr float kWholeWay = 1.6f, kAtLeast = 0.3f;  // seconds
  bool chapter = BattleModuleData::Get().GetMode() == GameMode::eLevel && !GameLogic::Challenge();
  GetObject().SetActive(chapter);
  if (!chapter) return;
  int rooms = Tables().Stage_Level_stagechapter().GetCurrentMaxLevel(stage);
  // At least one room, against dividing by zero. Layer 5 of 20 gives 0.25; reaching or passing the
  // last room gives exactly 1, which won relies on.
  float part = std::clamp(float(layer) / float(std::max(rooms, 1)), 0.f, 1.f);
  bool won = part == 1;
  DestroyChildren(*Guard);
  MakeFrom(Vyx::Util::Utils::FormatString("Menu/Guard{0:D2}", stage), Guard.get());
  Guard->SetActive(true), Prize->SetActive(false);
  SetValue(0);
  FieldsChanged();
  Hero->Play("Run");
  if (walk_) walk_->Kill();
  // Unscaled, so it runs even while the game's time stands still. A quarter of the way takes 0.4
  // seconds, a tenth the minimum of 0.3.
  walk_ = &Sequence::Make(this)
               .Unscaled()
               .Append(PlayPercent(part, std::max(kWholeWay * part, kAtLeast)).Ease(Ease::OutQuad))
               .Call([this, won] {
                 Hero->CrossFade(won ? "Cheer" : ends, 0.15f);
                 Guard->SetActive(!won);
               });
  if (won) walk_->Append(Pop(*Prize, 0.3f, 1, 0.3f).Ease(Ease::OutBack));
}

// The hero stands where the bar ends.
void RunRoad::FieldsChanged() {
  ProgressCtrl::FieldsChanged();
  if (!Walker) return;
  RectTransform& walker = *Walker->GetRect();
  // On a bar 400 wide, 0 puts the walker at -200 and 0.25 at -100.
  walker.SetAnchoredPosition({GetObject().GetRect()->Size().x * (Value() - 0.5f), walker.AnchoredPosition().y});
}
