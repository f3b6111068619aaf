#include "record_spelling.h"

#include "engine/error.h"
#include "records/registry.h"
#include "records/shared/shared.h"
#include "script/hashed_name.h"

namespace game {
namespace {

// "m3/rules:on_swap"
Json ScriptFunction(const std::string& name) {
  const std::size_t colon = name.find(':');
  if (colon == name.npos) throw Error("a script function is written as \"module:function\", not " + name);
  return {{"mod_id", HashedName::Hash(name.substr(0, colon))},
          {"fn", HashedName::Hash(name.substr(colon + 1))}};
}

bool IsInteger(FieldKind kind) {
  return kind != FieldKind::STRING && kind != FieldKind::BOOL && kind != FieldKind::FLOAT32 &&
         kind != FieldKind::FLOAT64;
}

}  // namespace

void RecordSpelling::Resolve(const RecordTable& table, Json& object) {
  if (!object.is_object()) return;  // the reader complains
  const RecordTable* type = &table;
  if (const auto name = object.find("class"); name != object.end() && name->is_string()) {
    type = findRecord(name->get<std::string>());
    if (!type) throw Error("no class " + name->get<std::string>());
  }
  for (auto& [key, value] : object.items()) {
    if (key == "class") continue;
    const Field* field = type->find(key);
    if (!field) throw Error(std::string(type->name) + " has no field " + key);
    try {
      if (!field->list)
        ResolveValue(*field, value);
      else if (value.is_array())
        for (Json& item : value) ResolveValue(*field, item);
    } catch (const Error& error) {
      throw Error(key + ": " + error.what());
    }
  }
}

void RecordSpelling::ResolveValue(const Field& field, Json& value) {
  if (field.record == &ConfVEXA::TABLE && value.is_string()) {
    value = ScriptFunction(value.get<std::string>());
  } else if (field.localised && value.is_string()) {
    texts.push_back(value.get<std::string>());
  } else if (field.record) {
    Resolve(*field.record, value);
  } else if (IsInteger(field.kind) && value.is_string() && value.get<std::string>().starts_with('@')) {
    const auto id = ids_.find(value.get<std::string>());
    if (id == ids_.end()) throw Error("no entry " + value.get<std::string>());
    value = id->second;
  }
}

}  // namespace game
