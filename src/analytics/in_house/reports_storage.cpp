/*
 * Keeps serialized reports in memory, oldest first, and mirrors them in a text file with one
 * report per line. The file is read once, in the constructor, and rewritten as a whole by
 * HandleAppSuspend when something has changed.
 */
#include "analytics/in_house/reports_storage.h"

#include "analytics/stats_util.h"
#include "engine/device/files.h"
#include "records/analytics/report_ops.h"

namespace game {
namespace {

constexpr std::size_t LARGEST_REPORTS_FILE = std::size_t{64} << 20;

}  // namespace

ReportsStoragePlainTextFile::ReportsStoragePlainTextFile(std::filesystem::path path) : file_path(std::move(path)) {
  if (const auto text = ReadFile(file_path, LARGEST_REPORTS_FILE))
    SetData(*text);
  else
    StatsUtil::Msg("Failed to read plain text reports from '" + file_path.string() + "': no such file, or no access");
}

void ReportsStoragePlainTextFile::Store(const EventBatch& events) {
  // When the store is full, the new report is dropped and the older ones stay.
  if (GetReportsCount() >= reports_max) return;
  std::string line = MsgPackReportSerializer::SerializeAsString(events);
  // An empty line could not be told from a gap in the file, and SetData skips those.
  if (line.empty()) return;
  lines.push_back(std::move(line));
  is_changed = true;
}

EventBatch ReportsStoragePlainTextFile::ReadCurrentReport() const {
  return lines.empty() ? EventBatch() : MsgPackReportSerializer::ParseString(lines.front());
}

void ReportsStoragePlainTextFile::DeleteCurrentReport() {
  if (lines.empty()) return;
  lines.pop_front();
  is_changed = true;
  if (lines_in_file > 0) HandleAppSuspend();  // or the next run would send the report again after a kill
}

void ReportsStoragePlainTextFile::HandleAppSuspend() {
  if (!is_changed) return;
  if (const std::error_code error = WriteFile(file_path, GetData())) {
    StatsUtil::Msg("Failed to flush plain text reports storage to '" + file_path.string() + "': " + error.message());
    // is_changed stays set, so the next call tries to write again.
    return;
  }
  is_changed = false;
  lines_in_file = lines.size();
}

std::string ReportsStoragePlainTextFile::GetData() const {
  std::string text;
  for (const std::string& line : lines) text.append(text.empty() ? "" : "\n").append(line);
  return text;
}

void ReportsStoragePlainTextFile::SetData(std::string_view text) {
  while (!text.empty() && GetReportsCount() < reports_max) {
    const std::string_view line = text.substr(0, text.find('\n'));
    if (!line.empty()) lines.emplace_back(line);
    // The last line has no line break after it, so its size plus one would go past the end. For
    // "a\nb" this removes two characters, then one.
    text.remove_prefix(std::min(line.size() + 1, text.size()));
  }
  lines_in_file = lines.size();
}

}  // namespace game
