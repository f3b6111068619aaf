// MessagePack as records use it: integers in their smallest form, texts as raw items, arrays; no maps, bin or ext.
#pragma once

#include <bit>
#include <cstring>
#include <memory>
#include <vector>

#include "records/data_io.h"

namespace game {

// MsgPackEncoder appends items to a growing buffer, without counting them.
class MsgPackEncoder {
 public:
  static constexpr std::size_t LONGEST_NUMBER = 9;

  std::string_view bytes() const { return {buffer.get(), std::size_t(at - buffer.get())}; }
  void clear() { at = buffer.get(); }

  MetaIoError WriteU8(std::uint8_t v) { return WriteU64(v); }
  MetaIoError WriteU16(std::uint16_t v) { return WriteU64(v); }
  MetaIoError WriteU32(std::uint32_t v) { return WriteU64(v); }
  MetaIoError WriteU64(std::uint64_t v) { return wrote(PutUnsigned(room(), v)); }
  MetaIoError WriteI32(std::int32_t v) { return WriteI64(v); }
  MetaIoError WriteI64(std::int64_t v) { return wrote(PutSigned(room(), v)); }
  MetaIoError WriteFloat(float v) { return wrote(PutFloat(room(), v)); }
  MetaIoError WriteDouble(double v) { return wrote(PutDouble(room(), v)); }
  MetaIoError WriteBool(bool v) { return wrote(PutByte(room(), v ? 0xC3 : 0xC2)); }
  MetaIoError WriteNil() { return wrote(PutByte(room(), 0xC0)); }
  MetaIoError WriteString(std::string_view v);
  MetaIoError WriteRaw(std::string_view v);  // any bytes
  MetaIoError BeginContainer(std::int32_t len) {
    if (len < 16) return wrote(PutByte(room(), std::uint8_t(0x90 | len)));
    return wrote(len <= 0xFFFF ? put<2>(room(), 0xDC, len) : put<4>(room(), 0xDD, len));
  }
  MetaIoError EndContainer() { return MetaIoError::NONE; }

  // Many numbers in a row are written with these functions: they give room for the numbers, take the place behind what
  // was put there, and put the numbers themselves.
  char* room(std::size_t numbers = 1) {
    if (std::size_t(end - at) < numbers * LONGEST_NUMBER) [[unlikely]]
      grow(numbers * LONGEST_NUMBER);
    return at;
  }
  MetaIoError wrote(char* end) { return at = end, MetaIoError::NONE; }

  static char* PutUnsigned(char* at, std::uint64_t v) {
    if (v < 0x80) return PutByte(at, std::uint8_t(v));
    if (v <= 0xFF) return put<1>(at, 0xCC, v);
    if (v <= 0xFFFF) return put<2>(at, 0xCD, v);
    if (v <= 0xFFFFFFFF) return put<4>(at, 0xCE, v);
    return put<8>(at, 0xCF, v);
  }
  static char* PutSigned(char* at, std::int64_t v) {
    if (v >= -32 && v < 0x80) return PutByte(at, std::uint8_t(v));
    if (v == std::int8_t(v)) return put<1>(at, 0xD0, v);
    if (v == std::int16_t(v)) return put<2>(at, 0xD1, v);
    if (v == std::int32_t(v)) return put<4>(at, 0xD2, v);
    return put<8>(at, 0xD3, v);
  }
  static char* PutFloat(char* at, float v) { return put<4>(at, 0xCA, std::bit_cast<std::uint32_t>(v)); }
  static char* PutDouble(char* at, double v) { return put<8>(at, 0xCB, std::bit_cast<std::uint64_t>(v)); }
  static char* PutByte(char* at, std::uint8_t byte) { return *at = char(byte), at + 1; }

 private:
  // The last bytes of the number behind its head byte.
  template <int BYTES>
  static char* put(char* at, std::uint8_t head, std::uint64_t v) {
    *at = char(head);
    v = __builtin_bswap64(v << (64 - 8 * BYTES));
    std::memcpy(at + 1, &v, BYTES);
    return at + 1 + BYTES;
  }
  void grow(std::size_t size);

  std::unique_ptr<char[]> buffer;
  char* at = nullptr;
  char* end = nullptr;
};

// MsgPackDataWriter checks that every array gets exactly the items that it announced, and the top level a single one.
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
  std::vector<std::int32_t> space{1};  // items that may still be written, for the top level and each open array
};

// MsgPackFormatError tells of bytes that are no MessagePack of the kinds that records use, or that end inside of an
// item.
class MsgPackFormatError : public std::exception {
 public:
  explicit MsgPackFormatError(const char* text) : text(text) {}
  const char* what() const noexcept override { return text; }

 private:
  const char* text;
};

// MsgPackDataReader reads items from bytes that it borrows. An item of the wrong kind is skipped whole and counts as
// taken. Reading throws MsgPackFormatError.
class MsgPackDataReader final : public IDataReader {
 public:
  // Arrays inside of arrays; data nested deeper is refused.
  static constexpr std::size_t MAX_DEPTH = 512;

  MsgPackDataReader() = default;
  explicit MsgPackDataReader(std::string_view bytes) { reset(bytes); }
  void reset(std::string_view bytes);
  void setPos(std::size_t pos);  // starts afresh at another place of the bytes
  std::size_t pos() const { return at - first; }

  MetaIoError ReadU8(std::uint8_t& v) override { return ReadInteger(v); }
  MetaIoError ReadU16(std::uint16_t& v) override { return ReadInteger(v); }
  MetaIoError ReadI32(std::int32_t& v) override { return ReadInteger(v); }
  MetaIoError ReadU32(std::uint32_t& v) override { return ReadInteger(v); }
  MetaIoError ReadU64(std::uint64_t& v) override { return ReadInteger(v); }
  MetaIoError ReadI64(std::int64_t& v) override { return ReadInteger(v); }
  MetaIoError ReadFloat(float& v) override;
  MetaIoError ReadBool(bool& v) override;
  MetaIoError ReadDouble(double& v) override;
  MetaIoError ReadString(std::string& v) override;
  MetaIoError ReadNil() override;
  MetaIoError BeginContainer() override {
    if (left == 0 || at == end || (std::uint8_t(*at) & 0xF0) != 0x90) return BeginLongContainer();
    return begin(*at++ & 0x0F);
  }
  MetaIoError GetContainerSize(std::int32_t& v) override;
  MetaIoError EndContainer() override {
    if (depth == 0) return MetaIoError::ARRAY_STACK_IS_EMPTY;
    if (left != 0) SkipTrailingFields();
    left = outer[--depth];
    return MetaIoError::NONE;
  }

  MetaIoError ReadRaw(std::string_view& v);  // borrows the bytes of a raw item, whatever they are
  void SkipField();
  void SkipTrailingFields();  // of the innermost array

  // Place is where the reader stands, to keep at hand while many plain numbers follow one another. It takes what the
  // reads above would take, and leaves everything unusual to them.
  struct Place {
    const char* at;
    const char* end;
    std::int64_t left;

    bool TakeInteger(std::uint64_t& bits) {
      if (left == 0 || end - at < 5) return false;
      const std::uint8_t head = std::uint8_t(*at);
      if (head < 0x80) return bits = head, move(1);
      if (head >= 0xE0) return bits = std::uint64_t(std::int8_t(head)), move(1);
      if (head == 0xCC) return bits = load<std::uint8_t>(), move(2);
      if (head == 0xCD) return bits = __builtin_bswap16(load<std::uint16_t>()), move(3);
      if (head == 0xCE) return bits = __builtin_bswap32(load<std::uint32_t>()), move(5);
      if (head == 0xD1) return bits = std::uint64_t(std::int16_t(__builtin_bswap16(load<std::uint16_t>()))), move(3);
      if (head == 0xD2) return bits = std::uint64_t(std::int32_t(__builtin_bswap32(load<std::uint32_t>()))), move(5);
      return false;
    }
    bool TakeBool(bool& v) {
      if (left == 0 || at == end || (std::uint8_t(*at) & 0xFE) != 0xC2) return false;
      return v = *at & 1, move(1);
    }
    bool TakeFloat(float& v) {
      if (left == 0 || end - at < 5 || std::uint8_t(*at) != 0xCA) return false;
      return v = std::bit_cast<float>(__builtin_bswap32(load<std::uint32_t>())), move(5);
    }

   private:
    template <class T>
    T load() const {
      T v;
      std::memcpy(&v, at + 1, sizeof v);
      return v;
    }
    bool move(int bytes) { return at += bytes, --left, true; }
  };
  Place place() const { return {at, end, left}; }
  void MoveTo(const Place& place) { at = place.at, left = place.left; }

 private:
  enum class Kind : std::uint8_t;
  struct Item;

  template <class Integer>
  MetaIoError ReadInteger(Integer& v) {
    if (left == 0) return v = 0, MetaIoError::DATA_MISSING;
    if (at != end && std::uint8_t(*at) < 0x80) {
      v = Integer(*at++);
      --left;
      return MetaIoError::NONE;
    }
    std::uint64_t bits = 0;
    const MetaIoError code = ReadLongInteger(bits, sizeof v == 8);
    v = Integer(bits);
    return code;
  }
  MetaIoError ReadLongInteger(std::uint64_t& bits, bool accept_64);

  MetaIoError BeginLongContainer();
  MetaIoError begin(std::uint64_t items) {
    if (depth == MAX_DEPTH) throw MsgPackFormatError("arrays nested too deeply");
    outer[depth++] = left - 1;
    left = std::int64_t(items);
    behind_header = at;
    return MetaIoError::NONE;
  }

  MetaIoError take(Item& item);  // the next item's head, when the array has one left
  MetaIoError refuse(const Item& item);
  bool next(Item& item);
  template <class Unsigned>
  Unsigned FixedPart();
  void SkipBody(const Item& item);
  void DropBytes(std::uint64_t count);

  static constexpr std::int64_t TOP_LEVEL = INT64_MAX;  // sets no limit

  const char* first = nullptr;
  const char* at = nullptr;
  const char* end = nullptr;
  const char* behind_header = nullptr;  // where the array begun last has its first item
  std::int64_t left = TOP_LEVEL;        // items left in the innermost array
  std::size_t depth = 0;
  std::int64_t outer[MAX_DEPTH];  // items left in the arrays around it
};

}  // namespace game
