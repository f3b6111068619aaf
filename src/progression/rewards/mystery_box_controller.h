// MysteryBoxController opens boxes whose content is left to chance, and tells beforehand what they will give. A box
// with a seed of its own or of a group draws from a sequence that is kept in the limits; any other from the engine.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "common/settled_items.h"

namespace game {

class Limits;
struct ProtoMysteryBox;

class MysteryBoxController {
 public:
  using TimeGetter = std::function<std::uint32_t()>;

  static SettledItems Open(const ProtoMysteryBox& box, Limits& limits, const TimeGetter& now);
  static SettledItems Pick(const ProtoMysteryBox& box, Limits& limits, const TimeGetter& now);  // a preview
  static void ResetRandomSeed(const ProtoMysteryBox& box, Limits& limits, const TimeGetter& now);

 private:
  class ILogic;
  class LogicLimitBased;
  class LogicEngineBased;

  static std::unique_ptr<ILogic> CreateLogic(const ProtoMysteryBox& box, Limits& limits, const TimeGetter& now);
};

}  // namespace game
