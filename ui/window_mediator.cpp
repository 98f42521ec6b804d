/*
 * Opens and closes windows while keeping their panels for the next time. OnRegister makes a panel
 * only when there is none or the old one is doomed, shows it and then calls the hooks; OnRemove
 * hides it again. MediatorBase passes the hooks on to the controller that ctrl() finds and starts,
 * and MediatorCtrlBase fits the panel to the screen and tracks whether it is open. What outlasts a
 * single opening lies in the WindowPanel that WindowUI holds under the mediator's name.
 */
#include "ui/window_mediator.h"

#include "core/error_reports.h"
#include "core/game_node.h"
#include "core/game_tools.h"
#include "core/layout_size.h"
#include "core/notify_const.h"
#include "core/run_doors.h"
#include "engine/clock.h"
#include "engine/template.h"
#include "engine/ui/rect_transform.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "ui/front_event_ctrl.h"
#include "ui/window_ui.h"

using namespace engine;
using UIResourceDefine::WindowData;

namespace {

constexpr const char* kFrame = "UIPanel/ACommon/PopUpParent";
constexpr float kCloses = 0.11f;  // seconds

// The three currency bars are one: who asks for the bar's places reaches whichever is shown.
const char* RegisteredName(const WindowData& row) {
  // WindowID_CurrencyEquip thus registers as "CurrencyModuleMediator", not as
  // "CurrencyEquipMediator"; the rest of its row stays its own.
  bool bar = row.id == WindowID_CurrencyEquip || row.id == WindowID_CurrencyBattleKey;
  return bar ? UIResourceDefine::Find(WindowID_Currency)->ClassName : row.ClassName;
}

WindowPanel& PanelOf(const WindowMediator& window) { return WindowUI::Get().panels[window.MediatorName]; }

void MakePanel(const WindowData& row, WindowPanel& made) {
  // Emptied first, since ctrl() looks for a controller only while the field is empty and would
  // otherwise hold on to the old panel's.
  made = {};
  Object* parent = UIResourceDefine::GetLayer(row.LayerType);
  if (row.isPop == UIResourceDefine::kPopUp) {
    made.frame = &ResourceManager::Load<Template>(kFrame)->Instantiate(parent);
    made.frame->name = row.ClassName;
    parent = made.frame.get();
  }
  made.panel = &ResourceManager::Load<Template>(WindowUI::PanelPath(row))->Instantiate(parent);
}

// What springs open and shuts: the frame of a pop-up, or a panel that says so itself.
FrontEventCtrl* MoverOf(const WindowPanel& window) {
  Object* moves = window.frame ? window.frame.get() : window.panel.get();
  return moves ? moves->Get<FrontEventCtrl>() : nullptr;
}

}  // namespace

// --- any window ---

WindowMediator::WindowMediator(const WindowData& data) : Mediator(RegisteredName(data)), row(data) {}

Object* WindowMediator::MonoView() const { return PanelOf(*this).panel.get(); }

std::vector<std::string_view> WindowMediator::ListNotificationInterests() const {
  using namespace NotifyConst;
  std::vector<std::string_view> names = {PUB_LANGUAGE_UPDATE, PUB_UI_UPDATE_CURRENCY, PUB_NETCONNECT_UPDATE,
                                         PUB_UI_UPDATE_PING};
  names.insert(names.end(), row.interests.begin(), row.interests.end());
  return names;
}
void WindowMediator::HandleNotification(const Notification& notification) {
  // The language notice is not used up here: OnHandleNotification gets it as well.
  if (notification == NotifyConst::PUB_LANGUAGE_UPDATE) OnLanguageChange();
  OnHandleNotification(notification);
}

void WindowMediator::OnRegister() {
  WindowPanel& mine = PanelOf(*this);
  // Reopened within kCloses, the panel would otherwise be hidden by the old closing: shut at 5.00
  // s and opened at 5.05 s, it would vanish at 5.11 s.
  if (mine.closing) mine.closing->Kill();
  OnRegisterBefore();
  bool made = !mine.panel || mine.panel->Doomed();
  if (made) MakePanel(row, mine);
  mine.lasttime = Clock::Get().RealTime();
  for (Object* part : {mine.panel.get(), mine.frame.get()}) {
    if (part) part->SetActive(true), part->SetLast();
  }
  if (FrontEventCtrl* mover = MoverOf(mine)) mover->Play(true);
  // The sound comes from the panel's own FrontEventCtrl, even where the frame is what moves.
  if (auto* own = mine.panel->Get<FrontEventCtrl>(); own && own->sound) SoundManager::Get().PlayUI(own->sound);
  if (made) OnRegisterOnce();
  OnRegisterEvery();
  OnLanguageChange();
}

void WindowMediator::OnRemove() {
  WindowPanel& mine = PanelOf(*this);
  if (FrontEventCtrl* mover = MoverOf(mine)) {
    mover->Play(false);
    Object& shown = mover->GetObject();
    // The panel stays visible until the closing movement has had its time, while OnRemoveAfter
    // below runs at once. Unscaled, so that a halted game clock does not leave the window
    // standing.
    mine.closing = &Sequence::Make(mover).Wait(kCloses).Call([&shown] { shown.SetActive(false); }).Unscaled();
  } else if (mine.panel) {
    mine.panel->SetActive(false);
  }
  OnRemoveAfter();
}

// --- those with a controller ---

MediatorCtrlBase* MediatorBase::ctrl() const {
  WindowPanel& mine = PanelOf(*this);
  if (!mine.ctrl && mine.panel) {
    Object* offset = mine.panel->Find("offset");
    mine.ctrl = offset ? offset->Get<MediatorCtrlBase>() : nullptr;
    // The field is set before Init runs, so a call of ctrl() from within Init gets the same
    // controller and does not start it twice. Without a panel, an "offset" or a controller the
    // result is null, which callers must check.
    if (mine.ctrl) mine.ctrl->Init(row.id);
  }
  return mine.ctrl.get();
}

// A fight waits behind whatever pops up: the window that it was opened from may close first.
void MediatorBase::OnRegisterEvery() {
  MediatorCtrlBase* window = ctrl();
  if (!window) return;
  // Taken before Open, so time is already held when OnOpen runs; Close gives it back.
  if (row.isPop == UIResourceDefine::kPopUp && WindowUI::Gaming()) window->whileOpen.Keep(GameLogic::HoldTime());
  window->Open();
}
void MediatorBase::OnLanguageChange() {
  if (MediatorCtrlBase* window = ctrl()) window->OnLanguageChange();
}
void MediatorBase::OnHandleNotification(const Notification& notification) {
  if (MediatorCtrlBase* window = ctrl()) window->OnHandleNotification(notification);
}
void MediatorBase::OnRemoveAfter() {
  if (MediatorCtrlBase* window = ctrl()) window->Close();
}
std::any MediatorBase::GetEvent(std::string_view eventName) {
  MediatorCtrlBase* window = ctrl();
  return window ? window->OnGetEvent(eventName) : std::any();
}

// --- controllers ---

// As high as the design at least: on a squarer screen everything becomes smaller.
void MediatorCtrlBase::Fit() {
  RectTransform* rect = GetObject().GetRect();
  if (!bInitSize || !rect) return;
  // A ratio of 2.2 is above 1.78 and keeps scale 1; one of 1.33 takes the screen's size and
  // shrinks by HeightScale(). Exactly 16:9 goes the second way.
  bool tall = GameLogic::ScreenRatio() > 16.f / 9;
  rect->SetSize(tall ? Vec2{float(GameLogic::Width), float(GameLogic::Height())} : GameLogic::ScreenSize());
  float scale = tall ? 1 : GameLogic::HeightScale();
  GetObject().SetLocalScale({scale, scale, 1});
}
void MediatorCtrlBase::Init(WindowID id) {
  mWindowID = id;
  // Comes before Fit, which reads bInitSize, so a controller that changes it here is still heeded.
  OnInitBefore();
  Fit();
  Screen::Get().onResize.Add({this, &MediatorCtrlBase::Fit});
  OnInit();
}
void MediatorCtrlBase::Open() {
  Fit();
  open_ = true;
  OnOpen();
}
void MediatorCtrlBase::Close() {
  // Cleared before OnClose, so that afterwards open_ is true only if OnClose opened the window
  // again. In that case the new hold must stay; otherwise the second End drops whatever OnClose
  // itself has kept.
  open_ = false;
  whileOpen.End();  // OnClose may open the window again, which begins anew
  OnClose();
  if (!open_) whileOpen.End();
}
void MediatorCtrlBase::CloseWindow() { WindowUI::CloseWindow(mWindowID); }

const std::any* MediatorCtrlBase::Data(const char* name, const std::type_info& type) const {
  auto* proxy = Facade::Instance().RetrieveProxy(name);
  // The type must match exactly; an empty Data and one of another type are reported alike. The
  // pointer leads into the proxy's own value, so it is good only as long as that value stays in
  // place.
  if (proxy && proxy->Data.type() == type) return &proxy->Data;
  SdkManager::Bugly_Report(Class().shortName, std::string("OnOpen ") + name + (proxy ? ".Data is null" : " is null"));
  return nullptr;
}
void MediatorCtrlBase::CallOnClose(const char* name) const {
  if (auto* proxy = Facade::Instance().RetrieveProxy(name)) proxy->Event_Para0();
}
