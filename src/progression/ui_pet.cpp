/*
 * Lets the player edit a pet's name and stores it, or cancels. Start puts a name into the field
 * and attaches the handlers; the button and submitting the text lead to OnPressedButton, while the
 * close button, the background and the back key lead to OnPressedClose. Either way out fires its
 * own game event before the window closes.
 */
#include "progression/ui_pet.h"

#include <utility>

#include "account/profile/player_profile.h"
#include "common/g.h"
#include "common/in_game_events.h"
#include "common/l.h"
#include "core/collections.h"
#include "progression/pets.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "ui/ui_extensions.h"

namespace game {

void UIPet::Start() {
  const auto* const pet = G::self->conf->Find<ConfBase>("@characters/ferret");
  pet_proto_id = pet ? pet->id : 0;  // the story asks for a name in any case
  Part("plate_anchor/plate_anim/close_btn").OnPress([this] { OnPressedClose(); });
  Part("plate_anchor/plate_anim/green_btn").OnPress([this] { OnPressedButton(); });
  Part("plate_anchor/plate_anim/green_btn/image/text").Write(L::T("OK"));
  Part("plate_anchor/plate_anim/text").Write(L::T("Введите имя"));
  input_field = &Part("plate_anchor/plate_anim/panel").As<InputField>();
  input_field->SetText(CurrentName());
  UIExtensions::SetupForNames(*input_field, {.limit = true, .focus = true});
  // Attached after the field has its first text, so that setting it does not count as typing. The
  // exchange empties shown before the call, so only the first change can replace the name, and the
  // SetText inside cannot set off another replacement.
  input_field->on_changed.Add([this, shown = input_field->Text()](const std::string& text) mutable {
    ReplaceShownName(std::exchange(shown, ""), text);
  });
  input_field->on_submitted.Add([this](const std::string&) { OnPressedButton(); });
}

// A pet without a name gets any of the suggested ones.
std::string UIPet::CurrentName() const {
  if (std::string name = G::self->pets->GetName(pet_proto_id); !name.empty()) return name;
  return RandomValue(SettingsOf<ConfPets>(*G::self->conf, "@pets").names).text();
}

// What is typed first takes the place of the name that the window came with.
void UIPet::ReplaceShownName(const std::string& shown, const std::string& text) {
  // With "Bim" shown, typing "k" gives "Bimk" and leaves "k". Deleting a letter or typing in front
  // keeps the text as it is.
  if (!shown.empty() && text.size() > shown.size() && text.starts_with(shown))
    input_field->SetText(text.substr(shown.size()));
}

void UIPet::OnPressedButton() {
  // Cleaning comes before the test for emptiness, so a name of which nothing remains keeps the
  // window open.
  G::self->player_profile->SanitizeNameInput(*input_field);
  if (input_field->Text().empty()) return;
  G::self->pets->ChangeName(pet_proto_id, input_field->Text());
  G::self->in_game_events->Fire(EnumInGameEvent::PetNameChanged);
  CloseSelf();
}

void UIPet::OnPressedClose() {
  G::self->in_game_events->Fire(EnumInGameEvent::PetNameChangeCancelled);
  CloseSelf();
}

bool UIPet::OnAndroidBack() {
  OnPressedClose();
  return true;
}

}  // namespace game
