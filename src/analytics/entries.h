// Small maps that keep their entries in the order in which the keys first came, as reports list them.
#pragma once

#include <utility>
#include <vector>

namespace game {

template <class Key, class Value>
class Entries {
 public:
  using Entry = std::pair<Key, Value>;

  Entries() = default;
  Entries(std::initializer_list<Entry> entries) : entries(entries) {}

  // Made at the end when the key is new.
  template <class Like>
  Value& operator[](const Like& key) {
    for (Entry& entry : entries)
      if (entry.first == key) return entry.second;
    return entries.emplace_back(Key(key), Value()).second;
  }

  auto begin() const { return entries.begin(); }
  auto end() const { return entries.end(); }
  std::size_t size() const { return entries.size(); }
  bool empty() const { return entries.empty(); }
  void clear() { entries.clear(); }

 private:
  std::vector<Entry> entries;
};

}  // namespace game
