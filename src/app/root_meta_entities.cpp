/*
 * Makes and takes down the managers for play beyond the base entities: stories, sign-ins, offers,
 * clubs, live events and reminders. InitMetaGameplayEntities runs the creating steps in an order
 * where later ones dereference what earlier ones and the base setup have made. The side activities
 * are listed after that, then asked for their surveys, and the launching link is handled at the
 * end. DestroyMetaGameplayEntities ends callbacks first and drops several dependents before what
 * they refer to. A flag keeps it from running on entities that were not made.
 */
#include "account/deletion/account_deleting_manager.h"
#include "account/player_avatar_sprites.h"
#include "account/profile/player_profile.h"
#include "account/rating/rate_game_reminder.h"
#include "account/sign_in/sign_in.h"
#include "account/social/facebook_login_reward.h"
#include "account/social/facebook_network_mock.h"
#include "account/social/socnet.h"
#include "account/social/socnet_ids_mapping.h"
#include "account/social/socnet_images_cache.h"
#include "account/transfer/account_transfer_codes.h"
#include "analytics/ab_testing.h"
#include "analytics/channels/appsflyer_bridge.h"
#include "app/make.h"
#include "app/root.h"
#include "clubs/club_gifts_manager.h"
#include "clubs/clubs_hub.h"
#include "common/feature_list.h"
#include "common/l.h"
#include "common/partnership_features.h"
#include "common/settings.h"
#include "common/side_activities.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "competitions/win_streak/win_streak_hub.h"
#include "core/log.h"
#include "engine/device/program.h"
#include "engine/scene/scene_object.h"
#include "events/gvnt_hub.h"
#include "events/mahjong/mahjong_level_sequence_manager.h"
#include "events/merge/merge_fields_manager.h"
#include "events/progress/gvnt_burning_progress.h"
#include "events/progress/gvnt_special_progress.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/flow/level_testing_system.h"
#include "minievents/mesa_manager.h"
#include "minievents/mesa_scheduler.h"
#include "progression/collections/collections_manager.h"
#include "progression/daily_quests/daily_quest_system.h"
#include "progression/global_quests/global_quest_system.h"
#include "progression/global_quests/task_generator.h"
#include "progression/inventory/inventory_hooks.h"
#include "progression/inventory/limits.h"
#include "progression/inventory/stock_regenerators.h"
#include "progression/mail/letters_manager.h"
#include "progression/mail/promo_code_manager.h"
#include "progression/rewards/absence_rewards.h"
#include "progression/rewards/conditional_rewards.h"
#include "records/events/base.h"
#include "records/events/rewards_enums.h"
#include "records/match3/rules.h"
#include "records/progression/rewards.h"
#include "records/progression/stories.h"
#include "records/settings/attention.h"
#include "records/settings/services.h"
#include "save/configs.h"
#include "save/game_data.h"
#include "save/settings_of.h"
#include "services/announcements/announcements_manager.h"
#include "services/deeplinks/deeplink_retriever.h"
#include "services/notifications/notifications_manager.h"
#include "services/notifications/notifications_utility.h"
#include "services/publisher/ccpa.h"
#include "services/publisher/pkit_bridge.h"
#include "services/surveys/feedback_survey_scheduler.h"
#include "shop/ads/rewarded_ads_util.h"
#include "shop/ads/rewards/ads_video_chest_reward.h"
#include "shop/billing/billing.h"
#include "shop/billing/billing_game_callbacks.h"
#include "shop/offers.h"
#include "shop/offers/core/special_offer_reminder.h"
#include "shop/offers/remote/remote_offers_bridge.h"
#include "shop/offers/update/update_offer_hub.h"
#include "tutorials/contextual_tutorials.h"
#include "ui/sound/sound.h"
#include "ui/windows/ui_attention.h"
#include "world/festival/festival_zone_registry.h"
#include "world/idle/activities/competitive_activities_limiter.h"
#include "world/idle/activities/limiter.h"
#include "world/idle/game_mode_idle.h"
#include "world/quests/quest.h"
#include "world/scene/world_scene_context.h"
#include "world/story/story.h"
#include "world/story/story_manager.h"
#include "world/story/story_picker.h"
#include "world/wardrobe/equipment_manager.h"

namespace game {
namespace {

// One week, 604800 seconds; CreateReminders passes it to the log of ad impressions.
constexpr std::uint32_t ADS_LOG_SECONDS = 7 * 24 * 60 * 60;
constexpr int MAX_UI_OPENS_PER_HUD_OPEN = 1;
// CreateRules gives this cap to the limiter, and AfterGameLoaded later switches the limiter on or
// off by a feature flag.
constexpr int MAX_COMPETITIVE_ACTIVITIES_STARTS_PER_SESSION = 1;

}  // namespace

// InitMetaGameplayEntities makes what is needed from loading on. Later managers use earlier ones.
void Root::InitMetaGameplayEntities() {
  // Comes first because the steps below use its results: the stories need idle_mode, and the
  // mini-events need ui_attention.
  CreateRules();
  CreateStoriesAndQuests();
  CreateSignIns();
  CreateProfile();
  CreateOffersAndAds();
  CreateClubsAndMail();
  CreateLiveEvents();
  CreateCompetitions();
  CreateMiniEvents();
  idle_mode->Init();
  // ui_attention has existed since CreateRules, so others could take a reference to it. Its
  // callback reads idle_mode->cycle, hence the place after idle_mode->Init().
  ui_attention->Init(SettingsOf<ConfGameActivitiesSettings>(*conf, "@global/game_activities_settings"),
                     [this] { return idle_mode->cycle; });
  CreateReminders();
  Make(festival_zones, *conf, idle_mode->camera_control, *player_inventory,
       std::vector{std::uint32_t(EnumLocation::mansion)});
  Make(remote_offers, *http, special_offers->plan.remote_offer);
  // The list has to be complete before AskSideActivities walks through its entries.
  ListSideActivities();
  AskSideActivities();
  Make(deeplink_retriever, *af);  // runs the link that has launched the game, maybe into a side activity
  // Set at the very end, so DestroyMetaGameplayEntities skips its work unless all the steps above
  // have run.
  meta_gameplay_entities_inited = true;
}

// CreateRules makes the managers that levels and lives go by.
void Root::CreateRules() {
  // The tester role and the test group are asked for by callback, so an answer reflects the moment
  // of the question and not of this setup.
  Make(
      feature_list, SettingsOf<ConfGlobalFeatureList>(*conf, "@global/feature_list"),
      [] { return PlayerProfile::QARoleGetCached() == EnumQAUserRole::QATester; },
      [this](std::uint32_t test) { return ab_testing->GetGroupFromConf(test); });
  // Subscribed before InitBilling, so that a result arriving during the call is not missed.
  on_billing_init = BillingGameCallbacks::OnInit.Subscribe([this](EnumBillingInitResult) { OnBillingInit(); });
  InitBilling();
  Make(account_transfer_codes, *server_api);
  QuestTask::InitActionMapping(conf->Get<ConfQuestTaskActions>("@quest/actions"));
  m3_level_testing_system->RefreshConfigs();
  const auto& rules = conf->Get<M3ConfRules>("@m3/rules");
  player_lives = std::make_unique<LivesRegenerator>(*player_inventory, rules.lives_regen_period_sec, rules.lives_max,
                                                    GetTimeStamp);
  Make(booster_lives, *conf, *player_inventory, GetTimeStamp);
  Make(competitive_activities_starting_limiter, MAX_COMPETITIVE_ACTIVITIES_STARTS_PER_SESSION);
  // GetOrAdd reuses a component that is already there. After a restart this is the same object as
  // before, which is why the teardown resets it instead of dropping it.
  idle_mode = &Owner().GetOrAdd<GameModeIdle>();
  Make(ui_attention);
  // The limits object is older than this method, as the base setup has already handed it out; only
  // its config arrives here.
  limits->Init(conf->Get<ConfLimits>("@limits"));
}

void Root::CreateStoriesAndQuests() {
  Make(story_picker, *conf, Configs::ID("@story/picker"), *ab_testing);
  // The callback goes to CreateStoryInstance, which passes idle_mode on to each story, so
  // CreateRules must have run.
  story_picker->CreateStories([this](const ProtoStory& proto) { return CreateStoryInstance(proto); });
  // The generator dereferences global_quests, the very member this Make is filling, and reads
  // gvnt_hub, which CreateLiveEvents makes later. Both are looked up when the lambda is called, so
  // it must not be called before Make has returned.
  Make(global_quests, *in_game_events, *conf, GetTimeStamp, [this](const ConfGlobalQuestTaskPool& pool) {
    return GlobalQuestTaskGenerator::Create(pool, *conf, *global_quests, gvnt_hub.Get());
  });
  Make(daily_quests, CreateGateway<DailyQuestsAPI>(),
       SettingsOf<ConfDailyQuestNewbieQuest>(*conf, "@daily_quests/newbie_quest"), game_data->PLAYER_ID(), *conf);
  DailyQuestGlue::Init();
}

void Root::CreateSignIns() {
  ccpa = CCPAUtils::Create();
  Make(socnet);
  // Subscribed before socnet->Init(), so logins reported during Init reach OnSocnetEvent.
  meta_handlers.push_back(
      socnet->OnLoginEvent.Subscribe([this](auto& network, LoginEvent event) { OnSocnetEvent(network, event); }));
  socnet->Init();
  FacebookNetworkMock::InitMock();
  pinefield_sign_in = PinefieldSignInUtil::Configure();
  apple_sign_in = AppleSignInUtil::Configure();
  // Hands over a plain pointer, so the sign-in must be configured first. Its Init follows only in
  // CreateReminders.
  account_deleting->SetAppleSignIn(apple_sign_in.Get());
  pkit->ProvideGDPRSettings(SettingsOf<ConfGDPRSettings>(*conf, "@global/gdpr"));
}

// CreateProfile makes the player's profile, and what tells the statistics and the support about the player.
void Root::CreateProfile() {
  CreateReporters();
  Make(paid_coins);
  // The hooks join the inventory by reference, and before LoadState has it read the save.
  player_inventory->AddHook(*paid_coins);
  Make(items_history, *player_inventory, GetTimeStamp, *conf);
  player_inventory->AddHook(*items_history);
  ConnectAnalytics();
  Make(socnet_images);
  Make(player_avatars);
  CreateAttribution();
  Make(conditional_rewards, *conf, billing.Get(), *player_inventory);
  // What links have brought in this run outlives a restart: nobody follows them again.
  const auto codes_of_links = promo_codes ? promo_codes->Unanswered() : std::vector<std::string>();
  // Make replaces the manager, so the unanswered codes had to be copied out before this line. On
  // the first run there is no manager and the list is empty.
  Make(promo_codes, std::make_unique<UAPromoCodeAPIServer>(*server_api), GetTimeStamp);
  // Added before the codes are processed again, so that a code redeemed in the loop below is saved
  // as well.
  promo_codes->OnRedeemed.Add([this] { SaveStateLocal(); });
  for (const std::string& code : codes_of_links) promo_codes->ProcessPromocode(code);
  // Made once and kept over restarts, unlike the members around it, which get a new object each
  // time.
  if (!annoucements) Make(annoucements);
  Make(player_profile);
  player_profile->Init(*socnet, *server_api);
}

void Root::CreateOffersAndAds() {
  Make(uis_showing_limiter, MAX_UI_OPENS_PER_HUD_OPEN);
  Make(special_offer_reminder);
  Make(special_offers, SettingsOf<ConfSpecialOffersPlan>(*conf, "@marketing/offer/plan"));
  // One call yields all four parts, and the root takes them over by move. ads is not to be read
  // afterwards.
  RewardedAdsUtil::Config ads = RewardedAdsUtil::ConfigureRewardedAds();
  rewarded_ads = std::move(ads.rewarded_ads);
  ads_debug_info = std::move(ads.debug_info);
  offerwall_ads = std::move(ads.offerwall);
  offerwall_rewards = std::move(ads.offerwall_rewards);
}

void Root::CreateClubsAndMail() {
  Make(facebook_ids, *server_api);
  Make(clubs_hub, *conf, *server_api, GetEngineTime, Settings::USE_SERVER);
  // This handler is not kept in meta_handlers, as it sits on the hub's own api and goes when the
  // hub is dropped.
  clubs_hub->api.OnError().Add([this](IRpc& call) { OnServerError(call); });
  meta_handlers.push_back(
      clubs_hub->gifts.OnReceived.Subscribe([this](std::int32_t amount) { TrackReceivedGifts(amount); }));
  // Needs the invites of the hub made above and the promo codes from CreateProfile, besides news
  // and pendings from the base setup.
  Make(letters_manager, *news, *pendings, *conf, clubs_hub->invites, *promo_codes);
}

void Root::CreateLiveEvents() {
  // The special and burning progress are both built on gvnt_progress, so it is made before them.
  Make(gvnt_progress, *conf, *player_inventory);
  Make(gvnt_special_progress, *conf, *gvnt_progress);
  Make(gvnt_burning_progress, *conf, *gvnt_progress);
  Make(merge_fields_manager, *conf, *player_inventory);
  Make(mahjong_level_sequence_manager, *conf);
  CreateGvntHub();
  Make(update_offer_hub, CreateGateway<UpdateOfferServerAPI>());
}

void Root::CreateMiniEvents() {
  // Uses tmnt_hub, so CreateCompetitions has to run before this step. The scheduler takes
  // ownership of a production and a demo source, both built in any case.
  Make(mesa_manager, *conf, SettingsOf<ConfMesaList>(*conf, "@mesa/all"), *tmnt_hub, *m3_levels, *player_inventory,
       std::make_unique<MesaScheduler>(std::make_unique<MesaSchedulerProd>(
                                           std::make_unique<MesaAPI>(*server_api, GetEngineTime, Settings::USE_SERVER)),
                                       std::make_unique<MesaSchedulerDemo>(GetTimeStamp), dlc_dependencies.Get(),
                                       GetTimeStamp, *conf, *player_inventory, *ui_attention),
       GetTimeStamp, *ab_testing);
  // Both subscriptions end when meta_handlers is cleared. In the teardown that happens before
  // mesa_manager->Dispose(), so disposing does not call OnMesaFinished on the root.
  meta_handlers.push_back(mesa_manager->OnMesaFinished.Subscribe([this](MesaBase& mesa) { OnMesaFinished(mesa); }));
  meta_handlers.push_back(mesa_manager->OnMesaStarted.Subscribe(
      [this](MesaBase& mesa, bool is_restart) { OnMesaStarted(mesa, is_restart); }));
}

// CreateReminders makes what turns to the player by itself: notifications, surveys, rewards for days away.
void Root::CreateReminders() {
  Make(ads_impression_log, ADS_LOG_SECONDS, GetTimeStamp);
  // Dereferences a member of idle_mode, which must therefore hold its chest reward by now.
  ads_impression_log->RegisterComboInfo(std::make_unique<AdComboProgressiveReward>(*idle_mode->ads_video_chest_reward));
  Make(club_gifts_manager, *clubs_hub, GetTimeStamp);
  // The level comes by callback, since the story that names the levels is picked only in
  // LoadState.
  Make(
      absence_rewards, *conf, SettingsOf<ConfAbsenceRewards>(*conf, "@rewards/absence_rewards"), *player_inventory,
      [this] { return m3_levels->GetCurrentLevelNumber(); }, GetTimeStamp,
      [](const std::string& text) { Log::ErrorRemote(text).Forget(); });
  meta_handlers.push_back(OnLowMemory.Subscribe([this] { OnMetaGameLowMemory(); }));
  apple_sign_in->Init();
  pinefield_sign_in->Init();
  facebook_login_reward =
      FacebookLoginReward::Create(SettingsOf<ConfFacebookLoginReward>(*conf, "@rewards/facebook_login_reward"),
                                  *m3_levels, *limits, *player_inventory, GetTimeStamp, OnFacebookLoginRewardClaimed);
  rate_game_reminder = RateGameReminder::Create(SettingsOf<ConfRateGameReminder>(*conf, "@rate_game_reminder"),
                                                *m3_levels, *limits, GetTimeStamp);
  // Gives the optional a value before the load. GameStopTimePart then has something to fill, and
  // LoadLocalData something to read.
  game_stop_time = GameStopTime{};
  Make(daily_sessions_counter, EnumTimeUnit::Day, *limits, GetTimeStamp);
  survey = std::make_unique<FeedbackSurveyGoogleForms>(*conf, L::language);
  Make(contextual_tutorial, *tutorial, SettingsOf<ConfContextualTutorials>(*conf, "@tutorial/contextual"));
}

// What reminds of features, or asks about them, is made of their answers.
void Root::AskSideActivities() {
  notifications = NotificationsUtility::ConfigureNotifications();
  // The list of features starts empty and is filled from the side activities below.
  SurveyContext context{*limits, *gvnt_hub, {}, [this] { return remote_switch.Get(); }, GetTimeStamp};
  // Activities without a survey are left out: of three entries where one has none, two reach the
  // context.
  for (const auto& activity : side_activities->Entries())
    if (activity->survey) context.of_features.push_back(activity->survey);
  Make(survey_schedule, *conf, context);
}

// Two kinds of reset appear below. An arrow calls the object's own method and keeps the object, as
// with idle_mode; a dot drops the object and leaves the member null. Code that runs across a
// restart, such as CheckForChangeClub, relies on that null.
void Root::DestroyMetaGameplayEntities() {
  if (!meta_gameplay_entities_inited) return;
  side_activities.Reset();  // before those it lists
  // Cleared early, so that events raised while the managers go down no longer reach the root.
  meta_handlers.clear();
  notifications->Destroy();
  notifications.Reset();
  account_transfer_codes.Reset();
  idle_mode->Reset();
  billing->WithdrawOffers();
  special_offers->Destroy();
  rewarded_ads->Dispose();
  offerwall_ads->Dispose();
  Sound::FullMute(false);  // a video may have been running
  // The collection refers to the main story, so it goes before DisposeStories; the pointer below
  // is cleared for the same reason.
  story_collection.Reset();
  main_story = nullptr;
  story_picker->DisposeStories();
  global_quests->Destroy();
  // The stories were given a pointer to this context, so it is reset only after they are disposed
  // of.
  location_context->Reset();
  player_profile->Reset();
  deeplink_retriever.Reset();
  DestroyReporters();
  // The gifts manager is built on clubs_hub, so it is disposed of and dropped while the hub still
  // exists.
  club_gifts_manager->Dispose();
  club_gifts_manager.Reset();
  clubs_hub->api.Disconnect();
  // CheckForChangeClub tests this member after its wait and stops if it is null, so the hub has to
  // be dropped here and not merely disconnected.
  clubs_hub.Reset();
  tmnt_hub.Reset();
  win_streak_hub.Reset();
  collections.Reset();
  apple_sign_in->Dispose();
  pinefield_sign_in->Dispose();
  facebook_login_reward.Reset();
  absence_rewards.Reset();
  // Empties the optional. From here until the next CreateReminders, GameStopTimePart leaves the
  // number in the state untouched.
  game_stop_time.reset();
  daily_sessions_counter.Reset();
  rate_game_reminder.Reset();
  survey.Reset();
  survey_schedule.Reset();
  contextual_tutorial.Reset();
  // Dispose needs the object, so it comes before the drop.
  mesa_manager->Dispose();
  mesa_manager.Reset();
  DestroySideActivities();
  // Makes a further call return at once, until InitMetaGameplayEntities has run again.
  meta_gameplay_entities_inited = false;
}

}  // namespace game
