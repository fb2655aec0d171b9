#pragma once

#include <functional>

#include "data/social/AllianceRequests.h"

class RZNormalScene;

// What the player is asked before he joins, leaves or changes an alliance.
namespace AllianceDialogues {

// A request to another alliance is given up for this one. "refused" follows a "no".
void askToJoin(RZNormalScene& screen, const AllianceLine& alliance,
               const std::optional<AllianceLine>& requested,
               std::function<void(AllianceRequests::Joined)> done,
               std::function<void()> refused = {});
void askToWithdraw(RZNormalScene& screen, const AllianceLine& alliance,
                   std::function<void(ASYNC_RESULT)> done, std::function<void()> refused = {});
// The player leaves his own alliance; then he is on the home screen.
void askToLeave(RZNormalScene& screen, const AllianceLine& alliance);
void askToDissolve(RZNormalScene& screen, const AllianceLine& alliance);

// For the alliance's texts, which can't be changed too often.
void edit(RZNormalScene& screen, const Alliance& alliance, std::function<void()> changed);

}  // namespace AllianceDialogues
