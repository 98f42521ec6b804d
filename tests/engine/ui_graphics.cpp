// What interface elements hand to the picture.
#include "engine/engine.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace engine {
namespace {

// Stands in for the renderer and keeps what elements submit. The spans belong to the caller, so
// the corners are copied; of the indices just their number is kept.
class Recorder : public DrawList {
 public:
  struct Part {
    std::vector<Vertex> corners;
    size_t indices;
    Rect clip;
    SortKey key;
  };
  std::vector<Part> parts;
  void Triangles(const SortKey& key, std::span<const Vertex> vertices, std::span<const uint16_t> indices,
                 const std::shared_ptr<Texture>&, const std::shared_ptr<Material>&, Rect clip) override {
    parts.push_back({{vertices.begin(), vertices.end()}, indices.size(), clip, key});
  }
  void Instance(const SortKey&, const std::shared_ptr<Model>&, const Mat4&, const InstanceLook&,
                const std::shared_ptr<Material>&, Rect) override {}
};

class GraphicsTest : public ::testing::Test {
 protected:
  template <class T>
  T& Make(Object& parent, Rect place) {
    Object& object = Object::Make("element", &parent);
    auto& rect = object.Add<RectTransform>();
    // With anchors and pivot at the parent's lower left corner, the offsets are plain coordinates
    // and place means x, y, width and height.
    rect.SetAnchors({0, 0}, {0, 0});
    rect.SetPivot({0, 0});
    rect.SetOffsets({place.x, place.y}, {place.Right(), place.Top()});
    return object.Add<T>();
  }
  // The same walk as for a picture.
  void Draw(Object& object, DrawScope scope) {
    // Every component enters the scope before one of them draws, so the order in which they were
    // added to the object does not matter.
    for (bool enter : {true, false}) {
      for (auto& component : object.Components()) {
        auto* drawable = component->Active() ? Cast<Drawable>(component.get()) : nullptr;
        if (drawable && enter) drawable->Enter(scope);
        if (drawable && !enter) drawable->Draw(list, scope);
      }
    }
    // The scope is passed by value: children inherit what their parents set, while siblings do not
    // see each other's changes.
    for (auto& child : object.Children()) Draw(*child, scope);
  }
  // Returns the recorder's own list, which the next call clears. Tests that compare against an
  // earlier picture must copy it.
  const std::vector<Recorder::Part>& Picture() {
    list.parts.clear();
    Draw(root, {});
    return list.parts;
  }
  // "x y" of each corner of the only element, and its place in the texture.
  std::string Corners() {
    std::string text;
    for (const Vertex& corner : Picture().at(0).corners) {
      char one[80];
      std::snprintf(one, sizeof(one), "%g,%g(%g,%g) ", corner.position.x, corner.position.y, corner.uv.x, corner.uv.y);
      text += one;
    }
    return text;
  }
  Engine engine{{}};
  Object& root = Object::Make("UIRoot");
  Canvas& canvas = root.Add<Canvas>();
  Recorder list;
};

TEST_F(GraphicsTest, AStretchedPictureKeepsItsBorders) {
  auto& image = Make<Image>(root, {100, 100, 50, 40});
  // Corners run from the upper left clockwise, and v is 0 at the bottom.
  EXPECT_EQ(Corners(), "100,140(0,1) 150,140(1,1) 150,100(1,0) 100,100(0,0) ");
  auto sprite = std::make_shared<Sprite>();
  sprite->uv = {0.5f, 0, 0.5f, 1};
  sprite->size = {20, 20};
  // The side borders are 5 of 20 pixels, a quarter of the sprite. Its uv is 0.5 wide, so each
  // border takes 0.125: the cuts lie at 0.625 and 0.875. On screen the borders stay 5 wide and the
  // middle stretches to 40.
  sprite->border = {5, 0, 5, 0};
  image.SetSprite(sprite);
  EXPECT_EQ(Corners(),
            "100,140(0.5,1) 105,140(0.625,1) 105,100(0.625,0) 100,100(0.5,0) "
            "105,140(0.625,1) 145,140(0.875,1) 145,100(0.875,0) 105,100(0.625,0) "
            "145,140(0.875,1) 150,140(1,1) 150,100(1,0) 145,100(0.875,0) ");
  // Both borders together need 10, so only two quads of four corners remain.
  image.GetRect().SetSize({5, 40});
  EXPECT_EQ(Picture()[0].corners.size(), 8u) << "too narrow: the borders shrink and nothing is between them";
  image.SetNativeSize();
  EXPECT_EQ(image.GetRect().Size(), (Vec2{20, 20}));
}

TEST_F(GraphicsTest, PartlyFilled) {
  auto& image = Make<Image>(root, {0, 0, 100, 100});
  image.SetFill(Image::Fill::Right);
  image.SetFillAmount(0.25f);
  // The texture is cut along with the rectangle, so the picture is uncovered and not squeezed.
  EXPECT_EQ(Corners(), "0,100(0,1) 25,100(0.25,1) 25,0(0.25,0) 0,0(0,0) ");
  image.SetFill(Image::Fill::Down);
  EXPECT_EQ(Corners(), "0,100(0,1) 100,100(1,1) 100,75(1,0.75) 0,75(0,0.75) ");

  image.SetFillAmount(0);
  EXPECT_TRUE(Picture().empty());
  // The area of the fan tells whether a sector is whole.
  auto area = [&] {
    float sum = 0;
    // Corners come in fours, at most four quads for a full turn. Each is split into the triangles
    // i, i+1, i+2 and i, i+2, i+3, and half of the cross product is the area of one.
    for (auto& corners = Picture().at(0).corners; size_t i : {0, 4, 8, 12}) {
      if (i + 3 >= corners.size()) break;
      for (size_t k : {i + 1, i + 2}) {
        Vec3 a = corners[k].position - corners[i].position, b = corners[k + 1].position - corners[i].position;
        sum += std::abs(a.x * b.y - a.y * b.x) / 2;
      }
    }
    // The image measures 100 by 100, so this turns the area into a share of the whole.
    return sum / 10000;
  };
  for (auto fill : {Image::Fill::Clockwise, Image::Fill::Anticlockwise}) {
    image.SetFill(fill);
    for (float amount : {0.05f, 0.125f, 0.25f, 0.5f, 0.75f, 0.875f, 1.f}) {
      image.SetFillAmount(amount);
      // The tolerance is for the difference between angle and area: 0.05 of a turn is 18 degrees,
      // which cuts about 0.041 out of a square.
      EXPECT_NEAR(area(), amount, 0.02f) << amount << " " << int(fill);
    }
  }
  image.SetFill(Image::Fill::Clockwise);
  image.SetFillAmount(0.25f);
  EXPECT_GT(Picture()[0].corners[2].position.x, 50) << "from the top to the right";
}

TEST_F(GraphicsTest, GroupsFadeAndViewportsCut) {
  auto& outer = Make<RectMask>(root, {100, 100, 200, 200});
  auto& image = Make<Image>(outer.GetObject(), {150, 0, 100, 100});
  image.SetColour({1, 1, 1, 0.5f});
  image.GetObject().Add<CanvasGroup>().alpha = 0.5f;  // added last, it still holds for its own object
  std::vector<Recorder::Part> picture = Picture();
  EXPECT_EQ(picture.at(0).clip, (Rect{100, 100, 200, 200}));
  // The alpha is in the highest byte: 0.5 * 0.5 * 255 = 63.75, rounded to 64.
  EXPECT_EQ(picture[0].corners[0].colour >> 24, 64u);
  // The image now begins at 100 + 200 = 300, exactly where the viewport ends.
  image.GetRect().SetAnchoredPosition({200, 0});
  EXPECT_TRUE(Picture().empty()) << "outside of the viewport nothing is drawn";
  image.GetRect().SetAnchoredPosition({0, 0});
  outer.GetObject().GetRect()->SetAnchoredPosition({800, 100});
  // The outer viewport spans 800 to 1000 and this one 300 to 400, so they share nothing. The one
  // part left is the first image.
  auto& inner = Make<RectMask>(outer.GetObject(), {-500, 0, 100, 100});
  Make<Image>(inner.GetObject(), {0, 0, 10, 10});
  EXPECT_EQ(Picture().size(), 1u) << "one viewport outside of the other shows nothing";
}

class Doubler : public MeshHook {
 public:
  void ModifyMesh(std::vector<Vertex>& triangles) override {
    ++calls;
    // The count is taken before the loop, because the vector grows while it runs.
    size_t count = triangles.size();
    for (size_t i = 0; i < count; ++i) triangles.push_back(triangles[i]);
  }
  int calls = 0;
};

TEST_F(GraphicsTest, HooksChangeTheMeshWheneverItIsBuilt) {
  auto& image = Make<Image>(root, {0, 0, 10, 10});
  auto& shadow = image.GetObject().Add<Shadow>();
  shadow.distance = {3, -4};
  shadow.colour = {0, 0, 0, 0.5f};
  std::vector<Recorder::Part> picture = Picture();
  // Hooks receive separate triangles: a quad becomes 6 corners, and the shadow's copy makes 12.
  ASSERT_EQ(picture.at(0).corners.size(), 12u);
  // The upper left corner (0, 10) moved by (3, -4). Its alpha of 0.5 becomes 0x80.
  EXPECT_EQ(picture[0].corners[0].position, (Vec3{3, 6, 0})) << "the shadow comes first";
  EXPECT_EQ(picture[0].corners[0].colour, 0x80000000u);
  EXPECT_EQ(picture[0].corners[6].position, (Vec3{0, 10, 0}));
  auto& doubler = image.GetObject().Add<Doubler>();
  EXPECT_EQ(Picture()[0].indices, 24u);
  Picture();
  // A move must not build the mesh anew; a change of size must.
  image.GetRect().SetAnchoredPosition({5, 5});
  Picture();
  EXPECT_EQ(doubler.calls, 1) << "only moved";
  image.GetRect().SetSize({20, 20});
  Picture();
  EXPECT_EQ(doubler.calls, 2);
  doubler.SetEnabled(false);
  shadow.SetEnabled(false);
  // With both hooks off the quad goes out with its four shared corners again.
  EXPECT_EQ(Picture()[0].corners.size(), 4u);
}

TEST_F(GraphicsTest, TextsSayAtOnceWhatTheyWouldLikeToBe) {
  auto& text = Make<Text>(root, {0, 0, 100, 30});
  text.SetFontSize(20);
  text.SetText("abcd");
  float four = text.PreferredWidth(), line = text.PreferredHeight();
  text.SetText("abcdabcdabcdabcd");
  // The preferred width ignores wrapping, whereas the height below depends on the present width.
  EXPECT_NEAR(text.PreferredWidth(), 4 * four, 4);
  EXPECT_GT(text.PreferredHeight(), 1.5f * line) << "wrapped at the width that it has";
  text.GetRect().SetSize({500, 30});
  EXPECT_NEAR(text.PreferredHeight(), line, 0.01);

  auto& fit = text.GetObject().Add<FitContent>();
  fit.width = FitContent::Fit::Preferred;
  fit.FieldsChanged();
  // No frame runs between this and the check, so the fit has to follow a new text at once.
  text.SetText("abcd");
  EXPECT_EQ(text.GetRect().Width(), four);
}

}  // namespace
}  // namespace engine
