/*
 * Draws badges by a table of looks. RedNodeCtrl makes the badge from a template when it is first
 * needed and passes calls on to it; RedNodeOneCtrl finds its type in kLooks and sets pictures,
 * text, width and bounce by that row. The type has to come before the number, because SetText
 * drops its text until a type that counts is set.
 */
#include "ui/red_node.h"

#include "core/game_tools.h"
#include "engine/numbers.h"
#include "engine/template.h"
#include "media/language_manager.h"
#include "media/sprite_manager.h"

using namespace engine;

namespace {

// With words the text is visible. It comes from SetValue or SetText if counts is set too, and from
// the language table otherwise.
struct Look {
  RedNodeType type;
  const char* dot;
  const char* icon;  // none: hidden
  bool words, counts, bounces;
};
constexpr float kDot = 40;  // its width
constexpr const char *kRed = "UICommon_RedNode", *kGreen = "UICommon_GreenNode";
constexpr Look kLooks[] = {
    {RedNodeType::eRedCount, kRed, nullptr, true, true, true},
    {RedNodeType::eRedEmpty, kRed, nullptr, false, false, true},
    {RedNodeType::eRedWear, kRed, "UICommon_RedNode_Wear", false, false, true},
    {RedNodeType::eRedNew, "UICommon_RedNode_New", nullptr, true, false, true},
    {RedNodeType::eRedUp, kRed, "UICommon_RedNode_Up", false, false, true},
    {RedNodeType::eGreenCount, kGreen, nullptr, true, true, false},
    {RedNodeType::eGreenEmpty, kGreen, nullptr, false, false, false},
    {RedNodeType::eGreenUp, kGreen, "UICommon_RedNode_Up", false, false, false},
    {RedNodeType::eWarning, kRed, "UICommon_RedNode_Combine", false, false, true},
};
// Null for a type without a row, such as eInvalid; callers then change nothing.
const Look* Find(RedNodeType type) {
  for (const Look& look : kLooks) {
    if (look.type == type) return &look;
  }
  return nullptr;
}

}  // namespace

void RedNodeOneCtrl::SetType(RedNodeType type) {
  // The same type again does nothing, so the bounce does not start over.
  if (std::exchange(mType_, type) == type) return;
  const Look* look = Find(type);
  if (!look) return;
  image->SetEnabled(true);
  image->SetSprite(SpriteManager::GetUICommon(look->dot));
  image_icon->SetEnabled(look->icon);
  if (look->icon) image_icon->SetSprite(SpriteManager::GetUICommon(look->icon));
  text_count->SetEnabled(look->words);
  // Back to a dot first: ShowWord widens only the types with a word, and the badge may have been
  // wide before.
  SetWidth(kDot);
  ShowWord();
  SetAniEnable(look->bounces);
}
void RedNodeOneCtrl::ShowWord() {
  const Look* look = Find(mType_);
  if (!look || !look->words || look->counts) return;
  text_count->SetText(LanguageManager::Get().GetLanguageByTID("red_new"));
  // A word 50 wide makes a badge of 72; one of 10 stays at 40.
  SetWidth(std::max(kDot, text_count->PreferredWidth() + 22));
}
void RedNodeOneCtrl::Activated() {
  LanguageManager::Get().onChange.Add({this, &RedNodeOneCtrl::ShowWord});
  // The language may have changed while the badge was inactive and did not listen.
  ShowWord();
}
void RedNodeOneCtrl::Deactivated() {
  if (LanguageManager::Exists()) LanguageManager::Get().onChange.Remove({this, &RedNodeOneCtrl::ShowWord});
}
// Grows to the left: what it hangs on may stand at the edge of the screen.
void RedNodeOneCtrl::SetWidth(float width) {
  for (Graphic* part : {static_cast<Graphic*>(image.get()), static_cast<Graphic*>(text_count.get())}) {
    RectTransform& rect = part->GetRect();
    // At a width of 72 the middle moves to -16, so the right edge stays at 20, where a dot has it.
    rect.SetAnchoredPosition({(kDot - width) / 2, rect.AnchoredPosition().y});
    rect.SetSize({width, rect.Height()});
  }
}
void RedNodeOneCtrl::SetValue(int value) {
  // Kept for types without a number too, since RedNodeCtrl::Value reads it.
  count = value;
  SetText(value < 1 ? "" : ToText(value));
}
void RedNodeOneCtrl::SetText(std::string_view text) {
  const Look* look = Find(mType_);
  if (look && look->counts) text_count->SetText(text);
}
void RedNodeOneCtrl::SetAniEnable(bool bounces) {
  if (auto* ani = Get<StateMachine>()) {
    ani->SetEnabled(bounces);
    if (bounces) ani->Play("Bounce");
  }
  if (!bounces) child->GetRect()->SetAnchoredPosition({0, 0});
}

RedNodeOneCtrl* RedNodeCtrl::mRedCtrl() {
  // Null without a child or a template, so callers check the result.
  if (!badge_ && child) {
    engine::Object* made = engine::MakeFrom("UIPanel/ACommon/RedNodeOne", child.get());
    if (made) badge_ = made->Get<RedNodeOneCtrl>();
  }
  return badge_.get();
}
void RedNodeCtrl::SetType(RedNodeType type) {
  if (auto* badge = mRedCtrl()) badge->SetType(type);
}
void RedNodeCtrl::SetText(std::string_view text) {
  if (auto* badge = mRedCtrl()) badge->SetText(text);
}
void RedNodeCtrl::SetValue(int value) {
  if (!child) return;
  child->SetActive(value > 0);
  // Zero makes no badge only to hide it, but one that exists still gets the value.
  if (auto* badge = value > 0 ? mRedCtrl() : badge_.get()) badge->SetValue(value);
}
void RedNodeCtrl::DestroyChild() {
  if (badge_) DestroyNow(&badge_->GetObject());
}
