#include "app/log_file.h"

#include <algorithm>
#include <string>

namespace game {

LogFile::LogFile(const std::filesystem::path& folder) : path_(folder / "log.txt") {
  std::error_code is_new;
  const std::uintmax_t before = std::filesystem::file_size(path_, is_new);
  size = is_new ? 0 : before;
  file.open(path_, std::ios::app);
}

void LogFile::Write(const LogEvent& event) {
  static constexpr const char* KINDS[] = {"", "warning: ", "error: ", "exception: "};
  std::string line = KINDS[int(event.kind)] + event.text;
  while (line.ends_with('\n')) line.pop_back();
  if (!event.stack.empty()) line += " in " + event.stack;
  line.resize(std::min<std::size_t>(line.size(), LARGEST));

  const std::lock_guard lock(mutex);
  if (size + line.size() >= LARGEST) BeginAnew();
  // The disk may have been full or locked, and be well again.
  file.clear();
  if (!file.is_open()) file.open(path_, std::ios::app);
  file << line << std::endl;  // at once: the next line may be the one that never comes
  size += line.size() + 1;
}

void LogFile::BeginAnew() {
  file.close();
  std::error_code ignored;  // then the file is emptied all the same
  std::filesystem::rename(path_, path_.parent_path() / "log.old.txt", ignored);
  file.open(path_, std::ios::trunc);
  size = 0;
}

}  // namespace game
