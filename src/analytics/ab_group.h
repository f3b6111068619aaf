// ABGroup is the variant of a test's settings that the player has.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "records/shared/ab_params_ops.h"

namespace game {

class ABTesting;

class ABGroup {
 public:
  ABGroup(ABTesting& ab_testing, std::uint32_t ab_test_proto_id)
      : ab_testing(ab_testing), ab_test_proto_id(ab_test_proto_id) {}

  // IsAdmitted is for what the servers offer to the players of some groups, by their letters. Without a test it is for
  // all.
  static bool IsAdmitted(const ABTesting& ab_testing, std::uint32_t ab_test_id, const std::string& letters);

  const std::string& TryGetABGroupLetter() const;  // asked for once; empty: in none of the groups

  // The variant's value, or else the usual one.
  template <class Variant, class Value>
  const Value& Choose(const std::vector<Variant>& variants, const Value& usual) const {
    const Variant* variant = nullptr;
    const std::string& letter = TryGetABGroupLetter();
    return !letter.empty() && ABTestUtil::TryGetParamABValue(variants, letter, variant) ? variant->value : usual;
  }

 private:
  ABTesting& ab_testing;
  const std::uint32_t ab_test_proto_id;
  mutable std::optional<std::string> ab_letter;
};

}  // namespace game
