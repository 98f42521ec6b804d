// A window between its opening and its closing. Its panel, its frame and its controller are kept when it closes, for
// the next time.
#pragma once

#include "core/factory.h"
#include "ui/facade.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/window_table.h"

// Windows that do their work here derive from it, and stand in screens/mediators.cpp; all others have a controller on
// their panel.
class WindowMediator : public Pivotra::Patterns::Mediator {
 public:
  explicit WindowMediator(const UIResourceDefine::WindowData& row);
  const UIResourceDefine::WindowData& row;

  virtual void OnRegisterBefore() {}
  virtual void OnRegisterOnce() {}   // the panel is new
  virtual void OnRegisterEvery() {}  // at each opening
  virtual void OnLanguageChange() {}
  virtual void OnHandleNotification(const Notification&) {}
  virtual void OnRemoveAfter() {}

  engine::Object* MonoView() const;  // the panel

  std::vector<std::string_view> ListNotificationInterests() const final;
  void HandleNotification(const Notification& notification) final;
  void OnRegister() final;
  void OnRemove() final;
};

// Hands everything to the panel's controller.
class MediatorBase : public WindowMediator {
 public:
  using WindowMediator::WindowMediator;
  MediatorCtrlBase* ctrl() const;

  void OnRegisterEvery() override;
  void OnLanguageChange() override;
  void OnHandleNotification(const Notification& notification) override;
  void OnRemoveAfter() override;
  std::any GetEvent(std::string_view eventName) override;
};

// By the names of the window table.
using WindowMediators = core::Factory<WindowMediator, const UIResourceDefine::WindowData&>;
