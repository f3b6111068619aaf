/*
 * Stores byte strings as files in one folder, with the file's write time as the only record of
 * age. Each key becomes a file name through its checksum, and reading first passes Contains, which
 * deletes an expired file. Old files are also swept once on construction. File errors are reported
 * and not thrown on, so callers see only a missing item.
 */
#include "assets/web/cache_folder.h"

#include <chrono>
#include <cstdio>

#include "assets/files/hash.h"
#include "core/text/format.h"
#include "engine/base/log.h"
#include "engine/device/files.h"

namespace game {
namespace {

namespace fs = std::filesystem;
// 32 MiB, passed to ReadFile as the limit for one file; Write has no such limit.
constexpr std::size_t LARGEST_CACHED_FILE = std::size_t{32} << 20;

// CheckFileWork tells whether all went well.
bool CheckFileWork(const std::error_code& error, const std::string& failed, const fs::path& path) {
  if (error) Report(LogKind::Warning, failed + path.string() + ": " + error.message());
  return !error;
}

}  // namespace

CacheFolder::CacheFolder(const std::string& directory_rel_path, std::int64_t ttl_sec)
    : directory_path(GameFolders().temporary / directory_rel_path), ttl_sec(ttl_sec) {
  // The folder must exist before the sweep, because listing a missing one fails.
  EnsureDir();
  const int deleted = CleanOldFiles();
  Report(LogKind::Info, Format("Initialized file cache storage at {0}, TTL: {1}, old files deleted: {2}",
                               {directory_path.string(), ttl_sec, deleted}));
}

// Writing a key again renews its time, since age is counted from the last write.
void CacheFolder::Write(const std::string& key, std::string_view bytes) const {
  const fs::path path = Key2Path(key);
  if (EnsureDir()) CheckFileWork(WriteFile(path, bytes), "Failed to write ", path);
}

std::optional<std::string> CacheFolder::Read(const std::string& key) const {
  if (!Contains(key)) return std::nullopt;
  const fs::path path = Key2Path(key);
  auto bytes = ReadFile(path, LARGEST_CACHED_FILE);
  // ReadFile gives no reason, so a general input error stands in for it in the log.
  if (!bytes) CheckFileWork(std::make_error_code(std::errc::io_error), "Failed to read ", path);
  return bytes;
}

void CacheFolder::Remove(const std::string& key) const {
  if (!EnsureDir()) return;
  const fs::path path = Key2Path(key);
  std::error_code error;
  // Removing a file that isn't there sets no error, so an unknown key is not reported.
  fs::remove(path, error);
  CheckFileWork(error, "Failed to delete ", path);
}

// The folder itself goes too. Write, Contains and Remove make it again through EnsureDir.
void CacheFolder::Clear() const {
  std::error_code error;
  fs::remove_all(directory_path, error);
  CheckFileWork(error, "Failed to clear ", directory_path);
}

// A folder that already exists is no error, so this can run before each access.
bool CacheFolder::EnsureDir() const {
  std::error_code error;
  fs::create_directories(directory_path, error);
  if (error)
    Report(LogKind::Error, "Failed to create cache directory " + directory_path.string() + ": " + error.message());
  return !error;
}

// The calls in the loop throw on failure. The first failure ends the sweep, and the count so far
// is still returned.
int CacheFolder::CleanOldFiles() const {
  int deleted = 0;
  try {
    for (const fs::directory_entry& file : fs::directory_iterator(directory_path))
      if (file.is_regular_file() && !TTLIsOK(file.path()) && fs::remove(file.path())) ++deleted;
  } catch (const fs::filesystem_error& failure) {
    CheckFileWork(failure.code(), "Failed to cleanup ", directory_path);
  }
  return deleted;
}

fs::path CacheFolder::Key2Path(const std::string& key) const {
  // Eight hexadecimal digits and the closing zero. The padding keeps names equally long: 0x1a2b
  // gives "00001a2b".
  char name[9];
  std::snprintf(name, sizeof name, "%08x", Hash::CRC32(key));
  return directory_path / name;
}

// False for a missing file, and for an expired one, which is deleted on the way.
bool CacheFolder::CheckFileValid(const fs::path& path) const {
  std::error_code error;
  if (!fs::exists(path, error)) return false;
  if (TTLIsOK(path)) return true;
  fs::remove(path, error);
  CheckFileWork(error, "Failed to delete ", path);
  return false;
}

bool CacheFolder::TTLIsOK(const fs::path& path) const {
  std::error_code error;
  const fs::file_time_type written = fs::last_write_time(path, error);
  // A file whose time can't be read counts as fresh, so it isn't deleted on a guess.
  if (!CheckFileWork(error, "Failed to check file TTL ", path)) return true;
  const auto age = fs::file_time_type::clock::now() - written;
  // With a ttl_sec of 3600 a file is good at 3599 seconds and expired at 3600. A negative age
  // counts as expired, or a file dated ahead would stay too long.
  return age >= age.zero() && age < std::chrono::seconds(ttl_sec);  // the clock may have been ahead
}

}  // namespace game
