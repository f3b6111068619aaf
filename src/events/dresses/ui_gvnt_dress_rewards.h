// UIGvntDressRewards shows the dresses that an event's dummies wear, and how much of each the player has collected.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "events/dresses/dummy_progress.h"
#include "events/windows/ui_gvnt_base.h"
#include "ui/place.h"
#include "world/characters/avatars/animated_dressed_character.h"

namespace game {

class GvntProgress;

class UIGvntDressRewards final : public UIGvntShopBase {
 public:
  static constexpr const char* NAME = "UIGvntDressRewards";

  UIGvntDressRewards() = default;
  UIGvntDressRewards(const UIGvntDressRewards&) = delete;

  void SafeStart() override;
  void OnClose() override;
  void OnBackgroundClick() override { OnExit(); }
  bool OnAndroidBack() override;

 private:
  // DummyView is the column of one dummy.
  struct DummyView {
    Place root;
    std::int32_t dress_index = 0, outdoor_dress_index = 0;  // their places in the shop
    std::unique_ptr<DummyProgress> progress;
    std::unique_ptr<AnimatedDressedCharacter> character;
  };

  void OnExit();
  void InitDresses();
  void SetupView(DummyView& view, bool is_current);
  void UpdateView(const DummyView& view);
  Task<void> UpdateWhenOpen();

  GvntProgress* gvnt_progress = nullptr;
  std::vector<DummyView> dummy_views;
};

}  // namespace game
