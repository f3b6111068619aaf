/*
 * Goes through lists of tutorials in their order and gives the first id that isn't given up, isn't
 * complete and whose start condition holds. The house's own list comes first, and the events of
 * the hub are asked only when it gives 0. While the tutorial manager is busy every search gives 0,
 * so no lesson is offered on top of a running one.
 */
#include "tutorials/contextual_tutorials.h"

#include <algorithm>
#include <ranges>

#include "events/gvnt_hub.h"
#include "records/shared/contextual_tutorials.h"
#include "script/runtime/conditions.h"
#include "tutorials/tutorial.h"

namespace game {

std::uint32_t ContextualTutorials::GetTutorialIdToRun(const GvntHub& hub) const {
  const std::uint32_t own = GetTutorialIdToRun(conf.tutorials);
  return own != 0 ? own : GetGVNTTutorialToRun(hub);
}

std::uint32_t ContextualTutorials::GetTutorialIdToRun(std::span<const ConfContextualTutorial> list) const {
  if (mgr.IsBusy()) return 0;
  // The condition stands last, so its script isn't run for a tutorial that is out anyway.
  for (const ConfContextualTutorial& tutorial : list)
    if (!given_up.contains(tutorial.tutorial_id) &&
        mgr.GetTutorialState(tutorial.tutorial_id) != EnumTutorialState::Complete &&
        CheckVEXACondition(tutorial.start_condition))
      return tutorial.tutorial_id;
  return 0;
}

std::uint32_t ContextualTutorials::GetGVNTTutorialToRun(const GvntHub& hub) const {
  // Backwards, so the event added last is asked first.
  for (const IGvnt* event : std::views::reverse(hub.available)) {
    const auto* teaching = dynamic_cast<const IGvntWithContextualTutorials*>(event);
    if (!teaching || !GvntExtensions::IsActive(*event) || !event->IsAllowed()) continue;
    if (const std::uint32_t id = GetTutorialIdToRun(teaching->GetContextualTutorials())) return id;
  }
  return 0;
}

bool ContextualTutorials::IsRunningAny() const {
  // The list for levels isn't searched, so a lesson that runs in a level gives false.
  return mgr.IsBusy() && std::ranges::any_of(conf.tutorials, [&](const ConfContextualTutorial& tutorial) {
           return mgr.GetTutorialState(tutorial.tutorial_id) == EnumTutorialState::Active;
         });
}

}  // namespace game
