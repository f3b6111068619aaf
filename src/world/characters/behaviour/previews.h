// Components for looking at characters and their clips without a running game.
#pragma once

#include <memory>

#include "engine/base/engine_ns.h"
#include "engine/motion/clip_player.h"
#include "save/configs.h"

namespace game {

class PreviewCharacter final : public Component {
 public:
  static constexpr const char* NAME = "preview_character";
  static void Fields(auto&) {}

  PreviewCharacter() = default;
  PreviewCharacter(const PreviewCharacter&) = delete;

  void RefreshCharacterList() { ConfigsExtensions::Load(configs); }

  Configs configs;
};

class AnimationPreview final : public Component {
 public:
  static constexpr const char* NAME = "animation_preview";
  static void Fields(auto& field) { field("preview", &AnimationPreview::preview); }

  AnimationPreview() = default;
  AnimationPreview(const AnimationPreview&) = delete;

  void Play(std::shared_ptr<const AnimationClip> clip);

  void OnCreated() override;

  Ref<SceneObject> preview;

 private:
  Configs configs_;  // the loading of assets borrows its rules
  Ref<ClipPlayer> anim;
};

}  // namespace game
