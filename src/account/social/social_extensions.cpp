/*
 * Adds two things to the plain requests of a network: saved profiles as a fallback, and forms that
 * a coroutine can await. The fetching functions save the persons of a successful answer and read
 * them back when a later request fails. The awaited ones place the answer in shared storage and
 * look at it once a frame until a status is there.
 */
#include "account/social/social_extensions.h"

#include <memory>
#include <optional>
#include <set>
#include <utility>

#include "account/social/socnet.h"
#include "common/g.h"

namespace game::SocialExtensions {

void RemoveNullIds(std::vector<std::string>& ids) {
  std::erase(ids, "");
}

std::vector<SocNetPerson> GetCachedProfiles(const std::vector<std::string>& ids) {
  std::vector<SocNetPerson> persons;
  for (const std::string& id : ids)
    if (SocNetPerson person = G::self->socnet->saved_profiles.Get(id); person.IsValid())
      persons.push_back(std::move(person));
  return persons;
}

// Empty ids are removed from the caller's own list, not from a copy. The callback keeps a copy of
// the cleaned list, so the caller's may go before the answer comes.
void FetchProfilesCached(INetwork& network, std::vector<std::string>& ids, ProfileRequestDelegate callback) {
  RemoveNullIds(ids);
  network.RequestUserProfiles(ids, [ids, callback, alive = Ref(&network)](RequestStatus status, const auto& persons) {
    if (!alive) return callback(status, persons);  // the game restarts, and has no persons to fall back on
    if (status != RequestStatus::Success) return callback(status, GetCachedProfiles(ids));
    // Reached only while the network is alive; the test above keeps G::self from being used during
    // a restart.
    for (const SocNetPerson& person : persons) G::self->socnet->saved_profiles.Set(person);
    callback(status, persons);
  });
}

// The status is dropped, so a saved person after a failure looks like a fresh one. An empty id, as
// FetchMyProfile passes when nobody is logged in, leaves an empty list to request.
void FetchSingleProfile(INetwork& network, const std::string& id, PersonDelegate callback) {
  std::vector<std::string> ids{id};
  FetchProfilesCached(network, ids, [callback](RequestStatus, const std::vector<SocNetPerson>& persons) {
    callback(persons.empty() ? SocNetPerson{} : persons.front());
  });
}

void FetchMyProfile(INetwork& network, PersonDelegate callback) {
  FetchSingleProfile(network, network.GetId(), std::move(callback));
}

Task<RequestStatus> RequestUserProfilesAsync(INetwork& network, std::vector<std::string> ids,
                                             std::vector<SocNetPerson>& out) {
  return RequestProfilesAsync(out,
                              [&network, ids](ProfileRequestDelegate done) { network.RequestUserProfiles(ids, done); });
}

Task<RequestStatus> RequestMyFriendsAsync(FacebookNetwork& network, std::vector<SocNetPerson>& out) {
  return RequestProfilesAsync(out, [&network](ProfileRequestDelegate done) { network.RequestMyFriends(done); });
}

// The answer is copied out only on waking: whoever awaits it may have gone, and the list too.
Task<RequestStatus> RequestProfilesAsync(std::vector<SocNetPerson>& out,
                                         std::function<void(ProfileRequestDelegate)> request) {
  struct Answer {
    std::optional<RequestStatus> status;
    std::vector<SocNetPerson> persons;
  };
  // Shared with the callback, which may be called after this coroutine has been destroyed and then
  // still has somewhere to write. If the network answers at once, the loop below does not wait at
  // all.
  const auto answer = std::make_shared<Answer>();
  request([answer](RequestStatus status, const std::vector<SocNetPerson>& persons) { *answer = {status, persons}; });
  while (!answer->status) co_await NextFrame{};
  // An answer of a, b, a appends a and b. Persons already in the list are not compared, so a
  // second request into the same list can repeat them.
  std::set<std::string> seen;
  for (const SocNetPerson& person : answer->persons)
    if (seen.insert(person.id).second) out.push_back(person);
  co_return *answer->status;
}

Task<RequestStatus> RequestRefreshCurrentAccessTokenAsync(FacebookNetwork& network) {
  // The optional tells "no answer yet" apart from every status, including Success, whose value is
  // 0.
  const auto answer = std::make_shared<std::optional<RequestStatus>>();
  network.RequestRefreshCurrentAccessToken([answer](RequestStatus status) { *answer = status; });
  while (!*answer) co_await NextFrame{};
  co_return **answer;
}

}  // namespace game::SocialExtensions
