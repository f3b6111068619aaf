// Gateway stands in for all of the game's servers: it answers calls over HTTP and over the websocket, on the test's
// clock, from a handler for each call, and misbehaves on request. It is a test's stand-in and no product.
//
//   gateway.On<RPC_GET_PENDINGS>([&](RPC_GET_PENDINGS& call) { call.rsp.pendings = waiting; });
//   gateway.Next<RPC_SAVE_GAME>(Mishap::LostReply());
//   ...
//   EXPECT_EQ(gateway.Received<RPC_SAVE_GAME>().size(), 2u);
//
// A feature's handlers and what they remember are a class of their own, see services.h.
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/online/network.h"
#include "records/net/states_enums.h"
#include "records/rpc.h"
#include "testing/servers/lies.h"

namespace game {

// Mishap is what happens to one call.
struct Mishap {
  static Mishap Late(double seconds) { return {.delay = seconds}; }
  static Mishap LostRequest() { return {.loses_request = true}; }  // the connection breaks, and nothing is done
  static Mishap LostReply() { return {.loses_reply = true}; }      // it breaks after the server has acted
  static Mishap Refused(EnumServerError error = EnumServerError::GENERIC) { return {.refusal = error}; }
  static Mishap Repeated() { return {.is_repeated = true}; }  // handled twice over HTTP, answered twice on the socket

  double delay = 0;
  bool loses_request = false, loses_reply = false, is_repeated = false;
  EnumServerError refusal = EnumServerError::NONE;
};

class Gateway final : public Network {
 public:
  static constexpr const char* HOST = "gateway.test";
  static std::string Url(const std::string& path = {}) { return std::string("https://") + HOST + path; }

  // A handler throws it to answer with a server's error.
  struct Refusal {
    EnumServerError error = EnumServerError::GENERIC;
  };
  using WebHandler = std::function<HttpResponse(const HttpRequest&)>;

  Gateway();
  ~Gateway() override;

  // Takes the place of the call's handler so far. A call without one is refused.
  template <class Call>
  void On(std::function<void(Call&)> handler) {
    Route& route = RouteOf<Call>();
    route.handle = [handler = std::move(handler)](IRpc& call) { handler(static_cast<Call&>(call)); };
  }
  // OnWeb handles requests that are no calls: all whose address begins with Url(path).
  void OnWeb(const std::string& path, WebHandler handler) { web_[Url(path)] = std::move(handler); }

  // The one object of a service's class, made from the gateway when it is first asked for.
  template <class Service>
  Service& Get() {
    std::shared_ptr<void>& service = services[typeid(Service)];
    if (!service) service = std::make_shared<Service>(*this);
    return *static_cast<Service*>(service.get());
  }

  template <class Call>
  void Next(Mishap mishap, int times = 1) {
    for (; times > 0; --times) RouteOf<Call>().mishaps.push_back(mishap);
  }
  // The calls that have been handled, with their answers, the oldest first.
  template <class Call>
  std::vector<const Call*> Received() {
    std::vector<const Call*> calls;
    for (const auto& call : RouteOf<Call>().received) calls.push_back(static_cast<const Call*>(call.get()));
    return calls;
  }

  void ForgetReceived();  // for long plays: among them are whole saves

  void Push(BaseMetaStruct& record);  // to every open websocket; from a handler, after its reply
  void DropSockets();
  void DropEverything();  // all that is under way, as when the client dies

  void Pump(double seconds);  // once a frame, with the time that it took

  std::shared_ptr<const Exchange> Send(const HttpRequest& request) override;
  std::shared_ptr<Socket> Connect(const std::string& url) override;

  Mishap otherwise;                         // of calls that were promised none; its delay also that of the web
  std::optional<int> lies;                  // the seed of lies that take the place of some answers
  bool is_away = false;                     // no connection comes about, and those that stand break
  std::function<std::uint32_t()> now;       // the servers' calendar, in Unix seconds
  std::vector<std::int32_t> unknown_calls;  // the codes that came and had no handler
  std::string_view bytes_of_call;           // that is being handled

 private:
  struct Route {
    std::function<std::unique_ptr<IRpc>()> make;
    std::function<void(IRpc&)> handle;
    std::deque<Mishap> mishaps;
    std::vector<std::unique_ptr<IRpc>> received;
  };
  struct Post {
    HttpRequest request;
    std::shared_ptr<Exchange> exchange;
  };
  struct Delayed {
    double due = 0;
    std::function<void()> deliver;
  };
  enum class Channel { Http, Socket };

  template <class Call>
  Route& RouteOf() {
    Route& route = routes[Call::CODE];
    route.make = [] { return std::make_unique<Call>(); };
    return route;
  }
  Mishap TakeMishap(const std::string& bytes);
  Lies& LiarAbout(std::uint32_t topic);
  std::string Answer(const std::string& bytes, Channel channel, EnumServerError refusal = EnumServerError::NONE);
  void Serve(const Post& post);
  void ServeCall(const Post& post);
  void Serve(const std::shared_ptr<Socket>& socket);
  void ServeMessage(const std::shared_ptr<Socket>& socket, const std::string& message);
  void After(double seconds, std::function<void()> deliver);

  std::map<std::int32_t, Route> routes;
  std::map<std::string, WebHandler> web_;
  std::map<std::uint32_t, Lies> liars;
  std::map<std::type_index, std::shared_ptr<void>> services;
  std::mutex posts_lock;
  std::vector<Post> posts_;
  std::vector<std::shared_ptr<Socket>> sockets;
  std::vector<std::string> pushes;
  std::vector<Delayed> delayed;
  double time = 0;
};

}  // namespace game
