/*
 * Holds the player's name, avatar, frame and registration data, and carries them between the
 * running game and the save. Init has to come first, as it sets the server gateway and the network
 * that later calls use. Logging in to that network brings a name and picture, and logging out
 * takes the picture away. Setting a name or avatar only raises an event, while a changed frame
 * also starts a save. The QA role takes another way: it is kept in the device's preferences and
 * not in the save.
 */
#include "account/profile/player_profile.h"

#include <memory>
#include <optional>
#include <utility>

#include "account/profile/profanity_filter.h"
#include "account/social/social_extensions.h"
#include "account/social/socnet.h"
#include "analytics/channels/user_acquisition.h"
#include "analytics/stats_util.h"
#include "assets/files/hash.h"
#include "common/g.h"
#include "common/l.h"
#include "common/settings.h"
#include "common/side_activities.h"
#include "core/text/text.h"
#include "engine/base/random.h"
#include "engine/base/utf8.h"
#include "engine/canvas/input_field.h"
#include "net/server_api.h"
#include "records/net/account_calls.h"
#include "records/save/state.h"
#include "save/game_data.h"

namespace game {
namespace {

// WellFormed turns what is no UTF-8 into the sign for an unknown character.
std::string WellFormed(const std::string& text) {
  std::string formed;
  for (const char32_t character : ToUtf32(text)) AppendCharacter(formed, character);
  return formed;
}

// LanguageOfSave is what the device has last written into the save.
PrefInt LanguageOfSave() {
  // Kept on the device, so that Load can tell a save written here from one that has another
  // language. Until the first Save it is undefined, and the language of a loaded save is then
  // applied if supported.
  return PrefInt("PlayerProfile_LANGUAGE", std::int32_t(EnumLanguage::undefined));
}

// The save only fills gaps: a cohort or kind that the device already knows is kept, and the next
// Save writes it over the saved one.
void AdoptAcquisition(const DataPlayer& player) {
  const EnumUserAcquisitionCohort cohort = UACohortInfo::GetCohort();
  if (cohort == EnumUserAcquisitionCohort::UnknownPending || cohort == EnumUserAcquisitionCohort::UnknownMissing)
    UACohortInfo::SetCohort(player.ad_traffic_source);
  if (UACohortInfo::GetKind() == EnumUserAcquisitionKind::Unknown) UACohortInfo::SetKind(player.ad_traffic_kind);
}

}  // namespace

void PlayerProfile::Init(Socnet& socnet, ServerAPI& server_api) {
  server_gateway = &server_api;
  // Both pointers are borrowed, so the network and the gateway must outlive their use here.
  avatar_network = socnet.Get<FacebookNetwork>();
  // The handler captures a plain `this`; Reset ends the subscription.
  socnet_login = socnet.OnLoginEvent.Subscribe(
      [this](INetwork& network, LoginEvent event) { OnSocnetLoginEvent(network, event); });
  profanity_filter = std::make_unique<NaiveProfanityFilter>();
}

void PlayerProfile::Load(DataGame& state) {
  const DataPlayer& player = state.player;
  name = player.name;
  avatar = player.avatar;
  avatar_frame = player.avatar_frame;
  reg_stamp = player.reg_time;
  qa_role = QARoleGetCached();
  AdoptAcquisition(player);
  // The stamp survives as long as the version stays the same. A save from another version starts
  // it anew at the present time.
  client_update_stamp = player.client_version == Settings::VERSION() ? player.client_update_time : G::GetTimeStamp();
  // A save without a registration version takes the version that wrote it, and if that is empty
  // too, the running one.
  client_reg_version = player.reg_version.empty() ? player.client_version : player.reg_version;
  if (client_reg_version.empty()) client_reg_version = Settings::VERSION();
  status_mask = player.status_mask;
  // The device may have taken another language since it wrote this save: the player's own, which an update has added.
  if (std::int32_t(player.lang) != LanguageOfSave().Get()) ApplyPreferredLanguage(player.lang);
}

void PlayerProfile::Save(DataGame& state) {
  DataPlayer& player = state.player;
  player.name = name;
  player.avatar = avatar;
  player.avatar_frame = avatar_frame;
  player.lang = std::uint32_t(L::language());
  // Noted together with the save, so that loading this same save leaves the language alone.
  LanguageOfSave().Update(std::int32_t(player.lang));
  player.executable_info = StatsUtil::GetExecutableInfo();
  player.advertising_id = StatsUtil::advertising_id.Get();
  player.configs_version = StatsUtil::conf_bundle_version.Get();
  player.nstats_id = Hash::CRC32(StatsUtil::GetUserId());
  player.ad_traffic_source = UACohortInfo::GetCohort();
  player.ad_traffic_kind = UACohortInfo::GetKind();
  player.currency_code = StatsUtil::GetCurrencyCode();
  player.country_code = StatsUtil::GetCountryCode();
  player.client_update_time = client_update_stamp;
  player.reg_version = client_reg_version;
  player.status_mask = status_mask;
}

// The number comes from a save and may stand for a language this game doesn't support; it is
// ignored then.
void PlayerProfile::ApplyPreferredLanguage(std::uint32_t language) {
  const auto preferred = EnumLanguage(language);
  if (L::LanguageIsSupported(preferred) && preferred != L::language()) L::TrySwitchLanguage(preferred);
}

// The name is taken as it is, so it must have been through SanitizeName before.
void PlayerProfile::SetName(std::string safe_name) {
  name = std::move(safe_name);
  OnNameChanged();
}

std::string PlayerProfile::SanitizeName(const std::string& raw_name) const {
  // The order matters. Unescaping comes first, so the limit applies to the characters meant and
  // not to their escapes, and trimming comes after the cut, which may leave a space at the end:
  // "Alexander the" is cut to "Alexander " and trimmed to "Alexander".
  const std::string trimmed = Trim(Truncate(WellFormed(Unescape(raw_name)), NAME_MAX_LENGTH));
  // Censoring can shorten the name further, even to nothing. Before Init there is no filter, and
  // the name is only cut and trimmed.
  return profanity_filter ? profanity_filter->Censor(trimmed) : trimmed;
}

void PlayerProfile::SanitizeNameInput(InputField& field) const {
  field.SetText(SanitizeName(field.Text()));
}

void PlayerProfile::SelectAvatar(EnumPlayerAvatar chosen) {
  avatar = chosen;
  OnAvatarChanged();
}

EnumPlayerAvatar PlayerProfile::RandomNonSocialAvatar() {
  // Relies on the values from 0 up to CharacterRuington being avatars without a social picture.
  return EnumPlayerAvatar(Random::Shared().Range(0, std::int32_t(EnumPlayerAvatar::CharacterRuington)));
}

void PlayerProfile::UpdateAvatarFrame() {
  // No answer from the side activities counts as not bought.
  SetAvatarFrame(SideActivities::GoldFrame().value_or(false) ? EnumPlayerAvatarFrame::Gold
                                                             : EnumPlayerAvatarFrame::Default);
}

void PlayerProfile::SetAvatarFrame(EnumPlayerAvatarFrame frame) {
  // exchange stores the new frame and returns the old one, so a save starts only on a change and
  // already contains it. The event below is raised either way.
  if (std::exchange(avatar_frame, frame) != frame) G::self->SaveStateAsync().Forget();
  OnFrameChanged();
}

void PlayerProfile::UpdateRegStamp(std::uint32_t stamp) {
  // Zero stands for no known time and must not wipe out an earlier one.
  if (stamp != 0) reg_stamp = stamp;
}

void PlayerProfile::OnSocnetLoginEvent(INetwork& network, LoginEvent event) {
  if (&network != avatar_network) return;
  if (event == LoginEvent::LoggedIn) FetchSocialProfile(network);
  // Tested after any event, not just a logout: whenever the network turns out not to be logged in,
  // its picture can't be kept.
  if (event == LoginEvent::LoggedOut || !network.IsLoggedIn()) DiscardSocialAvatar();
}

void PlayerProfile::FetchSocialProfile(INetwork& network) {
  SocialExtensions::FetchMyProfile(network, [self = Ref(this)](const SocNetPerson& person) {
    // The answer may come late, when the profile is gone or the player has logged out, and the
    // social avatar must not return then.
    if (!self || !person.IsValid() || !self->avatar_network->IsLoggedIn()) return;
    // A name the player already has is kept, whereas the avatar is replaced in any case.
    if (!self->HasName()) self->SetName(self->SanitizeName(person.first_name));
    self->SelectAvatar(EnumPlayerAvatar::SocialFacebook);
  });
}

void PlayerProfile::DiscardSocialAvatar() {
  // Any other avatar was chosen without the network and stays.
  if (avatar == EnumPlayerAvatar::SocialFacebook) SelectAvatar(RandomNonSocialAvatar());
}

// Asks for the advertising id first and then the servers. TIMEOUT limits only the call to the
// servers, not the wait for the id.
Task<EnumQAUserRole> PlayerProfile::CheckQARole() {
  constexpr double TIMEOUT = 3;
  if (!Settings::USE_SERVER) co_return EnumQAUserRole::Unknown;
  const Ref self(this);
  RPC_CHECK_QA_USER call;
  call.req.ads_id = co_await RequestAdsId();
  if (!self) co_return EnumQAUserRole::Unknown;
  call.req.player_id = G::self->game_data->PLAYER_ID();
  call.req.fb_id = avatar_network->GetId();
  // Nothing of this object is used after the wait, so no further check of `self` is needed.
  const bool is_answered = co_await server_gateway->Call(call, TIMEOUT);
  co_return is_answered ? call.rsp.qa_role : EnumQAUserRole::Unknown;
}

Task<void> PlayerProfile::UpdateQARole() {
  const Ref self(this);
  const EnumQAUserRole answered = co_await CheckQARole();
  if (!self) co_return;
  // A forced role wins over the answer. Without one, the answer is stored even if it is Unknown,
  // and replaces the cached role.
  qa_role = Settings::FORCE_QA_ROLE == EnumQAUserRole::Unknown ? answered : Settings::FORCE_QA_ROLE;
  SetQARole(qa_role);
}

EnumQAUserRole PlayerProfile::QARoleGetCached() {
  return EnumQAUserRole(PrefInt(PREF_KEY_QA_ROLE).Get());
}

void PlayerProfile::SetQARole(EnumQAUserRole role) {
  PrefInt(PREF_KEY_QA_ROLE).Update(std::int32_t(role));
}

Task<std::string> PlayerProfile::RequestAdsId() {
  // Shared with the callback, which may be called at once or frames later. The optional tells an
  // answer that is empty from one that hasn't come.
  const auto id = std::make_shared<std::optional<std::string>>();
  const auto take = [id](std::string answer) { *id = std::move(answer); };
  // Without a way to ask, or if the phone refuses, the result is empty and the stored id stays as
  // it was.
  if (!request_advertising_id || !request_advertising_id(take)) co_return std::string();
  while (!*id) co_await NextFrame{};
  StatsUtil::advertising_id.Update(**id);
  co_return **id;
}

}  // namespace game
