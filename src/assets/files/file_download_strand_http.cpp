/*
 * Probes the server with a HEAD request for one range, then appends the file chunk by chunk from
 * startPos. A server that won't send parts leads to FullDownload, which starts again from an empty
 * file, even in the middle of a chunked transfer. ReadRange checks each chunk before it is
 * written, since a piece from the wrong place would spoil the file.
 */
#include "assets/files/file_download_strand_http.h"

#include <cstdio>
#include <filesystem>

#include "core/text/format.h"

namespace game {
namespace {

constexpr std::int64_t CHUNK = 1'048'576;

}  // namespace

Task<FileDownload::DownloadResult> FileDownloadStrandHTTP::RequestRemoteFile() {
  const Call head = co_await Send(Chunk("HEAD", startPos));
  if (!head->has_response) co_return NoResponse(1, *head);
  const HttpResponse& response = head->response;
  // A saved file that is already whole also ends up here, because no range begins at its end and
  // the server answers 416.
  if (response.status == 200 || response.status == 416 || response.Header("accept-ranges") == "none")
    co_return co_await FullDownload();
  if (!response.IsSuccess()) co_return BadStatus(*head);
  DownloadResult wrong;
  // The probe's Content-Range tells the size of the whole file, where its Content-Length would
  // tell only that of the part.
  const auto range = ReadRange(response, startPos, wrong);
  if (!range) co_return wrong;
  totalLength = range->total;
  co_return co_await PartialDownload();
}

HttpRequest FileDownloadStrandHTTP::Chunk(const char* method, std::int64_t from) const {
  HttpRequest request;
  request.method = method;
  request.url = url;
  // Both ends of a range count, so from 0 this asks for bytes 0-1048576, which is CHUNK + 1 bytes.
  // RequestChunk's body limit must match that.
  request.headers = {{"Range", "bytes=" + std::to_string(from) + "-" + std::to_string(from + CHUNK)},
                     {"Cache-Control", "no-cache"}};
  return request;
}

Task<FileDownload::DownloadResult> FileDownloadStrandHTTP::FullDownload() {
  const auto sink = std::make_shared<Sink>(*this, false);
  if (sink->Error()) co_return DownloadResult::From(sink->Error());
  HttpRequest request;
  request.url = url;
  request.timeout = 0;  // as long as something comes
  request.headers = {{"Cache-Control", "no-cache"}};
  request.on_data = [sink](std::string_view piece) { return sink->Write(piece); };
  request.on_progress = [this](std::int64_t received, std::int64_t length) { HandleProgress(received, length); };
  const Call call = co_await Send(std::move(request));
  sink->Close();
  if (sink->Error()) co_return DownloadResult::From(sink->Error());
  if (!call->has_response) co_return NoResponse(2, *call);
  if (call->response.IsSuccess()) co_return DownloadResult::Success();
  std::error_code ignored;
  // Left in place, the page would pass for the beginning of the file at the next download.
  std::filesystem::remove(saveTo, ignored);  // it holds the error page
  co_return BadStatus(*call);
}

Task<FileDownload::DownloadResult> FileDownloadStrandHTTP::PartialDownload() {
  Sink sink(*this, true);
  // For a total of 2,500,000 from 0, the chunks begin at 0, 1,048,577 and 2,097,154. The last one
  // ends at 2,499,999, which moves position to the total and ends the loop.
  for (std::int64_t position = startPos; position < totalLength;) {
    if (sink.Error()) co_return DownloadResult::From(sink.Error());
    const Call call = co_await RequestChunk(position);
    if (call->response.status == 200) {  // the server sends no parts after all
      // FullDownload opens the same file anew, so this sink must flush and let go of it first.
      sink.Close();
      co_return co_await FullDownload();
    }
    if (!call->has_response || call->response.body.empty()) co_return NoResponse(4, *call);
    DownloadResult wrong;
    const auto range = ReadRange(call->response, position, wrong);
    if (!range) co_return wrong;
    // The result can be ignored: the sink keeps its error, which is checked before the next
    // request and, for the last chunk, after Close.
    sink.Write(call->response.body);
    position = range->last + 1;
    totalLength = range->total;
  }
  sink.Close();
  co_return sink.Error() ? DownloadResult::From(sink.Error()) : DownloadResult::Success();
}

// RequestChunk asks up to three times when nothing comes.
Task<FileDownload::Call> FileDownloadStrandHTTP::RequestChunk(std::int64_t from) {
  constexpr int REPEATS = 3;
  for (int repeat = 0;; ++repeat) {
    HttpRequest request = Chunk("GET", from);
    request.timeout = 0;  // a slow line needs minutes for it
    // Adding `from` makes the progress count from the start of the file, not of the chunk.
    request.on_progress = [this, from](std::int64_t received, std::int64_t) {
      HandleProgress(from + received, totalLength);
    };
    const Call call = co_await Send(std::move(request), CHUNK + 1);
    const bool has_come = call->has_response && !call->response.body.empty();
    // A 200 is handed back at once, even with no body, as asking again for a part is pointless.
    // The last call may have failed, so the caller has to check it.
    if (has_come || call->response.status == 200 || repeat == REPEATS) co_return call;
  }
}

std::optional<FileDownloadStrandHTTP::ContentRange> FileDownloadStrandHTTP::ReadRange(const HttpResponse& response,
                                                                                      std::int64_t from,
                                                                                      DownloadResult& wrong) {
  const std::string text(response.Header("Content-Range"));
  if (text.empty()) {
    wrong = DownloadResult::Failure("No 'Content-Range' header returned from the server!");
    return std::nullopt;
  }
  long long first = 0, last = 0, total = 0;
  const bool is_range = std::sscanf(text.c_str(), "bytes %lld-%lld/%lld", &first, &last, &total) == 3;
  // A HEAD has no body to compare with.
  const auto size = static_cast<long long>(response.body.size());
  // "bytes 0-1048576/2500000" passes for `from` 0 with a body of 1,048,577 bytes. A total of "*"
  // fails, as only two numbers are read. PartialDownload rules out an empty body beforehand, so a
  // size of 0 passes only for the HEAD.
  if (is_range && first == from && last >= first && total > last && (size == 0 || size == last - first + 1))
    return ContentRange{first, last, total};
  wrong = DownloadResult::Failure("No valid 'Content-Range' header returned from the server!");
  return std::nullopt;
}

// `where` tells the callers apart in the message: 1 is the probe, 2 the full download, 4 a chunk.
FileDownload::DownloadResult FileDownloadStrandHTTP::NoResponse(int where, const HttpCall& call) {
  return DownloadResult::Failure(
      Format("Response null ({0}). Server unreachable? Try again later. Req state: {1}", {where, NameOf(call.state)}));
}

FileDownload::DownloadResult FileDownloadStrandHTTP::BadStatus(const HttpCall& call) {
  return DownloadResult::Failure("Response " + std::to_string(call.response.status) +
                                 ". Server unreachable, or connection lost? Try again later.");
}

}  // namespace game
