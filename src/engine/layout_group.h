// Layout groups place the children of a rectangle; SizeFitter gives a rectangle the size that its content asks for.
//
// They work just before drawing. After a change that must hold at once, call Canvas::ForceUpdate.
#pragma once

#include "engine/component.h"
#include "engine/fields.h"
#include "engine/rect_transform.h"

namespace engine {

enum class Corner { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
constexpr auto NamesOf(Corner) {
  return Names("top_left", "top", "top_right", "left", "center", "right", "bottom_left", "bottom", "bottom_right");
}

class LayoutGroup : public Component {
 public:
  virtual void Arrange() = 0;
  virtual Vec2 PreferredSize() const = 0;

  static void Fields(auto& field) {
    field("padding", &LayoutGroup::padding);
    field("spacing", &LayoutGroup::spacing);
    field("align", &LayoutGroup::align);
  }

  Insets padding;
  Vec2 spacing;
  Corner align = Corner::TopLeft;

  void BeforeDraw() override { Arrange(); }

 protected:
  const std::vector<RectTransform*>& Items() const;  // active children that do not ignore the layout

 private:
  mutable std::vector<RectTransform*> items_;
};

class HorizontalGroup : public LayoutGroup {
 public:
  static constexpr const char* kName = "horizontal_group";
  void Arrange() override;
  Vec2 PreferredSize() const override;
  static void Fields(auto& field) {
    LayoutGroup::Fields(field);
    field("stretch", &HorizontalGroup::stretch);
  }
  bool stretch = false;  // its items share the room
};

class VerticalGroup : public LayoutGroup {
 public:
  static constexpr const char* kName = "vertical_group";
  void Arrange() override;
  Vec2 PreferredSize() const override;
  static void Fields(auto& field) {
    LayoutGroup::Fields(field);
    field("stretch", &VerticalGroup::stretch);
  }
  bool stretch = false;
};

class GridGroup : public LayoutGroup {
 public:
  static constexpr const char* kName = "grid_group";
  void Arrange() override;
  Vec2 PreferredSize() const override;
  static void Fields(auto& field) {
    LayoutGroup::Fields(field);
    field("cell_size", &GridGroup::cell_size);
    field("columns", &GridGroup::columns);
  }
  Vec2 cell_size{100, 100};
  int columns = 0;  // 0: as many as fit
};

// What an item asks of the group above it, where its own size does not say it.
class LayoutElement : public Component {
 public:
  static constexpr const char* kName = "layout_element";
  static void Fields(auto& field) {
    field("ignored", &LayoutElement::ignored);
    field("preferred", &LayoutElement::preferred);
  }
  bool ignored = false;
  Vec2 preferred{-1, -1};  // -1: the size of its rectangle
};

class SizeFitter : public Component {
 public:
  static constexpr const char* kName = "size_fitter";
  void Fit();
  static void Fields(auto& field) {
    field("width", &SizeFitter::fits_width);
    field("height", &SizeFitter::fits_height);
  }
  bool fits_width = true, fits_height = true;

  void BeforeDraw() override { Fit(); }
};

// SafeArea keeps its rectangle within the part of the screen that nothing covers.
class SafeArea : public Component {
 public:
  static constexpr const char* kName = "safe_area";
  void Apply();
  static void Fields(auto&) {}

  void OnEnabled() override { Apply(); }
  void Update() override { Apply(); }

 private:
  Rect applied_;
  Vec2 screen_;
};

}  // namespace engine
