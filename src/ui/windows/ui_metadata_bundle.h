// UIMetadataBundle holds what UI knows of every window, as the rooms have described them.
#pragma once

#include <string_view>
#include <unordered_map>

#include "engine/base/engine_ns.h"
#include "ui/windows/ui_meta.h"

namespace game {

class UIMetadataBundle {
 public:
  static void Add(std::string_view window, const WindowLook& look);  // the first description counts

  // Type2Meta lists the windows by class name. The entries are shared and may be changed: what is written holds for all
  // later windows of the class.
  static std::unordered_map<std::string_view, UIMeta>& Type2Meta();
};

}  // namespace game
