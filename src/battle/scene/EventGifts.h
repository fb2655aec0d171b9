#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "data/quest/BonusParser.h"
#include "framework/core/TextFormat.h"
#include "scenes/questresult/FinishReply.h"

// Gifts that the result of an event's quest names by their rows in the master data.

// Money and jewels come with the player's figures; what is told here isn't shown there yet.
inline void keepEventSum(::QuestResult::FinishReply& reply, ::QuestResult::REWARD_KIND kind, int quantity) {
    if (quantity > 0) {
        const JsonTree gift(formatText(R"({"quantity":%d})", quantity));
        reply.eventGifts.push_back({.reply = gift, .json = gift, .kind = kind});
    }
}

template <class Reward>
void takeEventGifts(const std::vector<Reward>& rewards, ::QuestResult::FinishReply& reply, bool isFresh) {
    int money = 0;
    int jewels = 0;
    for (const Reward& reward : rewards) {
        const std::string type = reward.contentType;
        money += type == "GiftItem::Money" ? reward.quantity.value() : 0;
        jewels += type == "Jewel" || type == "GiftItem::Jewel" ? reward.quantity.value() : 0;
        constexpr const char* kCredited[] = {"Item::LimitBreak",          "Item::Proficiency",
                                             "Item::LimitBreakExtension", "Item::EffectPencil",
                                             "Item::StaminaRecoverMeat",  "Item::PiratesTicket"};
        if (isFresh && std::ranges::find(kCredited, type) != std::end(kCredited)) {
            BonusParser::creditItem(type, reward.contentId, reward.quantity);
        }
    }
    keepEventSum(reply, ::QuestResult::REWARD_MONEY, money);
    keepEventSum(reply, ::QuestResult::REWARD_JEWEL, jewels);
}
