/*
 * Numbers the story's chapters in order across all sections and files each bundle under the first
 * chapter that needs it. The constructor resolves this once, and the queries read its tables. A
 * chapter's list holds only what is new to it, so its full needs are the lists from index 0 up to
 * its own.
 */
#include "app/content/story_dlc_deps.h"

#include "records/progression/stories.h"
#include "world/story/story.h"

namespace game {
StoryDLCDeps::StoryDLCDeps(const GlobalDLCDeps& deps, const Story& story) : story(story) {
  for (const ProtoStorySection& section : story.story_proto->sections) {
    for (const std::uint32_t chapter : section.chapters) {
      const auto index = std::int32_t(deps_by_chapter_seq_index.size());
      BundleNames& first_needed = deps_by_chapter_seq_index.emplace_back();
      seq_index_by_chapter.emplace(chapter, index);
      BundleNames needed;
      deps.Resolve(chapter, needed);
      // If one chapter needs garden and hall and the next attic and garden, emplace fails for the
      // second garden, and the later list gets only attic.
      for (const std::string& name : needed)
        if (chapter_seq_index_by_deps.emplace(name, index).second) first_needed.push_back(name);
    }
  }
}

std::int32_t StoryDLCDeps::GetEarliestChapterIndex(std::string_view bundle_name) const {
  const auto found = chapter_seq_index_by_deps.find(bundle_name);
  return found == chapter_seq_index_by_deps.end() ? -1 : found->second;
}

void StoryDLCDeps::ResolveChapterDependencies(std::uint32_t chapter_id, BundleNames& out_list) const {
  const auto chapter = seq_index_by_chapter.find(chapter_id);
  // An unknown chapter adds nothing.
  if (chapter == seq_index_by_chapter.end()) return;
  for (std::int32_t i = 0; i <= chapter->second; ++i) AppendNames(out_list, deps_by_chapter_seq_index[std::size_t(i)]);
}

void StoryDLCDeps::GetAllChaptersDependencies(BundleNames& out_list) const {
  for (const BundleNames& names : deps_by_chapter_seq_index) AppendNames(out_list, names);
}

void StoryDLCDeps::ResolveEssentials(bool at_game_start, BundleNames& out_list) const {
  // At the start of a chapter, the game can start with the bundles up to the previous chapter.
  const bool may_wait = at_game_start && story.IsAtChapterBeginning() && story.previous_chapter();
  if (const ProtoStoryChapter* chapter = may_wait ? story.previous_chapter() : story.current_chapter())
    ResolveChapterDependencies(chapter->id, out_list);
}

}  // namespace game
