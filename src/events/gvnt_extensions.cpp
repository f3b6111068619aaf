#include "events/gvnt_extensions.h"

#include <algorithm>
#include <array>

#include "common/g.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_hub.h"
#include "events/mahjong/mahjong_level_sequence.h"
#include "events/mahjong/mahjong_level_sequence_manager.h"
#include "events/merge/merge_field.h"
#include "events/merge/merge_field_bin.h"
#include "events/merge/merge_fields_manager.h"
#include "events/progress/gvnt_special_progress.h"
#include "events/ui/gvnt_helper.h"
#include "progression/global_quests/global_quest_system.h"
#include "progression/inventory/inventory.h"
#include "progression/rewards/mystery_box_controller.h"
#include "records/events/mahjong_field.h"
#include "records/events/merge_field.h"
#include "records/events/rewards.h"
#include "records/progression/rewards.h"
#include "records/shared/contextual_tutorials.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "tutorials/tutorial.h"
#include "ui/ui.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

constexpr std::uint32_t FIVE_DAYS = 5 * 24 * 60 * 60;

// Lesson is one of the three tutorials that an event may have, with the limit that remembers it.
struct Lesson {
  std::uint32_t (IGvntWithTutorial::*id)() const;
  EnumLimit limit;
};
constexpr Lesson INTRO{&IGvntWithTutorial::GetTutorialId, EnumLimit::gvnt_tutored},
    ADDITIONAL{&IGvntWithTutorial::GetAdditionalTutorialId, EnumLimit::gvnt_additional_tutored},
    SPECIAL_SHOP{&IGvntWithTutorial::GetSpecialShopTutorialId, EnumLimit::gvnt_special_shop_tutored};

std::uint32_t TutorialOf(const GvntBase& gvnt, const Lesson& lesson) {
  const auto* const teaching = dynamic_cast<const IGvntWithTutorial*>(&gvnt);
  return teaching ? (teaching->*lesson.id)() : 0;
}

bool IsTaught(const GvntBase& gvnt, const Lesson& lesson) {
  return TutorialOf(gvnt, lesson) == 0 || gvnt.hub.limits->IsMax({lesson.limit, gvnt.info.id});
}

// A lesson that a level has cut off keeps its state.
bool IsBeingTaught(const GvntBase& gvnt, const Lesson& lesson) {
  const std::uint32_t id = TutorialOf(gvnt, lesson);
  Tutorial& tutorial = *gvnt.hub.tutorial;
  return id != 0 && tutorial.IsBusy() && tutorial.GetTutorialState(id) == EnumTutorialState::Active;
}

// The hub outlives its events, and a tutorial ends before both.
void Teach(GvntBase& gvnt, const Lesson& lesson, std::function<void()> on_complete,
           std::function<void()> push_arguments = nullptr) {
  const auto remember = [gvnt = &gvnt, limit = lesson.limit, on_complete = std::move(on_complete)] {
    gvnt->hub.limits->Inc({limit, gvnt->info.id}, gvnt->hub.GetTime());
    if (on_complete) on_complete();
  };
  gvnt.hub.tutorial->RunTutorial(
      TutorialOf(gvnt, lesson),
      {.on_complete = remember, .push_arguments = std::move(push_arguments), .force_run = true});
}

// FieldOf returns null for an event without a merge field.
MergeField* FieldOf(const GvntBase& gvnt) {
  const auto* const merge = dynamic_cast<const IActivityWithMergeField*>(&gvnt);
  return merge ? &gvnt.hub.merge_fields->GetField(merge->GetFieldId()) : nullptr;
}

template <class Visit>
void ForeachLevelSequence(const GvntBase& gvnt, Visit visit) {
  const auto* const mahjong = dynamic_cast<const IActivityWithMahjongLevelSequence*>(&gvnt);
  for (std::size_t i = 0; mahjong && i < mahjong->GetLevelSequencesCount(); ++i)
    if (const std::uint32_t id = mahjong->GetLevelSequenceIdAt(i); gvnt.hub.configs->Find<ConfMahjongFieldSequence>(id))
      visit(id);  // an event may have no bonus levels
}

}  // namespace

std::uint32_t GvntExtensions::GetId(const IGvnt& gvnt) {
  return gvnt.Info().id;
}

bool GvntExtensions::IsIncoming(const IGvnt& gvnt) {
  return gvnt.Info().status == EnumGvntStatus::Incoming;
}

// The status may stay Active beyond the end, until the schedule is asked again. The time that is left doesn't.
bool GvntExtensions::IsActive(const IGvnt& gvnt) {
  return gvnt.SecondsLeft() > 0;
}

bool GvntExtensions::IsFinished(const IGvnt& gvnt) {
  return gvnt.Info().status == EnumGvntStatus::Finished;
}

bool GvntExtensions::IsFinishedOrTimedOut(const IGvnt& gvnt) {
  return !IsActive(gvnt);
}

bool GvntExtensions::IsReadyForPlayer(const GvntBase& gvnt) {
  const auto* const cutscenes = dynamic_cast<const IGvntWithCutscenes*>(&gvnt);
  return !cutscenes || cutscenes->GetCutsceneIntro() == 0 || gvnt.progress().HasSeenIntro();
}

bool GvntExtensions::IsReadyForM3(const GvntBase& gvnt) {
  return IsReadyForPlayer(gvnt) && IsTutorialComplete(gvnt);
}

bool GvntExtensions::GoesOnWhenWon(const GvntBase& gvnt) {
  const auto* const mansion = dynamic_cast<const IGvntDecorateMansion*>(&gvnt);
  return mansion && gvnt.ui_actions.Has(gvnt.ui_actions_conf.special_shop) &&
         (mansion->GetSpecialShopId() != 0 ||
          !gvnt.hub.configs->Get<ConfGvntDecorShop>(mansion->GetShopId()).periodic_exchange_sequence.empty());
}

bool GvntExtensions::IsSpecialShopMode(const GvntBase& gvnt) {
  if (!GoesOnWhenWon(gvnt) || !gvnt.progress().IsProgressCompleted()) return false;
  const auto* const cutscenes = dynamic_cast<const IGvntWithCutscenes*>(&gvnt);
  return !cutscenes || cutscenes->GetCutsceneComplete() == 0 || gvnt.progress().HasSeenComplete();
}

// On the last day the special shop may be empty for good.
bool GvntExtensions::HasMoreToWin(const GvntBase& gvnt) {
  const GvntProgress& progress = gvnt.progress();
  if (!progress.IsProgressCompleted()) return true;
  if (!GoesOnWhenWon(gvnt)) return false;
  GvntSpecialProgress& special = gvnt.hub.special_progress->GetProgress(gvnt);
  return progress.GetPeriodicRewardsCount() > 0 || !special.IsProgressCompleted() || special.WillReset();
}

bool GvntExtensions::HasSuccessor(const GvntBase& gvnt) {
  const GvntBase* const newest = gvnt.hub.FindAvailable(gvnt.info.type);
  return newest && newest != &gvnt && newest->progress().HasBeenStarted() &&
         newest->progress().GetStartTime() >= gvnt.progress().GetStartTime();
}

bool GvntExtensions::HasSoonFinishingGvnt(const GvntHub& hub) {
  return std::ranges::any_of(hub.available,
                             [](const IGvnt* gvnt) { return IsActive(*gvnt) && gvnt->SecondsLeft() <= FIVE_DAYS; });
}

IGvntDecorateFestivalSquare* GvntExtensions::WithFestivalSquare(IGvnt& gvnt) {
  auto* const square = dynamic_cast<IGvntDecorateFestivalSquare*>(&gvnt);
  return square && !square->GetThemesList().empty() ? square : nullptr;
}

bool GvntExtensions::HasSpecialOfferGroupXMyltiply(const IGvntCollectingCurrency& gvnt) {
  return gvnt.GetSpecialOfferGroupXMultiply() != EnumSpecialOfferGroup::None;
}

bool GvntExtensions::IsPassed(const ConfGvntCheckpoint& checkpoint, const GvntProgress& progress) {
  return progress.GetCurrentProgress() >= std::int32_t(checkpoint.progress_required);
}

bool GvntExtensions::HasNewCheckpoints(const GvntBase& gvnt) {
  const auto* const with_checkpoints = dynamic_cast<const IGvntWithCheckpoints*>(&gvnt);
  if (!with_checkpoints) return false;
  const GvntProgress& progress = gvnt.progress();
  const std::vector<ConfGvntCheckpoint>& checkpoints = with_checkpoints->GetCheckpoints();
  for (std::size_t i = 0; i < checkpoints.size(); ++i)
    if (IsPassed(checkpoints[i], progress) && !progress.IsCheckpointSeen(std::int32_t(i))) return true;
  return false;
}

const ConfMergeFieldVFX& GvntExtensions::GetMergeFieldVFXSpec(const GvntBase& gvnt) {
  Configs& configs = *gvnt.hub.configs;
  const auto* const merge = dynamic_cast<const IActivityWithMergeField*>(&gvnt);
  const auto* const own =
      merge ? configs.Find<ConfMergeFieldVFX>(configs.Get<ConfMergeField>(merge->GetFieldId()).vfx_assets) : nullptr;
  return own ? *own : SettingsOf<ConfMergeFieldVFX>(configs, "@gvnt/merge_field_vfx_default");
}

// Tutorials

LimitId GvntExtensions::GvntTutorialLimitId(const IGvnt& gvnt) {
  return {INTRO.limit, GetId(gvnt)};
}

LimitId GvntExtensions::GvntAdditionalTutorialLimitId(const IGvnt& gvnt) {
  return {ADDITIONAL.limit, GetId(gvnt)};
}

LimitId GvntExtensions::GvntSpecialShopTutorialLimitId(const IGvnt& gvnt) {
  return {SPECIAL_SHOP.limit, GetId(gvnt)};
}

bool GvntExtensions::IsTutorialActive(const GvntBase& gvnt) {
  return IsBeingTaught(gvnt, INTRO);
}

bool GvntExtensions::IsTutorialComplete(const GvntBase& gvnt) {
  return IsTaught(gvnt, INTRO);
}

void GvntExtensions::RunTutorial(GvntBase& gvnt) {
  Teach(gvnt, INTRO, [gvnt = &gvnt] {
    UIGvntHelper::AnalyticsLogAction(*gvnt, "tutorial_end");
    // The lesson may follow a cutscene, and show no window that would lead back.
    if (!UI::HaveOpenWindowOrDialog()) G::self->idle_mode->IdleHudShowOrOpen();
  });
}

void GvntExtensions::MarkIntroTutorialAsComplete(GvntBase& gvnt) {
  gvnt.hub.limits->Inc(GvntTutorialLimitId(gvnt), gvnt.hub.GetTime());
}

bool GvntExtensions::IsAdditionalTutorialActive(const GvntBase& gvnt) {
  return IsBeingTaught(gvnt, ADDITIONAL);
}

bool GvntExtensions::IsAdditionalTutorialComplete(const GvntBase& gvnt) {
  return IsTaught(gvnt, ADDITIONAL);
}

void GvntExtensions::RunAdditionalTutorial(GvntBase& gvnt, std::function<void()> on_complete,
                                           std::function<void()> push_arguments) {
  Teach(gvnt, ADDITIONAL, std::move(on_complete), std::move(push_arguments));
}

bool GvntExtensions::IsSpecialShopTutorialActive(const GvntBase& gvnt) {
  return IsBeingTaught(gvnt, SPECIAL_SHOP);
}

bool GvntExtensions::IsSpecialShopTutorialComplete(const GvntBase& gvnt) {
  return IsTaught(gvnt, SPECIAL_SHOP);
}

void GvntExtensions::RunSpecialShopTutorial(GvntBase& gvnt, std::function<void()> on_complete) {
  Teach(gvnt, SPECIAL_SHOP, std::move(on_complete));
}

void GvntExtensions::PostponeReminder(const GvntBase& gvnt) {
  const std::uint32_t now = gvnt.hub.GetTime();
  for (const LimitId pause :
       {LimitId(EnumLimit::gvnt_shop_reminder_pause), LimitId(EnumLimit::gvnt_shop_reminder_long_pause),
        LimitId(EnumLimit::reminder_session, gvnt.info.id)})
    gvnt.hub.limits->IncIfNotMax(pause, now);
}

bool GvntExtensions::IsBeingTaught(const GvntBase& gvnt) {
  const auto runs = [&](const Lesson& lesson) { return game::IsBeingTaught(gvnt, lesson) && !IsTaught(gvnt, lesson); };
  if (std::ranges::any_of(std::array{INTRO, ADDITIONAL, SPECIAL_SHOP}, runs)) return true;
  const auto* const teaching = dynamic_cast<const IGvntWithContextualTutorials*>(&gvnt);
  return teaching && gvnt.hub.tutorial->IsBusy() &&
         std::ranges::any_of(teaching->GetContextualTutorials(), [&](const ConfContextualTutorial& tutorial) {
           return gvnt.hub.tutorial->GetTutorialState(tutorial.tutorial_id) == EnumTutorialState::Active;
         });
}

// Resets

void GvntExtensions::ResetQuestTaskSlots(GvntWithQuestRewards& gvnt) {
  for (const ConfGvntQuestTaskSlot& slot : gvnt.GetQuestTaskSlots()) {
    if (slot.quest_sequence != 0)
      gvnt.hub.global_quests->ResetQuestSequence(slot.quest_sequence);
    else if (slot.quest_id != 0)
      gvnt.hub.global_quests->ResetQuest(slot.quest_id);
  }
}

void GvntExtensions::ResetMergeField(GvntBase& gvnt) {
  MergeField* const field = FieldOf(gvnt);
  if (!field) return;
  const GvntHub& hub = gvnt.hub;
  field->Clear();
  for (const std::uint32_t item : field->conf.allowed_items)  // goals have some that were never exchanged
    UIGvntHelper::RemoveCurrency(*hub.inventory, item);
  if (field->conf.use_bin) MergeFieldBin(field->tag(), field->conf.bin_spec, *hub.limits, hub.GetTime).Reset();
  for (const std::uint32_t id : field->conf.allowed_mystery_boxes)
    if (const auto* const box = hub.configs->Find<ProtoMysteryBox>(id))
      MysteryBoxController::ResetRandomSeed(*box, *hub.limits, hub.GetTime);
}

void GvntExtensions::SetMergeFieldInitialState(GvntBase& gvnt) {
  if (MergeField* const field = FieldOf(gvnt)) field->InitDefaultCells();
}

void GvntExtensions::ResetLevelSequences(GvntBase& gvnt) {
  ForeachLevelSequence(gvnt, [&](std::uint32_t id) { gvnt.hub.mahjong_level_sequences->GetLevelSequence(id).Clear(); });
}

// ClearLevelSequences skips sequences that were never played: they need no cleaning.
void GvntExtensions::ClearLevelSequences(GvntBase& gvnt) {
  ForeachLevelSequence(gvnt, [&](std::uint32_t id) {
    if (MahjongLevelSequence* const sequence = gvnt.hub.mahjong_level_sequences->FindLevelSequence(id))
      sequence->Clear();
  });
}

void GvntExtensions::ResetContextualTutorials(GvntBase& gvnt) {
  const auto* const teaching = dynamic_cast<const IGvntWithContextualTutorials*>(&gvnt);
  if (!teaching) return;
  for (const ConfContextualTutorial& tutorial : teaching->GetContextualTutorials())
    gvnt.hub.tutorial->SetTutorialState(tutorial.tutorial_id, EnumTutorialState::Inactive);
}

}  // namespace game
