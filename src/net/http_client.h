// HttpClient sends calls to one gateway, strictly one after another: each is the POST of a MessagePack array of the
// call's code and its request, and gets the code and the response back, or a negative code and a message.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/task.h"
#include "records/meta.h"
#include "records/msgpack.h"
#include "records/rpc.h"

namespace engine {
class Http;
class HttpCall;
}  // namespace engine

namespace game {

class HttpClient {
 public:
  static constexpr float CALL_TIMEOUT_SEC = 3;
  static constexpr float HANG_THRESHOLD_SEC = 10;  // since queueing; an older request is cancelled when its turn comes

  using Clock = std::function<float()>;

  HttpClient(Http& http, std::string server_url, std::string version_header_name, std::string client_version,
             Clock get_time, MetaFactory struct_factory);
  ~HttpClient();  // fails the calls that are still under way
  HttpClient(const HttpClient&) = delete;
  HttpClient& operator=(const HttpClient&) = delete;

  // `Call` is done when the call has ended: true when its response holds the reply, false when its error says what went
  // wrong. The call must live as long as the task; a cancelled task leaves the queue.
  Task<bool> Call(IRpc& call, double timeout = CALL_TIMEOUT_SEC);

  // OnError tells of a call that was sent and failed. It is not raised for calls that could not be encoded or were
  // cancelled.
  Event<IRpc&> OnError;

  Http& http;                                                         // shared by all clients
  const std::shared_ptr<const char> life = std::make_shared<char>();  // for calls that wait for a session first
  std::int64_t total_num = 0;                                         // requests sent
  std::int64_t total_sent = 0;                                        // bytes
  std::int64_t total_recvd = 0;
  bool is_silent = false;  // the last request got no answer in time

 private:
  struct Request;

  bool TryProcessRequest(Request& request);  // whether it is done
  void Start(Request& request);
  void Decode(Request& request);
  bool Cancel(Request& request);  // it is done then
  float AgeOf(const Request& request) const;

  const std::string server_url, version_header_name, client_version;
  const Clock GetTime;
  const MetaFactory struct_factory;
  std::uint32_t ids = 0;
  std::vector<Request*> reqs;  // in the frames of the waiting tasks; only the first may be on the wire
  MsgPackDataWriter writer;
  MsgPackDataReader reader;
};

}  // namespace game
