/*
 * Turns values into MessagePack bytes and back. When writing, the encoder appends items to a
 * growing buffer, and the data writer keeps a stack of remaining counts beside it, so that items
 * beyond an announced count are reported. When reading, next decodes a head, take charges it to
 * the innermost array, and the typed reads convert the value or pass the item to refuse, which
 * skips its contents so that the following read starts at an item again. Mismatches come back as
 * MetaIoError codes, while malformed heads and cut-off numbers or texts throw MsgPackFormatError.
 */
#include "records/msgpack.h"

#include <algorithm>

#include "engine/base/error.h"
#include "engine/base/utf8.h"
#include "records/meta.h"

namespace game {

// ---- writing

void MsgPackEncoder::grow(std::size_t size) {
  // Kept as an offset, since at and end point into the old block. Pointers from room() and views
  // from bytes() are stale after this.
  const std::size_t used = at - buffer.get();
  // Doubling keeps the copying cheap over many appends, and used + size covers a single large one:
  // with 250 of 256 bytes used, 100 more give 512, but 1000 more give 1250.
  const std::size_t capacity = std::max({std::size_t{256}, std::size_t(end - buffer.get()) * 2, used + size});
  auto larger = std::make_unique_for_overwrite<char[]>(capacity);
  if (used) std::memcpy(larger.get(), buffer.get(), used);
  buffer = std::move(larger);
  at = buffer.get() + used;
  end = buffer.get() + capacity;
}

MetaIoError MsgPackEncoder::WriteString(std::string_view v) {
  return IsValidUtf8(v) ? WriteRaw(v) : WriteRaw(RepairedUtf8(v));
}

MetaIoError MsgPackEncoder::WriteRaw(std::string_view v) {
  if (v.size() > 0xFFFFFFFF) throw Error("a text of more than 4 GiB can't be written");
  // One check covers head and text: LONGEST_NUMBER is 9, and the longest head here takes 5 bytes.
  if (std::size_t(end - at) < LONGEST_NUMBER + v.size()) grow(LONGEST_NUMBER + v.size());
  // Lengths of 32 to 255 take the two-byte form as well, because next accepts no head with a
  // one-byte length. A length of 32 becomes DA 00 20.
  at = v.size() < 32        ? PutByte(at, std::uint8_t(0xA0 | v.size()))
       : v.size() <= 0xFFFF ? put<2>(at, 0xDA, v.size())
                            : put<4>(at, 0xDB, v.size());
  // An empty view may hold a null pointer, which memcpy must not get even for zero bytes.
  if (!v.empty()) std::memcpy(at, v.data(), v.size());
  at += v.size();
  return MetaIoError::NONE;
}

void MsgPackDataWriter::reset() {
  io.clear();
  space.assign(1, 1);
}

// Charges one item to the innermost open array, or to the top level. An item too many also closes
// that level, so later items are charged to the one around it; once the stack is empty, every
// further item is reported.
MetaIoError MsgPackDataWriter::decSpace() {
  if (space.empty()) return MetaIoError::NO_SPACE_LEFT_IN_ARRAY;
  if (space.back() == 0) {
    space.pop_back();
    return MetaIoError::NO_SPACE_LEFT_IN_ARRAY;
  }
  --space.back();
  return MetaIoError::NONE;
}

MetaIoError MsgPackDataWriter::BeginContainer(std::int32_t len) {
  // The array is itself an item of the level around it, so it is charged there before its own
  // count is pushed. If that fails, no header is written.
  if (const MetaIoError code = decSpace(); code != MetaIoError::NONE) return code;
  space.push_back(len);
  return io.BeginContainer(len);
}

MetaIoError MsgPackDataWriter::EndContainer() {
  // The bottom entry belongs to the top level and is no array to close.
  if (space.size() < 2) return MetaIoError::ARRAY_STACK_IS_EMPTY;
  const bool full = space.back() == 0;
  // The array is closed even if items are lacking; the code only reports it.
  space.pop_back();
  return full ? MetaIoError::NONE : MetaIoError::HAS_LEFT_SPACE;
}

// ---- reading

enum class MsgPackDataReader::Kind : std::uint8_t {
  NIL,
  BOOL,
  SIGNED,
  UNSIGNED,
  // The 64-bit forms are kinds of their own so that reads into narrower types can refuse them by
  // form, whatever the value.
  INT64,
  UINT64,
  FLOAT,
  DOUBLE,
  RAW,
  ARRAY,
  MAP
};

// An item's head. value holds a number's bits (integers widened by their sign), a raw item's length or a
// count.
struct MsgPackDataReader::Item {
  Kind kind;
  // Kept beside the kind because name() tells apart forms that share one, such as UInt8 and
  // UInt16.
  std::uint8_t head;
  std::uint64_t value;

  bool IsInteger() const { return kind == Kind::SIGNED || kind == Kind::UNSIGNED; }
  bool IsInteger64() const { return kind == Kind::INT64 || kind == Kind::UINT64; }
  const char* name() const;
};

const char* MsgPackDataReader::Item::name() const {
  // Indexed by head - 0xC0, so 0xCF gives entry 15, "UInt64". The question marks stand at heads
  // that next rejects.
  static constexpr const char* names[] = {"Nil",  "?",     "False", "True",   "?",       "?",       "?",      "?",
                                          "?",    "?",     "Float", "Double", "UInt8",   "UInt16",  "UInt32", "UInt64",
                                          "Int8", "Int16", "Int32", "Int64",  "?",       "?",       "?",      "?",
                                          "?",    "?",     "Raw16", "Raw32",  "Array16", "Array32", "Map16",  "Map32"};
  if (head < 0x80) return "PositiveFixNum";
  if (head < 0x90) return "FixMap";
  if (head < 0xA0) return "FixArray";
  if (head < 0xC0) return "FixRaw";
  return head < 0xE0 ? names[head - 0xC0] : "NegativeFixNum";
}

void MsgPackDataReader::reset(std::string_view bytes) {
  first = bytes.data();
  end = first + bytes.size();
  setPos(0);
}

void MsgPackDataReader::setPos(std::size_t pos) {
  // A place beyond the data becomes its end, where the next read returns FAIL_READ.
  at = first + std::min<std::size_t>(pos, end - first);
  left = TOP_LEVEL;
  depth = 0;
  behind_header = nullptr;
}

// Takes a big-endian number from behind the head. The bytes are copied since they may be
// unaligned, then swapped for a little-endian host; a single byte needs no swap.
template <class Unsigned>
Unsigned MsgPackDataReader::FixedPart() {
  if (std::size_t(end - at) < sizeof(Unsigned)) throw MsgPackFormatError("the data ends inside of an item");
  Unsigned v;
  std::memcpy(&v, at, sizeof v);
  at += sizeof v;
  if constexpr (sizeof v == 2) v = __builtin_bswap16(v);
  if constexpr (sizeof v == 4) v = __builtin_bswap32(v);
  if constexpr (sizeof v == 8) v = __builtin_bswap64(v);
  return v;
}

// Takes the head and its fixed part, but neither the bytes of a text nor the items of an array or
// map, which stay ahead of at. Returns false only when no byte is left.
bool MsgPackDataReader::next(Item& item) {
  if (at == end) return false;
  const std::uint8_t head = *at++;
  const auto is = [&](Kind kind, std::uint64_t value) {
    item = {kind, head, value};
    return true;
  };
  if (head < 0x80) return is(Kind::UNSIGNED, head);
  if (head < 0x90) return is(Kind::MAP, head & 0x0F);
  if (head < 0xA0) return is(Kind::ARRAY, head & 0x0F);
  if (head < 0xC0) return is(Kind::RAW, head & 0x1F);
  if (head >= 0xE0) return is(Kind::SIGNED, std::int64_t(std::int8_t(head)));
  switch (head) {
    case 0xC0: return is(Kind::NIL, 0);
    case 0xC2: return is(Kind::BOOL, 0);
    case 0xC3: return is(Kind::BOOL, 1);
    case 0xCA: return is(Kind::FLOAT, FixedPart<std::uint32_t>());
    case 0xCB: return is(Kind::DOUBLE, FixedPart<std::uint64_t>());
    case 0xCC: return is(Kind::UNSIGNED, FixedPart<std::uint8_t>());
    case 0xCD: return is(Kind::UNSIGNED, FixedPart<std::uint16_t>());
    case 0xCE: return is(Kind::UNSIGNED, FixedPart<std::uint32_t>());
    case 0xCF: return is(Kind::UINT64, FixedPart<std::uint64_t>());
    // The cast to the signed type of the same width comes first, so that widening copies the sign:
    // D0 DF becomes -33, not 223.
    case 0xD0: return is(Kind::SIGNED, std::int64_t(std::int8_t(FixedPart<std::uint8_t>())));
    case 0xD1: return is(Kind::SIGNED, std::int64_t(std::int16_t(FixedPart<std::uint16_t>())));
    case 0xD2: return is(Kind::SIGNED, std::int64_t(std::int32_t(FixedPart<std::uint32_t>())));
    case 0xD3: return is(Kind::INT64, FixedPart<std::uint64_t>());
    case 0xDA: return is(Kind::RAW, FixedPart<std::uint16_t>());
    case 0xDB: return is(Kind::RAW, FixedPart<std::uint32_t>());
    case 0xDC: return is(Kind::ARRAY, FixedPart<std::uint16_t>());
    case 0xDD: return is(Kind::ARRAY, FixedPart<std::uint32_t>());
    case 0xDE: return is(Kind::MAP, FixedPart<std::uint16_t>());
    case 0xDF: return is(Kind::MAP, FixedPart<std::uint32_t>());
  }
  throw MsgPackFormatError("a byte that starts no item");
}

MetaIoError MsgPackDataReader::take(Item& item) {
  // Checked before any byte is touched, so that a read past the end of an inner array can't take
  // an item of the outer one.
  if (left == 0) return MetaIoError::DATA_MISSING;
  if (!next(item)) return MetaIoError::FAIL_READ;
  --left;
  return MetaIoError::NONE;
}

MetaIoError MsgPackDataReader::refuse(const Item& item) {
  Meta::LogWarn(std::string("Got type: ") + item.name());
  // The head is already taken; without this the next read would start in the middle of the refused
  // item.
  SkipBody(item);
  return MetaIoError::TYPE_DONT_MATCH;
}

MetaIoError MsgPackDataReader::ReadLongInteger(std::uint64_t& bits, bool accept_64) {
  Item item;
  if (const MetaIoError code = take(item); code != MetaIoError::NONE) return code;
  // accept_64 is set for 8-byte targets. A narrower target refuses a 64-bit form even for the
  // value 5, yet cuts a 32-bit form down to its own width.
  if (!item.IsInteger() && !(accept_64 && item.IsInteger64())) return refuse(item);
  bits = item.value;
  return MetaIoError::NONE;
}

MetaIoError MsgPackDataReader::ReadBool(bool& v) {
  // A failed read leaves false, whereas ReadFloat, ReadDouble and ReadString leave the caller's
  // value as it was.
  v = false;
  Item item;
  if (const MetaIoError code = take(item); code != MetaIoError::NONE) return code;
  if (item.kind != Kind::BOOL && !item.IsInteger()) return refuse(item);
  v = item.value != 0;
  return MetaIoError::NONE;
}

MetaIoError MsgPackDataReader::ReadFloat(float& v) {
  Item item;
  if (const MetaIoError code = take(item); code != MetaIoError::NONE) return code;
  if (item.kind == Kind::FLOAT)
    v = std::bit_cast<float>(std::uint32_t(item.value));
  else if (item.kind == Kind::DOUBLE)
    v = float(std::bit_cast<double>(item.value));
  else if (item.IsInteger())
    v = float(std::int64_t(item.value));
  else
    return refuse(item);
  return MetaIoError::NONE;
}

MetaIoError MsgPackDataReader::ReadDouble(double& v) {
  Item item;
  if (const MetaIoError code = take(item); code != MetaIoError::NONE) return code;
  if (item.kind == Kind::DOUBLE)
    v = std::bit_cast<double>(item.value);
  else if (item.kind == Kind::FLOAT)
    v = std::bit_cast<float>(std::uint32_t(item.value));
  else if (item.kind == Kind::UINT64)
    v = double(item.value);
  else if (item.IsInteger() || item.kind == Kind::INT64)
    v = double(std::int64_t(item.value));
  else
    return refuse(item);
  return MetaIoError::NONE;
}

MetaIoError MsgPackDataReader::ReadRaw(std::string_view& v) {
  Item item;
  if (const MetaIoError code = take(item); code != MetaIoError::NONE) return code;
  if (item.kind != Kind::RAW) return refuse(item);
  // The view points into the reader's bytes and is good only as long as they are.
  v = {at, item.value};
  DropBytes(item.value);
  return MetaIoError::NONE;
}

MetaIoError MsgPackDataReader::ReadString(std::string& v) {
  std::string_view text;
  if (const MetaIoError code = ReadRaw(text); code != MetaIoError::NONE) return code;
  if (IsValidUtf8(text))
    v.assign(text);
  else
    v = RepairedUtf8(text);
  return MetaIoError::NONE;
}

MetaIoError MsgPackDataReader::ReadNil() {
  Item item;
  if (const MetaIoError code = take(item); code != MetaIoError::NONE) return code;
  return item.kind == Kind::NIL ? MetaIoError::NONE : refuse(item);
}

MetaIoError MsgPackDataReader::BeginLongContainer() {
  if (left == 0) return MetaIoError::DATA_MISSING;
  Item item;
  if (!next(item)) return MetaIoError::FAIL_READ;
  // take isn't used here because begin itself stores left - 1 for the outer array. A refused item
  // never gets there, so it is charged on the spot.
  if (item.kind != Kind::ARRAY) return --left, refuse(item);
  // GetContainerSize hands the count out as an int32.
  if (item.value > INT32_MAX) throw MsgPackFormatError("an array of too many items");
  return begin(item.value);
}

MetaIoError MsgPackDataReader::GetContainerSize(std::int32_t& v) {
  // Reading an item moves at beyond behind_header, and from then on left is no longer the
  // announced count.
  if (at != behind_header) {
    Meta::LogWarn("Got type: no array");
    return MetaIoError::TYPE_DONT_MATCH;
  }
  v = std::int32_t(left);
  return MetaIoError::NONE;
}

void MsgPackDataReader::SkipTrailingFields() {
  // Stopping at the end of the data matters for false counts: an array that announces 2147483647
  // items but holds one ends after a single step and throws.
  for (; left > 0 && at != end; --left) SkipField();
  if (left > 0) throw MsgPackFormatError("the data ends inside of an array");
}

// Leaves left alone, so the caller has to count the item.
void MsgPackDataReader::SkipField() {
  Item item;
  if (next(item)) SkipBody(item);
}

void MsgPackDataReader::SkipBody(const Item& item) {
  // Nested items are counted, not recursed into, so that no depth can exhaust the stack.
  Item inner = item;
  // pending is the number of items still to be visited. For 92 A1 61 81 01 90 it goes to 2 at the
  // array, 1 after the text, 2 at the map with its key and value, 1 after 01 and 0 after the empty
  // array.
  for (std::uint64_t pending = 1; pending > 0;) {
    --pending;
    if (inner.kind == Kind::RAW) DropBytes(inner.value);
    if (inner.kind == Kind::ARRAY) pending += inner.value;
    if (inner.kind == Kind::MAP) pending += 2 * inner.value;
    // Without the check of pending, the item behind the skipped one would be taken too. Data that
    // ends between two items just ends the skipping.
    if (pending > 0 && !next(inner)) return;
  }
}

void MsgPackDataReader::DropBytes(std::uint64_t count) {
  // Compares with what is left instead of advancing first, as a pointer far beyond the end would
  // already be undefined.
  if (count > std::uint64_t(end - at)) throw MsgPackFormatError("the data ends inside of a text");
  at += count;
}

}  // namespace game
