#pragma once

namespace Quest {

struct AbnormalState;
class Actor;
struct Battle;
struct SkillEffect;

// By what a state knows the skill again that has given it. Those that pile up have a number of
// their own.
int skillBehind(const Actor& user, const SkillEffect& effect);
// Fills a new state, whose kind is known: with what the effect says, who gives it, and what only
// some kinds have.
void fillState(Battle& battle, const Actor& user, const SkillEffect& effect, AbnormalState& state);
// Some strike twice after the attacks; the second strike has words of its own.
AbnormalState secondStrike(const Battle& battle, const Actor& user, const SkillEffect& effect);

}  // namespace Quest
