#include "screens/hero/char_cards.h"

namespace {

std::vector<int> NoChoice(int) { return {}; }  // each kind has one place

constexpr WearUICtrl::Kind kCards{TableTool::eFiche,    LocalSave::Fiche_GetCanWearIndex, NoChoice,
                                  LocalSave::FicheWear, LocalSave::FicheUnwear,           -1,
                                  TableTool::eFiche};

}  // namespace

FicheUICtrl::FicheUICtrl() : WearUICtrl(kCards) {}

void FicheUICtrl::OnClose() {
  WearUICtrl::OnClose();
  mHeroCtrl->Show(false);
}

// The hero comes a moment after its page.
void FicheUICtrl::FrameStep() {
  WearUICtrl::FrameStep();
  Hands->SetActive(mHeroCtrl->child->ActiveSelf());
}

void FicheUICtrl::Updated() {
  mHeroCtrl->InitWeapon(LocalSave::Equip_GetWeapon());
  mHeroCtrl->Show(true);
}
