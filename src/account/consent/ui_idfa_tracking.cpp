#include "account/consent/ui_idfa_tracking.h"

#include <utility>

#include "analytics/lines/nstats_reporter.h"
#include "common/g.h"
#include "common/l.h"
#include "ui/ui.h"

namespace game {

void UIIDFATracking::Show(std::function<void(bool accepted)> on_closed) {
  UI::OpenAsync<UIIDFATracking>({.init = [on_closed = std::move(on_closed)](UIIDFATracking& window) {
    window.on_closed = on_closed;
  }}).Forget();
}

void UIIDFATracking::Start() {
  Part("pivot/title/text").Write(L::T("Все в ваших руках"));
  Part("pivot/text")
      .Write(L::T("Реклама позволяет нам сделать игру бесплатной. Чтобы улучшить качество отображаемой вам "
                  "рекламы без увеличения ее количества, вы можете разрешить приложению использовать "
                  "информацию от наших партнеров и подбирать рекламу соответствующую вашим интересам."));
  Part("pivot/green_btn_anchor/green_btn/image/text").Write(L::T("Включить персонализацию рекламы"));
  Part("pivot/lock_btn_anchor/lock_btn/image/text").Write(L::T("Оставить случайную рекламу"));
  Part("pivot/green_btn_anchor/green_btn").OnPress([this] { Answer(true); });
  Part("pivot/lock_btn_anchor/lock_btn").OnPress([this] { Answer(false); });
  G::self->nstats->CustomEvent("idfa/info_show");
}

void UIIDFATracking::Answer(bool accepted) {
  G::self->nstats->CustomEvent(accepted ? "idfa/info_accept" : "idfa/info_decline");
  dialog_accepted = accepted;
  CloseSelf();
}

void UIIDFATracking::OnClose() {
  if (const auto tell = std::exchange(on_closed, nullptr)) tell(dialog_accepted);
  UIWindowBase::OnClose();
}

}  // namespace game
