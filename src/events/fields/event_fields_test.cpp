// Merge fields and mahjong as a player plays them: by pointer, on the whole game.
#include <gtest/gtest.h>

#include "common/in_game_events.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "events/decor/ui_festive_decor_placement.h"
#include "events/families/gvnt_win_streaks_rewards.h"
#include "events/fields/ui_gvnt_field_info.h"
#include "events/fields/ui_gvnt_field_play_levels.h"
#include "events/location/gvnt_location_windows.h"
#include "events/location/ui_gvnt_location.h"
#include "events/mahjong/mahjong_field.h"
#include "events/mahjong/windows/mahjong_field_view.h"
#include "events/mahjong/windows/ui_gvnt_mahjong_field.h"
#include "events/mahjong/windows/ui_gvnt_mahjong_field_buy_hints.h"
#include "events/mahjong/windows/ui_gvnt_mahjong_tile_reward.h"
#include "events/merge/items_addition_stack.h"
#include "events/merge/merge_field.h"
#include "events/merge/merge_fields_manager.h"
#include "events/merge/windows/ui_gvnt_merge_field.h"
#include "events/merge/windows/ui_remove_merge_field_item.h"
#include "events/popups/ui_gvnt_checkpoints.h"
#include "events/popups/ui_gvnt_win_streaks_reward.h"
#include "events/progress/gvnt_special_progress.h"
#include "events/rewards/gvnt_reward_windows.h"
#include "events/rewards/ui_festive_milestone_reward.h"
#include "events/rewards/ui_gvnt_booster_box_reward.h"
#include "match3/mode/result/ui_m3_quit.h"
#include "match3/mode/result/ui_m3_victory.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/view/ui_m3.h"
#include "records/events/mahjong_field.h"
#include "records/events/merge_field.h"
#include "records/progression/dress_dummies.h"
#include "records/shop/shop.h"
#include "save/configs.h"
#include "save/game_data.h"
#include "script/modules/builder.h"
#include "shop/bank/ui_base_bank.h"
#include "testing/game/event_at_home.h"
#include "testing/game/staged_offers.h"
#include "testing/game/test_features.h"
#include "tutorials/tutorial.h"

namespace game {
namespace {

// Any record can be asked for as ConfBase, which is enough to turn its name into an id.
std::uint32_t Id(const std::string& name) {
  return G::self->conf->Get<ConfBase>(name).id;
}

// ForOthers returns a reward whose condition this player doesn't meet.
ItemAmount ForOthers(const std::string& name) {
  ItemAmount item = IInventory::MakeItem(Id(name), 1);
  item.condition = vexa::Reference("offers", "mail_is_over");
  return item;
}

// A whole game with one merge event, and shortcuts to its box stack and field. The names of the
// event's own records are made from its name.
struct MergeGame : PlayedGame {
  explicit MergeGame(EnumGvntType type, std::string name) : PlayedGame(WithEvent(type)), name("@gvnt/" + name) {
    Meet(type);
  }
  // The three pointers lead into the running game, so a test that restarts it has to call Meet
  // again before using them.
  void Meet(EnumGvntType type) {
    gvnt = &MeetEvent(*this, type);
    // Casting to a reference throws when the event has no such part, so a wrong event type fails
    // here and not later at a null pointer.
    stack = &dynamic_cast<IActivityWithItemsAdditionStack&>(*gvnt).GetRewardQueue();
    field = &gvnt->hub.merge_fields->GetField(dynamic_cast<IActivityWithMergeField&>(*gvnt));
  }

  void Open() {
    OpenEvent(*gvnt);
    Await<UIGvntMergeField>();
  }
  // In the game of christmas22, honey_2 becomes @gvnt/christmas22/item/honey_2.
  std::uint32_t Item(const std::string& item) const { return Id(name + "/item/" + item); }
  // Cells count from 0, and an empty one answers 0. The tiles on screen count from 1, so At(0) is
  // what lies on tile01.
  std::uint32_t At(std::size_t cell) const { return field->GetCells()[cell].GetItemId(); }
  // The size is the number in the box's name: 3 pushes mystery_box_03.
  void GiveBox(int size) {
    stack->Push(IInventory::MakeItem(Id(name + "/merge_items/mystery_box_0" + std::to_string(size)), 1), true);
  }
  std::int64_t CountItems() const {
    return std::ranges::count_if(field->GetCells(), [](const MergeField::Cell& cell) { return cell.HasItem(); });
  }

  // The cell with index 0 is tile01, and the one with index 33 is tile34.
  static std::string Tile(const MergeField::Cell& cell) { return Format("tile{0:00}", {cell.GetIndex() + 1}); }

  // PlayOn does what a player would do next, and dismisses whatever comes between.
  void PlayOn() {
    if (!UI::Find<UIGvntMergeField>()) {
      ComeHome();
      return Open();
    }
    // Paying comes before merging, since a merge could use up the very items that the price asks
    // for.
    if (field->HasItems(*gvnt->progress().GetNextRewardPrice())) {
      Press("green_btn_anim/green_btn");
      return Step(3);
    }
    // One move is made for each call. The loops end with the first pair that merges, as the cells
    // have changed by then.
    for (const auto& from : field->GetCells())
      for (const auto& to : field->GetCells())
        if (&from != &to && field->CanMerge(from, to) != 0) {
          Drag(Tile(from), Tile(to));
          return Step(1.6f);
        }
    // Nothing merges and fewer than six cells are free, so the first item found is removed to make
    // room for the next box.
    if (field->CountEmptyCellsAmount() < 6) {
      Press("scissors_btn");
      Step(1);
      Tap(Tile(*std::ranges::find_if(field->GetCells(), [](const auto& cell) { return cell.HasItem(); })));
      return Step(3);
    }
    // A player out of boxes is given one, so there is something to open and the event can be
    // played to its end without levels.
    if (stack->Count() == 0) GiveBox(3);
    Press("green_btn_anchor/green_btn");
    Step(2);
  }

  const std::string name;
  GvntBase* gvnt;
  ItemsAdditionStack* stack;
  MergeField* field;
};

// The first goal wants what the two make: it leaves the field by itself, and is exchanged for decor.
TEST(EventFields, MergedItemsPayForRewards) {
  // The first two tiles merge into honey_2, which is the price of the first reward.
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  game.Open();
  game.Drag("tile01", "tile02");
  EXPECT_EQ(game.At(0), 0u);
  game.Step(3);
  // The source cell was empty at once, while the target empties when the merged item flies off to
  // the goal. The amount below still counts it, though it lies on no cell.
  EXPECT_EQ(game.At(1), 0u);
  EXPECT_EQ(game.field->GetItemsAmount(game.Item("honey_2")), 1u);
  game.Press("green_btn_anim/green_btn");
  EXPECT_EQ(game.gvnt->progress().rewards_claimed, 1);
  // The exchange has used up what was handed in.
  EXPECT_EQ(game.field->GetItemsAmount(game.Item("honey_2")), 0u);
  EXPECT_EQ(game.inventory().GetTotalAmount(Id("@item/festival/lantern_table")), 1);
  game.ComeHome();
}

// The panel has three places for goals, and shows the fourth when the others are met.
TEST(EventFields, APriceMayHaveManyKinds) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  auto& price = G::self->conf->Get<ConfGvntDecorShop>(game.name + "/shop").exchange_sequence[0].price;
  // The price asks for one coin more than the player has, so this goal stays open while the three
  // items are handed in. The coin added later completes it.
  price = {IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), game.Has(EnumStock::MONEY) + 1)};
  for (const char* item : {"honey_1", "honey_2", "wax_1"}) price.push_back(IInventory::MakeItem(game.Item(item), 1));
  game.field->Add({game.Item("honey_2")});
  game.Open();
  game.Step(6);
  // The item of the fourth goal is counted although the panel has no place for it yet.
  EXPECT_EQ(game.field->GetItemsAmount(game.Item("wax_1")), 1u);
  game.ComeHome();
  game.inventory().Add(EnumStock::MONEY, 1);
  game.Open();
  game.Press("green_btn_anim/green_btn");
  EXPECT_EQ(game.gvnt->progress().rewards_claimed, 1);
  game.ComeHome();
}

// What an update has taken off the field goes to the player, and blocks no other box.
TEST(EventFields, BoxesMayHoldWhatTheFieldDoesNotTake) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  // The field hands out its record as const; the test changes it in place, as an update would
  // change it between two starts.
  auto& conf = const_cast<ConfMergeField&>(game.field->conf);
  std::erase(conf.allowed_items, game.Item("wax_1"));
  // With a limit of one, the single item that is dropped into the bin below already fills it and
  // brings its reward.
  conf.bin_spec.limit = 1;
  conf.bin_spec.reward = G::self->conf->Get<ProtoBoosterBox>("@gvnt/field_box_1").reward;
  game.stack->Push(IInventory::MakeItem(Id(game.name + "/merge_items/mystery_box_tutorial_01"), 1), true);
  // Both are counted after the box was pushed and before it is opened, so the differences below
  // come from the box and the bin.
  const std::int64_t items = game.CountItems(), money = game.Has(EnumStock::MONEY);
  game.Open();
  game.Press("green_btn_anchor/green_btn");
  EXPECT_EQ(game.CountItems(), items + 2);
  game.Step(5);
  game.Drag("tile01", "scissors_btn");
  EXPECT_EQ(game.Has(EnumStock::MONEY), money + 100);
  game.Step(5);
  game.ComeHome();
}

// A quick player gets more, and sees the bonus before the reward itself.
TEST(EventFields, AQuickExchangePaysMore) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  GvntProgress& progress = game.gvnt->progress();
  // The first reward is claimed beforehand, so the play below is for the second one.
  progress.ClaimNextReward();
  auto& in_time = G::self->conf->Get<ConfGvntBurningRewards>("@gvnt/christmas22/in_time").items[0];
  in_time.box = 2;
  auto& bonus = in_time.reward;
  // The reward for others stands first in the list, where code that simply took the first item
  // would meet it.
  bonus.insert(bonus.begin(), ForOthers("@m3/boosters/hammer"));
  bonus.push_back(IInventory::MakeItem(Id("@item/festive/figure_mail"), 1));
  bonus.push_back(IInventory::MakeItem(Id("@season/box/small"), 1));
  const std::int64_t rockets = game.inventory().GetTotalAmount(Id("@m3/boosters/rocket"));
  // PlayOn makes one move for each round; the limit of 60 turns a field that is stuck into a
  // failure instead of an endless loop.
  for (int moves = 0; progress.rewards_claimed < 2; ++moves) {
    ASSERT_LT(moves, 60);
    game.PlayOn();
  }
  EXPECT_EQ(game.inventory().GetTotalAmount(Id("@m3/boosters/rocket")), rockets + 2);
  // The season's box is part of the bonus, but it does not stay in the inventory as an item.
  EXPECT_EQ(game.inventory().GetTotalAmount(Id("@season/box/small")), 0);
  EXPECT_EQ(game.Await<UIFestiveMilestoneRewardBase>().other.size(), 4u);
  EXPECT_TRUE(game.IsShown("curve/lockbox/lockbox_top/look_3")) << "it looked so on its card";
  // A box may need several taps until its window goes. Five are tried, near the edge of the
  // screen, and the loop ends early when the window has closed.
  const auto take_box = [&] {
    game.Await<UIFestiveMilestoneRewardBase>();
    for (int taps = 0; taps < 5 && UI::Find<UIFestiveMilestoneRewardBase>(); ++taps, game.Step(2))
      game.Tap(Vec2{600, 20});
  };
  // The windows come in this order: the bonus, the new piece to be placed, what came with the
  // piece, the checkpoints, and the field again. The test follows the same order.
  take_box();
  game.Await<UIFestiveDecorAutoApply>();
  game.Press("buy_btn");
  take_box();  // what came with the piece
  game.Await<UIGvntCheckpoints>();
  game.Press("green_btn");
  game.Await<UIGvntMergeField>();
  game.ComeHome();
}

// The bin's prompt would keep the window of the bonus waiting.
TEST(EventFields, AnExchangeEndsTheBinsPrompt) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  game.gvnt->progress().ClaimNextReward();
  // With the first reward claimed, these two items are there to pay for the second.
  game.field->Add({game.Item("honey_3"), game.Item("wax_2")});
  game.Open();
  game.Step(5);
  game.Press("scissors_btn");
  ASSERT_TRUE(game.WaitFor("UIMergeFieldBinHintCircular"));
  // The prompt is still open when the exchange is pressed, and nobody closes it; the reward's
  // window has to come all the same.
  game.Press("green_btn_anim/green_btn");
  game.Await<UIFestiveMilestoneRewardBase>();
  game.ComeHome();
}

// When the main rewards are won, the field goes on and pays with boxes.
TEST(EventFields, ABonusFieldPaysWithBoxes) {
  // The third value is the item that the bonus reward of that event costs.
  const std::tuple<EnumGvntType, const char*, const char*> fields[] = {
      {EnumGvntType::Christmas22, "christmas22", "honey_3"},
      {EnumGvntType::HillsGreenhouse22, "hills_greenhouse22", "garden_3"}};
  for (const auto& [type, name, price] : fields) {
    MergeGame game(type, name);
    while (!game.gvnt->progress().IsProgressCompleted()) game.gvnt->progress().ClaimNextReward();
    // The main rewards count as seen, so that the icon leads to the bonus field and not to the
    // news of their completion.
    game.gvnt->progress().SetSeenComplete(true);
    game.field->Add({game.Item(price)});
    const std::int64_t money = game.Has(EnumStock::MONEY);
    game.Press(Format("{0}/icon_btn", {name}));
    game.Await<UIGvntMergeField>();
    game.Step(4);
    game.Press("green_btn_anim/green_btn");
    game.Await<UIGvntBoosterBoxReward>();
    // The coins are the player's while the window still shows the box, before any tap.
    EXPECT_GT(game.Has(EnumStock::MONEY), money);
    for (int taps = 0; taps < 5 && UI::Find<UIGvntBoosterBoxReward>(); ++taps, game.Step(2)) game.Tap(Vec2{600, 20});
    EXPECT_TRUE(game.Await<UIGvntMergeField>().row->is_bonus);
    game.ComeHome();
  }
}

// Plays the lesson by doing what it asks for, opening a box and merging two items, and expects it
// to end by itself.
TEST(EventFields, TheFirstFieldIsTaught) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  // Lessons run only when they are not skipped, and the limit that remembers this one as given is
  // removed as well.
  Tutorial::debug_skip_all.Set(false);
  game.gvnt->hub.limits->Remove(GvntExtensions::GvntTutorialLimitId(*game.gvnt));
  GvntExtensions::RunTutorial(*game.gvnt);
  game.Await<UIGvntMergeField>();
  game.Step(2);
  game.Press("green_btn_anchor/green_btn");
  game.Step(4);
  game.Drag("tile01", "tile02");
  game.Step(3);
  EXPECT_EQ(game.field->GetItemsAmount(game.Item("honey_2")), 1u);
  // A lesson that still waited for something would keep the tutorial busy, and the player could
  // not go home.
  EXPECT_TRUE(game.StepUntil([] { return !G::self->tutorial->IsBusy(); }));
  game.ComeHome();
}

// The first win gives one box. Three wins at one box each would make three, so more than three
// shows that a streak pays more.
TEST(EventFields, LevelsGiveBoxes) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  game.WinLevel();
  EXPECT_EQ(game.stack->Count(), 1);
  game.WinLevel();
  game.WinLevel();
  EXPECT_GT(game.stack->Count(), 3) << "a streak gives more";
}

// The first entry is for all streaks below the next, and nothing is split into batches.
TEST(EventFields, LevelRewardsNeedNoBounds) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  auto& rewards = G::self->conf->Get<ConfGvntM3ExtraReward>("@gvnt/christmas22/m3_rewards");
  // Both fields are set to the values that a new record has, as if the config had left them out.
  rewards.max_amount_per_batch = ConfGvntM3ExtraReward().max_amount_per_batch;
  rewards.rewards[0].min_win_streaks = ConfGvntM3ExtraRewardEntry().min_win_streaks;
  game.WinLevel();
  EXPECT_EQ(game.stack->Count(), 1);
  game.ComeHome();
  game.Press("play_btn");
  game.Await<UIM3LevelDescription>();
  // One win is made, and the next step of the ladder asks for two.
  EXPECT_EQ(game.Text("card_event_anchor/card_anim/card01/image/text_progress"), "1/2");
}

// Gives the steps of the ladder different boxes, so that a card which repeated the present one
// could be told from a card which looks ahead.
TEST(EventFields, AVictoryShowsTheBoxThatALongerStreakBrings) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  auto& ladder = G::self->conf->Get<ConfGvntM3ExtraReward>("@gvnt/christmas22/m3_rewards").rewards;
  for (auto& step : ladder)
    step.reward.front().proto_id =
        Id(Format("@gvnt/christmas22/merge_items/mystery_box_0{0}", {step.min_win_streaks > 0 ? 3 : 1}));
  SwitchOn(EnumFeature::NEW_UI_M3_WIN);
  game.OpenLevel();
  game.WinOnBoard();
  const Place card = UI::Find<UIM3VictorySummaryBase>()->Part("card_layout/card_event_anchor/card_anim/card02/image");
  // The two pictures on the card stand for different boxes; equal sprites would mean that the
  // longer streak was ignored.
  EXPECT_NE(card["reward/last_reward"].As<Image>().sprite, card["event_icon/last_reward"].As<Image>().sprite);
}

// Tries three ladders: one with no further step, one whose next step gives the same box as now,
// and one with a better box. The picture on the card has to follow.
TEST(EventFields, AStreakPromisesTheBoxesThatComeNext) {
  const std::pair<int, std::string> promises[] = {{0, ""}, {1, "bud_01_two"}, {2, "bud_02_two"}};  // by the next box
  for (const auto& [box, promised] : promises) {
    MergeGame game(EnumGvntType::Christmas22, "christmas22");
    auto& ladder = G::self->conf->Get<ConfGvntM3ExtraReward>("@gvnt/christmas22/m3_rewards").rewards;
    // Without the steps that need a streak there is nothing to look forward to, and the card must
    // show no reward at all.
    if (box == 0) std::erase_if(ladder, [](const auto& step) { return step.min_win_streaks > 0; });
    for (auto& step : ladder)
      step.reward.front().proto_id =
          Id(Format("@gvnt/christmas22/merge_items/mystery_box_0{0}", {step.min_win_streaks > 0 ? box : 1}));
    game.OpenLevel();
    game.WinOnBoard();
    // Other windows may come before that of the streak, so they are tapped away, at most 20 times.
    for (int taps = 0; taps < 20 && !UI::Find<UIGvntWinStreaksReward>(); ++taps, game.Step(1)) game.Tap(Vec2{600, 10});
    const Place next =
        game.Await<UIGvntWinStreaksReward>().Part("cards_right_layout/card_anchor/card_anim/card01/image/rewards");
    // The names of all visible pictures are joined, so a second one shown by mistake fails the
    // test as well as a wrong one.
    std::string shown;
    for (int i = 0; i < next->ChildCount(); ++i)
      if (next->Child(i).IsActiveSelf()) shown += next->Child(i).Name();
    EXPECT_EQ(shown, promised);
  }
}

// The ladder begins with its best reward, or has one step only while that of another difficulty goes on.
TEST(EventFields, AStreakLeadsToTheNextRewardOfTheLevelsDifficulty) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  const auto& event = dynamic_cast<GvntWinStreaksRewards&>(*game.gvnt);
  auto& ladder = G::self->conf->Get<ConfGvntM3ExtraReward>("@gvnt/christmas22/m3_rewards").rewards;
  ladder.resize(3);
  // The steps get the minimums 4, 2 and 0, so the list runs from the longest streak to the
  // shortest. The open maximum below lets several of them fit at once.
  for (int i = 0; i < 3; ++i) ladder[std::size_t(i)].min_win_streaks = 4 - 2 * i;
  for (auto& step : ladder) step.max_win_streaks = -1;
  // Streaks 0 and 1 lead to the step at 2, streaks 2 and 3 to the one at 4. Streak 4 is already on
  // the top step and keeps it.
  const std::uint32_t next[] = {2, 2, 4, 4, 4};
  for (std::uint32_t streak = 0; streak < 5; ++streak)
    EXPECT_EQ(event.GetNextRewardProgress(M3LevelOfDifficulty::Normal, streak), next[streak]) << streak;
  // Now each step belongs to another difficulty and begins at 0, so for each difficulty there is
  // one step and none after it.
  for (int i = 0; i < 3; ++i) {
    ladder[std::size_t(i)].difficulty = M3LevelOfDifficulty(i);
    ladder[std::size_t(i)].min_win_streaks = 0;
  }
  const ItemAmount two_boxes = event.PickMainReward(M3LevelOfDifficulty::Hard, 0);
  EXPECT_FALSE(event.FindStreakFor(1, two_boxes, 0)) << "easier levels give a single one";
  game.Press("play_btn");
  const Place card = game.Await<UIM3LevelDescription>().Part("cards_right_layout/card_event_anchor/card_anim/card01");
  EXPECT_FALSE(card["image/text_progress"]->IsActiveSelf()) << "there is no next one";
}

// What levels give is counted for the daily boxes, and taken at the end of the day.
TEST(EventFields, DailyBoxesCostNoCoins) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  // The update changes the configs at the next start, so it takes effect with Restart, after which
  // Meet renews the pointers.
  game.update = [](Configs& configs) {
    configs.Get<ConfGvntMergeField>("@gvnt/christmas22").special_rewards = Configs::ID("@gvnt/lanterns/special_shop");
    // Coins are put in front of the boxes in each step, so that code which took the first item as
    // the thing to count would count coins.
    for (auto& step : configs.Get<ConfGvntM3ExtraReward>("@gvnt/christmas22/m3_rewards").rewards)
      step.reward.insert(step.reward.begin(), IInventory::MakeItem(int(EnumStock::MONEY), 5));
  };
  game.Restart();
  game.Meet(EnumGvntType::Christmas22);
  while (!game.gvnt->progress().IsProgressCompleted()) game.gvnt->progress().ClaimNextReward();
  game.gvnt->progress().SetSeenComplete(true);
  GvntSpecialProgress& boxes = game.gvnt->hub.special_progress->GetProgress(*game.gvnt);
  game.inventory().Add(int(EnumStock::MONEY), 100);
  // A hundred coins have moved nothing; the box given below does, by one.
  EXPECT_EQ(boxes.GetCurrentProgress(), 0);
  game.GiveBox(1);
  EXPECT_EQ(boxes.GetCurrentProgress(), 1);
}

// Adds a box of boosters to each step of the ladder. It is opened on the way to the player: the
// stack has the event's own box, and the inventory holds no unopened one.
TEST(EventFields, LevelsGiveWhatIsInABoxOfBoosters) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  const std::uint32_t box = Id("@gvnt/quest_events/box_big");  // no step of the event gives one
  for (auto& step : G::self->conf->Get<ConfGvntM3ExtraReward>("@gvnt/christmas22/m3_rewards").rewards)
    step.reward.push_back(IInventory::MakeItem(box, 1));
  game.WinLevel();
  EXPECT_EQ(game.stack->Count(), 1);
  EXPECT_EQ(game.inventory().GetTotalAmount(box), 0);
}

// Puts a box whose condition the player does not meet before the real one. What is granted and
// what the HUD counts must both leave it out, so each is 1 and not 2.
TEST(EventFields, LevelsShowWhatTheyGive) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  for (auto& entry : G::self->conf->Get<ConfGvntM3ExtraReward>("@gvnt/christmas22/m3_rewards").rewards)
    entry.reward.insert(entry.reward.begin(), ForOthers(game.name + "/merge_items/mystery_box_01"));
  game.OpenLevel();
  game.WinOnBoard();
  EXPECT_EQ(game.stack->Count(), 1);
  EXPECT_EQ(dynamic_cast<GvntWinStreaksRewards&>(*game.gvnt).GetAmountRewardPopup(), 1u);
}

// Leaves a level in three situations: the event runs, it ends during the level, or its last reward
// is won meanwhile. Only in the first does the quit window warn of a loss.
TEST(EventFields, NothingIsAtStakeInALevelAfterTheEndOrTheLastReward) {
  for (const auto& [is_over, is_won] : {std::pair(false, false), {true, false}, {false, true}}) {
    MergeGame game(EnumGvntType::Easter21, "easter21");
    game.OpenLevel();
    game.MakeMove();
    game.Step(3);
    // The time passes while the level is open, so the event was still running when the level
    // began.
    if (is_over) game.MoveCalendar(3 * game.DAY);
    while (is_won && game.gvnt->progress().ClaimNextReward()) continue;
    UIM3::active->UserGiveUp();
    game.Await<UIM3Quit>();
    game.Press("btn2");
    game.Step(2);
    const std::string bubble = Format("seed_{0}", {game.gvnt->info.id});
    // The bubble is named after the event's id. The window itself must be there too, else a
    // missing window would look like a missing bubble.
    EXPECT_EQ(UI::Find<UIM3Quit>() && game.IsShown(bubble), !is_over && !is_won) << game.OpenWindows();
  }
}

// An update may take a kind of box off the field's list, and choose any for the lesson.
TEST(EventFields, BoxesStayWithThePlayer) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  game.GiveBox(2);
  game.update = [](Configs& configs) {
    auto& field = configs.Get<ConfMergeField>("@gvnt/christmas22/field");
    // The lesson's box is copied from the allowed list before that list is cleared; the other way
    // round there would be nothing to copy.
    field.tutorial_mystery_boxes = {field.allowed_mystery_boxes[0]};
    field.allowed_mystery_boxes.clear();
  };
  game.Restart();
  game.Meet(EnumGvntType::Christmas22);
  // The box from before the update is still on the stack, and the next lines show that a new one
  // of a kind no longer listed is taken as well.
  EXPECT_EQ(game.stack->Count(), 1);
  game.GiveBox(1);
  EXPECT_EQ(game.stack->Count(), 2);
}

// Gives the field 34 cells and drags an item to the last one. tile34 is the cell with index 33, so
// the window has to make places for cells that its layout lacks.
TEST(EventFields, AFieldMayHaveMoreCellsThanItsLayout) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  game.update = [](Configs& configs) { configs.Get<ConfMergeField>("@gvnt/christmas22/field").cells_amount = 34; };
  game.Restart();
  game.Meet(EnumGvntType::Christmas22);
  game.Open();
  game.Drag("tile01", "tile34");
  EXPECT_NE(game.At(33), 0u);
}

// The items of a box are the player's at once, however early the window is closed, and input comes back.
TEST(EventFields, BoxesCanBeLeftInTheMiddle) {
  MergeGame game(EnumGvntType::Easter21, "easter21");
  // Three boxes are given, one for each moment at which the window is closed below.
  for (int size = 1; size <= 3; ++size) game.GiveBox(size);
  for (const float seconds : {0.05f, 0.6f, 1.5f}) {
    game.Open();
    const std::int64_t before = game.CountItems();
    const std::int32_t boxes = game.stack->Count();
    game.Press("green_btn_anchor/green_btn");
    game.Step(seconds);
    // The box is gone from the stack and its items are in the cells even 0.05 seconds after the
    // press, long before they have flown there.
    EXPECT_EQ(game.stack->Count(), boxes - 1);
    EXPECT_GT(game.CountItems(), before);
    UI::Find<UIGvntMergeField>()->CloseSelf();
    game.ComeHome();
    // The window blocks input while items fly; closing it early must not leave the whole game deaf
    // to the player.
    EXPECT_TRUE(UI::input_enabled()) << "left after " << seconds;
  }
}

// Levels are of no use when the event is over, or all is won.
TEST(EventFields, BoxesArePromisedOnlyWhereTheyCount) {
  for (const bool is_over : {false, true}) {
    MergeGame game(EnumGvntType::Easter21, "easter21");
    if (is_over)
      game.gvnt->info.status = EnumGvntStatus::Finished;
    else
      while (game.gvnt->progress().ClaimNextReward()) continue;
    game.Open();
    game.Press("green_btn_anchor/green_btn");
    game.Step(2);
    // With nothing to gain from levels, the button must not take the player away from the field.
    EXPECT_NE(UI::Find<UIGvntMergeField>(), nullptr) << game.OpenWindows();
  }
}

// Items that nobody needs are removed by scissors, or go into a bin that keeps count.
TEST(EventFields, UselessItemsAreRemoved) {
  // The two events remove items in different ways, so each case names the prompt that its scissors
  // button brings up.
  const struct {
    EnumGvntType type;
    const char *name, *prompt;
  } cases[] = {{EnumGvntType::Easter21, "easter21", "UIMergeFieldRemoveItem"},
               {EnumGvntType::HillsGreenhouse22, "hills_greenhouse22", "UIMergeFieldBinHintLinear"}};
  for (const auto& [type, name, prompt] : cases) {
    MergeGame game(type, name);
    game.Open();
    // tile07 must hold an item to begin with, or finding it empty later would prove nothing.
    ASSERT_NE(game.At(6), 0u);
    game.Press("scissors_btn");
    ASSERT_TRUE(game.WaitFor(prompt));
    game.Tap("tile07");
    game.Step(3);
    EXPECT_EQ(game.At(6), 0u) << name;
    // A merge after the removal shows that the prompt has given the field back to the player.
    game.Drag("tile01", "tile02");
    EXPECT_EQ(game.At(0), 0u) << "The field does not play on in " << name;
    game.Step(3);
    game.Press("scissors_btn");
    ASSERT_TRUE(game.WaitFor(prompt));
    // Help is pressed while the prompt is open, and its window has to come through.
    game.Press("top_panel_anchor/help_btn");
    EXPECT_TRUE(game.WaitFor("UIGvntMergeFiledInfo")) << game.OpenWindows();
    game.TapAnything();
    game.Step(2);
    game.Press("scissors_btn");
    ASSERT_TRUE(game.WaitFor(prompt));
    // This time the window is closed with the prompt still open, and the prompt must go with it.
    UI::Find<UIGvntMergeField>()->CloseSelf();
    game.Step(2);
    EXPECT_EQ(UI::Find<UIRemoveMergeFieldItem>(), nullptr) << "The prompt outlives its field in " << name;
  }
}

// After a while without input the field lights up a pair that merges. This must not happen while
// the player is choosing an item to remove.
TEST(EventFields, NoPairIsLitUpWhileItemsAreRemoved) {
  MergeGame game(EnumGvntType::Easter21, "easter21");
  game.GiveBox(1);
  game.Open();
  game.Press("green_btn_anchor/green_btn");
  game.Press("scissors_btn");
  // A lit tile has something in the holder of its border, an unlit one has an empty holder.
  const auto is_lit = [&] {
    const Place tiles =
        UI::Find<UIGvntMergeField>()->Part("center_panel_anchor/center_panel_anim/tile_field_grid_layout");
    return tiles["tile01/border_place_holder"]->ChildCount() > 0;
  };
  game.Step(15);
  EXPECT_FALSE(is_lit());
  // The second press ends the removal. The pair now lights up after the same 15 seconds, which
  // shows that the first wait was long enough to tell.
  game.Press("scissors_btn");
  game.Step(15);
  EXPECT_TRUE(is_lit());
}

// New items may merge with the selected one, which leaves its cell.
TEST(EventFields, ASelectedItemMayMergeByItself) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  // With automatic merging on, the item that comes out of the box joins its like on the field
  // without a drag.
  const_cast<ConfMergeField&>(game.field->conf).automerge.enabled = true;
  game.stack->Push(IInventory::MakeItem(Id(game.name + "/merge_items/mystery_box_tutorial_01"), 1), true);
  game.Open();
  game.Tap("tile08");
  game.Step(1);
  game.Press("green_btn_anchor/green_btn");
  // The item of tile08, the selected one, has left its cell.
  EXPECT_EQ(game.At(7), 0u);
  // The selection was of an item that is gone, and the scissors have to work all the same.
  game.Press("scissors_btn");
  EXPECT_TRUE(game.WaitFor("UIMergeFieldBinHintCircular"));
}

// A lesson takes its event back to the start: no other one, nor an earlier run of its own kind.
TEST(EventFields, ALessonIsAboutOneEvent) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  const std::uint32_t figure = Id("@item/festive/figure_honey");
  game.inventory().Add(figure, 1);
  game.gvnt->progress().ClaimNextReward();
  // The game is told of the start of a lesson by its event alone, so no lesson has to be played
  // here.
  const auto begin_lesson = [&](const char* event) {
    const std::uint32_t lesson = G::self->conf->Get<ConfGvntMergeField>(event).intro_tutorial;
    game.gvnt->hub.events->Fire(EnumInGameEvent::TutorialStarted, lesson, lesson);
  };
  // The lesson of another event must leave this one's reward claimed.
  begin_lesson("@gvnt/easter21");
  EXPECT_EQ(game.gvnt->progress().rewards_claimed, 1);
  // The lesson is now the event's own, but this run is over, so its progress and the figure it
  // gave must stay.
  game.gvnt->info.status = EnumGvntStatus::Finished;
  begin_lesson("@gvnt/christmas22");
  EXPECT_EQ(game.gvnt->progress().rewards_claimed, 1);
  EXPECT_EQ(game.inventory().GetTotalAmount(figure), 1);
}

// The items that a field begins with are no secret.
TEST(EventFields, TheFirstItemsAreKnown) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  game.Open();
  // The first kind lies on the field from the start and counts as seen once the window has opened.
  EXPECT_TRUE(game.gvnt->progress().IsResourceSeen(0));
  EXPECT_FALSE(game.gvnt->progress().IsResourceSeen(3)) << "it is locked in";
}

// The player may come back before the last reward was shown.
TEST(EventFields, TheFieldCountsAllRewards) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  // The reward is claimed with no window open, so nothing has shown it yet when the field opens.
  game.gvnt->progress().ClaimNextReward();
  game.Open();
  EXPECT_TRUE(game.StepUntil([&] { return game.Text("podium/counter_plate") == "1/7"; }, 5));
}

// Makes the first reward plain coins, which stand on the progress bar as a gift, and checks that
// the gift goes once it has been claimed.
TEST(EventFields, AGiftLeavesTheBarWhenItIsTaken) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  G::self->conf->Get<ConfGvntDecorShop>(game.name + "/shop").exchange_sequence[0].reward = {
      IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 100)};
  // This is the price of the first reward, so the exchange can be pressed without playing.
  game.field->Add({game.Item("honey_2")});
  game.Open();
  game.Step(3);
  EXPECT_TRUE(game.IsShown("podium/progressbar/gift_btn_01"));
  game.Press("green_btn_anim/green_btn");
  EXPECT_TRUE(game.StepUntil([&] { return !game.IsShown("podium/progressbar/gift_btn_01"); }, 10));
}

// The bubble of the offer stands beside the field.
TEST(EventFields, AnOfferLeavesAllCellsFree) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  StagedOffers::Run("gvnt/mahjong_boat_club22/double");  // another event has one, too
  StagedOffers::Run("gvnt/christmas22/double");
  // The item is put on the cell with index 5, which is tile06, and dragged to tile03, the cell
  // with index 2.
  game.field->Add(game.field->GetCells()[5], game.Item("wax_4"));
  game.Open();
  // The bubble must be there before the drag, or the test would pass without it.
  ASSERT_TRUE(game.StepUntil([&] { return game.Text("card_btn/image/text") == "+50%"; }, 5));
  game.Drag("tile06", "tile03");
  EXPECT_EQ(game.At(2), game.Item("wax_4"));
}

// Hands in the item of the first cell, resets the field, and expects the amount to begin at zero
// again.
TEST(EventFields, ANewFieldForgetsWhatWasHandedIn) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  game.field->ExchangeItem(game.field->GetCells()[0], nullptr);
  ASSERT_EQ(game.field->GetItemsAmount(game.Item("honey_1")), 1u);
  GvntExtensions::ResetMergeField(*game.gvnt);
  EXPECT_EQ(game.field->GetItemsAmount(game.Item("honey_1")), 0u);
}

// Lets a test change a record that the game hands out as const. This is valid only because the
// records themselves are not const objects.
template <class Record>
Record& Changed(const Record& record) {
  return const_cast<Record&>(record);
}

// An update may take away a box, the extra rewards, the timings, the names of the chains and some windows.
TEST(EventFields, AMergeEventNeedsLittle) {
  // An id that is meant to belong to no record, so each reference set to it leads nowhere.
  constexpr std::uint32_t GONE = 12345;
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  auto& event = Changed(dynamic_cast<const ConfGvntMergeField&>(game.gvnt->base_config));
  event.burning_rewards = event.square_themes_list = GONE;
  Changed(game.gvnt->hub.config()).merge_mechanics = GONE;
  Changed(game.field->conf).allowed_mystery_boxes.push_back(GONE);
  Changed(game.field->conf).groups.clear();
  Changed(game.gvnt->ui_actions_conf).not_enough_resources = {};
  // A list of themes that is not there gives no square, and no error.
  EXPECT_EQ(GvntExtensions::WithFestivalSquare(*game.gvnt), nullptr);
  game.Open();
  game.Press("green_btn_anchor/green_btn");
  game.Step(2);
  game.Await<UIGvntMergeField>();
  // The guide has to open even though the chains have lost their names.
  game.gvnt->ui_actions.MergeFieldGuideChips(game.Item("honey_2"));
  EXPECT_TRUE(game.WaitFor("UIGvntMergeFieldGuideChips"));
  game.ComeHome();
}

TEST(EventFields, TheGuideOfALongChainShowsTheWantedItem) {
  MergeGame game(EnumGvntType::Christmas22, "christmas22");
  // The wax items join the group of honey, so one chain now has nine items and wax_4 is the last.
  for (const char* wax : {"wax_1", "wax_2", "wax_3", "wax_4"})
    G::self->conf->Get<ProtoMergeItem>(game.Item(wax)).group = 1;  // behind the five of honey
  game.gvnt->ui_actions.MergeFieldGuideChips(game.Item("wax_4"));
  ASSERT_TRUE(game.WaitFor("UIGvntMergeFieldGuideChips"));
  // The slots count from 0 and the levels from 1, so the ninth item is in slot 08 and reads level
  // 9.
  EXPECT_TRUE(game.IsShown("level_slot_08/back_grad"));
  EXPECT_EQ(game.Text("level_slot_08/text_level"), "Уровень 9");
}

// Without its own buttons the player would not come home from a place.
TEST(EventFields, APlaceNeedsItsHud) {
  MergeGame game(EnumGvntType::HillsGreenhouse22, "hills_greenhouse22");
  // With no HUD set for the place, the icon must lead to the field without entering the place
  // first.
  Changed(game.gvnt->ui_actions_conf).location_hud = {};
  game.Press("hills_greenhouse22/icon_btn");
  game.Await<UIGvntMergeField>();
  game.ComeHome();
  EXPECT_FALSE(UI::Exists<UIGvntLocation>());
}

// Takes the preview of the place out of the event's windows and presses the plate that leads to
// it. The field must stay open and the way home free.
TEST(EventFields, APlaceNeedsNoPreview) {
  MergeGame game(EnumGvntType::HillsGreenhouse22, "hills_greenhouse22");
  Changed(game.gvnt->ui_actions_conf).location_preview = {};
  game.Open();
  game.Step(2);
  game.Press("podium/plate_with_text_btn");
  game.Step(4);
  game.Await<UIGvntMergeField>();
  game.ComeHome();
}

// The event is played from the first merge to the last reward, which completes its own place.
TEST(EventFields, AMergeEventIsPlayedOut) {
  MergeGame game(EnumGvntType::HillsGreenhouse22, "hills_greenhouse22");
  const GvntProgress& progress = game.gvnt->progress();
  // Three hundred moves are far more than one reward should take; the limit stops a field on which
  // PlayOn gets nowhere, and the message tells how far it came.
  for (int moves = 0; progress.rewards_claimed < progress.GetRewardsCount(); ++moves) {
    ASSERT_LT(moves, 300) << "after " << progress.rewards_claimed << " rewards";
    game.PlayOn();
  }
  // Rewards and news may still be waiting in front of the congratulations, so up to 20 taps clear
  // them away.
  for (int taps = 0; taps < 20 && !UI::Find<UIGvntLocationCongratulations>(); ++taps, game.Step(1))
    game.Tap(Vec2{667, 8});
  game.Await<UIGvntLocationCongratulations>();
  game.Press("continue_btn_anim/continue_btn");
  game.ComeHome();
}

// A whole game with the mahjong event. A test may pass a change of the configs that is already in
// force when the game starts.
struct MahjongGame : PlayedGame {
  static constexpr EnumGvntType TYPE = EnumGvntType::MahjongBoatClub22;
  explicit MahjongGame(std::function<void(Configs&)> content = {})
      : PlayedGame(Begin(std::move(content))), gvnt(&MeetEvent(*this, TYPE)) {}
  static GameState Begin(std::function<void(Configs&)> content) {
    GameState state = WithEvent(TYPE);
    // The hook that schedules the event is copied before it is replaced, and called first. Without
    // it the event would not be there, and without the copy the new hook would call itself.
    state.before_start = [content, schedule = state.before_start](PlayedGame& game) {
      schedule(game);
      game.update = content;
    };
    return state;
  }

  void Open() {
    OpenEvent(*gvnt);
    Await<UIGvntMahjongField>();
  }
  // The view is looked up at each call, since windows and levels come and go. It may be asked for
  // only while the window is open.
  MahjongFieldView& view() const { return *UI::Find<UIGvntMahjongField>()->field_view(); }
  // The item is the part of the name after that of the event, with its slash, such as /item/turn.
  void Give(const char* item, std::int64_t amount) { inventory().Add(Id(NAME + item), amount); }
  std::int64_t Turns() const { return inventory().GetTotalAmount(Id(NAME + "/item/turn")); }
  void TapTile(const MahjongTile& tile) {
    const SceneObject* const chip = FindChip(view().Owner(), tile);
    // A tile that is not on screen fails here with a clear message, before the null pointer could
    // be used.
    Require(chip != nullptr, "A tile is not shown");
    Tap(ScreenPoint(*chip));
  }
  // Searches the view from the top down, children after their parent, for the object that stands
  // for this tile; null when there is none.
  const SceneObject* FindChip(const SceneObject& object, const MahjongTile& tile) const {
    if (view().GetMahjongTileByView(object) == &tile) return &object;
    for (int i = 0; i < object.ChildCount(); ++i)
      if (const SceneObject* const chip = FindChip(object.Child(i), tile)) return chip;
    return nullptr;
  }
  void TakePair() {
    // The hint is copied, because the list it comes from may change with the first tap. There must
    // be a pair to take, as front needs one.
    const MahjongHint pair = view().GetField()->available_hints.front();
    TapTile(*pair.tile_1);
    TapTile(*pair.tile_2);
  }

  const std::string NAME = "@gvnt/mahjong_boat_club22";
  GvntBase* gvnt;
};

// A pair costs a turn. The special tiles' rewards come in between, the level's own reward comes at its end, and then
// the next level.
TEST(EventFields, MahjongLevelsFollowEachOther) {
  MahjongGame game;
  game.Give("/item/turn", 40);
  game.Open();
  // The shared pointer keeps the first level alive after the window has gone on, so that the next
  // one can be told from it below.
  const std::shared_ptr<MahjongField> first = game.view().GetField();
  int pairs = 0;
  while (!first->IsLevelComplete()) {
    // The window of a special reward covers the board, so it is closed before the next pair, and
    // the loop checks the level anew.
    if (UI::Find<UIGvntMahjongTileReward>()) {
      game.Press("continue_btn_anchor/continue_btn", 20);
      game.StepUntil([] { return !UI::Find<UIGvntMahjongTileReward>(); });
      game.Step(1.5f);
      continue;
    }
    const std::int64_t turns = game.Turns();
    game.TakePair();
    // The turn is paid as soon as the second tile is tapped, before the tiles have flown away.
    EXPECT_EQ(game.Turns(), turns - 1);
    // More than 39 pairs would mean that the level does not end. That is also less than the 40
    // turns given, so turns do not run out first.
    ASSERT_LT(++pairs, 40);
    game.Step(4);  // until a reward comes, too
  }
  game.Await<UIGvntClothesItemReward>();
  game.Press("continue_btn_anim/continue_btn");
  EXPECT_TRUE(game.StepUntil([&] { return UI::Find<UIGvntMahjongField>() && game.view().GetField() != first; }, 30))
      << game.OpenWindows();
  EXPECT_EQ(game.gvnt->progress().rewards_claimed, 1);
  EXPECT_EQ(game.inventory().GetTotalAmount(Id(game.NAME + "/clothes/hat")), 1);
}

// Kills the game twice, each time while a reward's window is open: first for a special pair, then
// for a finished level. Both rewards must have been booked before they were shown.
TEST(EventFields, MahjongGivesForGoodThoughTheGameIsKilledAndTheEventEnds) {
  MahjongGame game;
  game.Give("/item/turn", 40);
  game.Open();
  for (int pairs = 0; pairs < 40 && !UI::Find<UIGvntMahjongTileReward>(); ++pairs) {
    game.TakePair();
    game.Step(4);
  }
  const ItemAmount won = game.Await<UIGvntMahjongTileReward>().rewards.at(0);
  const std::int64_t has = game.inventory().GetTotalAmount(won.proto_id);
  game.Kill();
  // The amount is the same as before the kill: nothing is lost, and nothing is paid a second time.
  EXPECT_EQ(game.inventory().GetTotalAmount(won.proto_id), has);

  // The pointer led into the game that was killed, so the event is met anew.
  game.gvnt = &MeetEvent(game, game.TYPE);
  game.Open();
  game.Step(4);
  // A shortcut to the end of the level: the tiles are marked as merged, and UpdateField makes the
  // view notice it.
  for (MahjongTile& tile : game.view().GetField()->GetTiles()) tile.SetCardMerged();
  game.view().UpdateField();
  game.Await<UIGvntClothesItemReward>();
  // Five days pass while the game is dead, so the event is over when it starts again, and the hat
  // must be there exactly once.
  game.Kill(5 * game.DAY);
  EXPECT_EQ(game.inventory().GetTotalAmount(Id(game.NAME + "/clothes/hat")), 1);
}

// The levels and the rewards for special tiles are both in this record. Tests change it before the
// game starts.
ConfMahjongFieldSequence& MainLevels(Configs& configs) {
  return configs.Get<ConfMahjongFieldSequence>("@gvnt/mahjong_boat_club22/main_levels");
}

// Starts the game with one gap in the content at a time. In each case there must still be a level,
// with a pair that can be taken.
TEST(EventFields, MahjongIsPlayedWithWhateverLevelsItHas) {
  const std::pair<const char*, void (*)(Configs&)> contents[] = {
      {"no bonus levels",
       [](Configs& configs) { configs.Get<ConfGvntMahjongGame>("@gvnt/mahjong_boat_club22").bonus_levels = 0; }},
      {"only bonus levels",
       [](Configs& configs) { configs.Get<ConfGvntMahjongGame>("@gvnt/mahjong_boat_club22").main_levels = 0; }},
      {"fewer levels than rewards", [](Configs& configs) { MainLevels(configs).levels.clear(); }},
      {"a level that is gone", [](Configs& configs) { MainLevels(configs).levels[0].id = 0; }},
      {"a level without tiles",
       [](Configs& configs) { configs.Get<ConfMahjongField>(MainLevels(configs).levels[0].id).slots.clear(); }},
      {"more layers than the layout", [](Configs& configs) {
         // The layers are moved up by nine, beyond those that the window was laid out for.
         for (auto& slot : configs.Get<ConfMahjongField>(MainLevels(configs).levels[0].id).slots) slot.layer += 9;
       }}};
  for (const auto& [why, content] : contents) {
    SCOPED_TRACE(why);
    MahjongGame game(content);
    game.Give("/item/turn", 5);
    game.Open();
    game.Step(4);
    // The tile is held by reference before the pair is taken, because the hints change once it has
    // gone.
    const MahjongTile& tile = *game.view().GetField()->available_hints.front().tile_1;
    game.TakePair();
    EXPECT_TRUE(tile.IsMerged());
  }
}

// Puts entries that the player cannot have in front of the real ones, in the shop of hints and in
// the rewards of tiles, and checks that each window shows only what is given.
TEST(EventFields, MahjongPromisesWhatItGives) {
  MahjongGame game([](Configs& configs) {
    const std::string name = "@gvnt/mahjong_boat_club22";
    const std::uint32_t turn = configs.Get<ConfBase>(name + "/item/turn").id;
    configs.Get<ConfGvntM3ExtraReward>(name + "/m3_rewards").rewards.front().reward = {IInventory::MakeItem(turn, 3)};
    auto& hints = configs.Get<ConfShopMahjongHint>(name + "/hints").items;
    // The offer without an item stands first with an amount of 9, so a window that took the first
    // entry would show x9 and not x3.
    hints.insert(hints.begin(), ConfShopOffer())->item.amount = 9;  // an update has removed the item
    auto& reward = MainLevels(configs).tile_rewards[0].reward;
    // The coins come first, under a condition that does not hold, so one reward must be left in
    // the window.
    reward.insert(reward.begin(), IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 70))->condition =
        vexa::Reference("offers", "mail_is_over");  // which is not there
  });
  game.Open();
  game.Step(5);
  game.Press("help_btn");
  game.Await<UIGvntMahjongFieldBuyHints>();
  EXPECT_EQ(game.Text("pivot_anim/plate/text_counter"), "x3");
  game.PressBack();
  game.Step(1);

  game.view().GetField()->OnBonusReceived(0);
  EXPECT_EQ(game.Await<UIGvntMahjongTileReward>().rewards.size(), 1u);
  EXPECT_EQ(game.Turns(), 10);
  UI::Find<UIGvntMahjongField>()->CloseSelf();
  game.ComeHome();

  game.Open();
  game.Press("receive_btn");
  game.Await<UIGvntFieldPlayLevels>();
  // The first card shows the three turns that the first step of the ladder was set to above.
  EXPECT_EQ(game.Text("01/text_counter"), "x3");
  EXPECT_EQ(game.Text("02/text_counter"), "x14");
}

// The last reward may be one that shows in the open window.
TEST(EventFields, MahjongGoesOnWithBonusLevels) {
  MahjongGame game([](Configs& configs) {
    // One reward and one level are left, so the first level won is the last one, and the bonus
    // levels have to follow at once.
    configs.Get<ConfGvntDecorShop>("@gvnt/mahjong_boat_club22/shop").exchange_sequence.resize(1);
    MainLevels(configs).levels.resize(1);
  });
  game.Open();
  game.Step(4);
  for (MahjongTile& tile : game.view().GetField()->GetTiles()) tile.SetCardMerged();
  game.view().UpdateField();
  game.Await<UIGvntClothesItemReward>();
  game.Press("continue_btn_anim/continue_btn");
  // The window may be closed between two levels, and may have no view yet, so both are checked
  // before the level is asked.
  const auto is_bonus = [] {
    const auto* const window = UI::Find<UIGvntMahjongField>();
    return window && window->field_view() && window->field_view()->GetField()->is_bonus_level;
  };
  EXPECT_TRUE(game.StepUntil(is_bonus));
}

// Leaves the event with no levels of either kind. Turns would then be worth nothing, so the button
// must not send the player out to earn them.
TEST(EventFields, MahjongSendsNobodyToLevelsWhenItsOwnAreDone) {
  MahjongGame game([](Configs& configs) {
    MainLevels(configs).levels.clear();
    configs.Get<ConfGvntMahjongGame>("@gvnt/mahjong_boat_club22").bonus_levels = 0;
  });
  game.Open();
  game.Press("receive_btn");
  game.Step(2);
  EXPECT_FALSE(UI::Exists<UIGvntFieldPlayLevels>());
}

// The two that a hint lights up go like any others.
TEST(EventFields, AHintedMahjongPairIsTaken) {
  MahjongGame game;
  game.Give("/item/turn", 5);
  game.Give("/item/hint", 1);
  game.Open();
  game.Step(4);
  const MahjongTile& tile = *game.view().GetField()->available_hints.front().tile_1;
  // The chip is found while the tile is still on the board, so that it can be checked after the
  // pair has gone.
  const SceneObject* const chip = game.FindChip(game.view().Owner(), tile);
  ASSERT_NE(chip, nullptr);
  // The hint is used here, and it lights up the pair that TakePair then takes.
  game.Press("help_btn");
  game.Step(1);
  game.TakePair();
  game.Step(4);
  EXPECT_TRUE(tile.IsMerged());
  // The lit chip has to vanish like any other, not only count as merged.
  EXPECT_FALSE(chip->IsActive());
}

// The level is kept when its window closes, the selection is not.
TEST(EventFields, AMahjongPairIsTakenAnewInTheNextWindow) {
  MahjongGame game;
  game.Give("/item/turn", 5);
  game.Open();
  game.Step(4);
  // The tiles belong to the level and not to the window, so these pointers are still good after
  // the window has been closed and opened again.
  const MahjongHint pair = game.view().GetField()->available_hints.front();
  game.TapTile(*pair.tile_1);
  game.Step(1);
  UI::Find<UIGvntMahjongField>()->CloseSelf();
  game.ComeHome();
  game.Open();
  // The first tile was selected in the old window. If that still counted, this tap would complete
  // the pair.
  game.TapTile(*pair.tile_2);
  game.Step(1);
  EXPECT_FALSE(pair.tile_2->IsMerged());
  // Now the second tile is the selected one, and the first completes the pair.
  game.TapTile(*pair.tile_1);
  EXPECT_TRUE(pair.tile_1->IsMerged());
}

// With all main rewards claimed, clears a level and closes the window at three moments of what
// follows. The player must come home each time, and the next level must open.
TEST(EventFields, AMahjongLevelCanBeLeftWhileItsRewardComes) {
  MahjongGame game;
  while (!game.gvnt->progress().IsProgressCompleted()) game.gvnt->progress().ClaimNextReward();
  for (const float seconds : {1.0f, 2.5f, 4.0f}) {
    game.Open();
    // Opening the window marks all claimed rewards as seen, even though they were claimed with no
    // window open.
    EXPECT_EQ(game.gvnt->progress().progress_last_seen, game.gvnt->progress().rewards_claimed);
    game.Step(4);
    for (MahjongTile& tile : game.view().GetField()->GetTiles()) tile.SetCardMerged();
    game.view().UpdateField();
    game.Step(seconds);
    // The window may have closed by itself by then, so it is closed only if it is still there.
    if (auto* const window = UI::Find<UIGvntMahjongField>()) window->CloseSelf();
    game.ComeHome();
  }
}

// A level is paid when its window has shown its end, but at the latest when the event is over.
TEST(EventFields, AClearedMahjongLevelIsPaidThoughNobodyComesBack) {
  MahjongGame game;
  game.Open();
  game.Step(4);
  // The view is not told of it, so the level is complete while its window has shown no end and
  // paid nothing.
  for (MahjongTile& tile : game.view().GetField()->GetTiles()) tile.SetCardMerged();
  UI::Find<UIGvntMahjongField>()->CloseSelf();
  game.gvnt->info.status = EnumGvntStatus::Finished;
  SettledItems rewards, converted;
  // The final payment has to find the cleared level and give the hat for it.
  EXPECT_TRUE(game.gvnt->hub.PayFinalRewards(*game.gvnt, rewards, converted));
  EXPECT_EQ(game.inventory().GetTotalAmount(Id(game.NAME + "/clothes/hat")), 1);
}

// A layout with more special pairs than rewards for them is played on, and saved.
TEST(EventFields, MahjongGoesOnWhenTheDressIsComplete) {
  MahjongGame game;
  while (!game.gvnt->progress().IsProgressCompleted()) game.gvnt->progress().ClaimNextReward();
  game.Press("mahjong_boat_club22/icon_btn");
  game.Await<UIGvntMahjongField>();
  game.Press("top_panel_anchor/help_btn");
  ASSERT_TRUE(game.WaitFor("UIGvntMahjongInfo"));
  // With the dress complete, the help speaks of a gift for each field instead.
  EXPECT_EQ(game.Text("plate_02_anim/message_text"), "За каждое поле — подарок!");
  game.PressBack();
  EXPECT_TRUE(game.StepUntil([] { return !UI::Exists<UIGvntFieldInfo>(); }, 5));
  // Going back closes the help alone, and the field under it stays.
  EXPECT_TRUE(UI::Exists<UIGvntMahjongField>());
}

// Hints are lost with the event, and light up pairs for which no turn is left.
TEST(EventFields, MahjongPromisesNothingAfterItsEnd) {
  for (const char* control : {"card01/help_btn", "card_mini_anchor/card_anim/card02"}) {  // hints, turns from levels
    SCOPED_TRACE(control);
    MahjongGame game;
    StagedOffers::Run("gvnt/mahjong_boat_club22/double");
    game.Open();
    game.Step(4);
    // The event ends while its window is open, with the buttons still on screen, so the check has
    // to be made at the press.
    game.gvnt->info.status = EnumGvntStatus::Finished;
    game.Press(control);
    game.Step(2);
    EXPECT_FALSE(UI::Exists<UIGvntMahjongFieldBuyHints>());
    EXPECT_TRUE(UI::Exists<UIGvntMahjongField>());
  }
}

// Sends the player to the bank for the price of hints, ends the event meanwhile, and lets the
// purchase succeed. The hints must not be bought then.
TEST(EventFields, MahjongSellsNoHintsInVainAfterTheBank) {
  MahjongGame game;
  // Without coins the button for hints leads to the bank.
  game.inventory().SetTotalAmount(std::uint32_t(EnumStock::MONEY), 0);
  game.Open();
  game.Step(4);
  game.Press("card01/help_btn");
  game.Await<UIGvntMahjongFieldBuyHints>();
  game.Press("green_btn_anchor/green_btn");
  auto& bank = game.Await<UIBaseBank>();
  game.gvnt->info.status = EnumGvntStatus::Finished;
  game.inventory().SetTotalAmount(std::uint32_t(EnumStock::MONEY), 5000);
  // This stands in for a finished payment, after which the game would go on with the purchase of
  // the hints.
  bank.OnPurchaseFlowSuccess({});
  game.Step(2);
  // All coins are still there, so nothing was bought behind the player's back.
  EXPECT_EQ(game.inventory().GetTotalAmount(std::uint32_t(EnumStock::MONEY)), 5000);
  EXPECT_FALSE(UI::Exists<UIGvntMahjongFieldBuyHints>());
}

// Puts a gift between the first two pieces of the dress. The counter must still be there and count
// pieces, not steps.
TEST(EventFields, AGiftBetweenItsPiecesDoesNotHideTheDress) {
  MahjongGame game;
  auto& steps = G::self->conf->Get<ConfGvntDecorShop>("@gvnt/mahjong_boat_club22/shop").exchange_sequence;
  // The step is a copy of the first one, price and all, with a box in place of the piece.
  steps.insert(steps.begin() + 1, steps.front())->reward = {IInventory::MakeItem(Id("@gvnt/field_box_1"), 1)};
  // Claiming moves the progress on, and the test adds the piece to the inventory itself.
  game.inventory().Add(*game.gvnt->progress().ClaimNextReward());
  game.Open();
  EXPECT_EQ(game.Text("podium_anchor/dummies_podium/text_progress"), "1/5");
}

// Gives the dress an introduction, so that two speakers want the window at once. The lesson has to
// reach its end, and the introduction must not block the board after it.
TEST(EventFields, TheLessonSpeaksBeforeTheDressIsIntroduced) {
  MahjongGame game;
  G::self->conf->Get<ConfClothesDummy>("@gvnt/mahjong_boat_club22/dummy")._intro_text = "Соберите наряд";
  game.Give("/item/turn", 1);
  Tutorial::debug_skip_all.Set(false);
  GvntExtensions::RunTutorial(*game.gvnt);
  ASSERT_TRUE(game.StepUntil([] { return !G::self->tutorial->IsBusy(); }, 30));
  game.Step(2);
  const std::int64_t turns = game.Turns();
  game.TakePair();
  // The turn is spent, so the taps have reached the tiles.
  EXPECT_EQ(game.Turns(), turns - 1);
}

// Takes the rewards of special tiles away and then takes such a pair. The error is expected, and
// the level has to go on without the reward.
TEST(EventFields, ABonusPairMayPayNothing) {
  MahjongGame game;
  game.ExpectError("bonus usage error");
  game.Give("/item/turn", 1);
  game.Open();
  auto& rewards = const_cast<ConfMahjongField&>(game.view().GetField()->conf).tile_bonuses;
  // The rewards are kept aside and put back at the end, since the record belongs to the configs
  // and not to this level.
  const auto usual = std::exchange(rewards, {});
  // The first pair must be a special one, or the test would not reach the case it is about.
  ASSERT_TRUE(game.view().GetField()->available_hints.front().tile_1->is_bonus);
  game.TakePair();
  // Saving is held back while a special pair is on its way. Its missing reward must not leave the
  // game unable to save, which is checked after four seconds.
  EXPECT_FALSE(G::self->game_data->CanSave());
  game.Step(4);
  EXPECT_TRUE(G::self->game_data->CanSave());
  rewards = usual;
}

}  // namespace
}  // namespace game
