/*
 * Finds external files in a list of tracks, each with a packed folder, a folder of downloaded
 * overrides and manifests that list paths and checksums. Init builds the tracks, and each one
 * checks its overrides as it is constructed and removes what doesn't fit the packed manifest. The
 * static calls first pick a track through Lookup; most then prefer the override and fall back to
 * the packed file. Manifests are read when first needed and kept.
 */
#include "assets/files/ext_files.h"

#include <sys/stat.h>

#include <algorithm>
#include <filesystem>

#include "assets/files/hash.h"
#include "core/log.h"
#include "core/text/format.h"
#include "core/text/version_utils.h"
#include "engine/base/error.h"
#include "engine/device/files.h"
#include "records/autogen_bundle.h"
#include "records/json.h"

namespace game {
namespace {

namespace fs = std::filesystem;

constexpr const char* MANIFEST_FILE = "manifest.json";
// 64 MiB, or 67,108,864 bytes; GetManifest reads no more than this.
constexpr std::size_t LARGEST_MANIFEST = std::size_t{64} << 20;

// FileGetChangeTime gives the later of a file's two times of change, in nanoseconds; 0 when there is no such file.
std::int64_t FileGetChangeTime(const std::string& file) {
  struct stat facts {};
  if (stat(file.c_str(), &facts) != 0) return 0;
  const auto nanoseconds = [](const timespec& time) {
    // The factor is 64 bits wide, so the product is too: 2 seconds and 5 nanoseconds give
    // 2,000,000,005.
    return time.tv_sec * std::int64_t{1'000'000'000} + time.tv_nsec;
  };
  // The status time counts as well, because it moves on even when a file's modification time is
  // set back to an older one.
  return std::max(nanoseconds(facts.st_mtim), nanoseconds(facts.st_ctim));
}

// ReadOverManifest takes a damaged manifest for none: the packed one serves, also when no server can bring a better
// one.
std::optional<ConfExtFilesManifest> ReadOverManifest(const ExtFiles& track) {
  try {
    return track.GetManifest(ExtFiles::Mode::OVER);
  } catch (const Error& what) {
    Log::Error(what.what());
    return std::nullopt;
  }
}

}  // namespace

std::vector<std::unique_ptr<ExtFiles>>& ExtFiles::Tracks() {
  // Until Init there is the packed copy alone, so that lookups work from the first moment.
  static std::vector<std::unique_ptr<ExtFiles>> tracks = [] {
    std::vector<std::unique_ptr<ExtFiles>> first;
    // With allow_remote false the constructor skips ValidateInstallation, so this track needs no
    // manifest and deletes nothing.
    first.push_back(std::make_unique<ExtFiles>("ext_files", "", false, std::vector<const ISyncFilter*>{}, false));
    return first;
  }();
  return tracks;
}

// The order of the tracks is the order of lookups. The new list is complete before it replaces the
// old one, so a constructor that throws leaves the old tracks in use. References to earlier tracks
// end with the replacement.
void ExtFiles::Init(const std::string& ext_files_base, bool allow_remote, std::vector<const ISyncFilter*> filters) {
  std::vector<std::unique_ptr<ExtFiles>> tracks;
  for (const auto& [id, on_demand] :
       {std::pair{"ext_files", false}, std::pair{PlatformSpecificTrackId, false}, std::pair{"on_demand_files", true}})
    tracks.push_back(std::make_unique<ExtFiles>(id, ext_files_base, allow_remote, filters, on_demand));
  Tracks() = std::move(tracks);
}

ExtFiles::ExtFiles(std::string track_id, const std::string& http_base, bool allow_remote,
                   const std::vector<const ISyncFilter*>& filters, bool on_demand_contents)
    : id(std::move(track_id)), HTTP_ROOT(http_base + "/" + id), allow_remote(allow_remote) {
  PickSyncFilter(filters);
  ValidateInstallation(on_demand_contents);
}

// The first filter for this track wins, and later ones for it are ignored.
void ExtFiles::PickSyncFilter(const std::vector<const ISyncFilter*>& filters) {
  for (const ISyncFilter* filter : filters)
    if (!sync_filter && filter->GetTargetTrackId() == id) sync_filter = filter;
}

// Throws when the packed manifest is missing. A track whose overrides don't fit loses its whole
// folder, but the on-demand track loses only the manifest: its downloaded files stay, and their
// contents aren't checked here.
void ExtFiles::ValidateInstallation(bool on_demand_contents) {
  if (!allow_remote) return;
  RequireBaseManifest();
  std::error_code ignored;  // what can't be removed is refused again at the next start
  const std::optional<ConfExtFilesManifest> over = ReadOverManifest(*this);
  if (on_demand_contents) {
    if (!over || !IsManifestVersionCompatible(*over) || over->items.empty())
      fs::remove(PathOverride(MANIFEST_FILE), ignored);
  } else if (!over || !IsManifestVersionCompatible(*over) || !IsManifestContentCompatible(*over)) {
    fs::remove_all(DirOverride(), ignored);
  }
}

const ConfExtFilesManifest& ExtFiles::RequireBaseManifest() {
  if (const ConfExtFilesManifest* manifest = base_manifest()) return *manifest;
  throw Error("Application must be re-installed, integrity is broken");
}

// An unknown id gives the default track, not an error.
ExtFiles& ExtFiles::GetById(std::string_view id) {
  for (const auto& track : Tracks())
    if (track->id == id) return *track;
  return Default();
}

// Asks the manifests of each track in turn, then the override folders, and falls back to the
// default track. A result therefore doesn't prove that the file exists.
ExtFiles& ExtFiles::Lookup(const std::string& rel_path) {
  for (const auto& track : Tracks()) {
    for (const ConfExtFilesManifest* manifest : {track->base_manifest(), track->GetFreshestManifest()})
      if (manifest && FindFile(*manifest, rel_path)) return *track;
  }
  // After an update of the game, what was downloaded before is listed again only when the servers have answered.
  const auto has_it = [&](const auto& track) { return track->Exists(Mode::OVER, rel_path); };
  const auto found = std::ranges::find_if(Tracks(), has_it);
  return found == Tracks().end() ? Default() : **found;
}

// The callback can run twice: if it throws on the downloaded file and a packed one exists, it is
// called again with that, so it must start afresh each time. It gets a null stream when there is
// neither.
void ExtFiles::Read(const std::string& rel_path, const std::function<void(std::unique_ptr<Stream>)>& read) {
  const ExtFiles& track = Lookup(rel_path);
  if (auto downloaded = track.GetStream(Mode::OVER, rel_path)) {
    try {
      return read(std::move(downloaded));
    } catch (const std::exception& error) {
      if (!track.Exists(Mode::BASE, rel_path)) throw;
      Log::Error(Format("The downloaded {0} can't be read: {1}", {rel_path, error.what()}));
    }
  }
  read(track.GetStream(Mode::BASE, rel_path));
}

// The packed path is given without a look at whether the file is there. The text is empty when
// Below gives no path.
std::string ExtFiles::GetFilePath(const std::string& rel_path) {
  const ExtFiles& track = Lookup(rel_path);
  if (track.Exists(Mode::OVER, rel_path)) return track.PathOverride(rel_path);
  return Below(GameFolders().packed / track.id, rel_path).value_or("");
}

// Reads the packed copy only, even where a downloaded one exists.
std::optional<std::string> ExtFiles::LoadText(const std::string& path) {
  const ExtFiles& track = Lookup(path);
  const auto file = Below(GameFolders().packed / track.id, path);
  return file ? ReadFile(*file) : std::nullopt;
}

// Within a track the freshest manifest goes first, so a checksum announced by a server counts
// before the packed one. A file that no manifest lists makes it throw.
std::uint32_t ExtFiles::LookupCRC32(const std::string& rel_path) {
  for (const auto& track : Tracks()) {
    for (const ConfExtFilesManifest* manifest : {track->GetFreshestManifest(), track->base_manifest()})
      if (const auto* item = manifest ? FindFile(*manifest, rel_path) : nullptr) return item->crc;
  }
  throw Error("Unable to lookup CRC32 from manifests for " + rel_path);
}

// A file listed with the checksum 0 counts as unknown, just like one that isn't listed.
bool ExtFiles::IsKnownFile(const std::string& rel_path) {
  try {
    return LookupCRC32(rel_path) != 0;
  } catch (const std::exception&) {
    return false;
  }
}

void ExtFiles::ReadMetaStruct(const std::string& path, RecordRef record) {
  Read(path, [&](const std::unique_ptr<Stream>& stream) {
    if (!stream) throw Error("No external file '" + path + "'");
    // Read may call this a second time after a failed load, so what the first try left in the
    // record must be cleared.
    ResetRecord(record);
    const MetaIoError code = MetaData::Load(record, AutogenBundle::createById, *stream);
    if (code != MetaIoError::NONE)
      throw Error(Format("Failed to read meta struct {0} from ext files by path '{1}': {2}",
                         {record.table->name, path, std::int32_t(code)}));
  });
}

std::string ExtFiles::DirOverride() const {
  return (GameFolders().data / id).string() + "/";
}
std::string ExtFiles::DirNew() const {
  return (GameFolders().data / (id + "~")).string() + "/";
}

std::unique_ptr<Stream> ExtFiles::GetStream(Mode mode, const std::string& rel_path) const {
  const fs::path folder =
      mode == Mode::BASE ? GameFolders().packed / id : fs::path(mode == Mode::OVER ? DirOverride() : DirNew());
  const auto file = Below(folder, rel_path);
  return file && fs::is_regular_file(*file) ? FileStream::Open(*file) : nullptr;
}

bool ExtFiles::Exists(Mode mode, const std::string& rel_path) const {
  return GetStream(mode, rel_path) != nullptr;
}

std::unique_ptr<Stream> ExtFiles::ResolveStream(const std::string& rel_path) const {
  auto downloaded = GetStream(Mode::OVER, rel_path);
  return downloaded ? std::move(downloaded) : GetStream(Mode::BASE, rel_path);
}

// Hashes a file only when the remembered answer doesn't settle the question. For an unchanged file
// that passed with checksum 7, asking for 7 gives true and asking for 9 gives false, both without
// reading it. If it failed with 7, asking for 7 again gives false at once, but asking for 9 reads
// it again.
bool ExtFiles::FileCheckIntegrity(const std::string& path, std::uint32_t expected_crc) {
  const std::int64_t changed = FileGetChangeTime(path);
  if (changed == 0) return false;
  IntegrityCheck& last = file_integrity_checks[path];
  const bool is_asked_again = last.expected_crc == expected_crc;
  if (changed == last.change_time && (last.has_passed || is_asked_again)) return last.has_passed && is_asked_again;
  // The time was taken before the hashing, so a change made during it shows as a newer time at the
  // next call.
  last = {changed, expected_crc, Hash::CheckFileCRC32(path, expected_crc)};
  return last.has_passed;
}

// A manifest that was read is kept for good, while a missing one is looked for again at each call.
const ConfExtFilesManifest* ExtFiles::base_manifest() {
  if (!base_manifest_) base_manifest_ = GetManifest(Mode::BASE);
  return base_manifest_ ? &*base_manifest_ : nullptr;
}

// A missing manifest gives none, but a damaged one throws; ReadOverManifest catches that for the
// overrides.
std::optional<ConfExtFilesManifest> ExtFiles::GetManifest(Mode mode) const {
  const auto stream = GetStream(mode, MANIFEST_FILE);
  if (!stream) return std::nullopt;
  std::string text(std::size_t(std::min<std::int64_t>(stream->Length(), LARGEST_MANIFEST)), '\0');
  // Shortened to what was really read, so no zero bytes are left at the end for the parser.
  text.resize(stream->Read(text.data(), text.size()));
  ConfExtFilesManifest manifest;
  std::string error;
  if (!FromJson(manifest, text, error))
    throw Error("Error parsing ext. files manifest: '" + error + "', JSON: '" + text + "'");
  return manifest;
}

// The override manifest is read again only when its file's time changes. A deleted file has the
// time 0 and so leads back to the packed manifest, as does a damaged one until it changes. A new
// read replaces the stored manifest, so pointers into the old one must not be kept.
const ConfExtFilesManifest* ExtFiles::GetFallbackManifest() {
  const std::int64_t changed = FileGetChangeTime(PathOverride(MANIFEST_FILE));
  if (changed != over_manifest_change_time) {
    over_manifest = ReadOverManifest(*this);
    over_manifest_change_time = changed;
  }
  return over_manifest ? &*over_manifest : base_manifest();
}

const ConfExtFilesManifest* ExtFiles::GetFreshestManifest() {
  return last_remote_manifest ? &*last_remote_manifest : GetFallbackManifest();
}

bool ExtFiles::IsManifestVersionCompatible(const ConfExtFilesManifest& over) {
  const std::int32_t over_code = VersionUtils::GetCode(over.version, 2);
  const std::int32_t base_code = VersionUtils::GetCode(RequireBaseManifest().version, 2);
  Log::Info(Format("Ext.files {0} manifest version override: {1} vs. base {2}. Compatible: {3}",
                   {id, over_code, base_code, over_code == base_code}));
  // Only equal codes pass, so overrides of a newer version are refused just like older ones.
  return over_code == base_code;
}

// Reads every file that is to be synced in full, which takes time with large tracks, and stops at
// the first that is missing or differs. ResolveStream lets the packed file serve where nothing was
// downloaded, so an override manifest may list files that exist only there.
bool ExtFiles::IsManifestContentCompatible(const ConfExtFilesManifest& over) const {
  for (const ConfExtFilesManifestItem& item : over.items) {
    if (!ShouldSync(item)) continue;
    const auto stream = ResolveStream(item.path);
    if (!stream) {
      Log::Info("Ext.files " + id + " override manifest is missing '" + item.path + "', considered incompatible");
      return false;
    }
    const std::uint32_t crc = Hash::CRC32(*stream);
    if (crc != item.crc) {
      Log::Info(Format("Ext.files {0} override manifest CRC mismatch for '{1}': {2} in manifest vs. {3} in actual file",
                       {id, item.path, item.crc, crc}));
      return false;
    }
  }
  return true;
}

// Compares the JSON texts of the two. A missing manifest equals nothing, not even another missing
// one.
bool ExtFiles::AreEqual(const ConfExtFilesManifest* a, const ConfExtFilesManifest* b) {
  return a && b && ToJson(*a) == ToJson(*b);
}

// The pointer leads into the manifest and lasts no longer than its items do.
const ConfExtFilesManifestItem* ExtFiles::FindFile(const ConfExtFilesManifest& manifest, std::string_view path) {
  const auto found = std::ranges::find(manifest.items, path, &ConfExtFilesManifestItem::path);
  return found == manifest.items.end() ? nullptr : &*found;
}

}  // namespace game
