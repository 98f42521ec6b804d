// Scripted fingers on a small interface.
#include "engine/clock.h"
#include "engine/screen.h"
#include "engine/ui/controls.h"
#include "engine/ui/event_system.h"
#include "engine/ui/scroll_rect.h"
#include "tests/harness/interface.h"

namespace engine {
namespace {

// Writes down what it hears.
class Listener : public Component,
                 public PointerEnterHandler,
                 public PointerExitHandler,
                 public PointerDownHandler,
                 public PointerUpHandler,
                 public PointerClickHandler {
 public:
  // One story shared by both listener classes and every object, so the order of events between
  // objects can be checked too.
  static inline std::string story;
  void OnPointerEnter(const PointerEvent&) override { Tell("enter"); }
  void OnPointerExit(const PointerEvent&) override { Tell("exit"); }
  void OnPointerDown(const PointerEvent&) override { Tell("down"); }
  void OnPointerUp(const PointerEvent& event) override { Tell(event.dragging ? "up after drag" : "up"); }
  void OnPointerClick(const PointerEvent&) override { Tell("click"); }

 private:
  void Tell(const char* what) { story += std::string(Name()) + " " + what + "; "; }
};
class DragListener : public Component, public BeginDragHandler, public DragHandler, public EndDragHandler {
 public:
  void OnBeginDrag(const PointerEvent&) override { Listener::story += "begin; "; }
  void OnDrag(const PointerEvent& event) override {
    // The cast drops any fraction, and only sideways movement is written down.
    Listener::story += "drag " + std::to_string(int(event.delta.x)) + "; ";
  }
  void OnEndDrag(const PointerEvent&) override { Listener::story += "end; "; }
};

class EventTest : public InterfaceTest {
 protected:
  // The story is static and outlives a test, so each one starts by emptying it.
  EventTest() { Listener::story.clear(); }
  // Runs a frame first, since touches are turned into events there, then takes the story and
  // leaves it empty. Each call thus returns what was heard since the one before.
  std::string Told() {
    engine.Frame();
    return std::exchange(Listener::story, {});
  }
};

TEST_F(EventTest, TheCanvasSpansEveryScreen) {
  EXPECT_EQ(root.GetRect()->WorldRect(), (Rect{0, 0, 720, 1280}));
  EXPECT_EQ(canvas.ScaleFactor(), 1);
  Screen::Get().Resize(1080, 2340);
  // The width stays 720 units: 1080 / 720 gives a scale of 1.5, and 2340 / 1.5 gives a height of
  // 1560.
  EXPECT_EQ(root.GetRect()->WorldRect(), (Rect{0, 0, 720, 1560}));
  EXPECT_EQ(Canvas::Above(Box("element", root, {}))->ScaleFactor(), 1.5f);
}

TEST_F(EventTest, TheTopmostElementOrTheNearestAboveItHears) {
  Object& under = Box("under", root, {0, 0, 300, 300});
  Object& panel = Box("panel", root, {100, 100, 300, 300});
  Object& label = Box("label", panel, {0, 0, 100, 100});
  under.Add<Listener>();
  panel.Add<Listener>();
  EventSystem& events = EventSystem::Get();
  // The label has an image but no listener. It is still the topmost element, and the events below
  // climb from it to the panel.
  EXPECT_EQ(events.Topmost({150, 150}), label.Get<Image>());
  EXPECT_EQ(events.Topmost({650, 150}), nullptr);

  input.TouchDown(0, {150, 150});
  EXPECT_EQ(Told(), "panel enter; panel down; ");
  input.TouchMove(0, {50, 50});
  EXPECT_EQ(Told(), "panel exit; under enter; ");
  input.TouchUp(0, {50, 50});
  EXPECT_EQ(Told(), "panel up; under exit; ") << "up goes to who got down, and that is no click";

  // Images that take no touches are looked through, so the same point now reaches the element
  // beneath both.
  label.Get<Image>()->touches = false;
  panel.Get<Image>()->touches = false;
  input.TouchDown(0, {150, 150});
  input.TouchUp(0, {150, 150});
  EXPECT_EQ(Told(), "under enter; under down; under up; under click; under exit; ") << "a tap within one frame";

  panel.Get<Image>()->touches = true;
  // The first child lies lowest. The point (250, 250) is inside both rectangles but outside the
  // label, so the sibling order alone decides.
  panel.SetFirst();
  EXPECT_EQ(events.Topmost({250, 250}), under.Get<Image>()) << "the last child lies on top";
  panel.Add<Canvas>().order = 1;
  EXPECT_EQ(events.Topmost({250, 250}), panel.Get<Image>()) << "but for a canvas with a higher order";
  root.Add<RectMask>();
  // The panel now reaches from 650 to 950, so x = 730 is on it but beyond the 720 units of the
  // masked root.
  panel.GetRect()->SetAnchoredPosition({650, 100});
  EXPECT_EQ(events.Topmost({730, 150}), nullptr) << "cut off";
  // No frame runs before the next check: an element marked for destruction must stop catching
  // touches at once.
  Destroy(&under);
  EXPECT_EQ(events.Topmost({50, 50}), nullptr);
}

class Hole : public Image {
 public:
  // Pixels up to and including x = 100 fall through to whatever lies below.
  bool CatchesAt(Vec2 pixel) const override { return pixel.x > 100; }
};
TEST_F(EventTest, AFilterLetsTouchesThrough) {
  Object& button = Box("button", root, {0, 0, 200, 200});
  Object& mask = Box("mask", root, {0, 0, 720, 1280});
  // Box gives its object an Image, which would catch touches over the full area, so the filtering
  // one has to replace it.
  Destroy(mask.Get<Image>());
  auto& hole = mask.Add<Hole>();
  EXPECT_EQ(EventSystem::Get().Topmost({50, 50}), button.Get<Image>());
  EXPECT_EQ(EventSystem::Get().Topmost({150, 50}), &hole);
}

TEST_F(EventTest, ADragBeginsPastTheThresholdAndTakesTheClick) {
  Object& list = Box("list", root, {0, 0, 700, 700});
  list.Add<DragListener>();
  // Presses are heard by the button and drags by the list above it, so one finger can be passed
  // from child to parent.
  Box("button", list, {0, 0, 200, 200}).Add<Listener>();
  Screen::Get().SetDpi(400);  // 1/20 inch is 20 pixels
  input.TouchDown(0, {100, 100});
  input.TouchMove(0, {120, 100});
  EXPECT_EQ(Told(), "button enter; button down; ") << "exactly the threshold is no drag yet";
  input.TouchMove(0, {125, 100});
  // Both moves fall into one frame. The last position told was 120, so the single drag event
  // carries 140 - 120 = 20.
  input.TouchMove(0, {140, 100});
  EXPECT_EQ(Told(), "begin; button up after drag; drag 20; ") << "one event for all moves of a frame";
  EXPECT_EQ(Told(), "") << "no movement, no event";
  input.TouchUp(0, {140, 100});
  EXPECT_EQ(Told(), "end; button exit; ");

  // With drags switched off a finger may wander 90 pixels and still click, as long as it is lifted
  // over the element it went down on.
  EventSystem::Get().drags = false;
  input.TouchDown(0, {100, 100});
  input.TouchMove(0, {190, 100});
  input.TouchUp(0, {190, 100});
  EXPECT_EQ(Told(), "button enter; button down; button up; button click; button exit; ");
}

TEST_F(EventTest, WhileItRestsTouchesReachNobody) {
  Box("button", root, {0, 0, 200, 200}).Add<Listener>();
  input.TouchDown(0, {100, 100});
  EXPECT_EQ(Told(), "button enter; button down; ");
  EventSystem::Get().Rest(0.1f);
  EXPECT_EQ(Told(), "button exit; button up; ") << "the finger on it is let go, and clicks nothing";
  input.TouchUp(0, {100, 100});
  // Finger 1 goes down during the rest and is lifted ten frames later. A touch that began in a
  // rest stays silent to its end; the next one is heard.
  input.TouchDown(1, {100, 100});
  Frames(10);
  input.TouchUp(1, {100, 100});
  EXPECT_EQ(Told(), "");
  input.TouchDown(1, {100, 100});
  EXPECT_EQ(Told(), "button enter; button down; ");
}

TEST_F(EventTest, EveryFingerHasItsOwnElement) {
  Box("left", root, {0, 0, 300, 300}).Add<Listener>();
  Box("right", root, {400, 0, 300, 300}).Add<Listener>();
  input.TouchDown(1, {100, 100});
  input.TouchDown(2, {500, 100});
  // Everything happens in one frame, and events come in the order of the input, not finger by
  // finger.
  input.TouchUp(1, {100, 100});
  EXPECT_EQ(Told(), "left enter; left down; right enter; right down; left up; left click; left exit; ");
  // Finger 2 still holds this element. The frame lets the destruction finish, so lifting the
  // finger must not reach an object that is gone.
  Destroy(Scene::Get().Find("right"));
  engine.Frame();
  input.TouchUp(2, {500, 100});
  EXPECT_EQ(Told(), "") << "an element that has gone hears nothing";
}

// Three pages side by side; on the first a list of rows that scrolls upright, with a button in each row.
class PagesTest : public EventTest {
 protected:
  ScrollRect& View(const char* name, Object& parent, Rect place, Vec2 contentSize) {
    Object& object = Box(name, parent, place);
    object.Add<RectMask>();
    return AddView<ScrollRect>(object, contentSize);
  }
  PagesTest() {
    // Each view moves along one axis. Through outer the list passes on a drag that goes the other
    // way, so a page can be turned from on top of the list.
    pages.vertical = false;
    list.horizontal = false;
    list.outer = &pages;
    list.content->GetObject().Add<VerticalLayout>();
    for (int i = 0; i < 20; ++i) {
      // The rows all start at the same place; the layout stacks them, and 20 rows of 100 fill the
      // content height of 2000.
      Object& row = Box("row" + std::to_string(i), list.content->GetObject(), {0, 0, 720, 100});
      row.Add<Button>().onClick = [this, i] { clicked = i; };
    }
  }
  // Must be declared before list, whose initialiser already uses the content of pages.
  ScrollRect& pages = View("pages", root, {0, 0, 720, 1000}, {2160, 1000});
  ScrollRect& list = View("list", pages.content->GetObject(), {0, 0, 720, 1000}, {720, 2000});
  int clicked = -1;
};

TEST_F(PagesTest, TapClicksSlideScrollsSidewaysSlideTurnsThePage) {
  // The list is 1000 high and its first row lies at the top, from 900 to 1000, so y = 930 hits row
  // 0. A move this small remains a tap.
  Slide({300, 930}, {303, 925}, 1);
  EXPECT_EQ(clicked, 0);
  clicked = -1;

  // Mostly upright: the list follows, while the 10 pixels sideways must move neither the list nor
  // the pages.
  Slide({300, 500}, {310, 800}, 10);
  EXPECT_EQ(clicked, -1);
  EXPECT_GT(list.content->AnchoredPosition().y, 260) << "up to the threshold it waits";
  EXPECT_EQ(list.content->AnchoredPosition().x, 0);
  EXPECT_EQ(pages.HorizontalPosition(), 0);
  EXPECT_GT(list.velocity.y, 100);
  float before = list.content->AnchoredPosition().y;
  Frames(30);
  EXPECT_GT(list.content->AnchoredPosition().y, before) << "it runs on";
  Frames(300);
  EXPECT_EQ(list.velocity.y, 0);

  float y = list.content->AnchoredPosition().y;
  // Mostly sideways, so the pages take it. They overhang the window by 2160 - 720 = 1440, of which
  // 400 is about 0.28; the bound of 0.2 leaves room for the threshold.
  Slide({600, 500}, {200, 520}, 10);
  EXPECT_EQ(list.content->AnchoredPosition().y, y);
  EXPECT_GT(pages.HorizontalPosition(), 0.2f);
  EXPECT_EQ(clicked, -1);
}

TEST_F(PagesTest, ContentComesBackFromBeyondItsEnd) {
  // The last argument keeps the finger down, so the pull is measured before the content springs
  // back.
  Slide({300, 800}, {300, 200}, 10, false);
  float pulled = list.content->AnchoredPosition().y;
  EXPECT_LT(pulled, -100);
  EXPECT_GT(pulled, -400) << "it follows less and less";
  input.TouchUp(0, {300, 200});
  Frames(60);
  EXPECT_NEAR(list.content->AnchoredPosition().y, 0, 0.01);

  list.movement = ScrollRect::Movement::Clamped;
  Slide({300, 800}, {300, 200}, 10, false);
  EXPECT_EQ(list.content->AnchoredPosition().y, 0);
}

TEST_F(PagesTest, PositionsAndTheirNews) {
  int told = 0;
  Vec2 last;
  list.onValueChanged.Add([&](Vec2 position) { ++told, last = position; });
  engine.Frame();
  // Forgets whatever the first frame reported, so that just the change below is counted.
  told = 0;
  list.SetVerticalPosition(0.25f);
  // Position 1 is the top and 0 the bottom. The content overhangs by 2000 - 1000, so 0.25 leaves
  // it shifted by 0.75 * 1000 = 750.
  EXPECT_EQ(list.content->AnchoredPosition().y, 750);
  // Setting the position calls nobody; listeners are told during a frame.
  EXPECT_EQ(told, 0);
  Frames(3);
  EXPECT_EQ(told, 1) << "once for a change";
  EXPECT_EQ(last, (Vec2{0, 0.25f}));
  Clock::Get().SetTimeScale(0);
  // A negative velocity lowers the content, which brings the list nearer to its top and raises the
  // position.
  list.velocity = {0, -600};
  Frames(10);
  EXPECT_GT(list.VerticalPosition(), 0.26f) << "lists move while the game is paused";

  list.SetEnabled(false);
  float y = list.content->AnchoredPosition().y;
  Slide({300, 500}, {300, 800}, 5);
  EXPECT_EQ(list.content->AnchoredPosition().y, y) << "a disabled view ignores drags";
}

TEST_F(EventTest, TogglesSlidersAndFields) {
  Object& holder = Box("holder", root, {0, 0, 10, 10});
  auto& group = holder.Add<ToggleGroup>();
  std::string changes;
  std::vector<Toggle*> toggles;
  for (int i = 0; i < 2; ++i) {
    auto& toggle = Box("toggle", root, {float(i) * 100, 100, 90, 90}).Add<Toggle>();
    toggle.SetGroup(&group);
    toggle.onValueChanged = [&changes, i](bool on) { changes += char('a' + i) + std::string(on ? "+" : "-"); };
    toggles.push_back(&toggle);
  }
  toggles[0]->SetOn(true);
  // This point is on the second toggle. The first tap switches the first one off and then the
  // second on; the repeated tap changes nothing.
  Tap({150, 150});
  Tap({150, 150});
  EXPECT_EQ(changes, "a+a-b+") << "one of a group stays on";
  toggles[0]->interactable = false;
  Tap({50, 150});
  EXPECT_FALSE(toggles[0]->IsOn());

  Object& bar = Box("bar", root, {100, 300, 400, 40});
  auto& slider = bar.Add<Slider>();
  slider.fill = Box("fill", bar, {0, 0, 0, 40}).GetRect();
  slider.max = 10;
  slider.wholeNumbers = true;
  float heard = 0;
  slider.onValueChanged = [&](float value) { heard = value; };
  // Beyond max, so the value is held at 10.
  slider.SetValue(12);
  EXPECT_EQ(heard, 10) << "set from code it tells too";
  // The bar starts at 100 and is 400 wide: (292 - 100) / 400 * 10 = 4.8, rounded to 5. The fill is
  // then half of the bar, 200.
  Slide({150, 320}, {292, 320}, 3);
  EXPECT_EQ(slider.Value(), 5);
  EXPECT_EQ(slider.fill->Width(), 200);

  Object& box = Box("box", root, {100, 500, 400, 60});
  auto& field = box.Add<InputField>();
  field.label = &Box("label", box, {0, 0, 400, 60}).Add<Text>();
  field.limit = 5;
  // No field has the focus yet, so this text goes nowhere.
  input.Type("lost");
  engine.Frame();
  Tap({120, 520});
  input.Type("a\xc3\xa9\n");
  engine.Frame();
  EXPECT_EQ(field.label->GetText(), "a\xc3\xa9");
  // Removes the whole two-byte character, not its last byte. What remains is "a", and four more
  // letters reach the limit of five.
  input.KeyDown(Key::Backspace);
  engine.Frame();
  input.Type("bcdefg");
  engine.Frame();
  EXPECT_EQ(field.GetText(), "abcde");
  Tap({600, 1000});
  EXPECT_FALSE(field.HasFocus()) << "a touch elsewhere";
}

}  // namespace
}  // namespace engine
