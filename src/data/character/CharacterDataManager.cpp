/*
 * Carries what a server reply says about the player's characters into the user tables, and then
 * refreshes the box and the decks that show those rows. apply() is the centre: within one
 * transaction it takes away spent units, writes rows, fills the logbook and renews box and decks.
 * takeCharacter() picks one of two ways to store a gift, and both run inside storeAndMark(), which
 * tells by timestamps whether the character is new. Rows have to be written before the box and the
 * decks are refreshed.
 */
#include "data/character/CharacterDataManager.h"

#include <map>

#include "data/character/CharacterBox.h"
#include "data/deck/ArenaDecks.h"
#include "data/deck/DeckManager.h"
#include "data/tutorial/TutorialProgress.h"
#include "db/models/Rows.h"
#include "db/models/user/UserCharacterDictionaryModel.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserCharacterNewModel.h"
#include "framework/core/Clock.h"
#include "framework/json/ServerObject.h"
#include "litesql/Transaction.h"

using korveldb::KorvelDatabase;
using korveldb::UserCharacter;
using korveldb::UserCharacterDictionary;

namespace {

// Folds the list into one count per id, so that a row is changed once: {7, 7, 9} takes two units
// from 7 and one from 9. The same map yields ids without duplicates for the two calls at the end.
void spend(const std::vector<uint64_t>& units) {
    std::map<uint64_t, int> counts;
    for (const uint64_t id : units) {
        ++counts[id];
    }
    std::vector<uint64_t> ids;
    for (const auto& [id, count] : counts) {
        UserCharacterModel::updateOrDeleteCharacterWithUseNum(id, count);
        ids.push_back(id);
    }
    UserCharacterNewModel::deleteIfExist(ids);
    CharacterBox::update(ids);
}

void registerInLogbook(int characterId) {
    // An entry is made the first time an id turns up, so its insertTimestamp stays that of the
    // first meeting. The -1 that apply() passes for a reply without "character_id" ends here.
    if (characterId > 0 && !UserCharacterDictionaryModel::IsExistsByCharacterId(characterId)) {
        UserCharacterDictionary entry;
        entry.characterId = characterId;
        entry.insertTimestamp = Clock::wallSeconds();
        entry.update();
    }
}

int64_t lastGot(uint64_t id) {
    const auto row = findRows<UserCharacter>(UserCharacter::ServerId == id).first();
    return row ? row->lastGotTimestamp->timeStamp() : 0;
}

// Who comes again counts as new again.
template <class Store>
uint64_t storeAndMark(yajl_val character, const Store& store) {
    const uint64_t id = ServerObject(character).id("id");
    if (!id) {
        return 0;
    }
    // Has to be read before store() changes the row. Without a row it is 0, so a first arrival
    // stamped 500 is later and gets the mark, while a reply that leaves 500 at 500 does not.
    const int64_t before = lastGot(id);
    store();
    if (lastGot(id) > before) {
        UserCharacterNewModel::insertIfNotExist(id);
    }
    // apply() has refreshed the box already, but before the mark was written, so it is done again.
    CharacterBox::update({id});
    return id;
}

}  // namespace

static void renewAll(const std::vector<uint64_t>& ids, const std::vector<int>& evolvedChildIds) {
    CharacterBox::update(ids);
    for (const uint64_t id : ids) {
        // Nothing pairs a form with its character here, so the whole list of evolved ids goes
        // along with each id.
        for (DeckManager* const decks : DeckManager::all()) {
            decks->updateDecksCharacter(id, evolvedChildIds);
        }
        ArenaDecks::getInstance().updateCharacter(id, evolvedChildIds);
    }
}

void CharacterDataManager::apply(const Change& change) {
    litesql::Transaction transaction(KorvelDatabase::current.get());
    // First the materials: the reply tells how many are left of those that it also gives.
    spend(change.spent);
    std::vector<uint64_t> ids;
    for (const yajl_val character : change.characters) {
        const ServerObject json(character);
        // An entry without an id is passed over entirely: no row, no logbook entry, no refresh.
        if (const uint64_t id = json.id("id")) {
            UserCharacterModel::updateOrInsertFromJson(character);
            registerInLogbook(static_cast<int>(json.integer("character_id", -1)));
            ids.push_back(id);
        }
    }
    renewAll(ids, change.evolvedChildIds);
    transaction.commit();
}

void CharacterDataManager::renew(uint64_t userCharacterId) {
    renewAll({userCharacterId}, {});
}

uint64_t CharacterDataManager::takeCharacter(yajl_val character) {
    return ServerObject(character).flag("updated") ? addUpdateCharacter(character)
                                                   : addNewHoldCharacter(character);
}

uint64_t CharacterDataManager::addNewHoldCharacter(yajl_val character) {
    // A yajl_val is a mere pointer into the parsed reply, so that tree has to live until this
    // returns.
    return storeAndMark(character, [character] { apply({.characters = {character}}); });
}

uint64_t CharacterDataManager::addUpdateCharacter(yajl_val character) {
    return storeAndMark(character,
                        [character] { UserCharacterModel::updateCharacterFromJson(character); });
}

void CharacterDataManager::deleteHoldCharacters(const std::vector<uint64_t>& userCharacterIds) {
    UserCharacterModel::deleteCharacterIfExist(userCharacterIds);
    UserCharacterNewModel::deleteIfExist(userCharacterIds);
    CharacterBox::update(userCharacterIds);
}

int CharacterDataManager::getHoldCharacterCount() {
    return TutorialProgress::isInTutorial() ? TutorialProgress::getCurrentHoldCharacterCount()
                                            : findRows<UserCharacter>().count();
}

// Asks by the character's id in the master data, not by the id of the player's row.
bool CharacterDataManager::isHoldCharacter(int characterId) {
    return findRows<UserCharacter>(UserCharacter::CharacterId == characterId).isExist();
}

int CharacterDataManager::getNewCharacterNum() {
    return UserCharacterNewModel::getCount();
}

// Call it before the reply is stored, as it subtracts the number still in the database: 5 in the
// reply and 3 in the row make 2. Once stored, the difference would be 0.
int CharacterDataManager::getIncreasedQuantity(yajl_val character) {
    const ServerObject json(character);
    return static_cast<int>(json.integer("quantity")) -
           UserCharacterModel::getCharacterQuantity(json.id("id"));
}

void CharacterDataManager::syncUserCharacterDataOne(uint64_t userCharacterId, RZHttpAgent& agent,
                                                    AsyncCallback done) {
    // The id is captured by value because the reply may come after this function has returned. The
    // row is stored before the box hears that the character is in sync.
    const auto read = [userCharacterId](const JsonTree& reply) {
        apply({.characters = {ServerObject(reply).member("user_character")}});
        CharacterBox::setSync(userCharacterId);
    };
    callServer(agent, {.path = "/user_characters/" + std::to_string(userCharacterId)}, read,
               std::move(done));
}
