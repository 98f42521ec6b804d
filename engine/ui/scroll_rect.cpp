/*
 * Moves a larger content under a view by finger, inertia and spring. The drag handlers place it
 * from grab to release; after the frame steps its speed is measured while a finger holds it, and
 * otherwise carries it on. Both go by one signed measure of how far the content stands beyond its
 * ends. Listeners are told last, from a comparison with the previous frame, so moves made
 * elsewhere are noticed too.
 */
#include "engine/ui/scroll_rect.h"

#include "engine/clock.h"
#include "engine/log.h"
#include "engine/screen.h"

namespace engine {
namespace {

float& Part(Vec2& v, int axis) { return axis ? v.y : v.x; }
float Start(const Rect& r, int axis) { return axis ? r.y : r.x; }
float Length(const Rect& r, int axis) { return axis ? r.height : r.width; }

// The further a finger pulls beyond the end, the less the content follows; never further than the view is long.
float Stretched(float excess, float view) {
  if (view <= 0) return 0;
  // An excess of 100 in a view of 200 gives 0.275, and so a shift of 200 * 0.275 / 1.275, about
  // 43. The fraction stays below 1, and the shift below the view's length.
  float pulled = std::abs(excess) * 0.55f / view;
  return std::copysign(view * pulled / (1 + pulled), excess);
}

}  // namespace

void ScrollRect::Created() {
  if (viewport || GetObject().GetRect()) return;
  Report(LogKind::Error, "the ScrollRect of \"" + std::string(Name()) + "\" has no rectangle");
  GetObject().Add<RectTransform>();
}

RectTransform& ScrollRect::View() const { return viewport ? *viewport : *GetObject().GetRect(); }

Rect ScrollRect::ContentRect() const {
  if (!content) return {};
  Rect rect = content->LocalRect();
  const Object* view = &View().GetObject();
  // Each step carries the rectangle into the parent's space, scale before place; turns are not
  // followed.
  for (const Object* at = &content->GetObject(); at && at != view; at = at->Parent()) {
    Vec3 scale = at->LocalScale(), place = at->LocalPosition();
    rect = {rect.x * scale.x + place.x, rect.y * scale.y + place.y, rect.width * scale.x, rect.height * scale.y};
  }
  return rect;
}

// Signed: subtracting it brings the content back. In a view from 0 to 100, content 300 long that
// starts at -250 ends at 50; `before` is -250 and `after` -50, so it has to move by +50.
float ScrollRect::Excess(int axis, float moved) const {
  Rect inner = ContentRect(), view = View().LocalRect();
  float before = Start(inner, axis) + moved - Start(view, axis);
  float after = before + Length(inner, axis) - Length(view, axis);
  if (Length(inner, axis) <= Length(view, axis)) return axis ? after : before;  // rests at the top or the left
  return before > 0 ? before : after < 0 ? after : 0;
}

Vec2 ScrollRect::NormalizedPosition() const {
  Rect inner = ContentRect(), view = View().LocalRect();
  Vec2 position{0, 1};
  for (int axis : {0, 1}) {
    float hidden = Length(inner, axis) - Length(view, axis);
    if (hidden > 0.01f) Part(position, axis) = (Start(view, axis) - Start(inner, axis)) / hidden;
  }
  return position;
}

void ScrollRect::SetNormalizedPosition(int axis, float value) {
  Rect inner = ContentRect(), view = View().LocalRect();
  float hidden = Length(inner, axis) - Length(view, axis);
  if (!content || hidden <= 0.01f) return;
  Vec2 by;
  // The formula of NormalizedPosition solved for the start: with the view at 0, 200 hidden and a
  // value of 0.25, the content starts at -50.
  Part(by, axis) = Start(view, axis) - value * hidden - Start(inner, axis);
  MoveContent(by);
}

void ScrollRect::MoveContent(Vec2 by) {
  if (content && !(by == Vec2{})) content->SetAnchoredPosition(content->AnchoredPosition() + by);
}

void ScrollRect::OnPotentialDrag(const PointerEvent&) { velocity = {}; }

void ScrollRect::OnBeginDrag(const PointerEvent& event) {
  if ((dragging_ || handedOver_) && event.pointer != pointer_) return;  // held by another finger
  pointer_ = event.pointer;
  Vec2 way = event.position - event.pressPosition;
  // The longer way since the press decides the axis; a tie counts as vertical. The pointer is
  // already noted, so the finger's later events reach the outer view too.
  if (outer && outer->Active() && !Scrolls(std::abs(way.x) > std::abs(way.y) ? 0 : 1)) {
    handedOver_ = true;
    return outer->OnBeginDrag(event);
  }
  if (!content) return;
  dragging_ = true;
  grabbed_ = View().ToLocal(event.World());
  contentAtGrab_ = content->AnchoredPosition();
}

void ScrollRect::OnDrag(const PointerEvent& event) {
  if (event.pointer != pointer_) return;
  if (handedOver_ && outer) return outer->OnDrag(event);
  if (!dragging_ || !content) return;
  // Reckoned from the grab and not from the last event: the damping beyond an end does not add up,
  // and the content retraces its way when the finger returns.
  Vec2 wanted = contentAtGrab_ + View().ToLocal(event.World()) - grabbed_;
  Vec2 by = wanted - content->AnchoredPosition();
  for (int axis : {0, 1}) {
    float& way = Part(by, axis);
    if (!Scrolls(axis)) way = 0;
    if (movement == Movement::Free || !Scrolls(axis)) continue;
    float excess = Excess(axis, way);
    way -= excess;
    if (movement == Movement::Elastic) way += Stretched(excess, Length(View().LocalRect(), axis));
  }
  MoveContent(by);
}

void ScrollRect::OnEndDrag(const PointerEvent& event) {
  if (event.pointer != pointer_) return;
  if (std::exchange(handedOver_, false) && outer) return outer->OnEndDrag(event);
  dragging_ = false;
}

void ScrollRect::StandWithin() {
  if (!content || dragging_ || movement == Movement::Free) return;
  Vec2 by;
  for (int axis : {0, 1}) {
    float excess = Scrolls(axis) ? Excess(axis) : 0;
    if (excess != 0) Part(by, axis) = -excess, Part(velocity, axis) = 0;
  }
  MoveContent(by);
}

void ScrollRect::AfterFrameStep() {
  if (!content) return;
  Rect inner = ContentRect();
  bool shorter = inner.width < seen_.content.width || inner.height < seen_.content.height;
  if (shorter) StandWithin();                  // what it showed has gone
  float delta = Clock::Get().UnscaledDelta();  // lists also run while the game is paused
  if (dragging_ && delta > 0) {
    Vec2 now = (content->AnchoredPosition() - lastContent_) / delta;
    // Smoothed over frames: at 60 a second the new speed counts for a sixth, and from 0.1 seconds
    // a frame on it replaces the old one.
    velocity = inertia ? Lerp(velocity, now, std::min(10 * delta, 1.f)) : Vec2{};
  } else if (delta > 0) {
    Vec2 by;
    for (int axis : {0, 1}) {
      float& speed = Part(velocity, axis);
      float excess = Scrolls(axis) && movement != Movement::Free ? Excess(axis) : 0;
      if (std::abs(excess) > 0.01f && movement == Movement::Elastic) {
        // A spring that comes back without swinging.
        float pull = 2 / std::max(elasticity, 0.001f), left = std::exp(-pull * delta);
        // Elasticity 0.1 makes the pull 20: an excess of 50 at rest becomes (50 + 1000 * 0.1) *
        // 0.135, about 20, after 0.1 seconds. This comes before the next line, which overwrites
        // the speed.
        float next = (excess + (speed + pull * excess) * delta) * left;
        speed = (speed - pull * (speed + pull * excess) * delta) * left;
        if (std::abs(next) < 0.1f && std::abs(speed) < 10) next = speed = 0;
        Part(by, axis) = next - excess;
        continue;
      }
      // The power makes the loss independent of the frame rate: 1000 units a second fall to 135
      // within a second, in however many steps.
      speed = inertia && Scrolls(axis) ? speed * std::pow(deceleration, delta) : 0;
      if (std::abs(speed) < 1) speed = 0;
      float way = speed * delta;
      if (movement == Movement::Clamped && Scrolls(axis)) {
        float beyond = Excess(axis, way);
        if (beyond != 0) speed = 0;
        way -= beyond;
      }
      Part(by, axis) = way;
    }
    MoveContent(by);
  }
  lastContent_ = content->AnchoredPosition();
  Seen seen{ContentRect(), View().LocalRect()};
  if (seen == seen_) return;
  // Noted before the call, so that a listener's own move of the content is told in the next frame.
  seen_ = seen;
  onValueChanged(NormalizedPosition());
}

}  // namespace engine
