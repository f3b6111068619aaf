/*
 * Fills the window from the offer's record, its first pack and the live event that the record's
 * type finds. Fill asks GetRemainingProgressText for the message, which depends on the kind of
 * goods that row names, so row must be set before Fill runs. GetRewardsRemainText puts a count
 * into its Russian plural form with the help of GetIndex, and GetCheckpointsText borrows it for
 * the first checkpoint. Without an event the window still opens, with a count of zero or no
 * message.
 */
#include "shop/offers/windows/events/ui_gvnt_prolong.h"

#include <algorithm>

#include "common/fmt.h"
#include "common/g.h"
#include "common/l.h"
#include "events/gvnt_hub.h"
#include "events/progress/gvnt_progress.h"
#include "progression/record_names.h"
#include "shop/offers/kinds/special_offer_gvnt_prolong.h"
#include "shop/offers/offer_prices.h"
#include "ui/place.h"
#include "ui/ui_extensions.h"

namespace game {

namespace {

constexpr const char* CLOTHES = "{0} элементов одежды";

enum Plural { One, Few, Many };

// The last digit picks the form, except that 11 to 14 take Many: 21 gives One and 122 gives Few,
// but 112 gives Many because it ends in 12. The count must not be negative.
Plural GetIndex(std::int64_t count) {
  const std::int64_t last = count % 10, last_two = count % 100;
  if (last == 1 && last_two != 11) return One;
  return last >= 2 && last <= 4 && last_two / 10 != 1 ? Few : Many;
}

}  // namespace

const ConfSpecialOfferGvntProlong& UIGvntProlong::conf() const {
  return OfferAs<SpecialOfferGvntProlong>().sale_conf();
}

void UIGvntProlong::Fill() {
  if (const GvntBase* const gvnt = G::self->gvnt_hub->FindAvailable(conf().gvnt_type))
    ReportOpening(ShortAlias(&gvnt->base_config) + "_prolong");
  MakeCloseButton(OnTopPanel("close_btn"));
  Part(OnTopPanel("title/text_title")).Write(conf().title());
  const Place offer = Part("offer_anchor/offer_anim");
  offer["plate/card_plate_left/text_top"].Write(L::T("Продление события"));
  offer["plate/card_plate_right/text_top"].Write(L::T("Больше предметов!"));
  if (SpecialOfferGvntProlong::MorePercent(conf()) == 0) {  // no such offer follows
    offer["plate/card_plate_right"].Hide();
    UIExtensions::SetX(offer["plate/card_plate_left"], 0);
  }
  offer["plate/card_plate_left/text_bottom"].Write(fmt::FmtIntervalApprox(conf().prolong_duration));
  offer["text_message"].Write(GetRemainingProgressText());
  offer["plate/text_bottom"].Write(conf().sub_title());
  const OfferPtr& pack = packs.front();
  const Place button = offer["btn"];
  // The handler holds its own copy of the pointer, so the button goes on selling this pack even if
  // packs changes later.
  SetupBuyButton(button, *pack, [this, pack] { Buy(pack); });
  const std::string price = UIMarketingHelper::GetButtonTextFromOffer(*pack), prolong = L::T("Продлить");
  // A button text that is just the word for buying carries no price, so the verb for prolonging
  // replaces it; any other text is taken as the price and follows that verb.
  button.WriteInside(price == L::T("Купить") ? prolong : prolong + " " + price);
  SetupAvatar();
}

std::string UIGvntProlong::GetRemainingProgressText() const {
  const GvntBase* const gvnt = G::self->gvnt_hub->FindAvailable(conf().gvnt_type);
  const std::string begin = L::T("Осталось собрать всего:") + "\n";
  if (row->left == Left::Checkpoints) {
    // With no checkpoint ahead the whole message is empty, so the heading never stands alone.
    const std::string left = gvnt ? GetCheckpointsText(*gvnt) : "";
    return left.empty() ? "" : begin + left;
  }
  // The count stops at zero if more has been claimed than the maximum.
  const std::int64_t count =
      gvnt ? std::max(gvnt->progress().GetMaxProgress() - gvnt->progress().GetRewardsClaimed(), 0) : 0;
  return begin + (row->left == Left::Outfits ? L::P(CLOTHES, CLOTHES, count) : GetRewardsRemainText(conf(), count));
}

std::string UIGvntProlong::GetRewardsRemainText(const ConfSpecialOfferGvntProlong& conf, std::int64_t count) {
  const Plural form = GetIndex(count);
  const std::string one = conf.rewards_remain_text();
  // The record's own words count only if its first form is set; a missing second or third form
  // falls back to that first one. The empty record from GetCheckpointsText therefore gets the
  // built-in words.
  if (one.empty())
    return form == One   ? L::T("{0} декорацию", {count})
           : form == Few ? L::T("{0} декорации", {count})
                         : L::T("{0} декораций", {count});
  const std::string own = form == One   ? one
                          : form == Few ? conf.rewards_remain_plural_text()
                                        : conf.rewards_remain_plural_text2();
  return Format(own.empty() ? one : own, {count});
}

// GetCheckpointsText has an entry for each checkpoint that is still ahead.
std::string UIGvntProlong::GetCheckpointsText(const GvntBase& gvnt) const {
  const auto* const with_checkpoints = dynamic_cast<const IGvntWithCheckpoints*>(&gvnt);
  if (!with_checkpoints) return "";
  const auto& checkpoints = with_checkpoints->GetCheckpoints();
  std::string text;
  // Each entry counts from the previous checkpoint or from what is claimed, whichever is higher.
  // With 5 claimed and checkpoints at 10 and 25 the entries are 5 and 15; with 12 claimed the
  // first is skipped and the second is 13.
  std::int64_t floor = gvnt.progress().GetRewardsClaimed();
  for (std::size_t i = 0; i < std::min<std::size_t>(checkpoints.size(), 2); ++i) {
    const std::int64_t required = checkpoints[i].progress_required;
    if (required > floor) {
      const std::int64_t left = required - floor;
      if (!text.empty()) text += ", ";
      text += i == 0 ? GetRewardsRemainText({}, left) : L::P(CLOTHES, CLOTHES, left);
    }
    floor = std::max(floor, required);
  }
  return text;
}

}  // namespace game
