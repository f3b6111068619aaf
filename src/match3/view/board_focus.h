// BoardFocus dims the screen but for the cells of the board that a tutorial speaks of, and frames them.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/canvas/graphic.h"
#include "engine/drawing/painter.h"

namespace engine {
class TileLayer;
}

namespace game {

class BoardFocus final : public Graphic {
 public:
  static constexpr const char* NAME = "board_focus";
  static void Fields(auto& field) {
    Graphic::Fields(field);
    field("frame_color", &BoardFocus::frame_color);
    field("frame_width", &BoardFocus::frame_width);
  }

  void Draw(Painter& painter) override;

  Color frame_color;
  float frame_width = 4;

 private:
  void Frame(Painter& painter, const TileLayer& tiles, int x, int y) const;
};

}  // namespace game
