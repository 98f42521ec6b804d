#include "ads/ad_film.h"

#include "core/game_node.h"
#include "engine/numbers.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "engine/ui/event_system.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "ui/window_ui.h"

using namespace engine;

void ShowAdFilm(AdEnded ended) {
  auto screen = ResourceManager::Load<Template>("Ads/Film");
  if (!screen || !GameNode::m_Root.get() || AdFilm::Shown()) return ended(false);
  SoundManager::Get().PauseBackgroundMusic();
  auto& film = *screen->Instantiate(GameNode::m_Root).Get<AdFilm>();
  if (film.GetObject().Doomed()) return ended(false);  // broken: it has ended already
  // Beneath the tips alone: one of them says that the back key, pressed again, ends the game.
  if (Object* tips = GameNode::m_TipsUI) film.GetObject().SetOrder(tips->Order());
  film.ended = std::move(ended);
}

AdFilm* AdFilm::Shown() { return Scene::Get().FindComponent<AdFilm>(); }

void AdFilm::Created() {
  Film->onEnd.Add({this, [this] { End(true); }});
  Close->onClick.Add({this, [this] { End(false); }});
  RectChanged();
}

void AdFilm::RectChanged() {
  if (!Film || !Film->clip || !Picture) return;
  Vec2 screen = GetObject().GetRect()->Size(), film{float(Film->clip->width), float(Film->clip->height)};
  if (film.x <= 0 || film.y <= 0) return End(false);  // a broken film has no size, and never ends
  Picture->GetRect().SetSize(film * std::min(screen.x / film.x, screen.y / film.y));
}

void AdFilm::FrameStep() {
  if (!Film->Picture()) return;  // the first one is still being read
  if (Picture->Picture() != Film->Picture()) Picture->SetPicture(Film->Picture());
  Picture->SetColour({1, 1, 1, 1});
  Left->SetText(ToText(int(std::ceil(Film->Length() - Film->Time()))));
}

void AdFilm::End(bool seen) {
  if (GetObject().Doomed()) return;
  Film->Stop();
  SoundManager::Get().ResumeBackgroundMusic();
  Destroy(&GetObject());
  if (!WindowUI::Gaming()) EventSystem::Get().Uncovered();  // who taps at it as it ends means nothing below
  if (ended) std::exchange(ended, {})(seen);
}
