// Components without behaviour, by which layouts mark objects.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

// The child of a cutscene's decor above which a quest's mark hangs.
class QuestMarker final : public Component {
 public:
  static constexpr const char* NAME = "quest_marker";
  static void Fields(auto&) {}
};

// These three are notes for whoever edits a layout; the game passes over them.
class SavePlayModeTransform final : public Component {
 public:
  static constexpr const char* NAME = "save_play_mode_transform";
  static void Fields(auto&) {}
};

class ParticlesSpriteViewer final : public Component {
 public:
  static constexpr const char* NAME = "particles_sprite_viewer";
  static void Fields(auto&) {}
};

class EditorSpriteAtlasBinder final : public Component {
 public:
  static constexpr const char* NAME = "editor_sprite_atlas_binder";
  static void Fields(auto&) {}
};

}  // namespace game
