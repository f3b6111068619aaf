// LogFile keeps what the log says in the player's folder, for whoever looks into a fault: in log.txt, and what came
// before in log.old.txt. Together they stay below two megabytes.
#pragma once

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <mutex>

#include "engine/base/engine_ns.h"
#include "engine/base/log.h"

namespace game {

class LogFile {
 public:
  explicit LogFile(const std::filesystem::path& folder);

  void Write(const LogEvent& event);  // from any thread
  const std::filesystem::path& path() const { return path_; }

 private:
  void BeginAnew();

  static constexpr std::uintmax_t LARGEST = 1 << 20;
  std::mutex mutex;
  std::filesystem::path path_;
  std::ofstream file;
  std::uintmax_t size = 0;
};

}  // namespace game
