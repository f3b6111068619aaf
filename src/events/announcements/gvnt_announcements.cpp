/*
 * Fills the announcement windows and wires their buttons. The early ones build a prompt from the
 * levels and tasks still needed, and their play button leads to one of these. The video window
 * first settles its mode from a per-event limit, then assembles an opening sequence in which the
 * film, or its last picture, comes before the text and the button. playback_done ties the parts
 * together: the routine watching the film sets it, while the sequence, the button and the
 * background click wait for it.
 */
#include "events/announcements/gvnt_announcements.h"

#include "common/g.h"
#include "common/l.h"
#include "engine/base/random.h"
#include "engine/motion/animator.h"
#include "events/gvnt_hub.h"
#include "progression/inventory/inventory.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "world/idle/game_mode_idle.h"
#include "world/next_level.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

constexpr const char* PANEL = "panel_anchor/panel_anim";
constexpr const char* VIDEO = "panel_anchor/panel_anim/content/mask/video";
constexpr const char* PLATE = "plate_anchor/plate_anim";
constexpr NameHash PLAYING{"play"}, LAST_FRAME{"last_frame"};

std::string Counted(const char* text, std::int32_t count) {
  return L::P(text, text, count);
}

}  // namespace

void UIGvntEarlyAnnouncement::Init(std::int32_t levels_needed, std::int32_t tasks_needed, std::uint32_t feature_id) {
  required_m3_levels = levels_needed;
  required_story_tasks = tasks_needed;
  gvnt_proto_id = feature_id;
}

// A count below 1 is left out of the sentence, and with both below 1 the prompt is empty.
std::string UIGvntEarlyAnnouncement::ResolvePromptText() const {
  const bool has_tasks = required_story_tasks >= 1;
  if (required_m3_levels < 1)
    return has_tasks ? Counted("Для старта пройдите еще {0} сюжетных заданий", required_story_tasks) : "";
  if (!has_tasks) return Counted("Для старта пройдите еще {0} уровней", required_m3_levels);
  return L::T("Для старта пройдите еще {0} уровней и {1} сюжетных заданий", {required_m3_levels, required_story_tasks});
}

// The quest list opens only if tasks are needed and the player has a star in stock; otherwise the
// next level is offered, also when levels are no longer needed.
void UIGvntEarlyAnnouncement::Play() {
  CloseSelf();
  if (required_story_tasks < 1 || !G::self->player_inventory->Has(EnumStock::M3_STAR, 1))
    UIM3Helper::PlayNextLevel(false);
  else
    G::self->idle_mode->ShowQuestList();
}

void UIGvntCheese21Announcement::Start() {
  const Place panel = Part("pivot/anim");
  panel["title/text"].Write(L::T("Сырный фестиваль"));
  panel["bottom_message_container/text_enter"].Write(ResolvePromptText());
  panel["green_btn/image/text"].Write(L::T("Играть"));
  panel["close_btn"].OnPress([this] { CloseSelf(); });
  panel["green_btn"].OnPress([this] { Play(); });
}

void UIGvntVideoAnnouncement::ShowDebug(bool already_seen) {
  UI::OpenAsync<UIGvntVideoAnnouncement>({.init = [=](UIGvntVideoAnnouncement& window) {
    // Setting the mode here, before Start, keeps ResolvePlaybackMode from consulting the limit.
    window.mode = already_seen ? Mode::StaticImage : Mode::FullPlayback;
    window.required_m3_levels = Random::Shared().Range(0, 5);
    window.required_story_tasks = Random::Shared().Range(0, 2);
  }}).Forget();
}

// Each event has its own count, keyed by its id; without an id the limit is empty and nothing is
// looked up or counted.
LimitId UIGvntVideoAnnouncement::ResolvePlaybackLimitId() const {
  return gvnt_proto_id == 0 ? LimitId() : LimitId(EnumLimit::gvnt_announcement_video_seen, gvnt_proto_id);
}

// A mode that is already set wins. Without an event id it stays Unknown, and SetupOpening then
// adds neither film nor last picture.
void UIGvntVideoAnnouncement::ResolvePlaybackMode() {
  const LimitId limit = ResolvePlaybackLimitId();
  if (mode != Mode::Unknown || limit.IsEmpty()) return;
  mode = G::self->gvnt_hub->limits->IsMax(limit) ? Mode::StaticImage : Mode::FullPlayback;
}

void UIGvntVideoAnnouncement::Start() {
  ResolvePlaybackMode();
  const Place panel = Part(PANEL);
  panel["title/text"].Write(L::T("Катание на лодочках"));
  panel["content/text_anim/text"].Write(ResolvePromptText());
  panel["green_btn_anim/green_btn/image/text"].Write(L::T("Играть"));
  panel["close_btn"].OnPress([this] { CloseSelf(); });
  panel["green_btn_anim/green_btn"].OnPress([this] {
    if (mode != Mode::FullPlayback || playback_done) Play();  // the button comes after the film
  });
  SetupOpening();
}

// Puts the opening together in order: the panel, the film if it is to be played, the text, the
// green button and at last the close button. Start calls this after ResolvePlaybackMode, since the
// steps depend on the mode.
void UIGvntVideoAnnouncement::SetupOpening() {
  std::vector<UIAnimHelper::Clip> steps{UIAppearAnimations::StateOpen};
  if (mode == Mode::FullPlayback) {
    Part(PANEL)["close_btn"].Hide();
    const auto start = [this] { StartVideo(); };
    // The window may be gone before the film ends. The Ref then reads as empty and the wait
    // finishes, so the step that resumes the music can still run.
    const auto is_done = [window = Ref<UIGvntVideoAnnouncement>(this)] { return !window || window->playback_done; };
    const auto resume_music = [] { G::self->location_context->bgm.PlayRelevantMusic(); };
    UIAnimHelper::Clip film(RunnableNode(Script::Seq(MakeNode<SysScript::DelegateExecOnce>(start),
                                                     MakeNode<SysScript::DelegateWaitUntil>(is_done),
                                                     MakeNode<SysScript::DelegateExecOnce>(resume_music))));
    film.blocks_ui = false;
    steps.push_back(film);
  } else if (mode == Mode::StaticImage) {
    Part(VIDEO).As<Animator>().Play(LAST_FRAME);
    // There is nothing to wait for here, so a background click may close the window from the
    // start.
    MarkVideoPlaybackDone();
  }
  for (const char* part : {"/content/text_anim", "/green_btn_anim"}) {
    UIAnimHelper::Clip clip(UIAppearAnimations::StateOpen);
    clip.child_animator = std::string(PANEL) + part;
    steps.push_back(clip);
  }
  // Only the film hides this button, but the last step shows it in every mode.
  const auto show_close_button = [this] { Part(PANEL)["close_btn"].Show(); };
  steps.emplace_back(RunnableNode(MakeNode<SysScript::DelegateExecOnce>(show_close_button)));
  anims->AnimationOpen = UIAnimHelper::Playback::Seq(std::move(steps));
}

void UIGvntVideoAnnouncement::StartVideo() {
  Sound::StopAmbientMusic(1);
  const Ref<Animator> video = &Part(VIDEO).As<Animator>();
  video->Play(PLAYING);
  // The window and the film are passed as parameters because a coroutine keeps copies of those,
  // whereas captures would live in the lambda, which is gone once StartVideo returns.
  const auto watch = [](Ref<UIGvntVideoAnnouncement> window, Ref<Animator> film) -> Task<void> {
    const auto has_ended = [film] { return film->IsIn(LAST_FRAME); };
    co_await Until(has_ended);
    window->MarkVideoPlaybackDone();
  };
  StartRoutine(watch(this, video));
}

// Reached when the film gets to its last frame, or at once for the still picture. The count stops
// at the limit's maximum, from which point ResolvePlaybackMode chooses the still picture.
void UIGvntVideoAnnouncement::MarkVideoPlaybackDone() {
  playback_done = true;
  const GvntHub& hub = *G::self->gvnt_hub;
  if (const LimitId limit = ResolvePlaybackLimitId(); !limit.IsEmpty()) hub.limits->IncIfNotMax(limit, hub.GetTime());
}

void UIGvntVideoAnnouncement::OnBackgroundClick() {
  if (playback_done) CloseSelf();
}

// Back acts like a click on the background. It returns true even when the window stays open, so
// the press counts as handled during the film.
bool UIGvntVideoAnnouncement::OnAndroidBack() {
  OnBackgroundClick();
  return true;
}

void UIGvntComingSoon::Start() {
  const Place plate = Part(PLATE);
  // row is null by default, so whoever opens the window must set it before Start.
  plate["title/text_container_01/text"].Write(L::T(row->title));
  plate["plate_01/text"].Write(L::T("Скоро"));
  const Place button = plate["btn_container/green_btn_anchor/green_btn"];
  button["image/text"].Write(L::T("Хорошо"));
  button.OnPress([this] { CloseSelf(); });
  plate["close_btn"].OnPress([this] { CloseSelf(); });
}

bool UIGvntComingSoon::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
