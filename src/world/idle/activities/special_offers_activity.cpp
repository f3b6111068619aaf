/*
 * Runs the special offers as a coroutine node inside a script activity. Each run either opens one
 * window and stays RUNNING until the screen is clear, which keeps the turn, or ends at once so
 * that others get theirs. The time of closing is kept in the node between runs and sets the pause
 * before the next window.
 */
#include "world/idle/activities/special_offers_activity.h"

#include "common/g.h"
#include "records/settings/attention.h"
#include "shop/billing/billing.h"
#include "shop/offers.h"
#include "shop/offers/core/special_offer_reminder.h"
#include "tutorials/tutorial.h"
#include "ui/ui.h"
#include "world/idle/game_mode_idle.h"

namespace game {

class SpecialOffersActivity::ActivityRoutine final : public SysScript::IEnumeratorNode {
 public:
  explicit ActivityRoutine(std::uint32_t timeout) : start_and_remind_timeout_sec(timeout) {}

 protected:
  SysScript::NodeSteps Routine() override {
    if (!CanRun()) co_return;
    if (TryOpenWindow()) {
      while (UI::HaveOpenWindowOrDialog()) co_yield BHS::RUNNING;
      last_active_time = G::GetTimeStamp();
    }
    co_yield BHS::SUCCESS;
  }

 private:
  // Open windows are not checked here, because TryOpenWindow still ticks the offers behind them.
  static bool CanRun() {
    const G& g = *G::self;
    return GameModeIdle::IdleHUDExists() && !UI::RequiresUserInteraction() && UI::input_enabled() &&
           g.billing->IsReady() && !g.billing->IsBusy() && !g.tutorial->IsBusy();
  }

  bool TryOpenWindow() const {
    using Result = SpecialOffersManager::EnumTickResult;
    SpecialOffersManager& offers = *G::self->special_offers;
    // A completed offer is shown without waiting for the timeout.
    if (!UI::HaveOpenWindowOrDialog() && offers.CheckCompleteUI()) return true;

    const bool hold = UI::HaveOpenWindowOrDialog() || !TimeoutHasPassed();
    UI::NeedSendStats();
    // The offers are ticked even on hold, but are then told so by false.
    const Result result = offers.Tick(!hold);
    UI::NotNeedSendStats();
    // Reminders get their chance only when not on hold and when the tick brought nothing.
    if (result != Result::NONE || hold) return result == Result::SHOW_OFFER_UI;

    UI::NeedSendStats();
    const bool reminded = G::self->special_offer_reminder->CheckReminds();
    UI::NotNeedSendStats();
    return reminded;
  }

  bool TimeoutHasPassed() const {
    // Last 1000 and now 990 wrap around to 4294967286, which passes any usual timeout.
    return G::GetTimeStamp() - last_active_time >= start_and_remind_timeout_sec;  // also when the clock was set back
  }

  const std::uint32_t start_and_remind_timeout_sec;
  std::uint32_t last_active_time = 0;  // when their last window closed
};

SpecialOffersActivity::SpecialOffersActivity(const ConfSpecialOffersActivity& settings)
    : ScriptGameActivity("SpecialOffersActivity") {
  Add(MakeNode<ActivityRoutine>(settings.start_and_remind_timeout_sec));
}

}  // namespace game
