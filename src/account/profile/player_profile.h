// PlayerProfile is how others see the player, by name, avatar and frame, and what is known of their registration.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "core/owned.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "engine/scene/object.h"
#include "records/net/states_enums.h"
#include "records/shared/player_avatars_enums.h"
#include "save/persistent.h"

namespace engine {
class InputField;
}

namespace game {

class INetwork;
class IProfanityFilter;
class ServerAPI;
class Socnet;
enum class LoginEvent : std::int32_t;

class PlayerProfile final : public Object, public IPersistent {
 public:
  static constexpr std::size_t NAME_MAX_LENGTH = 10;
  static constexpr const char* PREF_KEY_QA_ROLE = "PlayerProfile_QA_ROLE";

  void Init(Socnet& socnet, ServerAPI& server_api);
  void Reset() { socnet_login.Leave(); }
  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  bool HasName() const { return !name.empty(); }
  void SetName(std::string safe_name);
  // SanitizeName makes a name short enough and takes rude words out. The result may still look like markup: show it as
  // Label::Literal.
  std::string SanitizeName(const std::string& raw_name) const;
  void SanitizeNameInput(InputField& field) const;

  bool HasAvatar() const { return std::uint32_t(avatar) > std::uint32_t(EnumPlayerAvatar::GenericMale); }
  void SelectAvatar(EnumPlayerAvatar chosen);
  static EnumPlayerAvatar RandomNonSocialAvatar();
  void UpdateAvatarFrame();  // golden for who has bought that in something beside the story
  void ResetAvatarFrame() { SetAvatarFrame(EnumPlayerAvatarFrame::Default); }
  void SetAvatarFrame(EnumPlayerAvatarFrame frame);

  void UpdateRegStamp(std::uint32_t stamp);
  std::uint32_t GetRegStamp() const { return reg_stamp; }
  static void ApplyPreferredLanguage(std::uint32_t language);

  Task<EnumQAUserRole> CheckQARole();  // unknown when the servers don't say
  Task<void> UpdateQARole();
  static EnumQAUserRole QARoleGetCached();
  static void SetQARole(EnumQAUserRole role);
  static Task<std::string> RequestAdsId();

  // `request_advertising_id` is a phone's way to its advertising identifier. It answers false if the phone won't tell.
  inline static std::function<bool(std::function<void(std::string)> answer)> request_advertising_id;

  Event<> OnAvatarChanged, OnFrameChanged, OnNameChanged;
  std::string name;
  EnumPlayerAvatar avatar = EnumPlayerAvatar::GenericFemale;
  EnumPlayerAvatarFrame avatar_frame = EnumPlayerAvatarFrame::Default;
  std::uint32_t reg_stamp = 0;
  EnumQAUserRole qa_role = EnumQAUserRole::Unknown;
  std::uint32_t client_update_stamp = 0;  // when this version first ran for the player
  std::string client_reg_version;
  std::int64_t status_mask = 0;  // the servers'; only kept

 private:
  void OnSocnetLoginEvent(INetwork& network, LoginEvent event);
  void FetchSocialProfile(INetwork& network);
  void DiscardSocialAvatar();

  ServerAPI* server_gateway = nullptr;
  INetwork* avatar_network = nullptr;
  Owned<IProfanityFilter> profanity_filter;
  Subscription socnet_login;
};

}  // namespace game
