/*
 * Shows a bubble with the contents of a gift and takes it away again. Show destroys the clone left
 * by the last call, clones a template, fills it and starts its opening animation. Hide starts the
 * closing one and leaves the clone inactive half a second later, so it is the next Show that
 * destroys it.
 */
#include "events/boards/bonus_tooltip.h"

#include <optional>

#include "common/g.h"
#include "common/object_tree.h"
#include "engine/canvas/rect_transform.h"
#include "engine/motion/animator.h"
#include "events/gvnt_shop_walks.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "ui/rewards/ui_widget_reward_hint_popup.h"
#include "ui/ui.h"

namespace game {
namespace {

constexpr float HIDE_SECONDS = 0.5f;

}  // namespace

void BonusTooltip::Show(Vec3 position, const SettledItems& items) {
  if (shown) shown->Destroy();
  Configs& configs = *G::self->conf;
  const SeparatedGvntItems sorted = GvntExtensions::SeparateAllGvntItems(items, configs);
  const bool has_decor = !sorted.festive_decor.empty();
  // Without a plain template the one with text serves for everything, and its title is hidden
  // below when there is no decor.
  shown = &CloneTpl(has_decor || !plain ? *with_text : *plain);
  const Place plate = shown["gifts_message_anim/plate_01"];
  if (const Place title = plate.Find("text_title")) {
    title.Show(has_decor);
    if (has_decor) title.Write(configs.Get<ProtoFestiveDecor>(sorted.festive_decor[0].proto_id).name());
  }
  UIWidgetRewardHintPopup::FillSlots(plate, items, std::nullopt);
  shown["gifts_message_anim/background_tap"].OnQuietPress([this] { Hide(); });
  shown->transform.SetPosition(position);
  shown.Show();
  shown.As<Animator>().SetTrigger("open");
}

void BonusTooltip::ShowAbove(const SceneObject& icon, const SettledItems& items) {
  const Rect box = icon.Get<RectTransform>()->LocalRect();
  // The middle of the icon's upper edge in its parent's space: a box with x -40, width 80, y -30
  // and height 60 adds (0, 30) to the icon's position.
  const Vec3 top = icon.transform.LocalPosition() + Vec3{box.x + box.width / 2, box.y + box.height, 0};
  Show(icon.Parent()->transform.PointToWorld(top), items);
}

void BonusTooltip::Hide() {
  if (!shown) return;
  shown.As<Animator>().SetTrigger("close");
  // The routine gets the clone that is closing, not the member, so a Show within the half second
  // isn't undone by it.
  host.StartRoutine(HideDelayed(shown));
}

Task<void> BonusTooltip::HideDelayed(Ref<SceneObject> tooltip) {
  co_await Seconds{HIDE_SECONDS};
  if (tooltip) tooltip->SetActive(false);
}

}  // namespace game
