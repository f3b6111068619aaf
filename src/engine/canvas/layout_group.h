// Layout groups place the children of a rectangle; SizeFitter gives a rectangle the size that its content
// asks for.
//
// They work just before drawing, from the inside out. After a change that must hold at once, call
// Canvas::ForceUpdate.
#pragma once

#include <vector>

#include "engine/canvas/rect_transform.h"
#include "engine/scene/component.h"
#include "engine/scene/fields.h"

namespace engine {

enum class Corner { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
constexpr auto NamesOf(Corner) {
  return Names("top_left", "top", "top_right", "left", "center", "right", "bottom_left", "bottom", "bottom_right");
}

class Layouter : public Component {
 public:
  virtual void Fit() {}      // its own size, once everything below has its size
  virtual void Arrange() {}  // what is below, once its own size holds

  static void RunAll();

  void OnEnabled() override;
  void OnDisabled() override;
  void BeforeDraw() override;
};

class LayoutGroup : public Layouter {
 public:
  virtual Vec2 PreferredSize() const = 0;

  static void Fields(auto& field) {
    field("padding", &LayoutGroup::padding);
    field("spacing", &LayoutGroup::spacing);
    field("align", &LayoutGroup::align);
  }

  Insets padding;
  Vec2 spacing;
  Corner align = Corner::TopLeft;

 protected:
  struct Item {
    RectTransform* rectangle;
    Vec2 size;  // that it asks for
    bool takes_rest = false;
  };
  const std::vector<Item>& Items() const;  // active children that do not ignore the layout
  Rect Room() const;                       // within the padding
  Vec2 AlignFactor() const;                // 0..1 from the top left
  // Put takes the place of the item's corner, counted from the room's top left.
  void Put(const Item& item, Vec2 from_top_left) const;

 private:
  mutable std::vector<Item> items_;
};

// RowGroup arranges its items one after the other, to the right or downwards.
class RowGroup : public LayoutGroup {
 public:
  void Arrange() override;
  Vec2 PreferredSize() const override;

  static void Fields(auto& field) {
    LayoutGroup::Fields(field);
    field("stretch", &RowGroup::stretch);
  }

  bool stretch = false;  // its items share the room

 protected:
  explicit RowGroup(bool is_level) : is_level_(is_level) {}

 private:
  bool is_level_;
};

class HorizontalGroup : public RowGroup {
 public:
  static constexpr const char* NAME = "horizontal_group";
  HorizontalGroup() : RowGroup(true) {}
};

class VerticalGroup : public RowGroup {
 public:
  static constexpr const char* NAME = "vertical_group";
  VerticalGroup() : RowGroup(false) {}
};

class GridGroup : public LayoutGroup {
 public:
  static constexpr const char* NAME = "grid_group";
  void Arrange() override;
  Vec2 PreferredSize() const override;
  static void Fields(auto& field) {
    LayoutGroup::Fields(field);
    field("cell_size", &GridGroup::cell_size);
    field("columns", &GridGroup::columns);
  }
  int ColumnsFor(int items) const;
  Vec2 cell_size{100, 100};
  int columns = 0;  // 0: as many as fit
};

// LayoutElement says what an item asks of the group above it, where its own size does not say it.
class LayoutElement : public Component {
 public:
  static constexpr const char* NAME = "layout_element";
  static void Fields(auto& field) {
    field("ignored", &LayoutElement::ignored);
    field("preferred", &LayoutElement::preferred);
    field("takes_rest", &LayoutElement::takes_rest);
  }
  bool ignored = false;
  bool takes_rest = false;  // of a row's or column's length, that the others leave
  Vec2 preferred{-1, -1};   // -1: the size of its rectangle
};

class SizeFitter : public Layouter {
 public:
  static constexpr const char* NAME = "size_fitter";
  void Fit() override;
  static void Fields(auto& field) {
    field("width", &SizeFitter::fits_width);
    field("height", &SizeFitter::fits_height);
  }
  bool fits_width = true, fits_height = true;
};

}  // namespace engine
