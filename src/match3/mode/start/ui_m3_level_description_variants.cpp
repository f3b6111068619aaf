#include "match3/mode/start/ui_m3_level_description_variants.h"

#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "match3/flow/level_sequence.h"
#include "match3/session/game_session.h"
#include "progression/inventory/limits.h"
#include "shop/offers.h"
#include "ui/ui_extensions.h"

namespace game {

void UIM3LevelDescriptionHard::OnInit() {
  ChildText("pivot/text_hard", L::T("сложный"));
}

void UIM3LevelDescriptionVeryHard::OnInit() {
  ChildText("pivot/text_super_hard", L::T("очень сложный"));
  SetupDoubleStarsIcon();
}

void UIM3LevelDescriptionVeryHard::SetupDoubleStarsIcon() {
  SceneObject* icon = FindChild("pivot/green_btn_anchor/green_btn/image/stars_icon");
  if (!icon) return;
  std::int32_t multiplier = 2;
  SpecialOffer* offer = G::self->special_offers->ActiveOfferFromGroup(EnumSpecialOfferGroup::Starfall);
  if (dynamic_cast<SpecialOfferStarfall*>(offer) && offer->IsRunning()) {
    multiplier = 4;
    const LimitId pause(EnumLimit::special_offer_day_pause, std::uint32_t(EnumSpecialOfferGroup::Starfall));
    if (G::self->limits->IncIfNotMax(pause, G::GetTimeStamp())) offer->OnHUDIconClick(true);
  }
  icon->SetActive(level_sequence->economics.OffersStarReward());
  UIExtensions::ChildText(*icon, "text", Format("x{0}", {multiplier}));
}

void UIM3LevelDescriptionBonus::OnInit() {
  ChildText("pivot/title/text", L::T("Бонусный Уровень"));
  ChildText("pivot/text_select_boosters", L::T("Собери как можно больше монет за ограниченное количество ходов!"));
  for (const char* part : {"boosters_horizontal_panel", "goals_horizontal_panel_sheep", "help_btn"})
    GetChild(std::string("pivot/") + part).SetActive(false);
  goals->SetActive(false);
}

}  // namespace game
