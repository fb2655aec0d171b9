/*
 * Turns what the board has given into reward popups. A gift is first written as the JSON that a
 * server reply would hold, so the reward code made for replies can show it. Gifts of a spot come
 * one after the other, without the silent kinds; gifts of goals share one popup with the highest
 * goal reached. The full list goes to BoardRecord before the popups are asked for.
 */
#include "scenes/boardgame/BoardGifts.h"

#include <algorithm>
#include <functional>

#include "data/boardgame/BoardCards.h"
#include "data/boardgame/BoardRecord.h"
#include "db/models/master/boardgame/MstMapGamePointModel.h"
#include "engine/Sprite.h"
#include "framework/json/JsonText.h"
#include "scenes/boardgame/BoardCardPopup.h"
#include "text/mapgame_map_scene.h"
#include "text/mapgame_treasurecard.h"
#include "ui/reward/EventRewards.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/UtilityForLayout.h"

namespace {

bool isCharacter(QuestResult::REWARD_KIND kind) {
    using namespace QuestResult;
    return kind == REWARD_CHARACTER || kind == REWARD_CHARACTERS || kind == REWARD_CHARACTER_SET ||
           kind == REWARD_CHARACTERS_SET;
}

// The gift as a reply of the server would tell of it.
QuestResult::Bonus bonusOf(const BoardReward& gift) {
    using namespace QuestResult;
    const char* const id = isCharacter(gift.kind)     ? "character_id"
                           : gift.kind == REWARD_SHIP ? "ship_id"
                                                      : "content_id";
    // In the middle of a voyage the popup leads to no character's page.
    const uint64_t page = BoardRecord::getInstance().isOnBoard() ? 0 : gift.userCharacterId;
    const std::string one = rizud::alt_json::jsonObject({{"quantity", gift.quantity},
                                                         {id, gift.contentId},
                                                         {"id", page},
                                                         {"new_character", gift.isNew},
                                                         {"content_type", gift.type},
                                                         {"display_image", gift.image}});
    // These kinds are read as a list with an entry for each character: a count of 3 repeats the
    // same object three times in an array. Other kinds are a single object.
    const bool areSeveral = gift.kind == REWARD_CHARACTERS || gift.kind == REWARD_CHARACTERS_SET;
    // A count of 0 or less is taken as 1. This also keeps a negative count from becoming a huge
    // size in the cast.
    const auto count = static_cast<size_t>(std::max(gift.count, 1));
    const JsonTree json(areSeveral ? rizud::alt_json::jsonArray(std::vector(count, one)) : one);
    // The id is the source of the gift, not its content. showOfGoals reads it back as the id of
    // the goal, and showOfSpot as the card when the gift is a treasure card.
    return {.reply = json, .json = json, .kind = gift.kind, .id = gift.source};
}

GiftsLayer::Gifts bonusesOf(const std::vector<BoardReward>& gifts) {
    GiftsLayer::Gifts bonuses;
    std::ranges::transform(gifts, std::back_inserter(bonuses), bonusOf);
    return bonuses;
}

// Gifts that the player gets without a popup.
bool isSilent(const BoardReward& gift) {
    using namespace QuestResult;
    constexpr REWARD_KIND kSilent[] = {REWARD_SHIP, REWARD_CHARACTER_SET, REWARD_CHARACTERS_SET,
                                       REWARD_GACHA_TICKET, REWARD_EVENT_OPEN_POINT};
    return std::ranges::find(kSilent, gift.kind) != std::end(kSilent);
}

// Heights follow from the pictures, so another window or card moves the rest along. If the window
// were 200 high and the card 100, the card would stand at 292 - 100 + 16 + 50 = 258, which leaves
// 16 below it, the first line at 316 and the button at 362.
RewardPopupContent cardContent(int64_t card) {
    constexpr const char* kWindow = "mapgame_card_get_window.png";
    constexpr float kMiddle = 292;
    constexpr float kEdge = 16;
    // One card is asked for, and front() needs the answer to hold it.
    const CardNumbers numbers =
        BoardCards::read({card}, BoardRecord::getInstance().play().boosts).front();
    const float half =
        UtilityForLayout::safeCreateForCCSprite(kWindow)->getContentSize().height / 2;
    const float halfCard = BoardCardPopup::createCard(numbers)->getContentSize().height / 2;
    const std::string text = rzresource::mapgame_treasurecard::GET_TREASURE_CARD_STR;
    // Splits the text at its first line feed. Without one, find gives npos, which becomes the
    // size: the first line is then the whole text and the second is empty. The min around feed + 1
    // below keeps substr from starting past the end, which would throw.
    const size_t feed = std::min(text.find('\n'), text.size());
    return {.titleAnimation = "mapgame_card_get_title.ssd",
            .titleLight = "mapgame_card_get_title_light.ssd",
            .frame = kWindow,
            .heights = {.frame = kMiddle,
                        .plate = kMiddle - half + kEdge + halfCard,
                        .firstLine = kMiddle + half - 76,
                        .button = kMiddle + half - 30},
            .banner = "",
            .plate = "",
            .picture = [numbers] { return BoardCardPopup::createCard(numbers); },
            .lines = {text.substr(0, feed), text.substr(std::min(feed + 1, text.size()))}};
}

}  // namespace

void BoardGifts::showOfSpot(RZNormalScene& screen, const std::vector<BoardReward>& gifts,
                            const std::function<void()>& done) {
    // Makes the content of one popup. A treasure card has a window of its own; other gifts take
    // the usual reward content, with the title of the spot and its description ahead of their own
    // lines.
    const auto look = [](const QuestResult::Bonus& gift) {
        if (gift.kind == QuestResult::REWARD_TREASURE_CARD) {
            return cardContent(gift.id);
        }
        RewardPopupContent content = RewardPopupContent::of(Reward(gift));
        content.banner.clear();
        content.titleAnimation = "reward_logo_tresure_spot_anim.ssd";
        content.lines.insert(content.lines.begin(),
                             rzresource::mapgame_map_scene::TRESURE_SPOT_DESCRIPTION);
        return content;
    };
    // Silent gifts are left out of the popups alone. handOver still gets the full list, or they
    // would be missing from what the player is given.
    std::vector<BoardReward> told;
    std::ranges::remove_copy_if(gifts, std::back_inserter(told), isSilent);
    BoardRecord::getInstance().handOver(gifts);
    GiftsLayer::showAs(screen, bonusesOf(told), look, done);
}

void BoardGifts::showOfGoals(RZNormalScene& screen, const std::vector<BoardReward>& gifts,
                             const std::function<void()>& done) {
    // No popup opens here that could call "done" later, so the caller is told at once.
    if (gifts.empty()) {
        done();
        return;
    }
    const GiftsLayer::Gifts bonuses = bonusesOf(gifts);
    EventRewards::Rewards contents;
    std::vector<int64_t> goals;
    for (const QuestResult::Bonus& gift : bonuses) {
        contents.push_back(EventRewards::contentOf(gift));
        // An image that the reward names itself goes before the one from contentOf, which stays if
        // there is none.
        if (std::string image = Reward(gift).image; !image.empty()) {
            contents.back().image = std::move(image);
        }
        goals.push_back(gift.id);
    }
    // The highest target among the goals found; it stays 0 if none of them is in the table.
    int64_t points = 0;
    for (const auto& goal :
         findRows<MstMapGamePointModel>(MstMapGamePointModel::ServerId.in(goals)).all()) {
        points = std::max<int64_t>(points, goal.targetPoint);
    }
    // Looks for two neighbours that differ: 7, 7, 7 are gifts of one goal, 7, 7, 8 of several.
    const bool areOfSeveral = std::ranges::adjacent_find(goals, std::not_equal_to()) != goals.end();
    BoardRecord::getInstance().handOver(gifts);
    GiftsLayer::showTogether(screen, bonuses,
                             EventRewards::treasures(points, areOfSeveral, contents), done);
}
