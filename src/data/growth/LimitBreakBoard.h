#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "data/character/CharacterDataDetail.h"
#include "data/character/LimitBreakMapCellAcquirement.h"

enum class LimitBreakType {
    None,
    Dummy,
    Stamina,
    Attack,
    Healing,
    SkillInterval,
    OptionSkill,
    LeaderSkill,
    MemberSkill,
    PotentialSkill,
    Extension,
};

// The cells of a character's limit break, which open one after the other; the player chooses a run
// of them. Cells go by their place in the list, only the server counts sequences.
class LimitBreakBoard {
public:
    enum class State { Opened, Openable, Closed, Locked };
    enum Shortage { COINS = 1, PROFICIENCY = 2, LEVEL = 4, ITEMS = 8 };

    struct Price {
        int64_t coins = 0;
        int proficiency = 0;
        int level = 0;
        std::map<int64_t, int> items;

        void add(const Price& other);
    };
    struct Cell {
        int sequence = 0;
        LimitBreakType type = LimitBreakType::None;
        std::string name;
        Price price;
        LimitBreakMapCellAcquirement gain;
        State state = State::Closed;
        bool isLock = false;  // outside of the time in which it can be opened
    };
    struct Means {
        int64_t coins = 0;
        std::function<int(int64_t itemId)> countItem;

        static Means self();
    };

    LimitBreakBoard(const CharacterDataDetail& character, const Means& means, int64_t now);

    const std::vector<Cell>& getCells() const { return m_cells; }

    // Chooses all up to there; the last chosen one goes again. False when nothing changes.
    bool tap(size_t place);
    bool isChosen(size_t place) const;
    std::optional<size_t> getChosen() const { return m_chosen; }

    // Of the chosen run of cells.
    Price getPrice() const;
    LimitBreakMapCellAcquirement getGain() const;
    int getShortage() const { return getShortage(getPrice()); }
    int getShortage(const Price& price) const;

private:
    void addCells(const CharacterDataDetail& character, int64_t now);
    void setStates(const CharacterDataDetail& character);
    bool canChoose(size_t place) const;

    const Means m_means;
    const int m_level;
    const int m_proficiency;
    std::vector<Cell> m_cells;
    std::vector<bool> m_isInReach;
    size_t m_firstClosed = 0;
    std::optional<size_t> m_chosen;
};
