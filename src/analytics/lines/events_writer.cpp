/*
 * Each line gets a space behind it and is flushed to the file at `path`; a full file is renamed to
 * that name plus a dot and a number one above the highest in the folder. The numbers are read from
 * the folder each time, so they go on from run to run, and start at 1 when no numbered file is
 * left. If any step of `write` fails, the file is closed and removed, and false tells the caller
 * to keep the line.
 */
#include "analytics/lines/events_writer.h"

#include <charconv>
#include <limits>
#include <string>

namespace game::oakstats {
namespace {

namespace fs = std::filesystem;

bool EndsInMidLine(const fs::path& file) {
  std::ifstream bytes(file, std::ios::binary);
  // An empty file has no last byte; the space then stays and counts as a finished line.
  char last = ' ';
  bytes.seekg(-1, std::ios::end).get(last);
  return last != ' ';
}

// FileId is below 1 for a name that doesn't end in a number which has a next one.
std::int64_t FileId(std::string_view name) {
  const std::string_view digits = name.substr(name.rfind('.') + 1);
  std::int64_t id = 0;
  // An empty or too large number also parses to its end but leaves `id` at 0.
  const bool is_number = std::from_chars(digits.begin(), digits.end(), id).ptr == digits.end();
  return is_number && id < std::numeric_limits<std::int64_t>::max() ? id : 0;
}

}  // namespace

bool EventsWriter::write(std::string_view line) {
  const std::string bytes = std::string(line) + ' ';
  // A line above the limit gets an empty file to itself, since moving that aside would gain no
  // room.
  const auto has_room = [&] { return size == 0 || size + std::ssize(bytes) <= file_size_limit; };
  if (openStream() && (has_room() || rotateAndReopen()) && append(bytes)) return true;
  clear();
  return false;
}

void EventsWriter::rotate() {
  if (stream.is_open() && size > 0) rotateAndReopen();
}

bool EventsWriter::openStream() {
  if (stream.is_open()) return true;
  stream.open(path, std::ios::binary | std::ios::app);
  std::error_code error;
  size = std::int64_t(fs::file_size(path, error));
  if (!stream || error) return false;
  // A line that the end of an earlier run cut off must not swallow the next one.
  return !EndsInMidLine(path) || append(" ");
}

bool EventsWriter::rotateAndReopen() {
  close();
  std::error_code error;
  fs::rename(path, path.string() + "." + std::to_string(getMaxFileId() + 1), error);
  return !error && openStream();
}

bool EventsWriter::append(std::string_view bytes) {
  size += std::ssize(bytes);
  return bool(stream.write(bytes.data(), std::ssize(bytes)).flush());
}

void EventsWriter::clear() {
  close();
  std::error_code ignored;
  fs::remove(path, ignored);
}

std::map<std::int64_t, fs::path> EventsWriter::getFileList() const {
  // The dot keeps the current file out of the list, so it isn't sent while lines are still added
  // to it.
  const std::string prefix = path.filename().string() + ".";
  std::map<std::int64_t, fs::path> files;
  std::error_code error;
  for (fs::directory_iterator at(path.parent_path(), error), end; !error && at != end; at.increment(error)) {
    const std::string name = at->path().filename().string();
    if (name.starts_with(prefix) && FileId(name) >= 1) files[FileId(name)] = at->path();
  }
  return files;
}

std::optional<fs::path> EventsWriter::getFileForSend() const {
  const auto files = getFileList();
  return files.empty() ? std::nullopt : std::optional(files.begin()->second);
}

std::int64_t EventsWriter::getMaxFileId() const {
  const auto files = getFileList();
  return files.empty() ? 0 : files.rbegin()->first;
}

}  // namespace game::oakstats
