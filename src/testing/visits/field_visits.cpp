// Visits to the merge fields and to the mahjong of live events.
#include "events/merge/items_addition_stack.h"
#include "events/merge/merge_field.h"
#include "events/merge/merge_fields_manager.h"
#include "save/configs.h"
#include "testing/game/event_at_home.h"
#include "testing/game/staged_offers.h"
#include "testing/visits/visits.h"

namespace game {
namespace {

using EventLead = std::function<void(PlayedGame&, GvntBase&)>;

// Builds the state with WithEvent and wraps the lead, so that MeetEvent runs when the visit is
// played and not when the list is built. The given lead then has to do no more than set the event
// up and open it.
GameState EventVisit(const char* name, const char* about, EnumGvntType type, EventLead lead) {
  GameState state = WithEvent(type, name, about);
  // The assignment replaces the whole stock, so whatever WithEvent may have put there is gone.
  state.stock = {{EnumStock::MONEY, 1250}};
  state.lead = [=](PlayedGame& game) { lead(game, MeetEvent(game, type)); };
  return state;
}

// Takes the full config path, such as "@gvnt/mahjong_boat_club22/item/turn", looks up its id and
// adds the amount to the inventory that the event's hub points to.
void GiveItem(GvntBase& gvnt, const std::string& name, std::int64_t amount) {
  gvnt.hub.inventory->Add(gvnt.hub.configs->Get<ConfBase>(name).id, amount);
}

// FillField adds the given items and a few boxes to open, as far as there are any.
void FillField(GvntBase& gvnt, const std::string& event, const std::vector<std::string>& items) {
  // A cast to a reference throws std::bad_cast when the event has no merge field, so a wrong event
  // type stops here and not later on a null pointer.
  auto& merge = dynamic_cast<IActivityWithMergeField&>(gvnt);
  MergeField& field = gvnt.hub.merge_fields->GetField(merge);
  Configs& configs = *gvnt.hub.configs;
  // Names are short here: "honey_2" with "@gvnt/christmas22" becomes
  // "@gvnt/christmas22/item/honey_2". An item that the configs lack is left out, so a misspelt
  // name shows as a piece missing from the field and not as an error.
  for (const std::string& name : items)
    if (const auto* const item = configs.Find<ConfBase>(event + "/item/" + name)) field.Add({item->id});
  // Boxes wait in a queue apart from the field. One of each kind is pushed if the event has it, so
  // at most three are added.
  auto& queue = dynamic_cast<IActivityWithItemsAdditionStack&>(gvnt).GetRewardQueue();
  for (const char* name : {"01", "02", "03"})
    if (const auto* const box = configs.Find<ConfBase>(event + "/merge_items/mystery_box_" + name))
      queue.Push(IInventory::MakeItem(box->id, 1), true);
}

// Makes a lead that fills the field, opens the event and insists on the window. The closure copies
// the items, but keeps window and event as bare pointers, so these must outlive the visit; string
// literals do.
EventLead LeadToMerge(const char* window, const char* event, std::vector<std::string> items) {
  return [=](PlayedGame& game, GvntBase& gvnt) {
    // Filled before the event opens, so that the window finds the pieces and boxes in place when
    // it comes.
    FillField(gvnt, event, items);
    OpenEvent(gvnt);
    game.Require(game.WaitFor(window), "The field does not come");
  };
}

// The honey lead is built once and copied into the visits that need an open field first; they then
// press or call up something on top of it. Visits without that need go straight to ui_actions.
void AddMergeVisits(Visits& visits) {
  const auto honey = LeadToMerge("UIGvntMergeField", "@gvnt/christmas22", {"honey_2", "wax_3", "honey_3", "wax_1"});
  visits.push_back(EventVisit("merge_honey", "a merge field with a round bin", EnumGvntType::Christmas22, honey));
  visits.push_back(EventVisit("merge_more", "a merge field while its boxes hold more", EnumGvntType::Christmas22,
                              [=](PlayedGame& game, GvntBase& gvnt) {
                                StagedOffers::Run("gvnt/christmas22/double");
                                honey(game, gvnt);
                              }));
  visits.push_back(EventVisit("merge_mail", "a merge field with scissors", EnumGvntType::Easter21,
                              LeadToMerge("UIGvntMergeField", "@gvnt/easter21", {"mail_2", "yarn_3", "mail_4"})));
  visits.push_back(EventVisit(
      "merge_greenhouse", "a merge field that has a place of its own, and a bar on its bin",
      EnumGvntType::HillsGreenhouse22,
      LeadToMerge("UIGvntMergeFieldLocation", "@gvnt/hills_greenhouse22", {"garden_2", "water_3", "garden_4"})));
  // Claims rewards until the progress is complete, then marks the completion as seen, so that it
  // is old news when the bonus field opens. The loop relies on each claim moving the progress on.
  const auto leave_nothing = [](GvntBase& gvnt) {
    while (!gvnt.progress().IsProgressCompleted()) gvnt.progress().ClaimNextReward();
    gvnt.progress().SetSeenComplete(true);
  };
  visits.push_back(EventVisit("merge_bonus", "a merge field whose main rewards are won", EnumGvntType::Christmas22,
                              [=](PlayedGame& game, GvntBase& gvnt) {
                                leave_nothing(gvnt);
                                FillField(gvnt, "@gvnt/christmas22", {"honey_2", "wax_3", "honey_3"});
                                // The bonus field is reached through SpecialShop and has its own
                                // window, which is why LeadToMerge, with its OpenEvent, does not
                                // serve here.
                                gvnt.ui_actions.SpecialShop();
                                game.WaitFor("UIGvntMergeFieldBonus");
                                game.Step(2);
                              }));
  visits.push_back(EventVisit("merge_place_bonus", "the field of a place that is furnished",
                              EnumGvntType::HillsGreenhouse22, [=](PlayedGame& game, GvntBase& gvnt) {
                                leave_nothing(gvnt);
                                FillField(gvnt, "@gvnt/hills_greenhouse22", {"garden_2", "water_3"});
                                gvnt.ui_actions.SpecialShop();
                                game.WaitFor("UIGvntMergeFieldBonusLocation");
                                game.Step(2);
                              }));
  visits.push_back(EventVisit("merge_in_time", "what comes on top of a merge event's reward for who is quick",
                              EnumGvntType::Christmas22, [=](PlayedGame& game, GvntBase& gvnt) {
                                // One reward is claimed and progress 1 is noted as seen before the
                                // field opens. merge_stages leaves out the second of these calls,
                                // and its two rewards count as just reached.
                                gvnt.progress().ClaimNextReward();
                                gvnt.progress().UpdateLastSeenProgress(1);
                                honey(game, gvnt);
                                game.Press("left_panel_anim/card");
                                game.Step(1);
                              }));
  visits.push_back(EventVisit("merge_stages", "the stages of a merge event, two of them just reached",
                              EnumGvntType::Christmas22, [](PlayedGame& game, GvntBase& gvnt) {
                                for (int rewards = 0; rewards < 2; ++rewards) gvnt.progress().ClaimNextReward();
                                gvnt.ui_actions.Checkpoints();
                                game.WaitFor("UIGvntCheckpoints");
                                game.Step(2);
                              }));
  visits.push_back(EventVisit("merge_lost", "a merge event has ended before the player was done",
                              EnumGvntType::Easter21, [](PlayedGame& game, GvntBase& gvnt) {
                                gvnt.ui_actions.Lose();
                                game.WaitFor("UIGvntLoseConfirmation");
                              }));
  visits.push_back(EventVisit("merge_rewards", "all that a merge event gives", EnumGvntType::Christmas22,
                              [=](PlayedGame& game, GvntBase& gvnt) {
                                honey(game, gvnt);
                                game.Press("plate_with_text_btn");
                                game.WaitFor("UIGvntDecorRewards");
                              }));
  visits.push_back(EventVisit("merge_chain", "what leads to an item of a merge field", EnumGvntType::Christmas22,
                              [=](PlayedGame& game, GvntBase& gvnt) {
                                honey(game, gvnt);
                                // The guide takes an id and not a piece on the field. The honey
                                // lead lays out honey_2 and honey_3, so honey_5 has to be looked
                                // up in the configs.
                                gvnt.ui_actions.MergeFieldGuideChips(
                                    gvnt.hub.configs->Get<ConfBase>("@gvnt/christmas22/item/honey_5").id);
                                game.WaitFor("UIGvntMergeFieldGuideChips");
                              }));
  visits.push_back(EventVisit("merge_bin", "the prompt of a merge field's bin", EnumGvntType::Christmas22,
                              [=](PlayedGame& game, GvntBase& gvnt) {
                                honey(game, gvnt);
                                game.Press("scissors_btn");
                                game.WaitFor("UIMergeFieldBinHintCircular");
                              }));
  visits.push_back(EventVisit("merge_rules", "how a merge field goes", EnumGvntType::Christmas22,
                              [](PlayedGame& game, GvntBase& gvnt) {
                                gvnt.ui_actions.Info();
                                game.WaitFor("UIGvntMergeFiledInfo");
                              }));
  visits.push_back(EventVisit("merge_no_boxes", "a merge field without boxes to open", EnumGvntType::Christmas22,
                              [](PlayedGame& game, GvntBase& gvnt) {
                                // FillField is not called, so this lead queues no boxes, and the
                                // prompt is called up here without a tap on the field.
                                gvnt.ui_actions.NotEnoughResources(0, {});
                                game.WaitFor("UIGvntMergeFieldNotEnoughMysteryBoxes");
                              }));
}

// Gives 24 turns and 2 hints, then opens the event and insists on the field. The signature fits
// EventLead, so it serves as a whole lead or as a step of others. Progress that should show on the
// field has to be claimed before the call.
void OpenMahjong(PlayedGame& game, GvntBase& gvnt) {
  GiveItem(gvnt, "@gvnt/mahjong_boat_club22/item/turn", 24);
  GiveItem(gvnt, "@gvnt/mahjong_boat_club22/item/hint", 2);
  OpenEvent(gvnt);
  game.Require(game.WaitFor("UIGvntMahjongField"), "The field does not come");
  game.Step(4);
}

void AddMahjongVisits(Visits& visits) {
  constexpr EnumGvntType TYPE = EnumGvntType::MahjongBoatClub22;
  visits.push_back(EventVisit("mahjong", "the first level of a mahjong event", TYPE, OpenMahjong));
  visits.push_back(EventVisit("mahjong_more", "a mahjong event while levels give more turns", TYPE,
                              [](PlayedGame& game, GvntBase& gvnt) {
                                StagedOffers::Run("gvnt/mahjong_boat_club22/double");
                                OpenMahjong(game, gvnt);
                              }));
  visits.push_back(EventVisit("mahjong_bonus", "a mahjong event whose dress is complete", TYPE,
                              [](PlayedGame& game, GvntBase& gvnt) {
                                while (!gvnt.progress().IsProgressCompleted()) gvnt.progress().ClaimNextReward();
                                // The claims come before this, so the field opens on a finished
                                // event. SetSeenComplete is not called, unlike in leave_nothing.
                                OpenMahjong(game, gvnt);
                              }));
  visits.push_back(
      EventVisit("mahjong_dress", "the dress of a mahjong event", TYPE, [](PlayedGame& game, GvntBase& gvnt) {
        gvnt.progress().ClaimNextReward();
        // The hat is given by its path, so the dress has this piece whatever the claimed reward
        // brings.
        GiveItem(gvnt, "@gvnt/mahjong_boat_club22/clothes/hat", 1);
        OpenMahjong(game, gvnt);
        game.Press("plate_with_text_btn");
        game.WaitFor("UIGvntDressRewards");
      }));
  visits.push_back(EventVisit("mahjong_hints", "hints for mahjong on sale", TYPE, [](PlayedGame& game, GvntBase& gvnt) {
    // Opens the event without OpenMahjong, which would hand out 2 hints. With none given here, the
    // help button leads to the window that sells them.
    OpenEvent(gvnt);
    game.WaitFor("UIGvntMahjongField");
    game.Press("help_btn");
    game.WaitFor("UIGvntMahjongFieldBuyHints");
  }));
  visits.push_back(
      EventVisit("mahjong_turns", "where the turns of mahjong come from", TYPE, [](PlayedGame& game, GvntBase& gvnt) {
        OpenMahjong(game, gvnt);
        game.Press("receive_btn");
        game.WaitFor("UIGvntMahjongFieldGetTurns");
      }));
  visits.push_back(EventVisit("mahjong_ending", "how a mahjong event went", TYPE, [](PlayedGame& game, GvntBase& gvnt) {
    while (!gvnt.progress().IsProgressCompleted()) gvnt.progress().ClaimNextReward();
    gvnt.ui_actions.Ending();
    game.WaitFor("UIGvntEndingConfirmation");
  }));
  visits.push_back(EventVisit("mahjong_rules", "how mahjong goes", TYPE, [](PlayedGame& game, GvntBase& gvnt) {
    gvnt.ui_actions.Info();
    game.WaitFor("UIGvntMahjongInfo");
  }));
}

}  // namespace

// The one entry point to these visits, as the helpers above have internal linkage. Both calls
// append to the list, so merge visits come before mahjong.
void AddFieldVisits(Visits& visits) {
  AddMergeVisits(visits);
  AddMahjongVisits(visits);
}

}  // namespace game
