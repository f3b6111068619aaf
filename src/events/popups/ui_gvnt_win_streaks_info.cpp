#include "events/popups/ui_gvnt_win_streaks_info.h"

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "events/families/gvnt_win_streaks_rewards.h"
#include "progression/inventory/limits.h"
#include "progression/rewards/mystery_box_controller.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "ui/place.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {
namespace {

const std::string kBar = "object_pivot/progressbar_anim/";

}  // namespace

void UIGvntWinStreaksInfo::SafeStart() {
  Part("object_pivot/object_anim/title/text").Write(base_gvnt->GetTitle());
  Part("object_pivot/object_anim/bottom_message_container/text_enter").Write(GetText());
  Part("object_pivot/object_anim/close_btn").OnPress([this] { CloseSelf(); });
  Part("object_pivot/object_anim/green_btn/image/text").Write(L::T("Играть"));
  Part("object_pivot/object_anim/green_btn").OnPress([this] { CloseSelf(); });
  if (!row->is_mahjong) InitIcons();
  SetupProgress();
  SetupRewards();
}

std::string UIGvntWinStreaksInfo::GetText() const {
  const std::string own = base_gvnt->texts.win_streaks_info_text();
  if (!own.empty()) return own;
  return L::T("Проходите уровни подряд без проигрышей и получайте больше {0} за каждый из них",
              {base_gvnt->texts.resource_in_genitive_case()});
}

void UIGvntWinStreaksInfo::InitIcons() {
  const GvntBoxSize box = SizeOfBox(dynamic_cast<const GvntWinStreaksRewards&>(*base_gvnt), current_reward.proto_id);
  for (int reward = 1; reward <= 3; ++reward)
    for (int size = 0; size < 3; ++size)
      if (const Place image = FindPart(kBar + Format("rewards/reward_0{0}/image/image_0{1}", {reward, size + 1})))
        image.Show(int(box) == size);
}

void UIGvntWinStreaksInfo::SetupProgress() {
  auto& bar = LinearSmoothProgressBar::Setup(Part(kBar + "progressbar"));
  bar.SetProgress(max_progress == 0 ? 0 : float(current_progress) / float(max_progress), false);
  const Place circles = Part(kBar + "plate_circles");
  for (int i = 0; i < circles->ChildCount(); ++i) {
    const Place circle = circles[Format("progress_circle_0{0}", {i + 1})];
    circle.Show();
    if (i <= int(current_progress)) circle.As<Animator>().SetTrigger("open");
  }
}

void UIGvntWinStreaksInfo::SetupRewards() {
  const Place rewards = Part(kBar + "rewards");
  for (int i = 0; i < rewards->ChildCount(); ++i) {
    const Place reward = rewards[Format("reward_0{0}", {i + 1})];
    reward.Show();
    reward.As<Animator>().SetTrigger(current_reward.amount == i + 1 ? "open_with_vfx" : "open");
    if (row->is_mahjong) reward["image/text"].Write(Format("x{0}", {GetCurrentRewardAmount(i + 1)}));
  }
}

// GetCurrentRewardAmount returns as much as so many boxes hold; none of them is opened.
std::int64_t UIGvntWinStreaksInfo::GetCurrentRewardAmount(int slot_number) const {
  const G& g = *G::self;
  const auto* box = g.conf->Find<ProtoMysteryBox>(current_reward.proto_id);
  if (!box) return slot_number;
  std::int64_t amount = 0;
  for (int i = 0; i < slot_number; ++i)
    for (const ItemAmount& item : MysteryBoxController::Pick(*box, *g.limits, G::GetTimeStamp)) amount += item.amount;
  return amount;
}

}  // namespace game
