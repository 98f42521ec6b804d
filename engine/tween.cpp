/*
 * Builds tweens for places, scales, turns, fields of components and plain numbers. Those that move
 * something pair a way to read the present value with a way to write it, joined in one function of
 * the part done, which reads the start at its first call. Reach eases the share of time and hands
 * the result to that function.
 */
#include "engine/tween.h"

#include "engine/assets.h"
#include "engine/log.h"
#include "engine/sequence.h"
#include "engine/ui/rect_transform.h"

namespace engine {
namespace {

// From what `get` answers at the first call to `to`.
template <class T, class Get, class Set>
Tween Between(float seconds, T to, Get get, Set set) {
  // from is kept after the first call, so later steps measure from the same start: 10 to 20 at
  // part 0.25 gives 12.5.
  return Tween(seconds, [to, get, set, from = std::optional<T>()](float part) mutable {
    if (!from) from = get();
    set(Lerp(*from, to, part));
  });
}

Vec2 With(Vec2 v, Axis axis, float value) { return axis == Axis::X ? Vec2{value, v.y} : Vec2{v.x, value}; }

// What is moved by one axis is read anew each time: others may move it along the other axes meanwhile.
template <class V, class Get, class Set>
Tween AlongAxis(Axis axis, float to, float seconds, Get get, Set set) {
  auto along = [get, axis] {
    V v = get();
    if constexpr (std::is_same_v<V, Vec3>) {
      if (axis == Axis::Z) return v.z;
    }
    return axis == Axis::X ? v.x : v.y;
  };
  return Between(seconds, to, along, [get, set, axis](float value) { set(With(get(), axis, value)); });
}

template <class V, class Get, class Set>
Tween OfObject(Object& object, V to, float seconds, Get get, Set set) {
  Object* o = &object;  // the tween ends before it does
  return Between(
             seconds, to, [o, get] { return (o->*get)(); }, [o, set](V value) { (o->*set)(value); })
      .Of(object);
}
template <class Get, class Set>
Tween OfObject(Object& object, Axis axis, float to, float seconds, Get get, Set set) {
  Object* o = &object;
  return AlongAxis<Vec3>(
             axis, to, seconds, [o, get] { return (o->*get)(); }, [o, set](Vec3 value) { (o->*set)(value); })
      .Of(object);
}

// Stands in where there is nothing to move: it keeps the seconds, so it takes as long as the tween
// it replaces.
Tween Idle(Object& object, float seconds) {
  return Tween(seconds, [](float) {}).Of(object);
}

}  // namespace

// A curve wins over the ease, whichever was set last, and its value is passed on as it is, at the
// ends too. For an ease the ends are exactly 0 and 1, so rounding in Eased cannot leave the value
// beside its target.
void Tween::Reach(float part) {
  if (!curve_.Empty()) {
    at_(curve_.At(part));
  } else {
    at_(part <= 0 ? 0 : part >= 1 ? 1 : Eased(ease_, part));
  }
}

Tween MoveTo(Object& object, Vec3 position, float seconds) {
  return OfObject(object, position, seconds, &Object::Position, &Object::SetPosition);
}
Tween MoveTo(Object& object, Axis axis, float position, float seconds) {
  return OfObject(object, axis, position, seconds, &Object::Position, &Object::SetPosition);
}
Tween LocalMoveTo(Object& object, Vec3 position, float seconds) {
  return OfObject(object, position, seconds, &Object::LocalPosition, &Object::SetLocalPosition);
}
Tween LocalMoveTo(Object& object, Axis axis, float position, float seconds) {
  return OfObject(object, axis, position, seconds, &Object::LocalPosition, &Object::SetLocalPosition);
}
Tween ScaleTo(Object& object, float scale, float seconds) {
  return ScaleTo(object, Vec3{scale, scale, scale}, seconds);
}
Tween ScaleTo(Object& object, Vec3 scale, float seconds) {
  return OfObject(object, scale, seconds, &Object::LocalScale, &Object::SetLocalScale);
}
Tween ScaleTo(Object& object, Axis axis, float scale, float seconds) {
  return OfObject(object, axis, scale, seconds, &Object::LocalScale, &Object::SetLocalScale);
}

// Slerp between quaternions, not Lerp over three angles: from no rotation, 270 degrees about one
// axis goes back by 90, and 360 moves nothing, being the same rotation as 0.
Tween TurnTo(Object& object, Vec3 degrees, float seconds) {
  return Tween(seconds,
               [o = &object, to = Quat::Euler(degrees), from = std::optional<Quat>()](float part) mutable {
                 if (!from) from = o->LocalRotation();
                 o->SetLocalRotation(Slerp(*from, to, part));
               })
      .Of(object);
}

// The curve carries the whole shake: part is here the size of the swing, from -1 to 1, not
// progress. Its strengths are drawn when the tween is built, not when it plays.
Tween ShakeTurn(Object& object, float seconds, float degrees, int swings, float randomness) {
  Generator& random = Sequences::Get().random;
  // 10 swings a second over 0.5 seconds give 5, with keys at 0.2 to 0.8 between the ends. At least
  // 2, so that even a very short shake gets one swing.
  int count = std::max(2, int(float(swings) * seconds));
  std::vector<CurveKey> keys{{0, 0, 0, 0}};
  for (int i = 1; i < count; ++i) {
    float at = float(i) / float(count), strength = 1 - random.Float(0, randomness) / 180;
    // Sides alternate while the swing shrinks: a count of 5 without randomness gives 0.9, -0.8,
    // 0.7 and -0.6. This factor alone fades only towards half, so the key after the loop brings it
    // to 0.
    keys.push_back({at, (i % 2 ? 1 : -1) * strength * (1 - at / 2), 0, 0});
  }
  keys.push_back({1, 0, 0, 0});
  return Tween(seconds,
               [o = &object, degrees, rest = std::optional<Quat>()](float part) mutable {
                 if (!rest) rest = o->LocalRotation();
                 // Each step starts from rest, not from the step before, so nothing adds up and
                 // the final 0 restores the first rotation.
                 o->SetLocalRotation(*rest * Quat::AngleAxis(part * degrees, {0, 0, 1}));
               })
      .Ease(Curve(std::move(keys)))
      .Of(object);
}

Tween AnchoredMoveTo(Object& object, Vec2 position, float seconds) {
  RectTransform* rect = object.GetRect();
  if (!rect) return Idle(object, seconds);
  // Bound to the rectangle, not to the object, because the functions hold a bare pointer to that
  // component.
  return Between(
             seconds, position, [rect] { return rect->AnchoredPosition(); },
             [rect](Vec2 value) { rect->SetAnchoredPosition(value); })
      .Of(*rect);
}
Tween AnchoredMoveTo(Object& object, Axis axis, float position, float seconds) {
  RectTransform* rect = object.GetRect();
  if (!rect) return Idle(object, seconds);
  return AlongAxis<Vec2>(
             axis, position, seconds, [rect] { return rect->AnchoredPosition(); },
             [rect](Vec2 value) { rect->SetAnchoredPosition(value); })
      .Of(*rect);
}

namespace {

// The value of a public field, or none when there is no such field of this kind.
template <class T>
T* FieldOf(Component& component, std::string_view name) {
  const Field* field = component.Class().Fields().Find(name);
  // Kinds are compared by address. The cast is right only when they match, so an int field asked
  // for as float gives null.
  return field && field->kind == &FieldKindOf<T>::Get() ? static_cast<T*>(field->In(&component)) : nullptr;
}

template <class T>
Tween OfField(Component& component, T* value, T to, float seconds) {
  return Between(
             seconds, to, [value] { return *value; },
             [value, c = &component](T now) {
               *value = now;
               c->FieldsChanged();
             })
      .Of(component);
}

Tween NoSuchField(Component& component, std::string_view name, float seconds) {
  Report(LogKind::Warning, std::string(Sequence::kWarning) + ": " + component.Class().shortName + " has no field \"" +
                               std::string(name) + "\" that could change");
  return Idle(component.GetObject(), seconds);
}

}  // namespace

Tween FieldTo(Component& component, std::string_view field, float value, float seconds) {
  float* found = FieldOf<float>(component, field);
  return found ? OfField(component, found, value, seconds) : NoSuchField(component, field, seconds);
}

Tween ColourTo(Component& component, Colour colour, float seconds) {
  Colour* found = FieldOf<Colour>(component, "colour");
  return found ? OfField(component, found, colour, seconds) : NoSuchField(component, "colour", seconds);
}

Tween AlphaTo(Component& component, float alpha, float seconds) {
  float* found = FieldOf<float>(component, "alpha");
  if (!found) {
    // Points at one number inside the colour, so red, green and blue stay as others set them.
    if (Colour* colour = FieldOf<Colour>(component, "colour")) found = &colour->a;
  }
  return found ? OfField(component, found, alpha, seconds) : NoSuchField(component, "alpha", seconds);
}

// Bound to nothing unless the caller adds Of: what call refers to must last as long as the tween.
Tween ValueTo(float from, float to, float seconds, std::function<void(float)> call) {
  return Tween(seconds, [=](float part) { call(Lerp(from, to, part)); });
}
Tween CountTo(int from, int to, float seconds, std::function<void(int)> call) {
  // In double, as to - from could overflow an int and float loses whole numbers above 16777216.
  // From 0 to 10, part 0.25 is 2.5 and gives 3.
  return Tween(seconds,
               [=](float part) { call(int(std::lround(double(from) + (double(to) - double(from)) * double(part)))); });
}

}  // namespace engine
