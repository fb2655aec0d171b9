#pragma once

#include <string>

// Where whoever opens it joins the game, invited by the player.
std::string createInvitationLink(const std::string& code);
