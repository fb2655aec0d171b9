/*
 * Shows a popup that lists the score bonuses of one festival, grouped by coefficient.
 * showFestivalBonuses has findBonuses read the boost rows and merge them into one Bonus for each
 * coefficient, and createList stacks a plate for each of them. The lists are built from the bottom
 * up, since y grows upwards from each node's lower left corner, and the heights follow from the
 * number of groups. Nothing is kept between calls.
 */
#include "scenes/ranking/FestivalBonuses.h"

#include <cstdlib>
#include <functional>
#include <map>

#include "data/character/CharacterGroups.h"
#include "db/master/MstGreatFeastRankingScoreBoost.h"
#include "db/models/Rows.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/great_feast_ranking.h"
#include "ui/layout/great_feast_ranking.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForLayout.h"

namespace text = rzresource::great_feast_ranking;
using engine::Node;
using engine::Point;
using engine::Size;

namespace {

constexpr float kWidth = 236;
constexpr float kLine = 20;

struct Bonus {
    std::string coefficient;
    std::vector<std::string> groups;
};

// The largest first.
std::vector<Bonus> findBonuses(int64_t festivalId) {
    using Row = masterdb8::MstGreatFeastRankingScoreBoost;
    // Keyed by the parsed number, not the text, so "1.5" and "1.50" would share one entry, which
    // shows the text of the row read last. Text that strtod can't parse counts as 0.
    std::map<double, Bonus, std::greater<>> sorted;
    for (const Row& row : findRows<Row>(Row::GreatFeastId == festivalId).orderBy(Row::Id).all()) {
        // A row whose group isn't found is left out before the map is touched, so no bonus comes
        // up without groups.
        if (const auto* group = CharacterGroups::find(row.characterGroupId)) {
            Bonus& bonus = sorted[std::strtod(row.coefficient.value().c_str(), nullptr)];
            bonus.coefficient = row.coefficient;
            bonus.groups.push_back(group->name);
        }
    }
    std::vector<Bonus> bonuses;
    for (auto& [factor, bonus] : sorted) {
        bonuses.push_back(std::move(bonus));
    }
    return bonuses;
}

Node* createPlate(const char* file, const Size& size) {
    // The source picture is 9 by 9 with a middle of 1 by 1 at 4, 4. That leaves 4 on each side
    // unstretched: 4 + 1 + 4 = 9.
    Node* const plate = engine::NineSlice::create(file, {0, 0, 9, 9}, {4, 4, 1, 1});
    plate->setContentSize(size);
    plate->setAnchorPoint({0, 0});
    return plate;
}

void addText(Node* parent, const std::string& words, const Point& place, float width) {
    RZSlideText* const label =
        RZSlideText::create(words, {.width = static_cast<int>(width), .height = 12});
    label->setAnchorPoint({0, 0});
    label->setPosition(place);
    label->startInnerScheduler();
    parent->addChild(label);
}

Node* createItem(const Bonus& bonus) {
    // With two groups this is 40: the plate is 88 high, the head covers 48 to 78, and the groups
    // stand at 8 and 28.
    const float lines = kLine * static_cast<float>(bonus.groups.size());
    Node* const item = createPlate("fight_together_info_chara_bg.png", {kWidth, 48 + lines});
    Node* const head = createPlate("fight_together_info_chara_bg2.png", {220, 30});
    head->setPosition({8, lines + 8});
    item->addChild(head);
    addText(head, formatText(text::TEXT_BONUS_COEFFICIENT.get(), bonus.coefficient), {4, 9}, 210);
    float y = 8;
    for (const std::string& group : bonus.groups) {
        addText(item, formatText(text::TEXT_BONUS_CHARACTER_GROUP.get(), group), {12, y}, 220);
        y += kLine;
    }
    return item;
}

Node* createList(const std::vector<Bonus>& bonuses) {
    constexpr float kGap = 8;
    Node* const list = Node::create();
    float height = 0;
    // Smallest first, because the first item lands at the bottom; the largest ends on top.
    for (auto bonus = bonuses.rbegin(); bonus != bonuses.rend(); ++bonus) {
        Node* const item = createItem(*bonus);
        item->setPosition({0, height});
        list->addChild(item);
        height += item->getContentSize().height + kGap;
    }
    list->setContentSize({kWidth, height});
    return list;
}

}  // namespace

void showFestivalBonuses(RZNormalScene& screen, int64_t festivalId) {
    constexpr float kMostHeight = 260;
    screen.popups().show(
        {.rows = {0,
                  UtilityForLayout::createSpriteFromRZLayout(
                      rzlayout::great_feast_ranking::RANKING_BONUS_POPUP_TITLE),
                  PopupRow::scrolled(createList(findBonuses(festivalId)), kMostHeight)},
         .buttons = {Popup::close()}});
}
