// Questions that the event logic asks of every live event, whatever its kind. A kind that lacks what is asked for
// answers nothing.
#pragma once

#include <cstdint>
#include <vector>

#include "records/events/base.h"

namespace game {

// GetSquareThemesList gives the id of the preview whose themes the event offers for the festival square.
std::uint32_t GetSquareThemesList(const ConfGvntBase& gvnt);
// GetDummies gives the ids of the dress dummies that the event fills, GetDummmyDemonstration that of the one that it
// shows as a demonstration.
const std::vector<std::uint32_t>& GetDummies(const ConfGvntBase& gvnt);
std::uint32_t GetDummmyDemonstration(const ConfGvntBase& gvnt);
const std::vector<ConfGvntCheckpoint>& GetCheckpoints(const ConfGvntBase& gvnt);

}  // namespace game
