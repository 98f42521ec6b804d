/*
 * Checks how objects are read from XML, copied, varied and repaired. Add() puts a text into the
 * resources under a path, Load() fetches the template made of it, and Instantiate() gives a
 * separate object. A log listener gathers the reports, and most tests compare the whole list, so
 * one report too many fails as well as one too few. The classes and layer names which the XML uses
 * are registered in the fixture first.
 */
#include "engine/template.h"

#include <gmock/gmock.h>

#include "engine/engine.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/layers.h"
#include "engine/log.h"
#include "engine/resources.h"
#include "engine/state_machine.h"
#include "engine/ui/scroll_rect.h"

namespace engine {
namespace {

using testing::ElementsAre;

// A struct inside a list, with a list and a reference of its own, so copying has to reach into the
// items as well.
struct Prize {
  std::string name;
  std::vector<int> counts;
  Ref<Object> place;
  void Fields(engine::Fields& f) { f(FIELDS(name, counts, place)); }
};

class Chest : public Component {
 public:
  Ref<Object> Lid;
  Ref<Chest> next;
  std::vector<Prize> prizes;
  float width = 2;
  bool seenByCreated = false;
  // The width is 2 unless the XML has been read, so this holds only if both the number and the
  // reference were filled in before the hook.
  void Created() override { seenByCreated = width == 3 && Lid; }
  // An empty next passes in silence because it is optional, while a Lid that cannot be found is
  // reported.
  void Fields(engine::Fields& f) { f(FIELDS(Lid))("next", next, Need::Optional)(FIELDS(prizes, width)); }
};

class Trunk : public Chest {};  // adds nothing to its base

class TemplateTest : public ::testing::Test {
 protected:
  TemplateTest() {
    Classes::Get().Add<Chest>();
    Layers::Get().Set({{"Default", "Goods"}, {}});
    listener_ = AddLogListener([this](std::string_view text, std::string_view, LogKind, bool ours) {
      if (ours) reports.emplace_back(text);
    });
  }
  // The listener holds a pointer to this fixture and writes to reports, so it has to go before
  // they do.
  ~TemplateTest() override { RemoveLogListener(listener_); }
  void Add(const std::string& path, const std::string& xml) {
    Resources::Get().AddFile({path, "object", xml, "goods.xml", 10});
  }
  std::shared_ptr<Template> Load(const std::string& path) { return Resources::Get().Load<Template>(path); }

  Engine engine{{}};
  std::vector<std::string> reports;

 private:
  int listener_;
};

// No name is given for the outer object, which is then called after the last part of its path. The
// Lid is not mentioned in the component either, and is found further down by the name of the
// field.
const char* kChest = R"(<object layer="Goods" position="1 2 3" scale="2" tag="box">
  <Chest width="3">
    <prizes>
      <item name="gold" counts="1|2|3" place="Body/Lock"/>
      <item name="gem" counts="7"/>
    </prizes>
  </Chest>
  <object name="Body"><object name="Lid"/><object name="Lock" active="false"/></object>
</object>)";

TEST_F(TemplateTest, CopiesAreDeepAndPointIntoThemselves) {
  Add("Game/Goods/Chest", kChest);
  // Written in small letters here and with capitals above: paths are found either way.
  auto chest = Load("game/goods/chest");
  ASSERT_TRUE(chest);
  Object& a = chest->Instantiate();
  Object& b = chest->Instantiate(&a);
  EXPECT_EQ(a.name, "Chest");
  EXPECT_EQ(a.Layer(), 1);
  EXPECT_EQ(a.tag, "box");
  EXPECT_EQ(a.LocalScale(), (Vec3{2, 2, 2}));
  EXPECT_EQ(b.Parent(), &a);
  EXPECT_EQ(b.LocalPosition(), (Vec3{1, 2, 3}));
  EXPECT_FALSE(a.Find("Body/Lock")->Active());

  Chest& first = *a.Get<Chest>();
  EXPECT_TRUE(first.seenByCreated) << "fields are filled before the hook";
  EXPECT_EQ(first.Lid, a.Find("Body/Lid")) << "found by the field's own name";
  EXPECT_EQ(first.prizes[0].place, a.Find("Body/Lock"));
  EXPECT_EQ(b.Get<Chest>()->prizes[0].place, b.Find("Body/Lock"));
  // Changing the list of one copy must leave both the other copy and the template as they were.
  first.prizes[0].counts.push_back(4);
  EXPECT_THAT(b.Get<Chest>()->prizes[0].counts, ElementsAre(1, 2, 3));
  EXPECT_THAT(chest->Original().Get<Chest>()->prizes[0].counts, ElementsAre(1, 2, 3));
  EXPECT_THAT(reports, ElementsAre());
}

TEST_F(TemplateTest, AClassWithoutFieldsHasThoseOfItsBase) {
  Classes::Get().Add<Trunk>();
  Add("Trunk", R"(<object><Trunk width="3"/><object name="Lid"/></object>)");
  Object& made = Load("Trunk")->Instantiate();
  // Set after loading, so the clone has to take the present value, 4.5, and not the 3 from the
  // XML.
  made.Get<Trunk>()->width = 4.5f;
  Trunk* copy = Clone(made).Get<Trunk>();
  std::string printed;
  for (const Field& field : copy->Class().Fields().fields) {
    printed += std::string(field.name) + "=" + field.kind->print(field.In(static_cast<Component*>(copy))) + " ";
  }
  // The fields come in the order in which Chest lists them, as Trunk has no list of its own.
  EXPECT_EQ(printed, "Lid=Lid next= prizes= width=4.5 ");
  EXPECT_EQ(copy->Lid->Parent(), &copy->GetObject());
  EXPECT_THAT(reports, ElementsAre());
}

TEST_F(TemplateTest, VariantsSayOnlyWhatDiffers) {
  Add("Chest", kChest);
  // A component or child which the base has already is changed, not added again: the chest stays
  // the only component, and the Lid is moved. The Star is new, so this Body has three children,
  // and that of a plain Chest still two.
  Add("Gold", R"(<object base="Chest" tag="gold"><Chest width="5"/>
    <object name="Body"><object name="Lid" position="0 1 0"/><object name="Star"/></object></object>)");
  // Three layers meet in Right: the prizes come from Chest, the width of 5 from Gold, and the
  // position, next and enabled from here.
  Add("Shelf", R"(<object><object name="Left" use="Chest"/><object name="Right" use="Gold" position="4 0 0">
    <Chest next="Left" enabled="false"/></object></object>)");
  Object& shelf = Load("Shelf")->Instantiate();
  Object& right = *shelf.Find("Right");
  Chest& chest = *right.Get<Chest>();
  EXPECT_EQ(right.LocalPosition(), (Vec3{4, 0, 0}));
  EXPECT_EQ(right.tag, "gold");
  EXPECT_EQ(right.Components().size(), 1u);
  EXPECT_EQ(chest.width, 5);
  EXPECT_FALSE(chest.Enabled());
  EXPECT_EQ(chest.next, shelf.Find("Left")->Get<Chest>());
  EXPECT_EQ(chest.Lid, right.Find("Body/Lid"));
  EXPECT_EQ(chest.Lid->LocalPosition(), (Vec3{0, 1, 0}));
  EXPECT_EQ(chest.prizes.size(), 2u);
  EXPECT_EQ(right.Find("Body")->Children().size(), 3u);
  EXPECT_EQ(shelf.Find("Left/Body")->Children().size(), 2u);
  EXPECT_THAT(reports, ElementsAre());
}

// The plates below worn cards were empty: nobody had looked for their texts.
TEST_F(TemplateTest, AVariantBringsWhatItsBaseLeavesOpen) {
  // The base has nothing called next and may leave it open. The variant adds an object of that
  // name, so open fields must be looked for again once its parts are in place.
  Add("Plain", "<object><Chest/><object name='Lid'/></object>");
  Add("Double",
      "<object base='Plain'><object name='Shelf'><object name='next'><Chest Lid='Lid'/></object></object></object>");
  EXPECT_FALSE(Load("Plain")->Original().Get<Chest>()->next);
  const Object& variant = Load("Double")->Original();
  EXPECT_EQ(variant.Get<Chest>()->next, variant.Find("Shelf/next")->Get<Chest>());
  EXPECT_THAT(reports, ElementsAre());
}

TEST_F(TemplateTest, VariantsReachDeeperParts) {
  Add("Figure", "<object><object name='Torso'><object name='Hand'><object name='Ring'/></object></object></object>");
  // Hand is not a direct child of the base, yet its Ring is found and changed without a second one
  // being made. Of Torso/Hat only the last part is missing, so a Hat is added to the Torso.
  Add("Other",
      "<object base='Figure'><object name='Hand/Ring' scale='3'/><object name='Torso/Hat' scale='2'/></object>");
  auto other = Load("Other");
  EXPECT_EQ(other->Original().Find("Torso/Hand/Ring")->LocalScale().x, 3);
  EXPECT_EQ(other->Original().Find("Torso/Hat")->LocalScale().x, 2);
  EXPECT_EQ(other->Original().Find("Torso/Hand")->Children().size(), 1u);
  EXPECT_THAT(reports, ElementsAre());
  // Here the first part of the path is missing, which is a mistake and not a wish for a new
  // object.
  Add("Wrong", "<object base='Figure'><object name='Tail/Ring'/></object>");
  Load("Wrong");
  EXPECT_EQ(reports.size(), 1u);
  // A clip and some feet had gone to such a second one, and nobody saw them.
  Add("Beside", "<object base='Figure'><object name='Hand' scale='3'/></object>");
  Load("Beside");
  EXPECT_EQ(reports.size(), 2u);
}

TEST_F(TemplateTest, MistakesAreReportedWithTheirLinesAndTheRestWorks) {
  Add("Odd", R"(<object layer="Nowhere" colour="red">
  <Chest width="wide" height="2"
         Lid="Missing" next="Plain"/>
  <Unwritten speed="3"/>
  <object name="Plain" use="Nothing"/>
  <Chest width="4"/>
</object>)");
  Object& odd = Load("Odd")->Instantiate();
  EXPECT_THAT(reports,
              ElementsAre("goods.xml:10: no layer \"Nowhere\"", "goods.xml:10: an object has no \"colour\"",
                          "goods.xml:11: \"wide\" is no value for \"width\"", "goods.xml:11: no field \"height\" here",
                          "goods.xml:14: no template \"Nothing\"", "goods.xml:12: nothing here is called \"Missing\"",
                          "goods.xml:12: \"Plain\" has no component that fits \"next\"",
                          "goods.xml:15: nothing is given for \"Lid\", and no child of that name fits"));
  // The first of the two chests: a value that cannot be read leaves the field as it was.
  EXPECT_EQ(odd.Get<Chest>()->width, 2);
  // A component of an unknown class leaves a Placeholder with its name, and no report here.
  EXPECT_EQ(odd.Get<Placeholder>()->className, "Unwritten");
}

TEST_F(TemplateTest, WhatCannotBeReadOrNeedsItselfStillGivesAnObject) {
  Add("Torn", "<object>\n<Chest></object>");
  Add("Snake", R"(<object><object name="Tail" use="Snake"/></object>)");
  EXPECT_TRUE(Load("Torn")->Instantiate().Get<MeshRenderer>()->model) << "seen, so that somebody mends it";
  EXPECT_TRUE(Load("Snake")->Instantiate().Active());
  EXPECT_THAT(reports, ElementsAre("goods.xml:11: Start-end tags mismatch", "goods.xml:10: Snake needs itself"));
  // A path without a file gives null, unlike a file that cannot be read.
  EXPECT_FALSE(Load("Nobody"));
}

// Each of them crashed the game.
TEST_F(TemplateTest, HalfAnObjectIsOneReport) {
  Resources::Get().AddFile({"Empty", "controller", "<controller><layer name='Arms'/></controller>", "motion.xml", 1});
  Add("Doll", R"(<object name="x"><StateMachine controller="Empty"/><ScrollRect content=""/></object>)");
  Object& doll = Load("Doll")->Instantiate();
  // Several frames, because both components go on running half made, and each may report its
  // trouble once and not per frame.
  for (int i = 0; i < 3; ++i) engine.Frame();
  EXPECT_EQ(doll.Get<StateMachine>()->CurrentState(), "");
  EXPECT_EQ(doll.Get<ScrollRect>()->VerticalPosition(), 1);
  EXPECT_THAT(reports,
              ElementsAre("motion.xml:1: a controller needs a state", "the ScrollRect of \"x\" has no rectangle"));
}

}  // namespace
}  // namespace engine
