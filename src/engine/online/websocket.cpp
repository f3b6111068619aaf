/*
 * Runs websocket connections over Boost.Asio and Beast, with handlers that run only while a
 * Connection's own io_context is polled, from Open, Close or Pump. Start leads from the host
 * lookup through the TCP connection, the TLS handshake for wss and the websocket handshake to a
 * chain of reads; Send feeds a queue that is written one message at a time. If a Network stands
 * in, its socket replaces all of that and PollStandIn delivers from it. Close clears the owner
 * pointer, which keeps handlers that still finish from notifying anybody.
 */
#include "engine/online/websocket.h"

#include <boost/asio/connect.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <concepts>
#include <deque>
#include <optional>
#include <variant>
#include <vector>

#include "engine/base/error.h"
#include "engine/online/network.h"

namespace engine {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
using tcp = asio::ip::tcp;
using PlainStream = beast::websocket::stream<beast::tcp_stream>;
using SecureStream = beast::websocket::stream<beast::ssl_stream<beast::tcp_stream>>;

// 16 MiB; a longer incoming message makes the read fail and so ends the connection.
constexpr std::size_t LARGEST_MESSAGE = std::size_t{16} << 20;

// Shared by all sockets and read when a connection starts; while it is empty, the system's
// authorities count.
std::string& TrustedFile() {
  static std::string file;
  return file;
}

struct Address {
  bool secure = false;
  std::string host, port, target;
};

std::optional<Address> Parse(std::string_view url) {
  Address address;
  if (url.starts_with("wss://"))
    address.secure = true, url.remove_prefix(6);
  else if (url.starts_with("ws://"))
    url.remove_prefix(5);
  else
    return std::nullopt;
  const auto slash = url.find('/');
  address.target = slash == url.npos ? "/" : std::string(url.substr(slash));
  std::string_view host = url.substr(0, slash);
  address.port = address.secure ? "443" : "80";
  // A colon with a bracket after it belongs to an IPv6 address such as "[::1]" and does not start
  // a port.
  if (const auto colon = host.rfind(':'); colon != host.npos && host.find(']', colon) == host.npos) {
    address.port = host.substr(colon + 1);
    host = host.substr(0, colon);
  }
  address.host = host;
  if (address.host.empty()) return std::nullopt;
  return address;
}

}  // namespace

// Connection is kept alive by its own running operations; the socket that made it may be gone by then.
struct WebSocket::Connection : std::enable_shared_from_this<Connection> {
  explicit Connection(WebSocket* owner) : owner(owner) {}

  WebSocket* owner;  // none once closed
  // The io_context and the TLS context come before the resolver and the stream that use them, so
  // they are destroyed after them.
  asio::io_context io;
  asio::ssl::context tls{asio::ssl::context::tls_client};
  tcp::resolver resolver{io};
  std::variant<std::monostate, PlainStream, SecureStream> stream;
  Address address;
  beast::flat_buffer incoming;
  // The front message is the one being written. It stays here until its write has ended, because
  // the write refers to its bytes; adding to the back of a deque doesn't move it.
  std::deque<std::string> outgoing;
  std::shared_ptr<Network::Socket> stand_in;  // in place of the stream
  bool open = false;
  bool resolving = false;

  // `leaving` has the connections that were closed while they looked for their host. That can't be broken off, and each
  // has a thread for it until it is done.
  static inline auto& leaving = *new std::vector<std::shared_ptr<Connection>>;
  static void PollLeaving() {
    std::erase_if(leaving, [](const std::shared_ptr<Connection>& one) {
      // An io_context that ran out of work counts as stopped, and poll would return at once
      // without the restart.
      one->io.restart();
      one->io.poll();
      return !one->resolving;
    });
  }

  // Does nothing until Start has chosen a stream. The action is compiled for both kinds, so it may
  // use only what they share.
  template <class Act>
  void OnStream(Act act) {
    if (auto* plain = std::get_if<PlainStream>(&stream))
      act(*plain);
    else if (auto* secure = std::get_if<SecureStream>(&stream))
      act(*secure);
  }

  void Fail(const std::string& what) {
    open = false;
    if (owner && owner->on_error) owner->on_error(what);
  }

  // `Then` wraps a step of the connection: a failure ends it, and nothing runs for a socket that was closed.
  template <class Next>
  auto Then(Next next) {
    // The handler owns a reference to the connection, which keeps it alive until the operation
    // ends. The owner is tested before the error, since closing makes pending operations fail and
    // that is not to be reported. The requires clause lets the library see truthfully which
    // arguments the handler takes.
    return [ self = shared_from_this(),
             next ](beast::error_code error, auto&&... rest) requires std::invocable<const Next&, decltype(rest)...> {
      if (!self->owner) return;
      if (error) return self->Fail(error.message());
      next(rest...);
    };
  }

  void Start(const std::string& url) {
    const auto parsed = Parse(url);
    if (!parsed) throw Error("not a websocket address: " + url);
    if (Network* network = Network::stand_in) stand_in = network->Connect(url);
    if (stand_in) return;

    address = *parsed;
    if (address.secure) {
      tls.set_verify_mode(asio::ssl::verify_peer);
      if (TrustedFile().empty())
        tls.set_default_verify_paths();
      else
        tls.load_verify_file(TrustedFile());
      auto& secure = stream.emplace<SecureStream>(io, tls);
      // verify_peer alone would accept a valid certificate that was issued to some other host.
      secure.next_layer().set_verify_callback(asio::ssl::host_name_verification(address.host));
      // Servers that hold several names at one address choose their certificate by this name.
      if (!SSL_set_tlsext_host_name(secure.next_layer().native_handle(), address.host.c_str()))
        throw Error("can't name the host for TLS: " + address.host);
    } else {
      stream.emplace<PlainStream>(io);
    }
    resolving = true;
    const auto connect = Then([this](const tcp::resolver::results_type& found) {
      OnStream([&](auto& s) {
        beast::get_lowest_layer(s).async_connect(found, Then([this](const auto&) { SecureThenShake(); }));
      });
    });
    resolver.async_resolve(address.host, address.port,
                           [this, connect](beast::error_code error, const tcp::resolver::results_type& found) {
                             // Cleared outside of Then, which returns early for a closed socket:
                             // the flag would stay set and PollLeaving would keep the connection
                             // for good. `this` is valid here because `connect` holds a reference.
                             resolving = false;
                             connect(error, found);
                           });
  }

  void SecureThenShake() {
    if (auto* secure = std::get_if<SecureStream>(&stream))
      secure->next_layer().async_handshake(asio::ssl::stream_base::client, Then([this] { Shake(); }));
    else
      Shake();
  }

  void Shake() {
    OnStream([&](auto& s) {
      // The websocket layer has timeouts of its own, set next; the TCP stream's must not run
      // beside them.
      beast::get_lowest_layer(s).expires_never();
      s.set_option(beast::websocket::stream_base::timeout::suggested(beast::role_type::client));
      s.read_message_max(LARGEST_MESSAGE);
      s.binary(true);
      s.async_handshake(address.host, address.target, Then([this] {
                          // Set before the callback, so that on_open may already send. It may also
                          // close the socket, hence the second look at the owner.
                          open = true;
                          if (owner->on_open) owner->on_open();
                          if (owner) Read();
                        }));
    });
  }

  void Read() {
    OnStream([&](auto& s) {
      // Doesn't use Then, because an orderly close arrives as an error too and belongs to
      // on_closed.
      s.async_read(incoming, [self = shared_from_this(), this, &s](beast::error_code error, std::size_t) {
        if (!owner) return;
        if (error == beast::websocket::error::closed) {
          open = false;
          if (owner->on_closed) owner->on_closed(s.reason().code, std::string(s.reason().reason.c_str()));
          return;
        }
        if (error) return Fail(error.message());
        // The message is copied and the buffer emptied before the listener runs, so the next read
        // starts with nothing left over.
        const std::string message = beast::buffers_to_string(incoming.data());
        incoming.consume(incoming.size());
        const auto& listener = s.got_binary() ? owner->on_binary : owner->on_text;
        if (listener) listener(message);
        if (owner) Read();
      });
    });
  }

  void Write() {
    OnStream([&](auto& s) {
      // Beast allows one write at a time, so the next starts only when this one has ended.
      s.async_write(asio::buffer(outgoing.front()), Then([this](std::size_t) {
                      outgoing.pop_front();
                      if (!outgoing.empty()) Write();
                    }));
    });
  }

  void PollStandIn() {
    using State = Network::Socket::State;
    if (stand_in->state == State::Open && !std::exchange(open, true) && owner->on_open) owner->on_open();
    // The queue is taken out first: messages that arrive during a callback wait for the next Pump.
    // A callback that closes the socket silences the rest.
    for (const std::string& message : std::exchange(stand_in->to_client, {}))
      if (open && owner && owner->on_binary) owner->on_binary(message);
    if (stand_in->state != State::Broken) return;
    // Leaves the Broken state, so the error is reported once and not with every Pump.
    stand_in->state = State::Closed;
    Fail("The connection broke");
  }

  void Close() {
    // Comes first, because the polls below run handlers that must find no owner.
    owner = nullptr;
    if (stand_in) stand_in->state = Network::Socket::State::Closed;
    resolver.cancel();
    if (open) {
      open = false;
      OnStream([&](auto& s) {
        s.async_close(beast::websocket::close_code::normal, [self = shared_from_this()](beast::error_code) {});
      });
      // Gives the close frame a chance to go out before the TCP stream is shut; nothing waits for
      // the server's answer.
      io.poll();
    }
    OnStream([](auto& s) { beast::get_lowest_layer(s).close(); });
    // Runs the handlers of the operations just cancelled, which lets go of their references to
    // this connection.
    io.poll();
    if (resolving) leaving.push_back(shared_from_this());
  }
};

WebSocket::WebSocket(std::string url) : url_(std::move(url)) {}
WebSocket::~WebSocket() {
  Close();
}

void WebSocket::Open() {
  Close();
  Connection::PollLeaving();
  connection_ = std::make_shared<Connection>(this);
  connection_->Start(url_);
}

bool WebSocket::IsOpen() const {
  return connection_ && connection_->open;
}

void WebSocket::Send(std::string binary_message) {
  if (!IsOpen()) throw Error("the websocket is not open");
  if (connection_->stand_in) return connection_->stand_in->to_server.push_back(std::move(binary_message));
  connection_->outgoing.push_back(std::move(binary_message));
  // A size of 1 means that no write is under way. After Send("a") and Send("b"), the second finds
  // size 2 and is written when the handler of the first has removed it.
  if (connection_->outgoing.size() == 1) connection_->Write();
}

void WebSocket::Close() {
  // The member is emptied first, so closing twice is harmless.
  if (auto closing = std::exchange(connection_, nullptr)) closing->Close();
}

void WebSocket::Pump() {
  Connection::PollLeaving();
  if (auto alive = connection_) {  // a notification may close or delete this socket
    if (alive->stand_in) return alive->PollStandIn();
    alive->io.restart();
    alive->io.poll();
  }
}

void WebSocket::TrustOnly(std::string pem_file) {
  TrustedFile() = std::move(pem_file);
}

}  // namespace engine
