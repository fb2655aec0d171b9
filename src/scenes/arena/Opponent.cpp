/*
 * Turns what the server or the master data tell of a computer, a rival or an event boss into one
 * common form, with the crew in its eight places and its power worked out. The crew has to be
 * placed first, as the power is the sum over its members. Server crews go through createMembers(),
 * while the event boss is put together from several master tables that depend on each other.
 */
#include "scenes/arena/Opponent.h"

#include <algorithm>

#include "data/arena/ArenaSeason.h"
#include "data/arena/CrewPower.h"
#include "data/character/ArenaCharacters.h"
#include "data/character/CharacterDataDetail.h"
#include "db/models/master/arena/MstAssaultRumbleEnemyDeckModel.h"
#include "db/models/master/arena/MstAssaultRumbleEventEnemyLevelModel.h"
#include "db/models/master/arena/MstPiratesNpcUserModel.h"
#include "db/models/master/arena/MstPiratesNpcUserPiratesDeckCharacterModel.h"

namespace {

using Members = std::array<DeckCharacter, Opponent::PLACES>;
using Npcs = MstPiratesNpcUserPiratesDeckCharacterModel;

// Of the five who fight and of the reserves, the next free place.
void place(Members& members, bool isReserve, DeckCharacter character) {
    // Reserves fill the places from MAIN_PLACES on, the others those before it. A character who
    // finds his range full is dropped, so neither group can spill into the other.
    const auto begin = members.begin() + (isReserve ? ArenaDeck::MAIN_PLACES : 0);
    const auto end = isReserve ? members.end() : members.begin() + ArenaDeck::MAIN_PLACES;
    const auto free = std::find(begin, end, nullptr);
    if (free != end) {
        *free = std::move(character);
    }
}

}  // namespace

Members createMembers(const std::vector<ArenaRivalMember>& members) {
    std::vector<ArenaRivalMember> sorted = members;
    // Positions only give the order, not the place itself: main members at positions 2 and 5 end
    // up in places 0 and 1. The sort is stable, so members with equal positions keep the order in
    // which they came.
    std::ranges::stable_sort(sorted, {}, &ArenaRivalMember::position);
    Members placed;
    for (const ArenaRivalMember& member : sorted) {
        // A member who can't be created is left out and takes no place; the next one of his group
        // moves up.
        if (auto character =
                createArenaOpponent({.characterId = member.characterId,
                                     .level = member.level,
                                     .piratesActiveSkillLevel = member.activeSkillLevel,
                                     .piratesPassiveSkillLevel = member.passiveSkillLevel,
                                     .piratesGpAbilityLevel = member.gpAbilityLevel,
                                     .levelLimitBreakCompositionCount = member.levelLimitBreaks,
                                     .piratesLimitBreakStatus = member.limitBreakStatus,
                                     .health = member.health,
                                     .attack = member.attack,
                                     .restoration = member.healing})) {
            // Whoever isn't of type MAIN counts as a reserve.
            place(placed, member.type != ArenaRivalMember::MAIN, std::move(character));
        }
    }
    return placed;
}

int getPower(const Members& members, const ArenaRules& rules, bool hasLeader) {
    int power = 0;
    for (const DeckCharacter& member : members) {
        // An empty place is null and adds nothing.
        power += member ? rules.getCombatPower(*member, hasLeader) : 0;
    }
    return power;
}

// The whole computer is kept in the opponent, because the card in the list later needs its lock,
// its end and its reward.
Opponent Opponent::of(const ArenaOpponents::Computer& computer) {
    Opponent opponent{.type = FightType::Computer,
                      .userCode = computer.userCode,
                      .name = computer.name,
                      .members = createMembers(computer.members),
                      .computer = computer};
    opponent.power = getPower(opponent.members, ArenaSeason::getInstance().getRules());
    return opponent;
}

Opponent Opponent::onTrail(const ArenaOpponents::Computer& computer) {
    Opponent opponent{.type = FightType::Trail,
                      .userCode = computer.userCode,
                      .name = computer.name,
                      .members = createMembers(computer.members)};
    // Default rules instead of the season's, so the same crew can have another power here than in
    // of().
    opponent.power = getPower(opponent.members, {});
    return opponent;
}

Opponent Opponent::of(const ArenaOpponents::Rival& rival) {
    Opponent opponent{.type = FightType::Rival,
                      .userCode = rival.userCode,
                      .name = rival.name,
                      .members = createMembers(rival.members),
                      .ranking = rival.ranking,
                      .pointsForWin = rival.pointsForWin,
                      .pointsForLoss = rival.pointsForLoss};
    opponent.power = getPower(opponent.members, ArenaSeason::getInstance().getRules());
    return opponent;
}

// The steps build on each other: event, boss and level give the deck's id, the id gives the deck,
// and id and level give the factors for the members' strength.
std::optional<Opponent> Opponent::ofEvent(int64_t eventId, int64_t bossId, int level) {
    const int64_t deckId = MstAssaultRumbleEventEnemyLevelModel::loadAssaultRumbleEventEnemyDeckId(
        eventId, bossId, level);
    const auto deck = MstAssaultRumbleEnemyDeckModel::loadAssaultRumbleEnemyDeck(deckId, bossId);
    if (!deck) {
        return std::nullopt;
    }
    const auto factors =
        MstAssaultRumbleEventEnemyLevelModel::loadAssaultRumbleEventCoefficient(deckId, level);
    Opponent boss{.type = FightType::Event, .npcId = static_cast<int>(deck->piratesNpcUserId)};
    // Their rows have the order in which they stand.
    const auto npcs = Npcs::loadEnemyDeckCharacters(deckId);
    // Rows beyond the eighth are ignored, and with fewer rows the remaining places stay null. Each
    // row keeps its own index, unlike in createMembers(), where gaps close.
    for (size_t i = 0; i < std::min(npcs.size(), boss.members.size()); ++i) {
        boss.members[i] = createArenaNpc(npcs[i].character,
                                         {.stamina = factors.stamina,
                                          .attack = factors.attack,
                                          .healing = factors.healing,
                                          .additionalBehaviorCount = deck->additionalBehaviorCount},
                                         i == 0);
    }
    boss.name = MstPiratesNpcUserModel::loadNpcUserName(boss.npcId);
    // Without a name of his own the boss is called after the first member of his crew.
    if (const DeckCharacter& first = boss.getFirst(); first && boss.name.empty()) {
        boss.name = first->name;
    }
    boss.power = getPower(boss.members, getArenaRules(ArenaKind::AssaultRumble));
    return boss;
}

const DeckCharacter& Opponent::getFirst() const {
    // The result is a reference, so "nobody" has to outlive the call. Otherwise it points into
    // this opponent's members and holds only as long as he does.
    static const DeckCharacter nobody;
    const auto first = std::ranges::find_if(
        members, [](const DeckCharacter& member) { return member != nullptr; });
    return first == members.end() ? nobody : *first;
}

ArenaFightRecord Opponent::getTarget() const {
    // Only a fight against a rival carries the season's stage; for the other types it is 0.
    const int stageId = type == FightType::Rival ? ArenaSeason::getInstance().getStageId() : 0;
    return {.type = static_cast<int>(type),
            .stageId = stageId,
            .userCode = userCode,
            .npcId = npcId,
            .otherPower = power};
}
