/*
 * Answers scripts' questions about events and lets them steer the quest windows. Most questions
 * name a kind of event, look it up in the hub and give false, 0 or None if there is none, so a
 * script needn't check first. Ask and AskProgress make such functions out of a test on the event
 * or on its progress. GvntNatives registers everything under its script name, together with the
 * window types whose fields and methods scripts may use.
 */
#include "events/natives/gvnt_natives.h"

#include <algorithm>

#include "common/g.h"
#include "events/boards/ui_gvnt_quest_tasks.h"
#include "events/geo_society/geo_society_windows.h"
#include "events/gvnt_hub.h"
#include "events/progress/gvnt_special_progress_conf.h"
#include "events/ui/gvnt_helper.h"
#include "ui/natives/scene_natives.h"
#include "ui/ui.h"

namespace game {
namespace {

const GvntBase* Find(EnumGvntType type) {
  return G::self->gvnt_hub->FindAvailable(type);
}

// Ask puts the question to the newest event of a kind: false where there is none.
template <auto test>
bool Ask(EnumGvntType gvnt_type) {
  // The test is a template argument, not a parameter, so each instance is a plain function of the
  // event type that can be registered directly.
  const GvntBase* const gvnt = Find(gvnt_type);
  return gvnt && test(*gvnt);
}
// The same for a member function of the event's progress, which is called through its pointer.
template <auto test>
bool AskProgress(EnumGvntType gvnt_type) {
  const GvntBase* const gvnt = Find(gvnt_type);
  return gvnt && (gvnt->progress().*test)();
}

bool CanBeProlonged(const GvntBase& gvnt) {
  return UIGvntHelper::CanBeProlonged(gvnt, false);
}
// The time itself serves as the mark: zero means that the event has not been extended
// automatically. Script_IsGvntProlonged reads a separate time in the same way.
bool WasAutoExtended(const GvntBase& gvnt) {
  return gvnt.progress().GetAutoProlongTime() != 0;
}

// This one looks the event up with FindAllowed, not with Find as its neighbours do, so it can't
// simply be replaced by AskProgress.
bool Script_IsGvntProlonged(EnumGvntType gvnt_type) {
  const GvntBase* const gvnt = G::self->gvnt_hub->FindAllowed(gvnt_type);
  return gvnt && gvnt->progress().GetProlongTime() != 0;
}

// A result of 0 stands both for no event and for one without time left.
std::uint32_t Script_GvntSecondsLeft(EnumGvntType gvnt_type) {
  const GvntBase* const gvnt = Find(gvnt_type);
  return gvnt ? gvnt->SecondsLeft() : 0;
}

// GvntGetRewardsClaimed counts by where the event's progress comes from.
std::int32_t Script_GvntGetRewardsClaimed(EnumGvntType gvnt_type) {
  const GvntBase* const gvnt = Find(gvnt_type);
  if (!gvnt) return 0;
  const GvntProgress& progress = gvnt->progress();
  const IGvntProgressConf* const conf = progress.conf.get();
  // Shops and debug configurations are counted by their current progress, exchanges by the rewards
  // claimed, and the rest give 0. The shop test comes first, so an exchange that also calls itself
  // a shop would be counted by progress.
  if (conf->IsShop() || dynamic_cast<const GvntProgressConfDebug*>(conf)) return progress.GetCurrentProgress();
  return dynamic_cast<const GvntProgressExchange*>(conf) ? progress.GetRewardsClaimed() : 0;
}

EnumGvntType Script_GvntGetActive() {
  const GvntBase* const gvnt = G::self->gvnt_hub->GetActive();
  return gvnt ? gvnt->info.type : EnumGvntType::None;
}

// A lesson asks this of its own event, though a newer one may run.
bool Script_GvntHasTakenBack() {
  // Both conditions must hold for the same event; one that is taught and another that has taken
  // back don't add up to true.
  return std::ranges::any_of(G::self->gvnt_hub->available, [](const GvntBase* gvnt) {
    return GvntExtensions::IsBeingTaught(*gvnt) && UIGvntHelper::HasTakenBack(*gvnt);
  });
}

// Gives -1 if there is no hub or it has no progress, which keeps that case apart from 0 used
// events.
std::int32_t Script_GetAmountUsedGvnt() {
  const GvntHub* const hub = G::self->gvnt_hub.Get();
  return hub && hub->progress ? hub->progress->GetAmountUsedGvnt() : -1;
}

// A mask that is already open is reused and just changes its mode, so repeated calls don't stack
// masks. A new one is opened synchronously because SetMode needs it at once.
void Script_GvntTutorialShowQuestsMask(EnumGvntQuestTutorialMask mode) {
  UIGvntQuestsTutorialMask* mask = UI::Find<UIGvntQuestsTutorialMask>();
  (mask ? *mask : UI::OpenSync<UIGvntQuestsTutorialMask>()).SetMode(mode);
}

// Closes each mask that is found, not just the first; with none open it does nothing.
void Script_GvntTutorialHideQuestsMask() {
  for (UIGvntQuestsTutorialMask* mask : UI::FindAll<UIGvntQuestsTutorialMask>()) mask->CloseSelfImmediately();
}

// Fixes the page at compile time, so that ShowQuests and ShowRewards can be separate script
// methods without an argument.
template <UIGvntQuestTasks::PageKind kind>
void ShowPage(UIGvntQuestTasks& window) {
  window.SetPage(kind);
}

SceneObject* GetThemeButton(UIGeoSocietyChoseTheme&, std::uint32_t /*theme_id*/) {
  return nullptr;  // themes are chosen in the square itself
}

}  // namespace

// Script names and C++ names differ in places: DemonstrateDecor calls DemonstrateRewards, and
// GvntMainProgressComplete asks IsProgressCompleted. The strings have to stay as scripts use them.
const NativeList& GvntNatives() {
  using enum UIGvntQuestTasks::PageKind;
  // Built once, at the first call; later calls return the same list.
  static const NativeList natives{
      Fn("GvntHasSeenIntro", AskProgress<&GvntProgress::HasSeenIntro>, {"gvnt_type"}),
      Fn("GvntIsTutorialComplete", Ask<GvntExtensions::IsTutorialComplete>, {"gvnt_type"}),
      Fn("GvntTutorialShowQuestsMask", Script_GvntTutorialShowQuestsMask, {"mode"}),
      Fn("GvntTutorialHideQuestsMask", Script_GvntTutorialHideQuestsMask),
      Fn("GvntHasTakenBack", Script_GvntHasTakenBack),
      Fn("GvntMainProgressComplete", AskProgress<&GvntProgress::IsProgressCompleted>, {"gvnt_type"}),
      Fn("GvntIsActive", Ask<GvntExtensions::IsActive>, {"gvnt_type"}),
      Fn("GvntIsFinishedOrTimedOut", Ask<GvntExtensions::IsFinishedOrTimedOut>, {"gvnt_type"}),
      Fn("GvntWasAutoExtended", Ask<WasAutoExtended>, {"gvnt_type"}),
      Fn("IsGvntProlonged", Script_IsGvntProlonged, {"gvnt_type"}),
      Fn("GvntSecondsLeft", Script_GvntSecondsLeft, {"gvnt_type"}),
      Fn("GvntCanBeProlonged", Ask<CanBeProlonged>, {"gvnt_type"}),
      Fn("GvntGetRewardsClaimed", Script_GvntGetRewardsClaimed, {"gvnt_type"}),
      Fn("GvntGetActive", Script_GvntGetActive),
      Fn("GetAmountUsedGvnt", Script_GetAmountUsedGvnt),
      WindowType<UIGvntShopBase>("UIGvntShopBase")
          .ReadOnly<&UIGvntShopBase::is_demonstrating_rewards>("is_demonstrating_rewards")
          .Method<&UIGvntShopBase::DemonstrateRewards>("DemonstrateDecor")
          .Method<&UIGvntShopBase::SetReopenShop>("SetReopenShop", {"value"}),
      WindowType<UIGvntQuestTasks>("UIGvntQuestTasks")
          .Field<&UIGvntQuestTasks::tutorial_mode>("tutorial_mode")
          .Method("ShowQuests", ShowPage<Quests>)
          .Method("ShowRewards", ShowPage<Rewards>),
      Cls<UIGeoSocietyChoseTheme>("UIGeoSocietyChoseTheme", "UIWindow")
          .Method("GetThemeButton:Transform", GetThemeButton, {"theme_id"}),
  };
  return natives;
}

}  // namespace game
