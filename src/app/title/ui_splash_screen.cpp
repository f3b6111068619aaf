/*
 * Drives the splash: a picture chosen from the configuration and the level, a progress bar, and a
 * phrase that is replaced from time to time. Progress comes in through SetProgress while loading
 * and through SetDownloadProgress while downloading; the latter switches the mode itself and then
 * calls the former. Both modes share one bar and one timer for the phrases, and a change of mode
 * sends the bar back to 0. Start creates the picker and the bar, and until then progress reports
 * and the choice of picture do nothing.
 */
#include "app/title/ui_splash_screen.h"

#include <array>

#include "analytics/stats_util.h"
#include "assets/asset_loading.h"
#include "assets/assets.h"
#include "assets/bundles/asset_bundle_atlas_compression.h"
#include "common/g.h"
#include "common/l.h"
#include "common/platform.h"
#include "common/settings.h"
#include "core/text/format.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "ui/motion/ui_appear_animations.h"

namespace game {

const UIMeta UISplashScreen::Meta{.prefab = "ui/splash_screen", .sorting_layer = "Loading", .type = UIType::NONE};

void UISplashScreen::Start() {
  // Must be set before PickBackgroundImage, which reads conf after checking only the picker.
  conf = &SettingsOf<ConfSplashScreenSelector>(*G::self->conf, "@dev/splash_screen");
  splash_screen_picker.emplace(*conf, G::GetTimeStamp);
  PickBackgroundImage(0);
  progress = &LinearSmoothProgressBar::Setup(Part("scrollbar"));
  SetLoadingMode(true);
  // The mode is Loading from the outset, so SetMode saw no change and left the bar alone; this
  // call sets it to 0.
  ResetProgress();
  if (anims) {
    anims->manual = true;
    anims->can_block_other_uis = false;  // the title screen has the same picture
  }
  for (const char* mark : {"ui_safe_area/samsung", "ui_safe_area_left/samsung"}) Part(mark).Show(Platform::IsSamsung());
  StartRoutine(OpenAfterTwoFrames());
}

void UISplashScreen::OnRelease() {
  for (const char* atlas : {"ui_splash_screen_compressed", "ui_splash_screen"})
    Assets::loader().AtlasPreloadCacheRemove(atlas);
  UILoadingHud::OnRelease();
}

// The first frames are long: an animation would jump.
Task<void> UISplashScreen::OpenAfterTwoFrames() {
  // After the waits only this local is used, not the window's members. If it is empty by then,
  // there is nothing to play.
  const Ref<UIAppearAnimations> mine = anims;
  co_await NextFrame{};
  co_await NextFrame{};
  if (!mine) co_return;
  mine->PlayOpenAnim();
  mine->manual = false;
}

void UISplashScreen::PickBackgroundImage(std::int32_t level) {
  if (!splash_screen_picker) return;
  splash_screen_picker->SetCurrentLevel(level);
  const EnumSplashScreenType type = splash_screen_picker->GetScreenType();
  Part("background").Show(type == EnumSplashScreenType::Themed);
  Part("background_default").Show(type == EnumSplashScreenType::Default);
  Part("background_beginning").Show(type == EnumSplashScreenType::Beginning);
  Part("ui_safe_area").Show(conf->logo_pos == EnumSplashScreenLogoPosition::RIGHT);
  Part("ui_safe_area_left").Show(conf->logo_pos == EnumSplashScreenLogoPosition::LEFT);
}

void UISplashScreen::SetMode(Mode new_mode) {
  // Only a real change resets the bar. SetDownloadProgress asks for Download mode at each report
  // and would otherwise restart the bar every time.
  if (new_mode != mode) ResetProgress();
  mode = new_mode;
}

void UISplashScreen::SetLoadingMode(bool update_stats_screen) {
  SetMode(Mode::Loading);
  if (update_stats_screen) StatsUtil::SetScreen(EnumScreenFunnel::LoadingPostSignUp);
  Part("txt").Write(GetLoadingText());
}

void UISplashScreen::SetDownloadMode(bool update_stats_screen) {
  SetMode(Mode::Download);
  if (update_stats_screen) StatsUtil::SetScreen(EnumScreenFunnel::DLCDownload);
}

void UISplashScreen::ResetProgress() {
  if (progress) progress->SetProgress(0, false);
}

void UISplashScreen::SetProgress(float new_progress) {
  // With the bar at 0.5, a report of 0.4 ends here and does not touch the text either; 0.6 moves
  // the bar on.
  if (!progress || new_progress < progress->GetProgress()) return;
  progress->SetProgress(new_progress, true, 0.2f);
  if (mode == Mode::Loading && IsTimeForText()) Part("txt").Write(GetLoadingText());
}

void UISplashScreen::SetDownloadProgress(float progress_percent, const std::string& current_file) {
  // The value is a fraction up to 1, in spite of its name. The comparison is negated because NaN
  // fails every comparison: `progress_percent > 1` would let it through.
  if (!progress || !(progress_percent <= 1)) return;  // or no number, when nothing is to be downloaded
  SetDownloadMode(true);
  std::string text = GetDownloadText(progress_percent);
  // "a/b.bin" gives "b.bin". Without a slash find_last_of returns npos, npos + 1 wraps to 0, and
  // the whole name is kept.
  if (StatsUtil::IsQAUser())
    text += "\n<size=16>" + current_file.substr(current_file.find_last_of('/') + 1) + "</size>";
  Part("txt").Write(text);
  SetProgress(progress_percent);
}

bool UISplashScreen::IsTimeForText() {
  // A true answer also moves the deadline, so ask only when the text will be replaced: true at 10
  // s means false up to and including 13 s.
  const float now = Scenes::Get().clock.unscaled_time;
  if (now <= next_text_update) return false;
  next_text_update = now + text_update_interval;
  return true;
}

std::optional<float> UISplashScreen::GetDownloadProgress() const {
  if (mode != Mode::Download) return std::nullopt;
  return progress ? progress->GetProgress() : 0;
}

std::string UISplashScreen::GetLoadingText() {
  static constexpr std::array TEXTS{"Ищем женихов...",       "Замышляем дуэли...",       "Плетем интриги...",
                                    "Распускаем сплетни...", "Провоцируем ссоры...",     "Готовим ловушки...",
                                    "Выбираем наряды...",    "Прячем скелеты в шкафу..."};
  if (!G::ext_files_synced) return {};
  // The loop draws until the number differs from the last one; the initial 0 is never drawn, so
  // the first draw counts. Range's upper bound has to be exclusive: eight texts pass 9, the draws
  // are 1 to 8, and the index is one less.
  const std::int32_t last = last_select_text;
  while (last_select_text == last) last_select_text = Random::Shared().Range(1, std::int32_t(TEXTS.size()) + 1);
  return L::T(TEXTS[std::size_t(last_select_text - 1)]);
}

std::string UISplashScreen::GetDownloadText(float new_progress) {
  // The phrase is kept between calls while the percentage is new each time. An empty phrase, as
  // before the external files are synced, is asked for again at the next call.
  if (IsTimeForText() || prev_text.empty()) prev_text = GetLoadingText();
  return Format("{0} ({1:0%})", {prev_text, double(new_progress)});
}

std::string UISplashScreen::GetDebugText() {
  return Settings::VERSION() + "(" + Settings::VERSION_REV_HASH() + ")\n" + Settings::VERSION_DATETIME() +
         "\nTC: " + AssetBundleAtlasCompression::GetCompressionForDevice();
}

}  // namespace game
