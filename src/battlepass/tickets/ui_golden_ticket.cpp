#include "battlepass/tickets/ui_golden_ticket.h"

#include "battlepass/battle_pass.h"
#include "battlepass/tickets/ticket_contents.h"
#include "common/fmt.h"
#include "common/l.h"
#include "core/text/format.h"
#include "records/progression/stock_enums.h"
#include "shop/offers.h"
#include "shop/offers/kinds/special_offer_golden_ticket.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"

namespace game {

void UIGoldenTicket::Fill() {
  UIExtensions::SetText(&Part("window/title/text"), FindOffer()->sale_conf().title());
  UIExtensions::SetText(&Part("window/text_description"), OnDark(L::T(Texts().description)));
  FillRewards();
  SceneObject& bonuses = Part("window/window_hole");
  const auto [usual, with_ticket] = TicketContents::GetLives(*conf);
  UIExtensions::ChildText(bonuses, "text_limit", L::T("Бонусы до окончания сезона"));
  UIExtensions::ChildText(bonuses, "heart_icon/text", L::T("{0} жизней вместо {1}", {with_ticket, usual}));
  UIExtensions::ChildText(bonuses, "heart_icon/counter", std::to_string(with_ticket));
  UIExtensions::ChildText(bonuses, "avatar_icon/text", L::T("Особенная рамка и имя"));
  UIExtensions::ChildText(bonuses, "avatar_icon/you", L::T("Вы"));
  UIExtensions::ChildText(bonuses, "clock_icon/text", L::T(Texts().clock_text));
  UIExtensions::ChildText(bonuses, "gift_icon/text", L::T("Подарок коллегам по клубу"));
}

void UIGoldenTicket::FillRewards() {
  const TicketContents contents(*conf);
  const auto count = [](std::int64_t amount) { return Format("x{0}", {amount}); };
  const std::string captions[] = {
      count(contents.GetAmountBoosters()),
      contents.GetTimeEndlessBoosters(),
      count(contents.GetAmountRewardsByProtoId(std::uint32_t(EnumStock::M3_STAR))),
      count(contents.GetAmountRewardsByProtoId(std::uint32_t(EnumStock::MONEY))),
      count(contents.GetAmountBoxs()),
      L::T(Texts().last_prize),
      GetDecorName(),
  };
  int number = 0;
  for (const std::string& caption : captions)
    UIExtensions::SetText(&Part(Format("window/rewards/reward_0{0}/counter_plate/text", {++number})), caption);
  UIExtensions::SetImage(Part("window/rewards/reward_07/picture"), contents.GetDecorIcon(),
                         UIExtensions::SpriteFit::PreserveHeight);
  FillBonusPlate();
}

// Some tickets come with boosters for an hour, the others with one that nobody else has.
void UIGoldenTicket::FillBonusPlate() {
  SceneObject& plate = Part("window/card_booster_plate");
  const bool lends = TicketContents::LendsBoosters(*conf);
  UIExtensions::ChildText(plate, "text",
                          lends ? L::T("Бесплатные бустеры на 1 час") : L::T("Уникальный бустер в подарок!"));
  MakeButton(plate, [lends] {
    if (!lends) UI::OpenAsync<UIBattlePassPopUpBooster>().Forget();
  });
}

void UIGoldenTicketAltAdvertise::Fill() {
  UIExtensions::SetText(&Part("window/title/text"), L::T("Получите все эти награды!"));
  UIExtensions::SetText(&Part("window/text_description"),
                        OnDark(L::T("Вы уже заработали их! Активируйте <b>Королевскую карту</b> и заберите призы прямо "
                                    "сейчас!")));
  FillRewards();
  auto& timer = AddComponentOnce<TimerView>(Part("window/text_limit"));
  timer.format = TimerView::Format::Custom;
  timer.custom_formatter = TimerFormatter;
  timer.Init([pass = battle_pass] { return pass->SecondsLeft(); });
}

std::string UIGoldenTicketAltAdvertise::TimerFormatter(std::uint32_t seconds) {
  return L::T("До конца сезона осталось:") + " " + fmt::FmtInterval(float(seconds), true);
}

void UIBattlePassPopUpBooster::Start() {
  SceneObject& panel = GetChild("pivot_anchor/pivot_anim");
  UIExtensions::ChildText(panel, "title/text", L::T("Уникальный бустер"));
  UIExtensions::ChildText(panel, "top_text",
                          L::T("В подарок к <b>Королевской карте</b> вы получите уникальный бустер:"));
  UIExtensions::ChildText(panel, "bot_text",
                          L::T("Используйте бустер при нехватке ходов и получите 5 дополнительных ходов бесплатно!"));
  UIExtensions::ChildText(panel, "green_btn_anchor/green_btn/image/text", L::T("OK"));
  UIExtensions::ChildButton(panel, "green_btn_anchor/green_btn", [this] { CloseSelf(); });
  UIExtensions::ChildButton(panel, "close_btn", [this] { CloseSelf(); });
}

bool UIBattlePassPopUpBooster::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
