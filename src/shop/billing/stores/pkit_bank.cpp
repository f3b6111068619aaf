/*
 * Turns the bank's errors into the game's payment results and into readable text. The names come
 * from one table, searched by domain and then indexed by code.
 */
#include "shop/billing/stores/pkit_bank.h"

#include "core/text/format.h"

namespace game {

namespace {

// The names of a domain's codes, counted from the first.
struct ErrorCodeNames {
  std::string_view domain;
  std::int32_t first;
  std::vector<std::string_view> names;
};

// A name's place gives its code, so a gap must keep an entry, as "5" does in the first list. In
// "com.google", which starts at -3, code 1 is at index 4, "UserCanceled".
const ErrorCodeNames ERROR_CODE_NAMES[] = {
    {PKITError::OWN_DOMAIN,
     1,
     {"InnerError", "PurchasesUnavailableForUser", "InvalidProductIdentifier", "DiscountSignatureRequestFailed", "5",
      "ServerUnreachable"}},
    {"com.google",
     -3,
     {"ServiceTimeout", "FeatureNotSupported", "ServiceDisconnected", "Ok", "UserCanceled", "ServiceUnavailable",
      "BillingUnavailable", "ItemUnavailable", "DeveloperError", "Error", "ItemAlreadyOwned", "ItemNotOwned"}},
    {"com.apple",
     0,
     {"SKErrorUnknown", "SKErrorClientInvalid", "SKErrorPaymentCanceled", "SKErrorPaymentInvalid",
      "SKErrorPaymentNotAllowed", "SKErrorStoreProductNotAvailable", "SKErrorPaymentNoPurchasesToRestore",
      "SKErrorPaymentServiceNotInitialized", "SKErrorNone"}},
};

}  // namespace

EnumBillingPaymentResult ToBillingResult(const PKITError& error) {
  using enum EnumBillingPaymentResult;
  // The codes of other domains overlap with these, so they can't go through the switch.
  if (error.domain != PKITError::OWN_DOMAIN) return ERR_SYSTEM;
  switch (error.code) {
    case PKITError::InnerError: return ERR_SYSTEM;
    case PKITError::PurchasesUnavailableForUser: return ERR_NOT_READY;
    case PKITError::InvalidProductIdentifier: return ERR_ITEM_UNAVAILABLE;
    case PKITError::DiscountSignatureRequestFailed:
    case PKITError::ServerUnreachable: return ERR_INET;
    default: return ERR_UNKNOWN;
  }
}

std::string HumanReadableDescription(const std::optional<PKITError>& error) {
  if (!error) return "";
  return Format("[{0}] Code {1} ({2}): '{3}'",
                {error->domain, error->code, PKITErrorName(error->domain, error->code), error->description});
}

std::string PKITErrorName(const std::string& domain, std::int32_t code) {
  for (const ErrorCodeNames& known : ERROR_CODE_NAMES) {
    if (known.domain != domain) continue;
    // Widened to 64 bits so that the subtraction can't overflow. A code below the first turns into
    // a huge index and fails the bound below: -5 in "com.google" gives -2, and the code itself is
    // returned as "-5".
    const auto index = std::size_t(std::int64_t(code) - known.first);
    return index < known.names.size() ? std::string(known.names[index]) : std::to_string(code);
  }
  // Reached only when the domain is not in the table; an unknown code of a known domain comes back
  // as its number.
  return "no name found for this code";
}

}  // namespace game
