// Who gives the hero a skill: an angel, a demon, and an angel that shows videos.
#pragma once

#include "screens/events/event_window.h"

// Two gifts: one is free, the other costs a video.
class EventAngelUICtrl : public EventWindow {
 public:
  EventAngelUICtrl() : EventWindow({.reports = true, .missAngel = true}) {}
  engine::Ref<EventSkillCard> Skill, Heal;
  engine::Ref<ButtonCtrl> closebutton;
  engine::Ref<engine::Text> Text_CloseButton;

  void OnInit() override;
  void Offer() override;
  void OnLanguageChange() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(Skill, Heal, closebutton, Text_CloseButton)); }

 private:
  void Take(EventSkillCard& mine, EventSkillCard& other, std::function<void()> gift, const char* page);
  bool isSelectSkilled_ = false;
  int mFormid_ = 0, mGetid_ = 0;
};

// A skill for a loss; a video spares the hero the loss.
class EventDemonUICtrl : public EventWindow {
 public:
  EventDemonUICtrl() : EventWindow({.reports = true}) {}
  int PanelTime = 3;  // seconds to think it over
  engine::Ref<EventSkillCard> Skill;
  engine::Ref<engine::Text> text_content1, Text_CloseButton;  // the loss
  engine::Ref<ButtonCtrl> buttonClose, ButtonCtrl_close;      // signs; leaves

  void OnInit() override;
  void Offer() override;
  void OnLanguageChange() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f(FIELDS(PanelTime, Skill, text_content1, Text_CloseButton, buttonClose, ButtonCtrl_close));
  }

 private:
  std::string Loss() const;
  int mLoseid_ = 0, mGetid_ = 0, mFormid_ = 0;
  std::string lossText_;
};

// One of two skills for a video.
class EventAdUICtrl : public EventWindow {
 public:
  EventAdUICtrl() : EventWindow({.reports = true, .missAngel = true}) {}
  engine::Ref<EventSkillCard> Left_, Right_;

  void OnInit() override;
  void Offer() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f("Left", Left_)("Right", Right_); }

 private:
  void Take(int skill);
  int skills_[2] = {}, mFormid_ = 0;
};
