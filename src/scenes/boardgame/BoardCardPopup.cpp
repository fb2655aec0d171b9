/*
 * Shows the player's hand as pages to leaf through and hands the index of the chosen card to a
 * callback. init copies the hand, then builds pages, arrows and buttons; after that each change of
 * page goes through turned, which brings shades, arrows and the main button in line with the card
 * in front. Playing and discarding share all this and differ in texts, in the way back and in
 * whether a card may be refused.
 */
#include "scenes/boardgame/BoardCardPopup.h"

#include "data/boardgame/BoardRecord.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "scenes/boardgame/BoardHelp.h"
#include "sound/SoundManager.h"
#include "text/mapgame_treasurecard.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZVerticalSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMaskLayer.h"
#include "ui/widgets/RZMenu.h"

using engine::Point;
using engine::Size;
using namespace rzresource::mapgame_treasurecard;

namespace {

constexpr int kCardPriority = ScreenPopups::BUTTON_PRIORITY;

void markAsNew(engine::Node* card) {
    engine::Sprite* const mark =
        UtilityForLayout::safeCreateForCCSprite("tobbleman_period_new.png");
    mark->setAnchorPoint({0, 1});
    mark->setPosition({-10, card->getContentSize().height + 3});
    card->addChild(mark);
}

}  // namespace

// The picture of a card with its text; empty for a card that isn't known yet.
engine::Node* BoardCardPopup::createCard(const CardNumbers& card) {
    engine::Sprite* const picture =
        UtilityForLayout::safeCreateForCCSprite(card.descriptionPicture);
    const Size cardSize = picture->getContentSize();
    if (!card.description.empty()) {
        // The text is 40 narrower than the card but at least 60 wide: a card of 200 gives 160, one
        // of 90 gives 60.
        RZVerticalSlideText* const text = RZVerticalSlideText::create(
            card.description, Size{std::max(cardSize.width - 40, 60.f), 57},
            {.pattern = FontCodes::FONT_PATTERN_10});
        text->setAnchorPoint({0, 1});
        text->setPosition({20, 75});
        text->startInnerScheduler();
        picture->addChild(text);
    }
    return picture;
}

// The popup keeps a pointer to the screen for closing and for the help, so the screen has to
// outlive it.
void BoardCardPopup::show(RZNormalScene& screen, Use use, size_t first,
                          std::function<void(int index)> chosen) {
    BoardCardPopup* const popup =
        engine::make<BoardCardPopup>(screen, use, first, std::move(chosen));
    // With too many cards there is no way back: one has to go.
    const auto back =
        use == Use::Discard ? std::function<void()>([] {}) : screen.popups().closing();
    screen.popups().show(popup, back);
}

bool BoardCardPopup::init(RZNormalScene& screen, Use use, size_t first,
                          std::function<void(int index)> chosen) {
    m_screen = &screen;
    m_use = use;
    m_chosen = std::move(chosen);
    // The hand is copied once, at opening. The index given to the callback counts in this copy, so
    // the hand shouldn't change while the popup is open.
    m_cards = BoardCards::ofHand(BoardRecord::getInstance().play());
    m_window = UtilityForLayout::safeCreateForCCSprite("mapgame_card_window.png");
    m_window->setPosition(UtilityForKorvel::getGameWindowCenter() - Point{0, 30});
    addChild(m_window);
    const Size size = m_window->getContentSize();
    engine::Sprite* const title =
        UtilityForLayout::safeCreateForCCSprite("mapgame_card_window_title.png");
    title->setAnchorPoint({0.5f, 0});
    title->setPosition({size.width / 2, size.height - 8});
    m_window->addChild(title);
    addPages(first, use == Use::Discard);
    addArrow("mapgame_card_window_arrow_left.png", 25, -1);
    addArrow("mapgame_card_window_arrow_right.png", size.width - 25, 1);
    addButtons();
    // The pager reports only later changes to this popup, so the first state is set by hand. It
    // needs the shades, arrows and main button, and so comes last.
    turned(m_pager->getIndex());
    return true;
}

// Builds one page per card, all as wide as the widest card plus a gap, so that the pager can step
// evenly. When discarding, the last card of the hand gets the mark for new.
void BoardCardPopup::addPages(size_t first, bool isLastNew) {
    constexpr float kLower = 95;
    constexpr float kBetween = 35;
    const Size window = m_window->getContentSize();
    const float height = window.height - kLower - 15;
    std::vector<engine::Node*> cards;
    float width = 0;
    for (const CardNumbers& card : m_cards) {
        cards.push_back(createCard(card));
        width = std::max(width, cards.back()->getContentSize().width + kBetween);
    }
    m_pager = lussetApp::ui::WNPager::create({width, height}, false);
    for (engine::Node* const card : cards) {
        engine::Node* const page = engine::Node::create();
        page->setContentSize({width, height});
        card->setPosition({width / 2, height / 2});
        page->addChild(card);
        // The shade is a child of the card and has its size, so it moves along with it. Its place
        // in m_shades equals the card's index, on which turned relies.
        m_shades.push_back(engine::ColorLayer::create({0, 0, 0, 128}, card->getContentSize()));
        card->addChild(m_shades.back(), 1);
        m_pager->addItem(page);
    }
    if (isLastNew && !cards.empty()) {
        markAsNew(cards.back());
    }
    // The neighbours are seen as far as the window goes.
    RZMaskLayer* const frame = RZMaskLayer::create({window.width, height});
    frame->setTouchEnabled(false);
    frame->setPosition({0, kLower});
    m_window->addChild(frame);
    // The pager is only one page wide. Its own clipping would cut off the neighbours, so it is
    // switched off and the mask around it sets the limit instead.
    m_pager->getListView()->getScrollView()->setClipping(false);
    m_pager->setPosition({(window.width - width) / 2, 0});
    m_pager->setNextIndexLengthPer(1 / 3.5f, 1);
    m_pager->setTouchPriority(kCardPriority);
    // A first index beyond the hand is brought back to the last card: with five cards, 9 becomes
    // 4.
    m_pager->setIndex(static_cast<unsigned>(std::min(first, m_cards.size() - 1)), false);
    // Registered only after the index is set, so that this first setting can't reach turned before
    // the arrows and buttons exist.
    m_pager->registerEventListener(this);
    frame->addChild(m_pager);
}

void BoardCardPopup::addArrow(const char* file, float x, int step) {
    RZMenuItemSprite* const arrow =
        RZMenuItemSprite::create(UtilityForLayout::safeCreateForCCSprite(file));
    arrow->setTapGuardTime(0.3f);
    arrow->setPosition({x, m_window->getContentSize().height / 2 + 20});
    arrow->setCallback([this, step] {
        SoundManager::playTapSE();
        // A step of -1 becomes the largest unsigned value, and the sum wraps round to one less:
        // from 3 it gives 2. At either end turned hides the arrow that would lead out of the hand.
        m_pager->setIndex(m_pager->getIndex() + static_cast<unsigned>(step), true);
    });
    engine::Node* const menu = UtilityForLayout::packageCommonButton(arrow, kCardPriority);
    // Index 0 is the arrow to the left, 1 the one to the right. The wrapping menu is stored, so
    // hiding it hides the arrow within.
    m_arrows[step > 0] = menu;
    m_window->addChild(menu, 1);
}

void BoardCardPopup::addButtons() {
    const float middle = m_window->getContentSize().width / 2;
    const bool isUse = m_use == Use::Play;
    const auto add = [&](const std::string& text, RZCommonButton::BUTTON_COLOR_TYPE color, float x,
                         const TapAction& action) {
        RZCommonButton* const button = RZCommonButton::createMediumButton(text, color);
        button->setPosition({x, 30});
        button->setCallback(action);
        m_window->addChild(UtilityForLayout::packageCommonButton(button, kCardPriority));
        return button;
    };
    // When playing, the button shares the row with the one for going back, 50 to each side of the
    // middle. When discarding it stands alone in the middle, as there is no way back.
    m_useButton = add(isUse ? USE_CARD_BUTTON_STR.get() : DESTRUCTION_CARD_BUTTON_STR.get(),
                      RZCommonButton::BUTTON_RED, isUse ? middle - 50 : middle,
                      {this, &BoardCardPopup::choose});
    if (isUse) {
        add(RETURN_BUTTON_STR, RZCommonButton::BUTTON_BROWN, middle + 50,
            m_screen->popups().closing());
    }
    RZTextArea* const prompt = RZTextArea::createTextAreaAutoResizeHeight(
        isUse ? USE_CARD_ATTENTION_STR.get() : DESTRUCTION_CARD_ATTENTION_STR.get(),
        m_window->getContentSize().width,
        {.pattern = RZTextArea::FONT_PATTERN_12, .alignment = RZTextArea::FONT_ALIGNMENT_CENTER});
    prompt->setAnchorPoint({0.5f, 0.5f});
    prompt->setPosition({middle, 70});
    m_window->addChild(prompt);

    RZMenuItemSprite* const help = RZMenuItemSprite::create(
        UtilityForLayout::safeCreateForCCSprite("common_btn_help_small.png"));
    help->setPosition(
        {m_window->getContentSize().width - 22, m_window->getContentSize().height + 8});
    help->setCallback([this] {
        SoundManager::playTapSE();
        BoardHelp::showCards(*m_screen, [] {});
    });
    m_window->addChild(UtilityForLayout::packageCommonButton(help, kCardPriority), 2);
}

void BoardCardPopup::pageIndexChanged(lussetApp::ui::WNPager*, unsigned, unsigned newIndex) {
    turned(newIndex);
}

// Called with the index now in front. With cards 0 to 4 and index 4, the left arrow is seen, the
// right one is not, and only the shade of card 4 is hidden.
void BoardCardPopup::turned(size_t index) {
    for (size_t i = 0; i < m_shades.size(); ++i) {
        m_shades[i]->setVisible(i != index);
    }
    m_arrows[0]->setVisible(index > 0);
    m_arrows[1]->setVisible(index + 1 < m_cards.size());
    // Any card may be discarded, but playing asks isUsable against the current state of the game
    // at each turn of the page. The check of the index comes first and guards the access to
    // m_cards.
    m_useButton->setEnabled(
        m_use == Use::Discard ||
        (index < m_cards.size() &&
         BoardCards::isUsable(m_cards[index], BoardRecord::getInstance().play())));
}

void BoardCardPopup::choose() {
    const int index = static_cast<int>(m_pager->getIndex());
    SoundManager::playTapSE();
    // The closure holds its own copies of the callback and the index, so it doesn't depend on this
    // popup still being there when it runs.
    m_screen->popups().close([chosen = m_chosen, index] { chosen(index); });
}
