#include "engine/content/layout_values.h"

#include <algorithm>

#include "engine/base/error.h"

namespace engine {
namespace {

constexpr std::string_view NAME_BEGINS = "${";

bool NamesValue(const std::string& text) {
  return text.find(NAME_BEGINS) != text.npos;
}

}  // namespace

bool LayoutValues::AreNamedIn(const Data& data) {
  const auto names = [](const auto& member) { return NamesValue(member.first) || AreNamedIn(member.second); };
  return NamesValue(data.Text()) || std::ranges::any_of(data.Items(), AreNamedIn) ||
         std::ranges::any_of(data.Members(), names);
}

void LayoutValues::Set(const Data& values) {
  for (const auto& [name, data] : values.Members())
    if (Value& value = values_[name]; !value.is_own) value = {data, true};
}

void LayoutValues::SetDefaults(const Data& values) {
  for (const auto& [name, data] : values.Members()) values_.try_emplace(name, Value{data});
}

LayoutValues LayoutValues::ForChild() const {
  LayoutValues inherited = *this;
  for (auto& [name, value] : inherited.values_) value.is_own = false;
  return inherited;
}

Data LayoutValues::PutInto(const Data& data) const {
  if (data.IsText()) return PutIntoText(data.Text());
  if (!data.IsList() && !data.IsRecord()) return data;
  Data filled = data.IsList() ? Data::List() : Data::Record();
  for (const Data& item : data.Items()) filled.Add(PutInto(item));
  for (const auto& [name, member] : data.Members()) filled.Put(PutIntoText(name).Text(), PutInto(member));
  return filled;
}

const Data& LayoutValues::Get(const std::string& name) const {
  const auto found = values_.find(name);
  if (found == values_.end()) throw Error("there is no value \"" + name + "\"");
  return found->second.data;
}

Data LayoutValues::PutIntoText(std::string text) const {
  for (std::size_t at = text.find(NAME_BEGINS); at != text.npos; at = text.find(NAME_BEGINS, at)) {
    const std::size_t name = at + NAME_BEGINS.size(), end = text.find('}', name);
    if (end == text.npos) break;
    const Data& value = Get(text.substr(name, end - name));
    if (at == 0 && end + 1 == text.size()) return value;
    text.replace(at, end + 1 - at, value.Text());
    at += value.Text().size();
  }
  return text;
}

}  // namespace engine
