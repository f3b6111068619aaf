// CacheFolder keeps bytes by key in files below the temporary folder, each for a time. A file is named by the checksum
// of its key, so no key leads out of the folder. What goes wrong is logged and counts as "not there".
#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/engine_ns.h"

namespace game {

class CacheFolder {
 public:
  CacheFolder(const std::string& directory_rel_path, std::int64_t ttl_sec);  // deletes what has expired

  void Write(const std::string& key, std::string_view bytes) const;
  std::optional<std::string> Read(const std::string& key) const;
  bool Contains(const std::string& key) const { return EnsureDir() && CheckFileValid(Key2Path(key)); }
  void Remove(const std::string& key) const;
  void Clear() const;

 private:
  bool EnsureDir() const;
  int CleanOldFiles() const;
  std::filesystem::path Key2Path(const std::string& key) const;
  bool CheckFileValid(const std::filesystem::path& path) const;  // deletes an expired one
  bool TTLIsOK(const std::filesystem::path& path) const;

  const std::filesystem::path directory_path;
  const std::int64_t ttl_sec;
};

}  // namespace game
