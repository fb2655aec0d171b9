#pragma once

namespace Quest {

class Actor;
class BattleRun;
struct Outcome;
struct PlayedSkill;

// What the partner's captain does in front of our crew helps his own crew, too: it goes to him with
// the turn. Called once the skill has taken effect.
void leaveGifts(BattleRun& run, const Actor& user, const PlayedSkill& skill,
                const Outcome& outcome);

}  // namespace Quest
