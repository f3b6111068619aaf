/*
 * Shows the rewards of an event before they are won, as dressed characters on pivots in the layout
 * or as a picture of the final decor. Each SafeStart fills its texts and buttons, and the dress
 * windows build their characters through ShowDress, which keeps them until OnClose.
 */
#include "events/dresses/ui_dress_preview.h"

#include "common/g.h"
#include "common/l.h"
#include "events/gvnt_capabilities.h"
#include "events/gvnt_hub.h"
#include "events/ui/gvnt_helper.h"
#include "events/windows/gvnt_windows.h"
#include "records/events/rewards.h"
#include "records/progression/items.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/place.h"
#include "ui/widgets/continue_button.h"
#include "ui/widgets/numbered_places.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

constexpr const char* TOP = "ui_safe_area/top_panel_anchor/top_panel_anim";

}  // namespace

void UIDressPreview::ShowDress(SceneObject& pivot, const ProtoDress& dress, bool with_default_skin) {
  auto character = std::make_unique<AnimatedDressedCharacter>(pivot, *this, dress, *base_gvnt->hub.configs,
                                                              *G::self->equipment_manager);
  character->SetupCharacterAvatar(with_default_skin ? character->GetDefaultSkinId(dress.character) : 0);
  // The window owns the character from here on; without this it would be destroyed at the end of
  // the method.
  dress_previews.push_back(std::move(character));
}

void UIDressPreview::OnClose() {
  // The characters go first, before the base class closes the window they were built on.
  dress_previews.clear();
  G::self->idle_mode->OpenIdleHud();
  UIGvntBase::OnClose();
}

bool UIDressPreview::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIGvntDressWithAvatarPreview::SafeStart() {
  Part(TOP)["backwards_btn"].OnPress([this] { CloseSelf(); });
  const Place panel = Part("ui_safe_area/right_panel_anchor/right_panel_anim");
  panel["text_title"].Write(L::T("Соберите 26 декораций и получите"));
  panel["portrait/text_portrait"].Write(L::T("Уникальный аватар"));
  Part("ui_safe_area/playground/text_dress").Write(L::T("Особенный наряд"));
  // Both the pivot and a first dress are needed, as front() on an empty list is undefined.
  if (const Place pivot = FindPart("texture_render/pivot"); pivot && !dresses.empty())
    ShowDress(pivot, *dresses.front(), true);
}

void UIGvntDressesPreview::SafeStart() {
  const ConfGvntTexts& texts = base_gvnt->texts;
  // Layouts may lack some of these labels, so a missing one is skipped.
  const auto set_text = [this](const char* path, const std::string& text) {
    if (const Place label = FindPart(path)) label.Write(text);
  };
  // An event without a title for this preview shows its general title.
  set_text("ui_safe_area/top_panel_anchor/top_panel_anim/text_title",
           texts.dress_preview_title().empty() ? texts.title() : texts.dress_preview_title());
  set_text("ui_safe_area/bottom_panel_anchor/bottom_panel_anim/text_down", texts.dress_preview_text());
  if (const Place time = FindPart("ui_safe_area/bottom_panel_anchor/bottom_panel_anim/time_counter/text"))
    GvntWindows::ShowTimeLeft(time, *base_gvnt);
  Part(TOP)["backwards_btn"].OnPress([this] { CloseSelf(); });
  // The loop below runs over the places found, not the dresses, so a layout with 3 places shows
  // the first 3 of 5 dresses.
  const std::vector<SceneObject*> places = FillRow(Owner(), {"texture_render_{0:00}"}, dresses.size());
  for (std::size_t i = 0; i < places.size(); ++i)
    if (const Place pivot = places[i]->Find("pivot"))
      ShowDress(pivot, UIGvntHelper::GetPreviewVariant(*dresses[i], *base_gvnt->hub.configs), false);
  GvntWindows::TakeTheMiddle(*this, dresses.size());
}

void UIGvntFinalDecorPreview::SafeStart() {
  Part("title").Write(base_gvnt->texts.final_decor_preview_title());
  // Each lookup depends on the one before: an event that decorates no mansion, an unknown shop or
  // an unknown final piece all end in null, and the picture stays as the layout has it.
  const auto* const house = dynamic_cast<const IGvntDecorateMansion*>(base_gvnt);
  Configs& configs = *base_gvnt->hub.configs;
  const auto* const shop = house ? configs.Find<ConfGvntDecorShop>(house->GetShopId()) : nullptr;
  if (const auto* const decor = shop ? configs.Find<ProtoFestiveDecor>(shop->final_decor_id) : nullptr)
    Part("picture/decor").Draw(decor->icon, SpriteFit::FitInto);
  MakeContinueButton(Part("continue_btn_anchor/continue_btn_anim/continue_btn"), [this] { CloseSelf(); });
}

}  // namespace game
