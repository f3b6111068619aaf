// LoopbackServer answers HTTP(S) and websocket clients on this machine, for tests. It runs on a thread of its own.
//
// It can be told to behave badly: to break off, to lie about a length, to answer late or never.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class LoopbackServer {
 public:
  struct Request {
    std::string method, target, body;
    std::map<std::string, std::string> headers;  // names in lower case
  };
  struct Reply {
    int status = 200;
    std::string body;
    std::map<std::string, std::string> headers;
    long announced_length = -1;  // a lie; -1 tells the truth
    long cut_after = -1;         // bytes of the body, then the connection breaks
    bool never = false;          // takes the request and stays silent until the server goes
    double delay = 0;            // seconds before the answer
  };
  using Answer = std::function<Reply(const Request&)>;                                 // on the server's thread
  using Message = std::function<std::vector<std::string>(const std::string& binary)>;  // what to send back

  explicit LoopbackServer(Answer answer, bool secure = false);
  ~LoopbackServer();

  std::string Url(const std::string& target = "/") const;        // http:// or https://
  std::string SocketUrl(const std::string& target = "/") const;  // ws:// or wss://
  // The authority that signed its certificate, as a PEM file that lives as long as the server.
  const std::string& CertificateFile() const;

  void OnMessage(Message message);  // websocket clients are accepted from then on
  void Push(std::string binary);    // to every websocket client
  void DropSockets();
  std::vector<Request> Requests() const;  // all so far

 private:
  struct Server;
  std::shared_ptr<Server> server_;
};

// A reply that serves a byte range of these bytes, as a static file server does.
LoopbackServer::Reply ServeFile(const LoopbackServer::Request& request, const std::string& bytes);

}  // namespace engine
