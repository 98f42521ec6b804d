// Pictures of the interface.
#pragma once

#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"

namespace engine {

// A sprite, as large as its rectangle. Borders of the sprite keep their size.
class Image : public Graphic, public LayoutSizes {
 public:
  enum class Fill { Whole, Right, Left, Up, Down, Clockwise, Anticlockwise };  // which way a partly shown one grows
  friend constexpr const char* EnumNames(Fill) { return "Whole|Right|Left|Up|Down|Clockwise|Anticlockwise"; }

  const std::shared_ptr<Sprite>& GetSprite() const { return sprite_; }
  void SetSprite(std::shared_ptr<Sprite> sprite);
  void SetNativeSize();  // the sprite's own
  float FillAmount() const { return fillAmount_; }
  void SetFillAmount(float amount);  // 0 to 1
  void SetFill(Fill fill);

  LayoutSize GetLayoutSize(int axis) override;
  void Fields(engine::Fields& f) {
    Graphic::Fields(f),
        f("sprite", sprite_)("fill", fill_)("fillAmount", fillAmount_)("fillFrom", fillFrom_)("keepShape", keepShape_);
  }

 protected:
  void BuildMesh(std::vector<Vertex>& quads) override;
  std::shared_ptr<Texture> GetTexture() const override { return sprite_ ? sprite_->texture : nullptr; }

 private:
  void AddSector(std::vector<Vertex>& quads, Rect box, Rect uv, uint32_t colour) const;
  std::shared_ptr<Sprite> sprite_;
  Fill fill_ = Fill::Whole;
  float fillAmount_ = 1;
  float fillFrom_ = 0;      // of a round fill: degrees clockwise from the top
  bool keepShape_ = false;  // as large as fits without distortion
};

// Any texture, or a part of it that may repeat.
class RawImage : public Graphic {
 public:
  const std::shared_ptr<Texture>& Picture() const { return texture_; }
  void SetPicture(std::shared_ptr<Texture> texture);
  Rect TextureRect() const { return {uv_.x, uv_.y, uv_.z, uv_.w}; }  // in parts of the texture, from its lower left
  void SetTextureRect(Rect rect);
  void Fields(engine::Fields& f) { Graphic::Fields(f), f("texture", texture_)("textureRect", uv_); }

 protected:
  void BuildMesh(std::vector<Vertex>& quads) override;
  std::shared_ptr<Texture> GetTexture() const override { return texture_; }

 private:
  std::shared_ptr<Texture> texture_;
  Vec4 uv_{0, 0, 1, 1};
};

}  // namespace engine
