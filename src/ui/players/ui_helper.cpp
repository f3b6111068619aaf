/*
 * Fills the common parts of windows: timers, input panels, floating messages and players' avatars.
 * The avatar overloads lead from a frame to its plate and from there to a request to the shared
 * pictures, which must be set before. The answer may come at once or later, so DrawOn makes a
 * callback that checks whether its picture still wants it.
 */
#include "ui/players/ui_helper.h"

#include <utility>

#include "common/fmt.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/motion/animator.h"
#include "ui/rewards/item_pictures.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"

namespace game {
namespace {

// Opens the message, holds it for 0.8 seconds, closes it and then hides its object. The object may
// be destroyed during any wait, so the animator is checked again after each one.
Task<void> PlayFloatingMessage(Ref<Animator> animator) {
  animator->Play("open");
  co_await Seconds{0.8f};
  if (animator) animator->Play("close");
  while (animator && !animator->IsIn("closed")) co_await NextFrame{};
  if (animator) animator->Owner().SetActive(false);
}

// PictureRequests counts what was asked for on a picture. Rows of a table show one player after the other, and the
// picture of an earlier one may come last.
class PictureRequests final : public Component {
 public:
  int last = 0;
};

PlayerPictures::Use DrawOn(SceneObject& object, const ProtoGvntPlayerAvatar* item,
                           UIHelper::PrefabUsed pullable_prefab_used_cb) {
  auto& requests = AddComponentOnce<PictureRequests>(object);
  // Each request takes the next number and is drawn only while that is the last one. If a row asks
  // for player A as 1 and then for player B as 2, a late answer for A finds 2 and is dropped. The
  // Ref covers a picture that was destroyed meanwhile.
  return [item, requests = Ref(&requests), number = ++requests.last,
          pullable_prefab_used_cb = std::move(pullable_prefab_used_cb)](Sprite* sprite) {
    if (!requests || requests->last != number || !sprite) return;
    auto& image = AsComponent<Image>(requests->Owner());
    image.SetEnabled(true);
    constexpr auto FIT = SpriteFit::FitInto;
    // An avatar with an item is drawn from that item, and the sprite then only shows that there
    // was an answer.
    if (item)
      SetPlayerAvatarImage(image, *item, PlayerAvatarVariant::ProfileIcon, FIT, pullable_prefab_used_cb);
    else
      UIExtensions::SetImage(image, *sprite, FIT);
  };
}

}  // namespace

TimerView& UIHelper::AddTimerViewWithLeadingMinutes(SceneObject& label) {
  auto& timer = AddComponentOnce<TimerView>(label);
  timer.format = TimerView::Format::Custom;
  timer.custom_formatter = TimerFormatter;
  return timer;
}

std::string UIHelper::TimerFormatter(std::uint32_t seconds) {
  return fmt::FmtInterval(static_cast<float>(seconds), true);
}

void UIHelper::SetupInputPanel(Place root, std::string_view panel_path, std::string label, std::string prompt,
                               std::function<void(const std::string&)> Submit, std::string initial_value,
                               bool validate_name) {
  const Place panel = root[panel_path];
  // The title is optional, while a missing panel or placeholder throws.
  if (const Place found = panel.Find("title_text")) found.Write(std::move(label));
  panel["text_area/placeholder"].Write(std::move(prompt));
  auto& field = panel.As<InputField>();
  field.SetText(std::move(initial_value));
  field.on_changed.RemoveAdded();
  // Submit is added after the initial value is set, so setting it does not call Submit at once.
  // Earlier callbacks are removed first, since a panel may be set up repeatedly.
  field.on_changed.Add(std::move(Submit));
  if (validate_name)
    UIExtensions::SetupForNames(field);
  else
    UIExtensions::SetupInputField(field);
}

void UIHelper::ShowFloatingMessage(Place container, std::string_view text_path, std::string message) {
  container.Show();
  container[text_path].Write(std::move(message));
  // If a message is still showing, only its text changes and the running animation goes on. A
  // second message 0.5 seconds after the first is therefore held for about 0.3 seconds more.
  if (auto* animator = container->Get<Animator>(); animator && animator->IsIn("closed"))
    PlayFloatingMessage(animator).Forget();
}

void UIHelper::DrawAvatar(EnumPlayerAvatar avatar, std::uint32_t player_id, Place picture,
                          const ProtoGvntPlayerAvatar* item, PrefabUsed pullable_prefab_used_cb) {
  pictures->RequestOfPlayer(player_id, avatar, DrawOn(picture, item, std::move(pullable_prefab_used_cb)));
}

void UIHelper::DrawAvatar(EnumPlayerAvatar avatar, SceneObject& picture, const ProtoGvntPlayerAvatar* item,
                          PrefabUsed pullable_prefab_used_cb, const std::string& socnet_id) {
  pictures->Request(socnet_id, avatar, DrawOn(picture, item, std::move(pullable_prefab_used_cb)));
}

void UIHelper::DrawAvatar(EnumPlayerAvatar avatar, EnumPlayerAvatarFrame frame, Place container,
                          const ProtoGvntPlayerAvatar* item, PrefabUsed pullable_prefab_used_cb,
                          const std::string& socnet_id) {
  // All children are hidden first, so a container that is used again does not keep the other
  // plate. The gold plate needs both the gold frame and a time when such frames are shown;
  // otherwise the usual plate is taken.
  SetActiveAllChildren(container, false);
  const bool is_golden = frame == EnumPlayerAvatarFrame::Gold && pictures->GoldFramesAreShown();
  const Place plate = container[is_golden ? "plate_gold" : "plate"];
  plate.Show();
  DrawAvatar(avatar, plate["mask/avatar"], item, std::move(pullable_prefab_used_cb), socnet_id);
}

void UIHelper::RequestAvatar(std::uint32_t player_id, EnumPlayerAvatar avatar, std::function<void(Sprite*)> on_sprite) {
  pictures->RequestOfPlayer(player_id, avatar, std::move(on_sprite));
}

std::string UIHelper::PlayerName(const std::string& name) {
  return name.empty() ? L::T("Игрок") : name;
}

std::vector<const ProtoGvntPlayerAvatar*> UIHelper::GetAdditionalAvatars() {
  return game::GetAdditionalAvatars(*G::self->conf);
}

}  // namespace game
