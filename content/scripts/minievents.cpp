#include "content/scripts/modules.h"
#include "records/events/kinds_enums.h"
#include "records/minievents/mini_events_enums.h"
#include "records/save/events_enums.h"

namespace game::content {

using namespace vexa;

namespace {

constexpr int FIRST_LEVEL = 15;
constexpr int SEASONS_LEVEL = 24;       // the first with seasons; the calendar's balls lie on their steps
constexpr int LAST_LEVEL = 200;         // of the story; behind it there may be none for the jigsaws
constexpr int REST = 3 * 24 * 60 * 60;  // seconds before one comes again
constexpr int PAUSE = 3 * 60;           // between two, so that one's ending and the next one's welcome don't meet
constexpr int TURN = 4 * 24 * 60 * 60;  // seconds that each has for itself in further rounds

struct MiniEvent {
  const char* name;  // of its function, before "_is_due"
  Expr id;
  int first_level = FIRST_LEVEL;
  int turns = 1;
};

// In the order in which they come. One without a kind is named by its record: RecordId("@mesa/jigsaw/...").
const std::vector<MiniEvent>& Round() {
  static const std::vector<MiniEvent> round{
      {"jigsaw", Id(EnumMesaType::Jigsaw)},
      {"horoscope", Id(EnumMesaType::Horoscope01Aries22)},
      {"serial", Id(EnumMesaType::Serial01TrainTravel23_A)},
      {"foster_kid", Id(EnumMesaType::FosterKid)},
      {"nestling", Id(EnumMesaType::Nestling21)},
      {"advent", Id(EnumMesaType::Advent01Christmas23), SEASONS_LEVEL, 2},
      {"rug", Id(EnumMesaType::PersianRug22)},
      {"cake", Id(EnumMesaType::Cake21)},
      {"sculpture", Id(EnumMesaType::Sculpture)},
      {"glass", Id(EnumMesaType::StainedGlass22)},
      {"patrick", Id(EnumMesaType::StPatrick21)},
      {"bouquet", Id(EnumMesaType::Bouquet22)},
      {"palace", Id(EnumMesaType::Fireworks22)},
      {"italia", Id(EnumMesaType::CuisineItalia23)},
      {"wreath", Id(EnumMesaType::ChristmasWreath22)},
      {"hawaii", Id(EnumMesaType::Cuisine2Hawaii23)},
  };
  return round;
}

// IsDue lets each mini-event come once, in their order. Then the date says whose turn it is: else the first would be
// back before the last had another one.
Body IsDue(const MiniEvent& event, int turn, int round) {
  const auto is_new = [](const MiniEvent& one) { return Call("MesaCheckState", one.id, Id(EnumMesaState::Inactive)); };
  const Expr level = Call("PlayerInfoGetCurrentM3Level");
  const Expr all_were_here = !is_new(Round().back()) || level >= LAST_LEVEL;
  const Expr now = Call("GetTimeStamp") % (round * TURN);
  const Expr is_its_turn = now >= turn * TURN && now < (turn + 1) * TURN;
  return {Return(level >= event.first_level && Call("MesaCheckDelayAfterLastMesa", PAUSE) &&
                 (is_new(event) || (all_were_here && is_its_turn && Call("MesaCheckDelayAfterMesa", event.id, REST))))};
}

void AddRound(Module& scripts) {
  int round = 0, turn = 0;
  for (const MiniEvent& event : Round()) round += event.turns;
  for (const MiniEvent& event : Round()) {
    scripts.Function((std::string(event.name) + "_is_due").c_str(), {}, IsDue(event, turn, round));
    turn += event.turns;
  }
}

Body Joined(Body first, const Body& second) {
  first.insert(first.end(), second.begin(), second.end());
  return first;
}

// Await gives up after a while: the player may have gone another way.
Stmt Await(const char* window) {
  constexpr int SECONDS = 5;
  return Paral({Call("UIAwait", window), Call("Wait", SECONDS)});
}

Body Jigsaw(const char* window) {
  return Joined(
      {Call("UIMesaJigsawShow"), Await(window)},
      Remark("Каждая победа — новый кусочек!\nПоражение отнимет те, что собраны после последнего подарка.", window));
}

// Opening shows what the picture will be, and then the picture itself.
Body Opening(const char* window) {
  return {Call("UIMesaJigsawIntroShow"), Await(window), Call("UIAwaitGone", window), Call("UIMesaJigsawShow")};
}

// The way there leads through its icon.
Stmt PointAtIcon(const std::string& icon, const char* button, const char* says) {
  const std::string path =
      "ui_safe_area/right_panel_anchor/right_panel_anim/" + icon + "_anchor/" + icon + "_anim/" + button;
  return Call("point_at", CallOn(Call("UIAwait", "UIIdleHud"), "UIWindow.GetChild", path), says);
}

void AddLessons(Module& scripts) {
  scripts.Function("point_at", {Var("target"), Var("words")}, PointAtTarget());
  scripts.Function("jigsaw", {}, Jigsaw("UIMesaJigsawPillow"));
  scripts.Function("rug", {}, Jigsaw("UIMesaJigsawPersianRug"));
  scripts.Function("cake", {}, Opening("UIMesaJigsawCakeIntro"));
  scripts.Function("patrick", {}, Opening("UIMesaJigsawStPatrickIntro"));
  scripts.Function("palace", {}, Opening("UIMesaJigsawFireworksIntro"));
  scripts.Function("italia", {}, Opening("UIMesaJigsawCuisineItalia23Intro"));
  scripts.Function("hawaii", {}, Opening("UIMesaJigsawCuisine2Hawaii23Intro"));
  scripts.Function(
      "horoscope", {},
      {Call("UIMesaHoroscopeIntroShow"), Await("UIMesaHoroscopeIntro"), Call("UIAwaitGone", "UIMesaHoroscopeIntro"),
       PointAtIcon("horoscope", "event_btn", "Звёзды на вашей стороне!\nКоснитесь их, чтобы начать.")});
  scripts.Function(
      "serial", {},
      Joined({Call("UIMesaSerialIntroShow"), Await("UIMesaSerial")},
             Remark("Каждая победа — новая остановка!\nСувениры ждут в чемодане до станции.", "UIMesaSerial")));
  scripts.Function(
      "foster_kid", {},
      {PointAtIcon("event_baby", "event_baby_btn", "Кто-то плачет в корзинке!\nПосмотрим?"), Await("UIMesaFosterKid"),
       If(Call("UIIsOpen", "UIMesaFosterKid"), {Call("UIOpen", "UIMesaFosterKidGuide")})});
  scripts.Function(
      "nestling", {},
      {PointAtIcon("nestling21", "event_btn", "Птенец выпал из гнезда!\nПоможем ему?"), Await("UIMesaNestling"),
       If(Call("UIIsOpen", "UIMesaNestling"), {Call("UIOpen", "UIMesaNestlingGuide")})});
  scripts.Function("advent", {},
                   {PointAtIcon("advent_calendar", "event_btn", "Зимний календарь!\nВнутри — подарок на каждый день."),
                    Await("UIMesaAdvent"),
                    If(Call("UIIsOpen", "UIMesaAdvent"),
                       Remark("Выигрывайте уровни: за шары здесь отдают подарки.", "UIMesaAdvent"))});
}

// AddKeepsakes lets the prizes ask for those that the player has for good since an earlier round.
void AddKeepsakes(Module& scripts) {
  const auto owned = [](const char* keepsake) { return Call("InventoryGetAmount", RecordId(keepsake)); };
  scripts.Function("lacks_aries", {}, {Return(owned("@item/avatar/aries") == 0)});
  scripts.Function("lacks_train", {}, {Return(owned("@item/avatar/train") == 0)});
  scripts.Function("lacks_rug", {}, {Return(owned("@item/avatar/rug") == 0)});
  scripts.Function("lacks_glass", {}, {Return(owned("@item/avatar/glass") == 0)});
  scripts.Function("lacks_wreath", {}, {Return(owned("@item/festive/wreath_winter") == 0)});
  scripts.Function("lacks_snowman", {}, {Return(owned("@item/avatar/advent") == 0)});
  scripts.Function("has_snowman", {}, {Return(owned("@item/avatar/advent") > 0)});
  scripts.Function("lacks_winter_dress", {}, {Return(owned("@item/dress/rire/winter") == 0)});
  scripts.Function("has_winter_dress", {}, {Return(owned("@item/dress/rire/winter") > 0)});
}

}  // namespace

// MiniEventScripts says when mini-events come, and what the player is told of them.
Module MiniEventScripts() {
  Module scripts("minievents");
  AddRound(scripts);
  scripts.Function("is_first_horoscope", {},
                   {Return(Call("InventoryGetAmount", RecordId("@item/mesa/horoscopes")) == 0)});
  AddKeepsakes(scripts);
  const Expr hangs = Call("MesaCheckState", Id(EnumMesaType::Advent01Christmas23), Id(EnumMesaState::Active));
  scripts.Function("calendar_hangs", {}, {Return(hangs)});
  scripts.Function("no_calendar_hangs", {}, {Return(!hangs)});
  AddLessons(scripts);
  return scripts;
}

}  // namespace game::content
