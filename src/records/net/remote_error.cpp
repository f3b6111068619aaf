#include "records/net/remote_error.h"

namespace game {
namespace {

template <class E>
std::string ItemName(E code) {
  const EnumItem* item = tableOf(code).find(static_cast<std::int32_t>(code));
  return item ? std::string(item->name) : std::to_string(static_cast<std::int32_t>(code));
}

}  // namespace

std::string NameOf(EnumServerError code) { return ItemName(code); }
std::string NameOf(EnumRpcError code) { return ItemName(code); }

std::string NameOf(MetaIoError code) {
  switch (code) {
    case MetaIoError::NONE: return "NONE";
    case MetaIoError::NO_SPACE_LEFT_IN_ARRAY: return "NO_SPACE_LEFT_IN_ARRAY";
    case MetaIoError::HAS_LEFT_SPACE: return "HAS_LEFT_SPACE";
    case MetaIoError::ARRAY_STACK_IS_EMPTY: return "ARRAY_STACK_IS_EMPTY";
    case MetaIoError::FAIL_READ: return "FAIL_READ";
    case MetaIoError::TYPE_DONT_MATCH: return "TYPE_DONT_MATCH";
    case MetaIoError::DATA_MISSING: return "DATA_MISSING";
    case MetaIoError::GENERIC: return "GENERIC";
  }
  return std::to_string(static_cast<std::int32_t>(code));
}

std::string RemoteError::ToString() const {
  std::string text = "(";
  if (serr != EnumServerError::NONE) text += "srv: " + NameOf(serr) + ";";
  if (merr != MetaIoError::NONE) text += "meta: " + NameOf(merr) + ";";
  if (rerr != EnumRpcError::NONE) text += "rpc: " + NameOf(rerr) + ";";
  return text + ") " + descr;
}

const RemoteError* RemoteErrorOf(const IRpc& call) { return static_cast<const RemoteError*>(call.getError()); }

}  // namespace game
