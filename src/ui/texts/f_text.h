// FText is a number or word that pops up at a point, rises and fades. It is lent out of the pool and goes back by
// itself.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/canvas/label.h"
#include "engine/motion/tween.h"
#include "ui/windows/entity.h"

namespace game {

enum class EnumFTextStyle : std::int32_t { NONE = 0, HIT = 1, CRITICAL_HIT = 2 };

class FText final : public EntityRoot, public IReusable {
 public:
  static constexpr float APPEAR_TIME = 0.15f;
  static constexpr float DISAPPEAR_TIME = 0.55f;

  // Create throws for a style that the layout has no label for.
  static FText& Create(std::string text, Vec3 position, EnumFTextStyle style, float time_scale = 1);
  static std::string_view GetStyleName(EnumFTextStyle style);
  // Both Select functions show the style's label alone; the first finds it by its remembered place.
  static Label* SelectCachedChildLabel(SceneObject& root, EnumFTextStyle style);
  static Label* SelectChildLabel(SceneObject& root, EnumFTextStyle style);

  void Update() override;
  void OnRelease() override { OnReuse(); }
  void OnReuse() override;

 private:
  static void FillLabelCache(const SceneObject& root);
  void Float(float time_scale);
  void TweenAppear(float t) { Show(10 * t, 0.5f + 0.9f * t, 0.7f + 0.3f * t); }
  void TweenDisappear(float t) { Show(10 + 20 * t, 1, 1 - t * t); }
  void TweenComplete() { Entity::Release(this); }
  void Show(float height, float scale, float alpha);

  inline static std::vector<std::pair<EnumFTextStyle, int>> label_cache;  // which child shows which style

  Vec3 screen_pos;
  EnumFTextStyle style = EnumFTextStyle::NONE;
  Ref<Label> label;
  std::optional<TweenTimeline> flow;
};

}  // namespace game
