/*
 * Fills the three guides of a season with texts when they start. Each of them first looks for the
 * running season and closes if there is none, then lets UIGuide set itself up and writes into the
 * parts of the layout. The first two take their texts from their row if it has them, else from the
 * season's own texts, else from the usual ones. The ticket's guide goes by its row alone and hides
 * the plates that promise something this season does not give.
 */
#include "battlepass/windows/ui_battle_pass_guides.h"

#include <map>

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_analytics.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/tickets/ticket_contents.h"
#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "ui/ui_extensions.h"

namespace game {

namespace {

constexpr const char* LEVEL_COMPLETE = "Level\nComplete";  // as the game's logo has it, in every language

}  // namespace

void UIBattlePassGuideGeneral::Start() {
  // FindSeason has to come first: it provides conf and battle_pass, which the rest of Start uses
  // without a test.
  if (!FindSeason()) return CloseSelf();
  UIGuide::Start();
  const auto* texts = BattlePassExtensions::GetTexts(*conf);
  Part("title/text").Write(conf->name());
  Part("message_text")
      .Write(OnDark(texts ? texts->guide_general_vip_card()
                          : L::T("С <b>Королевской картой</b> доступны особые награды!")));
  Part("plate_01_anchor/plate_01_anim/image/text").Write(LEVEL_COMPLETE);
  const std::vector<std::string> plates = GetPlates();
  // Plates are numbered from 1 in the layout and from 0 in the list.
  for (std::size_t i = 0; i < plates.size(); ++i) SetPlateText(int(i) + 1, plates[i]);
  const bool sells_ticket = BattlePassExtensions::SellsTicket(*battle_pass);
  // The sentence about the ticket goes away together with its icon when the store does not sell
  // it, so that the guide advertises nothing that can't be had.
  Part("message_text").Show(sells_ticket);
  Part("icon_golden_ticket").Show(sells_ticket);
  Part("icon_golden_ticket").OnPress([this] { ShowGoldenTicket(); });
}

std::vector<std::string> UIBattlePassGuideGeneral::GetPlates() const {
  if (row && !row->plates.empty()) {
    std::vector<std::string> plates;
    for (const std::string& source : row->plates) plates.push_back(L::T(source));
    return plates;
  }
  if (const auto* texts = BattlePassExtensions::GetTexts(*conf))
    return {texts->guide_general_text1(), texts->guide_general_text2(), texts->guide_general_text3()};
  return {L::T("Побеждайте на уровнях"), L::T("Набирайте нужное количество очков"), L::T("Получайте награды")};
}

// The main window gives way, and comes back afterwards.
void UIBattlePassGuideGeneral::ShowGoldenTicket() {
  // The pass is kept in a local reference because the window is closed on the next line, while the
  // callback below runs much later.
  BattlePass& pass = *battle_pass;
  CloseSelf();
  if (pass.GoToEnding()) return;
  ReportBattlePassAction(pass, "open_vip_ticket_from_guide_general");
  // This must be asked before CloseMainUI, or the answer would be no and the player would not be
  // brought back to the track.
  const bool came_from_main = pass.IsMainUIOpened();
  pass.CloseMainUI();
  pass.OpenGoldenTicketInfoUI({.on_close = [&pass, came_from_main] {
    // The season may end while the ticket's window is open. GoToEnding then takes over and the
    // main window stays closed.
    if (came_from_main && !pass.GoToEnding()) pass.OpenMainUI();
  }});
}

void UIBattlePassGuideEarnMedals::Start() {
  if (!FindSeason()) return CloseSelf();
  UIGuide::Start();
  const Row texts = GetTexts();
  Part("title/text").Write(row && !row->title.empty() ? L::T(row->title) : conf->name());
  Part("message_text").Write(texts.message);
  Part("plate_01_anchor/plate_01_anim/image/text").Write(LEVEL_COMPLETE);
  for (std::size_t i = 0; i < texts.plates.size(); ++i) SetPlateText(int(i) + 1, texts.plates[i]);
}

// The title of the result stays empty, since Start reads it from the row itself. A row that has
// plates but no message is ignored here as a whole.
UIBattlePassGuideEarnMedals::Row UIBattlePassGuideEarnMedals::GetTexts() const {
  if (row && !row->message.empty()) {
    Row translated{L::T(row->message), {}, {}};
    for (const std::string& source : row->plates) translated.plates.push_back(L::T(source));
    return translated;
  }
  if (const auto* own = BattlePassExtensions::GetTexts(*conf)) {
    return {own->guide_earn_medals_message(),
            {own->guide_earn_medals_image1(), own->guide_earn_medals_image2(), own->guide_earn_medals_image3()},
            {}};
  }
  return {L::T("Вы получаете очки за успешное прохождение уровней. Сложные и очень сложные уровни дают больше очков. "
               "Проходите уровни с первого раза, чтобы получить больше очков!"),
          {L::T("Побеждайте на уровнях"), L::T("Первая попытка"), L::T("Вторая попытка")},
          {}};
}

void UIBattlePassGuideGoldTicket::Start() {
  if (!FindSeason()) return CloseSelf();
  UIGuide::Start();
  const auto [usual, with_ticket] = TicketContents::GetLives(*conf);
  Part("title/text").Write(L::T("Зачем нужна Королевская карта?"));
  const bool has_booster = TicketContents::HasUniqueBooster(*conf);
  Part("message_text")
      .Write(OnDark(has_booster ? L::T("С <b>Королевской картой</b> вы получите особые привилегии до конца сезона и "
                                       "уникальный бустер в подарок!")
                                : L::T("С <b>Королевской картой</b> доступны особые награды!")));
  int number = 0;
  std::map<float, std::vector<SceneObject*>> rows;  // by height
  const auto add = [&](bool is_given) {
    const Place plate = Part(Format("plate_{0:00}_anchor", {number}));
    plate.Show(is_given);
    rows[plate->transform.LocalPosition().y].push_back(plate);
  };
  // Unlike the other guides, this one needs its row to be set before Start. The number grows also
  // for plates that are hidden, so a text keeps the plate of its place in the list.
  for (const std::string& source : row->plates) {
    SetPlateText(++number, L::T(source, {usual, with_ticket}));
    const std::string label = source == LIVES ? std::to_string(with_ticket) : source == FRAME ? L::T("Вы") : "";
    Part(Format("plate_{0:00}_anchor/plate_{0:00}_anim/picture/text", {number})).Write(label);
    const bool is_for_club = source == CLUB || source == CLUB_FRIENDS;
    // With 5 lives usually and 8 with the ticket the plate about lives is shown. With 5 and 5 it
    // is hidden, as the ticket would add nothing. A text that is none of the known ones is shown.
    const bool is_given = is_for_club         ? TicketContents::TreatsTheClub()
                          : source == LIVES   ? with_ticket > usual
                          : source == BOOSTER ? has_booster
                          : source == NO_WAIT ? TicketContents::EndsWaitForRewards(*conf)
                                              : true;
    add(is_given);
  }
  if (row->has_main_reward) {
    const auto* texts = BattlePassExtensions::GetTexts(*conf);
    const std::string reward = texts ? texts->guide_golden_ticket_text1() : "";
    SetPlateText(++number, reward);
    // A season without a text of its own for the main reward leaves an empty string, and its plate
    // is hidden.
    add(!reward.empty());
  }
  // Plates at exactly the same height form one row. Hidden ones are in it too, so that
  // AlignUISlots gets the whole row and can close the gaps.
  for (const auto& [height, plates] : rows) UIExtensions::AlignUISlots(plates);
}

}  // namespace game
