/*
 * Helpers that windows share: they put sprites and layouts into images, write numbers and item
 * texts, set up input fields and hand the screen from one window to another. An image shows either
 * its own sprite or a child layout, and both ways of filling it begin by removing the earlier
 * layout. Sizes are worked out from the room that PictureRoom keeps on the image's object, so
 * filling it repeatedly doesn't shrink it. The handing over rests on the callback that
 * UI::OpenAsync runs when the new window closes.
 */
#include "ui/ui_extensions.h"

#include <algorithm>
#include <charconv>

#include "assets/resource_sprites.h"
#include "common/g.h"
#include "common/input_validator_name_with_digits.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/canvas/rect_transform.h"
#include "engine/content/layout.h"
#include "engine/input/event_system.h"
#include "engine/motion/animator.h"
#include "save/configs.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/ui_widget_reward_hint_popup.h"
#include "ui/texts/ui_keep_input_on_back_btn.h"
#include "ui/widgets/tech_support_indicator.h"
#include "ui/widgets/ui_standalone_f_text.h"
#include "ui/windows/active_window.h"

namespace game::UIExtensions {
namespace {

// FindSprite returns the sprite of a layout that is stored at the path, or else of a picture.
Sprite& FindSprite(const std::string& path) {
  Sprite* const sprite = GetSpriteFromPrefab(path);
  return sprite ? *sprite : Sprite::Load(path);
}

// Width by height; a sprite without height counts as square, which avoids a division by zero.
float AspectOf(const Sprite& sprite) {
  const Vec2 size = sprite.Size();
  return size.y > 0 ? size.x / size.y : 1;
}

// PictureRoom remembers the box that the layout gives a picture. FitInto makes the box smaller, and what is shown there
// next may have another shape.
class PictureRoom final : public Component {
 public:
  // The remembered box counts only while the image still has the size that was last given to it.
  // If other code has resized it since, the present size is the new room. Example: a 100x100 box
  // showing a 200x100 sprite becomes 100x50; a 50x100 sprite after that is fitted into 100x100
  // again and gets 50x100, not 25x50.
  static Vec2 Of(const Image& image) {
    const auto* const known = image.Owner().Get<PictureRoom>();
    const Vec2 size = image.Rectangle().Size();
    return known && known->taken == size ? known->whole : size;
  }

  // `whole` is the room to fit into, `taken` the size that the last sprite got within it.
  Vec2 whole, taken;
};

constexpr const char* PICTURE_LAYOUT = "instantiated_icon_prefab";

// RemoveLayout takes away the layout that an image has shown in place of a sprite.
void RemoveLayout(Image& image) {
  // The layout is known by its name alone, so whoever adds one that is to be replaced later must
  // give it this name.
  SceneObject* const layout = image.Owner().Find(PICTURE_LAYOUT);
  if (!layout) return;
  Assets::Destroy(layout);
  image.SetEnabled(true);
}

}  // namespace

// The text is left alone only if all of it parses as the same number. An empty label fails to
// parse, so 0 is written there too, and "12 " is rewritten as "12".
void SetNumIfChanged(Label& label, std::int32_t number) {
  std::int32_t shown = 0;
  const char* end = label.text.data() + label.text.size();
  const auto [rest, error] = std::from_chars(label.text.data(), end, shown);
  if (error == std::errc() && rest == end && shown == number) return;
  label.text = std::to_string(number);
}

void SetupContinueButton(Place button) {
  button["image/text"].Write(L::T("Нажмите для продолжения"));
}

std::string FmtCoins(std::int64_t coins) {
  return Format("{0:N0}", {coins});
}
std::string FmtDiscount(std::uint32_t percent) {
  return L::T("-{0}%", {percent});
}
std::string FmtAmount(const ItemAmount& item) {
  return L::T("x{0}", {item.amount});
}

// Falls back to the bare id when no configs are loaded, the item has no record, or the record has
// no strid.
std::string Trace(const ItemAmount& item) {
  const ConfBase* conf = G::self && G::self->conf ? G::self->conf->FindByID<ConfBase>(item.proto_id) : nullptr;
  const std::string name = conf && !conf->strid.empty() ? conf->strid : std::to_string(item.proto_id);
  return name + " " + FmtAmount(item);
}

void ShowInfoFText(SceneObject& object, const std::string& text, bool block_input, std::int32_t lifetime_ms,
                   float text_width, Vec3 offset) {
  UIStandaloneFText::ShowAt(object, text, block_input, lifetime_ms, text_width, offset);
}

// An empty path changes nothing: the image keeps the sprite or layout it has.
void SetImage(Image& image, const std::string& path, SpriteFit fit) {
  if (!path.empty()) SetImage(image, FindSprite(path), fit);
}

void SetImage(Image& image, Sprite& sprite, SpriteFit fit) {
  RemoveLayout(image);
  // The room must be read before the box is resized below, since it depends on the present size.
  const Vec2 size = sprite.Size(), room = PictureRoom::Of(image);
  RectTransform& box = image.Rectangle();
  // ByImage ignores the room. FitInto takes the smaller ratio so that both sides fit: a 310x200
  // sprite in 155x155 is scaled by 0.5 to 155x100.
  if (fit == SpriteFit::ByImage)
    box.SetSize(size);
  else if (fit == SpriteFit::FitInto)
    box.SetSize(size * std::min(room.x / size.x, room.y / size.y));
  else
    box.SetSize(FitSize(fit, room, AspectOf(sprite)));
  // Once an image has a PictureRoom, the other fits update it as well; otherwise `taken` would no
  // longer match and the resized box would pass for the room next time.
  if (fit == SpriteFit::FitInto || image.Owner().Get<PictureRoom>()) {
    auto& remembered = AddComponentOnce<PictureRoom>(image.Owner());
    remembered.whole = room;
    remembered.taken = box.Size();
  }
  image.sprite = &sprite;
}

// With a size of 100x40 and an aspect of 2, PreserveWidth gives 100x50 and PreserveHeight 80x40.
// Other fits keep the size.
Vec2 FitSize(SpriteFit fit, Vec2 size, float aspect) {
  switch (fit) {
    case SpriteFit::PreserveWidth: return {size.x, size.x / aspect};
    case SpriteFit::PreserveHeight: return {size.y * aspect, size.y};
    default: return size;
  }
}

void SetPrefab(Image& image, const std::string& path, SpriteFit fit,
               const std::function<void(SceneObject&)>& pullable_prefab_used_cb) {
  if (path.empty()) return;
  RemoveLayout(image);
  SceneObject& instance = *Assets::Request(path);
  // RemoveLayout finds the layout by this name when the image is filled again.
  instance.SetName(PICTURE_LAYOUT);
  SetPrefab(image, instance, fit);
  // Runs last, when the layout already has its parent, position and scale.
  if (pullable_prefab_used_cb) pullable_prefab_used_cb(instance);
}

// Scales the layout and leaves the image's box as it is. SyncImage measures the first Image inside
// the layout, other fits its root; with None, or without such an Image, the scale stays 1.
void SetPrefab(Image& image, SceneObject& instance, SpriteFit fit) {
  const RectTransform* measured = nullptr;
  if (fit == SpriteFit::SyncImage) {
    const Image* inner = GetFirstComponent<Image>(instance);
    if (inner) measured = &inner->Rectangle();
  } else if (fit != SpriteFit::None) {
    measured = &AsComponent<RectTransform>(instance);
  }
  Vec3 scale = Vec3::One();
  if (measured) {
    const Vec2 box = PictureRoom::Of(image);
    const Vec2 full{box.x / measured->Size().x, box.y / measured->Size().y};
    const float whole = std::min(full.x, full.y);
    // For a box of 100x50 and a measured size of 200x50 the ratios are 0.5 and 1: these two fits
    // scale both axes by 0.5, while the others take each axis by itself and may distort.
    if (fit == SpriteFit::FitInto || fit == SpriteFit::SyncImage)
      scale = {whole, whole, 1};
    else
      scale = {fit == SpriteFit::PreserveWidth ? 1 : full.x, fit == SpriteFit::PreserveHeight ? 1 : full.y, 1};
  }
  // Only the Image component is switched off, as the layout hangs below the same object;
  // RemoveLayout switches it on again.
  image.SetEnabled(false);
  instance.SetParent(&image.Owner(), Keep::Local);
  instance.transform.SetLocalPosition({});
  instance.transform.SetLocalScale(scale);
}

void SetQuestIcon(Image& image, const std::string& path) {
  // Sets the square first, so that the icon is fitted into 155x155 whatever the layout or an
  // earlier icon left.
  image.Rectangle().SetSize({155, 155});
  SetImage(image, path, SpriteFit::FitInto);
}
void SetQuestIcon(SceneObject& object, const std::string& path) {
  SetQuestIcon(AsComponent<Image>(object), path);
}

// A box whose look the layout lacks has the nearest.
void SelectBoxLayout(Place root, int index) {
  // With four looks, index 7 shows look 3 and -1 shows look 0. The inner max keeps the upper bound
  // from falling below 0 when there are no children, which std::clamp doesn't allow.
  const int look = std::clamp(index, 0, std::max(root["lockbox_top"]->ChildCount() - 1, 0));
  SelectBoxSprite(root["lockbox_bottom"], look);
  SelectBoxSprite(root["lockbox_top"], look);
}

void SelectBoxSprite(SceneObject& root, int index) {
  // An index outside the children hides them all.
  for (int i = 0; i < root.ChildCount(); ++i) root.Child(i).SetActive(i == index);
}

void EnableUIInput(Component& component, bool enable) {
  static std::vector<Raycaster*> raycasters;  // used again: this runs for every window at each lock
  static std::vector<Button*> buttons;
  component.Owner().CollectInChildren(raycasters);
  component.Owner().CollectInChildren(buttons);
  for (Raycaster* raycaster : raycasters) raycaster->SetEnabled(enable);
  for (Button* button : buttons) button->interactable = enable;
  // Clearing keeps the capacity for the next call but no pointers to components that may be gone
  // by then.
  raycasters.clear();
  buttons.clear();
}

void SetOnSilent(Toggle& toggle, bool is_on) {
  toggle.SetSilently(is_on);
}

// Without an Animator the object is simply switched. With one, closing only plays the animation
// and leaves the object active here, and an animation already under way in the wanted direction
// isn't started again.
void SetActiveWithAnimation(SceneObject& object, bool active) {
  Animator* animator = object.Get<Animator>();
  if (!animator) return object.SetActive(active);
  const bool is_there =
      active ? animator->IsIn("open") || animator->IsIn("opened") : animator->IsIn("close") || animator->IsIn("closed");
  if (active && !object.IsActiveSelf()) object.SetActive(true);
  if (!is_there) animator->Play(active ? "open" : "close");
}

void SetupInputField(InputField& field) {
  field.SetText(field.Text());  // cuts it to the limit
  AddComponentOnce<UIKeepInputOnBackBtn>(field.Owner());
}

void SetupForNames(InputField& field, NameFieldOptions options) {
  // The limit has to be set before SetupInputField, which cuts the present text to it.
  if (options.limit) field.character_limit = 10;
  SetupInputField(field);
  field.accepts = InputValidator_NameWithDigits::IsValidChar;
  if (options.focus) field.StartEditing();
}

void SetupTechSupportIndicator(SceneObject& object) {
  AddComponentOnce<TechSupportIndicator>(object);
}

void DisplayRewardsHint(SceneObject& layout, SceneObject& attach_to, const SettledItems& rewards, bool is_interactive) {
  AddComponentOnce<UIWidgetRewardHintPopup>(layout).Display(rewards, attach_to, is_interactive);
}

// Hides the window while another is shown and brings it back when that one closes. The callback
// holds a Ref, as the hidden window may be gone by then.
void YieldTempTo(UIWindowBase& window, const WindowClass& type, UI::BaseUIWindowInitializer init) {
  if (window.anims) window.anims->HideUI();
  UI::OpenAsync(
      type, {.init = std::move(init), .and_then = [back = Ref(&window)] { TryReopen(back); }, .wait_other_ui = false})
      .Forget();
}

// Unlike YieldTempTo, the hidden window doesn't come back: it is closed without animation once the
// new one closes.
void FlowInto(UIWindowBase& window, const WindowClass& type, UI::BaseUIWindowInitializer init) {
  if (window.anims) window.anims->HideUI();
  const auto close = [from = Ref(&window)] {
    if (from) from->CloseSelfImmediately();
  };
  // It would wait for the hidden window, or for one that lies below that.
  UI::OpenAsync(type, {.init = std::move(init), .and_then = close, .wait_other_ui = false}).Forget();
}

// Only a window in the state Open is shown again; one that is closing, gone or without animations
// is left alone.
void TryReopen(const Ref<UIWindowBase>& window) {
  if (!window || !window->anims) return;
  const auto* active = UI::GetActiveWindow(*window);
  if (active && active->state == UI::Open) window->anims->ScheduleOpenAnim();
}

// Adds to the caller's types those of the listed windows whose class is found; names without a
// class are skipped.
std::vector<const WindowClass*> TypesAllowedDuringLoading(std::vector<const WindowClass*> types) {
  for (const char* name : {"UIMessage", "UIAttentionRestore", "UIAttentionRestoreConfirmation", "UIMaintenance",
                           "UIBillingResult", "UIBillingResultOnlyCoins", "UISignUpDialogNewbies",
                           "UISignUpDialogOldies", "UIAppUpdate", "UIAccountTransferGuide", "UIIDFATracking"})
    if (const WindowClass* built = WindowClass::Find(name)) types.push_back(built);
  return types;
}

// An id of 0 means no record, and windows that aren't UIConfigurableBase are passed over silently.
void Configure(UIWindowBase& window, std::uint32_t conf_id) {
  if (conf_id == 0) return;
  if (auto* configurable = dynamic_cast<UIConfigurableBase*>(&window)) configurable->SetConf(conf_id);
}

}  // namespace game::UIExtensions
