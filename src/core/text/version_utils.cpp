/*
 * Packs a version into one integer and compares versions by it. GetCodeEx does the packing, and
 * the other functions of VersionUtils rest on it. RunOnVersionUpgrade works apart from them, on
 * two numbers that its subclass supplies.
 */
#include "core/text/version_utils.h"

#include <algorithm>
#include <charconv>
#include <limits>

#include "core/log.h"
#include "core/text/format.h"

namespace game {

std::int32_t VersionUtils::GetCodeEx(std::string_view version, std::int32_t places) {
  // "1.23.4" is 1,000,000 + 2,300 + 4 = 1,002,304. The order of versions holds while the third
  // part stays below 100 and the second below 10,000.
  constexpr std::int64_t multiplier_for_version_part[] = {1'000'000, 100, 1};
  constexpr std::int64_t newest = std::numeric_limits<std::int32_t>::max();
  if (version.empty()) return 0;
  if (std::ranges::count(version, '.') > 2) return -1;
  std::int64_t code = 0;
  for (std::int32_t place = 0; place < std::min(places, 3); ++place) {
    const auto dot = version.find('.');
    const std::string_view part = version.substr(0, dot);
    std::uint32_t value = 0;
    const auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), value);
    if (error == std::errc() && end == part.data() + part.size()) code += value * multiplier_for_version_part[place];
    // Absent parts add nothing, so "1.2" equals "1.2.0".
    if (dot == version.npos) break;
    version.remove_prefix(dot + 1);
  }
  // The sum is made in 64 bits, and a large version stops at newest instead of wrapping round.
  return std::int32_t(std::min(code, newest));
}

std::int32_t VersionUtils::GetCode(std::string_view version, std::int32_t places) {
  return GetCodeEx(version, places == 0 ? 3 : places);
}

std::int32_t VersionUtils::CompareFirstNPlaces(std::string_view a, std::string_view b, std::int32_t n) {
  const std::int32_t code_a = GetCodeEx(a, n), code_b = GetCodeEx(b, n);
  // This test comes first, so an empty version against a malformed one gives 0.
  if (code_a == 0 || code_b == 0) return 0;
  if (code_a == -1 || code_b == -1) return -1;
  return code_a - code_b;
}

std::int32_t VersionUtils::Compare(std::string_view a, std::string_view b) {
  return CompareFirstNPlaces(a, b, 3);
}

bool RunOnVersionUpgrade::Check(const std::function<void()>& action) const {
  const std::int32_t current = GetCurrentVersion(), saved = GetLastSavedVersion();
  Msg(Format("Current version: {0} vs last saved: {1}", {current, saved}));
  // A step back to a lower version counts as a difference too.
  if (current == saved) {
    Msg("They are equal, won't Run()");
    return false;
  }
  Msg("They differ, calling Run()");
  action();
  return true;
}

void RunOnVersionUpgrade::Msg(std::string_view text) const {
  if (verbose) Log::Info(text);
}

}  // namespace game
