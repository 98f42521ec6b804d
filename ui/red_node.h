// The badge of a button: something waits here.
//
//   <RedNodeCtrl/> with an empty child "child" where the badge belongs
//   RedNode->SetType(RedNodeType::eRedCount);
//   RedNode->SetValue(mails);                     0 hides it
#pragma once

#include "engine/state_machine.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

enum class RedNodeType {
  eInvalid = 0,
  eRedCount = 100,
  eRedEmpty = 110,
  eRedWear = 120,
  eRedNew = 130,
  eRedUp = 140,
  eGreenCount = 200,
  eGreenEmpty = 210,
  eGreenUp = 220,
  eWarning = 240,
};

class RedNodeOneCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> child;
  engine::Ref<engine::Text> text_count;
  engine::Ref<engine::Image> image, image_icon;
  int count = 0;

  void SetType(RedNodeType type);  // the number shows with the next value
  void SetValue(int value);
  void SetText(std::string_view text);  // of the types that count
  void SetAniEnable(bool bounces);

  void Activated() override;
  void Deactivated() override;
  void Fields(engine::Fields& f) { f(FIELDS(child, text_count, image, image_icon)); }

 private:
  void SetWidth(float width);
  void ShowWord();  // of the types that have one, in the player's language
  RedNodeType mType_ = RedNodeType::eInvalid;
};

// Its place in a panel. The badge itself is made when it is first needed.
class RedNodeCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> child;

  void SetType(RedNodeType type);
  void SetValue(int value);
  int Value() const { return badge_ ? badge_->count : 0; }
  void SetText(std::string_view text);
  void DestroyChild();
  void Fields(engine::Fields& f) { f("child", child, engine::Need::Optional); }

 private:
  RedNodeOneCtrl* mRedCtrl();
  engine::Ref<RedNodeOneCtrl> badge_;
};

// A mark that stays upright, however what it hangs on turns.
class TargetRedCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> child;
  void FrameStep() override { child->SetRotation({}); }
  void Fields(engine::Fields& f) { f(FIELDS(child)); }
};
