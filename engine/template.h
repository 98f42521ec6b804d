// An object tree that is cloned into the scene. Templates are XML in content/templates/, many small ones in one file:
//
//   <templates>
//     <object name="Game/Goods/Chest" layer="Goods" position="0 0 0" rotation="0 90 0" scale="1" active="true" tag="">
//       <BoxCollider size="1 1 1" trigger="true"/>               a component: an element named after its class
//       <Chest Lid="Body/Lid" prizes="1|2|3"/>                   its fields
//       <object name="Body"><MeshRenderer model="chest"/></object>  a child
//       <object name="Glow" use="Effect/Glow" scale="2"/>        a copy of another template as a child, changed
//     </object>
//     <object name="Game/Goods/GoldChest" base="Game/Goods/Chest">   says only what differs
//       <Chest prizes="7"/>
//       <object name="Body" scale="1.2"/>
//       <object name="Lid/Lock" active="false"/>                 deeper down: below the first child called Lid
//     </object>
//   </templates>
//
// A field that refers to an object or component finds the child of its own name when nothing is said. What is named
// with a path is looked for below the component's own object ("." is that object itself), then further up.
// Interface objects lie on the layer "UI", and all below one on its layer, unless they say another.
// Every component may be switched off with enabled="false". What is wrong is reported with file and line and left out.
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

  explicit Template(Own<Object> original) : original_(std::move(original)) {}

 private:
  Own<Object> original_;
};

// A copy of the template at that path; none when there is no such template.
Object* MakeFrom(std::string_view path, Object* parent = nullptr);

// Stands for a component class that nobody has written yet.
class Placeholder : public Component {
 public:
  std::string className;
  void Fields(engine::Fields& f) { f(FIELDS(className)); }
};

// Makes the children of a template roots of the scene. False when there is no such template.
bool OpenScene(std::string_view path);

// Component classes that templates name and nobody has added, each as "content/templates/start.xml:12: Name".
std::vector<std::string> UnknownClasses();

class Resources;
void AddTemplateKind(Resources& resources);

}  // namespace engine
