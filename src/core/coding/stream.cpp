/*
 * Implements streams over a string and over a C file, and the copies between streams. Both kinds
 * keep one position that reading and writing share and move. The copies ask for a length only
 * where the source can seek, and otherwise read until a Read gives 0.
 */
#include "core/coding/stream.h"

#include <algorithm>
#include <cerrno>
#include <cstring>

#include "engine/base/error.h"

namespace game {

std::size_t MemoryStream::Read(char* to, std::size_t size) {
  // A position past the end leaves 0 bytes, so the buffer is not touched there.
  size = std::min(size, std::size_t(BytesLeft()));
  if (size) std::memcpy(to, buffer.data() + position_, size);
  position_ += size;
  return size;
}

void MemoryStream::Write(std::string_view bytes) {
  if (bytes.empty()) return;
  // Writing past the end fills the gap with zero bytes: 3 bytes at position 10 of a 4-byte buffer
  // make it 13 long.
  if (position_ + bytes.size() > buffer.size()) buffer.resize(position_ + bytes.size());
  std::memcpy(buffer.data() + position_, bytes.data(), bytes.size());
  position_ += bytes.size();
}

void MemoryStream::SetPosition(std::int64_t position) {
  if (position < 0) throw Error("a position before the start of a stream");
  position_ = std::size_t(position);
}

void MemoryStream::SetLength(std::size_t length) {
  buffer.resize(length);
  position_ = std::min(position_, length);
}

std::unique_ptr<FileStream> FileStream::Open(const std::string& path, Mode mode) {
  std::FILE* file = std::fopen(path.c_str(), mode == Mode::READ ? "rb" : "wb");
  return std::unique_ptr<FileStream>(file ? new FileStream(file, path) : nullptr);
}

// Reading, writing and seeking fetch the handle here, so using a closed stream throws instead of
// passing null to the C library.
std::FILE* FileStream::file() const {
  if (!file_) throw Error(path + " is closed");
  return file_.get();
}

void FileStream::fail(const char* doing) const {
  throw Error(std::string(doing) + " " + path + ": " + std::strerror(errno));
}

std::size_t FileStream::Read(char* to, std::size_t size) {
  const std::size_t count = std::fread(to, 1, size, file());
  // A short count is also how the end of the file shows; only ferror tells a failure from it.
  if (count < size && std::ferror(file())) fail("reading");
  return count;
}

void FileStream::Write(std::string_view bytes) {
  if (std::fwrite(bytes.data(), 1, bytes.size(), file()) < bytes.size()) fail("writing");
}

void FileStream::Close() {
  // The handle is released first because fclose gives it up even when it fails, and the destructor
  // must not close it again. A second Close does nothing.
  if (std::FILE* file = file_.release())
    if (std::fclose(file) != 0) fail("closing");
}

std::int64_t FileStream::Length() const {
  const std::int64_t position = Position();
  // Measuring moves the file's real position, so it has to be put back before anyone reads or
  // writes.
  if (fseeko(file(), 0, SEEK_END) != 0) fail("measuring");
  const std::int64_t length = Position();
  if (fseeko(file(), position, SEEK_SET) != 0) fail("measuring");
  return length;
}

std::int64_t FileStream::Position() const {
  const std::int64_t position = ftello(file());
  if (position < 0) fail("seeking in");
  return position;
}

void FileStream::SetPosition(std::int64_t position) {
  if (fseeko(file(), position, SEEK_SET) != 0) fail("seeking in");
}

bool IsStorageFullException(const std::error_code& error) {
  // EDQUOT has no name in std::errc, so it is compared by number in both categories.
  return error == std::errc::no_space_on_device || error == std::error_code(EDQUOT, std::generic_category()) ||
         error == std::error_code(EDQUOT, std::system_category());
}

std::int32_t CopyToEx(Stream& source, Stream& destination) {
  char buffer[8192];
  // With nothing left the chunk is 0, and the first Read ends the loop.
  const std::size_t chunk =
      source.CanSeek() ? std::min<std::int64_t>(source.BytesLeft(), sizeof buffer) : sizeof buffer;
  std::int32_t total = 0;
  while (const std::size_t count = source.Read(buffer, chunk)) {
    destination.Write({buffer, count});
    total += std::int32_t(count);
  }
  return total;
}

std::int32_t CopyToEx(Stream& source, MemoryStream& destination) {
  // The cast picks the overload above; without it this function would call itself forever.
  if (!source.CanSeek()) return CopyToEx(source, static_cast<Stream&>(destination));
  const std::size_t start = std::size_t(destination.Position());
  const std::size_t promised = start + std::size_t(source.BytesLeft());
  // The room is made first so that the source can read straight into the buffer. Whatever lay
  // beyond the promised end is cut off.
  destination.SetLength(promised);
  std::size_t end = start;
  while (const std::size_t count = source.Read(destination.Buffer() + end, promised - end)) end += count;
  destination.SetLength(end);  // less than promised when the source ended early
  return std::int32_t(end - start);
}

void SetData(MemoryStream& stream, std::string_view bytes) {
  // Emptying the stream also pulls its position to 0, so the bytes land at the front.
  stream.SetLength(0);
  stream.Write(bytes);
  stream.SetPosition(0);
}

}  // namespace game
