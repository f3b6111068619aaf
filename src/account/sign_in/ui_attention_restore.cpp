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
  ChildText(plate + "title/text_container_01/text", L::T("Внимание"));
  ChildText(plate + "text_top",
            L::T("С этим профилем связана еще одна версия игры. Выберите одну, в которой продолжите играть."));
  ChildText(plate + "text_bottom", L::T("Не выбранная версия прогресса будет утеряна навсегда"));
  ChildText(plate + "green_btn/image/text", L::T("Продолжить"));
  MakeButton(plate + "green_btn", [this] { Choose(); });

  const auto toggle = [&](const char* name) { return &GetChild<Toggle>(plate + "tgl_group/" + name); };
  variants = {{{L::T("Это устройство"), toggle("plate_left_anchor"), on_cancel, mine},
               {L::T("Другое устройство"), toggle("plate_right_anchor"), on_load, other}}};
  for (const ProfileInfo& profile : variants) {
    Describe(profile);
    profile.toggle->on_changed.Add([this, &profile](bool) { Select(profile); });
  }
  const auto worth = [](const ProfileInfo& profile) {
    return std::tuple(profile.progress.level, profile.progress.coins);
  };
  Select(worth(variants[1]) > worth(variants[0]) ? variants[1] : variants[0]);
}

void UIAttentionRestore::Describe(const ProfileInfo& profile) {
  for (const char* image : {"image_on", "image_off"}) {
    SceneObject& view = game::GetChild(profile.toggle->Owner(), image);
    UIExtensions::ChildText(view, "top_text", profile.title);
    UIExtensions::ChildText(view, "bottom_text", L::T("Онлайн: {0}", {LocalTime(profile.progress.last_online)}));
    UIExtensions::ChildText(view, "panel_container_01/panel_01/text_counter", std::to_string(profile.progress.level));
    UIExtensions::ChildText(view, "panel_container_02/panel_01/text_counter",
                            Format("{0:N0}", {profile.progress.coins}));
  }
}

// One of them is always on.
void UIAttentionRestore::Select(const ProfileInfo& profile) {
  for (const ProfileInfo& each : variants) {
    const bool is_on = &each == &profile;
    each.toggle->SetSilently(is_on);
    game::GetChild(each.toggle->Owner(), "image_on").SetActive(is_on);
    game::GetChild(each.toggle->Owner(), "image_off").SetActive(!is_on);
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
          if (self) self->Apply(chosen.apply_action);
        },
        [self] {
          if (self) UIExtensions::TryReopen(self);
        });
  };
  anims ? anims->HideUI(ask) : ask();
}

void UIAttentionRestore::Apply(const std::function<void()>& action) {
  const Ref<UIAttentionRestore> self = this;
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
  ChildText(plate + "title/text", L::T("Вы уверены?"));
  ChildText(plate + "text_top", L::T("Вы выбрали вариант прогресса, где ваш уровень"));
  ChildText(plate + "text_bottom", L::T("Вторая версия прогресса будет утеряна навсегда!"));
  ChildText(plate + "counter_conteiner/counter_left_text",
            L::T("<sprite=0> <color=#A8090C>{0}</color> и в наличии", {std::to_string(level)}));
  ChildText(plate + "counter_conteiner/counter_right_text",
            L::T("<sprite=0> <color=#A8090C>{0}</color> у вас золота", {Format("{0:N0}", {coins})}));
  ChildText(buttons + "green_btn/image/text", L::T("Хорошо"));
  ChildText(buttons + "red_btn/image/text", L::T("Отменить"));
  MakeButton(buttons + "green_btn", [this] { Answer(on_confirm); });
  MakeButton(buttons + "red_btn", [this] { Answer(on_cancel); });
}

void UIAttentionRestoreConfirmation::Answer(const std::function<void()>& action) {
  const Ref<UIAttentionRestoreConfirmation> self = this;
  if (const auto answer = action) answer();
  if (self) CloseSelf();
}

}  // namespace game
