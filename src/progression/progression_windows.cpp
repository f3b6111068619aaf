#include "progression/progression_windows.h"

#include <utility>

#include "progression/collections/windows/ui_collection_you_win.h"
#include "progression/lives/ui_lives_reward.h"
#include "progression/mail/ui_mail.h"
#include "progression/rewards/windows/ui_absence_reward.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {

void ShowLetter(std::shared_ptr<ILetter> letter, std::function<void()> on_close, std::function<void()> and_then,
                const std::string& layout) {
  const auto init = [letter = std::move(letter), on_close = std::move(on_close),
                     and_then = std::move(and_then)](UIMail& window) {
    window.letter = letter;
    window.on_close = on_close;
    if (and_then) window.AddCloseCb(and_then);
  };
  UI::OpenAsync<UIMail>(init, {}, layout).Forget();
}

void ShowWonCards(const ItemAmount& cards, std::function<void()> and_then) {
  UICollectionYouWin::Open(cards, std::move(and_then));
}

void FillAbsenceReward(UIWindowBase& window, std::vector<ItemAmount> rewards) {
  dynamic_cast<UIAbsenceReward&>(window).rewards = std::move(rewards);
}

void FlowIntoLivesReward(UIWindowBase& window, std::int64_t granted_lives) {
  UIExtensions::FlowInto<UILivesReward>(
      window, [granted_lives](UILivesReward& reward) { reward.granted_lives = granted_lives; });
}

}  // namespace game
