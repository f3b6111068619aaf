#include "world/state_migrations.h"

#include <algorithm>
#include <vector>

#include "records/save/state.h"
#include "save/configs.h"
#include "world/story/story_rewind_util.h"

namespace game {
namespace {

void SetLocationObject(DataGame& state, std::uint32_t uuid, std::int32_t value) {
  auto object = std::ranges::find(state.location_objects, uuid, &DataLocationObject::uuid);
  if (object == state.location_objects.end()) {
    object = state.location_objects.emplace(object);
    object->uuid = uuid;
  }
  object->is_enabled = 1;
  object->state = value;
}

// The lanterns stay lit for those who have seen the end of the event.
void CNY22LightUpLanternsForThoseWhoHaveSeenOutro(DataGame& state, Configs&) {
  constexpr std::int32_t OUTRO_SEEN = 1 << 6;
  constexpr std::uint32_t LANTERNS[] = {1943010309, 1991754550, 1118952008, 4022243980, 3686304754, 2898246500};
  const auto event = std::ranges::find(state.gvnt_progress, EnumGvntType::ChineseNY22, &DataGvntProgression::gvnt_type);
  if (event == state.gvnt_progress.end() || !(event->cutscenes_mask & OUTRO_SEEN)) return;
  for (const std::uint32_t lantern : LANTERNS) SetLocationObject(state, lantern, 2);
}

// CurrentChapters returns the chapter that is under way, or else the last one that was played. The story tells which
// that was, for the servers give the rows back in the order of their ids.
std::vector<std::uint32_t> CurrentChapters(const DataGame& state) {
  std::vector<std::uint32_t> chapters;
  for (const DataQuestPack& pack : state.quest_packs)
    if (pack.state == std::uint32_t(EnumQuestState::Active)) chapters.push_back(pack.proto_id);
  if (!chapters.empty()) return chapters;
  for (const DataStoryState& story : state.stories)
    if (story.chapter_proto_id != 0) chapters.push_back(story.chapter_proto_id);
  return chapters;
}

// The old first chapters are gone from the story.
void MovePlayerToNewBeginningIfNecessary(DataGame& state, Configs& conf) {
  constexpr std::uint32_t OLD_CHAPTER_IDS[] = {61892165, 22666696, 35464887, 90583796, 17260349};
  constexpr const char* NEW_BEGINNING_CHAPTER = "@story/beginning_2_0/intro/intro";
  constexpr std::size_t NEW_BEGINNING_QUEST_PACK_NODE = 0;
  const std::vector<std::uint32_t> chapters = CurrentChapters(state);
  const auto is_old = [&](std::uint32_t id) { return std::ranges::count(OLD_CHAPTER_IDS, id) > 0; };
  if (chapters.empty() || !std::ranges::all_of(chapters, is_old)) return;
  const auto* chapter = conf.Find<ProtoStoryChapter>(Configs::ID(NEW_BEGINNING_CHAPTER));
  if (!chapter || chapter->nodes.size() <= NEW_BEGINNING_QUEST_PACK_NODE) return;  // another story's chapters
  StoryRewindUtil::selected_rewind_option({{chapter->id, chapter->nodes[NEW_BEGINNING_QUEST_PACK_NODE]}});
}

std::vector<ClientStateMigrations::Migration> state_migrations{
    {"CNY22LightUpLanternsForThoseWhoHaveSeenOutro", CNY22LightUpLanternsForThoseWhoHaveSeenOutro},
    {"MovePlayerToNewBeginningIfNecessary", MovePlayerToNewBeginningIfNecessary},
};

}  // namespace

std::span<const ClientStateMigrations::Migration> StateMigrations() {
  return state_migrations;
}

void AddStateMigration(const ClientStateMigrations::Migration& migration) {
  if (std::ranges::count(state_migrations, migration.name, &ClientStateMigrations::Migration::name) == 0)
    state_migrations.push_back(migration);
}

}  // namespace game
