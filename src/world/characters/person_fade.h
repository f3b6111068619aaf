// PersonFade lets a character appear or step aside within a moment, whatever they do, wear or hold meanwhile.
#pragma once

#include <utility>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace engine {
class SpriteRenderer;
}

namespace game {

class PersonFade final : public Component {
 public:
  void Show(bool is_shown);

  void OnDisabled() override;  // nobody sees the rest of it
  void Update() override;
  void BeforeDraw() override;

 private:
  void End();
  void TakeBack();

  bool is_shown = true;
  float visible = 1;                                         // 0 to 1
  std::vector<std::pair<Ref<SpriteRenderer>, float>> faded;  // in this frame, with their own alpha
};

}  // namespace game
