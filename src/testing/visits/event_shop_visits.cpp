/*
 * Adds visits to what events sell, give and announce: shops, presents, the garden in pots,
 * dresses, posters, and a place that is restored piece by piece. Many go through the event's
 * ui_actions, which pick the window that belongs to the event; others open a window by its name
 * through OpenWindow or by its class. Where a window needs something to show, the visit first
 * earns currency, claims rewards or fills the inventory. Some then press or tap on, after waiting
 * for the window that has to take the tap.
 */
#include "events/announcements/gvnt_announcements.h"
#include "events/dresses/ui_dress_preview.h"
#include "events/families/gvnt_growing_plants.h"
#include "events/garden/garden_popups.h"
#include "events/location/gvnt_location_windows.h"
#include "events/location/ui_gvnt_location.h"
#include "events/location/ui_gvnt_locations.h"
#include "events/rewards/gvnt_reward_windows.h"
#include "events/rewards/ui_festive_milestone_reward.h"
#include "events/rewards/ui_gvnt_booster_box_reward.h"
#include "events/rewards/ui_gvnt_final_converted_reward.h"
#include "records/progression/rewards.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "testing/game/played_tmnt.h"
#include "testing/game/still_there.h"
#include "testing/game/test_ads.h"
#include "testing/visits/event_visit.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

using enum EnumGvntType;

SettledItem Some(const char* item, std::int32_t amount) {
  return IInventory::MakeItem(Configs::ID(item), amount);
}

// OpenWindow opens a window that this event's configuration gives no role.
void OpenWindow(GvntBase& event, const char* window, std::function<void(UIWindowBase&)> init = {}) {
  // The window opens asynchronously, so the event is kept as a pointer to the object itself, which
  // must live until then. Handing it over in pre_init leaves init to the caller. The cast of a
  // pointer gives null for a window that isn't a UIGvntBase, and that one simply gets no event.
  const auto give_event = [event = &event](UIWindowBase& opened) {
    if (auto* const of_event = dynamic_cast<UIGvntBase*>(&opened)) of_event->base_gvnt = event;
  };
  UI::OpenAsync(window, {.init = std::move(init), .pre_init = give_event}).Forget();
}

// A reference into the configuration, not a copy, so that the previews can keep its address in
// their lists of dresses.
const ProtoDress& Dress() {
  return G::self->conf->Get<ProtoDressFestive>("@item/dress/rire/lanterns");
}

// Switches the event to its own place before idle_mode opens it. The cast throws std::bad_cast for
// an event without a location, so this is for events such as HillsGreenhouse22.
void EnterPlace(PlayedGame& game, GvntBase& event) {
  dynamic_cast<IGvntWithLocation&>(event).SetUIGvntMode();
  G::self->idle_mode->OpenUIGvnt(event);
  game.Press("close_btn");  // of the field, which lies above it
}

// Asks the event for its currency, so that the visits needn't name it: the same call gives fish
// for SlaggersBirthday, lanterns for Christmas and seeds for FlowerFest.
void Earn(PlayedGame& game, const GvntBase& event, std::int32_t amount) {
  game.inventory().Add(dynamic_cast<const IGvntWithCollectionCurrency&>(event).GetCollectionCurrency(), amount);
}

}  // namespace

void AddEventShopVisits(Visits& visits) {
  AddEventVisit(visits, SlaggersBirthday, "event_shop", "decor for gingerbread fish",
                [](PlayedGame& game, GvntBase& event) {
                  Earn(game, event, 40);
                  event.ui_actions.Shop();
                });
  AddEventVisit(visits, SlaggersBirthday, "event_shop_present", "what the last present of the shop will hold",
                [](PlayedGame& game, GvntBase& event) {
                  event.ui_actions.Shop();
                  game.Press("icon_03");
                });
  // WithEvent leaves the lead to be set here. Such a lead is handed the game alone, so it fetches
  // the event with MeetEvent, which the functions given to AddEventVisit needn't do.
  visits.push_back(WithEvent(SlaggersBirthday, "event_milestones", "the presents on the way through the shop"));
  visits.back().lead = [](PlayedGame& game) {  // it closes by itself
    GvntBase& event = MeetEvent(game, SlaggersBirthday);
    game.inventory().Add(Configs::ID("@item/festive/wreath_party"), 1);
    event.progress().SetItemSeen(1, true);
    event.ui_actions.MilestonesProgress({});
    // Just long enough for the window to appear; a longer step could run past its end.
    game.Step(0.1f);
  };
  AddEventVisit(
      visits, SlaggersBirthday, "event_present", "the present for the last piece of decor",
      [](PlayedGame& game, GvntBase& event) {
        // Hidden by hand, and shown again by on_close below. The two belong together: without
        // on_close the house would stay without its controls after the window.
        UIIdleHudBase::Hide();
        event.ui_actions.MilestoneReward({.reward_index = 2,
                                          .other = {Some("@m3/boosters/rainbow", 2), Some("@item/stock/money", 300)},
                                          .decor = {Some("@item/festive/figure_cake", 1)},
                                          .preview_decor = true,
                                          .on_close = UIIdleHudBase::Show});
        // The tap is meant for this window, so it has to be there first.
        game.Await<UIFestiveMilestoneRewardBase>();
        game.TapAnything();
      });
  AddEventVisit(visits, SlaggersBirthday, "event_leftovers", "fish that nobody ate become coins",
                [](PlayedGame&, GvntBase& event) {
                  // The first list is what the player gets, the second what is taken for it: 12
                  // fish become 12 coins. In event_last_gift the second list is empty, since
                  // nothing is exchanged there.
                  event.ui_actions.FinalConvertedReward({Some("@item/stock/money", 12)},
                                                        {Some("@item/gvnt/elephant", 12)});
                });
  AddEventVisit(visits, Christmas, "event_last_gift", "what the last level had earned, after the end",
                [](PlayedGame& game, GvntBase& event) {
                  event.ui_actions.FinalConvertedReward(
                      {Some("@item/festive/gate_winter", 1), Some("@item/dress/rire/lanterns", 1),
                       Some("@item/avatar/lanterns", 1)},
                      {});
                  game.Await<UIGvntFinalConvertedReward>();
                  for (int taps = 0; taps < 2; ++taps) {
                    game.TapAnything();
                    // Gives the window time to move on to its next reward before another tap
                    // comes.
                    game.Step(1.5f);
                  }
                });
  AddEventVisit(visits, SlaggersBirthday, "event_decor_preview", "how decor will look in the house",
                [](PlayedGame& game, GvntBase& event) {
                  event.ui_actions.Shop();
                  game.Press("view_btn");
                });
  AddEventVisit(visits, SlaggersBirthday, "event_purchase", "a piece of decor, tried on in the house",
                [](PlayedGame& game, GvntBase& event) {
                  // The fish have to be there before the shop opens, since green_btn spends them.
                  // In event_shop they are merely earned and shown.
                  Earn(game, event, 40);
                  event.ui_actions.Shop();
                  game.Press("green_btn");
                });
  AddEventVisit(visits, SlaggersBirthday, "event_tournament_guide", "how guests compete for fish",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.TmntInfo(); });
  AddEventVisit(visits, SlaggersBirthday, "event_tournament", "who has found the most fish, and gets what",
                [](PlayedGame& game, GvntBase& event) {
                  // Announced and synced before the fish are earned, so that there is a tournament
                  // to count them and FindAllowed has one to return.
                  PlayedTmnt::Announce(game, EnumTmntType::Gvnt);
                  PlayedTmnt::Sync(game);
                  Earn(game, event, 42);
                  event.ui_actions.Tmnt(StillThere(G::self->tmnt_hub->FindAllowed<TmntGvnt>()));
                  game.Press("gift_icon");
                });
  // Changes the visit that was added last, the tournament, so this line has to stay right behind
  // it. The tournament comes from the server, which other visits to the shop do without.
  visits.back().with_server = true;

  AddEventVisit(visits, Christmas, "event_track", "what lanterns bring, step by step",
                [](PlayedGame& game, GvntBase& event) {
                  Earn(game, event, 12);
                  event.ui_actions.Shop();
                });
  AddEventVisit(visits, Christmas, "event_track_bonus", "presents that come again every day",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.SpecialShop(); });
  AddEventVisit(visits, Christmas, "event_last_decor", "the best piece of decor is won",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.FinalDecorReward({}); });

  AddEventVisit(visits, FlowerFest, "garden_welcome", "a neighbour has brought seeds",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.Welcome(); });
  AddEventVisit(visits, FlowerFest, "garden", "pots on the window sill", [](PlayedGame& game, GvntBase& event) {
    auto& garden = dynamic_cast<GvntGrowingPlantsBase&>(event);
    Earn(game, event, 9);
    // Indices count from 0. Pots 2 and 3 are bought first, because pot 3 is planted in the next
    // line; pot 0 is there from the beginning. This leaves pot 2 empty and two plants growing.
    for (const int bought : {2, 3}) garden.PotAdd(garden.GetPotIdByIndex(bought));
    for (const int planted : {0, 3}) garden.PlantSeed(garden.GetPotIdByIndex(planted));  // one below the other
    event.ui_actions.Main();
  });
  AddEventVisit(visits, FlowerFest, "garden_speed", "a plant can grow faster", [](PlayedGame& game, GvntBase& event) {
    // Makes a video available for this placement before the garden opens, so that the offer to
    // speed up a plant can include it.
    OpenVideos(EnumAdPlacement::GvntFlowerFestBoostPot);
    Earn(game, event, 9);
    event.ui_actions.Main();
    // Nothing is planted yet, so the first press puts a seed into the pot. After 1.5 seconds the
    // same button belongs to a growing plant, and the second press asks about its speed.
    game.Press("flower_container_01_btn");
    game.Step(1.5f);
    game.Press("flower_container_01_btn");
  });
  AddEventVisit(visits, FlowerFest, "garden_flower", "a picked flower has brought decor",
                [](PlayedGame& game, GvntBase& event) {
                  auto& garden = dynamic_cast<GvntGrowingPlantsBase&>(event);
                  Earn(game, event, 9);
                  // Planted and grown by calls rather than by presses, so no time has to pass;
                  // when the window opens, the flower is ready and the one press picks it.
                  garden.PlantSeed(garden.GetPotIdByIndex(0));
                  garden.InstantToFlower(garden.GetPotIdByIndex(0));
                  event.ui_actions.Main();
                  game.Press("flower_container_01_btn");
                  game.Await<UIGvntGrowingPlantsGrownCongrats>();
                  game.TapAnything();
                });
  AddEventVisit(visits, FlowerFest, "garden_shop", "decor for flowers",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.Shop(); });
  AddEventVisit(visits, FlowerFest, "garden_guide", "how seeds become decor",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.Info(); });
  AddEventVisit(visits, FlowerFest, "garden_pot", "one more pot",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.GrowingPlantsNewPot(300, {}); });

  AddEventVisit(visits, Easter21, "event_rewards", "another track, whose steps are won one by one",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.Shop(); });
  AddEventVisit(visits, Christmas, "event_box", "a box of surprises", [](PlayedGame&, GvntBase& event) {
    // The window doesn't know which box it is about, so init hands it one from the configuration.
    // The cast to a reference throws std::bad_cast if the name ever leads to a window of another
    // class.
    OpenWindow(event, "UIGvntBoosterBoxReward", [](UIWindowBase& window) {
      dynamic_cast<UIGvntBoosterBoxReward&>(window).box_proto =
          &G::self->conf->Get<ProtoBoosterBox>("@gvnt/quest_events/box_big");
    });
  });
  AddEventVisit(visits, Christmas, "event_dress", "a dress is won",
                [](PlayedGame&, GvntBase& event) { UIGvntClothesReward::Open(Dress(), event, {}); });
  AddEventVisit(visits, Christmas, "event_avatar", "the avatar that comes with the dress",
                [](PlayedGame&, GvntBase&) { UIGvntAvatarReward::Open(Some("@item/avatar/lanterns", 1), {}); });
  AddEventVisit(visits, Christmas, "event_clothes", "a piece of a dress is won", [](PlayedGame&, GvntBase&) {
    // This window is opened by its class and without the event, which is why the function leaves
    // both of its parameters unnamed.
    UIGvntClothesItemReward::Open(G::self->conf->Get<ProtoClothesItem>("@item/clothes/moonlight_hat"), nullptr)
        .Forget();
  });
  AddEventVisit(visits, Christmas, "event_dress_preview", "the dress that waits at the end",
                [](PlayedGame&, GvntBase& event) {
                  // Both previews of dresses derive from UIDressPreview and take the same list:
                  // one dress here, two in event_dresses.
                  OpenWindow(event, "UIGvntDressWithAvatarPreview",
                             [](UIWindowBase& window) { dynamic_cast<UIDressPreview&>(window).dresses = {&Dress()}; });
                });
  AddEventVisit(visits, Christmas, "event_dresses", "all dresses of an event", [](PlayedGame&, GvntBase& event) {
    OpenWindow(event, "UIGvntDressesPreview", [](UIWindowBase& window) {
      dynamic_cast<UIDressPreview&>(window).dresses = {
          &Dress(), &G::self->conf->Get<ProtoDressFestive>("@item/dress/rire/winter")};
    });
  });
  AddEventVisit(visits, Christmas, "event_picture", "the best piece of decor, as a picture",
                [](PlayedGame&, GvntBase& event) { OpenWindow(event, "UIGvntFinalDecorPreview"); });
  AddEventVisit(visits, Christmas, "event_film", "an event announces itself", [](PlayedGame& game, GvntBase& event) {
    OpenWindow(event, "UIGvntVideoAnnouncement",
               [](UIWindowBase& window) { dynamic_cast<UIGvntEarlyAnnouncement&>(window).Init(5, 0, 1); });
    // Lets the film run on for a while, so that the visit doesn't end on its first frame.
    game.Step(8);
  });
  AddEventVisit(visits, Christmas, "event_cheese", "another one, with a poster", [](PlayedGame&, GvntBase& event) {
    OpenWindow(event, "UIGvntCheese21Announcement",
               [](UIWindowBase& window) { dynamic_cast<UIGvntEarlyAnnouncement&>(window).Init(5, 2, 0); });
  });
  AddEventVisit(visits, Christmas, "event_soon", "an event is near",
                [](PlayedGame&, GvntBase& event) { OpenWindow(event, "UIGvntChristmasAnnouncement"); });

  AddEventVisit(visits, HillsGreenhouse22, "event_place", "an event's own place, half restored",
                [](PlayedGame& game, GvntBase& event) {
                  for (const char* piece : {"bench", "flowerbed", "tree"}) {
                    // Progress and inventory are kept apart, so each piece is claimed in the one
                    // and added to the other. Three claims and three pieces make half of the six
                    // that event_place_done lists.
                    event.progress().ClaimNextReward();
                    game.inventory().Add(Configs::ID(std::string("@gvnt/hills_greenhouse22/decor/") + piece), 1);
                  }
                  // Entered after the pieces were added, so that the place is built with them in
                  // it.
                  EnterPlace(game, event);
                });
  AddEventVisit(visits, HillsGreenhouse22, "event_place_new", "its first piece is won",
                [](PlayedGame& game, GvntBase& event) {
                  // The other way round than in event_place: the place is entered while it is
                  // still empty, and the bench is won afterwards, so that TryShowNewDecor has
                  // something new to show.
                  EnterPlace(game, event);
                  game.Await<UIGvntLocation>();
                  event.progress().ClaimNextReward();
                  const SettledItem bench = Some("@gvnt/hills_greenhouse22/decor/bench", 1);
                  game.inventory().Add(bench.proto_id, 1);
                  UIGvntLocation::TryShowNewDecor({bench});
                });
  AddEventVisit(visits, HillsGreenhouse22, "event_place_preview", "what the place will be",
                [](PlayedGame&, GvntBase& event) { event.ui_actions.LocationPreview({}); });
  AddEventVisit(visits, HillsGreenhouse22, "event_place_done", "the whole place is restored",
                [](PlayedGame& game, GvntBase& event) {
                  SettledItems pieces;
                  for (const char* piece : {"bench", "flowerbed", "tree", "tea_table", "fountain", "lanterns"}) {
                    pieces.push_back(Some(("@gvnt/hills_greenhouse22/decor/" + std::string(piece)).c_str(), 1));
                    // The size has grown already when it is tested: it is 1 for the bench and 5
                    // for the fountain, so five pieces are claimed and added. At 6, the lanterns
                    // are kept back in the list.
                    if (pieces.size() < 6) event.progress().ClaimNextReward();
                    if (pieces.size() < 6) game.inventory().Add(pieces.back());
                  }
                  EnterPlace(game, event);
                  game.Await<UIGvntLocation>();
                  // The last piece is won inside the open place, because showing it there is what
                  // leads to the congratulations awaited below.
                  event.progress().ClaimNextReward();
                  game.inventory().Add(pieces.back());
                  UIGvntLocation::TryShowNewDecor({pieces.back()});
                  game.Await<UIGvntLocationCongratulations>();
                });
  AddEventVisit(visits, HillsGreenhouse22, "event_place_gift", "a gift that comes with a piece",
                [](PlayedGame&, GvntBase& event) {
                  event.ui_actions.LocationSimpleReward({Some("@item/stock/money", 100)}, {});
                });
  AddEventVisit(visits, HillsGreenhouse22, "event_places", "places of events that are over",
                [](PlayedGame&, GvntBase& event) {
                  // Claims all that the event has, or stops at the first claim that fails, so that
                  // its place can stand among the finished ones.
                  while (!event.progress().IsProgressCompleted() && event.progress().ClaimNextReward()) {
                  }
                  UIGvntLocations::Open();
                });
  AddEventVisit(visits, Christmas, "event_daily_present", "what was in a box of the special shop",
                [](PlayedGame& game, GvntBase& event) {
                  // The rewards are made up here, so no box has to be opened in the special shop.
                  // The window is awaited before continue_btn is pressed, as the button belongs to
                  // it.
                  event.ui_actions.SpecialMilestoneReward(
                      {.other = {Some("@item/stock/money", 100), Some("@m3/boosters/rocket", 1)}});
                  game.Await<UIFestiveMilestoneRewardBase>();
                  game.Press("continue_btn");
                });
}

}  // namespace game
