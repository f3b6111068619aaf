/*
 * Builds the Billing object for this device and turns purchase results into texts for the player.
 * Configure picks a payment API from the config, builds the ledger and the player's dossier around
 * it, and then ties Billing's hooks to the save, the UI and the special offers. It reads its
 * services from G::self, so these must exist first, and the banks must be set before it runs,
 * since they decide between real and simulated purchases.
 */
#include "shop/billing/billing_configuration.h"

#include "analytics/analytics_extensions.h"
#include "analytics/stats_util.h"
#include "assets/files/ext_files.h"
#include "common/g.h"
#include "common/l.h"
#include "common/platform.h"
#include "core/log.h"
#include "core/text/format.h"
#include "core/text/text.h"
#include "core/time/wall_clock.h"
#include "records/shop/bank.h"
#include "records/shop/billing.h"
#include "save/configs.h"
#include "save/game_data.h"
#include "save/settings_of.h"
#include "script/runtime/conditions.h"
#include "shop/billing/billing.h"
#include "shop/billing/billing_game_callbacks.h"
#include "shop/billing/payments_history.h"
#include "shop/billing/stores/api_selector.h"
#include "shop/billing/stores/payment_api_debug.h"
#include "shop/billing/stores/pkit_payment_api_fusion.h"
#include "shop/billing/stores/sku_transformers.h"
#include "shop/offers.h"
#include "shop/offers/core/special_offers_sub_manager_regular.h"
#include "tutorials/tutorial.h"
#include "ui/ui.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

// The simulated API gets this function before Billing itself is built, so the pack is looked up
// through G::self at the time of the call. An SKU without a pack gives an empty price.
std::string GetLocalPrice(const std::string& sku) {
  const OfferPtr pack = G::self->billing->offers->FindBySKU(sku);
  return pack ? pack->local_price : std::string();
}

}  // namespace

std::unique_ptr<PaymentsHistory> BillingConfiguration::CreateHistory() {
  auto history = std::make_unique<PaymentsHistory>();
  // Only the low 32 bits are kept, so a stamp of 4294967296 would come out as 0.
  history->GetTimeStamp = [] { return std::uint32_t(std::int64_t(G::self->clock->CalcTimeStamp())); };
  history->GetQARole = StatsUtil::GetQARole;
  return history;
}

// The history must outlive the result, because the simulated API's callback holds it by reference.
// The hooks hold the game root in the same way.
std::unique_ptr<Billing> BillingConfiguration::Configure(PaymentsHistory& history) {
  G& root = *G::self;
  auto geo = std::make_unique<UserGeoPKITBased>(*root.geo_request);
  // The selector works with *geo, so it is made before geo is moved into the dossier. That move
  // hands over the pointer and leaves the object where it is.
  const BillingAPISelectorConfigBased api_selector(
      SettingsOf<ConfBillingAPISelector>(*root.conf, "@billing/api_selector"), BillingAPISelectorInfo::OfThisDevice(),
      *geo);
  // The logger is static and shared by all of Billing, so it is replaced before anything below can
  // log.
  Billing::logger = std::make_unique<GameBillingLogger>();

  auto api = PickBillingAPI(api_selector, history);
  // The currency provider is chosen by what this API can do, so the dossier comes before the API
  // is moved into Billing. Billing declares api ahead of user, and so destroys it after the
  // dossier that may refer to it.
  UserDossier user = BuildPlayerDossier(*api, *root.billing_user_stats, std::move(geo));
  auto billing = std::make_unique<Billing>(std::move(api), BuildLedger(history), std::move(user),
                                           std::make_unique<OfferStoreGeoMapped>(*root.conf, *root.ab_testing));
  billing->processing_log = std::make_unique<BillingProcessingLog>(*root.lifetime, G::GetTimeStamp);
  // This runs for failed starts too. After a good one, Billing has already refreshed the packs if
  // its offers were ready, so the active list is rebuilt with the store's prices known. The
  // special offers may not exist yet when the store answers.
  billing->OnInitComplete = [&root](EnumBillingInitResult result) {
    BillingGameCallbacks::OnBillingInitialized(result);
    // The house may be open by now, without the icons of offers whose packs were not known.
    if (root.special_offers) root.special_offers->GetSubManager<SpecialOffersSubManagerRegular>()->RefreshActiveList();
  };
  billing->OnPurchaseComplete = BillingGameCallbacks::OnBillingPurchase;
  billing->OnPurchaseInit = BillingGameCallbacks::OnBillingPurchaseInit;
  billing->OnPurchaseConsumed = BillingGameCallbacks::OnBillingPurchaseConsumed;
  // A purchase that comes by itself may change the house, and its result closes the bank: it comes while nothing else
  // goes on.
  billing->CanSettle = [&root](bool player_waits) {
    // Billing asks again each frame until the answer is true. While a dialog wants the player's
    // input, a purchase that the player awaits passes as soon as the game can save, but one that
    // comes by itself waits for the dialog to go.
    const bool is_quiet = GameModeIdle::IdleHUDExists() && !UI::RequiresUserInteraction() && !root.tutorial->IsBusy();
    return root.game_data->CanSave() && (player_waits || is_quiet);
  };
  // On false, Billing doesn't consume the purchase, so the store keeps it and reports it again at
  // a later start.
  billing->SaveGoods = [&root] { return root.game_data->CanSave() && root.game_data->SaveLocal().IsOk(); };
  // Billing asks this twice: before the store is called, to refuse a pack that is no longer sold,
  // and when the payment settles, to find what it grants.
  billing->GetSoldOffer = [&root](const OfferPtr& pack) { return root.special_offers->GetSoldOffer(pack); };
  // Both pointers are taken from the finished object, since the local user has been moved from by
  // now. They stay good when the unique_ptr is returned, but only as long as Billing lives.
  StatsUtil::SetBilling(billing.get());
  StatsUtil::SetBillingUser(&billing->user);
  return billing;
}

std::unique_ptr<PaymentAPI> BillingConfiguration::PickBillingAPI(const IBillingAPISwitch& api_selector,
                                                                 const PaymentsHistory& history) {
  const BillingAPIInfo choice = api_selector.GetAPIToUse();
  // This records the selector's choice, not the class that gets built: with no store_bank it may
  // say PKITWeb while purchases are simulated.
  api_in_use = choice.api;
  if (!store_bank)
    return std::make_unique<PaymentAPIDebug>([&history] { return history.GetHighestOrderNumber(); }, GetLocalPrice);

  const PKITBridge& pkit = *G::self->pkit;
  switch (choice.api) {
    case EnumBillingAPI::Undefined:
    case EnumBillingAPI::PKIT: {
      auto api = std::make_unique<PKITPaymentAPI>(pkit, *store_bank, GetAllBillingSkus());
      SetupSKUTransformation(*api);
      return api;
    }
    // Only store_bank was tested above, so a device that sets it must set market_bank too.
    case EnumBillingAPI::PKITWeb: return std::make_unique<PKITPaymentAPI>(pkit, *market_bank, GetAllBillingSkus());
    case EnumBillingAPI::PKITFusion: {
      // The pointer to the extra config is bound here and the API supplies the currency at each
      // check, so that config must live as long as the API.
      auto api = std::make_unique<PKITPaymentAPIFusion>(pkit, *store_bank, *market_bank, GetAllBillingSkus(),
                                                        std::bind_front(CheckWebViewAPICondition, choice.extra));
      SetupSKUTransformation(*api);
      return api;
    }
    // Configure dereferences the result, so an unsupported choice is logged and still gets an API
    // instead of null.
    default:
      Log::Error(Format("Attempt to use unsupported billing payment API: {0}", {StatsName(choice.api)}));
      return std::make_unique<PKITPaymentAPI>(pkit, *store_bank, GetAllBillingSkus());
  }
}

void BillingConfiguration::SetupSKUTransformation(IAPIWithTransformableSKU& api) {
  // At most one transformation is set. A build that matches neither test keeps the API's own
  // handling of SKUs.
  if (Platform::IsAmazon() && ContainsAnyOf(Settings::PACKAGE_ID, {".ver2"}))
    api.SetSKUTransformation(std::make_shared<SKUTransformForAmazonVer2>());
  else if (Platform::UsesGoogleBilling())
    api.SetSKUTransformation(std::make_shared<FixCoins2OnGooglePlay>());
}

bool BillingConfiguration::CheckWebViewAPICondition(const ConfBillingAPIExtra* extra, const std::string& currency) {
  // The cast gives null for a missing config as well as for one of another kind, and both answer
  // false.
  const auto* const fusion = dynamic_cast<const ConfBillingAPIExtraPKITFusion*>(extra);
  return fusion && CheckVEXACondition(fusion->web_view_condition, {DynVal::NewStr(currency)});
}

Ledger BillingConfiguration::BuildLedger(PaymentsHistory& history) {
  return {history, std::make_unique<LedgerPayloadDebug>()};
}

// The dossier owns geo but only points to rfm, so the payment stats must outlive it.
UserDossier BillingConfiguration::BuildPlayerDossier(const PaymentAPI& api, const UserRFM& rfm,
                                                     std::unique_ptr<UserGeo> geo) {
  return {.geo = std::move(geo),
          .currency = PickCurrencyProvider(api),
          .rfm = &rfm,
          .inventory = std::make_unique<UserInventoryStateHooked>(),
          .progress = std::make_unique<UserInGameProgressStatHooked>()};
}

std::unique_ptr<UserCurrency> BillingConfiguration::PickCurrencyProvider(const PaymentAPI& api) {
  // This asks the object's real class whether it also implements the currency interface, so a new
  // store API needs no change here to be recognised.
  if (const auto* const knows = dynamic_cast<const IAPIWithCurrencyInfo*>(&api))
    return std::make_unique<UserCurrencyAPIBased>(*knows);
  return std::make_unique<UserCurrencyDebug>();
}

const ConfBillingUI& BillingConfiguration::GetBillingUISpecs(Configs& configs) {
  return configs.Get<ConfBillingUI>("@billing/ui");
}

// A list that loads is returned as it is, even if empty; the generic table is read only when
// loading throws a std::exception.
std::vector<std::string> BillingConfiguration::GetAllBillingSkus() {
  static constexpr const char* FILE_NAME = "ext_config/all_sku_list.bytes";
  static constexpr const char* FALLBACK = "@billing/table/generic";
  try {
    return ExtFiles::LoadMetaStruct<ConfSKUList>(FILE_NAME).skus;
  } catch (const std::exception& error) {
    Log::Error(Format("Failed to read SKU list file {0}: {1}. Fallback to conf {2} (may contain incomplete SKU list!)",
                      {FILE_NAME, error.what(), FALLBACK}));
  }
  std::vector<std::string> skus;
  for (const ConfBillingGroup& group : G::self->conf->Get<ConfBillingTable>(FALLBACK).groups)
    for (const ConfBillingItem& item : group.items) skus.push_back(item.id);
  return skus;
}

BillingAvailability BillingConfiguration::CheckAvailability(const Billing& billing) {
  // Being offline is tested first, so it is reported even if the store has already answered.
  // Billing becomes ready only after a successful start, so a failed one keeps showing as
  // InitInProgress.
  if (Platform::InternetIsTurnedOff()) return BillingAvailability::NoInternet;
  return billing.IsReady() ? BillingAvailability::Available : BillingAvailability::InitInProgress;
}

std::string BillingConfiguration::GetResultTitle(EnumBillingPaymentResult result) {
  switch (result) {
    case EnumBillingPaymentResult::OK: return L::T("Твоя покупка, дорогая!");
    case EnumBillingPaymentResult::CANCELLED: return L::T("Покупка отменена");
    case EnumBillingPaymentResult::PENDING: return L::T("Платёж обрабатывается");
    default: return L::T("Ошибка платежа");
  }
}

std::string BillingConfiguration::GetErrorMessage(EnumBillingPaymentResult result) {
  using enum EnumBillingPaymentResult;
  switch (result) {
    case CANCELLED: return L::T("Средства не были сняты с вашего аккаунта");
    case PENDING: return L::T("Покупка появится в игре, как только магазин получит оплату");
    case ERR_INET: return L::T("Ошибка соединения с Интернетом");
    // Billing also ends a purchase this way when the store hands back an order that was already
    // granted. That order is sent to be consumed first, so a later attempt makes sense.
    case ERR_NOT_READY: return L::T("Пожалуйста, повтори попытку позднее");
    case ERR_BUSY: return L::T("В настоящее время обрабатывается другой платёж");
    case ERR_DISABLED: return L::T("Похоже, платежи отключены в настройках устройства");
    case ERR_DECLINED: return L::T("Платёж отклонён. Прости, дорогая!");
    case ERR_ITEM_UNAVAILABLE: return L::T("Платёжная система недоступна");
    case ERR_SERVER_INTERNAL:
    case ERR_SERVER_INCOMPATIBLE: return L::T("Произошла ошибка на нашем сервере");
    case ERR_UNSUPPORTED_BUILD: return L::T("В этой версии игры платежи недоступны");
    default: return L::T("Неизвестная ошибка");
  }
}

std::string BillingConfiguration::GetResultDescription(EnumBillingPaymentResult result) {
  using enum EnumBillingPaymentResult;
  if (result == OK || result == CANCELLED || result == PENDING) return GetErrorMessage(result);
  // The number tells apart errors that share a text, such as the two server ones. Cancelled and
  // pending purchases go without it, as they are not errors.
  return L::T("{0} (Код {1})", {GetErrorMessage(result), std::int32_t(result)});
}

}  // namespace game
