/*
 * Start picks one of three coroutines, which show a hint, a quotation or a progress bar with
 * changing quotations. Each of them sets is_fully_opened on every path, because the loading task
 * holds its work back until then; with nothing to show, it does so at once. The bar has a canvas
 * of its own beside the fan and may fail to load, so the code that uses it tests for it first.
 */
#include "ui/loading/ui_loading_fan.h"

#include "assets/assets.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/canvas/canvas.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "ui/place.h"
#include "ui/sound/sound.h"
#include "ui/texts/reading.h"

namespace game {
namespace {

UIMeta FanMeta(const char* layout) {
  return {.prefab = layout,
          .sorting_layer = "Loading",
          .type = UIType::NONE,
          .main_animator_path = "pattern/fan",
          .unload_assets_immediately = true};
}

}  // namespace

const UIMeta UILoadingFan::Meta = FanMeta("ui/loading_screen");
const UIMeta UILoadingFanHard::Meta = FanMeta("ui/loading_screen_hard");
const UIMeta UILoadingFanVeryHard::Meta = FanMeta("ui/loading_screen_superhard");

void UILoadingFanBase::Start() {
  // The bar wins over the rest. Outside a level, a last loading of 4 seconds still gives a hint,
  // one of 5 or more a quotation.
  if (show_progress_bar)
    StartRoutine(ShowLoadingProgressBar());
  else if (game.is_in_level() || game.last_location_loading_time() < LONG_LOADING_TIME)
    StartRoutine(ShowHintAnim());
  else
    StartRoutine(ShowLoadingText());
  Sound::PlayOnceAt("sound/ui/fan_open");
}

// A fan is open when its content is, whatever its own animation says; its bar opens after the fan itself.
void UILoadingFanBase::OnEvent(const std::string& event_name) {
  if (event_name != "fully_opened") UILoadingHud::OnEvent(event_name);
  if (event_name != "open" && progressbar)
    if (auto* animator = progressbar->Get<Animator>()) animator->SetTrigger("open");
}

void UILoadingFanBase::OnClose() {
  // The bar hangs under the fan's parent, not under the fan, so it has to be destroyed separately.
  if (progressbar) progressbar->Destroy();
  Sound::PlayOnceAt("sound/ui/fan_close");
  UILoadingHud::OnClose();
}

void UILoadingFanBase::SetNextLoadingProgress() {
  // Steps that come before the bar has loaded are dropped, not made up for later.
  if (!progressbar) return;
  current_proress += 0.9f;
  if (!bar) bar = &LinearSmoothProgressBar::Setup(progressbar["progressbar"]);
  bar->SetProgress(current_proress, true, 0.5f, true);
}

Task<void> UILoadingFanBase::ShowHintAnim() {
  const ConfLoadingScreenHint* const hint = game.hint();
  if (!hint) {
    is_fully_opened = true;
    co_return;
  }
  const Ref<SceneObject> view = FindRecursive(Owner(), hint->prefab);
  const Ref<Animator> animator = view ? view->Get<Animator>() : nullptr;
  if (!animator) {
    ReportOnce(LogKind::Warning, "The loading fan has no hint \"" + hint->prefab + "\"");
    is_fully_opened = true;
    co_return;
  }
  const auto show = [&] {
    view->SetActive(true);
    animator->Play(hint->anim);
  };
  show();
  co_await NextFrame{};  // now its text is translated, by which it is known again
  // A hint that has been read does not hold up the loading: the fan counts as open once its own
  // animation is, and the hint returns a second later. For a new hint, LetRead below is what lets
  // the loading begin.
  if (HasRead(*view)) {  // in a short loading it would only flash
    view->SetActive(false);
    co_await WaitUntilOpened(Part("pattern/fan").Get());
    is_fully_opened = true;
    co_await Seconds{1};
    show();
  }
  co_await LetRead(view);
}

Task<void> UILoadingFanBase::ShowLoadingText() {
  const Place container = Part("pattern/fan/placeholder/citation_container");
  container.Hide();
  Texts quotes;
  AddEligible(quotes, game.texts()->items);
  if (quotes.empty()) {
    is_fully_opened = true;
    co_return;
  }
  const ConfLoadingText& quote = Draw(quotes);
  container["citation_text"].Write(quote.citation_text());
  container["signature_text"].Write(quote.signature_text());
  container.Show();
  co_await LetRead(container);
}

Task<void> UILoadingFanBase::ShowLoadingProgressBar() {
  co_await LoadProgressBar();
  const ConfLoadingTexts& texts = *game.texts();
  Texts quotes;
  AddEligible(quotes, texts.additional_items);
  AddEligible(quotes, game.is_in_theatre() ? texts.theater_to_mansion_additional_items
                                           : texts.mansion_to_theater_additional_items);
  // Without quotations or without a bar there is no opening to wait for, so the loading may begin
  // now. With quotations alone the loop below still runs, but ChangeQuote writes nothing.
  if (quotes.empty() || !progressbar) is_fully_opened = true;
  if (quotes.empty()) co_return;
  if (progressbar) {
    ChangeQuote(quotes);
    co_await WaitUntilOpened(progressbar);
    is_fully_opened = true;
  }
  while (true) {
    co_await NextFrame{};
    ChangeQuote(quotes);
  }
}

// LoadProgressBar puts the bar's canvas right below the fan's.
Task<void> UILoadingFanBase::LoadProgressBar() {
  SceneObject* const loaded = co_await Assets::RequestAsync("ui/loading_screen_progressbar", {.can_be_null = true});
  if (!loaded) co_return;
  progressbar = loaded;
  loaded->SetParent(Owner().Parent(), Keep::Local);
  loaded->transform.ResetLocal();
  const Canvas& mine = AsComponent<Canvas>(Owner());
  Canvas& its = AsComponent<Canvas>(*loaded);
  its.override_sorting = true;
  its.sorting_layer = mine.sorting_layer;
  its.order = mine.order - 10;
}

// Loading begins when the text has been read: behind the fan, a level would begin with what is loaded.
Task<void> UILoadingFanBase::LetRead(Ref<SceneObject> page) {
  co_await WaitUntilOpened(page);
  co_await UntilFirstRead(page);
  is_fully_opened = true;
}

Task<void> UILoadingFanBase::WaitUntilOpened(Ref<SceneObject> object) {
  const auto is_opened = [object] {
    // An object that is gone or has no animator counts as opened; otherwise the wait would never
    // end.
    const auto* const animator = object ? object->Get<Animator>() : nullptr;
    return !animator || animator->IsIn("opened");
  };
  co_await Until{is_opened};
}

void UILoadingFanBase::ChangeQuote(const Texts& quotes) {
  const float now = Scenes::Get().clock.unscaled_time;
  if (now < next_text_update) return;
  // At 10 seconds the next change is due at 13; until then the calls made in each frame return
  // above. The draw may repeat the last quotation.
  next_text_update = now + text_update_interval;
  if (progressbar) progressbar["txt"].Write(Draw(quotes).citation_text());
}

void UILoadingFanBase::AddEligible(Texts& quotes, const std::vector<ConfLoadingText>& items) {
  // The list points into the settings, so these have to stay in place while a coroutine uses it.
  // At level 12 an item with min_level 12 is in, one with 13 is not.
  for (const ConfLoadingText& item : items)
    if (item.min_level <= game.level_number()) quotes.push_back(&item);
}

const ConfLoadingText& UILoadingFanBase::Draw(const Texts& quotes) {
  // The list must not be empty; both coroutines that draw from it return earlier if it is.
  return *quotes[std::size_t(Random::Shared().Range(0, int(quotes.size())))];
}

}  // namespace game
