// UIMeta says how UI treats a window class: which layout it has, where it is drawn and what it does to others.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/engine_ns.h"

namespace game {

enum class UIType : std::int32_t {
  NONE = 0,  // neither waits for others nor counts as open
  HUD = 1,
  WINDOW = 2,
  DIALOG = 3,
};

struct UIMeta {
  static constexpr const char* DEFAULT_HUD_LAYER = "HUD";

  std::string prefab;  // empty: whoever opens it gives the layout
  std::string sorting_layer = DEFAULT_HUD_LAYER;
  bool exclusive = true;  // nothing can be tapped while it loads
  bool unique = true;     // a new one takes the place of an open one
  bool is_top = false;    // has a say in where the tint lies, even without one
  bool has_background_tint_ = false;
  UIType type = UIType::WINDOW;
  bool transparent_yet_modal = false;   // needs the player's answer, though the screen is not dimmed
  std::string main_animator_path = {};  // empty: the animator on the root
  bool unload_assets_immediately = false;
  bool (*background_tint_condition)() = nullptr;  // asked each time, in place of the flag

  bool has_background_tint() const {
    return background_tint_condition ? background_tint_condition() : has_background_tint_;
  }
  void has_background_tint(bool value) {
    background_tint_condition = nullptr;
    has_background_tint_ = value;
  }
};

// WindowLook is the same as a room says it when it registers a window, with what most of them have.
struct WindowLook {
  std::string_view prefab = {};  // none: whoever opens it gives the layout
  std::string_view sorting_layer = UIMeta::DEFAULT_HUD_LAYER;
  UIType type = UIType::WINDOW;
  bool has_tint = true;
  bool (*tint_condition)() = nullptr;  // asked each time, in place of that
  bool is_modal = false;               // transparent, yet it needs an answer
  bool is_top = false;
  bool is_exclusive = true, is_unique = true;
  bool unloads_at_once = false;
  std::string_view main_animator_path = {};
};

}  // namespace game
