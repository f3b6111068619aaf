/*
 * Turns an analytics event into a slash-separated path by looking up its class in a table whose
 * rows hold a fixed text or a function of the event. Find asks the common table, which Add can
 * extend while the program runs; OfferInPlan asks a second, constant table that files the same
 * offer events under their plan. Misc needs no table row and builds its path from the record's
 * name. The helpers above the tables build the variable parts, and several return an empty text
 * for an event that should leave no path, so callers of Find must tell that apart from no row at
 * all.
 */
#include "analytics/event_paths.h"

#include "analytics/ab_testing.h"
#include "analytics/analytics_extensions.h"
#include "analytics/event_table.h"
#include "analytics/stats_util.h"
#include "core/text/text.h"
#include "events/ui/gvnt_helper.h"
#include "progression/record_names.h"
#include "records/analytics/live_event_events.h"
#include "records/analytics/progress_events.h"
#include "records/analytics/social_events.h"
#include "records/events/base.h"
#include "records/events/mahjong_field_enums.h"
#include "records/shop/billing_enums.h"

namespace game::EventPaths {
namespace {

using Extensions = AnalyticsExtensions;

// Builds the path that the level rows share: a win of level 12 on attempt 3 in the main sequence
// gives "/level/win/lvl_12/attempt_3". Events of another sequence carry an alias taken from that
// sequence's configuration in place of "level", so their numbers don't mix with those of the main
// levels.
std::string Level(const EventM3& event, const char* what) {
  const std::string sequence = Extensions::IsMainSequence(event)
                                   ? "level"
                                   : StatsAliasWithout(StatsUtil::ConfFind(event.sequence), "story/prototype/");
  return Path("/{0}/{1}/lvl_{2}/attempt_{3}", sequence, what, event.level_num, event.attempt);
}

// ABGroup brings its own leading slash, which is why none stands before {0}. Group -1 with step 2
// gives "buy_moves/step_2"; another group puts its "/ab_testing/" part before the step.
std::string BuyMoves(const EventM3BuyMoves& event) {
  // The class still has a row, so for step -1 Find returns an empty text and not nullopt.
  if (event.continue_step == -1) return {};
  return Path("buy_moves{0}/step_{1}", ABGroup(event.ab_group_index), event.continue_step);
}

// Names successful impressions only. Both prefixes are made to be followed directly by "success/",
// giving "rewarded_ad/success/" or "offerwall/display_success/" before the placement.
std::string Ad(const EventRewardedAdImpression& event) {
  if (!Extensions::IsSuccess(event)) return {};
  return AdPrefix(event) + "success/" + Extensions::GetPlacementName(event) + ABGroup(event.ab_group_index);
}

// A reward that did not succeed gets an empty path, as in Ad, but here the placement comes
// straight from the event.
std::string Offerwall(const EventOfferwallReward& event) {
  return Extensions::IsSuccess(event) ? "offerwall/reward_success/" + event.sdk_placement : "";
}

// The prefix must end in a slash, because the event's name is appended to it without a separator.
// A failed sign-in gives an empty path.
std::string Login(const EventSocialNetworkLogin& event, const char* prefix) {
  return Extensions::IsSuccess(event) ? prefix + event.name + ABGroup(event.ab_group_index) : "";
}

// QA users get a root of their own, which keeps their offers out of the figures of ordinary
// players. The user is looked up at each call, not when the tables are built.
std::string OfferPrefix() {
  return StatsUtil::IsQAUser() ? "marketing_offer_qa" : "marketing_offer";
}

// OfferBody picks among these overloads by the static class of the event, at compile time. An
// offer class unrelated to these four needs an overload here before Offer or OfferOfPlan can take
// it.
std::string OfferSuffix(const EventSpecialOfferStart&) {
  return "start";
}

std::string OfferSuffix(const EventSpecialOfferEarn& event) {
  return "earn_" + event.item_name;
}

// Order 0 is written without a number, so it gives "claim_reward" where order 2 gives
// "claim_reward_2".
std::string OfferSuffix(const EventSpecialOfferClaimReward& event) {
  return event.reward_order == 0 ? "claim_reward" : Path("claim_reward_{0}", event.reward_order);
}

// Appends the dollar price, then the coin price, each only if it is nonzero and the view doesn't
// exclude it: 5 and 100 give "purchase/5usd/100coins". An event whose view is absent or of another
// class excludes nothing.
std::string OfferSuffix(const EventSpecialOfferPurchase& event) {
  const auto* const view = event.view_spec.as<AnalyticsEventPurchaseViewSpec>();
  const std::uint32_t usd = event.offer_usd_purchase, coins = event.offer_coins_purchase;
  std::string suffix = "purchase";
  if (usd != 0 && !(view && view->nstats.exclude_usd_purchase)) suffix = Path("{0}/{1}usd", suffix, usd);
  if (coins != 0 && !(view && view->nstats.exclude_coins_purchase)) suffix = Path("{0}/{1}coins", suffix, coins);
  // This tests the raw amounts, not the text built so far. A price of 5 dollars that the view
  // excludes therefore ends as "purchase", and only a purchase with both amounts at zero ends as
  // "purchase_free".
  return usd == 0 && coins == 0 ? suffix + "_free" : suffix;
}

// The four events of offers have no common base, and not all of them know of packs.
template <class OfferEvent>
std::string OfferBody(const OfferEvent& event) {
  // The order of the pieces is part of the path: offer, packs, group letter, then the suffix and
  // the pack index as segments of their own. Moving one would give existing events a new name.
  std::string body = Extensions::SpecialOfferStr(event.offer_proto_id);
  // The requires test drops this loop for classes without pack fields, which would not compile
  // otherwise. Zero means an unused slot and is skipped, so packs 7, 0 and 9 append "_7_9".
  if constexpr (requires { event.offer_pack_1; })
    for (const std::uint32_t pack : {event.offer_pack_1, event.offer_pack_2, event.offer_pack_3})
      if (pack != 0) body = Path("{0}_{1}", body, pack);
  // The letter is joined with an underscore inside the first segment, so ABGroup, which makes
  // separate segments, doesn't fit here. Negative groups add nothing.
  if (event.ab_group_index >= 0) body += "_" + ABTesting::GetGroupLetter(event.ab_group_index);
  body += "/" + OfferSuffix(event);
  // Index 0 is a real pack and is written as "/0"; negative values mean that there is none.
  if constexpr (requires { event.offer_pack_index; })
    if (event.offer_pack_index >= 0) body += Path("/{0}", event.offer_pack_index);
  return body;
}

// A lambda object rather than a function template, because On has to deduce the type of its rule
// and a template's bare name has none. The table calls it with the class named in the row, so
// OfferBody sees the event's full type.
constexpr auto Offer = [](const auto& event) {
  const std::string grade = StatsName(EnumBillingTableGrade(event.billing_table_grade));
  return Path("{0}/{1}/{2}", OfferPrefix(), OfferBody(event), grade);
};

// Gives the offer's path under its plan, without the billing grade that Offer puts last. The
// return type is spelled out because the empty braces for plan 0 give nothing to deduce it from.
constexpr auto OfferOfPlan = [](const auto& event) -> std::string {
  if (event.plan_id == 0) return {};
  const std::string plan = Extensions::SpecialOfferPlanForYouStr(event.plan_id);
  return "marketing_plans/" + plan + "/" + OfferPrefix() + "/" + OfferBody(event);
};

// The text in what goes in as it is and must not start with a slash; it may hold several segments,
// such as "buy_pot/2".
std::string GvntEvent(const EventGvnt& event, const std::string& what) {
  Configs* const configs = StatsUtil::configs;
  // The lookup takes the configurations by reference, so it is skipped while there are none, and
  // ShortAlias then receives a null pointer.
  const auto* const conf = configs ? UIGvntHelper::GetGvntConfByType(EnumGvntType(event.gvnt_type), *configs) : nullptr;
  return "/gvnt/" + ShortAlias(conf) + "/" + what;
}

std::string GvntTypeName(const EventGvnt& event) {
  return StatsName(EnumGvntType(event.gvnt_type));
}

// A name carried by the event wins. Without one the word depends on the text of the type's name:
// types containing "Mahjong" give "earn_turn", the others "earn_currency". Renaming a type can
// thus change the path.
std::string GvntCurrencyName(const EventGvnt& event, const std::string& name) {
  if (!name.empty()) return name;
  return ContainsAnyOf(GvntTypeName(event), {"Mahjong"}) ? "turn" : "currency";
}

// The tag enters the path by name, not by number, so the path changes if the name does.
std::string Mahjong(const EventMahjongField& event, const std::string& what) {
  return "/mahjong_field/" + StatsName(EnumMahjongFieldTag(event.mahjong_field_tag)) + "/" + what;
}

// The attempt comes last and the pattern asks for two digits, so a reset on attempt 3 ends in
// "/reset/attempt_03".
std::string MesaEvent(const EventMesa& event, const std::string& what) {
  return Path("/mesa/{0}/{1}/attempt_{2:00}", ShortAlias(event.mesa_id), what, event.current_attempt);
}

// Maps a funnel step to its text, then wraps it as the other mesa events are wrapped. StageReached
// with arg 4 on attempt 2 gives "stage_reached/4/attempt_02" after the alias.
std::string MesaFunnel(const EventMesaProgressFunnel& event) {
  using enum EnumMesaFunnelEvent;
  // Patterns with {0} show the event's arg; the rest have no place for it, though it is passed to
  // every one. A new step needs a line here to get a path.
  static constexpr std::pair<EnumMesaFunnelEvent, const char*> STEPS[] = {
      {Started, "started"},
      {SeenIntro, "cutscene_complete/intro"},
      {Tutored, "tutorial_complete"},
      {StageReached, "stage_reached/{0}"},
      {StageComplete, "stage_complete/{0}"},
      {StageCompleteWithReward, "stage_complete_with_reward/{0}"},
      {StageCompleteWithoutReward, "stage_complete_without_reward/{0}"},
      {StageFailed, "stage_failed/{0}"},
      {StageFailedWithRollback, "stage_failed_with_rollback/{0}"},
      {FinishedWon, "complete/success"},
      {FinishedLost, "complete/failed"},
      {SeenOutro, "cutscene_complete/outro"},
  };
  for (const auto& [step, pattern] : STEPS)
    if (step == event.funnel_type) return MesaEvent(event, Path(pattern, event.arg));
  // A step that isn't listed ends as an empty path, which Find still reports as a row found.
  return {};
}

// The quest type is read from the present state and not from the event, so ask for this path while
// the quest that granted the reward is still the current one.
std::string DailyQuestReward(const EventDailyQuestRewardGranted& event) {
  return Path("/daily_tasks/reward_{0}/index_{1}", Extensions::GetCurrentDailyQuestType(), event.reward_index);
}

std::string AliasOf(std::uint32_t id) {
  return StatsAlias(StatsUtil::ConfFind(id));
}

// Not const, since Add extends it. Each class has one row: the table keeps the first and ignores
// later ones for the same class. Functions run anew at each lookup, fixed texts are just copied.
// Some paths begin with a slash and others don't; WithoutLeadingSlashes brings them to one form.
EventTable<std::string> COMMON_PATHS{
    // Levels, boosters and lives
    On<EventM3LevelFinished>([](auto& e) { return Level(e, e.won ? "win" : "lost"); }),
    On<EventM3CorrectReward>([](auto& e) { return Level(e, "correct_reward"); }),
    On<EventM3BonusLevelReward>([](auto& e) { return Level(e, "bonus_level_reward"); }),
    On<EventM3UseBonusMoves>([](auto& e) { return Level(e, "use_bonus_moves"); }),
    On<EventM3BuyMoves>(BuyMoves),
    On<EventSpendBooster>("booster/spent"),
    On<EventPurchaseBooster>("booster/purchase"),
    On<EventGrantTutorialBooster>("booster/tutorial_grant"),
    On<EventTookOnLevelBurningBooster>("booster/burning_on_level"),
    On<EventLivesRegenPeriodic>("lives/regen"),
    On<EventPurchaseLives>([](auto& e) { return "lives/purchased" + ABGroup(e.ab_group_index); }),

    // Rewards and quests
    On<EventMonthlyDay>("monthly_day"),
    On<EventDailyReward>([](auto& e) { return Path("daily/sequential/day_{0}", e.day_id); }),
    On<EventMonthlyReward>([](auto& e) { return Path("daily/cumulative/day_{0}", e.day_id); }),
    On<EventGoldenTreeReward>([](auto& e) { return Path("golden_tree_daily/day_{0}", e.day_id); }),
    On<EventNewsletterReward>("reward/newsletter"),
    On<EventPendingsReward>("reward/pending"),
    On<EventFacebookLoginReward>("reward/facebook_login"),
    On<EventSamsungInstallReward>("reward/samsung_install"),
    On<EventAbsenceReward>([](auto& e) { return "reward/welcome_back/" + e.reward_id; }),
    On<EventPromoCodeReward>([](auto& e) { return "/promo_code/reward/" + e.promo_code; }),
    On<EventCatsMinigameFinish>("/minigame/cat/finish"),
    On<EventQuestReward>("quest/grand_reward"),
    On<EventQuestCompleteTask>("quest/complete_task"),
    On<EventGlobalQuestTaskComplete>([](auto& e) { return Path("{0}/{1}", AliasOf(e.quest_id), e.quest_task_id); }),
    On<EventDailyQuestRewardGranted>(DailyQuestReward),
    On<EventCustomAction>([](auto& e) { return e.action_path; }),

    // The shop, offers and advertisements
    On<EventBillingPayment>([](auto& e) { return "/" + BillingPrefix() + "/payment/" + e.sku; }),
    On<EventSpecialOfferStart>(Offer),
    On<EventSpecialOfferPurchase>(Offer),
    On<EventSpecialOfferClaimReward>(Offer),
    On<EventSpecialOfferEarn>(Offer),
    On<EventPurchaseGood1SpecialOfferThreeSteps>([](auto&) { return OfferPrefix() + "/purchase_for_coins"; }),
    On<EventSpecialOfferThreeStepsReward>([](auto&) { return OfferPrefix() + "/three_steps_final_reward"; }),
    On<EventRewardedAdImpression>(Ad),
    On<EventOfferwallReward>(Offerwall),

    // Clubs and sign-ins
    On<EventCreateClub>("/club/create"),
    On<EventClubReceiveGift>("/club/receive_gift"),
    On<EventClubHelpReward>("/club/help"),
    On<EventClubClaimGift>("/club/accept"),
    On<EventFirstTimeJoinClub>("/club/first_time_join"),
    On<EventFacebookLogin>([](auto& e) { return Login(e, "facebook_login/success/"); }),
    On<EventAppleLogin>([](auto& e) { return Login(e, "apple_login/success/"); }),
    On<EventPinefieldLogin>([](auto& e) { return Login(e, "pinefield_login/success/"); }),

    // Live events
    On<EventGvntStarted>([](auto& e) { return GvntEvent(e, "started"); }),
    On<EventGvntFinished>([](auto& e) { return GvntEvent(e, "finished"); }),
    On<EventGvntForceRemoved>([](auto& e) { return GvntEvent(e, "force_removed"); }),
    On<EventGvntIntroTutorialStarted>([](auto& e) { return GvntEvent(e, "intro_tutorial_started"); }),
    On<EventGvntAction>([](auto& e) { return GvntEvent(e, e.action_name); }),
    On<EventGvntPotAdd>([](auto& e) { return GvntEvent(e, Path("buy_pot/{0}", e.slot_index)); }),
    On<EventGvntStartGrowth>([](auto& e) { return GvntEvent(e, Path("plant_{0}", GvntTypeName(e))); }),
    On<EventGvntClaimGrowth>([](auto& e) { return GvntEvent(e, "harvest_crop"); }),
    On<EventGvntInstantGrowth>([](auto& e) { return GvntEvent(e, "speedup_plant_instant"); }),
    On<EventGvntDecorPurchase>([](auto& e) { return GvntEvent(e, Path("buy_decor/{0}", e.decor_order)); }),
    On<EventGvntCurrencyConverted>([](auto& e) { return GvntEvent(e, "reward_final"); }),
    On<EventGvntMilestoneReward>([](auto& e) { return GvntEvent(e, Path("reward_progress/{0}", e.milestone_order)); }),
    On<EventGvntSpecialMilestoneReward>(
        [](auto& e) { return GvntEvent(e, Path("reward_progress_special/{0}", e.milestone_order)); }),
    On<EventGvntExchangeReward>(
        [](auto& e) { return GvntEvent(e, Path("reward_exchange/{0}_{1}", e.shop_name, e.reward_order)); }),
    On<EventGvntMahjongBonusClaimed>([](auto& e) { return GvntEvent(e, "reward_mahjong_bonus_chip/" + e.bonus_name); }),
    On<EventGvntInitialCurrencyClaimed>(
        [](auto& e) { return GvntEvent(e, "earn_" + GvntCurrencyName(e, e.currency_name)); }),
    On<EventGvntBonusCurrencyClaimed>(
        [](auto& e) { return GvntEvent(e, "earn_bonus_" + GvntCurrencyName(e, e.currency_name)); }),
    On<EventGvntMysteryBoxOpen>([](auto& e) { return GvntEvent(e, "mystery_box_open/" + ShortAlias(e.proto_id)); }),
    On<EventGvntGetBurningReward>([](auto& e) { return GvntEvent(e, "burning_reward_get"); }),
    On<EventGvntActivatesBurningReward>([](auto& e) { return GvntEvent(e, "burning_reward_activates"); }),
    On<EventMahjongFieldUseHint>([](auto& e) { return Mahjong(e, "use_hint"); }),
    On<EventMahjongFieldBuyHintsPack>([](auto& e) { return Mahjong(e, "buy_hints_pack"); }),
    On<EventMahjongFieldHintBonusClaimed>([](auto& e) { return Mahjong(e, Path("hint_bonus_claimed_{0}", e.amount)); }),

    // Mini-events
    On<EventMesaReset>([](auto& e) { return MesaEvent(e, "reset"); }),
    On<EventMesaSpendLive>([](auto& e) { return MesaEvent(e, "spend_live"); }),
    On<EventMesaRestoreLives>([](auto& e) { return MesaEvent(e, "restore_lives"); }),
    On<EventMesaPurchaseResource>([](auto& e) { return MesaEvent(e, "buy_lives"); }),
    On<EventMesaMilestone>([](auto& e) { return MesaEvent(e, Path("milestone_reward_{0}", e.milestone_nubmer)); }),
    On<EventMesaRetryRemind>(
        [](auto& e) { return MesaEvent(e, e.accepted ? "remind_retry/accepted" : "remind_retry/rejected"); }),
    On<EventMesaPayerComplete>([](auto& e) { return MesaEvent(e, "payer_complete_success"); }),
    On<EventMesaProgressFunnel>(MesaFunnel),
};

// These classes also have rows in the common table. They need a second table because one table
// holds a single answer for each class, while an offer chosen by a plan is named twice.
const EventTable<std::string> PLAN_PATHS{
    On<EventSpecialOfferStart>(OfferOfPlan),
    On<EventSpecialOfferPurchase>(OfferOfPlan),
    On<EventSpecialOfferClaimReward>(OfferOfPlan),
    On<EventSpecialOfferEarn>(OfferOfPlan),
};

}  // namespace

// A row for a class that already has one is ignored, so this can't replace a path. A row for a
// derived class does take precedence over its base's. Don't call it from the static initialisation
// of another source file, where the table may not be built yet.
void Add(std::initializer_list<EventTable<std::string>::Row> rows) {
  COMMON_PATHS.Add(rows);
}

// The search climbs from the event's own class through its bases and stops at the first row, even
// if that row answers with an empty text.
std::optional<std::string> Find(const AnalyticsEvent& event) {
  return COMMON_PATHS.Find(event);
}

// The name comes from the event's record table, so renaming the record changes the path.
std::string Misc(const AnalyticsEvent& event) {
  return Extensions::HasResources(event) ? "/misc/" + std::string(event.getTable().name) : "";
}

// Other events, which have no row here, and offers with plan 0 both come out as an empty text.
std::string OfferInPlan(const AnalyticsEvent& event) {
  return PLAN_PATHS.Find(event).value_or("");
}

// The result starts with a slash so that callers can append it directly: "lives/purchased" stays
// as it is for -1 and otherwise gains "/ab_testing/" and the letter.
std::string ABGroup(std::int32_t group) {
  return group == -1 ? "" : "/ab_testing/" + ABTesting::GetGroupLetter(group);
}

std::string BillingPrefix() {
  return StatsUtil::IsQAUser() ? "billing_qa" : "billing";
}

// One prefix ends in an underscore and the other in a slash, so what follows must not begin with a
// slash.
std::string AdPrefix(const EventRewardedAdImpression& event) {
  return Extensions::IsOfferwallImpression(event) ? "offerwall/display_" : "rewarded_ad/";
}

// For a path that is empty or all slashes the search finds nothing and returns npos, at which
// substr would throw. The minimum turns that into the length, which gives an empty text. "//a/b"
// gives "a/b".
std::string WithoutLeadingSlashes(std::string_view path) {
  return std::string(path.substr(std::min(path.find_first_not_of('/'), path.size())));
}

}  // namespace game::EventPaths
