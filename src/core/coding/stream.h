// Byte streams: what files, memory and downloads have in common, and the copies between them.
#pragma once

#include <cstdint>
#include <cstdio>
#include <memory>
#include <string>
#include <string_view>
#include <system_error>

#include "engine/base/engine_ns.h"

namespace game {

// Failures of the system behind a stream throw Error.
class Stream {
 public:
  virtual ~Stream() = default;

  virtual std::size_t Read(char* to, std::size_t size) = 0;  // gives fewer bytes near the end, then 0
  virtual void Write(std::string_view bytes) = 0;
  virtual void Close() {}

  // The functions below are for streams that can seek.
  virtual bool CanSeek() const { return true; }
  virtual std::int64_t Length() const = 0;
  virtual std::int64_t Position() const = 0;
  virtual void SetPosition(std::int64_t position) = 0;
  std::int64_t BytesLeft() const { return Length() > Position() ? Length() - Position() : 0; }
};

class MemoryStream : public Stream {
 public:
  MemoryStream() = default;
  explicit MemoryStream(std::string bytes) : buffer(std::move(bytes)) {}

  std::size_t Read(char* to, std::size_t size) override;
  void Write(std::string_view bytes) override;
  std::int64_t Length() const override { return std::int64_t(buffer.size()); }
  std::int64_t Position() const override { return std::int64_t(position_); }
  void SetPosition(std::int64_t position) override;

  void SetLength(std::size_t length);  // keeps the position below it
  char* Buffer() { return buffer.data(); }
  std::string_view Bytes() const { return buffer; }
  std::string Take() { return std::move(buffer); }

 private:
  std::string buffer;
  std::size_t position_ = 0;
};

class FileStream : public Stream {
 public:
  enum class Mode { READ, CREATE };

  // `Open` gives none when the file can't be opened.
  static std::unique_ptr<FileStream> Open(const std::string& path, Mode mode = Mode::READ);

  std::size_t Read(char* to, std::size_t size) override;
  void Write(std::string_view bytes) override;
  void Close() override;  // reports what could not be written
  std::int64_t Length() const override;
  std::int64_t Position() const override;
  void SetPosition(std::int64_t position) override;

 private:
  struct Closer {
    void operator()(std::FILE* file) const { std::fclose(file); }
  };
  FileStream(std::FILE* file, std::string path) : file_(file), path(std::move(path)) {}
  std::FILE* file() const;
  [[noreturn]] void fail(const char* doing) const;

  std::unique_ptr<std::FILE, Closer> file_;
  std::string path;
};

// IsStorageFullException tells whether a file could not be written for want of room, on the disk or in the user's share
// of it.
bool IsStorageFullException(const std::error_code& error);

// CopyToEx copies what is left of the source, in chunks, and gives the number of bytes.
std::int32_t CopyToEx(Stream& source, Stream& destination);
// This CopyToEx copies behind the destination's position, which stays: the copy can be read next.
std::int32_t CopyToEx(Stream& source, MemoryStream& destination);
// SetData makes the memory stream hold exactly these bytes, to be read from their start.
void SetData(MemoryStream& stream, std::string_view bytes);

}  // namespace game
