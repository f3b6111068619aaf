// BuildVersionInfo is what the build pipeline says about this build, in a file shipped with the content.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace game {

struct BuildVersionInfo {
  static constexpr const char* FILE_NAME = "build_version_info.json";

  // `Get` reads the file once; while there is no readable one, each call tries again and answers the defaults.
  static BuildVersionInfo Get();

  std::string GAME_VERSION = "1.0";
  std::uint32_t GAME_VERSION_CODE = 1000000;  // of that version, or every start would count as an upgrade
  std::uint32_t GAME_REVISION_NUMBER = 1;
  std::string GAME_REVISION_HASH = "00000";
  std::string GAME_VERSION_BRANCH = "default";
  std::string GAME_VERSION_DATETIME = "???";

  static std::optional<BuildVersionInfo> cached_instance;
};

}  // namespace game
