/*
 * Builds object trees from template files and makes copies of them on request. TemplateLoader
 * works in three passes: it makes and fills the tree, then connects the references that were put
 * aside, then looks for fields still open by the names of children. A template can start as a copy
 * of another one, whose components and children are changed where the file names them again. A
 * class that cannot be made leaves a Placeholder that keeps its name, and UnknownClasses lists
 * where unregistered names were mentioned.
 */
#include "engine/template.h"

#include "engine/graphics/mesh_renderer.h"
#include "engine/layers.h"
#include "engine/resources.h"

namespace engine {
namespace {

// The packer lists every class that a template names.
struct MentionedClass : Asset {
  std::string place;
};

// Gives "c" for "a/b/c". Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole
// text is returned.
std::string_view LastPart(std::string_view path) { return path.substr(path.rfind('/') + 1); }

}  // namespace

Object& Template::Instantiate(Object* parent) const { return Clone(*original_, parent); }

Object* MakeFrom(std::string_view path, Object* parent) {
  auto found = Resources::Get().Load<Template>(path);
  return found ? &found->Instantiate(parent) : nullptr;
}

bool OpenScene(std::string_view path) {
  auto scene = Resources::Get().Load<Template>(path);
  if (!scene) return false;
  Object& root = scene->Instantiate();
  while (!root.Children().empty()) root.Child(0)->SetParent(nullptr, Object::Placement::KeepLocal);
  // The loop above empties the list as it goes; the root may be destroyed only after its children
  // have left it.
  DestroyNow(&root);
  return true;
}

// Reads one template: the tree first, then the references inside it.
class TemplateLoader : public RecordReader {
 public:
  using RecordReader::RecordReader;

  std::shared_ptr<Template> Load() {
    Node root = file_.ReadXml();
    Own<Object> made = Make(root);
    // Set before Fill, so that a name given in the file replaces it.
    made->name = LastPart(file_.path);
    Fill(*made, root);
    // A reference may name an object that stands further down in the file, so none is looked up
    // before the whole tree stands.
    for (const Reference& one : references_) Connect(one);
    for (const Made& one : components_) FindByName(one);
    return std::make_shared<Template>(std::move(made));
  }

  // What a broken template gives.
  static Own<Object> StandIn() {
    Own<Object> made(new Object);
    made->name = "Broken";
    static_cast<MeshRenderer&>(made->AddOf(ClassOf<MeshRenderer>())).model = BrokenModel();
    return made;
  }

  void LaterObject(const Node& at, std::function<bool(Object&)> set) override {
    if (at.text.empty()) return;
    // The node is copied without its members: it may belong to the shortened copy that
    // FillComponent reads, which is gone before Connect runs. `owner_` must already be the object
    // whose component is being read.
    references_.push_back({{at.name, at.text, at.line, at.element, {}}, owner_, std::move(set)});
  }

 private:
  struct Reference {
    Node at;
    Object* owner;
    std::function<bool(Object&)> set;
  };
  struct Made {
    Component* component;
    const Node* source;  // none: it is as in the base
  };

  // An empty object, or a copy of the template that the element builds on.
  Own<Object> Make(const Node& source) {
    const Node* other = source.Find("base");
    if (!other) other = source.Find("use");
    if (other) {
      auto found = Resources::Get().Load<Template>(other->text);
      // A copy, so that changes made by this file do not reach the other template.
      if (found) return Object::Copy(found->Original());
      Fault(*other, "no template \"" + other->text + "\"");
    }
    return Own<Object>(new Object);
  }

  void Fill(Object& object, const Node& source) {
    // What came with the base is changed, in its order; everything else is new.
    std::vector<Component*> oldComponents;
    std::vector<Object*> oldChildren;
    // Listed before anything is added, so that elements of this file cannot match each other. An
    // entry is set to null once it has been taken: with two components of one class in the base,
    // the first element changes the first, the second the second, and a third adds a new one.
    for (auto& component : object.Components()) oldComponents.push_back(component.get());
    for (auto& child : object.Children()) oldChildren.push_back(child.get());
    for (const Node& member : source.members) {
      if (!member.element) {
        ReadOwn(object, member);
      } else if (member.name == "object") {
        FillChild(object, member, oldChildren);
      } else {
        FillComponent(object, member, oldComponents);
      }
    }
    // What its base leaves open may have come with a child that is new here.
    for (Component* component : oldComponents) {
      if (component) components_.push_back({component, nullptr});
    }
  }

  void FillChild(Object& object, const Node& source, std::vector<Object*>& old) {
    std::string_view name = source.Text("name");
    if (size_t slash = name.rfind('/'); slash != name.npos) {
      Object* holder = object.FindDeep(name.substr(0, slash));
      if (!holder) return Fault(source, "nothing here is called \"" + std::string(name.substr(0, slash)) + "\"");
      // For "Arm/Hand" the list holds just the Hand found in Arm, or null if there is none, and
      // then a new one is made there. ReadOwn cuts the name down to "Hand" as well.
      std::vector<Object*> all{holder->Find(LastPart(name))};
      return FillChild(*holder, source, LastPart(name), all);
    }
    FillChild(object, source, name, old);
  }
  void FillChild(Object& object, const Node& source, std::string_view name, std::vector<Object*>& old) {
    auto place = std::find_if(old.begin(), old.end(), [&](Object* child) { return child && child->name == name; });
    // An element with `use` is always a new child, even if the base has one of that name.
    if (place != old.end() && !source.Find("use")) {
      return Fill(*std::exchange(*place, nullptr), source);
    }
    // What lies deeper in the base is meant more often than a second one beside it, which nobody would miss.
    bool deeper =
        !source.Find("use") && std::ranges::any_of(old, [&](Object* child) { return child && child->FindDeep(name); });
    if (deeper) Fault(source, "\"" + std::string(name) + "\" lies deeper in its base: say the way to it");
    Own<Object> made = Make(source);
    Object& child = *made;
    // Before Fill, so that a layer given in the file still wins over the parent's.
    if (object.GetRect() && !source.Find("use")) child.SetLayer(object.Layer());
    object.Attach(std::move(made));
    Fill(child, source);
    if (child.name.empty()) Fault(source, "a child needs a name");
  }

  void FillComponent(Object& object, const Node& source, std::vector<Component*>& old) {
    const ClassInfo* info = Classes::Get().Find(source.name);
    bool known = info && info->make;
    auto matches = [&](Component* component) {
      if (!component) return false;
      if (known) return &component->Class() == info;
      auto* placeholder = dynamic_cast<Placeholder*>(component);
      return placeholder && placeholder->className == source.name;
    };
    auto place = std::find_if(old.begin(), old.end(), matches);
    // Asked before the component is added: if that is what gives the object its rect, the object
    // moves from layer 0 to "UI", or stays on 0 if there is no such layer. Another layer than 0 is
    // kept.
    bool inInterface = object.GetRect();
    Component& component =
        place != old.end() ? *std::exchange(*place, nullptr) : object.AddOf(known ? *info : ClassOf<Placeholder>());
    if (!inInterface && object.GetRect() && object.Layer() == 0)
      object.SetLayer(std::max(Layers::Get().Number("UI"), 0));
    // Its fields cannot be read without a class, and it is not listed in components_, so
    // FindByName passes it over.
    if (!known) {
      static_cast<Placeholder&>(component).className = source.name;
      return;
    }
    const FieldList& fields = info->Fields();
    owner_ = &object;
    const Node* enabled = source.Find("enabled");
    // A class without a field of that name can still be switched off. The member is handled here
    // and taken out of a copy, or ReadFields would meet one that the class lacks. Any text but
    // "false" enables.
    if (enabled && !fields.Find("enabled")) {
      component.SetEnabled(enabled->text != "false");
      Node rest = source;
      std::erase_if(rest.members, [](const Node& member) { return member.name == "enabled"; });
      ReadFields(&component, fields, rest, *this);
    } else {
      ReadFields(&component, fields, source, *this);
    }
    // `source` and not `rest`, which ends with its block.
    components_.push_back({&component, &source});
  }

  void ReadOwn(Object& object, const Node& member) {
    auto read = [&](auto& value) {
      bool good = FieldKindOf<std::remove_reference_t<decltype(value)>>::Get().read(&value, member, *this);
      if (!good) Fault(member, "\"" + member.text + "\" is no value for \"" + member.name + "\"");
      return good;
    };
    Vec3 vector;
    Quat rotation;
    bool flag;
    if (member.name == "position") {
      if (read(vector)) object.SetLocalPosition(vector);
    } else if (member.name == "rotation") {
      if (read(rotation)) object.SetLocalRotation(rotation);
    } else if (member.name == "scale") {
      if (read(vector)) object.SetLocalScale(vector);
    } else if (member.name == "active") {
      if (read(flag)) object.SetActive(flag);
    } else if (member.name == "tag") {
      object.tag = member.text;
    } else if (member.name == "layer") {
      int layer = Layers::Get().Number(member.text);
      if (layer < 0) return Fault(member, "no layer \"" + member.text + "\"");
      object.SetLayer(layer);
    } else if (member.name == "name") {
      object.name = LastPart(member.text);
    } else if (member.name != "base" && member.name != "use") {
      Fault(member, "an object has no \"" + member.name + "\"");
    }
  }

  static Object* FindFrom(Object& owner, std::string_view path) {
    if (path == ".") return &owner;
    // The search widens from the owner to each parent in turn, so of several objects with this
    // name one close to the owner is found first.
    for (Object* root = &owner; root; root = root->parent_) {
      if (root->name == path) return root;
      if (Object* found = root->FindDeep(path)) return found;
    }
    return nullptr;
  }

  // An object with a Placeholder gives no fault when nothing on it fits, as the unknown class may
  // be the one that was meant.
  void Connect(const Reference& one) {
    Object* found = FindFrom(*one.owner, one.at.text);
    if (!found) {
      Fault(one.at, "nothing here is called \"" + one.at.text + "\"");
    } else if (!one.set(*found) && !found->Get<Placeholder>()) {
      Fault(one.at, "\"" + one.at.text + "\" has no component that fits \"" + one.at.name + "\"");
    }
  }

  void FindByName(const Made& one) {
    Object& object = one.component->GetObject();
    for (const Field& field : one.component->Class().Fields().fields) {
      if (!field.kind->reference || field.kind->find(field.In(one.component), object, field.name)) continue;
      // Components left as in the base, optional fields and fields that the file names are not
      // reported here.
      if (!one.source || field.optional || one.source->Find(field.name)) continue;
      Object* found = object.FindDeep(field.name);
      if (found && found->Get<Placeholder>()) continue;
      Fault(*one.source, std::string("nothing is given for \"") + field.name + "\", and no child of that name fits");
    }
  }

  Object* owner_ = nullptr;  // of the component that is being read
  std::vector<Reference> references_;
  std::vector<Made> components_;
};

void AddTemplateKind(Resources& resources) {
  Own<Object> broken = TemplateLoader::StandIn();
  resources.AddKind<Template>(
      {"object"}, [](const AssetFile& file) { return TemplateLoader(file).Load(); },
      std::make_shared<Template>(std::move(broken)));
  resources.AddKind<MentionedClass>({"class"}, [](const AssetFile& file) {
    auto mentioned = std::make_shared<MentionedClass>();
    mentioned->place = file.At(file.line) + file.path;
    return mentioned;
  });
}

std::vector<std::string> UnknownClasses() {
  std::vector<std::string> unknown;
  for (const std::string& name : Resources::Get().PathsOf<MentionedClass>()) {
    if (Classes::Get().Find(name)) continue;
    auto mentioned = Resources::Get().Load<MentionedClass>(name);
    if (mentioned) unknown.push_back(mentioned->place);  // else its file is gone, which has been reported
  }
  // This joins only equal neighbours; the same place further apart in the list would stay.
  unknown.erase(std::unique(unknown.begin(), unknown.end()), unknown.end());
  return unknown;
}

}  // namespace engine
