// Ties the script functions that records name to one board, in the order of the configuration's entries: it is also
// the order in which functions for the same moment run.
#pragma once

#include "records/match3/boosters.h"
#include "records/match3/rules.h"

namespace game {

class M3IConfRepo;
class M3IScriptHooks;
class M3Sim;
enum class M3Event : std::int32_t;

class M3HookBinder {
 public:
  M3HookBinder(M3Sim& m3, M3IScriptHooks& scripts) : m3(m3), scripts(scripts) {}

  void BindRecords(const M3IConfRepo& configs);  // chips, blockers, belts, portals and boosters
  void BindCombos(const M3ConfRules& rules);
  void BindCarpet();  // carpets spread with matches on them and bombs set off on them
  void BindRules(const M3ConfRules& rules);

 private:
  void Bind(const M3ConfChip& conf);
  void Bind(const M3ConfBlocker& conf);
  void Bind(const M3ConfPortal& conf);
  void Bind(const M3ConfBooster& conf);
  void RunOn(M3Event moment, const ConfVEXA& script);

  M3Sim& m3;
  M3IScriptHooks& scripts;
};

}  // namespace game
