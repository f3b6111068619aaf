#include "records/match3/levels.h"

#include <set>

#include "save/content_rules/rules.h"

namespace game {
namespace {

// NeedsNoRecord is true for a piece that the level draws later, for none, and for enumerations of other things, whose
// values are small.
bool NeedsNoRecord(const EnumItem& piece) {
  return std::uint32_t(piece.value) <= 0xFFFF || piece.name == "empty" || piece.name.starts_with("random");
}

void ListPieces(RecordView record, std::set<const EnumItem*>& pieces) {
  for (const Field& field : *record.table) {
    const char* value = static_cast<const char*>(field.in(record.at));
    const auto [first, count] = field.list ? field.list->span(value) : ListOps::Span{value, 1};
    for (std::size_t i = 0; i < count; ++i) {
      value = first + (field.list ? i * field.list->stride : 0);
      if (field.kind == FieldKind::RECORD) ListPieces({*field.record, value}, pieces);
      if (field.kind != FieldKind::ENUM) continue;
      const EnumItem* const piece = field.enumeration->find(*reinterpret_cast<const std::int32_t*>(value));
      if (piece && !NeedsNoRecord(*piece)) pieces.insert(piece);
    }
  }
}

}  // namespace

void CheckLevels(Configs& content, const Refuse& refuse) {
  content.Foreach<M3ConfLevel>([&](const M3ConfLevel& level) {
    std::set<const EnumItem*> pieces;
    for (const M3ConfLevelField& field : level.fields) ListPieces(field, pieces);
    for (const EnumItem* const piece : pieces)  // the level doesn't open without their records
      if (!content.Find<ConfBase>(std::uint32_t(piece->value)))
        refuse(level, "has no record for its piece " + std::string(piece->name));
  });
}

}  // namespace game
