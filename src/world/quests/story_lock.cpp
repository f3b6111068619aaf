/*
 * Works out how many tasks and stars still separate the player from the end of the story's
 * opening, and announces that a feature is held back. The count is made afresh for each query by
 * walking the quest graph backwards, and CheckState uses only its stars. An announcement is picked
 * from the records gathered in the constructor, then shown directly or through the manager that
 * all locks share, which waits a second first. Both ways meet in ShowAnnouncement, which chooses
 * between the feature's own window and the common one.
 */
#include "world/quests/story_lock.h"

#include <algorithm>
#include <memory>

#include "common/g.h"
#include "common/l.h"
#include "common/settings.h"
#include "core/log.h"
#include "progression/record_names.h"
#include "services/announcements/announcement_subjects.h"
#include "services/service_windows.h"
#include "ui/dialogs/ui_notice.h"
#include "ui/ui.h"
#include "ui/windows/ui_attention.h"
#include "world/idle/game_mode_idle.h"
#include "world/quests/quest_system.h"
#include "world/story/story.h"

namespace game {
namespace {

// StoryOpening names the quest that ends a story's opening.
struct StoryOpening {
  std::string_view story, chapter, quest;
};
// The row is found by the story's strid. The chapter has to be the one that contains the quest,
// because the count starts there and only goes back. A story without a row logs an error and
// counts as zero, so it holds nothing back.
constexpr StoryOpening STORY_OPENINGS[] = {
    {"@story/story", "@story/01/intro/intro", "@quest/01/intro/0080_remove_web"},
    {"@story/story_alt_2021", "@story/beginning_2_0/part_01/01",
     "@quest/beginning_2_0/part_01/01/01_01_010_renovate_livingroom"},
    {"@story/story_alt_2023", "@story/beginning_2_1/part_01/01",
     "@quest/beginning_2_0/part_01/01/01_01_010_renovate_livingroom"},
};

}  // namespace

StoryLockBase::StoryLockBase(Configs* configs, IInventory* inventory, IsFeature is_feature)
    : configs(configs), player_inventory(inventory) {
  // Without configs the map and the settings stay empty, and IsLockEnabled answers false.
  if (!configs) return;
  SetupConfToAnnouncement(is_feature);
  settings = configs->Find<ConfStoryLockSettings>("@announcements/settings_story_lock");
}

// The test comes in as a function because only the derived template knows the record type. If
// several announcements share a subject, try_emplace keeps the first. The map points into configs,
// so those records must outlive the lock.
void StoryLockBase::SetupConfToAnnouncement(IsFeature is_feature) {
  configs->Foreach<ConfAnnouncementStoryLock>([&](const ConfAnnouncementStoryLock& conf) {
    if (is_feature(*configs, conf.subject.proto)) conf_to_announcement.try_emplace(conf.subject.proto, &conf);
  });
}

Story* StoryLockBase::story() {
  return G::self ? G::self->main_story : nullptr;
}

// A missing settings record counts as enabled.
bool StoryLockBase::IsLockEnabled() const {
  return Settings::USE_STORY_LOCK && configs && (!settings || settings->enabled);
}

// CanOpen is the answer while the lock is on and stars are still to be spent, Open in all other
// cases, including a lock without an inventory. Free tasks alone give zero stars and so hold
// nothing.
StoryLockState StoryLockBase::CheckState(std::uint32_t) const {
  return IsLockEnabled() && IsHeldByStory() ? StoryLockState::CanOpen : StoryLockState::Open;
}

StoryLockBase::QuestReq StoryLockBase::GetRequirementsToCompleteStory() const {
  if (!story() || story()->IsComplete() || !story()->quests->GetCurrentPack()) return {};
  const std::string& strid = story()->story_proto->strid;
  const auto opening = std::ranges::find(STORY_OPENINGS, strid, &StoryOpening::story);
  if (opening != std::end(STORY_OPENINGS)) return CountRequirementsToCompleteQuest(opening->chapter, opening->quest);
  Log::Error("Suspicious story in StoryLock: " + strid);
  return {};
}

// CountRequirementsToCompleteQuest counts backwards from the quest to the beginning of the player's chapter. If the
// quest is gone, or no way leads to it any more, its whole chapter counts; if the chapter is gone, there is nothing to
// wait for. A player who has done the quest waits for nothing either, whatever an update has put before it.
StoryLockBase::QuestReq StoryLockBase::CountRequirementsToCompleteQuest(std::string_view chapter,
                                                                        std::string_view quest) const {
  const std::uint32_t quest_id = Configs::ID(quest);
  if (const Quest* opening = story()->quests->GetById(quest_id); opening && opening->IsComplete()) return {};
  const std::int32_t current_index = story()->GetCurrentChapterRef().sequential_index;
  QuestReq sum;
  // With the quest in chapter 5 and the player in chapter 3, this visits 5, 4 and 3. If the player
  // is already past the quest's chapter, the loop never runs and the sum stays zero.
  for (auto ref = Story::ChapterRef::Get(*story()->story_proto, Configs::ID(chapter));
       ref.IsValid() && ref.sequential_index >= current_index; ref = ref.ToPreviousChapter()) {
    // This pack is built from the chapter's record and serves only as a graph; GetQuestReq takes
    // the player's progress from the story's own quests.
    const QuestPack pack(nullptr, configs->Get<ProtoStoryChapter>(ref.ToChapterId()));
    const auto is_reached = [&](const QuestPack::Node* node) { return node && !node->incoming_transitions.empty(); };
    const QuestPack::Node* node = pack.GetNodeForQuest(quest_id);
    // A chapter before the quest's own has no node for it, so there the walk starts from the end
    // of the chapter.
    if (node != pack.root_node && !is_reached(node)) node = pack.terminal_node;
    // Where branches join, the walk follows the first incoming transition, so one path is counted.
    // Going backwards means the sum already holds the later quests, and its stars tell whether
    // something that costs stars waits behind this node.
    for (; node != pack.root_node && is_reached(node); node = node->incoming_transitions.front()->owner_node)
      sum = sum + GetQuestReq(*node, sum.stars > 0);
    // The chapter's first quest holds nothing back by itself, but the others come after it.
    if (node == pack.root_node && sum.stars > 0) sum = sum + GetQuestReq(*node, true);
  }
  return sum;
}

// GetQuestReq counts free tasks, too, for they have to be done on the way to those that cost stars. Behind the last of
// these they don't matter, unless others wait behind this quest.
StoryLockBase::QuestReq StoryLockBase::GetQuestReq(const QuestPack::Node& node, bool others_wait) const {
  // A quest the story doesn't hold yet gives null here, and all its tasks count as undone. A node
  // without a quest record adds nothing.
  const Quest* quest = story()->quests->GetById(node.quest_id());
  const auto* proto = configs->Find<ProtoQuest>(node.quest_id());
  if (!proto || (quest && quest->IsComplete())) return {};
  const std::size_t done = quest ? std::size_t(quest->GetCurrentTaskIdx()) : 0;
  QuestReq left;
  // Runs from the last task down to the current one. Take costs of 0, 2, 0, 1, 0 stars with the
  // first task done: the last is skipped as free, the next three count, and the result is 3 tasks
  // and 3 stars. With others_wait the last one counts too, which makes 4 tasks.
  for (std::size_t i = proto->tasks.size(); i-- > done;) {
    for (const ItemAmount& cost : proto->tasks[i].cost)
      if (cost.proto_id == std::uint32_t(EnumStock::M3_STAR)) left.stars += cost.amount;
    if (others_wait || left.stars > 0) ++left.tasks;
  }
  return left;
}

const ConfAnnouncementStoryLock* StoryLockBase::FindOwnAnnouncement(std::uint32_t feature_id) const {
  const auto found = conf_to_announcement.find(feature_id);
  return found == conf_to_announcement.end() ? nullptr : found->second;
}

void StoryLockBase::TryShowStoryLockAnnouncement(std::uint32_t feature_id, std::uint32_t seconds_left,
                                                 bool through_manager) {
  const ConfAnnouncementStoryLock* conf = FindOwnAnnouncement(feature_id);
  // The default announcement stands in for a feature without its own; if there is no settings
  // record either, nothing is shown.
  if (!conf && settings) conf = configs->FindByStrID<ConfAnnouncementStoryLock>(settings->default_announcement);
  if (!conf) return;
  // A fixed end time keeps the countdown right while the announcement waits. At 1000 with 60
  // seconds left it is 1061.
  const std::uint32_t timer_end = G::GetTimeStamp() + seconds_left + 1;
  if (through_manager)
    AddToWndManager(*conf, timer_end);
  else
    ShowAnnouncement(*conf, timer_end, false);
}

void StoryLockBase::AddToWndManager(const ConfAnnouncementStoryLock& conf, std::uint32_t timer_end) {
  // The lock may be destroyed during the wait. Its alive_ goes with it, the weak pointer then
  // gives null, and nothing is shown.
  StoryLockHelper::wnd_manager.Add([alive = std::weak_ptr(alive_), &conf, timer_end] {
    if (const auto lock = alive.lock()) (*lock)->ShowAnnouncement(conf, timer_end, true);
  });
}

void StoryLockBase::ShowAnnouncement(const ConfAnnouncementStoryLock& conf, std::uint32_t timer_end,
                                     bool use_attention) {
  if (IsValid(&conf.custom_ui) && AnnouncementSubjectBuilder::Build(conf.subject)->HasOwnLockWindow())
    return ShowCustomWnd(conf, timer_end, use_attention);
  UI::NeedSendStats();
  ShowStoryLock(Announcement(conf), timer_end, use_attention);
  UI::NotNeedSendStats();
}

void StoryLockBase::ShowCustomWnd(const ConfAnnouncementStoryLock& conf, std::uint32_t timer_end, bool use_attention) {
  // Also keeps WndClaim single: with two at once, the first to go would clear the flag while the
  // other window was still open.
  if (StoryLockHelper::is_wnd_active) return;
  UIAttention& attention = *G::self->ui_attention;
  if (use_attention && !attention.Allow(EnumUIAttentionGroup::ANNOUNCEMENT)) return;
  UI::NeedSendStats();
  // The window opens later, so the setup owns its Announcement instead of referring to a local.
  const auto setup = [announcement = Announcement(conf), timer_end](UIWindowBase& window) {
    SetupCustomWnd(window, announcement, timer_end);
  };
  // The claim is taken before opening starts, so a second call during loading is turned away. It
  // is shared because the callback is copied and WndClaim can't be; the flag drops when the last
  // copy of the callback is destroyed, whether or not it was ever called.
  const auto until_closed = [claim = std::make_shared<StoryLockHelper::WndClaim>()] {};
  UI::OpenAsync(conf.custom_ui, {.init = setup, .and_then = until_closed}).Forget();
  if (use_attention) attention.Paid(EnumUIAttentionGroup::ANNOUNCEMENT);
}

void StoryLockBase::SetupCustomWnd(UIWindowBase& window, const Announcement& announcement, std::uint32_t timer_end) {
  // The window in custom_ui has to be a UINotice, or this cast throws.
  auto& intro = dynamic_cast<UINotice&>(window);
  const std::string description = announcement.GetFirstDescription();
  intro.own_texts = {announcement.title, description.empty() ? L::T("Скоро") : description, L::T("Отлично")};
  intro.on_button = [] { G::self->idle_mode->ShowQuestList(); };
  if (GetSubjectTimeLeft(timer_end) > 0) intro.seconds_left = [timer_end] { return GetSubjectTimeLeft(timer_end); };
}

std::uint32_t StoryLockBase::GetSubjectTimeLeft(std::uint32_t timer_end) {
  // The min keeps the unsigned subtraction from wrapping: for an end at 1061, the time 1050 gives
  // 11 and 1070 gives 0.
  return timer_end - std::min(timer_end, G::GetTimeStamp());
}

StoryLockHelper::StoryLockWndManager StoryLockHelper::wnd_manager;

void StoryLockHelper::StoryLockWndManager::Add(std::function<void()> show) {
  // InGame is tested first so that a call outside a game doesn't use up the one chance. The flag
  // drops before the routine starts, which turns away further calls during its wait.
  if (G::InGame() && std::exchange(only_one_time, false)) G::self->StartRoutine(TryShow(std::move(show)));
}

// The function is taken by value because the coroutine needs it after the pause.
Task<void> StoryLockHelper::StoryLockWndManager::TryShow(std::function<void()> show) {
  co_await Seconds{1};
  // If the player is busy with the UI, this announcement is dropped and the chance given back; a
  // later Add has to bring a new one.
  if (UI::RequiresUserInteraction())
    only_one_time = true;
  else
    show();
}

}  // namespace game
