// MessagePack as records use it: integers in their smallest form, texts as raw items, arrays; no maps, bin or ext.
#pragma once

#include <bit>
#include <cstring>
#include <memory>
#include <vector>

#include "records/data_io.h"

namespace game {

// Appends items to a growing buffer, without counting them.
class MsgPackEncoder {
 public:
  std::string_view bytes() const { return {buffer_.get(), std::size_t(at_ - buffer_.get())}; }
  void clear() { at_ = buffer_.get(); }

  MetaIoError WriteU8(std::uint8_t v) { return WriteU64(v); }
  MetaIoError WriteU16(std::uint16_t v) { return WriteU64(v); }
  MetaIoError WriteU32(std::uint32_t v) { return WriteU64(v); }
  MetaIoError WriteU64(std::uint64_t v) {
    if (v < 0x80) return putByte(std::uint8_t(v));
    if (v <= 0xFF) return put(0xCC, std::uint8_t(v));
    if (v <= 0xFFFF) return put(0xCD, std::uint16_t(v));
    if (v <= 0xFFFFFFFF) return put(0xCE, std::uint32_t(v));
    return put(0xCF, v);
  }
  MetaIoError WriteI32(std::int32_t v) { return WriteI64(v); }
  MetaIoError WriteI64(std::int64_t v) {
    if (v >= -32 && v < 0x80) return putByte(std::uint8_t(v));
    if (v == std::int8_t(v)) return put(0xD0, std::uint8_t(v));
    if (v == std::int16_t(v)) return put(0xD1, std::uint16_t(v));
    if (v == std::int32_t(v)) return put(0xD2, std::uint32_t(v));
    return put(0xD3, std::uint64_t(v));
  }
  MetaIoError WriteFloat(float v) { return put(0xCA, std::bit_cast<std::uint32_t>(v)); }
  MetaIoError WriteDouble(double v) { return put(0xCB, std::bit_cast<std::uint64_t>(v)); }
  MetaIoError WriteBool(bool v) { return putByte(v ? 0xC3 : 0xC2); }
  MetaIoError WriteNil() { return putByte(0xC0); }
  MetaIoError WriteString(std::string_view v);
  MetaIoError BeginContainer(std::int32_t len) {
    if (len < 16) return putByte(std::uint8_t(0x90 | len));
    if (len <= 0xFFFF) return put(0xDC, std::uint16_t(len));
    return put(0xDD, std::uint32_t(len));
  }
  MetaIoError EndContainer() { return MetaIoError::NONE; }

 private:
  MetaIoError putByte(std::uint8_t byte) {
    char* to = room(1);
    *to = char(byte);
    at_ = to + 1;
    return MetaIoError::NONE;
  }
  template <class Unsigned>
  MetaIoError put(std::uint8_t head, Unsigned v) {
    char* to = room(1 + sizeof v);
    *to = char(head);
    if constexpr (sizeof v == 2) v = __builtin_bswap16(v);
    if constexpr (sizeof v == 4) v = __builtin_bswap32(v);
    if constexpr (sizeof v == 8) v = __builtin_bswap64(v);
    std::memcpy(to + 1, &v, sizeof v);
    at_ = to + 1 + sizeof v;
    return MetaIoError::NONE;
  }
  char* room(std::size_t size) {
    if (std::size_t(end_ - at_) < size) [[unlikely]] grow(size);
    return at_;
  }
  void grow(std::size_t size);

  std::unique_ptr<char[]> buffer_;
  char* at_ = nullptr;
  char* end_ = nullptr;
};

// Checks that every array gets exactly the items that it announced, and the top level a single one.
class MsgPackDataWriter final : public IDataWriter {
 public:
  void reset();  // forgets the output, keeps its room
  std::string_view bytes() const { return io.bytes(); }

  MetaIoError WriteU8(std::uint8_t v) override { return io.WriteU8(v), decSpace(); }
  MetaIoError WriteU16(std::uint16_t v) override { return io.WriteU16(v), decSpace(); }
  MetaIoError WriteI32(std::int32_t v) override { return io.WriteI32(v), decSpace(); }
  MetaIoError WriteU32(std::uint32_t v) override { return io.WriteU32(v), decSpace(); }
  MetaIoError WriteI64(std::int64_t v) override { return io.WriteI64(v), decSpace(); }
  MetaIoError WriteU64(std::uint64_t v) override { return io.WriteU64(v), decSpace(); }
  MetaIoError WriteFloat(float v) override { return io.WriteFloat(v), decSpace(); }
  MetaIoError WriteBool(bool v) override { return io.WriteBool(v), decSpace(); }
  MetaIoError WriteDouble(double v) override { return io.WriteDouble(v), decSpace(); }
  MetaIoError WriteString(std::string_view v) override { return io.WriteString(v), decSpace(); }
  MetaIoError BeginContainer(std::int32_t len) override;
  MetaIoError EndContainer() override;
  MetaIoError WriteNil() override { return io.WriteNil(), decSpace(); }

  MetaIoError decSpace();  // counts one item

  MsgPackEncoder io;

 private:
  std::vector<std::int32_t> space_{1};  // items that may still be written, for the top level and each open array
};

// Bytes that are no MessagePack of the kinds that records use, or that end inside of an item.
class MsgPackFormatError : public std::exception {
 public:
  explicit MsgPackFormatError(const char* text) : text_(text) {}
  const char* what() const noexcept override { return text_; }

 private:
  const char* text_;
};

// Reads items from bytes that it borrows. An item of the wrong kind is skipped whole and counts as taken. Throws
// MsgPackFormatError.
class MsgPackDataReader final : public IDataReader {
 public:
  // Arrays inside of arrays; data nested deeper is refused.
  static constexpr std::size_t MAX_DEPTH = 512;

  MsgPackDataReader() = default;
  explicit MsgPackDataReader(std::string_view bytes) { reset(bytes); }
  void reset(std::string_view bytes);
  void setPos(std::size_t pos);  // starts afresh at another place of the bytes
  std::size_t pos() const { return at_ - first_; }

  MetaIoError ReadU8(std::uint8_t& v) override { return readInteger(v); }
  MetaIoError ReadU16(std::uint16_t& v) override { return readInteger(v); }
  MetaIoError ReadI32(std::int32_t& v) override { return readInteger(v); }
  MetaIoError ReadU32(std::uint32_t& v) override { return readInteger(v); }
  MetaIoError ReadU64(std::uint64_t& v) override { return readInteger(v); }
  MetaIoError ReadI64(std::int64_t& v) override { return readInteger(v); }
  MetaIoError ReadFloat(float& v) override;
  MetaIoError ReadBool(bool& v) override;
  MetaIoError ReadDouble(double& v) override;
  MetaIoError ReadString(std::string& v) override;
  MetaIoError ReadNil() override;
  MetaIoError BeginContainer() override;
  MetaIoError GetContainerSize(std::int32_t& v) override;
  MetaIoError EndContainer() override;

  MetaIoError ReadRaw(std::string_view& v);  // borrows the bytes of a raw item, whatever they are
  void SkipField();

 private:
  enum class Kind : std::uint8_t;
  struct Item;

  template <class Integer>
  MetaIoError readInteger(Integer& v) {
    if (left_ == 0) return v = 0, MetaIoError::DATA_MISSING;
    if (at_ != end_ && std::uint8_t(*at_) < 0x80) {
      v = Integer(*at_++);
      --left_;
      return MetaIoError::NONE;
    }
    std::uint64_t bits = 0;
    const MetaIoError code = readLongInteger(bits, sizeof v == 8);
    v = Integer(bits);
    return code;
  }
  MetaIoError readLongInteger(std::uint64_t& bits, bool accept_64);

  MetaIoError take(Item& item);  // the next item's head, when the array has one left
  MetaIoError refuse(const Item& item);
  bool next(Item& item);
  template <class Unsigned>
  Unsigned fixedPart();
  void skipBody(const Item& item);
  void dropBytes(std::uint64_t count);

  const char* first_ = nullptr;
  const char* at_ = nullptr;
  const char* end_ = nullptr;
  std::int64_t left_ = TOP_LEVEL;            // items left in the innermost array
  std::vector<std::int64_t> outer_;          // and in those around it
  const char* behind_header_ = nullptr;      // where the array begun last has its first item
  static constexpr std::int64_t TOP_LEVEL = INT64_MAX;  // sets no limit
};

}  // namespace game
