/*
 * Checks that records come back unchanged from being saved and loaded, and that the factories can
 * make the records that polymorphic fields may hold. The first test fills a record through its
 * field table, writes it, reads it into a new one and compares the two. The second needs no data:
 * it compares the registry's tables with the lists of the factories. Both walk the registered
 * tables, so a newly registered record is covered without a change here.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "records/analytics/report_ops.h"
#include "records/autogen_bundle.h"
#include "records/meta_data.h"
#include "records/registry.h"

namespace game {
namespace {

// Fill gives every field a value of its own, and every list two items. Records that hold themselves end somewhere.
void Fill(RecordRef record, int depth = 0);

// The numbers are chosen to show a value cut short: 5,000,000,000 does not fit in 32 bits, nor
// 100,000 in 16. The fractions .5 and .25 are exact in binary, so they can be compared for
// equality. A bool is flipped, so it differs from its default.
void FillValue(const Field& field, void* at, int seed, int depth) {
  switch (field.kind) {
    case FieldKind::STRING: *static_cast<std::string*>(at) = std::string(field.name) + std::to_string(seed); break;
    case FieldKind::BOOL: *static_cast<bool*>(at) = !*static_cast<bool*>(at); break;
    case FieldKind::UINT8: *static_cast<std::uint8_t*>(at) = std::uint8_t(seed); break;
    case FieldKind::UINT16: *static_cast<std::uint16_t*>(at) = std::uint16_t(seed); break;
    case FieldKind::FLOAT32: *static_cast<float*>(at) = float(seed) + 0.5f; break;
    case FieldKind::FLOAT64: *static_cast<double*>(at) = seed + 0.25; break;
    case FieldKind::INT64:
    case FieldKind::UINT64: *static_cast<std::uint64_t*>(at) = 5'000'000'000u + seed; break;
    case FieldKind::INT32:
    case FieldKind::UINT32:
    case FieldKind::ENUM: *static_cast<std::uint32_t*>(at) = 100'000u + seed; break;
    case FieldKind::RECORD: Fill({*field.record, at}, depth + 1); break;
    case FieldKind::POLY:
    case FieldKind::REF: {
      auto& held = *static_cast<PolyRecord*>(at);
      if (!held) held = PolyRecord(field.record->create());
      Fill(*held.record(), depth + 1);
    }
  }
}

void Fill(RecordRef record, int depth) {
  int seed = 1;
  for (const Field& field : *record.table) {
    void* at = field.in(record.at);
    if (!field.list) {
      FillValue(field, at, ++seed, depth);
    } else if (depth < 3) {
      char* items = field.list->resize(at, 2);
      for (int i = 0; i < 2; ++i) FillValue(field, items + i * field.list->stride, ++seed, depth + 1);
    }
  }
}

// An ASSERT leaves this function, so the tables after a failed one are not tried, but the test
// goes on to its next call.
void ExpectToSurvive(TableList<RecordTable> made, MetaFactory factory) {
  for (const RecordTable* table : made) {
    SCOPED_TRACE(table->name);
    const Poly<IMetaStruct> record = factory(table->class_id);
    ASSERT_TRUE(record);
    Fill(*record);
    std::string bytes;
    ASSERT_EQ(MetaData::Save(*record, bytes), MetaIoError::NONE);
    const Poly<IMetaStruct> read = factory(table->class_id);
    ASSERT_EQ(MetaData::Load(*read, factory, bytes), MetaIoError::NONE);
    EXPECT_TRUE(*record == *read);
    read->reset();
    EXPECT_TRUE(*read == *factory(table->class_id)) << "a reset record equals a new one";
  }
}

TEST(AllRecords, SurviveWritingAndReading) {
  ExpectToSurvive(RecordsMadeBy("game"), AutogenBundle::createById);
  ExpectToSurvive(RecordsMadeBy("statgen"), statgen::AutogenBundle::createById);
}

// A field that holds any record of a kind is read by the class id that stands in front.
TEST(AllRecords, AreMadeWhereAFieldMayHoldThem) {
  std::set<const RecordTable*> kinds;
  for (const RecordTable* table : AllRecords())
    for (const Field& field : table->AllFields())
      if (field.kind == FieldKind::POLY) kinds.insert(field.record);
  for (const RecordTable* table : AllRecords()) {
    const auto holds = [&](const RecordTable* kind) { return table->DerivesFrom(*kind); };
    // Tables without create cannot be made at all, and those that fit no polymorphic field are
    // never looked up this way.
    if (!table->create || std::ranges::none_of(kinds, holds)) continue;
    const auto makes = [&](const char* factory) {
      return FindById(RecordsMadeBy(factory), table->class_id) != nullptr;
    };
    EXPECT_TRUE(makes("game") || makes("statgen") || makes("vexa")) << table->name;
  }
}

}  // namespace
}  // namespace game
