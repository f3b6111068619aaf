/*
 * Gives the scripts what they need to move decors won in the seasons' scenes to the backyard. The
 * conversion spends the scene items, gives at most one backyard decor for each season and returns
 * the one selected; a script then passes that id to the change of decor, which refreshes the
 * placeholder. The rest count decors, bring back the default ground, open the choice and switch
 * interactive decors on or off. They share the player's inventory and the slot's stored choice.
 */
#include <algorithm>
#include <functional>
#include <vector>

#include "analytics/game_analytics.h"
#include "battlepass/decor/battle_pass_decor_state.h"
#include "battlepass/decor/battle_pass_replacement_monitor.h"
#include "battlepass/decor/cutscene_item.h"
#include "battlepass/decor/decor_placeholder_battle_pass.h"
#include "battlepass/decor/interactive_decor.h"
#include "battlepass/natives/battle_pass_natives.h"
#include "common/g.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/progress_events.h"
#include "records/battlepass/battle_pass.h"
#include "records/world/cutscenes.h"
#include "save/configs.h"
#include "world/cutscenes/cutscene_utils.h"
#include "world/locations/animated_location_object.h"
#include "world/locations/location.h"
#include "world/locations/location_object.h"
#include "world/locations/location_object_manager.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

// Searches inactive objects too, since the placeholder may be switched off. Null when no location
// is loaded or it has no such place.
DecorPlaceholderBattlePass* FindPlaceholder() {
  const Location* location = G::self->location_context->current_location();
  return location ? location->Owner().GetInChildren<DecorPlaceholderBattlePass>(engine::Search::AlsoInactive) : nullptr;
}

bool Script_BattlePassHaveDecorForBackyard() {
  bool has = false;
  G::self->conf->Foreach<ProtoBattlePassCutsceneItem>([&](const ProtoBattlePassCutsceneItem& item) {
    // Items that turn into nothing do not count, nor do those of sports_2021. The conversion below
    // makes no such exception and spends them too.
    const bool is_kept = item.decor_reward != 0 && item.strid.find("sports_2021", 1) == std::string::npos;
    has |= is_kept && G::self->player_inventory->Has(item.id, 1);
  });
  return has;
}

// SeasonReward tells what a season's decors become: the one that counts most decides.
struct SeasonReward {
  std::uint32_t season;
  std::int32_t priority;
  std::uint32_t decor;
};

void Keep(std::vector<SeasonReward>& rewards, const ProtoBattlePassCutsceneItem& item) {
  // One entry for each season, at the place where it was first met. Priorities 1 and then 3 leave
  // the decor of 3; on a tie the earlier one stays.
  const auto known = std::ranges::find(rewards, item.battle_pass_proto_id, &SeasonReward::season);
  if (known == rewards.end())
    rewards.push_back({item.battle_pass_proto_id, item.priority, item.decor_reward});
  else if (item.priority > known->priority)
    *known = {known->season, item.priority, item.decor_reward};
}

void ReportMove(const std::function<void(Inventory&)>& move) {
  // The inventory changes between begin and commit, so that the change falls within the event.
  // Each call makes an event of its own.
  GameAnalytics::EventBegin(GameAnalytics::MakeEvent<EventMoveBattlePassDecorToBackyard>());
  move(*G::self->player_inventory);
  GameAnalytics::EventCommit();
}

// GiveRewards selects the decor that came last, unless the swans are among them.
std::uint32_t GiveRewards(const std::vector<SeasonReward>& rewards) {
  const std::uint32_t swans = Configs::ID("@season/love_and_swans");
  std::uint32_t selected = 0;
  bool has_swans = false;
  // With seasons A, swans, B the selection goes from A to the swans and stays there, though B is
  // given as well. An entry without a decor is skipped whole, so swans that give nothing do not
  // hold the selection.
  for (const SeasonReward& reward : rewards) {
    if (reward.decor == 0) continue;
    ReportMove([&](Inventory& inventory) { inventory.Add(reward.decor, 1); });
    if (!has_swans) selected = reward.decor;
    has_swans |= reward.season == swans;
  }
  return selected;
}

std::uint32_t Script_BattlePassConvertCutsceneDecorToBackyardDecor() {
  Configs& configs = *G::self->conf;
  std::vector<const CutsceneProtoScene*> scenes;
  std::vector<SeasonReward> rewards;
  configs.Foreach<ProtoBattlePassCutsceneItem>([&](const ProtoBattlePassCutsceneItem& item) {
    if (!G::self->player_inventory->Has(item.id, 1)) return;
    if (const auto* scene = configs.Find<CutsceneProtoScene>(item.cutscene_id)) scenes.push_back(scene);
    Keep(rewards, item);
    // Spends the whole amount, so a second run finds nothing to convert. The scene and the reward
    // are noted first.
    ReportMove([&](Inventory& inventory) { inventory.Spend(item.id, inventory.GetTotalAmount(item.id)); });
  });
  const std::uint32_t selected = GiveRewards(rewards);

  for (const CutsceneProtoScene* scene : scenes) CutsceneItem::Remove(*scene);
  // When nothing was given, the earlier choice stays in its slot.
  if (selected != 0) BattlePassDecorState::SetWithoutEvent(EnumBattlePassDecorSlot::BACK, selected);
  G::self->SaveStateAsync().Forget();
  return selected;
}

void Script_BattlePassChangeBackyardDecor(std::uint32_t decor_id, bool animated) {
  DecorPlaceholderBattlePass* placeholder = FindPlaceholder();
  if (!placeholder) return;
  // An id of 0, as the conversion returns when it has given nothing, only refreshes the
  // placeholder and keeps the stored choice.
  if (decor_id != 0) BattlePassDecorState::SetSelectedDecor(placeholder->slot, decor_id, false);
  placeholder->Refresh(animated);
}

void Script_BattlePassReturnDefaultDecor() {
  SceneObject* ground = CutsceneUtils::FindGameObject(CutsceneItem::START_GROUND);
  auto* object = ground ? ground->GetInChildren<LocationObject>(engine::Search::AlsoInactive) : nullptr;
  if (!object) return;
  // The state is set before the object appears and saved last, so the ground is still there after
  // a restart.
  object->SetState(0, true);
  if (auto* animated = ground->GetInChildren<AnimatedLocationObject>(engine::Search::AlsoInactive))
    animated->Spawn(false);
  else
    ground->SetActive(true);
  G::self->location_objects->SaveLocationObjectState(*object);
}

std::int32_t Script_BattlePassGetBackyardDecorCount() {
  std::int32_t count = 0;
  // Has gives true or false, so three copies of one decor add 1: the result is the number of
  // different decors.
  G::self->conf->Foreach<ProtoBattlePassDecor>(
      [&](const ProtoBattlePassDecor& decor) { count += G::self->player_inventory->Has(decor.id, 1); });
  return count;
}

// Opens the choice as if the player had asked for it.
void Script_OpenUIBattlePassDecorSelection(SceneObject* target) {
  auto* const monitor = BattlePassReplacementMonitor::battle_pass_replacement_monitor;
  // Without a target or a monitor the call quietly does nothing.
  if (target && monitor) monitor->OpenUIShop(*target);
}

void Script_BattlePassAllowInteractiveDecor(bool state) {
  // One flag for all interactive decors; it stays as set until a script changes it again.
  BattlePassInteractiveDecor::allow = state;
}

}  // namespace

const NativeList& BackyardDecorNatives() {
  // Built at the first call and kept, so the returned reference stays valid. Scripts call the
  // functions by these strings.
  static const NativeList natives{
      Fn("BattlePassHaveDecorForBackyard", Script_BattlePassHaveDecorForBackyard),
      Fn("BattlePassConvertCutsceneDecorToBackyardDecor", Script_BattlePassConvertCutsceneDecorToBackyardDecor),
      Fn("BattlePassChangeBackyardDecor", Script_BattlePassChangeBackyardDecor, {"decor_id", "animated"}, true),
      Fn("BattlePassReturnDefaultDecor", Script_BattlePassReturnDefaultDecor),
      Fn("BattlePassGetBackyardDecorCount", Script_BattlePassGetBackyardDecorCount),
      Fn("OpenUIBattlePassDecorSelection", Script_OpenUIBattlePassDecorSelection, {"target:Transform"}),
      Fn("BattlePassAllowInteractiveDecor", Script_BattlePassAllowInteractiveDecor, {"state"}),
  };
  return natives;
}

}  // namespace game
