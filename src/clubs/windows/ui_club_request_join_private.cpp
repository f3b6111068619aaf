/*
 * Opens one window class under three names, for requests to private clubs that were accepted,
 * refused or are still pending. Each Open method passes a lambda that stores texts, flag and
 * options in the window's fields, and Start draws whatever it finds there. The countdown and the
 * way on to the clubs are optional: a non-empty timer_limit_id turns on the first, leads_to_clubs
 * the second.
 */
#include "clubs/windows/ui_club_request_join_private.h"

#include <utility>

#include "clubs/clubs_hub.h"
#include "clubs/windows/ui_clubs_force.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "clubs/windows/ui_clubs_hub.h"
#include "common/fmt.h"
#include "common/g.h"
#include "common/l.h"
#include "records/clubs/settings.h"
#include "ui/place.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"

namespace game {
namespace {

const std::string REQUEST_PANEL = "object_anchor/object_anim/";

template <class Init>
void OpenAs(const char* name, bool wait_other_ui, Init init) {
  // The name selects the window while the class stays the same. Nobody awaits the opening, so all
  // that init needs must travel inside it by value.
  UI::OpenAsync<UIClubRequestJoinPrivate>(WindowClass::Named(name),
                                          {.init = std::move(init), .wait_other_ui = wait_other_ui})
      .Forget();
}

}  // namespace

void UIClubRequestJoinPrivate::OpenAccept(const ClubInfo& club) {
  OpenAs(ACCEPT, true, [club](UIClubRequestJoinPrivate& window) {
    window.title = L::T("Вы приняты в клуб!");
    window.message = L::T(
        "С радостью сообщаем, что вы теперь в клубе {0}. Теперь вы можете получать жизни, участвовать в клубных "
        "конкурсах и завоевывать призы. /note {0} - club name",
        {UIClubsHelper::Coloured(club.name)});
    window.caption = L::T("Хорошо");
    window.flag = club.flag;
  });
}

void UIClubRequestJoinPrivate::OpenReject(std::vector<ClubInfo> clubs, std::int32_t amount) {
  OpenAs(REJECT, false, [clubs = std::move(clubs), amount](UIClubRequestJoinPrivate& window) {
    window.title = L::T(amount == 1 ? "Заявка отклонена" : "Заявки отклонены");
    window.message = RejectMessage(clubs, amount) + " " +
                     L::T("Выберите другой клуб, чтобы участвовать в конкурсах и получать ценные призы.");
    window.caption = L::T("Выбрать другой клуб");
    // With several refusals the flag is that of the first known club. With no known club it is
    // None, and Start draws the default flag.
    window.flag = clubs.empty() ? ClubFlag::None : clubs.front().flag;
    window.leads_to_clubs = true;
  });
}

// Names the clubs only for one to three refusals, and only if there are at least as many names as
// refusals. Amount 2 with two known clubs names both; amount 2 with one known club, or amount 4,
// falls through to the last return, which gives just the number. The size checks also keep the
// names[...] accesses in range.
std::string UIClubRequestJoinPrivate::RejectMessage(const std::vector<ClubInfo>& clubs, std::int32_t amount) {
  std::vector<std::string> names;
  for (const ClubInfo& club : clubs) names.push_back(UIClubsHelper::Coloured(club.name));
  if (amount == 3 && names.size() >= 3)
    return L::T(
        "К сожалению, ваши заявки на вступление в клубы: {0}, {1} и {2} отклонены. /note {0},{1},{2} - clubs names",
        {names[0], names[1], names[2]});
  if (amount == 2 && names.size() >= 2)
    return L::T("К сожалению, ваши заявки на вступление в клубы: {0} и {1} отклонены. /note {0},{1} - clubs names",
                {names[0], names[1]});
  if (amount == 1 && !names.empty())
    return L::T("К сожалению, ваша заявка на вступление в клуб {0} отклонена. /note {0} - club name", {names[0]});
  return L::P("К сожалению, ваша заявка на вступление в {0} клуб отклонена.",
              "К сожалению, ваши заявки на вступление в {0} клуба отклонены.", amount);
}

void UIClubRequestJoinPrivate::OpenActive(LimitId timer_limit_id, std::optional<ClubInfo> club) {
  OpenAs(ACTIVE, false, [timer_limit_id, club = std::move(club)](UIClubRequestJoinPrivate& window) {
    window.title = L::T(club ? "Заявка рассматривается" : "Заявки рассматриваются");
    window.message = club ? L::T(
                                "Ваша заявка на  вступление в закрытый клуб {0} будет рассмотрена не позднее чем "
                                "через:/note {0} - club name",
                                {UIClubsHelper::Coloured(club->name)})
                          : L::T("Ваши заявки на вступление в клубы будут рассмотрены не позднее чем через:");
    window.caption = L::T("Хорошо");
    window.flag = club ? club->flag : ClubFlag::None;
    // Both messages lead up to a time, which SetupTimer adds below them. With an empty id the
    // message stays as Start has written it.
    window.timer_limit_id = timer_limit_id;
  });
}

void UIClubRequestJoinPrivate::Start() {
  Part(REQUEST_PANEL + "invitation_title_txt").Write(title);
  Part(REQUEST_PANEL + "invitation_message_txt").Write(message);
  Part(REQUEST_PANEL + "accept_btn/image/txt").Write(caption);
  const Place icon = Part(REQUEST_PANEL + "club_icon_container/icon");
  const ConfClubs& conf = G::self->clubs_hub->config();
  if (flag == ClubFlag::None)
    icon.Draw(conf.default_flag, SpriteFit::PreserveHeight);  // it is about several clubs, or an unknown one
  else
    UIClubsHelper::FillFlag(icon, conf, flag);
  Part(REQUEST_PANEL + "accept_btn").OnPress([this] { OnAccept(); });
  if (!timer_limit_id.IsEmpty()) SetupTimer();
}

// The timer writes into the same text element that shows the message. The formatter therefore has
// to return the message along with the time, or the message would be lost: message M and time T
// give M, a line break, then T.
void UIClubRequestJoinPrivate::SetupTimer() {
  auto& timer = AddComponentOnce<TimerView>(Part(REQUEST_PANEL + "invitation_message_txt"));
  // The message may hold braces, so it must not be used as a format.
  timer.format = TimerView::Format::Custom;
  timer.custom_formatter = [message = message](std::uint32_t seconds) {
    return message + "\n" + fmt::FmtIntervalHuman(seconds, {.short_time = true});
  };
  // The time left is worked out from the limit and the current time on each request, so no start
  // time has to be kept here.
  timer.Init([id = timer_limit_id] { return G::self->limits->GetSecondsBeforeExpired(id, G::GetTimeStamp()); });
  // The callback holds a Ref and tests it, because the window may already be gone when the time
  // runs out.
  timer.on_time_run_out = [self = Ref(this)] {
    if (self) self->CloseSelf();
  };
}

// Closes in each case, but leads on to the clubs only after a refusal. If the hub or the force
// window is already open, the player can choose a club there, and no second window is opened.
void UIClubRequestJoinPrivate::OnAccept() {
  CloseSelf();
  const bool sees_clubs = UI::Exists<UIClubsHub>() || UI::Exists<UIClubsForce>();
  if (leads_to_clubs && !sees_clubs) UIClubsHub::Open();
}

}  // namespace game
