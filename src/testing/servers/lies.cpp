/*
 * Turns honest answers into wrong ones by chance, at two levels. A decoded record has some fields
 * overwritten through its field table, down into lists and nested records, while raw bytes are
 * cut, damaged or replaced. The choices come from one seeded generator, so adding, dropping or
 * reordering a draw changes the lies that follow for the same seed.
 */
#include "testing/servers/lies.h"

#include <cstring>
#include <limits>

namespace game {
namespace {

template <class Number>
void Store(void* at, Number value) {
  // Copies as many bytes as the value's type has, so the cast at the call decides how much of the
  // field is written.
  std::memcpy(at, &value, sizeof value);
}

}  // namespace

void Lies::MakeUp(BaseMetaStruct& answer) {
  if (OneIn(one_in)) MakeUp(RecordRef(answer));
}

void Lies::MakeUp(RecordRef record) {
  for (const Field& field : *record.table) {
    if (!OneIn(3)) continue;
    void* const at = field.in(record.at);
    field.list ? MakeUpList(field, at) : MakeUpValue(field, at);
  }
}

// A record of a derived class can't be made up: such lists only lose some.
void Lies::MakeUpList(const Field& field, void* list) {
  const bool may_grow = field.kind != FieldKind::POLY && field.kind != FieldKind::REF;
  const auto before = std::int32_t(field.list->span(list).count);
  // The upper bound is exclusive: a list of 3 polymorphic records keeps 0 to 3 of them, while a
  // list of plain values gets 0 to 4 whatever it had.
  const std::int32_t count = random.Range(0, may_grow ? 5 : before + 1);
  char* const items = field.list->resize(list, std::size_t(count));
  for (std::int32_t i = 0; i < count; ++i) MakeUpValue(field, items + std::size_t(i) * field.list->stride);
}

std::int64_t Lies::SomeNumber() {
  constexpr std::int64_t NUMBERS[] = {0, 0, 1, -1, INT32_MAX, INT32_MIN, UINT32_MAX, INT64_MAX, INT64_MIN};
  // Draws 0 to 8 pick from the table; 9 to 11, a quarter of them, give a number from 0 to 99.
  const std::int32_t choice = random.Range(0, 12);
  return choice < 9 ? NUMBERS[choice] : random.Range(0, 100);
}

void Lies::MakeUpValue(const Field& field, void* at) {
  const std::string texts[] = {"", "0", "nobody", "{}", "../..", std::string(2000, 'W'), "\xff\xfe"};
  // Narrowed below to the field's width: UINT32_MAX becomes -1 in an INT32, and -1 becomes 255 in
  // a UINT8.
  const std::int64_t number = SomeNumber();
  switch (field.kind) {
    case FieldKind::STRING: *static_cast<std::string*>(at) = texts[random.Range(0, 7)]; break;
    case FieldKind::BOOL: Store(at, OneIn(2)); break;
    case FieldKind::UINT8: Store(at, std::uint8_t(number)); break;
    case FieldKind::UINT16: Store(at, std::uint16_t(number)); break;
    case FieldKind::INT32:
    case FieldKind::UINT32: Store(at, std::int32_t(number)); break;
    case FieldKind::INT64:
    case FieldKind::UINT64: Store(at, number); break;
    case FieldKind::FLOAT32: Store(at, OneIn(4) ? std::numeric_limits<float>::quiet_NaN() : float(number)); break;
    case FieldKind::FLOAT64: Store(at, OneIn(4) ? std::numeric_limits<double>::infinity() : double(number)); break;
    case FieldKind::ENUM: {
      const auto& known = *field.enumeration;
      const bool is_known = known.count > 0 && !OneIn(4);
      Store(at, is_known ? known.items[random.Range(0, std::int32_t(known.count))].value : std::int32_t(number));
      break;
    }
    case FieldKind::RECORD: MakeUp(RecordRef(*field.record, at)); break;
    case FieldKind::POLY:
    case FieldKind::REF:
      // An empty holder stays empty; a held record keeps its class and only has fields altered.
      if (BaseMetaStruct* const held = static_cast<PolyRecord*>(at)->record()) MakeUp(RecordRef(*held));
  }
}

std::string Lies::Distort(std::string bytes) {
  // Noted before the choice to lie and then replaced in about one call of eight, so a repeat can
  // be several answers old.
  if (said_before.empty() || OneIn(8)) said_before = bytes;
  if (!OneIn(one_in)) return bytes;
  const auto somewhere = [&] { return std::size_t(random.Range(0, std::int32_t(bytes.size()))); };
  switch (random.Range(0, 6)) {
    case 0: return said_before;
    case 1: return "<html><body>502 Bad Gateway</body></html>";
    case 2: return "";
    case 3: return bytes.substr(0, somewhere());
    case 4: return bytes.substr(0, somewhere()) + std::string(std::size_t{5} << 20, '\xdd');
    default:
      for (int damages = random.Range(1, 6); damages > 0 && !bytes.empty(); --damages)
        bytes[somewhere()] = char(random.Range(0, 256));
      return bytes;
  }
}

}  // namespace game
