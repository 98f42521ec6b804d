/*
 * Gives a newly made obstacle its pictures. Created runs OnAwake once, where each kind names the
 * children to change and SetPicture swaps their sprites, and then the component destroys itself.
 * Random pictures come from a table of weights for the current chapter, while shadows go by
 * element alone. Adorn works apart from this and hangs extra templates on a picture, found by the
 * path of its sprite.
 */
#include "modes/map_goods.h"

#include <cstdlib>

#include "battle/battle_module_data.h"
#include "core/weight_random.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/template.h"
#include "media/resource_manager.h"
#include "tables/chapters.h"
#include "tables/registry.h"

namespace {

// How often each picture of an element is taken, by chapter and element. Later chapters repeat these.
constexpr int kElements = 4;
using Weights = std::vector<int>;
// Rows go by tiled ID and columns by element, both counted from 1. A weight's place in its list is
// the picture's number, so {15, 1, 1} takes picture 1 in 15 of 17 draws.
const Weights kWeights[][kElements] = {
    {{7, 1}, {7, 1}, {1, 1}, {1}}, {{15, 1, 1}, {9, 1}, {1}, {1}}, {{7, 1}, {7, 1}, {1}, {1}},
    {{7, 1}, {7, 1}, {1}, {1}},    {{15, 1}, {9, 1}, {1}, {1}},    {{7, 1}, {7, 1}, {1}, {1}},
    {{7, 1}, {7, 1}, {1, 1}, {1}}, {{15, 1, 1}, {9, 1}, {1}, {1}}, {{7, 1}, {7, 1}, {1}, {1}},
    {{7, 1}, {7, 1}, {1, 1}, {1}}, {{15, 1}, {9, 1}, {1}, {1}},    {{7, 1}, {7, 1}, {1}, {1}},
};

}  // namespace

SpriteManager::Picture GetRandomElement(int elementid) {
  int tiled = Tables().Stage_Level_stagechapter().GetTiledID(BattleModuleData::Get().Level_CurrentStage());
  if (tiled < 1 || tiled > int(std::size(kWeights)) || elementid < 1 || elementid > kElements) return nullptr;
  Vyx::Util::WeightRandom variants;
  int variant = 0;
  for (int weight : kWeights[tiled - 1][elementid - 1]) variants.Add(++variant, weight);
  return SpriteManager::GetMap("element0" + std::to_string(elementid) + "0" + std::to_string(variants.GetRandom()));
}
SpriteManager::Picture GetElementShadow(int elementid) {
  return SpriteManager::GetMap("elementshadow0" + std::to_string(elementid));
}

void Adorn(engine::Object& picture, Cell at) {
  auto* drawn = picture.Get<engine::SpriteRenderer>();
  if (!drawn || !drawn->sprite) return;
  constexpr int kMiddle = 5;
  // At y = 0, columns 4 and 6 both give 6 and get one, while column 5 gives 0 and gets none until
  // y = 6.
  const bool some = (6 * std::abs(at.x - kMiddle) + at.y) % 12 >= 6;  // half of them, alike on both sides of a room
  // An empty entry skips the load, so such places get only what is under "On/".
  for (const char* which : {"On/", some ? "OnSome/" : ""}) {
    auto original = *which ? ResourceManager::Load<engine::Template>(which + drawn->sprite->path) : nullptr;
    if (!original) continue;
    engine::Object& made = original->Instantiate(&picture);
    made.name = "On";
    for (auto* part : made.GetAllBelow<engine::SpriteRenderer>()) part->order = drawn->order;
  }
}

void MapGoodBase::Created() {
  OnAwake();
  engine::Destroy(this);
}

// A missing child, a child without a renderer or a null picture changes nothing.
void MapGoodBase::SetPicture(std::string_view child, const SpriteManager::Picture& picture) {
  engine::Object* found = GetObject().Find(child);
  auto* sprite = found ? found->Get<engine::SpriteRenderer>() : nullptr;
  if (sprite && picture) sprite->sprite = picture;
}

void MapGood1001::OnAwake() {
  SetPicture("child/good", GetRandomElement(elementid()));
  SetPicture("child/shadow", GetElementShadow(elementid()));
}
void MapGood1010::OnAwake() {
  SetPicture("child/good", SpriteManager::GetMap(picture()));
  SetPicture("child/shadow", GetElementShadow(1));
}
void MapGood1004::OnAwake() { SetPicture("child/spike/spikes/sprite", SpriteManager::GetMap("element1201")); }
