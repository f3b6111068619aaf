/*
 * Rebuilds a new file from an old one and a patch, in memory, for two patch formats. DoTryPatch
 * reads both files, hands them to ApplyBsdiff or XDiff::Bpatch, and writes the result only after
 * that succeeded. Bpatch carries out one-byte operations that copy from the patch or from the old
 * file. ApplyBsdiff unpacks three compressed blocks side by side: instructions, differences to add
 * to old bytes, and wholly new bytes. Both check sizes before they use them and stop at the first
 * one that doesn't fit.
 */
#include "assets/files/patches.h"

#include <bzlib.h>

#include <algorithm>
#include <cstring>

#include "core/coding/adler32.h"
#include "engine/device/files.h"

namespace game {
namespace {

// Takes four bytes, lowest first: 01 02 00 00 gives 1 + 2 * 256 = 513. A short read leaves value
// as it was.
bool ReadInt32(Stream& from, std::int32_t& value) {
  std::uint8_t bytes[4];
  if (from.Read(reinterpret_cast<char*>(bytes), 4) != 4) return false;
  // The top byte is shifted as unsigned, since as an int it could run into the sign bit.
  value = std::int32_t(bytes[0] | bytes[1] << 8 | bytes[2] << 16 | std::uint32_t(bytes[3]) << 24);
  return true;
}

// OffsetAt reads bsdiff's integers: eight bytes, lowest first, the sign in the highest bit.
std::int64_t OffsetAt(const char* at) {
  // The loop goes from the last byte down, so at[0] ends lowest: 05, six zeros and 80 give -5.
  // Without its top bit the magnitude fits 63 bits, so negating it can't overflow.
  std::uint64_t value = 0;
  for (int i = 7; i >= 0; --i) value = value << 8 | std::uint8_t(at[i]);
  const auto magnitude = std::int64_t(value & ~(std::uint64_t{1} << 63));
  return value >> 63 ? -magnitude : magnitude;
}

// Block is one of a patch's three bzip2 blocks, read piece by piece.
class Block {
 public:
  // Keeps only a pointer into packed, so the patch's bytes must outlive the block. The cast is
  // there because bzip2 takes a non-const pointer, though it only reads from it.
  explicit Block(std::string_view packed) {
    stream.next_in = const_cast<char*>(packed.data());
    stream.avail_in = unsigned(packed.size());
    open = BZ2_bzDecompressInit(&stream, 0, 0) == BZ_OK;
  }
  ~Block() {
    if (open) BZ2_bzDecompressEnd(&stream);
  }
  // A bz_stream can't be copied: the library's state points back to its stream, and two
  // destructors would end the same state twice.
  Block(const Block&) = delete;

  // Fills exactly size bytes or answers false. The stream stays where it stopped, so the next call
  // goes on from there.
  bool Read(char* to, std::size_t size) {
    stream.next_out = to;
    stream.avail_out = unsigned(size);
    while (open && stream.avail_out > 0) {
      const unsigned before = stream.avail_out, left = stream.avail_in;
      // Once the end was seen the library must not be called again for this stream, so later reads
      // get the end from the flag.
      const int result = ended ? BZ_STREAM_END : BZ2_bzDecompress(&stream);
      if (result == BZ_STREAM_END) ended = true;
      // Output still wanted after the end, after an error, or after a call that neither took nor
      // gave a byte will not come. The last case is input that is cut off, and would loop forever.
      if (stream.avail_out > 0 && (ended || result != BZ_OK || (before == stream.avail_out && left == stream.avail_in)))
        return false;
    }
    return open;
  }

 private:
  bz_stream stream{};
  bool open = false;
  bool ended = false;
};

}  // namespace

// Runs the patch's operations in order, each adding to the end of res. The patch is over when no
// byte is left where an operation would begin, and that is success. On failure res keeps what was
// written so far.
XDiff::Result XDiff::Bpatch(Stream& src, Stream& dlt, Stream& res, std::int64_t largest) {
  std::int32_t checksum, length;
  if (!ReadInt32(dlt, checksum) || !ReadInt32(dlt, length)) return TOO_SHORT;
  // The sums start from 0 here, not from 1.
  if (std::int32_t(Adler32::Compute(0, &src)) != checksum) return SOURCE_CHECKSUM;
  if (src.BytesLeft() != length) return SOURCE_LENGTH;

  std::string tmp_buf(8192, '\0');
  std::uint8_t operation;
  while (dlt.Read(reinterpret_cast<char*>(&operation), 1) == 1) {
    std::int32_t offset = 0, size = 0;
    std::uint8_t short_size = 0;
    switch (operation) {
      // Operation 1 carries its bytes in the patch after a one-byte length, so at most 255 of
      // them.
      case 1:
        if (dlt.Read(reinterpret_cast<char*>(&short_size), 1) != 1) return TRUNCATED;
        if (!CopyFromTo(dlt, res, short_size, tmp_buf)) return TRUNCATED;
        break;
      case 2: {
        if (!ReadInt32(dlt, offset) || !ReadInt32(dlt, size)) return TRUNCATED;
        // The sum is made in 64 bits: an offset and a size of 2000000000 each give 4000000000,
        // where 32 bits would overflow.
        if (offset < 0 || size < 0 || std::int64_t{offset} + size > src.Length()) return TRUNCATED;
        const std::int64_t position = src.Position();
        src.SetPosition(offset);
        if (!CopyFromTo(src, res, size, tmp_buf)) return TRUNCATED;
        src.SetPosition(position);
        break;
      }
      // Operation 3 is like 1 but with a four-byte length, which is signed and so can be negative.
      case 3:
        if (!ReadInt32(dlt, size) || size < 0 || !CopyFromTo(dlt, res, size, tmp_buf)) return TRUNCATED;
        break;
      default: return UNKNOWN_OPERATION;
    }
    if (res.Length() > largest) return TOO_LARGE;
  }
  return SUCCESS;
}

// Moves size bytes through tmp_buf: 20000 go as 8192, 8192 and 3616 if the reads come back full. A
// read of nothing before that means src has ended, and what was copied stays in dest.
bool XDiff::CopyFromTo(Stream& src, Stream& dest, std::int64_t size, std::string& tmp_buf) {
  while (size > 0) {
    const std::size_t piece = src.Read(tmp_buf.data(), std::min<std::size_t>(tmp_buf.size(), std::size_t(size)));
    if (piece == 0) return false;
    dest.Write({tmp_buf.data(), piece});
    size -= std::int64_t(piece);
  }
  return true;
}

std::string ApplyBsdiff(std::string_view old_file, std::string_view patch, std::string& new_file, std::size_t largest) {
  // Eight bytes of signature, then three eight-byte numbers: the packed sizes of control and
  // differences, and the new file's size.
  constexpr std::size_t HEADER = 32;
  if (patch.size() < HEADER || !patch.starts_with("BSDIFF40")) return "not a bsdiff patch";
  const std::int64_t control_size = OffsetAt(&patch[8]), diff_size = OffsetAt(&patch[16]),
                     new_size = OffsetAt(&patch[24]);
  const auto rest = std::int64_t(patch.size() - HEADER);
  // Subtracting instead of adding the two sizes keeps huge values from overflowing. A patch of 132
  // bytes has a rest of 100; with 30 for control and 50 for differences, 20 are left for the new
  // bytes.
  if (control_size < 0 || diff_size < 0 || control_size > rest || diff_size > rest - control_size)
    return "corrupt patch header";
  if (new_size < 0 || std::uint64_t(new_size) > largest) return "the patched file would be too large";

  const auto part = [&](std::int64_t from, std::int64_t size) {
    return patch.substr(HEADER + std::size_t(from), std::size_t(size));
  };
  Block control(part(0, control_size)), diff(part(control_size, diff_size)),
      extra(part(control_size + diff_size, rest - control_size - diff_size));

  new_file.clear();
  // The place in the old file that the next differences belong to. It may lie before the start or
  // past the end.
  std::int64_t old_at = 0;
  const auto grow = [&](Block& from, std::int64_t size) {
    // Bytes are read in pieces, so that a lying size reserves nothing on its word.
    while (size > 0) {
      const auto piece = std::size_t(std::min<std::int64_t>(size, 1 << 20));
      const std::size_t at = new_file.size();
      new_file.resize(at + piece);
      if (!from.Read(&new_file[at], piece)) return false;
      size -= std::int64_t(piece);
    }
    return true;
  };
  while (std::int64_t(new_file.size()) < new_size) {
    char raw[24];
    if (!control.Read(raw, sizeof raw)) return "corrupt patch: its instructions end early";
    // One instruction: add so many differences to old bytes, then copy so many new bytes, then
    // move the old place by skip, which may be negative.
    const std::int64_t add = OffsetAt(raw), copy = OffsetAt(raw + 8), skip = OffsetAt(raw + 16);
    const std::int64_t left = new_size - std::int64_t(new_file.size());
    // Neither part may go past new_size, so the output never exceeds it. Three zeros would change
    // nothing and count as corrupt.
    if (add < 0 || copy < 0 || add > left || copy > left - add || (add == 0 && copy == 0 && skip == 0))
      return "corrupt patch: an instruction reaches beyond the file";
    const std::size_t start = new_file.size();
    if (!grow(diff, add)) return "corrupt patch: its differences end early";
    // Differences already stand in new_file, and old bytes are added to them modulo 256. Where the
    // old file has no byte they stay as they are: with old_at at -3, i starts at 3.
    for (std::int64_t i = std::max<std::int64_t>(0, -old_at); i < add && old_at + i < std::int64_t(old_file.size());
         ++i)
      new_file[start + std::size_t(i)] += old_file[std::size_t(old_at + i)];
    if (!grow(extra, copy)) return "corrupt patch: its new bytes end early";
    constexpr std::int64_t FAR = std::int64_t{1} << 40;
    // With both bounded by 2 to the 40th, and add by new_size, the sum below stays far from the
    // limits of 64 bits.
    if (skip > FAR || skip < -FAR || old_at > FAR || old_at < -FAR)
      return "corrupt patch: an instruction leaves the old file";
    old_at += add + skip;
  }
  return {};
}

std::string DoTryPatch(DiffType type, const std::string& old_path, const std::string& patch_path,
                       const std::string& dst_path, std::size_t largest) {
  auto old_file = ReadFile(old_path), patch = ReadFile(patch_path);
  if (!old_file || !patch) return "a file can't be read";
  std::string new_file;
  if (type == DiffType::BSDIFF) {
    const std::string error = ApplyBsdiff(*old_file, *patch, new_file, largest);
    if (!error.empty()) return error;
  } else {
    // The contents are moved into the streams, so old_file and patch must not be used after this.
    MemoryStream source(*std::move(old_file)), delta(*std::move(patch)), result;
    const auto code = XDiff::Bpatch(source, delta, result, std::int64_t(largest));
    if (code != XDiff::SUCCESS) return "XDiff patching error: " + std::to_string(code);
    new_file = result.Take();
  }
  const auto error = WriteFile(dst_path, new_file);
  return error ? error.message() : std::string();
}

}  // namespace game
