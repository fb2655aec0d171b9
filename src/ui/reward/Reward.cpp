/*
 * Reads one gift of a server's reply into the fields that popups and the header need. Which JSON
 * fields count depends on the kind, and the quantity is settled first, since some kinds then
 * replace it.
 */
#include "ui/reward/Reward.h"

#include <algorithm>

#include "db/models/MissingText.h"
#include "db/models/master/home/MstErrandModel.h"
#include "framework/json/ServerObject.h"

using namespace QuestResult;

// Without a quantity in the reply, a gift of these kinds counts as one, any other as none.
static bool isCountedByOne(REWARD_KIND kind) {
    constexpr REWARD_KIND kKinds[] = {
        REWARD_JEWEL,          REWARD_MONEY,           REWARD_QUEST_KEY,    REWARD_FRIEND_POINT,
        REWARD_EXCHANGE_POINT, REWARD_TREASURE_TICKET, REWARD_ARENA_TICKET, REWARD_EVENT_OPEN_POINT,
        REWARD_RAID_PROOF};
    return std::ranges::find(kKinds, kind) != std::end(kKinds);
}

Reward::Reward(const Bonus& bonus) : kind(bonus.kind) {
    // Several characters are all alike.
    const auto characters = arrayItems(bonus.json);
    const bool areSeveral = kind == REWARD_CHARACTERS || kind == REWARD_CHARACTERS_SET;
    // The first character stands for all, and their number is the quantity: a list of three gives
    // 3 and the id of the first. An empty list counts as 1 and is read from the gift itself.
    const ServerObject gift(areSeveral && !characters.empty() ? characters.front() : bonus.json);
    quantity = areSeveral ? std::max<int64_t>(std::ssize(characters), 1)
                          : gift.integer("quantity", isCountedByOne(kind) ? 1 : 0);
    image = gift.text("display_image");
    switch (kind) {
    case REWARD_CHARACTER:
    // These kinds would otherwise have 0 for a missing quantity. Several characters enter below
    // and keep their number.
    case REWARD_CHARACTER_SET: quantity = 1; [[fallthrough]];
    case REWARD_CHARACTERS:
    case REWARD_CHARACTERS_SET:
        id = gift.integer("character_id");
        userCharacterId = gift.id("id");
        isNew = gift.flag("new_character");
        break;
    case REWARD_SHIP:
        quantity = 1;
        id = gift.integer("ship_id");
        break;
    case REWARD_ADMIN_GIFT:
        // Without a row for the errand the name stays empty; the id stays 0 in either case.
        if (const auto errand = MstErrandModel::getErrand(gift.integer("errand_id"))) {
            name = textOrNothing(errand->thumbnailTitle);
        }
        break;
    default: id = gift.integer("content_id"); break;
    }
}

HeldBack::Figures Reward::getFigures() const {
    return {.coins = kind == REWARD_MONEY ? quantity : 0,
            .jewels = kind == REWARD_JEWEL ? quantity : 0};
}
