/*
 * Walks a record's source JSON next to the table of its type and rewrites values in place. Resolve
 * goes over the keys of one object; ResolveValue turns a single value into ids or goes back into
 * Resolve for a nested record, so the two recurse together. Localised texts are copied to texts on
 * the way and stay in the JSON as written. The map of ids is held by reference and has to outlive
 * the object.
 */
#include "record_spelling.h"

#include "engine/base/error.h"
#include "records/registry.h"
#include "records/shared/shared.h"
#include "script/modules/hashed_name.h"

namespace game {
namespace {

// "m3/rules:on_swap"
Json ScriptFunction(const std::string& name) {
  const std::size_t colon = name.find(':');
  if (colon == name.npos) throw Error("a script function is written as \"module:function\", not " + name);
  return {{"mod_id", HashedName::Hash(name.substr(0, colon))}, {"fn", HashedName::Hash(name.substr(colon + 1))}};
}

// Decides where a leading @ is looked up as the name of an entry. In a string field it stays plain
// text.
bool IsInteger(FieldKind kind) {
  return kind != FieldKind::STRING && kind != FieldKind::BOOL && kind != FieldKind::FLOAT32 &&
         kind != FieldKind::FLOAT64;
}

// A localised text is a pair, _text and the list __text. Some have no accessor, so the mark of the field doesn't tell.
bool IsLocalised(const RecordTable& type, const std::string& field) {
  if (!field.starts_with('_')) return false;
  // For _text the first test finds __text; for __text the second one cuts an underscore off and
  // finds _text.
  return type.find('_' + field) || (field.starts_with("__") && type.find(field.substr(1)));
}

// What the dictionaries know the text by: the singular of a plural list, the format of any other.
Json SourceText(const Json& value) {
  if (!value.is_array() || value.empty()) return value;
  // ["#", "apple", "apples"] gives "apple", while ["a", "b"] gives "a".
  const bool is_plural = (value.size() == 3 || value.size() == 4) && value[0] == "#";
  return value[is_plural ? 1 : 0];
}

}  // namespace

void RecordSpelling::Resolve(const RecordTable& table, Json& object) {
  if (!object.is_object()) return;  // the reader complains
  const RecordTable* type = &table;
  if (const auto name = object.find("class"); name != object.end() && name->is_string()) {
    // The named class replaces the table of the field, so its own fields are the ones allowed.
    type = FindRecord(name->get<std::string>());
    if (!type) throw Error("no class " + name->get<std::string>());
  }
  for (auto& [key, value] : object.items()) {
    if (key == "class") continue;
    const Field* field = type->find(key);
    if (!field) throw Error(std::string(type->name) + " has no field " + key);
    if (IsLocalised(*type, key)) {
      if (const Json text = SourceText(value); text.is_string() && text != "") texts.push_back(text.get<std::string>());
      continue;
    }
    // Each level puts its key in front, so a nested error reads like a path: "steps: target: no
    // entry @x". A list field whose value is no array is left as it is.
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
  } else if (field.record) {
    Resolve(*field.record, value);
  } else if (IsInteger(field.kind) && value.is_string() && value.get<std::string>().starts_with('@')) {
    const auto id = ids.find(value.get<std::string>());
    if (id == ids.end()) throw Error("no entry " + value.get<std::string>());
    value = id->second;
  }
}

}  // namespace game
