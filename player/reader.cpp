#include "player/reader.h"

#include <algorithm>

#include "core/game_node.h"
#include "engine/draw_list.h"
#include "engine/screen.h"
#include "engine/ui/event_system.h"
#include "engine/ui/text.h"
#include "media/language_manager.h"
#include "player/eyes.h"
#include "ui/info_bubble.h"
#include "ui/mediator_ctrl_base.h"

using namespace engine;

namespace {

constexpr float kSmall = 15;  // a screen is 720 wide

struct Seen {
  Text* text;
  Rect ink;    // in the world
  bool whole;  // nothing of it is cut off
  float size;  // of its letters, in design units
};

Rect Ink(Text& text) {
  const TextLayout& letters = text.Letters();
  if (letters.glyphs.empty()) return {};
  const Rect box = text.GetRect().LocalRect();
  const float hem = text.Style().outline;
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  for (const Glyph& glyph : letters.glyphs) {
    low = {std::min(low.x, glyph.box.x), std::min(low.y, glyph.box.y)};
    high = {std::max(high.x, glyph.box.x + glyph.box.width), std::max(high.y, glyph.box.y + glyph.box.height)};
  }
  const Mat4& world = text.GetObject().World();
  const Vec3 from = world.Point({box.x + low.x + hem, box.y + low.y + hem, 0});
  const Vec3 to = world.Point({box.x + high.x - hem, box.y + high.y - hem, 0});
  return {std::min(from.x, to.x), std::min(from.y, to.y), std::fabs(to.x - from.x), std::fabs(to.y - from.y)};
}

Rect Common(const Rect& a, const Rect& b) {
  const float left = std::max(a.x, b.x), low = std::max(a.y, b.y);
  return {left, low, std::max(0.f, std::min(a.x + a.width, b.x + b.width) - left),
          std::max(0.f, std::min(a.y + a.height, b.y + b.height) - low)};
}

// As they are drawn: with the groups that fade them and the lists that cut them off.
void Gather(const Object& object, DrawScope scope, std::vector<Seen>& all) {
  for (auto& component : object.Components()) {
    if (auto* drawable = Cast<Drawable>(component.get()); drawable && drawable->Active()) drawable->Enter(scope);
  }
  if (scope.alpha < 0.5f) return;
  for (auto& component : object.Components()) {
    Text* text = Cast<Text>(component.get());
    if (!text || !text->Active() || text->GetText().empty() || text->GetColour().a < 0.5f) continue;
    const Rect ink = Ink(*text), left = scope.clip.width > 0 ? Common(ink, scope.clip) : ink;
    if (left.width * left.height <= 0.9f * ink.width * ink.height) continue;  // a list has moved it away
    const float wide = text->GetRect().LocalRect().width,
                scale = wide > 0 ? text->GetRect().WorldRect().width / wide : 1;
    all.push_back({text, ink, left.width >= ink.width - 4, text->Letters().fontSize * scale});
  }
  for (auto& child : object.Children()) {
    const bool own = child->Get<MediatorCtrlBase>() || child->Get<InfoBubble>();  // that one covers what it lies on
    if (child->Active() && !own) Gather(*child, scope, all);
  }
}

// Something that is drawn after it lies over its middle.
bool IsCovered(const Seen& one) {
  const Object& text = one.text->GetObject();
  Graphic* top = EventSystem::Get().Topmost(one.ink.Centre() / Screen::Get().UnitsPerPixel());
  if (!top || text.IsBelow(top->GetObject())) return false;
  for (const Object* own = &text; own->Parent(); own = own->Parent()) {
    for (const Object* other = &top->GetObject(); other->Parent(); other = other->Parent()) {
      if (own->Parent() == other->Parent()) return other->Order() > own->Order();
    }
  }
  return false;
}

bool IsLetter(std::string_view text, size_t at) {
  const auto c = uint8_t(text[at]);
  return std::isalpha(c) || (c >= 0xc3 && c <= 0xc9) || (c >= 0xd0 && c <= 0xd3);  // Latin, Cyrillic
}
bool BreaksWord(Text& text) {
  const std::string& all = text.GetText();
  if (all.find('<') != all.npos) return false;
  for (uint32_t at : text.Letters().lineStarts) {
    size_t before = at;
    while (before > 0 && (uint8_t(all[before - 1]) & 0xc0) == 0x80) --before;  // within a letter
    if (at > 0 && at < all.size() && before > 0 && IsLetter(all, at) && IsLetter(all, before - 1)) return true;
  }
  return false;
}

const Object* ButtonOf(const Object& text) {
  for (const Object* above = text.Parent(); above; above = above->Parent()) {
    if (above->Get<ButtonCtrl>()) return above;
  }
  return nullptr;
}

std::string Quote(const Text& text) { return "\"" + text.GetText().substr(0, 60) + "\""; }

}  // namespace

template <class F>
static void ForEachOpen(F&& call) {
  for (MediatorCtrlBase* place : GameNode::m_Root->GetAllBelow<MediatorCtrlBase>(Object::Which::OnlyActive)) {
    if (place->Active() && place->IsOpen()) call(place->GetObject());
  }
}

void Reader::Frame() {
  constexpr int kEvery = 30, kStands = 4;
  if (++frame_ % kEvery != 0) return;
  std::map<uint64_t, int> stands;
  ForEachOpen([&](const Object& place) {
    int& looks = stands[place.Id()] = stood_[place.Id()] + 1;
    if (looks == kStands) Read(place);
  });
  stood_ = std::move(stands);
}

void Reader::ReadAll() {
  ForEachOpen([&](const Object& place) { Read(place); });
}

void Reader::Read(const Object& place) {
  const std::string name = Eyes::PlaceName(place);
  if (read.insert(name).second && onNew) onNew(name);
  if (!read.insert(name + " " + LanguageManager::Get().GetLanguageString()).second) return;
  std::vector<Seen> all;
  Gather(place, {}, all);
  std::erase_if(all, IsCovered);
  const Rect screen{0, 0, Screen::Get().UnitsPerPixel() * float(Screen::Get().Width()), Screen::Get().DesignHeight()};
  auto bad = [&](const char* what, const Text& text, const std::string& more = {}) {
    if (onBad) onBad(name + ": " + Quote(text) + " " + what + more, text.GetObject());
  };
  for (size_t i = 0; i < all.size(); ++i) {
    const Seen& one = all[i];
    if (!screen.Contains(one.ink.Centre())) continue;
    const Rect inside = Common(one.ink, screen);
    if (inside.width < one.ink.width - 2 || inside.height < one.ink.height - 2) bad("leaves the screen", *one.text);
    if (BreaksWord(*one.text)) bad("breaks a word", *one.text);
    if (strict && !one.whole) bad("is cut", *one.text);
    if (strict && one.size < kSmall) bad("is small: ", *one.text, std::to_string(int(one.size)));
    const Object* button = ButtonOf(one.text->GetObject());
    const Rect field = button && button->GetRect() ? button->GetRect()->WorldRect() : Rect{};
    if (field.Contains(one.ink.Centre()) && one.ink.width > field.width + 2) bad("is wider than its button", *one.text);
    for (size_t k = 0; k < i; ++k) {
      const Rect common = Common(one.ink, all[k].ink);
      const float least = std::min(one.ink.width * one.ink.height, all[k].ink.width * all[k].ink.height);
      if (common.width * common.height <= 0.1f * least || std::min(common.width, common.height) < 5) continue;
      if (all[k].text->GetText() != one.text->GetText()) bad("lies on ", *one.text, Quote(*all[k].text));
    }
  }
}
