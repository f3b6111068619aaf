// The account that the player signs in with has a game at the servers already. UIAttentionRestore shows that game
// beside the one on this device and lets the player choose; the other one is lost, so UIAttentionRestoreConfirmation
// asks again.
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <string>

#include "engine/canvas/button.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIAttentionRestore final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIAttentionRestore";

  struct Progress {
    std::uint32_t level;
    std::int64_t coins;
    std::uint32_t last_online;  // a time stamp
  };

  // `Show` calls one of the two actions, once: `on_load` for the other game, `on_cancel` for this device's.
  static void Show(Progress mine, Progress other, std::function<void()> on_load, std::function<void()> on_cancel);

  void Start() override;
  void OnBackgroundClick() override {}

 private:
  struct ProfileInfo {
    std::string title;
    Ref<Toggle> toggle;
    std::function<void()> apply_action;
    Progress progress;
  };

  static void Describe(const ProfileInfo& profile);
  void Select(const ProfileInfo& profile);
  void Choose();
  void Apply(const std::function<void()>& action);

  Progress mine{}, other{};
  std::function<void()> on_load, on_cancel;
  std::array<ProfileInfo, 2> variants;
};

class UIAttentionRestoreConfirmation final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIAttentionRestoreConfirmation";

  static void Open(std::uint32_t level, std::int64_t coins, std::function<void()> on_confirm,
                   std::function<void()> on_cancel);

  void Start() override;
  void OnBackgroundClick() override {}

 private:
  void Answer(const std::function<void()>& action);

  std::uint32_t level = 0;
  std::int64_t coins = 0;
  std::function<void()> on_confirm, on_cancel;
};

}  // namespace game
