/*
 * Reads the collections page by page, marks which of their characters the player has obtained, and
 * fetches and takes the rewards for them. Each request goes on from the lowest priority read so
 * far, and a page without collections ends the book. Whether a character was obtained is judged by
 * its whole evolutionary lineage: the obtained ids are loaded once, and each question then looks
 * for any relative among them. Rewards don't pass through the book but go straight to the caller.
 */
#include "data/character/CollectionBook.h"

#include <algorithm>
#include <map>

#include "data/character/EvolutionaryLineageTable.h"
#include "data/errand/BonusResults.h"
#include "data/errand/GiftCall.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/user/UserCharacterDictionary.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using korveldb::UserCharacterDictionary;
using masterdb::MstCharacter;
using rizud::alt_json::jsonObject;
using rizud::alt_json::readIds;

// ---- who was obtained ---------------------------------------------------------------------------

ObtainedCharacters::ObtainedCharacters(Kind kind) {
    constexpr int kSpecialClass = 1;
    // Filled and asked only for SPECIAL_CLASS; ANY does without the query on the master data.
    std::set<int> special;
    if (kind == SPECIAL_CLASS) {
        // Rows with an empty list are left out by the query, so their JSON needn't be parsed.
        for (const MstCharacter& row :
             findRows<MstCharacter>(MstCharacter::CharacterCategoryIdsJson != "[]").all()) {
            if (std::ranges::count(readIds(row.characterCategoryIdsJson), kSpecialClass) > 0) {
                special.insert(row.serverId);
            }
        }
    }
    for (const auto id :
         findRows<UserCharacterDictionary>().all(&UserCharacterDictionary::characterId)) {
        const auto character = static_cast<int>(id);
        if (kind == ANY || special.contains(character)) {
            m_characters.insert(character);
        }
    }
}

bool ObtainedCharacters::contains(int characterId) const {
    // A character can be a member of two lineages, of which only one is called his.
    EvolutionaryLineageTable& table = EvolutionaryLineageTable::getInstance();
    // One relative is enough: if 10 and 11 share a lineage and only 11 was obtained, 10 counts as
    // well.
    return std::ranges::any_of(table.getMembers(table.getEvolutionaryLineage(characterId)),
                               [this](int member) { return m_characters.contains(member); });
}

// ---- the book -----------------------------------------------------------------------------------

int CharacterCollection::countObtained() const {
    // Goes through characterIds instead of taking the size of the obtained set. An id listed twice
    // counts twice, so the count can still reach the length that isComplete() compares with. A
    // collection without characters is complete, with 0 of 0.
    return static_cast<int>(
        std::ranges::count_if(characterIds, [this](int id) { return obtained.contains(id); }));
}

void CollectionBook::fetchMore(RZHttpAgent& agent, AsyncCallback done) {
    // The last priority changes only when a reply is read. A second call before that would ask for
    // the same page again, so callers have to wait for the first to end.
    const std::string from =
        m_collections.empty() ? "" : "?last_priority=" + std::to_string(m_lastPriority);
    // The reply handler holds a pointer to this book, which has to live until the call is over.
    callServer(
        agent, {.path = "/collections" + from}, [this](yajl_val reply) { read(reply); },
        std::move(done));
}

void CollectionBook::read(yajl_val reply) {
    const ServerObject root(reply);
    // Queries the database, so it is built once for the page and not for each collection. What it
    // finds is stored in the collections and stays as it was at this moment.
    const ObtainedCharacters obtained;
    // Only an empty page sets this, so it takes one more request after the last page that had
    // collections.
    m_isWhole = root.items("collections").empty();
    for (const yajl_val item : root.items("collections")) {
        const ServerObject json(item);
        CharacterCollection& collection = m_collections.emplace_back();
        collection.id = static_cast<int>(json.integer("id"));
        collection.priority = static_cast<int>(json.integer("priority"));
        collection.hasEffect = json.flag("effect");
        collection.copyrightFile = json.text("copyright_file_name");
        for (const int64_t id : readIds(json.member("character_ids"))) {
            const auto character = static_cast<int>(id);
            collection.characterIds.push_back(character);
            if (obtained.contains(character)) {
                collection.obtained.insert(character);
            }
        }
        // The first collection sets the value, because the initial 0 would win against any
        // positive priority. Priorities of 9, 7 and 8 leave 7.
        m_lastPriority = m_collections.size() == 1 ? collection.priority
                                                   : std::min(m_lastPriority, collection.priority);
    }
}

// ---- rewards ------------------------------------------------------------------------------------

namespace {

CollectionReward readReward(yajl_val json) {
    static const std::map<std::string, CollectionReward::Type> types{
        {"CollectionReward::Trademark::Str", CollectionReward::STR},
        {"CollectionReward::Trademark::Qck", CollectionReward::QCK},
        {"CollectionReward::Trademark::Dex", CollectionReward::DEX},
        {"CollectionReward::Trademark::Psy", CollectionReward::PSY},
        {"CollectionReward::Trademark::Int", CollectionReward::INT},
        {"CollectionReward::Trademark::None", CollectionReward::OTHERS},
        {"CollectionReward::Level", CollectionReward::LEVEL},
    };
    const ServerObject own(json);
    // The counts are the player's and lie in the outer object; type, requirement and jewels belong
    // to the reward inside it.
    const ServerObject reward = own.object("collection_reward");
    const auto type = types.find(reward.text("type"));
    // A type that isn't in the table becomes NONE, and the reward is still listed with its counts.
    return {.type = type == types.end() ? CollectionReward::NONE : type->second,
            .held = static_cast<int>(own.integer("character_count")),
            .taken = static_cast<int>(own.integer("recieved_count")),
            .open = static_cast<int>(own.integer("remaining_count")),
            .required = static_cast<int>(reward.integer("required_character_count")),
            .jewels = static_cast<int>(reward.integer("quantity"))};
}

}  // namespace

void CollectionRewards::fetch(
    RZHttpAgent& agent,
    std::function<void(RZHttpAgent&, ASYNC_RESULT, std::vector<CollectionReward>)> done) {
    // Both lambdas share this list: the first fills it from the reply, the second moves it on to
    // the caller. If no reply was read, the caller gets an empty list with the result.
    const auto rewards = std::make_shared<std::vector<CollectionReward>>();
    callServer(
        agent, {.path = "/user_collection_rewards"},
        [rewards](yajl_val reply) {
            for (const yajl_val item : ServerObject(reply).items("user_collection_rewards")) {
                rewards->push_back(readReward(item));
            }
        },
        [rewards, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            done(same, result, std::move(*rewards));
        });
}

// The number of the type is sent as the reward's id, from STR as 1 to LEVEL as 7. Reordering the
// enum would therefore ask for other rewards.
void CollectionRewards::take(CollectionReward::Type type, RZHttpAgent& agent, AsyncCallback done) {
    callServerForGifts(
        agent,
        {.path = "/user_collection_rewards/receive",
         .body = jsonObject({{"collection_reward_id", static_cast<int>(type)}}),
         .isOnce = true},
        [](const JsonTree& reply) {
            // Credits what the reply says was given, not the open jewels worked out from an
            // earlier fetch.
            creditBonusResults(ServerObject(reply).member("bonus_results"));
            return ASYNC_RESULT_SUCCESS;
        },
        std::move(done));
}
