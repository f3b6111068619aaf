#include "account/profile/ui_edit_player_profile.h"

#include "account/profile/player_profile.h"
#include "account/profile/ui_name_entry.h"
#include "account/social/facebook_login_reward.h"
#include "account/social/facebook_network.h"
#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "engine/canvas/label.h"
#include "progression/pets.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

std::uint32_t PetId() {
  return G::self->conf->ValidID("@characters/ferret");
}

// One that the player has not named has the name that the story calls it by.
std::string PetName() {
  const std::string given = G::self->pets->GetName(PetId());
  return given.empty() ? G::self->conf->Get<ProtoCharacter>(PetId()).default_name() : given;
}

}  // namespace

const UIEditPlayerProfile::NamePanel UIEditPlayerProfile::kPlayerName{
    .path = "pivot/your_name_anchor/your_name_anim/your_name_plate",
    .label = "Твоё имя:",
    .prompt = "Введи своё имя",
    .name = [] { return G::self->player_profile->name; },
    .submit = [](const std::string& name) { G::self->player_profile->SetName(name); }};

const UIEditPlayerProfile::NamePanel UIEditPlayerProfile::kPetName{
    .path = "pivot/name_of_pet_anchor/name_of_pet_anim/name_of_pet",
    .label = "Имя питомца:",
    .prompt = "Введи имя питомца",
    .name = PetName,
    .submit = [](const std::string& name) { G::self->pets->ChangeName(PetId(), name); }};

void UIEditPlayerProfile::Start() {
  ChildText("pivot/title/text", L::T("Ваш профиль"));
  ChildText("pivot/green_btn_anchor/green_btn_height65px/image/text", L::T("Продолжить"));
  for (const char* button : {"pivot/close_btn", "pivot/green_btn_anchor/green_btn_height65px"})
    MakeButton(button, [this] { CloseSelf(); });

  PrepareSlots();
  RefreshAvatars();
  SetupNameInputPanel(kPlayerName);
  SetupNameInputPanel(kPetName);
  avatar_change = G::self->player_profile->OnAvatarChanged.Subscribe([this] { RefreshAvatars(); });
  name_change = G::self->player_profile->OnNameChanged.Subscribe([this] { ShowName(kPlayerName); });
}

void UIEditPlayerProfile::OnRelease() {
  if (pictures) pictures->Release();
  avatar_change.Leave();
  name_change.Leave();
}

bool UIEditPlayerProfile::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIEditPlayerProfile::PrepareSlots() {
  SceneObject& grid = GetChild("pivot/plate/scroll_view/viewport/profile_icon");
  pictures = &grid.GetOrAdd<AvatarSlots>();
  all_avatars = AvatarSlots::FindAvatars();
  AvatarSlots::SortByNovelty(all_avatars);

  fb_btn = &grid.Child(0);
  UIExtensions::ChildText(*fb_btn, "image/text_container/text", L::T("Вход с Facebook"));
  // The root's login, for it alone gives the reward that the button promises.
  MakeButton(*fb_btn, [self = Ref(this)] {
    G::self->FacebookLogin([self](SignInStatus) {
      if (self) self->RefreshAvatars();
    });
  });
  sn_avatar_slot = &game::GetChild(grid, "icon_container_sn");

  SceneObject& tpl = game::GetChild(grid, "icon_container_tpl");
  tpl.SetActive(false);
  while (slots.size() < all_avatars.size()) {
    SceneObject& slot = *slots.emplace_back(&CloneTpl(tpl));
    slot.SetName(Format("icon_container_{0:00}", {std::int32_t(slots.size())}));
    slot.SetActive(true);
  }
}

void UIEditPlayerProfile::RefreshAvatars() {
  pictures->Release();
  const INetwork& facebook = *G::self->facebook();
  fb_btn->SetActive(facebook.IsAvailable() && !facebook.IsLoggedIn());
  game::GetChild(*fb_btn, "image/coins_icon_container/coins_icon")
      .SetActive(!G::self->facebook_login_reward->IsClaimed());
  sn_avatar_slot->SetActive(facebook.IsLoggedIn());
  if (facebook.IsLoggedIn()) pictures->FillAvatar(*sn_avatar_slot, {EnumPlayerAvatar::SocialFacebook});
  for (std::size_t i = 0; i < slots.size(); ++i) pictures->FillAvatar(*slots[i], all_avatars[i]);
}

void UIEditPlayerProfile::SetupNameInputPanel(const NamePanel& panel) {
  SceneObject& plate = GetChild(panel.path);
  UIExtensions::ChildText(plate, "text_01", L::T(panel.label));
  UIExtensions::ChildText(plate, "panel/placeholder", L::T(panel.prompt));
  const auto confirm = [self = Ref(this), &panel](const std::string& name) {
    panel.submit(name);
    if (self) self->ShowName(panel);
  };
  for (const char* button : {"panel", "pencil_btn"})
    MakeButton(game::GetChild(plate, button),
               [&panel, confirm] { UIRenaming::Show(L::T(panel.prompt), panel.name(), confirm); });
  ShowName(panel);
}

void UIEditPlayerProfile::ShowName(const NamePanel& panel) {
  SceneObject& plate = GetChild(panel.path);
  UIExtensions::ChildText(plate, "panel/text", Label::Literal(panel.name()));
  game::GetChild(plate, "panel/placeholder").SetActive(panel.name().empty());
}

}  // namespace game
