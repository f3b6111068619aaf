/*
 * Turns the codes of a failed call into text for messages: server and rpc codes are looked up in
 * their enum tables, meta codes through KnownNameOf, and a code without a name appears as its
 * number.
 */
#include "records/net/remote_error.h"

#include "records/meta_error_names.h"

namespace game {
namespace {

template <class E>
std::string ItemName(E code) {
  const EnumItem* item = TableOf(code).find(std::int32_t(code));
  return item ? std::string(item->name) : std::to_string(std::int32_t(code));
}

}  // namespace

std::string NameOf(EnumServerError code) {
  return ItemName(code);
}
std::string NameOf(EnumRpcError code) {
  return ItemName(code);
}

std::string NameOf(MetaIoError code) {
  const char* name = KnownNameOf(code);
  return name ? name : std::to_string(std::int32_t(code));
}

std::string RemoteError::ToString() const {
  // Only codes other than NONE are listed, so an error with none of them reads "() " and the
  // description.
  std::string text = "(";
  if (serr != EnumServerError::NONE) text += "srv: " + NameOf(serr) + ";";
  if (merr != MetaIoError::NONE) text += "meta: " + NameOf(merr) + ";";
  if (rerr != EnumRpcError::NONE) text += "rpc: " + NameOf(rerr) + ";";
  return text + ") " + descr;
}

const RemoteError* RemoteErrorOf(const IRpc& call) {
  // The cast is unchecked, and a null error stays null.
  return static_cast<const RemoteError*>(call.getError());
}

}  // namespace game
