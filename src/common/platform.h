// Platform answers what the game runs on: the system, the store that the build is made for, folders and the network.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

#include "records/analytics/ab_tests_enums.h"

namespace game {

class Platform {
 public:
  enum class Reachability : std::int32_t { NotReachable = 0, ViaCarrierData = 1, ViaLocalNetwork = 2 };

  static void Init(EnumPlatform store_flavor, std::string_view package_id);

  static EnumPlatform Get() { return store; }
  static bool IsiOS() { return false; }
  static bool IsAndroid() { return false; }
  static bool IsMobile() { return IsiOS() || IsAndroid(); }
  static bool IsAmazon() { return IsAndroid() && store == EnumPlatform::AMAZON; }
  static bool IsSamsung() { return IsAndroid() && store == EnumPlatform::SAMSUNG; }
  static bool IsHuawei() { return IsAndroid() && store == EnumPlatform::HUAWEI; }
  static bool UsesGoogleBilling() { return IsAndroid() && store == EnumPlatform::GPLAY; }
  static bool UsesFirebase() { return !IsHuawei(); }
  static bool IsEditor() { return false; }
  static bool IsIOSSimulator() { return false; }
  static bool IsStandalone() { return true; }
  static bool IsBluestacks() { return false; }
  static std::int32_t GetIOSVersion() { return 0; }
  static std::int32_t GetAndroidApiLevel() { return 0; }
  static bool IsAndroidBuiltForUpload() { return false; }
  static bool IsAdHocBuild() { return IsAndroidBuiltForUpload(); }
  static void AndroidMoveAppToBackground() {}  // a desktop's window manager does this for the player

  static std::filesystem::path GetStreamingAssetsPathForBuilds() { return GetStreamingAssetsPath(); }
  static std::filesystem::path GetPersistentPath(std::string_view relative);
  static std::filesystem::path GetStreamingAssetsPath();

  static std::string DeviceModel();
  static std::string DeviceLanguage();  // as an ISO code, "en"

  static std::int32_t GetUTCDelta();  // the local time zone's offset in whole hours

  static Reachability GetInternetReachability();  // without servers nothing can be out of reach
  static bool InternetIsTurnedOff() { return GetInternetReachability() == Reachability::NotReachable; }
  static bool InternetIsWiFi() { return GetInternetReachability() == Reachability::ViaLocalNetwork; }

  // GetRemoteHeader gives the client's version and store, as every call to a server carries them.
  static std::string GetRemoteHeader();

  inline static EnumPlatform store = EnumPlatform::GPLAY;
  inline static std::string BundleIdentifier;
  static std::function<Reachability()> reachability;  // tests and the settings put their own here
};

}  // namespace game
