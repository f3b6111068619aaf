/*
 * Plays the social network without its library: a message box serves as the login, and persons are
 * made up from lists of names. Being logged in means no more than having a non-empty id in a
 * preference, which login writes and logout empties. Friends are numbered ids sent through the
 * same profile routine as other requests, which waits, fetches the picture and caches the person
 * before it answers.
 */
#include "account/social/facebook_network_mock.h"

#include <array>

#include "account/social/socnet.h"
#include "account/social/socnet_images_cache.h"
#include "common/answer_once.h"
#include "common/g.h"
#include "engine/base/random.h"
#include "engine/base/url_encoding.h"
#include "ui/dialogs/ui_message.h"
#include "ui/windows/force_keep_input_enabled.h"

namespace game {
namespace {

constexpr std::array first_names{"Alice", "Ben",  "Clara", "Daniel", "Ella", "Felix", "Grace", "Henry", "Iris",
                                 "Jack",  "Kate", "Leo",   "Mia",    "Noah", "Olive", "Peter", "Rose",  "Sam"};
// The lists have 18 and 17 names, which share no common factor, so full names repeat only after
// 306 persons. Number 17 gives Sam Adams and number 18 gives Alice Baker. Lists of equal length
// would repeat after one pass.
constexpr std::array last_names{"Adams", "Baker", "Clark", "Davis", "Evans", "Fisher", "Green",  "Hall", "Jones",
                                "King",  "Lewis", "Moore", "Page",  "Reed",  "Smith",  "Turner", "Wood"};

// Persons who are made up differ in their names.
SocNetPerson MakeUpPerson(const std::string& id, std::size_t number) {
  const std::string first_name = first_names[number % first_names.size()];
  return {id, first_name + " " + last_names[number % last_names.size()], first_name,
          FacebookNetworkMock::picture_service + "image?id=" + UrlEncode(id)};
}

}  // namespace

// An amount of 0 turns the mock on with no friends; the default of -1 leaves the real network in
// place.
void FacebookNetworkMock::InitMock() {
  if (fake_friends_amount().Get() >= 0) CreateMock();
}

void FacebookNetworkMock::CreateMock() {
  G::self->socnet->DebugReplace<FacebookNetwork, FacebookNetworkMock>();
}

bool FacebookNetworkMock::IsEnabled() {
  return G::self && dynamic_cast<FacebookNetworkMock*>(G::self->facebook());
}

void FacebookNetworkMock::Login(LoginDelegate callback) {
  // Proceeding and closing can both lead to an answer, and cancel is registered in two places, so
  // one shared wrapper must let through just the first call.
  const LoginDelegate answer = AnswerOnce(std::move(callback));
  const auto proceed = [self = Ref(this), answer] {
    if (!self) return true;
    self->mock_id.Update("FAKE_FACEBOOK_ID_" + std::to_string(Random::Shared().Value()));
    answer(RequestStatus::Success);
    return true;
  };
  const auto cancel = [answer] { answer(RequestStatus::Cancelled); };
  UIMessage& dialog = UIMessage::Show("TA-DA!", "Consider this a\n<b>Facebook login dialog</b>!", "Proceed",
                                      {.on_button = proceed, .on_close = cancel});
  for (const char* button : {"plate_anchor/plate_anim/green_btn_anchor/green_btn", "plate_anchor/plate_anim/close_btn"})
    dialog.Part(button)->GetOrAdd<ForceKeepInputEnabled>();
  dialog.AddCloseCb(cancel);  // another message may take its place
}

void FacebookNetworkMock::LogOut() {
  mock_id.Update("");
  UIMessage::Show("Bye!", "Facebook logged out!", "Proceed");
}

void FacebookNetworkMock::RequestUserProfiles(const std::vector<std::string>& ids, ProfileRequestDelegate callback) {
  // The routine gets a Ref rather than this, because it can still be waiting when the network has
  // been replaced.
  G::self->StartRoutine(MakeUpProfiles(Ref(this), ids, std::move(callback)));
}

void FacebookNetworkMock::RequestMyFriends(ProfileRequestDelegate callback) {
  std::vector<std::string> ids;
  for (const std::int32_t amount = fake_friends_amount().Get(); std::ssize(ids) < amount;)
    ids.push_back(GetFakeFriendId(ids.size()));
  RequestUserProfiles(ids, std::move(callback));
}

// Each new profile takes a while, as from a real network.
Task<void> FacebookNetworkMock::MakeUpProfiles(Ref<FacebookNetworkMock> self, std::vector<std::string> ids,
                                               ProfileRequestDelegate callback) {
  std::vector<SocNetPerson> persons;
  for (const std::string& id : ids) {
    if (!self->cache.contains(id)) {
      // The number is the cache's size, so persons made one after another move on through the
      // names. Three new ids take at least 1.5 seconds, as they are handled in turn.
      const SocNetPerson person = MakeUpPerson(id, self->cache.size());
      co_await Seconds{0.5f};
      auto fetch = G::self->socnet_images->RetrieveImageTexture(person.avatar_url, [](const WebTexture&) {});
      co_await fetch.ToItsEnd();
      // The network may have gone during the waits; the routine then ends without calling the
      // callback.
      if (!self) co_return;
      // Another routine may have added the same id meanwhile. In that case emplace keeps the
      // earlier person, and the lookup below returns that one.
      self->cache.emplace(id, person);
    }
    persons.push_back(self->cache.at(id));
  }
  if (callback) callback(RequestStatus::Success, persons);
}

}  // namespace game
