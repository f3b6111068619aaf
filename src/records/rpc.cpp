/*
 * Finds the ticket field by name in the request's table and writes the ticket there as a string.
 */
#include "records/rpc.h"

namespace game {

bool IRpc::SetTicket(std::string_view ticket) {
  BaseMetaStruct& request = getRequest();
  const Field* field = request.getTable().find("ticket");
  if (!field) return false;
  *static_cast<std::string*>(field->in(&request)) = ticket;
  return true;
}

}  // namespace game
