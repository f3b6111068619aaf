// FileDownloadEWR brings a file in one request, and tries again from where it broke off.
#pragma once

#include <cstdint>
#include <string>

#include "assets/files/file_download.h"

namespace game {

class FileDownloadEWR final : public FileDownload {
 public:
  FileDownloadEWR(std::string url, std::string saveTo, std::int64_t size)
      : FileDownload(std::move(url), std::move(saveTo), size) {}

 private:
  struct HeadResult {
    bool partial_download_enabled = false;
    std::string error;
    std::int64_t total_length = 0;
  };

  Task<DownloadResult> RequestRemoteFile() override;
  Task<HeadResult> RequestHead();
  Task<DownloadResult> PerformDownload(bool partial_enabled);
};

}  // namespace game
