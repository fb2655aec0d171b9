#include "scenes/ranking/AllianceRankPage.h"

#include "framework/core/TextFormat.h"
#include "scenes/ranking/ScreenPieces.h"
#include "text/vinclabattle_ranking.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/AllianceRankEmblemHelper.h"

using engine::Node;
using engine::Point;

Node* createAllianceRankPage(const EventStanding& standing) {
    using namespace rzresource::vinclabattle_ranking;
    // From the lower edge of the steps.
    constexpr int kSteps[] = {135, 115, 97, 77, 59, 40, 21};
    constexpr Point kEmblem{70, 262};
    constexpr Point kSteppedPicture{218, 235};
    constexpr float kStepsHeight = 155;
    const std::string pictures =
        standing.event == AllianceRank::Event::Raid ? "vinclabattle_" : "assault_rumble_";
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
                                        standing.event == AllianceRank::Event::Raid
                                            ? "pirates_alliance_rank_%02d_%02d.png"
                                            : "assault_rumble_alliance_rank_%02d_%02d.png",
                                        standing.event),
                                    kEmblem});
    addText(hasClass ? formatText(ALLIANCE_RANK_RANK_FORMAT.get(), rank.getText()) : rank.getText(),
            kEmblem.y - 42);
    addText(hasClass && standing.alliance.isPlaced()
                ? formatText(ALLIANCE_RANK_RANKING_FORMAT.get(), standing.alliance.getText(),
                             standing.alliance.rate)
                : ALLIANCE_RANK_RANK_CLASS_OUT_OF_RANGE.get(),
            kEmblem.y - 60);
    addPicture(standing.event == AllianceRank::Event::Raid ? "base_rank_info.png"
                                                           : "rank_info_base.png",
               kSteppedPicture);
    const int step = hasClass ? rank.getClass() : AllianceRank::NO_CLASS;
    addPicture(formatText("label_rank_info_%02d.png", step + 1),
               kSteppedPicture + Point{0, static_cast<float>(kSteps[step]) - kStepsHeight / 2});
    addPicture("list_rank_info.png", {160, 110});
    return page;
}
