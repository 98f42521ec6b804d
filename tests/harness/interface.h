// A small interface that scripted fingers can touch. Its screen has 720 x 1280 pixels, so that pixels are units.
#pragma once

#include "engine/engine.h"
#include "engine/input.h"
#include "engine/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"

class InterfaceTest : public ::testing::Test {
 protected:
  // A picture with its lower left corner at a place of its parent.
  engine::Object& Box(const std::string& name, engine::Object& parent, engine::Rect place) {
    engine::Object& object = engine::Object::Make(name, &parent);
    auto& rect = object.Add<engine::RectTransform>();
    rect.SetAnchors({0, 0}, {0, 0});
    rect.SetPivot({0, 0});
    rect.SetOffsets({place.x, place.y}, {place.Right(), place.Top()});
    object.Add<engine::Image>();
    return object;
  }
  // Hangs a content on a scroll view, in its upper left corner.
  template <class View>
  View& AddView(engine::Object& object, engine::Vec2 contentSize) {
    auto& rect = engine::Object::Make("Content", &object).Add<engine::RectTransform>();
    rect.SetAnchors({0, 1}, {0, 1});
    rect.SetPivot({0, 1});
    rect.SetSize(contentSize);
    auto& view = object.Add<View>();
    view.content = &rect;
    return view;
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) engine.Frame();
  }
  // Down, a way in equal steps of a frame each, up.
  void Slide(engine::Vec2 from, engine::Vec2 to, int steps, bool letGo = true) {
    input.TouchDown(0, from);
    engine.Frame();
    for (int i = 1; i <= steps; ++i) {
      input.TouchMove(0, engine::Lerp(from, to, float(i) / float(steps)));
      engine.Frame();
    }
    if (letGo) input.TouchUp(0, to);
    engine.Frame();
  }
  void Tap(engine::Vec2 at) { Slide(at, at, 0); }

  engine::Engine engine{{}};
  engine::Input& input = engine::Input::Get();
  engine::Object& root = engine::Object::Make("UIRoot");
  engine::Canvas& canvas = root.Add<engine::Canvas>();
};
