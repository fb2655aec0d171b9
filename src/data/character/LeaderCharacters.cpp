/*
 * Turns the leader records of other players into full characters. A record is copied into a row of
 * the player's own character table, so the usual factory can build from it; the result is
 * completed from the master data and marked as not held. The create overloads take a record at
 * hand, while the others search for one by friend and deck or character. Null means that no record
 * fitted or that the factory made nothing.
 */
#include "data/character/LeaderCharacters.h"

#include "data/character/CharacterDataFactory.h"
#include "data/character/VersusForms.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/user/AdventureLeader.h"
#include "db/user/FriendLeader.h"
#include "db/user/MessageUserLeader.h"
#include "db/user/UserCharacter.h"

using korveldb::FriendLeader;
using LeaderCharacters::Detail;

namespace {

// As the player's own table would hold it; its locks stay unknown.
template <class Leader>
Detail createFrom(const Leader& leader) {
    // Serves as input for the factory and isn't saved here.
    korveldb::UserCharacter row;
    row.serverId = leader.uniqueId;
    row.characterId = leader.characterId;
    row.quantity = 1;
    row.level = leader.level;
    row.health = leader.health;
    row.healthPlus = leader.healthPlus;
    row.attackDamage = leader.attackDamage;
    row.attackDamagePlus = leader.attackDamagePlus;
    row.restoration = leader.restoration;
    row.restorationPlus = leader.restorationPlus;
    row.abilityLevel = leader.abilityLevel;
    row.teamSkillCountLimitBreakPlus = leader.teamSkillCountLimitBreakPlus;
    // -1 means unknown. convertCharacter1120 replaces it with the highest count.
    row.unlockedOptionSkillCount = -1;
    row.limitBreakSequence = leader.limitBreakSequence;
    row.limitBreakAbilityTurnPlus = leader.limitBreakAbilityTurnPlus;
    row.limitBreakUpdateLeaderSkillId = leader.limitBreakUpdateLeaderSkillId;
    row.limitBreakFirstUpdateMemberSkillId = leader.limitBreakFirstUpdateMemberSkillId;
    row.limitBreakSecondUpdateMemberSkillId = leader.limitBreakSecondUpdateMemberSkillId;
    row.firstPotentialSkillLevel = leader.firstPotentialSkillLevel;
    row.secondPotentialSkillLevel = leader.secondPotentialSkillLevel;
    row.thirdPotentialSkillLevel = leader.thirdPotentialSkillLevel;
    row.effectPencilStep = leader.effectPencilStep;
    row.levelLimitBreakCompositionCount = leader.levelLimitBreakCompositionCount;
    row.luckDropCount = leader.luckDropCount;
    row.insertTimestamp = leader.insertTimestamp;
    // The record types spell this field in two ways. The choice is made when compiling, so a type
    // with neither spelling doesn't build.
    if constexpr (requires { leader.teamSkills; }) {
        row.teamSkills = leader.teamSkills;
    } else {
        row.teamSkills = leader.teamskills;
    }
    Detail character = CharacterDataFactory::createCharacterData(row);
    if (character) {
        VersusForms::completeFromMaster(*character);
        // The row looked like one of the player's own, so the mark has to be corrected after the
        // factory has run.
        character->isHoldCharacter = false;
    }
    return character;
}

template <class Leader>
Detail createFirst(const litesql::Expr& condition) {
    // The condition should be narrow enough for one record: no order is given, so among several it
    // isn't settled which one comes first.
    const auto leader = findRows<Leader>(condition).first();
    return leader ? createFrom(*leader) : nullptr;
}

}  // namespace

Detail LeaderCharacters::create(const FriendLeader& leader) {
    return createFrom(leader);
}

Detail LeaderCharacters::create(const korveldb::AdventureLeader& leader) {
    return createFrom(leader);
}

Detail LeaderCharacters::create(const korveldb::MessageUserLeader& leader) {
    return createFrom(leader);
}

// Looks for the helper in the deck made for this type, and else takes the one of the main deck. If
// a friend has nobody at position 2 of the board game deck, his main leader comes instead; the
// position plays no part in that search.
Detail LeaderCharacters::createFriendCharacter(DECK_TYPE type, int64_t friendId, int position) {
    using L = FriendLeader;
    Detail helper;
    if (type == DECK_TYPE_VINCLA) {
        helper = createFirst<L>(L::FriendId == friendId && L::VinclaBattleDeck == true &&
                                L::DeckPosition == position);
    } else if (type == DECK_TYPE_MAP_GAME) {
        helper = createFirst<L>(L::FriendId == friendId && L::MapGameDeck == true &&
                                L::VinclaBattleDeck == false && L::DeckPosition == position);
    }
    // Raids don't fall back on the main deck: an empty position there stays null.
    return helper || type == DECK_TYPE_VINCLA
               ? std::move(helper)
               : createFirst<L>(L::FriendId == friendId && L::MainDeck == true &&
                                L::MapGameDeck == false && L::VinclaBattleDeck == false);
}

// Finds a leader of the friend that matches the captain of the player's active deck. Without a
// known captain there is nothing to match, and the result is null.
Detail LeaderCharacters::createMatchingFriendCharacter(DECK_TYPE type, int64_t friendId) {
    const auto captain = MstCharacterModel::createModel(
        DeckManager::getInstance(type).getActiveDeckLeaderCharacterId());
    if (!captain) {
        return nullptr;
    }
    std::vector<int64_t> ids = captain->getMatchingIds();
    // The captain is added to the list, so a friend's leader who is the same character fits too.
    ids.push_back(captain->serverId);
    return createFirst<FriendLeader>(FriendLeader::FriendId == friendId &&
                                     FriendLeader::CharacterId.in(ids));
}

Detail LeaderCharacters::createAdventurerCharacter(int64_t friendId) {
    using L = korveldb::AdventureLeader;
    return createFirst<L>(L::FriendId == friendId);
}
