// Preferences is the device's small key-value store, apart from the player's save. Reading works before any scene
// exists. Changes reach the disk with Flush, or soon after FlushOnWorker, which lets no frame wait for the disk.
#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <variant>

namespace engine {

class Preferences {
 public:
  using Value = std::variant<std::int32_t, float, std::string>;

  static Preferences& Get();

  // `Open` reads the file that is there and writes there from now on. A damaged file is set aside and counts as empty.
  void Open(std::filesystem::path file);

  bool Has(std::string_view key) const { return values_.contains(key); }
  // The Get functions give the default for a value that is absent or of another type.
  std::int32_t GetInt(std::string_view key, std::int32_t otherwise = 0) const;
  float GetFloat(std::string_view key, float otherwise = 0) const;
  std::string GetString(std::string_view key, std::string_view otherwise = {}) const;
  void SetInt(std::string_view key, std::int32_t value) { Set(key, value); }
  void SetFloat(std::string_view key, float value) { Set(key, value); }
  void SetString(std::string_view key, std::string value) { Set(key, std::move(value)); }
  void Delete(std::string_view key);
  void DeleteAll();
  bool Flush();  // whether everything is on the disk
  void FlushOnWorker();

 private:
  using Values = std::map<std::string, Value, std::less<>>;

  void Set(std::string_view key, Value value);
  bool Write(const Values& values, std::uint64_t its_changes);

  std::filesystem::path file_;
  Values values_;
  std::uint64_t changes_ = 0;               // so far
  std::atomic<std::uint64_t> written_ = 0;  // of them
  std::mutex writing_;
};

}  // namespace engine
