/*
 * Finds the tutorial that a level's configuration names, checks its condition and runs it. When
 * nothing can be run, Start reports completion itself, so that whoever waits for the handler is
 * not left waiting.
 */
#include "match3/session/m3_tutorial.h"

#include "common/g.h"
#include "match3/flow/level_sequence.h"
#include "match3/flow/level_testing_system.h"
#include "match3/sim/extensions.h"
#include "match3/sim/setup/assets.h"
#include "match3/sim/sim.h"
#include "records/progression/tutorials.h"
#include "script/runtime/conditions.h"
#include "tutorials/tutorial.h"

namespace game {

// A lesson that the player has learned on a test level is not taught again on the level that it stood for.
const ProtoTutorial* M3Tutorial::GetProtoTutorial(const M3Sim& m3, LevelSequence* sequence) {
  const M3ConfTutorialPreset* preset = M3Extensions::GetTutorial(m3.conf_level);
  if (!preset) return nullptr;
  const M3LevelTestingSystem* testing = sequence ? sequence->GetTestingSystem() : nullptr;
  if (testing && sequence->GetOriginalCurrentLevelId() == m3.conf_level.id && testing->SawTutorial(preset->proto_id))
    return nullptr;
  return m3.assets->conf_repo.FindConfig<ProtoTutorial>(preset->proto_id);
}

bool M3Tutorial::CanStart(M3Sim& m3, LevelSequence* sequence) {
  // Start relies on this check: it uses G::self->tutorial only after CanStart has said yes.
  if (!G::self || !G::self->tutorial) return false;
  const ProtoTutorial* tutorial = GetProtoTutorial(m3, sequence);
  return tutorial && CheckVEXACondition(tutorial->start_condition, {DynVal::NewObj(&m3)});
}

bool M3Tutorial::Start(M3Sim& m3) {
  if (CanStart(m3, sequence) && G::self->tutorial->RunTutorial(*GetProtoTutorial(m3, sequence), {.force_run = true}))
    return true;
  Complete();
  return false;
}

void M3Tutorial::Complete() {
  // The copy keeps the function alive during the call. If the handler cleared OnComplete and that
  // were the one running, it would destroy itself midway.
  if (const auto told = OnComplete) told();  // which may clear it
}

}  // namespace game
