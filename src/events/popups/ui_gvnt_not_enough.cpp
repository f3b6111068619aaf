/*
 * Tells the player what is missing and sends them to where it can be earned. The garden and
 * currency windows share one layout, which Show fills from a Looks; the quest board's window has
 * its own parts. Before leading on, the first two clear away an open decor purchase, and the play
 * buttons end in PlayOrConfirmEnding.
 */
#include "events/popups/ui_gvnt_not_enough.h"

#include "common/l.h"
#include "events/boards/board_helpers.h"
#include "events/decor/ui_festive_decor_placement.h"
#include "events/garden/ui_gvnt_growing_plants.h"
#include "events/gvnt_hub.h"
#include "ui/ui.h"
#include "ui/windows/ui_idle_hud_base.h"

namespace game {
namespace {

constexpr const char* PLATE = "plate_anchor/plate_anim/";

// Looks carries what differs between the windows that share the layout.
struct Looks {
  std::string title, text, caption;
  std::function<void()> action;
  // Both may be false, and then neither pair of pictures appears.
  bool shows_seeds, shows_flowers;
};

void Show(UIWindowBase& window, Looks looks) {
  const std::string plate = PLATE;
  window.Part(plate + "title/text_container_01/text").Write(std::move(looks.title));
  window.Part(plate + "text").Write(std::move(looks.text));
  const std::string button = plate + "green_btn_anchor/green_btn";
  window.Part(button)["image/text"].Write(std::move(looks.caption));
  window.Part(button).OnPress(std::move(looks.action));
  window.Part(plate + "close_btn").OnPress([&window] { window.CloseSelf(); });
  // Both pairs are set on each call, so the one not wanted is hidden whatever the layout starts
  // with.
  for (const char* part : {"seeds_background_image", "seeds_illustration"})
    window.Part(plate + part).Show(looks.shows_seeds);
  for (const char* part : {"flowers_background_image", "flowers_illustration"})
    window.Part(plate + part).Show(looks.shows_flowers);
}

// Does nothing if no purchase window is open. DontReturnToShop has to precede CloseSelf, or the
// closing wouldn't know of it.
void CloseDecorPurchase() {
  auto* const purchase = UI::Find<UIFestiveDecorBuy>();
  if (!purchase) return;
  purchase->DontReturnToShop();
  purchase->CloseSelf();
}

}  // namespace

void UIGvntGrowingPlantsNotEnough::SafeStart() {
  const ConfGvntTexts& texts = base_gvnt->texts;
  // Seeds is 0, which is also the default of mode, so a caller that sets nothing gets this
  // version.
  if (mode == Seeds)
    return Show(*this, {L::T("Недостаточно семян!"), L::T("Проходите уровни, чтобы получать семена!"), L::T("Играть"),
                        [this] { OnPlay(); }, true, false});
  const bool is_plants = mode == Plants;
  // Mode 1 offers planting and shows the flowers. Other values get an Ok button that just closes,
  // without pictures.
  Show(*this, {texts.not_enough_resources_title(), texts.not_enough_resources_description(),
               is_plants ? L::T("Посадить") : L::T("Ok"), [this, is_plants] { is_plants ? OnPlant() : CloseSelf(); },
               false, is_plants});
}

void UIGvntGrowingPlantsNotEnough::OnPlay() {
  CloseSelf();
  // The garden may not be open, as shops use this window too.
  if (auto* const garden = UI::Find<UIGvntGrowingPlants>()) garden->CloseSelf();
  CloseDecorPurchase();
  GvntBoard::PlayOrConfirmEnding(*base_gvnt);
}

void UIGvntGrowingPlantsNotEnough::OnPlant() {
  CloseSelf();
  CloseDecorPurchase();
  // The event is looked up afresh by its type, so the one opened need not be base_gvnt. If none is
  // available, the windows are merely closed.
  if (const GvntBase* event = base_gvnt->hub.FindAvailable(base_gvnt->info.type)) event->ui_actions.Main();
}

bool UIGvntGrowingPlantsNotEnough::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIGvntNotEnoughCurrency::SafeStart() {
  // The handler is copied into the button and runs later, so it captures the window and not locals
  // of SafeStart.
  const auto play = [this] {
    CloseSelf();
    CloseDecorPurchase();
    GvntBoard::PlayOrConfirmEnding(*base_gvnt);
  };
  const ConfGvntTexts& texts = base_gvnt->texts;
  Show(*this, {texts.not_enough_resources_title(), texts.not_enough_resources_description(), L::T("Играть"), play, true,
               false});
}

bool UIGvntNotEnoughCurrency::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIGvntQuestTasksNotEnoughResources::SafeStart() {
  const std::string object = "object_pivot/object_anim/";
  const ConfGvntTexts& texts = base_gvnt->texts;
  Part(object + "title/text").Write(L::T("Недостаточно {0}", {texts.resource_in_genitive_case()}));
  Part(object + "bottom_message_container/text_enter")
      .Write(L::T("Выполняйте задания, чтобы заработать {0}", {texts.resource_in_accusative_case()}));
  Part(object + "green_btn")["image/text"].Write(L::T("Играть"));
  // Playing does not call on_exit.
  Part(object + "green_btn").OnPress([this] {
    GvntBoard::PlayOrConfirmEnding(*base_gvnt);
    CloseSelf();
  });
  Part(object + "close_btn").OnPress([this] {
    CloseSelf();
    // on_exit is optional, and calling an empty std::function would throw. Of the ways out set up
    // in this class, the cross is the one that runs it.
    if (on_exit) on_exit();
  });
}

void UIGvntQuestTasksNotEnoughResources::OnBackgroundClick() {
  CloseSelf();
  // A click on the background goes to the HUD without running on_exit.
  UIIdleHudBase::Show();
}

}  // namespace game
