#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "core/text/format.h"
#include "records/registry.h"
#include "records/shared/rewards.h"
#include "records/shared/shared.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

template <class Number>
std::int64_t Read(const void* value) {
  return std::int64_t(*static_cast<const Number*>(value));
}

bool MayGive(const ConfReward& node) {
  const auto may = [](const ConfReward& child) { return child.p != 0 && MayGive(child); };
  const bool gives = node.proto_id != 0 && node.amount > 0;
  return node.times != 0 && (gives || std::ranges::any_of(node.all, may) || std::ranges::any_of(node.one_of, may));
}

std::int64_t SizeOf(const Field& field, const void* value) {
  if (field.list) return std::int64_t(field.list->span(value).count);
  switch (field.kind) {
    case FieldKind::STRING: return std::int64_t(static_cast<const std::string*>(value)->size());
    case FieldKind::BOOL:
    case FieldKind::UINT8: return Read<std::uint8_t>(value);
    case FieldKind::UINT16: return Read<std::uint16_t>(value);
    case FieldKind::INT32:
    case FieldKind::ENUM: return Read<std::int32_t>(value);
    case FieldKind::UINT32: return Read<std::uint32_t>(value);
    case FieldKind::INT64:
    case FieldKind::UINT64: return Read<std::int64_t>(value);
    case FieldKind::FLOAT32:
      return std::int64_t(std::ceil(*static_cast<const float*>(value)));  // half a second is some
    case FieldKind::FLOAT64: return std::int64_t(std::ceil(*static_cast<const double*>(value)));
    case FieldKind::POLY:
    case FieldKind::REF: return static_cast<const PolyRecord*>(value)->record() != nullptr;
    case FieldKind::RECORD: {  // begins with what it is about: an item, a layout, a function
      if (field.record == &ConfReward::TABLE) return MayGive(*static_cast<const ConfReward*>(value));
      const Field& first = *field.record->ownFields().begin();
      return SizeOf(first, first.in(value)) != 0;
    }
  }
  return 0;
}

class LimitsCheck {
 public:
  LimitsCheck(Configs& content, const Refuse& refuse) : content_(content), refuse_(refuse) {
    for (const FieldLimits& limits : allLimits()) limits_[limits.record].push_back(limits);
  }

  void Check(const ConfBase& entry) {
    entry_ = &entry;
    CheckRecord("", entry);
  }

 private:
  void CheckRecord(const std::string& path, RecordView record) {
    for (const RecordTable* type = record.table; type; type = type->base)
      if (const auto own = limits_.find(type); own != limits_.end())
        for (const FieldLimits& limits : own->second) CheckField(path, record, limits);
    for (const Field& field : *record.table) {
      const void* const value = field.in(record.at);
      const auto [first, count] =
          field.list ? field.list->span(value) : ListOps::Span{static_cast<const char*>(value), 1};
      if (field.list && field.record == &ItemAmount::TABLE && field.name.find("reward") != field.name.npos)
        CheckRewards(path + std::string(field.name), *static_cast<const std::vector<ItemAmount>*>(value));
      for (std::size_t i = 0; i < count; ++i) {
        if (const auto held = HeldBy(field, first + (field.list ? i * field.list->stride : 0));
            held && !IsLeftOut(field, *held))
          CheckRecord(path + std::string(field.name) + (field.list ? Format("[{0}].", {i}) : "."), *held);
      }
    }
  }

  // An amount of 0 makes a price free. As a reward it would be shown, and not given.
  void CheckRewards(const std::string& name, const std::vector<ItemAmount>& rewards) {
    if (std::ranges::count(rewards, 0, &ItemAmount::amount) != 0) refuse_(*entry_, "gives 0 of an item in " + name);
  }

  static std::optional<RecordView> HeldBy(const Field& field, const void* value) {
    if (field.kind == FieldKind::RECORD) return RecordView{*field.record, value};
    const bool is_owned = field.kind == FieldKind::REF || field.kind == FieldKind::POLY;
    const BaseMetaStruct* const record = is_owned ? static_cast<const PolyRecord*>(value)->record() : nullptr;
    return record ? std::optional(RecordView(*record)) : std::nullopt;
  }

  // A price, a reward or a kind of event may be left out as a whole. An entry of a list may not.
  bool IsLeftOut(const Field& field, RecordView held) {
    if (field.list || field.kind != FieldKind::RECORD || !held.table->create) return false;
    auto& start = starts_[held.table];
    if (!start) start.reset(held.table->create());
    return sameRecord(held, *start);
  }

  void CheckField(const std::string& path, RecordView record, const FieldLimits& limits) {
    const Field& field = *record.table->find(limits.field);
    const std::int64_t size = SizeOf(field, field.in(record.at));
    const std::string name = path + std::string(limits.field);
    if (size < limits.least)
      refuse_(*entry_,
              limits.least == 1 ? "needs " + name : Format("has {0} {1}, and needs {2}", {size, name, limits.least}));
    if (size > limits.most)
      refuse_(*entry_, Format("has {0} {1}, and there is room for {2}", {size, name, limits.most}));
    if (limits.names) CheckNames(name, field, field.in(record.at), *limits.names);
  }

  // Packing refuses ids without a record, but neither "@" paths nor a 0 in a list.
  void CheckNames(const std::string& name, const Field& field, const void* value, const RecordTable& wanted) {
    const auto [first, count] =
        field.list ? field.list->span(value) : ListOps::Span{static_cast<const char*>(value), 1};
    for (std::size_t i = 0; i < count; ++i) {
      const char* const at = first + (field.list ? i * field.list->stride : 0);
      const auto* const path = field.kind == FieldKind::STRING ? reinterpret_cast<const std::string*>(at) : nullptr;
      const ConfBase* const named =
          path ? content_.Find<ConfBase>(*path) : content_.Find<ConfBase>(std::uint32_t(Read<std::uint32_t>(at)));
      const std::string found = named ? named->strid : path ? *path : "0";
      if (named ? !named->getTable().derivesFrom(wanted) : field.list || (path && !path->empty()))
        refuse_(*entry_, Format("names {0} in {1}, which is no {2}", {found, name, wanted.name}));
    }
  }

  Configs& content_;
  const Refuse& refuse_;
  std::map<const RecordTable*, std::vector<FieldLimits>> limits_;
  std::map<const RecordTable*, std::unique_ptr<BaseMetaStruct>> starts_;  // each as it is before anything is written
  const ConfBase* entry_ = nullptr;
};

}  // namespace

void CheckFieldLimits(Configs& content, const Refuse& refuse) {
  LimitsCheck check(content, refuse);
  content.Foreach<ConfBase>([&](const ConfBase& entry) { check.Check(entry); });
}

}  // namespace game
