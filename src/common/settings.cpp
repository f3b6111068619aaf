/*
 * Fills the static members of Settings from one JSON file. Load parses the text, derives the
 * server addresses from the two base addresses, and then hands the remaining entries to Set, which
 * finds the member by name in one of three tables, by kind of value. Because the derived addresses
 * come first, an entry for a single address replaces the derived one. A bad entry is logged and
 * skipped without stopping the others.
 */
#include "common/settings.h"

#include "core/log.h"
#include "engine/base/data.h"
#include "engine/base/error.h"
#include "engine/device/files.h"

namespace game {
namespace {

// Ties a name in the file to the static member it fills. The pointer is typed, so a member of
// another kind in a table doesn't compile.
template <class T>
struct Named {
  const char* name;
  T* value;
};

// Only members listed in these three tables can be set under their own names. A new setting needs
// its line here: without one the program still compiles, but Load reports the name and the default
// stays. The name is compared letter by letter, so it must be spelled as in the file, capitals
// included.
constexpr Named<std::string> TEXTS[] = {
    {"HTTP_EXT_FILES_ROOT", &Settings::HTTP_EXT_FILES_ROOT},
    {"HTTP_RESOURCES_ROOT", &Settings::HTTP_RESOURCES_ROOT},
    {"RPC_GATEWAY", &Settings::RPC_GATEWAY},
    {"CLUBS_GATEWAY", &Settings::CLUBS_GATEWAY},
    {"TMNT_GATEWAY", &Settings::TMNT_GATEWAY},
    {"RUSH_GATEWAY", &Settings::RUSH_GATEWAY},
    {"REGATTA_GATEWAY", &Settings::REGATTA_GATEWAY},
    {"WIN_STREAK_GATEWAY", &Settings::WIN_STREAK_GATEWAY},
    {"LEVEL_TESTING_SYSTEM_GATEWAY", &Settings::LEVEL_TESTING_SYSTEM_GATEWAY},
    {"ACCOUNT_DELETING_GATEWAY", &Settings::ACCOUNT_DELETING_GATEWAY},
    {"SIWA_GATEWAY", &Settings::SIWA_GATEWAY},
    {"GVNT_GATEWAY", &Settings::GVNT_GATEWAY},
    {"MESA_GATEWAY", &Settings::MESA_GATEWAY},
    {"BATTLE_PASS_GATEWAY", &Settings::BATTLE_PASS_GATEWAY},
    {"DAILY_QUESTS_GATEWAY", &Settings::DAILY_QUESTS_GATEWAY},
    {"RACE_GATEWAY", &Settings::RACE_GATEWAY},
    {"PUSH_GATEWAY", &Settings::PUSH_GATEWAY},
    {"RIVER_RUMBLE_GATEWAY", &Settings::RIVER_RUMBLE_GATEWAY},
    {"UPDATE_OFFER_GATEWAY", &Settings::UPDATE_OFFER_GATEWAY},
    {"CLIENT_ERR_URL", &Settings::CLIENT_ERR_URL},
    {"STORE_URL", &Settings::STORE_URL},
    {"RATE_GAME_URL", &Settings::RATE_GAME_URL},
    {"SOUK_WEB_HOST", &Settings::SOUK_WEB_HOST},
    {"SOUK_TOKEN", &Settings::SOUK_TOKEN},
    {"STATS_URL", &Settings::STATS_URL},
    {"STATS_TOKEN", &Settings::STATS_TOKEN},
    {"NSTATS_URL", &Settings::NSTATS_URL},
    {"USER_REPORTING_URL", &Settings::USER_REPORTING_URL},
    {"FORCE_COUNTRY_CODE", &Settings::FORCE_COUNTRY_CODE},
    {"EXT_BOT_CMD", &Settings::EXT_BOT_CMD},
    {"EXT_BOT_CMD_ARGS", &Settings::EXT_BOT_CMD_ARGS},
    {"NSTATS_API_KEY", &Settings::NSTATS_API_KEY},
    {"USER_REPORTING_PROJECT_ID", &Settings::USER_REPORTING_PROJECT_ID},
    {"FACEBOOK_APP_ID", &Settings::FACEBOOK_APP_ID},
    {"FACEBOOK_COMMUNITY_URL_EN", &Settings::FACEBOOK_COMMUNITY_URL_EN},
    {"VK_COMMUNITY_URL", &Settings::VK_COMMUNITY_URL},
    {"PKIT_APP_ID", &Settings::PKIT_APP_ID},
    {"PKIT_APP_SECRET", &Settings::PKIT_APP_SECRET},
    {"PKIT_DIDOMI_API_KEY", &Settings::PKIT_DIDOMI_API_KEY},
    {"PKIT_DIDOMI_NOTICE_ID", &Settings::PKIT_DIDOMI_NOTICE_ID},
    {"PKIT_GEO_HOST", &Settings::PKIT_GEO_HOST},
    {"PKIT_SUPPORT_SECRET", &Settings::PKIT_SUPPORT_SECRET},
    {"PKIT_SUPPORT_WEB_URL", &Settings::PKIT_SUPPORT_WEB_URL},
    {"QUILLMARK_APP_ID", &Settings::QUILLMARK_APP_ID},
    {"APPSFLYER_DEV_KEY", &Settings::APPSFLYER_DEV_KEY},
    {"APPSFLYER_IOS_APP_ID", &Settings::APPSFLYER_IOS_APP_ID},
    {"DEVTODEV_APP_KEY", &Settings::DEVTODEV_APP_KEY},
    {"DEVTODEV_APP_SECRET", &Settings::DEVTODEV_APP_SECRET},
    {"IRONSOURCE_APP_KEY", &Settings::IRONSOURCE_APP_KEY},
    {"TAPJOY_APP_KEY", &Settings::TAPJOY_APP_KEY},
    {"AD_QUALITY_APP_KEY", &Settings::AD_QUALITY_APP_KEY},
    {"PINEFIELD_CLIENT_ID", &Settings::PINEFIELD_CLIENT_ID},
    {"PINEFIELD_CLIENT_SECRET", &Settings::PINEFIELD_CLIENT_SECRET},
    {"IOS_PROVISIONING_PROFILE_NS_SUFFIX", &Settings::IOS_PROVISIONING_PROFILE_NS_SUFFIX},
};
// A switch takes a JSON true or false. The text "true" or the number 1 is refused, and the switch
// keeps its default.
constexpr Named<bool> SWITCHES[] = {
    {"USE_REMOTE_EXT_FILES", &Settings::USE_REMOTE_EXT_FILES},
    {"USE_SERVER", &Settings::USE_SERVER},
    {"USE_STORY_LOCK", &Settings::USE_STORY_LOCK},
    {"GAME_TITLE_SCREEN_SKIP", &Settings::GAME_TITLE_SCREEN_SKIP},
    {"GAME_PLAYTEST_LEVELS_ENABLED", &Settings::GAME_PLAYTEST_LEVELS_ENABLED},
    {"GAME_SUPPRESS_LOG_BACKTRACES", &Settings::GAME_SUPPRESS_LOG_BACKTRACES},
    {"ACCOUNT_TRANSFER_CODE_SHOW_ON_UPDATE", &Settings::ACCOUNT_TRANSFER_CODE_SHOW_ON_UPDATE},
    {"ACCOUNT_TRANSFER_CODE_SHOW_IN_SETTINGS", &Settings::ACCOUNT_TRANSFER_CODE_SHOW_IN_SETTINGS},
    {"FACEBOOK_INCLUDE_UNREGISTERED_FRIENDS", &Settings::FACEBOOK_INCLUDE_UNREGISTERED_FRIENDS},
    {"GAME_I18N_DEBUG", &Settings::GAME_I18N_DEBUG},
    {"GAME_GVNT_DEMO_MODE", &Settings::GAME_GVNT_DEMO_MODE},
    {"GAME_RIVER_RUMBLE_DEMO_MODE", &Settings::GAME_RIVER_RUMBLE_DEMO_MODE},
    {"GAME_BATTLE_PASS_DEMO_MODE", &Settings::GAME_BATTLE_PASS_DEMO_MODE},
    {"GAME_DEBUG_SKIP_IDLE_TUTORIALS", &Settings::GAME_DEBUG_SKIP_IDLE_TUTORIALS},
    {"GAME_DEBUG_SKIP_UPDATE_CHECK", &Settings::GAME_DEBUG_SKIP_UPDATE_CHECK},
    {"GAME_DEBUG_SKIP_EMERGENCY_RESTORE", &Settings::GAME_DEBUG_SKIP_EMERGENCY_RESTORE},
    {"GAME_RECOMPRESS_ASSET_BUNDLES", &Settings::GAME_RECOMPRESS_ASSET_BUNDLES},
    {"ASSET_BUNDLES_SKIP_MAPPING_GEN", &Settings::ASSET_BUNDLES_SKIP_MAPPING_GEN},
    {"ASSET_BUNDLES_BUILD_INCREMENTAL", &Settings::ASSET_BUNDLES_BUILD_INCREMENTAL},
    {"GAME_USE_M3_SEQ_REMOTE_SWITCH", &Settings::GAME_USE_M3_SEQ_REMOTE_SWITCH},
    {"GAME_EDITOR_RUN_IN_BACKGROUND", &Settings::GAME_EDITOR_RUN_IN_BACKGROUND},
    {"ENABLE_STATS_LOGS", &Settings::ENABLE_STATS_LOGS},
    {"STATIST_TEST_MODE", &Settings::STATIST_TEST_MODE},
    {"IOS_USE_SIGN_IN_WITH_APPLE", &Settings::IOS_USE_SIGN_IN_WITH_APPLE},
    {"USE_SIGN_IN_WITH_PINEFIELD", &Settings::USE_SIGN_IN_WITH_PINEFIELD},
    {"ACCOUNT_DELETING_BUTTON_ENABLED", &Settings::ACCOUNT_DELETING_BUTTON_ENABLED},
    {"MINIGAMES_ENABLED", &Settings::MINIGAMES_ENABLED},
    {"ANDROID_PERFORMANCE_TUNER_ENABLED", &Settings::ANDROID_PERFORMANCE_TUNER_ENABLED},
    {"EXT_BOT_ERROR_PAUSE", &Settings::EXT_BOT_ERROR_PAUSE},
    {"PKIT_DEBUG", &Settings::PKIT_DEBUG},
};
// Values that must be whole numbers within 32 bits; Set checks both before it stores one.
constexpr Named<std::int32_t> NUMBERS[] = {
    {"GAME_CLUB_MIN_LEVEL", &Settings::GAME_CLUB_MIN_LEVEL},
    {"PKIT_APP_ID_INT", &Settings::PKIT_APP_ID_INT},
};

// Ties a member to the path that is put behind the game server's base address.
struct GatewayPath {
  std::string* address;
  const char* path;
};
// Every member here is also in TEXTS, so it can be derived from the game server or given by
// itself. An address that is missing here, such as STATS_URL or SOUK_WEB_HOST, has to be given by
// itself. The last two entries share one path, so both members get the same address.
constexpr GatewayPath GATEWAYS[] = {
    {&Settings::RPC_GATEWAY, "/gateway"},
    {&Settings::CLUBS_GATEWAY, "/gateway_clubs"},
    {&Settings::TMNT_GATEWAY, "/gateway_tmnt"},
    {&Settings::RUSH_GATEWAY, "/gateway_rush"},
    {&Settings::REGATTA_GATEWAY, "/gateway_regatta"},
    {&Settings::WIN_STREAK_GATEWAY, "/gateway_win_streak"},
    {&Settings::LEVEL_TESTING_SYSTEM_GATEWAY, "/gateway_level_testing_system"},
    {&Settings::ACCOUNT_DELETING_GATEWAY, "/gateway_account_deleting"},
    {&Settings::SIWA_GATEWAY, "/gateway_siwa"},
    {&Settings::GVNT_GATEWAY, "/gateway_gvnt"},
    {&Settings::MESA_GATEWAY, "/gateway_mesa"},
    {&Settings::BATTLE_PASS_GATEWAY, "/gateway_battlepass"},
    {&Settings::DAILY_QUESTS_GATEWAY, "/gateway_dailyquests"},
    {&Settings::RACE_GATEWAY, "/gateway_race"},
    {&Settings::PUSH_GATEWAY, "/gateway_push"},
    {&Settings::RIVER_RUMBLE_GATEWAY, "/gateway_river_rumble"},
    {&Settings::UPDATE_OFFER_GATEWAY, "/gateway_updateoffer"},
    {&Settings::CLIENT_ERR_URL, "/gateway_clienterror"},
    {&Settings::STORE_URL, "/gateway_store_google"},
    {&Settings::RATE_GAME_URL, "/gateway_store_google"},
};

// The paths behind an address begin with a slash of their own.
std::string WithoutSlash(std::string address) {
  while (address.ends_with('/')) address.pop_back();
  // However many slashes end the address, all go: "host//" becomes "host". An address of slashes
  // alone becomes empty, which SetGameServer treats as no server.
  return address;
}

// Gives true only when the name is known and the value fits. The first table that has the name
// decides, so a value of the wrong kind isn't tried elsewhere. In each return the comma expression
// stores the value and yields true, and && keeps it from running unless the checks before it have
// passed.
bool Set(const std::string& name, const Data& value) {
  for (const auto& text : TEXTS)
    if (name == text.name) return value.IsText() && (*text.value = value.Text(), true);
  for (const auto& flag : SWITCHES)
    if (name == flag.name) return value.IsBool() && (*flag.value = value.Bool(), true);
  // The range is tested on the double before the cast, since converting a number that an int32
  // can't hold is undefined. So 2147483647 is stored, while 2147483648 and 2.5 are refused.
  for (const auto& number : NUMBERS)
    if (name == number.name)
      return value.IsWhole() && value.Number() >= -2147483648.0 && value.Number() <= 2147483647.0 &&
             (*number.value = std::int32_t(value.Number()), true);
  return false;
}

}  // namespace

void Settings::SetGameServer(const std::string& base_address) {
  const std::string server = WithoutSlash(base_address);
  // All addresses of the table are written on every call, so earlier ones don't survive a change
  // of server. Without a server they become empty rather than bare paths such as "/gateway".
  for (const GatewayPath& gateway : GATEWAYS) *gateway.address = server.empty() ? "" : server + gateway.path;
  // Only the first four letters are exchanged, so "http" becomes "ws" and "https" becomes "wss": a
  // secured address stays secured. An empty address doesn't begin with "http" and is left alone.
  if (CLUBS_GATEWAY.starts_with("http")) CLUBS_GATEWAY.replace(0, 4, "ws");  // it is a websocket
}

void Settings::SetServers(const std::string& game_server, const std::string& content_server) {
  // An empty base address means that the file gives none. SetGameServer would clear its addresses
  // for it, so it isn't called and they stay as they were.
  if (!game_server.empty()) SetGameServer(game_server);
  if (!content_server.empty()) {
    HTTP_EXT_FILES_ROOT = WithoutSlash(content_server) + "/vellum";
    // Built on the root set just above, so the order matters. If the file also gives
    // HTTP_EXT_FILES_ROOT by itself, that comes later and this address still follows
    // CONTENT_SERVER.
    HTTP_RESOURCES_ROOT = HTTP_EXT_FILES_ROOT + "/resources";
  }
}

void Settings::Load(const std::filesystem::path& file) {
  const auto text = ReadFile(file, 1 << 20);
  // When no text could be read, the defaults stay and nothing is logged.
  if (!text) return;
  try {
    // Parsing comes before the first assignment, so a text that fails to parse changes no setting.
    const Data settings = Data::Parse(*text);
    // This must run before the loop. With GAME_SERVER and RACE_GATEWAY both in the file, the race
    // address is the one given and the other nineteen are derived, whichever entry stands first.
    // In the other order the derived address would overwrite the given one.
    SetServers(settings["GAME_SERVER"].Text(), settings["CONTENT_SERVER"].Text());
    // The two base addresses are in no table, so without this exception they would be reported as
    // useless. The report carries the name but not the value, which for some entries is a key or a
    // secret.
    for (const auto& [name, value] : settings.Members())
      if (name != "GAME_SERVER" && name != "CONTENT_SERVER" && !Set(name, value))
        Log::ErrorSafe("The settings file has no use for \"" + name + "\" as it is written");
  } catch (const Error& error) {
    Log::ErrorSafe("The settings file can't be read: " + std::string(error.what()));
  }
}

}  // namespace game
