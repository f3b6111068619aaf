/*
 * Edits a copy of a club's description, type, minimum level and flag. Setup stores the club and
 * fills the controls from it. The description's callback writes straight into club; the other
 * controls go through the Change methods, which update a field and its view together. The types
 * offered and the level steps come from the clubs config.
 */
#include "clubs/windows/club_settings_panel.h"

#include <algorithm>
#include <utility>

#include "clubs/clubs_helper.h"
#include "clubs/clubs_hub.h"
#include "clubs/windows/ui_club_flag.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "match3/flow/level_sequence_manager.h"
#include "records/clubs/settings.h"
#include "ui/players/ui_helper.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

const ConfClubs& Conf() {
  return G::self->clubs_hub->config();
}

}  // namespace

void ClubSettingsPanel::Setup(const ClubInfo& initial, std::function<void(std::string)> messages) {
  // The four setup methods below read club, so it has to be in place before them.
  club = initial;
  show_message = std::move(messages);
  SetupDescription();
  SetupType();
  SetupMinLevel();
  SetupFlag();
}

void ClubSettingsPanel::SetupDescription() {
  UIHelper::SetupInputPanel(
      Owner(), "club_description_plate", L::T("Описание:"), L::T("Введите описание клуба..."),
      [this](const std::string& text) { club.description = text; }, club.description, false);
}

// Type

void ClubSettingsPanel::SetupType() {
  const Place plate = Place(Owner())["club_type_plate"];
  plate["title_text"].Write(L::T("Тип клуба:"));
  plate["btn_left"].OnQuietPress([this] { StepClubType(-1); });
  plate["btn_right"].OnQuietPress([this] { StepClubType(1); });
  // What is shown is what the club gets: a type that the maker has taken back isn't offered any more.
  const auto& types = Conf().types;
  // With fewer than two types there is nowhere to step, so both arrows are locked.
  for (const char* arrow : {"club_type_plate/btn_left", "club_type_plate/btn_right"})
    UpdateLockBtn(arrow, types.size() < 2, false);
  const bool is_offered = std::ranges::count(types, club.type, &ConfClubType::type) != 0;
  // Without a match the first configured type is taken, and written into club as well, so the
  // config needs at least one type.
  ChangeClubType(is_offered ? club.type : types.front().type);
}

void ClubSettingsPanel::ChangeClubType(ClubType type) {
  club.type = type;
  Place(Owner())["club_type_plate/text"].Write(ClubsHelper::FindClubTypeName(Conf(), type));
}

void ClubSettingsPanel::StepClubType(int step) {
  const auto& types = Conf().types;
  const auto found = std::ranges::find(types, club.type, &ConfClubType::type);
  const auto count = std::int64_t(types.size());
  const auto index = found == types.end() ? 0 : found - types.begin();
  // Adding count keeps the sum from going negative, as % would then give a negative index. With 3
  // types, a step of -1 from index 0 gives (0 - 1 + 3) % 3 = 2, the last one.
  ChangeClubType(types[std::size_t((index + step + count) % count)].type);
}

// Level: the lowest at which clubs are open, and then the steps above it, up to the player's own

void ClubSettingsPanel::SetupMinLevel() {
  const Place plate = Place(Owner())["min_level_plate"];
  plate["title_text"].Write(L::T("Мин уровень:"));
  plate["btn_left"].OnQuietPress([this] { SetPrevClubMinLevel(); });
  plate["btn_right"].OnQuietPress([this] { SetNextClubMinLevel(); });
  ChangeClubMinLevel(club.min_level);
}

std::int32_t ClubSettingsPanel::GetNextClubMinLevel() const {
  const std::int32_t step = Conf().level_change_step;
  // With a step of 10, a level of 1 goes to 10 and not to 11; from there it is 20, 30 and so on.
  return club.min_level < step ? step : club.min_level + step;
}

bool ClubSettingsPanel::IsNextLevelTooHigh() const {
  return GetNextClubMinLevel() > std::int32_t(G::self->m3_levels->GetCurrentLevelNumber());
}

void ClubSettingsPanel::ChangeClubMinLevel(std::int32_t level) {
  club.min_level = std::uint16_t(level);
  Place(Owner())["min_level_plate/level_counter_text"].Write(UIExtensions::FmtCoins(level));
  // Locked but still pressable, unlike the left arrow: the press leads to the message in
  // SetNextClubMinLevel.
  UpdateLockBtn("min_level_plate/btn_right", IsNextLevelTooHigh(), true);
  UpdateLockBtn("min_level_plate/btn_left", level <= Conf().default_min_level, false);
}

void ClubSettingsPanel::SetNextClubMinLevel() {
  if (IsNextLevelTooHigh()) return show_message(L::T("Ваш уровень слишком мал!"));
  ChangeClubMinLevel(GetNextClubMinLevel());
}

void ClubSettingsPanel::SetPrevClubMinLevel() {
  const std::int32_t step = Conf().level_change_step;
  // With a step of 10 and a default of 1, 30 goes to 20 and 20 to 10; 10 is below 2 * 10, so it
  // gives 0, which max raises to 1.
  ChangeClubMinLevel(std::max(club.min_level < 2 * step ? 0 : club.min_level - step, Conf().default_min_level));
}

// Flag

void ClubSettingsPanel::SetupFlag() {
  Place(Owner())["club_flag_plate/btn/image/text"].Write(L::T("Изменить"));
  Place(Owner())["club_flag_plate/btn"].OnQuietPress([this] { ShowUIClubFlag(); });
  ChangeClubFlag(club.flag);
}

void ClubSettingsPanel::ChangeClubFlag(ClubFlag flag) {
  club.flag = flag;
  UIClubsHelper::FillFlag(Place(Owner())["club_flag_plate/flag_container/placeholder_148x187"], Conf(), flag);
}

void ClubSettingsPanel::ShowUIClubFlag() {
  UIClubFlag::Open(club.flag, [self = Ref(this)](ClubFlag flag) {
    // The panel may be gone by the time a flag is chosen.
    if (self) self->ChangeClubFlag(flag);
  });
}

// The button stays where it is: a button that explains why it is locked must take presses.
void ClubSettingsPanel::UpdateLockBtn(const std::string& button, bool is_lock, bool enabled_if_lock) {
  const Place object = Place(Owner())[button];
  object["image"].Show(!is_lock);
  object["image_lock"].Show(is_lock);
  object.As<Button>().interactable = !is_lock || enabled_if_lock;
}

}  // namespace game
