/*
 * Gives an event the path under which the line statistics count it, and a flag for whether its
 * resources go with it. `LinePath::Of` asks its sources in turn and takes the first that knows the
 * event: the table whose rows look at the outcome, the table without resources, the one with them,
 * the common paths of `EventPaths` and last `Misc`. The second and third can be extended through
 * `LinePath::Add`. Rows hold a fixed path or a function that builds one from the event, and some
 * of these functions fall back on the common path.
 */
#include "analytics/lines/line_paths.h"

#include <algorithm>

#include "analytics/analytics_extensions.h"
#include "analytics/event_paths.h"
#include "analytics/event_table.h"
#include "analytics/stats_util.h"
#include "core/text/text.h"
#include "match3/mode/result/failed_bubble.h"
#include "progression/record_names.h"
#include "records/analytics/live_event_events.h"
#include "records/analytics/progress_events.h"
#include "records/analytics/social_events.h"

namespace game {
namespace {

using EventPaths::ABGroup;
using EventPaths::Path;

constexpr EnumStock NSTATS_LEVEL_EVENT_OPTIONAL_RESOURCE_IDS[] = {EnumStock::MONEY, EnumStock::MONEY_PAID,
                                                                  EnumStock::M3_STAR, EnumStock::M3_LIFE};
constexpr const char* EXCEPT_GVNT_EVENT = "earn_item";
constexpr const char* NOT_COUNTED = "";

std::string CommonPath(const AnalyticsEvent& event) {
  // For events that surely have a common path: `value()` insists on one, while `LinePath::Of`
  // tests the result and goes on to `Misc`.
  return EventPaths::Find(event).value();
}

// Levels that give and take only what every level does would be most of all lines.
std::string M3LevelEvent(const EventM3& event) {
  // A level with M3_LIFE spent and M3_STAR received is dull; one resource outside the list, on
  // either side, is enough to have it counted. A level with both lists empty is dull too, since
  // `all_of` is true for an empty list.
  const auto is_usual = [](const AnalyticsResource& resource) {
    return std::ranges::count(NSTATS_LEVEL_EVENT_OPTIONAL_RESOURCE_IDS, EnumStock(resource.id)) > 0;
  };
  const bool is_dull =
      std::ranges::all_of(event.res_spent, is_usual) && std::ranges::all_of(event.res_received, is_usual);
  return is_dull ? NOT_COUNTED : CommonPath(event);
}

std::string UnlessExcepted(const EventGvnt& event, const std::string& name) {
  // The initial claim passes "earn_" plus its currency, so a currency named "item" meets the same
  // exception as the action "earn_item".
  return ContainsAnyOf(name, {EXCEPT_GVNT_EVENT}) ? NOT_COUNTED : CommonPath(event);
}

std::string InCollection(const char* what, std::uint32_t group_id, std::uint32_t index) {
  return Path("/collections/{0}/{1}/{2}", what, ShortAlias(group_id), index);
}

std::string CollectionsStep(const EventCollectionsSteps& event) {
  // The step number is the index: 1 is the start, 2 and 3 are the tutorial's start and end. Step 0
  // and numbers past the table aren't counted, and a new step needs an entry at its own place.
  static constexpr const char* STEPS[] = {NOT_COUNTED, "/collections/collections_start", "/collections/tutorial_start",
                                          "/collections/tutorial_end"};
  return event.step < std::size(STEPS) ? STEPS[event.step] : NOT_COUNTED;
}

std::string PlaytestStart(const EventM3PlaytestStarted& event) {
  return "/playtest/" + StatsAliasWithout(StatsUtil::ConfFind(event.playtest), "story/prototype/") + "/start";
}

std::string TutorialStep(const EventTutorial& event) {
  const std::string tutorial = AnalyticsExtensions::TutorialStr(event.tutorial_id);
  // A step named "swap" with number 2 of 5 ends the path in "swap_2_5". There is no leading slash,
  // and adding one would make it another path.
  return Path("tutorial/{0}/{1}_{2}_{3}", tutorial, event.step_name, event.current_step, event.step_count);
}

std::string Notification(const EventLocalNotification& event, const char* kind) {
  return "/notification/local" + ABGroup(event.ab_group_index) + "/" + kind + "/" + AnalyticsExtensions::GetName(event);
}

std::string NotificationRequest(const EventIOSNotificationRequestResult& event) {
  return "/notification_request" + ABGroup(event.ab_group_index) + "/" + (event.granted ? "allowed" : "denied");
}

std::string JoinClubFunnel(const EventJoinClubFunnel& event) {
  return Path("/club/join_funnel/{0}/{1}/{2}", StatsName(event.open_ui), StatsName(event.event_type), event.club_type);
}

std::string FailedBubble(const EventUIM3FailedBubble& event) {
  // Asked when the path is made, not when the event arose, so a change in between would show in
  // the path.
  const bool is_new = UIM3FailedBubble::IsNewBubble();
  return Path(is_new ? "/uim3_failed_bubble/new_bubble/{0}" : "/uim3_failed_bubble/old_bubble/{0}", event.bubble_id);
}

std::string Survey(const EventFeedbackSurveyInteraction& event) {
  using enum EnumFeedbackSurveyInteraction;
  if (event.interaction != Impression && event.interaction != StartClick) return NOT_COUNTED;
  // The test above leaves only the start click for "/action"; a further interaction let through
  // there needs its own name here.
  return "/survey/" + event.survey_name + (event.interaction == Impression ? "/impression" : "/action");
}

// Each run of other signs than letters, digits, "_" and "." becomes one "_".
std::string AsPathSegment(std::string_view text) {
  std::string segment;
  bool is_in_run = false;
  for (const char sign : text) {
    const bool is_letter = (sign >= 'a' && sign <= 'z') || (sign >= 'A' && sign <= 'Z');
    const bool stays = is_letter || (sign >= '0' && sign <= '9') || sign == '_' || sign == '.';
    // "No fill: (code 3)" becomes "No_fill_code_3_". An underscore in the text is a sign of its
    // own, so "a _b" gives "a__b". Slashes are replaced too, so an error message can't add levels
    // to the path.
    if (stays || !is_in_run) segment += stays ? sign : '_';
    is_in_run = !stays;
  }
  return segment;
}

// The empty segment behind the placement is how the statistics know these paths.
std::string BuildAdImpressionErrorEvt(const std::string& prefix, const std::string& placement,
                                      const std::string& status, const std::string& error,
                                      const std::string& ab_group) {
  // With the prefix "offerwall/reward_error", placement "shop", no group, status "failed" and
  // error "No fill" this is "offerwall/reward_error/shop//failed/No_fill"; without an error it
  // ends at "failed".
  return prefix + "/" + placement + "/" + ab_group + "/" + status + (error.empty() ? "" : "/" + AsPathSegment(error));
}

LinePath AdImpression(const EventRewardedAdImpression& event) {
  if (AnalyticsExtensions::IsSuccess(event)) return {CommonPath(event), true};
  const std::string prefix = EventPaths::AdPrefix(event);
  const std::string placement = AnalyticsExtensions::GetPlacementName(event);
  const std::string group = ABGroup(event.ab_group_index);
  if (AnalyticsExtensions::IsCancelled(event)) return {prefix + "cancelled/" + placement + group};
  const std::string status = AnalyticsExtensions::GetStatusMessage(event);
  return {BuildAdImpressionErrorEvt(prefix + "error", placement, status, event.error_msg, group)};
}

LinePath OfferwallReward(const EventOfferwallReward& event) {
  if (AnalyticsExtensions::IsSuccess(event)) return {CommonPath(event), true};
  const std::string status = AnalyticsExtensions::GetStatusMessage(event);
  return {BuildAdImpressionErrorEvt("offerwall/reward_error", event.sdk_placement, status, event.error_msg, "")};
}

LinePath SocialLogin(const EventSocialNetworkLogin& event, const std::string& network) {
  const std::string name = event.name + ABGroup(event.ab_group_index);
  // Here the failures are tested first, unlike for ads, so whatever is neither an error nor
  // cancelled counts as a login.
  if (AnalyticsExtensions::IsError(event)) return {network + "/error/" + name};
  if (AnalyticsExtensions::IsCancelled(event)) return {network + "/cancelled/" + name};
  return {CommonPath(event), true};
}

// These rows return a whole `LinePath`, because the outcome decides the flag as well as the path.
// `LinePath::Add` doesn't reach this table, and a row it adds for one of these events would not be
// asked, as this table comes first.
const EventTable<LinePath> BY_OUTCOME{
    On<EventRewardedAdImpression>(AdImpression),
    On<EventOfferwallReward>(OfferwallReward),
    On<EventFacebookLogin>([](auto& e) { return SocialLogin(e, "facebook_login"); }),
    On<EventAppleLogin>([](auto& e) { return SocialLogin(e, "apple_login"); }),
    On<EventPinefieldLogin>([](auto& e) { return SocialLogin(e, "pinefield_login"); }),
};

// A row here may still yield NOT_COUNTED, as dull levels do. This table is asked after the one
// without resources, so an event with a row in both would go without its resources.
EventTable<std::string> WITH_RESOURCES{
    On<EventM3LevelFinished>(M3LevelEvent),
    On<EventM3CorrectReward>(M3LevelEvent),
    On<EventM3BonusLevelReward>(M3LevelEvent),
    On<EventTookOnLevelBurningBooster>("booster/burning_on_level/"),
    On<EventGvntAction>([](auto& e) { return UnlessExcepted(e, e.action_name); }),
    On<EventGvntInitialCurrencyClaimed>([](auto& e) { return UnlessExcepted(e, "earn_" + e.currency_name); }),
    On<EventMysteryBoxOpen>([](auto& e) { return "mystery_box_open/" + ShortAlias(e.proto_id); }),
    On<EventCollectedCollection>(
        [](auto& e) { return InCollection("collection_reward", e.group_id, e.index_in_group); }),
    On<EventCollectedCollectionsGroup>(
        [](auto& e) { return "/collections/collection_group_reward/" + ShortAlias(e.group_id); }),
    On<EventCollectionReplaceCards>("/collections/get_cards"),
    On<EventCollectionJokerTokensToJokers>("/collections/replace_joker_tokens"),
    On<EventCollectionReplaceDuplicates>("/collections/duplicate_cards"),
    On<EventCollectionsJokerExchange>("/collections/use_parcel"),
};

// The rows at the end that give NOT_COUNTED are needed: without them those events would go on to a
// common path or `Misc`.
EventTable<std::string> WITHOUT_RESOURCES{
    // Levels, windows and messages
    On<EventM3PlaytestStarted>(PlaytestStart),
    On<EventM3LevelStartFrom>(
        [](auto& e) { return e.from_prev_level ? "/level/start_from/prev_level" : "/level/start_from/meta"; }),
    On<EventUIM3FailedBubble>(FailedBubble),
    On<EventTutorial>(TutorialStep),
    On<EventUIOpen>([](auto& e) { return "/window_open/" + e.ui_name + ABGroup(e.ab_group_index); }),
    On<EventButtonPressed>([](auto& e) { return "/button_pressed/" + e.button_name + ABGroup(e.ab_group_index); }),
    On<EventMailAnalytics>([](auto& e) { return "/mail/" + e.identifier + "/" + e.action; }),
    On<EventFeedbackSurveyInteraction>(Survey),
    On<EventOpenChristmasSaleUI>("/christmas_sale/open"),
    On<EventOpenChristmasSaleUIPerUser>("/christmas_sale/open_per_user"),
    On<EventTapGetInChristmasSaleUI>("/christmas_sale/tap_get"),
    On<EventLocalNotificationSent>([](auto& e) { return Notification(e, "sent"); }),
    On<EventLocalNotificationClicked>([](auto& e) { return Notification(e, "clicked"); }),
    On<EventLocalNotificationLured>([](auto& e) { return Notification(e, "lured"); }),
    On<EventIOSNotificationRequestResult>(NotificationRequest),

    // Clubs, friends and collections
    On<EventJoinClub>("/club/join"),
    On<EventJoinClubFunnel>(JoinClubFunnel),
    On<EventRequestLives>("/club/request_lives"),
    On<EventSendGift>("/club/send_gift"),
    On<EventFriendSendGift>("/friend/send_gift"),
    On<EventFriendSendInvite>("/friend/send_invite"),
    On<EventFriendAcceptInvite>("/friend/accept_invite"),
    On<EventCollectionsSteps>(CollectionsStep),
    On<EventCollectionOpen>([](auto& e) { return InCollection("collection_open", e.group_id, e.index_in_group); }),
    On<EventCollectionComplete>(
        [](auto& e) { return InCollection("collection_complete", e.group_id, e.index_in_group); }),
    On<EventCollectionGroupComplete>(
        [](auto& e) { return "/collections/collection_group_complete/" + ShortAlias(e.group_id); }),

    // For developers
    On<EventDiagnosticMessage>([](auto& e) { return "/diagnostics/" + e.message; }),
    On<EventSofaDebug>([](auto& e) { return "/debug/sofa/" + e.name; }),
    On<EventTweakerClick>([](auto& e) { return "/debug/tweaker/" + e.name; }),
    On<EventAnalyticsResourceError>([](auto& e) { return "/debug/analytic_resource_error/" + e.type; }),
    On<EventTweakerReward>("/misc/tweaker_reward"),

    // Too many to count
    On<EventMergeField>(NOT_COUNTED),
    On<EventMahjongFieldMakeTurn>(NOT_COUNTED),
    On<EventIncLevelSequenceIndex>(NOT_COUNTED),
};

}  // namespace

// The tables are filled during static initialization, whose order between source files isn't
// fixed, so rows are to be added only after it.
void LinePath::Add(std::initializer_list<EventTable<std::string>::Row> rows, bool with_resources) {
  (with_resources ? WITH_RESOURCES : WITHOUT_RESOURCES).Add(rows);
}

LinePath LinePath::Of(const AnalyticsEvent& event) {
  if (auto line = BY_OUTCOME.Find(event)) return std::move(*line);
  if (auto path = WITHOUT_RESOURCES.Find(event)) return {std::move(*path), false};
  if (auto path = WITH_RESOURCES.Find(event)) return {std::move(*path), true};
  if (auto path = EventPaths::Find(event)) return {std::move(*path), true};
  // An event type that nothing above knows ends here, so a new one gets a path even before it has
  // a row.
  return {EventPaths::Misc(event), true};
}

}  // namespace game
