#include "events/geo_society/geo_society_windows.h"

namespace game {

void UIGvntQuestsTutorialMask::SetMode(EnumGvntQuestTutorialMask mode) {
  using enum EnumGvntQuestTutorialMask;
  GetChild("background_tasks_all").SetActive(mode == TasksAll);
  GetChild("background_tasks_daily").SetActive(mode == TasksDaily);
  GetChild("background_bp_decor_reward").SetActive(mode == BPReward);
  GetChild("background_bp_decor_reward2").SetActive(mode == BPReward2);
}

}  // namespace game
