/*
 * The window greets the player by name and shows one slot for each avatar that AvatarSlots finds.
 * Start matches the grid's children to the avatars and then fills them through RefreshAvatars,
 * which runs again whenever the profile reports a changed avatar.
 */
#include "account/profile/ui_select_avatar.h"

#include <utility>

#include "account/profile/player_profile.h"
#include "common/g.h"
#include "common/l.h"
#include "engine/canvas/label.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {

void UISelectAvatar::Show(const std::string& username, std::function<void()> on_close) {
  const UI::UIWindowInitializer<UISelectAvatar> init = [username](UISelectAvatar& window) {
    window.username = username;
  };
  UI::OpenAsync<UISelectAvatar>({.init = init, .and_then = std::move(on_close), .wait_other_ui = false}).Forget();
}

void UISelectAvatar::Start() {
  Part("pivot/title/text").Write(L::T("Выберите аватар"));
  Part("pivot/text")
      .Write(L::T("Здравствуйте, {0}! Приятно познакомиться! Давайте выберем как вас будут видеть другие игроки",
                  {Label::Literal(username)}));
  Part("pivot/green_btn_anchor/green_btn_height65px/image/text").Write(L::T("Войти в клуб"));
  Part("pivot/green_btn_anchor/green_btn_height65px").OnPress([this] { CloseSelf(); });

  const Place grid = Part("pivot/plate/scroll_view/viewport/profile_icon");
  pictures = &grid->GetOrAdd<AvatarSlots>();
  all_avatars = AvatarSlots::FindAvatars();
  // Children that the grid already has are used first, and clones of the first child make up the
  // rest: 6 avatars over 4 children need 2 clones. The grid must therefore have at least one child
  // if there are avatars.
  for (int i = 0; i < std::ssize(all_avatars); ++i)
    slots.emplace_back(i < grid->ChildCount() ? &grid->Child(i) : &CloneTpl(grid->Child(0)));
  // Children left over are hidden: with 3 avatars and 4 children, the one at index 3 goes.
  for (int i = int(std::ssize(all_avatars)); i < grid->ChildCount(); ++i) grid->Child(i).SetActive(false);
  RefreshAvatars();
  avatar_change = G::self->player_profile->OnAvatarChanged.Subscribe([this] { RefreshAvatars(); });
}

void UISelectAvatar::OnRelease() {
  if (pictures) pictures->Release();
  avatar_change.Leave();
}

void UISelectAvatar::RefreshAvatars() {
  pictures->Release();
  for (std::size_t i = 0; i < slots.size(); ++i) pictures->FillAvatar(*slots[i], all_avatars[i]);
}

}  // namespace game
