#pragma once

namespace Quest {

class Actor;
class BattleRun;
struct ConditionMoment;
struct PlayedSkill;

// What the partner's captain does in front of our crew helps his own crew, too: it goes to him with
// the turn. Called before the skill takes effect, since that may end what its conditions ask for.
void leaveGifts(BattleRun& run, const Actor& user, const PlayedSkill& skill,
                const ConditionMoment& moment);

}  // namespace Quest
