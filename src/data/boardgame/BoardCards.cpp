#include "data/boardgame/BoardCards.h"

#include <algorithm>

#include "data/boardgame/BoardAreas.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "db/models/master/boardgame/MstMapGameCardBoostModel.h"
#include "db/models/master/boardgame/MstMapGameCardModel.h"
#include "db/models/user/UserMapGameModel.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"

using rizud::alt_json::ValueMediator;

namespace {

constexpr struct {
    const char* name;
    CardType type;
    const char* number;  // where its effect has it
} kTypes[] = {
    {"MapGameCard::Roulette", CardType::Roulette, "roulette"},
    {"MapGameCard::Boss", CardType::Boss, "count"},
    {"MapGameCard::NavigationLevel", CardType::NavigationLevel, "level"},
    {"MapGameCard::TreasurePoint", CardType::TreasurePoint, "node_count"},
};

void add(CardNumbers& card, const char* number, const std::string& effect) {
    const JsonTree tree(effect);
    const ServerObject json(tree);
    card.rate += ValueMediator::asDouble(json.member("rate"), 0);
    card.multiple += ValueMediator::asDouble(json.member("multiple"), 0);
    card.number += static_cast<int>(json.integer(number));
    card.points += static_cast<int>(json.integer("point"));
}

}  // namespace

std::vector<CardNumbers> BoardCards::read(const std::vector<int64_t>& cards,
                                          const std::vector<int64_t>& boosts) {
    std::vector<CardNumbers> hand;
    for (const int64_t id : cards) {
        CardNumbers& card = hand.emplace_back();
        card.id = id;
        const auto row = MstMapGameCardModel::getMapGameCardModel(id);
        if (!row) {
            continue;
        }
        card.name = row->name;
        card.description = row->description;
        card.picture = row->cardImageFileName;
        card.descriptionPicture = row->cardDescriptionImageFileName;
        for (const auto& type : kTypes) {
            if (row->cardType.value() == type.name) {
                card.type = type.type;
                add(card, type.number, row->effectsJson);
                for (const auto& boost : MstMapGameCardBoostModel::getMapGameCardBoosts(
                         MapGameEventDataManager::getInstance().getEventId(), boosts, type.name)) {
                    add(card, type.number, boost.effectDiffJson);
                }
            }
        }
    }
    return hand;
}

bool BoardCards::isUsable(const CardNumbers& card, const BoardPlay& play) {
    if (card.type != CardType::Boss) {
        return card.type != CardType::Unknown;
    }
    const auto area = BoardAreas::find(play.mapGameId);
    return area && std::ssize(UserMapGameModel::getSelf().getKnockoutBossOnTheWayIds()) <
                       area->countBossesOnTheWay();
}
