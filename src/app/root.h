// Root is the running game itself: the one object on which everything hangs. It builds the services in their order,
// builds and tears down the gameplay managers, advances the game every frame and decides when the player's state is
// written.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "app/self_saving.h"
#include "assets/asset_loading.h"
#include "common/events_system.h"
#include "common/g.h"
#include "common/settings.h"
#include "common/settled_items.h"
#include "core/time/profiling_timer.h"
#include "core/time/time_utils.h"
#include "engine/base/event.h"
#include "engine/online/http.h"
#include "net/content/dlc_dependencies.h"
#include "net/server_api.h"
#include "records/match3/sequences_enums.h"
#include "save/game_data.h"

namespace engine {
struct Touch;
}

namespace game {

class IMobileBackend;
class IUIExtraAssetDeps;
class M3GameSession;
class M3IConfRepo;
class MesaBase;
class Story;
class UIWindowBase;
enum class GameMode : std::int32_t;
class INetwork;
enum class LoginEvent : std::int32_t;
struct ConfAssetBundleRule;
struct InventoryEvent;
struct ItemAmount;
struct ProtoStory;
struct ResourceLogEntry;

// HttpOfRoot is destroyed after the services, which may have calls under way until they are gone.
struct HttpOfRoot {
  std::unique_ptr<Http> http = std::make_unique<Http>();
};

class Root final : private HttpOfRoot, public G {
 public:
  // The root of the running game
  static Root& Get() { return static_cast<Root&>(*G::self); }

  Root();
  ~Root() override;

  // The program's life: from one call of the scene to the next
  void OnCreated() override;
  void Update() override;
  void OnPause() override { Pause(true); }
  void OnResume() override { Pause(false); }
  void OnQuit() override;
  void UserInitiatedQuit() override;
  void FatalStop() override { fatal_stop = true; }

  // The game's life, as its states lead through it
  void LoadConfigs() override;
  static void LoadLanguage();
  static bool TryRunExtBot();  // whether a command waits for the test bot, which then plays
  void InitBaseGameplayEntities();
  void InitMetaGameplayEntities();
  void LoadState();
  void DestroyBaseGameplayEntities();
  void RestartGame() override;
  void ResetProgressAndRestart(bool preserve_identity);
  Task<void> SwitchToMode(GameMode mode);  // in the next frame

  // The game saves itself (app/self_saving.h). SaveStateLocal writes the file before it returns, for what somebody else
  // has just forgotten, such as the store a purchase. SaveStateAsync tells the servers at once, too, for the moments in
  // which players like to go on with another device. It is true if both have the state.
  Task<bool> SaveStateAsync() override;
  void SaveStateLocal() override;
  void SaveToDevice();  // gives the preferences what the features keep there
  void ShowLocalSaveIssueWarning(const GameData::SaveResult& result);

  // Answers of the servers
  void OnServerError(IRpc& call);
  bool NeedUpdateClient() const;  // this version must not go on
  void ResetShowNeedUpdateClient();
  Task<bool> CheckNeedUpdateClient();
  Task<void> CheckForChangeClub();
  Task<ServerAPI::SaveConflictResult> CheckSaveConflict();
  Task<bool> OfferRemovedGame();                                    // whether there is one
  static constexpr const char* REMOVED_ACCOUNT = "removed_ext_id";  // among the preferences: whose game that is
  Task<AddIdentityResult> CheckIdentityConflict(EnumClientIdentity id_type, std::string id_val,
                                                std::function<void()> on_continue) override;

  // Loading while the game runs
  void ConfigureAssetLoaders();
  void ResetAssetLoaders();
  static void UpdateCameraBoundsAccordingToDLCState();  // the player looks as far as there is something to see
  static void WarmupDLCFonts();

  // Answers for the features
  std::uint32_t GetRegStamp() const override;
  std::string GetRegVersion() const override;
  bool IsInLocation() const override;
  bool IsInTheatre() const override;
  static M3GameSession* GetActiveM3Session();
  bool HasCurrentQuestSystem() const { return GetCurrentQuestSystem() != nullptr; }
  QuestSystem* GetCurrentQuestSystem() const;
  bool FacebookIsConnected() const override;
  void FacebookLogin(std::function<void(SignInStatus)> done) override;
  void FacebookLogout() override;
  void FirebaseInit();  // once the player's consents are known
  Task<void> SendM3ReplayToServer(UIM3& ui, bool is_win) override;

  // Hooks for developers' builds; here nothing calls them.
  void DevTick() {}
  void CheckDevInput() {}
  static bool InputIsDevGesture() { return false; }
  static bool TrySwitchToForcedMode() { return false; }
  static Task<Root*> MakeMock();  // for previews of offers; there is none
  static bool TouchesAreFarEnough(const Touch& first, const Touch& second);

  bool is_started = false;  // from the end of Init until the game is left
  bool meta_gameplay_entities_inited = false;

 private:
  static constexpr std::uint32_t ONE_DAY = 86400;

  // The services, which live as long as the program: root.cpp
  void Init();
  void ConnectInterface();
  void AnswerLoadingFans();
  Task<void> PostForm(std::string url, std::string form);
  void CreateClock();
  void SyncClock();
  static std::uint32_t CalcTimeStamp();
  static void RefreshTimeStamp() { time_stamp_cached = CalcTimeStamp(); }
  void SetupPinefieldTechSupport();
  void CreateStatistics();
  void I18NCreate();
  void CreateServerClient();
  template <class Gateway>
  std::unique_ptr<Gateway> CreateGateway() {  // a feature's own; the root hears of its failures
    auto gateway = std::make_unique<Gateway>(*server_api, GetEngineTime, Settings::USE_SERVER);
    gateway->OnError().Add([this](IRpc& call) { OnServerError(call); });
    return gateway;
  }
  void UISetupTexturePreloading();
  void CreateBillingHistory();
  void InitBilling();
  void OnBillingInit();

  // Every frame: root_frame.cpp
  static void AndroidOnBack();
  bool IsStoryManaged() const;
  bool IsOnline() const { return server_api->HasActiveSession(); }
  bool Passed(TimeIntervalFlag& check) const;
  void CheckPendings();
  Task<void> DoCheckPendings();
  void CheckClubs();

  // The base gameplay entities and the saved state: root_entities.cpp
  void ApplyUserSettings();
  void RegisterPersistentStructures();
  template <class T>
  void AddPersistentStructure(T& part);
  void LoadLocalData();
  void PickStory();
  std::unique_ptr<Story> CreateStoryInstance(const ProtoStory& proto);
  void AfterGameLoaded();
  bool IsMainM3AudienceSource(EnumM3AudienceSource source) const;

  // The meta gameplay entities: root_meta_entities.cpp
  void CreateRules();
  void CreateStoriesAndQuests();
  void CreateSignIns();
  void CreateProfile();
  void CreateOffersAndAds();
  void CreateClubsAndMail();
  void CreateLiveEvents();
  void CreateMiniEvents();
  void CreateReminders();
  void DestroyMetaGameplayEntities();

  // Activities beside the story: root_side_activities.cpp, root_live_events.cpp
  void CreateGvntHub();
  void CreateCompetitions();
  void ListSideActivities();
  void AskSideActivities();
  void DestroySideActivities();

  // Saving and leaving: root_saving.cpp
  Task<bool> DoSaveStateAsync(int attempts_left);
  void Pause(bool pause);
  void GoToBackground();
  void ComeBack();
  void Reset();
  static void KillProcessTheHardWay();

  // Warnings of the servers and of the save: root_servers.cpp
  void SetNeedUpdateHint();
  std::int32_t GetNeedUpdateHint() const;
  void ResetNeedUpdateHint();
  void ShowNeedUpdateClient();
  static Task<void> SuggestUpdateSoft();
  void ShowMaintenanceWarning(const IRpc& call);
  void ShowPlayerRemovedWarning();
  Task<void> BeginAnewIfRemoved();
  void ShowPlayerBannedWarning();
  void ShowBlockingMessage(const std::string& message, const std::string& button, std::function<bool()> on_button,
                           bool show_button);
  void StandStill(UIWindowBase& window, std::function<void()> show_again);
  void ShowSaveOutOfReachWarning();  // the game stands still until the player tries again
  void ShowUnreadableSaveWarning();
  static void ContactAboutSave(const PersistError& error);

  // Answers for the loading of assets: root_content.cpp
  static Task<void> OnDLCSyncEvent(DLCDependencies::SyncEvent event, std::string file);
  static LocationObjectManager* GetLocationObjectManager() { return Get().location_objects.Get(); }
  static AssetLoading::BundleUsage AssetBundleUsageBasedOnLocation(const ConfAssetBundleRule& rule);
  static void AttributeAtlasUsageToLocation(const std::vector<std::uint32_t>& locations,
                                            const ConfAssetBundleRule& rule);
  static Task<void> MissingAssetBundleResolve(std::string asset_path, std::string bundle,
                                              std::function<void()> proceed);
  void MissingAssetBundleRemember(const std::string& asset_path, const std::string& bundle);
  static void MissingAssetBundleReport(const std::string& event, const std::string& bundle,
                                       const std::string& asset_path);
  void OnMetaGameLowMemory();
  void MetaGameTrimMemory();

  // Accounts, messages and gifts: root_services.cpp
  static Task<void> FinishFacebookLogin(std::function<void(SignInStatus)> done);
  void OnSocnetEvent(INetwork& network, LoginEvent event);
  static void OnFacebookLoginRewardClaimed(const SettledItems& items);
  void OnFirebaseChecked(const std::string& missing);
  void FirebaseMessagingInit();
  void OnFirebaseDeviceTokenReceived(const std::string& token);
  static void OnFirebaseMessageReceived(const std::string&) {}  // the system shows it
  void UseRemoteSwitch(std::unique_ptr<IRemoteSwitch> remote);
  static void LogErrorRemoteWithStack(const std::string& message);
  void HandleBoosters(const EventsSystem<InventoryEvent>::Payload& event);
  void GrantNewsletterReward(const std::vector<ItemAmount>& items);
  void TrackReceivedGifts(std::int32_t amount);
  void OnMesaStarted(MesaBase& mesa, bool is_restart);
  void OnMesaFinished(MesaBase& mesa);

  // The statistics: root_analytics.cpp
  void CreateReporters();
  void ConnectAnalytics();
  void CreateAttribution();
  void DestroyReporters();
  void ProvideMetrics();
  void SetupM3AudienceTagging();
  std::int64_t BalanceOf(std::uint32_t item_id) const;
  void TrackResourceFlowInHouse(const ResourceLogEntry& entry);

  // The servers are asked again after so many real seconds.
  TimeIntervalFlag last_club_mail_check{30}, last_club_msgs_check{15}, last_club_check{30}, change_club_check{43200};
  TimeIntervalFlag last_pendings_check{40};
  SelfSaving self_saving{*this};

  bool base_gameplay_entities_inited = false;
  Ref<UIWindowBase> stop_notice;  // it says why the game stands still
  std::unique_ptr<M3IConfRepo> m3_confs;
  std::unique_ptr<IUIExtraAssetDeps> ui_atlas_deps;
  Subscription on_billing_init;
  IMobileBackend* firebase = nullptr;  // once it can be used
  bool firebase_messaging_init_completed = false;
  std::string device_push_token;
  std::vector<Subscription> messaging_handlers;
  // Tasks that hold these flags may end after the root is gone.
  inline static bool dlc_sync_event_is_being_processed = false;
  inline static bool missing_bundle_resolution_in_progress = false;
  std::vector<Subscription> content_handlers, base_handlers, meta_handlers;  // they go with the gameplay managers
  std::vector<std::unique_ptr<IPersistent>> persistent_parts;
};

}  // namespace game
