#include "account/settings/ui_change_language.h"

#include <algorithm>
#include <utility>

#include "account/settings/ui_settings.h"
#include "common/l.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {

void UIChangeLanguage::Start() {
  Part("plate_anchor/plate_anim/close_btn").OnPress([this] { BackToSettings(); });
  const Place items = Part("plate_anchor/plate_anim/language_tgl");
  for (std::int32_t i = 0; i < UI_SLOTS; ++i) {
    items->Child(i).SetActive(i < L::GetLangsCount());
    if (i < L::GetLangsCount()) SetupLanguageItem(items->Child(i), L::GetLangAt(i));
  }
  HandleLanguageChange();
}

void UIChangeLanguage::SetupLanguageItem(Place item, EnumLanguage ln) {
  for (const char* caption : {"text_plate_on/text", "text_plate_off/text"}) item[caption].Write(L::GetLanguageName(ln));
  item.As<Toggle>().on_changed.Add([ln](bool is_on) {
    if (!is_on || ln == L::language()) return;
    L::TrySwitchLanguage(ln);
    UI::HandleLanguageChange();
  });
}

// The language that was tapped may have failed to load.
void UIChangeLanguage::HandleLanguageChange() {
  Part("plate_anchor/plate_anim/title/text").Write(L::T("Изменение языка"));
  const Place items = Part("plate_anchor/plate_anim/language_tgl");
  for (std::int32_t i = 0; i < std::min(L::GetLangsCount(), UI_SLOTS); ++i)
    Place(items->Child(i)).As<Toggle>().SetSilently(L::GetLangAt(i) == L::language());
}

bool UIChangeLanguage::OnAndroidBack() {
  BackToSettings();
  return true;
}

void UIChangeLanguage::BackToSettings() {
  if (std::exchange(is_leaving, true)) return;
  CloseSelf();
  UISettings::Open();
}

}  // namespace game
