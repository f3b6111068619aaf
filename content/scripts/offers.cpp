#include "content/scripts/modules.h"
#include "records/events/kinds_enums.h"
#include "records/minievents/mini_events_enums.h"
#include "records/offers/base_enums.h"
#include "records/save/shop_enums.h"

namespace game::content {

using namespace vexa;

namespace {

constexpr int DAY = 24 * 60 * 60;
constexpr int YEAR = 365 * DAY + DAY / 4;
constexpr int SALES_REST = 3 * DAY;  // between two sales
constexpr int SHORT_REST = 2 * DAY;  // from a sale to a personal offer or the box on the board, for their turn
constexpr int SAME_SALE_REST = 30 * DAY;
constexpr int MOMENT = 60;  // from a sale to one with days of its own, so that a sale that was announced begins first

// Sales that come by themselves, with the level from which on. They take turns, and some have their days of the year.
struct Sale {
  const char* name;
  int first_level;
  int first_day = 0;
  int last_day = 366;
  const char* season = nullptr;        // it is for a season that runs
  const char* announcement = nullptr;  // another sale, which counts down to this one and takes the turn for both
  bool gives_stars = false;            // which are of no use when the story has no task left
  bool fills_in_levels = false;        // so its turn comes before that of the others: they begin at home, without delay
};
constexpr Sale SALES[] = {{"starter_pack", 27},
                          {"golden_box", 28},
                          {"sofa", 29},
                          {"two_packs", 30},
                          {"treasury", 31},
                          {"dress_sale", 32},
                          {"golden_tree", 33},
                          {.name = "starfall", .first_level = 34, .gives_stars = true},
                          {.name = "coins_from_a_box", .first_level = 35, .fills_in_levels = true},
                          {"double_coins", 36},
                          {"gift_sale", 39},
                          {"ladder_announce", 42},
                          {.name = "ladder", .first_level = 43, .announcement = "ladder_announce"},
                          {"gift_for_payment", 46},
                          {.name = "double_medals_announce", .first_level = 49, .season = "@season/post_roads"},
                          {"easter", 30, 82, 110},
                          {"birthday", 30, 160, 172},
                          {"hats", 30, 245, 260},
                          {"bright_friday", 30, 322, 334},
                          {"christmas", 30, 348, 366}};

Expr IdOf(const std::string& name) {
  return RecordId("@marketing/offer/" + name);
}

Expr Is(const char* name, EnumSpecialOfferState state) {
  return Call("MarketingOfferByIDCheckState", IdOf(name), int(state));
}

Expr TimeSince(const std::string& name) {
  return Call("MarketingTimeSinceOffer", IdOf(name));
}

// HasRested asks for the attempts, too: the time is 0 for one that has just ended as for one that never was.
Expr HasRested(const std::string& name, int seconds) {
  return Call("MarketingOfferByIDGetCurrentAttempt", IdOf(name)) == 0 || TimeSince(name) > seconds;
}

Expr IsQuietFor(int seconds) {
  Expr is_quiet = !Call("MarketingOfferForYouState", int(EnumSpecialOfferState::Running));
  for (const Sale& sale : SALES)
    is_quiet = is_quiet && !Is(sale.name, EnumSpecialOfferState::Running) && HasRested(sale.name, seconds);
  return is_quiet;
}

}  // namespace

// OfferScripts says when special offers come.
Module OfferScripts() {
  Module offers("offers");
  offers.Function("never", {}, {Return(false)});

  offers.Function("all_is_quiet", {}, {Return(IsQuietFor(SALES_REST))});
  offers.Function("sales_have_paused", {}, {Return(IsQuietFor(SHORT_REST))});
  offers.Function("no_sale_runs", {}, {Return(IsQuietFor(MOMENT))});
  for (const Sale& sale : SALES) {
    // A sale with days of its own doesn't wait for others to rest: whoever comes once a week would miss it.
    const char* const is_its_turn = sale.first_day > 0     ? "no_sale_runs"
                                    : sale.fills_in_levels ? "sales_have_paused"
                                                           : "all_is_quiet";
    Expr is_due = Call("PlayerInfoGetCurrentM3Level") >= sale.first_level && HasRested(sale.name, SAME_SALE_REST) &&
                  Call(is_its_turn);
    if (sale.first_day > 0) {
      const Expr day = Call("GetTimeStamp") % YEAR / DAY;
      is_due = is_due && day >= sale.first_day && day < sale.last_day;
    }
    if (sale.gives_stars) is_due = is_due && StarsAreSpent();
    if (sale.season) is_due = is_due && Call("SeasonIsActive", RecordId(sale.season));
    if (sale.announcement) is_due = TimeSince(sale.announcement) > 0;
    offers.Function((std::string(sale.name) + "_is_due").c_str(), {}, {Return(is_due)});
  }
  offers.Function("personal_is_due", {},
                  {Return(Call("PlayerInfoGetCurrentM3Level") >= 28 && Call("sales_have_paused"))});

  // Offers that follow something else
  offers.Function("level_is_too_hard", {}, {Return(Call("GetCurrentLevelAttempt") >= 4)});
  const Expr since_announcement = Call("MarketingTimeSinceOffer", IdOf("double_medals_announce"));
  offers.Function("medals_count_double", {}, {Return(since_announcement > 0 && since_announcement < DAY)});
  for (const std::pair<std::string, std::string> season :
       {std::pair{"roads", "post_roads"}, {"honey", "honey_fair"}, {"lanterns", "lantern_night"}})
    for (const auto& [turn, record] : {std::pair{"", ""}, {"_2", "/2"}, {"_3", "/3"}})
      offers.Function((season.first + "_ticket_is_sold" + turn).c_str(), {},
                      {Return(Call("SeasonIsActive", RecordId("@season/" + season.second + record)) &&
                              Call("InventoryGetAmount", RecordId("@item/golden_ticket")) == 0)});
  for (const auto& [name, type] : {std::pair{"mahjong_is_over", EnumGvntType::MahjongBoatClub22},
                                   {"honey_is_over", EnumGvntType::Christmas22},
                                   {"mail_is_over", EnumGvntType::Easter21},
                                   {"greenhouse_is_over", EnumGvntType::HillsGreenhouse22}})
    offers.Function(
        name, {},
        {Return(Call("GvntIsFinishedOrTimedOut", int(type)) && !Call("GvntMainProgressComplete", int(type)))});
  return offers;
}

}  // namespace game::content
