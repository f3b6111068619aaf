// PointerInputDriver makes the bot's gestures with the pointer. Its pauses are game time.
#pragma once

#include "app/bot/input_simulation.h"
#include "match3/sim/board/pos.h"

namespace game {

class PointerInputDriver final : public IInputDriver {
 public:
  Task<bool> Tap(std::int32_t id, const SceneObject& cmp, std::int32_t x_offset, std::int32_t y_offset) override;
  Task<bool> Swipe(std::int32_t id, const SceneObject& c1, const SceneObject& c2) override;
  Task<bool> FollowHint(std::int32_t id, Ref<UIM3> ui) override;

 private:
  // World2Display gives pixels from the top left corner.
  static Vec2 World2Display(Vec3 world);
  static Vec2 M3ToDisplay(const UIM3& ui, M3Pos cell);

  static Task<bool> Click(Vec2 point);
  static Task<bool> Drag(Vec2 start, Vec2 end, std::int32_t duration_ms);
  static Task<bool> ClickBooster(const UIM3& ui, std::uint32_t booster);
};

}  // namespace game
