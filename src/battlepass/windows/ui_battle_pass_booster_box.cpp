/*
 * Opens the box window that the season's record names and fills it with contents already granted.
 */
#include "battlepass/windows/ui_battle_pass_booster_box.h"

#include "records/battlepass/battle_pass.h"
#include "ui/ui.h"

namespace game {

void UIBattlePassBoosterBox::Show(const ProtoBattlePass& season, int lockbox_index, SettledItems rewards,
                                  const SceneObject* source, std::function<void()> and_then) {
  // The position is copied now, because the window opens later and the source may be gone by then.
  const auto start = source ? std::optional(source->transform.Position()) : std::nullopt;
  const auto init = UI::Untyped<UIBattlePassBoosterBox>(
      [=](UIBattlePassBoosterBox& window) { window.Fill(lockbox_index, rewards, start, {}); });
  UI::OpenAsync(season.booster_box_ui, {.init = init, .and_then = std::move(and_then)}).Forget();
}

}  // namespace game
