#include "net/simple_server_api.h"

#include "common/platform.h"
#include "common/settings.h"
#include "net/server_api.h"
#include "records/autogen_bundle.h"

namespace game {

SimpleServerAPI::SimpleServerAPI(std::string gateway_url, ServerAPI& server_api, HttpClient::Clock get_time,
                                 bool use_server, double ticketed_timeout)
    : server_api(&server_api),
      use_server(use_server),
      ticketed_timeout(ticketed_timeout),
      client(server_api.client().http, std::move(gateway_url), Settings::RPC_VERSION_HEADER_NAME,
             Platform::GetRemoteHeader(), std::move(get_time), AutogenBundle::createById) {}

Task<bool> SimpleServerAPI::Call(IRpc& call) {
  const bool is_ticketed = call.SetTicket("");
  return CallWithTicket(*server_api, client, use_server, call,
                        is_ticketed ? ticketed_timeout : HttpClient::CALL_TIMEOUT_SEC);
}

}  // namespace game
