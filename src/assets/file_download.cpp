/*
 * Fetches a file over HTTP: one HEAD tells how much is to come and whether the server serves
 * parts, then up to three GETs stream the body into a Sink. The size of the partial file on the
 * disk is all that is remembered of an earlier attempt, so startPos is read from it again before
 * each GET. Failures come back as a DownloadResult; only a missing http throws.
 */
#include "assets/file_download.h"

#include <charconv>
#include <cstdio>
#include <filesystem>

#include "assets/hash.h"
#include "core/format.h"
#include "core/log.h"
#include "core/stream.h"
#include "engine/error.h"

namespace game {
namespace {

namespace fs = std::filesystem;
using engine::HttpCall;
using engine::HttpRequest;
using engine::HttpState;
using engine::Task;

constexpr int kAttempts = 3;

// A file that is missing or can't be examined counts as 0 bytes, which makes the download start
// from the beginning.
std::int64_t SizeOf(const std::string& path) {
  std::error_code error;
  const auto size = fs::file_size(path, error);
  return error ? 0 : static_cast<std::int64_t>(size);
}

// Looks at the call once per frame and keeps it alive meanwhile by its own shared pointer.
Task<std::shared_ptr<const HttpCall>> Ended(std::shared_ptr<const HttpCall> call) {
  while (!call->IsDone()) co_await engine::NextFrame{};
  co_return call;
}

// Opened for appending or anew; tells what went wrong when the disk refuses.
struct Sink {
  Sink(const std::string& path, bool append) : file(std::fopen(path.c_str(), append ? "ab" : "wb")) {
    if (!file) Remember();
  }
  ~Sink() { Close(); }
  // Gives false after a short write, and also once the file is closed or was never opened.
  bool Write(std::string_view piece) {
    if (!file || std::fwrite(piece.data(), 1, piece.size(), file) == piece.size()) return file != nullptr;
    Remember();
    return false;
  }
  // The file is cleared first, so the destructor's second Close does nothing. Closing writes out
  // what is still buffered, so a full disk may show only here.
  void Close() {
    if (FILE* closing = std::exchange(file, nullptr); closing && std::fclose(closing) != 0) Remember();
  }
  // Must directly follow the call that failed, before another one changes errno.
  void Remember() { error = {errno, std::generic_category()}; }

  FILE* file;
  std::error_code error;
};

}  // namespace

FileDownload::DownloadResult FileDownload::DownloadResult::From(std::error_code error) {
  return {IsStorageFullException(error) ? ErrorCode::StorageFull : ErrorCode::Generic, error.message()};
}

Task<FileDownload::DownloadResult> FileDownload::Download(std::string source, std::string dest, std::uint32_t crc,
                                                          std::uint32_t, std::uint32_t, ProgressCb progress_cb) {
  const std::string partial = dest + "~";
  FileDownload transfer(source, partial);
  if (progress_cb) transfer.OnProgress.Add(std::move(progress_cb));
  DownloadResult result = co_await transfer.Run();
  if (result.HasError()) co_return result;  // the next attempt goes on with what is there

  std::error_code error;
  if (crc != 0 && !Hash::CheckFileCRC32(partial, crc)) {
    // The partial file has to go: if it stayed, the next download would take its wrong bytes for a
    // good beginning and continue after them.
    fs::remove(partial, error);
    co_return DownloadResult{ErrorCode::Generic, "Downloaded CRC32 doesn't match for " + source};
  }
  fs::rename(partial, dest, error);
  co_return error ? DownloadResult::From(error) : DownloadResult::Success();
}

FileDownload::FileDownload(std::string url, std::string save_to)
    : url(std::move(url)), saveTo(std::move(save_to)), startPos(SizeOf(saveTo)) {}

Task<FileDownload::DownloadResult> FileDownload::Run() {
  if (!http) throw engine::Error("downloads have no way out: FileDownload::http is not set");
  Log::Info("Downloading '" + url + "' from pos " + std::to_string(startPos));
  std::error_code error;
  fs::create_directories(fs::path(saveTo).parent_path(), error);
  if (error) co_return DownloadResult::From(error);

  const HeadResult head = co_await RequestHead();
  if (!head.error.empty()) co_return DownloadResult{ErrorCode::Generic, "HEAD request error: " + head.error};
  totalLength = head.total_length;
  DownloadResult result;
  // A full disk ends the loop, since another attempt would need the same room. After other
  // failures the last attempt's result is returned.
  for (int attempt = 0; attempt < kAttempts; ++attempt) {
    startPos = SizeOf(saveTo);  // an attempt that broke off has brought something, too
    result = co_await PerformDownload(head.partial_download_enabled);
    if (result.IsOk() || result.code == ErrorCode::StorageFull) break;
  }
  co_return result;
}

Task<FileDownload::HeadResult> FileDownload::RequestHead() {
  HttpRequest request;
  request.method = "HEAD";
  request.url = url;
  // The range is asked for here as well, so that the status shows whether the server honours it.
  // With 400 of 1000 bytes present the header is "bytes=400-", and a server that serves parts
  // announces the remaining 600.
  request.headers.emplace_back("Range", "bytes=" + std::to_string(startPos) + "-");
  const auto call = co_await Ended(http->Send(std::move(request)));
  HeadResult head;
  if (!call->has_response) {
    head.error = call->error;
    co_return head;
  }
  const std::string_view length = call->response.Header("Content-Length");
  // A missing or unreadable length leaves total_length at 0, which switches the progress reports
  // off.
  std::from_chars(length.data(), length.data() + length.size(), head.total_length);
  // 200 means that the range was ignored, 416 that nothing lies at or after startPos. In both
  // cases the GET fetches the whole file anew.
  head.partial_download_enabled =
      call->response.status != 416 && call->response.status != 200 && call->response.Header("Accept-Ranges") != "none";
  co_return head;
}

Task<FileDownload::DownloadResult> FileDownload::PerformDownload(bool partial_enabled) {
  const bool resumes = partial_enabled && startPos > 0;
  // Shared with on_data, so the sink exists as long as the request may still deliver data. When
  // nothing is resumed, opening it empties the file.
  const auto sink = std::make_shared<Sink>(saveTo, resumes);
  if (sink->error) co_return DownloadResult::From(sink->error);

  HttpRequest request;
  request.url = url;
  request.timeout = 0;  // as long as something comes
  if (resumes) request.headers.emplace_back("Range", "bytes=" + std::to_string(startPos) + "-");
  request.on_data = [sink](std::string_view piece) { return sink->Write(piece); };
  request.on_progress = [this](std::int64_t received, std::int64_t) {
    if (totalLength > 0) OnProgress(static_cast<float>(received) / static_cast<float>(totalLength));
  };
  const auto sent = http->Send(std::move(request));
  // A cancelled download must not go on writing to this object.
  struct Guard {
    std::shared_ptr<const HttpCall> call;
    ~Guard() {
      if (!call->IsDone()) http->Abort(call);
    }
  } const guard{sent};
  const auto call = co_await Ended(sent);
  // Closed before the error is read and before the file may be cut, as bytes still in the buffer
  // would otherwise come afterwards.
  sink->Close();
  // The disk's error goes before the call's own, so that Run learns of a full disk and stops
  // trying.
  if (sink->error) co_return DownloadResult::From(sink->error);
  if (!call->has_response) co_return DownloadResult{ErrorCode::Generic, call->error};
  // Only 206 brings the missing part. If 400 bytes were there and a 200 appends all 1000, the file
  // has 1400 and is cut back to 400 below, ready for the next attempt.
  const bool wrong_part = resumes && call->response.status != 206;
  if (!call->response.IsSuccess() || wrong_part) {
    // The error page, or the whole file again, has been appended to what was there.
    std::error_code ignored;
    fs::resize_file(saveTo, static_cast<std::uintmax_t>(resumes ? startPos : 0), ignored);
    co_return DownloadResult{ErrorCode::Generic,
                             "HTTP " + std::to_string(call->response.status) + " " + call->response.status_text};
  }
  co_return DownloadResult::Success();
}

}  // namespace game
