#include "account/showcase/pkit_showcase_delegate.h"

#include <utility>

#include "progression/inventory/limits.h"

namespace game {
namespace {

constexpr EnumLimit showcase_limit = EnumLimit::pkit_showcase_content;

}  // namespace

PKITShowcaseDelegate::PKITShowcaseDelegate(PublisherAccounts::IsReady is_pkit_ready, Limits& limits,
                                           std::function<std::uint32_t()> time_getter)
    : limits(limits), time_getter(std::move(time_getter)) {
  if (PublisherAccounts::showcase) DelayedInitAfterPKITReady(Ref(this), std::move(is_pkit_ready)).Forget();
}

Task<void> PKITShowcaseDelegate::DelayedInitAfterPKITReady(Ref<PKITShowcaseDelegate> self,
                                                           PublisherAccounts::IsReady is_pkit_ready) {
  while (self && !is_pkit_ready()) co_await NextFrame{};
  if (!self) co_return;
  self->instance = PublisherAccounts::showcase;
  self->instance->SetDelegate([self](std::int32_t new_items) {
    if (self) self->OnReceiveNewShowcaseContent(new_items);
  });
}

void PKITShowcaseDelegate::Show(std::function<void()> on_presented) {
  if (!instance) return;
  instance->Present([self = Ref(this), on_presented = std::move(on_presented)] {
    if (!self) return;
    self->limits.Remove(showcase_limit);
    if (on_presented) on_presented();
    self->OnShown();
  });
}

void PKITShowcaseDelegate::OnReceiveNewShowcaseContent(std::int32_t new_items) {
  limits.Add(showcase_limit, new_items, time_getter());
  OnNewContent(new_items);
}

std::uint32_t PKITShowcaseDelegate::GetNewContentAmount() const {
  return limits.TryGetValue(showcase_limit);
}

}  // namespace game
