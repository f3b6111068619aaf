// DecorStage shows the place of a piece of won decor while a window is about it: the camera flies there, a light
// goes on, and the house takes no taps on its decor.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "records/progression/items_enums.h"

namespace game {

class DecorPlaceholderBase;
class DecorPlaceholderFestive;

class DecorStage {
 public:
  DecorStage() = default;
  DecorStage(const DecorStage&) = delete;
  ~DecorStage() { Close(); }

  static DecorPlaceholderFestive* FindPlaceholder(EnumFestiveDecorSlot slot);  // none in a location without that place
  static bool IsFromElsewhere(std::uint32_t item);  // decor that has no place in this location

  void BlockTaps();
  void FocusOn(DecorPlaceholderBase& placeholder);
  void LightUp();
  void Close();  // also without what came before

 private:
  bool blocks_taps = false;
  Ref<SceneObject> light_go;
};

}  // namespace game
