#pragma once

#include <cstdint>

namespace Quest {

class Actor;
struct Battle;
struct BattleField;

// What the quest itself does to the strength of the player's characters. Others it leaves alone.
enum class Strength { Attack, Healing, Stamina };

// Reads what all of these effects say, so that no hit has to.
void readQuestEffects(const Battle& battle);

// The map and the boost of chosen characters: what they add, and by how much they multiply.
int64_t withMapAdded(const Battle& battle, const Actor& actor, Strength strength, int64_t value);
int64_t withMapMultiplied(const Battle& battle, const Actor& actor, Strength strength,
                          int64_t value);
int64_t withBoostAdded(const Battle& battle, const Actor& actor, Strength strength, int64_t value);
int64_t withBoostMultiplied(const Battle& battle, const Actor& actor, Strength strength,
                            int64_t value);
int64_t withSkillBoost(const Battle& battle, const Actor& actor, int64_t damage);
// The boost makes every attribute a good one.
bool boostInfluencesAll(const Battle& battle, const Actor& actor);

// The board game with its intruders, the supporters of a raid, and the trail.
int64_t withEventEffects(const Battle& battle, const Actor& actor, Strength strength,
                         int64_t value);
// By how much the board game makes an ally's attack stronger and weaker; 0 for not at all.
struct BoardFactors {
    double raised = 0;
    double lowered = 0;
};
BoardFactors boardFactors(const Battle& battle, const Actor& ally);
// How the ship was improved, while it isn't bound.
int64_t withShip(const Battle& battle, const Actor& actor, Strength strength, int64_t value);

// Skills that begin nearer to being charged, and gauges that are partly full.
void chargeByQuest(Battle& battle);

// What a character feels of a map that he may resist.
int64_t resisted(const Actor& actor, int mapType, int64_t value);

}  // namespace Quest
