// SocialExtensions fetch persons from a social network: with the persons fetched earlier to fall back on, and to be
// awaited.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "account/social/network.h"
#include "engine/base/task.h"

namespace game {

class FacebookNetwork;

namespace SocialExtensions {

using PersonDelegate = std::function<void(const SocNetPerson&)>;

void RemoveNullIds(std::vector<std::string>& ids);
std::vector<SocNetPerson> GetCachedProfiles(const std::vector<std::string>& ids);
// FetchProfilesCached answers a failure with the persons that are known from earlier.
void FetchProfilesCached(INetwork& network, std::vector<std::string>& ids, ProfileRequestDelegate callback);
void FetchSingleProfile(INetwork& network, const std::string& id, PersonDelegate callback);  // not valid if not found
void FetchMyProfile(INetwork& network, PersonDelegate callback);

// The awaited requests append to the list, each person of an answer once, and wait for as long as the network takes.
Task<RequestStatus> RequestUserProfilesAsync(INetwork& network, std::vector<std::string> ids,
                                             std::vector<SocNetPerson>& out);
Task<RequestStatus> RequestMyFriendsAsync(FacebookNetwork& network, std::vector<SocNetPerson>& out);
Task<RequestStatus> RequestProfilesAsync(std::vector<SocNetPerson>& out,
                                         std::function<void(ProfileRequestDelegate)> request);
Task<RequestStatus> RequestRefreshCurrentAccessTokenAsync(FacebookNetwork& network);

}  // namespace SocialExtensions

}  // namespace game
