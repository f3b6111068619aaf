// StoryDLCDeps tells which of the bundles that are downloaded on demand the story needs.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "net/content/dlc_resolvers.h"

namespace game {

class Story;

// A bundle belongs to the first chapter that needs it.
class StoryDLCDeps final : public IStoryDLCDeps {
 public:
  StoryDLCDeps(const GlobalDLCDeps& deps, const Story& story);

  std::int32_t GetEarliestChapterIndex(std::string_view bundle_name) const override;
  void ResolveChapterDependencies(std::uint32_t chapter_id, BundleNames& out_list) const override;
  void GetAllChaptersDependencies(BundleNames& out_list) const override;
  void ResolveEssentials(bool at_game_start, BundleNames& out_list) const override;

 private:
  const Story& story;
  std::vector<BundleNames> deps_by_chapter_seq_index;
  std::map<std::uint32_t, std::int32_t> seq_index_by_chapter;
  std::map<std::string, std::int32_t, std::less<>> chapter_seq_index_by_deps;
};

}  // namespace game
