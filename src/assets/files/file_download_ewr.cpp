/*
 * Asks with a HEAD request whether the server sends parts, then fetches the rest of the file, or
 * all of it, in one streamed GET. Each further attempt measures the saved file again, so
 * PerformDownload must leave only bytes of the file itself behind.
 */
#include "assets/files/file_download_ewr.h"

#include <charconv>
#include <filesystem>

namespace game {

Task<FileDownload::DownloadResult> FileDownloadEWR::RequestRemoteFile() {
  constexpr int ATTEMPTS = 3;
  const HeadResult head = co_await RequestHead();
  if (!head.error.empty()) co_return DownloadResult::Failure("HEAD request error: " + head.error);
  totalLength = head.total_length;
  DownloadResult result;
  for (int attempt = 0; attempt < ATTEMPTS; ++attempt) {
    startPos = SavedSize();  // an attempt that broke off has brought something, too
    result = co_await PerformDownload(head.partial_download_enabled);
    // Another attempt would not help against a full disk.
    if (result.IsOk() || result.code == ErrorCode::StorageFull) break;
  }
  co_return result;
}

Task<FileDownloadEWR::HeadResult> FileDownloadEWR::RequestHead() {
  HttpRequest request;
  request.method = "HEAD";
  request.url = url;
  request.headers.emplace_back("Range", "bytes=" + std::to_string(startPos) + "-");
  const Call call = co_await Send(std::move(request));
  HeadResult head;
  if (!call->has_response) {
    head.error = call->error;
    co_return head;
  }
  const std::string_view length = call->response.Header("Content-Length");
  std::from_chars(length.data(), length.data() + length.size(), head.total_length);
  // A 200 means that the server ignored the range, a 416 that nothing begins at startPos, as when
  // the saved file is already whole. Both make PerformDownload start from an empty file.
  head.partial_download_enabled =
      call->response.status != 416 && call->response.status != 200 && call->response.Header("Accept-Ranges") != "none";
  co_return head;
}

Task<FileDownload::DownloadResult> FileDownloadEWR::PerformDownload(bool partial_enabled) {
  const bool resumes = partial_enabled && startPos > 0;
  const auto sink = std::make_shared<Sink>(*this, resumes);
  if (sink->Error()) co_return DownloadResult::From(sink->Error());

  HttpRequest request;
  request.url = url;
  request.timeout = 0;  // as long as something comes
  if (resumes) request.headers.emplace_back("Range", "bytes=" + std::to_string(startPos) + "-");
  request.on_data = [sink](std::string_view piece) { return sink->Write(piece); };
  request.on_progress = [this](std::int64_t received, std::int64_t) { HandleProgress(received, totalLength); };
  const Call call = co_await Send(std::move(request));
  // Closing comes first: it flushes buffered bytes, which would otherwise land after the cut
  // below, and may itself set the sink's error.
  sink->Close();
  const int status = call->response.status;
  const bool is_as_asked = resumes ? status == 206 : call->response.IsSuccess();
  // With 1000 bytes saved and a 503 page of 200 appended, the file is cut back to 1000. After a
  // 200 it is cut to 0, so the next attempt asks without a range.
  if (status != 0 && !is_as_asked) {
    // An error page has been appended to what was there, or the whole file by a server that sends no parts.
    const std::int64_t kept = resumes && status != 200 ? startPos : 0;
    std::error_code ignored;
    std::filesystem::resize_file(saveTo, std::uintmax_t(kept), ignored);
    co_return DownloadResult::Failure("HTTP " + std::to_string(status) + " " + call->response.status_text);
  }
  // Checked before the response, so that a full disk is reported as StorageFull and ends the
  // attempts.
  if (sink->Error()) co_return DownloadResult::From(sink->Error());
  co_return call->has_response ? DownloadResult::Success() : DownloadResult::Failure(call->error);
}

}  // namespace game
