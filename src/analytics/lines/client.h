// The client of the line statistics. The game only hands it events. One thread writes them to files as lines, another
// posts the finished files; lines that no file takes wait in memory and are posted one by one. Files outlive the
// program: the next client on the same path sends what this one leaves.
#pragma once

#include <chrono>
#include <condition_variable>
#include <filesystem>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "analytics/lines/events_writer.h"
#include "analytics/lines/stats_events.h"

namespace engine {
class Http;
}

namespace game::oakstats {

class Client {
 public:
  using LogFunc = std::function<void(const std::string&)>;
  using Duration = std::chrono::milliseconds;
  static constexpr const char* CLIENT_VERSION = "u2";
  static constexpr std::size_t MAX_EVENTS_IN_MEMORY = 1000;
  static constexpr std::int64_t FILE_SIZE_LIMIT = 102400;

  struct Periods {
    Duration poll{500}, rotation{4000}, retry{4000};
    Duration line_timeout{3000}, file_timeout{20000};
  };

  Client();
  ~Client();

  // `start` is called once; a client that was destroyed stays so. The endpoints are tried in their order.
  void start(const std::filesystem::path& log_path, std::string api_key, std::vector<std::string> server_urls);
  void on(std::unique_ptr<IStatsEvent> event);  // from any thread
  void pause() { SetPaused(true); }  // nothing is sent; events still go to the file, for a device may end the program
  void resume() { SetPaused(false); }
  void destroy();  // waits for no answer; events that are still in memory go to the file

  // `periods` and `log_func` are set before the start. The messages come from the client's threads.
  Periods periods;
  LogFunc log_func;

 private:
  void runWrite();
  void WriteEvents();
  void enqueueEncoded(std::string line);

  void runSend();
  void SendLines();
  Duration SendFile();  // how long to rest afterwards
  bool trySendLineToServer(const std::string& url, const std::string& line, const std::string& request_id);
  bool trySendToServer(const std::string& url, const std::filesystem::path& file, const std::string& request_id);
  bool post(const std::string& url, std::string body, const std::string& request_id, Duration timeout);

  void repeat(const std::function<Duration()>& step, const std::function<bool()>& has_work_in_pause);
  void SetPaused(bool paused);
  bool pauseSleep(const std::function<bool()>& has_work);  // false when the thread is to end
  bool sleep(Duration duration);                           // the same
  void debug(const std::string& message) const;

  // These fields are fixed before the threads begin.
  bool is_inited = false;
  std::string api_key;
  std::vector<std::string> server_urls;

  std::optional<EventsWriter> ewriter;
  std::unique_ptr<engine::Http> http;  // the sender's
  std::thread th_write, th_send;

  std::mutex mutex;  // for all below; never held while a file or the network is waited for
  std::condition_variable wake;
  std::vector<std::unique_ptr<IStatsEvent>> events;
  std::vector<std::string> encoded_events;
  bool is_paused = false;
  bool is_ending = false;
};

}  // namespace game::oakstats
