/*
 * Holds the shared pieces of the account screens: avatars, input panels, timers and short
 * messages. Drawing an avatar leads from a player id to a social network id, from that to a
 * sprite, and from the sprite to the image, and the DrawAvatar overloads enter this path at
 * different points. The answers may come after the screen has gone, so the callbacks hold the
 * picture by Ref and check it again before they draw.
 */
#include "account/ui_helper.h"

#include <utility>

#include "account/player_avatar_sprites.h"
#include "account/social/facebook_network.h"
#include "account/social/socnet_ids_mapping.h"
#include "battlepass/battle_pass_hub.h"
#include "common/fmt.h"
#include "common/g.h"
#include "common/l.h"
#include "engine/motion/animator.h"
#include "progression/inventory/inventory.h"
#include "save/game_data.h"
#include "ui/rewards/item_pictures.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"

namespace game {
namespace {

// The player's own at once, that of others when the servers have told it. It is empty for who has none.
void WithSocnetId(std::uint32_t player_id, const std::function<void(const std::string&)>& use) {
  if (player_id == G::self->game_data->PLAYER_ID()) {
    const FacebookNetwork* network = G::self->facebook();
    return use(network ? network->GetId() : "");
  }
  G::self->facebook_ids->Request(player_id, [use](std::uint32_t, const std::string& id) { use(id); }).Forget();
}

void RetrieveAvatarSprite(EnumPlayerAvatar avatar, const std::string& socnet_id,
                          const std::function<void(Sprite*)>& use) {
  // A Facebook picture can't be found without an id, so a generic one takes its place. Other
  // avatars pass unchanged, whatever the id.
  if (avatar == EnumPlayerAvatar::SocialFacebook && socnet_id.empty()) avatar = EnumPlayerAvatar::GenericFemale;
  G::self->player_avatars->RetrieveSprite(avatar, socnet_id, use);
}

// The 0.8 seconds run from the start of the opening, so they include its animation. The animator
// can be destroyed during a wait, which is why it is checked again after each one. The container
// is hidden after the closing has ended, or the animation would be cut off.
Task<void> PlayFloatingMessage(Ref<Animator> animator) {
  animator->Play("open");
  co_await Seconds{0.8f};
  if (animator) animator->Play("close");
  while (animator && !animator->IsIn("closed")) co_await NextFrame{};
  if (animator) animator->Owner().SetActive(false);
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

void UIHelper::SetupInputPanel(SceneObject& root, std::string_view panel_path, std::string label, std::string prompt,
                               std::function<void(const std::string&)> Submit, std::string initial_value,
                               bool validate_name) {
  SceneObject& panel = GetChild(root, panel_path);
  UIExtensions::SetText(FindChild(panel, "title_text"), std::move(label));
  UIExtensions::ChildText(panel, "text_area/placeholder", std::move(prompt));
  auto& field = AsComponent<InputField>(panel);
  // The initial text goes in before Submit is added, so filling the field isn't reported to the
  // new handler as a change.
  field.SetText(std::move(initial_value));
  // A panel can be set up again: the handler from the earlier setup goes first, or both would be
  // called on a change.
  field.on_changed.RemoveAdded();
  field.on_changed.Add(std::move(Submit));
  if (validate_name)
    UIExtensions::SetupForNames(field, false, false);
  else
    UIExtensions::SetupInputField(field);
}

void UIHelper::ShowFloatingMessage(SceneObject& container, std::string_view text_path, std::string message) {
  container.SetActive(true);
  UIExtensions::ChildText(container, text_path, std::move(message));
  // A message that comes while another is on show replaces the text but doesn't restart the
  // timing. If it comes 0.5 seconds after the opening began, the closing starts 0.3 seconds later.
  if (auto* animator = container.Get<Animator>(); animator && animator->IsIn("closed"))
    PlayFloatingMessage(animator).Forget();
}

void UIHelper::DrawAvatar(EnumPlayerAvatar avatar, std::uint32_t player_id, SceneObject& picture,
                          const ProtoGvntPlayerAvatar* item, PrefabUsed pullable_prefab_used_cb) {
  if (!G::self) return;
  // The item is captured as a plain pointer, so it has to outlive the request.
  WithSocnetId(player_id, [=, picture = Ref(&picture)](const std::string& socnet_id) {
    if (picture) DrawAvatar(avatar, *picture, item, pullable_prefab_used_cb, socnet_id);
  });
}

void UIHelper::DrawAvatar(EnumPlayerAvatar avatar, SceneObject& picture, const ProtoGvntPlayerAvatar* item,
                          PrefabUsed pullable_prefab_used_cb, const std::string& socnet_id) {
  if (!G::self) return;
  RetrieveAvatarSprite(avatar, socnet_id, [=, picture = Ref(&picture)](Sprite* sprite) {
    // Without a sprite the picture stays as it was.
    if (!picture || !sprite) return;
    auto& image = AsComponent<Image>(*picture);
    image.SetEnabled(true);
    constexpr auto kFit = UIExtensions::SpriteFit::FitInto;
    // For an item the image comes from the item itself; the retrieved sprite then merely decides
    // whether anything is drawn.
    if (item)
      SetPlayerAvatarImage(image, *item, PlayerAvatarVariant::ProfileIcon, kFit, pullable_prefab_used_cb);
    else
      UIExtensions::SetImage(image, *sprite, kFit);
  });
}

void UIHelper::DrawAvatar(EnumPlayerAvatar avatar, EnumPlayerAvatarFrame frame, SceneObject& container,
                          const ProtoGvntPlayerAvatar* item, PrefabUsed pullable_prefab_used_cb,
                          const std::string& socnet_id) {
  if (!G::self) return;
  SetActiveAllChildren(container, false);
  const BattlePassHub* hub = G::self->battle_pass_hub.Get();
  // The gold frame needs an active battle pass. When that is over, a player with the Gold frame
  // gets the plain plate.
  const bool is_golden = frame == EnumPlayerAvatarFrame::Gold && hub && hub->FindActive();
  SceneObject& plate = GetChild(container, is_golden ? "plate_gold" : "plate");
  plate.SetActive(true);
  DrawAvatar(avatar, GetChild(plate, "mask/avatar"), item, std::move(pullable_prefab_used_cb), socnet_id);
}

void UIHelper::RequestAvatar(std::uint32_t player_id, EnumPlayerAvatar avatar, std::function<void(Sprite*)> on_sprite) {
  if (!G::self) return;
  WithSocnetId(player_id, [=](const std::string& socnet_id) {
    // The id may arrive after the game has been taken down, and then on_sprite isn't called.
    if (G::self && G::self->player_avatars) RetrieveAvatarSprite(avatar, socnet_id, on_sprite);
  });
}

std::string UIHelper::PlayerName(const std::string& name) {
  return name.empty() ? L::T("Игрок") : name;
}

std::vector<const ProtoGvntPlayerAvatar*> UIHelper::GetAdditionalAvatars() {
  // Without the qualification the name would find this member, which takes no argument.
  return game::GetAdditionalAvatars(*G::self->conf);
}

std::vector<const ProtoGvntPlayerAvatar*> UIHelper::GetOwnedPlayerAvatars() {
  auto avatars = GetAdditionalAvatars();
  std::erase_if(avatars,
                [](const ProtoGvntPlayerAvatar* avatar) { return !G::self->player_inventory->Has(avatar->id, 1); });
  return avatars;
}

}  // namespace game
