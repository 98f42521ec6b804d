// What a window does: a component on the child "offset" of its panel. All of it may be left out, and a window that only
// shows something needs no class of its own: it has this one.
//
//   class MailUICtrl : public MediatorCtrlBase {
//    public:
//     engine::Ref<engine::Text> Text_Empty;  // finds the child of its name
//     void OnOpen() override { UpdateList(); }
//     …
//   };
#pragma once

#include "core/undo.h"
#include "engine/object.h"
#include "ui/facade.h"
#include "ui/window_id.h"

class MediatorCtrlBase : public engine::Component {
 public:
  bool bInitSize = true;                  // its rectangle becomes as large as the screen
  WindowID mWindowID = WindowID_Invaild;  // that it serves

  virtual void OnInitBefore() {}
  virtual void OnInit() {}                    // once for each panel
  virtual void OnSetArgs(const std::any&) {}  // pages: from the window that they lie in
  virtual void OnOpen() {}
  virtual void OnLanguageChange() {}  // after OnOpen, and when the player chooses another language
  virtual void OnHandleNotification(const Notification&) {}  // what window_table.cpp lists, and what every window hears
  virtual std::any OnGetEvent(std::string_view /*eventName*/) { return {}; }
  virtual void OnClose() {}

  // What is begun here for a time ends when the window closes.
  core::Undo whileOpen;
  // Steps one after the other, also while the game is paused.
  engine::Sequence& Timeline() { return whileOpen.Kill(engine::Sequence::Make(this).Unscaled()); }
  void CloseWindow();
  bool IsOpen() const { return open_; }

  // --- from who shows it: the window's mediator, or the window that a page lies in ---
  void Init(WindowID id);
  void SetArgs(const std::any& value) { OnSetArgs(value); }
  void Open();
  void Close();

  void Fields(engine::Fields& f) { f(FIELDS(bInitSize)); }

 protected:
  // What the window was opened with. Missing: none, and a report. It lasts until the next such proxy.
  template <class P>
  const typename P::Transfer* Arguments() const {
    return std::any_cast<typename P::Transfer>(Data(P::NAME, typeid(typename P::Transfer)));
  }
  void CallOnClose(const char* proxy) const;  // what its opener wants to be told with

 private:
  void Fit();
  bool open_ = false;
  const std::any* Data(const char* proxy, const std::type_info& type) const;
};
