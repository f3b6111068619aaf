/*
 * Runs a transfer into a partial file, checks the checksum, and only then renames it to its
 * destination. The derived classes share its request loop, progress event and Sink. Between
 * attempts only the partial file remembers anything: the constructor measures it and sets
 * startPos, where the transfer goes on.
 */
#include "assets/files/file_download.h"

#include <cstdio>
#include <filesystem>

#include "assets/files/file_download_ewr.h"
#include "assets/files/file_download_strand_http.h"
#include "assets/files/hash.h"
#include "core/coding/stream.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/base/error.h"
#include "records/enum_names.h"

namespace game {

namespace fs = std::filesystem;

// Expects an error that is set: success means an empty text, and message() may give words even for
// a zero code.
FileDownload::DownloadResult FileDownload::DownloadResult::From(std::error_code error) {
  return {IsStorageFullException(error) ? ErrorCode::StorageFull : ErrorCode::Generic, error.message()};
}

Task<FileDownload::DownloadResult> FileDownload::Download(std::string source, std::string dest, std::uint32_t crc,
                                                          std::uint32_t size, ProgressCb progress_cb) {
  const std::string partial = dest + "~";
  const auto transfer = CreateDownload(source, partial, size);
  if (progress_cb) transfer->OnProgress.Add(std::move(progress_cb));
  DownloadResult result = co_await transfer->Download();
  if (result.HasError()) co_return result;  // the next attempt goes on with what is there

  std::error_code error;
  // Bad bytes must go, or the next attempt would resume behind them and fail this check again.
  if (crc != 0 && !Hash::CheckFileCRC32(partial, crc)) {
    fs::remove(partial, error);
    co_return DownloadResult::Failure("Downloaded CRC32 doesn't match for " + source);
  }
  fs::rename(partial, dest, error);
  co_return error ? DownloadResult::From(error) : DownloadResult::Success();
}

std::unique_ptr<FileDownload> FileDownload::CreateDownload(std::string url, std::string tmp_path, std::int64_t size) {
  if (download_method == EnumFileDownloadMethod::EngineWebRequest)
    return std::make_unique<FileDownloadEWR>(std::move(url), std::move(tmp_path), size);
  return std::make_unique<FileDownloadStrandHTTP>(std::move(url), std::move(tmp_path), size);
}

FileDownload::FileDownload(std::string url, std::string saveTo, std::int64_t size)
    : url(std::move(url)), saveTo(std::move(saveTo)), size(size) {
  std::error_code ignored;
  // With 500 bytes saved and a size of 400, the file goes and startPos becomes 0. `this->`
  // matters, as the parameter saveTo has been moved from.
  if (SavedSize() > size) fs::remove(this->saveTo, ignored);  // of another version
  startPos = SavedSize();
}

Task<FileDownload::DownloadResult> FileDownload::Download() {
  if (!http) throw Error("downloads have no way out: FileDownload::http is not set");
  Log::Info(Format("Downloading '{0}' from pos {1} via {2}",
                   {url, startPos, ToEnumName<EnumFileDownloadMethod>(std::int32_t(download_method))}));
  std::error_code error;
  fs::create_directories(fs::path(saveTo).parent_path(), error);
  if (error) co_return DownloadResult::From(error);
  co_return co_await RequestRemoteFile();
}

Task<FileDownload::Call> FileDownload::Send(HttpRequest request, std::size_t largest_body) {
  request.largest_body = largest_body;
  // When the coroutine is destroyed while it waits, this destructor aborts the request. After a
  // normal end it does nothing.
  struct Sent {
    ~Sent() {
      if (!call->IsDone()) http->Abort(call);
    }
    const Call call;
  } const sent{http->Send(std::move(request))};
  while (!sent.call->IsDone()) co_await NextFrame{};
  co_return sent.call;
}

std::int64_t FileDownload::SavedSize() const {
  std::error_code error;
  const auto size = fs::file_size(saveTo, error);
  return error ? 0 : std::int64_t(size);
}

void FileDownload::HandleProgress(std::int64_t downloaded, std::int64_t total_length) const {
  if (total_length > 0) OnProgress(float(downloaded) / float(total_length));
}

// With a size of 1000 and 400 bytes saved, appending leaves room for 600; "wb" empties the file
// and leaves 1000.
FileDownload::Sink::Sink(const FileDownload& download, bool append)
    : file(std::fopen(download.saveTo.c_str(), append ? "ab" : "wb")),
      room(download.size - (append ? download.SavedSize() : 0)) {
  if (!file) Remember();
}

bool FileDownload::Sink::Write(std::string_view piece) {
  if (!file) return false;
  room -= std::int64_t(piece.size());
  // A piece that is too long is refused whole: with room for 100, one of 150 leaves -50 and writes
  // nothing, and later pieces fail too.
  if (room < 0) error = std::make_error_code(std::errc::file_too_large);
  if (room < 0) return false;
  if (std::fwrite(piece.data(), 1, piece.size(), file) == piece.size()) return true;
  Remember();
  return false;
}

void FileDownload::Sink::Close() {
  // Buffered bytes may reach the disk only here, so a full disk can show up this late. The
  // exchange lets the destructor close again without harm.
  if (std::FILE* closing = std::exchange(file, nullptr); closing && std::fclose(closing) != 0) Remember();
}

void FileDownload::Sink::Remember() {
  error = {errno, std::generic_category()};
}

}  // namespace game
