// FileDownloadStrandHTTP brings a file in chunks, or in one stream from servers that know no chunks.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "assets/files/file_download.h"

namespace game {

class FileDownloadStrandHTTP final : public FileDownload {
 public:
  FileDownloadStrandHTTP(std::string url, std::string saveTo, std::int64_t size)
      : FileDownload(std::move(url), std::move(saveTo), size) {}

 private:
  struct ContentRange {
    std::int64_t first = 0, last = 0, total = 0;
  };

  Task<DownloadResult> RequestRemoteFile() override;
  Task<DownloadResult> FullDownload();
  Task<DownloadResult> PartialDownload();
  Task<Call> RequestChunk(std::int64_t from);

  HttpRequest Chunk(const char* method, std::int64_t from) const;
  // ReadRange gives the range of a part that begins where it was asked to; else `wrong` says what the server did wrong.
  static std::optional<ContentRange> ReadRange(const HttpResponse& response, std::int64_t from, DownloadResult& wrong);
  static DownloadResult NoResponse(int where, const HttpCall& call);
  static DownloadResult BadStatus(const HttpCall& call);
};

}  // namespace game
