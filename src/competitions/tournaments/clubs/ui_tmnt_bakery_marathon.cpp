/*
 * Runs the cupcake marathon's window, with the player's streak and record, the club's place and
 * two tables. Open hands over the tournament, which Start needs to fill in what is known locally
 * before it asks for the ratings. ShowRatings stores these, plays the opening animation and
 * redraws the tables, and Opened follows at the end of that animation. The two best scores are
 * snapshots from Start, so the window keeps treating a record as new after it has been reported as
 * seen.
 */
#include "competitions/tournaments/clubs/ui_tmnt_bakery_marathon.h"

#include <algorithm>

#include "clubs/clubs_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "competitions/tournaments/tmnt_avatar.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "engine/canvas/button.h"
#include "engine/motion/animator.h"
#include "records/clubs/settings.h"
#include "records/progression/tutorials.h"
#include "save/configs.h"
#include "save/game_data.h"
#include "script/nodes/flow_nodes.h"
#include "tutorials/tutorial.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/windows/window_class.h"
#include "world/next_level.h"

namespace game {
namespace {

// The panel names also serve as keys: ShowTable tells the panels apart by these very pointers.
constexpr const char *TOP_CLUBS = "club_rating_01", *MY_CLUB = "club_rating_02",
                     *TABLE = "club_team_rating_scroll_view";
constexpr const char *TOP_TAB = "top_marks_tgl/top_mark_left", *MY_TAB = "top_marks_tgl/top_mark_right";
constexpr const char* PLAY = "card_anchor/card_anim/card01";

// Picks the cake stage by threshold: a best score of 5 gives open_st02, and 0 gives null, for
// which Opened triggers nothing.
const char* CakesFor(std::uint32_t best_score) {
  return best_score >= 7 ? "open_st03" : best_score >= 4 ? "open_st02" : best_score >= 1 ? "open_st01" : nullptr;
}

// Objects without an Animator are passed over, so a mark may be a plain picture.
void Trigger(SceneObject& mark, const char* trigger) {
  if (auto* const animator = mark.Get<Animator>()) animator->SetTrigger(trigger);
}

}  // namespace

void UITmntBakeryMarathon::Open(TmntBakeryMarathon& tmnt, const Poly<TmntRatings>& ratings,
                                const std::function<void()>& on_close) {
  TmntExtensions::MarkWelcomed(tmnt, tmnt.Hub());
  TmntExtensions::MarkRemind(tmnt, tmnt.Hub(), false);
  auto& window = UI::OpenSync<UITmntBakeryMarathon>();
  // Keeps the opening animation from starting by itself; ShowRatings plays it once there is a
  // table to show.
  window.anims->manual = true;
  window.tournament = TmntRef<>(tmnt);
  window.preloaded_ratings = ratings;
  window.AddCloseCb(on_close);
}

Place UITmntBakeryMarathon::Screen(std::string_view path) {
  return Part("bakery_marathon_main_screen_anchor")[path];
}

Place UITmntBakeryMarathon::PanelPart(std::string_view path) {
  return Screen("bakery_maraphon_main_screen_anim")[path];
}

void UITmntBakeryMarathon::Start() {
  Part("gift_message_bonus").Hide();
  SetupTexts();
  Screen(PLAY).OnPress([this] {
    // The window closes before the level starts, so it does not stay open over it.
    CloseSelf();
    UIM3Helper::PlayNextLevel(true);
  });
  UITmntAvatar::Show(PanelPart("gold_card_left/avatar_container"), G::self->game_data->PLAYER_ID(), *this);
  Screen("ui_safe_area/top_panel_anchor/close_btn").OnPress([this] { CloseSelf(); });
  Screen("ui_safe_area/top_panel_anchor/help_btn").OnPress([] {
    UI::OpenAsync(WindowClass::Named("UITmntBakeryMarathonInfo")).Forget();
  });
  ShowBestScore();
  ShowClub();
  UITmntHelper::SetupTimer(PanelPart("time_counter/counter_txt"), *tournament);
  SetupTabs();
  // No ratings are stored yet, so this call shows the layout for a table that is still forming,
  // until ShowRatings draws again.
  RefreshRatings();
  const RunnableNode opened(MakeNode<SysScript::DelegateExecOnce>([this] { Opened(); }));
  // Appending the node makes Opened run after the opening state. The sequence must be in place
  // before LoadRatings, because ShowRatings plays it as soon as ratings arrive.
  anims->AnimationOpen = UIAnimHelper::Playback::Seq({UIAppearAnimations::StateOpen, opened});
  LoadRatings();
}

void UITmntBakeryMarathon::SetupTexts() {
  const auto set = [this](const char* path, std::string text) { PanelPart(path).Write(std::move(text)); };
  set("title_text/text", L::T("Марафон Капкейков"));
  set("gold_card_left/plate/text", L::T("Лучший счет"));
  set("gold_card_left/name", L::T("Вы"));
  set("gold_card_right/plate/text", L::T("Счет клуба"));
  set("save_mark/image/text", L::T("Сохранен"));
  set("new_record_mark/image/text", L::T("Новый\nрекорд"));
  // The layout for an empty table has a title and texts of its own, which are filled now because
  // RefreshRatings merely switches between the layouts.
  const Place forming = Screen("bakery_maraphon_main_screen_list_formation");
  forming["title_text/text"].Write(L::T("Марафон Капкейков"));
  TellWhyEmpty(forming["text_top"], forming["text_bottom"]);
}

// The player's own

void UITmntBakeryMarathon::ShowBestScore() {
  // Must be read before ShowRatings calls SawBestScore, since IsRecord compares these two values
  // for as long as the window lives.
  last_best_score = tmnt().GetLastSeenBestScore();
  best_score = tmnt().GetBestScore();
  const std::uint32_t streak = tmnt().GetWinStreak();
  // With a last seen best of 3 and a best of 6, a streak of 6 is captioned as a record. If the
  // streak has since dropped to 0, the card shows the plain caption, though the mark for a new
  // record still appears.
  const bool streak_is_record = IsRecord() && streak >= best_score;  // the streak may have ended since
  const Place card = Screen(PLAY);
  card["cake_counter_conteiner/counter_text"].Write(std::to_string(streak));
  card["text"].Write(streak_is_record ? L::T("Новый рекорд") : L::T("Цепочка побед"));
  card["new_record_vfx"].Show(streak_is_record);
  // At most one of the two marks is visible, and neither with a best score of 0.
  PanelPart("save_mark").Show(!IsRecord() && best_score > 0);
  PanelPart("new_record_mark").Show(IsRecord() && best_score > 0);
  if (!IsRecord() && best_score > 0) Trigger(PanelPart("save_mark"), "open");
  PanelPart("gold_card_left/cake_counter/plate/text").Write(std::to_string(best_score));
}

void UITmntBakeryMarathon::ShowClub() {
  // The remembered place fills the badge until RefreshRatings finds the club in the loaded table.
  ShowClubPlace(G::self->limits->TryGetValue({EnumLimit::tmnt_last_seen_place_icon, tournament->Info().id}));
  const Place icon = PanelPart("gold_card_right/cake_counter/club_icon");
  const auto& club = G::self->clubs_hub->last_club;
  // Without a club the default flag is drawn and the icon gets no press handler, as there is no
  // page to open.
  if (!club) return icon["image"].Draw(G::self->clubs_hub->config().default_flag);
  SetFlag(icon["image"], club->flag);
  icon.OnPress([this] { OpenClub(MyClub()); });
}

void UITmntBakeryMarathon::ShowClubPlace(std::uint32_t place) {
  // Places from 4 on share pink. Place 2 shows plate_green and text_counter_green.
  const char* const color = place == 1 ? "orange" : place == 2 ? "green" : place == 3 ? "blue" : "pink";
  const Place badge = PanelPart("gold_card_right/cake_counter/club_icon/rating_counter");
  // Clears the colour of an earlier call, since the place may change once the ratings arrive.
  // Place 0 means none is known and leaves the badge empty.
  SetActiveAllChildren(badge, false);
  if (place == 0) return;
  const Place text = badge[std::string("text_counter_") + color];
  badge[std::string("plate_") + color].Show();
  text.Show();
  text.Write(std::to_string(place));
}

// The tables

void UITmntBakeryMarathon::SetupTabs() {
  const auto add = [this](const char* path, const char* panel, const std::string& name) {
    const Place tab = PanelPart(path);
    for (const char* text : {"image_off/text", "image_on/text"}) tab[text].Write(name);
    // The handler keeps the bare panel pointer, so panel must be one of the constants above and
    // not a temporary string.
    tab.As<Toggle>().on_changed.Add([this, panel](bool on) { ShowTable(panel, on); });
    SetupList(PanelPart(panel)[TABLE].As<ScrollView>());
  };
  add(TOP_TAB, TOP_CLUBS, L::T("Топ"));
  add(MY_TAB, MY_CLUB, L::T("Ваш клуб"));
  PanelPart(MY_CLUB).Hide();
}

void UITmntBakeryMarathon::ShowTable(const char* panel, bool on) {
  PanelPart(panel).Show(on);
  if (!on) return;
  // The rows are rebuilt from the stored ratings each time a tab is switched on, so a tab opened
  // later shows the latest ones.
  auto& list = PanelPart(panel)[TABLE].As<ScrollView>();
  // This compares addresses, not text: an equal name from another string would fall through to the
  // members.
  if (panel == TOP_CLUBS)
    ShowClubs(list, ratings.clubs);
  else
    ShowMembers(list, ratings.team);
}

const TmntRatingsClubsItem* UITmntBakeryMarathon::GetMyClubItem() const {
  // The result points into ratings.clubs and is valid until the ratings are next assigned. It is
  // null if the player's club is not listed.
  const auto mine = std::ranges::find(ratings.clubs, MyClub(), &TmntRatingsClubsItem::club_id);
  return mine == ratings.clubs.end() ? nullptr : &*mine;
}

void UITmntBakeryMarathon::RefreshRatings() {
  // The toggle is set without its handler and the table is then shown explicitly, so the rows are
  // built even if the tab was already on.
  PanelPart(TOP_TAB).As<Toggle>().SetSilently(true);
  PanelPart(MY_TAB).As<Toggle>().Set(false);
  ShowTable(TOP_CLUBS, true);
  const TmntRatingsClubsItem* const mine = GetMyClubItem();
  PanelPart("gold_card_right/cake_counter/plate/text").Write(std::to_string(mine ? mine->score : 0));
  if (mine) {
    SetFlag(PanelPart("gold_card_right/cake_counter/club_icon/image"), mine->club_flag);
    // The distance from the first element is a zero-based index, so the third club gets place 3.
    // This relies on the list being sorted by place.
    ShowClubPlace(std::uint32_t(mine - ratings.clubs.data()) + 1);
  }
  // An empty list of clubs means the table is still forming; the card and the main panel then give
  // way to the other layout.
  const bool is_forming = ratings.clubs.empty();
  Screen("bakery_maraphon_main_screen_list_formation").Show(is_forming);
  Screen("card_anchor").Show(!is_forming);
  Screen("bakery_maraphon_main_screen_anim").Show(!is_forming);
}

void UITmntBakeryMarathon::ShowRatings(const TmntRatingsBakeryMarathon& loaded) {
  ratings = loaded;
  tmnt().SawBestScore();  // the window shows only now
  anims->PlayOpenAnim();
  RefreshRatings();
}

void UITmntBakeryMarathon::Opened() {
  const Place cakes = Screen("cakes_illustration");
  if (const char* const stage = CakesFor(best_score)) Trigger(cakes, stage);
  const auto* const lesson = G::self->conf->Find<ProtoTutorial>("@tutorial/idle/tmnt_bakery_marathon_main_screen");
  // The tutorial runs only if the config has it and it is still Inactive, so opening the window
  // again does not restart it.
  if (lesson && G::self->tutorial->GetTutorialState(lesson->id) == EnumTutorialState::Inactive)
    G::self->tutorial->RunTutorial(*lesson);
  // Triggered here because during the opening the mark's motion would be lost on the player.
  if (best_score > 0) Trigger(PanelPart(IsRecord() ? "new_record_mark" : "save_mark"), "open");
}

}  // namespace game
