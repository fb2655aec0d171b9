/*
 * Builds the row of limit break cells of one character from the master tables, and works out which
 * can be opened and what a chosen run of them costs and gives. The constructor collects the cells
 * by sequence and then walks them once to set their states; this order matters, as the states rest
 * on the cells before them. Afterwards tap changes nothing but m_chosen, from which isChosen,
 * getPrice and getGain derive their answers. The states are not worked out again when coins or
 * items change, so that takes a new board.
 */
#include "data/growth/LimitBreakBoard.h"

#include "data/character/CharacterGrowth.h"
#include "data/character/LevelLimitBreak.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserLimitBreakItemManager.h"
#include "db/master/MstLimitBreakMaterial.h"
#include "db/master/MstLimitBreakRecipe.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstLimitBreakModel.h"
#include "text/limit_break_type.h"

using Board = LimitBreakBoard;
using Gain = LimitBreakMapCellAcquirement;
using masterdb2::MstLimitBreakMaterial;
using masterdb2::MstLimitBreakRecipe;

namespace {

// Text that is not in the list gives None, and addCells keeps such a cell all the same.
LimitBreakType readType(const std::string& text) {
    using namespace rzresource::limit_break_type;
    using enum LimitBreakType;
    const std::pair<std::string, LimitBreakType> types[] = {
        {TYPE_STRING_DUMMY, Dummy},
        {TYPE_STRING_HEALTH, Stamina},
        {TYPE_STRING_ATTACK, Attack},
        {TYPE_STRING_RESTRATION, Healing},
        {TYPE_STRING_SKILL_INTERVAL, SkillInterval},
        {TYPE_STRING_OPTION_SKILL, OptionSkill},
        {TYPE_STRING_LEADER_SKILL, LeaderSkill},
        {TYPE_STRING_MEMBER_SKILL, MemberSkill},
        {TYPE_STRING_POTENTIAL_SKILL, PotentialSkill},
        {TYPE_STRING_EXTENSION, Extension},
    };
    for (const auto& [name, type] : types) {
        if (name == text) {
            return type;
        }
    }
    return None;
}

// With the skills that his level limit break puts in their place.
Gain readGain(const std::string& json, const CharacterDataDetail& character,
              const LevelLimitBreakSkills& replaced) {
    Gain gain = Gain::read(json);
    // An id of 0 means that the cell gives no such skill, and must stay so; a "better" of 0 means
    // that there is nothing to replace it with.
    const auto replace = [](int& id, int better) {
        if (id > 0 && better != 0) {
            id = better;
        }
    };
    // The cell that gives the last leader skill of the limit break takes another replacement than
    // earlier ones. The choice is made with the id as read, before replace overwrites it.
    replace(gain.updateLeaderSkillId,
            gain.updateLeaderSkillId == character.limitBreakMaxUpdatedLeaderSkillId
                ? replaced.leaderSkillIdAfterLimitBreak
                : replaced.leaderSkillId);
    for (size_t slot = 0; slot < gain.updateMemberSkillIds.size(); ++slot) {
        replace(gain.updateMemberSkillIds[slot], replaced.memberSkillIds[slot]);
    }
    return gain;
}

// Numbers add up, but a later skill takes the place of an earlier one, so cells must be added in
// their order. Leader skills 12, 0 and 15 end as 15; after the first two it is still 12, since 0
// changes nothing. The extension is that of the cell added last.
void add(Gain& sum, const Gain& next) {
    const auto take = [](int& id, int later) { id = later > 0 ? later : id; };
    sum.plusStamina += next.plusStamina;
    sum.plusAttack += next.plusAttack;
    sum.plusHealing += next.plusHealing;
    sum.plusOptionSkill += next.plusOptionSkill;
    sum.plusSkillInterval += next.plusSkillInterval;
    take(sum.updateLeaderSkillId, next.updateLeaderSkillId);
    for (size_t slot = 0; slot < sum.updateMemberSkillIds.size(); ++slot) {
        take(sum.updateMemberSkillIds[slot], next.updateMemberSkillIds[slot]);
    }
    for (size_t slot = 0; slot < sum.potentialSkills.size(); ++slot) {
        sum.potentialSkills[slot] = sum.potentialSkills[slot] || next.potentialSkills[slot];
    }
    sum.extension = next.extension;
}

}  // namespace

// Coins and items are spent for each cell and add up; proficiency and level are mere conditions,
// so the highest counts. 100 coins at level 50 and 200 coins at level 40 make 300 coins at level
// 50.
void Board::Price::add(const Price& other) {
    coins += other.coins;
    proficiency = std::max(proficiency, other.proficiency);
    level = std::max(level, other.level);
    for (const auto& [item, count] : other.items) {
        items[item] += count;
    }
}

Board::Means Board::Means::self() {
    // The coins are read once, here, while items are looked up whenever countItem is called.
    return {UserDataManager::getInstance().createUserData().getCoin(), [](int64_t item) {
                return UserLimitBreakItemManager::getInstance().getLimitBreakItemQuantity(item);
            }};
}

Board::LimitBreakBoard(const CharacterDataDetail& character, const Means& means, int64_t now)
    : m_means(means), m_level(character.level), m_proficiency(character.proficiency) {
    addCells(character, now);
    setStates(character);
}

void Board::addCells(const CharacterDataDetail& character, int64_t now) {
    using Row = MstLimitBreakModel;
    const LevelLimitBreakSkills replaced = getLevelLimitBreakSkills(character);
    for (const Row& row :
         findRows<Row>(Row::CharacterId == character.characterId).orderBy(Row::Sequence).all()) {
        const auto recipe =
            findRows<MstLimitBreakRecipe>(MstLimitBreakRecipe::LimitBreakId == row.uniqueId)
                .first();
        // A row without a recipe has no price and gets no cell. Since rows can drop out, a cell's
        // place may differ from its sequence, and the two must not be mixed.
        if (!recipe || !row.isThere(now)) {
            continue;
        }
        Cell& cell = m_cells.emplace_back();
        cell.sequence = row.sequence;
        cell.type = readType(row.limitBreakType);
        cell.name = row.description;
        cell.gain = readGain(row.effectsJson, character, replaced);
        // A cell whose time has not begun stays on the board; setStates shows it as locked.
        cell.isLock = !row.hasBegun(now);
        cell.price = {.coins = recipe->requireMoney,
                      .proficiency = recipe->requireProficiency,
                      .level = recipe->requireCharacterLevel,
                      .items = {}};
        using Material = MstLimitBreakMaterial;
        for (const Material& material :
             findRows<Material>(Material::LimitBreakRecipeId == recipe->uniqueId).all()) {
            // Two rows for the same item add up: 3 and 2 of it make 5.
            cell.price.items[material.itemId] += material.quantity;
        }
    }
}

void Board::setStates(const CharacterDataDetail& character) {
    const int most = getLimitBreakMaxSequence(character);
    const bool canExtend = canLimitBreakExtension(character);
    Price sum;
    bool isLocked = false;
    // The sum runs over all closed cells so far, because opening one opens those before it as
    // well. With 500 coins and three closed cells at 200 each, the sums are 200, 400 and 600: the
    // first two are Openable, the third is Closed.
    for (Cell& cell : m_cells) {
        const bool isOpened = cell.sequence <= character.limitBreakSequence;
        // The extension may lie beyond the highest sequence, and is in reach there once
        // canLimitBreakExtension allows it.
        m_isInReach.push_back(cell.sequence <= most ||
                              (cell.type == LimitBreakType::Extension && canExtend));
        if (isOpened) {
            cell.state = State::Opened;
            // The count of opened cells serves as the place of the first closed one, which holds
            // because the cells are sorted by sequence.
            ++m_firstClosed;
            continue;
        }
        // One locked cell locks all closed ones after it, since they can't be reached without it.
        isLocked = isLocked || cell.isLock;
        sum.add(cell.price);
        cell.state = isLocked                                      ? State::Locked
                     : m_isInReach.back() && getShortage(sum) == 0 ? State::Openable
                                                                   : State::Closed;
    }
}

bool Board::canChoose(size_t place) const {
    // A cell in state Closed can be chosen if it is in reach: a lack of means doesn't bar the
    // choice, and getShortage tells what is lacking.
    return place < m_cells.size() && m_cells[place].state != State::Locked && m_isInReach[place];
}

// With m_firstClosed at 3, a tap on 5 chooses 3 to 5, and a second tap on 5 leaves 3 and 4. A
// second tap on 3 leaves nothing chosen. A tap on an opened cell drops the whole choice, and
// returns true if there was one.
bool Board::tap(size_t place) {
    if (place < m_firstClosed) {
        return std::exchange(m_chosen, std::nullopt).has_value();
    }
    if (!canChoose(place)) {
        return false;
    }
    if (m_chosen != place) {
        m_chosen = place;
    } else if (place == m_firstClosed) {
        m_chosen = std::nullopt;
    } else {
        m_chosen = place - 1;
    }
    return true;
}

bool Board::isChosen(size_t place) const {
    // The run starts at the first closed cell, so m_chosen need only hold its end. Without a
    // choice no place is chosen, and getPrice and getGain return empty sums.
    return m_chosen && place >= m_firstClosed && place <= *m_chosen;
}

Board::Price Board::getPrice() const {
    Price sum;
    for (size_t place = 0; place < m_cells.size(); ++place) {
        if (isChosen(place)) {
            sum.add(m_cells[place].price);
        }
    }
    return sum;
}

Gain Board::getGain() const {
    Gain sum;
    for (size_t place = 0; place < m_cells.size(); ++place) {
        if (isChosen(place)) {
            add(sum, m_cells[place].gain);
        }
    }
    return sum;
}

int Board::getShortage(const Price& price) const {
    // Checks the summed quantity of each item, so cells that need the same item are not measured
    // one by one against the full stock.
    const bool lacksItems = std::ranges::any_of(price.items, [this](const auto& item) {
        return m_means.countItem(item.first) < item.second;
    });
    // The bits combine: too few coins and too few items give 1 | 8 = 9, and 0 means that nothing
    // is lacking.
    return (m_means.coins < price.coins ? COINS : 0) |
           (m_proficiency < price.proficiency ? PROFICIENCY : 0) |
           (m_level < price.level ? LEVEL : 0) | (lacksItems ? ITEMS : 0);
}
