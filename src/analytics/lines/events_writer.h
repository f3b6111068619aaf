// EventsWriter appends lines to the current event file and, when that is full or on request, moves it aside under the
// next number. One thread writes; any may list the numbered files, which are whole and never written again.
#pragma once

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <map>
#include <optional>
#include <string_view>

namespace game::oakstats {

class EventsWriter {
 public:
  EventsWriter(std::filesystem::path path, std::int64_t file_size_limit)
      : path(std::move(path)), file_size_limit(file_size_limit) {}

  bool write(std::string_view line);  // a file that can't be written is given up
  void rotate();                      // unless nothing was written to it
  void close() { stream.close(); }

  std::optional<std::filesystem::path> getFileForSend() const;  // the oldest

 private:
  bool openStream();
  bool rotateAndReopen();
  bool append(std::string_view bytes);
  void clear();
  std::map<std::int64_t, std::filesystem::path> getFileList() const;
  std::int64_t getMaxFileId() const;

  const std::filesystem::path path;
  const std::int64_t file_size_limit;
  std::ofstream stream;
  std::int64_t size = 0;  // of the open file
};

}  // namespace game::oakstats
