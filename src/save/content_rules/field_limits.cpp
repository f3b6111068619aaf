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

std::int64_t CountIn(const Field& field, const void* value);

// SizeOf is for a single value, and for an entry of a list.
std::int64_t SizeOf(const Field& field, const void* value) {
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
      const Field& first = *field.record->OwnFields().begin();
      return CountIn(first, first.in(value)) != 0;
    }
  }
  return 0;
}

std::int64_t CountIn(const Field& field, const void* value) {
  return field.list ? std::int64_t(field.list->span(value).count) : SizeOf(field, value);
}

class LimitsCheck {
 public:
  LimitsCheck(Configs& content, const Refuse& refuse) : content(content), refuse(refuse) {
    for (const FieldLimits& limits : AllLimits()) limits_[limits.record].push_back(limits);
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
      if (!field.record) continue;
      const std::string name = path + std::string(field.name);
      if (field.list && field.record == &ItemAmount::TABLE && field.name.find("reward") != field.name.npos)
        CheckRewards(name, *static_cast<const std::vector<ItemAmount>*>(field.in(record.at)));
      std::size_t index = 0;
      EachValue(field, field.in(record.at), [&](const void* value) {
        const std::string place = field.list ? Format("{0}[{1}].", {name, index++}) : name + ".";
        if (const auto held = HeldBy(field, value); held && !IsLeftOut(field, *held)) CheckRecord(place, *held);
      });
    }
  }

  // An amount of 0 makes a price free. As a reward it would be shown, and not given.
  void CheckRewards(const std::string& name, const std::vector<ItemAmount>& rewards) {
    if (std::ranges::count(rewards, 0, &ItemAmount::amount) != 0) refuse(*entry_, "gives 0 of an item in " + name);
  }

  // A price, a reward or a kind of event may be left out as a whole. An entry of a list may not.
  bool IsLeftOut(const Field& field, RecordView held) {
    if (field.list || field.kind != FieldKind::RECORD || !held.table->create) return false;
    auto& start = starts[held.table];
    if (!start) start.reset(held.table->create());
    return SameRecord(held, *start);
  }

  void CheckField(const std::string& path, RecordView record, const FieldLimits& limits) {
    const Field& field = *record.table->find(limits.field);
    const void* const value = field.in(record.at);
    const std::int64_t size = CountIn(field, value);
    const std::string name = path + std::string(limits.field);
    if (size < limits.least)
      refuse(*entry_,
             limits.least == 1 ? "needs " + name : Format("has {0} {1}, and needs {2}", {size, name, limits.least}));
    if (size > limits.most)
      refuse(*entry_, Format("has {0} {1}, and there is room for {2}", {size, name, limits.most}));
    if (limits.names) CheckNames(name, field, value, *limits.names);
    if (limits.distinct) CheckDistinct(name, ListKeys(field, value, *limits.distinct));
    if (limits.rising) CheckRising(name, ListKeys(field, value, *limits.rising));
  }

  struct Key {
    const Field* field;
    const void* at;
  };
  static std::vector<Key> ListKeys(const Field& list, const void* value, std::string_view name) {
    std::vector<Key> keys;
    const Field* const key = name.empty() ? &list : list.record->find(name);
    EachValue(list, value, [&](const void* entry) { keys.push_back({key, name.empty() ? entry : key->in(entry)}); });
    return keys;
  }

  // The game searches such a list, and would go by the first of two.
  void CheckDistinct(const std::string& list, const std::vector<Key>& keys) {
    std::map<std::string, int> met;
    for (const Key& key : keys)
      if (const std::string name = NameOf(key); ++met[name] == 2) refuse(*entry_, list + " has " + name + " twice");
  }

  void CheckRising(const std::string& list, const std::vector<Key>& keys) {
    for (std::size_t i = 1; i < keys.size(); ++i)
      if (SizeOf(*keys[i].field, keys[i].at) <= SizeOf(*keys[i - 1].field, keys[i - 1].at))
        refuse(*entry_, Format("{0} has {1} after {2}", {list, NameOf(keys[i]), NameOf(keys[i - 1])}));
  }

  std::string NameOf(const Key& key) const {
    if (key.field->kind == FieldKind::STRING) return *static_cast<const std::string*>(key.at);
    const std::int64_t number = SizeOf(*key.field, key.at);
    const EnumItem* const item = key.field->enumeration ? key.field->enumeration->find(std::int32_t(number)) : nullptr;
    if (item) return std::string(item->name);
    return key.field->kind == FieldKind::UINT32 ? NameIn(content)(std::uint32_t(number)) : std::to_string(number);
  }

  // Packing refuses ids without a record, but neither "@" paths nor a 0 in a list.
  void CheckNames(const std::string& name, const Field& field, const void* value, const RecordTable& wanted) {
    EachValue(field, value, [&](const void* at) {
      const auto* const path = field.kind == FieldKind::STRING ? static_cast<const std::string*>(at) : nullptr;
      const ConfBase* const named =
          path ? content.Find<ConfBase>(*path) : content.Find<ConfBase>(std::uint32_t(Read<std::uint32_t>(at)));
      const std::string found = named ? named->strid : path ? *path : "0";
      if (named ? !named->getTable().DerivesFrom(wanted) : field.list || (path && !path->empty()))
        refuse(*entry_, Format("names {0} in {1}, which is no {2}", {found, name, wanted.name}));
    });
  }

  Configs& content;
  const Refuse& refuse;
  std::map<const RecordTable*, std::vector<FieldLimits>> limits_;
  std::map<const RecordTable*, std::unique_ptr<BaseMetaStruct>> starts;  // each as it is before anything is written
  const ConfBase* entry_ = nullptr;
};

}  // namespace

std::optional<RecordView> HeldBy(const Field& field, const void* value) {
  if (field.kind == FieldKind::RECORD) return RecordView{*field.record, value};
  const bool is_owned = field.kind == FieldKind::REF || field.kind == FieldKind::POLY;
  const BaseMetaStruct* const record = is_owned ? static_cast<const PolyRecord*>(value)->record() : nullptr;
  return record ? std::optional(RecordView(*record)) : std::nullopt;
}

void CheckFieldLimits(Configs& content, const Refuse& refuse) {
  LimitsCheck check(content, refuse);
  content.Foreach<ConfBase>([&](const ConfBase& entry) { check.Check(entry); });
}

}  // namespace game
