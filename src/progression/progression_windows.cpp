/*
 * Opens or fills windows for callers that need not include the window classes. ShowLetter has the
 * longest path: the window gets its letter through init, and on closing runs and_then, then the
 * letter's effect, then the cards' window if there are cards, and last on_close.
 */
#include "progression/progression_windows.h"

#include <utility>

#include "common/g.h"
#include "progression/collections/windows/ui_collection_you_win.h"
#include "progression/daily_rewards/windows/ui_daily_rewards.h"
#include "progression/inventory/inventory.h"
#include "progression/lives/ui_lives_reward.h"
#include "progression/mail/letter.h"
#include "progression/mail/ui_mail.h"
#include "progression/rewards/windows/ui_absence_reward.h"
#include "records/progression/stock_enums.h"
#include "ui/rewards/cards_apart.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {

namespace {

// Read lets the letter have its effect. Cards that come with it are opened in their own window, before `then`.
void Read(ILetter& letter, const std::function<void()>& then) {
  ItemAmount cards = IInventory::MakeItem(std::uint32_t(EnumStock::COLLECTION_CARD), 0);
  // Summed before OnRead, so the count does not depend on what the letter reports afterwards.
  // Rewards of 2 and 3 cards open as one lot of 5.
  for (const ItemAmount& reward : letter.GetRewards())
    if (reward.proto_id == cards.proto_id) cards.amount += reward.amount;
  letter.OnRead();
  // The cards' window takes over `then`, so it must not be called here as well.
  if (cards.amount > 0) return CardsApart::open(cards, nullptr, then);
  if (then) then();
}

}  // namespace

void ShowLetter(std::shared_ptr<ILetter> letter, std::function<void()> on_close, std::function<void()> and_then,
                const std::string& layout) {
  // Copies the pointer, and must come before the next lambda moves it away.
  const auto init = UI::Untyped<UIMail>([letter](UIMail& window) { window.letter = letter; });
  const auto read = [letter = std::move(letter), on_close = std::move(on_close), and_then = std::move(and_then)] {
    if (and_then) and_then();
    Read(*letter, on_close);
  };
  UI::OpenAsync(WindowClass::Of<UIMail>(), {.init = init, .and_then = read, .prefab = layout}).Forget();
}

void ShowWonCards(const ItemAmount& cards, std::function<void()> and_then) {
  UICollectionYouWin::Open(cards, std::move(and_then));
}

void FillAbsenceReward(UIWindowBase& window, SettledItems rewards) {
  // The cast is to a reference, so a window of another class throws std::bad_cast.
  dynamic_cast<UIAbsenceReward&>(window).rewards = std::move(rewards);
}

void ClaimDailyRewardsUnseen() {
  UIDailyRewards::ClaimUnseen();
}

void FlowIntoLivesReward(UIWindowBase& window, std::int64_t granted_lives) {
  // The number is captured by value, so the callback does not depend on this call's frame.
  UIExtensions::FlowInto<UILivesReward>(
      window, [granted_lives](UILivesReward& reward) { reward.granted_lives = granted_lives; });
}

}  // namespace game
