/*
 * Reads and changes which characters stand on the home screen. The places come from JSON in the
 * player's record; a save sends new ones, and the reply updates that record and then the character
 * box. Gifts from the reply gather in a store that is emptied with the account's caches or by
 * takeHomeBonuses.
 */
#include "data/character/HomeCharacters.h"

#include "data/character/CharacterBox.h"
#include "data/deck/DeckCharacters.h"
#include "data/errand/GiftCall.h"
#include "data/errand/Gifts.h"
#include "data/user/HeldBack.h"
#include "data/user/UserDataManager.h"
#include "db/models/AccountCache.h"
#include "db/models/user/UserModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using rizud::alt_json::jsonArray;
using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;

namespace {

class Bonuses final : private AccountCache {
public:
    std::vector<QuestResult::Bonus> list;
    HeldBack unseen;

private:
    void empty() override {
        list.clear();
        unseen.letGo();
    }
};

Bonuses& bonuses() {
    // Made with new and not destroyed, so it still exists while other static objects are torn down
    // at exit.
    static auto& all = *new Bonuses();
    return all;
}

}  // namespace

HomePlaces getHomePlaces() {
    const JsonTree tree(UserModel::getSelf().userCharactersJson);
    HomePlaces places{};
    for (const yajl_val entry : ServerObject(tree).items("user_characters")) {
        const ServerObject place(entry);
        const int64_t position = place.integer("position");
        // Positions count from 1, so 1 to 5 fit and others are ignored. Places without an entry
        // stay 0.
        if (position >= 1 && position <= std::ssize(places)) {
            places[position - 1] = place.id("user_character_id");
        }
    }
    return places;
}

std::set<uint64_t> getHomeCharacterIds() {
    const HomePlaces places = getHomePlaces();
    std::set<uint64_t> ids(places.begin(), places.end());
    ids.erase(0);
    return ids;
}

void saveHomePlaces(RZHttpAgent& agent, const HomePlaces& places, AsyncCallback done) {
    std::vector<std::string> entries;
    for (size_t i = 0; i < places.size(); ++i) {
        // Who was given away since the login stands there in the phone's record only.
        if (places[i] != 0 && !DeckCharacters::isGone(places[i])) {
            // Empty places are left out and the others keep their numbers: places[2] goes out as
            // position 3.
            entries.push_back(jsonObject({{"position", i + 1}, {"user_character_id", places[i]}}));
        }
    }
    const auto read = [](const JsonTree& reply) {
        // Has to be read before the reply overwrites the record, or those who left would be
        // unknown.
        const std::set<uint64_t> before = getHomeCharacterIds();
        UserDataManager::getInstance().saveUserMypageCharacters(reply);
        for (QuestResult::Bonus& gift : takeGifts(reply)) {
            if (gift.kind == QuestResult::REWARD_JEWEL) {
                // Must come before the move below, which takes the gift's JSON away. A missing
                // quantity counts as 1.
                bonuses().unseen.hold({.jewels = ServerObject(gift.json).integer("quantity", 1)});
            }
            bonuses().list.push_back(std::move(gift));
        }

        // The records of characters hold whether they stand on the home screen.
        std::set<uint64_t> changed = getHomeCharacterIds();
        // Both those who came and those who left need an update: from 3 and 5 to 5 and 7, that is
        // 3, 5 and 7.
        changed.insert(before.begin(), before.end());
        CharacterBox::update({changed.begin(), changed.end()});
        return ASYNC_RESULT_SUCCESS;
    };
    callServerForGifts(
        agent,
        {.path = "/user_mypage_characters/update",
         .body = jsonObject({JsonMember::json("user_characters", jsonArray(entries))}),
         .offersRetry = true},
        read, std::move(done));
}

const std::vector<QuestResult::Bonus>& getHomeBonuses() {
    return bonuses().list;
}

std::vector<QuestResult::Bonus> takeHomeBonuses() {
    bonuses().unseen.letGo();
    // Leaves an empty list behind, so each gift is handed out once.
    return std::exchange(bonuses().list, {});
}
