#include "source.h"

#include <algorithm>
#include <set>

#include "engine/device/files.h"

namespace game {
namespace {

std::string PlaceOf(const std::string& file, const std::string& text, const std::string& name) {
  const std::size_t at = text.find(Json(name).dump());
  const auto line = at == text.npos ? 1 : 1 + std::count(text.begin(), text.begin() + std::ptrdiff_t(at), '\n');
  return file + ":" + std::to_string(line) + ": " + name;
}

}  // namespace

std::vector<std::filesystem::path> SourceFiles(const std::filesystem::path& folder, std::string_view extension) {
  std::vector<std::filesystem::path> files;
  std::error_code error;  // a folder that isn't there holds no files
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder, error))
    if (file.path().extension() == extension) files.push_back(file.path());
  std::ranges::sort(files);
  return files;
}

std::vector<SourceEntry> ReadSources(const std::filesystem::path& folder, std::vector<std::string>& mistakes) {
  std::vector<SourceEntry> entries;
  std::set<std::string> names;
  for (const auto& path : SourceFiles(folder, ".json")) {
    const std::string file = path.lexically_relative(folder.parent_path()).generic_string();
    const std::string text = engine::ReadFile(path).value_or("");
    const auto add_name = [&](int depth, Json::parse_event_t event, Json& name) {
      if (event == Json::parse_event_t::key && depth == 1 && !names.insert(name.get<std::string>()).second)
        mistakes.push_back(PlaceOf(file, text, name.get<std::string>()) + ": is there twice");
      return true;
    };
    try {
      const Json content = Json::parse(text, add_name, true, true);
      if (!content.is_object()) throw std::runtime_error("holds no entries");
      for (const auto& [name, value] : content.items()) entries.push_back({name, PlaceOf(file, text, name), value});
    } catch (const std::exception& error) {
      mistakes.push_back(file + ": " + error.what());
    }
  }
  return entries;
}

}  // namespace game
