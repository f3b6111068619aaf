// WebSocket is one client connection. Its notifications come on the main thread, from Pump; after Close none comes.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

class WebSocket {
 public:
  explicit WebSocket(std::string url);  // ws:// or wss://; certificates are checked
  ~WebSocket();
  WebSocket(const WebSocket&) = delete;
  WebSocket& operator=(const WebSocket&) = delete;

  std::function<void()> on_open;
  std::function<void(std::string_view)> on_binary;
  std::function<void(std::string_view)> on_text;
  std::function<void(const std::string& description)> on_error;
  std::function<void(int code, const std::string& reason)> on_closed;

  void Open();
  bool IsOpen() const;
  void Send(std::string binary_message);  // throws when not open
  void Close();
  void Pump();

  static void TrustOnly(std::string pem_file);  // see Http

 private:
  struct Connection;
  std::shared_ptr<Connection> connection_;
  std::string url_;
};

}  // namespace engine
