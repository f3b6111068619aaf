/*
 * Lets the player choose which owned decor of the battle pass stands in a placeholder. Open picks
 * a window by the number of decors and hands it the list and the placeholder; the base class then
 * asks for pieces and the stored id, and gives back the choice through Store. The placeholder may
 * vanish meanwhile, so its users check it.
 */
#include "battlepass/decor/ui_battle_pass_decor_selection.h"

#include <algorithm>

#include "records/battlepass/battle_pass.h"
#include "records/enum_names.h"
#include "ui/ui.h"

namespace game {
namespace {

constexpr const char* WINDOWS[]{"UIBattlePassDecorSingleSelection", "UIBattlePassDecorDoubleSelection",
                                "UIBattlePassDecorTripleSelection", "UIBattlePassDecorMultipleSelection"};

}  // namespace

void UIBattlePassDecorSelection::Register() {
  // The slots come out as 1, 2, 3 and 0, the 0 going to the window for multiple decors.
  for (std::size_t i = 0; i < 4; ++i)
    WindowClass::Register<UIBattlePassDecorSelection>(WINDOWS[i], {.max_slots = (i + 1) % 4});
}

void UIBattlePassDecorSelection::Open(const std::shared_ptr<OwnedBattlePassDecor>& owned,
                                      DecorPlaceholderBattlePass& placeholder, std::function<void()> on_done) {
  // The window opens later, so everything is captured by value, the placeholder as a Ref.
  const auto init = [=, place = Ref(&placeholder)](UIBattlePassDecorSelection& window) {
    window.placeholder = place;
    window.owned_decor = owned;
    if (on_done) window.AddCloseCb(on_done);
  };
  const char* name = WindowFor(owned->decor.size(), WINDOWS);
  UI::OpenAsync<UIBattlePassDecorSelection>(WindowClass::Named(name), {.init = init}).Forget();
}

std::vector<UIOwnedDecorSelection::Piece> UIBattlePassDecorSelection::GetPieces() const {
  // Sorts the shared list itself, which keeps the plates in one order at each opening.
  std::ranges::sort(owned_decor->decor, {}, &ProtoBattlePassDecor::strid);
  std::vector<Piece> pieces;
  for (const ProtoBattlePassDecor* decor : owned_decor->decor)
    pieces.push_back({decor->id, decor->showcase_icon, decor->prefab});
  return pieces;
}

std::uint32_t UIBattlePassDecorSelection::GetStored() const {
  const ProtoBattlePassDecor* decor = placeholder ? BattlePassDecorState::GetSelectedDecor(placeholder->slot) : nullptr;
  return decor ? decor->id : 0;
}

std::string UIBattlePassDecorSelection::GetSlotName() const {
  return placeholder ? std::string(ToEnumName<EnumBattlePassDecorSlot>(std::int32_t(placeholder->slot))) : "";
}

void UIBattlePassDecorSelection::Store(std::uint32_t id) {
  if (placeholder) BattlePassDecorState::SetSelectedDecor(placeholder->slot, id, true);
}

}  // namespace game
