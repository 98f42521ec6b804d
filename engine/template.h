// An object tree that is cloned into the scene. Templates are XML in content/templates/, many small ones in one file:
//
//   <templates>
//     <object name="Game/Goods/Chest" layer="Goods" position="0 0 0" rotation="0 90 0" scale="1" active="true" tag="">
//       <BoxCollider size="1 1 1" trigger="true"/>               a component: an element named after its class
//       <Chest Lid="Body/Lid" prizes="1|2|3"/>                   its fields
//       <object name="Body"><MeshRenderer model="chest"/></object>  a child
//       <object name="Glow" use="Effect/Glow"/>                  a copy of another template as a child
//     </object>
//     <object name="Game/Goods/GoldChest" base="Game/Goods/Chest">   says only what differs
//       <Chest prizes="7"/>
//       <object name="Body" scale="1.2"/>
//     </object>
//   </templates>
//
// A field that refers to an object or component finds the child of its own name when nothing is said.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/fields.h"
#include "engine/object.h"

namespace engine {

class Template : public Asset {
 public:
  // The copy's name is the last part of the template's path.
  Object& Instantiate(Object* parent = nullptr) const;
  // The original; never in the scene. Its fields can be read.
  Object& Original() const { return *original_; }

 private:
  friend class TemplateLoader;
  Own<Object> original_;
};

// Stands for a component class that nobody has written yet.
class Placeholder : public Component {
 public:
  std::string className;
  static void Fields(engine::Fields<Placeholder>& f) { f("className", &Placeholder::className); }
};

}  // namespace engine
