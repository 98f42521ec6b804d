// Obstacles look different from chapter to chapter and from one to the next: when it is made, each takes one of the
// pictures of its kind, with odds that depend on the chapter. Then this component is gone.
#pragma once

#include "engine/object.h"
#include "maps/cells.h"
#include "media/sprite_manager.h"

// A picture of stone (1), grass (2), wood (3) or fence (4) as the current chapter has them, and its shadow. None: the
// template's own stays.
SpriteManager::Picture GetRandomElement(int elementid);
SpriteManager::Picture GetElementShadow(int elementid);

// What stands on an obstacle by its picture, and moves by itself: candles, loose petals.
void Adorn(engine::Object& picture, Cell at);

class MapGoodBase : public engine::Component {
 public:
  void Created() override;

 protected:
  virtual void OnAwake() {}
  void SetPicture(std::string_view child, const SpriteManager::Picture& picture);
};

class MapGood1001 : public MapGoodBase {
 protected:
  void OnAwake() override;
  virtual int elementid() const { return 1; }
};
class MapGood1007 : public MapGood1001 {
  int elementid() const override { return 2; }
};
class MapGood1009 : public MapGood1001 {
  int elementid() const override { return 3; }
};
class MapGood1008 : public MapGood1001 {
  int elementid() const override { return 4; }
};
class MapGood1004 : public MapGoodBase {  // spikes
  void OnAwake() override;
};
class MapGood1010 : public MapGoodBase {
  void OnAwake() override;
  virtual const char* picture() const { return "longstone"; }
};
class MapGood1011 : public MapGood1010 {
  const char* picture() const override { return "rock"; }
};
