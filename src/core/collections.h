// Small helpers for lists and maps, and draws from the shared source of chance.
#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "core/text/format.h"
#include "engine/base/engine_ns.h"
#include "engine/base/error.h"
#include "engine/base/random.h"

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

template <class List, class Other>
void AddRange(List& list, const Other& other) {
  list.insert(list.end(), other.begin(), other.end());
}
// AddListItem adds to the list that lies under the key; a missing key gets one.
template <class Map, class V>
void AddListItem(Map& lists, const typename Map::key_type& key, V&& value) {
  lists[key].push_back(std::forward<V>(value));
}

template <class T>
std::vector<T> ConcatArrays(const std::vector<std::vector<T>>& arrays) {
  std::vector<T> all;
  for (const auto& array : arrays) AddRange(all, array);
  return all;
}
template <class T>
std::vector<T> Concat(std::vector<T> x, const std::vector<T>& y) {
  AddRange(x, y);
  return x;
}

template <class T>
std::vector<T>& Swap(std::vector<T>& list, std::size_t index_a, std::size_t index_b) {
  std::swap(list.at(index_a), list.at(index_b));
  return list;
}

template <class T>
bool ContainsAnyOf(const std::vector<T>& list, const std::vector<T>& others) {
  return std::any_of(others.begin(), others.end(), [&](const T& other) { return Contains(list, other); });
}

template <class T>
T GetOr(const std::vector<T>& list, std::int32_t idx, T default_val) {
  return idx >= 0 && std::size_t(idx) < list.size() ? list[std::size_t(idx)] : default_val;
}
template <class Map>
typename Map::mapped_type GetOr(const Map& map, const typename Map::key_type& key,
                                typename Map::mapped_type default_val) {
  const auto found = map.find(key);
  return found == map.end() ? default_val : found->second;
}

// An empty list gives the type's plain value and draws nothing.
template <class List>
typename List::value_type RandomValue(const List& list) {
  if (list.empty()) return {};
  return list[std::size_t(Random::Shared().Range(0, std::int32_t(list.size())))];
}

// Shuffle makes one cycle through all places, so that every element moves. The same seed and count give the same
// arrangement, and the shared source of chance goes on as if nothing had been drawn. A negative seed takes the state as
// it is.
template <class T>
void Shuffle(std::vector<T>& list, std::int32_t seed) {
  auto& random = Random::Shared();
  const auto kept = random.state();
  if (seed >= 0) random.Seed(seed);
  for (auto i = std::int32_t(list.size()) - 1; i >= 1; --i)
    std::swap(list[std::size_t(random.Range(0, i))], list[std::size_t(i)]);
  random.set_state(kept);
}

template <class T>
std::vector<T> SelectRandom(std::vector<T> list, std::size_t amount, std::int32_t seed) {
  if (amount > list.size()) throw Error("can't select more than there are");
  Shuffle(list, seed);
  list.resize(amount);
  return list;
}

inline std::int32_t Max(const std::vector<std::int32_t>& values) {
  return values.empty() ? 0 : *std::max_element(values.begin(), values.end());
}

// Trace is for logs: the texts of all elements, or "<empty list>". What is empty by itself shows as "<null>".
template <class T>
std::string Trace(const std::vector<T>& list, std::string_view separator);

template <class T>
std::string TraceValue(const T& value) {
  if constexpr (requires { value.has_value(); })
    return value ? TraceValue(*value) : "<null>";
  else if constexpr (std::is_same_v<T, const char*>)
    return value ? value : "<null>";
  else if constexpr (std::is_constructible_v<FormatArg, const T&>)
    return Format("{0}", {value});
  else
    return Trace(value, ", ");
}

template <class T>
std::string Trace(const std::vector<T>& list, std::string_view separator) {
  if (list.empty()) return "<empty list>";
  std::string text;
  for (const T& item : list) {
    if (&item != &list.front()) text += separator;
    text += TraceValue(item);
  }
  return text;
}

// A map with lists is written "a=1, 2;b=3"; an empty one is an empty text.
template <class Map>
requires requires {
  typename Map::mapped_type;
}
std::string Trace(const Map& map, std::string_view kv_separator, std::string_view pair_separator) {
  std::string text;
  for (bool first = true; const auto& [key, value] : map) {
    if (!std::exchange(first, false)) text += pair_separator;
    text.append(TraceValue(key)).append(kv_separator).append(TraceValue(value));
  }
  return text;
}

}  // namespace game
