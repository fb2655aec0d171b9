#pragma once

namespace Quest {

class Actor;
struct Battle;
struct EnemyBehavior;

// Whether all conditions of the behaviour hold. "answers" tells whether the act is aimed at the
// ally who has struck.
bool hold(const Battle& battle, const Actor& enemy, const EnemyBehavior& behaviour, bool& answers);

}  // namespace Quest
