/*
 * Runs a script body with the game's bindings in an environment for tests, then restores the
 * game's own.
 */
#include "testing/game/live_script.h"

#include "app/script_bindings.h"
#include "testing/test_scripts.h"

namespace game {
namespace {

bool RunWithGameBindings(vexa::Body body) {
  TestScripts scripts;
  VEXA_Bindings().Register(*scripts.symbols);
  return scripts.Run(std::move(body))->bval();
}

}  // namespace

bool RunLiveScript(vexa::Body body) {
  // Both are put back only after the helper has returned and its TestScripts are gone, so that
  // their end cannot undo it.
  auto bindings = std::move(ScriptEnvironment::bindings);
  auto open_file = ScriptEnvironment::open_file;
  const bool result = RunWithGameBindings(std::move(body));
  ScriptEnvironment::bindings = std::move(bindings);
  ScriptEnvironment::open_file = std::move(open_file);
  ScriptEnvironment::Interpreter();
  return result;
}

}  // namespace game
