/*
 * Lets the player choose between this device's progress and another one, and has the choice
 * confirmed before anything is applied. Show fills the fields after OpenSync has returned and
 * Start copies them into variants, so Start has to run after that. From then on the toggles hold
 * the choice. Choose reads it, hides the window and opens the confirmation, whose answer either
 * runs the chosen action through Apply or brings the window back.
 */
#include "account/sign_in/ui_attention_restore.h"

#include <cstdio>
#include <tuple>
#include <utility>

#include "common/l.h"
#include "core/text/format.h"
#include "core/time/date_time.h"
#include "engine/scene/scene_object.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

// Day first, with padded numbers: 5 March 2024, 9:07 gives "05.03.2024 09:07". Those 16 characters
// and the terminator fit the buffer.
std::string LocalTime(std::uint32_t stamp) {
  const DateTime time = ToDateTime(stamp);
  char text[40];
  std::snprintf(text, sizeof text, "%02d.%02d.%04d %02d:%02d", time.Day(), time.Month(), time.Year(), time.Hour(),
                time.Minute());
  return text;
}

}  // namespace

void UIAttentionRestore::Show(Progress mine, Progress other, std::function<void()> on_load,
                              std::function<void()> on_cancel) {
  auto& window = UI::OpenSync<UIAttentionRestore>();
  window.mine = mine;
  window.other = other;
  window.on_load = std::move(on_load);
  window.on_cancel = std::move(on_cancel);
}

void UIAttentionRestore::Start() {
  const std::string plate = "plate_anchor/plate_anim/";
  Part(plate + "title/text_container_01/text").Write(L::T("Внимание"));
  Part(plate + "text_top")
      .Write(L::T("С этим профилем связана еще одна версия игры. Выберите одну, в которой продолжите играть."));
  Part(plate + "text_bottom").Write(L::T("Не выбранная версия прогресса будет утеряна навсегда"));
  Part(plate + "green_btn/image/text").Write(L::T("Продолжить"));
  Part(plate + "green_btn").OnPress([this] { Choose(); });

  const auto toggle = [&](const char* name) { return &Part(plate + "tgl_group/" + name).As<Toggle>(); };
  variants = {{{L::T("Это устройство"), toggle("plate_left_anchor"), on_cancel, mine},
               {L::T("Другое устройство"), toggle("plate_right_anchor"), on_load, other}}};
  for (const ProfileInfo& profile : variants) {
    Describe(profile);
    // The handler keeps a reference into variants, so the array must stay as it is from here on.
    // It ignores the new state: if a press switches off the toggle that was on, Select switches it
    // on again.
    profile.toggle->on_changed.Add([this, &profile](bool) { Select(profile); });
  }
  // Level counts first and coins only break a tie: level 12 with 100 coins beats level 11 with
  // 9000. If both are equal, this device's game is preselected.
  const auto worth = [](const ProfileInfo& profile) {
    return std::tuple(profile.progress.level, profile.progress.coins);
  };
  Select(worth(variants[1]) > worth(variants[0]) ? variants[1] : variants[0]);
}

void UIAttentionRestore::Describe(const ProfileInfo& profile) {
  // Each toggle has two pictures and Select only switches between them, so both need the same
  // texts.
  for (const char* image : {"image_on", "image_off"}) {
    const Place view = Place(profile.toggle->Owner())[image];
    view["top_text"].Write(profile.title);
    view["bottom_text"].Write(L::T("Онлайн: {0}", {LocalTime(profile.progress.last_online)}));
    view["panel_container_01/panel_01/text_counter"].Write(std::to_string(profile.progress.level));
    view["panel_container_02/panel_01/text_counter"].Write(Format("{0:N0}", {profile.progress.coins}));
  }
}

// One of the toggles is always on.
void UIAttentionRestore::Select(const ProfileInfo& profile) {
  for (const ProfileInfo& each : variants) {
    // Compares addresses, so the argument must be an element of variants; a copy with equal
    // contents would switch both toggles off.
    const bool is_on = &each == &profile;
    // Set silently, because on_changed leads back to Select.
    each.toggle->SetSilently(is_on);
    Place(each.toggle->Owner())["image_on"].Show(is_on);
    Place(each.toggle->Owner())["image_off"].Show(!is_on);
  }
}

// This window waits behind the question, and comes back with the same choice when the player thinks again.
void UIAttentionRestore::Choose() {
  const ProfileInfo& chosen = variants[0].toggle->IsOn() ? variants[0] : variants[1];
  const Ref<UIAttentionRestore> self = this;
  const auto ask = [self, &chosen] {
    UIAttentionRestoreConfirmation::Open(
        chosen.progress.level, chosen.progress.coins,
        [self, &chosen] {
          // The chosen profile lies inside the window, so self is tested before its action is
          // read.
          if (self) self->Apply(chosen.apply_action);
        },
        [self] {
          if (self) UIExtensions::TryReopen(self);
        });
  };
  // Without animations there is no hiding to wait for, so the question opens at once.
  anims ? anims->HideUI(ask) : ask();
}

void UIAttentionRestore::Apply(const std::function<void()>& action) {
  const Ref<UIAttentionRestore> self = this;
  // Runs a copy, because the action may destroy the window and with it the member that was passed
  // in. For the same reason self is tested before closing.
  if (const auto apply = action) apply();
  if (self) CloseSelfImmediately();
}

void UIAttentionRestoreConfirmation::Open(std::uint32_t level, std::int64_t coins, std::function<void()> on_confirm,
                                          std::function<void()> on_cancel) {
  auto& window = UI::OpenSync<UIAttentionRestoreConfirmation>();
  window.level = level;
  window.coins = coins;
  window.on_confirm = std::move(on_confirm);
  window.on_cancel = std::move(on_cancel);
}

void UIAttentionRestoreConfirmation::Start() {
  const std::string plate = "plate_anchor/plate_anim/", buttons = plate + "green_and_red_btn_anchor/";
  Part(plate + "title/text").Write(L::T("Вы уверены?"));
  Part(plate + "text_top").Write(L::T("Вы выбрали вариант прогресса, где ваш уровень"));
  Part(plate + "text_bottom").Write(L::T("Вторая версия прогресса будет утеряна навсегда!"));
  Part(plate + "counter_conteiner/counter_left_text")
      .Write(L::T("<sprite=0> <color=#A8090C>{0}</color> и в наличии", {std::to_string(level)}));
  Part(plate + "counter_conteiner/counter_right_text")
      .Write(L::T("<sprite=0> <color=#A8090C>{0}</color> у вас золота", {Format("{0:N0}", {coins})}));
  Part(buttons + "green_btn/image/text").Write(L::T("Хорошо"));
  Part(buttons + "red_btn/image/text").Write(L::T("Отменить"));
  Part(buttons + "green_btn").OnPress([this] { Answer(on_confirm); });
  Part(buttons + "red_btn").OnPress([this] { Answer(on_cancel); });
}

void UIAttentionRestoreConfirmation::Answer(const std::function<void()>& action) {
  const Ref<UIAttentionRestoreConfirmation> self = this;
  // Copied as in Apply, since the action is a member of this window. It runs before the window
  // closes, so whatever it opens is there first.
  if (const auto answer = action) answer();
  if (self) CloseSelf();
}

}  // namespace game
