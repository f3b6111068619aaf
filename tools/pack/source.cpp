/*
 * Reads the JSON files below a folder into a list of named entries, each with the place to name in
 * a message. While a file is parsed, a callback sees its outermost keys, asks Lines where they
 * stand and notes repeated names; the entries follow once the whole file has parsed. A file that
 * fails adds a mistake, and the reading goes on with the next.
 */
#include "source.h"

#include <algorithm>
#include <map>
#include <set>

#include "engine/device/files.h"

namespace game {
namespace {

// Lines tells where the names of a file stand. They are asked for in their order.
class Lines {
 public:
  explicit Lines(const std::string& text) : text(text) {}

  std::ptrdiff_t Of(const std::string& name) {
    const std::size_t found = text.find(Json(name).dump(), at);
    if (found == text.npos) return line;  // it is spelled otherwise
    line += std::count(text.begin() + std::ptrdiff_t(at), text.begin() + std::ptrdiff_t(found), '\n');
    at = found + 1;
    return line;
  }

 private:
  const std::string& text;
  std::size_t at = 0;
  std::ptrdiff_t line = 1;
};

}  // namespace

std::vector<std::filesystem::path> SourceFiles(const std::filesystem::path& folder, std::string_view extension) {
  std::vector<std::filesystem::path> files;
  std::error_code error;  // a folder that isn't there holds no files
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder, error))
    if (file.path().extension() == extension) files.push_back(file.path());
  // A directory walk has no fixed order; sorting makes entries and mistakes come out alike each
  // time.
  std::ranges::sort(files);
  return files;
}

std::vector<SourceEntry> ReadSources(const std::filesystem::path& folder, std::vector<std::string>& mistakes) {
  std::vector<SourceEntry> entries;
  // Shared by all the files, so a name repeated in another file is a mistake too.
  std::set<std::string> names;
  for (const auto& path : SourceFiles(folder, ".json")) {
    const std::string file = path.lexically_relative(folder.parent_path()).generic_string();
    const std::string text = engine::ReadFile(path).value_or("");
    Lines lines(text);
    std::map<std::string, std::string> places;
    const auto add_name = [&](int depth, Json::parse_event_t event, Json& parsed) {
      // Depth 1 holds the keys of the outermost object. Returning true keeps what was parsed.
      if (event != Json::parse_event_t::key || depth != 1) return true;
      const auto name = parsed.get<std::string>();
      places[name] = file + ":" + std::to_string(lines.Of(name)) + ": " + name;
      if (!names.insert(name).second) mistakes.push_back(places[name] + ": is there twice");
      return true;
    };
    try {
      const Json content = Json::parse(text, add_name, true, true);
      if (!content.is_object()) throw std::runtime_error("holds no entries");
      for (const auto& [name, value] : content.items()) entries.push_back({name, places[name], value});
    } catch (const std::exception& error) {
      mistakes.push_back(file + ": " + error.what());
    }
  }
  return entries;
}

}  // namespace game
