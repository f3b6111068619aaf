// RewardBar is the bar along a row of reward cards. It runs from the left edge of the first card to the middle of the
// last one, so that each reward's progress lies at its card; its pin counts the progress while it fills.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class LinearSmoothProgressBar;

class RewardBar {
 public:
  // A progress between two rewards: the card to which it leads, and what the rewards before and at it need.
  struct Progress {
    std::int32_t next_card = 0;
    float from = 0, to = 0;
  };

  // "progressbar/progressbar" and "pin/pin_currency_counter" of that object, where it has them.
  void Setup(Place content, std::vector<SceneObject*> cards, std::function<void(std::int32_t)> on_filled);
  float PositionOf(float progress, const Progress& place) const;
  float PositionAtCard(std::int32_t index) const;  // -1: the left end
  void ShowNow(float position);
  void ShowNow(float position, std::int32_t progress);
  void Fill(float position, std::int32_t progress, float seconds = 0.5f);
  bool Exists() const { return bool(bar); }
  SceneObject* Counter() const { return counter.Get(); }

 private:
  float CenterOf(const SceneObject& card) const;
  float LeftEnd() const;
  float Share(float x) const;
  void OnFill(float position);
  void OnStop();
  void ShowProgress(std::int32_t progress) const;

  std::vector<SceneObject*> cards;
  Ref<LinearSmoothProgressBar> bar;
  Place counter;
  std::function<void(std::int32_t)> on_filled;
  bool counts = false;  // it fills up to a progress
  std::int32_t last_seen_progress = 0, new_progress = 0;
  float start_progress_percent = 0, finish_progress_percent = 0;
};

}  // namespace game
