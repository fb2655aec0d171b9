/*
 * Fills a battle with three actors on each side, all at 1000 of 1000 health, for tests that derive
 * from it. The random numbers start from the fixed seed 1, so a test meets the same ones in every
 * run.
 */
#pragma once

#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/rules/Outcome.h"

// Three allies against three enemies; of each side two stand in front.
struct TwoParties : testing::Test {
    TwoParties() {
        for (int place = 0; place < 3; ++place) {
            add(Quest::Team::Allies, place);
            add(Quest::Team::Enemies, place);
        }
    }

    void add(Quest::Team team, int place) {
        const auto actor = engine::Ref<Quest::Actor>::adopt(new Quest::Actor());
        actor->team = team;
        actor->originalSlotIndex = actor->slotIndex = place;
        // Places 0, 1 and 2 stand at column and row (1,1), (1,2) and (2,1), which puts two in
        // column 1.
        actor->transform.column = 1 + place / 2;
        actor->transform.row = 1 + place % 2;
        actor->parameter.maxHealth = actor->parameter.health = 1000;
        battle.field.party(team).set(place, actor);
    }
    Quest::Actor& ally(int place) { return *battle.field.allies.at(place); }
    Quest::Actor& enemy(int place) { return *battle.field.enemies.at(place); }

    Quest::Battle battle{.random = Quest::BattleRandom(1)};
    Quest::Outcome outcome;
};
