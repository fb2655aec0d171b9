/*
 * Turns card ids into cards with their numbers and finished texts. read() looks up the master row,
 * finds the type by its name, adds the card's own effect, remembers that state, and adds the
 * boosts of the current event on top. fillDescription() compares the two states to mark what the
 * boosts have raised. isUsable() then decides from the type and, for bosses, from the player's
 * progress.
 */
#include "data/boardgame/BoardCards.h"

#include <algorithm>
#include <cmath>

#include "data/boardgame/BoardAreas.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "db/models/master/boardgame/MstMapGameCardBoostModel.h"
#include "db/models/master/boardgame/MstMapGameCardModel.h"
#include "db/models/user/UserMapGameModel.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"

using rizud::alt_json::ValueMediator;

namespace {

// The name has to equal the row's card type exactly and also selects the boosts. A card that
// matches no entry stays Unknown: it gets no numbers, its text keeps the places unfilled, and
// isUsable() turns it down.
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

// Adds instead of assigning, because it runs once for the card's own effect and again for each
// boost, whose JSON holds a difference. A rate of 0.25 with a boost of 0.1 becomes 0.35.
void add(CardNumbers& card, const char* number, const std::string& effect) {
    const JsonTree tree(effect);
    const ServerObject json(tree);
    card.rate += ValueMediator::asDouble(json.member("rate"), 0);
    card.multiple += ValueMediator::asDouble(json.member("multiple"), 0);
    card.number += static_cast<int>(json.integer(number));
    card.points += static_cast<int>(json.integer("point"));
}

// The texts leave room for the numbers; one that a boost has raised stands out.
void fillDescription(CardNumbers& card, const CardNumbers& plain) {
    constexpr int kMostBosses = 4;
    const bool isForBosses = card.type == CardType::Boss;
    const auto fill = [&card](const char* place, double now, double before,
                              const std::string& text) {
        UtilityForKorvel::strReplace(card.description, place,
                                     now > before ? "<col=5>" + text + "<col=1>" : text);
    };
    // On boss cards the text shows 0 to 4, while the marking compares the full numbers: a count
    // raised from 4 to 5 still reads 4, but stands out.
    const auto fillNumber = [&](const char* place, int now, int before) {
        fill(place, now, before,
             std::to_string(isForBosses ? std::clamp(now, 0, kMostBosses) : now));
    };
    // Only the text is limited to whole percents from 0 to 100; the card's rate keeps its value.
    const auto percent = std::clamp(std::lround(card.rate * 100), 0L, 100L);
    fill("{rate}", card.rate, plain.rate, std::to_string(percent));
    fill("{multiple}", card.multiple, plain.multiple, formatText("%.2f", card.multiple));
    fillNumber("{point}", card.points, plain.points);
    // All three places stand for the same number, so a text may use whichever suits its type.
    for (const char* const place : {"{node_count}", "{count}", "{level}"}) {
        fillNumber(place, card.number, plain.number);
    }
}

}  // namespace

std::vector<CardNumbers> BoardCards::read(const std::vector<int64_t>& cards,
                                          const std::vector<int64_t>& boosts) {
    std::vector<CardNumbers> hand;
    for (const int64_t id : cards) {
        // The reference is good for this pass only, as the next emplace_back may move the cards.
        // The id is set before the lookup so that an unknown card still has it.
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
                // This copy belongs between the card's own effect and the boosts. Taken later it
                // would equal the card, and nothing would be marked.
                const CardNumbers plain = card;
                for (const auto& boost : MstMapGameCardBoostModel::getMapGameCardBoosts(
                         MapGameEventDataManager::getInstance().getEventId(), boosts, type.name)) {
                    add(card, type.number, boost.effectDiffJson);
                }
                fillDescription(card, plain);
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
    // With 3 bosses on the way, 2 beaten ones leave the card usable and 3 don't. An area that
    // isn't found makes it unusable.
    return area && std::ssize(UserMapGameModel::getSelf().getKnockoutBossOnTheWayIds()) <
                       area->countBossesOnTheWay();
}
