// Flat elements of the interface: a mesh of quads in the rectangle of their object, with a colour and a material.
#pragma once

#include <memory>
#include <vector>

#include "engine/assets.h"
#include "engine/draw_list.h"
#include "engine/ui/rect_transform.h"

namespace engine {

// Draws its rectangle in its colour; pictures and texts derive from it.
class Graphic : public Drawable {
 public:
  Colour GetColour() const { return colour_; }
  void SetColour(Colour colour);
  void SetAlpha(float alpha) { SetColour(colour_.WithAlpha(alpha)); }
  // Multiplied on top, for this element alone; colour and material stay.
  void SetDrawnAlpha(float alpha) { drawnAlpha_ = alpha; }
  float DrawnAlpha() const { return drawnAlpha_; }

  const std::shared_ptr<Material>& GetMaterial() const { return material_; }
  void SetMaterial(std::shared_ptr<Material> material) {  // none: the default
    material_ = std::move(material);
    MeshChanged();
  }

  bool touches = true;  // catches touches, even when it cannot be seen
  // The touch filter. False lets a touch at this pixel through to what lies beneath.
  virtual bool CatchesAt(Vec2 /*pixel*/) const { return true; }

  RectTransform& GetRect() const { return *GetObject().GetRect(); }
  void MeshChanged() { meshDirty_ = true; }  // built again for the next picture

  void Created() override;
  void RectChanged() override { MeshChanged(); }
  void FieldsChanged() override { MeshChanged(); }
  void Draw(DrawList& list, DrawScope& scope) override;
  void Fields(engine::Fields& f) { f("colour", colour_)("material", material_)(FIELDS(touches)); }

 protected:
  // Adds quads of four corners (upper left, upper right, lower right, lower left) in local coordinates.
  virtual void BuildMesh(std::vector<Vertex>& quads);
  virtual std::shared_ptr<Texture> GetTexture() const { return nullptr; }
  // How far to move from `world`: what has to stand on whole pixels says so here.
  virtual Vec2 Nudge(const Mat4& /*world*/) const { return {}; }
  static void AddQuad(std::vector<Vertex>& quads, Rect box, Rect uv, uint32_t colour);

 private:
  void Rebuild();
  Colour colour_{1, 1, 1, 1};
  std::shared_ptr<Material> material_;
  float drawnAlpha_ = 1;
  bool meshDirty_ = true;
  bool triangles_ = false;      // a hook has been at the mesh: three corners each, else quads
  std::vector<Vertex> mesh_;    // local
  std::vector<Vertex> placed_;  // in the world, as last drawn
  Rect bounds_;                 // of `placed_`
  uint32_t placedVersion_ = 0;
  float placedAlpha_ = -1;
};

// Changes the mesh of the graphic on the same object each time it is built, while active. Several run in their order.
class MeshHook : public Component {
 public:
  // Triangles, six corners a quad: upper left, upper right, lower right, lower right, lower left, upper left.
  virtual void ModifyMesh(std::vector<Vertex>& triangles) = 0;
  void GraphicChanged();  // has the mesh built again; call it after changing a value
  void Activated() override { GraphicChanged(); }
  void Deactivated() override { GraphicChanged(); }
  void FieldsChanged() override { GraphicChanged(); }
};

// The same shape once more behind the graphic.
class Shadow : public MeshHook {
 public:
  Colour colour{0, 0, 0, 0.5f};
  Vec2 distance{1, -1};
  bool useGraphicAlpha = true;

  void ModifyMesh(std::vector<Vertex>& triangles) override { AddShadow(triangles, 0, triangles.size(), distance); }
  void Fields(engine::Fields& f) { f(FIELDS(colour, distance, useGraphicAlpha)); }

 protected:
  // Copies the corners from `first` up to `last` to the end and turns the old ones into their shadow, so that the
  // unshifted shape is always the last block.
  void AddShadow(std::vector<Vertex>& triangles, size_t first, size_t last, Vec2 by) const;
};

}  // namespace engine
