// Small helpers for lists and maps, and draws from the shared source of chance.
#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/error.h"
#include "engine/random.h"

namespace game {

template <class T>
bool Contains(const std::vector<T>& list, const T& item) {
  return std::find(list.begin(), list.end(), item) != list.end();
}

template <class T>
bool AddUnique(std::vector<T>& list, const T& item) {
  if (Contains(list, item)) return false;
  list.push_back(item);
  return true;
}
template <class T>
void AddUnique(std::vector<T>& destination, const std::vector<T>& source) {
  for (const T& item : source) AddUnique(destination, item);
}

template <class T>
bool ContainsAnyOf(const std::vector<T>& list, const std::vector<T>& others) {
  return std::any_of(others.begin(), others.end(), [&](const T& other) { return Contains(list, other); });
}

template <class T>
T GetOr(const std::vector<T>& list, std::int32_t idx, T default_val) {
  return idx >= 0 && static_cast<std::size_t>(idx) < list.size() ? list[static_cast<std::size_t>(idx)] : default_val;
}
template <class Map>
typename Map::mapped_type GetOr(const Map& map, const typename Map::key_type& key, typename Map::mapped_type default_val) {
  const auto found = map.find(key);
  return found == map.end() ? default_val : found->second;
}

// An empty list gives the type's plain value and draws nothing.
template <class List>
typename List::value_type RandomValue(const List& list) {
  if (list.empty()) return {};
  return list[static_cast<std::size_t>(engine::Random::Shared().Range(0, static_cast<std::int32_t>(list.size())))];
}

// One cycle through all places, so that every element moves. The same seed and count give the same arrangement, and the
// shared source of chance goes on as if nothing had been drawn. A negative seed takes the state as it is.
template <class T>
void Shuffle(std::vector<T>& list, std::int32_t seed) {
  auto& random = engine::Random::Shared();
  const auto kept = random.state();
  if (seed >= 0) random.Seed(seed);
  for (auto i = static_cast<std::int32_t>(list.size()) - 1; i >= 1; --i)
    std::swap(list[static_cast<std::size_t>(random.Range(0, i))], list[static_cast<std::size_t>(i)]);
  random.set_state(kept);
}

template <class T>
std::vector<T> SelectRandom(std::vector<T> list, std::size_t amount, std::int32_t seed) {
  if (amount > list.size()) throw engine::Error("can't select more than there are");
  Shuffle(list, seed);
  list.resize(amount);
  return list;
}

inline std::int32_t Max(const std::vector<std::int32_t>& values) {
  return values.empty() ? 0 : *std::max_element(values.begin(), values.end());
}

// For logs: the texts of all elements, or "<empty list>".
template <class T, class ToText>
std::string Trace(const std::vector<T>& list, std::string_view separator, ToText to_text) {
  if (list.empty()) return "<empty list>";
  std::string text;
  for (const T& item : list) {
    if (&item != &list.front()) text += separator;
    text += to_text(item);
  }
  return text;
}

}  // namespace game
