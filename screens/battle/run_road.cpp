#include "screens/battle/run_road.h"

#include "core/text.h"
#include "engine/template.h"
#include "engine/ui/rect_transform.h"
#include "ui/grid.h"

using namespace engine;

void RunRoad::Walk(int chapter, float part) {
  constexpr float kWholeWay = 1.6f, kAtLeast = 0.3f;
  bool won = part >= 1;
  DestroyChildren(*Guard);
  MakeFrom(Vyx::Util::Utils::FormatString("Menu/Guard{0:D2}", chapter), Guard.get());
  Guard->SetActive(true), Prize->SetActive(false);
  SetValue(0);
  FieldsChanged();
  Hero->Play("Run");
  if (walk_) walk_->Kill();
  walk_ = &Sequence::Make(this)
               .Unscaled()
               .Append(PlayPercent(part, std::max(kWholeWay * part, kAtLeast)).Ease(Ease::OutQuad))
               .Call([this, won] {
                 Hero->CrossFade("Idle", 0.15f);
                 Guard->SetActive(!won), Prize->SetActive(won);
               });
  if (won) walk_->Append(Pop(*Prize, 0.3f, 1, 0.3f).Ease(Ease::OutBack));
}

// The hero stands where the bar ends.
void RunRoad::FieldsChanged() {
  ProgressCtrl::FieldsChanged();
  if (Walker) Walker->GetRect()->SetAnchoredPosition({GetObject().GetRect()->Size().x * (Value() - 0.5f), Walker->GetRect()->AnchoredPosition().y});
}
