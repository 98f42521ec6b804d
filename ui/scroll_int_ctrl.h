// Cards side by side, of which one lies in the middle and is the largest. However a finger leaves them, one comes to
// the middle. Only those near it exist; they are used again for the others.
//
//   class Chapters : public ScrollIntCtrl<ChapterCard> {};
//   <Chapters content="Content" copyItem="card" vertical="false"/>
//   <object name="card"> … <object name="Content" use="Kit/Row"/>
//   list->OnUpdateOne = [](int entry, ChapterCard& card) { … };
//   list->Init(7);
//   list->GotoInt(2, false);
#pragma once

#include <vector>

#include "engine/sequence.h"
#include "ui/scroll_rect_base.h"

class ScrollIntBase : public ScrollRectBase {
 public:
  engine::Ref<engine::Object> copyItem;      // the template; its width is that of every entry
  engine::Ref<engine::Object> mScrollChild;  // holds the cards, in the content
  float Speed = 3;                           // times the speed of the finger that lets go
  float Travel = 0.5f;                       // seconds to the entry that it is told to show
  engine::Callback<void()> OnBeginDragEvent;

  void SetScale(float min, float max) { minScale = min, maxScale = max; }  // of those beside the middle, and in it
  void Init(int count);
  void GotoInt(int index, bool playanimation);
  void Refresh();  // fills all cards anew
  void DeInit();
  int Current() const { return mCurrentIndex_; }
  int Count() const { return count_; }

  void Created() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) {
    ScrollRectBase::Fields(f), f(FIELDS(copyItem, mScrollChild, Speed, Travel, minScale, maxScale));
  }

 protected:
  virtual void Fill(int entry, engine::Object& card) = 0;
  virtual void Sized(int entry, engine::Object* card) = 0;  // it is the largest now
  virtual void Ended(int entry, engine::Object* card) = 0;  // the list rests on it

 private:
  float PlaceOf(int entry) const { return count_ > 1 ? float(entry) / float(count_ - 1) : 0; }
  float AllWidth() const { return itemWidth_ * float(std::max(count_ - 1, 0)); }
  engine::Object* CardOf(int entry) const;
  engine::Object& Take(int entry);
  void PutBack(engine::Ref<engine::Object>& card);
  void UpdateSize();
  void Settle();
  void Rest();
  void Stop();

  float minScale = 1, maxScale = 1.5f;
  int count_ = 0, mCurrentIndex_ = 0;
  float itemWidth_ = 0, offsetx_ = 360, lastscrollpos_ = -1, lastspeed_ = 0;
  bool settling_ = false;
  std::vector<engine::Ref<engine::Object>> cards_, spare_;  // by entry, or none
  engine::Ref<engine::Sequence> seq_;
};

// With the component T on every card. The last two are given none when the entry has no card.
template <class T>
class ScrollIntCtrl : public ScrollIntBase {
 public:
  engine::Callback<void(int entry, T& card)> OnUpdateOne;
  engine::Callback<void(int entry, T*card)> OnUpdateSize, OnScrollEnd;

 protected:
  void Fill(int entry, engine::Object& card) override {
    if (T* one = card.Get<T>()) OnUpdateOne(entry, *one);
  }
  void Sized(int entry, engine::Object* card) override { OnUpdateSize(entry, card ? card->Get<T>() : nullptr); }
  void Ended(int entry, engine::Object* card) override { OnScrollEnd(entry, card ? card->Get<T>() : nullptr); }
};
