#include "clubs/windows/ui_club_flag.h"

#include <algorithm>

#include "clubs/clubs_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/motion/animator.h"
#include "records/clubs/settings.h"
#include "ui/place.h"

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
  Part(kFlagPanel + "title/text").Write(L::T("Символ клуба"));
  Part(kFlagPanel + "close_btn").OnPress([this] { CloseSelf(); });
  Part(kFlagPanel + "save_btn/image/txt1").Write(L::T("Сохранить"));
  Part(kFlagPanel + "save_btn").OnPress([this] { SaveFlag(); });

  std::vector<SceneObject*> slots;
  const Place lines = Part(kFlagPanel + "gift_list_scroll_view/viewport/bubbles");
  for (int line = 0; line < lines->ChildCount(); ++line)
    for (int i = 0; i < lines->Child(line).ChildCount(); ++i) slots.push_back(&lines->Child(line).Child(i));
  const std::vector<ConfClubFlag>& flags = G::self->clubs_hub->config().flags;
  for (std::size_t i = 0; i < std::min(slots.size(), flags.size()); ++i) {
    const Place slot = *slots[i];
    const ClubFlag flag = flags[i].type;
    slot["placeholder_148x187"].Draw(flags[i].icon, SpriteFit::PreserveHeight);
    SelectSlot(slot, flag == cur_flag);
    slot.OnPress([this, slot, flag] { ChangeFlag(slot, flag); });
  }
}

bool UIClubFlag::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIClubFlag::SelectSlot(Place slot, bool selected) {
  slot["placeholder_148x187/mark"].As<Animator>().Play(selected ? "open" : "close");
  if (selected) cur_slot = slot;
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
