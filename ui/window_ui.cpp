#include "ui/window_ui.h"

#include "core/game_node.h"
#include "engine/sequence.h"
#include "engine/template.h"
#include "engine/ui/graphic.h"
#include "media/resource_manager.h"

using namespace engine;

namespace {

struct Row {
  WindowID id;
  const char* panel;
  SceneNode& layer;
  const char* popsUp = nullptr;  // the part of the panel that springs open; "" is all of it
};
const Row kRows[] = {
    {WindowID_Main, "Main/Window", GameNode::m_UIMain},
    {WindowID_Battle, "UIPanel/BattleUIPanel", GameNode::m_InGame},
    {WindowID_Loading, "UIPanel/LoadingUIPanel", GameNode::m_FrontMask},
    {WindowID_Login, "UIPanel/LoginUIPanel", GameNode::m_Front},
    {WindowID_SettingDebug, "UIPanel/SettingDebugUIPanel", GameNode::m_FrontEvent, ""},
    {WindowID_Language, "UIPanel/LanguageUIPanel", GameNode::m_FrontEvent, "Panel"},
    {WindowID_VideoPlay, "UIPanel/VideoUIPanel", GameNode::m_Front},
    {WindowID_ForceUpdate, "UIPanel/ForceUpdateUIPanel", GameNode::m_FrontNet, "Panel"},
};

const Row* FindRow(int id) {
  for (const Row& row : kRows) {
    if (row.id == id) return &row;
  }
  return nullptr;
}

}  // namespace

void PopUp(Object& panel) {
  panel.SetActive(true);
  panel.SetLocalScale({0.8f, 0.8f, 1});
  Play(ScaleTo(panel, {1, 1, 1}, 0.25f).Ease(Ease::OutBack)).Unscaled();
}

bool WindowUI::CanShow(WindowID id) {
  const Row* row = FindRow(id);
  return row && ResourceManager::Load<Template>(row->panel);
}

bool WindowUI::ShowWindow(WindowID id) {
  WindowUI& all = Get();
  if (Object* panel = all.Find(id)) return panel->SetLast(), true;
  const Row* row = FindRow(id);
  if (!row || !CanShow(id) || !row->layer.get()) return false;
  auto made = ResourceManager::Load<Template>(row->panel);
  if (!made) return false;
  Object& panel = made->Instantiate(row->layer);
  all.open_.push_back({id, &panel});
  if (row->popsUp) {
    Object* part = *row->popsUp ? panel.Find(row->popsUp) : &panel;
    if (part) PopUp(*part);
  }
  if (auto* window = panel.Get<MediatorCtrlBase>()) {
    window->OnInit();
    window->OnOpen();
    window->OnLanguageChange();
  }
  all.OnInGameWindowOpen(id, all.OpenIds());
  return true;
}

void WindowUI::CloseWindow(WindowID id) {
  WindowUI& all = Get();
  Object* panel = all.Find(id);
  if (!panel) return;
  std::erase_if(all.open_, [id](const Open& one) { return one.id == id; });
  if (auto* window = panel->Get<MediatorCtrlBase>()) window->OnClose();
  Destroy(panel);
  all.OnInGameWindowClose(id, all.OpenIds());
}

Object* WindowUI::Find(int id) const {
  for (const Open& one : open_) {
    if (one.id == id && one.panel && !one.panel->Doomed()) return one.panel.get();
  }
  return nullptr;
}

std::vector<int> WindowUI::OpenIds() const {
  std::vector<int> ids;
  for (const Open& one : open_) ids.push_back(one.id);
  return ids;
}

void WindowUI::SendNotification(std::string_view name) {
  if (name != "PUB_LANGUAGE_UPDATE") return;
  for (int id : OpenIds()) {
    Object* panel = Find(id);
    if (auto* window = panel ? panel->Get<MediatorCtrlBase>() : nullptr) window->OnLanguageChange();
  }
}

// Nothing is seen of it; it only takes the touches.
void WindowUI::ShowMask(bool show) {
  masks_ = std::max(0, masks_ + (show ? 1 : -1));
  if (!mask_ && masks_ && GameNode::m_FrontMask) {
    if (auto made = ResourceManager::Load<Template>("UIPanel/Mask")) mask_ = &made->Instantiate(GameNode::m_FrontMask);
  }
  if (mask_) mask_->SetActive(masks_ > 0);
}

void WindowUI::ReOpenMain() {
  if (!IsWindowOpened(WindowID_Main)) return;
  CloseWindow(WindowID_Main);
  ShowWindow(WindowID_Main);
}
