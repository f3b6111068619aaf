// Settings are the values with which this build of the client is made: who it is, where its servers live, which
// features are on. Addresses and keys belong to a deployment: they are empty until its settings file gives them. The
// program reads that file before anything else; from then on nothing changes.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "common/build_version_info.h"
#include "records/analytics/ab_tests_enums.h"
#include "records/net/states_enums.h"
#include "records/progression/rewards_enums.h"
#include "records/settings/kinds_enums.h"

namespace game {

// No table in settings.cpp takes values of this type, so the settings file can't choose one.
enum class EnumBillingEnvOverride : std::int32_t { None = 0, StagingAlwaysSucceed = 1, BetaBillingDisabled = 2 };

// All state is static, one copy for the whole program, and written without a lock: Load has to
// finish before other threads read. Anything read earlier shows the default. Members marked
// constexpr or const are fixed when the program is built; of the rest, the file reaches those that
// settings.cpp lists by name.
class Settings {
 public:
  // Load doesn't use this name itself; its caller passes the whole path.
  static constexpr const char* FILE_NAME = "settings.json";

  // `Load` reads a record of the names below. Values that don't fit are reported and left as they are; without the file
  // all stay so. "GAME_SERVER" and "CONTENT_SERVER" are the base addresses of everything on those servers.
  static void Load(const std::filesystem::path& file);

  // Replaces every address derived from the game server, those that the file gave singly included,
  // so a call after Load undoes these. The content server's addresses and USE_SERVER aren't
  // touched.
  static void SetGameServer(const std::string& base_address);  // empty: there is none

  // The version values are functions because they are asked of BuildVersionInfo on each call, and
  // the settings file can't change them. Platform::GetRemoteHeader sends this one unless
  // GAME_DEBUG_SKIP_UPDATE_CHECK is on.
  static std::string VERSION() { return BuildVersionInfo::Get().GAME_VERSION; }
  static std::uint32_t VERSION_CODE() { return BuildVersionInfo::Get().GAME_VERSION_CODE; }
  static std::string VERSION_REV_HASH() { return BuildVersionInfo::Get().GAME_REVISION_HASH; }
  static std::string VERSION_BRANCH() { return BuildVersionInfo::Get().GAME_VERSION_BRANCH; }
  static std::string VERSION_DATETIME() { return BuildVersionInfo::Get().GAME_VERSION_DATETIME; }
  static constexpr bool USE_DLC = true;
  // The same switch as USE_DLC in the form of a number; neither follows from the other, so change
  // both together.
  static constexpr std::int32_t USE_DLC_INT = 1;

  // The application, its content and files
  static constexpr const char* PACKAGE_ID = "games.oakhollow.brellwick";
  // The same text stands here, in PACKAGE_ID and in APPSFLYER_PACKAGE_ID as three separate
  // literals. Changing one leaves the others as they are.
  static constexpr const char* PACKAGE_ID_FULL = "games.oakhollow.brellwick";
  static constexpr const char* CLIENT_APP_NAME = "Brellwick";
  static constexpr const char* CONFIGS_BUNDLE_NAME = "packed_bundle.bytes";
  // One text with commas and no spaces between the codes; keep that form when adding a language,
  // as code that splits at commas would get a space as part of the code.
  static constexpr const char* SUPPORTED_LANGUAGES_LIST_STR = "en,ru,de,pt,es,fr,ko,ja";
  static constexpr const char* DATA_FILE = "game.dat";
  // Platform keeps its own store value, which begins with the same flavor and changes through
  // Platform::Init, not through this constant.
  static constexpr EnumPlatform ANDROID_STORE_FLAVOR = EnumPlatform::GPLAY;
  static constexpr EnumFileDownloadMethod FILE_DOWNLOAD_METHOD = EnumFileDownloadMethod::EngineWebRequest;
  // Derived from CONTENT_SERVER with "/vellum" behind it, and HTTP_RESOURCES_ROOT adds
  // "/resources" to that. An entry under either name takes precedence.
  inline static std::string HTTP_EXT_FILES_ROOT;
  inline static std::string HTTP_RESOURCES_ROOT;
  inline static bool USE_REMOTE_EXT_FILES = true;

  // Servers
  inline static std::string RPC_GATEWAY;
  static constexpr const char* RPC_VERSION_HEADER_NAME = "VLUM-CLIENT-VERSION";
  // SetGameServer turns the scheme into that of a websocket. An address given under this name is
  // stored as written, so it has to begin with "ws" or "wss" already.
  inline static std::string CLUBS_GATEWAY;
  inline static std::string TMNT_GATEWAY;
  inline static std::string RUSH_GATEWAY;
  inline static std::string REGATTA_GATEWAY;
  inline static std::string WIN_STREAK_GATEWAY;
  inline static std::string LEVEL_TESTING_SYSTEM_GATEWAY;
  inline static std::string ACCOUNT_DELETING_GATEWAY;
  inline static std::string SIWA_GATEWAY;
  inline static std::string GVNT_GATEWAY;
  inline static std::string MESA_GATEWAY;
  inline static std::string BATTLE_PASS_GATEWAY;
  inline static std::string DAILY_QUESTS_GATEWAY;
  inline static std::string RACE_GATEWAY;
  inline static std::string PUSH_GATEWAY;
  inline static std::string RIVER_RUMBLE_GATEWAY;
  inline static std::string UPDATE_OFFER_GATEWAY;
  // Derived from the game server like the gateways above, despite the other ending of its name; so
  // are STORE_URL and RATE_GAME_URL.
  inline static std::string CLIENT_ERR_URL;
  inline static std::string STORE_URL;
  static constexpr const char* STORE_REDIRECT_PARAM_SRC_VERSION = "srcver";
  // Gets the same address as STORE_URL unless the file gives one of them by itself.
  inline static std::string RATE_GAME_URL;
  // From here to the end of this group no address follows from a base address: each stays empty
  // until the file gives it by name.
  inline static std::string SOUK_WEB_HOST;  // of the remote offers
  inline static std::string SOUK_TOKEN;
  static constexpr double SOUK_TIMEOUT = 5;
  inline static std::string STATS_URL;
  inline static std::string STATS_TOKEN;
  // Stored as written. Trailing slashes are taken off base addresses only, so the one at the end
  // here survives and has to be in the file.
  inline static std::string NSTATS_URL;  // of the line statistics; it ends in "/s/"
  inline static std::string USER_REPORTING_URL;

  // Switches
  inline static bool USE_SERVER = true;
  inline static bool USE_STORY_LOCK = true;
  inline static bool GAME_TITLE_SCREEN_SKIP = false;
  inline static bool GAME_PLAYTEST_LEVELS_ENABLED = false;
  inline static bool GAME_SUPPRESS_LOG_BACKTRACES = false;
  static constexpr const char* ACCOUNT_TRANSFER_CODE_PREFIX = "KV-";
  static constexpr const char* ACCOUNT_TRANSFER_CODE_PATTERN = "####-####";
  inline static bool ACCOUNT_TRANSFER_CODE_SHOW_ON_UPDATE = false;
  inline static bool ACCOUNT_TRANSFER_CODE_SHOW_IN_SETTINGS = false;
  inline static bool FACEBOOK_INCLUDE_UNREGISTERED_FRIENDS = false;
  inline static bool GAME_I18N_DEBUG = false;
  // Not in the tables of settings.cpp: an entry of this name is reported and changes nothing. The
  // same goes for BILLING_ENV_OVERRIDE and FORCE_QA_ROLE.
  inline static EnumLanguage GAME_I18N_DEFAULT_LANGUAGE = EnumLanguage::undefined;
  inline static bool GAME_GVNT_DEMO_MODE = false;
  // PartnershipFeatures answers from this switch directly, while its daily quest, TMNT and Mesa
  // answers come from flags of its own.
  inline static bool GAME_RIVER_RUMBLE_DEMO_MODE = false;
  inline static bool GAME_BATTLE_PASS_DEMO_MODE = false;
  inline static bool GAME_DEBUG_SKIP_IDLE_TUTORIALS = false;
  // Makes Platform::GetRemoteHeader send a fixed, very high version in place of the real one.
  inline static bool GAME_DEBUG_SKIP_UPDATE_CHECK = false;
  inline static bool GAME_DEBUG_SKIP_EMERGENCY_RESTORE = false;
  // Any whole number that fits 32 bits is accepted, negative ones too; 2.5 is reported and the
  // value stays 0.
  inline static std::int32_t GAME_CLUB_MIN_LEVEL = 0;
  inline static bool GAME_RECOMPRESS_ASSET_BUNDLES = true;
  inline static bool ASSET_BUNDLES_SKIP_MAPPING_GEN = false;
  inline static const std::vector<std::string> ASSET_BUNDLES_COMPRESSION_VARIANTS{"astc8x8", "lowres"};
  inline static bool ASSET_BUNDLES_BUILD_INCREMENTAL = true;
  inline static bool GAME_USE_M3_SEQ_REMOTE_SWITCH = true;
  inline static std::string FORCE_COUNTRY_CODE;
  inline static EnumBillingEnvOverride BILLING_ENV_OVERRIDE = EnumBillingEnvOverride::None;
  static constexpr const char* BILLING_DEFAULT_CURRENCY = "USD";
  static constexpr EnumTechSupportOperator TECH_SUPPORT_OPERATOR = EnumTechSupportOperator::Pinefield;
  inline static bool GAME_EDITOR_RUN_IN_BACKGROUND = true;
  inline static bool ENABLE_STATS_LOGS = true;
  inline static bool STATIST_TEST_MODE = false;
  inline static bool IOS_USE_SIGN_IN_WITH_APPLE = false;
  inline static bool USE_SIGN_IN_WITH_PINEFIELD = false;
  inline static bool ACCOUNT_DELETING_BUTTON_ENABLED = false;
  inline static bool MINIGAMES_ENABLED = true;
  inline static bool ANDROID_PERFORMANCE_TUNER_ENABLED = true;
  inline static EnumQAUserRole FORCE_QA_ROLE = EnumQAUserRole::Unknown;
  inline static std::string EXT_BOT_CMD;
  inline static std::string EXT_BOT_CMD_ARGS;
  inline static bool EXT_BOT_ERROR_PAUSE = false;
  static constexpr std::int32_t CLICLICK_CORNER_X = 419;
  static constexpr std::int32_t CLICLICK_CORNER_Y = 713;
  static constexpr const char* CLICLICK_PATH = "/usr/local/bin/cliclick";

  // Identifiers and keys of outside services
  inline static std::string NSTATS_API_KEY;
  inline static std::string USER_REPORTING_PROJECT_ID;
  inline static std::string FACEBOOK_APP_ID;
  inline static std::string FACEBOOK_COMMUNITY_URL_EN;
  inline static std::string VK_COMMUNITY_URL;
  inline static std::string PKIT_APP_ID;
  // Not computed from PKIT_APP_ID, which is a text of its own: a file that sets one leaves the
  // other at its default.
  inline static std::int32_t PKIT_APP_ID_INT = 0;
  inline static std::string PKIT_APP_SECRET;
  inline static bool PKIT_DEBUG = false;
  inline static std::string PKIT_DIDOMI_API_KEY;
  inline static std::string PKIT_DIDOMI_NOTICE_ID;
  inline static std::string PKIT_GEO_HOST;
  inline static std::string PKIT_SUPPORT_SECRET;
  inline static std::string PKIT_SUPPORT_WEB_URL;
  inline static std::string QUILLMARK_APP_ID;
  inline static std::string APPSFLYER_DEV_KEY;
  static constexpr const char* APPSFLYER_PACKAGE_ID = "games.oakhollow.brellwick";
  inline static std::string APPSFLYER_IOS_APP_ID;
  inline static std::string DEVTODEV_APP_KEY;
  inline static std::string DEVTODEV_APP_SECRET;
  inline static std::string IRONSOURCE_APP_KEY;
  inline static std::string TAPJOY_APP_KEY;
  inline static std::string AD_QUALITY_APP_KEY;
  inline static std::string PINEFIELD_CLIENT_ID;
  inline static std::string PINEFIELD_CLIENT_SECRET;
  inline static std::string IOS_PROVISIONING_PROFILE_NS_SUFFIX;

 private:
  // Load calls this ahead of the single entries. An empty argument leaves that server's addresses
  // unchanged, unlike an empty one to SetGameServer, which clears them.
  static void SetServers(const std::string& game_server, const std::string& content_server);
};

}  // namespace game
