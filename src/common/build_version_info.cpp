/*
 * Reads the build's record from the content folder field by field over the defaults, so that a
 * field that is missing or of the wrong type keeps its default.
 */
#include "common/build_version_info.h"

#include <algorithm>

#include "common/platform.h"
#include "core/text/version_utils.h"
#include "engine/base/data.h"
#include "engine/base/error.h"
#include "engine/device/files.h"

namespace game {
namespace {

void Take(const Data& value, std::string& into) {
  if (value.IsText()) into = value.Text();
}

void Take(const Data& value, std::uint32_t& into) {
  // The range is checked before the cast, since converting a double outside it is undefined; a
  // fraction is cut off.
  if (value.IsNumber() && value.Number() >= 0 && value.Number() <= 4294967295.0) into = std::uint32_t(value.Number());
}

}  // namespace

std::optional<BuildVersionInfo> BuildVersionInfo::cached_instance;

BuildVersionInfo BuildVersionInfo::Get() {
  if (cached_instance) return *cached_instance;
  BuildVersionInfo info;
  const auto text = ReadFile(Platform::GetStreamingAssetsPath() / FILE_NAME, 1 << 16);
  if (!text) return info;
  try {
    const Data file = Data::Parse(*text);
    if (!file.IsRecord()) return info;
    Take(file["GAME_VERSION"], info.GAME_VERSION);
    // The code follows from the version text first, and one given in the file then replaces it.
    // Without the max a negative result would wrap to a huge number.
    info.GAME_VERSION_CODE = std::uint32_t(std::max(VersionUtils::GetCode(info.GAME_VERSION), 0));
    Take(file["GAME_VERSION_CODE"], info.GAME_VERSION_CODE);
    Take(file["GAME_REVISION_NUMBER"], info.GAME_REVISION_NUMBER);
    Take(file["GAME_REVISION_HASH"], info.GAME_REVISION_HASH);
    Take(file["GAME_VERSION_BRANCH"], info.GAME_VERSION_BRANCH);
    Take(file["GAME_VERSION_DATETIME"], info.GAME_VERSION_DATETIME);
  } catch (const Error&) {
    return {};
  }
  cached_instance = info;
  return info;
}

}  // namespace game
