#pragma once

namespace Quest {

struct Battle;
struct Outcome;

// Zema-Zema: effects that somebody has sent to fellows, who are out of reach meanwhile. They come
// when the turns have run down.
void countDownSentEffects(Battle& battle);
void deliverSentEffects(Battle& battle, Outcome& outcome);
// Nobody waits for such effects any more.
void forgetSentEffects(Battle& battle);

}  // namespace Quest
