/*
 * Makes a plate whose text follows the clock: the time left of the running period, else the start
 * of the coming one, else the rest text.
 */
#include "scenes/home/EventTimePlate.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UtilityForDateTime.h"
#include "text/common.h"
#include "ui/label/LiveText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForLayout.h"

engine::Node* createEventTimePlate(const rzlayout::Layout& layout, const EventTimes& times) {
    using namespace rzresource::common;
    constexpr int kTextWidth = 86;
    constexpr float kScale = 0.95f;
    engine::Sprite* plate = UtilityForLayout::createSpriteFromRZLayout(layout);
    plate->setScale(kScale);
    // The function holds its own copy of times, because it is called long after the caller's has
    // gone.
    engine::Node* text =
        LiveText::createSliding(kTextWidth, FontCodes::FONT_PATTERN_7, [times]() -> std::string {
            using namespace UtilityForDateTime;
            const int64_t now = Clock::wallSeconds();
            const auto& [running, coming, rest] = times;
            const bool isEndless = running && running->endAt == getUnsetTime();
            // The order of the cases matters. With a period running until 1000 and the next from
            // 2000, the time left shows up to and including 1000, the coming start from 1001 to
            // 1999, and rest from 2000 on. An endless period comes first and leaves the text
            // empty.
            return isEndless ? ""
                   : running && now <= running->endAt
                       ? formatText(MAP_GAME_REMAINING_TIME.get(),
                                    limitTimeStr(now, running->startAt, running->endAt))
                   : coming && now < coming->startAt
                       ? formatText(MAP_GAME_START_TIME.get(),
                                    startingTimeStr(now, coming->startAt))
                       : rest;
        });
    text->setPosition(UtilityForKorvel::getNodeCenter(plate->getContentSize()));
    plate->addChild(text);
    return plate;
}
