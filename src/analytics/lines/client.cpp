/*
 * Events pass from `on` through two threads to the endpoints. The writer takes the queued events,
 * encodes them and appends them to the event file; a line that the file refuses goes to
 * `encoded_events`. The sender posts those lines first, then the oldest numbered file, and removes
 * that file only after an answer of 200. All rests and waits go through `wake`, so `destroy` can
 * cut them short, join both threads and write the last events itself.
 */
#include "analytics/lines/client.h"

#include <algorithm>
#include <random>

#include "engine/device/files.h"
#include "engine/online/http.h"

namespace game::oakstats {
namespace {

constexpr Client::Duration PUMP_PERIOD{5};
constexpr std::size_t LARGEST_EVENT_FILE = std::size_t{16} << 20;

// NewRequestId makes a random GUID.
std::string NewRequestId() {
  std::random_device random;
  std::string id = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
  for (char& sign : id) {
    if (sign == 'x') sign = "0123456789abcdef"[random() % 16];
    if (sign == 'y') sign = "89ab"[random() % 4];
  }
  return id;
}

}  // namespace

Client::Client() = default;

Client::~Client() {
  destroy();
}

void Client::start(const std::filesystem::path& log_path, std::string key, std::vector<std::string> urls) {
  // A second call must stop here: assigning to a thread that still runs would terminate the
  // program.
  if (std::exchange(is_inited, true)) return;
  api_key = std::move(key);
  server_urls = std::move(urls);
  ewriter.emplace(log_path, FILE_SIZE_LIMIT);
  http = std::make_unique<engine::Http>();
  th_write = std::thread(&Client::runWrite, this);
  th_send = std::thread(&Client::runSend, this);
}

void Client::on(std::unique_ptr<IStatsEvent> event) {
  const std::lock_guard lock(mutex);
  if (event) events.push_back(std::move(event));
  // A paused writer waits without a time limit and must be woken; otherwise it finds the event at
  // its next poll.
  if (is_paused) wake.notify_all();
}

void Client::destroy() {
  // True before `start` and after an earlier `destroy`, so the destructor may call this in either
  // case.
  if (!th_write.joinable()) return;
  {
    const std::lock_guard lock(mutex);
    // Set under the mutex, or a thread that has just tested it and is about to wait would miss the
    // wake-up.
    is_ending = true;
  }
  wake.notify_all();
  th_write.join();
  th_send.join();
  // With both threads gone, this one may use the writer for what came after its last step.
  WriteEvents();
  ewriter->close();
}

void Client::runWrite() {
  auto last_rotation = std::chrono::steady_clock::now();
  const auto step = [&] {
    WriteEvents();
    // The sender sees only numbered files, so a file that never fills must still be moved aside
    // now and then.
    if (const auto now = std::chrono::steady_clock::now(); now - last_rotation >= periods.rotation) {
      last_rotation = now;
      ewriter->rotate();
    }
    return periods.poll;
  };
  repeat(step, [this] { return !events.empty(); });
}

void Client::WriteEvents() {
  std::unique_lock lock(mutex);
  const auto taken = std::exchange(events, {});
  lock.unlock();
  for (const auto& event : taken) {
    std::string line = encode(event->getFields());
    if (!ewriter->write(line)) enqueueEncoded(std::move(line));
  }
}

void Client::enqueueEncoded(std::string line) {
  const std::lock_guard lock(mutex);
  // Lines come from both threads. With 1000 waiting, a new one is dropped and the older ones stay.
  if (encoded_events.size() < MAX_EVENTS_IN_MEMORY) encoded_events.push_back(std::move(line));
}

void Client::runSend() {
  const auto step = [this] {
    SendLines();
    return SendFile();
  };
  repeat(step, [] { return false; });
}

void Client::SendLines() {
  std::unique_lock lock(mutex);
  auto taken = std::exchange(encoded_events, {});
  lock.unlock();
  for (std::string& line : taken) {
    const std::string request_id = NewRequestId();
    // `none_of` stops at the first endpoint that takes the line, and those asked get the same id
    // for it.
    const auto takes_it = [&](const std::string& url) { return trySendLineToServer(url, line, request_id); };
    if (std::ranges::none_of(server_urls, takes_it)) enqueueEncoded(std::move(line));
  }
}

Client::Duration Client::SendFile() {
  const auto file = ewriter->getFileForSend();
  if (!file) return periods.poll;
  const std::string request_id = NewRequestId();
  const auto takes_it = [&](const std::string& url) { return trySendToServer(url, *file, request_id); };
  if (std::ranges::none_of(server_urls, takes_it)) {
    debug("Failed send");
    return periods.retry;
  }
  std::filesystem::remove(*file);
  return {};
}

bool Client::trySendLineToServer(const std::string& url, const std::string& line, const std::string& request_id) {
  debug("Send to " + url);
  const bool is_sent = post(url, line + ' ', request_id, periods.line_timeout);
  debug(is_sent ? "success" : "fail");
  return is_sent;
}

bool Client::trySendToServer(const std::string& url, const std::filesystem::path& file, const std::string& request_id) {
  debug("Send file " + file.string() + " to " + url);
  auto bytes = engine::ReadFile(file, LARGEST_EVENT_FILE);
  return bytes && post(url, std::move(*bytes), request_id, periods.file_timeout);
}

bool Client::post(const std::string& url, std::string body, const std::string& request_id, Duration timeout) {
  if (!sleep({})) return false;
  const Fields query{{"k", api_key}, {"t", std::to_string(unixstamp())}, {"_v", CLIENT_VERSION}, {"ruid", request_id}};
  engine::HttpRequest request{.method = "POST", .url = url + "?" + encode(query), .body = std::move(body)};
  request.headers = {{"Content-Type", "application/x-www-form-urlencoded"}};
  request.connect_timeout = request.timeout = std::chrono::duration<double>(timeout).count();
  const auto call = http->Send(std::move(request));
  do {
    // If the client ends before the answer, the call isn't finished and the result is false, so a
    // file stays for the next client.
    http->Pump();
  } while (!call->IsDone() && sleep(PUMP_PERIOD));
  return call->state == engine::HttpState::Finished && call->response.status == 200;
}

// Either thread lives in `repeat`: the step says how long to rest before the next.
void Client::repeat(const std::function<Duration()>& step, const std::function<bool()>& has_work_in_pause) {
  while (pauseSleep(has_work_in_pause)) {
    try {
      sleep(step());
    } catch (const std::exception& error) {
      // An exception that left the thread function would end the program.
      debug(std::string("Exception: ") + error.what());
      sleep(periods.retry);
    }
  }
}

void Client::SetPaused(bool paused) {
  {
    const std::lock_guard lock(mutex);
    is_paused = paused;
  }
  wake.notify_all();
}

bool Client::pauseSleep(const std::function<bool()>& has_work) {
  std::unique_lock lock(mutex);
  // `has_work` runs with the mutex held: it may read the queue but must not lock.
  wake.wait(lock, [&] { return is_ending || !is_paused || has_work(); });
  return !is_ending;
}

bool Client::sleep(Duration duration) {
  std::unique_lock lock(mutex);
  // New events and pauses may notify too, but only the end cuts a rest short.
  return !wake.wait_for(lock, duration, [this] { return is_ending; });
}

void Client::debug(const std::string& message) const {
  if (log_func) log_func("[oakstats] " + message);
}

}  // namespace game::oakstats
