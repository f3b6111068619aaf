// The tickets that announce new quests after a cutscene. They pass by on their own.
#pragma once

#include <cstdint>
#include <vector>

#include "ui/windows/ui_window_base.h"

namespace game {

class Configs;

class UIQuestNewTaskLabel final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIQuestNewTaskLabel";

  static void ShowOnce(std::vector<std::uint32_t> quest_ids, Configs& configs);  // unless it shows already
  static bool IsLoading() { return is_loading; }
  static float GetDuration(std::size_t quests);

  void Start() override;

  inline static bool is_loading = false;

 private:
  static Task<void> DoShow(std::vector<std::uint32_t> quest_ids, Configs* configs);
  void Init(const std::vector<std::uint32_t>& quest_ids, Configs& configs);
  Task<void> LetOthersOpenLater();

  float duration = 0;
};

}  // namespace game
