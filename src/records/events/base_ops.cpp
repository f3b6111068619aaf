/*
 * Answers each question by finding the event's real class at run time and returning the matching
 * member, or an empty value when the class has none.
 */
#include "records/events/base_ops.h"

#include "records/events/mahjong_field.h"
#include "records/events/merge_field.h"

namespace game {

namespace {

// The member of a merge-field event, or else of a mahjong event; a new value for other kinds.
template <class T>
const T& ask(const ConfGvntBase& gvnt, T ConfGvntMergeField::*merge, T ConfGvntMahjongGame::*mahjong = nullptr) {
  // Callers may hold a reference to the answer, so the fallback is static and outlives the call;
  // each T has its own.
  static const T nothing{};
  if (const auto* game = dynamic_cast<const ConfGvntMergeField*>(&gvnt)) return game->*merge;
  // mahjong is null when only merge-field events are asked for the member, as with checkpoints; a
  // mahjong event then gets the empty value.
  if (const auto* game = dynamic_cast<const ConfGvntMahjongGame*>(&gvnt); game && mahjong) return game->*mahjong;
  return nothing;
}

}  // namespace

std::uint32_t GetSquareThemesList(const ConfGvntBase& gvnt) {
  return ask(gvnt, &ConfGvntMergeField::square_themes_list);
}
const std::vector<std::uint32_t>& GetDummies(const ConfGvntBase& gvnt) {
  return ask(gvnt, &ConfGvntMergeField::dummies, &ConfGvntMahjongGame::dummies);
}
std::uint32_t GetDummmyDemonstration(const ConfGvntBase& gvnt) {
  return ask(gvnt, &ConfGvntMergeField::dummmy_demonstration, &ConfGvntMahjongGame::dummmy_demonstration);
}
const std::vector<ConfGvntCheckpoint>& GetCheckpoints(const ConfGvntBase& gvnt) {
  return ask(gvnt, &ConfGvntMergeField::checkpoints);
}

}  // namespace game
