// The part of ExtFiles that talks to the servers.

#include <algorithm>
#include <filesystem>
#include <system_error>

#include "assets/files/ext_files.h"
#include "assets/files/hash.h"
#include "assets/files/patches.h"
#include "core/coding/stream.h"
#include "core/log.h"
#include "core/text/version_utils.h"
#include "engine/base/error.h"
#include "engine/device/files.h"
#include "net/http_client.h"
#include "records/json.h"
#include "records/net/account_calls.h"
#include "records/net/remote_error.h"

namespace game {
namespace {

namespace fs = std::filesystem;

// The manifest lies in the same folder as the files it lists, which is why StaysBelow refuses an
// item of this name.
constexpr const char* MANIFEST_FILE = "manifest.json";

// StaysBelow is true for a plain relative path that no file system reads as leaving its folder.
bool StaysBelow(const std::string& path) {
  // A backslash separates folders on some platforms, and a trailing "~" marks the unfinished
  // output of TryApplyDelta. Comparing with the normal form refuses detours: "a/../b" becomes "b"
  // and so differs.
  return !path.empty() && path.find('\\') == path.npos && path != MANIFEST_FILE && !path.ends_with('~') &&
         Below("/", path) && fs::path(path).lexically_normal() == fs::path(path);
}

// FindUnsafePath names the first thing in a manifest that must not be followed, if there is any.
std::optional<std::string> FindUnsafePath(const ConfExtFilesManifest& manifest) {
  // The version becomes a part of the download address, so nothing but digits and dots may stand
  // in it.
  if (manifest.version.find_first_not_of("0123456789.") != std::string::npos) return "version " + manifest.version;
  for (const ConfExtFilesManifestItem& item : manifest.items) {
    if (!StaysBelow(item.path)) return item.path;
    // A diff of size 0 has no patch to fetch; it only says that the packed copy is current, so its
    // path is never used.
    for (const ConfExtFilesManifestDiff& diff : item.diffs)
      if (diff.size != 0 && !StaysBelow(diff.path)) return diff.path;
  }
  return std::nullopt;
}

template <class Call>
void AskForTrack(Call& call, const ExtFiles& track) {
  call.req.track_strid = track.id;
}

// DownloadWhole takes the place of a patch that can't be applied.
Task<bool> DownloadWhole(ExtFiles::DownloadFile item, FileDownload::ProgressCb progress) {
  // Without an address there is nothing to fetch, and a checksum of 0 counts as unknown, so the
  // result could not be verified.
  if (item.base_item_url.empty() || item.delta_dest_crc == 0) co_return false;
  const auto download = co_await FileDownload::Download(item.base_item_url, item.delta_dest, item.delta_dest_crc,
                                                        item.delta_dest_size, progress);
  co_return download.IsOk();
}

// Turns an exception into a failed result. Full storage gets its own code, so that callers can
// tell it from other errors; otherwise `download_error` stays as it was.
void Fail(ExtFiles::SyncResult& result, const std::exception& what) {
  result.error = what.what();
  const auto* const error = dynamic_cast<const std::system_error*>(&what);
  if (error && IsStorageFullException(error->code())) result.download_error = FileDownload::ErrorCode::StorageFull;
}

}  // namespace

Task<ExtFiles::ManifestResult> ExtFiles::RetrieveManifest(HttpClient& client) {
  ManifestResult result;
  // The result then has neither a manifest nor an error message.
  if (!allow_remote) co_return result;
  RPC_GET_LATEST_EXTFILES call;
  AskForTrack(call, *this);
  if (!co_await client.Call(call)) {
    result.error = RemoteErrorOf(call)->ToString();
    co_return result;
  }
  if (const auto unsafe = FindUnsafePath(call.rsp.manifest)) {
    result.error = "The manifest of " + id + " leaves its folder: '" + *unsafe + "'";
    co_return result;
  }
  // Only a manifest that has passed the path check is remembered. The member is assigned first,
  // and the result receives a copy of it.
  result.manifest = last_remote_manifest = std::move(call.rsp.manifest);
  co_return result;
}

Task<bool> ExtFiles::RefreshManifest(HttpClient& client) {
  RPC_GET_LATEST_EXTFILES_VERSION call;
  AskForTrack(call, *this);
  if (!co_await client.Call(call)) co_return false;
  const ConfExtFilesManifest* local = GetFreshestManifest();
  // Asking for the version first spares fetching the manifest when the local one is as new or
  // newer. Having none counts as "1.0.0", so a remote "1.0.5" goes on to the next step.
  if (VersionUtils::Compare(local ? local->version : "1.0.0", call.rsp.version) >= 0) co_return true;
  // With no paths but with `force`, no file is downloaded; the call just stores the new manifest
  // in the override folder. A failure to reach the server is reported instead of falling back on a
  // local manifest.
  const SyncResult result = co_await SyncExplicitFiles(client, {}, {}, true, true);
  co_return result.IsOk();
}

Task<ExtFiles::SyncResult> ExtFiles::Sync(HttpClient& client, SyncCb scb) {
  ManifestResult remote = co_await RetrieveManifest(client);
  if (!remote.CanSync()) co_return SyncResult{.error = remote.error};
  co_return co_await DoSync(std::move(*remote.manifest), std::move(scb));
}

// Brings the whole track to the state of `remote`. Everything is collected in a separate folder
// that replaces the override folder at the end, so files of two versions never mix.
Task<ExtFiles::SyncResult> ExtFiles::DoSync(ConfExtFilesManifest remote, SyncCb scb) {
  const ConfExtFilesManifest& base = RequireBaseManifest();
  SyncResult result{.bundle_version = remote.version};
  try {
    const auto over = GetManifest(Mode::OVER);
    if (over && AreEqual(&*over, &remote)) {
      Log::Info("Ext.files '" + id + "' are in sync (over_manifest == remote_manifest)");
      co_return result;
    }
    if (AreEqual(&base, &remote)) {
      Log::Info("Ext.files '" + id + "' are in sync (base_manifest == remote_manifest)");
      fs::remove_all(DirOverride());  // what was downloaded before would hide them
      // Content changes here only if there were overrides to remove.
      result.new_content = over.has_value();
      co_return result;
    }
    const std::string new_dir = PrepareNewDir(remote);
    result =
        co_await DownloadFiles(GetFilesToDownload(new_dir, remote, nullptr), std::move(result), std::move(scb), {});
    // Files that have come stay for the next attempt; until all of them are there, the old files serve.
    if (!result.IsOk()) co_return result;
    // A folder can't be renamed onto one that still has files, so the old one goes first. The
    // manifest that PrepareNewDir wrote moves along with the files.
    fs::remove_all(DirOverride());
    // Both names end with a slash, because file names are appended to them; the rename takes them
    // without it.
    fs::rename(new_dir.substr(0, new_dir.size() - 1), DirOverride().substr(0, DirOverride().size() - 1));
    result.new_content = true;
  } catch (const std::exception& what) {
    Fail(result, what);
  }
  co_return result;
}

// Plans the downloads that would complete `new_dir`, without starting them. The folder is both
// where finished files are looked for and where new ones go, so passing the override folder tells
// what is missing there. A null `explicit_paths` means all items, an empty list none.
std::vector<ExtFiles::DownloadFile> ExtFiles::GetFilesToDownload(const std::string& new_dir,
                                                                 const ConfExtFilesManifest& remote,
                                                                 const std::vector<std::string>* explicit_paths) {
  std::vector<DownloadFile> files;
  const std::string root = HTTP_ROOT + "/" + remote.version + "/";
  for (const ConfExtFilesManifestItem& item : remote.items) {
    if (explicit_paths && std::ranges::find(*explicit_paths, item.path) == explicit_paths->end()) continue;
    if (!ShouldSync(item)) continue;
    const ConfExtFilesManifestDiff* diff = FindCompatibleDiff(item);
    if (diff && diff->size == 0) continue;  // the packed copy is current
    // Files that an earlier attempt has finished are not fetched again.
    if (FileCheckIntegrity(new_dir + item.path, item.crc)) continue;
    DownloadFile& file = files.emplace_back();
    file.base_item_url = root + item.path;
    file.manifest_path = item.path;
    if (!diff) {
      file.url = file.base_item_url;
      file.dest = new_dir + item.path;
      file.size = item.size;
      file.crc = item.crc;
      continue;
    }
    // Here `dest` is the patch and `delta_dest` the file made from it. `size` is the patch's, so
    // progress counts the bytes that really travel, while `manifest_path` still names the item, by
    // which callers match it.
    file.url = root + diff->path;
    file.dest = new_dir + diff->path;
    file.size = diff->size;
    file.crc = diff->crc;
    file.is_delta = true;
    file.delta_dest = new_dir + item.path;
    file.delta_dest_crc = item.crc;
    file.delta_dest_size = item.size;
    file.delta_base = item.path;
  }
  return files;
}

const ConfExtFilesManifestDiff* ExtFiles::FindCompatibleDiff(const ConfExtFilesManifestItem& item) const {
  // Takes the first diff whose version ends in ".0": "1.1.0" fits, "1.0.5" does not. Patches are
  // applied to the packed copy, so without one the whole file is needed.
  const auto diff = std::ranges::find_if(item.diffs, [](const auto& one) { return one.version.ends_with(".0"); });
  return diff != item.diffs.end() && Exists(Mode::BASE, item.path) ? &*diff : nullptr;
}

std::string ExtFiles::PrepareNewDir(const ConfExtFilesManifest& remote) {
  const std::string new_dir = DirNew();
  std::optional<ConfExtFilesManifest> staged;
  try {
    staged = GetManifest(Mode::NEW);
  } catch (const Error&) {
    // A write was interrupted: the folder is begun anew.
  }
  // What is in the folder may be reused only if it was collected for this very manifest; otherwise
  // it is emptied.
  if (!staged || !AreEqual(&*staged, &remote)) {
    fs::remove_all(new_dir);
    fs::create_directories(new_dir);
    // The manifest is written before any download, so that the next attempt can recognise the
    // folder. Throwing a system_error lets Fail detect full storage.
    if (const auto error = WriteFile(new_dir + MANIFEST_FILE, ToJson(remote))) throw std::system_error(error);
  }
  return new_dir;
}

void ExtFiles::MoveNewFile(const std::string& src_dir, const std::string& dst_dir, const std::string& file_rel_path) {
  const fs::path source = src_dir + file_rel_path, destination = dst_dir + file_rel_path;
  // A file that is not there has been moved already or has not come, so repeated calls do no harm.
  if (!fs::exists(source)) return;
  fs::create_directories(destination.parent_path());
  fs::rename(source, destination);
}

Task<ExtFiles::SyncResult> ExtFiles::SyncExplicitFiles(HttpClient& client, std::vector<std::string> paths, SyncCb scb,
                                                       bool force_remote_manifest, bool force) {
  if (paths.empty() && !force) co_return SyncResult();
  ManifestResult remote = co_await RetrieveManifest(client);
  if (!remote.CanSync()) {
    if (force_remote_manifest) co_return SyncResult{.error = remote.error};
    // Without the server, the files are completed by a manifest that is already known.
    const ConfExtFilesManifest* fallback = GetFallbackManifest();
    remote.manifest = fallback ? *fallback : RequireBaseManifest();
  }
  co_return co_await DoSyncExplicitFiles(std::move(*remote.manifest), std::move(paths), std::move(scb));
}

Task<ExtFiles::SyncResult> ExtFiles::DoSyncExplicitFiles(ConfExtFilesManifest remote, std::vector<std::string> paths,
                                                         SyncCb scb) {
  RequireBaseManifest();
  SyncResult result{.bundle_version = remote.version};
  try {
    const std::string override_dir = DirOverride();
    // Suppose a, b and c are asked for. If a is current in the override folder, it is dropped
    // here. If b was finished in the new folder earlier, it is not downloaded again, but the loop
    // below moves it. Only c is downloaded, and `put_in_place` moves it.
    FilterOutAlreadyDownloadedFiles(paths, GetFilesToDownload(override_dir, remote, &paths));
    const std::string new_dir = PrepareNewDir(remote);
    // Each file is moved as soon as it is ready, so those that have come can be used even if a
    // later one fails. The folder names are copied into the function.
    std::function<void(const DownloadFile&)> put_in_place = [new_dir, override_dir](const DownloadFile& item) {
      MoveNewFile(new_dir, override_dir, item.manifest_path);
    };
    result = co_await DownloadFiles(GetFilesToDownload(new_dir, remote, &paths), std::move(result), std::move(scb),
                                    std::move(put_in_place));
    // An earlier start may have ended between a file's last byte and its move.
    for (const std::string& path : paths) MoveNewFile(new_dir, override_dir, path);
    // Parts that a broken download has brought stay for the next attempt, which wants to find the same manifest beside
    // them.
    if (const auto error = WriteFile(override_dir + MANIFEST_FILE, ToJson(remote))) throw std::system_error(error);
    if (result.IsOk()) fs::remove_all(new_dir);
    // This holds after a failed download too, since some files may be in place by then and the
    // manifest has been written.
    result.new_content = true;
  } catch (const std::exception& what) {
    Fail(result, what);
  }
  co_return result;
}

void ExtFiles::FilterOutAlreadyDownloadedFiles(std::vector<std::string>& paths,
                                               const std::vector<DownloadFile>& missing_overrides) {
  // What stays is missing or outdated in the override folder. Paths that the manifest does not
  // list go as well.
  std::erase_if(paths, [&](const std::string& path) {
    return std::ranges::none_of(missing_overrides,
                                [&](const DownloadFile& missing) { return missing.manifest_path == path; });
  });
}

bool ExtFiles::CheckRemoteFilesInSync(const std::vector<std::string>& paths) {
  const ConfExtFilesManifest* manifest = GetFreshestManifest();
  // Only the plan is made, nothing is fetched: an empty plan means in sync, and so does having no
  // manifest.
  return !manifest || GetFilesToDownload(DirOverride(), *manifest, &paths).empty();
}

Task<ExtFiles::SyncResult> ExtFiles::DownloadFiles(std::vector<DownloadFile> to_download, SyncResult result, SyncCb scb,
                                                   std::function<void(const DownloadFile&)> OnItemReady) {
  std::int64_t total = 0, finished = 0;
  for (const DownloadFile& item : to_download) total += item.size;
  result.expected_size_bytes = total;
  for (const DownloadFile& item : to_download) {
    // The callback refers to `result`, `item` and `scb`, which live in this coroutine, but copies
    // `finished` as it was before the item.
    FileDownload::ProgressCb progress = [&result, &item, &scb, total, finished](float fraction) {
      // With files of 11 and 22 bytes, half of the second gives 11 + 22 * 0.5 = 22 of 33.
      const auto done = finished + std::int64_t(double(item.size) * std::clamp(fraction, 0.f, 1.f));
      result.downloaded_size_bytes = done;
      if (scb) scb(total, done, item.manifest_path);
    };
    const auto download = co_await FileDownload::Download(item.url, item.dest, item.crc, item.size, progress);
    finished += item.size;
    if (download.HasError()) {
      result.error = "Could not download " + item.url + ": " + download.error;
      result.download_error = download.code;
      co_return result;
    }
    if (item.is_delta) {
      const std::string reason = co_await TryApplyDelta(item);
      if (!reason.empty()) {
        Log::Error("Error applying delta: '" + reason + "', attempting full file download");
        // The same callback serves again, so the whole file is shown within the share of the total
        // that the patch had.
        const bool is_here = co_await DownloadWhole(item, progress);
        if (!is_here) {
          // The message tells why the patch failed, not why the whole file did not come.
          result.error = reason;
          co_return result;
        }
      }
    }
    result.downloaded_size_bytes = finished;
    // By now the finished file is under its final name, whether it came whole or was patched.
    if (OnItemReady) OnItemReady(item);
  }
  co_return result;
}

// Answers with an empty string on success, otherwise with the reason, upon which DownloadFiles
// tries the whole file.
Task<std::string> ExtFiles::TryApplyDelta(DownloadFile item) {
  // The worker owns what it uses; it touches nothing but its files.
  const std::string made = item.delta_dest + "~";
  const std::string base = GameFolders().packed / id / item.delta_base;
  auto patch = [base, patch_path = item.dest, made, largest = item.delta_dest_size] {
    return DoTryPatch(DiffType::BSDIFF, base, patch_path, made, largest);
  };
  const std::string problem = co_await OnWorker(patch);
  std::error_code error, ignored;
  std::string reason;
  if (!problem.empty()) {
    reason = "Delta was not applied: " + item.dest + " " + problem;
  } else if (!Hash::CheckFileCRC32(made, item.delta_dest_crc)) {
    reason = "Delta application checksum doesn't match";
  } else {
    // The output gets its final name only after its checksum has matched, so a half-made file
    // never passes for a finished one.
    fs::rename(made, item.delta_dest, error);
    if (error) reason = error.message();
  }
  // After a successful rename there is nothing left to remove here, and errors are ignored. The
  // patch goes in either case, since DoSync would otherwise move it along with the folder.
  fs::remove(made, ignored);
  fs::remove(item.dest, ignored);
  co_return reason;
}

}  // namespace game
