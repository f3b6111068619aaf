// ConfTypeCheck tells whether an item's record is of one of some classes, or of one derived from them.
#pragma once

#include <cstdint>
#include <vector>

#include "records/shared/shared.h"

namespace game {

class Configs;

class ConfTypeCheck {
 public:
  explicit ConfTypeCheck(std::vector<const RecordTable*> types, Configs* configs = nullptr)
      : TYPES(std::move(types)), configs(configs) {}

  const ConfBase& Conf(std::uint32_t id) const;  // also of the statistics' store; throws when neither has it
  bool IsMatch(std::uint32_t id) const;
  bool IsMatch(const ItemAmount& item) const { return IsMatch(item.proto_id); }

 private:
  const std::vector<const RecordTable*> TYPES;
  Configs* const configs;
};

}  // namespace game
