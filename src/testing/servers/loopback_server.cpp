/*
 * Runs a small HTTP, HTTPS and websocket server on blocking sockets. One thread accepts clients
 * and hands each socket to a thread of its own, which reads requests, asks the test's callback for
 * a reply and writes it, or changes over to websocket messages. The test's thread and the
 * connection threads meet in the fields guarded by one mutex. Since the threads block, stopping
 * takes a fixed order: raise the flag, break the open sockets, wake the sleepers and the acceptor,
 * then join.
 */
#include "testing/servers/loopback_server.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <unistd.h>

#include <algorithm>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <chrono>
#include <condition_variable>
#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <thread>

namespace engine {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = boost::beast::http;
using tcp = asio::ip::tcp;

struct Certificate {
  std::string certificate, key;  // PEM
};

// Runs an OpenSSL PEM writer against a memory BIO. The data pointer belongs to the BIO, so the
// bytes are copied into the result before the BIO is freed.
std::string PemOf(const std::function<int(BIO*)>& write) {
  const std::unique_ptr<BIO, decltype(&BIO_free)> memory(BIO_new(BIO_s_mem()), BIO_free);
  write(memory.get());
  char* data = nullptr;
  const long size = BIO_get_mem_data(memory.get(), &data);
  return {data, std::size_t(size)};
}

// Makes a fresh key and a certificate signed with that same key, so a client that trusts this one
// file can verify the server without any other authority.
Certificate MakeCertificate() {
  const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
  const std::unique_ptr<X509, decltype(&X509_free)> x509(X509_new(), X509_free);
  // The field counts from zero: 2 means X.509 version 3, which the extensions below need.
  X509_set_version(x509.get(), 2);
  ASN1_INTEGER_set(X509_get_serialNumber(x509.get()), 1);
  // Valid from a day ago until a day ahead, in seconds, so a small difference between clocks does
  // no harm.
  X509_gmtime_adj(X509_getm_notBefore(x509.get()), -86'400);
  X509_gmtime_adj(X509_getm_notAfter(x509.get()), 86'400);
  X509_set_pubkey(x509.get(), key.get());
  X509_NAME* name = X509_get_subject_name(x509.get());
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"), -1, -1, 0);
  X509_set_issuer_name(x509.get(), name);
  for (const auto& [kind, text] : {std::pair{NID_subject_alt_name, "DNS:localhost,IP:127.0.0.1"},
                                   std::pair{NID_basic_constraints, "critical,CA:TRUE"}}) {
    X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, nullptr, kind, text);
    // The certificate takes a copy of the extension, so ours is still to be freed.
    X509_add_ext(x509.get(), extension, -1);
    X509_EXTENSION_free(extension);
  }
  // The signature covers all the fields above, so it must come after the last change to them.
  X509_sign(x509.get(), key.get(), EVP_sha256());
  return {PemOf([&](BIO* out) { return PEM_write_bio_X509(out, x509.get()); }), PemOf([&](BIO* out) {
            return PEM_write_bio_PrivateKey(out, key.get(), nullptr, nullptr, 0, nullptr, nullptr);
          })};
}

}  // namespace

// Server has one thread per connection: tests have few, and each may sleep as long as its reply says.
struct LoopbackServer::Server {
  Answer answer;
  bool secure;
  asio::io_context io;
  asio::ssl::context tls{asio::ssl::context::tls_server};
  // Port 0 lets the system choose a free one, so servers can run side by side; Url reads the
  // chosen port back. The acceptor uses io and must be declared after it.
  tcp::acceptor acceptor{io, {asio::ip::make_address("127.0.0.1"), 0}};
  std::string certificate_file;
  std::thread accepting;
  std::vector<std::thread> connections;

  mutable std::mutex lock;
  std::condition_variable stop_changed;
  bool stopping = false;
  Message message;
  std::vector<Request> requests;
  // Borrowed pointers to sockets that live on the connection threads' stacks; Listed removes each
  // before its socket dies.
  std::vector<tcp::socket*> open;
  // Having an entry, even an empty one, is what makes a websocket a receiver of Push and
  // DropSockets.
  std::map<const void*, std::vector<std::string>> pushes;  // waiting, by websocket
  std::map<const void*, bool> drops;

  // Waits in accept without holding the lock and looks at the flag only after accept returns,
  // which is why the destructor has to connect once itself.
  void Accept() {
    for (;;) {
      tcp::socket socket(io);
      beast::error_code error;
      acceptor.accept(socket, error);
      const std::lock_guard guard(lock);
      if (stopping) return;
      if (!error) connections.emplace_back([this, moved = std::move(socket)]() mutable { Serve(std::move(moved)); });
    }
  }

  void Serve(tcp::socket socket) {
    try {
      if (secure) {
        beast::ssl_stream<tcp::socket> stream(std::move(socket), tls);
        // Listed before the handshake, so that stopping can also break off a client that never
        // finishes it.
        const Listed listed(*this, stream.next_layer());
        stream.handshake(asio::ssl::stream_base::server);
        Talk(stream, stream.next_layer());
      } else {
        const Listed listed(*this, socket);
        Talk(socket, socket);
      }
    } catch (const std::exception&) {
      // The client went away, or did not like our certificate.
    }
  }

  // Keeps a socket in the open list for as long as its connection is served. The flag and the list
  // share one lock: a socket listed before the stop is shut down by the destructor, and one listed
  // after it finds the flag set and shuts itself down. Shutdown wakes a blocked read but leaves
  // the descriptor to its owner.
  struct Listed {
    Listed(Server& server, tcp::socket& socket) : server(server), socket(socket) {
      const std::lock_guard guard(server.lock);
      server.open.push_back(&socket);
      if (server.stopping) shutdown(socket.native_handle(), SHUT_RDWR);  // nobody else will
    }
    ~Listed() {
      const std::lock_guard guard(server.lock);
      std::erase(server.open, &socket);
    }
    Server& server;
    tcp::socket& socket;
  };

  // False when the server stops first.
  bool Sleep(double seconds) {
    std::unique_lock guard(lock);
    // wait_for returns the predicate's value, true once stopping, hence the negation. The
    // predicate is checked first, so even a delay of 0 gives false after the stop.
    return !stop_changed.wait_for(guard, std::chrono::duration<double>(seconds), [this] { return stopping; });
  }

  template <class Stream>
  void Talk(Stream& stream, tcp::socket& socket) {
    // Lives across requests, for a read may already have taken in the start of the next one.
    beast::flat_buffer buffer;
    for (;;) {
      http::request<http::string_body> incoming;
      http::read(stream, buffer, incoming);
      // An upgraded connection never comes back to HTTP, and its upgrade request is not added to
      // the recorded ones.
      if (beast::websocket::is_upgrade(incoming)) return TalkSocket(stream, socket, incoming);
      Request request{std::string(incoming.method_string()), std::string(incoming.target()), incoming.body(), {}};
      for (const auto& field : incoming) {
        std::string name(field.name_string());
        std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
        request.headers[name] = std::string(field.value());
      }
      {
        const std::lock_guard guard(lock);
        // Recorded before the answer is asked for, so a test sees the request even if its reply is
        // late or never comes. The lock is released first, so the callback may use the server's
        // own methods.
        requests.push_back(request);
      }
      if (!Send(stream, socket, request, answer(request))) return;
    }
  }

  template <class Stream>
  bool Send(Stream& stream, tcp::socket& socket, const Request& request, const Reply& reply) {
    // Never means an hour, or until the server stops.
    if (!Sleep(reply.never ? 3600 : reply.delay)) return false;
    std::string head = "HTTP/1.1 " + std::to_string(reply.status) + " " +
                       std::string(http::obsolete_reason(http::int_to_status(unsigned(reply.status)))) + "\r\n";
    for (const auto& [name, value] : reply.headers) head += name + ": " + value + "\r\n";
    // Taken from the whole body, before any cut and also for HEAD. With a body of 10 bytes and
    // cut_after 4, the client is told 10, gets 4 and then loses the connection.
    const auto length = reply.announced_length >= 0 ? reply.announced_length : static_cast<long>(reply.body.size());
    head += "Content-Length: " + std::to_string(length) + "\r\n\r\n";
    std::string body = request.method == "HEAD" ? "" : reply.body;
    const bool cut = reply.cut_after >= 0 && request.method != "HEAD";
    if (cut) body.resize(std::min(body.size(), std::size_t(reply.cut_after)));
    asio::write(stream, asio::buffer(head + body));
    if (cut) socket.close();
    // False ends the connection. After a false length the two sides would disagree on where the
    // next reply begins.
    return !cut && reply.announced_length < 0;
  }

  template <class Stream>
  void TalkSocket(Stream& stream, tcp::socket& socket, const http::request<http::string_body>& upgrade) {
    // Wraps a reference, so the stream itself still belongs to Serve.
    beast::websocket::stream<Stream&> ws(stream);
    {
      // The socket is noted before the client learns that it is connected, for the test's next push must reach it.
      const std::lock_guard guard(lock);
      pushes[&ws];
    }
    ws.accept(upgrade);
    ws.binary(true);
    beast::flat_buffer buffer;
    for (;;) {
      // Look for pushes while nothing comes in.
      while (socket.available() == 0 && !HasPending(stream)) {
        // One thread both reads and writes here. It takes the waiting pushes in one swap under the
        // lock and writes them after releasing it, so a slow client doesn't hold up Push.
        std::vector<std::string> out;
        {
          std::unique_lock guard(lock);
          if (stopping || drops[&ws]) {
            pushes.erase(&ws);
            drops.erase(&ws);
            guard.unlock();
            socket.close();
            return;
          }
          out.swap(pushes[&ws]);
        }
        for (const auto& one : out) ws.write(asio::buffer(one));
        if (out.empty()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
      }
      ws.read(buffer);
      const std::string binary = beast::buffers_to_string(buffer.data());
      // A read appends to the buffer, so without this the next message would begin with the old
      // one.
      buffer.consume(buffer.size());
      Message respond;
      {
        const std::lock_guard guard(lock);
        // Copied so that the handler runs without the lock and may itself call Push or OnMessage.
        respond = message;
      }
      if (respond)
        for (const auto& one : respond(binary)) ws.write(asio::buffer(one));
    }
  }

  static bool HasPending(tcp::socket&) { return false; }
  // TLS may have decrypted more than was asked for. Those bytes have left the socket, so
  // available() alone would miss them.
  static bool HasPending(beast::ssl_stream<tcp::socket>& stream) { return SSL_pending(stream.native_handle()) > 0; }
};

// All that the threads read without the lock is set before the accepting thread starts. That
// thread holds a plain pointer, which stays valid because the destructor joins it.
LoopbackServer::LoopbackServer(Answer answer, bool secure) : server_(std::make_shared<Server>()) {
  server_->answer = std::move(answer);
  server_->secure = secure;
  if (secure) {
    const Certificate made = MakeCertificate();
    server_->tls.use_certificate_chain(asio::buffer(made.certificate));
    server_->tls.use_private_key(asio::buffer(made.key), asio::ssl::context::pem);
    // mkstemp writes the chosen name over the X's, so this must be a writable array.
    char name[] = "/tmp/loopback-XXXXXX";
    const int fd = mkstemp(name);
    server_->certificate_file = name;
    if (fd < 0 || write(fd, made.certificate.data(), made.certificate.size()) < 0) std::perror("loopback certificate");
    if (fd >= 0) close(fd);
  }
  server_->accepting = std::thread([server = server_.get()] { server->Accept(); });
}

LoopbackServer::~LoopbackServer() {
  {
    const std::lock_guard guard(server_->lock);
    server_->stopping = true;
    for (tcp::socket* socket : server_->open) shutdown(socket->native_handle(), SHUT_RDWR);
  }
  server_->stop_changed.notify_all();
  {
    asio::io_context io;  // one last client wakes the acceptor
    tcp::socket waker(io);
    beast::error_code ignored;
    waker.connect(server_->acceptor.local_endpoint(), ignored);
  }
  // Joined before the connections, for only this thread adds to their list.
  server_->accepting.join();
  for (auto& connection : server_->connections) connection.join();
  if (!server_->certificate_file.empty()) std::remove(server_->certificate_file.c_str());
}

std::string LoopbackServer::Url(const std::string& target) const {
  return (server_->secure ? "https://localhost:" : "http://localhost:") +
         std::to_string(server_->acceptor.local_endpoint().port()) + target;
}

std::string LoopbackServer::SocketUrl(const std::string& target) const {
  return (server_->secure ? "wss://localhost:" : "ws://localhost:") +
         std::to_string(server_->acceptor.local_endpoint().port()) + target;
}

const std::string& LoopbackServer::CertificateFile() const {
  return server_->certificate_file;
}

void LoopbackServer::OnMessage(Message message) {
  const std::lock_guard guard(server_->lock);
  server_->message = std::move(message);
}

// Queues a copy for each websocket connected now; with none connected the message is lost.
void LoopbackServer::Push(std::string binary) {
  const std::lock_guard guard(server_->lock);
  for (auto& [socket, waiting] : server_->pushes) waiting.push_back(binary);
}

// Only marks the sockets. Each connection's thread closes its own when it next polls, and pushes
// still waiting by then are discarded.
void LoopbackServer::DropSockets() {
  const std::lock_guard guard(server_->lock);
  for (auto& [socket, waiting] : server_->pushes) server_->drops[socket] = true;
}

std::vector<LoopbackServer::Request> LoopbackServer::Requests() const {
  const std::lock_guard guard(server_->lock);
  return server_->requests;
}

LoopbackServer::Reply ServeFile(const LoopbackServer::Request& request, const std::string& bytes) {
  LoopbackServer::Reply reply;
  reply.body = bytes;
  reply.headers["Accept-Ranges"] = "bytes";
  const auto range = request.headers.find("range");
  unsigned long first = 0, last = bytes.size() - 1;
  // One number is enough: "bytes=4-" leaves last at the end of the file. A header that doesn't
  // parse is treated like none and gets the whole file.
  if (range == request.headers.end() || std::sscanf(range->second.c_str(), "bytes=%lu-%lu", &first, &last) < 1)
    return reply;
  last = std::min(last, static_cast<unsigned long>(bytes.size()) - 1);
  if (first >= bytes.size()) {
    reply.status = 416;
    reply.body.clear();
    return reply;
  }
  reply.status = 206;
  // Both ends are inclusive: "bytes=4-99" of 10 bytes is clamped to 4-9 and gives 6.
  reply.body = bytes.substr(first, last - first + 1);
  reply.headers["Content-Range"] =
      "bytes " + std::to_string(first) + "-" + std::to_string(last) + "/" + std::to_string(bytes.size());
  return reply;
}

}  // namespace engine
