// The windows of letters, rewards and lives that other features open.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "common/settled_items.h"
#include "records/shared/shared.h"

namespace game {

class ILetter;
class UIWindowBase;

// Continuations follow after the letter has had its effect.
void ShowLetter(std::shared_ptr<ILetter> letter, std::function<void()> on_close, std::function<void()> and_then = {},
                const std::string& layout = {});

// ShowWonCards tells the player of unopened cards, and then opens them. It goes on at once while they must wait for
// their albums.
void ShowWonCards(const ItemAmount& cards, std::function<void()> and_then);

void FillAbsenceReward(UIWindowBase& window, SettledItems rewards);

void ClaimDailyRewardsUnseen();  // pays what is still due, for when their window could not open

void FlowIntoLivesReward(UIWindowBase& window, std::int64_t granted_lives);

}  // namespace game
