// A page of the main window: no window of its own, but told the same.
#pragma once

#include "ui/facade.h"

class UIBase : public engine::Live {
 public:
  explicit UIBase(engine::Object* parent) : mParent(parent) {}

  virtual void OnInitBefore() {}
  virtual void OnInit() = 0;
  virtual void OnDeInit() = 0;
  virtual void OnOpen() = 0;
  virtual void OnClose() = 0;
  virtual void OnHandleNotification(const Notification& notification) = 0;
  virtual void OnLanguageChange() = 0;
  virtual std::any OnGetEvent(std::string_view /*eventName*/) { return {}; }

 protected:
  engine::Ref<engine::Object> mView, mParent;  // the panel, and what it lies in
};
