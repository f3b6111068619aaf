/*
 * One window class serves several layouts, and a Row tells it where each layout keeps its parts.
 * RegisterStarterTwo ties each window name to a prefab and a Row; Fill then reads the paths from
 * row, lays out as many plates as there are packs, and has FillPack fill them in reverse order. A
 * press on a plate's button goes through BuyPack, which reports under the same name as the opening
 * did before it starts the purchase.
 */
#include "shop/offers/windows/packs/ui_starter_two.h"

#include "common/l.h"
#include "core/text/format.h"
#include "core/text/text.h"
#include "shop/offers/kinds/pack_sale.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/widgets/numbered_places.h"

namespace game {

namespace {

constexpr const char* REWARDS[] = {"plate/pivot/panel_01_anchor/panel_01_pivot/panel_01",
                                   "plate/pivot/pivot_02_anchor/pivot_01/panel_02_anchor/panel_02",
                                   "plate/pivot/pivot_02_anchor/pivot_01/panel_03_anchor/panel_03",
                                   "plate/pivot/pivot_02_anchor/pivot_01/panel_04_anchor/panel_03",
                                   "plate/pivot/pivot_03_anchor/pivot_02/panel_04_anchor/panel_04",
                                   "plate/pivot/pivot_03_anchor/pivot_02/panel_05_anchor/panel_05",
                                   "plate/pivot/pivot_03_anchor/pivot_02/panel_06_anchor/panel_05",
                                   "plate/pivot/pivot_04_anchor/pivot_02/panel_04_anchor/panel_04"};

}  // namespace

void UIStarterTwoBase::Fill() {
  const auto& conf = OfferAs<SpecialOfferTwoPackSale>().sale_conf();
  ReportOpening(GetAnalyticsUIName());
  MakeCloseButton(row->close_btn);
  Part(row->title).Write(conf.title());
  // The subtitle may be absent from a layout, while the title is taken as present.
  if (const Place sub_title = FindPart(row->sub_title)) sub_title.Write(conf.sub_title());
  SetupAvatar(row->avatar);
  // The timer and the plates are looked up below this root, so their paths in a Row don't start
  // from the window, unlike those of the titles, the avatar and the close button.
  const Place root = row->root.empty() ? Place(Owner()) : Part(row->root);
  SetupTimer(root[row->timer], L::T("Осталось времени: {0}"));

  // The row is laid out before any plate is filled, because FillPack looks up plates and marks by
  // number and some of them may be copies made here.
  FillRow(root["plate_group_start"], {"plate_0{0}_anchor", "bonus_mark_0{0}"}, packs.size());
  // With three packs, packs[0] goes to plate 3 and packs[2] to plate 1.
  for (std::size_t i = 0; i < packs.size(); ++i) FillPack(root, packs[i], packs.size() - i);
}

// The last one stands first.
void UIStarterTwoBase::FillPack(Place root, const OfferPtr& pack, std::size_t number) {
  const Place plate = root[Format("plate_group_start/plate_0{0}_anchor/plate_anim", {number})];
  Place mark;  // on the plate; a copy has that of the plate which it was made from
  // A copied plate keeps the mark name of its source, so the search goes down from its own number.
  // If plate 3 was copied from plate 2, bonus_mark_03 isn't found on it and bonus_mark_02 is. When
  // the plate has no mark at all, the one beside the plates is used.
  for (std::size_t i = number; i > 0 && !mark; --i) mark = plate.Find(Format("bonus_mark_0{0}", {i}));
  ShowDiscount(mark ? mark : root[Format("plate_group_start/bonus_mark_0{0}", {number})], *pack);
  const PlateParts parts = row->is_flat ? PlateParts{FLAT_PLATE_REWARDS, "btn", "text_bottom"}
                                        : PlateParts{REWARDS, "plate/btn", "plate/text_bottom"};
  // The pack is captured by value, so the button holds its own OfferPtr.
  FillPlate(plate, pack, parts, [this, pack] { BuyPack(pack); });
}

void UIStarterTwoBase::BuyPack(const OfferPtr& pack) {
  ReportButton(GetAnalyticsUIName() + "." + pack->GetSKUShortName());
  Buy(pack);
}

std::string UIStarterTwoBase::GetAnalyticsUIName() const {
  // The name comes from the first source that isn't empty: the Row, the offer's own setting, or
  // the offer's id with "so_" in front.
  if (!row->report.empty()) return row->report;
  const std::string& own = special_offer->conf->analytics_ui_name;
  return own.empty() ? "so_" + BuildAnalyticsSOName(special_offer->conf->strid) : own;
}

std::string UIStarterTwoBase::BuildAnalyticsSOName(std::string strid) {
  // The parts are removed wherever they occur, not just at the ends. Those that hold a slash can
  // match only while the slashes are still there, so the slashes that remain are turned into
  // underscores last: "@marketing/offer/summer/sale/dolphin" becomes "summer/sale", then
  // "summer_sale".
  for (const char* part : {"@", "marketing/", "offer/", "gvnt/", "/dolphin", "/minnow", "/uncategorized_starter_pack",
                           "/whale_super_whale"})
    strid = ReplaceAll(strid, part, "");
  return ReplaceAll(strid, "/", "_");
}

void RegisterStarterTwo() {
  const std::string top = "ui_safe_area/top_panel_anchor/top_panel_anim/";
  const std::string themed_avatar = "character_texture_render/texture_render/pivot";
  const std::string steps = "action_special_3steps_anchor/action_special_3steps_anim";
  const auto add = [](const char* name, std::string_view layout, UIStarterTwoBase::Row row) {
    WindowClass::Register<UIStarterTwoBase>(name, std::move(row), {.prefab = layout});
  };
  add("UIStarterTwo", "ui/_offer/offer_for_defaulters",
      {.title = top + "title/title_text",
       .sub_title = top + "title/text",
       .root = "object_anchor/object_anim",
       .report = "so_starter_two"});
  add("UIGvntOfferSaleV1", "ui/event/easter23/easter23_offer",
      {.title = top + "title/text_title",
       .sub_title = top + "title/text",
       .root = "action_anchor/action_anim",
       .avatar = themed_avatar});
  add("UIGvntOfferSaleV2", "ui/_offer/fashion21_offer_nonpayer",
      {.title = top + "title/title_text", .sub_title = top + "title/text", .root = steps});
  add("UIGvntOfferSaleV3", "ui/_offer/birthday_rire_sale",
      {.title = top + "title/text_title", .sub_title = top + "title/text", .root = steps});
  add("UIGvntOfferSaleV4", "ui/_offer/christmas21_sale",
      {.title = "pivot_anim/title/text", .sub_title = "pivot_anim/text", .root = steps, .avatar = themed_avatar});
  add("UIGvntOfferSaleV5", "ui/_offer/black_friday_23",
      {.title = top + "title_pink_txt",
       .sub_title = top + "top_text",
       .root = "",
       .avatar = themed_avatar,
       .timer = "bottom_message",
       .close_btn = top + "close_btn_container/close_btn",
       .is_flat = true});
}

}  // namespace game
