// What each window is: its mediator, its panel, where it lies, and when it may be seen.
#pragma once

#include <string_view>
#include <vector>

#include "ui/window_id.h"

class SceneNode;

namespace UIResourceDefine {

// Back to front.
enum LayerType { eRoot, eInGame, eFront, eFrontEvent, eFront2, eFront3, eFrontMask, eFrontNet };
enum Frame { kPlain, kPopUp };  // pop-ups spring up in a frame with a shadow around them
enum State {
  InMenu,    // closed when a battle begins
  InBattle,  // closed when the menu comes back
  Anywhere,
  Untracked  // and nobody is told that it opens
};

struct WindowData {
  WindowID id;
  const char* ClassName;  // by which its mediator is registered
  const char* panel;      // behind "UIPanel/"
  UIResourceDefine::LayerType LayerType;
  Frame isPop;
  UIResourceDefine::State State;
  std::vector<std::string_view> interests = {};  // what it hears beside what every window hears
};

const WindowData* Find(WindowID id);  // none for a number without a window
const std::vector<WindowData>& All();

LayerType GetWindowLayerType(std::string_view className);
bool GetWindowPop(std::string_view className);
SceneNode& GetLayer(LayerType layer);

}  // namespace UIResourceDefine
