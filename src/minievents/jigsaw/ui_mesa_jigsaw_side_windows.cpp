/*
 * Fills the smaller windows of a jigsaw when they start: a gift on the way, the end of the time,
 * the finished work in the location, a festive decoration and the introduction. Their texts come
 * from a theme row or from the jigsaw's config, which must be set before Start. The two windows
 * with a DecorStage hold it while they are open and close it in OnClose before the base class goes
 * on. The decoration is chosen in Start, kept in decor_to_place, and put in place by a routine
 * that outlives its window.
 */
#include "minievents/jigsaw/ui_mesa_jigsaw_side_windows.h"

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/canvas/canvas.h"
#include "minievents/jigsaw/mesa_jigsaw.h"
#include "minievents/mesa_extensions.h"
#include "progression/inventory/inventory.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"
#include "world/camera/idle_camera_control.h"
#include "world/characters/avatars/avatars.h"
#include "world/festival/decor_placeholder_festive.h"
#include "world/festival/festive_decor_state.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location.h"
#include "world/locations/location_object.h"
#include "world/locations/location_object_manager.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

constexpr const char* CONTINUE = "continue_btn_anchor/continue_btn_anim/continue_btn";

void SetupContinue(UIWindowBase& window, const std::string& path) {
  MakeContinueButton(window.Part(path), [&window] { window.CloseSelf(); });
}

}  // namespace

void UIMesaJigsawMilestone::Start() {
  UIGiftBox::Start();
  // A theme with two pictures marks the gift at the end of the first one here, and a later last
  // gift passes false. A theme with one picture marks its last gift.
  const bool ends_picture = row->is_double ? EndsFirstPicture() : IsLast();
  ShowLook(L::T("Поздравляем!"), ends_picture, ends_picture);
  Part("message_text").Write(GetCongratsText());
  SelectBox(MesaJigsaw::BoxLook(milestone_index));
  const MesaJigsawCharacter* const character = row->character;
  if (!character || row->milestone.name == "UIMesaJigsawMilestoneCuisine") return;
  const std::uint32_t dress = row->DressId();
  const std::string& clip = row->milestone_clip.empty() ? character->rest : row->milestone_clip;
  UIExtensions::SetAvatar(Part("texture_render/pivot"), character->make(clip, {}, dress));
}

bool UIMesaJigsawMilestone::IsLast() const {
  return milestone_index + 1 == std::ssize(jigsaw->conf.milestones);
}

bool UIMesaJigsawMilestone::EndsFirstPicture() const {
  // The index must be that of an existing milestone, as at() throws std::out_of_range otherwise.
  return jigsaw->conf.milestones.at(std::size_t(milestone_index)).progress == MesaExtensions::FIRST_PART_WINS;
}

std::string UIMesaJigsawMilestone::GetCongratsText() const {
  if (IsLast()) return L::T(row->final_congrats);
  // The last gift has been dealt with above. An empty first_part_end means the theme has no
  // separate texts for a first picture, so its other gifts share one text.
  if (row->first_part_end.empty()) return L::T(row->congrats);
  if (EndsFirstPicture()) return L::T(row->first_part_end);
  return L::T(MesaExtensions::IsFirstRewardPart(*jigsaw) ? row->first_part_congrats : row->congrats);
}

void UIMesaJigsawLossConfirmation::Start() {
  const Place panel = Part("pivot/anim");
  panel["title/text"].Write(L::T(row->title));
  panel["bottom_message_container/text_enter"].Write(L::T(row->loss_message));
  panel["illustration/text"].Write(L::T("Время вышло, и событие закончилось!"));
  panel["green_btn/image/text"].Write(L::T("Хорошо"));
  for (const char* button : {"close_btn", "green_btn"}) panel[button].OnPress([this] { CloseSelf(); });
}

bool UIMesaJigsawLossConfirmation::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIMesaJigsawVictoryConfirmation::Start() {
  stage.BlockTaps();
  ShowLocationObject();
  stage.LightUp();
  const Place panel = Part("ui_safe_area/top_panel_anchor/top_panel_anim");
  const Place back = panel["backwards_btn"];
  back.OnPress([this] { CloseSelf(); });
  back.Hide();
  panel["top_text"].Write(jigsaw->conf_jigsaw.congrats_text());
  // The button is optional in this layout: FindPart may find nothing, and then no continue button
  // is set up.
  if (const Place button = FindPart(CONTINUE)) {
    SetupContinue(*this, CONTINUE);
    button.Show();
  }
}

// While the story is in the theatre, the work waits at home.
void UIMesaJigsawVictoryConfirmation::ShowLocationObject() {
  const ConfMesaJigsaw& conf = jigsaw->conf_jigsaw;
  Location* const location = GameModeIdle::world_env().current_location();
  const Place object = location ? location->FindObject(conf.location_object) : nullptr;
  if (!object) {
    // Without a loaded object there is nothing to show or focus on. The state is stored under the
    // id made from the mansion's path instead, and the camera stays where it is.
    const std::uint32_t at_home = LocationObject::GetUUID("locations_mansion/" + conf.location_object);
    return G::self->location_objects->SaveLocationObjectState(at_home, true, conf.location_object_initial_state);
  }
  object.Show();
  SwitchAnimatedState(object.As<LocationObject>(), conf.location_object_initial_state);
  G::self->idle_mode->camera_control->FocusCameraNow(object);
}

void UIMesaJigsawVictoryConfirmation::OnClose() {
  stage.Close();
  UIWindowBase::OnClose();
}

void UIMesaJigsawLocation::Start() {
  SetupContinue(*this, CONTINUE);
  Part("title_txt").Write(L::T(row->title));
  Part("message_text").Write(L::T(row->ending_message));
  const auto* const decor = G::self->conf->Find<ProtoFestiveDecor>(location_reward_proto_id);
  // An id without a festive decoration leaves a plain message with its continue button. The stage
  // is not used, and decor_to_place stays null, so OnClose places nothing.
  if (!decor) return;
  stage.BlockTaps();
  DecorPlaceholderFestive* const placeholder = DecorStage::FindPlaceholder(decor->slot);
  if (!placeholder) return CloseSelf();
  stage.FocusOn(*placeholder);
  // Set last, once the placeholder is found. The early close above therefore leaves it null, and
  // OnClose does not try to fill a slot that has no place here.
  decor_to_place = decor;
}

void UIMesaJigsawLocation::OnClose() {
  stage.Close();
  // The decoration must be in the inventory, since this window shows it but does not grant it.
  if (decor_to_place && G::self->player_inventory->Has(decor_to_place->id, 1)) {
    FestiveDecorState::storage->Set(decor_to_place->slot, decor_to_place->id);  // if the game is killed meanwhile
    // The routine is started on G::self because it has to run on after this window has closed.
    G::self->StartRoutine(PlaceDecor(*decor_to_place));
  }
  UIWindowBase::OnClose();
}

// The window has gone by then, and nothing hides the place.
Task<void> UIMesaJigsawLocation::PlaceDecor(const ProtoFestiveDecor& decor) {
  co_await Seconds{1};
  FestiveDecorState::SetSelectedDecor(decor.slot, decor.id, true);
  Sound::PlayOnceAt("sound/ui/furniture_place");
}

void UIMesaJigsawIntro::Start() {
  // The two kinds of theme have different layouts, so the same two texts and the button are found
  // under other paths.
  if (row->is_double) {
    Part("title_txt").Write(L::T(row->intro_title));
    Part("message_text").Write(L::T(row->intro_message));
    return SetupContinue(*this, CONTINUE);
  }
  Part("ui_safe_area/top_panel_anim/title/text").Write(L::T(row->intro_title));
  Part("ui_safe_area/bottom_panel_anim/text_message").Write(L::T(row->intro_message));
  SetupContinue(*this, "ui_safe_area/bottom_panel_anim/continue_btn_anim/continue_btn");
}

}  // namespace game
