#include "match3/mode/new_boosters.h"

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

#include "common/g.h"
#include "match3/session/player_boosters.h"
#include "match3/sim/setup/conf_repo.h"
#include "match3/view/panels/ui_booster_presentation.h"
#include "progression/inventory/inventory.h"
#include "records/match3/rules.h"
#include "records/save/world.h"
#include "save/known_records.h"
#include "tutorials/tutorial.h"
#include "ui/ui.h"

namespace game {
namespace {

// The lessons remember what has been presented, each booster by its own id.
void Remember(const M3ConfBooster& booster, EnumTutorialState state) {
  G::self->tutorial->SetTutorialState(booster.id, state);
}

// Whoever comes with an older game, which presented nothing, knows all that is unlocked by now.
void RememberWhatIsKnown(const std::vector<const M3ConfBooster*>& boosters, M3BoostersInventory& players) {
  const auto is_remembered = [](const M3ConfBooster* booster) {
    return std::ranges::count(G::self->tutorial->Tutorials(), booster->id, &DataTutorial::proto_id) > 0;
  };
  if (std::ranges::any_of(boosters, is_remembered)) return;
  for (const M3ConfBooster* booster : boosters)
    Remember(*booster, players.IsLocked(*booster) ? EnumTutorialState::Inactive : EnumTutorialState::Complete);
}

}  // namespace

const M3ConfBooster* FindNewBooster(M3BoosterUseType use) {
  if (Tutorial::debug_skip_all.IsSet()) return nullptr;
  Configs& configs = *G::self->conf;
  const auto& rules = configs.Get<M3ConfRules>("@m3/rules");
  auto boosters = KnownRecords<M3ConfBooster>(configs, rules.start_boosters);
  for (const M3ConfBooster* booster : KnownRecords<M3ConfBooster>(configs, rules.instant_boosters))
    boosters.push_back(booster);

  const M3ConfRepo records(configs);
  const auto players = MakePlayerBoosters(records);
  RememberWhatIsKnown(boosters, *players);
  const auto is_new = [&](const M3ConfBooster* booster) {
    return booster->use_type == use && !players->IsLocked(*booster) &&
           G::self->tutorial->GetTutorialState(booster->id) != EnumTutorialState::Complete;
  };
  const auto found = std::ranges::find_if(boosters, is_new);
  return found == boosters.end() ? nullptr : *found;
}

void RememberNewBooster(const M3ConfBooster& booster) {
  Remember(booster, EnumTutorialState::Complete);
}

void PresentNewBooster(const M3ConfBooster& booster, std::function<void()> and_then) {
  RememberNewBooster(booster);
  const auto init = [&booster](UIBoosterPresentation& window) {
    window.Init(booster,
                std::uint32_t(std::max<std::int64_t>(G::self->player_inventory->GetTotalAmount(booster.id), 0)), false);
  };
  UI::OpenAsync<UIBoosterPresentation>({.pre_init = init, .and_then = std::move(and_then)}).Forget();
}

}  // namespace game
