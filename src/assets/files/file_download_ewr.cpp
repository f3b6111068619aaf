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
  sink->Close();
  if (sink->Error()) co_return DownloadResult::From(sink->Error());
  if (!call->has_response) co_return DownloadResult::Failure(call->error);
  const bool wrong_part = resumes && call->response.status != 206;
  if (!call->response.IsSuccess() || wrong_part) {
    // The error page, or the whole file again, has been appended to what was there.
    std::error_code ignored;
    std::filesystem::resize_file(saveTo, static_cast<std::uintmax_t>(resumes ? startPos : 0), ignored);
    co_return DownloadResult::Failure("HTTP " + std::to_string(call->response.status) + " " +
                                      call->response.status_text);
  }
  co_return DownloadResult::Success();
}

}  // namespace game
