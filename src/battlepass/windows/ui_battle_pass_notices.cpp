/*
 * Fills the notices for the start and the end of a season, and hands out the rewards that were
 * still due. Each notice sets the shared layout paths before the base Start runs and writes its
 * texts after it. With rewards due, the button, the cross, the background and the back key all
 * lead to GiveRewards, which starts one coroutine. That hides the panel, shows boxes one after the
 * other, passes on what is left together, and closes the window last.
 */
#include "battlepass/windows/ui_battle_pass_notices.h"

#include <algorithm>

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/battle_pass_schedule.h"
#include "battlepass/windows/ui_battle_pass_all_rewards.h"
#include "battlepass/windows/ui_battle_pass_booster_box.h"
#include "common/g.h"
#include "common/l.h"
#include "progression/inventory/inventory.h"
#include "records/progression/rewards.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/widgets/timer_view.h"

namespace game {
namespace {

const UINotice::Paths PLATE{.panel = "plate_anchor/plate_anim", .message = "text"};
constexpr const char* SECOND_PLATE = "plate_anchor/plate_anim/top_message_container_01/plate_02";
constexpr float SHOW_DELAY = 0.5f;

// ComesAnother tells whether a season follows. The servers always have one; the player's own come once each.
bool ComesAnother() {
  const BattlePassHub& hub = *G::self->battle_pass_hub;
  // One of the player's own seasons is still to come if its record exists and it is not known to
  // be finished or timed out. An id for which FindAvailable gives nothing therefore counts as
  // still to come.
  return hub.schedule->IsUnlocked() || std::ranges::any_of(hub.config.individual, [&](std::uint32_t id) {
           const BattlePass* const own = hub.FindAvailable(id);
           return hub.configs.Find<ProtoBattlePass>(id) && !(own && own->IsFinishedOrTimedOut());
         });
}

}  // namespace

void UIBattlePassIntro::Start() {
  paths = PLATE;
  // With a caption in own_texts no season is looked for; without one, a notice that finds no
  // season closes at once.
  const bool is_announced = !own_texts.caption.empty();
  if (!is_announced && !FindSeason()) return CloseSelf();
  if (row && row->has_own_texts) ShowSecondMessage();
  if (is_announced) {
    UINotice::Start();
    return SetTexts(own_texts.title, own_texts.message, own_texts.caption);
  }
  // Has to be set before the base Start. It stays unset when the hub has no such season available.
  if (const BattlePass* pass = G::self->battle_pass_hub->FindAvailableByProtoId(conf->id))
    seconds_left = [pass] { return pass->SecondsLeft(); };
  UINotice::Start();
  SetTexts(conf->name(), GetDescription(), L::T("Приступить"));
}

// ShowSecondMessage does nothing where the layout has no place for the message.
void UIBattlePassIntro::ShowSecondMessage() {
  const Place text = FindPart(SECOND_PLATE + std::string("/text"));
  if (!text) return;
  // An announced notice skips FindSeason, so conf may be null here.
  const auto* const texts = conf ? BattlePassExtensions::GetTexts(*conf) : nullptr;
  if (texts)
    text.Write(texts->welcome_text2());
  else
    Part(SECOND_PLATE).Hide();
}

std::string UIBattlePassIntro::GetDescription() const {
  // Called only after FindSeason has succeeded, so conf needs no test here.
  const auto* texts = row && row->has_own_texts ? BattlePassExtensions::GetTexts(*conf) : nullptr;
  return texts ? texts->welcome_text1() : L::T("Получите уникальные декорации, ценные бустеры и другие награды!");
}

void UIBattlePassIntro::OnTimeRunOut() {
  UINotice::OnTimeRunOut();
  Place(timer->Owner()).Write(L::T("Закончен"));
}

void UIBattlePassEnding::Start() {
  paths = PLATE;
  UINotice::Start();
  std::string message = L::T("Сезон завершен и действие бонусов закончилось.");
  if (ComesAnother())
    message = L::T(
        "Сезон завершен и действие бонусов закончилось. Но скоро начнется новый сезон, в котором вас будут ждать "
        "новые награды!");
  SetTexts(L::T("Сезон завершен"), message, L::T("Продолжить"));
}

void UIBattlePassEndingWithRewards::Start() {
  paths = PLATE;
  UINotice::Start();
  SetTexts(L::T("Сезон закончился!"), L::T("Получите все заработанные награды!"), L::T("Продолжить"));
  PanelPart(paths.button).OnPress([this] { GiveRewards(); });
  PanelPart(paths.close).OnPress([this] { GiveRewards(); });
}

bool UIBattlePassEndingWithRewards::OnAndroidBack() {
  GiveRewards();
  return true;
}

void UIBattlePassEndingWithRewards::GiveRewards() {
  // The exchange answers the old value, so a second press or click during the handing out does
  // nothing.
  if (std::exchange(is_handing_out, true)) return;
  anims->HideUI();
  StartRoutine(AnimGiveRewards());
}

// Decors show in the world, unless everything is shown by itself.
Task<void> UIBattlePassEndingWithRewards::AnimGiveRewards() {
  co_await NextFrame{};
  // A missing helper counts as nothing playing, and the wait ends at once.
  const auto is_hidden = [playing = anims->helper] { return !playing || !playing->IsPlayingAnything(); };
  co_await Until{is_hidden};
  Configs& configs = *G::self->conf;
  SettledItems others;
  for (const auto& [item, given] : rewards) {
    // The order of the tests matters. A box opens with its contents in either mode. Of a box, a
    // decor and coins, without is_one_by_one, the box gets its window, the decor is passed over
    // and only the coins reach others.
    if (const auto* box = configs.Find<ProtoBoosterBox>(item.proto_id))
      co_await ShowBoosterBox(*box, given);
    else if (row && row->is_one_by_one)
      co_await ShowReward(*battle_pass, item);
    else if (!configs.Find<ProtoBattlePassCutsceneItem>(item.proto_id))
      others.push_back(item);
  }
  if (others.empty())
    after_collect_all();
  else
    UIBattlePassAllRewards::Open(others, after_collect_all);
  CloseSelfImmediately();
}

Task<void> UIBattlePassEndingWithRewards::ShowBoosterBox(const ProtoBoosterBox& box, SettledItems contents) {
  co_await Seconds{SHOW_DELAY};
  // Shared with the callback, which may still write to it after this coroutine is gone.
  const auto is_closed = std::make_shared<bool>(false);
  // Icon 1 of the record becomes 0 for the window, and icon 0 becomes -1.
  UIBattlePassBoosterBox::Show(*battle_pass->GetProto(), int(box.icon) - 1, std::move(contents), nullptr,
                               [is_closed] { *is_closed = true; });
  // A plain pointer is enough, since is_closed lives in this frame for as long as the wait lasts.
  const auto is_closed_now = [closed = is_closed.get()] { return *closed; };
  co_await Until{is_closed_now};
}

Task<void> UIBattlePassEndingWithRewards::ShowReward(BattlePass& pass, ItemAmount reward) {
  co_await Seconds{SHOW_DELAY};
  const auto is_closed = std::make_shared<bool>(false);
  // The next reward waits for this callback, so the window has to call it however it is closed.
  pass.OpenRewardUI(reward, UIBattlePassRewardBase::DEFAULT_TITLE_TEXT, UIBattlePassRewardBase::DEFAULT_BOTTOM_TEXT,
                    [is_closed] { *is_closed = true; });
  const auto is_closed_now = [closed = is_closed.get()] { return *closed; };
  co_await Until{is_closed_now};
}

}  // namespace game
