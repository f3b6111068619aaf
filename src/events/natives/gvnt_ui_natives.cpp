// Each of these opens a window of the event that runs, and does nothing where none does.
#include <algorithm>

#include "common/g.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/natives/gvnt_natives.h"
#include "events/ui/gvnt_helper.h"
#include "records/events/rewards.h"
#include "records/progression/dress_dummies.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

using Dresses = std::vector<const ProtoDress*>;

// The newest running event for which `show` answers true. A lesson waits for the windows of its own event, though a
// newer one may run.
void ShowCurrent(const std::function<bool(GvntBase&)>& show) {
  // Reversing the list puts the newest event first.
  std::vector<GvntBase*> events(G::self->gvnt_hub->available.rbegin(), G::self->gvnt_hub->available.rend());
  // Events that are being taught move to the front, and both groups keep their newest-first order.
  // With A, B, C from oldest to newest and A being taught, the order C, B, A becomes A, C, B.
  std::ranges::stable_partition(events, [](const GvntBase* gvnt) { return GvntExtensions::IsBeingTaught(*gvnt); });
  // The first event whose `show` answers true ends the search. An answer of false hands the turn
  // to the next event, so a callback must return false only if it has opened nothing.
  for (GvntBase* const gvnt : events)
    if (gvnt->IsAllowed() && GvntExtensions::IsActive(*gvnt) && show(*gvnt)) return;
}

// ListOffered returns all items of this class that the event's shop offers.
template <class Proto>
std::vector<const Proto*> ListOffered(const GvntBase& gvnt) {
  // The pointers lead into the configs' own records and are not copies. An event that doesn't
  // decorate the mansion has no shop to walk here and gives an empty list.
  std::vector<const Proto*> found;
  const auto* const house = dynamic_cast<const IGvntDecorateMansion*>(&gvnt);
  if (!house) return found;
  Configs& configs = *gvnt.hub.configs;
  const auto add = [&](std::int32_t, std::uint32_t id, std::uint32_t, std::int64_t) {
    // The cast gives null for an item of another class, which is then left out.
    if (const auto* const proto = dynamic_cast<const Proto*>(&configs.Get<ProtoItem>(id))) found.push_back(proto);
    return true;
  };
  GvntExtensions::ForeachAllItems(configs.Get<ConfGvntDecorShop>(house->GetShopId()), configs, add, 0, {&Proto::TABLE});
  return found;
}

// False tells ShowCurrent to try another event. Script_UIShowCurrentGvnt ignores the answer, since
// it opens the main window in either case.
bool GoToPlace(GvntBase& gvnt) {
  auto* const place = dynamic_cast<IGvntWithLocation*>(&gvnt);
  if (!place) return false;
  gvnt.ui_actions.Location(GvntLocationMode::Idle);
  place->SetUIGvntMode();
  return true;
}

// An event with a place of its own opens there: its window leads back to that place, not to the house.
void Script_UIShowCurrentGvnt(bool tutorial_mode) {
  ShowCurrent([&](GvntBase& gvnt) {
    if (G::self->idle_mode->IsUIModeDefault()) GoToPlace(gvnt);
    gvnt.ui_actions.Main(tutorial_mode);
    return true;
  });
}

// The flag is accepted from scripts but has no effect. Events without a place answer false, so an
// older event that has one may be opened instead.
void Script_UIShowCurrentGvntLocation(bool /*tutorial_mode*/) {
  ShowCurrent(GoToPlace);
}

// The place is asked for first, so an event that has both a place and a shop gets the preview of
// its place, where `continue_mode` plays no part. Without a place, the shop's final decor must be
// a festive one, or the search goes on.
bool ShowFullPreview(GvntBase& gvnt, bool continue_mode) {
  if (dynamic_cast<const IGvntWithLocation*>(&gvnt)) {
    gvnt.ui_actions.LocationPreview([&gvnt] { gvnt.ui_actions.LocationHud(false); });
    return true;
  }
  const auto* const house = dynamic_cast<const IGvntDecorateMansion*>(&gvnt);
  if (!house) return false;
  Configs& configs = *gvnt.hub.configs;
  const std::uint32_t final_id = configs.Get<ConfGvntDecorShop>(house->GetShopId()).final_decor_id;
  const auto* const final_decor = configs.Find<ProtoFestiveDecor>(final_id);
  if (!final_decor) return false;
  // `continue_mode` is captured by value because this runs after the function has returned. In
  // that mode the HUD is not brought back here.
  const auto on_close = [continue_mode] {
    if (!continue_mode) UIIdleHudBase::Show();
  };
  gvnt.ui_actions.FullDecorPreview(ListOffered<ProtoFestiveDecor>(gvnt), final_decor, on_close, continue_mode);
  return true;
}

void Script_UIShowCurrentGvntDecorFullPreview(bool continue_mode) {
  ShowCurrent([&](GvntBase& gvnt) { return ShowFullPreview(gvnt, continue_mode); });
}

// The event is looked up by its type and not through ShowCurrent, so IsActive is not asked here
// and lessons change nothing.
void Script_UIShowGvntFinalDecorPreview(EnumGvntType gvnt_type) {
  if (const GvntBase* const gvnt = G::self->gvnt_hub->FindAllowed(gvnt_type)) gvnt->ui_actions.FinalDecorPreview({});
}

// Each dummy's id leads to its record, that to a festive dress, and that to the variant made for
// previews. The result keeps the order of the dummies.
Dresses ListDummiesDresses(const GvntBase& gvnt) {
  Dresses dresses;
  const auto* const dressed = dynamic_cast<const IGvntWithDressDummies*>(&gvnt);
  if (!dressed) return dresses;
  Configs& configs = *gvnt.hub.configs;
  for (const std::uint32_t dummy : dressed->GetDummies()) {
    const auto& dress = configs.Get<ProtoDressFestive>(configs.Get<ConfClothesDummy>(dummy).dress);
    dresses.push_back(&UIGvntHelper::GetPreviewVariant(dress, configs));
  }
  return dresses;
}

Dresses ListShopDresses(const GvntBase& gvnt) {
  const auto offered = ListOffered<ProtoDressFestive>(gvnt);
  return {offered.begin(), offered.end()};
}

// Dresses from dummies come before those from the shop, which is asked only if there are none. If
// both lists are empty, the next event gets its turn.
void Script_UIShowCurrentGvntDressPreview() {
  ShowCurrent([](GvntBase& gvnt) {
    Dresses dresses = ListDummiesDresses(gvnt);
    if (dresses.empty()) dresses = ListShopDresses(gvnt);
    if (dresses.empty()) return false;
    gvnt.ui_actions.DressPreview(std::move(dresses), [] {});
    return true;
  });
}

void Script_UIShowGvntCheckpoints(EnumGvntType gvnt_type) {
  if (const GvntBase* const gvnt = G::self->gvnt_hub->FindAllowed(gvnt_type)) gvnt->ui_actions.Checkpoints();
}

}  // namespace

// The list is built at the first call and kept, so the returned reference stays valid.
const NativeList& GvntUINatives() {
  static const NativeList natives{
      Fn("UIShowCurrentGvnt", Script_UIShowCurrentGvnt, {"tutorial_mode"}, false),
      Fn("UIShowCurrentGvntLocation", Script_UIShowCurrentGvntLocation, {"tutorial_mode"}, false),
      Fn("UIShowCurrentGvntDecorFullPreview", Script_UIShowCurrentGvntDecorFullPreview, {"continue_mode"}, false),
      Fn("UIShowGvntFinalDecorPreview", Script_UIShowGvntFinalDecorPreview, {"gvnt_type"}),
      Fn("UIShowCurrentGvntDressPreview", Script_UIShowCurrentGvntDressPreview),
      Fn("UIShowGvntCheckpoints", Script_UIShowGvntCheckpoints, {"gvnt_type"}),
  };
  return natives;
}

}  // namespace game
