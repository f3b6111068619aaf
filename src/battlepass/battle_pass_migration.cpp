/*
 * Restores what the cutscenes of owned battle pass items did to the world, fills an empty backyard
 * place with an owned decor, and counts seen tutorials in a saved state. ApplyIfNeeded starts a
 * forced run or leaves the choice to run_on_upgrade; Apply replays the cutscenes and then picks a
 * decor. Each replay goes through the callback given to the constructor, by default
 * ApplySingleCutsceneChanges, which passes the scene's timelines to StoryRewindUtil. The tutorial
 * migration stands apart from the class and works on the saved state and the configs.
 */
#include "battlepass/battle_pass_migration.h"

#include <algorithm>
#include <ranges>
#include <vector>

#include "battlepass/decor/battle_pass_decor_state.h"
#include "battlepass/decor/cutscene_item.h"
#include "common/g.h"
#include "core/log.h"
#include "core/text/version_utils.h"
#include "engine/device/preferences.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "progression/record_names.h"
#include "records/battlepass/battle_pass.h"
#include "records/save/state.h"
#include "records/world/characters.h"
#include "records/world/cutscenes.h"
#include "save/known_records.h"
#include "world/state_migrations.h"
#include "world/story/story_rewind_util.h"

namespace game {
namespace {

void ApplyStateForCharacter(const CutsceneProtoScene& scene, const CutsceneProtoObjectTimeline& timeline) {
  const auto characters = KnownRecords<ProtoCharacter>(*G::self->conf, scene.characters);
  // The list is walked from its end and the first match returns, so of two battle pass characters
  // with the same scene name the later one gets the timeline.
  for (const ProtoCharacter* character : characters | std::views::reverse) {
    if (!character->for_battle_pass || GetSceneName(*character) != timeline.target) continue;
    StoryRewindUtil::ApplyStateForCharacterActivate(scene, timeline, character->id);
    return StoryRewindUtil::ApplyStateForCharacterCustomization(timeline, character->id);
  }
}

}  // namespace

BattlePassMigration::BattlePassMigration(std::unique_ptr<RunOnVersionUpgrade> run_on_upgrade,
                                         const IInventory& inventory, Configs& configs,
                                         ApplyById ApplyCutsceneChangesById)
    : run_on_upgrade(std::move(run_on_upgrade)),
      inventory(inventory),
      configs(configs),
      ApplyCutsceneChangesById(std::move(ApplyCutsceneChangesById)) {}

// Defined here because the header only declares RunOnVersionUpgrade, and unique_ptr needs the
// complete type to delete it.
BattlePassMigration::~BattlePassMigration() = default;

// The forced run is crossed off before it begins, so that one that fails is not repeated at every start.
bool BattlePassMigration::ApplyIfNeeded() {
  // An empty place has nothing to press: an update has removed its decor, or the season gave the first one.
  SelectDecor();
  if (Preferences::Get().GetInt(PREF_KEY_FORCE) <= 0) return run_on_upgrade->Check([this] { Apply(); });
  Preferences::Get().Delete(PREF_KEY_FORCE);
  Apply();
  return true;
}

void BattlePassMigration::Apply() {
  ApplyCutscenes();
  // ApplyIfNeeded has already tried this, but a direct caller of Apply relies on it here.
  SelectDecor();
}

void BattlePassMigration::ApplyCutscenes() {
  std::vector<const ProtoBattlePassCutsceneItem*> owned;
  configs.Foreach<ProtoBattlePassCutsceneItem>([&](const ProtoBattlePassCutsceneItem& item) {
    if (inventory.GetTotalAmount(item.id) != 0) owned.push_back(&item);
  });
  // Higher priorities are replayed last, so their changes land on top. Equal ones keep the order
  // of the configs: priorities 5, 1, 5 run as 1, 5, 5.
  std::ranges::stable_sort(owned, {}, &ProtoBattlePassCutsceneItem::priority);
  for (const ProtoBattlePassCutsceneItem* item : owned) ApplyCutsceneChangesById(item->cutscene_id);
}

// SelectDecor keeps the decor of a player who has chosen one for the backyard.
void BattlePassMigration::SelectDecor() {
  if (BattlePassDecorState::GetSelectedDecor(EnumBattlePassDecorSlot::BACK)) return;
  // 0 stands for "none found yet", so the first owned decor in config order wins.
  std::uint32_t first = 0;
  configs.Foreach<ProtoBattlePassDecor>([&](const ProtoBattlePassDecor& decor) {
    if (first == 0 && inventory.Has(decor.id, 1)) first = decor.id;
  });
  if (first != 0) BattlePassDecorState::SetSelectedDecor(EnumBattlePassDecorSlot::BACK, first, false);
}

void BattlePassMigration::ApplySingleCutsceneChanges(std::uint32_t cutscene_id) {
  const auto* const scene = G::self->conf->Find<CutsceneProtoScene>(cutscene_id);
  if (!scene) return;  // an update has removed it
  for (const CutsceneProtoObjectTimeline& timeline : scene->timelines) {
    ApplyStateForCharacter(*scene, timeline);
    StoryRewindUtil::ApplyStateForDecor(*scene, timeline);
    if (timeline.target == CutsceneItem::START_GROUND) StoryRewindUtil::ApplyStateForLocationObject(timeline);
  }
}

void BattlePassTutorialMigration(DataGame& state, Configs& conf) {
  Limits limits(conf.Get<ConfLimits>("@limits"));
  limits.Load(state);
  for (const DataBattlePassProgression& progress : state.battle_pass_progress) {
    const auto* battle_pass = conf.Find<ProtoBattlePass>(progress.battle_pass_proto_id);
    // A season that is gone from the configs is logged and passed over, so that the other records
    // still count.
    if (!battle_pass)
      Log::Error("ProtoBattlePass not found for id " + std::to_string(progress.battle_pass_proto_id));
    else if (!battle_pass->is_individual)
      limits.IncIfNotMax(battle_pass->tutorial_limit, G::time_stamp());
  }
  // The loop counts in a local object; the saved state gets the result here.
  limits.Save(state);
}

void RegisterSeasonMigrations() {
  AddStateMigration({"BattlePassTutorialMigration", BattlePassTutorialMigration});
}

}  // namespace game
