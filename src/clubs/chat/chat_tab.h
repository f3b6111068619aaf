// The club's chat room: its bubbles, what the player writes, and the connection that keeps them up to date.
//
// chat_history.cpp picks what is shown of the room's past, chat_bubbles.cpp makes the bubbles and answers their
// buttons.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "clubs/club_mail.h"
#include "clubs/club_presents.h"
#include "clubs/windows/ui_clubs_hub.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/scroll_view.h"
#include "records/net/club_room_calls.h"
#include "ui/place.h"

namespace game {

class MemberPictures;

class UIClubsHub::ChatTab final : public UIClubsHub::Tab {
 public:
  static constexpr std::size_t MAX_MESSAGES = 30;
  static constexpr std::size_t MAX_LIFE_REQUESTS = 3;  // of others
  static constexpr float RECONNECT_SEC = 5;

  // Every bubble has a MessageRef.
  struct MessageRef final : Component {
    Poly<ClubRoomMessage> message;
  };
  using Messages = std::vector<Poly<ClubRoomMessage>>;

  explicit ChatTab(UIClubsHub& ui);

  std::string GetName() const override;
  void Activate(bool on) override;

  // Turns the servers' history into what is to be added, the oldest first.
  void ProcessHistory(Messages& history) const;
  const ClubMember* FindMember(std::uint32_t player_id) const;  // null for players who left, or never were members
  MessageRef* FindMessage(std::uint32_t id) const;

 private:
  // The room
  Task<void> EnterRoom(bool after_reconnect);
  void ShowHistory(Messages history, std::uint32_t club_id);
  void ConnectAgain();
  void OnConnected();
  void OnDisconnected();
  void OnPacket(const BaseMetaStruct& record);
  Task<void> Receive(Poly<ClubRoomMessage> message);
  Task<void> KeepReconnecting();
  void Append(const Messages& news);
  bool IsAtTheEnd() const;
  Task<void> ScrollDown();
  void ClearMessages();

  // The room's past
  static Messages TakeGifts(Messages& history);                          // the oldest first
  Poly<ClubRoomMessage> FindUnknownTmnt(const Messages& history) const;  // none: the newest is known
  void CutToNewest(Messages& history) const;
  bool HasBubble(const ClubRoomMessage& message) const;
  void PickLifeRequests(Messages& requests) const;
  bool IsWanted(const ClubRoomMessageNewTmnt& start) const;
  bool IsWanted(const PresentNews& gift) const;
  static std::optional<EnumClubGiftType> TypeOf(const PresentNews& gift);  // none for one that is over
  ClubGifts::Rows UnclaimedGifts(const PresentNews& gift) const;
  std::uint32_t HighestId() const;  // of what is shown

  // Writing
  void SetupMsgTpl();
  void WriteMessage();
  Task<void> SendMessage(std::string text);
  void FinishWritingMessage();

  // Bubbles
  SceneObject* MakeBubble(const ClubRoomMessage& message);  // none for what is not shown
  SceneObject* AddText(const ClubRoomMessageText& text);
  SceneObject* AddLifeRequest(const ClubRoomMessageAskLife& ask);
  SceneObject* AddJoinRequest(const ClubRoomMessageJoinPrivate& request);
  SceneObject* AddTmntStart(const ClubRoomMessageNewTmnt& start);
  SceneObject* AddPresent(const PresentNews& gift);
  SceneObject& AddClubChange();
  SceneObject& AddNotice(const char* tpl, std::uint32_t user_id, const char* text);
  SceneObject& AddInvitation(const char* tpl, std::string header, std::string text, std::string button,
                             std::function<void(SceneObject& bubble)> on_button);
  SceneObject& Bubble(const char* tpl);
  void FillSender(Place bubble, const std::string& plate, std::uint32_t user_id);
  void UpdateLifeRequest(const ClubRoomMessageAskLife& ask, Place bubble) const;
  static bool IsMessageExpired(const ClubRoomMessageNewTmnt& start);

  // What the bubbles' buttons do
  void ShowAskBtn();
  void HideAskBtn();
  std::uint32_t GetTimeToDisplay();
  Task<void> AskLife();
  void HideAskMsgsFromUser(std::uint32_t player_id);
  Task<void> HelpLife(ClubRoomMessageAskLife ask, Ref<SceneObject> bubble);
  static Task<void> ActivateAnimHelpReward(Place bubble, std::int64_t amount);
  bool IsHidden(const ClubRoomMessageText& text) const;
  void ShowHideAndComplainPopup(SceneObject& bubble, const ClubRoomMessageText& text);
  void ComplainAtMessage(const ClubRoomMessageText& text);
  Task<void> SendComplaint(ClubRoomMessageText text);
  void HideMessagesFromUser(std::uint32_t player_id);
  void HideJoinRequestsOf(std::uint32_t player_id);
  Task<void> ApproveJoinPrivateRequest(ClubRoomMessageJoinPrivate request, bool approve, Ref<SceneObject> bubble);
  void PlayTmnt(std::uint32_t tmnt_id);

  bool IsMe(std::uint32_t player_id) const { return player_id == ui.me.player_id; }

  Ref<ScrollView> scroll_rect;
  Ref<SceneObject> msg_tpl;
  Ref<InputField> msg_field;
  Ref<MemberPictures> pictures;
  std::vector<Ref<MessageRef>> messages;  // the oldest first
  std::vector<ClubMember> members;        // as the room was entered, and those who have come since
  std::int32_t entries = 0;               // into the room; only the last one counts
  bool has_entered = false;
  bool connected = true;
  bool is_reconnecting = false;
  bool is_returning = false;  // an entry after a reconnect is under way; its own calls may connect again
  bool is_refused = false;    // the servers broke off such an entry: the next attempt leaves the player some time
  bool is_active = false;
  bool is_asking_life = false;
  bool is_helping = false;
  Subscription on_connected, on_disconnected, on_packet;
};

}  // namespace game
