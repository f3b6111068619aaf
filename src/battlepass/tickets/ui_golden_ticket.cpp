/*
 * Fills the windows that offer the golden ticket, and the popup about its booster. The plain offer
 * and the reminder share FillRewards, which adds up the golden rewards over a number of steps: the
 * whole row for the offer, only the steps within reach for the reminder. FillRewards ends with the
 * booster plate, so both windows get it without asking. The season's own wording comes from
 * Texts(), and where it differs from Row() it also changes which condition is checked.
 */
#include "battlepass/tickets/ui_golden_ticket.h"

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_progress.h"
#include "battlepass/tickets/special_offer_golden_ticket.h"
#include "battlepass/tickets/ticket_contents.h"
#include "common/fmt.h"
#include "common/l.h"
#include "core/text/format.h"
#include "records/progression/stock_enums.h"
#include "shop/offers.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/widgets/timer_view.h"

namespace game {

void UIGoldenTicket::Fill() {
  PanelPart("window/title/text").Write(FindOffer()->sale_conf().title());
  PanelPart("window/text_description").Write(OnDark(L::T(Texts().description)));
  // The size of the whole golden row makes is_all true in FillRewards, which lets the super box
  // count among the prizes.
  FillRewards(battle_pass->GetProgress().rewards.vip_rewards.size());
  const Place bonuses = PanelPart("window/window_hole");
  const auto [usual, with_ticket] = TicketContents::GetLives(*conf);
  bonuses["text_limit"].Write(L::T("Бонусы до окончания сезона"));
  bonuses["heart_icon"].Show(with_ticket > usual);
  bonuses["heart_icon/text"].Write(L::T("{0} жизней вместо {1}", {with_ticket, usual}));
  bonuses["heart_icon/counter"].Write(std::to_string(with_ticket));
  bonuses["avatar_icon/text"].Write(L::T("Особенная рамка и имя"));
  bonuses["avatar_icon/you"].Write(L::T("Вы"));
  // A clock text that differs from the one in Row() speaks of tasks instead of rewards, so the
  // condition for showing it has to switch as well.
  const bool is_for_tasks = Texts().clock_text != Row().clock_text;
  bonuses["clock_icon/text"].Write(L::T(Texts().clock_text));
  bonuses["clock_icon"].Show(is_for_tasks ? TicketContents::EndsWaitForTasks(*conf)
                                          : TicketContents::EndsWaitForRewards(*conf));
  bonuses["gift_icon/text"].Write(L::T("Подарок коллегам по клубу"));
  bonuses["gift_icon"].Show(TicketContents::TreatsTheClub());
}

void UIGoldenTicket::FillRewards(std::size_t steps) {
  const BattlePassPartRewards& track = battle_pass->GetProgress().rewards;
  const TicketContents contents(*battle_pass, steps);
  const bool is_all = steps == track.vip_rewards.size();
  // An empty caption hides its plate in the loop below, so a zero has to become "" and not "x0".
  const auto count = [](std::int64_t amount) { return amount == 0 ? "" : Format("x{0}", {amount}); };
  // With a last prize text of its own the season means the unique booster. Otherwise it is the
  // super box, which only counts when the whole row is summed up.
  const bool has_last_prize =
      Texts().last_prize != Row().last_prize ? TicketContents::HasUniqueBooster(*conf) : is_all && track.HasSuperBox();
  const std::string decor = contents.GetDecorIcon();
  // The position decides the plate: the first caption goes to reward_01, the seventh to reward_07.
  // A new one in the middle would shift those after it, and reward_07 must remain the decor, whose
  // picture is drawn after the loop. The decor is also named without an icon if the whole row is
  // shown and Texts() has no decor_name.
  const std::string captions[] = {
      count(contents.GetAmountBoosters()),
      contents.GetTimeEndlessBoosters(),
      count(contents.GetAmountRewardsByProtoId(std::uint32_t(EnumStock::M3_STAR))),
      count(contents.GetAmountRewardsByProtoId(std::uint32_t(EnumStock::MONEY))),
      count(contents.GetAmountBoxs()),
      has_last_prize ? L::T(Texts().last_prize) : "",
      decor.empty() && (!is_all || !Texts().decor_name.empty()) ? "" : GetDecorName(),
  };
  int number = 0;
  for (const std::string& caption : captions) {
    const Place plate = PanelPart(Format("window/rewards/reward_0{0}", {++number}));
    plate.Show(!caption.empty());
    plate["counter_plate/text"].Write(caption);
  }
  PanelPart("window/rewards/reward_07/picture").Draw(decor, SpriteFit::PreserveHeight);
  FillBonusPlate();
}

// Some tickets come with boosters for an hour, the others with one that nobody else has.
void UIGoldenTicket::FillBonusPlate() {
  const Place plate = PanelPart("window/card_booster_plate");
  // Lent boosters win over the unique one: a non-empty time chooses the text and leaves the press
  // without effect, since the popup explains only the unique booster.
  const std::string lent = TicketContents::GetTimeOfLentBoosters(*conf);
  plate.Show(!lent.empty() || TicketContents::HasUniqueBooster(*conf));
  plate["text"].Write(lent.empty() ? L::T("Уникальный бустер в подарок!") : L::T("Бесплатные бустеры на {0}", {lent}));
  plate.OnPress([lends = !lent.empty()] {
    if (!lends) UI::OpenAsync<UIBattlePassPopUpBooster>({.wait_other_ui = false}).Forget();
  });
}

// Replaces the plain Fill without calling it, so the bonuses for lives, avatar and clock are not
// touched here.
void UIGoldenTicketAltAdvertise::Fill() {
  PanelPart("window/title/text").Write(L::T("Получите все эти награды!"));
  PanelPart("window/text_description")
      .Write(OnDark(L::T("Вы уже заработали их! Активируйте <b>Королевскую карту</b> и заберите призы прямо "
                         "сейчас!")));
  // Only the steps that the medals already reach are summed up. Unless that is the whole row, the
  // super box is not promised.
  FillRewards(battle_pass->GetProgress().rewards.GetUnlockProgress(0, true));
  auto& timer = AddComponentOnce<TimerView>(PanelPart("window/text_limit"));
  // The custom format and its formatter are in place before Init starts the timer. The lambda
  // holds the pass itself, not the window.
  timer.format = TimerView::Format::Custom;
  timer.custom_formatter = TimerFormatter;
  timer.Init([pass = battle_pass] { return pass->SecondsLeft(); });
}

std::string UIGoldenTicketAltAdvertise::TimerFormatter(std::uint32_t seconds) {
  return L::T("До конца сезона осталось:") + " " + fmt::FmtInterval(float(seconds), true);
}

void UIBattlePassPopUpBooster::Start() {
  const Place panel = Part("pivot_anchor/pivot_anim");
  panel["title/text"].Write(L::T("Уникальный бустер"));
  panel["top_text"].Write(L::T("В подарок к <b>Королевской карте</b> вы получите уникальный бустер:"));
  panel["bot_text"].Write(L::T("Используйте бустер при нехватке ходов и получите 5 дополнительных ходов бесплатно!"));
  panel["green_btn_anchor/green_btn/image/text"].Write(L::T("OK"));
  panel["green_btn_anchor/green_btn"].OnQuietPress([this] { CloseSelf(); });
  panel["close_btn"].OnQuietPress([this] { CloseSelf(); });
}

// Back does the same as the two buttons, and true reports the press as handled.
bool UIBattlePassPopUpBooster::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
