/*
 * Turns the touches of a frame into calls on components that handle pointer events. Run keeps one
 * Pointer for each finger; Press, Move and Release look up the topmost graphic under it, update
 * the entered objects through Hover and send events to the nearest object upwards with a fitting
 * handler. Press stores who may be clicked or dragged, and the later steps work from that. While
 * the system rests, all pointers are dropped, and their fingers are ignored until they come down
 * again.
 */
#include "engine/ui/event_system.h"

#include "engine/clock.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/scroll_rect.h"

namespace engine {
namespace {

// Inactive components do not count, so the search for a handler goes on past an object whose
// handlers are all inactive.
template <class Handler>
bool Handles(const Object& object) {
  for (auto& component : object.Components()) {
    if (component->Active() && Cast<Handler>(component.get())) return true;
  }
  return false;
}

// The object itself or the nearest one above it.
template <class Handler>
Object* FindHandler(Object* object) {
  while (object && !Handles<Handler>(*object)) object = object->Parent();
  return object;
}

// Calls every active component of the object that has the handler, not just the first. A null or
// doomed object gets nothing, so callers can pass references that have been cleared. The handlers
// may remove things, hence the Keep objects and the index that is checked against the size again
// each time.
template <class Handler>
void Send(Object* object, void (Handler::*call)(const PointerEvent&), const PointerEvent& event) {
  if (!object || object->Doomed()) return;
  Keep<Object> keep(object);
  for (size_t i = 0; i < object->Components().size(); ++i) {
    Component* component = object->Components()[i].get();
    Handler* handler = component->Active() ? Cast<Handler>(component) : nullptr;
    if (!handler) continue;
    Keep<Component> keepComponent(component);
    Guarded(component->Class().shortName, [&] { (handler->*call)(event); });
  }
}

// Layer decides first, then order, then sequence. Equal keys count as above, so of two graphics on
// one object the later component wins.
bool LiesAbove(const SortKey& a, const SortKey& b) {
  return std::tie(a.layer, a.order, a.sequence) >= std::tie(b.layer, b.order, b.sequence);
}

}  // namespace

Vec2 PointerEvent::World() const { return position * Screen::Get().UnitsPerPixel(); }

bool EventSystem::Contains(const RectTransform& rect, Vec2 pixel) {
  return rect.Contains(pixel * Screen::Get().UnitsPerPixel());
}

// --- who lies at a place ---

// The same walk as for a picture, so that what is seen on top is hit first.
void EventSystem::Search(Object& object, DrawScope& scope, Vec2 pixel, Hit& best) {
  // What the components set holds for this object and its children only. Just the sequence goes
  // back to the caller, so that whatever comes later in the tree gets a higher number.
  DrawScope below = scope;
  ++below.key.sequence;
  // All drawables enter before any graphic is tested, so a mask also cuts graphics that stand
  // before it on the same object.
  for (auto& component : object.Components()) {
    if (!component->Active()) continue;
    if (Drawable* drawable = Cast<Drawable>(component.get())) drawable->Enter(below);
  }
  Vec2 at = pixel * Screen::Get().UnitsPerPixel();
  // A clip of width 0 means no clip. Otherwise a pixel outside it rules out the whole subtree, as
  // does a group that lets touches through.
  if (!below.touches || (below.clip.width > 0 && !below.clip.Contains(at))) {
    scope.key.sequence = below.key.sequence;
    return;
  }
  for (auto& component : object.Components()) {
    if (!component->Active()) continue;
    Graphic* graphic = Cast<Graphic>(component.get());
    if (!graphic || !graphic->touches || !LiesAbove(below.key, best.key)) continue;
    if (!graphic->GetRect().Contains(at) || !graphic->CatchesAt(pixel) || graphic->Doomed()) continue;
    best = {graphic, below.key};
  }
  // Children are searched even where they stick out of this object's rectangle; only a clip cuts
  // them off.
  for (auto& child : object.Children()) {
    if (child->Active() && child->GetRect()) Search(*child, below, pixel, best);
  }
  scope.key.sequence = below.key.sequence;
}

Graphic* EventSystem::Topmost(Vec2 pixel) const {
  // Rectangles are compared below, so pending layouts have to be settled first.
  Layouts::Get().SettleAll();
  Hit best;
  best.key.layer = INT16_MIN;
  // One scope serves all canvases: the sequence runs on, and with equal layer and order the later
  // canvas lies on top.
  DrawScope scope;
  for (auto& canvas : canvases_) {
    if (canvas) Search(canvas->GetObject(), scope, pixel, best);
  }
  return best.graphic;
}

const PointerEvent* EventSystem::Holding(const Object& object) const {
  for (const Pointer& pointer : pointers_) {
    if (pointer.pressed.get() == &object) return &pointer.event;
  }
  return nullptr;
}

// --- what a finger does ---

float EventSystem::TapRoom() { return std::max(Screen::Get().Dpi() / 20, 10.f); }

void EventSystem::Run() {
  // Counted before the test for resting, so touches during a rest also set the time back to 0 for
  // Uncovered.
  touched_ += Clock::Get().UnscaledDelta();
  for (const TouchEvent& touch : Input::Get().Events()) {
    if (touch.kind != TouchEvent::Move) touched_ = 0;
  }
  if (Resting()) {
    // The list is emptied before any handler runs, so each finger is let go once and later frames
    // of the rest find none.
    for (Pointer& pointer : std::exchange(pointers_, {})) Leave(pointer);
    rest_ -= Clock::Get().UnscaledDelta();
    return;
  }
  for (const TouchEvent& touch : Input::Get().Events()) {
    auto known = std::find_if(pointers_.begin(), pointers_.end(),
                              [&](const Pointer& pointer) { return pointer.event.pointer == touch.id; });
    if (touch.kind == TouchEvent::Down) {
      // A Down with an id that is still listed reuses its entry, which is then reset.
      if (known == pointers_.end()) known = pointers_.emplace(known);
      *known = {};
      known->event = {touch.id, touch.position, {}, touch.position, false};
      Press(*known);
      continue;
    }
    if (known == pointers_.end()) continue;
    known->moved += touch.position - known->event.position;
    known->event.position = touch.position;
    if (touch.kind == TouchEvent::Move) continue;  // all of a frame's moves are one event
    // Movement gathered in this frame is sent before the release, so a quick swipe can still
    // become a drag and lose its click.
    Move(*known);
    Release(*known);
    pointers_.erase(known);
  }
  for (Pointer& pointer : pointers_) Move(pointer);
}

void EventSystem::Press(Pointer& pointer) {
  Graphic* top = Topmost(pointer.event.position);
  Object* over = top ? &top->GetObject() : nullptr;
  // The focus stays when the touch lands on the focused object or on something below it. It is
  // taken away before any event is sent, so a handler can set it anew.
  if (Object* focus = focus_.get(); focus && over != focus && (!over || !over->IsBelow(*focus))) focus_ = nullptr;
  Hover(pointer, over);
  // The three are looked up separately: on a button inside a scrolling list, the button can get
  // the click and the list the drag.
  pointer.clicks = FindHandler<PointerClickHandler>(over);
  pointer.drags = FindHandler<DragHandler>(over);
  pointer.pressed = FindHandler<PointerDownHandler>(over);
  Send(pointer.pressed.get(), &PointerDownHandler::OnPointerDown, pointer.event);
  Send(pointer.drags.get(), &PotentialDragHandler::OnPotentialDrag, pointer.event);
}

void EventSystem::Move(Pointer& pointer) {
  pointer.event.delta = std::exchange(pointer.moved, {});
  // A finger that rests sends nothing, and its hover is not updated either, even if elements move
  // beneath it.
  if (pointer.event.delta == Vec2{}) return;
  Graphic* top = Topmost(pointer.event.position);
  Hover(pointer, top ? &top->GetObject() : nullptr);
  if (!pointer.drags) return;
  if (!pointer.event.dragging) {
    // Measured straight from where the finger came down. At 400 dpi the room is 20 pixels: 20 is
    // still a tap, 21 starts a drag. Switching drags off does not stop a drag that has begun.
    if (!drags || (pointer.event.position - pointer.event.pressPosition).Length() <= TapRoom()) return;
    pointer.event.dragging = true;
    // Once a drag has begun, lifting the finger no longer clicks.
    pointer.clicks = nullptr;
    Send(pointer.drags.get(), &BeginDragHandler::OnBeginDrag, pointer.event);
    // A button that is dragged away with its list is let go.
    if (pointer.pressed.get() != pointer.drags.get()) {
      Send(pointer.pressed.get(), &PointerUpHandler::OnPointerUp, pointer.event);
      pointer.pressed = nullptr;
    }
  }
  Send(pointer.drags.get(), &DragHandler::OnDrag, pointer.event);
}

void EventSystem::Release(Pointer& pointer) {
  pointer.event.delta = {};
  Graphic* top = Topmost(pointer.event.position);
  Object* over = top ? &top->GetObject() : nullptr;
  Hover(pointer, over);
  Send(pointer.pressed.get(), &PointerUpHandler::OnPointerUp, pointer.event);
  // Handlers are compared, not graphics: sliding from a button's label to its background still
  // clicks, sliding to another button does not.
  if (pointer.clicks && pointer.clicks == FindHandler<PointerClickHandler>(over)) {
    Send(pointer.clicks.get(), &PointerClickHandler::OnPointerClick, pointer.event);
  }
  if (pointer.event.dragging) Send(pointer.drags.get(), &EndDragHandler::OnEndDrag, pointer.event);
  // Comes last, so the exit events follow the up, click and end of drag.
  Hover(pointer, nullptr);
}

void EventSystem::Leave(Pointer& pointer) {
  Hover(pointer, nullptr);
  Send(pointer.pressed.get(), &PointerUpHandler::OnPointerUp, pointer.event);
  if (pointer.event.dragging) Send(pointer.drags.get(), &EndDragHandler::OnEndDrag, pointer.event);
}

void EventSystem::Hover(Pointer& pointer, Object* over) {
  auto& entered = pointer.entered;
  // Nothing to do if the topmost object is the same. If it is gone and nothing lies under the
  // finger, the list still has to be cleared.
  if ((entered.empty() ? nullptr : entered.front().get()) == over && (over || entered.empty())) return;
  auto holds = [&](Object* object) { return over && object && (object == over || over->IsBelow(*object)); };
  // Drops entries from the front until one is found that also holds the new object. Dead
  // references count as left.
  while (!entered.empty() && !holds(entered.front().get())) {
    Ref<Object> left = entered.front();
    entered.erase(entered.begin());
    Send(left.get(), &PointerExitHandler::OnPointerExit, pointer.event);
  }
  // What remains is shared by both places. With A above B above C, moving from C to its sibling D
  // turns C, B, A into D, B, A: C is left, D is entered, and B and A hear nothing.
  Object* known = entered.empty() ? nullptr : entered.front().get();
  size_t count = 0;
  for (Object* object = over; object && object != known; object = object->Parent()) {
    entered.insert(entered.begin() + long(count++), object);
  }
  for (size_t i = 0; i < count && i < entered.size(); ++i) {
    Send(entered[i].get(), &PointerEnterHandler::OnPointerEnter, pointer.event);
  }
}

void AddInterfaceClasses(Classes& classes) {
  classes.Add<RectTransform>();
  classes.Add<Canvas>();
  classes.Add<CanvasGroup>();
  classes.Add<RectMask>();
  classes.Add<LayoutElement>();
  classes.Add<FitContent>();
  classes.Add<GridLayout>();
  classes.Add<HorizontalLayout>();
  classes.Add<VerticalLayout>();
  classes.Add<Graphic>();
  classes.Add<Image>();
  classes.Add<RawImage>();
  classes.Add<Text>();
  classes.Add<Shadow>();
  classes.Add<ScrollRect>();
  classes.Add<Button>();
  classes.Add<Toggle>();
  classes.Add<ToggleGroup>();
  classes.Add<Slider>();
  classes.Add<InputField>();
}

}  // namespace engine
