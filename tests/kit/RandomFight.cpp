#include "tests/kit/RandomFight.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <random>

#include "tests/kit/MadeFight.h"

using namespace arenafight;

namespace {

// Makes up descriptions in which every key may be missing, and most numbers make sense.
class Maker {
public:
    explicit Maker(uint32_t seed) : m_engine(seed) {}

    int below(int count) { return static_cast<int>(m_engine() % static_cast<uint32_t>(count)); }
    int between(int least, int most) { return least + below(most - least + 1); }
    bool happens(int percent) { return below(100) < percent; }

    std::string skill(const char* key, bool isPassive) {
        std::string effects;
        for (int i = between(1, 3); i > 0; --i) {
            effects +=
                (effects.empty() ? "" : ",") + effect(isPassive ? between(0, 25) : activeKind());
        }
        const std::string condition =
            R"("condition":{"data":[{"trigger":)" + trigger(between(0, 51)) + "}]}";
        return std::string(1, '"') + key + "\":" + madeSkill(effects, between(0, 12), condition);
    }

    std::string ability(const char* key) {
        constexpr std::array kKinds{1, 2, 4, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 20};
        return std::string(1, '"') + key + "\":" +
               madeSkill(effect(kKinds[static_cast<size_t>(below(kKinds.size()))]),
                         happens(50) ? 0 : between(20, 400));
    }

    std::string effect(int kind) {
        std::string text = R"({"effect":{"type":)" + std::to_string(kind);
        maybe(text, 80, "value", between(-60, 400));
        maybe(text, 80, "second", between(0, 12));
        maybe(text, 30, "rate", happens(50) ? "0.5" : "\"1\"");
        maybe(text, 85, "coefficient", "0." + std::to_string(between(0, 99)));
        maybe(text, 60, "range", "[10," + std::to_string(between(5, 200)) + "]");
        maybe(text, 60, "period_of_time", between(0, 3));
        maybe(text, 30, "count", between(0, 12));
        maybe(text, 60, "status_types", "[1,2,5,9]");
        maybe(text, 60, "target_types", "[1,3,7,14,13]");
        maybe(text, 20, "trademarks", "[1,2]");
        maybe(text, 20, "unattributed", 1);
        maybe(text, 30, "remain_hp_percent", "0.5");
        text += '}';
        if (happens(40)) {
            text += R"(,"trigger":)" + trigger(between(0, 42));
        }
        if (happens(85)) {
            text += R"(,"target":)" + target();
        }
        if (happens(30)) {
            text += R"(,"range":{"range_type":)" + std::to_string(between(0, 4)) + R"(,"range":)" +
                    std::to_string(between(0, 5)) + '}';
        }
        if (happens(10)) {
            text +=
                R"(,"multi_trigger":[{"type":41},{"type":32,"trademarks":[1]}],"is_multi_trigger_or":1)";
        }
        return text + R"(,"ability":)" + madeSkill(R"({"effect":{"type":7,"value":30}})", 50) + '}';
    }

    MadeFighter fighter(int position) {
        MadeFighter made{position, between(1, 3000), between(0, 900), between(0, 400),
                         between(0, 60)};
        std::string& more = made.more;
        const auto add = [&more](const std::string& member) {
            more += (more.empty() ? "" : ",") + member;
        };
        add("\"attribute\":" + std::to_string(between(1, 5)));
        add("\"character_id\":" + std::to_string(between(1, 9)));
        add("\"behavior_count\":" + std::to_string(happens(80) ? 1 : between(0, 4)));
        add("\"unit_size\":" + std::to_string(between(0, 6)));
        if (happens(80)) {
            add(skill("active_skill", false));
        }
        if (happens(20)) {
            add(skill("super_active_skill", false));
        }
        if (happens(60)) {
            add(skill("passive_skill", true));
        }
        for (const char* const key : {"ability", "ability_2", "limit_break_ability"}) {
            if (happens(40)) {
                add(ability(key));
            }
        }
        if (happens(60)) {
            add(pattern());
        }
        return made;
    }

private:
    template <class Value>
    void maybe(std::string& text, int percent, const char* key, const Value& value) {
        if (happens(percent)) {
            text += std::string(",\"") + key + "\":";
            if constexpr (std::is_integral_v<Value>) {
                text += std::to_string(value);
            } else {
                text += value;
            }
        }
    }

    int activeKind() { return happens(3) ? 99 : between(0, 71); }

    std::string trigger(int type) {
        std::string text = R"({"type":)" + std::to_string(type);
        maybe(text, 40, happens(50) ? "less_than" : "greater_than", "0.5");
        maybe(text, 40, happens(50) ? "value_less_than" : "value_greater_than_or_equal_to",
              between(0, 60));
        maybe(text, 50, "affect_count", between(0, 3));
        maybe(text, 50, "trademarks", "[1,2,3]");
        maybe(text, 30, "team", happens(50) ? "\"ALLY\"" : "\"ENEMY\"");
        maybe(text, 50, "id", between(-1, 9));
        maybe(text, 50, "second", between(0, 20));
        return text + '}';
    }

    std::string target() {
        std::string text = R"({"is":1)";
        maybe(text, 80, "team", happens(50) ? "\"ALLY\"" : "\"ENEMY\"");
        maybe(text, 15, "target_self", 1);
        maybe(text, 10, "ignore_target_self", 1);
        maybe(text, 25, "random_count", between(-1, 3));
        if (happens(25)) {
            maybe(text, 100, "character_status", between(0, 7));
            maybe(text, 80, happens(50) ? "status_high" : "status_low", between(0, 3));
        }
        maybe(text, 10, "trademarks", "[1,2,3,4]");
        return text + '}';
    }

    std::string pattern() {
        std::string behaviours;
        for (int i = between(0, 3); i > 0; --i) {
            behaviours += std::string(behaviours.empty() ? "" : ",") +
                          R"({"description":"move","data_json":{"behavior_type":)" +
                          std::to_string(between(0, 3)) + R"(,"coefficient":1.5,"data":[)" +
                          effect(activeKind()) + "]}}";
        }
        return R"("pirates_behavior_patterns":[{"target_type":)" + std::to_string(between(0, 9)) +
               R"(,"behaviors":[)" + behaviours + "]}]";
    }

    std::mt19937 m_engine;
};

std::string gaps(Maker& maker) {
    std::string cells;
    for (int x = 1; x <= COLUMNS; ++x) {
        for (int y = 1; y <= ROWS; ++y) {
            if (maker.happens(75)) {
                cells += (cells.empty() ? "" : ",") + std::string(R"({\"x\":)") +
                         std::to_string(x) + R"(,\"y\":)" + std::to_string(y) + "}";
            }
        }
    }
    return R"("position_json":"{\"fields_point\":[)" + cells + R"(]}")";
}

// Watches over one fight.
class Watch {
public:
    // Empty while all is well.
    std::string look(const FightState& fight) {
        for (const Team team : kTeams) {
            int left = 0;
            for (const FighterId id : fight.everybody(team)) {
                left += !fight[id].hasFallen();
                const std::string fault = look(fight, fight[id]);
                if (!fault.empty()) {
                    return "fighter " + std::to_string(id) + ' ' + fault;
                }
            }
            if (left != fight.remaining[team]) {
                return "remaining " + std::to_string(fight.remaining[team]) + " of " +
                       std::to_string(left);
            }
            if (fight.shown[team] < fight.remaining[team]) {
                return "a board for somebody who stands";
            }
        }
        return lookAtEvents(fight);
    }

private:
    static constexpr int kPatience = 900;

    std::string look(const FightState& fight, const Fighter& fighter) {
        if (fighter.health < 0 || fighter.health > fighter.greatestHealth ||
            fighter.greatestHealth < 1) {
            return "health " + std::to_string(fighter.health) + " of " +
                   std::to_string(fighter.greatestHealth);
        }
        if (fighter.activeSkill() &&
            (fighter.gauge < 0 || fighter.gauge > std::max(0, fighter.gaugeSize()))) {
            return "gauge " + std::to_string(fighter.gauge);
        }
        if (!std::ranges::all_of(fighter.timers,
                                 [](double timer) { return timer >= 0 && timer < 2e15; })) {
            return "timers";
        }
        if (!fighter.cell.isOnGrid() || std::isnan(fighter.place.x)) {
            return "place";
        }
        const bool isDueBack = fighter.action == Action::Out && !fighter.has(State::Out);
        const bool isToReplace = fight.toReplace[fighter.team].contains(fighter.id);
        const bool isStuck =
            fight.phase == FightPhase::Battle &&
            (fighter.isHeld || isDueBack || isToReplace || (fighter.isLocked && fighter.stands()) ||
             (fighter.health == 0 && fighter.stands()));
        int& waited = m_stuck[static_cast<size_t>(fighter.id)];
        waited = isStuck ? waited + 1 : 0;
        return waited > kPatience ? "is stuck" : "";
    }

    std::string lookAtEvents(const FightState& fight) {
        for (const FightEvent& event : fight.events) {
            if (event.kind == EventKind::Falls &&
                std::exchange(m_hasFallen[static_cast<size_t>(event.who)], true)) {
                return "fighter " + std::to_string(event.who) + " falls twice";
            }
        }
        return {};
    }

    std::array<int, FIGHTER_IDS> m_stuck{};
    std::array<bool, FIGHTER_IDS> m_hasFallen{};
};

}  // namespace

std::string RandomFight::description(uint32_t seed) {
    Maker maker(seed);
    MadeFight made;
    for (std::vector<MadeFighter>* const team : {&made.own, &made.other}) {
        team->clear();
        for (int i = maker.between(1, 8); i > 0; --i) {
            team->push_back(maker.fighter(maker.happens(90) ? i : maker.between(-1, 9)));
        }
    }
    constexpr std::array kRules{1, 2, 8, 5};
    made.rule = R"({"rule_type":)" + std::to_string(kRules[static_cast<size_t>(maker.below(4))]) +
                R"(,"target_num":)" + std::to_string(maker.between(0, 5)) + R"(,"limit_time":)" +
                std::to_string(maker.happens(90) ? maker.between(10, 180) : 0) +
                R"(,"trigger_time":"30"})";
    made.effects = R"({"data":[)" + maker.effect(maker.between(0, 25)) + "," +
                   maker.effect(maker.between(1, 18)) + "]}";
    made.seed = static_cast<int>(seed);
    made.battleType = maker.between(1, 5);
    made.stage = maker.happens(30) ? gaps(maker) : "";
    made.ownTeam = R"("user_pirates_gp_party_leader_character":)" + maker.fighter(0).text();
    made.otherTeam = R"("user_pirates_gp_party_leader_character":)" + maker.fighter(0).text();
    made.more =
        R"("burst_gauge_json":{"ally_leader_battle_log":{"limit":2},"enemy_leader_battle_log":{"limit":3}})";
    return made.text();
}

FightFacts RandomFight::facts(uint32_t seed) {
    Maker maker(seed + 1);
    FightFacts facts;
    for (FighterFacts& fighter : facts.fighters) {
        fighter.attackTicks = maker.between(0, 60);
        fighter.marks = readMarks({maker.between(0, 20), maker.between(10, 30), 32});
        fighter.attackVoices = maker.below(3);
    }
    return facts;
}

FightMode RandomFight::mode(uint32_t seed) {
    return {static_cast<GameMode>(seed % 3),
            static_cast<int>(seed % 4),
            {static_cast<int>(seed % 2), 1},
            {30, 50, 120}};
}

RandomFight::RandomFight(uint32_t seed) {
    const std::optional<FightDescription> description =
        FightDescription::read(RandomFight::description(seed));
    if (!description) {
        fault = "no description";
        return;
    }
    constexpr int kLongest = 40'000;
    constexpr int kSwipes = 400;
    Fight fight(*description, facts(seed), mode(seed));
    Watch watch;
    while (fight.phase() != FightPhase::Ended && fault.empty()) {
        if (fight.state().ticks % kSwipes == 0) {
            fight.reserveCaptainSkill();
        }
        fight.tick();
        for (const FightEvent& event : fight.events()) {
            log += event.text() + '\n';
        }
        fault = watch.look(fight.state());
        ticks = fight.state().ticks;
        if (ticks > kLongest) {
            fault = "never ends";
        }
    }
    isWon = fight.state().winner == Team::Own;
    const bool isSurvival = fight.state().stage().is(FightRule::Survival);
    if (fault.empty() && !isSurvival && fight.state().shown != fight.state().remaining) {
        fault = "a board is missing";
    }
}
