#include "events/geo_society/geo_society_windows.h"

namespace game {

void UIGvntQuestsTutorialMask::SetMode(EnumGvntQuestTutorialMask mode) {
  using enum EnumGvntQuestTutorialMask;
  Part("background_tasks_all").Show(mode == TasksAll);
  Part("background_tasks_daily").Show(mode == TasksDaily);
  Part("background_bp_decor_reward").Show(mode == BPReward);
  Part("background_bp_decor_reward2").Show(mode == BPReward2);
}

}  // namespace game
