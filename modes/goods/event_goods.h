// Who waits in a room with something to offer: an angel, a merchant, a wheel. The hero touches it, and its window
// opens.
//
// The templates of the goods 9001 and above say which window that is.
#pragma once

#include "battle/pause_object.h"
#include "engine/clip_player.h"
#include "engine/collider.h"
#include "engine/graphics/scene_text.h"
#include "engine/sequence.h"
#include "save/battle_in.h"

// The bubble over it: calls the hero from afar, and greets it when it comes. Neither it nor the name is seen during a
// fight, which they would hide.
class GoodsEventEmojiCtrl : public engine::Component {
 public:
  int id = 0;  // of the goods
  engine::Ref<engine::SceneText> text, Title;
  engine::Ref<engine::ClipPlayer> ani;

  void SetNear(bool near);

  void Activated() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(id))("Text", text)(FIELDS(Title))("child", ani, engine::Need::Optional); }
};

// Opens its window once, and is gone. It needs a moment before it can be touched: a hero who has just come, or who
// stands where it appears, first sees it.
class EventWindowCtrl : public PauseObject {
 public:
  int windowID = 0, NPCId = 0;  // WindowID; who teaches skills has a number
  engine::Ref<engine::Object> shadow;
  engine::Ref<GoodsEventEmojiCtrl> eMojiCtrl;
  engine::Ref<engine::ClipPlayer> ani;
  std::string MissAction;  // the clip in which it leaves; backwards it comes
  LocalSave::RoomFigure place;

  bool Waits() const;  // its offer has been neither taken nor refused

  void Created() override;
  void Activated() override;
  void TriggerBegin(const engine::Contact& contact) override { Touched(contact); }
  void CollisionBegin(const engine::Contact& contact) override { Touched(contact); }
  void Fields(engine::Fields& f) {
    f(FIELDS(windowID, NPCId, MissAction))("shadow", shadow, engine::Need::Optional)(
        "Emotion_BG", eMojiCtrl, engine::Need::Optional)("child", ani, engine::Need::Optional);
  }

 protected:
  void UpdateProcess() override;

 private:
  void Touched(const engine::Contact& contact);
  void OpenUI();
  engine::Ref<engine::Collider> mSphere_;
  bool bEvent_ = false;
  bool opened_ = false, left_ = false;  // its window
  float starttime_ = 0, touchedtime_ = 0;
};

// Stays, and opens its window each time that the hero comes.
class EventNormalWindowCtrl : public engine::Component {
 public:
  int windowID = 0;
  engine::Ref<GoodsEventEmojiCtrl> eMojiCtrl;
  engine::Ref<engine::ClipPlayer> ani;
  std::string MissAction = "Event_Angel_Miss";

  void Created() override;
  void TriggerBegin(const engine::Contact& contact) override;
  void TriggerEnd(const engine::Contact& contact) override;
  void Fields(engine::Fields& f) {
    f(FIELDS(windowID, MissAction))("Emotion_BG", eMojiCtrl, engine::Need::Optional)("child", ani,
                                                                                     engine::Need::Optional);
  }
};
