// Which class each kind of live event has. A kind is a row here and a record of the configuration.
#pragma once

#include <memory>

namespace game {

class GvntBase;
class GvntHub;
struct ConfGvntBase;
struct GvntInfo;

// None for a kind that has no class.
std::unique_ptr<GvntBase> MakeGvnt(GvntHub& hub, const GvntInfo& info, const ConfGvntBase& conf);

}  // namespace game
