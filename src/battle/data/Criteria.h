#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace Quest {

class Arguments;

// Whom an effect, a state or a passive skill touches. An empty list restricts nothing; whether a
// character matches is asked with matches() (rules/States.h).
struct Criteria {
    std::vector<int> characterTypes;
    std::vector<int> mainTypes;
    std::vector<int> exceptTypes;
    // Attributes; quests call them so.
    std::vector<int> trademarks;
    std::vector<int> exceptTrademarks;
    // Pairs of column and row.
    std::vector<int> positions;
    // The least and the most. Any other number of entries restricts nothing.
    std::vector<int> characterCosts;
    std::vector<int> characterRarities;
    std::vector<int> characterGroups;
    std::vector<int> characterTags;
    // Codes, as slotOf() reads them (rules/Slots.h).
    std::vector<int> slots;
    bool isLeader = false;
    bool isFriend = false;
    bool targetSelf = false;
    bool needsAllTags = false;
    // One restriction that holds is enough.
    bool isEvaluateOr = false;

    Criteria() = default;
    explicit Criteria(const Arguments& arguments);
    // Passive skills are content with one restriction unless they say otherwise.
    static Criteria ofPassive(const Arguments& arguments);
};

// The range within which a number has to lie.
class Bounds {
public:
    Bounds() = default;
    // "min" and "max", both included.
    static Bounds range(const Arguments& arguments);
    // "greater_than" and its like: shares by their plain names, numbers mostly by a prefix.
    static Bounds comparisons(const Arguments& arguments, const char* prefix = "");

    // What is no number lies within no bound.
    bool holds(double value) const;
    bool isEmpty() const { return !m_least && !m_most && !m_above && !m_below; }

private:
    std::optional<double> m_least;
    std::optional<double> m_most;
    std::optional<double> m_above;
    std::optional<double> m_below;
};

// Bounds for a share of the whole, and for the number itself.
struct Limits {
    Bounds share;
    Bounds number;

    Limits() = default;
    explicit Limits(const Arguments& arguments)
        : share(Bounds::comparisons(arguments)), number(Bounds::comparisons(arguments, "value_")) {}
    bool hold(double value, double whole) const {
        return share.holds(value / whole) && number.holds(value);
    }
};

// Tags that a condition asks for, and how many members must have them.
struct AskedTags {
    std::vector<int> tags;
    bool needsAll = false;
    // Nothing when it isn't said.
    std::optional<Bounds> members;

    AskedTags() = default;
    explicit AskedTags(const Arguments& arguments);
};

// Whether one of the tags that are asked for, or all, are among somebody's own.
bool carriesTags(const std::vector<int>& own, const std::vector<int>& asked, bool needsAll);

// How often an effect may act; without a number as often as it comes.
struct Uses {
    std::optional<int> inBattle;
    std::optional<int> inTurn;

    Uses() = default;
    explicit Uses(const Arguments& arguments);
    bool allow(int usedInBattle, int usedInTurn) const {
        return usedInBattle < inBattle.value_or(INT32_MAX) &&
               usedInTurn < inTurn.value_or(INT32_MAX);
    }
};

}  // namespace Quest
