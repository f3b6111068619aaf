// The class of each kind of live event. A kind is a row here and a record of the configuration.
#pragma once

#include <memory>

namespace game {

class GvntBase;
class GvntHub;
struct ConfGvntBase;
struct GvntInfo;

// MakeGvnt returns null for a kind that has no class.
std::unique_ptr<GvntBase> MakeGvnt(GvntHub& hub, const GvntInfo& info, const ConfGvntBase& conf);

}  // namespace game
