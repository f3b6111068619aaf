// G is the root of the running game: it owns every service and every gameplay manager, and everything reaches its
// collaborators through it. This header only names them, so including it costs nothing; include what you use.
//
// The services live as long as the program. The base gameplay entities exist from the connecting state on, the meta
// gameplay entities from the loading state on; a restart builds both groups anew, so a manager is never kept by
// pointer. What is not there yet is empty.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "core/owned.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "engine/scene/object.h"
#include "records/net/states_enums.h"

namespace game {

class ABTestAudienceTagging;
class ABTesting;
class ABTestingRemoteSwitchEnvironment;
class AbsenceRewards;
class AccountDeletingManager;
class AccountTransferCodes;
class AdImpressionLog;
class AnnouncementsManager;
class AppleSignIn;
class AppsFlyerBridge;
class BattlePassHub;
class BattlePassProgressTracker;
class Billing;
class BoostersRegenerator;
class CharacterFacts;
class CharacterStateManager;
class ClientStateMigrations;
class ClubGiftsManager;
class ClubsHub;
class CollectionsManager;
class CombinedAnalytics;
class CompetitiveActivitiesLimiter;
class ConditionalRewards;
class Configs;
class ContextualTutorials;
class CutsceneDecorManager;
class DLCDependencies;
class DailyQuestSystem;
class DailyRewards;
class DeeplinkRetriever;
class DerbyHub;
class DevToDevAnalytics;
class EquipmentManager;
class ExtFilesSkipMismatchingCompression;
class FacebookIdsMapping;
class FacebookLoginReward;
class FacebookNetwork;
class FeatureList;
class FeedbackSurveyScheduler;
class FestivalZoneRegistry;
class FrameTimeStatsReporting;
class GameData;
class GameLoop;
class GameModeIdle;
class GameScriptTaskManager;
class GeoInfoRequestPKIT;
class GlobalQuestSystem;
class GvntBurningProgressTracker;
class GvntHub;
class GvntProgressTracker;
class GvntSpecialProgressTracker;
class ICCPAManager;
class IFeedbackSurvey;
class IQuestsRegistry;
class IRemoteSwitch;
class ITechSupport;
class InGameEvents;
class InHouseAnalyticsReporter;
class InfinityStock;
class Inventory;
class InventoryPaidStockPair;
class ItemsAcquisitionHistory;
class LettersManager;
class LevelSequenceManager;
class Limiter;
class Limits;
class LoadingScreenHintsManager;
class LoadingTasksManager;
class LocationObjectManager;
class M3Assistant;
class M3LevelTestingSystem;
class M3VFXSimplification;
class MahjongLevelSequenceManager;
class MainThreadDispatcher;
class Manufactory;
class MergeFieldsManager;
class MesaManager;
class NStatsAnalyticsReporter;
class NStatsEventWriterLive;
class News;
class NotificationsManager;
class OfferwallRewardsStorage;
class PKITBridge;
class PKITShowcaseDelegate;
class PaymentsHistory;
class Pendings;
class PerfStats;
class Pets;
class PinefieldSignIn;
class PlayerAvatarSprites;
class PlayerLifetimeTracker;
class PlayerLifetimeTrackerInfo;
class PlayerProfile;
class PushAPI;
class QuestSystem;
class RainbowRushHub;
class RateGameReminder;
class RegattaHub;
class RemoteOffersBridge;
class ResourcesLogReporter;
class RewardedAdsDebugInfo;
class RewardedAdsProvider;
class RewardedOfferwallProvider;
class RiverRumbleHub;
class ServerAPI;
class SessionsCounter;
class SideActivities;
class Socnet;
class SocnetImagesCache;
class SpecialOfferReminder;
class SpecialOffersManager;
class SpriteAtlasLateBindingFilterBasedOnLockedRooms;
class StockRegenerator;
class Story;
class StoryItemsCollection;
class StoryManager;
class StoryPicker;
class TechSupportMetadata;
class TemporaryBoosters;
class TmntHub;
class Tutorial;
class UAInfoProvider;
class UAPromoCodeManager;
class UIAttention;
class UIM3;
class UpdateOfferHub;
class UserRFM;
class UserSettings;
class WallClock;
class WinStreakHub;
class WorldSceneContext;
enum class SignInStatus : std::int32_t;
struct AddIdentityResult;

class G : public Component {
 public:
  struct GameStopTime {  // of the last pause or quit; kept in the save
    std::uint32_t value = 0;
  };

  inline static G* self = nullptr;
  inline static bool mock = false;  // no splash window
  inline static bool ext_files_synced = false;
  inline static std::uint32_t time_stamp_cached = 0;

  // GetTimeStamp is the game time in whole seconds; it is the same for all readers within a frame.
  static std::uint32_t GetTimeStamp() { return time_stamp_cached; }
  static std::uint32_t time_stamp() { return time_stamp_cached; }
  static float GetEngineTime();  // the engine's game time in seconds
  static float time_scale();
  static void SetTimeScale(float scale);
  static bool InGame() { return self != nullptr; }  // tools show things without a game

  // Saving and leaving; see app/root.h for what they do.
  virtual Task<bool> SaveStateAsync() = 0;  // whether the state reached the file and the servers
  virtual void SaveStateLocal() = 0;
  virtual void RestartGame() = 0;
  virtual void UserInitiatedQuit() = 0;
  virtual void FatalStop() = 0;
  virtual void LoadConfigs() = 0;
  virtual std::uint32_t GetRegStamp() const = 0;
  virtual std::string GetRegVersion() const = 0;
  virtual Task<void> SendM3ReplayToServer(UIM3& ui, bool is_win) = 0;

  // Accounts. `on_continue` runs when the identity is the player's own and the game goes on as it is.
  virtual Task<AddIdentityResult> CheckIdentityConflict(EnumClientIdentity id_type, std::string id_val,
                                                        std::function<void()> on_continue) = 0;
  virtual bool FacebookIsConnected() const = 0;
  virtual void FacebookLogin(std::function<void(SignInStatus)> done) = 0;
  virtual void FacebookLogout() = 0;

  virtual bool IsInLocation() const = 0;
  virtual bool IsInTheatre() const = 0;

  // Each of these is defined in the room of what it answers.
  static EquipmentManager& GetEquipment(Configs& configs);  // also without a game
  QuestSystem* quests() const;                              // of the main story
  StoryManager* story_manager() const;                      // the same
  IQuestsRegistry* all_quests() const;                      // of every story
  FacebookNetwork* facebook() const;

  bool fatal_stop = false;
  bool application_pause = false;
  std::uint32_t game_start_time = 0;
  bool update_client_window_shown = false;
  bool server_under_maintenance_shown = false;

  // Services
  Owned<Configs> conf;
  Owned<MainThreadDispatcher> main_thread_dispatcher;
  Owned<GeoInfoRequestPKIT> geo_request;
  Owned<WallClock> clock;
  Owned<ExtFilesSkipMismatchingCompression> ext_files_filter;
  Owned<GameData> game_data;
  Owned<GameLoop> game_loop;
  Owned<DLCDependencies> dlc_dependencies;
  Owned<PKITBridge> pkit;
  Owned<ITechSupport> tech_support;
  Owned<TechSupportMetadata> tech_support_metadata;
  Owned<PlayerLifetimeTrackerInfo> lifetime_info;
  Owned<PlayerLifetimeTracker> lifetime;
  Owned<FrameTimeStatsReporting> frame_time_stats;
  Owned<ABTestingRemoteSwitchEnvironment> ab_testing_env;
  Owned<ABTesting> ab_testing;
  Owned<ABTestAudienceTagging> ab_audience_tagging;
  Owned<IRemoteSwitch> remote_switch;
  Owned<Limits> limits;
  Owned<ServerAPI> server_api;
  Owned<GameScriptTaskManager> script_tasks;
  Owned<GameScriptTaskManager> loader_tasks;
  Owned<PaymentsHistory> billing_history;
  Owned<UserRFM> billing_user_stats;
  Owned<PKITShowcaseDelegate> pkit_showcase;
  Owned<AccountDeletingManager> account_deleting;
  Owned<PushAPI> push_api;
  Ref<PerfStats> perf_stats;  // a component of the root's object

  // Base gameplay entities
  Owned<ClientStateMigrations> client_state_migration;
  Owned<InGameEvents> in_game_events;
  Owned<Tutorial> tutorial;
  Owned<UserSettings> user_settings;
  Owned<InfinityStock> infinity_stock;
  Owned<Inventory> player_inventory;
  Owned<TemporaryBoosters> temporary_boosters;
  Owned<M3LevelTestingSystem> m3_level_testing_system;
  Owned<EquipmentManager> equipment_manager;
  Owned<LevelSequenceManager> m3_levels;
  Owned<M3Assistant> m3_assistant;
  Owned<News> news;
  Owned<Pendings> pendings;
  Owned<LoadingTasksManager> loader;
  Owned<LocationObjectManager> location_objects;
  Owned<CharacterStateManager> character_states;
  Owned<CutsceneDecorManager> cutscene_decor_states;
  Owned<WorldSceneContext> location_context;
  Owned<LoadingScreenHintsManager> loading_hints;
  Owned<Manufactory> manufactory;
  Owned<Pets> pets;
  Owned<CharacterFacts> character_facts;
  Owned<DailyRewards> daily_rewards;
  Owned<M3VFXSimplification> m3_vfx_simplification;
  Owned<SpriteAtlasLateBindingFilterBasedOnLockedRooms> story_based_atlas_filter;

  // Meta gameplay entities
  Owned<FeatureList> feature_list;
  Owned<Billing> billing;
  Owned<AccountTransferCodes> account_transfer_codes;
  Owned<StockRegenerator> player_lives;
  Owned<BoostersRegenerator> booster_lives;
  Owned<CompetitiveActivitiesLimiter> competitive_activities_starting_limiter;
  Ref<GameModeIdle> idle_mode;  // a component of the root's object
  Owned<UIAttention> ui_attention;
  Owned<StoryPicker> story_picker;
  Owned<GlobalQuestSystem> global_quests;
  Owned<DailyQuestSystem> daily_quests;
  Owned<ICCPAManager> ccpa;
  Owned<Socnet> socnet;
  Owned<PinefieldSignIn> pinefield_sign_in;
  Owned<AppleSignIn> apple_sign_in;
  Owned<NStatsEventWriterLive> nstats_lifecycle;
  Owned<NStatsAnalyticsReporter> nstats;
  Owned<InHouseAnalyticsReporter> in_house_analytics;
  Owned<ResourcesLogReporter> resource_log;
  Owned<AppsFlyerBridge> af;
  Owned<DevToDevAnalytics> devtodev;
  Owned<CombinedAnalytics> analytics;
  Owned<InventoryPaidStockPair> paid_coins;
  Owned<ItemsAcquisitionHistory> items_history;
  Owned<SocnetImagesCache> socnet_images;
  Owned<PlayerAvatarSprites> player_avatars;
  Owned<UAInfoProvider> ua_info;
  Owned<ConditionalRewards> conditional_rewards;
  Owned<UAPromoCodeManager> promo_codes;
  Owned<DeeplinkRetriever> deeplink_retriever;
  Owned<AnnouncementsManager> annoucements;
  Owned<PlayerProfile> player_profile;
  Owned<Limiter> uis_showing_limiter;
  Owned<SpecialOfferReminder> special_offer_reminder;
  Owned<SpecialOffersManager> special_offers;
  Owned<RewardedAdsProvider> rewarded_ads;
  Owned<RewardedAdsDebugInfo> ads_debug_info;
  Owned<RewardedOfferwallProvider> offerwall_ads;
  Owned<OfferwallRewardsStorage> offerwall_rewards;
  Owned<FacebookIdsMapping> facebook_ids;
  Owned<ClubsHub> clubs_hub;
  Owned<LettersManager> letters_manager;
  Owned<GvntProgressTracker> gvnt_progress;
  Owned<GvntSpecialProgressTracker> gvnt_special_progress;
  Owned<GvntBurningProgressTracker> gvnt_burning_progress;
  Owned<MergeFieldsManager> merge_fields_manager;
  Owned<MahjongLevelSequenceManager> mahjong_level_sequence_manager;
  Owned<GvntHub> gvnt_hub;
  Owned<BattlePassProgressTracker> battle_pass_progress;
  Owned<BattlePassHub> battle_pass_hub;
  Owned<UpdateOfferHub> update_offer_hub;
  Owned<DerbyHub> derby_hub;
  Owned<TmntHub> tmnt_hub;
  Owned<RainbowRushHub> rainbow_rush_hub;
  Owned<RiverRumbleHub> river_rumble_hub;
  Owned<RegattaHub> regatta_hub;
  Owned<WinStreakHub> win_streak_hub;
  Owned<CollectionsManager> collections;
  Owned<MesaManager> mesa_manager;
  Owned<AdImpressionLog> ads_impression_log;
  Owned<ClubGiftsManager> club_gifts_manager;
  Owned<AbsenceRewards> absence_rewards;
  Owned<NotificationsManager> notifications;
  Owned<FacebookLoginReward> facebook_login_reward;
  Owned<RateGameReminder> rate_game_reminder;
  std::optional<GameStopTime> game_stop_time;
  Owned<SessionsCounter> daily_sessions_counter;
  Owned<IFeedbackSurvey> survey;
  Owned<FeedbackSurveyScheduler> survey_schedule;
  Owned<ContextualTutorials> contextual_tutorial;
  Owned<FestivalZoneRegistry> festival_zones;
  Owned<RemoteOffersBridge> remote_offers;
  Owned<SideActivities> side_activities;

  // Loaded state
  Story* main_story = nullptr;  // the story picker owns it
  Owned<StoryItemsCollection> story_collection;
};

}  // namespace game
