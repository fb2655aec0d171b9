/*
 * Builds lists of rows over a closing button that show what the trail's friends contribute.
 * showTrailBonuses() adds up the boosts and makes a row for each friend; the button of such a row
 * opens showFriend(), and the event rows there open showEvent() with the whole text. The callbacks
 * hold copies of the friend or event, because the loaded list is gone by the time of a tap. They
 * hold the screen only by reference, so it must outlive the popups.
 */
#include "ui/trail/TrailBonusPopup.h"

#include "data/trail/TrailFriend.h"
#include "engine/NineSlice.h"
#include "engine/ProgressTimer.h"
#include "framework/core/TextFormat.h"
#include "framework/ui/list/WNListView.h"
#include "sound/SoundManager.h"
#include "text/trail_map.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/scroll/RZVerticalSlideText.h"
#include "ui/util/UtilityForList.h"

namespace text = rzresource::trail_map;

namespace {

// Smaller numbers get a touch first. The list itself takes this priority, and the buttons within
// its rows take one less, so that the list doesn't swallow their taps.
constexpr int kButtons = ScreenPopups::BUTTON_PRIORITY;
constexpr float kWidth = 268;

// The place is the left end of the line at half its height. Half of kHeight comes off y for the
// label's lower edge, so a y of 54 puts the label at 48.
void addLine(engine::Node& parent, const std::string& line, const engine::Point& place, int width,
             FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_10) {
    constexpr int kHeight = 12;
    RZSlideText* const label =
        RZSlideText::create(line, {.width = width, .height = kHeight, .pattern = pattern});
    label->setPosition({place.x, place.y - static_cast<float>(kHeight) / 2});
    label->startInnerScheduler();
    parent.addChild(label, 1);
}

// The place is the right end of the number: the anchor makes longer values grow to the left, and
// so values in a column stay flush. Where no label can be made, the value is left out.
void addValue(engine::Node& parent, const std::string& value, int font,
              const engine::Point& place) {
    if (RZLabelAtlas* const number = addNumber(parent, font, place, 2)) {
        number->setAnchorPoint({1, 0.5f});
        number->setString(value);
    }
}

engine::Node* createHeading(const std::string& words) {
    engine::Node* const row = engine::Node::create();
    // The height is known only once the picture is loaded, so it is placed at 0 first and moved up
    // by half its height afterwards.
    engine::Sprite* const ground = addPicture(*row, "common_list_header.png", {kWidth / 2, 0}, 0);
    const float height = ground->getContentSize().height;
    ground->setPositionY(height / 2);
    row->setContentSize({kWidth, height});
    addLine(*row, words, {20, height / 2}, 200, FontCodes::FONT_PATTERN_12);
    return row;
}

// The five attributes side by side; blanks of the digits are commas.
engine::Node* createBoosts(const TrailRun::Boosts& boosts) {
    engine::Node* const row = engine::Node::create();
    engine::Sprite* const ground =
        addPicture(*row, "trail_box_attribute_bonus.png", {kWidth / 2, 24}, 0);
    const float width = ground->getContentSize().width;
    row->setContentSize({kWidth, 48});
    for (size_t i = 0; i < boosts.size(); ++i) {
        // Each number ends at 95 percent of its own column. With five boosts on a picture 250 wide
        // a column is 50, and the numbers end at 47.5, 97.5 and so on up to 247.5.
        const float step = width / static_cast<float>(boosts.size());
        addValue(*ground, formatText("+%d/", boosts[i]), RZLabelAtlas::FONT_TYPE_NUMBER_22_YELLOW,
                 {step * (static_cast<float>(i) + 0.95f), 11});
    }
    return row;
}

// How far the friendship has grown within its level, from the left.
void addBar(engine::Node& parent, const char* file, const TrailFriend& character,
            const engine::Point& left) {
    engine::ProgressTimer* const bar = engine::ProgressTimer::create(engine::Sprite::create(file));
    if (bar) {
        bar->setMidpoint({0, 0});
        bar->setBarChangeRate({1, 0});
        // Experience counts from the start of the level, and the span is what the whole level
        // takes: 30 of 120 fills 25 percent. A span of 0 leaves the bar empty instead of dividing
        // by it.
        bar->setPercentage(character.span > 0 ? 100.0f * static_cast<float>(character.experience) /
                                                    static_cast<float>(character.span)
                                              : 0);
        bar->setAnchorPoint({0, 0.5f});
        bar->setPosition(left);
        parent.addChild(bar, 1);
    }
}

void addGauge(engine::Node& row, const TrailFriend& character, const engine::Point& place) {
    engine::Sprite* const frame = addPicture(row, "trail_base_gauge_friendship.png", place, 0);
    const engine::Size size = frame->getContentSize();
    const float middle = size.height / 2;
    addValue(*frame, std::to_string(character.level), RZLabelAtlas::FONT_TYPE_NUMBER_21_PINK,
             {56, middle});
    // The bar's left end is measured from the right edge of the frame, so a wider picture moves
    // the bar along with that edge, while the level keeps its place at the left.
    addBar(*frame, "trail_gauge_friendship.png", character, {size.width - 86, middle});
    // At the best level this picture lies over the bar, at depth 3 against the bar's 1.
    if (character.isAtBest()) {
        addPicture(*frame, "trail_max_gauge_friendship.png", {size.width - 44, middle}, 3);
    }
}

void addLargeGauge(engine::Node& about, const TrailFriend& character) {
    constexpr float kMiddle = 14;
    constexpr float kRight = 244;
    addPicture(about, "trail_label_friendship.png", {40, kMiddle}, 0);
    addValue(about, std::to_string(character.level), RZLabelAtlas::FONT_TYPE_NUMBER_21_PINK,
             {92, kMiddle});
    engine::Sprite* const frame = addPicture(about, "trail_base_gauge_friendship_l.png", {}, 0);
    // Frame and bar are both anchored at their left ends, with the bar 2 points further in, at 100
    // against 98. A change to one place needs the same change to the other.
    frame->setAnchorPoint({0, 0.5f});
    frame->setPosition({98, kMiddle});
    addBar(about, "trail_gauge_friendship_l.png", character, {100, kMiddle});
    // At the best level there is no next one to count towards, so the picture takes the place of
    // the numbers, which otherwise read like "30/120".
    if (character.isAtBest()) {
        addPicture(about, "trail_max_gauge_friendship.png", {kRight - 42, kMiddle}, 3);
    } else {
        addValue(about, formatText("%d/%d", character.experience, character.span),
                 RZLabelAtlas::FONT_TYPE_NUMBER_14_2, {kRight - 4, kMiddle});
    }
}

engine::Node* createRow(const TrailFriend& character, const std::function<void()>& showDetails) {
    engine::Node* const row = engine::Node::create();
    engine::Sprite* const ground =
        addPicture(*row, "trail_base_list_character.png", {kWidth / 2, 0}, 0);
    const float height = ground->getContentSize().height;
    row->setContentSize({kWidth, height});
    ground->setPositionY(height / 2);
    // The event id picks both the portrait and the food, padded to two digits: id 3 gives
    // trail_icon_chara_03.png and trail_icon_food_03.png.
    addPicture(*row, formatText("trail_icon_chara_%02d.png", character.eventId), {20, height / 2},
               1);
    // The row has two lines, with name and food at 0.72 of its height and the gauge at 0.28, so
    // they follow the height of the ground picture.
    addLine(*row, character.name, {44, height * 0.72f}, 100);
    addPicture(*row, formatText("trail_icon_food_%02d.png", character.eventId),
               {160, height * 0.72f}, 1);
    addValue(*row, std::to_string(character.food), RZLabelAtlas::FONT_TYPE_NUMBER_14_3,
             {196, height * 0.72f});
    addGauge(*row, character, {122, height * 0.28f});
    // An id of 0 stands for no event in force.
    if (character.eventInForce != 0) {
        addPicture(*row, "trail_label_event_effect.png", {232, height * 0.76f}, 1);
    }
    addPictureButton(*row, "trail_btn_detail_character.png", {236, height * 0.3f}, 2, showDetails,
                     kButtons - 1);
    return row;
}

engine::Node* createEvent(const TrailFriend& character, const TrailEffect& event, int number,
                          const std::function<void()>& showDetails) {
    engine::Node* const row = engine::Node::create();
    constexpr engine::Size kSize{kWidth, 64};
    // Reaching the level is enough: an event that unlocks at 3 is locked at 2 and open at 3.
    const bool isLocked = character.level < event.unlockLevel;
    row->setContentSize(kSize);
    auto* const ground =
        engine::NineSlice::create("trail_base_info_character.png", {}, {4, 4, 1, 1});
    ground->setContentSize(kSize);
    ground->setPosition({kWidth / 2, 32});
    // Only the ground is darkened. Pictures and texts on it keep their colours, so a locked event
    // can still be read, and its detail button works as well.
    ground->setColor(isLocked ? engine::Color3{102, 102, 102} : engine::Color3());
    row->addChild(ground);
    addPicture(*row, formatText("trail_label_info_character_event_%d.png", number), {38, 54}, 1);
    addLine(*row, event.name, {78, 54}, 120);
    // The line is a single one that slides, so the breaks are taken out of a copy. The event keeps
    // its own for showEvent(), which shows the text as written.
    std::string description = event.description;
    std::erase(description, '\n');
    addPicture(*row, "trail_box_info_character.png", {116, 34}, 0);
    addLine(*row, description, {12, 34}, 208);
    addLine(*row, text::BONUS_DETAIL_POPUP_COST_STR, {196, 14}, 30);
    addPicture(*row, formatText("trail_icon_food_%02d.png", character.eventId), {236, 14}, 1);
    addValue(*row, std::to_string(event.price), RZLabelAtlas::FONT_TYPE_NUMBER_14_2, {262, 14});
    // The friend names one event in force, so at most the row with that id gets the mark.
    if (character.eventInForce == event.id) {
        addPicture(*row, "trail_label_event_effect.png", {240, 54}, 1);
    }
    if (isLocked) {
        addPicture(*row, "trail_icon_lock.png", {16, 14}, 1);
        addPicture(*row, "trail_label_friendship.png", {56, 14}, 1);
        addValue(*row, std::to_string(event.unlockLevel), RZLabelAtlas::FONT_TYPE_NUMBER_21_PINK,
                 {100, 14});
    }
    addPictureButton(*row, "UI_CharacterCommon_btn_sort_detail.png", {246, 34}, 3, showDetails,
                     kButtons - 1);
    return row;
}

// Rows under a title, over the closing button.
void showRows(RZNormalScene& screen, const std::string& title,
              const std::vector<engine::Node*>& rows, const std::function<void()>& closed) {
    // The list scrolls within this fixed size, so the popup stays equally high for few rows and
    // for many.
    constexpr engine::Size kSize{kWidth, 300};
    auto* const list = lussetApp::ui::WNListView::createVertical(kSize);
    list->setTouchPriority(kButtons);
    for (engine::Node* const row : rows) {
        list->addItem(row);
    }
    // The bar stands beside the rows.
    UtilityForList::addVerticalScrollBar(list, list->getScrollView(), engine::Node::kNoTag,
                                         {.rightInset = -5});
    // The popup gets a plain node of the list's size as its row, with the list inside.
    engine::Node* const area = engine::Node::create();
    area->setContentSize(kSize);
    area->addChild(list);
    screen.popups().show(
        {.title = title, .rows = {RZPopupWindow::MARGIN, area}, .buttons = {Popup::close(closed)}});
}

void showEvent(RZNormalScene& screen, const TrailEffect& event) {
    SoundManager::playTapSE();
    screen.popups().show({.title = event.name,
                          .rows = {RZPopupWindow::MARGIN, event.description},
                          .buttons = {Popup::close()}});
}

void showFriend(RZNormalScene& screen, const TrailFriend& character) {
    SoundManager::playTapSE();
    engine::Node* const about = engine::Node::create();
    about->setContentSize({kWidth, 74});
    addPicture(*about, formatText("trail_icon_chara_%02d.png", character.eventId), {24, 48}, 1);
    RZVerticalSlideText* const words = RZVerticalSlideText::create(
        character.description, engine::Size{200, 40}, {.pattern = FontCodes::FONT_PATTERN_10});
    words->setPosition({54, 30});
    words->startInnerScheduler();
    about->addChild(words);
    // The gauge takes the lowest part of this node, around y 14, so the portrait and the
    // description have to stay above it.
    addLargeGauge(*about, character);
    engine::Node* const heading = engine::Node::create();
    heading->setContentSize({kWidth, 20});
    addPicture(*heading, "trail_label_info_character_effect.png", {kWidth / 2, 10}, 0);
    std::vector<engine::Node*> rows{about, heading, createBoosts(character.boosts)};
    // The events are numbered from 1 in the order the friend has them, and that number picks the
    // label picture in createEvent().
    for (size_t i = 0; i < character.events.size(); ++i) {
        // The event is copied into the callback, as the tap comes long after this function has
        // returned.
        rows.push_back(
            createEvent(character, character.events[i], static_cast<int>(i) + 1,
                        [&screen, event = character.events[i]] { showEvent(screen, event); }));
    }
    // Closing a friend's popup calls nothing; only the outer list reports to the caller.
    showRows(screen, character.name, rows, {});
}

}  // namespace

void showTrailBonuses(RZNormalScene& screen, const std::function<void()>& closed) {
    const TrailRun& run = TrailRun::getInstance();
    // Starts at zero for each attribute, so without friends the totals are all 0 and both headings
    // still appear.
    TrailRun::Boosts sum{};
    std::vector<engine::Node*> rows{createHeading(text::BONUS_POPUP_FRIEND_BONUS_STR)};
    for (const TrailFriend& character : TrailFriend::loadAll(run)) {
        for (size_t i = 0; i < sum.size(); ++i) {
            sum[i] += character.boosts[i];
        }
        rows.push_back(
            createRow(character, [&screen, character] { showFriend(screen, character); }));
    }
    // The totals are complete only after the loop over the friends, so their heading and row are
    // put in front of the friends' rows afterwards.
    rows.insert(rows.begin(),
                {createHeading(text::BONUS_POPUP_ELEMENT_BONUS_STR), createBoosts(sum)});
    for (const TrailEffect& effect : run.getEffects()) {
        // Only the first effect that boosts gets a row, because of the break below. Its boost
        // isn't part of the totals above it, which come from the friends alone.
        if (effect.kind == TrailEffect::Boost || effect.kind == TrailEffect::GrowingBoost) {
            engine::Node* const row = engine::Node::create();
            engine::Sprite* const sign =
                addPicture(*row, "trail_bonus_info_event_cuisine.png", {kWidth / 2, 14}, 0);
            addValue(*sign, formatText("+%d", effect.getBoost()),
                     RZLabelAtlas::FONT_TYPE_NUMBER_12_YELLOW,
                     {sign->getContentSize().width * 0.8f, sign->getContentSize().height / 2});
            row->setContentSize({kWidth, 28});
            // Two rows are in front already, the heading and the totals. Index 2 puts the effect
            // right under the totals and before the friends' heading, so this must come after the
            // insertion above.
            rows.insert(rows.begin() + 2, row);
            break;
        }
    }
    showRows(screen, text::BONUS_POPUP_BONUS_STR, rows, closed);
}
