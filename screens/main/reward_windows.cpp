/*
 * Lays rewards out as cells in a centred grid and animates them in, or leads through them one
 * window at a time before a summary. Cells are kept between openings and filled again, so each
 * layout first hides what the last one left. In the one-by-one window a copied list and an index
 * drive everything: when a reward's own window closes, the index moves on and the next is asked
 * for, until the list is through and the summary takes over.
 */
#include "screens/main/reward_windows.h"

#include "engine/sequence.h"
#include "media/sound_manager.h"
#include "ui/grid.h"
#include "ui/ui_resource_creator.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

// Used again at each opening.
PropOneEquip& Cell(std::vector<Ref<PropOneEquip>>& cells, size_t index, Object& parent,
                   const TableTool::DropData& reward) {
  // Grows by one cell at most, so callers must count up from 0 without gaps.
  if (index == cells.size()) cells.push_back(UIResourceCreator::GetPropOneEquip(&parent));
  PropOneEquip& cell = *cells[index];
  cell.GetObject().SetActive(false);
  cell.InitProp(reward);
  cell.mButton->GetObject().SetActive(reward.type != TableTool::PropType::eCard);  // which it has no picture for
  cell.SetButtonEnable(false);
  return cell;
}

}  // namespace

// --- all at once ---

void RewardSimpleUICtrl::OnInit() {
  mTapCloseCtrl->OnClose = [this] { CloseWindow(); };
}

void RewardSimpleUICtrl::OnOpen() {
  constexpr int kColumns = 4;
  constexpr float kStep = 140;
  constexpr int kGiven = 1000011;
  SoundManager::Get().PlayUI(kGiven);
  for (auto& cell : cells_) cell->GetObject().SetActive(false);
  // Off until the cells are in, so an early tap does not close the window.
  mTapCloseCtrl->Show(false);
  const auto* given = Arguments<RewardSimpleProxy>();
  int count = given ? int(given->list.size()) : 0, columns = std::clamp(count, 1, kColumns);
  // The first cell stands half the row's width to the left: 3 rewards start at -140, 6 rewards use
  // 4 columns and start at -210. With no rewards the clamp still gives one column.
  Grid grid{columns, {kStep, kStep}, {-float(columns - 1) * kStep / 2, 0}, count};
  int rows = grid.Rows(count);
  // The grid grows downwards, so its parent goes up by half of the added height: two rows lift it
  // by 70, on a background 330 high.
  child->GetRect()->SetAnchoredPosition({0, float(rows - 1) * kStep / 2});
  itembg->GetRect()->SetSize({itembg->GetRect()->Size().x, float(rows) * kStep + 50});
  Sequence& sequence = Timeline();
  for (int i = 0; i < count; ++i) {
    PropOneEquip& cell = Cell(cells_, size_t(i), *itemparent, given->list[size_t(i)]);
    grid.Place(cell.GetObject(), i);
    sequence.Insert(0.03f * float(i), Pop(cell.GetObject(), 0.3f, 0.9f, 0.2f));
  }
  sequence.Call([this] { mTapCloseCtrl->Show(true); });
}

// --- a summary ---

Sequence& BoxOpenGetCtrl::Init(const std::vector<TableTool::DropData>& list) {
  constexpr float kStep = 150, kEach = 0.2f;
  for (auto& cell : cells_) cell->GetObject().SetActive(false);
  int count = int(list.size()), columns = std::clamp(count, 1, 4);
  Grid grid{columns, {kStep, kStep}, {-float(columns - 1) * kStep / 2, 0}, count};
  Sequence& sequence = Sequence::Make(this).Append(Pop(Text_Title->GetObject(), 1.6f, 1, 0.3f)).Unscaled();
  for (int i = 0; i < count; ++i) {
    PropOneEquip& cell = Cell(cells_, size_t(i), *getparent, list[size_t(i)]);
    grid.Place(cell.GetObject(), i);
    // Each pop is a sequence of its own, so the next cell starts after 0.2 seconds while this one
    // still needs 0.3. The reference is to the component, not to the vector's slot, so it outlasts
    // the growth of cells_.
    sequence.Call([this, &cell] {
      Sequence::Make(this).Append(Pop(cell.GetObject(), 0, 0.95f, 0.3f).Ease(Ease::OutBack)).Unscaled();
    });
    sequence.Wait(kEach);
  }
  return sequence;
}

// --- one by one ---

void RewardShowUICtrl::OnOpen() {
  constexpr int kOpens = 1000009, kFirst = 1000012;
  mGetCtrl->Show(false);
  mButtonClose->GetObject().SetActive(false);
  const auto* given = Arguments<RewardShowProxy>();
  // A copy, because each entry gets its own OnClose below and the list is needed until the
  // summary.
  mEquipTransfer_ = given ? given->list : std::vector<TableTool::DropData>();
  for (auto& reward : mEquipTransfer_) {
    reward.OnClose = Bound(this, [this] {
      ++currentIndex_;
      ShowNext();
    });
  }
  currentIndex_ = 0;
  SoundManager::Get().PlayUI(kOpens);
  Timeline().Wait(0.2f).Call([this] {
    SoundManager::Get().PlayUI(kFirst);
    ShowNext();
  });
}

void RewardShowUICtrl::ShowNext() {
  constexpr int kNext = 1000011;
  // The window may have closed while a reward was up; the chain ends here then.
  if (!IsOpen()) return;
  // If the single window cannot be shown, all that is left is skipped and the summary comes at
  // once, with the whole list.
  if (currentIndex_ < mEquipTransfer_.size() && WindowUI::CanShow(WindowID_BoxOpenOne)) {
    // Its window may be just closing.
    Timeline().Call([this] {
      SoundManager::Get().PlayUI(kNext);
      WindowUI::Show<BoxOpenOneProxy>(WindowID_BoxOpenOne, mEquipTransfer_[currentIndex_]);
    });
    return;
  }
  mGetCtrl->Show(true);
  // The close button appears only when the summary has played to its end.
  whileOpen.Kill(mGetCtrl->Init(mEquipTransfer_)).Call([this] { mButtonClose->GetObject().SetActive(true); });
}
