/*
 * Builds the scrolling page that shows an alliance's emblem, its rank, its standing among the
 * others and a picture of all steps with the alliance's own one marked. The standing names the
 * event and the rank's id, and AllianceRank::load turns these into a name and a class. The kind of
 * event merely chooses pictures and measures, while the class decides which texts are shown and
 * where the mark goes.
 */
#include "scenes/ranking/AllianceRankPage.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/ranking/ScreenPieces.h"
#include "text/vinclabattle_ranking.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/util/AllianceRankEmblemHelper.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"

using engine::Node;
using engine::Point;

namespace {

// The picture of all steps, with a label at that of the alliance.
void addSteps(Node* page, bool isRaid, int step, const Point& corner) {
    // From the picture's lower edge.
    constexpr float kRaid[] = {127, 108, 90, 71, 52, 33, 14};
    constexpr float kArena[] = {135, 115, 97, 77, 59, 40, 21};
    const std::string pictures = isRaid ? "vinclabattle_" : "assault_rumble_";
    engine::Sprite* const steps = UtilityForLayout::safeCreateForCCSprite(
        pictures + (isRaid ? "base_rank_info.png" : "rank_info_base.png"));
    steps->setAnchorPoint({0, 0});
    steps->setPosition(corner);
    page->addChild(steps);
    // Step 2, for example, takes the label numbered 03 and puts it at 90 in a raid and at 97
    // otherwise. Both tables have seven heights, so step must lie within 0 to 6.
    engine::Sprite* const label = UtilityForLayout::safeCreateForCCSprite(
        pictures + formatText("label_rank_info_%02d.png", step + 1));
    label->setAnchorPoint({0, 0.5f});
    label->setPosition({0, (isRaid ? kRaid : kArena)[step]});
    steps->addChild(label);
}

}  // namespace

Node* createAllianceRankPage(const EventStanding& standing) {
    using namespace rzresource::vinclabattle_ranking;
    const bool isRaid = standing.event == AllianceRank::Event::Raid;
    const std::string pictures = isRaid ? "vinclabattle_" : "assault_rumble_";
    const AllianceRank rank = AllianceRank::load(standing.event, standing.allianceRankId);
    // Even a member's rank can come without a class, so both conditions have to hold before a
    // ranking and a rate are told.
    const bool hasClass = standing.isMember && rank.getClass() != AllianceRank::NO_CLASS;

    // It scrolls: all that the ranks mean stands on its lower edge.
    const engine::Size size{314, isRaid ? 458.f : 450.f};
    const engine::Rect view{3, isRaid ? 60.f : 65.f, size.width, isRaid ? 264.f : 250.f};
    Node* page = Node::create();
    page->setContentSize(size);
    engine::Sprite* const ranks =
        UtilityForLayout::safeCreateForCCSprite(pictures + "list_rank_info.png");
    // The emblem, the texts and the steps are all placed from this height, so a picture of another
    // height moves them together. The page's own height is fixed above and doesn't follow.
    const float height = ranks->getContentSize().height;
    ranks->setPosition({size.width / 2, height / 2});
    page->addChild(ranks);
    const Point emblem{97, height + 100};
    const auto addText = [page, emblem](const std::string& text, float y) {
        RZLabelTTF* label = RZLabelTTF::createNormalFont(text, RZLabelTTF::FONT_PATTERN_10);
        label->setPosition({emblem.x, y});
        page->addChild(label);
    };
    ScreenPieces::addPicture(page, {pictures + "label_alliance_rank.png", emblem + Point{0, 28}});
    ScreenPieces::addPicture(page, {AllianceRankEmblemHelper::getAllianceRankEmblemName(
                                        standing.allianceRankId,
                                        isRaid ? "pirates_alliance_rank_%02d_%02d.png"
                                               : "assault_rumble_alliance_rank_%02d_%02d.png",
                                        standing.event),
                                    emblem});
    addText(hasClass ? formatText(ALLIANCE_RANK_RANK_FORMAT.get(), rank.name) : rank.name,
            emblem.y - 19);
    addText(hasClass ? formatText(ALLIANCE_RANK_RANKING_FORMAT.get(), standing.alliance.getText(),
                                  standing.alliance.rate)
                     : ALLIANCE_RANK_RANK_CLASS_OUT_OF_RANGE.get(),
            emblem.y - 40);
    addSteps(page, isRaid, hasClass ? rank.getClass() : AllianceRank::NO_CLASS,
             {157, height + (isRaid ? 20 : 7.5f)});
    // The view is lower than the page: a raid shows 264 of 458, which leaves 194 to scroll, and
    // the arena event 250 of 450, which leaves 200.
    LTScrollView* const scroll = UtilityForScroll::createScrollView(view.size(), page);
    scroll->setAnchorPoint({0, 0});
    scroll->setPosition(view.origin());
    scroll->setTouchPriority(TouchPriority::LIST);
    // The bar is attached to this outer node and not to the page, which moves under the finger.
    Node* const window = Node::create();
    window->addChild(scroll);
    UtilityForList::addVerticalScrollBar(window, scroll);
    return window;
}
