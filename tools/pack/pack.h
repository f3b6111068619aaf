// Packs the game's readable sources into the files that it opens: content/configs/ holds the records,
// content/texts/ the translations. docs/content.md shows how both are written.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace game {

class Configs;
namespace vexa {
class Module;
}

struct PackedContent {
  std::map<std::string, std::string> files;      // bytes by path
  std::map<std::string, std::string> on_demand;  // likewise, what players get from the content server
  std::map<std::string, std::string> places;     // "file:line: entry" by entry
  std::vector<std::string> mistakes;  // "file:line: entry: what is wrong"; without any the files are complete
};
PackedContent PackContent(const std::filesystem::path& content);

void RefuseMistakes(PackedContent& packed);  // what the game can't work with (save/content_rules)

// What names a script function that isn't there stops the game when it runs.
std::vector<std::string> FindMissingFunctions(Configs& content, const std::vector<vexa::Module>& scripts);

// Gives the files to the built-in external files below a folder, beside those that others packed, with their
// manifests.
void Install(const std::map<std::string, std::string>& files, const std::filesystem::path& folder);

// Writes the files that come on demand, with their manifest, as the content server has them. None: nothing.
void Publish(const std::map<std::string, std::string>& files, const std::filesystem::path& folder);

}  // namespace game
