#include "save/persister.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <map>
#include <mutex>
#include <vector>

#include "core/log.h"
#include "engine/base/error.h"
#include "engine/base/random.h"
#include "records/save/state.h"

namespace game {
namespace {

namespace fs = std::filesystem;

constexpr std::uintmax_t LARGEST_FILE = std::uintmax_t{256} << 20;

std::mutex SaveLock;
std::map<fs::path, std::uint64_t> written;  // under the lock: the turn whose state each save holds
std::uint64_t turns = 0;                    // main thread

class StorageError : public Error {
 public:
  StorageError(const std::string& text, int number) : Error(text), code(number, std::generic_category()) {}
  const std::error_code code;
};

// A TemporaryFile reaches the disk when it is closed.
class TemporaryFile : public Stream {
 public:
  explicit TemporaryFile(const fs::path& path)
      : fd_(open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600)) {
    if (fd_ < 0) throw StorageError("Can't create file: " + path.string(), errno);
  }
  ~TemporaryFile() override {
    if (fd_ >= 0) close(fd_);
  }
  void Write(std::string_view bytes) override {
    while (!bytes.empty()) {
      const ssize_t put = write(fd_, bytes.data(), bytes.size());
      if (put < 0 && errno == EINTR) continue;
      if (put < 0) throw StorageError(std::strerror(errno), errno);
      bytes.remove_prefix(std::size_t(put));
    }
  }
  void Close() override {
    const int fd = std::exchange(fd_, -1);
    int failure = fsync(fd) == 0 ? 0 : errno;
    if (close(fd) != 0 && failure == 0) failure = errno;
    if (failure != 0) throw StorageError(std::strerror(failure), failure);
  }
  std::size_t Read(char*, std::size_t) override { throw Error("The save's temporary file is only written"); }
  bool CanSeek() const override { return false; }
  std::int64_t Length() const override { return 0; }
  std::int64_t Position() const override { return 0; }
  void SetPosition(std::int64_t) override { throw Error("The save's temporary file is only written"); }

 private:
  int fd_;
};

void SyncFolder(const fs::path& folder) {
  const int fd = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (fd < 0) return;  // the rename stands all the same, it may just come later
  fsync(fd);
  close(fd);
}

// Leftovers finds what interrupted writes have left beside a save, the newest first.
std::vector<fs::path> Leftovers(const fs::path& path) {
  std::vector<std::pair<fs::file_time_type, fs::path>> found;
  const std::string start = path.filename().string() + ".~";
  std::error_code error;
  for (fs::directory_iterator it(path.parent_path().empty() ? "." : path.parent_path(), error), end;
       !error && it != end; it.increment(error)) {
    std::error_code ignored;
    if (it->path().filename().string().starts_with(start) && it->is_regular_file(ignored))
      found.emplace_back(it->last_write_time(ignored), it->path());
  }
  std::ranges::sort(found, std::greater<>());
  std::vector<fs::path> paths;
  for (auto& [time, leftover] : found) paths.push_back(std::move(leftover));
  return paths;
}

}  // namespace

PersistError Persister::LoadFromFile(DataSave& data, const Path& path, const std::string& secret) {
  std::error_code error;
  if (!fs::exists(path, error) && !error) return {PersistCode::NO_FILE};
  const auto file = FileStream::Open(path.string());
  if (!file) return {PersistCode::NOT_READY, "Can't open file for read: " + path.string()};
  if (secret.empty()) return {PersistCode::NO_SECRET, "Sekret is empty"};
  if (!fs::is_regular_file(path, error)) return {PersistCode::IO_ERR, "The save is no file"};
  if (fs::file_size(path, error) > LARGEST_FILE) return {PersistCode::IO_ERR, "The save file is too large"};
  MemoryStream bytes;
  try {
    CopyToEx(*file, bytes);
  } catch (const Error& failure) {
    return {PersistCode::NOT_READY, failure.what()};
  }
  // A file that is a byte too long or too short still holds all of its whole blocks.
  constexpr std::size_t BLOCK = 16;
  const std::string_view all = bytes.Bytes();
  MemoryStream blocks(std::string(all.substr(0, all.size() / BLOCK * BLOCK)));
  try {
    return ReadSave(data, blocks, secret);
  } catch (const std::exception& failure) {
    return {PersistCode::IO_ERR, failure.what()};
  }
}

PersistError Persister::LoadNewest(DataSave& data, const Path& path, const std::string& secret) {
  const std::lock_guard guard(SaveLock);  // a write of the game before a restart may still be under way
  // A temporary file that is whole is newer than the save: the next write begins by removing it. A save that was moved
  // out of the way, as earlier versions did, is older.
  std::vector<Path> places = Leftovers(path);
  const auto moved_away =
      std::stable_partition(places.begin(), places.end(), [](const Path& each) { return each.extension() != ".bak"; });
  places.insert(moved_away, path);

  struct Candidate {
    Path path;
    DataSave data;
    PersistError error;
  };
  std::optional<Candidate> best;
  bool is_whole = false;
  std::vector<Path> cut_off;
  PersistError own;
  for (const Path& place : places) {
    Candidate candidate{place, {}, {}};
    candidate.error = LoadFromFile(candidate.data, place, secret);
    if (candidate.error.MayPass()) return candidate.error;  // it may be the newest
    if (place == path) own = candidate.error;
    std::error_code error;
    is_whole = IsWhole(candidate.data, candidate.error, fs::file_size(place, error));
    // Among those with gaps the save itself is preferred: another version of the game may have written it.
    if (is_whole || (candidate.error.IsOk() && (!best || place == path))) best = std::move(candidate);
    if (is_whole) break;
    if (place != path) cut_off.push_back(place);
  }
  // What is newer than a whole state was cut off in the middle. It takes the room that the next save may need.
  std::error_code ignored;
  if (is_whole)
    for (const Path& place : cut_off) fs::remove(place, ignored);
  if (!best) return own;
  if (best->path != path)
    Log::Info("Loaded the save from what an interrupted write has left: " + best->path.string());
  else if (!is_whole)
    Log::Info("The save was written by another version of the game, or parts of it are damaged: " + path.string());
  data = std::move(best->data);
  return best->error;
}

struct Persister::Write {
  Write(const Path& path, const std::string& secret) : path(path), secret(secret), turn(++turns) {
    // Random numbers begin alike in every run, and a file that an earlier run has left may hold the newest state there
    // is.
    std::error_code ignored;
    do temporary = path.string() + ".~" + std::to_string(engine::Random::Shared().Value());
    while (fs::exists(temporary, ignored));
  }
  Path path, temporary;
  std::string secret;
  std::uint64_t turn;
};

PersistError Persister::SaveToFile(const DataSave& data, const Path& path, const std::string& secret) {
  const PersistError result = DoSaveToFile(data, Write(path, secret));
  Log::Info("Saved to file: " + path.string() + ", " + result.ToString());
  return result;
}

Task<PersistError> Persister::SaveToFileAsync(DataSave data, Path path, std::string secret) {
  const auto work = [data = std::move(data), write = Write(path, secret)] { return DoSaveToFile(data, write); };
  const PersistError result = co_await OnWorker(work);
  Log::Info("Saved to file async: " + path.string() + ", " + result.ToString());
  co_return result;
}

PersistError Persister::DoSaveToFile(const DataSave& data, const Write& write) {
  if (write.secret.empty()) return {PersistCode::NO_SECRET, "Sekret is empty"};
  const std::lock_guard guard(SaveLock);
  if (std::uint64_t& newest = written[write.path]; write.turn < newest) return {};  // a newer state is there
  bool is_whole = false;
  const auto failed = [&](const std::string& what, bool is_full) {
    std::error_code ignored;
    if (!is_whole) fs::remove(write.temporary, ignored);  // it would only fill the disk
    return PersistError{is_full ? PersistCode::IO_ERR_DISK_FULL : PersistCode::IO_ERR, "IO write error: " + what};
  };
  try {
    if (write.path.has_parent_path()) fs::create_directories(write.path.parent_path());
    TemporaryFile file(write.temporary);
    PersistError result = WriteSave(data, file, write.secret);
    if (!result.IsOk()) {
      fs::remove(write.temporary);
      return result;
    }

    // From here on the temporary file holds the newest state; older ones must not be taken for it.
    is_whole = true;
    for (const Path& leftover : Leftovers(write.path))
      if (leftover != write.temporary) fs::remove(leftover);
    fs::rename(write.temporary, write.path);
    SyncFolder(write.path.parent_path());
    written[write.path] = write.turn;
    return result;
  } catch (const StorageError& failure) {
    return failed(failure.what(), IsStorageFullException(failure.code));
  } catch (const fs::filesystem_error& failure) {
    return failed(failure.what(), IsStorageFullException(failure.code()));
  } catch (const std::exception& failure) {
    return failed(failure.what(), false);
  }
}

}  // namespace game
