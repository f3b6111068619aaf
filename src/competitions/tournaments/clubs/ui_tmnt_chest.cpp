/*
 * Shows the chest tournament of the player's club: its milestones, a message about the cups still
 * needed, and the members' table. Start prepares the parts and asks for the ratings; ShowRatings
 * keeps a copy, draws the milestones as last seen and starts a routine that plays the new ones.
 * The message depends on that copy and on the clock, so it is renewed at the start, with new
 * ratings and from the timer. Closing the window stops the routine.
 */
#include "competitions/tournaments/clubs/ui_tmnt_chest.h"

#include "clubs/clubs_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "competitions/tournaments/clubs/chest_milestones.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "ui/dialogs/ui_guide.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"

namespace game {
namespace {

constexpr const char* MEMBERS = "club_rating/club_team_rating_scroll_view";

}  // namespace

Place UITmntChest::PanelPart(const char* path) {
  return Part("club_cache_list_anchor/club_cache_list_anim")[path];
}

ChestMilestones& UITmntChest::Milestones() {
  // The component is added on the first call and found again on later ones, so Start and
  // ShowRatings work with the same object.
  return AddComponentOnce<ChestMilestones>(PanelPart("progressbar_anchor/progressbar_anim/progressbar"));
}

void UITmntChest::Start() {
  PanelPart("close_btn").OnPress([this] { CloseSelf(); });
  PanelPart("question_btn").OnPress([] { UI::OpenAsync(WindowClass::Named("UITmntChestInfo")).Forget(); });
  PanelPart("title_text/text").Write(L::T("Чаепитие в клубе"));
  ShowClub();
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
  SetupList(PanelPart(MEMBERS).As<ScrollView>());
  gifts = PanelPart("gift_message_bonus");
  gifts->SetActive(false);
  // No ratings have arrived, so needed and collected are both 0 and no request for cups appears
  // yet.
  ShowMessage();
  UITmntHelper::SetupTimer(PanelPart("time_counter/counter_txt"), *tournament, [this] { ShowMessage(); });
  Milestones().Init(tournament->Info().id);
  // Assigned before LoadRatings, because the presents become pressable once ShowRatings has set
  // them up.
  Milestones().on_tap = [this](const SceneObject& present, const SettledItems& items) {
    UITmntHelper::ShowGiftsFor({*this, *gifts, present.transform.Position(), {0, -130, 0}, true}, items);
  };
  LoadRatings();
}

void UITmntChest::ShowClub() {
  const Place plate = PanelPart("club_name/club_name_plate/text_container");
  const auto& club = G::self->clubs_hub->last_club;
  // Literal keeps a name chosen by players from being read as markup.
  plate["text"].Write(club ? Label::Literal(club->name) : "");
  if (club) SetFlag(plate["icon_conteiner/club_icon_placeholder"], club->flag);
}

void UITmntChest::ShowRatings(const TmntRatingsChest& ratings) {
  // Stored before ShowMessage, which reads the copy both directly and through IsOver.
  last_ratings = ratings;
  ShowMessage();
  Milestones().ShowSeen(ratings);
  presentation = StartRoutine(PlayMilestones());
  auto& members = PanelPart(MEMBERS).As<ScrollView>();
  ShowChange(members, ShowMembers(members, ratings.members), EnumLimit::tmnt_last_seen_place_top_me, 1);
}

bool UITmntChest::IsOver() const {
  const std::uint32_t id = tournament->Info().id;
  // Milestone id 0 means that none has been reached, so the shown congratulations decide;
  // otherwise the tea party itself does.
  return last_ratings.milestone.id == 0 ? UITmntHelper::CongratsAlreadyShown(id) : UITmntHelper::IsTeaPartyHeld(id);
}

// ShowMessage asks for more cups only as long as they count.
void UITmntChest::ShowMessage() {
  // Both counts are unsigned, so the subtraction below is valid only behind the check that
  // collected is smaller: 70 of 100 asks for 30 more.
  const std::uint32_t needed = last_ratings.milestone.cups_required, collected = last_ratings.cups_collected;
  std::string message;
  if (IsOver())
    message = L::T("Поздравляем! Чаепитие вышло превосходным!");
  else if (tournament->SecondsLeft(G::time_stamp()) > 0 && collected < needed)
    message =
        Format(L::T("Соберите еще {0}{1} всем клубом, чтобы получить награду!"), {needed - collected, "<sprite=0>"});
  PanelPart("message_text/text").Show(!message.empty());
  PanelPart("message_text/text").Write(message);
}

Task<void> UITmntChest::PlayMilestones() {
  // Waits for the window's own opening to end, so that no present opens before the player can see
  // it.
  auto& animator = EnsureComponent<Animator>();
  while (!animator.IsIn("opened")) co_await NextFrame{};
  co_await Milestones().PlayNew();
}

// OnClose breaks the presentation off: what was not shown to its end comes again the next time.
void UITmntChest::OnClose() {
  // Stopped before the base class closes the window, so the routine no longer touches its parts.
  presentation.Stop();
  UITmntClubTable::OnClose();
}

}  // namespace game
