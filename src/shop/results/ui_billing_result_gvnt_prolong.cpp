#include "shop/results/ui_billing_result_gvnt_prolong.h"

#include <cmath>

#include "common/fmt.h"
#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "events/gvnt_hub.h"
#include "shop/offers/kinds/special_offer_gvnt_prolong.h"
#include "ui/ui_extensions.h"
#include "world/idle/game_mode_idle.h"

namespace game {

void UIBillingResultGvntProlongBase::Start() {
  Part("ui_safe_area/top_panel_anchor/top_panel_anim/title/text_title").Write(L::T("Поздравляем с покупкой!"));
  const Place plates = Part("offer_anchor/offer_anim/plate_group");
  plates["plate_01_anchor/plate_anim/plate/text_up"].Write(L::T("Продление события"));
  plates["plate_01_anchor/plate_anim/decor/text"].Write(fmt::FmtIntervalApprox(sale_conf->prolong_duration));
  plates["plate_02_anchor/plate_anim/plate/text_up"].Write(L::T("Больше предметов!"));
  const std::int64_t more = SpecialOfferGvntProlong::MorePercent(*sale_conf);
  plates["plate_02_anchor/plate_anim/decor/text"].Write(Format("+{0}%", {more}));
  plates["plate_02_anchor"].Show(more != 0);
  if (more == 0) UIExtensions::SetX(plates["plate_01_anchor"], 0);
  Part("text_bottom").Write(GetDescription(more));
  UIExtensions::SetupContinueButton(Part("continue_btn_anchor/continue_btn_anim/continue_btn"));
  MakeCloseButton("continue_btn_anchor/continue_btn_anim/continue_btn");
  SetupAvatar();
}

UIAvatarSpec UIBillingResultGvntProlongBase::GetAvatarSpec() const {
  return UIAvatarSpec::ForMarketingOffer(sale_conf);
}

GvntBase* UIBillingResultGvntProlongBase::FindGvnt() const {
  return G::self->gvnt_hub->FindAvailable(sale_conf->gvnt_type);
}

std::string UIBillingResultGvntProlongBase::GetDescription(std::int64_t more_percent) const {
  const GvntBase* const gvnt = FindGvnt();
  const std::string name = gvnt ? gvnt->GetTitle() : "";
  const float sold = float(sale_conf->prolong_duration) / SECONDS_IN_DAY;
  // A day and a half is told as such. A duration without exact tenths is told in whole days, as on the plate.
  const bool has_exact_tenths = sale_conf->prolong_duration % (SECONDS_IN_DAY / 10) == 0;
  const std::string days = Format("{0:0.#}", {has_exact_tenths || sold < 1 ? sold : std::floor(sold)});
  const std::string prolonged = L::T("Событие {0} продлено на {1} Дня!", {name, days});
  if (more_percent == 0) return prolonged;
  if (row->gives_moves)
    return prolonged + "\n" + L::T("Играйте с удовольствием и получайте на {0}% больше ходов", {more_percent});
  return L::T("Событие {0} продлено на {1} Дня!\nИграйте с удовольствием и получайте на {2}% больше предметов",
              {name, days, more_percent});
}

void UIBillingResultGvntProlongBase::OnClose() {
  DoClose();
  UIBillingResultBase::OnClose();
}

// One that could not be made has no sale.
void UIBillingResultGvntProlongBase::DoClose() {
  const bool returns = sale_conf && row->returns_to_event && request.IsSuccess() && !G::self->idle_mode->M3GameRuns();
  GvntBase* const gvnt = returns ? FindGvnt() : nullptr;
  if (!gvnt) return;
  if (GvntExtensions::IsSpecialShopMode(*gvnt))
    gvnt->ui_actions.SpecialShop();
  else
    gvnt->ui_actions.Main(false);
}

}  // namespace game
