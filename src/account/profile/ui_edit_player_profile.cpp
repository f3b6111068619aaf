/*
 * The window fills a grid of avatar slots and two name plates, and keeps them in step with the
 * player's profile. Start builds the slots once through PrepareSlots; RefreshAvatars fills them
 * again whenever the avatar changes or a Facebook login answers. The plates for the player and the
 * pet share one path through SetupNameInputPanel and ShowName, driven by a NamePanel that says
 * where the plate is and how its name is read and stored. OnRelease ends what Start subscribed to.
 */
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
#include "ui/place.h"

namespace game {
namespace {

std::uint32_t PetId() {
  return Configs::ID("@characters/ferret");
}

// A pet that the player has not named has the name that the story calls it by.
std::string PetName() {
  const std::string given = G::self->pets->GetName(PetId());
  const auto* const pet = G::self->conf->Find<ProtoCharacter>(PetId());
  // The given name wins. If it is empty and there is no character record either, the result is
  // empty and the placeholder shows.
  return given.empty() && pet ? pet->default_name() : given;
}

}  // namespace

const UIEditPlayerProfile::NamePanel UIEditPlayerProfile::PLAYER_NAME{
    .path = "pivot/your_name_anchor/your_name_anim/your_name_plate",
    .label = "Твоё имя:",
    .prompt = "Введи своё имя",
    .name = [] { return G::self->player_profile->name; },
    .submit = [](const std::string& name) { G::self->player_profile->SetName(name); }};

const UIEditPlayerProfile::NamePanel UIEditPlayerProfile::PET_NAME{
    .path = "pivot/name_of_pet_anchor/name_of_pet_anim/name_of_pet",
    .label = "Имя питомца:",
    .prompt = "Введи имя питомца",
    .name = PetName,
    .submit = [](const std::string& name) { G::self->pets->ChangeName(PetId(), name); }};

void UIEditPlayerProfile::Start() {
  Part("pivot/title/text").Write(L::T("Ваш профиль"));
  Part("pivot/green_btn_anchor/green_btn_height65px/image/text").Write(L::T("Продолжить"));
  for (const char* button : {"pivot/close_btn", "pivot/green_btn_anchor/green_btn_height65px"})
    Part(button).OnPress([this] { CloseSelf(); });

  // The slots must exist before RefreshAvatars runs, since it uses `pictures` and pairs `slots`
  // with `all_avatars` by index.
  PrepareSlots();
  RefreshAvatars();
  SetupNameInputPanel(PLAYER_NAME);
  SetupNameInputPanel(PET_NAME);
  // The plate is set up in either case, and merely hidden when the pet has no character record.
  Part(PET_NAME.path).Show(G::self->conf->Find<ProtoCharacter>(PetId()) != nullptr);
  avatar_change = G::self->player_profile->OnAvatarChanged.Subscribe([this] { RefreshAvatars(); });
  name_change = G::self->player_profile->OnNameChanged.Subscribe([this] { ShowName(PLAYER_NAME); });
}

void UIEditPlayerProfile::OnRelease() {
  // `pictures` is unset if the window is released before PrepareSlots has run.
  if (pictures) pictures->Release();
  avatar_change.Leave();
  name_change.Leave();
}

bool UIEditPlayerProfile::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIEditPlayerProfile::PrepareSlots() {
  const Place grid = Part("pivot/plate/scroll_view/viewport/profile_icon");
  pictures = &grid->GetOrAdd<AvatarSlots>();
  all_avatars = AvatarSlots::FindAvatars();
  AvatarSlots::SortByNovelty(all_avatars);

  fb_btn = &grid->Child(0);
  fb_btn["image/text_container/text"].Write(L::T("Вход с Facebook"));
  // This button uses the root's login, which alone gives the reward that the button promises.
  fb_btn.OnPress([self = Ref(this)] {
    // The login may answer after the window has gone, so the callback checks its Ref first. It
    // refreshes whatever the status is.
    G::self->FacebookLogin([self](SignInStatus) {
      if (self) self->RefreshAvatars();
    });
  });
  sn_avatar_slot = grid["icon_container_sn"];

  const Place tpl = grid["icon_container_tpl"];
  tpl.Hide();
  while (slots.size() < all_avatars.size()) {
    SceneObject& slot = *slots.emplace_back(&CloneTpl(tpl));
    // The slot is already in the vector when it is named, so the numbers start at 1: the first
    // clone is icon_container_01.
    slot.SetName(Format("icon_container_{0:00}", {std::int32_t(slots.size())}));
    slot.SetActive(true);
  }
}

void UIEditPlayerProfile::RefreshAvatars() {
  pictures->Release();
  const INetwork& facebook = *G::self->facebook();
  // Logged in, the player sees the Facebook avatar slot; logged out with Facebook available, the
  // login button; otherwise neither.
  fb_btn.Show(facebook.IsAvailable() && !facebook.IsLoggedIn());
  fb_btn["image/coins_icon_container/coins_icon"].Show(!G::self->facebook_login_reward->IsClaimed());
  sn_avatar_slot->SetActive(facebook.IsLoggedIn());
  if (facebook.IsLoggedIn()) pictures->FillAvatar(*sn_avatar_slot, {EnumPlayerAvatar::SocialFacebook});
  for (std::size_t i = 0; i < slots.size(); ++i) pictures->FillAvatar(*slots[i], all_avatars[i]);
}

void UIEditPlayerProfile::SetupNameInputPanel(const NamePanel& panel) {
  const Place plate = Part(panel.path);
  plate["text_01"].Write(L::T(panel.label));
  plate["panel/placeholder"].Write(L::T(panel.prompt));
  // The name is stored even if this window has closed meanwhile; only the redraw needs it. `panel`
  // is captured by reference, so it must be one of the static panels and not a temporary.
  const auto confirm = [self = Ref(this), &panel](const std::string& name) {
    panel.submit(name);
    if (self) self->ShowName(panel);
  };
  for (const char* button : {"panel", "pencil_btn"})
    plate[button].OnPress([&panel, confirm] { UIRenaming::Show(L::T(panel.prompt), panel.name(), confirm); });
  ShowName(panel);
}

void UIEditPlayerProfile::ShowName(const NamePanel& panel) {
  const Place plate = Part(panel.path);
  plate["panel/text"].Write(Label::Literal(panel.name()));
  plate["panel/placeholder"].Show(panel.name().empty());
}

}  // namespace game
