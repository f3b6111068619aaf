/*
 * Fills the invitations to tournaments and the windows that explain their rules. An invitation's
 * constructor sets the paths of its layout parts and whether its button leads to levels; Start
 * then runs the base first and writes its own texts by those paths. When the timer runs out,
 * TellOfTheEnd rewrites the message and, where the button does not lead to levels, makes it a
 * button that closes. The rules are registered as rows of data, and one Start adapts the shared
 * layout to its row.
 */
#include "competitions/tournaments/windows/ui_tmnt_welcomes.h"

#include "common/g.h"
#include "common/l.h"
#include "competitions/tournaments/clubs/ui_tmnt_bakery_marathon.h"
#include "competitions/tournaments/windows/ui_tmnt_champs.h"
#include "net/content/dlc_dependencies.h"
#include "progression/inventory/limits.h"
#include "ui/place.h"
#include "ui/windows/window_class.h"
#include "world/next_level.h"

namespace game {
namespace {

constexpr const char* CLUBS_PANEL = "club_tournament_presentation_pivot/club_tournament_presentation_anim";

}  // namespace

void UITmntWelcome::Start() {
  UINotice::Start();
  UITmntHelper::SetupTimer(PanelPart(paths.timer), *tournament, [this] { TellOfTheEnd(); });
}

// TellOfTheEnd takes the invitation back.
void UITmntWelcome::TellOfTheEnd() {
  PanelPart(paths.message).Write(L::T("Конкурс завершен"));
  // Not every layout needs to have this container: when it is not found, nothing is hidden.
  if (const Place more = FindPart(paths.panel + "/top_message_container")) more.Hide();
  // An invitation that leads to levels keeps its button, because the next level can be played
  // after the tournament as well.
  if (leads_to_levels) return;
  PanelPart(paths.caption).Write(L::T("Закрыть"));
  // The caption and the handler change together, so that a button that says it closes does not
  // lead into a finished tournament.
  PanelPart(paths.button).OnPress([this] { CloseSelf(); });
}

// The action for invitations that do not override it: the chest and clubs ones go straight to the
// next level.
void UITmntWelcome::OnButton() {
  UIM3Helper::PlayNextLevel(true);
}

// Clubs

UITmntChestWelcome::UITmntChestWelcome() {
  paths.panel = CLUBS_PANEL;
}

// Start lets the player be reminded of the tea party again.
void UITmntChestWelcome::Start() {
  UITmntWelcome::Start();
  // The key holds the tournament's type and not its id, so the removal applies to whichever tea
  // party is on.
  G::self->limits->Remove({EnumLimit::tmnt_remind, std::uint32_t(EnumTmntType::Chest)});
  SetTexts(L::T("Чаепитие в клубе"),
           L::T("Проходите уровни и собирайте чашки вместе с участниками клуба. Устройте чаепитие и получите награду!"),
           L::T("Играть"));
  // The panel is shared with the clubs' championship, so its pictures have to be exchanged for
  // those of the tea party.
  for (const char* part : {"allen_illustration", "reward_illustration"}) PanelPart(part).Hide();
  for (const char* part :
       {"allen_illustration_club_cache", "illustration_club_cache", "reward_illustration_club_cache"})
    PanelPart(part).Show();
}

UITmntClubsWelcome::UITmntClubsWelcome() {
  // The same panel as for the tea party, with the pictures left as the layout has them.
  paths.panel = CLUBS_PANEL;
}

void UITmntClubsWelcome::Start() {
  UITmntWelcome::Start();
  SetTexts(L::T("Первенство клубов"), L::T("Проходи уровни, получай кубки и соревнуйся с другими клубами!"),
           L::T("Играть"));
}

UITmntBakeryMarathonWelcome::UITmntBakeryMarathonWelcome() {
  paths.title = "title/title_01/text";
  paths.message = "bottom_message_container/text_01";
  // The button opens the marathon's own window, so once the time is up it must change into one
  // that closes.
  leads_to_levels = false;
  paths.button = "green_btn_anchor/green_btn";
  // Built from paths.button, so it must follow that assignment; it gives
  // "green_btn_anchor/green_btn/image/text".
  paths.caption = paths.button + "/image/text";
}

void UITmntBakeryMarathonWelcome::Start() {
  UITmntWelcome::Start();
  SetTexts(L::T("Марафон Капкейков"),
           L::T("Пеките капкейки вместе с клубом, проходя уровни с первого раза! Напеките больше всех и получите "
                "чудесную награду!"),
           L::T("Начать"));
}

void UITmntBakeryMarathonWelcome::OnButton() {
  UITmntBakeryMarathon::OpenFromIdleMode(tmnt());
}

// High society

UITmntChampsWelcome::UITmntChampsWelcome() {
  leads_to_levels = false;
  paths.panel = "high_society_welcome_info_pivot/high_society_welcome_info_anim";
}

// UITmntChampsWelcome stays open while the tournament's content is missing, and offers to download it.
void UITmntChampsWelcome::Start() {
  UITmntWelcome::Start();
  SetTexts(L::T("Высший свет"),
           L::T("Участвуйте в конкурсе \"Высший свет\", чтобы стать лучшим из лучших и получить ценные призы"),
           L::T("Играть"));
  PanelPart("top_message_container/plate/text").Write(L::T("Проходите еще больше уровней и получайте награды!"));
  PanelPart(paths.button).OnPress([this] {
    // The check runs at each tap, so the player can tap again after the download without reopening
    // the invitation.
    if (G::self->dlc_dependencies->CheckEssentialsWithUI(DLCDependencies::Activity::Tmnt)) Press();
  });
}

void UITmntChampsWelcome::OnButton() {
  UITmntChamps::OpenFromIdleMode(tmnt());
}

// A walk in the garden

void UITmntBugzWelcome::Open(TmntBugz& tmnt, Mode mode) {
  // Start reads the mode for the caption and the time counter, so it is handed over with the
  // opening and not set afterwards.
  OpenWith(tmnt, [mode](UITmntBugzWelcome& window) { window.mode = mode; });
}

UITmntBugzWelcome::UITmntBugzWelcome() {
  paths.panel = "garden_walk_presentation_pivot/garden_walk_presentation_anim";
}

void UITmntBugzWelcome::Start() {
  UITmntWelcome::Start();
  // The window has two uses. In WELCOME mode it invites to play and shows the time counter;
  // otherwise it explains, with a button that only confirms and no counter.
  SetTexts(L::T("Прогулка в саду"), L::T("Созданные на уровне жуки учитываются только в случае выигрыша"),
           mode == Mode::WELCOME ? L::T("Играть") : L::T("Понятно"));
  PanelPart("top_message_container/plate/text")
      .Write(L::T("Проходи уровни, собирай жуков из фишек и участвуй в конкурсе!"));
  PanelPart("time_counter").Show(mode == Mode::WELCOME);
}

void UITmntBugzWelcome::OnButton() {
  // Outside WELCOME mode nothing is started, so a player who was only reading is not sent into a
  // level.
  if (mode == Mode::WELCOME) UITmntWelcome::OnButton();
}

// The rules

void UITmntInfo::RegisterRows() {
  // Registers a rules window under its own name. The windows made here share one prefab and differ
  // in the title and its path, the second step, the message and the club picture.
  const auto add = [](const char* name, const char* title_path, const char* title, const char* second,
                      const char* message, const char* club_picture) {
    WindowClass::Register<UITmntInfo>(name,
                                      {{{{title_path, title},
                                         {"plate_01_anchor/plate_01_anim/text_01", "Проходите уровни"},
                                         {"plate_02_anchor/plate_02_anim/text_01", second},
                                         {"plate_03_anchor/plate_03_anim/text_01", "Получайте награды"},
                                         {"message_text", message}}},
                                       club_picture},
                                      {.prefab = "ui/high_society_tutorial", .type = UIType::DIALOG});
  };
  // The title goes to "title/text_01" because this row has a club picture, and for such rows Start
  // hides "title/text" and shows "title/text_01". The path and the picture must be chosen
  // together, or the title is written to a hidden part.
  add("UITmntChestInfo", "title/text_01", "Чаепитие в клубе", "Собирайте чашки",
      "Вы и участники клуба получаете чашки за прохождение уровней. Когда клуб наберет достаточно чашек, вы сможете "
      "устроить чаепитие и получить ценные награды!",
      "tea_illustration");
  add("UITmntClubsInfo", "title/text_01", "Первенство клубов", "Собирайте короны",
      "Проходите уровни и зарабатывайте кубки для вашего клуба. Кубки, собранные членами клуба, суммируются. "
      "Соревнуйтесь с другими клубами и получайте ценную награду!",
      "cup_illustration");
  // With an empty picture Start leaves the layout alone, so the title belongs in "title/text"
  // here.
  add("UITmntChampsInfo", "title/text", "Высший свет", "Собирайте короны",
      "Если вы уже прошли все уровни и ждете новых, то можете принять участие в конкурсе \"Высший свет\". Проходя "
      "уровни из дополнительной цепочки, вы сможете попасть в рейтинг лучших игроков и получить ценные призы!",
      "");
  // This one has a prefab of its own and no club picture, so it is registered as a plain UIGuide
  // and does not pass through UITmntInfo::Start.
  WindowClass::Register<UIGuide>(
      "UITmntBakeryMarathonInfo",
      {{{"title/text", "Марафон Капкейков"},
        {"plate_01_anchor/plate_01_anim/text_01", "Проходите уровни с первой попытки и копите цепочку побед"},
        {"plate_02_anchor/plate_02_anim/text_01", "Ваш лучший результат сохраняется"},
        {"plate_03_anchor/plate_03_anim/text_01", "Займите призовое место и получите награды!"},
        {"message_text/message_image/text", "Новый рекорд"},
        {"plate_02_anchor/plate_02_anim/image/image/text", "Сохранен"},
        {"plate_02_anchor/plate_02_anim/image/avatar_container/text", "Вы"},
        {"plate_02_anchor/plate_02_anim/image/plate/text", "Лучший счет"},
        {"message_text", "Вы можете увеличить сохраненный результат, если побьете рекорд!"}}},
      {.prefab = "ui/event/bakery_marathon/bakery_marathon_guide_general", .type = UIType::DIALOG});
}

void UITmntInfo::Start() {
  UIGuide::Start();
  // The cast relies on this class being registered with its own kind of Row, as RegisterRows does;
  // a plain guide row has no club_picture to read.
  const std::string& club_picture = static_cast<const Row*>(row)->club_picture;
  if (club_picture.empty()) return;
  const Place second = Part("plate_02_anchor/plate_02_anim"), third = Part("plate_03_anchor/plate_03_anim");
  Part("title/text").Hide();
  Part("title/text_01").Show();
  // The crown and the usual present give way to the club's picture and the other present. The
  // picture's name is used as a part's name, so it must match a part under the second plate.
  second["crown_illustration"].Hide();
  second[club_picture].Show();
  third["present_icon"].Hide();
  third["present_icon_01"].Show();
}

}  // namespace game
