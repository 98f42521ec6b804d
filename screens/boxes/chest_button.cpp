/*
 * Stops the chest's hop when it is pressed and opens the chest window; the hop starts again with
 * the next activation.
 */
#include "screens/boxes/chest_button.h"

#include "ui/window_ui.h"

void BoxRedAniCtrl::Created() {
  Button_Box->onClick = engine::Bound(this, [this] {
    BoxAniPlay(false);
    WindowUI::ShowWindow(WindowID_BoxOpen);
  });
}

void BoxRedAniCtrl::BoxAniPlay(bool play) {
  if (!BoxAni) return;
  BoxAni->SetEnabled(play);
  if (play) return;
  // The hop may be stopped halfway, so turn and scale are put back to rest.
  BoxAni->GetObject().SetLocalEuler({});
  BoxAni->GetObject().SetLocalScale({1, 1, 1});
}
