/*
 * Turns event data into menu buttons that are stacked downwards from a fixed point. Each button
 * wraps a picture, and the badge for news and the plates for the remaining time are children of
 * that picture, so they move with it. A running upper edge, lowered after each sign, keeps the
 * signs apart. A tap hands the sign's area id to the caller's callback.
 */
#include "scenes/world/EventSigns.h"

#include "engine/Sprite.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

// Below the sign, one for each event that counts down.
void addTime(Sprite& sign, const LimitTimeAttention& event, float y) {
    Sprite* const plate = safeCreateForCCSprite(event.fileName);
    UtilityForKorvel::addChildAt(&sign, plate, {sign.getContentSize().width / 2, y}, {0.5F, 1});
    RZLabelTTF* const time = RZLabelTTF::createNormalFont("", FontCodes::FONT_PATTERN_10);
    plate->setVisible(false);  // until it counts down
    // The lambdas may run after this function has returned, so the event is captured as a copy and
    // not by reference. Empty words hide the plate again.
    LiveText::keep(
        time, [event] { return event.getLimitTime(); },
        [plate, time](const std::string& words) {
            time->setString(words);
            plate->setVisible(!words.empty());
        });
    const engine::Size& size = plate->getContentSize();
    UtilityForKorvel::addChildAt(plate, time, {size.width / 2, size.height / 2});
}

}  // namespace

engine::Node* createEventSigns(const std::vector<EventSign>& signs,
                               const std::function<void(int areaId)>& chosen) {
    constexpr engine::Point kFirst{34, 350};
    constexpr float kGap = 6;
    constexpr float kTimeHeight = 16;
    if (signs.empty()) {
        return nullptr;
    }
    engine::Node* const column = engine::Node::create();
    float top = kFirst.y;
    for (const EventSign& sign : signs) {
        Sprite* const picture = safeCreateForCCSprite(sign.fileName);
        const engine::Size size = picture->getContentSize();
        if (sign.hasNew) {
            UtilityForKorvel::addChildAt(picture,
                                         safeCreateForCCSprite("areamap_info_box_icon_new.png"),
                                         {size.width, size.height});
        }
        float y = 0;
        for (const LimitTimeAttention& event : sign.limitTimeAttentions) {
            addTime(*picture, event, y);
            y -= kTimeHeight;
        }
        RZMenuItemSprite* const button = RZMenuItemSprite::create(picture);
        button->enableTapAnimation();
        button->setCallback([chosen, areaId = sign.areaId] { chosen(areaId); });
        button->setPosition({kFirst.x, top - size.height / 2});
        column->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST));
        // y is zero or negative here, so subtracting it adds the room for the plates, hidden ones
        // included: a sign 50 high with two events lowers the edge by 50 + 32 + 6 = 88.
        top -= size.height - y + kGap;
    }
    return column;
}
