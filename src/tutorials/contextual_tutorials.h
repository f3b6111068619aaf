// ContextualTutorials picks the tutorial that is due now: the first of a list that the player doesn't know and whose
// condition holds.
#pragma once

#include <cstdint>
#include <set>
#include <span>

#include "records/shared/contextual_tutorials.h"

namespace game {

class GvntHub;
class Tutorial;

// ContextualTutorials answers the id 0 when there is no tutorial to run.
class ContextualTutorials {
 public:
  ContextualTutorials(Tutorial& mgr, const ConfContextualTutorials& conf) : conf(conf), mgr(mgr) {}

  std::uint32_t GetTutorialIdToRun(const GvntHub& hub) const;  // in the house; those of live events come last
  std::uint32_t GetTutorialIdToRun(std::span<const ConfContextualTutorial> list) const;
  std::uint32_t GetGVNTTutorialToRun(const GvntHub& hub) const;
  std::uint32_t GetM3TutorialIdToRun() const { return GetTutorialIdToRun(conf.m3_tutorials); }  // in a level
  bool IsRunningAny() const;  // of those for the house
  // GiveUp leaves a tutorial out until the next start, so that the others have their turn.
  void GiveUp(std::uint32_t tutorial) { given_up.insert(tutorial); }

 private:
  const ConfContextualTutorials& conf;
  Tutorial& mgr;
  std::set<std::uint32_t> given_up;
};

}  // namespace game
