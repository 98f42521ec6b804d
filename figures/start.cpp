// From nothing to what the player sees first.
#include "app/game.h"
#include "engine/graphics/graphics.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "figures/figures.h"

using namespace engine;

// Each of three rounds makes a new Game, steps it until the wanted state is there and takes a
// picture. The Game lives inside the timed work, so its construction and its end both count.
void StartFigures() {
  EngineOptions options;
  options.content = Resources::UsualFolder();
  int calls = 0;
  auto start = [&](Game::Opening opening, auto&& ready) {
    return BestMs(3, [&] {
      Game game(options, opening);
      // At least one frame runs, even where ready is true at once.
      do game.Frame();
      while (!ready());
      TakePicture(720, 1280);
      calls = Graphics::Get().LastPicture().drawCalls;
    });
  };
  Print("start_picture_ms", start(Game::Opening::Shown, [] { return true; }), "ms");
  Print("start_menu_ms", start(Game::Opening::Skipped, [] { return Scene::Get().Find("battleui/Play"); }), "ms");
  // Every start overwrites the count, so this one belongs to the menu.
  Print("menu_draw_calls", calls, "calls");
}
