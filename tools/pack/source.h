// The content packer's sources: JSON files of named entries, with // comments.
#pragma once

#include <filesystem>
#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"

namespace game {

using Json = nlohmann::ordered_json;

struct SourceEntry {
  std::string name;
  std::string place;  // "m3/chips.json:12: @m3/chips/red"
  Json value;
};

std::vector<std::filesystem::path> SourceFiles(const std::filesystem::path& folder,
                                               std::string_view extension);  // by path

// The entries of every *.json file below the folder, file by file in the order of their paths. A mistake is
// added to the list and the rest is read.
std::vector<SourceEntry> ReadSources(const std::filesystem::path& folder, std::vector<std::string>& mistakes);

}  // namespace game
