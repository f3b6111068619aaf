// FileDownload brings one file from the content server. It writes beside the destination, goes on where an earlier
// attempt broke off, and puts the file in place only when its checksum is right.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <system_error>

#include "engine/event.h"
#include "engine/online/http.h"
#include "engine/task.h"

namespace game {

class FileDownload {
 public:
  enum class ErrorCode : std::int32_t { OK, Generic, StorageFull };

  struct DownloadResult {
    static DownloadResult Success() { return {}; }
    static DownloadResult From(std::error_code error);
    bool IsOk() const { return error.empty(); }
    bool HasError() const { return !IsOk(); }

    ErrorCode code = ErrorCode::OK;
    std::string error;  // empty on success
  };
  using ProgressCb = std::function<void(float fraction)>;

  // The way out; set once at start-up.
  inline static engine::Http* http = nullptr;

  // crc 0 means that any content will do.
  static engine::Task<DownloadResult> Download(std::string source, std::string dest, std::uint32_t crc, std::uint32_t size,
                                               std::uint32_t total_download_size, ProgressCb progress_cb);

  FileDownload(std::string url, std::string save_to);

  // The transfer itself, into save_to.
  engine::Task<DownloadResult> Run();

  engine::Event<float> OnProgress;

 private:
  struct HeadResult {
    bool partial_download_enabled = false;
    std::string error;
    std::int64_t total_length = 0;
  };

  engine::Task<HeadResult> RequestHead();
  engine::Task<DownloadResult> PerformDownload(bool partial_enabled);

  std::string url, saveTo;
  std::int64_t startPos = 0;     // what an earlier attempt left
  std::int64_t totalLength = 0;  // what the server announced
};

}  // namespace game
