// UIAccordionWidget is a row or column of headers in a scroll view, with at most one section open between them.
//
// The window fills headers and sections through the callbacks, which it sets before the widget starts. Two slots take
// turns, so that one section can close while another opens.
#pragma once

#include <array>
#include <functional>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/canvas/scroll_view.h"

namespace game {

class UIAccordionWidget final : public Component {
 public:
  enum class Direction { Horizontal = 0, Vertical = 1 };

  static constexpr const char* NAME = "accordion";
  static void Fields(auto& field) {
    field("direction", &UIAccordionWidget::direction);
    field("headers", &UIAccordionWidget::headers);
    field("content", &UIAccordionWidget::content);
    field("duration", &UIAccordionWidget::duration);
    field("scroll_extra_duration", &UIAccordionWidget::scroll_extra_duration);
    field("collapsible", &UIAccordionWidget::collapsible);
  }

  void ActivateSection(int index);          // as a tap on its header does
  Vec2 GetHeaderPosition(int index) const;  // with all sections closed
  Vec2 GetHeaderOffset() const { return Forward(header_size); }
  Vec2 GetScrollToPos(const SceneObject& header) const;
  void ScrollTo(const SceneObject& header);

  void Start() override;
  void Rebind(const CloneMap& copy) override;

  Direction direction = Direction::Horizontal;
  std::vector<Ref<SceneObject>> headers;  // those of the layout are repeated in turn
  Ref<SceneObject> content;
  float duration = 0.5f;
  float scroll_extra_duration = 0.1f;
  bool collapsible = true;

  std::function<int()> GetHeadersCount;
  std::function<int()> GetInitialHeaderIndex;  // unset: the last
  std::function<void(SceneObject& header, int index, bool is_open)> FillHeaderContent;
  std::function<void(SceneObject& slot, int index)> FillSectionContent;
  std::function<bool(SceneObject& header, int index)> CheckCanUnfoldSection;

  int active_content_section = 0;  // beyond the headers: none
  bool is_in_transition = false;

 private:
  struct Section {
    Ref<RectTransform> slot;
    int index;
  };
  struct Vec2Lerp {
    Vec2 At(float share) const { return Lerp(from, to, share); }
    Vec2 from, to;
  };

  void PopulateHeaders();
  void SetupClickHandlers();
  void SelectInitialSection();
  bool CanUnfold(int index) const;
  void FillContentAt(RectTransform& slot, int index);
  void UnfoldSection(int index);
  void CollapseAllSections();

  Task<void> AnimateTransition(Section from, Section to);
  Task<void> AnimateSections(Section from, Section to, bool has_extra_scroll);
  Task<void> AnimateExtraScroll(int header);
  void EnableLayout(const Section& from, const Section& to, bool enable);
  void FitTo(Vec2 section_size);
  Vec2 PlaceOfHeader(int index, Vec2 section_size) const;

  int Count() const { return int(headers.size()); }
  RectTransform& Header(int index) const;
  RectTransform& CurrentSlot() const { return *content_impl[active_content_impl]; }
  RectTransform& InactiveSlot() const { return *content_impl[1 - active_content_impl]; }
  float Along(Vec2 value) const { return direction == Direction::Vertical ? value.y : value.x; }
  Vec2 WithAlong(Vec2 value, float along) const;
  Vec2 Forward(float distance) const;  // to the right, or downwards

  std::array<Ref<RectTransform>, 2> content_impl;
  std::size_t active_content_impl = 0;
  float header_size = 0;
  Ref<ScrollView> parent_scroll;
};
constexpr auto NamesOf(UIAccordionWidget::Direction) {
  return Names("horizontal", "vertical");
}

}  // namespace game
