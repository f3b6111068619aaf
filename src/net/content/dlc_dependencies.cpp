/*
 * Keeps track of the asset bundles that are downloaded on demand: who needs them, what state they
 * are in and when they are fetched. Configure fills the list of bundles and drops the old context,
 * so ProvideContext and ProvideHotfixConfig come after it. The checks collect names from the
 * story, the activities and explicit requests, and ask whether their files are in sync. Downloads
 * go through PerformSync, one at a time, which records the states as it goes. Longer work compares
 * `restarts` with the value it began with, because a Reset may come while it waits.
 */
#include "net/content/dlc_dependencies.h"

#include <algorithm>
#include <set>

#include "assets/asset_loading.h"
#include "assets/assets.h"
#include "assets/files/hash.h"
#include "common/platform.h"
#include "common/settings.h"
#include "core/log.h"
#include "engine/base/busy.h"
#include "net/http_client.h"
#include "records/content/bundles.h"
#include "records/save/state.h"
#include "records/world/presentation.h"

namespace game {
namespace {

using Status = EnumDLCBundleStatus;
constexpr std::int32_t DLPRIO_STEP_PER_CHAPTER = 10000;
constexpr std::int32_t DLPRIO_SIDE_ACTIVITY_SINCE_CHAPTER = 3;
constexpr std::size_t LONGEST_SAVED_NAME = 128;

BundleNames NeedsOfStory(const ConfDLCHotfix* hotfix, const IStoryDLCDeps* story, bool at_game_start) {
  BundleNames names;
  if (hotfix) AppendNames(names, hotfix->require_for_everyone);
  if (story) story->ResolveEssentials(at_game_start, names);
  return names;
}

}  // namespace

void DLCDependencies::Configure(const ConfAssetBundles& conf, HttpClient& client, bool use_dlc) {
  Reset();
  gateway = &client;
  // The list stays empty then, so CheckRemoteFilesInSync finds nothing missing and the background
  // sync has nothing to do.
  if (!use_dlc) return;
  // A spec points into `conf`, which must therefore outlive the list. Its index counts all rules,
  // not just those on demand.
  for (std::size_t i = 0; i < conf.bundle_rules.size(); ++i)
    if (conf.bundle_rules[i].on_demand)
      all_remote_bundles.push_back({&conf.bundle_rules[i], static_cast<std::int32_t>(i)});
}

void DLCDependencies::Reset() {
  // SyncEssential and TrySyncAllInBackground compare this count after they have waited, and stop
  // when it has moved on.
  ++restarts;
  all_remote_bundles.clear();
  context_.story_deps = nullptr;
  context_.activities = {};  // they know managers that a restart destroys
  gateway = nullptr;
  hotfix = nullptr;  // a restart may bring another configuration
}

void DLCDependencies::ProvideContext(Context context) {
  context_ = std::move(context);
  if (!context_.story_deps) return;
  // The sort is stable, so bundles of the same chapter keep the order of the configuration.
  std::ranges::stable_sort(all_remote_bundles, {},
                           [this](const BundleSpec& spec) { return GetDownloadPriority(spec); });
}

// The registry hears of the hotfix only if the context is already there. The hotfix itself is
// borrowed and must last until the next Reset.
void DLCDependencies::ProvideHotfixConfig(const ConfDLCHotfix& added) {
  if (context_.global_registry) context_.global_registry->AddHotfixConfig(added);
  hotfix = &added;
}

// Bundles of the first chapters come first, then those that no chapter needs, then the rest of the story.
std::int32_t DLCDependencies::GetDownloadPriority(const BundleSpec& spec) const {
  if (!context_.story_deps) return 0;
  const std::int32_t chapter = context_.story_deps->GetEarliestChapterIndex(spec.rule->asset_bundle);
  if (chapter >= 0) return chapter * DLPRIO_STEP_PER_CHAPTER;
  // With the rule at index 5 this gives 3 * 10000 - 1 - 5 = 29994: after chapter index 2 at 20000,
  // before chapter index 3 at 30000. Among these bundles a later rule gets the smaller number. The
  // scheme holds while there are fewer than 10000 rules.
  return DLPRIO_SIDE_ACTIVITY_SINCE_CHAPTER * DLPRIO_STEP_PER_CHAPTER - 1 - spec.index_in_config;
}

// Needs the list from Configure: without a spec, a bundle's file can't be looked for and its saved
// status is believed.
void DLCDependencies::Load(const DataGame& data_game) {
  for (const DataDLCBundleStatus& row : data_game.dlc_bundle_status) {
    if (row.bundle_name == "characters_object") continue;  // there is no such bundle any more
    Status status = row.status;
    // The save may come from another device.
    const BundleSpec* spec = FindSpec(row.bundle_name);
    if (status == Status::DownloadedOK && spec && !ExtFiles::Exists(FullName(*spec))) status = Status::Unknown;
    // No download survives a restart, so an explicit request that was queued or under way waits
    // again. So does one whose file was found missing just above: DownloadedOK becomes Unknown
    // there and RequestedWaiting here. Errors and missing specs keep their status.
    if (row.was_requested_explicitly) {
      const bool is_on_its_way = status == Status::RequestedDownloadQueued || status == Status::Downloading;
      if (is_on_its_way || status == Status::Unknown) status = Status::RequestedWaiting;
      bundles_explicitly_requested.insert(row.bundle_name);
    }
    bundle_statuses[row.bundle_name] = status;
  }
}

void DLCDependencies::Save(DataGame& data_game) const {
  data_game.dlc_bundle_status.clear();
  for (const auto& [name, status] : bundle_statuses) {
    DataDLCBundleStatus& row = data_game.dlc_bundle_status.emplace_back();
    row.bundle_id = Hash::CRC32(name);
    row.bundle_name = name.substr(0, LONGEST_SAVED_NAME);
    row.status = status;
    row.was_requested_explicitly = bundles_explicitly_requested.contains(name);
  }
}

// The pointer leads into the list, so it holds until Configure, Reset or ProvideContext changes or
// sorts that list. Null means that the bundle is not a remote one.
const DLCDependencies::BundleSpec* DLCDependencies::FindSpec(std::string_view bundle_name) const {
  const auto found = std::ranges::find(all_remote_bundles, bundle_name, [](const BundleSpec& spec) -> std::string_view {
    return spec.rule->asset_bundle;
  });
  return found == all_remote_bundles.end() ? nullptr : &*found;
}

// The name of the file depends on the compression variant the loader picks, so checks on disk must
// use this and not the bundle's plain name.
std::string DLCDependencies::FullName(const BundleSpec& spec) {
  return AssetLoading::BundleFullName(spec.rule->asset_bundle, Assets::loader().GetCompressionVariant(*spec.rule));
}

std::optional<std::string> DLCDependencies::ToBundleFullName(const std::string& bundle_name) const {
  if (const BundleSpec* spec = FindSpec(bundle_name)) return FullName(*spec);
  static std::set<std::string> told;  // some ask every frame
  if (told.insert(bundle_name).second)
    Log::Error("Asset bundle named " + bundle_name + " requested but there's no such spec");
  return std::nullopt;
}

// A name without a spec is logged once and left out, so the result may be shorter than the list
// given.
std::vector<std::string> DLCDependencies::ResolveDependenciesNames(const BundleNames& names) const {
  std::vector<std::string> full_names;
  for (const std::string& name : names)
    if (const auto full_name = ToBundleFullName(name)) AppendNames(full_names, {*full_name});
  return full_names;
}

Status DLCDependencies::GetCurrentStatus(const std::string& bundle_name) const {
  const auto found = bundle_statuses.find(bundle_name);
  return found == bundle_statuses.end() ? Status::Unknown : found->second;
}

void DLCDependencies::SetCurrentStatus(const std::string& bundle_name, Status status) {
  bundle_statuses[bundle_name] = status;
  // The mark outlives the status: once the bundle is downloaded it still counts as requested, is
  // saved as such and is checked again in later syncs.
  if (status == Status::RequestedWaiting) bundles_explicitly_requested.insert(bundle_name);
}

// The order matters: without a spec there is no file name to look up, and a file that the manifest
// doesn't know can't be fetched. RefreshRequestedBundlesStatus tries both of these cases again
// later.
Status DLCDependencies::ResolveStatusForRequestedBundle(const std::string& bundle_name) const {
  const auto full_name = ToBundleFullName(bundle_name);
  if (!full_name) return Status::RequestedMissingInConfig;
  if (!ExtFiles::IsKnownFile(*full_name)) return Status::RequestedMissingInManifest;
  return ExtFiles::Exists(*full_name) ? Status::DownloadedOK : Status::RequestedWaiting;
}

void DLCDependencies::RequestExplicitly(const std::string& bundle_name) {
  const Status status = GetCurrentStatus(bundle_name);
  // This relies on the order of the enum's values: whatever lies from RequestedWaiting to
  // DownloadedOK keeps its status and is merely marked as requested. Other statuses, such as
  // Unknown, are worked out afresh.
  if (status >= Status::RequestedWaiting && status <= Status::DownloadedOK)
    bundles_explicitly_requested.insert(bundle_name);
  else
    RefreshRequestedBundleStatus(bundle_name);
}

void DLCDependencies::RequestExplicitly(const BundleNames& bundle_names) {
  for (const std::string& name : bundle_names) RequestExplicitly(name);
}

void DLCDependencies::RequestEntity(std::uint32_t entity_id) {
  BundleNames names;
  if (context_.global_registry) context_.global_registry->Resolve(entity_id, names);
  RequestExplicitly(names);
}

void DLCDependencies::RefreshRequestedBundleStatus(const std::string& bundle_name) {
  SetCurrentStatus(bundle_name, ResolveStatusForRequestedBundle(bundle_name));
}

// The configuration or the manifest may have gained the missing bundles since.
void DLCDependencies::RefreshRequestedBundlesStatus() {
  // Walks a copy, because the refresh writes to the map.
  const auto statuses = bundle_statuses;
  for (const auto& [name, status] : statuses)
    if (status == Status::RequestedMissingInConfig || status == Status::RequestedMissingInManifest)
      RefreshRequestedBundleStatus(name);
}

// The refresh comes first, so that a bundle that has just gained its spec turns to
// RequestedWaiting and is picked up in the same pass. Requested bundles are added even when
// downloaded, since a newer file may be due.
void DLCDependencies::AddExplicitlyRequestedBundles(BundleNames& out_names_list) {
  RefreshRequestedBundlesStatus();
  for (const auto& [name, status] : bundle_statuses)
    if (status == Status::RequestedWaiting || bundles_explicitly_requested.contains(name))
      AppendNames(out_names_list, {name});
}

// An empty list, or a game without remote bundles, counts as in sync. Away from Wi-Fi, one bundle
// whose rule forbids cellular makes the answer MissingNeedWiFi for the whole list, even if the
// file that is missing belongs to another bundle.
DLCDependencies::SyncStatus DLCDependencies::CheckRemoteFilesInSync(const BundleNames& names_list) const {
  if (names_list.empty() || all_remote_bundles.empty()) return SyncStatus::SyncedOK;
  if (ExtFiles::OnDemand().CheckRemoteFilesInSync(ResolveDependenciesNames(names_list))) return SyncStatus::SyncedOK;
  if (Platform::InternetIsWiFi()) return SyncStatus::MissingCanSyncNow;
  const bool needs_wifi = std::ranges::any_of(names_list, [this](const std::string& name) {
    const BundleSpec* spec = FindSpec(name);
    return spec && !spec->rule->bg_sync_over_cellular;
  });
  return needs_wifi ? SyncStatus::MissingNeedWiFi : SyncStatus::MissingCanSyncNow;
}

const ISideActivityDLCResolver* DLCDependencies::Resolver(Activity activity) const {
  return context_.activities[static_cast<std::size_t>(activity)].get();
}

BundleNames DLCDependencies::ResolveEssentials(bool at_game_start) {
  BundleNames names;
  for (const auto& resolver : context_.activities)
    if (resolver) resolver->ResolveDependencies(names);
  AddExplicitlyRequestedBundles(names);
  // The shared bundles are added when an activity or a request has brought in a name. The story is
  // appended after this test, so its needs alone don't pull them in.
  if (!names.empty()) {
    AppendNames(names, SIDE_ACTIVITIES_ALWAYS_REQUIRE);
    if (hotfix) AppendNames(names, hotfix->require_for_any_side_activity);
  }
  AppendNames(names, NeedsOfStory(hotfix, context_.story_deps.get(), at_game_start));
  return names;
}

bool DLCDependencies::CheckEssentialsAtGameStart() {
  return IsOK(CheckRemoteFilesInSync(ResolveEssentials(true)));
}

DLCDependencies::SyncStatus DLCDependencies::CheckEssentials(BundleNames deps_names) const {
  // An activity that needs nothing, or has no resolver, doesn't ask for the shared bundles either,
  // and so passes.
  if (!deps_names.empty()) AppendNames(deps_names, SIDE_ACTIVITIES_ALWAYS_REQUIRE);
  return CheckRemoteFilesInSync(deps_names);
}

DLCDependencies::SyncStatus DLCDependencies::CheckEssentials(Activity activity) const {
  BundleNames names;
  if (const auto* resolver = Resolver(activity)) resolver->ResolveDependencies(names);
  return CheckEssentials(std::move(names));
}

DLCDependencies::SyncStatus DLCDependencies::CheckIncomingEssentials(Activity activity) const {
  BundleNames names;
  if (const auto* resolver = Resolver(activity)) resolver->ResolveDependenciesForIncoming(names);
  return CheckEssentials(std::move(names));
}

// Doesn't wait for the answer or the download: the caller gets false at once and has to ask again
// later.
bool DLCDependencies::CheckEssentialsWithUI(Activity activity) {
  if (IsOK(CheckEssentials(activity))) return true;
  PromptDownload({});
  return false;
}

DLCDependencies::SyncStatus DLCDependencies::CheckCollectionGroupEssentials(std::uint32_t group_id) const {
  BundleNames names;
  if (context_.global_registry) context_.global_registry->Resolve(group_id, names);
  return CheckEssentials(std::move(names));
}

// Unlike CheckEssentials, this leaves out the bundles that side activities share.
bool DLCDependencies::CheckDependencies(Activity activity) const {
  BundleNames names;
  if (const auto* resolver = Resolver(activity)) resolver->ResolveDependencies(names);
  return IsOK(CheckRemoteFilesInSync(names));
}

bool DLCDependencies::CheckEntity(std::uint32_t entity_id) const {
  BundleNames names;
  if (context_.global_registry) context_.global_registry->Resolve(entity_id, names);
  return IsOK(CheckRemoteFilesInSync(names));
}

bool DLCDependencies::CheckChapter(std::uint32_t chapter_id) const {
  BundleNames names;
  if (context_.story_deps) context_.story_deps->ResolveChapterDependencies(chapter_id, names);
  return IsOK(CheckRemoteFilesInSync(names));
}

// The first stage whose bundles are in sync wins, so the order of the stages in the configuration
// is their order of preference. A stage without dependencies matches at once and hides those after
// it.
EnumCameraBoundsStage DLCDependencies::GetAvailableCameraBounds(const ConfCameraBoundsDeps& conf) const {
  if (all_remote_bundles.empty() || conf.stages.empty()) return EnumCameraBoundsStage::Default;
  for (const ConfCameraBoundsStage& stage : conf.stages)
    if (IsOK(CheckRemoteFilesInSync(stage.dlc_deps))) return stage.bounds_stage;
  return EnumCameraBoundsStage::Intro;
}

Task<ExtFiles::SyncResult> DLCDependencies::PerformSync(BundleNames names_to_sync) {
  // Marked before the wait, so that the bundles show as queued while another sync is still
  // running.
  for (const std::string& name : names_to_sync) SetCurrentStatus(name, Status::RequestedDownloadQueued);
  co_await Until{[this] { return !sync_in_progress; }};
  // Tested after the wait, during which the connection may have gone or a Reset may have taken the
  // gateway.
  if (Platform::InternetIsTurnedOff() || !gateway) {
    OnSyncEvent(SyncEvent::Error, 0, "");
    co_return ExtFiles::SyncResult{.error = "No internet connection",
                                   .download_error = FileDownload::ErrorCode::Generic};
  }
  // Nothing is awaited between the wait above and this line, so two waiting syncs can't both
  // begin.
  const Busy syncing(sync_in_progress);
  currently_downloaded.clear();
  last_downloaded_bundle.clear();
  // Progress is reported by file, and this map leads from the file back to its bundle.
  for (const std::string& name : names_to_sync)
    if (const BundleSpec* spec = FindSpec(name)) currently_downloaded[FullName(*spec)] = name;
  OnSyncEvent(SyncEvent::Started, 0, "");
  const ExtFiles::SyncCb progress = [this](std::int64_t total, std::int64_t downloaded, const std::string& file) {
    NotifyDownloadProgress(total, downloaded, file);
  };
  auto result =
      co_await ExtFiles::OnDemand().SyncExplicitFiles(*gateway, ResolveDependenciesNames(names_to_sync), progress);
  if (Settings::GAME_RECOMPRESS_ASSET_BUNDLES) {
    OnSyncEvent(SyncEvent::Optimize, 1, "");
    for (const std::string& name : names_to_sync) co_await Assets::loader().OptimizeAssetBundle(name);
  }
  // If A, B and C are fetched in this order and B fails, NotifyDownloadProgress has already set A
  // to DownloadedOK, B gets DownloadError here, and C stays queued.
  if (!result.IsOk() && !last_downloaded_bundle.empty())
    SetCurrentStatus(last_downloaded_bundle, Status::DownloadError);
  // The last bundle has no successor whose progress would mark it as done, so success sets the
  // whole list here.
  if (result.IsOk())
    for (const std::string& name : names_to_sync) SetCurrentStatus(name, Status::DownloadedOK);
  OnSyncEvent(result.IsOk() ? SyncEvent::Complete : SyncEvent::Error, 1, "");
  co_return result;
}

void DLCDependencies::NotifyDownloadProgress(std::int64_t total_size, std::int64_t downloaded_size,
                                             const std::string& current_file) {
  // With nothing to download the progress is full, which also avoids a division by zero.
  const float progress = total_size > 0 ? static_cast<float>(downloaded_size) / static_cast<float>(total_size) : 1;
  OnSyncEvent(SyncEvent::Progress, progress, current_file);
  const auto found = currently_downloaded.find(current_file);
  if (found == currently_downloaded.end()) return;
  const std::string& bundle = found->second;
  // There is no report that a file is finished. The first progress of another bundle tells it, so
  // the previous one is marked as downloaded here.
  if (!last_downloaded_bundle.empty() && last_downloaded_bundle != bundle) {
    SetCurrentStatus(last_downloaded_bundle, Status::DownloadedOK);
    OnSyncEvent(SyncEvent::FileDownloaded, progress, last_downloaded_bundle);
  }
  last_downloaded_bundle = bundle;
  SetCurrentStatus(bundle, Status::Downloading);
}

// Tries until the sync succeeds or what the player can't do without is there. The names are
// resolved once, for all tries. After each wait the restart count is compared, and a change ends
// in Cancelled instead of a normal return.
Task<void> DLCDependencies::SyncEssential() {
  const BundleNames names = ResolveEssentials(false);
  const auto windows = windows_;
  for (const std::int32_t began = restarts; began == restarts;) {
    const auto commit = windows->StartMeasurement(EnumDownloadType::SplashScreenSyncDLC);
    auto listening = OnSyncEvent.Subscribe([windows](SyncEvent evt, float progress, const std::string& current_file) {
      windows->PostDownloadProgressSplashScreen(evt, progress, current_file);
    });
    const ExtFiles::SyncResult result = co_await PerformSync(names);
    // The splash screen stops listening before an error window may open, and the next try
    // subscribes anew.
    listening.Leave();
    commit(result);
    if (began != restarts) break;
    if (result.IsOk()) co_return;
    Log::ErrorRemote("DLC download error: " + result.error).Forget();
    if (result.download_error == FileDownload::ErrorCode::StorageFull)
      co_await windows->HandleStorageFullError();
    else
      co_await windows->HandleGenericError();
    if (began != restarts) break;
    // Features and a chapter that has not begun wait for their bundles, and the player needn't. Of the others, an older
    // version does for now.
    BundleNames missing = NeedsOfStory(hotfix, context_.story_deps.get(), true);
    // Drops the bundles that have some file on disk, even an outdated one. If A has an old file
    // and B has none, B remains, the check below fails and the download starts over. If nothing
    // remains, the empty list passes.
    std::erase_if(missing, [this](const std::string& name) {
      const BundleSpec* const spec = FindSpec(name);
      return spec && ExtFiles::Exists(FullName(*spec));
    });
    if (IsOK(CheckRemoteFilesInSync(missing))) co_return;
  }
  throw Cancelled();  // the screen belongs to another game, which sees to its own needs
}

Task<void> DLCDependencies::SyncEssentialWithUI() {
  const auto windows = windows_;
  windows->OpenSplashScreen();
  // When this throws Cancelled, the line below is skipped and the splash screen stays open for the
  // game that has taken over.
  co_await SyncEssential();
  windows->CloseSplashScreen();
}

Task<void> DLCDependencies::SyncEssentialWithIndicator(bool with_tint) {
  const auto windows = windows_;
  windows->ShowLongLoadingIndicator(with_tint);
  // The destructor closes the indicator on the way out, even when SyncEssential throws. It holds
  // its own share of the windows, so they are still there at that moment.
  const struct Indicator {
    ~Indicator() { windows->CloseLongLoadingIndicator(); }
    const std::shared_ptr<IWindows> windows;
  } indicator{windows};
  co_await SyncEssential();
}

void DLCDependencies::PromptDownload(std::function<void(bool)> on_prompt_complete) {
  windows_->PromptDownload(
      [this, on_prompt_complete] {
        // The caller hears the answer before the download begins, and nobody waits for the
        // download itself.
        if (on_prompt_complete) on_prompt_complete(true);
        SyncEssentialWithUI().Forget();
      },
      [on_prompt_complete] {
        if (on_prompt_complete) on_prompt_complete(false);
      });
}

BundleNames DLCDependencies::GetBundleNamesForBackgroundSync() {
  BundleNames names;
  if (context_.story_deps) context_.story_deps->GetAllChaptersDependencies(names);
  for (const Activity activity : BACKGROUND_ORDER)
    if (const auto* resolver = Resolver(activity)) resolver->GetAllDependencies(names);
  AddExplicitlyRequestedBundles(names);
  // These are taken only when they have a spec; otherwise the loop below would log an error for
  // them in each background sync.
  for (const std::string& name : SIDE_ACTIVITIES_ALWAYS_REQUIRE)
    if (FindSpec(name)) AppendNames(names, {name});
  const bool has_wifi = Platform::InternetIsWiFi();
  // Away from Wi-Fi, this keeps back the bundles that may not be fetched over cellular. They are
  // looked at again in the next background sync.
  std::erase_if(names, [&](const std::string& name) {
    const BundleSpec* spec = FindSpec(name);
    if (!spec) Log::Error("Bundle " + name + " requested for background sync, but there's no remote spec for it");
    return spec && !has_wifi && !spec->rule->bg_sync_over_cellular;
  });
  return names;
}

Task<void> DLCDependencies::TrySyncAllInBackground() {
  if (all_remote_bundles.empty()) co_return;  // everything came with the program
  if (crc_check_in_progress || sync_in_progress || Platform::InternetIsTurnedOff()) co_return;
  BundleNames names;
  {
    // Guards the check alone: the block ends before PerformSync, which has its own flag.
    const Busy checking(crc_check_in_progress);
    const std::int32_t began = restarts;
    names = GetBundleNamesForBackgroundSync();
    // Each frame checks one bundle: a file may have to be read whole.
    for (std::size_t left = names.size(); left > 0; --left) {
      // Going from the back, an erased name shifts only names that have been checked: of A, B and
      // C, C goes first and A and B keep their places. This counts on no name being listed twice.
      // The name is copied because the erase destroys the original.
      const std::string name = names[left - 1];
      if (IsOK(CheckRemoteFilesInSync({name}))) {
        std::erase(names, name);
        SetCurrentStatus(name, Status::DownloadedOK);
      }
      co_await NextFrame{};
      if (began != restarts) co_return;  // the next game asks for its own
    }
  }
  // Everything is in sync, so listeners get their Complete without a download. The early returns
  // above send no event.
  if (names.empty()) {
    OnSyncEvent(SyncEvent::Complete, 1, "");
    co_return;
  }
  const auto commit = windows_->StartMeasurement(EnumDownloadType::BackgroundSyncDLC);
  commit(co_await PerformSync(names));
}

}  // namespace game
