/*
 * Reads and writes a curve: two fixed names are understood on reading, and otherwise its keys pass
 * as a list of number lists through the vector versions of ReadValue and WriteValue.
 */
#include "engine/scene/curve_field.h"

namespace engine {

bool ReadValue(const Data& data, const FieldScope& scope, Curve& value) {
  if (data.Text() == "linear" || data.Text() == "ease_in_out") {
    value = data.Text() == "linear" ? Curve::Linear() : Curve::EaseInOut();
    return true;
  }
  std::vector<std::vector<float>> keys;
  if (!ReadValue(data, scope, keys)) return false;
  Curve curve;
  for (std::vector<float>& key : keys) {
    if (key.size() != 2 && key.size() != 4) return false;
    // Slopes that are left out become 0: [0.5, 1] turns into 0.5, 1, 0, 0.
    key.resize(4);
    curve.Add({key[0], key[1], key[2], key[3]});
  }
  value = std::move(curve);
  return true;
}

Data WriteValue(const FieldScope& scope, const Curve& value) {
  std::vector<std::vector<float>> keys;
  for (const CurveKey& key : value.Keys()) keys.push_back({key.time, key.value, key.slope_in, key.slope_out});
  return WriteValue(scope, keys);
}

}  // namespace engine
