#pragma once

namespace Quest {

class BattleRun;

// When a story scene may interrupt the battle. The numbers are those of the server's quests.
enum class StoryMoment {
    WaveBegins = 30,
    BeforeFight = 40,
    InTurn = 50,
    AfterSkill = 60,
    TurnBegins = 70,
    TurnEnds = 80,
    EnemiesCome = 85,
    QuestWon = 90,
    Leaving = 100,
};

// Shows the scene that is due now, if any and if none runs. Answers whether it did.
bool tellStory(BattleRun& run, StoryMoment moment);
// Whether one would be shown.
bool hasStory(const BattleRun& run, StoryMoment moment);

}  // namespace Quest
