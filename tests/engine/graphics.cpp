// What is drawn, looked at as a picture. Bodies are made here, so that changed content changes no picture.
#include "engine/graphics/graphics.h"

#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/light.h"
#include "engine/graphics/line_renderer.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/graphics/particle_system.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/graphics/trail_renderer.h"
#include "engine/layers.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/shapes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "tests/harness/golden.h"

using namespace engine;

namespace {

// Gives each test a running engine and a camera that looks down at the origin. The engine is a
// member and so exists before the constructor's body makes the first object.
class PicturesTest : public ::testing::Test {
 protected:
  PicturesTest() {
    Object& object = Object::Make("Camera");
    object.SetEuler({55, 0, 0});
    // Moves back 20 along its own view, which keeps the origin in the middle of the picture at any
    // tilt.
    object.SetPosition(object.Forward() * -20);
    camera = &object.Add<Camera>();
    camera->hides = "UI";
    camera->size = 3;
    camera->background = Colour::Hex(0xcfe3b4);
  }

  // Makes a dome with eyes as a child object. Both models are static, so all bodies share them and
  // can be drawn together. The default yaw of 180 turns the face to the camera, which stands on
  // the negative z side.
  Object& Body(Vec3 at, float yaw = 180) {
    static const auto dome = BuildModel([](Shapes& shapes) {
      shapes.Turned(shapes.Smooth(std::vector<Vec2>{{0.48f, 0}, {0.5f, 0.3f}, {0.35f, 0.7f}, {0, 0.85f}}, false));
    });
    static const auto eyes = BuildModel([](Shapes& shapes) {
      for (float side : {-0.18f, 0.18f}) {
        shapes.place.position = {side, 0.5f, 0.42f};
        shapes.colour = Colour::White();
        shapes.Ball({0.12f, 0.13f, 0.05f});
        // The pupil's centre lies at 0.46 against 0.42 for the white, so it comes out in front
        // instead of being buried.
        shapes.place.position.z += 0.04f;
        shapes.colour = Colour::Hex(0x3a2b3f);
        shapes.Ball({0.05f, 0.06f, 0.04f});
      }
    });
    Object& root = Object::Make("Body");
    root.SetPosition(at);
    root.SetEuler({0, yaw, 0});
    auto& body = root.Add<MeshRenderer>();
    body.sorting = "Player";
    body.lean = 30;
    body.castsShadow = true;
    body.model = dome;
    body.colour = Colour::Hex(0x7c6ff0);
    auto& face = Object::Make("Eyes", &root).Add<MeshRenderer>();
    face.model = eyes;
    face.outline = 0;
    return root;
  }

  static EngineOptions Options() {
    EngineOptions options;
    options.content = PACKED_CONTENT;
    return options;
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) engine.Frame();
  }

  Engine engine{Options()};
  Camera* camera;
};

}  // namespace

TEST_F(PicturesTest, ABodyInItsSixLooksBesideABeamATrailAndParticles) {
  // Puts one body at the given place, gives it a material of its own and returns that, so that a
  // caller can set further colours on it.
  auto look = [&](float x, float z, const char* shader, Colour rim, float power) -> Material& {
    Material& material = Body({x, 0, z}).Get<MeshRenderer>()->OwnMaterial();
    EXPECT_TRUE(material.Has("_Factor")) << "bodies have an outline unless they are told otherwise";
    material.shader = shader;
    // Asked before the rim colour is set, so the answer depends on the shader alone.
    EXPECT_EQ(material.Has("_RimColor"), material.shader == "Custom/OutLight");
    material.SetColour("_RimColor", rim);
    material.SetFloat("_RimPower", power);
    return material;
  };
  look(-1.6f, 1.7f, "Custom/Outline", {}, 0);
  look(0, 1.7f, "Custom/OutLight", Colour::Hex(0x0042ff), 1.23f);  // elite
  look(1.6f, 1.7f, "Custom/OutLight", Colour::White(), 1);         // hit
  look(-1.6f, 0, "Custom/OutLight", Colour::Hex(0xff3a00), 1);     // burning
  look(0, 0, "Custom/OutLight", Colour::Hex(0xf5f5f5), 0.1f).SetColour("_TextureColor", Colour::Hex(0xfd9400));
  look(1.6f, 0, "Custom/Outline", {}, 0).SetColour("_MainColor", Colour::Hex(0x636363));

  auto& beam = Object::Make("Beam").Add<LineRenderer>();
  beam.SetPoint(0, {-2.2f, 0.3f, -1});
  beam.SetPoint(1, {0.4f, 0.3f, -1.6f});
  beam.startColour = beam.endColour = Colour::Hex(0x5fd3ff);
  beam.core = 0.4f;
  Object& shot = Object::Make("Shot");
  shot.Add<TrailRenderer>().startColour = Colour::Hex(0xff3d5e);
  auto& sparks = Object::Make("Sparks").Add<ParticleSystem>();
  sparks.GetObject().SetPosition({1.6f, 0.5f, -1.8f});
  sparks.from = EmitFrom::Ring;
  sparks.bursts = {{0, 12}};
  sparks.startColour = Colour::Hex(0xff9d2e);
  // A trail needs a path over several frames. The shot runs from x -1.5 to 0.4 while the square of
  // i bends it from z -2.4 to about -1.32.
  for (int i = 0; i < 20; ++i) {
    shot.SetPosition({-1.5f + float(i) * 0.1f, 0.3f, -2.4f + float(i * i) * 0.003f});
    engine.Frame();
  }
  EXPECT_TRUE(LooksAsBefore(TakePicture(360, 360), "looks"));
  // Six bodies with two renderers each are twelve already, before beam, trail and sparks, so
  // staying below 12 needs bodies that share draw calls.
  EXPECT_LT(Graphics::Get().LastPicture().drawCalls, 12) << "looks are instance data";
}

// As far away as its core, the band covered that in some directions: these two.
TEST_F(PicturesTest, TheCoreOfABeamIsSeenWhereverItPoints) {
  auto& beam = Object::Make("Beam").Add<LineRenderer>();
  beam.startWidth = beam.endWidth = 1;
  beam.startColour = beam.endColour = Colour::Hex(0xf0325a);
  beam.core = 0.5f;
  struct {
    float tilt, distance, heading, z;
  } cases[] = {{45, 10, 180, 1}, {55, 37, 45, 4.2f}};
  Object& eye = camera->GetObject();
  for (auto& one : cases) {
    eye.SetEuler({one.tilt, 0, 0});
    // The beam is 9 long and lies level at height 0.5, turned by the heading.
    Vec3 from{0, 0.5f, one.z}, to = from + Quat::Euler({0, one.heading, 0}) * Vec3{0, 0, 9};
    beam.points = {from, to};
    // Aims at the middle of the beam, so the middle pixel has to show its core.
    eye.SetPosition((from + to) / 2 - eye.Forward() * one.distance);
    engine.Frame();
    // The mask drops the alpha. White is the core, while the band around it would show the beam's
    // own colour.
    EXPECT_EQ(TakePicture(40, 40).At(20, 20) & 0xffffff, 0xffffffu) << one.heading;
  }
}

TEST_F(PicturesTest, WhatComesLaterInTheOrderCoversWhatStandsNearer) {
  // Draws a violet body and a red one farther from the camera, and returns the red part of a pixel
  // where they overlap. Yaw 0 turns the eyes away from the camera, so they do not get into that
  // pixel.
  auto colourOf = [&](int order) {
    Body({0, 0, 0}, 0);  // violet, in the middle
    auto& behind = *Body({0, 0, 0.4f}, 0).Get<MeshRenderer>();
    behind.colour = Colour::Hex(0xe8503a);
    behind.order = order;
    engine.Frame();
    Picture picture = TakePicture(180, 180);
    for (auto& root : Scene::Get().Roots()) {
      if (root->name == "Body") Destroy(root.get());
    }
    // Lets a frame pass so that the destroyed bodies are gone before the next call makes new ones.
    engine.Frame();
    // Red is the lowest byte of a pixel. Violet has 0x7c, or 124, and the other body 0xe8, or 232,
    // so the limits 190 and 200 tell them apart.
    return picture.At(90, 72) & 255;
  };
  EXPECT_LT(colourOf(-1), 190u) << "violet covers red";
  EXPECT_GT(colourOf(1), 200u) << "red covers violet";
}

// Whole branches without anything to draw are passed by.
TEST_F(PicturesTest, ABranchIsSeenOnceSomethingInItDraws) {
  auto violet = BuildModel([](Shapes& shapes) { shapes.Box({3, 3, 3}, 0); });
  auto draw = [&](Object& object) { object.Add<MeshRenderer>().model = violet; };
  struct {
    const char* how;
    std::function<void(Object& root, Object& end)> act;
  } ways[] = {
      {"a part is added", [&](Object&, Object& end) { draw(end); }},
      {"a part is added while all is off",
       [&](Object& root, Object& end) { root.SetActive(false), draw(end), root.SetActive(true); }},
      {"another branch comes below it",
       [&](Object&, Object& end) {
         // The part draws before its branch is attached, so no renderer is added below Root
         // itself; the new parent alone has to make the difference.
         Object& other = Object::Make("Other");
         draw(Object::Make("Part", &other));
         other.SetParent(&end);
       }},
      {"a copy comes below it",
       [&](Object&, Object& end) {
         Object& other = Object::Make("Other");
         draw(Object::Make("Part", &other));
         Clone(other, &end);
         // With the original gone, only the copy can change the pixel.
         DestroyNow(&other);
       }},
  };
  for (auto& way : ways) {
    Object& root = Object::Make("Root");
    // The change happens two levels below the root, so the news of it has to travel up through
    // Middle.
    Object& end = Object::Make("End", &Object::Make("Middle", &root));
    // This picture is also a step of the test: the branch has been looked at and found empty
    // before anything is added.
    uint32_t ground = TakePicture(20, 20).At(10, 10);
    way.act(root, end);
    EXPECT_NE(TakePicture(20, 20).At(10, 10), ground) << way.how;
    DestroyNow(&root);
  }
}

TEST_F(PicturesTest, ATextureShowsWhatItHoldsByNow) {
  // Looks straight at the interface plane, with the image larger than the view, so that every
  // pixel shows the texture.
  camera->GetObject().SetEuler({});
  camera->GetObject().SetPosition({360, 360, -100});
  camera->size = 360;
  Object& root = Object::Make("Root");
  root.Add<Canvas>();
  auto& image = Object::Make("Film", &root).Add<RawImage>();
  image.GetRect().SetSize({2000, 2000});
  image.GetObject().SetPosition({360, 360, 0});
  auto texture = std::make_shared<Texture>();
  texture->width = texture->height = 80;
  image.SetPicture(texture);
  TakePicture(40, 40);  // a film whose first picture is still to come
  constexpr uint32_t kRed = 0xff0000ff, kBlue = 0xffff0000;
  // Reads one pixel in the left half and one in the right half of a picture 40 wide.
  auto seen = [&] {
    Picture picture = TakePicture(40, 40);
    return std::pair(picture.At(10, 20), picture.At(30, 20));
  };
  texture->pixels.assign(6400, kRed);
  // The raised version announces new pixels, so it comes after they are written.
  ++texture->version;
  EXPECT_EQ(seen(), std::pair(kRed, kRed));
  texture->pixels.assign(6400, kBlue);
  // All pixels are blue now, but only the right half, 40 wide from x 40, is marked as changed. The
  // left half staying red proves that no more than the marked part is sent.
  texture->changed = {{40, 0, 40, 80}};  // as letters do it; more rows than are sent at a time
  ++texture->version;
  EXPECT_EQ(seen(), std::pair(kRed, kBlue));
}

TEST_F(PicturesTest, TheInterfaceLiesOverTheWorldWithABodyBetweenItsElements) {
  Body({0, 0, -1});
  Object& eye = Object::Make("UICamera");
  eye.SetPosition({360, 360, -100});
  auto& flat = eye.Add<Camera>();
  flat.size = 360;
  // The higher order lays this camera's picture over the world's. The other camera hides the UI
  // layer and this one shows nothing else, so nothing is drawn twice.
  flat.order = 1;
  flat.layers = "UI";
  Object& root = Object::Make("UIRoot");
  root.SetLayer(Layers::Get().Number("UI"));
  root.Add<Canvas>();
  // Anchors and pivot sit in the lower left corner, so a place is given as distance from there and
  // a size.
  auto box = [&](Object& parent, Rect place, uint32_t colour) -> Image& {
    Object& object = Object::Make("Box", &parent);
    auto& rect = object.Add<RectTransform>();
    rect.SetAnchors({0, 0}, {0, 0});
    rect.SetPivot({0, 0});
    rect.SetOffsets({place.x, place.y}, {place.Right(), place.Top()});
    auto& image = object.Add<Image>();
    image.SetColour(Colour::Hex(colour));
    return image;
  };
  box(root, {60, 380, 280, 280}, 0x4a3950);
  Object& body = Body({200, 420, 0});
  // Keeping the world place leaves the body at 200, 420 under its new parent. It becomes a child
  // after the first box and before the next, so it covers the one and is covered by the other.
  body.SetParent(&root, Object::Placement::KeepWorld);
  body.SetLocalScale({240, 240, 240});
  // The eyes are a child object and have to change layer too, or the interface camera would leave
  // them out.
  body.SetLayerBelow(root.Layer());
  box(root, {60, 380, 280, 80}, 0x69d66a);
  // A sheet with a round hole, and a piece of glass that blurs what is behind it.
  Image& sheet = box(root, {400, 380, 260, 280}, 0x3a2b3f);
  auto spotlight = std::make_shared<Material>();
  spotlight->shader = "UI/Spotlight";
  // The middle of the sheet, which is 260 by 280.
  spotlight->SetVector("_Center", {130, 140, 0, 0});
  spotlight->SetFloat("_Slider", 80);
  sheet.SetMaterial(spotlight);
  auto blur = std::make_shared<Material>();
  blur->shader = "UI/Blur";
  blur->SetFloat("_Size", 8);
  // It ends at height 340 and the boxes above begin at 380, so what it blurs is the world and not
  // the interface.
  box(root, {270, 60, 390, 280}, 0xffffff).SetMaterial(blur);
  engine.Frame();
  EXPECT_TRUE(LooksAsBefore(TakePicture(360, 360), "interface"));
}

TEST_F(PicturesTest, APaletteGivesABodyOtherColours) {
  auto violet = BuildModel([](Shapes& shapes) {
    // Exactly the colour the palette names under "of", since that entry is what turns it red.
    shapes.colour = Colour::Hex(0x7c6ff0);
    shapes.Ball({2, 2, 2});
  });
  Resources::Get().AddFile(
      {"Red", "palette", "<palette><colours><colour of='#7c6ff0' is='#e8503a'/></colours></palette>", "", 1});
  std::vector<MeshRenderer*> balls;
  for (float x : {-1.f, 0.f, 1.f}) {
    Object& root = Object::Make("Body");
    // The root's renderer has no model. Its material is set further down and has to reach the part
    // below it, which has none of its own.
    balls.push_back(&root.Add<MeshRenderer>());
    Object& part = Object::Make("Part", &root);
    part.SetPosition({x, 0, 0});
    part.Add<MeshRenderer>().model = violet;
  }
  TakePicture(60, 60);
  EXPECT_EQ(Graphics::Get().LastPicture().drawCalls, 1);
  for (MeshRenderer* ball : balls) ball->OwnMaterial().texture = Resources::Get().Load<Texture>("Red");
  Picture picture = TakePicture(60, 60);
  EXPECT_EQ(Graphics::Get().LastPicture().drawCalls, 1) << "a recoloured crowd is one draw call too";
  // The new red has 0xe8 in the lowest byte and the old violet 0x7c, so only a recoloured ball
  // passes.
  EXPECT_GT(picture.At(30, 30) & 255, 0xe0u);
}

// Hue 120 is green, so the blue 4040ff becomes 40ff40 with the same lightness. White, a dark
// violet, a yellow and a pink have to come out as they went in.
TEST_F(PicturesTest, ADyeChangesCoolColoursAndLeavesTheRest) {
  Resources::Get().AddFile({"Moss", "palette", "<palette hue='120' pull='1'/>", "", 1});
  Resources::Get().AddFile({"Plain", "palette", "<palette/>", "", 1});
  auto moss = Resources::Get().Load<Texture>("Moss"), plain = Resources::Get().Load<Texture>("Plain");
  auto packed = [](uint32_t rgb) { return PackColour(Colour::Hex(rgb)); };
  EXPECT_EQ(Recoloured(*moss, packed(0x4040ff)), packed(0x40ff40));
  for (uint32_t stays : {0xffffffu, 0x3a2b3fu, 0xffd35cu, 0xff3d5eu}) {
    EXPECT_EQ(Recoloured(*moss, packed(stays)), packed(stays)) << std::hex << stays;
  }
  EXPECT_EQ(Recoloured(*plain, packed(0x4040ff)), packed(0x4040ff));
}

// The inner ball is red and the outer one half transparent blue. Were each blended by itself, red
// would shine through and the two pixels would differ.
TEST_F(PicturesTest, AFadingBodyHidesWhatIsInsideIt) {
  auto ball = [](uint32_t colour, float radius) {
    return BuildModel([=](Shapes& shapes) {
      shapes.colour = Colour::Hex(colour);
      shapes.Ball({radius, radius, radius});
    });
  };
  camera->background = Colour::Hex(0x000000);
  Object& root = Object::Make("Body");
  auto& body = root.Add<MeshRenderer>();
  body.OwnMaterial().SetColour("_MainColor", {1, 1, 1, 0.5f});
  body.model = ball(0x0000ff, 2);
  engine.Frame();
  uint32_t hollow = TakePicture(60, 60).At(30, 30);
  Object::Make("Inside", &root).Add<MeshRenderer>().model = ball(0xff0000, 1);
  engine.Frame();
  uint32_t filled = TakePicture(60, 60).At(30, 30);
  EXPECT_EQ(filled, hollow);
  // Blue is the third byte: half of 255 on black is about 128.
  EXPECT_NEAR(int(hollow >> 16 & 255), 128, 4) << "half of its blue on black";
}

TEST_F(PicturesTest, CamerasTurnPlacesIntoPixelsWhileTheyAreOff) {
  camera->SetEnabled(false);
  Vec3 seen = camera->WorldToViewport({0, 0, 0});
  EXPECT_NEAR(seen.x, 0.5f, 1e-5f);
  EXPECT_NEAR(seen.y, 0.5f, 1e-5f);
  Object& body = Body({1.2f, 0, 0});
  // Being seen depends on a camera that is on, unlike the conversion above.
  EXPECT_FALSE(body.Get<MeshRenderer>()->Seen()) << "nobody looks";
  camera->SetEnabled(true);
  EXPECT_TRUE(body.Get<MeshRenderer>()->Seen());
  body.SetPosition({9, 0, 0});
  EXPECT_FALSE(body.Get<MeshRenderer>()->Seen());
}

// Both scripted functions throw, so a single draw from the shared generator would fail the test.
TEST_F(PicturesTest, ParticlesLeaveTheSharedChanceAloneAndEndByThemselves) {
  Random::Get().scriptedFloat = [](float, float) -> float {
    throw std::runtime_error("particles draw from the rules");
  };
  Random::Get().scriptedLong = [](int64_t, int64_t) -> int64_t { throw std::runtime_error("the same"); };
  auto& system = Object::Make("Sparks").Add<ParticleSystem>();
  system.bursts = {{0, 20}};
  system.duration = 0.2f;
  // Runs the frames, takes one picture at the end and returns its corners. A particle has four, so
  // a burst of 20 gives 80.
  auto cornersAfter = [&](int frames) {
    Frames(frames);
    TakePicture(60, 60);
    return Graphics::Get().LastPicture().corners;
  };
  EXPECT_EQ(cornersAfter(5), 80);
  Clock::Get().SetTimeScale(0);
  Frames(1);
  EXPECT_EQ(cornersAfter(100), 80) << "they stand still with the game";
  // Moves the particles on directly, past their end, although the clock stands still.
  system.Advance(1);
  EXPECT_EQ(cornersAfter(1), 0);
  Clock::Get().SetTimeScale(1);
  system.GetObject().SetActive(false);
  system.GetObject().SetActive(true);
  EXPECT_EQ(cornersAfter(5), 80) << "shown again, they begin anew";
  EXPECT_EQ(cornersAfter(1000), 0) << "what happened unseen is over";
  EXPECT_FALSE(system.Playing());
}
