#include "world/state_migrations.h"

#include <algorithm>

#include "common/g.h"
#include "core/log.h"
#include "progression/inventory/limits.h"
#include "records/battlepass/battle_pass.h"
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
  constexpr std::int32_t kOutroSeen = 1 << 6;
  constexpr std::uint32_t kLanterns[] = {1943010309, 1991754550, 1118952008, 4022243980, 3686304754, 2898246500};
  const auto event = std::ranges::find(state.gvnt_progress, EnumGvntType::ChineseNY22, &DataGvntProgression::gvnt_type);
  if (event == state.gvnt_progress.end() || !(event->cutscenes_mask & kOutroSeen)) return;
  for (const std::uint32_t lantern : kLanterns) SetLocationObject(state, lantern, 2);
}

// Who has a battle pass already knows what its tutorial tells.
void BattlePassTutorialMigration(DataGame& state, Configs& conf) {
  Limits limits(conf.Get<ConfLimits>("@limits"));
  limits.Load(state);
  for (const DataBattlePassProgression& progress : state.battle_pass_progress) {
    const auto* battle_pass = conf.Find<ProtoBattlePass>(progress.battle_pass_proto_id);
    if (!battle_pass)
      Log::Error("ProtoBattlePass not found for id " + std::to_string(progress.battle_pass_proto_id));
    else if (!battle_pass->is_individual)
      limits.IncIfNotMax(battle_pass->tutorial_limit, G::time_stamp());
  }
  limits.Save(state);
}

std::uint32_t CurrentChapter(const DataGame& state) {
  for (const EnumQuestState wanted : {EnumQuestState::Active, EnumQuestState::Complete})
    for (auto pack = state.quest_packs.rbegin(); pack != state.quest_packs.rend(); ++pack)
      if (pack->state == std::uint32_t(wanted)) return pack->proto_id;
  return 0;
}

// The old first chapters are gone from the story.
void MovePlayerToNewBeginningIfNecessary(DataGame& state, Configs& conf) {
  constexpr std::uint32_t OLD_CHAPTER_IDS[] = {61892165, 22666696, 35464887, 90583796, 17260349};
  constexpr const char* NEW_BEGINNING_CHAPTER = "@story/beginning_2_0/intro/intro";
  constexpr std::size_t NEW_BEGINNING_QUEST_PACK_NODE = 0;
  if (std::ranges::find(OLD_CHAPTER_IDS, CurrentChapter(state)) == std::end(OLD_CHAPTER_IDS)) return;
  const auto& chapter = conf.Get<ProtoStoryChapter>(NEW_BEGINNING_CHAPTER);
  StoryRewindUtil::selected_rewind_option({{chapter.id, chapter.nodes.at(NEW_BEGINNING_QUEST_PACK_NODE)}});
}

constexpr ClientStateMigrations::Migration kMigrations[] = {
    {"CNY22LightUpLanternsForThoseWhoHaveSeenOutro", CNY22LightUpLanternsForThoseWhoHaveSeenOutro},
    {"BattlePassTutorialMigration", BattlePassTutorialMigration},
    {"MovePlayerToNewBeginningIfNecessary", MovePlayerToNewBeginningIfNecessary},
};

}  // namespace

std::span<const ClientStateMigrations::Migration> StateMigrations() {
  return kMigrations;
}

}  // namespace game
