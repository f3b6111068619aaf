/*
 * Lets the player pick one of the flags listed in the clubs' config. Start lays the flags out in
 * the slots and marks the one given to Open; a press goes through ChangeFlag, which moves the mark
 * and updates cur_flag. The caller hears of the choice from SaveFlag alone, so closing the window
 * otherwise drops it.
 */
#include "clubs/windows/ui_club_flag.h"

#include <algorithm>

#include "clubs/clubs_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/motion/animator.h"
#include "records/clubs/settings.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {
namespace {

const std::string FLAG_PANEL = "club_simbol_pivot/club_simbol_anim/";

}  // namespace

void UIClubFlag::Open(ClubFlag cur_flag, std::function<void(ClubFlag)> OnChangeFlag) {
  UI::OpenAsync<UIClubFlag>({.init = [=](UIClubFlag& window) {
    window.cur_flag = cur_flag;
    window.OnChangeFlag = OnChangeFlag;
  }}).Forget();
}

void UIClubFlag::Start() {
  Part(FLAG_PANEL + "title/text").Write(L::T("Символ клуба"));
  Part(FLAG_PANEL + "close_btn").OnPress([this] { CloseSelf(); });
  Part(FLAG_PANEL + "save_btn/image/txt1").Write(L::T("Сохранить"));
  Part(FLAG_PANEL + "save_btn").OnPress([this] { SaveFlag(); });

  const std::vector<ConfClubFlag>& flags = G::self->clubs_hub->config().flags;
  const std::vector<SceneObject*> slots = MakeSlots(flags.size());
  for (std::size_t i = 0; i < slots.size(); ++i) {
    const Place slot = *slots[i];
    // Slots past the last flag are hidden, and the loop must skip them before it indexes flags.
    slot.Show(i < flags.size());
    if (i >= flags.size()) continue;
    const ClubFlag flag = flags[i].type;
    slot["placeholder_148x187"].Draw(flags[i].icon, SpriteFit::PreserveHeight);
    SelectSlot(slot, flag == cur_flag);
    slot.OnPress([this, slot, flag] { ChangeFlag(slot, flag); });
  }
}

// MakeSlots adds lines to those of the layout when there are more flags.
std::vector<SceneObject*> UIClubFlag::MakeSlots(std::size_t count) {
  const Place lines = Part(FLAG_PANEL + "gift_list_scroll_view/viewport/bubbles");
  std::vector<SceneObject*> slots;
  // Takes in each line of the layout, then clones the first until there are enough slots. With 2
  // lines of 4 slots and 10 flags, 8 slots fall short, so a third line makes 12 and Start hides
  // the last 2.
  for (int i = 0; i < lines->ChildCount() || slots.size() < count; ++i) {
    SceneObject& line = i < lines->ChildCount() ? lines->Child(i) : CloneTpl(lines->Child(0));
    for (int slot = 0; slot < line.ChildCount(); ++slot) slots.push_back(&line.Child(slot));
  }
  return slots;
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
  // Clears the old mark before setting the new one: in the other order, pressing the selected slot
  // again would leave it unmarked.
  if (cur_slot) SelectSlot(*cur_slot, false);
  SelectSlot(slot, true);
  cur_flag = flag;
}

void UIClubFlag::SaveFlag() {
  if (OnChangeFlag) OnChangeFlag(cur_flag);
  CloseSelf();
}

}  // namespace game
