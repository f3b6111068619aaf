// The rows from which UIMetadataBundle is built.
#pragma once

#include <span>
#include <string_view>

#include "ui/windows/ui_meta.h"

namespace game {

struct WindowRow {
  enum Flags : unsigned {
    Usual = 0,
    NoTint = 1,
    LetterTint = 2,  // only while a story item is being looked at
    Modal = 4,       // transparent, yet it needs an answer
    Top = 8,
    NotExclusive = 16,
    NotUnique = 32,
    UnloadsAtOnce = 64,
  };

  std::string_view window, prefab;
  UIType type = UIType::WINDOW;
  unsigned flags = Usual;
  std::string_view sorting_layer = UIMeta::DEFAULT_HUD_LAYER;
  std::string_view main_animator_path = {};
};

std::span<const WindowRow> WindowTable();

}  // namespace game
