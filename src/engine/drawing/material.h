// Material is how a renderer's picture is coloured and mixed with what lies below it. Renderers may share
// one.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/math.h"
#include "engine/scene/fields.h"
#include "engine/scene/object.h"

namespace engine {

enum class Blend { Normal, Add };
constexpr auto NamesOf(Blend) {
  return Names("normal", "add");
}

class Material final : public Object {
 public:
  explicit Material(std::string name, Blend blend = Blend::Normal) : name(std::move(name)), blend(blend) {}

  // `Find` takes a path below content/materials/ and gives the same material to all who ask. An absent one is none.
  static std::shared_ptr<Material> Find(const std::string& path);

  // "_Color" tints what is drawn with the material; other names are kept for whoever reads them.
  Color GetColor(std::string_view property = "_Color") const;
  void SetColor(std::string_view property, Color color);
  Vec3 GetVector(std::string_view property) const;
  void SetVector(std::string_view property, Vec3 vector);
  bool Has(std::string_view property) const;

  const Color& Tint() const { return tint_; }

  std::string name;
  Blend blend = Blend::Normal;
  int render_queue = 3000;  // above or below 3000: over or under all else of the same order

 private:
  Color tint_;
  std::map<std::string, Color, std::less<>> colors_;
  std::map<std::string, Vec3, std::less<>> vectors_;
};

}  // namespace engine
