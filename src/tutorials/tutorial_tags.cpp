/*
 * Joins the player's saved tutorial states with the records in the configs, which hold the tags.
 * TutorialExists does the matching, and the other two questions add a condition of their own to
 * it.
 */
#include "tutorials/tutorial_tags.h"

#include <algorithm>

#include "records/progression/tutorials.h"
#include "records/save/world.h"
#include "save/configs.h"

namespace game {

bool TutorialExists(std::span<const DataTutorial> tutorials, Configs& configs, EnumTutorialTag desired_tag,
                    EnumTutorialState desired_state) {
  return std::ranges::any_of(tutorials, [&](const DataTutorial& tutorial) {
    // Saves remember lessons that went with an update.
    const auto* const proto =
        tutorial.state == desired_state ? configs.Find<ProtoTutorial>(tutorial.proto_id) : nullptr;
    return proto && std::ranges::find(proto->tags, desired_tag) != proto->tags.end();
  });
}

bool HasLearned(std::span<const DataTutorial> tutorials, Configs& configs, EnumTutorialTag tag) {
  // With no record for the tag the answer is true even for an empty save; with one, a complete
  // tutorial is needed.
  bool is_taught = false;
  configs.Foreach<ProtoTutorial>(
      [&](const ProtoTutorial& proto) { is_taught |= std::ranges::find(proto.tags, tag) != proto.tags.end(); });
  return !is_taught || TutorialExists(tutorials, configs, tag, EnumTutorialState::Complete);
}

bool IsActiveWithTag(bool tutorials_are_busy, std::span<const DataTutorial> tutorials, Configs& configs,
                     EnumTutorialTag tag) {
  // A lesson that gave way to another stays Active, so the state alone does not show that it is
  // running.
  return tutorials_are_busy && TutorialExists(tutorials, configs, tag, EnumTutorialState::Active);
}

}  // namespace game
