// Figures of objects: what making, reusing and stepping them costs.
#include "engine/engine.h"
#include "core/template_pool.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "figures/figures.h"

namespace {

using namespace engine;

class Walker : public Component {
 public:
  Ref<Object> Joint;
  std::vector<int> numbers;
  float speed = 1;
  void FrameStep() override { at_ += speed; }
  void Fields(engine::Fields& f) { f(FIELDS(Joint, numbers, speed)); }

 private:
  float at_ = 0;
};

// A body as monsters have them: 20 parts, most with something to draw, some with work to do.
void AddBody() {
  std::string xml = "<object><CapsuleCollider/><MeshRenderer/>";
  for (int i = 0; i < 5; ++i) {
    xml +=
        "<object name='limb'><MeshRenderer/><Walker numbers='1|2|3'/><object name='Joint'/>"
        "<object name='hand'><MeshRenderer/></object><object name='claw'><MeshRenderer/></object></object>";
  }
  Resources::Get().AddFile({"Body", "object", xml + "</object>", "", 1});
}

void Copies() {
  Engine engine{{}};
  Classes::Get().Add<Walker>();
  AddBody();
  auto body = Resources::Get().Load<Template>("Body");
  constexpr int kCopies = 200;
  double made = BestMs(30, [&] {  // and ended again
    for (int i = 0; i < kCopies; ++i) DestroyNow(&body->Instantiate());
  });
  Print("clone_20_us", made / kCopies * 1000, "us");

  TemplatePool pool({.parking = GameNode::m_PoolParent});  // as a battle's
  std::vector<Object*> copies;
  for (int i = 0; i < kCopies; ++i) copies.push_back(pool.Get("Body"));
  double taken = BestMs(30, [&] {  // and put back before
    for (Object*& copy : copies) {
      pool.Cache(copy);
      copy = pool.Get("Body");
    }
  });
  Print("pool_take_us", taken / kCopies * 1000, "us");
}

void Steps() {
  Engine engine{{}};
  for (int i = 0; i < 1000; ++i) {
    Object& object = Object::Make("walker");
    Object::Make("Joint", &object);
    object.Add<Walker>();
  }
  engine.Frame();
  Print("objects_1000_frame_ms", BestMs(200, [&] { engine.Frame(); }), "ms");
}

}  // namespace

void EngineFigures() {
  Copies();
  Steps();
}
