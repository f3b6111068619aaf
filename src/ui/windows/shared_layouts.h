// Layouts and windows that were made for one feature's theme, and serve others, too.
#pragma once

namespace game::SharedLayouts {

inline constexpr const char *AVATAR_REWARD = "ui/event/battle_pass/_shared/bp_reward_avatar",
                            *LIST_OF_REWARDS = "ui/event/battle_pass/_shared/bp_missed_rewards",
                            *REWARD = "ui/event/battle_pass/bp07_halloween21/bp07_halloween21_reward_screen",
                            *DOUBLE_COINS = "ui/event/battle_pass/_shared/bp_action_double_coins",
                            *SKIP_SCENE = "ui/event/battle_pass/bp04_fireworks21/skip_cutscene";
inline constexpr const char* WINDOW_OF_ALL_REWARDS = "UIBattlePassAllRewards";  // a UIConditionalReward

}  // namespace game::SharedLayouts
