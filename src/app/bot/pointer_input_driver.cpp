#include "app/bot/pointer_input_driver.h"

#include <cmath>

#include "engine/base/error.h"
#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "match3/view/panels/ui_instant_boosters.h"
#include "match3/view/ui_m3.h"
#include "match3/view/ui_m3_hint.h"
#include "ui/ui.h"

namespace game {
namespace {

constexpr std::int32_t SWIPE_MS = 400;

void MovePointerTo(Vec2 display) {
  Input::Get().MovePointer({std::trunc(display.x), float(Screen::Get().Height()) - std::trunc(display.y)});
}

}  // namespace

Task<bool> PointerInputDriver::Tap(std::int32_t, const SceneObject& cmp, std::int32_t x_offset, std::int32_t y_offset) {
  return Click(World2Display(cmp.transform.Position()) + Vec2(float(x_offset), float(y_offset)));
}

Task<bool> PointerInputDriver::Swipe(std::int32_t, const SceneObject& c1, const SceneObject& c2) {
  return Drag(World2Display(c1.transform.Position()), World2Display(c2.transform.Position()), SWIPE_MS);
}

// The board may be gone after any pause, so the places are taken first.
Task<bool> PointerInputDriver::FollowHint(std::int32_t, Ref<UIM3> ui) {
  const UIM3Hint& hint = *ui->ui_hint;
  const Vec2 start = M3ToDisplay(*ui, hint.StartPos()), dest = M3ToDisplay(*ui, hint.DestPos());
  const bool is_tap = hint.Direction() == M3HintDirection::SELF;

  if (const std::uint32_t booster = hint.Booster()) {
    co_await ClickBooster(*ui, booster);
    co_await Seconds{1};
  } else if (is_tap) {
    co_await Click(start);
    co_await Seconds{0.1f};
  }
  if (is_tap) co_return co_await Click(start);
  co_return co_await Drag(start, dest, SWIPE_MS);
}

Task<bool> PointerInputDriver::ClickBooster(const UIM3& ui, std::uint32_t booster) {
  const auto* item = ui.boosters_panel ? ui.boosters_panel->FindBooster(booster) : nullptr;
  if (!item) throw Error("No such booster in UI: " + std::to_string(booster));
  return Click(World2Display(item->root->transform.Position()));
}

Vec2 PointerInputDriver::World2Display(Vec3 world) {
  const Vec3 screen = UI::camera->WorldToScreen(world);
  return {screen.x, float(Screen::Get().Height()) - std::trunc(screen.y)};
}

Vec2 PointerInputDriver::M3ToDisplay(const UIM3& ui, M3Pos cell) {
  return World2Display(ui.M3ToUIPos(cell));
}

Task<bool> PointerInputDriver::Click(Vec2 point) {
  MovePointerTo(point);
  Input::Get().PressButton();
  Input::Get().ReleaseButton();
  co_await Seconds{0.3f};
  co_return true;
}

Task<bool> PointerInputDriver::Drag(Vec2 start, Vec2 end, std::int32_t duration_ms) {
  const float duration = float(duration_ms) / 1000;
  MovePointerTo(start);
  Input::Get().PressButton();
  for (float elapsed = 0; elapsed < duration;) {
    co_await NextFrame{};
    elapsed += Scenes::Get().clock.delta;
    MovePointerTo(start + (end - start) * std::min(elapsed / duration, 1.f));
  }
  co_await NextFrame{};
  Input::Get().ReleaseButton();
  co_await Seconds{0.1f};
  co_return true;
}

}  // namespace game
