/*
 * Builds a fight's description as JSON from plain structs, has FightDescription::read turn it into
 * the real type, and ticks the resulting Fight. Tests set just the fields they care about and add
 * other members as raw JSON through the "more" strings. The helpers at the end drive a fight by
 * ticks and look at its events after each one.
 */
#include "tests/kit/MadeFight.h"

using namespace arenafight;

namespace {

// Makes a JSON string of a text that is JSON itself, as rule_json and effects_json need: {"a":1}
// becomes "{\"a\":1}". Only quotes and backslashes are escaped, so the text must hold no line
// breaks or other control characters.
std::string quoted(const std::string& text) {
    std::string quoted = "\"";
    for (const char c : text) {
        quoted += c == '"' || c == '\\' ? std::string{'\\', c} : std::string(1, c);
    }
    return quoted + '"';
}

// Puts the comma before further members, which therefore come without one; empty ones add nothing,
// which keeps the JSON valid.
std::string with(const std::string& members) {
    return members.empty() ? "" : "," + members;
}

std::string team(const std::vector<MadeFighter>& fighters, const std::string& more) {
    std::string members;
    for (const MadeFighter& fighter : fighters) {
        members += (members.empty() ? "" : ",") + fighter.text();
    }
    return "{\"deck_characters\":[" + members + "]" + with(more) + "}";
}

}  // namespace

std::string MadeFighter::text() const {
    const auto member = [](const char* name, int value) {
        return '"' + std::string(name) + "\":" + std::to_string(value) + ',';
    };
    return '{' + member("position", position) + member("health", health) +
           member("attack_damage", attack) + member("defense", armour) + member("speed", speed) +
           member("restoration", restoration) +
           R"("attack_destination":1,"combo":5,"tap_difficulty":"s","motion_ssd_prefix":"motion")" +
           with(more) + '}';
}

std::string MadeFight::text() const {
    return R"({"user_zurovez_eraro_battle_id":1,"battle_type":)" + std::to_string(battleType) +
           R"(,"started_at":)" + std::to_string(seed) + R"(,"zurovez_eraro_stage":{"rule_json":)" +
           quoted(rule) + R"(,"effects_json":)" + quoted(effects) + with(stage) + R"(},"ally":)" +
           team(own, ownTeam) + R"(,"enemy":)" + team(other, otherTeam) + with(more) + '}';
}

FightDescription MadeFight::description() const {
    return FightDescription::read(text()).value();
}

Fight MadeFight::start(const FightMode& mode) const {
    return {description(), {}, mode};
}

// Events of the opening are passed over here, so a later logOf or runTo doesn't tell them.
Fight MadeFight::opened(const FightMode& mode) const {
    Fight fight = start(mode);
    while (fight.phase() == FightPhase::Opening) {
        fight.tick();
    }
    return fight;
}

std::string madeSkill(const std::string& effects, int interval, const std::string& more) {
    return R"({"id":1,"level":1,"interval":)" + std::to_string(interval) +
           R"(,"data_json":{"data":[)" + effects + "]}" + with(more) + '}';
}

// Takes the fight by value and plays that one to its end.
std::string logOf(Fight fight) {
    std::string log;
    while (fight.phase() != FightPhase::Ended) {
        fight.tick();
        for (const FightEvent& event : fight.events()) {
            log += event.text() + '\n';
        }
    }
    return log;
}

// NOBODY stands for any fighter. Each call ticks before it looks, so when two events of one tick
// match, the next call doesn't find the second.
FightEvent runTo(Fight& fight, EventKind kind, FighterId who) {
    while (fight.phase() != FightPhase::Ended) {
        fight.tick();
        for (const FightEvent& event : fight.events()) {
            if (event.kind == kind && (who == NOBODY || event.who == who)) {
                return event;
            }
        }
    }
    return {};
}
