// The title screen's book, and the animations in which it opens and turns its pages.
#include "analytics/stats_util.h"
#include "app/root.h"
#include "app/title/ui_title_screen.h"
#include "assets/assets.h"
#include "common/l.h"
#include "core/log.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/raw_image.h"
#include "engine/drawing/camera.h"
#include "engine/motion/tween.h"
#include "records/progression/stories.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/sound/sound.h"
#include "ui/texts/reading.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/rendering/light_buffer.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"
#include "world/story/story.h"

namespace game {
namespace {

using Clip = UIAnimHelper::Clip;

constexpr NameHash BookOpen{"open"};
constexpr NameHash BookDissolve{"book_opacity_03"};
constexpr NameHash BookFlip{"chapter_flip"};
constexpr NameHash BookAppear{"chapter_framed"};
constexpr NameHash BookZoomIn{"chapter_close"};
constexpr NameHash BookDissolveChapter{"chapter_closed"};

// With waits false the clip is marked fire_and_forget, so the sequence goes on while the book
// still moves.
Clip OfBook(NameHash state, bool waits = true) {
  Clip clip(state);
  clip.child_animator = "book";
  clip.fire_and_forget = !waits;
  return clip;
}

Clip Run(std::function<Task<void>()> routine) {
  Clip clip;
  clip.routine = std::move(routine);
  return clip;
}

Clip Pause(float seconds) {
  return Clip(RunnableNode(MakeNode<SysScript::WaitForSec>(seconds)));
}

Clip Do(std::function<void()> action) {
  return Clip(RunnableNode(MakeNode<SysScript::DelegateExec>(std::move(action))));
}

// The start value is set at once, so that the object isn't seen at its old alpha before the
// tween's first step. Then a fade from 1 to 0 stands at 1 + (0 - 1) * 0.25 = 0.75 when a quarter
// is done. The tween checks its Ref to the group at each step, since the object may go before the
// time is up.
void Fade(SceneObject& object, float from, float to, float seconds) {
  auto& group = object.GetOrAdd<CanvasGroup>();
  group.alpha = from;
  const auto fade = [=, group = Ref(&group)](SceneObject&, float done) {
    if (group) group->alpha = from + (to - from) * done;
  };
  Tweens::Get().Run(object, seconds, fade, {.easing = Easing::Linear});
}

void FadeScenery(Ref<UITitleScreen> screen, float seconds) {
  if (screen) Fade(*screen->Part("scenery"), 1, 0, seconds);
}

void PlayOpenSound() {
  Assets::PushMark(UITitleScreen::ASSET_MARK);
  Sound::PlayOnceAt("sound/ui/loading_book_open");
  Assets::PopMark();
}

}  // namespace

// The button animations' names are set even without anims; the closing sequence needs it. The page
// is filled before the book opens, and the scenery's 0.4 s fade ends within the pause of 0.5 s
// that comes before the screen closes.
void UITitleScreen::SetupStartGameAnimations() {
  ButtonsAnimationOpen = UsesLoginLayout() ? "open_01" : "open_02";
  ButtonsAnimationClose = UsesLoginLayout() ? "close_01" : "close_02";
  if (!anims) return;
  const Ref<UITitleScreen> self = this;
  // The page is looked up when the clip runs, not here, because EnsureBookContents fills
  // book_page_content only earlier in that same sequence.
  const auto read_page = [self] { return UntilRead(self ? self->book_page_content.Get() : nullptr); };
  anims->AnimationOpen = ButtonsAnimationOpen;
  anims->AnimationClose = UIAnimHelper::Playback::Seq({
      Do([] { StatsUtil::SetScreen(EnumScreenFunnel::BookAnimation); }),
      Run([self] { return FillCurrentChapterContents(self); }),
      Do(PlayOpenSound),
      OfBook(BookOpen),
      Run(read_page),
      OfBook(BookDissolve, false),
      Do([self] { FadeScenery(self, 0.4f); }),
      Pause(0.5f),
      Do([self] {
        if (self) self->CloseSelfImmediately();
      }),
  });
}

// ChapterFlipAwaitUserInput lasts until the player taps, anywhere or on the button that comes up.
class UITitleScreen::ChapterFlipAwaitUserInput final : public BehaviorTreeTerminalNode {
 public:
  explicit ChapterFlipAwaitUserInput(Ref<UITitleScreen> ui) : ui(ui) {}

  // The awaiting flag goes up before the button is shown, since ProceedWithChapterPageFlip ignores
  // taps while it is down.
  void init() override {
    ui->chapter_page_flip_awaits_user_input = true;
    btn = ui->Part("ui_safe_area/continue_btn_anchor/continue_btn_anim/continue_btn");
    btn.Show();
    btn.OnPress([ui = ui] { ui->ProceedWithChapterPageFlip(); });
    ui->SetEnabled(true);  // it is closing, and would hear no taps
    UIExtensions::EnableUIInput(*ui, true);
  }
  // A screen that is gone counts as success, or the sequence would wait for a tap that can't come.
  BHS execute() override { return !ui || ui->chapter_page_flip_proceed ? BHS::SUCCESS : BHS::RUNNING; }
  void deinit() override {
    if (!ui) return;
    UIExtensions::EnableUIInput(*ui, false);
    ui->chapter_page_flip_awaits_user_input = false;
    Fade(*btn->Parent(), 1, 0, 0.3f);
  }

 private:
  Ref<UITitleScreen> ui;
  Place btn;
};

// The screen opens with the book on the chapter that has ended and turns the page as it closes.
// Opening fills and shows the last chapter's parts; closing writes the other texts while they are
// still transparent, and the flip uncovers them.
void UITitleScreen::SetupChapterAnimations() {
  if (!anims) return;
  Fade(*Part("scenery"), 0, 1, 0.3f);  // over the house
  Part("ui_safe_area/logo").Hide();    // it would lie on the book
  const Ref<UITitleScreen> self = this;
  const auto show_book = [self](bool show) {
    if (self && self->book_root) self->book_root->SetActive(show);
  };
  anims->AnimationOpen = UIAnimHelper::Playback::Seq({
      Do([=] { show_book(false); }),
      Run([self] { return FillPrevChapterContents(self); }),
      Do([=] { show_book(true); }),
      OfBook(BookAppear, false),
      Pause(0.5f),
      Do([self] {
        // std::exchange empties on_event_open before the call, so the callback runs once, and one
        // that it sets meanwhile is kept.
        if (self && self->on_event_open) std::exchange(self->on_event_open, nullptr)();
      }),
  });
  const auto read_last_page = [self] { return UntilRead(self ? self->book_page_content.Get() : nullptr); };
  // TurnPage is started but not waited for, because it has to swap the texts in the midst of
  // BookFlip. The sequence does wait for BookFlip and then for the tap before it zooms in. The
  // scenery's fade and the last pause both take 0.66 s and must change together.
  anims->AnimationClose = UIAnimHelper::Playback::Seq({
      Run(read_last_page),
      Run([self] { return FillCurrentChapterContents(self); }),
      Do(PlayOpenSound),
      Do([self] { TurnPage(self).Forget(); }),
      OfBook(BookFlip),
      Clip(RunnableNode(MakeNode<ChapterFlipAwaitUserInput>(self))),
      OfBook(BookZoomIn),
      OfBook(BookDissolveChapter, false),
      Do([self] { FadeScenery(self, 0.66f); }),
      Pause(0.66f),
  });
}

// Taps before the wait has begun are dropped; kept, they would end ChapterFlipAwaitUserInput as
// soon as it started.
void UITitleScreen::ProceedWithChapterPageFlip() {
  if (chapter_page_flip_awaits_user_input) chapter_page_flip_proceed = true;
}

// All callers wait for the same page.
Task<void> UITitleScreen::EnsureBookContents(Ref<UITitleScreen> self) {
  // The flag goes up before the first co_await, so a caller that comes during the load doesn't
  // request a second page.
  if (!self->book_contents_requested) {
    self->book_contents_requested = true;
    co_await Assets::PreloadAsync(BOOK_PAGE_PREFAB, AssetType::Layout, 1, ASSET_MARK).ToItsEnd();
    if (!self) co_return;  // and so is the book that the page belongs into
    self->book_page_content = Assets::Request(
        BOOK_PAGE_PREFAB,
        {.parent = self->book_root["page"], .world_position_stays = false, .force_asset_mark = ASSET_MARK});
  }
  // The wait also ends when the screen is gone, so callers must check self again afterwards.
  const auto is_there = [self] { return !self || self->book_page_content; };
  co_await Until{is_there};
}

Task<void> UITitleScreen::FillCurrentChapterContents(Ref<UITitleScreen> self) {
  co_await EnsureBookContents(self);
  co_await engine::EndOfFrame{};
  co_await engine::EndOfFrame{};
  if (!self) co_return;
  // An error is logged and goes no further, so the sequence can still open the book.
  try {
    const Story& story = *self->story;
    // At the beginning of a chapter the page tells of the one before it; where there is none, the
    // current one is taken.
    if (story.IsAtChapterBeginning() && story.previous_chapter())
      self->FillChapterText(story.previous_section(), story.previous_chapter(), "");
    else
      self->FillChapterText(story.current_section(), story.current_chapter(), "");
    self->RenderIllustration("image_loc");
  } catch (const std::exception& error) {
    Log::Error("Failed to fill book contents on title screen: " + std::string(error.what()));
  }
}

Task<void> UITitleScreen::FillPrevChapterContents(Ref<UITitleScreen> self) {
  co_await EnsureBookContents(self);
  if (!self) co_return;
  self->book_page_content["prev_end_text"].Write(L::T("Конец Главы"));
  self->FillChapterText(self->story->previous_section(), self->story->previous_chapter(), "prev_");
  self->RenderIllustration("pver_image_loc");
  self->ShowOnPage(true);
}

// The next chapter takes the place of the last one half way, when the page stands on its edge.
Task<void> UITitleScreen::TurnPage(Ref<UITitleScreen> self) {
  co_await Seconds{0.25f};
  if (self) self->ShowOnPage(false);
}

// Parts are hidden by their alpha, so they can be filled while unseen. image_loc is in neither
// list: RenderIllustration makes it visible through its colour.
void UITitleScreen::ShowOnPage(bool last_chapter) {
  if (!book_page_content) return;
  const auto show = [this](const char* part, bool is_shown) {
    book_page_content[part]->GetOrAdd<CanvasGroup>().alpha = is_shown ? 1.0f : 0.0f;
  };
  for (const char* part : {"chapter_plate_decor", "title_text", "subtitle_text"}) show(part, !last_chapter);
  for (const char* part :
       {"prev_chapter_plate_decor", "prev_title_text", "prev_subtitle_text", "prev_end_text", "pver_image_loc"})
    show(part, last_chapter);
}

// The prefix picks the set of parts, "" or "prev_". A chapter "Storm" in the section "Autumn" gets
// the title "Storm" and a plate with "Autumn"; without a name its title is "Autumn" and the plate
// is hidden. A null chapter leaves the page as it was.
void UITitleScreen::FillChapterText(const ProtoStorySection* section, const ProtoStoryChapter* chapter,
                                    const std::string& prefix) {
  if (!chapter || !book_page_content) return;
  const Place page = *book_page_content;
  page[prefix + "subtitle_text"].Write(chapter->description());
  const Place plate = page[prefix + "chapter_plate_decor"];
  const std::string name = chapter->name();
  const std::string section_name = section ? section->name() : std::string();
  page[prefix + "title_text"].Write(name.empty() ? section_name : name);
  plate.Show(!name.empty());
  if (!name.empty()) plate.WriteInside(section_name);
}

// Each illustration keeps what the world looked like when it was drawn.
void UITitleScreen::RenderIllustration(const std::string& image_path) {
  if (!Root::Get().location_context->world) return;
  auto& image = book_page_content[image_path].As<RawImage>();
  const Vec2 size = image.Owner().GetOrAdd<RectTransform>().Size();
  // imprints owns the textures, and the image is given only a pointer. Each is allocated by
  // itself, so it stays in place when the vector grows.
  imprints.push_back(std::make_unique<RenderTexture>(int(size.x), int(size.y)));
  RenderWorldTo(*imprints.back());
  image.texture = imprints.back().get();
  image.color = {1, 1, 1, 1};  // until now it was not to be seen
}

void UITitleScreen::RenderWorldTo(RenderTexture& texture) {
  Camera& camera = *Root::Get().location_context->world->camera_component;
  const float size = camera.Size();
  const Ref<RenderTexture> target = camera.target;
  const float factor = UI::CameraSizeScaleFactor();
  // Aspect is read while the camera still has its own target. With a camera aspect of 2, a texture
  // of 400 by 400 and factor 1, scale is 2 and a size of 5 becomes 5 * 2 * 1.084 = 10.84; with
  // factor 1.2 it is 5 * 2.4 / 1.095, about 10.96.
  const float scale = camera.Aspect() / (float(texture.Width()) / float(texture.Height())) * factor;
  camera.SetSize(factor > 1.01f ? size * scale / 1.095f : size * scale * 1.084f);
  camera.target = &texture;
  // The light buffer has to match the new size and target, so this comes after both and before
  // Render.
  if (auto* light = camera.Owner().GetInChildren<LightBuffer>(Search::AlsoInactive)) light->MatchCamera();
  camera.Render();
  camera.target = target;
  camera.SetSize(size);
}

}  // namespace game
