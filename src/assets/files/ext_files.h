// ExtFiles is one track of the external files: what the game reads at run time beside its code. Each file lies in up to
// three layers: the copy that the build packed, a downloaded copy that takes its place, and a staging copy that a
// running sync fills. A manifest lists each layer's files.
//
// A sync puts a new downloaded layer in place only when it is whole. Paths of a manifest never leave its folder.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "assets/files/file_download.h"
#include "core/coding/stream.h"
#include "engine/base/task.h"
#include "records/content/ext_files.h"
#include "records/meta_data.h"

namespace game {

class HttpClient;

class ExtFiles {
 public:
  enum class Mode { BASE, OVER, NEW };

  // ISyncFilter leaves files of one track out of its syncs and checks.
  class ISyncFilter {
   public:
    virtual ~ISyncFilter() = default;
    virtual bool ShouldSyncItem(const ConfExtFilesManifestItem& item) const = 0;
    virtual std::string GetTargetTrackId() const = 0;
  };

  struct ManifestResult {
    bool IsOk() const { return error.empty(); }
    bool CanSync() const { return error.empty() && manifest; }
    std::string error;
    std::optional<ConfExtFilesManifest> manifest;
  };

  struct SyncResult {
    bool IsOk() const { return error.empty(); }
    std::string error;
    bool new_content = false;
    std::string bundle_version;
    FileDownload::ErrorCode download_error = FileDownload::ErrorCode::OK;
    std::int64_t expected_size_bytes = 0;
    std::int64_t downloaded_size_bytes = 0;
  };
  using SyncCb = std::function<void(std::int64_t total, std::int64_t downloaded, const std::string& file)>;

  // DownloadFile is one planned download: a whole file, or a patch that makes it of the built-in copy.
  struct DownloadFile {
    std::string url, base_item_url;
    std::string dest;
    std::uint32_t size = 0, crc = 0;
    bool is_delta = false;
    std::string delta_dest;
    std::uint32_t delta_dest_crc = 0, delta_dest_size = 0;
    std::string delta_base;
    std::string manifest_path;
  };

  static constexpr const char* PlatformSpecificTrackId = "platform_ext_files_standalone";

  static void Init(const std::string& ext_files_base, bool allow_remote, std::vector<const ISyncFilter*> filters);
  ExtFiles(std::string track_id, const std::string& http_base, bool allow_remote,
           const std::vector<const ISyncFilter*>& filters, bool on_demand_contents);

  // Tracks
  static ExtFiles& Default() { return *Tracks().front(); }
  static ExtFiles& GetById(std::string_view id);  // the default one when there is none
  static ExtFiles& BuiltIn() { return GetById("ext_files"); }
  static ExtFiles& PlatformSpecific() { return GetById(PlatformSpecificTrackId); }
  static ExtFiles& OnDemand() { return GetById("on_demand_files"); }
  static ExtFiles& Lookup(const std::string& rel_path);  // the track that lists the file, or else has it

  // Files, of whichever track serves them
  static bool Exists(const std::string& rel_path) { return Lookup(rel_path).Contains(rel_path); }
  static std::unique_ptr<Stream> GetStream(const std::string& rel_path) {
    return Lookup(rel_path).ResolveStream(rel_path);
  }
  // `Read` takes the downloaded copy or, if that can't be read, the packed one: a broken download would stop every
  // start.
  static void Read(const std::string& rel_path, const std::function<void(std::unique_ptr<Stream>)>& read);
  static std::string GetFilePath(const std::string& rel_path);
  static std::optional<std::string> LoadText(const std::string& path);  // of the built-in copy
  static std::uint32_t LookupCRC32(const std::string& rel_path);        // throws for a file that no manifest lists
  static bool IsKnownFile(const std::string& rel_path);
  template <class T>
  static T LoadMetaStruct(const std::string& path) {
    T record;
    ReadMetaStruct(path, record);
    return record;
  }

  // Files of this track
  bool Contains(const std::string& rel_path) const {
    return Exists(Mode::OVER, rel_path) || Exists(Mode::BASE, rel_path);
  }
  bool Exists(Mode mode, const std::string& rel_path) const;
  std::unique_ptr<Stream> GetStream(Mode mode, const std::string& rel_path) const;  // none where there is no file
  std::unique_ptr<Stream> ResolveStream(const std::string& rel_path) const;
  std::string DirOverride() const;  // with a "/" behind it
  std::string DirNew() const;
  std::string PathOverride(const std::string& rel_path) const { return DirOverride() + rel_path; }
  std::string PathNew(const std::string& rel_path) const { return DirNew() + rel_path; }
  bool FileCheckIntegrity(const std::string& path, std::uint32_t expected_crc);

  // Manifests
  const ConfExtFilesManifest* base_manifest();
  std::optional<ConfExtFilesManifest> GetManifest(Mode mode) const;  // throws when there is one that can't be read
  // The fallback and the freshest manifest may be none, and stay until the next sync.
  const ConfExtFilesManifest* GetFallbackManifest();
  const ConfExtFilesManifest* GetFreshestManifest();
  bool IsManifestVersionCompatible(const ConfExtFilesManifest& over);
  bool IsManifestContentCompatible(const ConfExtFilesManifest& over) const;
  static bool AreEqual(const ConfExtFilesManifest* a, const ConfExtFilesManifest* b);
  static const ConfExtFilesManifestItem* FindFile(const ConfExtFilesManifest& manifest, std::string_view path);

  // Traffic with the server
  Task<ManifestResult> RetrieveManifest(HttpClient& client);
  Task<bool> RefreshManifest(HttpClient& client);
  Task<SyncResult> Sync(HttpClient& client, SyncCb scb);
  Task<SyncResult> DoSync(ConfExtFilesManifest remote_manifest, SyncCb scb);
  Task<SyncResult> SyncExplicitFiles(HttpClient& client, std::vector<std::string> paths, SyncCb scb,
                                     bool force_remote_manifest = false, bool force = false);
  Task<SyncResult> DoSyncExplicitFiles(ConfExtFilesManifest remote_manifest, std::vector<std::string> paths,
                                       SyncCb scb);
  bool CheckRemoteFilesInSync(const std::vector<std::string>& paths);
  void SetSyncFilter(const ISyncFilter* filter) { sync_filter = filter; }

  const std::string id;
  const std::string HTTP_ROOT;
  const bool allow_remote;

 private:
  static std::vector<std::unique_ptr<ExtFiles>>& Tracks();
  static void ReadMetaStruct(const std::string& path, RecordRef record);

  void PickSyncFilter(const std::vector<const ISyncFilter*>& filters);
  void ValidateInstallation(bool on_demand_contents);
  bool ShouldSync(const ConfExtFilesManifestItem& item) const {
    return !sync_filter || sync_filter->ShouldSyncItem(item);
  }
  const ConfExtFilesManifest& RequireBaseManifest();

  std::vector<DownloadFile> GetFilesToDownload(const std::string& new_dir, const ConfExtFilesManifest& remote,
                                               const std::vector<std::string>* explicit_paths);
  const ConfExtFilesManifestDiff* FindCompatibleDiff(const ConfExtFilesManifestItem& item) const;
  static void FilterOutAlreadyDownloadedFiles(std::vector<std::string>& paths,
                                              const std::vector<DownloadFile>& missing_overrides);
  std::string PrepareNewDir(const ConfExtFilesManifest& remote);
  static void MoveNewFile(const std::string& src_dir, const std::string& dst_dir, const std::string& file_rel_path);
  Task<SyncResult> DownloadFiles(std::vector<DownloadFile> to_download, SyncResult result, SyncCb scb,
                                 std::function<void(const DownloadFile&)> OnItemReady);
  Task<std::string> TryApplyDelta(DownloadFile item);  // empty on success, else the reason

  std::optional<ConfExtFilesManifest> base_manifest_;
  std::optional<ConfExtFilesManifest> over_manifest;  // as it was read last
  std::int64_t over_manifest_change_time = 0;         // of its file then; 0 for none
  std::optional<ConfExtFilesManifest> last_remote_manifest;
  const ISyncFilter* sync_filter = nullptr;
  struct IntegrityCheck {
    std::int64_t change_time = 0;
    std::uint32_t expected_crc = 0;
    bool has_passed = false;
  };
  std::map<std::string, IntegrityCheck> file_integrity_checks;  // the last of each file
};

}  // namespace game
