#include "shop/offers/windows/events/ui_gvnt_x_multiply.h"

#include <cmath>
#include <utility>

#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "events/gvnt_hub.h"
#include "events/progress/gvnt_progress.h"
#include "match3/mode/start/level_start_window.h"
#include "shop/offers/kinds/bonus_offers.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "world/idle/game_mode_idle.h"
#include "world/next_level.h"

namespace game {

namespace {

// WithName names in the sentence what the event collects; if it has no name for it, `otherwise`.
std::string WithName(const std::string& sentence, const std::string& name, const char* otherwise) {
  return Format(sentence, {name.empty() ? L::T(otherwise) : name});
}

}  // namespace

const ConfSpecialOfferGvntXMultiply& UIGvntXMultiply::conf() const {
  return OfferAs<SpecialOfferGvntXMultiply>().sale_conf();
}

void UIGvntXMultiply::Start() {
  const GvntBase* const gvnt = G::self->gvnt_hub->FindAvailable(conf().gvnt_type);
  const Place root = Part(row->root);
  MakeCloseButton(row->root + "/close_btn");
  root["title/text"].Write(conf().title());
  root["bottom_message_container/text_enter"].Write(
      WithName(conf().sub_title(), gvnt ? gvnt->texts.resource_in_accusative_case() : "", "награды"));
  root["green_btn/image/text"].Write(L::T("Играть"));
  root["green_btn"].OnQuietPress([this] { OnPlayClick(); });
  SetupTimer(root["time_counter/text"], "{0}", Minutes::Always);
  if (row->bonus != Bonus::None) Init(gvnt);
}

void UIGvntXMultiply::Init(const GvntBase* gvnt) {
  const bool is_named = row->bonus == Bonus::Named;
  const std::string name = is_named && gvnt ? gvnt->texts.resource_in_genitive_case() : "";
  const auto percent = std::int64_t(std::nearbyint(conf().multiplier * 100));  // halves to the even neighbour
  const Place root = Part(row->root);
  root["illustration/text"].Write(WithName(conf().double_text(), name, "наград"));
  root["illustration/text_01"].Write(Format(is_named ? "{0}%" : "+{0}%", {percent}));
  root["illustration/text_01"].Show(percent > 0);  // the record may list amounts alone
}

// OnPlayClick leads players who have opened the window from an event back there, unless they go elsewhere. Over a
// level's start window it only makes way: that level already brings more.
void UIGvntXMultiply::OnPlayClick() {
  if (row->play != Play::Event) on_complete = nullptr;
  CloseSelf();
  ReportClick();
  if (UI::Exists<LevelStartWindow>()) return;
  if (row->play == Play::Location)
    OpenLocation();
  else if (row->play == Play::Event && is_opened_by_offer)
    ShowGvntMainUI();
  else if (row->play == Play::NextLevel)
    UIM3Helper::PlayNextLevel(false);
}

void UIGvntXMultiply::ShowGvntMainUI() const {
  GvntBase* const gvnt = G::self->gvnt_hub->FindAllowed(conf().gvnt_type);
  if (!gvnt) return;
  if (gvnt->progress().IsProgressCompleted())
    gvnt->ui_actions.SpecialShop();
  else
    gvnt->ui_actions.Main();
}

void UIGvntXMultiply::OpenLocation() const {
  GvntBase* const gvnt = G::self->gvnt_hub->FindAllowed(conf().gvnt_type);
  if (!gvnt || !G::self->idle_mode->IsUIModeDefault()) return;
  if (gvnt->progress().IsProgressCompleted()) return gvnt->ui_actions.SpecialShop();
  G::self->idle_mode->OpenUIGvnt(*gvnt);
  if (auto* const place = dynamic_cast<IGvntWithLocation*>(gvnt)) place->SetUIGvntMode();
}

void UIGvntXMultiply::OnClose() {
  UIOfferWindow::OnClose();
  if (const auto go_on = std::exchange(on_complete, nullptr)) go_on();
}

}  // namespace game
