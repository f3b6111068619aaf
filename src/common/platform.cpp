/*
 * Asks the running system about network, folders, machine, language and time zone. The store and
 * the package name are static state that Init fills, and GetRemoteHeader joins the store's number
 * to the version from Settings. Questions about the network go through a replaceable function,
 * whose default walks the machine's interfaces.
 */
#include "common/platform.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <sys/socket.h>
#include <sys/utsname.h>

#include <cstdlib>
#include <ctime>

#include "common/settings.h"
#include "engine/device/files.h"

namespace game {
namespace {

// AskTheSystem looks for a network that leads out of this machine: an interface that is up and not the loopback.
Platform::Reachability AskTheSystem() {
  ifaddrs* interfaces = nullptr;
  if (getifaddrs(&interfaces) != 0) return Platform::Reachability::NotReachable;
  bool found = false;
  for (const ifaddrs* each = interfaces; each && !found; each = each->ifa_next) {
    // An interface may be listed without an address, so the pointer is tested before its family is
    // read.
    const bool is_internet =
        each->ifa_addr && (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6);
    found = is_internet && (each->ifa_flags & IFF_RUNNING) && !(each->ifa_flags & IFF_LOOPBACK);
  }
  // The list belongs to the caller of getifaddrs; the loop ends through its condition alone, so
  // this line is reached whatever was found.
  freeifaddrs(interfaces);
  return found ? Platform::Reachability::ViaLocalNetwork : Platform::Reachability::NotReachable;
}

}  // namespace

std::function<Platform::Reachability()> Platform::reachability = AskTheSystem;

Platform::Reachability Platform::GetInternetReachability() {
  return Settings::USE_SERVER ? reachability() : Reachability::ViaLocalNetwork;
}

void Platform::Init(EnumPlatform store_flavor, std::string_view package_id) {
  store = store_flavor;
  if (!package_id.empty()) BundleIdentifier = package_id;
}

std::filesystem::path Platform::GetPersistentPath(std::string_view relative) {
  return GameFolders().data / relative;
}

std::filesystem::path Platform::GetStreamingAssetsPath() {
  return GameFolders().packed;
}

std::string Platform::DeviceModel() {
  utsname system{};
  return uname(&system) == 0 ? std::string(system.sysname) + " " + system.machine : "unknown";
}

std::string Platform::DeviceLanguage() {
  // The first variable that begins with a small letter decides: "de_DE.UTF-8" gives "de", while
  // "C" and "POSIX" are passed over.
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (const char* locale = std::getenv(name); locale && locale[0] >= 'a' && locale[0] <= 'z') return {locale, 2};
  return "en";
}

std::int32_t Platform::GetUTCDelta() {
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  const long hour = 3600;
  const long offset = local.tm_gmtoff;
  // Rounds down to whole hours, below zero too, where plain division would round up: 19800 s
  // becomes 18000 / 3600 = 5, and -12600 s becomes -14400 / 3600 = -4.
  return std::int32_t((offset - ((offset % hour) + hour) % hour) / hour % 24);
}

std::string Platform::GetRemoteHeader() {
  const std::string version = Settings::GAME_DEBUG_SKIP_UPDATE_CHECK ? "999999.0.0" : Settings::VERSION();
  return version + ";" + std::to_string(std::int32_t(Get()));
}

}  // namespace game
