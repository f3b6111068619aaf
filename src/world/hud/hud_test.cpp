/*
 * Plays the house's HUD in a running game and checks what the player sees: counters, marks, icon
 * columns, mail, popups and the play button. Most tests use the Hud fixture, which has already
 * come home when the test begins. A test changes the inventory, an icon or an offer, lets time
 * pass with Step, and only then reads the screen, because the HUD catches up in its own updates.
 * TimedIcon and OfferWithIcon are features whose answers the test sets through their fields.
 */
#include <gtest/gtest.h>

#include "account/showcase/pkit_showcase_delegate.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/start/ui_last_level.h"
#include "progression/inventory/limits.h"
#include "progression/mail/ui_mail.h"
#include "progression/record_names.h"
#include "records/offers/base.h"
#include "save/configs.h"
#include "shop/ads/ad_results.h"
#include "shop/offers/core/special_offers_sub_manager_regular.h"
#include "testing/game/played_game.h"
#include "testing/game/test_ads.h"
#include "testing/game/test_features.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"
#include "world/hud/parts/double_level_reward_popup.h"
#include "world/next_level.h"
#include "world/quests/quest_system.h"

namespace game {
namespace {

// An icon whose event is whatever the test writes into its fields. Its body is made when it is
// first shown, so IsShaking has to check for the body before it looks at the animator.
class TimedIcon final : public ActivityIconButton {
 public:
  bool TryGetEventInfo(bool& is_active, std::uint32_t& start_time) override {
    is_active = runs;
    start_time = start;
    return true;
  }
  void Check() override { TryShow(!is_over); }
  void TryShow(bool show) override {
    Owner().SetActive(show);
    if (show && !icon_anim) CreteIconAnim();
  }
  bool IsShaking() const { return icon_anim && Place(Owner())[icon_reminder].As<Animator>().IsIn("shake"); }

  bool runs = true;
  bool is_over = false;  // for this player
  std::uint32_t start = 0;
};

struct Hud : testing::Test {
  Hud() { game.ComeHome(); }
  // Looked up at each call, so a test does not hold on to a HUD that has since been replaced. It
  // needs an open HUD.
  static UIIdleHud& hud() { return *UI::Find<UIIdleHud>(); }
  static TimedIcon& AddIcon(const std::string& name, IconReminder::Priority priority = IconReminder::Priority::TMNT) {
    return hud().AddLeftIcon<TimedIcon>(
        {name, "ui/idle_screen_icons/feature/fb", name + "_anim/fb_icon/image", priority});
  }

  // The tests count on this stock: 100 coins and no stars. The game is a member, so it is complete
  // before the constructor comes home.
  PlayedGame game{{.level = 5, .stock = {{EnumStock::MONEY, 100}, {EnumStock::M3_STAR, 0}}, .knows_everything = true}};
};

TEST_F(Hud, CountsCoinsWhenTheyLand) {
  const SettledItem coins = IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 50);
  game.inventory().Add(coins);
  IRewardsFlightTarget* const target = UIRewardUtils::GetUIFlightTarget(coins);
  ASSERT_TRUE(target);
  target->OnRewardFlightStart(coins);
  // The inventory already holds 150, yet the counter has to stay at 100 until the flight is
  // complete, however long it takes.
  game.Step(3);
  EXPECT_EQ(game.Text("coins_counter/plate/text_counter"), "100");
  target->OnRewardFlightComplete(coins);
  game.Step(3);
  EXPECT_EQ(game.Text("coins_counter/plate/text_counter"), "150");
}

TEST_F(Hud, KeepsItsStarsWhileADressFliesThere) {
  const ItemAmount dress = IInventory::MakeItem(Configs::ID("@item/dress/rire/winter"), 1);
  UIRewardUtils::GetUIFlightTarget(dress)->OnRewardFlightStart(dress);
  game.Step(1);
  // A dress that flies to the HUD must not be added to the stars, which the fixture left at 0.
  EXPECT_EQ(game.Text("star_counter/image/text_counter"), "0");
}

TEST_F(Hud, TheBookCountsTheTasksThatStarsAreThereFor) {
  EXPECT_FALSE(game.IsShown("task_counter_img"));
  // Each star pays for one more task, and the third changes nothing because no task is left for
  // it.
  for (const char* count : {"1", "2", "2"}) {  // there are two tasks
    game.inventory().Add(std::uint32_t(EnumStock::M3_STAR), 1);
    game.Step(0.1f);
    EXPECT_EQ(game.Text("task_counter_img"), count);
  }
  const Quest& quest = game.root().quests()->GetActiveAt(0);
  // The first task now costs all three stars, so nothing remains for the other and the count falls
  // from 2 to 1. The stars are shared out, not compared with each task alone.
  game.root().conf->Get<ProtoQuest>(quest.conf->id).tasks[0].cost = {
      IInventory::MakeItem(std::uint32_t(EnumStock::M3_STAR), 3)};
  game.Step(0.1f);
  EXPECT_EQ(game.Text("task_counter_img"), "1");
}

TEST_F(Hud, TakesNoTapsWhileItIsHidden) {
  // Taken while the button is in view; the same point is tapped again at the end, which proves
  // that the first tap missed only because the HUD was hidden.
  const Vec2 play_button = game.ScreenPoint("play_btn");
  UIIdleHudBase::Hide();
  game.Step(1);
  game.Tap(play_button);
  EXPECT_TRUE(game.steps.empty());
  UIIdleHudBase::Show();
  game.Step(1);
  game.Tap(play_button);
  EXPECT_EQ(game.steps, std::vector{GameModeM3::Event::IntroShown});
}

TEST_F(Hud, TheLeftColumnShowsTheFourThatRankFirst) {
  // The expected places fit a rank of the start time, plus BOOST while the event runs. Beyond NOW
  // + BOOST the six have -3, 0, 100 - BOOST, +1, -1 and -2. The column holds four, so +1, 0, -1
  // and -2 are shown, while the first and the third icon stay out.
  constexpr std::uint32_t NOW = 100'000'000, BOOST = ActivityIcons::PRIORITY_TIME_BOOST;
  const struct {
    bool runs;
    std::uint32_t start;
    bool is_shown;
  } cases[] = {{true, NOW - 3, false},         {true, NOW, true},     {false, NOW + 100, false},
               {false, NOW + BOOST + 1, true}, {true, NOW - 1, true}, {true, NOW - 2, true}};
  std::vector<TimedIcon*> icons;
  for (const auto& each : cases) {
    icons.push_back(&AddIcon("icon" + std::to_string(icons.size())));
    icons.back()->runs = each.runs;
    icons.back()->start = each.start;
  }
  game.Step(0.5f);
  for (std::size_t i = 0; i < icons.size(); ++i) EXPECT_EQ(icons[i]->IsVisible(), cases[i].is_shown) << i;
  // Without its boost this icon falls from NOW + BOOST to NOW, behind icons[0] at NOW + BOOST - 3,
  // which moves up into the column.
  icons[1]->runs = false;
  game.Step(0.5f);
  EXPECT_TRUE(icons[0]->IsVisible());
  EXPECT_EQ(hud().GetLeftIconsCount(), 4);
  // An icon that is over gives up its place, and one that was left out has to fill it, so the
  // count stays at 4.
  icons[4]->is_over = true;
  game.Step(0.5f);
  EXPECT_EQ(hud().GetLeftIconsCount(), 4) << "another has its place";
}

TEST_F(Hud, MarksShakeOneAtATimeByPriority) {
  // The lower priority is added first on purpose, so that the order of adding cannot explain the
  // result.
  const TimedIcon& second = AddIcon("pass", IconReminder::Priority::BATTLE_PASS);
  const TimedIcon& first = AddIcon("event", IconReminder::Priority::GVNT);
  ASSERT_TRUE(game.StepUntil([&] { return first.IsShaking() || second.IsShaking(); }, 15));
  EXPECT_FALSE(second.IsShaking());
  // The second waits its turn: it starts between 2.8 and 3.3 seconds after the first was seen to
  // shake.
  EXPECT_FALSE(game.StepUntil([&] { return second.IsShaking(); }, 2.8f));
  EXPECT_TRUE(game.StepUntil([&] { return second.IsShaking(); }, 0.5f));
}

TEST(HudMarks, TheSettingsAreMarkedAsSoonAsTheShowcaseHasSomethingNew) {
  // This test has its own game, because the mark needs the level at which it unlocks rather than
  // the fixture's level 5.
  PlayedGame game({.level = UIIdleHud::CROSS_PROMO_INDICATOR_UNLOCK_LEVEL, .knows_everything = true});
  game.ComeHome();
  game.root().pkit_showcase->OnReceiveNewShowcaseContent(1);
  game.Step(1);
  const Place mark =
      UI::Find<UIIdleHud>()->Part("ui_safe_area/top_panel_anchor/top_panel_anim/tuning_btn_anchor/club_icon_mark");
  // One second is enough for the opening animation to end, hence "opened" and not "open".
  EXPECT_TRUE(mark.As<Animator>().IsIn("opened"));
}

TEST_F(Hud, TheMailboxShowsItsLettersInTurnAndThenTheHudComesBack) {
  TestLetters& letters = ReplaceAtHome<TestLetters>(game.root().letters_manager);
  // The fixture came home with the former letters manager, so the game comes home again after the
  // exchange.
  game.ComeHome();
  EXPECT_FALSE(game.IsShown("post_anchor"));
  letters.Post("b");
  // Posted second but shown first, as "ab" below confirms. It carries coins, so its button offers
  // to collect them, while the button of the plain letter only closes.
  letters.Post("a", "", {IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 30)});
  game.Step(1);
  EXPECT_EQ(game.Text("post_counter/text_counter"), "2");

  game.Press("post_icon");
  game.Await<UIMail>();
  EXPECT_EQ(game.Text("green_btn"), "Забрать");
  game.Press("green_btn");
  game.Await<UIMail>();
  EXPECT_EQ(game.Text("green_btn"), "Закрыть");
  EXPECT_TRUE(UIIdleHudBase::IsHidden());
  game.Press("green_btn");
  game.Step(2);
  EXPECT_EQ(letters.read, "ab");
  // The 100 coins of the fixture and the 30 from the letter.
  EXPECT_EQ(game.Has(EnumStock::MONEY), 130);
  EXPECT_FALSE(UIIdleHudBase::IsHidden());
  EXPECT_FALSE(game.IsShown("post_anchor"));
}

TEST_F(Hud, TheTaskPopupGoesWithATapBesideItOrTheBackKey) {
  Quest& quest = game.root().quests()->GetActiveAt(0);
  // The popup is opened twice, to be dismissed once by each way. The tap lands 300 to the side of
  // the star counter, away from the popup.
  for (const bool by_tap : {true, false}) {
    hud().QuestPopupShow(quest);
    game.Step(1);
    ASSERT_TRUE(game.IsShown("quest_task"));
    EXPECT_EQ(game.Text("task_txt"), quest.conf->name());
    EXPECT_EQ(game.Text("achive_counter"), "1");
    by_tap ? game.Tap(game.ScreenPoint("star_counter") + Vec2{300, 0}) : game.PressBack();
    game.Step(1);
    EXPECT_FALSE(game.IsShown("quest_task"));
  }
  EXPECT_TRUE(quest.seen);
}

TEST_F(Hud, ALevelsCoinsAreDoubledOnce) {
  OpenVideos(EnumAdPlacement::DoubleLevelReward);
  game.WinLevel();
  game.ComeHome();
  // The level's coins are already in this sum, so before - 100 is what the level paid. Had it paid
  // 40, before would be 140 and the doubled total 180.
  const std::int64_t before = game.Has(EnumStock::MONEY);
  auto& popup = hud().Part("bottom_message_label").As<DoubleLevelRewardPopup>();
  ASSERT_TRUE(popup.IsVisible());

  // An impression that ends with an error must not use up the offer: the popup stays, and the next
  // one, without an error, pays.
  popup.OnAdImpressionComplete({.placement = EnumAdPlacement::DoubleLevelReward, .sdk_error = "no fill"});
  game.ComeHome();
  EXPECT_TRUE(popup.IsVisible());
  popup.OnAdImpressionComplete({.placement = EnumAdPlacement::DoubleLevelReward});
  game.Step(4);
  EXPECT_EQ(game.Has(EnumStock::MONEY), before + (before - 100));
  EXPECT_FALSE(UIIdleHudBase::IsHidden());
  EXPECT_FALSE(popup.IsVisible());
}

// An offer that owns its record. The base gets a reference to the record before the pointer is
// moved into the member; the move leaves the record where it is, so the reference stays good.
struct OfferWithIcon final : SpecialOffer {
  explicit OfferWithIcon(std::unique_ptr<ConfSpecialOffer> its_record)
      : SpecialOffer(*its_record), record(std::move(its_record)) {}

  static OfferWithIcon& Start() {
    auto& regular = *G::self->special_offers->GetSubManager<SpecialOffersSubManagerRegular>();
    auto record = std::make_unique<ConfSpecialOffer>();
    // The number of offers so far makes the name unique, since each started offer adds one.
    record->strid = "@offer/" + std::to_string(regular.GetOffers().size());
    // Seven days, so the offers still run after the test moves the calendar by one.
    record->duration = 86400 * 7;
    SpecialOffer& offer = regular.Adopt(std::make_unique<OfferWithIcon>(std::move(record)));
    regular.ForceStart(offer);
    // The cast is sound because the adopted object was made as an OfferWithIcon just above.
    return static_cast<OfferWithIcon&>(offer);
  }

  bool IsInteractive() const override { return runs; }
  bool HaveIcon() const override { return runs; }
  std::string GetIcon() const override { return "ui/idle_screen_icons/feature/fb"; }
  std::string GetIconRelativePath() const override { return "fb_icon"; }
  std::string GetTimerRelativePath() const override { return {}; }
  void MakeReminder(SpecialOfferReminder*) override {}
  void OnHUDIconClick(bool) override { ++taps; }

  const std::unique_ptr<ConfSpecialOffer> record;
  bool runs = true;
  int taps = 0;
};

TEST_F(Hud, ACrowdedRightColumnIsReportedOnceADayAndKeepsOffThePlayButton) {
  game.ComeHome();
  const auto reported_at = [&] { return game.root().limits->TryGetValue(EnumLimit::hud_right_icons_limit_reached); };
  const auto grow_to = [&](std::uint32_t count) {
    // A step comes before each comparison, because the HUD updates the count only as it runs.
    // Nothing is started if the column is already long enough.
    for (game.Step(1); UIIdleHud::right_icons_count < count; game.Step(1)) OfferWithIcon::Start();
  };
  grow_to(4);
  // Four icons are still within the limit, so no time is stored. The fifth stores one, the sixth
  // on the same day leaves it alone, and another a day later renews it.
  EXPECT_EQ(reported_at(), 0u);
  grow_to(5);
  const std::uint32_t first_report = reported_at();
  EXPECT_NE(first_report, 0u);
  grow_to(6);
  EXPECT_EQ(reported_at(), first_report);
  game.MoveCalendar(game.DAY);
  OfferWithIcon& last = OfferWithIcon::Start();
  game.Step(1);
  EXPECT_GT(reported_at(), first_report);

  const std::string icon = GetSceneName(*last.record) + "_anim/fb_icon";
  game.Press(icon);
  EXPECT_EQ(last.taps, 1);
  // HaveIcon now answers no, and the HUD has to take the icon away although the offer was not
  // ended.
  last.runs = false;
  game.Step(1);
  EXPECT_FALSE(game.IsShown(icon + "/image"));
}

TEST_F(Hud, ThePlayButtonSaysWhenThereIsNoLevelLeft) {
  LevelSequence& main = *G::self->m3_levels->FindMainSequence();
  const std::int32_t level = main.GetCurrentLevelIndex();
  // Bonus levels go before the main sequence, so the button would still have something to play if
  // they were left.
  game.SkipBonusLevels();
  // One past the last index, which makes the sequence complete.
  main.SetLevel(main.GetLevelsCount());
  // Asked this way, the helper only reports that there is no level and opens nothing; the window
  // comes when the player presses the button.
  EXPECT_FALSE(UIM3Helper::PlayNextLevel(false));
  game.Step(1);
  EXPECT_FALSE(UI::Exists<UILastLevel>());
  game.Press("play_btn");
  game.Await<UILastLevel>();
  game.Press("green_btn");
  game.ComeHome();
  // With the level put back the same call succeeds, so the refusal came from the finished sequence
  // alone.
  main.SetLevel(level);
  EXPECT_TRUE(UIM3Helper::PlayNextLevel(false));
  EXPECT_TRUE(game.WaitFor("UIM3LevelDescription"));
}

}  // namespace

}  // namespace game
