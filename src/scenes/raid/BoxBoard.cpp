/*
 * Builds the boxes' screen as one node tree from a BoxState and a set of tap functions, and keeps
 * no state of its own. createBoxBoard lays the parts over each other by depth: the character panel
 * below, then the ground of the draw buttons, then buttons and ticket counts. A missing tap
 * function or box decides what is left out or greyed. The board doesn't follow later changes of
 * the state, so its owner has to build a new one.
 */
#include "scenes/raid/BoxBoard.h"

#include <algorithm>

#include "data/character/CharacterDataFactory.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "scenes/raid/RaidState.h"
#include "text/vinclabattle_gasha.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/vinclabattle_gasha.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/TimeText.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/CCMask.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using namespace rzlayout::vinclabattle_gasha;
namespace text = rzresource::vinclabattle_gasha;
using engine::Node;
using engine::Point;
using engine::Sprite;
using rzlayout::Layout;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

constexpr Point kMiddle{0.5f, 0.5f};

void put(Node* parent, Node* part, const Point& place, const Point& anchor = kMiddle,
         int depth = 1) {
    part->setAnchorPoint(anchor);
    part->setPosition(place);
    parent->addChild(part, depth);
}

// Wraps each button in a menu of its own and returns the item, so that callers can hang a label or
// a glow on it.
RZMenuItemSprite* addButton(Node* board, Node* look, const Point& place,
                            const std::function<void()>& tap) {
    auto* item = RZMenuItemSprite::create(look);
    item->enableTapAnimation();
    item->setPosition(place);
    item->setCallback(tap);
    RZMenu* menu = RZMenu::createWithItem(item);
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::LIST);
    board->addChild(menu, 4);
    return item;
}

using Changes = std::vector<std::pair<std::string, std::string>>;

// As large as its layout, with an animation in its middle.
Sprite* createAnimated(const Layout& layout, const Changes& changes = {}) {
    // The size is set first and doesn't depend on the animation, so where none can be created the
    // button still has its full size and its place.
    Sprite* ground = Sprite::create();
    const engine::Size size = layout.getRect().size();
    ground->setContentSize(size);
    if (RZSSPlayer* player = RZSSPlayer::create(layout.getFilename(), 0, changes)) {
        player->setPosition({size.width / 2, size.height / 2});
        ground->addChild(player);
    }
    return ground;
}

// ---- whom the gacha praises ---------------------------------------------------------------------

RZSlideText* createWords(const std::string& words, int width, FontCodes::FONT_PATTERN pattern) {
    RZSlideText* line =
        RZSlideText::create(words, {.width = width, .height = 16, .pattern = pattern});
    line->setLabelCenter();
    line->startInnerScheduler();
    return line;
}

void addPeriod(Node* panel, const MstVinclaGashaModel& gacha) {
    // The figure may stand behind it.
    constexpr engine::Size kGround{110, 36};
    const Point place = PERIOD_AREA.getPoint();
    // The layer is placed by its lower left corner, so half its size is taken off: around a place
    // at (200, 100) it starts at (145, 82).
    put(panel, engine::ColorLayer::create({0, 0, 0, 150}, kGround),
        place - Point{kGround.width / 2, kGround.height / 2}, {0, 0}, 2);
    put(panel, RZLabelTTF::createNormalFont(text::PERIOD_END_AT_TITILE, FontCodes::FONT_PATTERN_11),
        place + Point{0, 8}, kMiddle, 3);
    // The end is copied, since LiveText is handed this function and the gacha may be gone when it
    // is called again.
    const auto ask = [end = gacha.endAt->timeStamp()] {
        return formatText(text::TIME_LEFT.get(),
                          UtilityForDateTime::aboutLeftTimeStr(Clock::wallSeconds(), end));
    };
    RZLabelTTF* time = RZLabelTTF::createNormalFont(ask(), FontCodes::FONT_PATTERN_11);
    put(panel, time, place - Point{0, 8}, kMiddle, 3);
    LiveText::keep(time, ask);
}

void addCharacter(Node* board, const BoxState& state, const BoxBoardTaps& taps) {
    constexpr float kScale = 1.25f;
    constexpr int kWidth = 300;
    const int id = state.gacha.featuredCharacterId;
    const auto character = CharacterDataFactory::createLiteCharacterDataFromMasterData(id);
    Sprite* panel = safeCreateForCCSprite(FEATURED_CHARACTER_BG.getFilename());
    put(board, panel, FEATURED_CHARACTER_BG.getPoint());
    addPeriod(panel, state.gacha);
    // For an unknown character the panel and the period remain; picture, names, stars and the info
    // button are left out.
    if (!character) {
        return;
    }
    if (Node* const figure = CCMask::createFromMiddle(
            FEATURED_CHARACTER_MASK.getFilename(),
            UtilityForCharacter::getCharacterSpeechFilename(id), {-30, 10}, kScale)) {
        put(panel, figure, FEATURED_CHARACTER_POS.getPoint());
    }
    // Such a line keeps to the middle of its own box.
    constexpr Point kLeft{0, 0.5f};
    // Takes half of 300 off the middle, which gives the left edge of the words' box.
    const Point name = FEATURED_CHARACTER_NAME_AREA.getPoint() - Point{kWidth / 2, 0};
    // With a second name the two lines move 8 down and 8 up from the place; without one the name
    // stays in the middle.
    const float apart = character->subName.empty() ? 0 : 8;
    put(panel, createWords(character->name, kWidth, FontCodes::FONT_PATTERN_13),
        name - Point{0, apart}, kLeft, 2);
    if (apart > 0) {
        put(panel, createWords(character->subName, kWidth, FontCodes::FONT_PATTERN_11),
            name + Point{0, apart}, kLeft, 2);
    }
    const float step = FEATURED_CHARACTER_RARITY.getRect().width;
    for (int i = 0; i < character->rarity; ++i) {
        // Spreads the stars evenly about the middle: with a step of 10, four stars stand at -15,
        // -5, 5 and 15, and five at -20 to 20. Dividing as float keeps the half step for even
        // numbers.
        const float x =
            step * (static_cast<float>(i) - static_cast<float>(character->rarity - 1) / 2);
        put(panel, safeCreateForCCSprite(FEATURED_CHARACTER_RARITY.getFilename()),
            FEATURED_CHARACTER_RARITY_STAR_AREA.getPoint() + Point{x, 0}, kMiddle, 2);
    }
    addButton(panel, createAnimated(FEATURED_CHARACTER_POPUP_INFO_BUTTON),
              FEATURED_CHARACTER_POPUP_INFO_BUTTON.getPoint(), taps.character);
}

// ---- tickets and the buttons that take them -----------------------------------------------------

void addTickets(Node* board, const Layout& area, int64_t count, const std::string& title = {}) {
    constexpr float kScale = 0.7f;
    const engine::Rect rect = area.getRect();
    Sprite* icon = safeCreateForCCSprite(TICKET_ICON_V2.getFilename());
    icon->setScale(kScale);
    const auto put11 = [&](const std::string& words, float x, float anchor) {
        RZLabelTTF* const label = RZLabelTTF::createNormalFont(words, FontCodes::FONT_PATTERN_11);
        put(board, label, {x, rect.y + rect.height / 2}, {anchor, 0.5f}, 5);
        return label->getContentSize().width;
    };
    if (!title.empty()) {
        put11(title, rect.x + 19, 0);
    }
    // Capped while still 64 bits wide, since a larger count might not survive the cast to int.
    const float width =
        put11(formatText(text::TICKET_COUNT.get(),
                         static_cast<int>(std::min<int64_t>(count, RaidState::MOST_SHOWN))),
              rect.x + rect.width, 1);
    // A long number pushes the icon out.
    const float free =
        title.empty() ? rect.width - width - icon->getContentSize().width * kScale : 0;
    // In an area 80 wide, a number 60 wide and an icon drawn 28 wide leave -8, so the icon starts
    // 8 left of the area. With room to spare, or with a title, it stays at the left edge.
    put(board, icon, {rect.x + std::min(free, 0.0f), rect.y + rect.height / 2}, {0, 0.5f}, 5);
}

// A button stays pressed until the answer is there, which builds the board anew.
void showPressed(Sprite* button, const Layout& press, const Changes& changes) {
    RZSSPlayer* const film = RZSSPlayer::create(press.getFilename(), 1, changes);
    if (!film) {
        return;
    }
    // Hides the parts before the film is added, or the film would be hidden with them. Where no
    // film can be created, the button has already been left as it was.
    for (Node* const part : button->getChildren()) {
        part->setVisible(false);
    }
    const engine::Size size = button->getContentSize();
    put(button, film, {size.width / 2, size.height / 2});
}

void addDraws(Node* board, const BoxState& state, const BoxBoardTaps& taps) {
    // Matched to the buttons by index, so listDrawButtons has to list them as single, ten, hundred
    // and never more than three.
    const struct {
        const Layout& on;
        const Layout& press;
        const Layout& off;
        const Layout& price;
    } looks[] = {{DRAW_BUTTON_SINGLE, DRAW_BUTTON_SINGLE_PRESS, DRAW_BUTTON_SINGLE_OFF,
                  SINGLE_CONSUME_TICKET_COUNT_AREA},
                 {DRAW_BUTTON_TEN, DRAW_BUTTON_TEN_PRESS, DRAW_BUTTON_TEN_OFF,
                  TEN_CONSUME_TICKET_COUNT_AREA},
                 {DRAW_BUTTON_HUNDRED, DRAW_BUTTON_HUNDRED_PRESS, DRAW_BUTTON_HUNDRED_OFF,
                  HUNDRED_CONSUME_TICKET_COUNT_AREA}};
    const std::vector<DrawButton> buttons = listDrawButtons(state);
    for (size_t i = 0; i < buttons.size(); ++i) {
        const auto& look = looks[i];
        const DrawButton& button = buttons[i];
        // The price is shown even where the button is off; such a button is a bare picture without
        // a menu and takes no taps.
        addTickets(board, look.price, button.price);
        if (!button.isOn) {
            put(board, safeCreateForCCSprite(look.off.getFilename()), look.off.getPoint(), kMiddle,
                4);
            continue;
        }
        const Changes number{{text::DRAW_BUTTON_TEXTURE_DUMMY.get(),
                              formatText(text::DRAW_BUTTON_TEXTURE_FILENAME.get(), button.count)}};
        // Only the second button gets its number painted into the animation. The reference keeps
        // the temporary alive for this round of the loop.
        const Changes& changes = i == 1 ? number : Changes();
        Sprite* const waiting = createAnimated(look.on, changes);
        // Runs after the loop is over, so it holds copies of the count, the changes and the tap
        // function. The press layout can be held by reference because the table's entry is itself
        // a reference to a layout outside this function.
        const auto draw = [draw = taps.draw, count = button.count, waiting, &press = look.press,
                           changes] {
            if (draw(count)) {
                showPressed(waiting, press, changes);
            }
        };
        auto* item = addButton(board, waiting, look.on.getPoint(), draw);
        if (i < 2) {
            continue;
        }
        auto* count = RZLabelAtlas::create(std::to_string(button.count),
                                           RZLabelAtlas::FONT_TYPE_NUMBER_VINCLAGASHA);
        put(item, count, {item->getContentSize().width / 2 - 8, 62}, kMiddle, 6);
    }
}

void addReset(Node* board, const BoxState& state, const BoxBoardTaps& taps) {
    auto* reset = addButton(board, safeCreateForCCSprite(RESET_BUTTON_ON.getFilename()),
                            RESET_BUTTON_ON.getPoint(), taps.reset);
    // The glow calls for a new box once the featured pieces are gone or nothing is left; for any
    // other answer the plain button does.
    const BoxRest rest = judgeRest(state);
    if (rest != BoxRest::WithoutFeatured && rest != BoxRest::Nothing) {
        return;
    }
    if (RZSSPlayer* glow = RZSSPlayer::create(RESET_BUTTON_EFFECT.getFilename(), 0)) {
        const engine::Size size = reset->getContentSize();
        put(reset, glow, {size.width / 2, size.height / 2}, kMiddle, 2);
    }
}

}  // namespace

Node* createBoxBoard(const BoxState& state, const BoxBoardTaps& taps) {
    constexpr Point kOther{40, 350};
    Node* board = Node::create();
    addCharacter(board, state, taps);
    put(board, safeCreateForCCSprite(DRAW_BUTTONS_BG.getFilename()), DRAW_BUTTONS_BG.getPoint(),
        kMiddle, 3);
    addDraws(board, state, taps);
    addTickets(board, CURRENT_TICKET_COUNT_AREA, state.tickets, text::HAVING_VALUE_TITLE);
    // Without a box there is nothing to reset or to list, so both buttons are missing.
    if (state.box) {
        addReset(board, state, taps);
        Sprite* list = safeCreateForCCSprite(LIST_BUTTON.getFilename());
        auto* count = RZLabelAtlas::create(
            formatText(text::REMAIN_COUNT_IN_BOX.get(), state.countLeft(), state.countAll()),
            RZLabelAtlas::FONT_TYPE_ITEM_EXCHANGE_TIME);
        put(list, count, {REMAIN_COUNT_IN_BOX_AREA.getPoint().x, list->getContentSize().height / 2},
            {0, 0.5f});
        addButton(board, list, LIST_BUTTON.getPoint(), taps.list);
    }
    addButton(board, safeCreateForCCSprite(EXCHANGE_STORE_BUTTON.getFilename()),
              EXCHANGE_STORE_BUTTON.getCenterPoint(), taps.store);
    if (taps.hasNewGoods) {
        put(board, safeCreateForCCSprite(EXCHANGE_NEW.getFilename()), EXCHANGE_NEW.getCenterPoint(),
            kMiddle, 5);
    }
    addButton(board, safeCreateForCCSprite(HELP_BUTTON.getFilename()), HELP_BUTTON.getCenterPoint(),
              taps.help);
    Sprite* const event = safeCreateForCCSprite(EVENT_BUTTON.getFilename());
    // While there is no event to go to, the picture is greyed and has no menu, so it can't be
    // tapped.
    if (taps.event) {
        addButton(board, event, EVENT_BUTTON.getCenterPoint(), taps.event);
    } else {
        event->setColor({128, 128, 128});
        put(board, event, EVENT_BUTTON.getCenterPoint(), kMiddle, 4);
    }
    if (taps.other) {
        addButton(board,
                  safeCreateForCCSprite(formatText(CHANGE_GASHA_BUTTON.getFilename(),
                                                   static_cast<int>(taps.otherGacha))),
                  kOther, taps.other);
    }
    if (taps.bonds) {
        addButton(board, createAnimated(VINCLARANK_LIST_BUTTON), VINCLARANK_LIST_BUTTON.getPoint(),
                  taps.bonds);
    }
    return board;
}
