#pragma once

#include "battle/actors/Actor.h"

namespace Quest {

struct CharacterRecord;

// What a character takes over from a record when it comes into the battle or changes its form.
enum FillGroup : unsigned {
    FILL_IDENTITY = 1 << 0,  // who it is, with its other form's number
    FILL_STRENGTH = 1 << 1,
    FILL_KIND = 1 << 2,  // attribute and types, unless the player has chosen them
    FILL_LOOK = 1 << 3,
    FILL_TEXTS = 1 << 4,  // name, description and voices
    FILL_CAPTAIN = 1 << 5,
    FILL_HEALTH = 1 << 6,
    FILL_MEMBER_SKILLS = 1 << 7,
    FILL_SKILL = 1 << 8,
    // What only the first record gives: its place, an enemy's will, all other skills, its speeches.
    FILL_REST = 1 << 9,

    FILL_FORM = FILL_IDENTITY | FILL_STRENGTH | FILL_KIND | FILL_LOOK | FILL_TEXTS | FILL_CAPTAIN,
    FILL_CHARACTER = FILL_FORM | FILL_HEALTH | FILL_MEMBER_SKILLS | FILL_SKILL,
    FILL_TOY = FILL_IDENTITY | FILL_STRENGTH | FILL_LOOK,
    FILL_WHOLE = FILL_CHARACTER | FILL_REST,
};

struct FillWay {
    unsigned groups = FILL_WHOLE;
    // It speaks with the voices of a transformed character.
    bool isTransformed = false;
    // The attribute that it has now becomes its own.
    bool keepsAttribute = false;
    // Somebody else comes: what the player has chosen was for the one before him.
    bool isOther = false;
};

void fillActor(Actor& actor, const CharacterRecord& record, const FillWay& way = {});
// Where it stands when it does nothing.
void sendHome(Actor& actor, const CharacterRecord& record);
// When its attack strikes, and what the hits look and sound like.
void fillStrikes(Actor& actor, const CharacterRecord& record);
// How often an enemy may do what it does, where nothing is known of that.
void fillUses(EnemyAI& ai);
engine::Ref<Actor> makeActor(const CharacterRecord& record, Team team);

}  // namespace Quest
