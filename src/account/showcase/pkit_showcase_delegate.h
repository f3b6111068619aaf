// PKITShowcaseDelegate presents the publisher's other games, and counts those that the player has not seen there yet.
#pragma once

#include <cstdint>
#include <functional>

#include "account/publisher_accounts.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "engine/scene/object.h"

namespace game {

class Limits;

class PKITShowcaseDelegate final : public Object {
 public:
  PKITShowcaseDelegate(PublisherAccounts::IsReady is_pkit_ready, Limits& limits,
                       std::function<std::uint32_t()> time_getter);

  bool IsAvailable() const { return instance != nullptr; }
  void Show(std::function<void()> on_presented);  // nothing until it is available
  void OnReceiveNewShowcaseContent(std::int32_t new_items);
  std::uint32_t GetNewContentAmount() const;

  Event<std::int32_t> OnNewContent;
  Event<> OnShown;

 private:
  static Task<void> DelayedInitAfterPKITReady(Ref<PKITShowcaseDelegate> self, PublisherAccounts::IsReady is_pkit_ready);

  Limits& limits;
  const std::function<std::uint32_t()> time_getter;
  IPublisherShowcase* instance = nullptr;
};

}  // namespace game
