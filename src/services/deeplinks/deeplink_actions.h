// IDeeplinkAction is what a link does: it brings a promo code, or an announcement, or nothing.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace game {

class AnnouncementsManager;
class UAPromoCodeManager;
struct ConfAnnouncement;

class IDeeplinkAction {
 public:
  virtual ~IDeeplinkAction() = default;
  virtual void Run() = 0;
};

// DeeplinkActionPromocode answers links like "brellwick://promo/CODE".
class DeeplinkActionPromocode final : public IDeeplinkAction {
 public:
  DeeplinkActionPromocode(UAPromoCodeManager& manager, std::string_view link)
      : promo_code(GetPromocodeFromDeeplink(link)), manager(manager) {}

  static std::string GetPromocodeFromDeeplink(std::string_view link);  // empty: it holds none
  void Run() override;

 private:
  const std::string promo_code;
  UAPromoCodeManager& manager;
};

// DeeplinkActionAnnouncement answers links like "SCHEME://.../action/announcement/ID".
class DeeplinkActionAnnouncement final : public IDeeplinkAction {
 public:
  DeeplinkActionAnnouncement(AnnouncementsManager& manager, std::string_view link)
      : manager(manager), conf(ResolveConf(link)) {}

  static const ConfAnnouncement* ResolveConf(std::string_view link);  // may be none
  void Run() override;

 private:
  AnnouncementsManager& manager;
  const ConfAnnouncement* const conf;
};

class DeeplinkActionStub final : public IDeeplinkAction {
 public:
  void Run() override {}
};

struct DeeplinkActionBuilder {
  enum class EnumDeeplinkType : std::int32_t { UNKNOWN = 0, PROMO = 1, ANNOUNCEMENT = 2 };

  static std::unique_ptr<IDeeplinkAction> Build(std::string_view link);
  static EnumDeeplinkType ResolveDeeplinkType(std::string_view link);  // by the first word that it holds anywhere
};

}  // namespace game
