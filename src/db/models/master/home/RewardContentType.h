#pragma once

#include <algorithm>
#include <initializer_list>
#include <string_view>

#include "db/models/TextCode.h"

// What rewards consist of. The tables of rewards agree on the numbers of these kinds; what else one
// of them has comes after.
enum REWARD_CONTENT_TYPE {
    REWARD_CONTENT_NONE,
    REWARD_CONTENT_CHARACTER,
    REWARD_CONTENT_JEWEL,
    REWARD_CONTENT_EXCHANGE_POINT,
    REWARD_CONTENT_QUEST_KEY,
    REWARD_CONTENT_SHIP_ENHANCE,
    REWARD_CONTENT_FELLOWSHIP_POINT,
    REWARD_CONTENT_PROFICIENCY,
    REWARD_CONTENT_LIMIT_BREAK,
    REWARD_CONTENT_MONEY,
    REWARD_CONTENT_GACHA_TICKET,
    REWARD_CONTENT_LIMIT_BREAK_EXTENSION,
    REWARD_CONTENT_OTHERS,
};

// By the name in the master data, with the names of a table's other kinds.
inline int rewardContentType(std::string_view name,
                             std::initializer_list<std::string_view> others) {
    static constexpr const char* common[] = {
        "Character",
        "Jewel",
        "GiftItem::ExchangePoint",
        "Item::QuestKey",
        "Item::ShipEnhance",
        "GiftItem::FellowshipPoint",
        "Item::Proficiency",
        "Item::LimitBreak",
        "GiftItem::Money",
        "GiftItem::GachaTicket",
        "Item::LimitBreakExtension",
    };
    const auto type = codeOf(name, common, REWARD_CONTENT_CHARACTER, REWARD_CONTENT_NONE);
    const auto* const other = std::ranges::find(others, name);
    return type != REWARD_CONTENT_NONE || other == others.end()
               ? type
               : REWARD_CONTENT_OTHERS + static_cast<int>(other - others.begin());
}
