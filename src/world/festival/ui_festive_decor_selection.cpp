/*
 * Opens the window where the player picks one of the festive pieces owned for a slot, and answers
 * what the base class asks about them. Open hands the owned list and the place to the window
 * before it starts. GetPieces sorts that list and turns it into pieces, while GetStored and Store
 * read and write the choice in FestiveDecorState by slot. The list is shared with the caller, who
 * therefore sees the sorted order too.
 */
#include "world/festival/ui_festive_decor_selection.h"

#include <algorithm>
#include <map>
#include <utility>

#include "common/g.h"
#include "events/gvnt_shop_walks.h"
#include "records/enum_names.h"
#include "records/progression/items.h"
#include "ui/ui.h"
#include "world/festival/festive_decor_state.h"

namespace game {
namespace {

constexpr const char* FESTIVE_WINDOWS[]{"UIFestiveDecorSingleSelection", "UIFestiveDecorDoubleSelection",
                                        "UIFestiveDecorTripleSelection", "UIFestiveDecorMultipleSelection"};

}  // namespace

void UIFestiveDecorSelection::Open(const std::shared_ptr<OwnedFestiveDecor>& owned, DecorPlaceholderFestive& place,
                                   std::function<void()> on_done) {
  // Captured by value, since the window opens asynchronously and init may run after Open has
  // returned.
  const auto init = [owned, place = Ref<DecorPlaceholderFestive>(&place)](UIFestiveDecorSelection& window) {
    window.placeholder = place;
    window.owned_decor = owned;
  };
  const char* name = WindowFor(owned->decor.size(), FESTIVE_WINDOWS);
  UI::OpenAsync<UIFestiveDecorSelection>(WindowClass::Named(name), {.init = init, .and_then = std::move(on_done)})
      .Forget();
}

// SortByNovelty sorts by event and place in its shop, the latest first; what no shop has comes last.
void UIFestiveDecorSelection::SortByNovelty() const {
  // The keys are worked out once per piece, so that the sort does not search the shops at each
  // comparison.
  std::map<const ProtoFestiveDecor*, std::pair<EnumGvntType, std::int32_t>> novelty;
  for (const ProtoFestiveDecor* const decor : owned_decor->decor) {
    std::int32_t index = -1;
    const ConfGvntDecorShop* const shop = GvntExtensions::FindShop(*decor, *G::self->conf, index);
    novelty[decor] = shop && shop->gvnt_type != EnumGvntType::None ? std::pair(shop->gvnt_type, index)
                                                                   : std::pair(EnumGvntType::None, 0);
  }
  // Pairs compare by event first and by index second: of two pieces from one event, index 7 comes
  // before index 2. Pieces outside the shops share the key (None, 0) and keep their order, as the
  // sort is stable.
  std::ranges::stable_sort(owned_decor->decor, std::greater(),
                           [&](const ProtoFestiveDecor* decor) { return novelty.at(decor); });
}

std::vector<UIOwnedDecorSelection::Piece> UIFestiveDecorSelection::GetPieces() const {
  SortByNovelty();
  std::vector<Piece> pieces;
  for (const ProtoFestiveDecor* decor : owned_decor->decor)
    pieces.push_back({decor->id, decor->showcase_icon, decor->prefab});
  return pieces;
}

std::uint32_t UIFestiveDecorSelection::GetStored() const {
  // Without a stored choice the default among the owned pieces counts as chosen; 0 means that
  // there is neither.
  const ProtoFestiveDecor* decor = FestiveDecorState::GetSelectedDecor(owned_decor->slot);
  if (!decor) decor = FestiveDecorState::GetDefaultDecor(owned_decor->decor);
  return decor ? decor->id : 0;
}

std::string UIFestiveDecorSelection::GetSlotName() const {
  return std::string(ToEnumName<EnumFestiveDecorSlot>(std::int32_t(owned_decor->slot)));
}

void UIFestiveDecorSelection::Store(std::uint32_t id) {
  FestiveDecorState::SetSelectedDecor(owned_decor->slot, id, true);
}

}  // namespace game
