/*
 * Draws errands as rows of a list and words their progress, gift and remaining time for rows and
 * details alike. create and createPremium put their parts on a background plate, measured from its
 * lower left corner, and finish wraps the plate in a plain node of the same size. asButton then
 * makes such a row tappable. A row shows the errand as it was when built; only the time of a
 * premium row goes on changing.
 */
#include "ui/errand/ErrandRow.h"

#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UtilityForDateTime.h"
#include "text/tobble_errand.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/LiveText.h"
#include "ui/layout/tobble_errand.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/RewardContent.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/ListButtons.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

Sprite* createBackground(const Errand& errand, ErrandRow::List list) {
    using namespace rzlayout::tobble_errand;
    switch (list) {
    case ErrandRow::List::Special:
        return safeCreateForCCSprite(TOBBLE_ERRAND_MISSION_SPECIAL_BG.getFilename());
    case ErrandRow::List::Rookie:
        // In the rookie list errands with children and those without have different plates, so
        // this is the one kind that looks at the errand itself.
        return safeCreateForCCSprite(errand.hasChildren
                                         ? TOBBLE_ERRAND_MISSION_ROOKIE_BG.getFilename()
                                         : TOBBLE_ERRAND_MISSION_ROOKIE_CHILD_BG.getFilename());
    case ErrandRow::List::Middle:
        return safeCreateForCCSprite(TOBBLE_ERRAND_MISSION_MIDDLE_BG.getFilename());
    case ErrandRow::List::Master:
        return safeCreateForCCSprite(TOBBLE_ERRAND_MISSION_MASTER_BG.getFilename());
    case ErrandRow::List::Challenge:
        return safeCreateForCCSprite("tobbleman_mission_challenge_bg.png");
    case ErrandRow::List::Daily:
        return safeCreateForCCSprite(TOBBLE_ERRAND_MISSION_WEEKLY_BG.getFilename());
    case ErrandRow::List::Panel: return safeCreateForCCSprite("tobbleman_mission_special_bg.png");
    case ErrandRow::List::Friend: return safeCreateForCCSprite("friendmission_middle_bg.png");
    }
    // Reached by a value outside the enumeration. The switch has no default, so compilers can warn
    // when a new kind of list lacks its case.
    return safeCreateForCCSprite("");
}

// Skips a null part, so callers can pass on what they got without a test. Unless told otherwise,
// the part's lower left corner goes to the place.
void add(Node* row, Node* part, const Point& place, const Point& anchor = {}) {
    if (part) {
        part->setAnchorPoint(anchor);
        part->setPosition(place);
        row->addChild(part);
    }
}

struct TextPlace {
    float x, y;
    int width, height;
    FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_12;
    FontCodes::FONT_COLOR color = FontCodes::FONT_COLOR_NORMAL;
};

void addText(Node* row, const std::string& text, const TextPlace& place) {
    RZSlideText* label = RZSlideText::create(text, {.width = place.width,
                                                    .height = place.height,
                                                    .pattern = place.pattern,
                                                    .color = place.color});
    label->setPosition({place.x, place.y});
    label->startInnerScheduler();
    row->addChild(label);
}

// The wrapper is anchored in its middle while the plate fills it from the corner. Taking over the
// plate's size matters, as asButton reads it from the row.
Node* finish(Sprite* background) {
    Node* row = Node::create();
    row->setContentSize(background->getContentSize());
    row->setAnchorPoint({0.5f, 0.5f});
    add(row, background, {});
    return row;
}

// The end of a panel is only over once its gift was taken.
bool isCleared(const Errand& errand, ErrandRow::List list) {
    // Position 0 is the end of the panel. When it is finished but its gift is still waiting, it
    // has no stamp yet, while a panel errand at position 3 gets one as soon as it is finished.
    return list == ErrandRow::List::Panel && errand.panelPosition == 0 ? errand.isBonusReceived
                                                                       : errand.isFinished;
}

RewardContent contentOf(const Errand& errand) {
    return {.type = errand.gift.type,
            .id = errand.gift.id,
            .quantity = errand.gift.quantity,
            .title = errand.thumbnailTitle,
            .image = errand.thumbnailImage};
}

}  // namespace

ErrandRow::List ErrandRow::listOf(ERRAND_GRADE grade) {
    // Any grade not named here falls to the rookie list.
    return grade == ERRAND_GRADE_MIDDLE      ? List::Middle
           : grade == ERRAND_GRADE_MASTER    ? List::Master
           : grade == ERRAND_GRADE_CHALLENGE ? List::Challenge
                                             : List::Rookie;
}

std::string ErrandRow::progressOf(const Errand& errand) {
    return std::to_string(errand.progress) +
           rzresource::tobble_errand::TOBBLE_ERRAND_PROGRESS_DIVISION.get() +
           std::to_string(errand.total);
}

std::string ErrandRow::timeLeftOf(int64_t end, bool isSentence) {
    using namespace rzresource::tobble_errand;
    // Asked before the clock, as an unset end is no real time to count down to. The words for it
    // are the same whether or not a sentence is wanted.
    if (end == UtilityForDateTime::getUnsetTime()) {
        return ERRAND_SCHEDULE_UNLIMITED.get();
    }
    const std::string left = UtilityForDateTime::aboutLeftTimeStr(Clock::wallSeconds(), end);
    return isSentence ? formatText(TIME_LEFT.get(), left) : left;
}

std::string ErrandRow::giftOf(const Errand& errand) {
    return contentOf(errand).getName();
}

Node* ErrandRow::createGiftIcon(const Errand& errand) {
    const std::string file = contentOf(errand).getIconFilename();
    // Callers have to test for null before they scale or place the icon.
    return file.empty() ? nullptr : RZCharacterIconSprite::create(file);
}

// Builds the plate from back to front: button, title, icon, gift, progress, and last the stamp or
// the mark for new ones. Friend rows use the same parts at places of their own, so a change of
// layout has to be made for both.
Node* ErrandRow::create(const Errand& errand, List list, bool isNew) {
    using namespace rzlayout::tobble_errand;
    const bool isFriend = list == List::Friend;
    Sprite* plate = createBackground(errand, list);
    const engine::Size size = plate->getContentSize();
    add(plate, safeCreateForCCSprite(TOBBLE_ERRAND_MISSION_DETAIL_BUTTON.getFilename()),
        {size.width - 7, 5}, {1, 0});
    addText(plate, errand.title,
            isFriend ? TextPlace{11, 54, 210, 40} : TextPlace{11, 51, 250, 40});
    // Errands on a panel show their number in two digits instead of the gift, so position 3 takes
    // item_t_tobbleman_panel_03.png. The end of the panel, at 0, shows the gift like other rows.
    Node* icon =
        list == List::Panel && errand.panelPosition > 0
            ? Sprite::create(formatText("item_t_tobbleman_panel_%02d.png", errand.panelPosition))
            : createGiftIcon(errand);
    if (icon) {
        icon->setScale(0.8f);
        add(plate, icon, isFriend ? Point{32, 27} : Point{25, 24}, {0.5f, 0.5f});
    }
    addText(plate, giftOf(errand),
            isFriend ? TextPlace{58, 7, 132, 50} : TextPlace{54, 4, 160, 50});
    addText(plate, progressOf(errand),
            {95, isFriend ? 35.0f : 31.0f, 158, 60, FontCodes::FONT_PATTERN_10});
    // A cleared errand gets the stamp and never the mark, even if it is new.
    if (isCleared(errand, list)) {
        add(plate,
            safeCreateForCCSprite(isFriend ? "friendmission_clear_stamp_mission.png"
                                           : TOBBLE_ERRAND_CREAR_STAMP.getFilename()),
            {});
    } else if (isNew) {
        RZSSPlayer* mark = UtilityForLayout::safeCreateForSSPlayer("worldmap_special_pop_new.ssd");
        mark->setScale(0.9f);
        add(plate, mark, {size.width - 12, size.height - 15});
        mark->play();
    }
    return finish(plate);
}

// The group supplies what the errand does not have: its category picks the plate, so 2 takes
// tobbleman_mission_premium_bg_2.png, and its period gives the time left.
Node* ErrandRow::createPremium(const Errand& errand, const ErrandGroup& group) {
    Sprite* plate =
        safeCreateForCCSprite(formatText("tobbleman_mission_premium_bg_%d.png", group.category));
    const engine::Size size = plate->getContentSize();
    // The details button and the time share this upright line, 55 from the right edge. Both are
    // anchored at half their width, so they stay centred on it whatever their pictures measure.
    const Point right{size.width - 55, 0};
    add(plate, safeCreateForCCSprite("tobbleman_mission_premium_btn_details.png"),
        right + Point{0, 6}, {0.5f, 0});
    addText(plate, errand.title, {16, 56, 246, 40});
    Sprite* time = safeCreateForCCSprite("tobbleman_mission_premium_time.png");
    add(plate, time, right + Point{0, 26}, {0.5f, 0});
    // The text is made anew from the end time, which is copied because the group need not live as
    // long as the row. The width leaves 14 of the plate's width free, 7 on each side of the
    // centred text.
    add(time,
        LiveText::createSliding(static_cast<int>(time->getContentSize().width) - 14,
                                FontCodes::FONT_PATTERN_8,
                                [end = group.period.end] { return timeLeftOf(end, true); }),
        UtilityForKorvel::getNodeCenter(time->getContentSize()) - Point{0, 1}, {0.5f, 0.5f});
    addText(plate, ErrandRow::progressOf(errand), {93, 33, 82, 60, FontCodes::FONT_PATTERN_10});
    if (Node* icon = createGiftIcon(errand)) {
        icon->setScale(0.65f);
        add(plate, icon, {34, 24}, {0.5f, 0.5f});
    }
    addText(plate, giftOf(errand), {57, 7, 130, 50});
    if (errand.isFinished) {
        add(plate, safeCreateForCCSprite("tobbleman_clear_stamp_premium.png"), {});
    }
    return finish(plate);
}

// Makes the row itself the picture of a menu item and returns a node of the row's size, so the
// list can lay it out like the bare row. Further changes of place belong on the returned node, not
// on the row.
Node* ErrandRow::asButton(Node* row, int touchPriority, const TapAction& action) {
    constexpr float kPushed = 1.05F;  // only a little: the row fills its list's width
    auto* item = RZMenuItemSprite::create(row);
    item->setPosition(UtilityForKorvel::getNodeCenter(row->getContentSize()));
    // The item holds this closure itself, so the bare pointer is valid whenever the closure runs.
    item->setBeginTapTarget([item] { UIAnimation::buttonPushActionWithScale(item, kPushed); });
    item->setCallback(action);
    Node* place = Node::create();
    place->setContentSize(row->getContentSize());
    place->addChild(packageListButtons({item}, touchPriority));
    return place;
}
