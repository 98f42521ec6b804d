/*
 * Checks how a view list turns instances and quads into few draw calls while keeping their order.
 * Begin sets the view, the calls after it submit things with a sort key, and Finish makes the
 * batches, corners and slices that are then read. Order becomes depth, where smaller values are
 * nearer. Flat quads are joined across textures and cut at their clip rectangle.
 */
#include "engine/graphics/view_list.h"

#include "engine/assets.h"
#include "engine/shapes.h"

using namespace engine;

namespace {

std::shared_ptr<Model> MakeBall() {
  auto model = std::make_shared<Model>();
  Shapes(*model).Ball({0.5f, 0.5f, 0.5f});
  MeasureModel(*model);
  return model;
}

Mat4 At(Vec3 place) { return Mat4::Place(place, {}, {1, 1, 1}); }

void AddQuad(ViewList& list, SortKey key, Rect box, const std::shared_ptr<Texture>& texture = nullptr, Rect clip = {}) {
  Vertex corners[] = {{{box.x, box.y, 0}, {0, 0}},
                      {{box.Right(), box.y, 0}, {1, 0}},
                      {{box.Right(), box.Top(), 0}, {1, 1}},
                      {{box.x, box.Top(), 0}, {0, 1}}};
  list.Quads(key, corners, texture, nullptr, clip);
}

// Sums half the cross product of each triangle; the absolute value makes the winding irrelevant.
float Area(const ViewList& list) {
  float area = 0;
  for (size_t i = 0; i < list.Indices().size(); i += 3) {
    auto a = list.Corners()[list.Indices()[i]], b = list.Corners()[list.Indices()[i + 1]],
         c = list.Corners()[list.Indices()[i + 2]];
    area += std::fabs((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x)) / 2;
  }
  return area;
}

}  // namespace

TEST(ViewList, ACrowdIsOneDrawCallWhateverItsOrder) {
  auto ball = MakeBall(), other = MakeBall();
  ViewList list;
  list.Begin({{}, {10, 10}});
  for (int i = 0; i < 50; ++i) {
    // Orders repeat and the two models alternate, so batches form only if instances are gathered
    // by model.
    SortKey key{0, i % 7, 2000};
    list.Instance(key, ball, At({float(i % 10) - 5, 0, float(i)}), {}, nullptr, {});
    list.Instance(key, other, At({float(i % 10) - 5, 1, float(i)}), {}, nullptr, {});
  }
  // At x = 30 it is beyond the view; were it kept, the first batch would count 51.
  list.Instance({0, 0, 2000}, ball, At({30, 0, 0}), {}, nullptr, {});  // out of sight
  list.Finish();
  ASSERT_EQ(list.Batches().size(), 2u);
  EXPECT_EQ(list.Batches()[0].count, 50u);
}

TEST(ViewList, LaterPlacesInTheOrderLieNearerInTheDepthBuffer) {
  auto ball = MakeBall();
  ViewList list;
  list.Begin({{}, {10, 10}});
  // The one that is to be drawn on top stands far behind.
  list.Instance({0, 5, 2000}, ball, At({0, 0, 90}), {}, nullptr, {});
  list.Instance({0, 1, 2000}, ball, At({0, 0, 10}), {}, nullptr, {});
  AddQuad(list, {0, 3}, {-1, -1, 2, 2});
  AddQuad(list, {0, 0}, {-1, -1, 2, 2});
  AddQuad(list, {1, 0}, {-1, -1, 2, 2});
  list.Finish();
  ASSERT_EQ(list.Instances().size(), 2u);
  // The list may store the instances in another order than they were added, so the depths are told
  // apart by value.
  float back = std::max(list.Instances()[0].slice, list.Instances()[1].slice);
  float front = std::min(list.Instances()[0].slice, list.Instances()[1].slice);
  EXPECT_NEAR(back - front, list.Slice(), 1e-5f);
  // Quads are found in the order they were added, not by key: 0 belongs between the balls, 1
  // behind them and 2 in front.
  auto depth = [&](size_t quad) { return list.Corners()[quad * 4].z; };
  EXPECT_LE(depth(0), back - list.Slice() + 1e-5f) << "before the first ball";
  EXPECT_GE(depth(0), front - 1e-5f) << "behind the second";
  EXPECT_EQ(depth(1), 1) << "behind everything";
  EXPECT_LE(depth(2), front - list.Slice() + 1e-5f) << "before everything";
}

// Stones vanished whenever nobody stood nearer than they did and 6, 7, 10 or 13 bodies stood further away.
TEST(ViewList, WhatLiesBeforeEverybodyIsSeen) {
  auto ball = MakeBall();
  for (int bodies = 1; bodies <= 80; ++bodies) {
    ViewList list;
    list.Begin({{}, {10, 10}});
    for (int i = 0; i < bodies; ++i) list.Instance({0, i, 2000}, ball, At({0, 0, 1}), {}, nullptr, {});
    AddQuad(list, {1, 0}, {-1, -1, 2, 2});
    list.Finish();
    // The nearest depth is -1, and anything below it would be cut off.
    EXPECT_GE(list.Corners()[0].z, -1) << bodies;
  }
}

TEST(ViewList, FlatNeighboursJoinAndAreCutAtTheirViewport) {
  auto texture = std::make_shared<Texture>();
  ViewList list;
  list.Begin({{}, {1, 1}});
  AddQuad(list, {0, 0, 3000, 1}, {0, 0, 1, 1}, texture);
  AddQuad(list, {0, 0, 3000, 2}, {0, 0, 1, 1});  // plain white joins any texture
  AddQuad(list, {0, 0, 3000, 3}, {0, 0, 1, 1}, texture);
  // One texture is in use already, so three of these four still fit. The fourth opens a second
  // batch.
  for (int more = 0; more < 4; ++more) AddQuad(list, {0, 0, 3000, 4}, {0, 0, 1, 1}, std::make_shared<Texture>());
  AddQuad(list, {0, 0, 3000, 5}, {0, 0, 1, 1}, texture);
  list.Finish();
  ASSERT_EQ(list.Batches().size(), 2u) << "four textures at a time";
  // Six quads of six indices each: three from before the loop and three of its four.
  EXPECT_EQ(list.Batches()[0].count, 6 * 6u);
  std::string read;
  for (size_t quad = 0; quad < 8; ++quad) read += char('0' + list.Corners()[quad * 4].texture);
  // 0 is plain white, and numbering starts again with the second batch, where the shared texture
  // comes second and is 2 instead of 1.
  EXPECT_EQ(read, "10123412") << "each from its own";

  const std::pair<Rect, float> cuts[] = {{{-1, -1, 2, 2}, 1},            // all of it is inside
                                         {{0.25f, 0.5f, 2, 2}, 0.375f},  // a corner
                                         {{0.4f, 0.4f, 0.2f, 0.2f}, 0.04f},
                                         {{-0.9f, -0.9f, 0.5f, 0.5f}, 0}};
  for (auto [clip, area] : cuts) {
    // Beginning again empties the list, otherwise the areas of earlier rounds would add up.
    list.Begin({{}, {1, 1}});
    AddQuad(list, {}, {0, 0, 1, 1}, texture, clip);
    list.Finish();
    EXPECT_NEAR(Area(list), area, 1e-5f);
    for (const auto& corner : list.Corners()) {
      // On the unit square u equals x, so a cut corner needs a new u to match its new place.
      EXPECT_NEAR(corner.uv.x, corner.x, 1e-5f) << "the picture stays where it was";
    }
  }
}
