/*
 * Runs an accordion: a row or column of headers with at most one section open, between its header
 * and the next. Start makes the headers and two content slots and opens the first section. Later
 * clicks go through ActivateSection, which gives the slots their roles and starts
 * AnimateTransition, where one slot shrinks while the other grows. active_content_section holds
 * the open index, or Count() + 1 when none is open; it is changed before the animation, because
 * PlaceOfHeader computes the final places from it.
 */
#include "ui/lists/ui_accordion_widget.h"

#include <algorithm>

#include "engine/base/easing.h"
#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/layout_group.h"
#include "engine/scene/scene.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {

void UIAccordionWidget::Start() {
  parent_scroll = Owner().GetInParents<ScrollView>();
  // Read before PopulateHeaders, which may empty the list; the layout has to give at least one
  // header.
  header_size = Along(Header(0).SizeDelta());
  if (GetHeadersCount) PopulateHeaders();
  SetupClickHandlers();
  // Two slots are needed because the old section is still visible while the new one opens.
  content_impl = {&AsComponent<RectTransform>(*content), &AsComponent<RectTransform>(CloneTpl(*content))};
  InactiveSlot().Owner().SetActive(false);
  if (headers.empty()) return content->SetActive(false);
  SelectInitialSection();
}

// Fits the authored headers to the wanted count: surplus ones are hidden and dropped, missing ones
// are cloned in rotation. With 2 authored and 5 wanted, headers 2, 3 and 4 are copies of 0, 1 and
// 0.
void UIAccordionWidget::PopulateHeaders() {
  const auto wanted = static_cast<std::size_t>(std::max(GetHeadersCount(), 0));
  const std::size_t authored = headers.size();
  for (std::size_t i = wanted; i < authored; ++i) headers[i]->SetActive(false);
  headers.resize(wanted);
  for (std::size_t i = authored; i < wanted; ++i) headers[i] = &CloneTpl(*headers[i % authored]);
}

void UIAccordionWidget::SetupClickHandlers() {
  for (int i = 0; i < Count(); ++i) {
    Header(i).SetAnchoredPosition(GetHeaderPosition(i));
    Place(GetChild<Button>(Header(i).Owner()).Owner()).OnQuietPress([this, i] { ActivateSection(i); });
  }
}

void UIAccordionWidget::SelectInitialSection() {
  // Without a callback the last section opens first.
  const int index = GetInitialHeaderIndex ? GetInitialHeaderIndex() : Count() - 1;
  const bool opens = CanUnfold(index);
  if (opens) {
    FillContentAt(CurrentSlot(), index);
  } else {
    CurrentSlot().Owner().SetActive(false);
    active_content_section = Count() + 1;
  }
  // The slot has just been filled, so its layout must run before its size is read.
  Canvas::ForceUpdate();
  const Vec2 size = CurrentSlot().SizeDelta();
  FitTo(size);
  for (int i = 0; i < Count(); ++i) {
    if (FillHeaderContent) FillHeaderContent(Header(i).Owner(), i, i == active_content_section);
    Header(i).SetAnchoredPosition(PlaceOfHeader(i, size));
  }
  // ScrollTo works with world positions, which have to reflect the places just set.
  Canvas::ForceUpdate();
  ScrollTo(Header(index).Owner());
}

void UIAccordionWidget::ActivateSection(int index) {
  // Clicks during a transition are dropped, since both slots are in use until it ends.
  if (index < 0 || index >= Count() || is_in_transition) return;
  if (index == active_content_section) {
    if (collapsible) CollapseAllSections();
    return;
  }
  if (!CanUnfold(index)) return;
  // The open section's slot becomes the inactive one, which UnfoldSection then closes. With
  // nothing open there is no need to swap, and the hidden current slot is filled again.
  if (active_content_section < Count()) active_content_impl = 1 - active_content_impl;
  UnfoldSection(index);
}

bool UIAccordionWidget::CanUnfold(int index) const {
  return !CheckCanUnfoldSection || CheckCanUnfoldSection(Header(index).Owner(), index);
}

void UIAccordionWidget::FillContentAt(RectTransform& slot, int index) {
  // Headers up to the opened one are not shifted, so the place of the next header, without a
  // section, is where the content starts.
  slot.SetAnchoredPosition(GetHeaderPosition(index + 1));
  active_content_section = index;
  if (FillSectionContent) FillSectionContent(slot.Owner(), index);
}

void UIAccordionWidget::UnfoldSection(int index) {
  // Taken first, because FillContentAt overwrites active_content_section.
  const Section closing{&InactiveSlot(), active_content_section};
  FillContentAt(CurrentSlot(), index);
  CurrentSlot().Owner().SetActive(true);
  StartRoutine(AnimateTransition(closing, {&CurrentSlot(), index}));
}

void UIAccordionWidget::CollapseAllSections() {
  const Section closing{&CurrentSlot(), active_content_section};
  active_content_section = Count() + 1;
  StartRoutine(AnimateTransition(closing, {&InactiveSlot(), active_content_section}));
}

// A slot that has no fitter gets its size back for the next section.
Task<void> UIAccordionWidget::AnimateTransition(Section from, Section to) {
  is_in_transition = true;
  // Sizes must settle while the fitters still work; after that they are switched off, or they
  // would undo the animated sizes.
  Canvas::ForceUpdate();
  EnableLayout(from, to, false);
  const Vec2 open_size = from.slot->SizeDelta();
  // Holds when a section before the new one closes. The new header then moves towards the start,
  // and a second scroll brings it into place once the sections are done.
  const bool has_extra_scroll = parent_scroll && from.index < to.index && to.index < Count();
  co_await AnimateSections(from, to, has_extra_scroll);
  if (has_extra_scroll) co_await AnimateExtraScroll(to.index);
  EnableLayout(from, to, true);
  from.slot->Owner().SetActive(false);
  from.slot->SetSizeDelta(open_size);
  is_in_transition = false;
}

Task<void> UIAccordionWidget::AnimateSections(Section from, Section to, bool has_extra_scroll) {
  const Vec2 size = to.slot->SizeDelta();
  // The widget takes its final length at once; only the slots and headers move gradually.
  FitTo(size);
  const Vec2Lerp closing{from.slot->SizeDelta(), WithAlong(from.slot->SizeDelta(), 0)};
  const Vec2Lerp opening{WithAlong(size, 0), size};
  std::vector<Vec2Lerp> moves;
  for (int i = 0; i < Count(); ++i) {
    if (FillHeaderContent) FillHeaderContent(Header(i).Owner(), i, i == to.index);
    // With headers of 50 and sections of 200, going from section 0 to 2 moves header 1 from 250 to
    // 50 and header 2 from 300 to 100, while header 3 stays at 350.
    moves.push_back({Header(i).AnchoredPosition(), PlaceOfHeader(i, size)});
  }
  const bool scroll_follows = parent_scroll && to.index < Count();
  const Vec2 scrolled = scroll_follows ? parent_scroll->content->AnchoredPosition() : Vec2();
  const Vec2 normalized = scroll_follows ? parent_scroll->NormalizedPosition() : Vec2();

  for (float elapsed = 0;;) {
    // Capping the time makes the last pass use exactly the full duration, so everything lands on
    // its final place.
    elapsed = std::min(elapsed + Scenes::Get().clock.delta, duration);
    const float share = Ease(Easing::QuadraticEaseOut, elapsed, duration);
    from.slot->SetSizeDelta(closing.At(share));
    to.slot->SetSizeDelta(opening.At(share));
    for (int i = 0; i < Count(); ++i) Header(i).SetAnchoredPosition(moves[static_cast<std::size_t>(i)].At(share));
    // Each section stays attached behind its moving header; the index for none has no header to
    // follow.
    for (const Section& section : {from, to})
      if (section.index < Count())
        section.slot->SetAnchoredPosition(Header(section.index).AnchoredPosition() + GetHeaderOffset());
    // Until the extra scroll takes over, the normalized position only eases to a twentieth of its
    // value, such as from 0.8 to 0.04. Otherwise the goal is computed anew each frame, because the
    // header itself is moving.
    if (has_extra_scroll)
      parent_scroll->SetNormalizedPosition(Lerp(normalized, WithAlong(normalized, Along(normalized) * 0.05f), share));
    else if (scroll_follows)
      parent_scroll->content->SetAnchoredPosition(Lerp(scrolled, GetScrollToPos(Header(to.index).Owner()), share));
    co_await NextFrame{};
    if (elapsed >= duration) break;
  }
}

Task<void> UIAccordionWidget::AnimateExtraScroll(int header) {
  Canvas::ForceUpdate();
  const Vec2Lerp way{parent_scroll->content->AnchoredPosition(), GetScrollToPos(Header(header).Owner())};
  for (float elapsed = 0; elapsed < scroll_extra_duration;) {
    elapsed = std::min(elapsed + Scenes::Get().clock.delta, scroll_extra_duration);
    parent_scroll->content->SetAnchoredPosition(way.At(Ease(Easing::QuadraticEaseOut, elapsed, scroll_extra_duration)));
    co_await NextFrame{};
  }
  // Reached directly if scroll_extra_duration is 0, so the header is still scrolled to.
  parent_scroll->content->SetAnchoredPosition(way.to);
}

void UIAccordionWidget::EnableLayout(const Section& from, const Section& to, bool enable) {
  for (const Section& section : {from, to}) {
    if (auto* fitter = section.slot->Owner().Get<SizeFitter>()) fitter->SetEnabled(enable);
    if (auto* group = section.slot->Owner().Get<LayoutGroup>()) group->SetEnabled(enable);
  }
  // Inertia is off meanwhile, so that leftover speed does not add to the animated scroll.
  if (parent_scroll) parent_scroll->inertia = enable;
}

void UIAccordionWidget::FitTo(Vec2 section_size) {
  // Four headers of 50 and a section of 200 give 400; the other axis takes the section's size.
  const float length = Along(section_size) + header_size * static_cast<float>(Count());
  AsComponent<RectTransform>(Owner()).SetSizeDelta(WithAlong(section_size, length));
}

Vec2 UIAccordionWidget::PlaceOfHeader(int index, Vec2 section_size) const {
  // Only headers behind the open section shift. Count() + 1 is above every index, so with none
  // open nothing shifts.
  return GetHeaderPosition(index) + Forward(index > active_content_section ? Along(section_size) : 0);
}

Vec2 UIAccordionWidget::GetHeaderPosition(int index) const {
  // Header 0 is the origin of all places, so it must stay put; PlaceOfHeader gives it no shift for
  // any open section.
  return Header(0).AnchoredPosition() + GetHeaderOffset() * static_cast<float>(index);
}

Vec2 UIAccordionWidget::GetScrollToPos(const SceneObject& header) const {
  const Transform& view = parent_scroll->Placement();
  const RectTransform& scrolled = *parent_scroll->content;
  // The difference between content and header does not depend on how far the view is scrolled, so
  // this can be called while the content moves. A header 300 to the right of the content's origin
  // gives -300.
  const Vec3 way = view.PointToLocal(scrolled.Placement().Position()) - view.PointToLocal(header.transform.Position());
  return WithAlong(scrolled.AnchoredPosition(), Along(way.XY()));
}

void UIAccordionWidget::ScrollTo(const SceneObject& header) {
  if (parent_scroll) parent_scroll->content->SetAnchoredPosition(GetScrollToPos(header));
}

RectTransform& UIAccordionWidget::Header(int index) const {
  return AsComponent<RectTransform>(*headers.at(static_cast<std::size_t>(index)));
}

Vec2 UIAccordionWidget::WithAlong(Vec2 value, float along) const {
  return direction == Direction::Vertical ? Vec2{value.x, along} : Vec2{along, value.y};
}

Vec2 UIAccordionWidget::Forward(float distance) const {
  // Vertical lists grow downwards, where y is negative.
  return direction == Direction::Vertical ? Vec2{0, -distance} : Vec2{distance, 0};
}

// Makes a clone use its own headers and content instead of those it was copied from.
void UIAccordionWidget::Rebind(const CloneMap& copy) {
  for (auto& header : headers) header = copy(header);
  content = copy(content);
}

}  // namespace game
