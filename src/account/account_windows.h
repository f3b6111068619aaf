// Other features open these windows of the player's account.
#pragma once

#include <functional>
#include <string>

namespace game {

struct ConfGDPRSettings;

void AskPlayersName(const std::string& present_name, std::function<void(const std::string&)> on_confirmed);
void AskPlayersAvatar(const std::string& name, std::function<void()> on_close);
void InviteToFacebook(std::function<void()> on_close);
void AskForRating(const std::function<void()>& on_close);

// AskForConsent shows the terms of service, briefly for a new player. It calls one of the actions as the window closes.
void AskForConsent(const ConfGDPRSettings& terms, bool is_new_player, std::function<void()> on_agreed,
                   std::function<void()> on_dismissed);

}  // namespace game
