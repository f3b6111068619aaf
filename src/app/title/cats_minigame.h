// The mini-game that some new players get when they first press play: cats look out of the house's windows, and whoever
// taps them in time gets coins. It has a scene of its own; the game waits, hidden, until it is over.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"

namespace game {

struct ConfCatsMinigame;

class CatsMinigame {
 public:
  static bool IsEnabled();
  static void Start();
  // Finish is called when all cats have been there: the game comes back and goes on as after the title screen. The
  // reward comes between the two: that screen would cover it, and the reward the story's opening.
  static void Finish(std::uint32_t coins);

 private:
  static void Hide(const Ref<SceneObject>& object);
  static void ShowAgain();

  inline static const ConfCatsMinigame* conf = nullptr;
  inline static Ref<SceneObject> locations_mansion;
  inline static std::vector<Ref<SceneObject>> hidden;
};

// CatsMinigameScene shows the cats. Every child of "places" is a window with a "cat" in it.
class CatsMinigameScene final : public Component {
 public:
  static constexpr const char* NAME = "cats_minigame";
  static constexpr int CATS = 15;
  static constexpr std::uint32_t COINS_FOR_A_CAT = 10;
  static constexpr float SECONDS_BETWEEN = 0.9f, SECONDS_IN_SIGHT = 1.5f;
  static void Fields(auto&) {}

  void Start() override;
  void Update() override;

 private:
  struct Hideout {
    Ref<SceneObject> cat;
    float leaves_at = 0;  // while it is there
  };

  void LetOneAppear(float now);
  void Catch(Hideout& place);

  std::vector<Hideout> places;
  float next_at = 1;
  int appeared = 0;
  std::uint32_t caught = 0;
};

}  // namespace game
