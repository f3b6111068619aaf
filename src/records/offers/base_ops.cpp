/*
 * Reads an offer's tags by field name through its table, so offers without such a field need no
 * special case.
 */
#include "records/offers/base_ops.h"

namespace game {

namespace {

std::string TextOf(const ConfSpecialOffer& offer, std::string_view name) {
  const Field* field = offer.getTable().find(name);
  // The cast relies on fields of these names being std::string.
  return field ? *static_cast<const std::string*>(field->in(&offer)) : "";
}

}  // namespace

std::string GetBankSlotTag(const ConfSpecialOffer& offer) {
  return TextOf(offer, "bank_slot_tag");
}
std::string GetBankSlotCompactTag(const ConfSpecialOffer& offer) {
  return TextOf(offer, "bank_slot_compact_tag");
}

}  // namespace game
