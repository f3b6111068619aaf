/*
 * Finds the audience tag of the player from a list of sources. A source for a sequence test reads
 * the group already stored, without placing the player, and looks up its audience; a group of -1
 * or one beyond the list gives None. The search runs backwards, so sources added later take
 * precedence. A borrowed source has to stay alive until Reset.
 */
#include "analytics/ab/audience_tagging.h"

#include <algorithm>
#include <ranges>

#include "analytics/ab_testing.h"

namespace game {

EnumM3SeqABTestAudienceTag ABAudienceTagForSequenceTest::ABAudienceGetTag() const {
  const std::int32_t group = ab.StorageRetrieveGroup({conf.strid, &conf});
  const bool has_entry = group >= 0 && std::size_t(group) < conf.groups.size();
  return has_entry ? conf.groups[std::size_t(group)].audience : EnumM3SeqABTestAudienceTag::None;
}

std::string ABAudienceTagForSequenceTest::ABAudienceGetTestId() const {
  return conf.strid;
}

void ABTestAudienceTagging::AddSource(const IABTestAudienceTagSource& borrowed) {
  const std::string test = borrowed.ABAudienceGetTestId();
  const auto is_of_test = [&](const IABTestAudienceTagSource* source) { return source->ABAudienceGetTestId() == test; };
  if (std::ranges::none_of(sources, is_of_test)) sources.push_back(&borrowed);
}

void ABTestAudienceTagging::AddSource(std::unique_ptr<IABTestAudienceTagSource> owned) {
  // Growth of the vector moves the pointers, not the sources, so the addresses in the other list
  // stay valid.
  AddSource(*owned_sources.emplace_back(std::move(owned)));
}

void ABTestAudienceTagging::Reset() {
  sources.clear();
  owned_sources.clear();
}

EnumM3SeqABTestAudienceTag ABTestAudienceTagging::GetAudienceTag() const {
  for (const IABTestAudienceTagSource* source : sources | std::views::reverse)
    if (const auto tag = source->ABAudienceGetTag(); tag != EnumM3SeqABTestAudienceTag::None) return tag;
  return EnumM3SeqABTestAudienceTag::None;
}

}  // namespace game
