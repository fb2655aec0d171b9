#pragma once

#include <functional>

#include "data/social/AllianceRequests.h"

class RZNormalScene;

// What the player is asked before he joins, leaves or changes an alliance.
namespace AllianceDialogues {

// When he has asked another one already, that request goes. "refused" follows a "no".
void askToJoin(RZNormalScene& screen, const AllianceLine& alliance,
               const std::optional<AllianceLine>& requested,
               std::function<void(AllianceRequests::Joined)> done,
               std::function<void()> refused = {});
void askToWithdraw(RZNormalScene& screen, const AllianceLine& alliance,
                   std::function<void(ASYNC_RESULT)> done, std::function<void()> refused = {});
// Of his own alliance; then he is at home.
void askToLeave(RZNormalScene& screen, const AllianceLine& alliance);
void askToDissolve(RZNormalScene& screen, const AllianceLine& alliance);

// Its texts; not too often.
void edit(RZNormalScene& screen, const Alliance& alliance, std::function<void()> changed);

}  // namespace AllianceDialogues
