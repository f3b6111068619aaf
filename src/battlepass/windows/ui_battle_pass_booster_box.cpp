#include "battlepass/windows/ui_battle_pass_booster_box.h"

#include "ui/ui.h"

namespace game {

void UIBattlePassBoosterBox::Show(int lockbox_index, std::vector<ItemAmount> rewards, const SceneObject* source,
                                  std::function<void()> and_then) {
  const auto start = source ? std::optional(source->transform.Position()) : std::nullopt;
  UI::OpenAsync<UIBattlePassBoosterBox>([=](UIBattlePassBoosterBox& window) {
    window.Fill(lockbox_index, rewards, start, and_then);
  }).Forget();
}

}  // namespace game
