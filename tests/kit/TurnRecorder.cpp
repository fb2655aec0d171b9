#include "tests/kit/TurnRecorder.h"

#include <algorithm>
#include <map>
#include <sstream>
#include <utility>

#include "battle/actors/BattleSave.h"
#include "battle/data/Packing.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"

using namespace Quest;

namespace {

// A line for each value: the places of its field in the lists above it, and what it holds.
class Describer {
public:
    template <class Value>
    void add(const std::string& place, const Value& value) {
        if constexpr (std::is_enum_v<Value>) {
            add(place, static_cast<int64_t>(value));
        } else if constexpr (requires { std::ostringstream() << value; }) {
            std::ostringstream text;
            text << place << " = " << value;
            m_lines.push_back(text.str());
        } else if constexpr (std::is_same_v<Value, Arguments>) {
            add(place, value.texts());
        } else if constexpr (IsRecord<Value>) {
            int field = 0;
            Value::fields(value, [&](const auto& part, const auto&...) {
                add(place + "." + std::to_string(field++), part);
            });
        } else {
            addParts(place, value);
        }
    }

    std::vector<std::string> lines() && {
        std::ranges::sort(m_lines);
        return std::move(m_lines);
    }

private:
    template <class First, class Second>
    void addParts(const std::string& place, const std::pair<First, Second>& value) {
        add(place + ".0", value.first);
        add(place + ".1", value.second);
    }
    template <class Key, class Value, class Order>
    void addParts(const std::string& place, const std::map<Key, Value, Order>& values) {
        for (const auto& [key, value] : values) {
            std::ostringstream text;
            text << place << "[" << key << "]";
            add(text.str(), value);
        }
    }
    template <class Value>
    void addParts(const std::string& place, const std::vector<Value>& list) {
        for (size_t i = 0; i < list.size(); ++i) {
            add(place + "[" + std::to_string(i) + "]", list[i]);
        }
    }

    std::vector<std::string> m_lines;
};

std::vector<std::string> describe(const std::string& turn) {
    Describer describer;
    if (const auto save = unpack<BattleSave>(turn)) {
        describer.add("save", *save);
    }
    return std::move(describer).lines();
}

bool isPlayersTurn(DirectorState state) {
    return state >= DirectorState::SupportSkillEffect && state <= DirectorState::CoopSkillEffect;
}

}  // namespace

void TurnRecorder::tick(BattleRun& run) {
    const DirectorState state = run.logic->state();
    m_isInTurn |= state == DirectorState::PlayerTurn;
    if (isPlayersTurn(state) || !std::exchange(m_isInTurn, false)) {
        return;
    }
    BattleSave save(*run.battle);
    // Where the fallen lie and what they would have done is nothing that counts, nor how many hits
    // the last attack had, or where allies stand whom a fortress hides.
    for (SavedActor& enemy : save.enemies) {
        enemy.place.currentX = enemy.place.currentY = 0;
        enemy.status.attackHitIndex = 0;
        if (enemy.status.actionState == ActionState::Dead) {
            enemy.enemyAI = {};
        }
    }
    for (SavedActor& ally : save.allies) {
        ally.status.attackHitIndex = 0;
        if (ally.place.currentScale == 0) {
            ally.place.currentX = ally.place.currentY = 0;
        }
    }
    m_turns.push_back(pack(save));
}

std::string TurnRecorder::differenceTo(const TurnRecorder& other) const {
    const auto [here, there] = std::ranges::mismatch(m_turns, other.m_turns);
    if (here == m_turns.end() && there == other.m_turns.end()) {
        return {};
    }
    std::ostringstream text;
    text << "turn " << here - m_turns.begin() + 1 << " ends otherwise";
    if (here == m_turns.end() || there == other.m_turns.end()) {
        return text.str() + ", or not at all";
    }
    const std::vector<std::string> ours = describe(*here);
    const std::vector<std::string> theirs = describe(*there);
    const auto list = [&text](const auto& lines, const auto& others, const char* sign) {
        std::vector<std::string> missing;
        std::ranges::set_difference(lines, others, std::back_inserter(missing));
        constexpr size_t kMost = 20;
        missing.resize(std::min(missing.size(), kMost));
        for (const std::string& line : missing) {
            text << "\n  " << sign << " " << line;
        }
    };
    list(ours, theirs, "-");
    list(theirs, ours, "+");
    return text.str();
}
