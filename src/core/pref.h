// PrefString and its like are one typed value each in the device's preference store. The store is read once, and
// written only when the value changes.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/device/preferences.h"

namespace game {

// The value is kept for as long as the object lives, so a second object with the same key does not
// see what this one writes later.
class PrefString {
 public:
  explicit PrefString(std::string key, std::string default_value = {})
      : key(std::move(key)), default_value(std::move(default_value)) {}

  // The first call reads the store, with the default passed along; later ones answer from memory.
  const std::string& Get() {
    if (!last_known_value) last_known_value = Preferences::Get().GetString(key, default_value);
    return *last_known_value;
  }
  void Update(const std::string& value) {
    // Get() comes first, so even an Update on a fresh object reads the store before it decides to
    // write.
    if (value == Get()) return;
    Preferences::Get().SetString(key, value);
    last_known_value = value;
  }
  std::string ToString() { return "'" + Get() + "' (stored in pref '" + key + "')"; }

 private:
  std::string key, default_value;
  std::optional<std::string> last_known_value;
};

class PrefInt {
 public:
  explicit PrefInt(std::string key, std::int32_t default_value = 0)
      : key(std::move(key)), default_value(default_value) {}

  std::int32_t Get() {
    if (!last_known_value) last_known_value = Preferences::Get().GetInt(key, default_value);
    return *last_known_value;
  }
  void Update(std::int32_t value) {
    if (value == Get()) return;
    Preferences::Get().SetInt(key, value);
    last_known_value = value;
  }
  void Inc() { Update(Get() + 1); }
  std::string ToString() { return std::to_string(Get()) + " (stored in pref '" + key + "')"; }

 private:
  std::string key;
  std::int32_t default_value;
  // Empty means not read yet, which a plain 0 could not tell from a stored 0.
  std::optional<std::int32_t> last_known_value;
};

// A flag kept as an integer: any number above 0 counts as set, and Set writes 1 or 0. If 2 is
// stored, Set(true) still writes, because 2 differs from 1.
class PrefToggle : public PrefInt {
 public:
  explicit PrefToggle(std::string key, bool default_value = false) : PrefInt(std::move(key), default_value ? 1 : 0) {}

  bool IsSet() { return Get() > 0; }
  void Set(bool flag) { Update(flag ? 1 : 0); }
};

}  // namespace game
