/*
 * Shows the keepsakes as an accordion whose sections are read from the shared collection each
 * time. OnCreated hands the accordion its callbacks, and Start adds up the finds and then allows
 * the hint about closed sections. When a section unfolds, its grid is given as many slots as there
 * are finds, and these are filled one by one. Slots are reused, so each filling has to set
 * everything that an earlier one may have changed.
 */
#include "world/story/windows/ui_story_items_collection.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "engine/canvas/layout_group.h"
#include "ui/lists/ui_accordion_widget.h"
#include "ui/ui_extensions.h"
#include "world/story/story_items_collection.h"

namespace game {
namespace {

const StoryItemsCollection& Keepsakes() {
  return *G::self->story_collection;
}

std::string LockedKeepsakeText() {
  return L::T("Этот предмет еще закрыт. Проходите игру, чтобы открыть его");
}

void FillKeepsake(Place slot, const std::string& name, const std::string& description, const std::string& icon,
                  SpriteFit fit) {
  slot["image/text_top"].Write(name);
  slot["image/text_bottom"].Write(description);
  slot["image/slot/icon"].Draw(icon, fit);
}

}  // namespace

// Takes the grid's own children as the first slots, once; later calls return at once because the
// list is no longer empty.
void SlotsHolder::EnsureTpl() {
  if (!slots.empty()) return;
  for (int i = 0; i < Owner().ChildCount(); ++i) slots.emplace_back(&Owner().Child(i));
}

// With 4 slots in the layout, a request for 6 adds two copies of the first, and a later one for 2
// hides the last four but keeps them. The grid needs at least one child to copy, or at(0) throws.
void SlotsHolder::RequestSlots(std::size_t amount) {
  EnsureTpl();
  while (slots.size() < amount) slots.emplace_back(&CloneTpl(*slots.at(0)));
  for (std::size_t i = 0; i < slots.size(); ++i) slots[i]->SetActive(i < amount);
}

void UIStoryItemsCollection::OnCreated() {
  auto& accordion = Part("ui_safe_area/scroll_view/viewport/accordion").As<UIAccordionWidget>();
  accordion.GetHeadersCount = [] { return Keepsakes().SectionsCount(); };
  accordion.GetInitialHeaderIndex = [] { return Keepsakes().GetMostRelevantSectionIndex(); };
  accordion.FillHeaderContent = FillBookHeader;
  accordion.FillSectionContent = [this](SceneObject& layout, int index) { FillItemsSection(layout, index); };
  accordion.CheckCanUnfoldSection = [this](SceneObject&, int index) { return CheckSectionAvailable(index); };
}

void UIStoryItemsCollection::Start() {
  SetupTabs("item_btn");
  std::int32_t unlocked_count = 0;
  for (std::int32_t i = 0; i < Keepsakes().ItemsCount(); ++i) unlocked_count += Keepsakes().GetItemAt(i).IsCollected();
  ShowCount(L::T("Найдено предметов"), unlocked_count, Keepsakes().ItemsCount());
  // Set last, so that sections which the accordion checks before this point are refused silently.
  show_locked_sction_ftext = true;
}

void UIStoryItemsCollection::FillBookHeader(Place header, int index, bool active) {
  const StoryItemsCollection::Section& section = Keepsakes().GetSectionAt(index);
  const Place spine = header["plate_anim/image"];
  spine["text_container/text"].Write(section.conf->name());
  // Despite its name, image_locked is shown on the open section. A section without finds is
  // covered by spine_locked, which has a text of its own and so gets the name too.
  spine["button/image_locked"].Show(active);
  spine["button/image"].Show(!active);
  spine["spine_locked"].Show(section.CountCollectedItems() == 0);
  spine["spine_locked/text_container/text"].Write(section.conf->name());
}

void UIStoryItemsCollection::FillItemsSection(Place layout, int index) {
  const StoryItemsCollection::Section& section = Keepsakes().GetSectionAt(index);
  const std::int32_t count = section.CountCollectedItems();
  auto& grid = AddComponentOnce<SlotsHolder>(layout["grid"]);
  grid.RequestSlots(std::size_t(count));
  // Five finds give (5 + 1) / 2 = 3 columns, so rows of three and two. One or two finds still get
  // two columns.
  layout["grid"].As<GridGroup>().columns = std::max(2, (count + 1) / 2);  // two rows fit the shelf, which scrolls
  for (std::int32_t i = 0; i < count; ++i) {
    SceneObject& place = *grid.slots[std::size_t(i)];
    // Written for each slot, as a slot enlarged for a single find would otherwise stay large when
    // more are found.
    place.transform.SetLocalScale(Vec3::One() * (count == 1 ? 1.6f : 1.0f));  // one alone has the shelf for itself
    const Place slot = Place(place)["plate_01_anim"];
    const CollectibleStoryItem& item = section.GetCollectedItemAt(i);
    if (item.IsCollected())
      FillCollected(slot, item);
    else
      FillLocked(slot);
  }
}

void UIStoryItemsCollection::FillCollected(Place slot, const CollectibleStoryItem& item) {
  // A press counts only while this window is on top, so an item is not inspected from beneath
  // another window. The item is held by reference and has to outlive the slot.
  slot.OnPress([this, &item] {
    if (UI::FindTopWindowWithTint() == this) item.Inspect();
  });
  const bool shrinks = item.icon_fit() == EnumStoryItemIconFit::FitDownsize;
  FillKeepsake(slot, item.name(), item.description(), item.icon(),
               shrinks ? SpriteFit::FitInto : SpriteFit::PreserveHeight);
}

void UIStoryItemsCollection::FillLocked(Place slot) {
  // The slot is copied into the lambda because the parameter is gone by the time of the press.
  slot.OnPress([slot] { InspectLocked(slot); });
  FillKeepsake(slot, "???", LockedKeepsakeText(), "icons/quest_icons/_common/what_is_it_icon",
               SpriteFit::PreserveHeight);
}

void UIStoryItemsCollection::InspectLocked(SceneObject& over) {
  UIExtensions::ShowInfoFText(over, LockedKeepsakeText(), true, 2000, 550);
}

// One find is enough to unfold a section; an empty one stays shut and, once Start has run, says
// why.
bool UIStoryItemsCollection::CheckSectionAvailable(int index) {
  if (Keepsakes().GetSectionAt(index).CountCollectedItems() > 0) return true;
  if (show_locked_sction_ftext) InspectLocked(Owner());
  return false;
}

}  // namespace game
