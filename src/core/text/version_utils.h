// Versions like 1.23.4 as numbers that compare.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

namespace game {

namespace VersionUtils {

// GetCodeEx gives 0 for an empty version, -1 for one of more than three parts; a part that is no number counts as 0.
std::int32_t GetCodeEx(std::string_view version, std::int32_t places);
std::int32_t GetCode(std::string_view version, std::int32_t places = 0);  // 0 places: all
// CompareFirstNPlaces is negative if a is older. It gives 0 when either is empty, -1 when either has too many parts.
std::int32_t CompareFirstNPlaces(std::string_view a, std::string_view b, std::int32_t n);
std::int32_t Compare(std::string_view a, std::string_view b);

}  // namespace VersionUtils

// RunOnVersionUpgrade runs a migration when a stored version differs from the current one. Storing the new one is the
// migration's business.
class RunOnVersionUpgrade {
 public:
  virtual ~RunOnVersionUpgrade() = default;
  virtual std::int32_t GetCurrentVersion() const = 0;
  virtual std::int32_t GetLastSavedVersion() const = 0;

  bool Check(const std::function<void()>& action) const;

  bool verbose = false;

 private:
  void Msg(std::string_view text) const;
};

}  // namespace game
