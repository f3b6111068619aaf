/*
 * Materials are read from content files and shared: Find loads each file once, and Read fills the
 * new material through its setters. Colours and vectors are kept by name, but "_Color" has a field
 * of its own, tint_, so that Tint can return it without a lookup.
 */
#include "engine/drawing/material.h"

#include <exception>

#include "engine/base/data.h"
#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/scene/field_values.h"

namespace engine {
namespace {

void Read(Material& material, const Data& data) {
  for (const auto& [name, value] : data.Members()) {
    Color color;
    Vec3 vector;
    // Other names count as known, so they raise no error here. Below, text that reads as a colour
    // and lists that read as a vector are kept; all else is passed over silently.
    const bool is_known = name == "blend"   ? ReadValue(value, {}, material.blend)
                          : name == "queue" ? ReadValue(value, {}, material.render_queue)
                                            : true;
    if (!is_known)
      ReportOnce(LogKind::Error, "Material " + material.name + " has an odd " + name);
    else if (value.IsText() && ReadValue(value, {}, color))
      material.SetColor(name, color);
    else if (value.IsList() && ReadValue(value, {}, vector))
      material.SetVector(name, vector);
  }
}

}  // namespace

// The key is the file that FindContent gives, so different paths to one file share a material,
// named after the first path asked for.
std::shared_ptr<Material> Material::Find(const std::string& path) {
  static std::map<std::string, std::shared_ptr<Material>> materials;
  const std::string file = FindContent("materials", path);
  if (const auto known = materials.find(file); known != materials.end()) return known->second;
  const auto text = ReadContent(file, 1 << 20);
  std::shared_ptr<Material> material;
  if (text) {
    material = std::make_shared<Material>(path);
    try {
      Read(*material, Data::Parse(*text));
    } catch (const std::exception& error) {
      // A broken file still gives a material, with whatever was read before the error and defaults
      // for the rest.
      ReportOnce(LogKind::Error, "Material " + file + " is broken: " + error.what());
    }
  }
  // An absent file is remembered as null and not looked for again.
  return materials[file] = material;
}

// An unknown name gives a default Color; Has tells whether it was set.
Color Material::GetColor(std::string_view property) const {
  if (property == "_Color") return tint_;
  const auto found = colors_.find(property);
  return found == colors_.end() ? Color{} : found->second;
}

void Material::SetColor(std::string_view property, Color color) {
  if (property == "_Color")
    tint_ = color;
  else
    colors_.insert_or_assign(std::string(property), color);
}

Vec3 Material::GetVector(std::string_view property) const {
  const auto found = vectors_.find(property);
  return found == vectors_.end() ? Vec3{} : found->second;
}

void Material::SetVector(std::string_view property, Vec3 vector) {
  vectors_.insert_or_assign(std::string(property), vector);
}

// "_Color" is always there, as every material has a tint.
bool Material::Has(std::string_view property) const {
  return property == "_Color" || colors_.contains(property) || vectors_.contains(property);
}

}  // namespace engine
