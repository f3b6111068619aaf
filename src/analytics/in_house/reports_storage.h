// ReportsStoragePlainTextFile has the reports that wait to be sent, oldest first. In their file each is one line, so
// damage costs only the lines it hits.
#pragma once

#include <cstdint>
#include <deque>
#include <filesystem>
#include <string>

#include "analytics/in_house/event_queue.h"

namespace game {

class ReportsStoragePlainTextFile {
 public:
  static constexpr std::int32_t reports_max = 200;

  explicit ReportsStoragePlainTextFile(std::filesystem::path file_path);  // with what an earlier run has left there

  void Store(const EventBatch& events);  // dropped when there is no room
  std::int32_t GetReportsCount() const { return std::int32_t(lines.size()); }
  EventBatch ReadCurrentReport() const;  // what can be read of it
  void DeleteCurrentReport();            // also from the file
  void HandleAppSuspend();               // writes the file

 private:
  std::string GetData() const;
  void SetData(std::string_view text);

  const std::filesystem::path file_path;
  std::deque<std::string> lines;
  std::size_t lines_in_file = 0;  // as it was written last
  bool is_changed = false;
};

}  // namespace game
