#include "scenes/ranking/AllianceRankPage.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/ranking/ScreenPieces.h"
#include "text/vinclabattle_ranking.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/AllianceRankEmblemHelper.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Point;

namespace {

// Steps of which the alliance's own has a label.
void addSteps(Node* page, bool isRaid, int step) {
    constexpr Point kPlace{218, 235};
    // From the picture's lower edge.
    constexpr float kRaid[] = {127, 108, 90, 71, 52, 33, 14};
    constexpr float kArena[] = {135, 115, 97, 77, 59, 40, 21};
    const std::string pictures = isRaid ? "vinclabattle_" : "assault_rumble_";
    engine::Sprite* const steps = UtilityForLayout::safeCreateForCCSprite(
        pictures + (isRaid ? "base_rank_info.png" : "rank_info_base.png"));
    steps->setPosition(kPlace);
    page->addChild(steps);
    engine::Sprite* const label = UtilityForLayout::safeCreateForCCSprite(
        pictures + formatText("label_rank_info_%02d.png", step + 1));
    label->setAnchorPoint({0, 0.5f});
    label->setPosition({0, (isRaid ? kRaid : kArena)[step]});
    steps->addChild(label);
}

}  // namespace

Node* createAllianceRankPage(const EventStanding& standing) {
    using namespace rzresource::vinclabattle_ranking;
    constexpr Point kEmblem{70, 262};
    const bool isRaid = standing.event == AllianceRank::Event::Raid;
    const std::string pictures = isRaid ? "vinclabattle_" : "assault_rumble_";
    const AllianceRank rank = AllianceRank::load(standing.event, standing.allianceRankId);
    const bool hasClass = standing.isMember && rank.getClass() != AllianceRank::NO_CLASS;

    Node* page = Node::create();
    const auto addText = [page](const std::string& text, float y) {
        RZLabelTTF* label = RZLabelTTF::createNormalFont(text, RZLabelTTF::FONT_PATTERN_12);
        label->setPosition({kEmblem.x, y});
        page->addChild(label);
    };
    const auto addPicture = [&](const std::string& file, const Point& place) {
        ScreenPieces::addPicture(page, {pictures + file, place});
    };
    addPicture("label_alliance_rank.png", kEmblem + Point{0, 48});
    ScreenPieces::addPicture(page, {AllianceRankEmblemHelper::getAllianceRankEmblemName(
                                        standing.allianceRankId,
                                        isRaid
                                            ? "pirates_alliance_rank_%02d_%02d.png"
                                            : "assault_rumble_alliance_rank_%02d_%02d.png",
                                        standing.event),
                                    kEmblem});
    addText(hasClass ? formatText(ALLIANCE_RANK_RANK_FORMAT.get(), rank.name) : rank.name,
            kEmblem.y - 42);
    addText(hasClass
                ? formatText(ALLIANCE_RANK_RANKING_FORMAT.get(), standing.alliance.getText(),
                             standing.alliance.rate)
                : ALLIANCE_RANK_RANK_CLASS_OUT_OF_RANGE.get(),
            kEmblem.y - 60);
    addSteps(page, isRaid, hasClass ? rank.getClass() : AllianceRank::NO_CLASS);
    addPicture("list_rank_info.png", {160, 110});
    return page;
}
