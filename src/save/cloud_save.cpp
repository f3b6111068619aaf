/*
 * Describes a result as RPC error, comma, save error; a save error without a name appears as its
 * number.
 */
#include "save/cloud_save.h"

namespace game {

std::string SaveRemoteResult::ToString() const {
  const EnumItem* item = TableOf(save_error).find(std::int32_t(save_error));
  return (rpc_error ? rpc_error->ToString() : "") + ", " +
         (item ? std::string(item->name) : std::to_string(std::int32_t(save_error)));
}

}  // namespace game
