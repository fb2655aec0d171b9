/*
 * Leads a new player through two screens by means of lessons that point at one button at a time.
 * The first screen shows a single made-up helper; a tap on his row opens his details, and the
 * select button there replaces the screen with the choice of a crew. That second screen is built
 * by its base class, and its lesson swaps the action of the OK button for the scene that m_next
 * makes. Choice, helper and m_next are handed from the first screen to the second.
 */
#include "scenes/deck/TutorialHelperScene.h"

#include "data/character/CharacterDataFactory.h"
#include "scenes/map/QuestBackground.h"
#include "sound/SoundManager.h"
#include "text/deck_select.h"
#include "text/select_helper.h"
#include "text/tutorial.h"
#include "ui/character/FriendLeaderPanel.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/friend_select.h"
#include "ui/layout/publish_friend.h"
#include "ui/social/FriendRow.h"
#include "ui/tutorial/Lesson.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

namespace text = rzresource::select_helper;
using engine::Node;
using namespace rzresource::tutorial;

namespace {

constexpr engine::Point kRowPlace{160, 340};

// Of the buttons below the node, the one that stands there.
Node* findButton(const Node& root, const engine::Point& place) {
    for (Node* const child : root.getChildren()) {
        // The place is converted into the child's own coordinates, where its area starts at zero,
        // so the test holds however deep the child is nested or moved.
        const bool isThere =
            dynamic_cast<RZCommonButton*>(child) &&
            engine::Rect({}, child->getContentSize()).contains(child->convertToNodeSpace(place));
        // Searches depth first and returns the first match. A child that doesn't match is searched
        // in turn, and the root itself isn't tested.
        if (Node* const found = isThere ? child : findButton(*child, place)) {
            return found;
        }
    }
    return nullptr;
}

}  // namespace

void TutorialHelperScene::initAppearance() {
    getBaseLayer()->addChild(createQuestBackground(m_choice, 0));
    setSceneTitleWithBackButton(text::SELECT_HELPER_TITLE);
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_ADVENTURE);
    getCommonMenu()->getFooter().setEnabled(false);

    m_helper.kind = FriendData::Kind::Adventurer;
    m_helper.level = 1;
    m_helper.leader = CharacterDataFactory::createTutorialHelperCharacter();
    m_helper.nickname = text::FRIEND_NAME;
    m_helper.title = text::FRIEND_TITLE;
    m_helper.isFirstTakeAlong = true;
    m_row = FriendRow::createForHelper(m_helper);
    m_row->setAnchorPoint({0.5f, 0.5f});
    m_row->setPosition(kRowPlace);
    getBaseLayer()->addChild(m_row);
    teach();
}

void TutorialHelperScene::teach() {
    // The panel has to be built before done is called, because showHelper is what sets m_select,
    // the button of the second step.
    const auto open = [this](const std::function<void(bool)>& done) {
        showHelper();
        done(true);
    };
    // The lesson ends with the screen.
    const auto choose = [this](const std::function<void(bool)>&) {
        replaceScene(new TutorialCrewSelectionScene(m_choice, m_helper, m_next));
    };
    // The buttons are given as functions, not pointers: m_select is still null at this point and
    // must be read only when its step begins.
    Lesson::show(
        *this,
        {{.arrow = FRIEND_EXPLANATION_ARROW, .button = [this] { return m_row; }, .act = open},
         {.arrow = FRIEND_SELECT_ARROW, .button = [this] { return m_select; }, .act = choose}});
}

void TutorialHelperScene::showHelper() {
    using namespace rzlayout::publish_friend;
    SoundManager::playTapSE();
    // Without a leader an empty node takes the panel's place, so that the menu below still has a
    // parent.
    Node* panel = m_helper.leader
                      ? UtilityForFriend::createFriendLeaderCharacterDetailLayer(
                            {.name = m_helper.nickname, .character = *m_helper.leader}, false)
                      : Node::create();
    const std::pair<const char*, const rzlayout::Layout&> buttons[] = {
        {text::SELECT.get(), SELECT_BUTTON},
        {text::INFO.get(), SHOW_INFO_BUTTON},
        {text::BACK.get(), BACK_BUTTON}};
    std::vector<engine::MenuItem*> items;
    for (const auto& [label, place] : buttons) {
        items.push_back(RZCommonButton::createLargeButton(label, RZCommonButton::BUTTON_BROWN,
                                                          FontCodes::FONT_COLOR_NORMAL, &place));
        // The size is 1 only just after the first button was added, so SELECT works while INFO and
        // BACK are shown but disabled.
        items.back()->setEnabled(items.size() == 1);
    }
    // Relies on SELECT being the first entry of the array above.
    m_select = items.front();
    RZMenu* menu = RZMenu::create(items);
    menu->setPosition({});
    panel->addChild(menu);
    m_row->setVisible(false);
    getBaseLayer()->addChild(panel, 1);
}

void TutorialCrewSelectionScene::initAppearance() {
    // The base class has to build the screen first, as the lesson looks for a button among its
    // nodes.
    CrewSelectionScene::initAppearance();
    const auto goOn = [this](const std::function<void(bool)>&) {
        SoundManager::playTapSE();
        replaceScene(m_next());
    };
    // The base class's button is found by where it stands, at the centre of the OK layout; if none
    // is there, the result is null.
    const auto find = [this] {
        return findButton(*this, rzlayout::friend_select::OK.getCenterPoint());
    };
    Lesson::show(*this, {{.arrow = QUEST_CONFIRM_ARROW, .button = find, .act = goOn}});
}
