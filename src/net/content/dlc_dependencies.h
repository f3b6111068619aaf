// DLCDependencies knows the bundles that are downloaded on demand: which of them the player needs now, whether they are
// here, and how they come.
//
// Features say what they need by their resolvers. A short name is a bundle's name in the configuration, its full name
// is that of its file.
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "assets/files/ext_files.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "net/content/dlc_resolvers.h"
#include "records/analytics/event_bases_enums.h"
#include "records/save/services_enums.h"
#include "records/world/presentation_enums.h"

namespace game {

struct DataGame;
class HttpClient;
struct ConfAssetBundleRule;
struct ConfAssetBundles;
struct ConfCameraBoundsDeps;

class DLCDependencies {
 public:
  // SyncStatus tells whether bundles are here, and if not, whether they can come over this connection.
  enum class SyncStatus { SyncedOK, MissingCanSyncNow, MissingNeedWiFi };
  enum class SyncEvent { Started, Progress, Optimize, Complete, Error, FileDownloaded };
  using Activity = DLCActivity;
  static constexpr const char* FONTS_BUNDLE = "ui_shared_fonts";
  // SIDE_ACTIVITIES_ALWAYS_REQUIRE lists what every side activity needs beside its own.
  inline static const BundleNames SIDE_ACTIVITIES_ALWAYS_REQUIRE{"ui_event_shared", "ui_event_shared_prefabs",
                                                                 FONTS_BUNDLE};

  // IWindows is what players see of a download.
  class IWindows {
   public:
    virtual ~IWindows() = default;
    virtual void OpenSplashScreen() = 0;
    virtual void CloseSplashScreen() = 0;
    virtual void PostDownloadProgressSplashScreen(SyncEvent evt, float progress, const std::string& current_file) = 0;
    virtual void ShowLongLoadingIndicator(bool with_tint) = 0;
    virtual void CloseLongLoadingIndicator() = 0;
    // HandleStorageFullError and HandleGenericError end when the player has closed the window.
    virtual Task<void> HandleStorageFullError() = 0;
    virtual Task<void> HandleGenericError() = 0;
    virtual void PromptDownload(std::function<void()> download, std::function<void()> reject) = 0;
    // Begins to measure a download. The function that it answers is called with the result.
    virtual std::function<void(const ExtFiles::SyncResult&)> StartMeasurement(EnumDownloadType type) = 0;
  };

  // Context holds what features say of their bundles. Any of its members may be absent.
  struct Context {
    std::shared_ptr<GlobalDLCDeps> global_registry;
    std::shared_ptr<const IStoryDLCDeps> story_deps;
    std::array<std::shared_ptr<const ISideActivityDLCResolver>, static_cast<std::size_t>(Activity::Count)> activities;
  };

  explicit DLCDependencies(std::shared_ptr<IWindows> windows) : windows_(std::move(windows)) {}

  // Configure without `use_dlc` means that nothing is ever missing. The rules belong to the configuration.
  void Configure(const ConfAssetBundles& conf, HttpClient& client, bool use_dlc);
  void Reset();  // what was asked for stays known
  void ProvideContext(Context context);
  void ProvideHotfixConfig(const ConfDLCHotfix& hotfix);
  void Load(const DataGame& data_game);
  void Save(DataGame& data_game) const;

  // Single bundles
  EnumDLCBundleStatus GetCurrentStatus(const std::string& bundle_name) const;
  void RequestExplicitly(const std::string& bundle_name);
  void RequestExplicitly(const BundleNames& bundle_names);
  void RequestSpecialOfferDependencies(std::uint32_t special_offer_id) { RequestEntity(special_offer_id); }
  void RequestCollectionGroupDependencies(std::uint32_t group_id) { RequestEntity(group_id); }
  void RefreshRequestedBundleStatus(const std::string& bundle_name);

  // Presence of bundles
  SyncStatus CheckRemoteFilesInSync(const BundleNames& names_list) const;
  bool CheckEssentialsAtGameStart();
  bool CheckEssentialsForLocReload() { return CheckEssentialsAtGameStart(); }
  SyncStatus CheckEssentials(Activity activity) const;
  SyncStatus CheckIncomingEssentials(Activity activity) const;
  bool CheckEssentialsWithUI(Activity activity);             // offers the download if not
  SyncStatus CheckEssentials(BundleNames deps_names) const;  // with what side activities always need
  SyncStatus CheckCollectionGroupEssentials(std::uint32_t group_id) const;
  bool CheckDependencies(Activity activity) const;  // without what side activities always need
  bool CheckRegattaDependencies() const { return CheckDependencies(Activity::Regatta); }
  bool CheckChapter(std::uint32_t chapter_id) const;
  bool CheckMesaDependencies(std::uint32_t mesa_id) const { return CheckEntity(mesa_id); }
  bool CheckSpecialOfferDependencies(std::uint32_t special_offer_id) const { return CheckEntity(special_offer_id); }
  EnumCameraBoundsStage GetAvailableCameraBounds(const ConfCameraBoundsDeps& conf) const;

  // Downloads, one at a time
  bool SyncIsInProgress() const { return sync_in_progress; }
  Task<void> SyncEssential();  // until all is here; cancelled when the game begins anew meanwhile
  Task<void> SyncEssentialWithUI();
  Task<void> SyncEssentialWithIndicator(bool with_tint);
  Task<void> TrySyncAllInBackground();
  Task<ExtFiles::SyncResult> PerformSync(BundleNames names_to_sync);
  void PromptDownload(std::function<void(bool downloads)> on_prompt_complete);

  Event<SyncEvent, float /*progress*/, const std::string& /*current_file*/> OnSyncEvent;

 private:
  struct BundleSpec {
    const ConfAssetBundleRule* rule;
    std::int32_t index_in_config;
  };

  const BundleSpec* FindSpec(std::string_view bundle_name) const;
  std::int32_t GetDownloadPriority(const BundleSpec& spec) const;
  static std::string FullName(const BundleSpec& spec);
  std::optional<std::string> ToBundleFullName(const std::string& bundle_name) const;
  std::vector<std::string> ResolveDependenciesNames(const BundleNames& names) const;

  void SetCurrentStatus(const std::string& bundle_name, EnumDLCBundleStatus status);
  EnumDLCBundleStatus ResolveStatusForRequestedBundle(const std::string& bundle_name) const;
  void RefreshRequestedBundlesStatus();
  void AddExplicitlyRequestedBundles(BundleNames& out_names_list);

  const ISideActivityDLCResolver* Resolver(Activity activity) const;
  BundleNames ResolveEssentials(bool at_game_start);
  BundleNames GetBundleNamesForBackgroundSync();
  void RequestEntity(std::uint32_t entity_id);
  bool CheckEntity(std::uint32_t entity_id) const;
  void NotifyDownloadProgress(std::int64_t total_size, std::int64_t downloaded_size, const std::string& current_file);

  std::shared_ptr<IWindows> windows_;
  std::vector<BundleSpec> all_remote_bundles;  // as they are downloaded
  HttpClient* gateway = nullptr;
  Context context_;
  const ConfDLCHotfix* hotfix = nullptr;
  std::int32_t restarts = 0;
  bool sync_in_progress = false;
  bool crc_check_in_progress = false;
  std::map<std::string, EnumDLCBundleStatus> bundle_statuses;
  std::set<std::string> bundles_explicitly_requested;  // by a missing asset, an offer, a script
  // `currently_downloaded` and `last_downloaded_bundle` tell of the running or else the last download.
  std::map<std::string, std::string> currently_downloaded;  // short names by their files
  std::string last_downloaded_bundle;
};

constexpr bool IsOK(DLCDependencies::SyncStatus status) {
  return status == DLCDependencies::SyncStatus::SyncedOK;
}

}  // namespace game
