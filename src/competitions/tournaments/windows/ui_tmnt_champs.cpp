/*
 * Runs a tournament window around a level sequence. Start fills the fixed parts and ends by
 * loading the ratings; ShowRatings keeps a copy of them and gives a recycler the callbacks that
 * read it. FillRow notes the rows at the player's present and last seen places in cur and prev,
 * and ShowMyPlace scrolls to them and plays the move. When the timer runs out the play button
 * changes its mode and, while the results are still being counted, a message takes the table's
 * place.
 */
#include "competitions/tournaments/windows/ui_tmnt_champs.h"

#include <algorithm>
#include <cstdlib>

#include "common/g.h"
#include "common/l.h"
#include "competitions/shared/place_change.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "core/text/format.h"
#include "engine/canvas/canvas.h"
#include "match3/flow/level_sequence.h"
#include "match3/mode/start/level_start_window.h"
#include "records/match3/levels.h"
#include "ui/lists/ui_slots_recycler.h"
#include "ui/players/ui_helper.h"
#include "ui/ui_extensions.h"
#include "ui/windows/window_class.h"
#include "world/characters/avatars/avatars.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

constexpr const char *TABLE = "list_scroll_view", *PLAY = "decor/green_btn", *FAKE_PLATE = "fake_plate";

}  // namespace

Place UITmntChamps::PanelPart(const char* path) {
  return Part("high_society_list_anchor/high_society_list_anim")[path];
}

void UITmntChamps::ShowHud() {
  if (!UI::Exists<LevelStartWindow>()) UIIdleHudBase::Show();
}

void UITmntChamps::Start() {
  // Comes first, because SetupPlayButton and the level counter below both dereference it.
  level_seq = &tmnt().GetLevelSequence();
  PanelPart("title/title_right/close_btn").OnPress([this] { CloseSelf(); });
  PanelPart("title/title_left/info_btn").OnPress([] {
    UI::OpenAsync(WindowClass::Named("UITmntChampsInfo")).Forget();
  });
  PanelPart("title/title_txt").Write(L::T("Высший свет"));
  PanelPart("top_text").Write(L::T("Проходи уровни, чтобы стать знаменитостью!"));
  SetupPlayButton(Mode::Normal);
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
  SetActiveAllChildren(PanelPart(TABLE)["viewport/content/list"], false);
  PanelPart("crown_sign_container/level_counter").Write(std::to_string(level_seq->GetLevelNumber()));
  gifts = PanelPart("gift_message_bonus");
  gifts->SetActive(false);
  PanelPart("greetings_panel").Hide();
  UITmntHelper::SetupTimer(PanelPart("time_counter/counter_txt"), *tournament, [this] { OnTimeRunOut(); });
  LoadRatings();
}

void UITmntChamps::OnTimeRunOut() {
  PanelPart("top_text").Write(L::T("Конкурс завершен. Будем ждать вам на следующем!"));
  // Finished leaves the table in place and the button visible but locked; Counting hides both.
  const bool is_finished = TmntExtensions::IsFinished(*tournament);
  SetupPlayButton(is_finished ? Mode::Finished : Mode::Counting);
  if (!is_finished) ShowCountingPanel();
}

void UITmntChamps::ShowCountingPanel() {
  for (const char* part : {TABLE, "top_text", "ribbon"}) PanelPart(part).Hide();
  const Place panel = PanelPart("greetings_panel");
  TellWhyEmpty(panel["title_txt"], panel["msg_txt"]);
  panel.Show();
}

// Levels

void UITmntChamps::SetupPlayButton(Mode mode) {
  const Place button = PanelPart(PLAY);
  button.Show(mode != Mode::Counting);
  if (mode == Mode::Counting) return;
  const Place ended = PanelPart("ended_message");
  ended.Hide();
  button.OnPress([this, mode, ended] {
    if (mode == Mode::Normal) return OnPlay();
    UIHelper::ShowFloatingMessage(ended, "text", L::T("Конкурс завершен"));
  });

  const Place image = button["image"];
  const M3ConfLevel* const level = level_seq->GetCurrentLevel();
  // Without a current level the button takes the Normal look.
  const M3LevelOfDifficulty difficulty = level ? level->difficulty : M3LevelOfDifficulty::Normal;
  // A part shows only in Normal mode and only for its own difficulty. For a Hard level text_hard
  // and image_hard show and the other three are hidden; in Finished mode all five are hidden and
  // image_locked shows instead.
  const auto show = [&](const char* part, M3LevelOfDifficulty of) {
    image[part].Show(mode == Mode::Normal && difficulty == of);
  };
  for (const char* text : {"text", "text_hard", "text_veryhard"})
    image[text].Write(std::to_string(level_seq->GetLevelNumber()));
  show("text", M3LevelOfDifficulty::Normal);
  for (const char* part : {"text_hard", "image_hard"}) show(part, M3LevelOfDifficulty::Hard);
  for (const char* part : {"text_veryhard", "image_veryhard"}) show(part, M3LevelOfDifficulty::VeryHard);
  image["image_locked"].Show(mode == Mode::Finished);
}

void UITmntChamps::OnPlay() {
  G::self->idle_mode->PlayM3(*level_seq);
  CloseSelf();
}

// The table

void UITmntChamps::ShowRatings(const TmntRatingsChamps& ratings) {
  // The recycler's callbacks can run after this method has returned, so they read this member and
  // not the argument.
  last_ratings = ratings;
  const auto& items = last_ratings.items;
  PlaceChange places(*this, PanelPart(TABLE).As<ScrollView>(),
                     {EnumLimit::tmnt_last_seen_place_top_me, tournament->Info().id});
  seen_index = places.LastSeen();
  // With 10 rows the valid indices are 0 to 9, so a stored 10 becomes -1, which keeps ShowMyPlace
  // from scrolling to a row that isn't there.
  if (seen_index >= std::int32_t(items.size())) seen_index = -1;  // the table has become shorter
  UISlotsRecycler& rows = AddComponentOnce<UISlotsRecycler>(PanelPart(TABLE));
  rows.GetCount = [this] { return int(last_ratings.items.size()); };
  rows.GetTplForSlot = [this](int index) -> SceneObject& { return Template(std::size_t(index)); };
  rows.FillSlotContent = [this](SceneObject& row, int index) { FillRow(row, index); };
  rows.Init();
  const auto mine = std::ranges::find_if(items, [](const auto& item) { return IsMe(item.player_id); });
  // The distance from the beginning is the player's row index. A player who is alone in the table,
  // or not in it, gets neither the scroll nor the call to See.
  if (mine != items.end() && items.size() > 1) ShowMyPlace(places, rows, std::int32_t(mine - items.begin()));
}

SceneObject& UITmntChamps::Template(std::size_t index) {
  return PanelPart(
      TABLE)["viewport/content/list"][IsMe(last_ratings.items[index].player_id) ? "bubble_01" : "bubble_02"];
}

// A row serves one player after the other.
void UITmntChamps::FillRow(Place row, std::int32_t index) {
  const TmntRatingsCommonItem& item = last_ratings.items[std::size_t(index)];
  const Place plate = row["plate"];
  // A reused row may still bear the marks of its earlier player, so they are reset before the new
  // one is filled in.
  for (const char* mark : {"mark_01", "mark_02", "mark_03"}) plate[mark].Hide();
  plate["counter_container_01"].Show();
  // An earlier player's face may still be in either frame.
  for (const auto frame : {EnumPlayerAvatarFrame::Gold, EnumPlayerAvatarFrame::Default})
    UIHelper::DrawAvatar(EnumPlayerAvatar::GenericFemale, frame, plate["avatar_container"], nullptr, {}, {});
  FillPlayerRow(row, index, item);
  // Rows count from 0 and places from 1, so the row with index 0 asks for the reward of place 1.
  FillGift(plate["gift_icon"], index,
           UITmntHelper::TryAddConditionalRewards(EnumTmntType::Champs, item.reward, std::uint32_t(index) + 1));
  // ShowMyPlace can animate only rows that have passed through here, which is why it scrolls
  // before it reads cur and prev.
  if (IsMe(item.player_id)) cur = row;
  if (index == seen_index) prev = row;
}

// Scrolls to the player's row so that it gets filled. A move of one place, say from index 5 to 4,
// is near and plays a swap. A longer one, say from 12 to 4, first scrolls back to the old place,
// to have that row filled too, and then plays a scroll.
void UITmntChamps::ShowMyPlace(PlaceChange places, UISlotsRecycler& rows, std::int32_t mine) {
  ScrollToSlot(places, rows, mine);
  // Stands before the early return, so it happens even when there is no move to play. The old
  // place is still at hand in seen_index, which ShowRatings read earlier.
  places.See(mine);
  if (seen_index == -1 || seen_index == mine) return;
  const bool is_near = std::abs(mine - seen_index) < 2;
  if (!is_near) ScrollToSlot(places, rows, seen_index);
  // If either row has not been filled, the table just stays where it was scrolled to.
  if (!prev || !cur) return;
  is_near ? places.PlaySwap(*prev, *cur) : places.PlayScroll(*prev, *cur);
}

// The slot's row need not exist yet: an unseen one stands where it will be.
void UITmntChamps::ScrollToSlot(PlaceChange& places, UISlotsRecycler& rows, std::int32_t index) {
  const Place list = PanelPart(TABLE)["viewport/content/list"];
  // The clone is found again by its name, so later calls move the one plate and don't add another.
  Place fake = list.Find(FAKE_PLATE);
  if (!fake) {
    fake = &CloneTpl(list["bubble_02"]);
    fake->SetName(FAKE_PLATE);
  }
  const Vec2 position = rows.GetSlotExpectedPos(index);
  fake->transform.SetLocalPosition({position.x, position.y, 0});
  Canvas::ForceUpdate();
  places.ScrollTo(fake);
  // The scroll has changed which slots are in sight. Updating them at once gives FillRow the
  // chance to set cur or prev before ShowMyPlace reads them.
  rows.UpdateSlots();
}

}  // namespace game
