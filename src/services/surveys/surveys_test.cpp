/*
 * Checks surveys from the schedule down to the page that opens. The first tests drive a scheduler
 * with records, a clock and a remote switch of their own, and compare the remarks and the
 * arguments of the reminders. Another builds form addresses without any schedule, and the last two
 * play a sample in a whole game, pressing the buttons of the invitation.
 */
#include "records/settings/surveys.h"

#include <gmock/gmock.h>

#include "analytics/remote_switch.h"
#include "battlepass/season_rows.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "records/analytics/app_events.h"
#include "records/events/rewards.h"
#include "records/save/state.h"
#include "services/browser.h"
#include "services/surveys/feedback_survey_scheduler.h"
#include "services/surveys/ui_feedback_survey.h"
#include "testing/game/played_game.h"
#include "testing/game/test_events.h"
#include "testing/game/test_season.h"
#include "testing/heard_events.h"
#include "testing/stats_surroundings.h"
#include "testing/visits/visits.h"
#include "ui/dialogs/ui_message.h"

namespace game {
namespace {

using testing::ElementsAre;
using enum EnumFeedbackSurveyArg;

// A record that can't be parsed throws the parser's message, so a slip in a test's JSON doesn't
// pass for a survey that is not due.
template <class Conf>
void AddRecord(ConfigBundle& bundle, const char* name, const char* fields) {
  Conf conf;
  if (std::string error; !FromJson(conf, fields, error)) throw Error(error);
  bundle.Add(name, conf);
}

// Surveys makes a scheduler of the records that a test brings.
struct Surveys : StatsSurroundings {
  explicit Surveys(const std::function<void(ConfigBundle&)>& add) : StatsSurroundings(add) {
    ConfLimits conf;
    std::string error;
    // Two invitations in all, a pause of 10 between them, and one completion. The pause is the
    // only entry here that has a `ttl`.
    FromJson(conf,
             R"({"items": [{"id": "feedback_survey_capping", "max": 2, "auto_removed": false},
                           {"id": "feedback_survey_pacing", "max": 1, "ttl": 10},
                           {"id": "feedback_survey_complete", "max": 1, "auto_removed": false}]})",
             error);
    limits.Init(conf);
    Restart();
  }

  // This stands for a new run of the game: what surveys hold in memory starts again, while
  // `limits` keeps its counts.
  void Restart() {
    const SurveyContext::Maker about_seasons = [this](auto& conf, auto& context) {
      return SeasonRows::SurveyOf(conf, context, season.hub);
    };
    // The getters read the fixture's fields at each call, so a test moves the clock by assigning
    // `now`.
    scheduler.emplace(configs,
                      SurveyContext{limits, hub, {about_seasons}, [this] { return &remote; }, [this] { return now; }});
  }
  std::vector<DataFeedbackSurveyStatus> Rows() {
    DataGame state;
    scheduler->Save(state);
    return state.feedback_survey_status;
  }
  // Check answers what the first survey tells the form, or else why it is not due.
  std::string Check() {
    // The pause between invitations ends only when its expired entry is removed, so this has to
    // precede the check.
    limits.RemoveAllExpired(now);
    const auto reminder = scheduler->CheckSchedule();
    // The first argument is the one that the condition gave, since the player's id is added after
    // it.
    return reminder ? "due " + std::to_string(reminder->args.front().second) : Rows().front().last_known_remark;
  }

  std::uint32_t now = 1000;
  Limits limits;
  Inventory inventory;
  GvntProgressTracker progress{configs, inventory};
  EmptyGvntHub hub{{.configs = &configs, .progress = &progress}};
  TestGvnt gvnt{hub};
  TestSeason season;
  MockRemoteSwitch remote;
  // It is declared last and so destroyed first, while the limits, the hub and the switch that its
  // surveys refer to still exist.
  std::optional<FeedbackSurveyScheduler> scheduler;
};

void AddGvntSurvey(ConfigBundle& bundle) {
  AddRecord<ConfFeedbackSurveyGvnt>(bundle, "@gvnt", R"({"min_time_after_finish": 100, "max_time_after_finish": 200,
                                                         "gvnt_type": "FlowerFest"})");
  AddRecord<ConfGvntBase>(bundle, "@flowers", R"({"gvnt_type": "FlowerFest", "rewards": 7})");
  AddRecord<ConfGvntDecorShop>(bundle, "@shop", R"({"id": 7, "gvnt_progress_class_name": "GvntProgressExchange"})");
}

TEST(Surveys, AboutAnEventComeSomeTimeAfterItAndAreRationed) {
  Surveys surveys(AddGvntSurvey);
  EXPECT_EQ(surveys.Check(), "GVNT not found");
  surveys.hub.available.push_back(&surveys.gvnt);
  EXPECT_EQ(surveys.Check(), "GVNT not yet finished");
  surveys.gvnt.info.status = EnumGvntStatus::Finished;
  surveys.gvnt.info.frtime = 1000;
  // Only the claimed rewards are set, and the answers below show 3: the larger of the two counts
  // is taken.
  surveys.gvnt.progress().rewards_claimed = 3;
  // The event ended at 1000. At 1099 only 99 have passed and at 1201 already 201, and neither
  // refusal uses up an attempt. 1100 and 1200 are the inclusive bounds, and each takes one of the
  // two attempts. At 1101 the pause of 10 still runs. The second check at 1200 meets both limits,
  // and the attempts are asked about before the pause.
  for (const auto& [now, answer] : {std::pair(1099u, "Too little time since finish"),
                                    {1201, "Too much time since finish"},
                                    {1100, "due 3"},
                                    {1101, "Reminder on cooldown"},
                                    {1200, "due 3"},
                                    {1200, "Attempts limit reached"}}) {
    surveys.now = now;
    EXPECT_EQ(surveys.Check(), answer) << now;
  }
}

TEST(Surveys, AboutAnEventAreGivenUpForWhoHasNotPlayedIt) {
  Surveys surveys(AddGvntSurvey);
  surveys.hub.available.push_back(&surveys.gvnt);
  surveys.gvnt.info.status = EnumGvntStatus::Finished;
  // With the clock at 1000 exactly the minimum of 100 has passed, so the check gets as far as the
  // progress.
  surveys.gvnt.info.frtime = 900;
  EXPECT_EQ(surveys.Check(), "GVNT progress too low");
  // Progress that turns up afterwards doesn't reopen the survey, because the refusal has completed
  // it.
  surveys.gvnt.progress().rewards_claimed = 50;
  EXPECT_EQ(surveys.Check(), "Survey btn clicked");
}

TEST(Surveys, AboutASeasonWaitForItsOutroAndWantTheRightPlayers) {
  Surveys surveys([](ConfigBundle& bundle) {
    ConfFeedbackSurveyBattlePass survey;
    survey.battle_pass_proto_id = TestSeason::ID();
    survey.max_time_after_finish = 200;
    survey.min_unlocked_rewards = 4;
    bundle.Add("@pass", survey);
  });
  EXPECT_EQ(surveys.Check(), "BP not yet finished");
  surveys.season.End(900);
  // Four rewards are just enough for `min_unlocked_rewards`.
  surveys.season.Unlock(4);
  EXPECT_EQ(surveys.Check(), "BP outro not seen yet");
  surveys.season.player().SetSeenOutro(true);
  EXPECT_EQ(surveys.Check(), "due 4");
  // This passes the pause of 10, so that the next answer comes from the condition and not from the
  // limit.
  surveys.now += 20;
  // The progress is still 4, so the ticket alone causes the refusal, and spending it makes the
  // survey due again.
  surveys.season.inventory.Add(TestSeason::TICKET, 1);
  EXPECT_EQ(surveys.Check(), "BP progress too low or VIP flag mismatch");
  surveys.season.inventory.Spend(TestSeason::TICKET, 1);
  EXPECT_EQ(surveys.Check(), "due 4") << "another survey may have the same form";
}

TEST(Surveys, OfScriptsComeInOrderOnceARunAndAsOftenAsTheSwitchSays) {
  Surveys surveys([](ConfigBundle& bundle) {
    using Conf = ConfFeedbackSurveyGeneralPurpose;
    // None of these records has a condition, so the limits alone decide which one comes.
    AddRecord<Conf>(bundle, "@off", R"({"survey_id": "off", "enabled": false})");
    AddRecord<Conf>(bundle, "@remote", R"({"survey_id": "remote", "remote_limit_var": "asks"})");
    AddRecord<Conf>(bundle, "@plain", R"({"survey_id": "plain"})");
  });
  const auto next = [&] {
    const auto reminder = surveys.scheduler->CheckSchedule();
    return reminder ? reminder->conf->survey_id : "none";
  };
  EXPECT_EQ(next(), "plain");
  // The front row is that of `remote`: its switch isn't set yet, so its maximum is 0 and it was
  // passed over.
  EXPECT_EQ(surveys.Rows().front().last_known_status, EnumFeedbackSurveyStatus::Disabled);
  // `plain` has one attempt left, but it comes once a run.
  EXPECT_EQ(next(), "none");
  Preferences::Get().SetInt(MockRemoteSwitch::MakeKey("asks"), 1);
  surveys.Restart();
  EXPECT_EQ(next(), "remote");
  // `remote` has now used the single invitation that the switch allows, so the new run passes on
  // to `plain`, which spends its second and last one.
  surveys.Restart();
  EXPECT_EQ(next(), "plain");

  surveys.scheduler->UpdateRemark(Configs::ID("@plain"), std::string(200, 'x'));
  // The empty remark must leave the long one in place.
  surveys.scheduler->UpdateRemark(Configs::ID("@plain"), "");
  DataGame state;
  surveys.scheduler->Save(state);
  surveys.Restart();
  surveys.scheduler->Load(state);
  // Of the 200 characters 128 are left after saving and loading.
  EXPECT_EQ(surveys.Rows().back().last_known_remark, std::string(128, 'x'));
  // A new survey starts as NeverChecked, so this status can only have come from the save.
  EXPECT_EQ(surveys.Rows().back().last_known_status, EnumFeedbackSurveyStatus::InProgress);

  // The switch now allows 9, and `remote` has been counted once, so one more invitation fits under
  // the entry's maximum of 2.
  Preferences::Get().SetInt(MockRemoteSwitch::MakeKey("asks"), 9);
  EXPECT_EQ(next(), "remote");
  surveys.Restart();
  EXPECT_EQ(next(), "none") << "the game counts to 2, so more can't be asked for";
}

TEST(SurveyForms, GetTheirAnswersInThePlayersLanguageAndOnlyOnTheWeb) {
  StatsSurroundings surroundings([](ConfigBundle& bundle) {
    AddRecord<ConfGoogleFormsSurveySpec>(bundle, "@form", R"({
      "default_survey": {"base_url": "https://forms.test/en?usp=a+b&p=0", "args": [
        {"arg": "PlayerID", "gf_id": "p"},
        {"arg": "GvntRewardsCollected", "gf_id": "r", "values_mapping": [{"min": 1, "max": 9, "gf_val": "a few"}]}]},
      "lang_overrides": [{"lang": "ru", "survey": {"base_url": "https://forms.test/ru"}}]})");
  });
  EnumLanguage language = EnumLanguage::de;
  const FeedbackSurveyGoogleForms forms(surroundings.configs, [&] { return language; });
  // No override exists for German, so the default form is used. The address already has `p=0`, and
  // the player's id joins that value after an encoded comma. 9 is still inside the range 1 to 9
  // and becomes its text.
  EXPECT_EQ(forms.BuildSurveyURL("@form", {{GvntRewardsCollected, 9}, {PlayerID, 7}}),
            "https://forms.test/en?usp=a+b&p=0%2C7&r=a+few");
  // 42 is outside the mapped range and goes in as a number. The form has no field for the other
  // argument, which is left out.
  EXPECT_EQ(forms.BuildSurveyURL("@form", {{GvntRewardsCollected, 42}, {BattlePassRewardsCollected, 1}}),
            "https://forms.test/en?usp=a+b&p=0&r=42");
  language = EnumLanguage::ru;
  // The Russian form lists no arguments of its own and takes none from the default.
  EXPECT_EQ(forms.BuildSurveyURL("@form", {{PlayerID, 7}}), "https://forms.test/ru");
  EXPECT_EQ(forms.BuildSurveyURL("@no_form", {}), "");

  // The language is still Russian, so changing the override in place is enough.
  auto& form = surroundings.configs.Get<ConfGoogleFormsSurveySpec>("@form").lang_overrides.front().survey;
  // Each of these lacks a web scheme or a host, or holds a character that can't stand in an
  // address, and gives an empty result.
  for (const char* address : {"", "forms.test", "https://", "https:///etc", "file:///etc/passwd", "javascript://a/b",
                              "https://forms.test/ --flag", "https://forms.test/`reboot`", "https://forms.test/\n"}) {
    form.base_url = address;
    EXPECT_EQ(forms.BuildSurveyURL("@form", {}), "") << address;
  }
}

TEST(SampleSurvey, InvitesAgainInALaterRunUntilThePlayerHasTakenPart) {
  PlayedGame game("survey");
  const auto invite = FindVisit("survey").lead;
  invite(game);
  // Closing the window doesn't complete the survey, so it can invite again after the restart.
  game.Press("close_btn");
  game.root().m3_levels->GetMainSequence()->SetCurrentLevelIndex(4);
  game.Restart();

  std::vector<std::string> pages;
  // The address lands in the list instead of a browser, and `true` reports that it was opened.
  game.Set(Browser::system, [&](const std::string& url) { return pages.push_back(url), true; });
  game.root().conf->Get<ConfGoogleFormsSurveySpec>("@surveys/forms/story").default_survey.base_url = "https://f.test/";
  {
    // Listening starts only now, so the steps of the first invitation aren't among those compared.
    const HeardEvents heard;
    invite(game);
    game.Press("green_btn");
    std::vector<EnumFeedbackSurveyInteraction> steps;
    for (const auto& event : heard.Of<EventFeedbackSurveyInteraction>()) steps.push_back(event.interaction);
    using enum EnumFeedbackSurveyInteraction;
    EXPECT_THAT(steps, ElementsAre(Suggestion, Impression, StartClick));
  }
  EXPECT_THAT(pages, ElementsAre("https://f.test/?entry.1=1"));
  game.Restart();
  EXPECT_FALSE(game.root().survey_schedule->CheckSchedule());
}

TEST(SampleSurvey, SaysThatItHasNoForm) {
  PlayedGame game("survey");
  FindVisit("survey").lead(game);
  // The test above had to give the form an address; without one the button leads to this message.
  game.Press("green_btn");
  EXPECT_EQ(game.Await<UIMessage>().message, "Эту страницу сейчас не открыть.");
}

}  // namespace
}  // namespace game
