/*
 * Shows the crew with which the chosen quest was cleared and offers to put it in the place of one
 * of the player's crews. The record is read first; the quest's terms are made from it, and
 * background and crew page from those. Accepting changes the crews, saves them on the server and
 * goes on to the choice of a helper. Declining returns to the screen before.
 */
#include "scenes/deck/ClearedCrewScene.h"

#include "data/character/CharacterDataDetail.h"
#include "data/quest/QuestDataManager.h"
#include "engine/ColorLayer.h"
#include "framework/core/TextFormat.h"
#include "scenes/deck/CrewPager.h"
#include "scenes/deck/CrewSelectionPage.h"
#include "scenes/map/QuestBackground.h"
#include "scenes/map/SelectHelperScene.h"
#include "sound/SoundManager.h"
#include "text/cleard_deck.h"
#include "ui/character/CharacterVisit.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/cleard_deck.h"
#include "ui/layout/friend_select.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/richtext/RZTextParser.h"
#include "ui/scene/AskServer.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

namespace text = rzresource::cleard_deck;
namespace places = rzlayout::cleard_deck;

void ClearedCrewScene::initAppearance() {
    m_cleared = ClearedCrew::read({m_choice.areaId, m_choice.questId});
    // The record holds only the helper's character, so he is wrapped as a friend with nothing but
    // a leader. If the quest was cleared without a helper, the terms get none.
    std::optional<FriendData> helper;
    if (m_cleared.helper) {
        helper = FriendData{.kind = FriendData::Kind::Friend, .leader = m_cleared.helper};
    }
    // Made before the rest, since the background, the count of crews and the page all draw on it.
    m_terms = std::make_unique<QuestTerms>(m_choice, std::move(helper));

    getBaseLayer()->addChild(createQuestBackground(m_choice, m_terms->quest.subBgId));
    setSceneTitleWithBackButton(text::TITLE);
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_ADVENTURE);

    const size_t count = m_terms->getCrews().getDeckCount();
    // The crew shown is the one from the record, while the number is that of the place it would
    // take. m_number counts from 0: place 2 of 10 crews is written as " 3/10".
    CrewSelectionPage* page = CrewSelectionPage::create(
        *this, *m_terms,
        {.crew = m_cleared.crew,
         .number = formatText("%2d/%d", static_cast<int>(m_number) + 1, static_cast<int>(count)),
         .isHistory = true},
        {.showDetails = [this](const CharacterDataDetail& character, bool isHelper,
                               bool isSupporter) {
            showDetails(character, isHelper, isSupporter);
        }});
    getBaseLayer()->addChild(
        CrewPager::create({.frame = rzlayout::friend_select::BASE_FRIEND, .pages = {page}}), 1);
    // A crew without a captain can be looked at but not taken over. Both calls get the same
    // answer, so that the explanation and the disabled button go together.
    addTexts(m_cleared.hasCaptain());
    addButtons(m_cleared.hasCaptain());
    startFade(2);
    m_isBackKeyEnabled = true;
}

void ClearedCrewScene::addTexts(bool canBeTaken) {
    constexpr float kRaised = 4;
    engine::Node* texts = engine::Node::create();
    const auto add = [texts](const std::string& text, const rzlayout::Layout& place) {
        texts->addChild(RZTextArea::createTextArea(
            text, place, {}, RZTextParser::getCurrentLanguageAutoLineBreakType()));
    };
    add(text::ATTENTINO_STR, places::ATTENTION_LABEL);
    add(text::ASK_STR, places::ASK_LABEL);
    // The third text needs room: the texts move up by 4 and, in addButtons, the buttons stand at 1
    // instead of 4. Change both together.
    if (!canBeTaken) {
        add(text::NO_LEADER_STR, places::NO_LEADER_LABEL);
        texts->setPositionY(kRaised);
    }
    getBaseLayer()->addChild(texts, 1);
}

void ClearedCrewScene::addButtons(bool canBeTaken) {
    const auto create = [](const std::string& label, const rzlayout::Layout& place) {
        return RZCommonButton::createMediumButton(label, RZCommonButton::BUTTON_RED,
                                                  FontCodes::FONT_COLOR_NORMAL, &place);
    };
    RZCommonButton* yes = create(text::YES_STR, places::YES_BUTTON);
    yes->setEnabled(canBeTaken);
    yes->setCallback([this] { takeOver(); });
    RZCommonButton* no = create(text::NO_STR, places::NO_BUTTON);
    // Goes the same way as the back key, sound included.
    no->setCallback([this] { backButtonPressed(); });
    RZMenu* menu = RZMenu::create({yes, no});
    menu->setPosition({0, canBeTaken ? 4.0f : 1.0f});
    menu->setTouchPriority(TouchPriority::LIST - 1);
    getBaseLayer()->addChild(menu, 2);
}

// The crews are changed here before the server has agreed, as saveDecks takes no crew and works on
// the manager's own state. The old crew is kept until the answer comes.
void ClearedCrewScene::takeOver() {
    if (isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    DeckManager& crews = DeckManager::getInstance();
    // A copy, not a reference: setDeck puts the new crew in this very place on the next line.
    const Deck before = crews.getDeck(m_number);
    crews.setDeck(m_number, m_cleared.crew);
    crews.setActiveDeckNo(m_number);
    const auto request = [&crews](RZHttpAgent& agent, AsyncCallback done) {
        crews.saveDecks(agent, std::move(done));
    };
    // The old crew is captured by value, for this method has long returned when the answer
    // arrives.
    askServer(this, request, [this, &crews, before](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            // The choice of a helper follows the notice, for the same quest and with the new crew
            // already active.
            popups().showNotice(text::RESULT_STR,
                                [this] { topScene(new SelectHelperScene(m_choice)); });
            return;
        }
        // The server may have the new crew all the same, so the old one is sent again.
        crews.setDeck(m_number, before);
        goHome();
    });
}

// The helper belongs to another player, so his details open as somebody else's; the crew's own
// members open as from a picker. For a supporter the visit is also told to open the support.
void ClearedCrewScene::showDetails(const CharacterDataDetail& character, bool isHelper,
                                   bool isSupporter) {
    CharacterVisit visit = isHelper ? CharacterVisit::somebodyElses() : CharacterVisit::picker();
    visit.opensSupport = isSupporter;
    SoundManager::playTapSE();
    visit.of(character).open(*this);
}

void ClearedCrewScene::backButtonPressed() {
    SoundManager::playTapSE();
    popScene();
}
