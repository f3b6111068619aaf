/*
 * Turns layout data into field values and back, with a ReadValue and a WriteValue for each plain
 * kind of field. Reading checks the data, builds the result apart and assigns it last, so a misfit
 * can't leave a field half changed. Kinds made of several floats share ReadNumbers and NumberList.
 * The two functions at the end turn paths into objects and back, counted from the root of the
 * scope.
 */
#include "engine/scene/field_values.h"

#include <charconv>
#include <cmath>

#include "engine/drawing/sprite.h"

namespace engine {
namespace {

// ReadNumbers takes a single number for all; a list gives each, and may leave out the last ones where `fewest` allows
// it.
bool ReadNumbers(const Data& data, float* numbers, std::size_t fewest, std::size_t count) {
  // A plain number fills every place, even one that a shorter list may leave out: 2 read into a
  // Vec3 sets z to 2 as well.
  if (data.IsNumber()) {
    for (std::size_t i = 0; i < count; ++i) numbers[i] = static_cast<float>(data.Number());
    return true;
  }
  if (!data.IsList() || data.Items().size() < fewest || data.Items().size() > count) return false;
  // All items are checked before the first is stored, so [1, "a"] leaves the caller's defaults in
  // place.
  for (const Data& item : data.Items())
    if (!item.IsNumber()) return false;
  for (std::size_t i = 0; i < data.Items().size(); ++i) numbers[i] = static_cast<float>(data.Items()[i].Number());
  return true;
}

Data NumberList(std::initializer_list<float> numbers) {
  Data list = Data::List();
  for (float number : numbers) {
    // 3.0f is listed as the int 3, and 0.5f as a double. The bound keeps the cast within int;
    // infinity fails it and NaN fails the equality, so both go in as doubles.
    if (number == std::floor(number) && std::abs(number) < 1e9f)
      list.Add(static_cast<int>(number));
    else
      list.Add(static_cast<double>(number));
  }
  return list;
}

}  // namespace

bool ReadValue(const Data& data, const FieldScope&, bool& value) {
  if (!data.IsBool()) return false;
  value = data.Bool();
  return true;
}

bool ReadValue(const Data& data, const FieldScope&, int& value) {
  if (!data.IsNumber() || !data.IsWhole() || std::abs(data.Number()) > 2147483647.0) return false;
  value = static_cast<int>(data.Number());
  return true;
}

// ["UI", "m3"] sets bits 1 and 6 and gives 66. One unknown name refuses the whole list, while an
// empty list gives a mask of 0.
bool ReadValue(const Data& data, const FieldScope&, unsigned& value) {
  unsigned mask = 0;
  if (!data.IsList()) return false;
  for (const Data& name : data.Items()) {
    const int layer = name.IsText() ? RenderLayer(name.Text()) : -1;
    if (layer < 0) return false;
    mask |= 1u << layer;
  }
  value = mask;
  return true;
}

bool ReadValue(const Data& data, const FieldScope&, float& value) {
  if (!data.IsNumber()) return false;
  value = static_cast<float>(data.Number());
  return true;
}

bool ReadValue(const Data& data, const FieldScope&, std::string& value) {
  if (!data.IsText()) return false;
  value = data.Text();
  return true;
}

bool ReadValue(const Data& data, const FieldScope&, Vec2& value) {
  float n[2];
  if (!ReadNumbers(data, n, 2, 2)) return false;
  value = {n[0], n[1]};
  return true;
}

bool ReadValue(const Data& data, const FieldScope&, Vec3& value) {
  // z starts from the old value, so [1, 2] read over (5, 5, 9) gives (1, 2, 9).
  float n[3] = {0, 0, value.z};
  if (!ReadNumbers(data, n, 2, 3)) return false;
  value = {n[0], n[1], n[2]};
  return true;
}

// Colours are written "#rrggbb" or "#rrggbbaa", or as numbers of 0..1.
bool ReadValue(const Data& data, const FieldScope&, Color& value) {
  float n[4] = {0, 0, 0, 1};
  if (data.IsList() && ReadNumbers(data, n, 3, 4)) {
    value = {n[0], n[1], n[2], n[3]};
    return true;
  }
  const std::string& text = data.Text();
  if (!data.IsText() || (text.size() != 7 && text.size() != 9) || text[0] != '#') return false;
  unsigned bits = 0;
  const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
  // from_chars stops at the first character that isn't a hex digit, so "#12g456" ends early and is
  // refused.
  if (error != std::errc() || end != text.data() + text.size()) return false;
  // Six digits get a full alpha: "#336699" becomes 0x336699ff, whose red is 0x33, and 51 / 255 is
  // 0.2.
  if (text.size() == 7) bits = bits << 8 | 0xff;
  const auto part = [bits](int shift) { return static_cast<float>(bits >> shift & 0xff) / 255; };
  value = {part(24), part(16), part(8), part(0)};
  return true;
}

bool ReadValue(const Data& data, const FieldScope&, Insets& value) {
  float n[4];
  if (!ReadNumbers(data, n, 4, 4)) return false;
  value = {n[0], n[1], n[2], n[3]};
  return true;
}

bool ReadValue(const Data& data, const FieldScope&, Rect& value) {
  float n[4];
  if (!data.IsList() || !ReadNumbers(data, n, 4, 4)) return false;
  value = {n[0], n[1], n[2], n[3]};
  return true;
}

bool ReadValue(const Data& data, const FieldScope&, SortingLayer& value) {
  if (!data.IsText()) return false;
  const SortingLayer layer(data.Text());
  // The constructor turns an unknown name into "Default" without a word; comparing the names finds
  // that out, so "Mat" is refused.
  if (layer.Name() != data.Text()) return false;
  value = layer;
  return true;
}

bool ReadValue(const Data& data, const FieldScope&, Ref<Sprite>& value) {
  if (data.IsNone()) return value = nullptr, true;
  if (!data.IsText()) return false;
  value = &Sprite::Load(data.Text());
  return true;
}

bool ReadValue(const Data& data, const FieldScope&, Data& value) {
  value = data;
  return true;
}

Data WriteValue(const FieldScope&, bool value) {
  return value;
}
Data WriteValue(const FieldScope&, int value) {
  return value;
}
Data WriteValue(const FieldScope&, unsigned value) {
  Data names = Data::List();
  // The shift binds tighter than &, so this tests one bit. Bits without a name are left out: 0x202
  // has bits 1 and 9 and gives only "UI".
  for (int layer = 0; layer < 32; ++layer)
    if (value & 1u << layer && !RenderLayerName(layer).empty()) names.Add(RenderLayerName(layer));
  return names;
}
Data WriteValue(const FieldScope&, float value) {
  return NumberList({value}).Items()[0];
}
Data WriteValue(const FieldScope&, const std::string& value) {
  return value;
}
Data WriteValue(const FieldScope&, Vec2 value) {
  return NumberList({value.x, value.y});
}
Data WriteValue(const FieldScope&, Vec3 value) {
  return value.z == 0 ? NumberList({value.x, value.y}) : NumberList({value.x, value.y, value.z});
}
Data WriteValue(const FieldScope&, Color value) {
  const float parts[4] = {value.r, value.g, value.b, value.a};
  std::string text = "#";
  for (float part : parts) {
    const long step = std::lround(part * 255);
    // Two hex digits can't hold a part outside 0 to 1, so the whole colour is written as numbers
    // then. The test has to come before step is used as an index.
    if (part < 0 || part > 1) return NumberList({value.r, value.g, value.b, value.a});
    text += "0123456789abcdef"[step >> 4];
    text += "0123456789abcdef"[step & 15];
  }
  // The text has nine characters here, so a final "ff" is the alpha; ReadValue adds it again to
  // seven.
  if (text.ends_with("ff")) text.resize(7);
  return text;
}
Data WriteValue(const FieldScope&, Insets value) {
  return NumberList({value.left, value.bottom, value.right, value.top});
}
Data WriteValue(const FieldScope&, Rect value) {
  return NumberList({value.x, value.y, value.width, value.height});
}
Data WriteValue(const FieldScope&, SortingLayer value) {
  return value.Name();
}
Data WriteValue(const FieldScope&, const Ref<Sprite>& value) {
  return value ? Data(value->Path()) : Data();
}
Data WriteValue(const FieldScope&, const Data& value) {
  return value;
}

SceneObject* FindInScope(const FieldScope& scope, const Data& path) {
  if (!scope.root || !path.IsText()) return nullptr;
  return path.Text().empty() || path.Text() == "." ? scope.root : scope.root->Find(path.Text());
}

Data PathInScope(const FieldScope& scope, const SceneObject* object) {
  if (!object || !scope.root || !object->IsBelow(*scope.root)) return {};
  // With the root at "Canvas/Panel", the path "Canvas/Panel/Title" loses 12 + 1 characters, the
  // last one being the slash, and "Title" is left.
  return object == scope.root ? "." : object->Path().substr(scope.root->Path().size() + 1);
}

}  // namespace engine
