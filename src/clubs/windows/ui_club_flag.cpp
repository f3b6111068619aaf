#include "clubs/windows/ui_club_flag.h"

#include <algorithm>

#include "clubs/clubs_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/motion/animator.h"
#include "records/clubs/settings.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

const std::string kFlagPanel = "club_simbol_pivot/club_simbol_anim/";

}  // namespace

void UIClubFlag::Open(ClubFlag cur_flag, std::function<void(ClubFlag)> OnChangeFlag) {
  UI::OpenAsync<UIClubFlag>([=](UIClubFlag& window) {
    window.cur_flag = cur_flag;
    window.OnChangeFlag = OnChangeFlag;
  }).Forget();
}

void UIClubFlag::Start() {
  ChildText(kFlagPanel + "title/text", L::T("Символ клуба"));
  MakeButton(kFlagPanel + "close_btn", [this] { CloseSelf(); });
  ChildText(kFlagPanel + "save_btn/image/txt1", L::T("Сохранить"));
  MakeButton(kFlagPanel + "save_btn", [this] { SaveFlag(); });

  std::vector<SceneObject*> slots;
  SceneObject& lines = GetChild(kFlagPanel + "gift_list_scroll_view/viewport/bubbles");
  for (int line = 0; line < lines.ChildCount(); ++line)
    for (int i = 0; i < lines.Child(line).ChildCount(); ++i) slots.push_back(&lines.Child(line).Child(i));
  const std::vector<ConfClubFlag>& flags = G::self->clubs_hub->config().flags;
  for (std::size_t i = 0; i < std::min(slots.size(), flags.size()); ++i) {
    SceneObject& slot = *slots[i];
    const ClubFlag flag = flags[i].type;
    UIExtensions::SetImage(game::GetChild(slot, "placeholder_148x187"), flags[i].icon,
                           UIExtensions::SpriteFit::PreserveHeight);
    SelectSlot(slot, flag == cur_flag);
    MakeButton(slot, [this, &slot, flag] { ChangeFlag(slot, flag); });
  }
}

bool UIClubFlag::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIClubFlag::SelectSlot(SceneObject& slot, bool selected) {
  game::GetChild<Animator>(slot, "placeholder_148x187/mark").Play(selected ? "open" : "close");
  if (selected) cur_slot = &slot;
}

void UIClubFlag::ChangeFlag(SceneObject& slot, ClubFlag flag) {
  if (cur_slot) SelectSlot(*cur_slot, false);
  SelectSlot(slot, true);
  cur_flag = flag;
}

void UIClubFlag::SaveFlag() {
  if (OnChangeFlag) OnChangeFlag(cur_flag);
  CloseSelf();
}

}  // namespace game
