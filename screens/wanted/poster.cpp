/*
 * Draws one boss of the board from the save: its figure, name, drops, and a lock or a stamp. Init
 * sets all of this for a boss, and SetPlace moves the parts according to whether the poster is in
 * the middle or peeps out at a side. Stamp and Unlock first put the poster back to how it looked
 * before the event, then play the change.
 */
#include "screens/wanted/poster.h"

#include "core/text.h"
#include "media/sound_manager.h"
#include "save/wanted.h"
#include "ui/grid.h"

using namespace engine;

namespace {

constexpr int kThud = 5000005, kUnlocks = 1000043, kLocked = 1000002;
constexpr float kEdge = 166;  // from the middle of a poster to what its neighbour leaves of it
constexpr float kFeet = -40;  // so high they stand

}  // namespace

void WantedPoster::Created() {
  Button_Boss->onClick = {this, [this] { unlockImage->ActiveSelf() ? RattleLock() : mBoss->Call(); }};
}

void WantedPoster::Init(int boss) {
  boss_ = boss;
  const auto& board = LocalSave::mWanted();
  const bool open = board.IsOpen(boss), beaten = board.IsBeaten(boss);
  BossnameText->Set(Vyx::Util::Utils::FormatString("BossName_{0}", boss));
  mBoss->Show(boss, beaten ? BossFigure::Pale : open ? BossFigure::Alive : BossFigure::Black);
  unlockImage->SetActive(!open);
  ShowDrops();
  SetPlace(place_);
}

// The last ones leave one kind alone.
bool WantedPoster::LeavesTwo() const { return LocalSave::WantedData::Group(boss_) < 3; }

void WantedPoster::ShowDrops() {
  const size_t group = size_t(LocalSave::WantedData::Group(boss_));
  const bool two = LeavesTwo();
  // Group 2 leaves two kinds and reads entries 2 and 3, so four are needed; group 3 leaves one and
  // needs four as well. With a shorter list the pictures stay as they were.
  if (dropEquips.size() <= group + two) return;
  dropImage_1->InitEquip(dropEquips[group], 1);
  if (two) dropImage_2->InitEquip(dropEquips[group + 1], 1);
  dropImage_1->SetButtonEnable(false);
  dropImage_2->SetButtonEnable(false);
  dropImage_1->GetObject().GetRect()->SetAnchoredPosition({two ? 34.f : 136.f, -206});
}

void WantedPoster::SetPlace(int place) {
  place_ = place;
  const bool beaten = LocalSave::mWanted().IsBeaten(boss_), middle = place == 0;
  // To the right (place 1) this is -166, to the left +166: tick and lock move towards the middle
  // of the board, where the poster still shows. The figure goes half as far, 83.
  const float edge = -kEdge * float(place);
  for (Object* words : {dropContentText.get(), &dropImage_1->GetObject()}) words->SetActive(middle);
  dropImage_2->GetObject().SetActive(middle && LeavesTwo());
  killdedBossImage->SetActive(beaten && middle);
  tick->SetActive(beaten && !middle);
  tick->GetRect()->SetAnchoredPosition({edge, -26});
  unlockImage->GetRect()->SetAnchoredPosition({edge, middle ? 20.f : -26.f});
  mBoss->GetObject().GetRect()->SetAnchoredPosition({edge / 2, kFeet});
}

void WantedPoster::Swing() {
  Object& paper = GetObject();
  Sequence::KillTweens(paper);
  Sequence& swings = Sequence::Make(this).Unscaled();
  for (float turn : {1.6f, -1.f, 0.5f, 0.f}) swings.Append(TurnTo(paper, {0, 0, turn}, 0.12f));
}

void WantedPoster::Stamp() {
  mBoss->Show(boss_, BossFigure::Alive);
  killdedBossImage->SetActive(false);
  Sequence::Make(this)
      .Unscaled()
      .Wait(0.5f)
      .Append(Pop(*killdedBossImage, 1.8f, 1, 0.12f).Ease(Ease::InQuad))
      .Call([this] {
        SoundManager::Get().PlayUI(kThud);
        mBoss->Show(boss_, BossFigure::Pale);
      })
      .Append(ShakeTurn(GetObject(), 0.3f, 1.2f));
}

void WantedPoster::Unlock() {
  unlockImage->SetActive(true);
  // Wake does nothing unless the figure is black, so it has to be made black first, even if the
  // save already counts this boss as open.
  mBoss->Show(boss_, BossFigure::Black);
  Sequence::Make(this)
      .Unscaled()
      .Wait(0.2f)
      .Append(ShakeTurn(*unlockImage, 0.3f, 14))
      .Call([this] {
        SoundManager::Get().PlayUI(kUnlocks);
        mBoss->Wake(0.5f);
      })
      .Append(AnchoredMoveTo(*unlockImage, Axis::Y, -420, 0.35f).Ease(Ease::InQuad))
      .Call([this] { Init(boss_); });
}

void WantedPoster::RattleLock() {
  SoundManager::Get().PlayUI(kLocked);
  mBoss->Call();
  Play(ShakeTurn(*unlockImage, 0.4f, 16)).Unscaled();
}
