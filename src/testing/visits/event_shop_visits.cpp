#include "save/configs.h"
#include "testing/game/event_at_home.h"
#include "testing/visits/visits.h"

namespace game {
namespace {

using enum EnumGvntType;
using Open = void (*)(PlayedGame&, GvntBase&);

void Show(Visits& visits, EnumGvntType type, const char* name, const char* about, Open open) {
  visits.push_back(WithEvent(type, name, about));
  visits.back().lead = [=](PlayedGame& game) {
    GvntBase& event = MeetEvent(game, type);
    open(game, event);
    game.Step(2.5f);
  };
}

ItemAmount Some(const char* item, std::int32_t amount) {
  ItemAmount some;
  some.proto_id = Configs::ID(item);
  some.amount = amount;
  return some;
}

void Earn(PlayedGame& game, const GvntBase& event, std::int32_t amount) {
  game.inventory().Add(dynamic_cast<const IGvntWithCollectionCurrency&>(event).GetCollectionCurrency(), amount);
}

}  // namespace

void AddEventShopVisits(Visits& visits) {
  Show(visits, SlaggersBirthday, "event_shop", "decor for gingerbread fish", [](PlayedGame& game, GvntBase& event) {
    Earn(game, event, 40);
    event.ui_actions.Shop();
  });
  Show(visits, SlaggersBirthday, "event_milestones", "the presents on the way through the shop",
       [](PlayedGame& game, GvntBase& event) {
         Earn(game, event, 40);
         event.ui_actions.Shop();
         game.Press("green_btn");
         game.Press("buy_btn");
       });
  Show(visits, SlaggersBirthday, "event_present", "the present for a piece of decor", [](PlayedGame&, GvntBase& event) {
    event.ui_actions.MilestoneReward(0, {Some("@item/stock/money", 150)}, {}, false, {});
  });
  Show(visits, SlaggersBirthday, "event_leftovers", "fish that nobody ate become coins",
       [](PlayedGame&, GvntBase& event) {
         event.ui_actions.FinalConvertedReward({Some("@item/stock/money", 12)}, {Some("@item/gvnt/elephant", 12)});
       });
  Show(visits, SlaggersBirthday, "event_decor_preview", "how decor will look in the house",
       [](PlayedGame& game, GvntBase& event) {
         event.ui_actions.Shop();
         game.Press("view_btn");
       });
  Show(visits, SlaggersBirthday, "event_purchase", "a piece of decor, tried on in the house",
       [](PlayedGame& game, GvntBase& event) {
         Earn(game, event, 40);
         event.ui_actions.Shop();
         game.Press("green_btn");
       });
  Show(visits, SlaggersBirthday, "event_tournament_guide", "how guests compete for fish",
       [](PlayedGame&, GvntBase& event) { event.ui_actions.TmntInfo(); });

  Show(visits, Christmas, "event_track", "what lanterns bring, step by step", [](PlayedGame& game, GvntBase& event) {
    Earn(game, event, 12);
    event.ui_actions.Shop();
  });
  Show(visits, Christmas, "event_track_bonus", "presents that come again every day",
       [](PlayedGame&, GvntBase& event) { event.ui_actions.SpecialShop(); });
  Show(visits, Christmas, "event_last_decor", "the best piece of decor is won",
       [](PlayedGame&, GvntBase& event) { event.ui_actions.FinalDecorReward({}); });

  Show(visits, FlowerFest, "garden_welcome", "a neighbour has brought seeds",
       [](PlayedGame&, GvntBase& event) { event.ui_actions.Welcome(); });
  Show(visits, FlowerFest, "garden", "pots on the window sill", [](PlayedGame& game, GvntBase& event) {
    Earn(game, event, 9);
    event.ui_actions.Main();
  });
  Show(visits, FlowerFest, "garden_shop", "decor for flowers",
       [](PlayedGame&, GvntBase& event) { event.ui_actions.Shop(); });
  Show(visits, FlowerFest, "garden_guide", "how seeds become decor",
       [](PlayedGame&, GvntBase& event) { event.ui_actions.Info(); });
  Show(visits, FlowerFest, "garden_pot", "one more pot",
       [](PlayedGame&, GvntBase& event) { event.ui_actions.GrowingPlantsNewPot(300, {}); });
}

}  // namespace game
