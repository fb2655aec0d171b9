#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "data/errand/BonusParser.h"
#include "data/user/Goods.h"
#include "framework/core/TextFormat.h"
#include "scenes/questresult/FinishReply.h"
#include "ui/reward/Reward.h"

// Gifts that the result of an event's quest names by their rows in the master data.

// Notes money or jewels that the player's figures hold, but the header doesn't show yet.
inline void keepEventSum(::QuestResult::FinishReply& reply, ::QuestResult::REWARD_KIND kind,
                         int64_t quantity) {
    if (quantity > 0) {
        const JsonTree gift(formatText(R"({"quantity":%lld})", static_cast<long long>(quantity)));
        reply.eventGifts.push_back({.reply = gift, .json = gift, .kind = kind});
    }
}

// The money and jewels among gifts; the header shows them with the OK of the gifts' popup.
template <class Row>
std::vector<Reward> headerGiftsOf(const std::vector<Row>& rewards) {
    int64_t money = 0;
    int64_t jewels = 0;
    for (const Row& reward : rewards) {
        const std::string kind = Goods::kindOf(reward.contentType);
        money += kind == "Money" ? reward.quantity.value() : 0;
        jewels += kind == "Jewel" ? reward.quantity.value() : 0;
    }
    return {{::QuestResult::REWARD_MONEY, money}, {::QuestResult::REWARD_JEWEL, jewels}};
}

template <class Row>
void takeEventGifts(const std::vector<Row>& rewards, ::QuestResult::FinishReply& reply,
                    bool isFresh) {
    for (const Row& reward : rewards) {
        if (isFresh) {
            Goods::add(reward.contentType, reward.contentId, reward.quantity);
        }
    }
    for (const Reward& gift : headerGiftsOf(rewards)) {
        keepEventSum(reply, gift.kind, gift.quantity);
    }
}
