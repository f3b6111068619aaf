#include "app/root.h"

#include "account/deletion/account_deleting_manager.h"
#include "account/profile/player_profile.h"
#include "account/showcase/pkit_showcase_delegate.h"
#include "analytics/ab/audience_tagging.h"
#include "analytics/ab/environments.h"
#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "analytics/measurements/app_install_tracker.h"
#include "analytics/measurements/frame_time_stats.h"
#include "analytics/measurements/lifetime_tracker.h"
#include "analytics/measurements/loading_time_measurement.h"
#include "analytics/measurements/perf_fps_optimizer.h"
#include "analytics/measurements/perf_stats.h"
#include "analytics/remote_switch.h"
#include "analytics/stats_util.h"
#include "app/bot/ext_bot.h"
#include "app/content/compression_filter.h"
#include "app/content/dlc_windows.h"
#include "app/failures/fatal_error_ui.h"
#include "app/failures/native_popups.h"
#include "app/failures/tech_support_metadata.h"
#include "app/register_app.h"
#include "app/script_bindings.h"
#include "app/states/loading_hints.h"
#include "assets/assets.h"
#include "assets/files/ext_files.h"
#include "assets/files/file_download.h"
#include "common/events_system.h"
#include "common/exception_handling.h"
#include "common/game_loop.h"
#include "common/l.h"
#include "common/platform.h"
#include "common/settings.h"
#include "core/device/main_thread_dispatcher.h"
#include "core/log.h"
#include "core/time/wall_clock.h"
#include "engine/device/program.h"
#include "engine/scene/scene.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/result/ui_m3_quit.h"
#include "match3/session/game_session.h"
#include "match3/session/m3_conf_repo.h"
#include "match3/view/ui_m3.h"
#include "net/content/dlc_dependencies.h"
#include "net/feature_gateways.h"
#include "net/http_client.h"
#include "progression/inventory/limits.h"
#include "records/autogen_bundle.h"
#include "records/meta.h"
#include "records/shared/localisation.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "script/modules/environment.h"
#include "script/nodes/flow_nodes.h"
#include "services/haptics.h"
#include "services/publisher/geo_info_request.h"
#include "services/publisher/pkit_bridge.h"
#include "services/tech_support.h"
#include "services/user_reporting_client.h"
#include "shop/billing/billing.h"
#include "shop/billing/billing_configuration.h"
#include "shop/billing/payments_history.h"
#include "ui/loading/ui_loading_fan.h"
#include "ui/sound/sound.h"
#include "ui/sound/sound_components.h"
#include "ui/ui.h"
#include "ui/widgets/tech_support_indicator.h"
#include "ui/windows/ui_extra_atlas_deps.h"
#include "world/idle/game_mode_idle.h"
#include "world/idle/location_textures_manager.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

// A dictionary file is a bundle of one record.
std::optional<PolyRecord> LoadDictionary(const std::string& file) {
  if (!ExtFiles::Exists(file)) return std::nullopt;
  PolyRecord first;
  ExtFiles::Read(file, [&first](std::unique_ptr<Stream> stream) {
    Configs bundle;
    bundle.Load(std::move(stream));
    if (bundle.Count() > 0) first = bundle.At(0)->clone();
  });
  return first;
}

void LoadScripts() {
  const auto open_file = ScriptEnvironment::open_file;
  ExtFiles::Read(ScriptEnvironment::BundlePath, [](std::unique_ptr<Stream> stream) {
    ScriptEnvironment::open_file = [&stream](const std::string&) { return std::move(stream); };
    ScriptEnvironment::Load();
  });
  ScriptEnvironment::open_file = open_file;
}

// ContentMarkup replaces the tags of the present configuration, which an update may bring anew.
class ContentMarkup final : public L::TextPostprocessor {
 public:
  void Process(std::string& text) const override { tags->Process(text); }

  inline static std::unique_ptr<CustomTextMarkupPostprocessor> tags;
};

bool IsInLevel() {
  const M3GameSession* const level = Root::GetActiveM3Session();
  return UIM3::active && level && level->phase == M3GameSession::Phase::Active;
}

// QuitIfGivenUp ends the program once the player has answered that they leave the level. A restart of the game takes
// level and question away: that is no answer.
Task<void> QuitIfGivenUp() {
  const auto is_answered = [] { return !IsInLevel() || !UI::Exists<UIM3Quit>(); };
  co_await Until{is_answered};
  if (Root::GetActiveM3Session() && !IsInLevel()) CloseWindow();
}

// Whoever closes the window in the middle of a level is asked as for giving up, unless another window would hide the
// question. The second time, it closes.
bool AskBeforeLoss() {
  if (!IsInLevel() || UI::HaveOpenWindowOrDialog()) return false;
  UIM3::active->UserGiveUp();
  if (!UI::HaveOpenWindowOrDialog()) return false;
  QuitIfGivenUp().Forget();
  return true;
}

Task<void> QuitOnceServersKnow() {
  co_await Root::Get().SaveStateAsync();
  RequestQuit();
}

Task<void> QuitAfter(float seconds) {
  co_await Seconds{seconds};
  RequestQuit();
}

// The player may go on with another device at once, so the servers hear the last news before the program ends. It waits
// for them only for a moment.
bool TellServersBeforeQuit() {
  const G& root = *G::self;
  if (!root.server_api->use_server || !root.game_data->CanSave()) return false;
  QuitOnceServersKnow().Forget();
  QuitAfter(1.5f).Forget();
  return true;
}

void ConnectUserReporting(Http& http) {
  UserReportingClient& client = UserReportingClient::Get();
  client.http = &http;
  client.address = Settings::USER_REPORTING_URL;
  client.project_identifier = Settings::USER_REPORTING_PROJECT_ID;
}

}  // namespace

Root::Root() {
  conf = std::make_unique<Configs>();
  FileDownload::http = http.get();
  GameAnalytics::Clear();
}

Root::~Root() {
  GameAnalytics::Clear();
  StatsUtil::Clear();
  FileDownload::http = nullptr;
  Log::post = nullptr;
  UserReportingClient::Get().http = nullptr;
  UI::report_opening = nullptr;
  asks_before_quit = nullptr;
  if (G::self == this) G::self = nullptr;
}

void Root::OnCreated() {
  LoadingTimeMeasurement::game_start = 0;
  {
    const ProfilingTimer timer("G.Init()");
    Init();
  }
  is_started = true;
  Log::Info("Started after " + std::to_string(std::int64_t(Scenes::Get().clock.real_time * 1000)) + " ms");
}

// Nothing here waits for the network. Later services are built from earlier ones, so the order matters.
void Root::Init() {
  Log::CLIENT_VERSION = Settings::VERSION();
  Log::CLIENT_ERR_URL = Settings::CLIENT_ERR_URL;
  Log::post = [this](std::string url, std::string form) { return PostForm(std::move(url), std::move(form)); };
  G::self = this;
  main_thread_dispatcher = std::make_unique<MainThreadDispatcher>();
  CreateClock();
  perf_stats = &Owner().GetOrAdd<PerfStats>();
  KeepScreenOn();

  Platform::Init(Settings::ANDROID_STORE_FLAVOR, Settings::PACKAGE_ID);
  Log::Info(Format("=== GAME INIT {0} ({1} - {2}, {3}, {4}) ===",
                   {Settings::VERSION(), Settings::VERSION_BRANCH(), Settings::VERSION_REV_HASH(),
                    Settings::VERSION_DATETIME(), EventText(Platform::Get())}));

  ext_files_filter = std::make_unique<ExtFilesSkipMismatchingCompression>();
  ExtFiles::Init(Settings::HTTP_EXT_FILES_ROOT, Settings::USE_REMOTE_EXT_FILES, {ext_files_filter.Get()});
  game_data = std::make_unique<GameData>(Settings::VERSION());
  game_loop = std::make_unique<GameLoop>();
  PerfFPSOptimizer::Init();
  PerfExternalUtils::Init().Forget();
  Assets::Init();
  dlc_dependencies = std::make_unique<DLCDependencies>(std::make_shared<DLCWindows>());
  pkit = std::make_unique<PKITBridge>([] { return BillingConfiguration::api_in_use; });
  SetupPinefieldTechSupport();
  CreateStatistics();
  RefreshTimeStamp();

  Meta::LogError = Log::ErrorSafe;
  Meta::LogWarn = [](std::string_view) {};
  Meta::LogDebug = Log::InfoSafe;
  limits = std::make_unique<Limits>(ConfLimits());
  ScriptEnvironment::bindings = std::make_unique<VEXA_Bindings>();
  ScriptEnvironment::open_file = [](const std::string& path) { return ExtFiles::GetStream(path); };
  LoadConfigs();
  I18NCreate();
  SetTimeScale(1);
  Sound::Init();
  Haptics::Init();
  CreateServerClient();

  script_tasks = std::make_unique<GameScriptTaskManager>(*this);
  loader_tasks = std::make_unique<GameScriptTaskManager>(*this, true);  // one loading after the other
  UI::Init();
  ConnectInterface();
  RegisterApp();
  UISetupTexturePreloading();
  AnswerLoadingFans();
  StatsUtil::configs = conf.Get();
  CreateBillingHistory();
  pkit_showcase =
      std::make_unique<PKITShowcaseDelegate>([this] { return pkit->IsInitialized(); }, *limits, GetTimeStamp);
  geo_request->Perform(*http, Settings::PKIT_GEO_HOST);
  game_loop->Init();
  account_deleting = std::make_unique<AccountDeletingManager>(CreateGateway<AccountDeletingAPI>(), GetTimeStamp);
  push_api = CreateGateway<PushAPI>();
}

// ConnectInterface gives windows and sounds what they ask of the rooms above them.
void Root::ConnectInterface() {
  asks_before_quit = [is_leaving = false]() mutable {
    if (FatalErrorUI::shown) return false;  // the game's time stands still, and what it has is in doubt
    return AskBeforeLoss() || (!std::exchange(is_leaving, true) && TellServersBeforeQuit());
  };
  UI::vibrate = [] { Haptics::Vibrate(EnumVibration::Selection); };
  UI::report_opening = [this](std::string_view window, const std::string& layout) {
    StatsUtil::UI("game." + std::string(window), layout, ab_testing->GetGroupFromConf("@ab_tests/ui_attention_2023_5"));
  };
  TechSupportIndicator::has_unread_responses = [] {
    return G::self && G::self->tech_support && G::self->tech_support->HasUnreadResponses();
  };
  AudioSourceLoadingMute::is_world_loading = [] {
    return G::self && G::self->location_context && G::self->location_context->IsLoading();
  };
}

void Root::AnswerLoadingFans() {
  UILoadingFanBase::game = {
      .is_in_level = [this] { return !idle_mode || !idle_mode->m3_mode || idle_mode->m3_mode->is_in_level; },
      .last_location_loading_time = [] { return LocationTexturesManager::last_loading_time.Get(); },
      .level_number = [this] { return m3_levels->GetCurrentLevelNumber(); },
      .is_in_theatre = [this] { return IsInTheatre(); },
      .hint =
          [this] {
            LevelSequence* const main = m3_levels->GetMainSequence();
            return loading_hints->GetRelevantHint(main ? main->GetCurrentLevel() : nullptr);
          },
      .texts = [this] { return &SettingsOf<ConfLoadingTexts>(*conf, "@loading_texts"); },
  };
}

Task<void> Root::PostForm(std::string url, std::string form) {
  HttpRequest request;
  request.method = "POST";
  request.url = std::move(url);
  request.headers = {{"Content-Type", "application/x-www-form-urlencoded"}};
  request.body = std::move(form);
  const auto call = http->Send(std::move(request));
  const auto is_done = [call] { return call->IsDone(); };
  co_await Until{is_done};
}

void Root::CreateClock() {
  geo_request = std::make_unique<GeoInfoRequestPKIT>();
  geo_request->OnLogMsg = Log::InfoSafe;
  clock = std::make_unique<WallClock>();
  geo_request->OnComplete.Add([this] { SyncClock(); });
}

void Root::SyncClock() {
  const GeoInfoRequestPKIT& geo = *geo_request;
  clock->Sync(geo.IsSuccess() ? std::optional(geo.server_stamp + geo.time_since_completion()) : std::nullopt);
}

void Root::SetupPinefieldTechSupport() {
  auto support = std::make_unique<PinefieldTechSupport>(*pkit);
  support->say_without_windows = [](const PinefieldTechSupport::Message& message) {
    NativePopups::ShowMessage(message.title, message.text, {message.button, message.on_close, true}, message.on_close);
  };
  tech_support = std::move(support);
  tech_support_metadata = std::make_unique<TechSupportMetadata>();
  tech_support->ProvideMetadata(*tech_support_metadata);
  tech_support->Init();
}

void Root::CreateStatistics() {
  lifetime_info = std::make_unique<PlayerLifetimeTrackerInfo>();
  lifetime = std::make_unique<PlayerLifetimeTracker>(*lifetime_info, 5, 300);
  frame_time_stats = std::make_unique<FrameTimeStatsReporting>(
      GetEngineTime, [this] { return lifetime->GetCurrentScreen(); }, false);
  frame_time_stats->Load();
  ConnectUserReporting(*http);
  ExceptionHandling::Configure();

  ab_testing_env =
      std::make_unique<ABTestingRemoteSwitchEnvironment>([this] { return game_loop->HasAttemptedServerLogin(); });
  ab_testing = std::make_unique<ABTesting>(
      *conf, *ab_testing_env, [this] { return GetRegStamp(); }, [this] { return GetRegVersion(); });
  ab_audience_tagging = std::make_unique<ABTestAudienceTagging>();
  remote_switch = std::make_unique<MockRemoteSwitch>();
}

void Root::LoadConfigs() {
  {
    const ProfilingTimer timer("G.Init() -> conf.Load()");
    ConfigsExtensions::Load(*conf);
  }
  ContentMarkup::tags =
      std::make_unique<CustomTextMarkupPostprocessor>(SettingsOf<ConfCustomTextMarkup>(*conf, "@global/text_markup"));
  const ProfilingTimer timer("G.Init() -> ScriptEnvironment.Load()");
  LoadScripts();
}

void Root::I18NCreate() {
  L::AddPostprocessor(std::make_unique<ContentMarkup>());
  LoadLanguage();
}

void Root::LoadLanguage() {
  L::IN_GAME = true;
  L::Init({.load = LoadDictionary,
           .supported_languages = Settings::SUPPORTED_LANGUAGES_LIST_STR,
           .default_language = Settings::GAME_I18N_DEFAULT_LANGUAGE,
           .device_language = Platform::DeviceLanguage()});
}

void Root::CreateServerClient() {
  auto client = std::make_unique<HttpClient>(*http, Settings::RPC_GATEWAY, Settings::RPC_VERSION_HEADER_NAME,
                                             Platform::GetRemoteHeader(), GetEngineTime, AutogenBundle::createById);
  client->OnError.Add([this](IRpc& call) { OnServerError(call); });
  server_api = std::make_unique<ServerAPI>(*game_data, std::move(client), Settings::USE_SERVER);
  server_api->billing_currency = StatsUtil::GetCurrencyCode;
  server_api->country_code = StatsUtil::GetCountryCode;
  server_api->OnDataConflict.Add([this](const std::string& ext_id, bool allow_keep_my_data) {
    if (game_loop->lost_games.contains(ext_id)) return;
    game_loop->TryRestoreGame(EnumClientIdentity::EXT_ID, ext_id, allow_keep_my_data, nullptr, nullptr).Forget();
  });
}

void Root::UISetupTexturePreloading() {
  try {
    ui_atlas_deps = std::make_unique<UIExtraAtlasDeps>(UIExtraAtlasDeps::LoadConf());
    UI::RegisterAssetDeps(*ui_atlas_deps);
  } catch (const std::exception& error) {
    Log::ErrorRemote("Failed to load UIExtraAtlasDeps config from ext files: " + std::string(error.what()) +
                     "\nThis may cause UI textures to appear white for a couple of seconds. Make sure " +
                     UIExtraAtlasDeps::CONF_FILE() + " exists and is not corrupted")
        .Forget();
  }
}

void Root::CreateBillingHistory() {
  billing_history = BillingConfiguration::CreateHistory();
  billing_user_stats = std::make_unique<UserRFMHistoryBased>(*billing_history, GetTimeStamp,
                                                             std::make_unique<RFMBasedOnSpecialOffersPool>());
}

void Root::InitBilling() {
  if (billing) return;
  billing = BillingConfiguration::Configure(*billing_history);
  billing->Init();
}

Task<void> Root::SwitchToMode(GameMode mode) {
  co_await NextFrame{};
  game_loop->SwitchTo(mode);
}

Task<Root*> Root::MakeMock() {
  co_await NextFrame{};
  co_return nullptr;
}

bool Root::TryRunExtBot() {
  return !ExtBot::ActiveCmd && ExtCmd::TryLoad();
}

void Root::OnBillingInit() {
  on_billing_init.Leave();
  AppInstallTracker::TrackIfNecessary().Forget();
}

std::uint32_t Root::CalcTimeStamp() {
  return std::uint32_t(std::int64_t(self->clock->CalcTimeStamp()));
}

std::uint32_t Root::GetRegStamp() const {
  return player_profile ? player_profile->reg_stamp : 0;
}

std::string Root::GetRegVersion() const {
  return player_profile ? player_profile->client_reg_version : "1.0.0";
}

}  // namespace game
