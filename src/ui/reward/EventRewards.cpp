/*
 * Composes the popups that tell what an event gave. Each of them hands a title animation, a Sheet
 * and a function that fills a RewardList to listPopup(), which wraps them so that the list is made
 * only when the popup asks for its picture. The functions keep copies of their input for that
 * reason. The list grows from its lowest line upwards, so the calls in them read from the bottom
 * of the popup to its top. contentOf() stands apart and turns a gift from the server into the
 * content that such lists show.
 */
#include "ui/reward/EventRewards.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/json/ServerObject.h"
#include "text/great_feast_ranking_reward.h"
#include "text/mapgame_ranking.h"
#include "text/trail_map.h"
#include "text/voyage.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/mapgame_ranking.h"
#include "ui/layout/trail_map.h"
#include "ui/layout/world_map_voyage.h"
#include "ui/reward/RewardList.h"
#include "ui/reward/RewardPopupHelper.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/MapGameBadge.h"

using engine::Node;
using engine::Point;
using engine::Sprite;

namespace {

struct Sheet {
    float width;
    RewardList::Look look = {};
};
constexpr Sheet kVoyage{248, {.icon = 43, .column = 49, .row = 57, .count = RewardCount::Digits}};
constexpr Sheet kBoardGame{240};

// A popup with only the title and the list.
RewardPopupContent listPopup(const std::string& title, const Sheet& sheet,
                             const std::function<void(RewardList&)>& fill) {
    // Runs after listPopup() has returned, so sheet and fill are captured by value. Each call
    // makes a new list.
    const auto createList = [sheet, fill] {
        RewardList list(sheet.width, sheet.look);
        fill(list);
        return list.build(RewardPopupHelper::TOUCH_PRIORITY - 2);
    };
    return {.titleAnimation = title, .banner = "", .plate = "", .picture = createList};
}

// right is the x of the number's right edge inside the box, so longer numbers grow to the left.
// With right 128 both 5/30 and 15/30 end at 128.
Sprite* createBox(const std::string& file, const std::string& number, int font, float right) {
    Sprite* box = UtilityForLayout::safeCreateForCCSprite(file);
    RZLabelAtlas* label = RZLabelAtlas::create(number, font);
    label->setAnchorPoint({1, 0.5f});
    label->setPosition({right, box->getContentSize().height / 2});
    box->addChild(label);
    return box;
}

RZSlideText* addCentred(Sprite* plate, const std::string& text, const rzlayout::Layout& layout) {
    RZSlideText* label = RZSlideText::create(text, layout);
    label->setAnchorPoint({0.5f, 0.5f});
    label->setPosition(UtilityForKorvel::getNodeCenter(plate->getContentSize()));
    label->startInnerScheduler();
    plate->addChild(label);
    return label;
}

// The best places have plates of their own.
Sprite* createRankPlate(const EventRewards::League& result) {
    using namespace rzresource::mapgame_ranking;
    constexpr int kBest = 4;
    // The rank must be 1 or more, which league() checks, as it goes into the file name: 3 gives
    // mapbattle_popup_score_bg_03.png with only the rate written on it. Rank 5 gets the common
    // plate, with rank and rate in one text.
    const bool isBest = result.rank <= kBest;
    Sprite* plate = isBest
                        ? createBox(formatText("mapbattle_popup_score_bg_%02d.png", result.rank),
                                    result.rate, RZLabelAtlas::FONT_TYPE_NUMBER_20, 160)
                        : UtilityForLayout::safeCreateForCCSprite("mapbattle_popup_score_bg.png");
    const Point middle = UtilityForKorvel::getNodeCenter(plate->getContentSize());
    float left = 78;
    if (!isBest) {
        const RZSlideText* text = addCentred(
            plate, formatText(RANKING_REWARD_RANK_AND_RATE_FORMAT.get(), result.rank, result.rate),
            rzlayout::mapgame_ranking::RANKING_REWARD_RECIEVE_RANK);
        // The badge's distance from the middle follows the text, so that they don't overlap: a
        // text 100 wide gives 50 + 17.5 = 67.5. The best plates use the fixed 78.
        left = text->getDisplaySentenceWidth() / 2 + 17.5f;
    }
    if (Node* badge = createMapGameBadge(result.league, result.rank, 1)) {
        badge->setAnchorPoint({0.5f, 0.5f});
        badge->setPosition(middle - Point{left, 0});
        plate->addChild(badge);
    }
    return plate;
}

// Nothing when the event isn't known.
void addPeriod(RewardList& list, int64_t startAt, int64_t finishAt) {
    using namespace rzresource::mapgame_ranking;
    using namespace rzlayout::mapgame_ranking;
    if (startAt <= 0 || finishAt <= 0) {
        return;
    }
    const auto date = [](int64_t time) {
        return UtilityForDateTime::dateStr(time,
                                           RANKING_REWARD_RECIEVE_POPUP_RANKING_NAME_DATE_FORMAT);
    };
    list.addText(RANKING_REWARD_RECIEVE_POPUP_RANKING_NAME2, RANKING_REWARD_RECIEVE_RANKING_NAME2,
                 16);
    list.addText(formatText(RANKING_REWARD_RECIEVE_POPUP_RANKING_NAME_FORMAT.get(), date(startAt),
                            date(finishAt)),
                 RANKING_REWARD_RECIEVE_RANKING_NAME, 6);
}

}  // namespace

RewardContent EventRewards::contentOf(const QuestResult::Bonus& gift) {
    using namespace QuestResult;
    const Reward reward(gift);
    const auto quantity = static_cast<int>(reward.quantity);
    // All four character kinds are shown alike. A jewel needs no id and gets 0; a ship is given by
    // a picture instead of a type, and its quantity isn't passed on.
    switch (reward.kind) {
    case REWARD_CHARACTER:
    case REWARD_CHARACTERS:
    case REWARD_CHARACTER_SET:
    case REWARD_CHARACTERS_SET: return {"Character", reward.id, quantity};
    case REWARD_JEWEL: return {"Jewel", 0, quantity};
    case REWARD_SHIP:
        // The id is filled up to four digits: 12 gives ship_0012_c.png.
        return {.id = reward.id,
                .image = formatText("ship_%04d_c.png", static_cast<int>(reward.id))};
    // Other kinds keep the type name that the server wrote into the gift's JSON.
    default: return {ServerObject(gift.json).text("content_type"), reward.id, quantity};
    }
}

RewardPopupContent EventRewards::voyagePoints(int points, int mostPoints, const Rewards& rewards) {
    // From the top this reads as the box with the points, such as 3/10, the title picture and the
    // icons.
    return listPopup("grandvoyage_pop_totalreward_clear.ssd", kVoyage, [=](RewardList& list) {
        list.addIcons(rewards);
        list.addPicture("grandvoyage_title_result_02.png");
        list.add(createBox("grandvoyage_box_wheel_total.png",
                           formatText("%d/%d", points, mostPoints),
                           RZLabelAtlas::FONT_TYPE_NUMBER_16, 128));
    });
}

RewardPopupContent EventRewards::trailBoss(int level, const Rewards& rewards) {
    return listPopup("trail_reward_get.ssd", kBoardGame, [=](RewardList& list) {
        list.addIcons(rewards);
        list.addText(rzresource::trail_map::GET_CLEAR_REWARD_TEXT,
                     rzlayout::trail_map::RANKING_REWARD_RECIEVE_CONGRATS, 8);
        // A level of 0 or less drops the plate and its label together, and only the text and icons
        // remain.
        if (level > 0) {
            list.add(createBox("trail_popup_score_bg.png", std::to_string(level),
                               RZLabelAtlas::FONT_TYPE_NUMBER_23_ORANGE_BIG, 96));
            list.addPicture("trail_label_defeat_lv.png");
        }
    });
}

// The missions come as functions because their nodes are needed only when the list is built, and
// each building needs new ones.
RewardPopupContent EventRewards::voyageMissions(const std::vector<std::function<Node*()>>& missions,
                                                const Rewards& rewards) {
    return listPopup("grandvoyage_pop_mission_clear.ssd", kVoyage, [=](RewardList& list) {
        // First in the list, so the warning stands at the very bottom; it is 228 wide, 20 less
        // than the list.
        list.add(RZTextArea::createTextAreaAutoResizeHeight(
            rzresource::voyage::REWARD_POPUP_WARNING, kVoyage.width - 20,
            {.pattern = RZTextArea::FONT_PATTERN_9, .color = RZTextArea::FONT_COLOR_RED}));
        list.addIcons(rewards);
        list.addPicture("grandvoyage_title_result_02.png");
        for (const auto& create : missions) {
            // A function may give null, and that mission gets no line. The first mission stands
            // lowest.
            if (Node* mission = create()) {
                list.add(mission, 0);
            }
        }
        list.addPicture("grandvoyage_title_result_01.png");
        list.add(createBox(
            "grandvoyage_base_get_wheel_result.png", std::to_string(missions.size()),
            RZLabelAtlas::FONT_TYPE_NUMBER_20,
            rzlayout::world_map_voyage::VOYAGE_QUEST_MISSION_REWARD_POPUP_POINT_POS.getPoint().x));
    });
}

RewardPopupContent EventRewards::treasures(int64_t points, bool areOfSeveral,
                                           const Rewards& rewards) {
    using namespace rzresource::mapgame_ranking;
    using namespace rzlayout::mapgame_ranking;
    return listPopup(
        "league_ranking_reward_get_treasure_anim.ssd", kBoardGame, [=](RewardList& list) {
            list.addIcons(rewards);
            // Added right after the icons, so the caution stands directly above them.
            if (areOfSeveral) {
                list.addText(INDIVIDUAL_REWARD_RECIEVE_POPUP_CAUTION,
                             INDIVIDUAL_REWARD_RECIEVE_CAUTION);
            }
            list.addText(INDIVIDUAL_REWARD_RECIEVE_POPUP_CONGRATS1,
                         RANKING_REWARD_RECIEVE_CONGRATS2);
            Sprite* plate = UtilityForLayout::safeCreateForCCSprite("mapbattle_popup_score_bg.png");
            addCentred(plate, formatText(INDIVIDUAL_REWARD_RECIEVE_POPUP_ACHIEVE.get(), points),
                       RANKING_REWARD_RECIEVE_RANK);
            list.add(plate);
            list.addPicture("mapbattle_popup_category_00.png");
        });
}

RewardPopupContent EventRewards::league(const League& result) {
    using namespace rzresource::mapgame_ranking;
    using namespace rzlayout::mapgame_ranking;
    // The capture copies the whole result although it is a reference, which matters as callers may
    // pass a temporary that is gone when the list is filled.
    return listPopup("league_ranking_reward_get_anim.ssd", kBoardGame, [=](RewardList& list) {
        // Each group adds its icons before its heading, so the heading stands above them; a group
        // without rewards shows neither. The gifts for the rate stand below those for the rank.
        if (!result.forRate.empty()) {
            list.addIcons(result.forRate);
            list.addPicture("mapbattle_popup_score_bg_reward_02.png");
        }
        if (!result.forRank.empty()) {
            list.addIcons(result.forRank);
            list.addPicture("mapbattle_popup_score_bg_reward_01.png");
        }
        list.addText(RANKING_REWARD_RECIEVE_POPUP_CONGRATS2, RANKING_REWARD_RECIEVE_CONGRATS2, 16);
        list.addText(RANKING_REWARD_RECIEVE_POPUP_CONGRATS1, RANKING_REWARD_RECIEVE_CONGRATS1);
        if (result.rank >= 1) {
            list.add(createRankPlate(result));
        }
        // League 3 gives mapbattle_popup_category_03.png; 0 or less gives no picture.
        if (result.league >= 1) {
            list.addPicture(formatText("mapbattle_popup_category_%02d.png", result.league));
        }
        addPeriod(list, result.startAt, result.finishAt);
    });
}

RewardPopupContent EventRewards::festival(const Festival& result) {
    using namespace rzresource::great_feast_ranking_reward;
    using namespace rzlayout::mapgame_ranking;
    return listPopup("outage_reward_get.ssd", kBoardGame, [=](RewardList& list) {
        constexpr int kBest = 4;
        list.addIcons(result.rewards);
        list.addText(RANKING_REWARD_RECIEVE_POPUP_CONGRATS2, RANKING_REWARD_RECIEVE_CONGRATS2, 16);
        list.addText(RANKING_REWARD_RECIEVE_POPUP_CONGRATS1, RANKING_REWARD_RECIEVE_CONGRATS1);
        if (result.rank >= 1) {
            // Ranks 1 to 4 have a plate of their own with nothing written on it, such as
            // vinclabattle_popup_user_score_bg_02.png for rank 2; from 5 on the common plate gets
            // the rank as text.
            const bool isBest = result.rank <= kBest;
            Sprite* plate = UtilityForLayout::safeCreateForCCSprite(
                isBest ? formatText("vinclabattle_popup_user_score_bg_%02d.png", result.rank)
                       : std::string("vinclabattle_popup_user_score_bg_common.png"));
            if (!isBest) {
                addCentred(plate, formatText(RANK_FORMAT.get(), result.rank),
                           RANKING_REWARD_RECIEVE_RANK);
            }
            list.add(plate);
        }
        // Season 0 stands for an unknown one and shows no logo; the number isn't padded, so 5
        // gives fight_together_logo_season_5.png.
        if (result.season >= 1) {
            list.addPicture(formatText("fight_together_logo_season_%d.png", result.season));
        }
        addPeriod(list, result.startAt, result.finishAt);
    });
}
