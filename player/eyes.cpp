/*
 * Reads the interface as it stands in this frame and turns it into a list of buttons with name,
 * text, look, price and badge. Look starts from Buttons, drops those that a tap would not reach,
 * fills in each entry through the helpers, and spreads the badges over the finished list at the
 * end. Nothing is kept between calls, and the entries hold bare pointers into the scene, so take a
 * new list once the interface has changed. EndFilm is the one that acts: it ends or closes a
 * running advertisement.
 */
#include "player/eyes.h"

#include <algorithm>

#include "ads/ad_film.h"
#include "app/driver.h"
#include "core/game_node.h"
#include "engine/numbers.h"
#include "engine/screen.h"
#include "media/resource_manager.h"
#include "screens/guide/pointer.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/red_node.h"
#include "ui/window_table.h"
#include "ui/window_ui.h"

using namespace engine;

namespace Eyes {
namespace {

// The search begins at the parent, so an object that carries a mediator itself is placed in the
// one around it.
Object* PlaceOf(const Object& object) {
  for (Object* above = object.Parent(); above; above = above->Parent()) {
    if (above->Get<MediatorCtrlBase>()) return above;
  }
  return nullptr;
}

// Rows of a list have one name: they are counted.
std::string PathFrom(const Object* place, const Object& object) {
  std::string path;
  for (const Object* one = &object; one && one != place; one = one->Parent()) {
    std::string name = one->name;
    const Object* above = one->Parent();
    // The order is added only where siblings share the name: a Cell of order 2 among several
    // becomes Cell2, a lone one stays Cell. A row's name therefore changes when its list grows
    // from one to two.
    if (above && std::ranges::count(above->Children(), name, [](auto& child) { return child->name; }) > 1)
      name += ToText(int(one->Order()));
    path = name + (path.empty() ? "" : "/") + path;
  }
  return path;
}

std::string SpriteOf(const Image* image) { return image && image->GetSprite() ? image->GetSprite()->name : ""; }

bool LooksGrey(const ButtonCtrl& button) {
  static constexpr const char* kGrey = "UIMaterial/GrayMaterial";
  const auto grey = ResourceManager::Load<Material>(kGrey);
  const Image* own = button.Get<Image>();
  // A sprite with grey in its name is settled here by whether the button is enabled; the tests of
  // tint and material below are not reached.
  if (SpriteOf(own).find("grey") != std::string::npos) return !button.Enabled();   // some tiles are of that colour
  if (own && own->GetColour().r < 0.7f && own->GetColour().a > 0.5f) return true;  // an arrow at its end
  const Image* first = own ? own : button.GetObject().GetBelow<Image>(Object::Which::OnlyActive);
  return !button.Enabled() || (first && grey && first->GetMaterial() == grey);
}

void ReadPrice(Button& one) {
  const GoldTextCtrl* price = one.button->GetObject().GetBelow<GoldTextCtrl>(Object::Which::OnlyActive);
  if (!price || !price->text || !price->image) return;
  const std::string sprite = SpriteOf(price->image.get());
  for (auto [name, currency] :
       {std::pair("Gold", Button::Gold), {"Diamond", Button::Diamonds}, {"Key", Button::Keys}}) {
    // With no match the currency stays Free, even if a price is read below.
    if (sprite.ends_with(name)) one.currency = currency;
  }
  std::string digits;
  std::ranges::copy_if(price->text->GetText(), std::back_inserter(digits), [](char c) { return c >= '0' && c <= '9'; });
  one.price = ParseNumber(digits, 0);
}

// A badge belongs to the button that it hangs on, or lies beside.
void ShowBadges(std::vector<Button>& buttons) {
  // Climbs from the badge one parent at a time, marks each listed button that is that object or
  // lies below it, and stops at the first level with a hit. A mediator ends the climb before it is
  // looked at, so a badge does not spread over a whole window.
  auto mark = [&](const Object& badge, int kind) {
    for (const Object* above = &badge; above && !above->Get<MediatorCtrlBase>(); above = above->Parent()) {
      bool found = false;
      for (Button& one : buttons) {
        const Object& button = one.button->GetObject();
        if (&button != above && !button.IsBelow(*above)) continue;
        one.badge = std::max(one.badge, kind), found = true;
      }
      // An active button that is not in the list may own the badge; climbing on would hand it to a
      // neighbour.
      if (found || above->GetBelow<ButtonCtrl>(Object::Which::OnlyActive)) return;  // its own may be covered
    }
  };
  for (RedNodeOneCtrl* badge : GameNode::m_Root->GetAllBelow<RedNodeOneCtrl>(Object::Which::OnlyActive)) {
    if (badge->count <= 0) continue;
    mark(badge->GetObject(), SpriteOf(badge->image.get()).find("Green") == std::string::npos ? 2 : 1);
  }
  for (GuideNoMaskCtrl* hand : GameNode::m_Root->GetAllBelow<GuideNoMaskCtrl>(Object::Which::OnlyActive)) {
    mark(hand->GetObject(), 2);
  }
}

}  // namespace

std::vector<ButtonCtrl*> Buttons() {
  if (!GameNode::m_Root) return {};
  auto all = GameNode::m_Root->GetAllBelow<ButtonCtrl>(Object::Which::OnlyActive);
  const Screen& screen = Screen::Get();
  std::erase_if(all, [&](ButtonCtrl* one) {  // some are only pictures of one, some lie on the menu's other pages
    // Only the centre counts: a button that is partly off the screen stays in while its middle is
    // inside.
    const Vec2 at = one->GetObject().GetRect()->WorldRect().Centre();
    return !one->Active() || !Rect{0, 0, Screen::kDesignWidth, screen.DesignHeight()}.Contains(at);
  });
  return all;
}

std::string Windows() {
  std::string all;
  for (const auto& row : UIResourceDefine::All()) {
    bool stays = row.id == WindowID_Main || row.id == WindowID_Battle || row.id == WindowID_Mask ||
                 row.State == UIResourceDefine::Untracked || row.id == WindowID_CurrencyBattleKey;
    if (!stays && WindowUI::IsWindowOpened(row.id)) all += " " + std::to_string(row.id);
  }
  return all;
}

bool EndFilm(bool seen) {
  for (auto& child : GameNode::m_Root->Children()) {
    AdFilm* film = child->Get<AdFilm>();
    if (!film || film->Doomed()) continue;
    seen ? film->Film->onEnd() : film->Close->onClick();
    return true;
  }
  return false;
}

std::string PlaceName(const Object& place) {
  return place.name == "offset" && place.Parent() ? place.Parent()->name : place.name;
}

std::vector<Button> Look() {
  std::vector<Button> all;
  for (ButtonCtrl* button : Buttons()) {
    if (!Driver::Reaches(button->GetObject())) continue;
    Button one{.button = button, .place = PlaceOf(button->GetObject()), .name = {}, .text = {}};
    one.name = (one.place ? PlaceName(*one.place) : "") + ":" + PathFrom(one.place, button->GetObject());
    for (const Text* text : button->GetObject().GetAllBelow<Text>(Object::Which::OnlyActive)) {
      if (text->Enabled() && !text->GetText().empty()) one.text += (one.text.empty() ? "" : " ") + text->GetText();
    }
    one.lit = !LooksGrey(*button);
    for (const char* name : {"Close", "close", "Refuse", "Cancel", "resfus"}) {
      one.closes = one.closes || button->closes || button->Name().find(name) != std::string_view::npos;
    }
    ReadPrice(one);
    all.push_back(std::move(one));
  }
  // Waits for the whole list, since one badge can mark several buttons.
  ShowBadges(all);
  return all;
}

}  // namespace Eyes
