// FileDownload brings one file from the content server. It writes beside the destination, goes on where an earlier
// attempt broke off, and puts the file in place only when its checksum is right. No more bytes than the file has reach
// the disk, whatever the server sends.
//
// How the bytes come is up to the derived classes, FileDownloadEWR and FileDownloadStrandHTTP.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <system_error>

#include "common/settings.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "engine/online/http.h"

namespace game {

class FileDownload {
 public:
  enum class ErrorCode : std::int32_t { OK, Generic, StorageFull };

  struct DownloadResult {
    static DownloadResult Success() { return {}; }
    static DownloadResult Failure(std::string error) { return {ErrorCode::Generic, std::move(error)}; }
    static DownloadResult From(std::error_code error);
    bool IsOk() const { return error.empty(); }
    bool HasError() const { return !IsOk(); }

    ErrorCode code = ErrorCode::OK;
    std::string error;  // empty on success
  };
  using Call = std::shared_ptr<const HttpCall>;
  using ProgressCb = std::function<void(float fraction)>;

  // `http` is the way out; it is set once at start-up.
  inline static Http* http = nullptr;
  inline static EnumFileDownloadMethod download_method = Settings::FILE_DOWNLOAD_METHOD;

  // A `crc` of 0 means that any content will do.
  static Task<DownloadResult> Download(std::string source, std::string dest, std::uint32_t crc, std::uint32_t size,
                                       ProgressCb progress_cb);
  // `Send` ends with the request; a request whose download is cancelled ends, too.
  static Task<Call> Send(HttpRequest request, std::size_t largest_body = std::size_t{256} << 20);

  virtual ~FileDownload() = default;

  // This Download is the transfer itself, into the file saveTo.
  Task<DownloadResult> Download();

  Event<float> OnProgress;

 protected:
  class Sink;

  static std::unique_ptr<FileDownload> CreateDownload(std::string url, std::string tmp_path, std::int64_t size);

  FileDownload(std::string url, std::string saveTo, std::int64_t size);
  virtual Task<DownloadResult> RequestRemoteFile() = 0;

  // SavedSize is the size of what has come so far of the file.
  std::int64_t SavedSize() const;
  void HandleProgress(std::int64_t downloaded, std::int64_t total_length) const;

  const std::string url, saveTo;
  const std::int64_t size;       // that the whole file has
  std::int64_t startPos = 0;     // what an earlier attempt left
  std::int64_t totalLength = 0;  // what the server announced
};

// Sink is the file to which a transfer writes. It remembers what went wrong when the disk refuses, or when there is too
// much.
class FileDownload::Sink {
 public:
  Sink(const FileDownload& download, bool append);
  ~Sink() { Close(); }
  Sink(const Sink&) = delete;

  bool Write(std::string_view piece);
  void Close();
  const std::error_code& Error() const { return error; }

 private:
  void Remember();
  std::FILE* file;
  std::int64_t room;
  std::error_code error;
};

}  // namespace game
